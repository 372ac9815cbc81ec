#include "game/shell/device/NotificationManager.h"

#include <array>

#include "engine/text/Translations.h"
#include "game/SingleInstance.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/device/SettingMenuManager.h"
#include "services/Services.h"

namespace game {

REGISTER(NotificationManager);

using services::Notifications;

constexpr std::size_t KIND_COUNT = 5;  // of NotificationType
constexpr const char* CHANNEL = "AndroidChannel";
static std::string IdKey(NotificationManager::NotificationType type) { return NameOf(type) + "NotiID"; }

void NotificationManager::OnCreate() { BecomeOnlyInstance(*this); }

void NotificationManager::NotificationInit(std::function<void(bool)> cb) {
    services::Get().notifications->RegisterChannel({CHANNEL, "Default Channel", "Generic notifications"});
    if (cb) cb(true);
    if (PlayerSaveDataManager::data) ResetAllNotifications();
}

void NotificationManager::ResetAllNotifications() {
    for (std::size_t kind = 0; kind < KIND_COUNT; ++kind) World::Try(object, [&] { SetNotification(static_cast<NotificationType>(kind)); });
}

// --- When is it due? ---

// Milliseconds since 1970 at which a free draw is ready.
static std::int64_t FreeDrawTime(std::size_t chest) {
    const std::vector<std::int64_t>& timers = PlayerSaveDataManager::data->iap_chestTimersMS;
    return chest < timers.size() ? timers[chest] : 0;
}

static int SecondsUntil(std::int64_t milliseconds) {
    constexpr double FARTHEST = 2e9;
    return static_cast<int>(
        std::clamp((DateTime::FromMilliseconds(milliseconds) - DateTime::UtcNow()).TotalSeconds(), -FARTHEST, FARTHEST));
}

int NotificationManager::NotificationRemainSeconds(NotificationType type) {
    if (!PlayerSaveDataManager::data) return -1;
    switch (type) {
        case NotificationType::StaminaFull:
            if (PlayerSaveDataManager::data->s_stamina >= PlayerSaveDataManager::MaxStamina()) return -1;
            return SecondsUntil(PlayerSaveDataManager::data->s_staminaTimerMS);
        case NotificationType::FreeDrawMinion: return SecondsUntil(FreeDrawTime(1));
        case NotificationType::FreeDrawEq: return SecondsUntil(FreeDrawTime(3));
        case NotificationType::AskForLogin: return 1;
        case NotificationType::ExpeditionFinish: {
            const double end = PlayerSaveDataManager::MinExpeditionTime();
            return end <= -1 ? -1 : SecondsUntil(static_cast<std::int64_t>(end));
        }
    }
    return -1;
}

// --- At the device ---

void NotificationManager::SetNotification(NotificationType type) {
    const int seconds = NotificationRemainSeconds(type);
    if (seconds <= 0 || !SettingMenuManager::isNotificationOn) {
        ClearNotification(type);
        return;
    }
    const DateTime now = DateTime::UtcNow();
    SetNotificationToChannel(type == NotificationType::AskForLogin ? now.AddDays(7) : now.AddSeconds(seconds), type);
}

void NotificationManager::SetNotificationToChannel(const DateTime& time, NotificationType type) {
    Notifications& device = *services::Get().notifications;
    const Notifications::Message message{Translations::Get("NotiTitle_" + NameOf(type)), Translations::Get("NotiMsg_" + NameOf(type)),
                                         time};
    if (NewPlayerPrefs::HasKey(IdKey(type))) {
        const int id = NewPlayerPrefs::GetInt(IdKey(type));
        const Notifications::Status status = device.StatusOf(id);
        if (status == Notifications::Status::Scheduled) {
            device.Update(id, message, CHANNEL);
            return;
        }
        if (status == Notifications::Status::Delivered) device.Cancel(id);
    }
    NewPlayerPrefs::SetInt(IdKey(type), device.Schedule(message, CHANNEL));
}

void NotificationManager::ClearNotification(NotificationType type) {
    if (!NewPlayerPrefs::HasKey(IdKey(type))) return;
    services::Get().notifications->Cancel(NewPlayerPrefs::GetInt(IdKey(type)));
    NewPlayerPrefs::DeleteKey(IdKey(type));
}

void NotificationManager::ClearAllNotification() {
    services::Get().notifications->CancelAll();
    for (std::size_t kind = 0; kind < KIND_COUNT; ++kind) NewPlayerPrefs::DeleteKey(IdKey(static_cast<NotificationType>(kind)));
}

}  // namespace game
