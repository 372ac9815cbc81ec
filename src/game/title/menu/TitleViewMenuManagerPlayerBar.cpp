// The player's bar at the top, and the buttons at the side.
#include "game/title/menu/TitleViewMenuManager.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/leaderboards/LeaderboardPlayerIcon.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/progression/gifts/GiftBoxViewController.h"
#include "game/progression/missions/MissionViewController.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/SubBox.h"
#include "game/shop/adverts/GetStaminaView.h"
#include "game/shop/screen/ShopViewController.h"
#include "game/title/map/TitleViewLevelProgressBar.h"
#include "game/title/map/WorldMapViewController.h"
#include "game/title/settings/SettingMenuViewController.h"
#include "game/title/settings/WebAddresses.h"
#include "game/title/special/SpecialLevelViewController.h"

namespace game {

void TitleViewMenuManager::ShowPlayerIconPanel(bool expand) {
    if (std::exchange(isPlayerIconPanelExpanded, expand) == expand) return;
    TopPannelUIAnim->Play(expand ? "TopPanelUIAnim_expand" : "TopPanelUIAnim_shrink");
    CollapseSideButtons();
    MoreButtonsAnim->object->SetActive(expand);
}

void TitleViewMenuManager::SetUpPlayerBar() {
    const PlayerSaveData& save = Save();
    const int required = PlayerSaveDataManager::instance->playerRequiredExp;
    for (const Ref<Text>& level : PlayerLevelText) level->text = ToText(save.pl_playerLevel + 1);
    PlayerNameText->text = RankingEventManager::MyName();
    if (save.IsPlayerMaxLevel()) DisplayPlayerMaxLevel();
    else UpdatePlayerExpText(save.pl_playerExp, required);
    for (const Ref<Image>& bar : PlayerProgress) bar->fill = static_cast<float>(save.pl_playerExp) / static_cast<float>(required);
    SetUpPlayerAvatar();
}

void TitleViewMenuManager::DisplayPlayerMaxLevel() {
    PlayerCurrExpText->object->Parent()->SetActive(false);
    PlayerMaxExpText->object->SetActive(true);
}

void TitleViewMenuManager::UpdatePlayerExpText(int curr, int req) {
    PlayerCurrExpText->text = ToText(curr);
    PlayerRequireExpText->text = ToText(req);
}

void TitleViewMenuManager::SetUpPlayerAvatar() { PlayerIcon->IconRefresh(); }

void TitleViewMenuManager::ShowPlayerProfilePopUp() { PlayerSaveDataManager::instance->ShowEditProfilePopUp(); }

void TitleViewMenuManager::ShowStaminaOffer() { ShopViewController::instance->DisplayGetStaminaView(); }

void TitleViewMenuManager::ShowShopSection(int index) { ShopViewController::instance->ShopSC(index); }

// --- Side buttons ---

void TitleViewMenuManager::MoreButtonOnClick() {
    isMoreButtonExpended = !isMoreButtonExpended;
    MoreButtonsAnim->Play("ExpendFunctionButtons", isMoreButtonExpended ? 1 : -1);
    if (isMoreButtonExpended) sideButtonsBack.Push(this, [this] { MoreButtonOnClick(); });
    else sideButtonsBack.Pop();
}

void TitleViewMenuManager::ShowMoreButton() { MoreButtonsObj->Show(); }

void TitleViewMenuManager::HideMoreButton() { MoreButtonsObj->Close(); }

void TitleViewMenuManager::CollapseSideButtons() {
    HideMoreButton();
    if (!isMoreButtonExpended) return;
    MoreButtonOnClick();
    MoreButtonsAnim->Freeze("ExpendFunctionButtons", 0);  // the column may be switched off before its motion ends
}

void TitleViewMenuManager::ShowSettingPopUp() {
    OpenPopUp<SettingMenuViewController>("TitleSettingMenu", this);
    CollapseSideButtons();
}

void TitleViewMenuManager::ShowGiftBox() {
    CollapseSideButtons();
    OpenPopUp<GiftBoxViewController>("GiftBox_Panel", this);
}

void TitleViewMenuManager::ShowQuestView() {
    CollapseSideButtons();
    QuestViewObj->Show();
    MissionViewController::instance->RefreshPage();
}

void TitleViewMenuManager::CloseQuestView() { QuestViewObj->Close(); }

void TitleViewMenuManager::UpdateGiftCount() {
    StopRoutine(giftCount);
    giftCount = StartRoutine(UpdateGiftCountIEnumerator());
}

Routine TitleViewMenuManager::UpdateGiftCountIEnumerator() {
    for (int shown = -1;;) {
        while (!PlayerSaveDataManager::instance->GiftDatas) co_await NextFrame();
        const int count = PlayerSaveDataManager::instance->GetGiftCount();
        if (std::exchange(shown, count) != count) {
            Log::Info("UpdateGiftCountIEnumerator: " + ToText(count));
            GiftCountObject->SetActive(count != 0);
            GiftCountText->text = ToText(count);
            UpdateMoreButtonNotiIcon();
        }
        co_await RealSeconds(1);  // gifts expire while the title is looked at
    }
}

void TitleViewMenuManager::UpdateMoreButtonNotiIcon() {
    const std::array badges{GiftCountObject, announcementNotiIcons.at(0), MissionViewController::instance->notiIcon};
    MoreButtonNotiObject->SetActive(std::ranges::any_of(badges, [](const Ref<Object>& badge) { return badge->ActiveSelf(); }));
}

// --- Pages outside the game ---

void TitleViewMenuManager::DiscordLink() { WebAddresses::OpenPage(WebAddresses::Get().chatServer); }

void TitleViewMenuManager::OpenPageLinkHandle(const std::string& firstLink, const std::string& backUpLink) {
    StartRoutine(OpenPageLink(firstLink, backUpLink));
}

// An app that takes the link also takes the focus.
Routine TitleViewMenuManager::OpenPageLink(std::string firstLink, std::string backUpLink) {
    leftApp = false;
    if (WebAddresses::OpenPage(firstLink)) co_await Seconds(1);
    if (!std::exchange(leftApp, false)) WebAddresses::OpenPage(backUpLink);
}

void TitleViewMenuManager::OnFocus(bool focused) {
    if (!focused) leftApp = true;
}

// --- What has changed elsewhere ---

void TitleViewMenuManager::UpdateUILanguage() {
    progressBar->UpdateTitleText();
    UpdateLinkAccountButton();
    MissionViewController::instance->RefreshCellText();
    ShopViewController::instance->UpdatePeriodPassCellRemainDay();
    ShopViewController::instance->UpdateCellLanguage();
    SpecialLevelViewController::instance->UpdateText();
    WorldMapViewController::instance->UpdateLanguage();
}

void TitleViewMenuManager::UpdateSkipAdText() {
    if (GetStaminaView::instance) GetStaminaView::instance->UpdateUI();
    ShopViewController::instance->UpdateSkipAdsText();
}

void TitleViewMenuManager::UpdateLinkAccountButton() {
    if (SettingMenuViewController::instance) SettingMenuViewController::instance->UpdateLinkAccountButton();
    FirebaseLoginManager::instance->ClearLoginPopUp();
}

}  // namespace game
