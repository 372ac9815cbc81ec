#pragma once

#include "game/data/tables/HeroScriptData.h"
#include "game/shell/screens/BackEntry.h"

namespace game {

// Turns spare cards of the party tab's selected minion into amethysts.
class DecomposeMinionView : public Component {
public:
    static constexpr std::array CARD_RARITY_TO_MP{2, 5, 20, 100};
    static std::int64_t TokensPerCard(CharacterRarity rarity) { return CARD_RARITY_TO_MP.at(static_cast<std::size_t>(rarity)); }

    Ref<Object> CardContainer;
    Ref<Text> CurrMPText;
    Ref<Text> DecomposeMPGainText;
    Ref<Text> DecomposeCountText;
    Ref<Button> ConfirmDecomposeButton;
    std::vector<Ref<Object>> GetMPAnimTrans;  // where the token starts, which is also what flies; where it lands

    void Init();
    void ChangeDecomposeCount(int changeAmount);
    void SetDecomposeCount(bool toMax);
    void Decompose();
    void CloseView();

    void Describe(Fields& f) override;

private:
    int SpareCards() const;
    void SetCount(int count);
    void ShowCard();
    Routine FlyToken();

    int currID = 0;
    std::int64_t mpPerCard = 0;
    int decomposeCount = 0;
    BackEntry back;
};

}  // namespace game
