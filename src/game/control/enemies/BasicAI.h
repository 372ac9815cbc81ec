#pragma once

#include "engine/motion/BehaviourTree.h"
#include "game/Prelude.h"

namespace game {

class ActionManager;
class BuffScriptableObject;
class Character;
class Sound;

// How often a tree thinks: see EnemyGenerateManager.
enum class UpdatePriority { EachFrame, Normal, Low, NoNeed };

// What a unit's behaviour tree can ask and do. docs/foes.md tells how trees are put together from it.
//
// Distances to a target are in metres times the unit's scale. `MaxTime` counts the frame times of the ticks alone:
// a tree that thinks in every tenth frame takes ten times as long.
class BasicAI : public Component, public TaskSource {
public:
    static constexpr int NO_ACTION = -99;

    Ref<Character> character;
    Ref<ActionManager> actionManager;
    std::vector<Ref<ActionManager>> multiActionManagers;  // its forms
    Ref<BehaviourTree> panda;
    UpdatePriority updatePriority = UpdatePriority::EachFrame;
    float alertRange = 10;                          // metres; without limit once it is hurt
    std::shared_ptr<BuffScriptableObject> runBuff;  // worn while it runs
    std::shared_ptr<Sound> sound;                   // of its rage
    double variable = 0;
    bool rage = false;
    bool waitUntil = false;      // set by its animator to end WaitUntilCall
    int nextAction = NO_ACTION;  // fired in the first physics step in which it is free
    int lastSkill = NO_ACTION;
    glm::vec3 RandomTargetPos{0};  // where it strolls or flees to

    void StartUp();  // before the first tick
    void ResetAI();  // starts the tree anew
    void DestoryAI();
    static int GetLevelDifficulty();  // for its habits: 0 on Normal, 2 on Nightmare and Hell, 3 on World's End; not ActionManager's

    // --- Conditions ---
    bool HasTarget() const;
    bool GetControlable() const { return IsFree() && nextAction < 0; }  // a skill that waits to start counts as begun
    bool CheckMovable() const;
    bool CheckCoolDown(int ActionNo);  // starts the cooldown when it passes: make it the last test
    bool OpponentExistInRange() const;
    bool isCloseToTarget(float distance) const;
    bool isFarToTarget(float distance) const;
    bool isFarToPlayer(float distance) const;  // to its own group's leader
    bool isFoward() const;
    bool HasStraightWay() const;           // on foot, to its target
    bool HasClearShot(float reach) const;  // with room for its whole width; metres, however big the foe is
    bool isHealthLowerThan(float oTo1) const;
    bool isHealthHigherThan(float oTo1) const;
    bool isSPLowerthan(float range) const;
    bool isLevelGreater(int level) const;
    bool IsGameLevelHigher(int level) const { return GetLevelDifficulty() >= level; }
    bool IsSonMoreThan(int no) const;
    bool isNotReapeted(int no);  // and forgets the last skill
    bool GetBool(const std::string& name) const;
    bool CheckHaveBuff(const std::string& buffname) const { return CheckHaveBuff(buffname, /*CheckHeroBuff=*/false); }
    bool CheckHaveBuff(const std::string& buffname, bool CheckHeroBuff) const;
    bool Variable() const { return variable != 0; }
    bool True() const { return true; }

    // --- Done within a tick; false fails the task ---
    bool FindPlayer();
    bool FindHero();
    bool FindClosestPlayer();
    bool FindClosest();  // within `alertRange`, hurt or not
    bool FindAlly();
    bool ClearTarget();
    bool UseSkills(int no);
    bool UseSkillsIfHard(int no, int) { return UseSkills(no); }
    bool SetCoolDown(int ActionNo);
    bool ResetUsed();
    bool SetBool(const std::string& name, bool OnOff);
    bool ChangeAlertRange(float range);
    bool ChangeActionManager(int index);
    bool CheckMovementPathComplete();
    bool SetEnemyFactory();

    // --- These never end: they belong into a parallel branch ---
    void AddEnemyGroup();
    void SetRage();
    void SetRage(float Speed);
    void SetNotRage();

    // --- These take time ---
    void WaitUntilCall(float max);  // seconds
    void FaceTarget();
    void WalkToTarget(float MaxTime, float distance);  // never ends once the target is lost: guard it with HasTarget
    void RunToTarget(float MaxTime, float distance);
    void RunToTargetHorse(float MaxTime, float distance);  // in wide curves, for 5 s at least
    void FollowPlayer(float MaxTime, float distance);
    void WalkToRandom(float MinTime, float distance);  // until it sees an opponent
    void FleeFromTarget(float MaxTime, float MaxRandomDistance);
    void FleeRunFromTarget(float MaxTime, float MaxRandomDistance);
    void RepositionRunFromTarget(float MaxTime, float MaxRandomDistance);  // to a place so many metres from the target

    void OnCreate() override;
    void OnStart() override;
    void OnPhysicsStep() override;
    void Describe(Fields& f) override;
    void DescribeTasks(TreeTasks& tasks) override;

private:
    bool TakeTarget(const Ref<Character>& found);
    void WakeWhenHurt();
    float HealthShare() const;
    float Scaled(float distance) const;
    float DistanceToTarget() const;
    float DegreesToTarget() const;
    float WayToTarget() const;  // metres on foot

    bool IsFree() const;
    bool CanWalk() const;
    void TurnToTarget(float mostDegrees);
    void SetOut(const glm::vec3& place);
    bool SetOutForPoint(const std::optional<glm::vec3>& point);  // false: there is none
    void StartRunning();
    void ThinkInEveryFrame();
    void Arrive();
    void HeadForPoint(float MaxTime);
    bool NoticesOpponent();
    std::optional<glm::vec3> PlaceFartherAway(float reach, bool needsWay) const;
    std::optional<glm::vec3> PlaceAroundTarget(float distance) const;

    std::string soundName;
    int aiTempNumber = 0;        // ticks of a gallop
    double findPlayerTimer = 0;  // game time of a stroller's next look around
    double EndTimer = 0;         // game time at which a wait or a stroll ends
};

// Tells its animator what its target is doing, as "TargetState".
class MasterArtistAI : public BasicAI {
public:
    void OnUpdate() override;

private:
    Ref<ActionManager> targetActionManager;
    int targetState = 0;  // an ActionState
};

}  // namespace game
