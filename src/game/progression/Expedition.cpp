#include "game/progression/Expedition.h"

#include <limits>

#include "game/cloud/FirebaseUtility.h"
#include "game/progression/ExpeditionDatabase.h"
#include "game/progression/ExpeditionViewController.h"
#include "game/NotBuilt.h"
#include "game/shell/ReferenceAssets.h"

namespace game {

int Expedition::GetRemainSecond() const {
    const DateTime now = FirebaseUtility::GetDateTime();
    if (now <= ReferenceAssets::START_DATETIME) return std::numeric_limits<int>::max();
    const std::int64_t left = EndTime - now.Milliseconds() / 1000;
    return static_cast<int>(std::clamp<std::int64_t>(left, 0, std::numeric_limits<int>::max()));
}

void Expedition::Describe(Fields& f) {
    f("ExpeditionID", ExpeditionID);
    f("EndTime", EndTime);
    f("AssignedMinions", AssignedMinions);
    f("Started", Started);
}

int ExpeditionDatabase::MaxPlayerExpeditionCount() {
    NotBuilt("ExpeditionDatabase.MaxPlayerExpeditionCount");
    return 0;
}

static const ComponentType& view = ComponentType::Register<ExpeditionViewController>("ExpeditionViewController");

void ExpeditionViewController::OnCreate() { instance = this; }
void ExpeditionViewController::Init() { NotBuilt("ExpeditionViewController.Init"); }
void ExpeditionViewController::OpenView() { NotBuilt("ExpeditionViewController.OpenView"); }
void ExpeditionViewController::UpdateView() { NotBuilt("ExpeditionViewController.UpdateView"); }

} // namespace game
