#include "game/events/raid/RaidBossLeaderboardRecordPopUpView.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/drawing/renderers/Renderer.h"
#include "engine/motion/Animator.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/combat/displays/CharacterStateEffectControl.h"
#include "game/combat/units/Hero.h"
#include "game/data/abilities/RandomSkillDatabase.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/equipment/HeroEquipmentPos.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/data/tables/Tables.h"
#include "game/events/leaderboards/Waiting.h"
#include "game/events/raid/EquipmentDisplayRecordCell.h"
#include "game/roster/cards/CharacterCell.h"
#include "game/roster/rules/Slots.h"
#include "game/run/choice/AbilityIcon.h"
#include "game/run/levels/LevelManager.h"
#include "game/shell/parts/DisplayModel.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(RaidBossLeaderboardRecordPopUpView);

namespace {
// None for an empty slot, and for what no item can be.
std::shared_ptr<Equipment> CheckedItem(const std::shared_ptr<Equipment>& written) {
    if (!written || !PartyManager::instance->equipmentDatabase->data.Has(written->dataTreeID)) return nullptr;
    const int rarity = static_cast<int>(written->rare);
    if (rarity < 0 || rarity >= Equipment::RARE_COUNT) return nullptr;
    auto item = std::make_shared<Equipment>(*written);
    item->ID = 0;  // the number means one of its owner's items, not one of the player's
    item->level = std::clamp(item->level, 0, Equipment::LEVEL_BOUND.back());
    item->upgrade.resize(std::min<std::size_t>(item->upgrade.size(), item->DataTree()->potentialCount));
    for (UpgradeDeco& potential : item->upgrade)
        if (!potential.HasAbility()) potential = {};
    item->Init(/*isEquip=*/false);
    return item;
}

// A line-up was written by another player's game, which may be newer, or broken, or lie.
RankingEventManager::RaidBossSingleRecord Checked(RankingEventManager::RaidBossSingleRecord lineUp) {
    const PartyManager& party = *PartyManager::instance;
    lineUp.heroLevel = std::clamp(lineUp.heroLevel, 0, PlayerSaveDataManager::PLAYER_MAX_LEVEL);
    lineUp.equipments.resize(std::tuple_size_v<PlayerSaveData::Equippings>);
    for (std::shared_ptr<Equipment>& item : lineUp.equipments) item = CheckedItem(item);
    std::erase_if(lineUp.minions, [&](const auto& minion) {
        return !party.minionDatabase->datas.Has(minion.ID) || party.minionDatabase->datas[minion.ID]->rare == CharacterRarity::NotAvailable;
    });
    std::erase_if(lineUp.selectedSkills,
                  [](const auto& skill) { return !Tables::Get<RandomSkillDatabase>()->Find(skill.first, skill.second); });
    lineUp.selectedSkills.resize(std::min<std::size_t>(lineUp.selectedSkills.size(), LevelManager::RAID_BOSS_ABILITY_COUNT));
    for (int slot = 0; slot < Slots::FACE; ++slot)
        if (!party.equipmentDatabase->data.Has(lineUp.skins[slot])) lineUp.skins[slot] = 0;
    if (lineUp.skins[Slots::FACE] > static_cast<int>(FaceExpression::Halloween2)) lineUp.skins[Slots::FACE] = 0;
    return lineUp;
}
}  // namespace

void RaidBossLeaderboardRecordPopUpView::Init(const std::string& eventKey, const RankingEventManager::ScoreData& scoreData) {
    Begin(scoreData.userName, scoreData.score);
    const auto show = [this, hero = RankingEventManager::currRankHeroID](const auto&, const RankingEventManager::Record& record) {
        const auto raid = std::dynamic_pointer_cast<const RankingEventManager::RaidBossLeaderboardRecord>(record);
        if (raid && raid->BestRecords.contains(hero)) Show(raid->BestRecords.at(hero));
        else GiveUp();
    };
    RankingEventManager::GetUserRecord(scoreData.userID, RankingEvent::EventType::RaidBoss, {this, show}, eventKey,
                                       /*saveMyRecord=*/false);
}

void RaidBossLeaderboardRecordPopUpView::Init(const std::string&, const LineUp& previousRecord) {
    Begin(RankingEventManager::MyName(), previousRecord.score);
    Show(previousRecord);
}

void RaidBossLeaderboardRecordPopUpView::Begin(const std::string& playerName, std::int64_t score) {
    instance = this;
    waiting = std::make_shared<Waiting>(this);
    UIMenuBox->SetActive(false);
    PlayerNameText->text = playerName;
    ScoreText->text = ToText(score, "N0");
    Init();
}

void RaidBossLeaderboardRecordPopUpView::GiveUp() {
    waiting.reset();
    ReferenceAssets::instance->DisplayFailureMessage("LeaderboardRecord_LoadingFailure", /*isSuccess=*/false);
    ClosePopUp();
}

