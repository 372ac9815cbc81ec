#include "game/cloud/screens/SaveQuestionView.h"

#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/widgets/Text.h"
#include "game/cloud/database/BestKnownTime.h"
#include "game/data/save/PlayerSaveData.h"
#include "services/Database.h"

namespace game {

REGISTER(SaveQuestionView);

std::string SaveQuestionView::Summary(const std::string& name, std::int64_t level, std::int64_t gems) {
    return Format(Translations::Get("SaveQuestion_Game"), name.empty() ? PlayerSaveData::GetDefaultName() : name, level + 1, gems);
}

std::string SaveQuestionView::Summary(const PlayerSaveData& save) {
    return Summary(save.pl_playerName.value_or(""), save.pl_playerLevel, save.iap_gem);
}

// Nothing for a game that an older version has played last.
static std::string WhenPlayed(std::int64_t lastPlayed, const std::string& device) {
    if (lastPlayed == 0) return "";
    const TimeSpan ago = BestKnownTime() - DateTime::FromMilliseconds(lastPlayed);
    const int minutes = std::max(static_cast<int>(ago.TotalMinutes()), 0), hours = minutes / 60, days = hours / 24;
    const auto tell = [&device](const char* term, int count) { return "\n" + Format(Translations::Get(term), count, device); };
    if (days > 1) return tell("SaveQuestion_Days", days);
    return hours > 1 ? tell("SaveQuestion_Hours", hours) : tell("SaveQuestion_Minutes", minutes);
}

void SaveQuestionView::Ask(const PlayerSaveData& here, const services::Snapshot& online, std::function<void(bool)> answer) {
    const auto number = [&online](const char* field) { return online.Get()[field].IsWhole() ? online.Get()[field].Whole() : 0; };
    HereText->text = Summary(here) + WhenPlayed(here.lastPlayed, here.lastDevice);
    OnlineText->text = Summary(online.Child("pl_playerName").Text(), number("pl_playerLevel"), number("iap_gem")) +
                       WhenPlayed(number("lastPlayed"), online.Child("lastDevice").Text());
    chosen = std::move(answer);
    instance = this;
}

void SaveQuestionView::Choose(bool isHere) {
    Destroy(object);
    if (chosen) std::exchange(chosen, {})(isHere);
}

void SaveQuestionView::ChooseHere() { Choose(/*isHere=*/true); }
void SaveQuestionView::ChooseOnline() { Choose(/*isHere=*/false); }

void SaveQuestionView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(HereText, OnlineText);
    CALLS(ChooseHere, ChooseOnline);
}

}  // namespace game
