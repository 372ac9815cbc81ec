// The buttons that events put on the world page, and their pieces of the bundle page.
#include "game/shop/screen/ShopViewController.h"

#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/events/raid/RaidBossEventButton.h"
#include "game/events/raid/RaidBossViewController.h"
#include "game/events/records/LimitEvent.h"
#include "game/events/records/RankingEvent.h"
#include "game/progression/login/LoginEvent.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/Open.h"
#include "game/shop/bundles/BundleSaleContainer.h"
#include "game/shop/cells/ShopCell.h"
#include "game/shop/panels/EventButtons.h"
#include "game/shop/tokens/EventMPStoreView.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

namespace {
constexpr int WHILE_RUNNING = 0;  // a display mode

// Pieces that stay away once their event's bundle is bought.
constexpr std::pair<const char*, ProductKey> HIDE_WHEN_BOUGHT_UI[] = {{"MusashiLimitedBundle_Button", ProductKey::RenBundle}};

bool Names(const std::string& key, const char* word) { return key.find(word) != std::string::npos; }

bool IsBoughtAway(const LimitEventBase& event, const std::string& key) {
    return std::ranges::any_of(HIDE_WHEN_BOUGHT_UI, [&](const auto& entry) {
        return key == entry.first && PlayerSaveDataManager::instance->CheckBundleReachBoughtLimit(entry.second, event.EventKey);
    });
}

// While only tokens can be spent, or results seen.
bool OutlastsEnd(const LimitEventBase& event, const std::string& key) {
    return Names(key, "MPStore") || Names(key, "FragmentEvent_Button") || dynamic_cast<const RankingEvent*>(&event);
}

// By its kind, then by its event's dates.
std::pair<int, double> RankOfButton(const LimitEventBase& event, const std::string& key) {
    constexpr std::pair<const char*, int> KINDS[] = {
        {"LoginEvent", 10}, {"EventMPStoreButton", 30}, {"DailyDungeonEvent", 40}, {"Boss", 10}};
    constexpr int PLAIN = 20;
    const auto kind = std::ranges::find_if(KINDS, [&](const auto& entry) { return Names(key, entry.first); });
    const auto datePriority = static_cast<double>(event.StartDate.Milliseconds() + event.GetEventEndDate().Milliseconds());
    return {kind == std::end(KINDS) ? PLAIN : kind->second, datePriority};
}

void OpenEventStore(const std::shared_ptr<LimitEvent>& sale, const std::string& buttonKey, const Ref<Object>& button) {
    const std::vector<std::string> parts = Split(buttonKey, '_');
    const std::string key = parts.size() > 1 ? "FragmentEventMenu_" + parts[1] : "EventMPStoreView";
    OpenPopUp<EventMPStoreView>(key, button, [sale](EventMPStoreView& view) { view.Init(sale); });
}

void EnterMiniGame(const std::shared_ptr<MiniGameRankingEvent>& ranking) {
    RankingEventManager::ShowRankingOf(ranking, /*heroID=*/0);
    AudioManager::instance->StopLevelMusic(/*isPuase=*/false);
    SceneController::instance->ChangeMainScene(SceneController::eScene::MiniGame, /*showLoading=*/true);
}
}  // namespace

void ShopViewController::SetUpEventUI(bool isShow, const EventRef& event, int displayMode) {
    if (isShow && (!event || eventDisplayMode.Get(event, -1) == displayMode)) return;
    if (!isShow && event && !displayEventUI.contains(event->EventKey)) return;
    CloseConfirmPopUp();
    Log::Info("!!! SetUpEventUI: " + ToText(isShow));
    if (isShow) ShowEventUI(event, displayMode);
    else if (event) RemoveEventUI(event);
}

void ShopViewController::ShowEventUI(const EventRef& event, int displayMode) {
    const bool isNew = !eventDisplayMode.contains(event);
    eventDisplayMode[event] = displayMode;
    const auto isShown = [&](const std::string& key) { return displayMode == WHILE_RUNNING || OutlastsEnd(*event, key); };
    if (isNew) {
        if (displayEventUI.contains(event->EventKey)) return;  // another event has that key
        displayEventUI[event->EventKey] = {};
        for (const ShopCellGenerateData& piece : event->ShopUIs)
            if (isShown(piece.keyString) && !IsBoughtAway(*event, piece.keyString)) LoadPiece(event, piece);
    } else {
        for (ContentHandle& piece : displayEventUI.Get(event->EventKey))
            if (!isShown(piece.Key())) piece.Release();
    }
}

void ShopViewController::LoadMissingPieces() {
    const auto hasFailed = [](const ContentHandle& piece) { return piece.IsValid() && piece.Failed(); };
    for (const auto& [event, displayMode] : eventDisplayMode) {
        const auto pieces = displayEventUI.find(event->EventKey);
        if (pieces == displayEventUI.end() || std::ranges::none_of(pieces->second, hasFailed)) continue;
        for (const ShopCellGenerateData& piece : event->ShopUIs) {
            const auto isIt = [&](const ContentHandle& made) { return made.Key() == piece.keyString && hasFailed(made); };
            if (std::erase_if(pieces->second, isIt) > 0) LoadPiece(event, piece);
        }
    }
}

void ShopViewController::RemoveEventUI(const EventRef& event) {
    if (EventMPStoreView::instance && EventMPStoreView::instance->eventData == event) EventMPStoreView::instance->CloseSelf();
    LimitTimeEvents.erase(event);
    for (ContentHandle& piece : displayEventUI.at(event->EventKey)) piece.Release();
    displayEventUI.erase(event->EventKey);
    if (std::dynamic_pointer_cast<RaidBossEvent>(event) && RaidBossViewController::instance)
        RaidBossViewController::instance->CloseEventView();
    if (!std::dynamic_pointer_cast<LimitEvent>(event)) return;
    for (const Ref<BundleSaleContainer>& container : bundleSaleContainers)  // what it sold for less comes back
        if (container) container->Refill();
}

