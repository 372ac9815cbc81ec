#include "game/cloud/screens/SaveQuestionView.h"

#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/widgets/Text.h"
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

void SaveQuestionView::Ask(const PlayerSaveData& here, const services::Snapshot& online, std::function<void(bool)> answer) {
    const auto number = [&online](const char* field) { return online.Get()[field].IsWhole() ? online.Get()[field].Whole() : 0; };
    HereText->text = Summary(here);
    OnlineText->text = Summary(online.Child("pl_playerName").Text(), number("pl_playerLevel"), number("iap_gem"));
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
