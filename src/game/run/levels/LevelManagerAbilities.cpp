// The abilities that a run offers: their pool, the draw, and the pick.
#include "game/run/levels/LevelManager.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FacebookLogEvent.h"
#include "game/combat/units/Hero.h"
#include "game/control/input/InputController.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/abilities/RandomSkillDatabase.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/LevelDropRateScriptableObject.h"
#include "game/run/choice/AbilityIcon.h"
#include "game/run/choice/AngelBlessViewController.h"
#include "game/run/choice/RadialSelectSkill.h"
#include "game/run/choice/SelectAbilityCell.h"
#include "game/run/choice/TrialModeAbilitySelectViewController.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/flow/RunState.h"
#include "game/run/rooms/Room.h"
#include "game/shell/device/DebugLogDisplayer.h"
#include "game/shell/screens/Open.h"
#include "game/shop/adverts/AdsCell.h"
#include "game/tools/bench/DebugAbilityButton.h"

namespace game {

namespace {

using Abilities = std::vector<LevelManager::Ability>;

bool Heals(const LevelManager::Ability& ability) {
    return ability->type == AbilityScriptableObject::Type::HealHero || ability->type == AbilityScriptableObject::Type::FullHeal;
}

// -1: there is none.
int IndexByName(const Abilities& abilities, const std::string& name) {
    const auto found = std::ranges::find(abilities, name, &AbilityScriptableObject::name);
    return found == abilities.end() ? -1 : static_cast<int>(found - abilities.begin());
}

// Where a stored pick stands now. Another version of the game may have it elsewhere.
int PlaceOf(const Abilities& abilities, int index, const std::string& name) {
    const bool isThere = index >= 0 && index < std::ssize(abilities) && abilities[static_cast<std::size_t>(index)]->name == name;
    return isThere ? index : IndexByName(abilities, name);
}

}  // namespace

// --- The pool ---

void LevelManager::FillAbilityPool(int heroIndex) {
    const std::vector<HeroAbilitiesData>& lists = abilityDatabase->abilitiesData;
    for (const int list : {heroIndex, 0})
        if (list >= 0 && list < std::ssize(lists))
            std::ranges::copy(lists[static_cast<std::size_t>(list)].ability, std::back_inserter(abilityPool));
    std::erase(abilityPool, nullptr);
}

void LevelManager::InitAbilityPool(int heroIndex) {
    FillAbilityPool(heroIndex);
    std::erase_if(abilityPool, [heroIndex](const Ability& ability) { return std::ranges::count(ability->excludeHeroID, heroIndex) > 0; });
    RemoveWhatIsIdleHere();
    if (RunState::IsTrial()) return;
    const int heroLevel = Save().h_heroLevels.Get(heroIndex);
    std::erase_if(abilityPool, [heroLevel](const Ability& ability) { return ability->requiredHeroLevel > heroLevel; });
    if (currDropRateData->dropRate_Coin <= 0) RemoveFromPool("Gold Find");
}

void LevelManager::RemoveWhatIsIdleHere() {
    const auto remove = [this](const Abilities& idle) {
        std::erase_if(abilityPool, [&idle](const Ability& ability) { return std::ranges::count(idle, ability) > 0; });
    };
    const bool isTrial = RunState::IsTrial();
    if (RunState::IsRaidOrTrial()) {
        std::erase_if(abilityPool, Heals);
        remove(isTrial ? abilityDatabase->idleInTrials : abilityDatabase->idleInRaids);
    }
    const auto isFree = [](int minion) { return minion == PlayerSaveData::EMPTY_MINION; };
    if (isTrial || std::ranges::all_of(Save().p_usingMinion, isFree)) remove(abilityDatabase->idleAlone);
}

void LevelManager::RemoveFromPool(const std::string& name) {
    if (const int index = IndexByName(abilityPool, name); index >= 0) abilityPool.erase(abilityPool.begin() + index);
}

void LevelManager::RemoveMuiltSkill(const Ability& ability) {
    if (!ability->allowMultiple) RemoveFromPool(ability->name);
    ExclusiveAbilities(*ability);
}

void LevelManager::ExclusiveAbilities(const AbilityScriptableObject& ability) {
    const float chance = ability.excludeSkillPercentage;
    for (const Ability& other : ability.mutuallyExclusiveAbilities) {
        if (!other) continue;
        if (chance <= 0) RemoveFromPool(other->name);
        else if (chance < 1) excludeAbilityRate[other] = excludeAbilityRate.Get(other, 1) * chance;
    }
}

std::vector<std::shared_ptr<Picture>> LevelManager::AbilityIcons() const {
    std::vector<std::shared_ptr<Picture>> icons;
    for (const Abilities* list : {&abilityPool, &selectedAbilities})
        for (const Ability& ability : *list) icons.push_back(ability->icon);
    return icons;
}

// --- The draw ---

bool LevelManager::CheckForExcludeAbility(const Ability& ability) const {
    return excludeAbilityRate.contains(ability) && Random::Value() > excludeAbilityRate.at(ability);
}

// When too few pass the tests, the cards are filled with those that don't.
std::vector<int> LevelManager::DrawAbilities(int count, bool fairy) const {
    constexpr int MOST_TRIES = 1000;  // for one card
    constexpr int FAIRY_CELL = 1;
    const int size = static_cast<int>(abilityPool.size());
    const int heal = fairy ? IndexByName(abilityPool, "Full Heal") : -1;
    std::vector<int> drawn;
    for (int tries = 0; std::ssize(drawn) < std::min(count, size); ++tries) {
        const bool isGift = heal >= 0 && std::ssize(drawn) == FAIRY_CELL;
        const int index = isGift ? heal : Random::Range(0, size);
        if (!isGift) {
            if (std::ranges::count(drawn, index)) continue;
            const Ability& ability = abilityPool[static_cast<std::size_t>(index)];
            const bool isTwin = !fairy && std::ranges::any_of(drawn, [&](int other) { return abilityPool[other]->name == ability->name; });
            const bool isUnfit = isTwin || CheckForExcludeAbility(ability) || (selectedAbilities.empty() && ability->isHideInFirstPick);
            if (isUnfit && tries < MOST_TRIES) continue;
        }
        drawn.push_back(index);
        tries = 0;
    }
    return drawn;
}

void LevelManager::DisplayAbilitySelectView(bool fairy) {
    if (!SelectAbilityView) return RunState::Set(RunState::State::Playing);  // a run without a display
    if (abilityPool.size() < selectAbilityCells.size()) return FinishChoice();
    if (RunState::IsTrial()) {
        using View = TrialModeAbilitySelectViewController;
        OpenPopUp<View>("TrialModeAbilitySelectView", this, [this](View& view) { view.Init(abilityPool); }, [this] { FinishChoice(); });
        return;
    }
    radialSelectSkill->Init();
    rerollAdsCell->object->SetActive(true);
    RollAbility(/*reroll=*/false, fairy);
}

void LevelManager::RerollAbility() {
    if (!SelectAbilityView->Active()) return;
    rerollAdsCell->object->SetActive(false);
    RollAbility(/*reroll=*/true, /*fairy=*/false);
}

void LevelManager::RollAbility(bool reroll, bool fairy) {
    rerollAdsCell->AbilityCellInit();
    StopRoutine(rerollDelay);
    rerollDelay = StartRoutine(AllowReroll(reroll));
    SelectAbilityView->SetActive(true);
    choiceTime.Set(this);
    ShowPickCount();
    radialSelectSkill->WaitForReveal();
    const std::vector<int> drawn = DrawAbilities(static_cast<int>(selectAbilityCells.size()), fairy);
    for (std::size_t i = 0; i < drawn.size(); ++i)
        selectAbilityCells[i]->Init(drawn[i], abilityPool[static_cast<std::size_t>(drawn[i])], AbilityIcons(), reroll);
}

Routine LevelManager::AllowReroll(bool reroll) {
    co_await RealSeconds(SelectAbilityCell::REVEAL_SECONDS);
    rerollAdsCell->SceneAllowToClick(/*resetForcePlay=*/!reroll);
}

// --- The pick ---

int LevelManager::PicksInARow() const {
    return RunState::IsRaid() ? RAID_BOSS_ABILITY_COUNT : RunState::IsTrial() ? TRIAL_ABILITY_COUNT : 0;
}

void LevelManager::ShowPickCount() {
    const int needed = PicksInARow();
    radialSelectSkill->SelectingAbilityCountText->text = needed > 0 ? Format("({0}/{1})", selectedAbilities.size() + 1, needed) : "";
}

void LevelManager::SelectAbility(int index) {
    if (!SelectAbilityView->Active()) return;  // a second finger in the same frame
    const Ability ability = abilityPool.at(static_cast<std::size_t>(index));
    ApplyAbility(index, /*apply=*/true);
    FacebookLogEvent::Tracking(FacebookLogEvent::TrackingEvent::SelectAbility, {ability->name});
    if (std::ssize(selectedAbilities) < PicksInARow() && abilityPool.size() >= selectAbilityCells.size())
        return RollAbility(/*reroll=*/false, /*fairy=*/false);
    AbilityDescriptionAnimation(*ability);
    FinishChoice();
}

void LevelManager::SelectAbility(const Ability& ability) {
    const auto found = std::ranges::find(abilityPool, ability);
    if (found == abilityPool.end()) return;
    const Ability kept = ability;  // the caller's may be the pool's own entry
    ApplyAbility(static_cast<int>(found - abilityPool.begin()), /*apply=*/true);
    AbilityDescriptionAnimation(*kept);
    debugShowAllAbilitiesView->SetActive(false);
    FinishChoice();
}

// One that is broken must not hold a choice open, or keep the others from the leader.
void LevelManager::GiveToLeader(const Ability& ability) {
    World::Try(ability->name, [&] { ability->ApplyAbility(/*skipBasicRecalculate=*/false, nullptr, /*oppositeSkill=*/false); });
}

void LevelManager::ApplyAbility(int index, bool apply) {
    const Ability ability = abilityPool[static_cast<std::size_t>(index)];
    if (apply) GiveToLeader(ability);
    ApplySelectedAbilityHandle(ability, index);
}

void LevelManager::ApplySelectedAbilityHandle(Ability ability, int index) {
    GenerateAbilityIconInPauseView(ability);
    selectedAbilityIndexes.push_back(index);
    selectedAbilities.push_back(ability);
    if (!ability->allowMultiple) abilityPool.erase(abilityPool.begin() + index);
    ExclusiveAbilities(*ability);
}

// The first choice of a run commits its stamina: until then the player can leave for nothing.
void LevelManager::FinishChoice() {
    SelectAbilityView->SetActive(false);
    const Ref<QuestManager> run = QuestManager::instance;
    if (run->restartData) {
        if (!selectAbilityRoom) run->SaveRestartGameData(/*nextMap=*/false);  // else it is stored with the end of its room
    } else if (run->startsRun && !RunState::IsTrial() && !RunState::IsFirstRun()) {
        PlayerSaveDataManager::instance->SpendStamina();
        run->InitRestartData();
    }
    ResumeAfterChoice();
}

void LevelManager::ResumeAfterChoice() {
    choiceTime.Release();
    if (!isGoingToNextLevel) RunState::Set(RunState::State::Playing);
    UnblockUsingSkill();
    if (const Ref<Room> room = std::exchange(selectAbilityRoom, nullptr)) room->RoomClear();
}

void LevelManager::UnblockUsingSkill() {
    if (!unblocking) unblocking = StartRoutine(UnblockLater());
}

Routine LevelManager::UnblockLater() {
    co_await Seconds(0.5);
    InputController::instance->blockUsingSkill = false;
}

void LevelManager::ShowAngelBlessUI() {
    InputController::instance->blockUsingSkill = true;
    if (abilityPool.empty()) return ResumeAfterChoice();
    const auto fill = [this](AngelBlessViewController& view) {
        AngelBlessView = &view;
        HideAbilityDescriptionBlock();  // of a pick just before
        view.Init();
    };
    OpenPopUp<AngelBlessViewController>("AngelBlessView", this, fill, [this] { ResumeAfterChoice(); });
}

Routine LevelManager::TakeLateBlessing(Ability ability) {
    while (SelectAbilityView->Active() || AngelBlessView) co_await NextFrame();  // open cards know their places in the pool
    const auto found = std::ranges::find(abilityPool, ability);
    if (found == abilityPool.end()) co_return;  // the player has picked it meanwhile
    ApplyAbility(static_cast<int>(found - abilityPool.begin()), /*apply=*/true);
    QuestManager::instance->SaveRestartGameData(/*nextMap=*/false);
}

// --- Choices that were made before ---

void LevelManager::LoadRestartGameAbilities(bool apply) {
    if (!QuestManager::instance->restartData) return;
    const RestartGameData stored = *QuestManager::instance->restartData;
    const std::vector<std::string>& names = stored.selectedAbilityNames;
    for (std::size_t pick = 0; pick < stored.selectedAbilityIndexes.size(); ++pick) {
        const int index = PlaceOf(abilityPool, stored.selectedAbilityIndexes[pick], pick < names.size() ? names[pick] : "");
        if (index >= 0) {
            ApplyAbility(index, apply && !Heals(abilityPool[static_cast<std::size_t>(index)]));
            continue;
        }
        const Ref<Hero> hero = PartyManager::instance->SpawnedHero;
        Log::Error(Format("Ability pool get unexpected ability: {0}", index));
        Log::Error(Format("{0} ability pool count: {1}", hero ? hero->object->name : "", abilityPool.size()));
        DebugLogDisplayer::instance->UpdateLog("RestartGameAbility/", /*hide=*/true, /*completePath=*/false);
    }
}

void LevelManager::ReApplyHeroAbilities() {
    for (const Ability& ability : Abilities(selectedAbilities)) GiveToLeader(ability);
}

// --- Descriptions ---

void LevelManager::ShowAbilityDescriptionBlock(int index) {
    const AbilityScriptableObject& ability = *abilityPool.at(static_cast<std::size_t>(index));
    abilityEffectBlockText->text = ability.GetTranslatedDesc(/*inEquipment=*/false, /*highlight=*/true);
    abilityEffectTextGO->SetActive(true);
}

void LevelManager::HideAbilityDescriptionBlock() {
    abilityEffectTextGO->SetActive(false);
    abilityDescriptionRect->object->SetActive(false);
}

// It stays for a moment while play goes on, then slides away.
void LevelManager::AbilityDescriptionAnimation(const AbilityScriptableObject& ability) {
    abilityDescriptionBlockText->text = ability.GetTranslatedDesc(/*inEquipment=*/false, /*highlight=*/true);
    abilityDescriptionRect->object->SetActive(true);
    abilityDescriptionAnim->Play("AbilityDescriptionAnimation");
}

void LevelManager::GenerateAbilityIconInPauseView(const Ability& ability) {
    if (AbilityIconPrefab) Instantiate(AbilityIconPrefab, pauseMenuAbilityContainer)->GetComponent<AbilityIcon>()->Init(ability);
}

void LevelManager::ShowAbilityDescriptionInPauseMenu(const Ability& ability) {
    pauseMenuDescriptionText->text = Format("<color=#FFAA00>{0}</color>\n<color=#FFFFFF>{1}</color>", ability->GetTranslatedName(),
                                            ability->GetTranslatedDesc(/*inEquipment=*/false, /*highlight=*/true));
}

void LevelManager::HideAbilityDescriptionInPauseMenu() {
    pauseMenuDescriptionText->SetTerm(pauseMenuAbilityContainer->ChildCount() > 0 ? "PauseMenuCheckAbilityMsg" : "Pause_NoAbilities");
}

void LevelManager::DebugShowAllAbilities() {
    debugShowAllAbilitiesView->SetActive(true);
    debugShowAllAbilitiesContainer->DestroyChildren();
    for (const Ability& ability : abilityPool)
        Instantiate(debugAbilityBtnPrefab, debugShowAllAbilitiesContainer)->GetComponent<DebugAbilityButton>()->Init(ability);
}

}  // namespace game
