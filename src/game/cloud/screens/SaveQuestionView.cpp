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

// What was paid for in one of them alone. The other one gets it, too, if it is chosen.
static std::string Bought(const std::vector<std::string>& here, const std::vector<std::string>& there) {
    const auto count = std::ranges::count_if(here, [&there](const std::string& paid) { return std::ranges::count(there, paid) == 0; });
    return count == 0 ? "" : "\n" + Format(Translations::Get("SaveQuestion_Bought"), count);
}

void SaveQuestionView::Ask(const PlayerSaveData& here, const services::Snapshot& online, std::function<void(bool)> answer) {
    const auto number = [&online](const char* field) { return online.Get()[field].IsWhole() ? online.Get()[field].Whole() : 0; };
    const std::vector<std::string>& paidHere = here.iap_grantedTransactions;
    std::vector<std::string> paidThere;
    for (const services::Snapshot& paid : online.Child("iap_grantedTransactions").Children()) paidThere.push_back(paid.Text());
    HereText->text = Summary(here) + WhenPlayed(here.lastPlayed, here.lastDevice) + Bought(paidHere, paidThere);
    OnlineText->text = Summary(online.Child("pl_playerName").Text(), number("pl_playerLevel"), number("iap_gem")) +
                       WhenPlayed(number("lastPlayed"), online.Child("lastDevice").Text()) + Bought(paidThere, paidHere);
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
