#pragma once

#include <memory>
#include <vector>

#include "game/roster/rules/FuseChoice.h"
#include "game/shell/screens/BackEntry.h"

namespace engine {
class Text;
}

namespace game {

class EquipmentDetailView;
class EquipmentCell;
class EquipmentSkinCell;

// The equipment screen of the title scene.
class EquipmentViewController : public Component {
public:
    static inline Ref<EquipmentViewController> instance;
    static constexpr int EQUIP_PAGE = 1, FUSE_PAGE = 2, SKIN_PAGE = 3;

    bool ClearingHair = false;  // a forced look hides the hair; the next change of looks reads and lowers it
    Ref<Text> StoneCountText;
    std::vector<int> OwnedSkins;  // definitions
    int currPageIndex = 0;
    std::vector<Ref<EquipmentSkinCell>> equipmentSkinCells;  // by slot
    glm::vec4 skinCellColor{1};

    Ref<EquipmentDetailView> DetailView;  // while it is open
    BackEntry fusePageBack;               // back to the Equip page; the title takes it out while another tab is open

    FuseChoice fuseChoice;
    FuseCounts typeWeaponCount;
    bool isZoomFace = false;  // the camera looks at the face

    void SetNotiIcon(bool enable, int index);
    void CheckUpgradable();
    std::pair<std::string, bool> GetAnimationName(int caseIndex) const;  // the clip, and whether it plays forward
    void HeroViewMoveOut();
    void SelectEquipment(const std::shared_ptr<Equipment>& eq, bool equiping, const Ref<EquipmentCell>& selectedCell);
    void GetDetailView(const Ref<EquipmentCell>& eqCell);
    void ToggleSynthesisRecordFilter();
    void EscapeFaceCamera();
    void initSpecialSkinCells();
    void ChangeHeroPose(int poseIndex);
    static int FaceToEquipmentId(int heroId, int faceId);
    void PostBuyFace(int heroId, int faceId, int equipmentDataTreeId);
    void PostBuyPose(int poseId);

    void Init(bool init);
    void SwitchSubPage(int index);
    void ReEquipAll(int lastHeroID, int heroID);
    void Refresh();
    void AddNewEquipmentCell(const std::shared_ptr<Equipment>& eq, int equipIndex, bool initCell = false);  // equipIndex -1: not worn
    void RemoveEquipment(const std::shared_ptr<Equipment>& eq, int id = -1);

    void OnCreate() override;
    void Describe(Fields& f) override;
};

// The look of one slot.
class EquipmentSkinCell : public Component {
public:
    void InitFromEquipmentView(int partIndex, int dataTreeID);  // 0: empty, or the worn item's look; -1: none
};

}  // namespace game
