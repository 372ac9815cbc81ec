#include "game/tools/settings/MPAutoSetUpManager.h"

#include "engine/content/Content.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/data/tables/Tables.h"
#include "game/tools/operator/Form.h"
#include "game/tools/operator/OperatorSettings.h"

namespace game {

REGISTER(MPAutoSetUpManager);
REGISTER(MPAutoSetUpCell);

std::vector<MPAutoSetUpManager::Suggestion> MPAutoSetUpManager::Suggestions(int rareInt, const std::vector<int>& records) {
    std::vector<Suggestion> suggestions;
    for (const auto& minion : Tables::Get<MinionDatabase>()->datas)
        if (!minion->PickUpOnly && static_cast<int>(minion->rare) == rareInt) suggestions.push_back({minion->ID});
    for (int weight = 0; const int offered : records) {
        ++weight;
        if (const auto found = std::ranges::find(suggestions, offered, &Suggestion::minion); found != suggestions.end())
            found->score += weight;
    }
    std::ranges::stable_sort(suggestions, {}, &Suggestion::score);
    return suggestions;
}

void MPAutoSetUpManager::FindSuggestMinion(int rareInt) {
    ScrollContentContainer->DestroyChildren();
    for (const auto [minion, score] : Suggestions(rareInt, OperatorSettings::current.MinionMPRecords))
        Instantiate(cellTemplate, ScrollContentContainer)->Init(minion, score);
}

void MPAutoSetUpManager::CellOnClickCall(int ID) { IDInput->text = ToText(ID); }

void MPAutoSetUpManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(ScrollContentContainer, cellTemplate, IDInput);
    CALLS(FindSuggestMinion);
}

void MPAutoSetUpCell::Init(int minion, int score) {
    ID = minion;
    object->name = Form::MinionName(minion);
    IconImage->SetPicture("Icon_" + object->name);
    ScoreText->text = ToText(score);
}

void MPAutoSetUpCell::CellOnClick() { GetComponentInParent<MPAutoSetUpManager>()->CellOnClickCall(ID); }

void MPAutoSetUpCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(IconImage, ScoreText);
    CALLS(CellOnClick);
}

}  // namespace game
