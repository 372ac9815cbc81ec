#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/content/Content.h"
#include "engine/motion/Tween.h"
#include "game/Prelude.h"
#include "game/progression/draws/LuckyDrawPool.h"
#include "game/shop/purchases/ProductKey.h"

namespace game {

class BundleSaleContainer;
class ConfirmToBuyController;
class LimitEvent;
class LimitEventBase;
class LuckyDrawBag;
class LuckyDrawData;
class MPStoreCell;
class PeriodPassCell;
class RaidBossEventButton;
class ShopCell;
class ShopCellBase;
class ShopDrawCell;
class ShopItemCell;
class SubBox;
struct MPStoreData;
struct ShopCellGenerateData;

// What the shop knows of an event that it shows.
struct ShopLimitEvent {
    std::shared_ptr<LimitEventBase> limitEvent;
    double timer = 0;                   // seconds until its next change
    std::vector<Ref<Text>> timerTexts;  // all show it; those that are gone drop out
    bool eventIsEnd = false;            // only its tokens can still be spent
};

struct PickUpCellData {
    Ref<ShopDrawCell> cell;
    double timer = 0;  // seconds until its pool ends
};

// The shop tab, and what events add to it and to the world page. docs/shop.md tells how it is put together.
class ShopViewController : public Component {
public:
    enum Page { MAIN_PAGE, BUNDLE_PAGE, TOKEN_PAGE };
    // For ShopSC. Those below 0 lie on the bundle page.
    enum Section { PASSES = -4, HERO_BUNDLES = -3, LEVEL_BUNDLES = -2, BUNDLES = -1, CHESTS = 0, GEM_PACKS = 1, COINS = 2, MAIN = 10 };

    static inline Ref<ShopViewController> instance;
    static constexpr std::array<int, 4> chestFreeTime{86400, 604800, 86400, 604800};  // seconds until a chest is free again
    static constexpr std::array<int, 5> PICK_UP_PATIO_COUNTS{10, 35, 80, 200, 500};   // draws that a pick-up costs, by rarity

    // "1d1h", "59m59s"; the short form has only the larger unit.
    static std::string SecondToDateString(int s, bool shortForm);
    static void ShowTimeLeft(const Ref<Text>& text, double seconds);

    void Init();
    void UpdateDrawCellTimer();  // all countdowns, after the clock was corrected
    void UpdateCellLanguage();

    // --- Pages ---
    std::vector<Ref<Rect>> PanelScrollRectContents;  // by page; the parent of each scrolls, fades and slides it
    Ref<Object> ShopTopTitleButtonsContainer;        // a button for each page
    OrderedMap<int, Ref<Object>> sections;           // by Section; without an entry a jump leads to the top
    Ref<Canvas> TopGemsPanelCanvas;                  // the title's currencies
    int currentShopPage = BUNDLE_PAGE;

    void ShopSC(int index);     // opens the shop at a Section
    void ShowHeroSale(int id);  // the same where that hero is sold now, for less or at the full price
    void SwitchPage(int nextPageIndex);

    // --- Pop-ups ---
    Ref<ConfirmToBuyController> confirmToBuyPopUp;  // while it is open

    void ShowConfirmToBuy(const Ref<ShopItemCell>& cell);
    void ShowConfirmToBuy(const Ref<ShopCell>& cell);
    void DisplayGemsNotEnoughPopUp();
    void HideGemsNotEnoughPopUp();
    void DisplayGetStaminaView();
    void LuckyDrawBagSetUp(const std::shared_ptr<LuckyDrawBag>& bag, int price);

    // --- For real money ---
    OrderedMap<ProductKey, Ref<ShopItemCell>> shopIAPCells;  // those that are always there
    Ref<Object> GemsShopContainerObj;
    Ref<Object> BundlePanelPrepareTextObj;                       // until the store is ready
    std::vector<Ref<BundleSaleContainer>> bundleSaleContainers;  // the first holds the heroes for gems
    Ref<BundleSaleContainer> periodPassCellsContainer;
    std::vector<Ref<PeriodPassCell>> periodPassCells;

    void OfferFirstPass();  // leads there, and asks as if it had been tapped
    void UpdatePeriodPassCellRemainDay();
    void RemoveHeroShopCell(int id);

    // --- For gems and coins ---
    void UpdateShopCellPriceText();
    void UpdateShopCoinCellPriceText() { UpdateShopCellPriceText(); }

    // --- Draws ---
    std::vector<std::shared_ptr<LuckyDrawPool>> BundleDrawPools;  // rewards name them by their index
    std::shared_ptr<Picture> DrawPickUpDateSprite;
    Ref<ShopDrawCell> pickUpCell;                                 // a template
    std::vector<Ref<Object>> drawCellContainers;                  // of those, by LuckyDrawPool::Type
    OrderedMap<std::string, PickUpCellData> shopPickUpCellDatas;  // by pool name
    OrderedMap<LuckyDrawPool::Type, int> pickUpPoolLoadedImageCount;
    std::vector<Ref<ShopDrawCell>> drawCells;  // the chests that are not free yet
    Ref<Object> notiIcon;                      // counts those that are
    Ref<Text> notiIconText;

