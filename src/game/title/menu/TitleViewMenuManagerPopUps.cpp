// The pop-ups that the title opens by itself, and their queue.
#include "game/title/menu/TitleViewMenuManager.h"

#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/cloud/screens/LinkAccountController.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/records/LimitEventBase.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/PopUpViewBase.h"
#include "game/shop/adverts/AdsManager.h"
#include "game/shop/panels/LevelBundleUnlockPopUpView.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/title/notices/UniWebViewLoader.h"
#include "game/title/profile/PlayerEditNamePopUpView.h"
#include "game/title/settings/WebAddresses.h"

namespace game {

void TitleViewMenuManager::AddPopUpEvent(std::function<void()> action) {
    popUpActions.push_back(std::move(action));
    if (popUpQueue == Queue::Idle) OpenNextPopUp();
}

// Views that can also be opened by hand, or by an act's reward, call it in any case.
void TitleViewMenuManager::ClosePopUpEvent() {
    if (popUpQueue == Queue::Showing) OpenNextPopUp();
}

void TitleViewMenuManager::GoOnAfterShow() {
    const bool isOverAnother = std::ranges::any_of(FindAll<PopUpViewBase>(), [](const auto& view) { return view->isTitlePopUpEvent; });
    if (!isOverAnother) ClosePopUpEvent();
}

void TitleViewMenuManager::ReleasePopUps() {
    if (popUpQueue == Queue::Held) OpenNextPopUp();
}

void TitleViewMenuManager::OpenNextPopUp() {
    if (isTutorialRunning) {
        popUpQueue = Queue::Held;
        return;
    }
    popUpQueue = Queue::Showing;
    while (!popUpActions.empty()) {
        const std::function<void()> open = std::move(popUpActions.front());
        popUpActions.pop_front();
        if (World::Try(object, open)) return;
    }
    popUpQueue = Queue::Idle;
    CheckTutorial();
    if (currTutorialPhase == BREAKTHROUGH && !hasTutorialFailed) StartTutorial(BREAKTHROUGH, 0.2f);
}

template <class T> void TitleViewMenuManager::OpenQueued(const std::string& key, std::function<void(T&)> fill) {
    if (!OpenPopUp<T>(key, this, std::move(fill), [this] { ClosePopUpEvent(); })) ClosePopUpEvent();
}

void TitleViewMenuManager::QueueStartUpPopUps() {
    IAPManager::instance->CheckAutoPopUpForLoginEvents();
    const PlayerSaveDataManager& saved = *PlayerSaveDataManager::instance;
    const int pack = saved.showLevelBundlePopUp;
    if (pack > 0 && !saved.CheckBundleReachBoughtLimit(static_cast<ProductKey>(pack), /*eventKey=*/"")) {
        AddPopUpEvent([this] {
            if (lastViewIndex != WORLD_TAB) return ClosePopUpEvent();  // on a later visit: a lesson has led the player elsewhere
            OpenQueued<LevelBundleUnlockPopUpView>("PopUp_LevelBundleUnlock", [](LevelBundleUnlockPopUpView& view) {
                view.Init();
                PlayerSaveDataManager::instance->showLevelBundlePopUp = 0;
            });
        });
    }
    if (Save().pl_playerName.value_or("").empty())
        AddPopUpEvent(
            [this] { OpenQueued<PlayerEditNamePopUpView>("PlayerInitNamePopUp", [](PlayerEditNamePopUpView& view) { view.Init(); }); });
}

// What the common announcement says of an event, where the texts tell of it.
static void TellOfEvent(const Object& view, const std::string& key) {
    for (const auto& [part, what] : {std::pair("title", "_Title"), std::pair("motto", "_Motto")})
        if (const std::string term = LimitEventBase::TermOf(key, what); !term.empty())
            view.FindDeep(part)->GetComponent<Text>()->SetTerm(term);
}

// Those that were announced on this device, with a '|' between them.
static std::string AnnouncedEvents() { return NewPlayerPrefs::GetString("EventPopUpKey", "Event_NewYear2023"); }

static bool IsAnnounced(const std::string& key) { return std::ranges::count(Split(AnnouncedEvents(), '|'), key) > 0; }

void TitleViewMenuManager::ShowEventPopUp(const std::string& key) {
    if (IsAnnounced(key)) return;
    AddPopUpEvent([this, key] {
        // It may have been queued twice. Who doesn't see the events' buttons is told on a later visit.
        if (IsAnnounced(key) || !LeftEvents->ActiveSelf() || lastViewIndex != WORLD_TAB) return ClosePopUpEvent();
        const bool hasOwn = Content::Exists("EventPopUp_" + key);
        OpenQueued<PopUpViewBase>(hasOwn ? "EventPopUp_" + key : "EventPopUp", [=](PopUpViewBase& view) {
            view.isTitlePopUpEvent = true;
            view.Init();
            if (!hasOwn) TellOfEvent(*view.object, key);
            NewPlayerPrefs::SetString("EventPopUpKey", AnnouncedEvents() + "|" + key, /*forceUpdate=*/true);
        });
    });
}

void TitleViewMenuManager::CheckForRating(bool mustShow) {
    constexpr int STAMINA_BETWEEN_PROMPTS = 100;
    if (Save().isUserRated || NewPlayerPrefs::GetBool("isLastGameLose", true)) return;
    if (!mustShow && NewPlayerPrefs::GetInt("RatingWaitCount", 0) < STAMINA_BETWEEN_PROMPTS) return;
    if (WebAddresses::Get().storePage.empty()) return;  // there is nowhere to rate
    AddPopUpEvent([] {
        NewPlayerPrefs::SetInt("RatingWaitCount", 0);
        NewPlayerPrefs::Flush();
        GameManager::instance->AskForReview();
    });
}

// --- Notices ---

void TitleViewMenuManager::CheckVersionUpdated() {
    if (currTutorialPhase != NO_TUTORIAL || Save().notRedeemLevel >= 0) return;
    if (!std::exchange(SceneController::instance->tryLoadTitleView, false)) return;
    FirebaseUtility::isNoticeShow([self = Ref(this)](bool isNew) {
        if (!self || !isNew) return;
        if (AdsManager::instance->isTracking) self->AddPopUpEvent([self] { self->ShowAnnouncementWebView(/*isAuto=*/true); });
        else self->ShowNoticeBadges(true);
    });
}

void TitleViewMenuManager::ShowNoticeBadges(bool shown) {
    for (const Ref<Object>& badge : announcementNotiIcons) badge->SetActive(shown);
    UpdateMoreButtonNotiIcon();
}

void TitleViewMenuManager::ShowAnnouncementWebView(bool isAuto) {
    const auto goOn = [this, isAuto] {
        if (isAuto) ClosePopUpEvent();
    };
    if (!AdsManager::instance->isTracking && !acceptGoogleCookies) {
        OpenPopUp<AnnouncementAskCookiesPopUpView>("GoogleCookiesAcceptPopUp", this);
        return goOn();
    }
    const auto fill = [isAuto](UniWebViewLoader& view) {
        view.isTitlePopUpEvent = isAuto;
        view.Init();
    };
    if (!OpenPopUp<UniWebViewLoader>("AnnouncementView", this, fill, goOn)) goOn();
    CollapseSideButtons();
    ShowNoticeBadges(false);
}

void TitleViewMenuManager::DisplayFacebookConflictPopUp() {
    if (LinkAccountController::instance) LinkAccountController::instance->UIBlock->SetActive(false);
    OpenPopUp<PopUpViewBase>("FacebookAccountConflictPopUp", this);
}

}  // namespace game
