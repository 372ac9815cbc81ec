#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "game/Prelude.h"
#include "game/shell/audio/Sound.h"

namespace game {

// Plays every sound and track by name. One for the whole application; a later copy takes over.
class AudioManager : public Component {
public:
    static inline Ref<AudioManager> instance;

    bool isRemovable = false;  // gives way to a manager that is there already
    std::vector<std::shared_ptr<Sound>> sounds;

    void Init();
    std::string InitSound(const std::shared_ptr<Sound>& sound);  // answers the name to play it by

    // Skipped within 0.1 s of the last time, unless `noCD`; effects are silent while they are switched off.
    void PlaySound(const std::string& name, bool noCD = false, bool isMusic = false);
    static void Play(const std::string& name, bool noCD = false) {  // the same from anywhere; nothing in a fight that has no manager
        if (instance) instance->PlaySound(name, noCD);
    }
    static void Stop(const std::string& name) {
        if (instance) instance->StopSound(name);
    }
    void PlayUIButtonSound() { PlaySound("ButtonPress"); }  // every click of a Button does so by itself
    void StopSound(const std::string& name);

    // --- Music: one track at a time. A track that is missing starts as soon as it is there and asked for again. ---
    void PlayMusic(const std::string& name);
    void ContinueMusic();
    void StopLevelMusic(bool isPuase);
    void StartLevelMusic();
    void PlayBossMusic(const std::string& name);
    void PlayResultMusic(bool isWin);   // in place of the current track; after a victory a harp goes on until the next one
    float ReplacedMusicSecond() const;  // where "Music" is, in seconds

    // --- Mixers ---
    void SetSFXOn();
    void SetSFXOff();
    void SetMusicOn();
    void SetMusicOff();
    void SetAfterAds();

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    std::shared_ptr<Sound> Find(const std::string& name) const;
    std::shared_ptr<Sound> FindOrWarn(const std::string& name) const;
    bool IsCoolingDown(const std::string& name);
    void TakeOver(const Ref<AudioManager>& old);

    std::string levelMusicName;  // the current track
    std::string musicNotLoaded;  // a track that was missing when it was asked for
    std::string restedMusic;     // what the rest room's music has interrupted; it goes on from `restedSecond`
    float restedSecond = 0;
    bool isMusicPaused = false;
    std::unordered_map<std::string, std::shared_ptr<Sound>> soundDictionary;
    std::unordered_map<std::string, double> soundCD;  // game time from which a name plays again
};

}  // namespace game
