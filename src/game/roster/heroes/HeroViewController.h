#pragma once

#include <memory>

#include "game/Prelude.h"

namespace engine {
class WorldPicture;
}

namespace game {

class AbilityScriptableObject;
class RandomSkillDatabase;

// The hero screen of the title scene.
class HeroViewController : public Component {
public:
    static inline Ref<HeroViewController> instance;

    int currID = 0;  // the hero that it shows
    std::shared_ptr<RandomSkillDatabase> abilityDatabase;
    std::string abilityIconRef;  // key of the template below, which the title loads as it starts
    Ref<Object> abilityIconTemplate;
    Ref<Object> worldCameraTrans;
    std::vector<Ref<Object>> cameraTransPos;  // the title's view, the close-up, the close-up beside a raid boss
    Ref<Object> CamModeLandmarkArrowContainer;
    Ref<WorldPicture> halolightSR;  // from the backdrop
    bool isCamMode = false;
    bool hasUpgradableItem = false;  // an owned hero can be levelled now
    Ref<Object> PurchaseButton;      // active while the shown hero isn't owned

    void Init();
    void GenerateHeroCallback();  // the shown hero's model stands
    void ShowDetailView(int ID, bool isUnlocked, bool forceReload);
    void SetUpHeroParameter(int typeIndex, bool forceUpdate);
    void ZoomToFace();
    void ReadyCamMode();
    void UpgradeHero();
    void HeroDescriptionButtonOnClick(bool considerEquipment);
    void ZoomToHero(bool isZoom);
    void HeroViewMoveOut(bool isMoveOut);
    void CloseCameraBooth();
    void ReadyCamModeFromPopUp();
    void ConfirmUpdateAvatarHandle(const std::string& jpg);
    void Reload(bool currPage);
    void DisplayAbilityPopUp(const std::shared_ptr<AbilityScriptableObject>& ability);

    void OnCreate() override;
    void Describe(Fields& f) override;
};

// The companion beside the title's hero model.
class HeroMinionDisplay : public Component {
public:
    Ref<Object> minionDisplay;  // template that is shown
    Ref<Object> origMinion;     // its own

    void ChangePuppeteer();
    void Describe(Fields& f) override;
};

}  // namespace game
