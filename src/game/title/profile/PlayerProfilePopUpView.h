#pragma once

#include "game/title/profile/PlayerEditNamePopUpView.h"

namespace game {

class PlayerAvatarCell;
class SubBox;

// The player's name and avatar. An avatar that is chosen stands in the save at once, and is taken back unless it is confirmed.
class PlayerProfilePopUpView : public PlayerEditNamePopUpView {
public:
    static inline Ref<PlayerProfilePopUpView> instance;

    Ref<Image> IconImage;
    Ref<SubBox> SelectAvatarPopUp;
    Ref<Object> AvatarCellContainer;
    Ref<PlayerAvatarCell> avatarCell;  // template
    Ref<Object> TakePhotoButtonTrans;  // in the container
    Ref<SubBox> LeaveWarningPopUp;     // the camera would drop a name that isn't confirmed

    void Init() override;
    void ClosePopUp() override;
    void ConfirmButtonOnClick() override;
    void CancelButtonOnClick() { ClosePopUp(); }
    void OpenSelectAvatarPopUp();
    void CloseSelectAvatarPopUp();
    void SetUpIcon(int index);
    void TakePhotoButtonOnClick();
    void CloseLeavingWarningPopUp();

    void Describe(Fields& f) override;

private:
    void AddAvatarCell(int index);
    void SaveAvatar();

    OrderedMap<int, Ref<PlayerAvatarCell>> avatarCells;  // made when they are first shown
    int cachedPlayerAvatar = 0;                          // the one that is confirmed
};

// An avatar to choose.
class PlayerAvatarCell : public Component {
public:
    Ref<Image> BorderImage;
    Ref<Image> AvatarImage;
    Ref<Object> LockedObject;

    void Init(int index);
    void SetSelectedBorder(bool isSelected);
    void CellOnClick();
    void LockObjectOnClick();

    void Describe(Fields& f) override;

private:
    int cachedIndex = 0;
};

}  // namespace game
