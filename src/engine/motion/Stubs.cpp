// These log their name when called, until they are built.
#include "engine/motion/Animator.h"
#include "engine/motion/BehaviourTree.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/motion/TreeScript.h"

namespace engine {

namespace {
void Missing(const char* name) { Log::Warning(std::string("not built yet: ") + name); }
} // namespace

bool ClipPlayer::Play(std::string_view, float) { Missing("ClipPlayer::Play"); return false; }
bool ClipPlayer::PlayFrom(std::string_view, float, float) { Missing("ClipPlayer::PlayFrom"); return false; }
void ClipPlayer::Freeze(std::string_view, float) { Missing("ClipPlayer::Freeze"); }
void ClipPlayer::Stop() { Missing("ClipPlayer::Stop"); }
void ClipPlayer::Rewind() { Missing("ClipPlayer::Rewind"); }
bool ClipPlayer::IsPlaying(std::string_view) const { Missing("ClipPlayer::IsPlaying"); return false; }
bool ClipPlayer::Has(std::string_view) const { Missing("ClipPlayer::Has"); return false; }
float ClipPlayer::Length(std::string_view) const { Missing("ClipPlayer::Length"); return 0; }
void Animator::SetController(std::shared_ptr<AnimatorController>) { Missing("Animator::SetController"); }
bool Animator::Has(std::string_view) const { Missing("Animator::Has"); return false; }
void Animator::Play(std::string_view, float, int) { Missing("Animator::Play"); }
StateInfo Animator::State(int) const { Missing("Animator::State"); return {}; }
bool Animator::IsBlending(int) const { Missing("Animator::IsBlending"); return false; }
int Animator::LayerCount() const { Missing("Animator::LayerCount"); return 0; }
float Animator::LayerWeight(int) const { Missing("Animator::LayerWeight"); return 0; }
void Animator::SetLayerWeight(int, float) { Missing("Animator::SetLayerWeight"); }
void Animator::Restart() { Missing("Animator::Restart"); }
float Animator::Get(std::string_view) const { Missing("Animator::Get"); return 0; }
void Animator::Set(std::string_view, float) { Missing("Animator::Set"); }
void BehaviourTree::SetScript(std::shared_ptr<TreeScript>) { Missing("BehaviourTree::SetScript"); }
void BehaviourTree::Tick() { Missing("BehaviourTree::Tick"); }
void BehaviourTree::Reset() { Missing("BehaviourTree::Reset"); }
void BehaviourTree::Succeed() { Missing("BehaviourTree::Succeed"); }

void ClipPlayer::OnStart() {}
void ClipPlayer::OnDisable() {}
void ClipPlayer::Describe(Fields& fields) { Component::Describe(fields); }
void Animator::OnEnable() {}
void Animator::OnDisable() {}
void Animator::Describe(Fields& fields) { Component::Describe(fields); }
void BehaviourTree::Describe(Fields& fields) { Component::Describe(fields); }
TreeTask& BehaviourTree::Task() {
    static TreeTask nobody;
    return nobody;
}
void ClipSet::Describe(Fields&) {}
void AnimatorController::Describe(Fields&) {}
void TreeScript::Describe(Fields&) {}

namespace {
const ComponentType& player = ComponentType::Register<ClipPlayer>("ClipPlayer");
const ComponentType& animator = ComponentType::Register<Animator>("Animator");
const ComponentType& tree = ComponentType::Register<BehaviourTree>("BehaviourTree");
} // namespace

struct Animator::Layer {};
struct BehaviourTree::Run {};

} // namespace engine
