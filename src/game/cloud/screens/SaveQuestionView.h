#pragma once

#include <functional>
#include <string>

#include "game/Prelude.h"

namespace services {
class Snapshot;
}

namespace game {

class PlayerSaveData;

// Asks which of two games goes on: the one on this device, or the one of the account.
class SaveQuestionView : public Component {
public:
    static inline Ref<SaveQuestionView> instance;

    Ref<Text> HereText, OnlineText;

    void Ask(const PlayerSaveData& here, const services::Snapshot& online, std::function<void(bool isHere)> chosen);
    // By what a player knows it: name, level, gems.
    static std::string Summary(const std::string& name, std::int64_t level, std::int64_t gems);
    static std::string Summary(const PlayerSaveData& save);

    void ChooseHere();
    void ChooseOnline();
    void Describe(Fields& f) override;

private:
    void Choose(bool isHere);

    std::function<void(bool isHere)> chosen;
};

}  // namespace game
