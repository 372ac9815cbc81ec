#pragma once

#include <string>

#include "engine/records/Value.h"
#include "services/Notifications.h"

namespace services {

// Kept in the data folder, and shown by the player's desktop when their time has come.
class EmbeddedNotifications : public Notifications {
public:
    EmbeddedNotifications();
    ~EmbeddedNotifications() override;

    void RegisterChannel(const Channel& channel) override;
    int Schedule(const Message& message, const std::string& channel) override;
    void Update(int id, const Message& message, const std::string& channel) override;
    Status StatusOf(int id) override;
    void Cancel(int id) override;
    void CancelAll() override;

    void Save();            // at the end of a frame that has changed something
    void ShowDue() const;   // unless it was shown already
    void PlanNext() const;  // the desktop wakes a program then

private:
    int last = 0;                                           // id that was given out
    engine::Value channels;                                 // by id
    engine::Value messages = engine::Value::EmptyObject();  // by id
};

// What that program does, whether the game runs or not.
void ShowDueNotifications(const std::string& dataFolder);

}  // namespace services
