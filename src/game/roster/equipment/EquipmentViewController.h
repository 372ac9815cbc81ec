#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/content/Content.h"
#include "game/roster/rules/FuseChoice.h"
#include "game/shell/screens/BackEntry.h"

namespace game {

class ChangeEquipmentSkinViewController;
class EquipScrollViewController;
class EquipmentCell;
class EquipmentDetailView;
class EquipmentSkinCell;
class SkinSystemConfirmBoxView;
class SubBox;

// The pages of the hero tab, on which items are worn, levelled, fused and taken apart, and heroes dressed (docs/roster.md).
//
// It keeps no list of its own: whatever changes the save is followed by Refresh(), which draws it anew. Every operation that
// spends something asks the save again as it does so, whatever the widgets showed.
class EquipmentViewController : public Component {
public:
    static inline Ref<EquipmentViewController> instance;
    static constexpr int HERO_PAGE = 0, EQUIP_PAGE = 1, FUSE_PAGE = 2, SKIN_PAGE = 3;

    // --- Pages, badges and the list (EquipmentViewController.cpp) ---
    Ref<ClipPlayer> TopAnim, BottonAnim;
    std::vector<Ref<Object>> pages;         // by index; Equip and Skin share theirs
    std::vector<Ref<Object>> SubNotiIcons;  // by page
    Ref<Object> NotiIcon;                   // on the tab; may be none
    Ref<EquipScrollViewController> scrollView;
    Ref<Object> EquipTools, SkinTools;     // above the list
    std::vector<Ref<Object>> FilterMarks;  // on the buttons for sorting, while some sorts are hidden
    Ref<Text> StoneCountText;
    Ref<Text> NoEquipTextInEquipAndSkinText;
    int currPageIndex = HERO_PAGE;
    bool equipmentBarExtended = false;

    void Init(bool init);  // false: the tab opens; true: the save is read anew
    void SwitchSubPage(int subpageIndex);
    std::pair<std::string, bool> GetAnimationName(int caseIndex) const;  // to that page, or -1: to the world; and whether it plays forward
    void HeroViewMoveOut();
    void Refresh();
    void AddNewEquipmentCell();  // an item was made; many in a frame cost one Refresh()
    void SetNotiIcon(bool enable, int index);
    void CheckUpgradable();

    // --- Wearing (EquipmentViewControllerSlots.cpp) ---
    std::vector<Ref<EquipmentCell>> EquipingTrans;  // by slot
    Ref<Object> UnequipTargetPosition;

    static int PartIndex(const Equipment& eq);  // the leader's slot for it; -1: it can't be worn
    static bool CanUse(const Equipment& eq);    // put on or take off, while the leader is shown
    void CheckToEquip();
    void ReEquipAll(int oldHero, int newHero);  // another hero is looked at, or he has become the leader

    // --- One item (EquipmentViewControllerItems.cpp) ---
    std::shared_ptr<Equipment> selectedEquipment;  // the one in the detail view
    Ref<EquipmentDetailView> DetailView;           // while it is open

    void SelectEquipment(const Ref<EquipmentCell>& selectedCell);
    void GetDetailView(const Ref<EquipmentCell>& eqCell);
    void Upgrade();
    void DisplayDismantleConfirmView(const std::shared_ptr<Equipment>& eq);
    void Dismantle(const std::shared_ptr<Equipment>& eq);
    void RemoveEquipment(const std::shared_ptr<Equipment>& eq, int id = -1);  // -1: its own

    // --- Choosing what to fuse (EquipmentViewControllerAnvil.cpp), and fusing it (EquipmentViewControllerFusing.cpp) ---
    std::vector<Ref<EquipmentCell>> SynthesisTargetContainers;  // the main item and two materials, each in a socket of its own
    Ref<Button> SynthesisButton;                                // its children say "fuse" and "break through"
    Ref<Object> SynthesisButtonLock;
    std::vector<Ref<EquipScrollViewController>> fuseScrollView;  // all candidates, the previous record's, the main item's
    Ref<EquipmentCell> SynthesisRecordContainer;                 // the item that was fused last
    Ref<Object> SynthesisFilterLock;
    Ref<Object> NoFuseEquipTextObject;
    Ref<Object> FuseStage;
    Ref<Image> FuseRawImageContainer;  // shows the smithy
    Ref<SubBox> FuseInfoViewPopUp;
    FuseChoice fuseChoice;
    FuseCounts typeWeaponCount;
    BackEntry fusePageBack;  // back to the Equip page; the title takes it out while another tab is open

