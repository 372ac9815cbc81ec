#pragma once

#include "game/shell/screens/Holds.h"
#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class LeaderboardCell;

// Asks for the player's name. The back key does nothing while it is open.
class PlayerEditNamePopUpView : public PopUpViewBase {
public:
    static constexpr std::array NotAvailableChars{"/", "\\", "\n", "<color", "<b>", "<i>", "<B>", "<I>"};

    Ref<TextField> EditNameInputField;
    Ref<Text> EditingNameWarningText;
    Ref<Button> ConfirmButton;

    static bool CheckNameLength(const std::string& name);
    static std::string GenerateRandomNameStatic();

    void Init() override;
    void ClosePopUp() override;
    virtual void ConfirmButtonOnClick();
    void CheckEditingName();
    void GenerateRandomName();

    void Describe(Fields& f) override;

protected:
    static bool IsIllegal(const std::string& name);
    static std::vector<Ref<LeaderboardCell>> OwnLeaderboardCells();  // of the leaderboard that is open, if any

    std::string TypedName() const;  // without blanks around it
    bool IsNameChanged() const;
    void SaveName();
    virtual void NameUpdatedHandle();

private:
    BackKeyLock backKeyLock;
};

}  // namespace game
