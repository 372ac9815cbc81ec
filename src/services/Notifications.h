#pragma once

#include <string>

#include "engine/text/DateTime.h"

namespace services {

// Messages that the device shows later, also while the game doesn't run.
class Notifications {
public:
    enum class Status { Unknown, Scheduled, Delivered };
    struct Channel {
        std::string id;
        std::string name;
        std::string description;
    };
    struct Message {
        std::string title;
        std::string text;
        engine::DateTime when;             // by the device's clock
        std::string smallIcon, largeIcon;  // content keys
    };

    virtual ~Notifications() = default;

    virtual void RegisterChannel(const Channel& channel) = 0;                      // again: replaces it
    virtual int Schedule(const Message& message, const std::string& channel) = 0;  // answers its id
    virtual void Update(int id, const Message& message, const std::string& channel) = 0;
    virtual Status StatusOf(int id) = 0;
    virtual void Cancel(int id) = 0;  // scheduled or shown
    virtual void CancelAll() = 0;
};

}  // namespace services
