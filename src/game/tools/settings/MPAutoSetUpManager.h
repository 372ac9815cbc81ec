#pragma once

#include <vector>

#include "game/Prelude.h"

namespace game {

class MPAutoSetUpCell : public Component {
public:
    Ref<Image> IconImage;
    Ref<Text> ScoreText;

    void Init(int minion, int score);
    void CellOnClick();
    void Describe(Fields& f) override;

private:
    int ID = 0;
};

// Suggests minions for a token store: first those that past stores offered least and longest ago.
class MPAutoSetUpManager : public Component {
public:
    Ref<Object> ScrollContentContainer;
    Ref<MPAutoSetUpCell> cellTemplate;
    Ref<TextField> IDInput;

    struct Suggestion {
        int minion = 0, score = 0;
    };
    // `records`: the minions of past stores, oldest first.
    static std::vector<Suggestion> Suggestions(int rareInt, const std::vector<int>& records);

    void FindSuggestMinion(int rareInt);
    void CellOnClickCall(int ID);
    void Describe(Fields& f) override;
};

}  // namespace game
