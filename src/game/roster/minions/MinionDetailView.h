#pragma once

#include "engine/content/Content.h"
#include "game/shell/screens/BackEntry.h"

namespace game {

class MinionAbilityCell;
class MinionScriptData;

// The card of a minion in full: a new one's, a locked one's, another player's.
class MinionDetailView : public Component {
public:
    Ref<Rect> UIBoxRect;
    Ref<Rect> DetailViewTopRectTrans;  // all below the name; it makes room for the career
    std::vector<Ref<Image>> DetailViewFrames;
    Ref<Image> MinionImage;
    Ref<Image> StageImage;
    Ref<Text> DetailViewNameText;
    Ref<Text> DetailViewCareerText;  // of Legendary minions
    Ref<Text> DetailViewRareText;
    Ref<Image> DetailViewRareBGImage;
    Ref<Text> DetailViewDesctiptionText;
    Ref<Text> DetailViewDamageText, DetailViewHPText, DetailViewDefenseText;
    Ref<Text> DetailViewSpeedText, DetailViewRepelText, DetailViewRangeText;
    Ref<Object> AbiltyCellContainer;
    std::vector<Ref<MinionAbilityCell>> AbilityCells;  // content has the first one
    Ref<Object> NewLabelObject;                        // none: it isn't one of ReferenceAssets' cards

    // `level` counts from 0; a `playerLevel` of -1 is the player's own.
    virtual void InitView(const std::shared_ptr<MinionScriptData>& data, bool showUpgrade, int level, int playerLevel);
    virtual void RefreshView(const std::shared_ptr<MinionScriptData>& data, bool showUpgrade, int level, int playerLevel);
    virtual float GetTopRectY(bool isDown) const { return isDown ? -285 : -235; }
    virtual float GetUIBoxHeight(bool extended) const { return extended ? 1170 : 970; }

    void NewCardViewCloseHandle();  // by the player: the screen that showed it goes on
    void CloseMinionDetail();

    void OnDestroy() override;
    void Describe(Fields& f) override;

private:
    void ShowWho(const MinionScriptData& data);
    void MakeSkillCells(const MinionScriptData& data, bool showUpgrade, int level);
    void LoadStage(int rarity);

    ContentHandle cachedUIWorld;
    BackEntry back;
};

}  // namespace game
