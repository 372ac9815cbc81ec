// What the player does with a row: fills it, sends it off, calls it home, claims it, and buys room for another team.
#include "game/progression/expeditions/ExpeditionCell.h"

#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/rewards/RewardNews.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/expeditions/Expedition.h"
#include "game/progression/expeditions/ExpeditionDatabase.h"
#include "game/progression/expeditions/ExpeditionNotices.h"
#include "game/progression/expeditions/ExpeditionScriptableObject.h"
#include "game/progression/expeditions/ExpeditionViewController.h"
#include "game/progression/missions/MissionViewController.h"
#include "game/shell/device/NotificationManager.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

static void Refuse(const char* term) { ReferenceAssets::instance->DisplayFailureMessage(term, /*isSuccess=*/false); }

void ExpeditionCell::ChooseMember(int slot) {
    if (expedition->Started) return;
    ExpeditionViewController::instance->OpenMemberSelection(this, slot);
}

void ExpeditionCell::AutoArrange() {
    ExpeditionViewController::instance->FillMembers(this);
    if (!CanStart()) Refuse("Exped_AutoMemberNotFulfill");
}

// --- The start ---

void ExpeditionCell::StartExpedition() {
    if (TitleViewMenuManager::instance->stamina < expeditionData->StaminaNeeded) return Refuse("Msg_StaminaNotEnough");
    btn_start->interactable = btn_autoArrange->interactable = false;
    // A new day may come before the answer: then this row is gone.
    FirebaseUtility::HasInternet([self = Ref(this), hold = ReferenceAssets::instance->HoldUI(this)](bool isOnline) {
        hold->Release();
        if (!self) return;
        self->ReadClock();
        self->RefreshRequirements();
        if (!self->IsActive()) return;
        if (!isOnline) return Refuse("Msg_NoNetwork");
        if (!self->CanStart()) return;
        if (ExpeditionViewController::instance->RefreshRemainingTeams()) self->Depart();
        else Refuse("Msg_LoadingError");  // how many teams there are
    });
}

void ExpeditionCell::Depart() {
    TitleViewMenuManager& title = *TitleViewMenuManager::instance;
    ExpeditionViewController& screen = *ExpeditionViewController::instance;
    if (!title.IsStaminaEnough(expeditionData->StaminaNeeded, /*startGame=*/true)) return Refuse("Msg_StaminaNotEnough");
    screen.ReorderCells(expedition->ExpeditionID, ExpeditionDatabase::CountOnBoard([](const Expedition& entry) { return entry.Started; }));
    expedition->StartExpedition();
    PlayerSaveDataManager::instance->SpendStamina();
    title.SetUpStaminaBar();
    title.SetUpRequiredStamina();  // the play button's cost was taken for this one's

    ReadClock();
    RefreshRequirements();
    ShowPanel(false);
    screen.InitMinionList();
    screen.RefreshRemainingTeams();
    StartRoutine(ScrollToCellAfter(0.4f));
}

// --- The claim ---

void ExpeditionCell::FinishExpedition() {
    if (!expedition->IsClaimable()) return ReadClock();
    Log::Info(Format("Expedition -- finished expedition (ID: {0})", expedition->ExpeditionID));
    ExpeditionViewController& screen = *ExpeditionViewController::instance;
    const Expedition::Rewards rewards = expedition->GetReward(expeditionData->Level());
    // The board comes first: whatever fails in the show after it, the rewards can't be claimed again.
    if (!ExpeditionDatabase::IsDayOver()) screen.CreateExpedition();
    screen.RemoveCell(this);
    MissionViewController::instance->RedeemGetPlayerExp(expeditionData->PlayerExp());
    const auto news = std::make_shared<RewardNews>();  // until the cards have turned
    for (const std::shared_ptr<BundleContent>& reward : rewards) reward->Apply(news);
    screen.InitMinionList();
    const Ref<ExpeditionDoneViewController> show = Instantiate(screen.DoneNoticeObj, screen.View);
    show->news = news;
    show->Init({expedition->AssignedMinions.begin(), expedition->AssignedMinions.end()}, rewards, expeditionData->PlayerExp());
}

// --- For gems ---

void ExpeditionCell::FastDone() {
    ReadClock();
    if (look != RUNNING) return;
    const int price = Expedition::FastDonePrice(expedition->GetRemainSecond());
    ExpeditionFastDoneViewController& box = *ExpeditionViewController::instance->FastDoneNoticeObj;
    box.Init(/*fastDone=*/true, price);
    box.BtnConfirm->click.Add(this, [this, price] { PayForFastDone(price); });
    box.hidden.Add(this, [this] { showFastDone = false; });
    box.RemainingTime->text = CountDownText->text;
    showFastDone = true;
}

void ExpeditionCell::PayForFastDone(int price) {
    if (expedition->IsCompleted()) return ReadClock();
    if (Save().iap_gem < price) return Refuse("Msg_GemNotEnough");
    Log::Info("Expedition -- fast done successful.");
    ReferenceAssets::instance->DisplayFailureMessage("Exped_CalledHome", /*isSuccess=*/true);
    expedition->EndTime = 0;
    SaveEntryChanged(Save().ex_expeditions, expedition->ExpeditionID);
    NotificationManager::instance->SetNotification(NotificationManager::NotificationType::ExpeditionFinish);
    PlayerSaveDataManager::instance->UpdateGem(price, /*add=*/false);
    ReadClock();
    const int claimable = ExpeditionDatabase::CountOnBoard([](const Expedition& entry) { return entry.IsClaimable(); });
    ExpeditionViewController::instance->ReorderCells(expedition->ExpeditionID, claimable - 1);
    StartRoutine(ScrollToCellAfter(0.1f));
}

void ExpeditionCell::HideFastDonePopUp() { ExpeditionViewController::instance->FastDoneNoticeObj->Close(); }

void ExpeditionCell::BuyUnitByGem() {
    ExpeditionFastDoneViewController& box = *ExpeditionViewController::instance->FastDoneNoticeObj;
    box.Init(/*fastDone=*/false, GEM_TO_BUY_UNIT);
    box.BtnConfirm->click.Add(this, [this] { PayForTeam(); });
}

void ExpeditionCell::PayForTeam() {
    HideFastDonePopUp();
    if (Save().iap_gem < GEM_TO_BUY_UNIT) return Refuse("Msg_GemNotEnough");
    ExpeditionViewController& screen = *ExpeditionViewController::instance;
    screen.ReorderCells(expedition->ExpeditionID, ExpeditionDatabase::MaxPlayerExpeditionCount());
    --Save().ex_locked;
    SaveChanged(Save().ex_locked);
    PlayerSaveDataManager::instance->UpdateGem(GEM_TO_BUY_UNIT, /*add=*/false);
    screen.buyingCell = this;
    screen.OnBuyExpeditionUnitSuccess();
}

void ExpeditionCell::BuyUnitByPass() {
    ExpeditionViewController::instance->CloseView(/*expandTopPanel=*/true);
    ShopViewController::instance->OfferFirstPass();
}

}  // namespace game
