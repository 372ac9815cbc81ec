#include "game/shell/audio/AudioSubManager.h"

#include "engine/content/Content.h"
#include "game/shell/audio/AudioManager.h"

namespace game {

REGISTER(AudioSubManager);

void AudioSubManager::OnCreate() {
    Log::Info("AudioSubManager music init");
    if (const Ref<AudioManager> manager = AudioManager::instance) {
        for (const std::shared_ptr<Sound>& sound : sounds) manager->InitSound(sound);
        if (defaultMusicIndex < 0) manager->ContinueMusic();
        else manager->PlayMusic(sounds.at(static_cast<std::size_t>(defaultMusicIndex))->name);
    }
    if (!Content::ReleaseInstance(object)) Destroy(object);
}

void AudioSubManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(sounds, defaultMusicIndex);
}

}  // namespace game
