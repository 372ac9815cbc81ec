// The buttons of faces and poses, on the Skin page and in the camera booth.
#include "engine/motion/Animator.h"
#include "engine/views/Views.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/combat/units/Hero.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/booth/SkinSystemConfirmBoxView.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/roster/rules/Expressions.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

static void ShowExpressionLock(const Ref<Button>& button, bool isLocked) { button->object->Child("lock")->SetActive(isLocked); }

static void SayItIsLimited() { ReferenceAssets::instance->DisplayFailureMessage("Msg_LockedLimitedFace", /*isSuccess=*/false); }

void EquipmentViewController::BindExpressionButtons() {
    const auto bind = [this](const std::vector<Ref<Button>>& buttons, void (EquipmentViewController::*choose)(int), int first) {
        for (int number = first; const Ref<Button>& button : buttons)
            button->click.Add(this, [this, choose, chosen = number++] {
                if (CanDress()) (this->*choose)(chosen);
            });
    };
    bind(faceSkinBtns, &EquipmentViewController::FaceCellOnClick, 0);
    bind(faceBoothBtns, &EquipmentViewController::FaceCellOnClick, 0);
    bind(poseBoothBtns, &EquipmentViewController::PoseCellOnClick, -1);
    bind(specialPoseBoothBtns, &EquipmentViewController::SpecialPoseCellOnClick, 0);
}

// --- Faces ---

int EquipmentViewController::FaceToEquipmentId(int heroId, int faceId) {
    const auto definition = Expressions::FaceItem(heroId, faceId);
    return definition ? definition->ID : 0;
}

void EquipmentViewController::FaceCellsInit() {
    const bool ownsHero = Save().h_heroLevels.contains(ShownHero());
    for (std::size_t face = 0; face < faceSkinBtns.size(); ++face) {
        const int number = static_cast<int>(face);
        const auto definition = Expressions::FaceItem(ShownHero(), number);
        const bool isOwned = Expressions::OwnsFace(ShownHero(), number);
        for (const auto* row : {&faceSkinBtns, &faceBoothBtns}) {
            if (face >= row->size()) continue;
            const Ref<Button> button = (*row)[face];
            button->object->SetActive(isOwned || (definition && !Expressions::IsLimitedFace(number)));
            if (number == 0) continue;
            button->interactable = ownsHero;
            ShowExpressionLock(button, !isOwned || !ownsHero);
        }
    }
}

void EquipmentViewController::FaceCellOnClick(int expression) {
    if (!isZoomFace && !HeroViewController::instance->isCamMode) {
        HeroViewController::instance->ZoomToFace();
        isZoomFace = true;
    }
    if (Expressions::OwnsFace(ShownHero(), expression)) {
        Save().SetFaceSkin(expression);
        SkinCellsInit();
    } else if (Expressions::IsLimitedFace(expression)) {
        SayItIsLimited();
    } else if (expression != 1) {
        skinConfirmBox->Init(Expressions::EXPRESSION_POSE_PRICE, ShownHero(), expression, /*_isBuyFace=*/true);
    }
}

void EquipmentViewController::PostBuyFace(int, int, int) { FaceCellsInit(); }

void EquipmentViewController::EscapeFaceCamera() {
    if (std::exchange(isZoomFace, false)) HeroViewController::instance->ZoomToHero(true);
}

// --- Poses ---

void EquipmentViewController::PoseCellsInit() {
    const bool ownsHero = Save().h_heroLevels.contains(ShownHero());
    if (ownsHero) FirebaseLoginManager::instance->CatchUp([] { Expressions::GrantPoses(ShownHero()); });
    for (int place = 1; place < static_cast<int>(poseBoothBtns.size()); ++place) {
        poseBoothBtns[place]->interactable = ownsHero;
        ShowExpressionLock(poseBoothBtns[place], !Expressions::OwnsPose(ShownHero(), place - 1));
    }
}

void EquipmentViewController::PoseCellOnClick(int pose) {
    if (pose <= 0 || Expressions::OwnsPose(ShownHero(), pose)) ChangeHeroPose(pose);
    else skinConfirmBox->Init(Expressions::EXPRESSION_POSE_PRICE, ShownHero(), pose, /*_isBuyFace=*/false);
}

void EquipmentViewController::PostBuyPose(int) { PoseCellsInit(); }

void EquipmentViewController::initSpecialSkinCells() {
    PoseCellsInit();  // an item or a reward may have brought one since
    for (int pose = 0; const Ref<Button>& button : specialPoseBoothBtns) {
        button->object->SetActive(Expressions::HasSpecialPose(ShownHero(), pose));
        ShowExpressionLock(button, !Expressions::OwnsPose(ShownHero(), Expressions::SPECIAL_POSE_KEY + pose));
        ++pose;
    }
}

void EquipmentViewController::SpecialPoseCellOnClick(int pose) {
    const int key = Expressions::SPECIAL_POSE_KEY + pose;
    if (Expressions::OwnsPose(ShownHero(), key)) ChangeHeroPose(key);
    else SayItIsLimited();
}

void EquipmentViewController::ChangeHeroPose(int poseIndex) {
    HeroViewController::instance->EndMotion();
    if (const Ref<Hero> hero = PartyManager::instance->SpawnedHero) hero->charAnim->Play(Expressions::PoseState(hero->ID, poseIndex));
}

}  // namespace game
