// What a passive skill does when it fires.
#include "game/combat/AdditionalPassiveSkill.h"

namespace game {

// Both Trigger overloads log the same text, so a log line does not tell which of them was called.
// The parameters have no names because the body reads none of them.
void AdditionalPassiveSkill::Trigger(const Ref<Character>&, const Ref<Character>&, const Ref<CharactorAction>&) {
    Log::Warning("AdditionalPassiveSkill::Trigger is not built yet");
}
void AdditionalPassiveSkill::Trigger(float, const Ref<Character>&) { Log::Warning("AdditionalPassiveSkill::Trigger is not built yet"); }
// Ending is silent where Trigger logs, so a caller may pair the two calls and still find just the
// Trigger half in the log.
void AdditionalPassiveSkill::EndTrigger() {}
void AdditionalPassiveSkill::ApplyPassiveEffect(const Ref<Character>&, const Ref<Character>&, const Ref<CharactorAction>&) {
    Log::Warning("AdditionalPassiveSkill::ApplyPassiveEffect is not built yet");
}
// Removal leaves no log line either, unlike ApplyPassiveEffect.
void AdditionalPassiveSkill::RemovePassiveEffect(const Ref<CharactorAction>&) {}
void AdditionalPassiveSkill::ItemApplyPassiveEffect(const Ref<PotionItem>&, const Ref<Character>&) {
    Log::Warning("AdditionalPassiveSkill::ItemApplyPassiveEffect is not built yet");
}
// The warning carries its own method name, so a call made here directly can be told from one to
// Trigger.
void AdditionalPassiveSkill::Lightning(const Ref<Character>&, const Ref<Character>&, const Ref<CharactorAction>&) {
    Log::Warning("AdditionalPassiveSkill::Lightning is not built yet");
}

// The text names BuffCounterPassiveSkill, which keeps its calls apart from those of
// AdditionalPassiveSkill in the log.
void BuffCounterPassiveSkill::Trigger(const Ref<Character>&, const Ref<Character>&, const Ref<CharactorAction>&) {
    Log::Warning("BuffCounterPassiveSkill::Trigger is not built yet");
}
void BuffCounterPassiveSkill::EndTrigger() {}

} // namespace game
