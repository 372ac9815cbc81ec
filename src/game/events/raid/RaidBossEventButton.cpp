#include "game/events/raid/RaidBossEventButton.h"

#include "engine/records/Preferences.h"
#include "engine/views/Views.h"
#include "game/events/raid/RaidBossViewController.h"
#include "game/events/records/RankingEvent.h"
#include "game/shell/screens/ShowOnly.h"

namespace game {

REGISTER(RaidBossEventButton);

void RaidBossEventButton::SetUp(bool isInTitleView) {
    inTitleView = isInTitleView;
    UpdateLanguage();
}

void RaidBossEventButton::UpdateLanguage() {
    ShowOnly(ButtonImages, inTitleView ? 1 : 0);
    ButtonText->SetTerm(inTitleView ? "Event_RaidBoss_Title" : "MainStageAdventure");
}

void RaidBossEventButton::OnClickHandle() {
    if (!cachedEvent) return;  // the event that shows it is no raid
    if (RaidBossViewController::instance) RaidBossViewController::instance->CloseEventView();
    else if (cachedEvent->IsEventStopParticipating() || Preferences::GetText(RaidBossViewController::INTRO_KEY) == cachedEvent->EventKey)
        RaidBossViewController::GenerateInstance(this);
    else RaidBossViewController::ShowDetailPopUp(this);  // the rules, which invite to a run
}

void RaidBossEventButton::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(ButtonImages, ButtonText);
    CALLS(OnClickHandle);
}

}  // namespace game
