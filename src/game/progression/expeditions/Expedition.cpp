#include "game/progression/expeditions/Expedition.h"

#include <limits>

#include "engine/text/DateTime.h"
#include "engine/views/Views.h"
#include "game/NotBuilt.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/progression/expeditions/ExpeditionDatabase.h"
#include "game/progression/expeditions/ExpeditionViewController.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

int Expedition::GetRemainSecond() const {
    const DateTime now = FirebaseUtility::GetDateTime();
    if (now <= ReferenceAssets::START_DATETIME) return std::numeric_limits<int>::max();
    const std::int64_t left = EndTime - now.Milliseconds() / 1000;
    return static_cast<int>(std::clamp<std::int64_t>(left, 0, std::numeric_limits<int>::max()));
}

void Expedition::Describe(Fields& f) { FIELDS(ExpeditionID, EndTime, AssignedMinions, Started); }

int ExpeditionDatabase::MaxPlayerExpeditionCount() {
    NotBuilt("ExpeditionDatabase.MaxPlayerExpeditionCount");
    return 0;
}

REGISTER(ExpeditionViewController);

void ExpeditionViewController::OnCreate() { instance = this; }
void ExpeditionViewController::Init() { NotBuilt("ExpeditionViewController.Init"); }
void ExpeditionViewController::OpenView() { NotBuilt("ExpeditionViewController.OpenView"); }
void ExpeditionViewController::UpdateView() { NotBuilt("ExpeditionViewController.UpdateView"); }

void ExpeditionViewController::TutorialInit() { NotBuilt("ExpeditionViewController.TutorialInit"); }
void ExpeditionViewController::CloseView(bool) { NotBuilt("ExpeditionViewController.CloseView"); }

void ExpeditionViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(View, Btn_Exped, RemainingTeamCount, MinionListView, FastDoneNoticeObj, DoneNoticeObj);
}

}  // namespace game
