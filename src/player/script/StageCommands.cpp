// The commands that say, before the game starts, who plays it and where.
#include <stdexcept>

#include "engine/records/Files.h"
#include "game/tools/operator/OperatorSettings.h"
#include "player/script/Script.h"
#include "services/online/OnlineAccounts.h"

namespace script {

using namespace engine;

namespace {
Command BeforeTheStart(const std::string& name, std::function<void(Words&)> obey) {
    const auto guarded = [obey = std::move(obey)](Words& words) {
        if (HasStarted()) throw std::runtime_error("the game is running already");
        obey(words);
    };
    return {name, guarded, Command::Needs::Nothing};
}

void MakeAnOperator(Words& words) {
    const std::string email = words.Next("the address");
    services::MakeOperator(email, words.Next("the password"));
}

const Command stageCommands[] = {
    BeforeTheStart("scene", [](Words& words) { CurrentSession().scene = words.Next("the scene"); }),
    BeforeTheStart("device", [](Words& words) { Files::SetDataFolder(Files::DataFolder() + "/" + words.Next("the name")); }),
    BeforeTheStart("operator", &MakeAnOperator),
    BeforeTheStart("settings", [](Words& words) { game::OperatorSettings::Read(words.Text()); }),
};
}  // namespace

}  // namespace script
