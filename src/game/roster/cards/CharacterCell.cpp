#include "game/roster/cards/CharacterCell.h"

#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/data/tables/UpgradeManager.h"
#include "game/progression/expeditions/ExpeditionViewController.h"
#include "game/progression/missions/MissionManager.h"
#include "game/roster/cards/CardColours.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/roster/minions/PartyViewController.h"

namespace game {

REGISTER(CharacterCell);

void CharacterCell::Init(int id, bool _isUsing, bool _isHero) {
    ID = id;
    isUsing = _isUsing;
    isHero = _isHero;
    FindRow();
    if (isHero) UpgradableIcon->SetParent(LevelText->object, Attach::KeepLocal);
    Refresh();
    RefreshMinionListCard();
    ShowPortrait();
    if (data && !data->CellBGSprite) Log::Error(data->Name + " is missing Cell BG Sprite!");
}

void CharacterCell::SimpleInit(int id, bool _isHero, int _level, int _playerLevel) {
    ID = id;
    isHero = _isHero;
    level = std::clamp(_level, 0, PlayerSaveDataManager::PLAYER_MAX_LEVEL);
    playerLevel = std::clamp(_playerLevel, 0, PlayerSaveDataManager::PLAYER_MAX_LEVEL);
    FindRow();
    if (data && !isHero) baseCard = UpgradeManager::UpgradeBaseCards(*data, level);
    isMaxLevel = !isHero && baseCard == 0;
    CollectProgress->object->Parent()->SetActive(false);
    ShowLevel();
    ShowPortrait();
}

void CharacterCell::FindRow() {
    if (isHero) data = PartyManager::instance->heroDatabase->datas[ID];
    else data = PartyManager::instance->minionDatabase->datas[ID];
}

void CharacterCell::ShowPortrait() {
    IconImage->SetPicture(data ? "Icon_" + data->Name : "");
    CharacterTypeBGImage->object->SetActive(data != nullptr);
    if (!data) return;
    IconBorder->color = CharacterColour(data->rare);
    if (data->CellBGSprite) {
        IconBackground->picture = data->CellBGSprite;
        IconBackground->color = data->CellBGColor;
    }
    CharacterTypeBGImage->color = EntryOr(ReferenceAssets::instance->CharacterTypeColors, data->characterType);
    CharacterTypeIconImage->picture = EntryOr(ReferenceAssets::instance->characterTypeSprites, data->characterType);
}

void CharacterCell::ShowLevel() {
    const bool hasLevel = data && !isLocked;
    LevelTextFilter->SetActive(hasLevel);
    if (!hasLevel) return LevelText->text.clear();
    LevelText->color = isHero ? glm::vec4(1) : CharacterColour(data->rare);
    if (isMaxLevel) LevelText->SetTerm("MaxLevel");
    else LevelText->SetTerm("Level", {ToText(level + 1)});
}

void CharacterCell::ShowProgress(int have, int need) {
    CollectProgress->fill = need > 0 ? std::min(static_cast<float>(have) / static_cast<float>(need), 1.f) : 1;
    CollectProgressText->text = need > 0 ? Format("{0}/{1}", have, need) : ToText(have);
}

// --- From the save ---

void CharacterCell::Refresh() {
    const OrderedMap<int, int>& levels = isHero ? Save().h_heroLevels : Save().p_minionLevels;
    isLocked = !data || !levels.contains(ID);
    level = isLocked ? 0 : levels.Get(ID);
    isUpgradable = isMaxLevel = false;
    if (!isLocked) isHero ? RefreshHero() : RefreshMinion();

    ShowLevel();
    CollectProgress->object->Parent()->SetActive(!isHero && !isLocked);
    for (const Ref<Object>& panel : LockPanels) panel->SetActive(isLocked);
    UpgradableIcon->SetActive(isUpgradable);
    if (LeaderMark) LeaderMark->SetActive(isHero && ID == Save().h_leader);
    isTimeLimit = !isHero && Save().p_timeLimitMinions.contains(ID);
    if (TimeLimitObj) TimeLimitObj->SetActive(isTimeLimit);
    if (isUpgradable) (isHero ? HeroViewController::instance->hasUpgradableItem : PartyViewController::instance->hasUpgradableItem) = true;
}

void CharacterCell::RefreshHero() {
    isUpgradable = Save().iap_coin >= UpgradeManager::HeroLevelUpCost(ID) && level < Save().pl_playerLevel;
    ShowProgress(level + 1, Save().pl_playerLevel + 1);
}

void CharacterCell::RefreshMinion() {
    if (!Save().p_minionCards.contains(ID)) Log::Warning(Format("refresh set minionID{0} failed{1}", ID, 0));
    currCard = Save().p_minionCards[ID];
    baseCard = UpgradeManager::UpgradeBaseCards(*data, level);
    isMaxLevel = baseCard == 0;
    isUpgradable = !isMaxLevel && currCard >= baseCard && Save().iap_coin >= UpgradeManager::UpgradeCost(*data, ID);
    ShowProgress(currCard, baseCard);

    std::vector<int>& counted = MissionManager::instance->maxLevelMisions;
    const bool isLent = Save().p_timeLimitMinions.contains(ID);
    if (!isMaxLevel || isLent || std::ranges::find(counted, ID) != counted.end()) return;
    counted.push_back(ID);
    MissionManager::UpdateMissionStatus(Mission::MissionType::UpgradeMinionToMax, ID);
}

void CharacterCell::RefreshMinionListCard() {
    const Ref<ExpeditionViewController> expeditions = ExpeditionViewController::instance;
    if (!expeditions || !expeditions->View->Active()) return;
    CollectProgress->object->Parent()->SetActive(false);
    LockPanels.at(0)->SetActive(isUsing);
    LockPanels.at(1)->SetActive(isUsing);
    LockPanels.at(0)->Child("symbol")->SetActive(false);
    DeployedLabel->SetActive(isUsing);
}

void CharacterCell::DrawUnlock() {
    for (const Ref<Object>& panel : LockPanels) panel->SetActive(false);
}

// --- Taps ---

void CharacterCell::OnClickHandle() {
    if (ExpeditionViewController::instance && ExpeditionViewController::instance->TakeCardTap(this)) return;
    if (!data) return;
    if (isHero)
        return HeroViewController::instance->ShowDetailView(ID, /*isUnlocked=*/Save().h_heroLevels.contains(ID), /*forceReload=*/false);
    if (PartyViewController::instance->isSwapMode) PartyViewController::instance->SwapCells(Ref<CharacterCell>(this));
    else PartyViewController::instance->SelectCell(this);
}

void CharacterCell::SimpleDisplayMinionOnClick() {
    if (const auto minion = std::dynamic_pointer_cast<MinionScriptData>(data))
        ReferenceAssets::instance->DisplayNewCardView(minion, /*showNewLabel=*/false, level, playerLevel);
}

void CharacterCell::OnCreate() {
    if (ID != 0) FindRow();  // a copy
}

void CharacterCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(IconImage, IconBackground, IconBorder, CharacterTypeIconImage, CharacterTypeBGImage, LevelText, LevelTextFilter, CollectProgress,
           CollectProgressText, UpgradableIcon, LockPanels, DeployedLabel, LeaderMark, TimeLimitObj);
    FIELDS(ID, level, playerLevel, baseCard, currCard, isHero, isUsing, isLocked, isUpgradable, isMaxLevel, isTimeLimit);
    CALLS(OnClickHandle, SimpleDisplayMinionOnClick, DrawUnlock);
}

}  // namespace game
