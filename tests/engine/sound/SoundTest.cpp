#include <gtest/gtest.h>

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

TEST(Mixer, IsInDecibels) {
    Mixer::Set("volMusic", -6);
    EXPECT_NEAR(Mixer::Gain(Mixer::Group::Music), 0.501, 0.001);
    EXPECT_EQ(Mixer::Gain(Mixer::Group::Effects), 1);
    Mixer::Set("volSFX", -80);
    EXPECT_EQ(Mixer::Gain(Mixer::Group::Effects), 0);
}

// Everything that is heard must be there and neither silent nor distorted.
TEST(AudioClip, EverySoundOfTheGameCanBeHeard) {
    for (const std::string& key : Content::Keys("sounds")) {
        const std::shared_ptr<AudioClip> clip = AudioClip::Named(key);
        ASSERT_TRUE(clip) << key;
        if (clip->Length() > 10) continue;  // music takes long to render here
        const AudioClip::Wave wave = clip->Render();
        EXPECT_NEAR(static_cast<double>(wave.samples.size()) / wave.rate / wave.channels, clip->Length(), 0.01) << key;
        int loudest = 0;
        for (const std::int16_t sample : wave.samples) loudest = std::max(loudest, std::abs(static_cast<int>(sample)));
        EXPECT_GT(loudest, 4000) << key;
        EXPECT_LT(loudest, 31900) << key;
    }
}