    void ToggleSynthesisRecordFilter();
    void Synthesis();

    // --- Looks (EquipmentViewControllerSkins.cpp) ---
    std::vector<Ref<EquipmentSkinCell>> equipmentSkinCells;  // by slot
    Ref<Object> SkinSlots;                                   // holds them
    Ref<Object> CamButton;
    glm::vec4 skinCellColor{1};
    bool ClearingHair = false;  // a forced look hides the hair; the next change of looks reads and lowers it

    void SkinCellOnClickHandle(int partIndex);
    void SetSkinID(int id, int partIndex, bool forcePart);

    // --- Faces and poses (EquipmentViewControllerFaces.cpp). The buttons' clicks are bound here, by their places. ---
    std::vector<Ref<Button>> faceSkinBtns, faceBoothBtns;  // by face
    std::vector<Ref<Button>> poseBoothBtns;                // at rest, then the poses
    std::vector<Ref<Button>> specialPoseBoothBtns;
    Ref<SkinSystemConfirmBoxView> skinConfirmBox;
    bool isZoomFace = false;

    static int FaceToEquipmentId(int heroId, int faceId);  // 0: none
    void PostBuyFace(int heroId, int faceId, int equipmentDataTreeId);
    void PostBuyPose(int poseId);
    void initSpecialSkinCells();
    void ChangeHeroPose(int poseIndex);  // below 0: at rest
    void EscapeFaceCamera();

    // --- Sets and stats (EquipmentViewControllerStats.cpp) ---
    Ref<SubBox> SetEffectPanel;
    Ref<Text> SetEffectText;
    Ref<Object> NoSetText;
    Ref<Text> heroStat_hitPoints, heroStat_dmg, heroStat_def, heroStat_critRate, heroStat_critDam, heroStat_moveSpd;
    Ref<Text> heroStat_manaRestore, heroStat_skillDmg, heroStat_actionSpd;

    void SetEffectButtonOnClick();

    void OnCreate() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    static int ShownHero();  // whom the hero tab tells of
    void PlayPageClips(int subpageIndex);
    void ShowPage();
    void EquipmentSorting();
    void UpdateScrollSize();
    void MoveEquipmentBar(bool extend);
    void ChangeSizeFreeze();
    void NewPlayerTutorialHelper();

    void ShowSlots();
    void Equip(int toEquip, int partIndex);

    void DetailViewPostInit();

    void SetUpSynthesisView();
    void ClearSynthesis();
    void ShowSmithy();
    void SynthesisSelectHandle(const std::shared_ptr<Equipment>& item);
    void RefreshSynthesis();
    void ShowAnvil();
    void SetSynthesis();
    void RefreshSynthesisRecord(const std::shared_ptr<Equipment>& item);
    void ChangeFuseItemPanel(int index);
    void ShowFuseInfoPopUp();
    void UnSelectFuseSourceMsg();

    struct FuseWarning {
        std::shared_ptr<Equipment> material;
        const char* term;
        std::vector<int> heroes;
    };
    bool CheckFuse();
    void AskBeforeFusing(const FuseChoice& asked, std::vector<FuseWarning> warnings);
    void ApplySynthesis();
    Sequence AnimateFuse();
    void FinishSynthesis(const std::shared_ptr<Equipment>& result, bool wasBreakthrough);
    void CallBreakthroughPopup(const std::shared_ptr<Equipment>& eq);
    void BreakthroughTutorialHelper();

    bool CanDress() const;
    void SkinCellsInit();
    ItemList ListedSkins(ItemList sorted) const;

    void BindExpressionButtons();
    void FaceCellsInit();
    void FaceCellOnClick(int expression);
    void PoseCellsInit();
    void PoseCellOnClick(int pose);
    void SpecialPoseCellOnClick(int pose);

    bool isInited = false;     // the tab was opened
    bool isStale = false;      // a Refresh() is owed
    bool isAnimating = false;  // an item is in the air: the input is held, and the cells stay as they are
    std::array<bool, 3> subPageNotiIconBools{};
    std::pair<std::int64_t, int> seenPurse{-1, -1};  // coins and stones
    double sizeFrozenUntil = 0;                      // game time
    bool isMouseDownUpdatable = true;                // the bar moves once for each press at most

    int currentFusePanelIndex = 0;
    bool isRecordFiltering = false;
    ContentHandle cachedUIWorld;
    Ref<ChangeEquipmentSkinViewController> skinChooser;
};

}  // namespace game
