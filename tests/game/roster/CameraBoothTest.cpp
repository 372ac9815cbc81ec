#include "ExpectLog.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/pictures/PictureFile.h"
#include "engine/records/Files.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/combat/units/Hero.h"
#include "game/data/equipment/HeroEquipmentPos.h"
#include "game/data/party/PartyManager.h"
#include "game/roster/Roster.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "game/title/profile/PlayerAvatar.h"

namespace game {
namespace {

HeroViewController& Booth() { return *HeroViewController::instance; }

void ToBooth(const std::string& fields = "{}") {
    ToRichTitle(fields);
    Play("home; press PlayerPlate; press above/AvatarButton 1; press TakePhotoButtonTrans 1; until TakeIconTutorialObject 2; run 1");
}

// Two fingers, 200 units apart, each move by so much.
void Pinch(const glm::vec2& left, const glm::vec2& right) {
    const glm::vec2 a(440, 1000), b(640, 1000);
    Input::TellPointerDown(0, a);
    Input::TellPointerDown(1, b);
    World::Frame();
    Input::TellPointerMove(0, a + left);
    Input::TellPointerMove(1, b + right);
    World::Frame();
    Input::TellPointerUp(0, a + left);
    Input::TellPointerUp(1, b + right);
    World::Frame();
}

TEST(CameraBooth, ZoomsByPinchAndKeys) {
    ToBooth();
    const struct {
        glm::vec2 left, right;
        float ratio;
    } pinches[] = {
        {{35, 0}, {-35, 0}, 0}, {{-70, 0}, {70, 0}, 0.2f}, {{-70, 70}, {70, 70}, 0.2f}, {{0, 0}, {70, 0}, 0.2f}, {{-400, 0}, {400, 0}, 1}};
    for (const auto& pinch : pinches) {
        Pinch(pinch.left, pinch.right);
        EXPECT_NEAR(Booth().zoomOutRatio, pinch.ratio, 1e-4) << &pinch - pinches;
    }
    Play("key 2; key 1; key 1; key 1; key 1; key 1");
    const glm::vec3 middle = (Booth().cameraTransSkin[0]->Position() + Booth().cameraTransSkin[1]->Position()) / 2.f;
    EXPECT_LT(glm::distance(Booth().worldCameraTrans->Position(), middle), 1e-3);
}

TEST(CameraBooth, ADragTurnsTheHeroAndOnlyATapChangesHisMotion) {
    ToBooth();
    Play("drag HeroRotateObject -100 0; hold HeroRotateObject 1.2");
    EXPECT_NEAR(PartyManager::instance->SpawnedHero->object->LocalEulerAngles().y, 30, 0.1);
    EXPECT_EQ(Booth().currAnim, 0);
    for (const int next : {1, 2, 3, 0}) {
        Play("press HeroRotateObject; run 1.5");
        EXPECT_EQ(Booth().currAnim, next);
    }
}

TEST(CameraBooth, SharesAPhotoOfOneSizeWhateverTheWindow) {
    ToBooth();
    Screen::Resize(300, 600);
    Play("press ShutterButton; press SharePhotoButton; press SharePhotoButton");
    for (const char* name : {"Quillmere.png", "Quillmere 2.png"}) {
        const Pixels photo = PictureFile::Load(Files::DataFolder() + "/Pictures/" + name);
        ASSERT_EQ(glm::ivec2(photo.width, photo.height), glm::ivec2(1080, 1920)) << name;
        EXPECT_FALSE(std::equal(photo.At(540, 700), photo.At(541, 700), photo.At(540, 1800)));
    }
}

TEST(CameraBooth, AnAvatarCountsOnceItIsUploadedAndTheNextOneIsAskedFor) {
    ToBooth();
    Play("press Button_Panel/AvatarButton; drag IconCaptureTargetArea -500 -900");
    EXPECT_EQ(glm::vec2(Booth().IconCaptureTargetArea->object->Position()), glm::vec2(256, 656));
    Play("mark; set offline true; press TakeAvatarButton; until FailureMessageBox 30; kept pl_iconIndex; kept pl_uploadedIcon");
    EXPECT_TRUE(PlayerAvatar::cachedUserIcons.empty());

    Play("set offline false; press Button_Panel/AvatarButton 10; press TakeAvatarButton; run 1; save pl_iconIndex -1");
    const std::string first = PlayerAvatar::cachedUserIcons.at(FirebaseLoginManager::userID);
    EXPECT_EQ(PictureFile::Decode(first).width, 256);
    PlayerAvatar::cachedUserIcons.clear();  // as after a restart
    Play("press Button_Panel/AvatarButton; drag IconCaptureTargetArea 280 500; press TakeAvatarButton; until ReplacePhotoButton 1; run 1");
    EXPECT_EQ(PlayerAvatar::cachedUserIcons.at(FirebaseLoginManager::userID), first);
    Play("press ReplacePhotoButton; run 1");
    EXPECT_NE(PlayerAvatar::cachedUserIcons.at(FirebaseLoginManager::userID), first);
}

TEST(CameraBooth, SellsAPoseOnceAndOnlyForEnoughCoins) {
    ToBooth(R"({"iap_coin": 199999})");
    Play("press FaceToggle; press BoothPoseWave; press buyConfirmShopBtn; save iap_coin 99999; save eq_skinPose/1/1 1");
    Play("press BoothPoseWave; until-gone buyConfirmShopBtn 0; mark");
    Play("press BoothFace3; press buyConfirmShopBtn; until buyConfirmShopBtn 0; kept iap_coin; kept eq_equipments");
}

TEST(CameraBooth, TakesAllThatIsOpenWithItWhenTheTabIsLeft) {
    ToBooth(R"({"h_leader": 6})");
    Play("press HeroMinionDisplayBtn; until-gone Ref_Lumber 0; press FaceToggle; key Back; until-gone FacePanel 0; press FaceToggle");
    Play("press PartyTab; until-gone CamLandmarkArrows 0; press HeroTab; run 0.6; press HeroNext; run 1; key Back; run 0.1");
    EXPECT_FALSE(Booth().isCamMode || Booth().FaceToggle->IsOn() || Booth().HeroMinionDisplayBtn->interactable);
    EXPECT_EQ(TitleViewMenuManager::instance->lastViewIndex, TitleViewMenuManager::WORLD_TAB);
}

TEST(CameraBooth, ShowsThePuppetsSuitToItsOwnerOnly) {
    Content::FailNext("FrogSuit");  // on the world page
    ExpectLog("FrogSuit");
    ToBooth(R"({"h_leader": 6, "eq_skinSetting": {"6": [0, 0, 287, 0, 0, 0, 0, 0, 0, 0]}})");
    Play("until Ref_FrogSuit 1");
    FirebaseLoginManager::instance->LogOut();
    EXPECT_FALSE(VezaruEquipmentPos::puppetHandle.IsValid()) << "the next account's Odo would bring it to a run";
}

}  // namespace
}  // namespace game
