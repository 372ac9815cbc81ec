#include "game/progression/expeditions/ExpeditionCell.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/text/DateTime.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/tables/LevelDropRateScriptableObject.h"
#include "game/progression/expeditions/Expedition.h"
#include "game/progression/expeditions/ExpeditionDatabase.h"
#include "game/progression/expeditions/ExpeditionNotices.h"
#include "game/progression/expeditions/ExpeditionScriptableObject.h"
#include "game/progression/expeditions/ExpeditionViewController.h"
#include "game/shell/parts/LongPressButton.h"
#include "game/shell/screens/ShowOnly.h"
#include "game/shop/icons/ExpeditionItemIcon.h"

namespace game {

REGISTER(ExpeditionCell);

void ExpeditionCell::OnCreate() { LongPressButton::Animate(object); }

void ExpeditionCell::Init(const std::shared_ptr<Expedition>& e) {
    object->name = Format("Expedition{0}", e->ExpeditionID);
    TitleText->SetTerm(Format("Exped_{0}", e->ExpeditionID));
    Show(e, e->Definition());
}

void ExpeditionCell::Show(const std::shared_ptr<Expedition>& e, const std::shared_ptr<ExpeditionScriptableObject>& data) {
    expedition = e;
    expeditionData = data;
    StaminaUseText->text = ToText(data->StaminaNeeded);
    ReadClock();
    ShowRewards();
    ShowMembers();
}

// --- Its state and time ---

void ExpeditionCell::ReadClock() {
    look = !expedition->Started ? WAITING : expedition->IsCompleted() ? COMPLETED : RUNNING;
    const bool waits = look == WAITING;
    requireSecond = waits ? static_cast<double>(expeditionData->Seconds()) : expedition->GetRemainSecond();
    ShowOnly(CardButtonsContainer, look);
    ShowOnly(CountDownProgressObj, waits ? -1 : look == COMPLETED);
    StaminaUseText->object->Parent()->SetActive(waits);
    CountDownText->color = waits ? glm::vec4(1) : ExpeditionViewController::instance->colorProgressing;
    btn_autoArrange->interactable = waits;
    btn_start->Label()->SetTerm(waits ? "Exped_Start" : "Exped_AdventureTime");
    if (showFastDone && look != RUNNING) HideFastDonePopUp();
    shownSecond = -1;
    ShowTime();
}

void ExpeditionCell::UpdateTime(float deltatime) {
    if (look != RUNNING) return;
    requireSecond -= deltatime;
    if (requireSecond < 0) ReadClock();
    else ShowTime();
}

void ExpeditionCell::ShowTime() {
    const int second = static_cast<int>(requireSecond);
    if (std::exchange(shownSecond, second) == second) return;
    if (look == RUNNING) CountDownText->SetTerm("TimeLeft", {TimeSpanText(second)});
    else CountDownText->text = TimeSpanText(second);
    if (showFastDone) ExpeditionViewController::instance->FastDoneNoticeObj->RemainingTime->text = CountDownText->text;
}

std::string ExpeditionCell::TimeSpanText(int seconds) {
    const TimeSpan span = TimeSpan::FromSeconds(seconds);
    const std::string clock = Format("{0:00}:{1:00}:{2:00}", span.Hours(), span.Minutes(), span.Seconds());
    return span.Days() > 0 ? Format("{0}.{1}", span.Days(), clock) : clock;
}

// --- What it pays ---

// The currencies, the drops worth showing, and a plain icon for a table that has none of those.
static std::vector<BundleContent> RewardsToShow(const ExpeditionScriptableObject& data) {
    std::vector<BundleContent> rewards, unnamed;
    for (const auto& reward : Expedition::GetCurrencyReward(data, data.Level())) rewards.push_back(*reward);
    std::vector<SingleDropDataWithType> drops;
    const auto add = [&](const std::vector<SingleDropData>& entries, LootData::Type type) {
        const std::size_t before = drops.size();
        for (const SingleDropData& entry : entries)
            if (entry.showPriority > 0) drops.push_back({entry, type});
        if (drops.size() == before) unnamed.push_back(LootData{type, -1}.ToReward());
    };
    if (data.MinionReward) add(data.MinionReward->dropData_Minion, LootData::Type::Minion);
    if (data.EquipmentReward) add(data.EquipmentReward->dropData_Equipment, LootData::Type::Equipment);
    std::ranges::stable_sort(drops, std::greater(), [](const SingleDropDataWithType& drop) { return drop.data.showPriority; });
    for (const SingleDropDataWithType& drop : drops) rewards.push_back(drop.ToReward());
    rewards.insert(rewards.end(), unnamed.begin(), unnamed.end());
    return rewards;
}

void ExpeditionCell::ShowRewards() {
    const std::vector<BundleContent> rewards = RewardsToShow(*expeditionData);
    for (std::size_t i = 0; i < RewardItems.size(); ++i) {
        RewardItems[i]->object->SetActive(i < rewards.size());
        if (i < rewards.size()) RewardItems[i]->Init(rewards[i]);
    }
}

// --- Its team ---

void ExpeditionCell::ShowMembers() {
    for (int slot = 0; slot < Expedition::MINION_COUNT; ++slot) {
        const int minion = expedition->AssignedMinions[slot];
        if (ExpeditionDatabase::MayBeSent(minion)) memberIcons.at(slot)->Init({BundleContent::ContentType::Minion, minion});
        else memberIcons.at(slot)->ShowEmpty();
    }
    RefreshRequirements();
}

void ExpeditionCell::RefreshRequirements() {
    btn_start->interactable = CanStart();
    expedition->IsFullfilledTags(expeditionData->BonusTag, fullfilledBonus);
    ShowRequirements();
}

bool ExpeditionCell::CanStart() {
    const bool isMet = expedition->IsFullfilledTags(expeditionData->RequireTag, fullfilledRequirements);
    return isMet && !expedition->Started && !expedition->Holds(Expedition::EMPTY_SLOT);
}

static std::string TagName(MinionScriptData::Tag tag) {
    const bool isClass = ValueNamed<MinionScriptData::EthnicitySet>(NameOf(tag)).has_value();
    return Translations::Get(isClass ? "EthnicitySet" : "SkillsType") + " " + Translations::Get("TypeTag_" + ToText(static_cast<int>(tag)));
}

static void ShowTagLines(const Ref<Object>& lines, const std::vector<ExpeditionRequirement>& wanted, const std::vector<int>& counts) {
    constexpr glm::vec4 MET{0.6f, 1, 0.45f, 1};
    lines->Parent()->SetActive(!wanted.empty());
    for (std::size_t i = 0; i < wanted.size(); ++i) {
        const Ref<Object> line =
            std::cmp_less(i, lines->ChildCount()) ? lines->Child(static_cast<int>(i)) : Instantiate(lines->Child(0), lines);
        Text& text = *line->GetComponent<Text>();
        text.text = Format("{0} {1}/{2}", TagName(wanted[i].Tag), counts.at(i), wanted[i].Amount);
        text.color = counts[i] >= wanted[i].Amount ? MET : glm::vec4(1);
    }
}

void ExpeditionCell::ShowRequirements() {
    ShowTagLines(requirementBasic, expeditionData->RequireTag, fullfilledRequirements);
    ShowTagLines(requirementBonus, expeditionData->BonusTag, fullfilledBonus);
    NoWishesSign->SetActive(expeditionData->RequireTag.empty() && expeditionData->BonusTag.empty());
}

void ExpeditionCell::InitEmpty(bool broughtGemUnit, bool broughtPassUnit) {
    btn_buyByGem->object->SetActive(!broughtGemUnit);
    btn_buyByGem->Label()->text = ToText(GEM_TO_BUY_UNIT);
    btn_buyByPass->object->SetActive(!broughtPassUnit);
    ShowOnly(LockedObj->Children(), broughtGemUnit && broughtPassUnit);
    LockedObj->SetActive(true);
    ShowPanel(false);
}

// --- The panel ---

void ExpeditionCell::CellOnClick() {
    if (LockedObj->ActiveSelf()) return;
    const bool open = !isPanelOpen;
    for (const Ref<ExpeditionCell>& row : ExpeditionViewController::instance->cells) row->ShowPanel(open && row.Get() == this);
    if (open) StartRoutine(ScrollToCellAfter(0.4f));
}

void ExpeditionCell::ShowPanel(bool open) {
    if (std::exchange(isPanelOpen, open) == open) return;
    StopRoutine(panelMotion);
    panelMotion = StartRoutine(SelectMemberCellDisplayer());
}

Routine ExpeditionCell::SelectMemberCellDisplayer() {
    SelectMemberCell->object->SetActive(true);
    SelectMemberCell->Play(isPanelOpen ? "ExpeditionSelectMemberCellOpen" : "ExpeditionSelectMemberCellClose");
    co_await Seconds(0.4);
    SelectMemberCell->object->SetActive(isPanelOpen);
}

// Keeps the row in sight while panels open and close around it.
Routine ExpeditionCell::ScrollToCellAfter(float duration) {
    const Ref<ScrollView> list = GetComponentInParent<ScrollView>();
    for (const double end = Time::now + duration; Time::now <= end && !list->IsDragged();) {
        co_await NextFrame();
        list->Show(GetComponent<Rect>());
    }
}

void ExpeditionCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(TitleText, CountDownText, StaminaUseText, RewardItems, CountDownProgressObj, CardButtonsContainer);
    FIELDS(SelectMemberCell, requirementBasic, requirementBonus, NoWishesSign, memberIcons, btn_autoArrange, btn_start);
    FIELDS(LockedObj, btn_buyByPass, btn_buyByGem);
    CALLS(CellOnClick, ChooseMember, AutoArrange, StartExpedition, FinishExpedition, FastDone, BuyUnitByGem, BuyUnitByPass);
}

}  // namespace game
