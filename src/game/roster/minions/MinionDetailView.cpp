#include "game/roster/minions/MinionDetailView.h"

#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/data/tables/UpgradeManager.h"
#include "game/roster/cards/CardColours.h"
#include "game/roster/cards/CardSequence.h"
#include "game/roster/details/MinionAbilityCell.h"
#include "game/roster/parts/WorldStage.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/ShowOnly.h"

namespace game {

REGISTER(MinionDetailView);

void MinionDetailView::InitView(const std::shared_ptr<MinionScriptData>& data, bool showUpgrade, int level, int playerLevel) {
    back.Push(this, [this] { NewCardViewCloseHandle(); });
    ShowWho(*data);
    MakeSkillCells(*data, showUpgrade, level);
    RefreshView(data, showUpgrade, level, playerLevel);
    LoadStage(static_cast<int>(data->rare));
}

void MinionDetailView::ShowWho(const MinionScriptData& data) {
    const glm::vec4 colour = EntryOr(ReferenceAssets::instance->CharacterRareColors, data.rare, glm::vec4(1));
    DetailViewNameText->color = DetailViewCareerText->color = DetailViewRareBGImage->color = colour;
    for (const Ref<Image>& frame : DetailViewFrames) frame->color = CharacterColour(data.rare);
    DetailViewNameText->SetTerm("C_" + data.Name);
    DetailViewRareText->SetTerm(Format("Rarity_{0}", NameOf(data.rare)));
    DetailViewDesctiptionText->SetTerm(Format("C_{0}_DES", data.Name));
    MinionImage->SetPicture("Icon_" + data.Name);

    const bool hasCareer = data.rare == CharacterRarity::Legendary;
    DetailViewCareerText->object->SetActive(hasCareer);
    if (hasCareer) DetailViewCareerText->SetTerm(Format("C_{0}_CAREER", data.Name));
    DetailViewTopRectTrans->SetPosition({0, GetTopRectY(hasCareer)});
}

void MinionDetailView::MakeSkillCells(const MinionScriptData& data, bool showUpgrade, int level) {
    while (AbilityCells.size() < data.passives.size()) AbilityCells.push_back(Instantiate(AbilityCells.front(), AbiltyCellContainer));
    UIBoxRect->SetHeight(GetUIBoxHeight(data.passives.size() > 1));
    for (std::size_t i = 0; i < AbilityCells.size(); ++i) {
        const bool isUsed = i < data.passives.size() && data.passives[i].skillBuff;
        AbilityCells[i]->object->SetActive(isUsed);
        if (isUsed) AbilityCells[i]->Init(data.passives[i], level, showUpgrade, UpgradeManager::MinionMaxLevel(data.rare));
    }
}

void MinionDetailView::LoadStage(int rarity) {
    cachedUIWorld.Release();
    cachedUIWorld = Content::Instantiate("UIWorld_Minion", nullptr, this, [this, rarity](const ContentHandle& made) {
        if (made.Failed()) return;
        ShowOnly(made.GetObject()->Child("Rarities")->Children(), rarity);
        made.GetObject()->GetComponent<WorldStage>()->ShowIn(StageImage);
    });
}

void MinionDetailView::RefreshView(const std::shared_ptr<MinionScriptData>& data, bool showUpgrade, int level, int playerLevel) {
    if (playerLevel == -1) playerLevel = Save().pl_playerLevel;
    DetailViewSpeedText->SetTerm(Format("Hits_{0}", NameOf(data->characterActionSpeed)));
    DetailViewRepelText->SetTerm(std::string(NameOf(data->characterRepelRate)));
    DetailViewRangeText->text = Format("{0:0.0}", data->actionRange);
    DetailViewDefenseText->text = UpgradeManager::GetHeroDefenseDataString(*data, 0);
    if (showUpgrade) {
        DetailViewDamageText->text = UpgradeManager::GetHeroAttackUpgradeString(*data, level, playerLevel);
        DetailViewHPText->text = UpgradeManager::GetHeroHPUpgradeString(*data, level, playerLevel);
    } else {
        const auto shown = [&](auto calculate) {
            return ToText(RoundToInt(calculate(*data, level, playerLevel, /*noEquip=*/false, /*forDisplay=*/true)));
        };
        DetailViewDamageText->text = shown(UpgradeManager::CalculateHeroAttack);
        DetailViewHPText->text = shown(UpgradeManager::CalculateHeroHP);
    }
    for (const Ref<MinionAbilityCell>& cell : AbilityCells)
        if (cell->object->ActiveSelf()) cell->Refresh(level);
}

void MinionDetailView::NewCardViewCloseHandle() {
    if (!CardSequence::TryGoOn()) return;
    CloseMinionDetail();
}

void MinionDetailView::CloseMinionDetail() {
    if (!object) return;
    if (NewLabelObject) ReferenceAssets::instance->CloseNewPopUpView();
    back.Pop();
    Content::ReleaseInstance(object);
    CardSequence::CardClosed();
}

void MinionDetailView::OnDestroy() { cachedUIWorld.Release(); }

void MinionDetailView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(UIBoxRect, DetailViewTopRectTrans, DetailViewFrames, MinionImage, StageImage, DetailViewNameText, DetailViewCareerText,
           DetailViewRareText, DetailViewRareBGImage, DetailViewDesctiptionText, DetailViewDamageText, DetailViewHPText,
           DetailViewDefenseText, DetailViewSpeedText, DetailViewRepelText, DetailViewRangeText, AbiltyCellContainer, AbilityCells,
           NewLabelObject);
    CALLS(NewCardViewCloseHandle);
}

}  // namespace game
