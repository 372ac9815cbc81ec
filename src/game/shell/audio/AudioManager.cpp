#include "game/shell/audio/AudioManager.h"

#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioSource.h"
#include "engine/views/widgets/Button.h"
#include "game/data/tables/LevelInfoData.h"
#include "game/data/tables/SpecialLevelInfoData.h"
#include "game/run/flow/RunState.h"
#include "game/run/levels/LevelManager.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/device/SettingMenuManager.h"

namespace game {

REGISTER(AudioManager);

constexpr double SOUND_COOLDOWN_TIME = 0.1;  // seconds of game time
constexpr const char* TITLE_MUSIC = "Music";
constexpr const char* REST_MUSIC = "AbilityRoom";

// --- The one manager ---

void AudioManager::OnCreate() {
    const Ref<AudioManager> old = instance;
    const bool isReplacement = bool(old);
    if (isReplacement && isRemovable) {
        Destroy(object);
        return;
    }
    KeepAcrossScenes(object);
    Init();
    if (isReplacement) TakeOver(old);
    instance = this;
    Button::anyClick.Add(this, [this](const Ref<Button>&) { PlayUIButtonSound(); });
    if (isReplacement) SettingMenuManager::Init(/*force=*/true);
}

// The music goes on from the same second.
void AudioManager::TakeOver(const Ref<AudioManager>& old) {
    if (const std::shared_ptr<Sound> music = Find(TITLE_MUSIC)) music->SetPlayTime(old->ReplacedMusicSecond());
    PlayMusic(TITLE_MUSIC);
    Destroy(old->object);
}

void AudioManager::Init() {
    for (const std::shared_ptr<Sound>& sound : sounds) InitSound(sound);
}

std::string AudioManager::InitSound(const std::shared_ptr<Sound>& sound) {
    const std::string clipName = sound->clip ? sound->clip->name : std::string();
    if (!sound->name.empty() && soundDictionary.contains(sound->name)) return sound->name;
    if (soundDictionary.contains(clipName)) return clipName;

    sound->SetSource(Object::Create("Sound_" + sound->name, object)->AddComponent<AudioSource>());
    if (!clipName.empty()) soundDictionary.emplace(clipName, sound);
    if (sound->name.empty()) return clipName;
    soundDictionary.emplace(sound->name, sound);
    return sound->name;
}

// --- Sounds ---

std::shared_ptr<Sound> AudioManager::Find(const std::string& name) const {
    const auto found = soundDictionary.find(name);
    return found == soundDictionary.end() ? nullptr : found->second;
}

std::shared_ptr<Sound> AudioManager::FindOrWarn(const std::string& name) const {
    const std::shared_ptr<Sound> sound = Find(name);
    if (!sound) Log::Fault("Audio Manager: Sound Not Found in list: " + name);
    return sound;
}

void AudioManager::PlaySound(const std::string& name, bool noCD, bool isMusic) {
    if (!isMusic && !SettingMenuManager::isSoundOn) return;
    const std::shared_ptr<Sound> sound = FindOrWarn(name);
    if (!sound) {
        if (isMusic) musicNotLoaded = name;
        return;
    }
    if (!IsCoolingDown(name) || noCD) sound->Play();
}

// Not while the game stands still or crawls: its clock would never let the sound play again.
bool AudioManager::IsCoolingDown(const std::string& name) {
    constexpr float SLOWEST_SCALE = 0.5f;
    double& readyAt = soundCD[name];
    if (Time::now < readyAt && Time::scale >= SLOWEST_SCALE) return true;
    readyAt = Time::now + SOUND_COOLDOWN_TIME;
    return false;
}

void AudioManager::StopSound(const std::string& name) {
    if (const std::shared_ptr<Sound> sound = FindOrWarn(name)) sound->Stop();
    if (name == levelMusicName) levelMusicName.clear();  // asked for again, it starts anew
}

// --- Music ---

void AudioManager::PlayMusic(const std::string& name) {
    Log::Info("Play Music: " + name);
    if (name == levelMusicName && name != musicNotLoaded) {
        if (std::exchange(isMusicPaused, false))
            if (const std::shared_ptr<Sound> music = Find(name)) music->Play();
        return;
    }
    if (const std::shared_ptr<Sound> old = name == levelMusicName ? nullptr : Find(levelMusicName)) {
        if (name == REST_MUSIC) {
            restedMusic = levelMusicName;
            restedSecond = old->GetPlayTime();
        }
        old->Stop();
    }
    if (name == restedMusic) {
        restedMusic.clear();
        if (const std::shared_ptr<Sound> music = Find(name)) music->SetPlayTime(restedSecond);
    }
    musicNotLoaded.clear();
    isMusicPaused = false;
    levelMusicName = name;
    PlaySound(name, /*noCD=*/true, /*isMusic=*/true);
}

void AudioManager::ContinueMusic() {
    if (!levelMusicName.empty()) PlayMusic(levelMusicName);
}

void AudioManager::StopLevelMusic(bool isPuase) {
    if (levelMusicName.empty()) return;
    const std::shared_ptr<Sound> music = Find(levelMusicName);
    if (isPuase && music) {
        music->Pause();
        isMusicPaused = true;
    } else {
        restedMusic.clear();
        StopSound(levelMusicName);
    }
}

void AudioManager::StartLevelMusic() {
    const std::shared_ptr<LevelInfoData> level = LevelManager::instance->currLevelData;
    if (!level->levelBGMKey.empty()) {
        PlayMusic(level->levelBGMKey);
        return;
    }
    PlayMusic("Level_Forest");
    Log::Error("CurrLevel BGMKey is missing: " + level->key);
}

// The level that decides the boss's music; empty where all bosses share one.
static std::string BossLevelKey() {
    const std::string& selected = MapLevelSetting::instance->selectedDungeonLevelKey;
    const GameMode mode = RunState::Mode();
    if (mode == GameMode::DescendedLevel) return selected;
    if (mode != GameMode::RaidBoss) return {};
    const auto level = MapLevelSetting::instance->raidBossLevels.Get(selected);
    return level ? level->LevelKey : std::string();
}

void AudioManager::PlayBossMusic(const std::string& name) {
    static const std::unordered_map<std::string, std::string> DESCENDED_BOSS_BGM{
        {"Descended_HowlingPlateau", "HowlingPlateauBossBGM"},
        {"Descended_FireDungeon", "FireDungeonBossBGM"},
        {"Descended_GhostHouse", "HowlingPlateauBossBGM"},
        {"Descended_DragonCave", "FireDungeonBossBGM"},
        {"Event_Lunar2022", "TigerBGM"},
    };
    Log::Info("Play Boss Music: " + name);
    if (Find(name)) {
        PlayMusic(name);
        return;
    }
    const auto own = DESCENDED_BOSS_BGM.find(BossLevelKey());
    PlayMusic(own == DESCENDED_BOSS_BGM.end() ? "Boss" : own->second);
}

void AudioManager::PlayResultMusic(bool isWin) {
    StopLevelMusic(/*isPuase=*/false);
    PlaySound(isWin ? "Victory" : "Gameover");
    if (isWin) PlayMusic("Rewards");
}

float AudioManager::ReplacedMusicSecond() const {
    const std::shared_ptr<Sound> music = Find(TITLE_MUSIC);
    return music ? music->GetPlayTime() : 0;
}

// --- Mixers, in decibels ---

void AudioManager::SetSFXOn() { Mixer::Set("volSFX", -6); }
void AudioManager::SetSFXOff() { Mixer::Set("volSFX", -80); }
void AudioManager::SetMusicOn() { Mixer::Set("volMusic", 1); }
void AudioManager::SetMusicOff() { Mixer::Set("volMusic", -80); }

void AudioManager::SetAfterAds() {
    ContinueMusic();
    if (SettingMenuManager::isMusicOn) SetMusicOn();
    else SetMusicOff();
    if (SettingMenuManager::isSoundOn) SetSFXOn();
    else SetSFXOff();
}

void AudioManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(isRemovable, sounds);
    CALLS(PlayUIButtonSound);
}

}  // namespace game