void RaidBossLeaderboardRecordPopUpView::Show(const LineUp& lineUp) {
    const auto& heroes = PartyManager::instance->heroDatabase->datas;
    if (!heroes.Has(lineUp.heroID)) return GiveUp();
    cachedRecord = Checked(lineUp);
    HeroNameText->SetTerm("C_" + heroes[lineUp.heroID]->Name);
    HeroLevelText->SetTerm("Level", {ToText(cachedRecord.heroLevel + 1)});
    ShowEquipment();
    ShowAbilitiesAndMinions();
    StartRoutine(SetUpModel(heroes[lineUp.heroID]->Name));
}

void RaidBossLeaderboardRecordPopUpView::ShowEquipment() {
    for (std::size_t slot = 0; slot < HeroEquipmentCells.size(); ++slot) {
        const std::shared_ptr<Equipment>& item = cachedRecord.equipments.at(slot);
        EmptyEquipmentCellObjs.at(slot)->SetActive(!item);
        HeroEquipmentCells[slot]->object->SetActive(item != nullptr);
        if (item) HeroEquipmentCells[slot]->Init(item, /*equiping=*/false, /*isFusing=*/false, /*applyEffect=*/false);
    }
}

void RaidBossLeaderboardRecordPopUpView::ShowAbilitiesAndMinions() {
    for (const auto& [list, id] : cachedRecord.selectedSkills)
        Instantiate(abilityIconTemplate, AbilityIconContainer)->Init(Tables::Get<RandomSkillDatabase>()->Find(list, id));
    const auto& minions = cachedRecord.minions;
    NoMinionObj->SetActive(minions.empty());
    for (std::size_t i = 0; i < MinionCells.size(); ++i) {
        MinionCells[i]->object->SetActive(i < minions.size());
        if (i < minions.size()) MinionCells[i]->SimpleInit(minions[i].ID, /*_isHero=*/false, minions[i].level, cachedRecord.playerLevel);
    }
}

// --- The model. Without it the line-up is shown all the same. ---

Routine RaidBossLeaderboardRecordPopUpView::SetUpModel(std::string heroName) {
    constexpr int PIXELS = 640;
    heroWorldUICached = Content::Instantiate(heroWorldUIRef, nullptr, this);
    while (!heroWorldUICached.IsDone()) co_await NextFrame();
    if (const Ref<Object> booth = heroWorldUICached.GetObject()) {
        const auto pose = [this](const ContentHandle& made) {
            if (!made.Failed()) Pose(made.GetObject()->GetComponent<Hero>());
        };
        const ContentHandle model = Content::Instantiate("Ref_" + heroName, booth->Child("HeroPlace"), this, pose);
        while (!model.IsDone()) co_await NextFrame();
        HeroRawImage->picture = booth->GetComponentInChildren<Camera>()->target = Picture::Blank(PIXELS, PIXELS);
        HeroRawImage->object->SetActive(true);
    }
    waiting.reset();
    UIMenuBox->SetActive(true);
}

void RaidBossLeaderboardRecordPopUpView::Pose(const Ref<Hero>& hero) {
    hero->SetUpIdleModel();
    if (hero->stateEffectControl) hero->stateEffectControl->object->SetActive(false);
    if (const Ref<Object> torch = hero->object->FindDeep("HeroTorchLight")) torch->SetActive(false);
    hero->charAnim->object->AddComponent<DisplayModel>();
    hero->charAnim->SetTrigger("Demo");
    for (const Ref<Renderer>& renderer : hero->object->GetComponentsInChildren<Renderer>()) renderer->object->layer = Layers::Named("UI");
    Dress(hero);
}

void RaidBossLeaderboardRecordPopUpView::Dress(const Ref<Hero>& hero) {
    for (int slot = 0; slot < Slots::FACE; ++slot) {
        const int skin = cachedRecord.skins[slot];
        if (skin >= 1) PartyManager::instance->equipmentDatabase->data[skin]->ShowSkin(hero);
        else if (slot < std::ssize(HeroEquipmentCells) && cachedRecord.equipments.at(slot)) HeroEquipmentCells[slot]->ApplyVisual(hero);
    }
    const Ref<HeroEquipmentPos> places = hero->GetComponentInChildren<HeroEquipmentPos>();
    if (places && cachedRecord.skins[Slots::FACE] > 0) places->DrawFaceSkin(cachedRecord.skins[Slots::FACE]);
}

void RaidBossLeaderboardRecordPopUpView::OnDestroy() {
    waiting.reset();
    heroWorldUICached.Release();  // with the hero in it
}

void RaidBossLeaderboardRecordPopUpView::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(UIMenuBox, PlayerNameText, ScoreText, HeroNameText, HeroLevelText, HeroRawImage, heroWorldUIRef, EmptyEquipmentCellObjs,
           HeroEquipmentCells, abilityIconTemplate, AbilityIconContainer, MinionCells, NoMinionObj);
}

}  // namespace game
