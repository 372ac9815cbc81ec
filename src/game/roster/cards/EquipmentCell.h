#pragma once

#include "engine/core/Event.h"
#include "game/roster/cards/EquipmentIcon.h"

namespace game {

// An owned item on the equipment screen: in a list, in a slot, or on the anvil.
class EquipmentCell : public EquipmentIcon {
public:
    Ref<Text> LevelText;
    Ref<Object> UplevelObj;         // it is worn, and its next level can be paid
    Ref<Object> SynthesisNoti;      // there is something to fuse it with, or it is ready for a breakthrough
    Ref<Object> SynthesisLock;      // the veil: it can't be picked now
    Ref<Object> SynthesisSelected;  // the tick
    Ref<Button> button;
    Ref<Group> canvasGroup;
    Ref<Image> PotentialIconImage;
    Ref<Object> PotentialLockObj;  // no potential yet; may be none
    bool isPreviousFuseButton = false;
    Event<> TapEvents, PressEvents;

    std::shared_ptr<Equipment> equipment;  // none: the cell is hidden
    std::shared_ptr<EquipmentDataTree> dataTree;
    bool isEquiping = false;  // the leader wears it
    bool isTimeLimited = false;
    bool canUplevel = false;

    using EquipmentIcon::Init;
    void Init(const std::shared_ptr<Equipment>& eq, bool equiping, bool isFusing, bool applyEffect) override;
    void Refresh(bool synthesisRefresh);
    void SetIsEquiping(bool equiping);
    void SynthesisRefresh();
    void SetFuseMarks(bool isVeiled, bool isTicked, bool isHinted);
    void ConvertCell(bool skinCell);  // as a look, which has no level and no rarity
    bool isLocked() const;

    void OnClickHandle();
    void ShowEquipmentDetailView();

    void TapEvent() override;
    void LongPressEvent() override;
    void OnCreate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
