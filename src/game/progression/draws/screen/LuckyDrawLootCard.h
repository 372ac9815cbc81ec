#pragma once

#include "engine/motion/Tween.h"
#include "game/progression/draws/LuckyDrawData.h"
#include "game/run/items/LootCard.h"

namespace game {

// A card of a draw. Its back may pretend to be of a lower rarity, and then climbs to the real one while it opens.
class LuckyDrawLootCard : public LootCard {
public:
    static constexpr int RARE = 1, EPIC = 2, LEGENDARY = 3;
    static constexpr double SHORT_REVEAL = 1;  // seconds

    Ref<Image> CardBackImage;
    Ref<Image> WhiteCover;
    Ref<Object> EpicEffect;
    std::vector<Ref<Object>> LegendEffect;
    Ref<Object> NewObject;
    Ref<Canvas> canvas;  // lifts it over the other cards and the screen's light

    LuckyDrawResult data;
    int displayingRarity = 0;  // of its back

    void Init(const LuckyDrawResult& result, int minDisplayRarity);
    void ShowBack(int rarity);
    void Open();                          // and then releases the screen's lock once
    void SkipOpenAnim(bool skipAllAnim);  // true: it is open at once; false: after the short reveal. The lock stays as it is

    void Describe(Fields& f) override;

private:
    Routine StartOpenIEnumerator();
    Routine RiseAndClimb();
    Routine BurstOpen();
    Routine OpenShortly();
    void PutBack();
    void ShowNewCardView();
    void ShowEndEffect();

    glm::vec3 place{0};  // among the others
    Routine reveal;
    Sequence mySequence;
};

}  // namespace game
