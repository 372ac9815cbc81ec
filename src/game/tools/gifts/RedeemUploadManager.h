#pragma once

#include <string>

#include "game/Prelude.h"
#include "game/tools/gifts/GiftTarget.h"

namespace game {

class OperatorSignIn;

// The screen from which an operator sends a gift: to whom, how much of each currency, and a last question.
class RedeemUploadManager : public Component {
public:
    static inline Ref<RedeemUploadManager> instance;

    Ref<OperatorSignIn> LoginPopUp;
    Ref<Object> MainContent;
    Ref<Image> LoginPopUpOutBox;
    Ref<TextField> LoginName;
    Ref<Text> StatusText, NoteText;
    Ref<Button> SendButton;
    Ref<TextField> UserIdInput, GemInput, StaminaInput, RubyInput, AmethystInput, StoneInput;
    Ref<Object> SendAllConfirmView;
    Ref<Text> TitlePreview, MsgPreview, ContentsText, ConfirmText;

    void Login();
    void SendButtonOnClick();  // asks first
    void OnUserIDInputChange();
    void UploadFinishCallback();
    void FailToUpload(const std::string& reason);
    void ShowFailure(const std::string& reason);  // of something else than the upload, which goes on

    void OnStart() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    void LoginFailed();
    void Ready();
    void EnableControls(bool enable);
    void Ask();
    void CancelSending();
    std::string Question(std::size_t receivers) const;
    void Send();
    void WriteLog();
    void Flash(const Ref<Widget>& element, const glm::vec4& colour);
    Routine Flashing(Ref<Widget> element, glm::vec4 colour);

    std::string currUser;  // who sends; empty when an account was signed in already
    GiftTarget target;     // of the question, and then of the upload
    Routine flashing;
};

}  // namespace game
