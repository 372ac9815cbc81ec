// These log their name when called, until they are built.
#include "engine/motion/Tween.h"

namespace engine {

namespace {
void Missing(const char* name) { Log::Warning(std::string("not built yet: ") + name); }
} // namespace

Tween::operator bool() const { Missing("bool"); return false; }
Tween Tween::Move(const Ref<Object>&, const glm::vec3&, float) { Missing("Tween::Move"); return {}; }
Tween Tween::MoveLocal(const Ref<Object>&, const glm::vec3&, float) { Missing("Tween::MoveLocal"); return {}; }
Tween Tween::Turn(const Ref<Object>&, const glm::vec3&, float) { Missing("Tween::Turn"); return {}; }
Tween Tween::TurnLocal(const Ref<Object>&, const glm::vec3&, float) { Missing("Tween::TurnLocal"); return {}; }
Tween Tween::SpinLocal(const Ref<Object>&, const glm::vec3&, float) { Missing("Tween::SpinLocal"); return {}; }
Tween Tween::Scale(const Ref<Object>&, const glm::vec3&, float) { Missing("Tween::Scale"); return {}; }
Tween Tween::Fade(const Ref<Entity>&, float, float) { Missing("Tween::Fade"); return {}; }
Tween Tween::Fill(const Ref<Entity>&, float, float) { Missing("Tween::Fill"); return {}; }
Tween Tween::Color(const Ref<Entity>&, const glm::vec4&, float) { Missing("Tween::Color"); return {}; }
Tween Tween::Size(const Ref<Entity>&, const glm::vec2&, float) { Missing("Tween::Size"); return {}; }
Tween Tween::MoveAnchored(const Ref<Entity>&, const glm::vec2&, float) { Missing("Tween::MoveAnchored"); return {}; }
Tween Tween::Named(const Ref<Entity>&, std::string_view, const glm::vec4&, float) { Missing("Tween::Named"); return {}; }
Tween Tween::ShakePosition(const Ref<Object>&, float, const glm::vec3&, int, float, bool) { Missing("Tween::ShakePosition"); return {}; }
Tween Tween::PunchPosition(const Ref<Object>&, const glm::vec3&, float, int, float) { Missing("Tween::PunchPosition"); return {}; }
Tween Tween::ShakeRotation(const Ref<Object>&, float, const glm::vec3&, int, float, bool) { Missing("Tween::ShakeRotation"); return {}; }
Tween Tween::PunchRotation(const Ref<Object>&, const glm::vec3&, float, int, float) { Missing("Tween::PunchRotation"); return {}; }
Tween Tween::ShakeScale(const Ref<Object>&, float, const glm::vec3&, int, float, bool) { Missing("Tween::ShakeScale"); return {}; }
Tween Tween::PunchScale(const Ref<Object>&, const glm::vec3&, float, int, float) { Missing("Tween::PunchScale"); return {}; }
Tween& Tween::Ease(engine::Ease) { Missing("Tween::Ease"); return *this; }
Tween& Tween::Delay(float) { Missing("Tween::Delay"); return *this; }
Tween& Tween::Loop(int, bool) { Missing("Tween::Loop"); return *this; }
Tween& Tween::Relative() { Missing("Tween::Relative"); return *this; }
Tween& Tween::RealTime() { Missing("Tween::RealTime"); return *this; }
Tween& Tween::Then(std::function<void()>) { Missing("Tween::Then"); return *this; }
Tween& Tween::EachFrame(std::function<void()>) { Missing("Tween::EachFrame"); return *this; }
void Tween::Kill() { Missing("Tween::Kill"); }
void Tween::Finish() { Missing("Tween::Finish"); }
void Tween::Pause() { Missing("Tween::Pause"); }
void Tween::Resume() { Missing("Tween::Resume"); }
void Tween::Restart() { Missing("Tween::Restart"); }
void Tween::KillAll(const Ref<Entity>&) { Missing("Tween::KillAll"); }
void Tween::FinishAll(const Ref<Entity>&) { Missing("Tween::FinishAll"); }
bool Tween::AnyOn(const Ref<Entity>&) { Missing("Tween::AnyOn"); return false; }
Tween Tween::Start(const Ref<Entity>&, float, std::function<void(bool)>, std::function<void(float)>) { Missing("Tween::Start"); return {}; }
Sequence::Sequence(const Ref<Entity>&) { Missing("Sequence::Sequence"); }
Sequence& Sequence::Append(const Tween&) { Missing("Sequence::Append"); return *this; }
Sequence& Sequence::Join(const Tween&) { Missing("Sequence::Join"); return *this; }
Sequence& Sequence::Insert(float, const Tween&) { Missing("Sequence::Insert"); return *this; }
Sequence& Sequence::Interval(float) { Missing("Sequence::Interval"); return *this; }
Sequence& Sequence::Call(std::function<void()>) { Missing("Sequence::Call"); return *this; }
Sequence& Sequence::CallAt(float, std::function<void()>) { Missing("Sequence::CallAt"); return *this; }

} // namespace engine
