#include "game/actions/displays/MageSkillDisplay.h"

#include "engine/drawing/renderers/Particles.h"
#include "engine/motion/ClipPlayer.h"
#include "game/combat/units/Character.h"
#include "game/control/input/SkillSystem.h"

namespace game {

REGISTER(MageSkillDisplay);

namespace {
constexpr float ORB_SHRINK_SECONDS = 0.6f;
constexpr std::string_view ORB_CLIP = "MageBall";
}  // namespace

// They go along with her, but don't turn as she does.
void MageSkillDisplay::OnStart() {
    for (const Ref<Object>& master : {ballsMaster, groundMagicMaster})
        if (master) master->SetParent(nullptr);
    ClearBalls();
}

void MageSkillDisplay::OnUpdate() {
    for (const Ref<Object>& master : {ballsMaster, groundMagicMaster})
        if (master) master->SetPosition(object->Position());
}

void MageSkillDisplay::OnDestroy() {
    for (const Ref<Object>& master : {ballsMaster, groundMagicMaster})
        if (master) Destroy(master);
}

void MageSkillDisplay::ShowBall(int count, float castTime) {
    ball = count;
    if (!ballsMaster || !groundMagicMaster) return;  // she has died, or only her count is shown
    if (count < 0) return ShowCast(-count, castTime);
    if (count == 0) return ClearBalls();
    if (const Ref<ClipPlayer> circling = ballsMaster->GetComponent<ClipPlayer>(); circling && !circling->IsPlaying(ORB_CLIP))
        circling->Play(ORB_CLIP);
    const Ref<SkillSystem> skills = GetComponentInParent<Character>()->skillSystem;
    Light(skills && skills->currSP >= requiredSP.at(static_cast<std::size_t>(count - 1)) ? count : 0);
}

void MageSkillDisplay::Light(int count) {
    constexpr float FADE_SECONDS = 0.2f;
    const int before = std::exchange(lit, count);
    for (int i = 0; i < std::ssize(balls); ++i) {
        const bool isLit = i < count;
        const Ref<Particles>& orb = balls[static_cast<std::size_t>(i)];
        if (!orb || (before >= 0 && isLit == (i < before))) continue;
        if (isLit) orb->Play();
        else orb->Stop();
        const Ref<Renderer>& circle = GroundCircle.at(static_cast<std::size_t>(i));
        Tween::KillAll(circle);
        Tween::Fade(circle, isLit ? 1.f : 0.f, FADE_SECONDS);
    }
}

void MageSkillDisplay::ShowCast(int count, float castTime) {
    if (castSpellParticile) {
        castSpellParticile->lifetime = glm::vec2(castTime);
        castSpellParticile->object->SetLocalScale(static_cast<float>(1 + count) * 0.5f + 2);
        castSpellParticile->Play();
    }
    if (const Ref<ClipPlayer> circling = ballsMaster->GetComponent<ClipPlayer>()) circling->Stop();
    if (std::exchange(hasSequences, true)) {
        groundSequence.Restart();
        ballSequence.Restart();
    } else {
        groundSequence = Shrink(groundMagicMaster);
        ballSequence = Shrink(ballsMaster);
    }
    Tween::SpinLocal(ballsMaster, {0, 360, 0}, ORB_SHRINK_SECONDS).Relative().Ease(Ease::InCubic).EndWith(this).Then([this] {
        ClearBalls();
    });
}

Sequence MageSkillDisplay::Shrink(const Ref<Object>& master) {
    Sequence sequence(this);
    sequence.Append(Tween::Scale(master, 0.1f, ORB_SHRINK_SECONDS).Ease(Ease::InCubic)).Interval(0.2f).Append(Tween::Scale(master, 1, 0));
    return sequence;
}

void MageSkillDisplay::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(ballsMaster, groundMagicMaster, balls, GroundCircle, requiredSP, castSpellParticile);
    CALLS(ClearBalls);
}

}  // namespace game
