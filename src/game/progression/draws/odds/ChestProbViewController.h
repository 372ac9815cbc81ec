#pragma once

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class LuckyDrawData;

// The odds of a draw pool.
class ChestProbViewController : public PopUpViewBase {
public:
    struct Line {
        std::string term;
        float share = 0;
        int rarity = 0;
        bool isPickUp = false;
    };
    // Each rarity, each entry of the main pick-up, and the other pick-ups together by rarity. `skipRarityProb`: the pool holds nothing but
    // its pick-ups, and each has a line.
    static std::vector<Line> LinesOf(const LuckyDrawData& pool, bool skipRarityProb);

    Ref<Text> titleText;
    Ref<Object> lines;
    Ref<Text> ProbTextObj;  // a line's template: the name, with the children "percentage" and "mark"

    void Init(const std::shared_ptr<LuckyDrawData>& pool, const std::string& titleString, bool skipRarityProb);

    void Describe(Fields& f) override;

private:
    using PopUpViewBase::Init;
    void SetTextContent(const Line& line);
};

}  // namespace game
