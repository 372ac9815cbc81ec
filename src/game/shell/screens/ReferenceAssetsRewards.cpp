// The cards and rewards that the player is shown.
#include "engine/content/Content.h"
#include "engine/views/layout/Canvas.h"
#include "engine/views/widgets/Button.h"
#include "engine/views/widgets/Image.h"
#include "engine/views/widgets/ScrollView.h"
#include "engine/views/widgets/Text.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/roster/cards/CardSequence.h"
#include "game/roster/cards/EquipmentBriefView.h"
#include "game/roster/minions/MinionDetailView.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

// --- A new card ---

// What the two card views have in common: each lies above the one before.
void ReferenceAssets::ShowNewPopUp(const Ref<Object>& view, const Ref<Object>& newLabel, bool showNewLabel) {
    constexpr int LOWEST_ORDER = 1006;
    if (const Ref<Canvas> canvas = view->GetComponentInChildren<Canvas>()) canvas->order = LOWEST_ORDER + NewPopUpViewCount;
    const Ref<Object> cover = view->Child("Cover");
    const Ref<Image> shade = (cover ? cover : view)->GetComponent<Image>();
    if (shade && NewPopUpViewCount > 0) shade->color.a = 0;  // or many would add up to black
    ++NewPopUpViewCount;
    if (newLabel) newLabel->SetActive(showNewLabel);
    view->SetActive(true);
}

void ReferenceAssets::DisplayNewCardView(const std::shared_ptr<MinionScriptData>& data, bool showNewLabel, int level, int playerLevel) {
    Content::Instantiate("NewCardMenu", SafetyArea, this, [=, this, hold = HoldUI(this)](const ContentHandle& made) {
        if (made.Failed()) return CardSequence::CardClosed();
        const Ref<MinionDetailView> view = made.GetObject()->GetComponentInChildren<MinionDetailView>();
        view->InitView(data, /*showUpgrade=*/false, level, playerLevel);
        ShowNewPopUp(made.GetObject(), view->NewLabelObject, showNewLabel);
    });
}

void ReferenceAssets::DisplayNewEquipmentView(const std::shared_ptr<Equipment>& equipment, bool showNewLabel, bool myEquipment) {
    const auto fill = [=](EquipmentBriefView& view) { view.Init(equipment, /*equiping=*/false, nullptr, myEquipment); };
    if (myEquipment) OpenEquipmentView(showNewLabel, fill);
    else OpenPopUp<EquipmentBriefView>("ItemCardView", this, fill);  // which tells of its potentials, too
}

void ReferenceAssets::DisplayNewEquipmentView(int dataTreeID, int rareInt, bool showNewLabel) {
    OpenEquipmentView(showNewLabel, [=](EquipmentBriefView& view) { view.Init(dataTreeID, rareInt); });
}

void ReferenceAssets::OpenEquipmentView(bool showNewLabel, std::function<void(EquipmentBriefView&)> fill) {
    Content::Instantiate("NewItemCardView", SafetyArea, this, [=, this, hold = HoldUI(this)](const ContentHandle& made) {
        if (made.Failed()) return CardSequence::CardClosed();
        const Ref<EquipmentBriefView> view = made.GetObject()->GetComponentInChildren<EquipmentBriefView>();
        fill(*view);
        ShowNewPopUp(made.GetObject(), view->NewLabelObject, showNewLabel);
        const Ref<ScrollView> scroll = made.GetObject()->GetComponentInChildren<ScrollView>();
        if (scroll && scroll->content) StartRoutine(LayoutRebuildHelper(scroll->content->object, 0.1f));
    });
}

// --- Rewards ---

void ReferenceAssets::SetUpRewardView(std::vector<std::shared_ptr<BundleContent>> rewards, bool apply) {
    const auto isDraw = [](const std::shared_ptr<BundleContent>& reward) {
        return reward->contentType == BundleContent::ContentType::SpecificPoolDraw;
    };
    const auto show = [=, this](const ContentHandle& made) {
        if (made.Failed()) return;
        const Ref<Object> cells = OpenRewardView(made.GetObject(), {});
        for (const std::shared_ptr<BundleContent>& reward : rewards)
            if (!isDraw(reward)) AddRewardCell(cells, [reward](RedeemItemCell& cell) { cell.Init(*reward); });
    };
    if (!std::all_of(rewards.begin(), rewards.end(), isDraw)) Content::Instantiate("RedeemView", SafetyArea, this, show);
    if (!apply) return;
    // At once, since the scene may end before the view is there. What they open is asked for later, and so lies above it.
    for (const std::shared_ptr<BundleContent>& reward : rewards)
        World::Try(object, [&] { reward->Apply(/*displayNewLater=*/false, /*drawImmediately=*/true); });
}

void ReferenceAssets::SetUpRewardView(std::vector<RewardEntry> rewards, bool isTimeLimit, const std::string& msg) {
    Content::Instantiate("RedeemView", SafetyArea, this, [=, this](const ContentHandle& made) {
        if (made.Failed()) return;
        const Ref<Object> cells = OpenRewardView(made.GetObject(), msg);
        for (const auto& [kind, amount, id, rarity] : rewards)
            AddRewardCell(cells, [=](RedeemItemCell& cell) { cell.Init(kind, amount, id, rarity, isTimeLimit); });
    });
}

Ref<Object> ReferenceAssets::OpenRewardView(const Ref<Object>& view, const std::string& msg) {
    const Ref<Object> cells = view->Child("Cells");
    rewardViews.push_back({view, {}});
    rewardViews.back().back.Push(view, [this, view] { CloseRewardView(view); });
    cells->FindDeep("CloseButton")->GetComponent<Button>()->click.Add(this, [this, view] { CloseRewardView(view); });
    const Ref<Object> line = view->FindDeep("Message");
    if (line && msg.find_first_not_of(" \t\r\n") != std::string::npos) {
        line->GetComponentInChildren<Text>()->text = msg;
        line->SetActive(true);
    }
    return cells;
}

void ReferenceAssets::AddRewardCell(const Ref<Object>& cells, std::function<void(RedeemItemCell&)> fill) {
    Content::Instantiate("RedeemItemCell", cells, cells, [fill = std::move(fill)](const ContentHandle& made) {
        if (!made.Failed()) fill(*made.GetObject()->GetComponent<RedeemItemCell>());
    });
}

void ReferenceAssets::CloseRewardView() {
    std::erase_if(rewardViews, [](const RewardView& entry) { return !entry.view; });
    if (!rewardViews.empty()) CloseRewardView(rewardViews.back().view);
}

void ReferenceAssets::CloseRewardView(const Ref<Object>& view) {
    const auto found = std::find_if(rewardViews.begin(), rewardViews.end(), [&](const RewardView& entry) { return entry.view == view; });
    if (found == rewardViews.end()) return;
    RewardView closing = *found;
    rewardViews.erase(found);
    closing.back.Pop();
    Content::ReleaseInstance(closing.view);
}

}  // namespace game