    // A reward names a pool by its index in BundleDrawPools, or as one of these.
    static constexpr int MINION_PICK_UP = -100, EQUIPMENT_PICK_UP = -101;
    std::shared_ptr<LuckyDrawData> DrawPool(int number) const;  // none: there is no such one
    static bool HasPool(int number);
    static LuckyDrawPool::Type KindOfPool(int number);

    void SetUpPickUp(bool init);  // false: only their countdowns
    void StartDrawingSetUp(const std::shared_ptr<LuckyDrawData>& pool, int count, bool isFreeDraw);
    void ShowPickUpItemDetail(const LuckyDrawData& poolData);
    bool CheckRedeemPickUpByDrawCount(const std::string& key, int targetRarity);  // and takes them
    void UpdateNotiIcon(int addOn);
    void UpdateSkipAdsText();

    // --- The week's token store ---
    OrderedMap<int, Ref<Object>> MPStoreObjects;  // its sections, by MPStoreProduct::MPType
    std::vector<Ref<MPStoreCell>> MPStoreMinionCells, MPStoreEquipmentCells, MPStoreEmeraldCells;
    Ref<Text> MPMinionText, MPEquipmentText, MPEmeraldText;
    std::vector<Ref<Text>> MPStoreRemainTimeTexts;
    Ref<Object> MPStoreClosedObj;  // while no section is shown

    void SetMPStore(const std::shared_ptr<MPStoreData>& week);  // none: it is closed
    void UpdateMPCountText();

    // --- Events ---
    OrderedMap<std::shared_ptr<LimitEventBase>, ShopLimitEvent> LimitTimeEvents;  // filled by the schedule
    std::vector<Ref<Object>> WorldButtonPanels;                                   // on the world page: left, right
    std::vector<Ref<RaidBossEventButton>> raidBossCell;

    void LoadMissingPieces();  // of events, which have failed to load
    // Display mode 0: it runs; 1: only its tokens can be spent, or its results seen.
    void SetUpEventUI(bool isShow, const std::shared_ptr<LimitEventBase>& event, int displayMode);
    void AddEventTimerText(const std::shared_ptr<LimitEventBase>& event, const Ref<Text>& text);

    void OnCreate() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    using EventRef = std::shared_ptr<LimitEventBase>;

    // A button or container of an event; the lowest rank stands first among its siblings.
    struct RankedPiece {
        Ref<Object> object;
        std::pair<int, double> rank;
    };

    Routine WaitForStore();
    void InitIAPCells();
    void OpenAt(Page page, const Ref<Object>& place);
    Routine SwitchPageIEnumerator(int next);
    void ShowFilms(bool isDisplay);
    Routine PressFirstPass();
    void CloseConfirmPopUp();
    void UpdatePickUpCells(LuckyDrawPool::Type type, const std::vector<std::shared_ptr<LuckyDrawData>>& pools);
    Routine WaitForMPStore();

    void ShowEventUI(const EventRef& event, int displayMode);
    void RemoveEventUI(const EventRef& event);
    void LoadPiece(const EventRef& event, const ShopCellGenerateData& piece);
    Ref<Object> EnumToTargetParent(int targetParent, const std::string& key) const;
    void SetUpWorldButton(const EventRef& event, const std::string& key, const Ref<Object>& button);
    std::function<void()> ClickOf(const EventRef& event, const std::string& key, const Ref<Object>& button);
    void SetUpShopPiece(const EventRef& event, int targetParent, const Ref<Object>& piece);
    void AdditionalBundleHandle(const Ref<BundleSaleContainer>& container, int targetParent, const std::shared_ptr<LimitEvent>& ev);
    void PlaceAmongSiblings(RankedPiece piece);

    std::vector<Ref<ShopCell>> shopCells;  // of the layout and of events, whatever their currency
    std::vector<Ref<ShopCellBase>> CountDownShopCells;
    Ref<SubBox> gemsNotEnoughPopUpCached;
    Routine pageSwitch;
    Tween scrolling;
    int notiIconCount = 0;
    std::shared_ptr<MPStoreData> mpStoreWeek;
    double mpStoreTimer = 0;                                             // seconds
    double sinceCountdowns = 0;                                          // seconds
    OrderedMap<std::string, std::vector<ContentHandle>> displayEventUI;  // by event
    OrderedMap<EventRef, int> eventDisplayMode;                          // stays, so that what was removed doesn't come back
    std::vector<RankedPiece> rankedPieces;
};

}  // namespace game
