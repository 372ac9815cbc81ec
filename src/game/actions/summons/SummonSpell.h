#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/actions/core/CharactorAction.h"
#include "game/combat/buffs/PropertyContainer.h"

namespace game {

class Buff;
class Easter_RandomColor;
class Projectile;
class SummonController;
class Totem;

// What a template is to those who summon it.
enum class SummonType { Plain, Enemy, Totem, Minion, Projectile, DamageExtention = 7, Character, Shield };
SummonType SummonTypeOf(const Ref<Object>& prefab);

constexpr float SUMMON_GROUND_RADIUS = 3;  // metres within which ground to walk on is sought
constexpr float SUMMON_HEIGHT = 0.2f;      // metres: just above the ground

struct SummonRandomPrefab {
    Ref<Object> Prefab;
    float Percentage = 0;  // its chance, 0 to 1

    void Describe(Fields& f);
};

// Puts something into the fight around its caster: units, totems, projectiles, shields or plain objects.
class SummonSpell : public SingleActionRateAction {
public:
    enum class SummonPosition {
        Target,
        Forward,
        NearbySelf,
        FarAround,
        FollowSelf,  // totems, projectiles and shields ride on the caster
        RedMageBullet_Duplicated,
        NearbyThis,
        DependByPlayerActionRange,  // HeroPosition beside a leader who reaches far, else Target
        HeroPosition,
    };

    // --- What ---
    Ref<Object> summonTargetPrefab;
    std::vector<SummonRandomPrefab> summonRandomPrefabs;  // all of one type
    bool summonInOrder = false;                           // instead of by chance
    std::string summonTargetKey;                          // with FollowSelf: summoned instead of the template
    int summonCount = 1;
    bool SummonPerFrame = false;
    Ref<SummonController> summonController;  // lists what it summons; may be none

    // --- Where ---
    SummonPosition summonPositionType = SummonPosition::Target;
    float errorRadius = 3;               // metres that they scatter
    float minDistance = 0;               // and at least
    bool ignoreNavMeshChecking = false;  // also where nobody can walk to
    bool ForceYToZero = false;           // just above the ground
    float YPosition = -1;                // metres; below 0: as it comes
    bool followRotation = false;
    bool RandomRotation = false;
    bool worldScaleFixed = false;      // whatever the caster's size
    bool dontDestroyByParent = false;  // what rides on the caster stays when it goes
    float targetingSpeed = 1;          // share of its way that the area preview covers in a second
    Ref<Object> previewHit;            // template, shown at each place
    float hitScale = 1;

    // --- Units ---
    bool summonWithSameRare = false;  // an elite's enemies are elite
    Ref<Easter_RandomColor> easter_Random;
    bool CopyAttackDetail = false;                 // a minion takes over the caster's stats,
    bool CopyAttack = false;                       // or its attack,
    std::vector<BuffProperty> MultiplyProperties;  // or these shares of its stats

    // --- Totems ---
    bool canRefreshSummonRemainTime = false;  // the last one lasts anew instead of a second one coming
    float additionalTotemTime = 0;            // seconds
    std::shared_ptr<Buff> overrideTotemBuff;

    void Cast(const Ref<Character>& target) override;
    void Cast(const glm::vec3& position) override;
    void ActionBeforeCast() override;
    void UpdateActionValue(bool isSkill) override;  // by the caster's own stats, even when it was summoned
    bool CheckIsAttack() const override;

    virtual glm::vec3 GetSummonPosition(const Ref<Character>& target);
    void SummonCore(const Ref<Character>& target, int count);
    void SummonCore(const glm::vec3& position, int count);
    void ChangeSummonPrefab();  // to the puppet that the hero's equipment brings

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    Routine SummonOneAFrame(Ref<Character> target);
    Routine MovePreview();

    glm::vec3 Scatter() const;
    glm::vec3 Ahead(float least, float most) const;
    glm::vec3 HeroAnchor() const;
    std::optional<glm::vec3> GroundAt(const glm::vec3& position) const;
    void PickPrefab();

    bool SummonOne(const glm::vec3& place);  // false: no more in this cast
    void SummonPlain(const glm::vec3& place);
    void SummonEnemy(const glm::vec3& place);
    void SummonMinion(const glm::vec3& place);
    void SummonPooled(const glm::vec3& place);
    void SummonByKey();
    void Launch(const Ref<Projectile>& projectile);
    void Turn(const Ref<Object>& summoned) const;
    void ShowArrival(const glm::vec3& place) const;

    SummonType summonType = SummonType::Plain;  // of its first template
    std::size_t summonOrder = 0;
    Ref<Totem> summonedObject;  // the last one, for a refresh
    Routine actionAreaFollowTarget;
};

}  // namespace game
