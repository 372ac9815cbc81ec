#include <exception>

#include "engine/text/Texts.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/shell/start/StartLoadingViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "services/Device.h"
#include "services/Services.h"

namespace game {

namespace {
// The message of an error, and of the one that caused it.
std::string TextOf(const std::exception& error) {
    std::string text = error.what();
    try {
        std::rethrow_if_nested(error);
    } catch (const std::exception& inner) {
        text += std::string(": ") + inner.what();
    } catch (...) {
    }
    return text;
}

// None when it went well.
std::optional<std::string> ErrorOf(const std::function<void()>& action) {
    try {
        action();
        return {};
    } catch (const std::exception& error) {
        return TextOf(error);
    } catch (...) {
        return "an unknown error";
    }
}
}  // namespace

void FirebaseUtility::ErrorMessageHandle(const std::string& message) {
    Log::Error(message);
    const std::string build = ReplaceAll(services::Device::version, ".", "-") + "-" + services::Device::platform;
    const std::string user = FirebaseLoginManager::userID.empty() ? "NoLogin" : FirebaseLoginManager::userID;
    const std::string path = "ErrorReport/" + build + "/" + user + "/" + GetDateTime().Format("MM-dd-yyyy HH:mm:ss");
    constexpr std::size_t LONGEST = 32'000;  // bytes; an error may quote a large part of the save
    World::Try("the error report", [&] { services::Get().database->Write(path, message.substr(0, LONGEST)); });
}

void FirebaseUtility::ErrorFunctionTryCatch(const std::function<void()>& action, const std::string& name) {
    const std::optional<std::string> error = ErrorOf(action);
    if (!error) return;
    const char* place = StartLoadingViewController::instance ? " @StartLoadingView"
                        : TitleViewMenuManager::instance     ? " @TitleViewMenu"
                                                             : "";
    ErrorMessageHandle(name + " found error: " + *error + place);
}

}  // namespace game
