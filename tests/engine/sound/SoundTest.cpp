#include <gtest/gtest.h>

#include "SoundFigures.h"
#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioSource.h"

using namespace engine;

namespace {
Ref<AudioSource> MakeSource(float length) {
    Scene::Define("Test", [](Scene&) {});
    Scene::Load("Test");
    World::Frame();
    const Ref<AudioSource> source = Object::Create("Sound")->AddComponent<AudioSource>();
    Value recipe;
    recipe.Set("layers", Value::Array{Value::Members{{"release", 0}, {"room", 0}, {"length", length}}});
    source->clip = AudioClip::FromRecipe(recipe);
    return source;
}
}  // namespace

TEST(AudioSource, KeepsItsPlaceWithoutADevice) {
    const Ref<AudioSource> source = MakeSource(2);
    source->Play();
    World::Run(0.5);
    EXPECT_NEAR(source->Position(), 0.5, 0.001);
    source->Pause();
    World::Run(1);
    EXPECT_NEAR(source->Position(), 0.5, 0.001);
    source->Play();
    World::Run(1);
    EXPECT_TRUE(source->IsPlaying());
    World::Run(0.6);
    EXPECT_FALSE(source->IsPlaying()) << "it has ended";
    source->Play();
    EXPECT_EQ(source->Position(), 0) << "and starts again";

    source->loop = true;
    source->pitch = 2;
    source->SetPosition(1.5);
    World::Run(0.5);
    EXPECT_NEAR(source->Position(), 0.5, 0.001);
    source->Stop();
    EXPECT_EQ(source->Position(), 0);
}

// A salvo, or the halves of a door.
TEST(AudioSource, OfEqualSoundsThatBeginTogetherOneIsHeard) {
    const Ref<AudioSource> first = MakeSource(0.5f);
    first->playOnCreate = true;
    first->object->SetActive(false);
    const Ref<Object> second = Instantiate(first->object);
    for (int salvo = 0; salvo < 2; ++salvo) {
        first->object->SetActive(true);
        second->SetActive(true);
        EXPECT_TRUE(first->IsPlaying());
        EXPECT_FALSE(second->GetComponent<AudioSource>()->IsPlaying());
        World::Run(0.1);
        first->object->SetActive(false);
        second->SetActive(false);
    }
}

TEST(Mixer, IsInDecibels) {
    Mixer::Set("volMusic", -6);
    EXPECT_NEAR(Mixer::Gain(Mixer::Group::Music), 0.501, 0.001);
    EXPECT_EQ(Mixer::Gain(Mixer::Group::Effects), 1);
    Mixer::Set("volSFX", -80);
    EXPECT_EQ(Mixer::Gain(Mixer::Group::Effects), 0);
}

TEST(AudioClip, AScoreDividesWordsAndBeginsShortVoicesAgain) {
    const auto play = [](const std::string& notesInABeat, const std::string& section) {
        return AudioClip::FromRecipe(
                   Value::Parse(R"({"voices": {"flute": {"wave": "Sine"}, "bass": {"wave": "Triangle"}}, "notesInABeat": )" + notesInABeat +
                                R"(, "sections": {"All": )" + section + R"(}, "order": "All"})"))
            ->Render()
            .samples;
    };
    EXPECT_EQ(play("2", R"({"flute": "C5 D5/- E5/E5 G5", "bass": "C3 -"})"),
              play("4", R"({"flute": "C5 . D5 - | E5 E5 G5 .", "bass": "C3 . - - | C3 . - -"})"));
}

// Neither silent nor distorted, without a click, and a phone's loudspeaker keeps most of it.
TEST(AudioClip, EverySoundOfTheGameCanBeHeard) {
    for (const std::string& key : Content::Keys("sounds")) {
        const std::shared_ptr<AudioClip> clip = AudioClip::Named(key);
        ASSERT_TRUE(clip) << key;
        if (clip->Length() > 10) continue;  // music takes long to render here
        const ClipFigures figures(*clip);
        EXPECT_GT(figures.peak, -18) << key;
        EXPECT_LT(figures.peak, -0.25) << key;
        EXPECT_LT(std::max(figures.start, figures.end), -40) << key;
        EXPECT_LT(figures.loudness - figures.onPhone, 4) << key;
    }
}
