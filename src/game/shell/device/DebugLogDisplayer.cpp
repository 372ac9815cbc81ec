#include "game/shell/device/DebugLogDisplayer.h"

#include <array>

#include "engine/drawing/Screen.h"
#include "engine/text/DateTime.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/views/input/Input.h"
#include "engine/views/widgets/Button.h"
#include "game/SingleInstance.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "services/Device.h"
#include "services/Services.h"

namespace game {

REGISTER(DebugLogDisplayer);

void DebugLogDisplayer::OnCreate() {
    BecomeOnlyInstance(*this);
    Button::anyClick.Add(this, [this](const Ref<Button>&) { tapCount = 0; });  // such taps mean the button
}

// --- Collecting ---

void DebugLogDisplayer::OnEnable() {
    listener =
        Log::AddListener([this](const std::string& message, const std::string& stack, Log::Kind kind) { HandleLog(message, stack, kind); });
}

void DebugLogDisplayer::OnDisable() { Log::RemoveListener(listener); }

static bool IsNoise(const std::string& message) {
    for (const char* words : {"audio listener", "no valid NavMesh", "must be instantiated using"})
        if (message.find(words) != std::string::npos) return true;
    return message.starts_with("Failed to create agent ");
}

void DebugLogDisplayer::HandleLog(const std::string& logString, const std::string& stackTrace, Log::Kind kind) {
    static constexpr std::array<const char*, 6> KINDS{"Error", "Assert", "Warning", "Log", "Exception", "Fault"};
    if (IsNoise(logString)) return;
    myLog +=
        "::: [" + std::string(KINDS.at(static_cast<std::size_t>(kind))) + "-" + ToText(static_cast<float>(Time::now)) + "] : " + logString;
    if (kind == Log::Kind::Exception) myLog += ":::" + stackTrace;
    if (myLog.size() > 2 * MAX_LENGTH) myLog.erase(0, myLog.size() - MAX_LENGTH);  // seldom, since it moves all of it
}

// --- Five taps into the upper left corner ---

void DebugLogDisplayer::OnUpdate() {
    constexpr float CORNER = 100;  // units
    constexpr double PAUSE = 5;    // seconds between two taps
    constexpr int TAPS = 5;
    if (!Input::PointerDown()) return;
    const glm::vec2 place = Input::PointerPosition();
    if (place.x > CORNER || Screen::Height() - place.y > CORNER) return;
    tapCount = Time::real <= timer ? tapCount + 1 : 1;
    timer = Time::real + PAUSE;
    if (tapCount < TAPS) return;
    tapCount = 0;
    UpdateLog({}, /*hide=*/false, /*completePath=*/false);
}

// --- Uploading ---

std::string DebugLogDisplayer::UploadPath(const std::string& folder, bool hide) const {
    const std::string user = FirebaseLoginManager::userID;
    const std::string path =
        "DebugLog/" + folder + (user.empty() ? "NoLogin" : user) + "/v" + ReplaceAll(services::Device::version, ".", "_") + "a/";
    return hide && !user.empty() ? path : path + DateTime::UtcNow().Format("yyyy-MM-dd HH:mm:ss");
}

void DebugLogDisplayer::UpdateLog(const std::string& additionalPath, bool hide, bool completePath) {
    std::string path = completePath ? additionalPath : UploadPath(additionalPath, hide);
    if (path.ends_with('/')) path.pop_back();
    const std::size_t start = myLog.size() > MAX_LENGTH ? myLog.size() - MAX_LENGTH : 0;
    services::Get().database->Write(path, myLog.substr(start));
    if (hide) return;
    AudioManager::Play("ButtonPress");
    if (ReferenceAssets::instance) ReferenceAssets::instance->DisplayFailureMessage("LogUploadToServer", /*isSuccess=*/true);
}

void DebugLogDisplayer::Describe(Fields& f) { Component::Describe(f); }

}  // namespace game
