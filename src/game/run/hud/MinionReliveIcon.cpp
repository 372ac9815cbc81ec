#include "game/run/hud/MinionReliveIcon.h"

#include "engine/motion/ClipPlayer.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/party/PartyManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/shell/scenes/PoolingManager.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(MinionReliveIcon);

void MinionReliveIcon::Init(int id) {
    const MinionScriptData& minion = *PartyManager::instance->minionDatabase->datas[id];
    minionIcon->SetPicture("Icon_" + minion.Name);
    border->color = ReferenceAssets::instance->CharacterRareColors.at(static_cast<std::size_t>(minion.rare));
    countDownText->text.clear();
    GetComponent<ClipPlayer>()->Play("MinionIconMoveIn");
}

void MinionReliveIcon::ShowSeconds(float left) { countDownText->text = ToText(static_cast<int>(std::ceil(left))); }

void MinionReliveIcon::MoveOut() { GetComponent<ClipPlayer>()->Play("MinionIconMoveOut"); }

void MinionReliveIcon::HideObject() { PoolingManager::instance->HideGameObject(object); }

void MinionReliveIcon::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(minionIcon, border, countDownText);
    CALLS(HideObject);
}

}  // namespace game
