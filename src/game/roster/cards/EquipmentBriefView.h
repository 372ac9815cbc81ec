#pragma once

#include <memory>
#include <vector>

#include "game/shell/screens/BackEntry.h"

namespace game {

class Equipment;
class EquipmentCell;
class EquipmentDataTree;

// The card of an equipment item, or of a kind of item.
class EquipmentBriefView : public Component {
public:
    Ref<Text> NameText, RarityText, DescriptionText;
    Ref<Text> LevelText;                  // its parent is the whole line
    std::vector<Ref<Image>> CellBGImage;  // take the colour of its rarity
    Ref<Image> CellIconImage, CellTypeBGImage, CellTypeIconImage;
    Ref<Object> NewLabelObject;  // none: it isn't one of ReferenceAssets' cards

    // The stats and the set take turns. The parent of each is shown when the item has such a thing.
    Ref<Object> EquipmentStatViewObj, SetViewObj;
    Ref<Text> AbilityStatementText, SetEffectText;
    Ref<Object> SetViewButtonObj;
    Ref<Text> SetViewButtonText;
    Ref<Object> SetLockView;  // the item is too common to count for its set

    Ref<Object> BreakthroughAbiListObj;
    Ref<Text> BreakthroughAbiListText;
    Ref<Object> UnlockBtn;     // lies over the lock button while the item is locked; may be none
    Ref<Button> dismantleBtn;  // may be none

    std::shared_ptr<Equipment> equipment;         // none for a kind
    std::shared_ptr<EquipmentDataTree> dataTree;  // none for one that doesn't exist: the card is empty
    Ref<EquipmentCell> selectedCell;              // that it was opened from; may be none

    virtual void Init(const std::shared_ptr<Equipment>& eq, bool equiping, const Ref<EquipmentCell>& _selectedCell, bool isMyEquipment);
    void Init(int dataTreeID, int rareInt);
    virtual void Refresh();

    void LockItem();
    void SetEffectButtonOnClick();
    virtual void CloseView();

    void Describe(Fields& f) override;

protected:
    virtual void SetUpSetEffectText();

private:
    void ShowKind(int rareInt);
    void RefreshCore(int rareInt, int level);
    void ShowLock();
    void ShowSetPanel(bool isShown);

    BackEntry back;
};

}  // namespace game
