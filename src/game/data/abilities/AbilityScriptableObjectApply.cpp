// What an ability does to a unit.
#include "engine/motion/Animator.h"
#include "game/actions/core/ActionManager.h"
#include "game/actions/range/RangeAttack.h"
#include "game/actions/summons/SummonController.h"
#include "game/combat/buffs/AdditionalPassiveSkill.h"
#include "game/combat/buffs/Buff.h"
#include "game/combat/displays/HpBar.h"
#include "game/combat/displays/PooledEffect.h"
#include "game/combat/extentions/BlockExtention.h"
#include "game/combat/extentions/DamageExtention.h"
#include "game/combat/units/Hero.h"
#include "game/combat/units/Minion.h"
#include "game/control/groups/HeroGroup.h"
#include "game/control/input/InputController.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/abilities/Attaching.h"
#include "game/data/abilities/BuffScriptableObject.h"
#include "game/data/equipment/HeroEquipmentPos.h"
#include "game/data/party/PartyManager.h"
#include "game/run/flow/QuestManager.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/PoolingManager.h"

namespace game {

// One ability on its way to one unit. Loads go on after the call; what they complete is dropped when the unit is gone.
struct AbilityScriptableObject::Application {
    std::shared_ptr<AbilityScriptableObject> ability;
    Ref<Character> target;
    bool skipBasicRecalculate = false;
    bool oppositeSkill = false;

    void Run() const;
    void Celebrate() const;

    // --- Steps that kinds share ---
    void ApplyBuff() const;
    Ref<SummonController> Summoner() const;
    const std::string& AddedKey() const { return oppositeSkill ? ability->oppositeAddSkillPrefabKey : ability->addSkillPrefabKey; }
    // The situations of the actions that the ability changes, each with its number in the ability's lists.
    void ForTargets(const std::function<void(const std::shared_ptr<ActionSituation>&, std::size_t)>& change) const;
    void ReplaceAction(const std::shared_ptr<ActionSituation>& situation, const Ref<CharactorAction>& by, std::size_t number) const;