void ShopViewController::AddEventTimerText(const EventRef& event, const Ref<Text>& text) {
    if (text && LimitTimeEvents.contains(event)) LimitTimeEvents.at(event).timerTexts.push_back(text);
}

// --- One piece ---

// A record may name what this build lacks; the event's other pieces don't depend on it.
void ShopViewController::LoadPiece(const EventRef& event, const ShopCellGenerateData& piece) {
    if (!Content::Exists(piece.keyString)) return Log::Error("An event names " + piece.keyString + ", which this build lacks");
    const auto setUp = [this, event, piece](const ContentHandle& made) {
        if (made.Failed()) return;
        Log::Info(Format("!!!!!!!!!! {0}, {1}, {2}", event->EventKey, piece.keyString, piece.targetParent));
        if (piece.targetParent == 0) SetUpWorldButton(event, piece.keyString, made.GetObject());
        else SetUpShopPiece(event, piece.targetParent, made.GetObject());
    };
    const Ref<Object> parent = EnumToTargetParent(piece.targetParent, piece.keyString);
    displayEventUI.at(event->EventKey).push_back(Content::Instantiate(piece.keyString, parent, this, setUp));
}

Ref<Object> ShopViewController::EnumToTargetParent(int targetParent, const std::string& key) const {
    if (targetParent != 0) return PanelScrollRectContents.at(BUNDLE_PAGE)->object;
    return WorldButtonPanels.at(Names(key, "LoginEvent") ? 1 : 0);
}

void ShopViewController::SetUpWorldButton(const EventRef& event, const std::string& key, const Ref<Object>& button) {
    constexpr int COUNTDOWN_CHILD = 4;
    const auto countDownOn = [&](const Ref<Text>& text) {
        AddEventTimerText(event, text);
        if (text) text->object->SetActive(false);  // OnUpdate shows it
    };
    PlaceAmongSiblings({button, RankOfButton(*event, key)});
    if (const Ref<OpenPanelButton> opener = button->GetComponent<OpenPanelButton>()) {
        opener->selfKey = key;
        countDownOn(opener->CountDownText);
    } else if (const Ref<Button> plain = button->GetComponent<Button>()) {
        if (const Ref<Object> countDown = button->Child(COUNTDOWN_CHILD)) countDownOn(countDown->GetComponent<Text>());
        if (std::function<void()> click = ClickOf(event, key, button)) plain->click.Add(this, std::move(click));
    }
}

// None where the button handles its click itself.
std::function<void()> ShopViewController::ClickOf(const EventRef& event, const std::string& key, const Ref<Object>& button) {
    if (const auto sale = std::dynamic_pointer_cast<LimitEvent>(event); sale && Names(key, "MPStore"))
        return [sale, key, button] { OpenEventStore(sale, key, button); };
    if (const auto login = std::dynamic_pointer_cast<LoginEvent>(event)) return [login] { login->ShowRewardPopUp(/*isAuto=*/false); };
    if (event->OpenAllDailyDungeon) return [] { ShowSpecialLevels(); };
    if (const auto raid = std::dynamic_pointer_cast<RaidBossEvent>(event)) {
        const Ref<RaidBossEventButton> cell = button->GetComponent<RaidBossEventButton>();
        if (!cell) return {};
        cell->cachedEvent = raid;
        cell->inTitleView = !TitleViewMenuManager::instance->displayingRaidBossMode;
        cell->UpdateLanguage();
        raidBossCell.push_back(cell);
        return {};
    }
    if (const auto ranking = std::dynamic_pointer_cast<MiniGameRankingEvent>(event)) return [ranking] { EnterMiniGame(ranking); };
    const Ref<BossLoopButton> bossLoop = button->GetComponent<BossLoopButton>();
    if (!bossLoop) return [this] { ShopSC(BUNDLES); };
    bossLoop->cachedEventKey = event->EventKey;
    return {};
}

void ShopViewController::SetUpShopPiece(const EventRef& event, int targetParent, const Ref<Object>& piece) {
    const Ref<BundleSaleContainer> container = piece->GetComponent<BundleSaleContainer>();
    const auto sale = std::dynamic_pointer_cast<LimitEvent>(event);
    if (container && sale) return AdditionalBundleHandle(container, targetParent, sale);
    for (const Ref<ShopCell>& cell : piece->GetComponentsInChildren<ShopCell>()) {
        shopCells.push_back(cell);
        cell->Init();
    }
}

void ShopViewController::AdditionalBundleHandle(const Ref<BundleSaleContainer>& container, int targetParent,
                                                const std::shared_ptr<LimitEvent>& ev) {
    AddEventTimerText(ev, container->TimerText);
    bundleSaleContainers.push_back(container);
    PlaceAmongSiblings({container->object, {targetParent, 0}});
    container->Init(ev, /*periodPass=*/false);
}

// Ranked pieces stand before whatever else their parent holds.
void ShopViewController::PlaceAmongSiblings(RankedPiece piece) {
    const auto standsBefore = [&](const RankedPiece& other) {
        return other.object && other.object->Parent() == piece.object->Parent() && other.rank <= piece.rank;
    };
    piece.object->SetSiblingIndex(static_cast<int>(std::ranges::count_if(rankedPieces, standsBefore)));
    rankedPieces.push_back(std::move(piece));
}

}  // namespace game
