#include "game/control/input/PuppetSkillSystem.h"

#include "game/actions/core/ActionManager.h"
#include "game/actions/core/CharactorAction.h"
#include "game/actions/summons/PuppetLine.h"
#include "game/combat/displays/HpBar.h"
#include "game/combat/units/Hero.h"
#include "game/control/input/InputController.h"

namespace game {

REGISTER(PuppetSkillSystem);

Ref<SkillSystem> PuppetSkillSystem::masterSkillSystem() {
    if (master) return master;
    const Ref<Character> leader = InputController::Leader();
    if (!leader || leader->object == object) return nullptr;
    puppetLine = leader->GetComponentInChildren<PuppetLine>();
    return master = leader->GetComponentInChildren<SkillSystem>();
}

void PuppetSkillSystem::Init(const Ref<Hero>& owner) {
    constexpr float SETTLE_SECONDS = 0.2f;  // until the summoner has handed over its stats
    masterSkillSystem();
    TakeOver(owner);
    hero->ReCalculateBuff(BuffType::SPRate);
    if (hero->HPBar) hero->HPBar->object->SetActive(false);
    character = GetComponent<Character>();
    CallLater(SETTLE_SECONDS, [this] { FightAsHero(); });
}

void PuppetSkillSystem::FightAsHero() {
    for (const auto& situation : character->actionManager->actions)
        if (situation->action) situation->action->SetActionBelongs(Side::Hero);
}

void PuppetSkillSystem::AddSPByAtk(float amount, float bonusRate, bool) {
    if (masterSkillSystem()) master->AddSPByAtk(amount, bonusRate, /*fixedAmount=*/false);
}

glm::vec3 PuppetSkillSystem::UpdateTempPos() { return TempPos = object->Position(); }

void PuppetSkillSystem::SetTempPos(const glm::vec3& pos) {
    if (!masterSkillSystem()) return;
    TempPos = pos;
    if (puppetLine) puppetLine->InRange(glm::distance(pos, master->object->Position()) <= SkillRange);
}

void PuppetSkillSystem::Describe(Fields& f) {
    SkillSystem::Describe(f);
    FIELDS(SkillRange, handPos);
}

}  // namespace game
