#pragma once

#include "game/control/input/SkillSystem.h"

namespace game {

class Character;
class PuppetLine;

// On a puppet: it has no points of its own, and what its attacks gain goes to the leading hero.
class PuppetSkillSystem : public SkillSystem {
public:
    Ref<Character> character;  // the puppet
    Ref<PuppetLine> puppetLine;
    glm::vec3 TempPos{0};              // where the puppet was last said to be
    float SkillRange = 8;              // metres from the master within which its strings show
    std::vector<Ref<Object>> handPos;  // where they end

    Ref<SkillSystem> masterSkillSystem();  // the leading hero's; none when there is no leader
    glm::vec3 UpdateTempPos();             // to where it stands
    void SetTempPos(const glm::vec3& pos);

    void Init(const Ref<Hero>& hero) override;
    void UpdateSkillPanel(float) override {}
    void UpdateSPBarView() override {}
    void AddSP(float) override {}
    void AddSPByAtk(float amount, float bonusRate, bool fixedAmount) override;
    void Describe(Fields& f) override;

private:
    void FightAsHero();

    Ref<SkillSystem> master;
};

}  // namespace game
