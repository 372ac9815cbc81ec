#include <gtest/gtest.h>

#include "ExpectLog.h"
#include "SoundFigures.h"
#include "TestTemplate.h"
#include "engine/content/Content.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/Mixer.h"
#include "engine/views/widgets/Button.h"
#include "game/Managers.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/device/SettingMenuManager.h"

using namespace game;

namespace {

std::shared_ptr<Sound> MakeSound(const std::string& name, const std::string& clip = {}) {
    auto sound = std::make_shared<Sound>();
    sound->name = name;
    sound->clip = AudioClip::Named(clip.empty() ? name : clip);
    sound->randomPitch = 0;
    sound->loop = true;
    return sound;
}

class Audio : public testing::Test {
protected:
    Managers managers;
    Ref<AudioManager> audio = Object::Create("AudioManager")->AddComponent<AudioManager>();

    void SetUp() override {
        SettingMenuManager::isSoundOn = true;
        for (const char* name : {"Music", "Level_Forest", "HitEnemy"}) audio->InitSound(MakeSound(name));
    }
    Ref<AudioSource> Source(const std::string& name) { return audio->object->Child("Sound_" + name)->GetComponent<AudioSource>(); }
    // Did it start since the last question?
    bool Started(const std::string& name) {
        const bool started = Source(name)->IsPlaying();
        Source(name)->Stop();
        return started;
    }
};

TEST_F(Audio, EveryButtonIsHeard) {
    audio->InitSound(MakeSound("ButtonPress"));
    Object::Create("button")->AddComponent<Button>()->Press();
    EXPECT_TRUE(Started("ButtonPress"));
}

TEST_F(Audio, ASoundPlaysAgainAfterItsCooldown) {
    audio->PlaySound("HitEnemy");
    EXPECT_TRUE(Started("HitEnemy"));
    audio->PlaySound("HitEnemy");
    EXPECT_FALSE(Started("HitEnemy"));
    audio->PlaySound("HitEnemy", true);
    EXPECT_TRUE(Started("HitEnemy"));
    World::Run(0.12);
    audio->PlaySound("HitEnemy");
    World::Run(0.12);
    audio->PlaySound("HitEnemy");  // from its start, though it still sounds
    EXPECT_EQ(Source("HitEnemy")->Position(), 0);
    EXPECT_TRUE(Started("HitEnemy"));
    Time::scale = 0;  // in pause the clock would never let it play
    audio->PlaySound("HitEnemy");
    EXPECT_TRUE(Started("HitEnemy"));
    SettingMenuManager::isSoundOn = false;
    audio->PlaySound("HitEnemy");
    EXPECT_FALSE(Started("HitEnemy"));
}

TEST_F(Audio, OneTrackAtATime) {
    audio->PlayMusic("Music");
    World::Run(1);
    audio->PlayMusic("Music");  // goes on
    EXPECT_GT(Source("Music")->Position(), 0.5f);
    audio->PlayMusic("Level_Forest");
    EXPECT_FALSE(Source("Music")->IsPlaying());
    EXPECT_TRUE(Source("Level_Forest")->IsPlaying());

    audio->StopLevelMusic(true);  // an advert
    EXPECT_FALSE(Source("Level_Forest")->IsPlaying());
    audio->ContinueMusic();
    EXPECT_TRUE(Source("Level_Forest")->IsPlaying());

    audio->StopLevelMusic(false);  // the run has ended, and the same level begins again
    audio->PlayMusic("Level_Forest");
    EXPECT_TRUE(Source("Level_Forest")->IsPlaying());
}

TEST_F(Audio, TheActsMusicGoesOnAfterARest) {
    audio->InitSound(MakeSound("AbilityRoom"));
    audio->PlayMusic("Level_Forest");
    World::Run(3);
    audio->PlayMusic("AbilityRoom");
    World::Run(1);
    audio->PlayMusic("Level_Forest");
    EXPECT_NEAR(Source("Level_Forest")->Position(), 3, 0.1);
    audio->PlayMusic("AbilityRoom");
    audio->StopLevelMusic(false);  // the run ends there
    audio->PlayMusic("Level_Forest");
    EXPECT_EQ(Source("Level_Forest")->Position(), 0);
}

// As a phone gives it: what the player has to hear lies above what only accompanies.
TEST_F(Audio, AFightIsHeardOverTheMusic) {
    audio->SetSFXOn();
    audio->SetMusicOn();
    const auto decibels = [](float volume, Mixer::Group group) { return 20 * std::log10(volume * Mixer::Gain(group)); };
    std::map<std::string, std::shared_ptr<Sound>> sounds;
    for (const auto& sound : Content::GetTemplate("AudioManager")->GetComponent<AudioManager>()->sounds) sounds[sound->name] = sound;
    const Sound& act = *sounds.at("Music_Meadow");
    const double music = Loudness(act.clip->Render(), Loudness::On::Phone).Whole() + decibels(act.volume, act.audioMixerGroup);
    for (const char* name : {"HitEnemy", "CritHitEnemy"}) {
        const Sound& hit = *sounds.at(name);
        const double over = Loudness(hit.clip->Render(), Loudness::On::Phone).Loudest() + decibels(hit.volume, hit.audioMixerGroup) - music;
        EXPECT_GT(over, 8) << name;
        EXPECT_LT(over, 15) << name;
    }
    const Ref<AudioSource> warning = Content::GetTemplate("FoeWarning")->GetComponent<AudioSource>();
    EXPECT_GT(Loudness(warning->clip->Render(), Loudness::On::Phone).Loudest() + decibels(warning->volume, warning->group) - music, 5);
}

TEST_F(Audio, AMissingTrackStartsOnceItIsThere) {
    ExpectLog("Sound Not Found in list: Boss");
    ExpectLog("Sound Not Found in list: NoSuchEffect");
    audio->PlayMusic("Boss");
    audio->PlaySound("NoSuchEffect");  // doesn't take the place of the missing track
    audio->InitSound(MakeSound("Boss"));
    audio->ContinueMusic();
    EXPECT_TRUE(Source("Boss")->IsPlaying());
}

TEST_F(Audio, ALaterManagerTakesOverTheMusic) {
    audio->PlayMusic("Music");
    World::Run(2);
    const Ref<Object> original = TestTemplate("AudioManager");
    original->AddComponent<AudioManager>()->sounds = {MakeSound("Music")};
    const Ref<AudioManager> next = Instantiate(original)->GetComponent<AudioManager>();
    EXPECT_EQ(AudioManager::instance, next);
    EXPECT_FALSE(audio);
    EXPECT_NEAR(next->ReplacedMusicSecond(), 2, 0.1);

    original->GetComponent<AudioManager>()->isRemovable = true;
    EXPECT_FALSE(Instantiate(original));
    EXPECT_EQ(AudioManager::instance, next);
}

TEST_F(Audio, SomeLevelsHaveTheirOwnBossMusic) {
    const Ref<PlayerSaveDataManager> saves = PlayerSaveDataManager::instance;
    const Ref<MapLevelSetting> levels = MapLevelSetting::instance;
    for (const char* name : {"Boss", "HowlingPlateauBossBGM"}) audio->InitSound(MakeSound(name));
    audio->InitSound(MakeSound("Dragon(Clone)", "TigerBGM"));
    const struct {
        GameMode mode;
        const char* level;
        const char* boss;
        const char* music;
    } cases[] = {
        {GameMode::NormalLevel, "Descended_GhostHouse", "Ghost(Clone)", "Boss"},
        {GameMode::DescendedLevel, "Descended_GhostHouse", "Ghost(Clone)", "HowlingPlateauBossBGM"},
        {GameMode::DescendedLevel, "Descended_Unknown", "Ghost(Clone)", "Boss"},
        {GameMode::DescendedLevel, "Descended_GhostHouse", "Dragon(Clone)", "Dragon(Clone)"},
        {GameMode::RaidBoss, "NoSuchEvent", "Ghost(Clone)", "Boss"},
    };
    for (const auto& entry : cases) {
        saves->currGameMode = entry.mode;
        levels->selectedDungeonLevelKey = entry.level;
        audio->PlayBossMusic(entry.boss);
        EXPECT_TRUE(Source(entry.music)->IsPlaying()) << entry.level << " " << entry.boss;
        audio->StopLevelMusic(false);
    }
}

}  // namespace
