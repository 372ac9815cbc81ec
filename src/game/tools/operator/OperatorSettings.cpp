#include "game/tools/operator/OperatorSettings.h"

#include <cstdlib>

#include "game/tools/gifts/GiftForm.h"

namespace game {

OperatorSettings OperatorSettings::current;
static const FrameHook forgetSettings(Stage::Shutdown, 0, [] { OperatorSettings::current = {}; });

void OperatorSettings::Read(const std::string& json) {
    OperatorSettings read;
    FromValue(Value::Parse(json, /*authored=*/true), read);
    if (GiftForm tried; !read.gift.IsNull()) FromValue(read.gift, tried);
    current = std::move(read);
}

std::string OperatorSettings::Password() {
    const char* set = std::getenv("OPERATOR_PASSWORD");
    return set ? set : "";
}

void OperatorSettings::Describe(Fields& f) { FIELDS(email, userNames, MinionMPRecords, gift); }

}  // namespace game
