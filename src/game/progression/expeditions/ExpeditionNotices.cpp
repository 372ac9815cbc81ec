#include "game/progression/expeditions/ExpeditionNotices.h"

#include "engine/views/Views.h"
#include "game/NotBuilt.h"
#include "game/data/save/BundleContent.h"

namespace game {

REGISTER(ExpeditionFastDoneViewController);
REGISTER(ExpeditionDoneViewController);

void ExpeditionFastDoneViewController::Init(bool, int) { NotBuilt("ExpeditionFastDoneViewController.Init"); }

void ExpeditionFastDoneViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(BtnConfirm, BtnCancel);
}

void ExpeditionDoneViewController::Init(const std::vector<int>&, const std::vector<std::shared_ptr<BundleContent>>&) {
    NotBuilt("ExpeditionDoneViewController.Init");
}

void ExpeditionDoneViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(Btn_done);
}

}  // namespace game
