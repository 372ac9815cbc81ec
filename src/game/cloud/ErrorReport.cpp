#include <exception>

#include "game/cloud/FirebaseUtility.h"
#include "game/shell/StartLoadingViewController.h"
#include "game/title/TitleViewMenuManager.h"

namespace game {

namespace {
// The message of an error, and of the one that caused it.
std::string Describe(const std::exception& error) {
    std::string text = error.what();
    try {
        std::rethrow_if_nested(error);
    } catch (const std::exception& inner) {
        text += std::string(": ") + inner.what();
    } catch (...) {
    }
    return text;
}

std::string ErrorOf(const std::function<void()>& action) {
    try {
        action();
        return {};
    } catch (const std::exception& error) {
        return Describe(error);
    } catch (...) {
        return "an unknown error";
    }
}
} // namespace

void FirebaseUtility::ErrorMessageHandle(const std::string& message) { Log::Error(message); }

void FirebaseUtility::ErrorFunctionTryCatch(const std::function<void()>& action, const std::string& name) {
    const std::string error = ErrorOf(action);
    if (error.empty()) return;
    const char* place = StartLoadingViewController::instance ? " @StartLoadingView" : TitleViewMenuManager::instance ? " @TitleViewMenu" : "";
    ErrorMessageHandle(name + " found error: " + error + place);
}

} // namespace game
