/*
 * Fills the one shared set of operator settings from JSON, and takes the password from the
 * environment. Read works on a fresh record and moves it into `current` as its last step, so a
 * throw on the way leaves the earlier settings in place.
 */
#include "game/tools/operator/OperatorSettings.h"

#include <cstdlib>
#include <stdexcept>

#include "engine/records/UnreadFields.h"
#include "game/tools/gifts/GiftForm.h"

namespace game {

OperatorSettings OperatorSettings::current;
static const FrameHook forgetSettings(Stage::Shutdown, 0, [] { OperatorSettings::current = {}; });

void OperatorSettings::Read(const std::string& json) {
    const Value written = Value::Parse(json, /*authored=*/true);
    const UnreadFields unread;
    OperatorSettings read;
    FromValue(written, read);
    // The form is dropped again: converting the gift here makes a bad one fail while the settings
    // are read, and `gift` itself stays a plain Value.
    if (GiftForm tried; !read.gift.IsNull()) FromValue(written["gift"], tried);
    // A misspelt one would be missed only when the gift is there.
    if (const std::vector<std::string> unknown = unread.In(written); !unknown.empty())
        throw std::runtime_error("there is no setting " + unknown.front());
    current = std::move(read);
}

std::string OperatorSettings::Password() {
    const char* set = std::getenv("OPERATOR_PASSWORD");
    // getenv gives null for an unset variable, and a std::string must not be built from null.
    return set ? set : "";
}

void OperatorSettings::Describe(Fields& f) { FIELDS(email, userNames, MinionMPRecords, gift); }

}  // namespace game
