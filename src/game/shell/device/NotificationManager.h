#pragma once

#include <functional>
#include <string>

#include "engine/text/DateTime.h"
#include "game/Prelude.h"

namespace game {

// The phone's notifications that call the player back: at most one of each kind.
class NotificationManager : public Component {
public:
    enum class NotificationType { StaminaFull, FreeDrawMinion, FreeDrawEq, AskForLogin, ExpeditionFinish };
    static inline Ref<NotificationManager> instance;

    // Sets the channel up, and schedules all kinds anew once there is a save to tell their times.
    void NotificationInit(std::function<void(bool)> cb);
    void ResetAllNotifications();
    void SetNotification(NotificationType type);           // schedules, moves or clears it; none while they are switched off
    int NotificationRemainSeconds(NotificationType type);  // 0 or less: nothing is due
    void ClearNotification(NotificationType type);
    void ClearAllNotification();

    void OnCreate() override;

private:
    void SetNotificationToChannel(const DateTime& time, NotificationType type);
};

}  // namespace game
