#include "game/roster/minions/TeamBonusView.h"

#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/roster/minions/MinionRules.h"

namespace game {

REGISTER(TeamBonusView);

void TeamBonusView::OnCreate() {
    for (const Ref<Object>& row : BonusGOs) BonusTexts.push_back(row->FindDeep("value")->GetComponent<Text>());
    SetShown(false);
}

void TeamBonusView::ButtonOnClick() {
    if (view->ActiveSelf()) HideView();
    else DisplayView();
}

void TeamBonusView::DisplayView() {
    back.Push(this, [this] { HideView(); });
    RefreshData();
    SetShown(true);
}

void TeamBonusView::HideView() {
    back.Pop();
    SetShown(false);
}

void TeamBonusView::SetShown(bool shown) {
    view->SetActive(shown);
    TeamEffectButton->color = TeamEffectButtonImageColor[shown];
    TeamEffectButtonText->SetTerm(shown ? "Hide" : "Team Effect");
}

void TeamBonusView::PartyChanged() {
    isUpdated = false;
    if (view->ActiveSelf()) RefreshData();
}

static void ShowBonus(Text& text, float sum) {
    const std::string percent = ToText(sum * 100, "0.##");
    text.text = sum > 0 ? Format("+{0}%", percent) : sum < 0 ? Format("{0}%", percent) : "0%";
    text.color = sum > 0 ? glm::vec4(0.4f, 1, 0, 1) : sum < 0 ? glm::vec4(1, 0.1f, 0, 1) : glm::vec4(0.7f, 0.7f, 0.7f, 1);
}

void TeamBonusView::RefreshData() {
    if (std::exchange(isUpdated, true)) return;
    const std::map<int, float> sums = TeamBonus::Sums();
    for (int row = 0; row < std::ssize(BonusGOs); ++row) {
        BonusGOs[row]->SetActive(sums.contains(row));
        if (sums.contains(row)) ShowBonus(*BonusTexts[row], sums.at(row));
    }
}

void TeamBonusView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(BonusGOs, view, TeamEffectButton, TeamEffectButtonImageColor, TeamEffectButtonText);
    CALLS(ButtonOnClick);
}

}  // namespace game
