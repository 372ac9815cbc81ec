#include <gtest/gtest.h>

#include <thread>

#include "engine/Engine.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/SoundOutput.h"

using namespace engine;

namespace {

std::shared_ptr<AudioClip> LowTone(const char* note) {
    return AudioClip::FromRecipe(Value::Parse(R"({"volume": 0.8, "layers": [{"wave": "Sine", "note": ")" + std::string(note) +
                                              R"(", "length": 4, "volume": 1, "room": 0}]})"));
}

// What is heard of it in so many frames: the largest sample, and the largest way from one to the next.
struct Heard {
    int loudest = 0, step = 0;
    int left = 0, right = 0;  // the last ones

    void Run(int frames) {
        for (int i = 0; i < frames; ++i) {
            World::Frame();
            for (const std::int16_t sample : SoundOutput::Hear(Time::STEP)) {
                step = std::max(step, std::abs(sample - left));
                left = std::exchange(right, sample);
                loudest = std::max(loudest, std::abs(right));
            }
        }
    }
};

}  // namespace

// In a low tone nothing but a fault moves fast.
TEST(SoundOutput, NothingBeginsOrStopsWithAStep) {
    Scene::Define("Test", [](Scene&) {});
    Scene::Load("Test");
    World::Frame();
    ASSERT_TRUE(SoundOutput::OpenUnheard());
    const std::shared_ptr<AudioClip> low = LowTone("A1"), higher = LowTone("B1");
    for (const Mixer::Group group : {Mixer::Group::Effects, Mixer::Group::Music}) {
        const Ref<AudioSource> source = Object::Create("Sound")->AddComponent<AudioSource>();
        source->group = group;
        for (const auto& clip : {higher, low}) {  // made ready, however long this machine takes
            source->clip = clip;
            source->Play();
            for (Heard first; first.loudest < 1000; first.Run(1)) std::this_thread::sleep_for(std::chrono::milliseconds(1));
            source->Stop();
            Heard().Run(50);
        }
        Heard heard;
        source->Play();
        heard.Run(15);
        EXPECT_GT(heard.loudest, 10000);
        source->Stop();  // again from its start
        source->Play();
        heard.Run(7);
        source->clip = higher;
        heard.Run(7);
        source->Pause();
        heard.Run(7);
        source->Play();
        heard.Run(7);
        source->object->SetActive(false);
        heard.Run(50);
        EXPECT_LT(heard.step, heard.loudest / 20);
        EXPECT_LT(std::abs(heard.right), 3) << "it has faded; the rest is the noise of rounding";
    }
    SoundOutput::Close();
}

TEST(SoundOutput, MusicPlaysOnUntilTheNextPieceIsReady) {
    Scene::Define("Test", [](Scene&) {});
    Scene::Load("Test");
    World::Frame();
    ASSERT_TRUE(SoundOutput::OpenUnheard());
    std::array<Ref<AudioSource>, 2> music;
    for (Ref<AudioSource>& piece : music) {
        piece = Object::Create("Music")->AddComponent<AudioSource>();
        piece->group = Mixer::Group::Music;
        piece->loop = true;
    }
    const auto loudness = [] {
        Heard heard;
        heard.Run(2);
        return heard.loudest;
    };
    music[0]->clip = LowTone("A3");
    music[0]->Play();
    while (loudness() < 10000) std::this_thread::yield();
    music[0]->Stop();
    music[1]->clip = LowTone("E3");
    music[1]->Play();
    for (int i = 0; i < 100; ++i) EXPECT_GT(loudness(), 3000) << i;
    SoundOutput::Close();
}
