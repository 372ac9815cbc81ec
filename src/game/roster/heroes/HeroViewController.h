#pragma once

#include "engine/motion/Tween.h"
#include "game/shell/screens/BackEntry.h"

namespace game {

class AbilityScriptableObject;
class CharacterCell;
class HeroScriptData;
class HeroViewAbilityIcon;
class RandomSkillDatabase;
class ShopHeroCell;
class SubBox;

// The hero tab, around the equipment screen, and its camera booth. docs/heroes-and-minions.md tells more.
class HeroViewController : public Component {
public:
    static inline Ref<HeroViewController> instance;

    int currID = 0;                  // the hero that it shows, whose model may still be on its way
    bool hasUpgradableItem = false;  // an owned hero can be levelled now; raised by the cards
    bool isCamMode = false;          // the booth is open
    float zoomOutRatio = 0;          // 0 to 1: where the camera is between the booth's two points
    int currAnim = 0;                // 0 to 3: what SwapAnim does next

    // --- The hero's panel ---
    Ref<Text> HeroNameText;
    Ref<Text> HeroCollectProgressText;  // his level, or how he is unlocked
    Ref<Text> HeroAttackText, HeroHPText, HeroDefenseText;
    Ref<Button> UpgradeButton;
    Ref<Text> UpgradeButtonText;  // says what is lacking when that isn't coins
    Ref<Text> UpgradeCostText;
    Ref<Object> PurchaseButton;  // active while the shown hero isn't owned; the next two lie in it
    Ref<ShopHeroCell> HeroPurchaseCell;
    Ref<Object> GoToShopButton;
    Ref<Object> HeroCardContainer;

    // --- His abilities ---
    std::string abilityIconRef;  // key of the template below, which the title loads as it starts
    Ref<Object> abilityIconTemplate;
    Ref<Object> abilityIconContainer;
    Ref<Rect> abilityIconContent;
    Ref<Rect> abilityBarRect;
    Ref<Image> abilityBarFillImage;
    Ref<SubBox> abilityPopUpView;  // over all tabs and pop-ups, whose ability icons open it too
    Ref<Image> abilityPopUpIconImage;
    Ref<Text> abilityPopUpTitleText, abilityPopUpDescriptionText, abilityPopUpUnlockText;

    // --- The camera ---
    Ref<Object> worldCameraTrans;
    std::vector<Ref<Object>> cameraTransPos;   // the title's view, the close-up, the close-up beside a raid boss
    std::vector<Ref<Object>> cameraTransSkin;  // the booth's two points
    std::vector<Ref<Object>> cameraTransSkin_RaidBoss;
    Ref<WorldPicture> halolightSR;  // from the backdrop
    Ref<Image> highlightImage;
    Ref<Object> HeroRotateObject;

    // --- The booth ---
    Ref<Object> CamBoothHolder;
    Ref<Object> CamButtonCover;  // over the panels that slide away
    Ref<Object> CamModeLandmarkArrowContainer;
    Ref<Object> CamBoothButtonPanel;
    Ref<Button> HeroMinionDisplayBtn;  // its child "hidden" tells that the companion is
    Ref<Toggle> FaceToggle;
    Ref<SubBox> FaceSelectPanel;
    Ref<SubBox> CamRenderBlocker;  // shows the photo
    Ref<Image> CamRenderImg;
    Ref<SubBox> IconCapViewObj;
    Ref<Rect> IconCaptureTargetArea;
    Ref<Object> TakeIconTutorialObject;  // points at the avatar's button, and moves while it is shown

    // --- Heroes ---
    void Init();
    void SetUpCell();
    void FindUpdatable();
    void Reload(bool currPage);                                      // false: the tab is being opened
    void ShowDetailView(int ID, bool isUnlocked, bool forceReload);  // an owned one becomes the leader
    void GenerateHeroCallback();                                     // fills the panel
    void SetUpHeroParameter(int typeIndex, bool forceUpdate);        // for that page of the equipment screen; -1: as the table has him
    void SelectNextHero(int direction);
    void UpgradeHero();
    void HeroDescriptionButtonOnClick(bool considerEquipment);
    void TrialButtonOnClick();
    void DisplayAbilityPopUp(const std::shared_ptr<AbilityScriptableObject>& ability);
    void HideAbilityPopUp();

    // --- The camera and the panels ---
    void ZoomToHero(bool isZoom);
    void ZoomToFace();
    void HeroViewMoveOut(bool isMoveOut);
    Routine SetAnimationTrigger(Ref<Animator> animator);

    // --- The booth ---
    void ReadyCamMode();           // opens or closes it
    void ReadyCamModeFromPopUp();  // from another tab, for an avatar
    void CloseCameraBooth();
    void SwapAnim();
    void EndMotion();  // SwapAnim begins anew
    void FaceSelectButtonOnClick();
    void HideFaceSelectPanel();
    void TakePhoto();
    void SharePhoto();
    void TakeIconPhotoButtonOnClick();
    void CancelTakeIconPhoto();
    void TakeIconPhotoApply();
    void ConfirmUpdateAvatarHandle(const std::string& jpg);

    void OnCreate() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    HeroScriptData& Shown() const;
    void ScrollToShownCard();
    void MakeLeader(int id);
    void ShowUnlockCondition();
    void ShowLevelUp();
    void CelebrateLevelUp();
    void GoToShop();
    void SetUpAbilityBar();

    void MoveCamera(const Ref<Object>& point);
    void FadeHalo(bool shown);
    void FadeHighlight(bool shown);
    void Greet();

    const std::vector<Ref<Object>>& BoothPoints() const;
    void OpenBooth();
    void LeaveBooth();
    Routine GoToBooth();
    void FollowZoom();
    void FaceToggleChanged(bool isOn);
    void ClosePhoto();
    void CancelAvatarButtonOnClick();
    Pixels Photograph(int height) const;

    std::int64_t upgradeCost = 0;       // coins
    std::string upgradeFailureMessage;  // a term; empty: a level-up is possible
    std::vector<Ref<CharacterCell>> heroCells;
    std::shared_ptr<RandomSkillDatabase> abilityDatabase;
    std::vector<Ref<HeroViewAbilityIcon>> abilityIcons;
    Sequence cameraMovingSequence;
    Ref<Object> cameraPoint;  // that the camera was last sent to
    float framedHeight = 0;   // of the screen at that time
    Tween halolightTweener, highlightImageTweener;
    BackEntry boothBack;
};

}  // namespace game