    // --- Kinds ---
    void ReplaceSkills() const;
    void EnhanceSkills() const;
    void ChainSkills() const;
    void ImproveRangedAttacks() const;
    void ImproveRangedAttack(const Ref<ScarlettSimpleRangeAttack>& attack, std::size_t number) const;
    void Summon() const;
    void AddSkill() const;
    void AttachSkill(const Ref<Object>& made, bool asPassive) const;
    void BringMinions(const Ref<CharactorAction>& action) const;
    void AddExtension() const;
    void AddExtensionToSons() const;
};

void AbilityScriptableObject::ApplyAbility(bool skipBasicRecalculate, const Ref<Character>& character, bool oppositeSkill) {
    Application application{shared_from_this(), character, skipBasicRecalculate, oppositeSkill};
    if (!character) {
        const Ref<HeroGroup> party = InputController::instance ? InputController::instance->players : nullptr;
        if (!party || party->characters.empty()) return;
        application.target = party->characters.front();
    }
    if (AddtoSummonSon) {
        const Ref<SummonController> summoner = application.Summoner();
        const auto son = summoner
                             ? std::ranges::find_if(summoner->sons, [](const Ref<ActionManager>& one) { return static_cast<bool>(one); })
                             : std::vector<Ref<ActionManager>>::iterator{};
        if (summoner && son != summoner->sons.end()) application.target = (*son)->character;
        else Log::Warning("Add ability To Son -- targeted actionManager doesn't have a SummonController.");
    }
    if (!character) application.Celebrate();
    application.Run();
}

void AbilityScriptableObject::Application::Celebrate() const {
    const Ref<Hero> hero = target.As<Hero>();
    if (!hero) return;
    if (PoolingManager::instance) {
        const auto show = [hero](const Ref<Object>& effect) {
            AudioManager::Stop("GetAbility");
            AudioManager::Play("GetAbility");
            const Ref<Object> older = hero->object->Child(effect->name);
            if (older != effect) ReturnToPool(older);  // a revived hero gets all his cards at once
            effect->SetActive(true);
        };
        PoolingManager::instance->GetGameObject("LevelUp", show, hero->object);
    }
    if (ability->displaySP != 0) hero->actionManager->DisplayRequireSP(ability->displaySP);
    if (ability->skillCount == 0) return;
    hero->SkillCount = ability->skillCount;
    if (hero->muiltBar) hero->muiltBar->Init(hero->SkillCount);
}

void AbilityScriptableObject::Application::Run() const {
    if (!ability->animatorBool.empty() && target->charAnim) target->charAnim->SetBool(ability->animatorBool, true);
    const Ref<HeroGroup> group = target->group.As<HeroGroup>();
    const std::shared_ptr<BuffScriptableObject>& script = ability->buffScript;
    switch (ability->type) {
        case Type::Buff:
            if (script && group) group->AddDropRate(script);
            return ApplyBuff();
        case Type::ReplaceSkill: return ReplaceSkills();
        case Type::BounceAttack:
        case Type::SplashAttack:
        case Type::MagnumShot: return ImproveRangedAttacks();
        case Type::ChainSkill: return ChainSkills();
        case Type::HealHero:
            return target->Heal(target->Final(BuffType::MaxHP) * ability->heroHealPercentage, /*byPotion=*/false, /*displayText=*/true,
                                /*healLink=*/true, /*triggerOnHealAction=*/true);
        case Type::FullHeal: return QuestManager::instance->PlayerFullHeal();
        case Type::Summon: return Summon();
        case Type::AddSkill: return AddSkill();
        case Type::EnhanctSkill: return EnhanceSkills();
        case Type::Empty: return;
        case Type::Faith: target->object->AddComponent<FaithBlock>(); return;
        case Type::ArroundShield: target->object->AddComponent<ArroundBlock>()->newAngle = -1; return;  // behind, too; 0 stops debuffs
        case Type::PrefectShield: target->object->AddComponent<PrefectBlock>()->castEffects = ability->requiredHeroLevel; return;
        case Type::InGameExp:
            if (script && group) group->groupInGameExpBuff += script->inGameExpBonusRate;
            return;
        case Type::ReviveSpeed:
            if (script && group) group->groupReviveBuff -= script->ReviveSpeedRate;
            return;
        case Type::AddExtention: return AddExtension();
        case Type::AddExtentionToSons: return AddExtensionToSons();
    }
}

// --- Shared steps ---

void AbilityScriptableObject::Application::ApplyBuff() const {
    if (ability->buffScript) ability->buffScript->ApplyBuff(target->group, 0, nullptr, skipBasicRecalculate);
}

Ref<SummonController> AbilityScriptableObject::Application::Summoner() const {
    return target->actionManager ? target->actionManager->GetComponent<SummonController>() : nullptr;
}

void AbilityScriptableObject::Application::ForTargets(
    const std::function<void(const std::shared_ptr<ActionSituation>&, std::size_t)>& change) const {
    const auto& actions = target->actionManager->actions;
    for (std::size_t i = 0; i < ability->skillReplaceTargetIndexes.size(); ++i) {
        const int place = ability->skillReplaceTargetIndexes[i];
        if (place >= 0 && place < static_cast<int>(actions.size())) change(actions[static_cast<std::size_t>(place)], i);
        else
            Log::Error("The ability " + ability->key + " changes action " + std::to_string(place) + ", which " + target->object->name +
                       " doesn't have");
    }
}

void AbilityScriptableObject::Application::ReplaceAction(const std::shared_ptr<ActionSituation>& situation, const Ref<CharactorAction>& by,
                                                         std::size_t number) const {
    situation->action = by;
    if (number < ability->replaceActionName.size()) situation->animationName = ability->replaceActionName[number];
    if (number < ability->replaceSP.size()) situation->SPPerCost = ability->replaceSP[number];
    situation->chainSkills.insert(situation->chainSkills.end(), by->chainAction.begin(), by->chainAction.end());
    by->UpdateActionValue(situation->SPPerCost > 0);
}

// --- Changed actions ---

void AbilityScriptableObject::Application::ReplaceSkills() const {
    ApplyBuff();
    ForTargets([this](const std::shared_ptr<ActionSituation>& situation, std::size_t number) {
        if (number >= ability->skillReplaceByIndexes.size()) return;
        const Ref<Object> upgrade = target->actionManager->AbilityUpgradeContainer->Child(ability->skillReplaceByIndexes[number]);
        if (const Ref<CharactorAction> action = upgrade ? upgrade->GetComponent<CharactorAction>() : nullptr)
            ReplaceAction(situation, action, number);
    });
}

// The enhanced variant of an action sits beside it on the same object.
void AbilityScriptableObject::Application::EnhanceSkills() const {
    ApplyBuff();
    ForTargets([this](const std::shared_ptr<ActionSituation>& situation, std::size_t number) {
        if (!situation->action) return;
        for (const Ref<CharactorAction>& action : situation->action->object->GetComponents<CharactorAction>())
            if (action != situation->action) ReplaceAction(situation, action, number);
    });
}

void AbilityScriptableObject::Application::ChainSkills() const {
    ForTargets([this](const std::shared_ptr<ActionSituation>& situation, std::size_t number) {
        for (const int chained : ability->chainSkillIndexes) {
            situation->chainSkills.push_back(chained);
            Log::Info("AddChainAction" + std::to_string(ability->skillReplaceTargetIndexes[number]) + "to" + std::to_string(chained));
        }
    });
}

void AbilityScriptableObject::Application::ImproveRangedAttacks() const {
    ApplyBuff();
    std::vector<Ref<ScarlettSimpleRangeAttack>> attacks = target->object->GetComponentsInChildren<ScarlettSimpleRangeAttack>();
    std::ranges::stable_sort(attacks, {}, [](const Ref<ScarlettSimpleRangeAttack>& attack) { return attack->object->SiblingIndex(); });
    for (std::size_t i = 0; i < attacks.size(); ++i) ImproveRangedAttack(attacks[i], i);
}

void AbilityScriptableObject::Application::ImproveRangedAttack(const Ref<ScarlettSimpleRangeAttack>& attack, std::size_t number) const {
    if (ability->type == Type::BounceAttack) {
        attack->bounceTime += 2;
        attack->bounceDamageRate = 1 / static_cast<float>(attack->bounceTime + 1);
        attack->bounceRange = attack->actionRange * 0.5f;
    } else if (ability->type == Type::MagnumShot) {
        attack->isOneHitButtet = false;
    } else if (!ability->replacePrefabKeys.empty()) {
        const std::string& key = ability->replacePrefabKeys[number < ability->replacePrefabKeys.size() ? number : 0];
        Content::Load(key, attack, [attack](const ContentHandle& bullet) {
            if (bullet.Failed()) return;
            attack->bulletPrefab = bullet.GetObject();
            ReleaseWithScene(bullet);
        });
    }
}

// --- Things that are added ---

static void SummonFor(const ContentHandle& loaded, const Ref<Character>& target, const std::function<void(const Ref<Minion>&)>& then = {}) {
    if (loaded.Failed()) return;
    ReleaseWithScene(loaded);
    const Ref<Minion> minion = PartyManager::instance->SummonMinion(target->object->Position(), loaded.GetObject(), target);
    if (then && minion) then(minion);
}

void AbilityScriptableObject::Application::Summon() const {
    for (const std::string& key : ability->replacePrefabKeys)
        Content::Load(key, target, [target = target](const ContentHandle& loaded) { SummonFor(loaded, target); });
}

void AbilityScriptableObject::Application::AddSkill() const {
    bool asPassive = false;
    if (ability->buffScript && !ability->conditionalOppositeBuffScript) {
        ApplyBuff();
        asPassive = ability->buffScript->buff && ability->buffScript->buff->IsContainBuffType(BuffType::PassiveSkill);
    }
    Content::Instantiate(AddedKey(), target->actionManager->object, target, [self = *this, asPassive](const ContentHandle& made) {
        if (!made.Failed()) self.AttachSkill(made.GetObject(), asPassive);
    });
}

void AbilityScriptableObject::Application::AttachSkill(const Ref<Object>& made, bool asPassive) const {
    const Ref<CharactorAction> action = made->GetComponent<CharactorAction>();
    if (!action || !ability->addSkillSituation) return;
    const Ref<ActionManager> manager = target->actionManager;
    const Ref<HeroEquipmentPos> places = target->GetComponentInChildren<HeroEquipmentPos>();
    const Ref<Object> place = ability->pos != EquipPos::Base && places ? places->GetEquipmentTransform(ability->pos) : nullptr;
    AttachWithOwnScale(made, place ? place : manager->object);
    if (ability->pos != EquipPos::Base) {
        made->SetLocalPosition(glm::vec3(0));
        made->SetLocalRotation(glm::quat(1, 0, 0, 0));
    }
    action->character = target;
    action->SetActionBelongs();

    auto situation = std::make_shared<ActionSituation>(*ability->addSkillSituation);
    situation->action = action;
    situation->OppositeSkill = oppositeSkill;
    situation->AddSkillWithStack = ability->AddSkillWithStack;
    const std::shared_ptr<AdditionalPassiveSkill> passive = asPassive ? ability->buffScript->buff->passiveSkill : nullptr;
    if (passive && passive->appliedDebuff) {
        situation->condition = ActionSituation::Condition::OnAttackPassive;
        manager->AdditionalAddAttackSkillPassive(situation, passive->appliedDebuff->buffName);
    } else {
        manager->AdditionalAddActionSituations(situation, /*isInit=*/false);
        Log::Info("AddActionSituations : " + made->name);
    }
    action->UpdateActionValue(/*needSP=*/true);
    BringMinions(action);
}

// Some added skills are cast from a minion that comes with them.
void AbilityScriptableObject::Application::BringMinions(const Ref<CharactorAction>& action) const {
    for (const std::string& key : ability->replacePrefabKeys) {
        Log::Info("Has Minion");
        Content::Load(key, target, [target = target, action](const ContentHandle& loaded) {
            Log::Info("Has Minion");
            SummonFor(loaded, target, [&](const Ref<Minion>& minion) {
                if (action) action->object->SetParent(minion->object, Attach::KeepLocal);
            });
        });
    }
}

void AbilityScriptableObject::Application::AddExtension() const {
    ApplyBuff();
    const Ref<Object> place = target->actionManager->object;
    Content::Instantiate(AddedKey(), place, target, [place](const ContentHandle& made) {
        if (made.Failed()) return;
        if (made.GetObject()->GetComponent<DamageExtention>() || made.GetObject()->GetComponent<BlockExtention>())
            AttachWithOwnScale(made.GetObject(), place);
    });
}

void AbilityScriptableObject::Application::AddExtensionToSons() const {
    if (!ability->conditionalOppositeBuffScript) ApplyBuff();
    const Ref<SummonController> summoner = Summoner();
    if (!summoner) {
        Log::Warning("Add ability (AddExtentionToSons) -- targeted actionManager doesn't have a SummonController.");
        return;
    }
    Content::Load(AddedKey(), summoner, [summoner](const ContentHandle& loaded) {
        if (loaded.Failed()) return;
        ReleaseWithScene(loaded);
        for (const Ref<ActionManager>& son : std::vector(summoner->sons)) {
            if (!son) continue;
            const Ref<Object> made = Instantiate(loaded.GetObject(), son->object);
            if (made->GetComponent<DamageExtention>()) AttachWithOwnScale(made, son->object);
        }
    });
}

}  // namespace game
