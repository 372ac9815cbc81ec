#include <gtest/gtest.h>

#include <cstdlib>
#include <cstring>
#include <thread>

#include "engine/Engine.h"
#include "engine/records/Files.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/SoundOutput.h"

using namespace engine;

namespace {

void RunInRealTime(int frames) {
    for (int i = 0; i < frames; ++i) {
        World::Frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
}

std::shared_ptr<AudioClip> LowTone(const char* note) {
    return AudioClip::FromRecipe(Value::Parse(R"({"volume": 0.8, "layers": [{"wave": "Sine", "note": ")" + std::string(note) +
                                              R"(", "length": 4, "volume": 1, "room": 0}]})"));
}

struct Heard {
    int loudest = 0, step = 0;  // the largest sample, and the largest way from one to the next
};

// What sources play that stop, start anew, change their clip, pause and are switched off.
Heard Record(const std::string& file) {
    for (const Ref<AudioSource>& source : FindAll<AudioSource>(/*inactiveToo=*/true)) {
        source->object->SetActive(true);
        source->clip = LowTone("A1");
    }
    EXPECT_TRUE(SoundOutput::Open());
    for (const Ref<AudioSource>& source : FindAll<AudioSource>()) {
        source->Play();
        RunInRealTime(15);
        source->Stop();  // again from its start
        source->Play();
        RunInRealTime(7);
        source->clip = LowTone("B1");
        RunInRealTime(7);
        source->Pause();
        RunInRealTime(7);
        source->Play();
        RunInRealTime(7);
        source->object->SetActive(false);
        RunInRealTime(10);
    }
    SoundOutput::Close();

    const std::string bytes = Files::Read(file);
    std::vector<std::int16_t> samples((bytes.size() - 100) / 2);
    std::memcpy(samples.data(), bytes.data() + 100, samples.size() * 2);
    Heard heard;
    for (std::size_t i = 2; i < samples.size(); ++i) {
        heard.loudest = std::max(heard.loudest, std::abs(samples[i]));
        heard.step = std::max(heard.step, std::abs(samples[i] - samples[i - 2]));
    }
    return heard;
}

}  // namespace

// A device that writes what would be heard into a file. In a low tone nothing but a fault moves fast.
TEST(SoundOutput, NothingBeginsOrStopsWithAStep) {
    const std::string file = Files::DataFolder() + "/heard.wav", settings = Files::DataFolder() + "/openal.conf";
    Files::Write(settings, "drivers = wave\nchannels = stereo\nsample-type = int16\n[wave]\nfile = " + file + "\n");
    setenv("ALSOFT_CONF", settings.c_str(), 1);
    Scene::Define("Test", [](Scene&) {});
    Scene::Load("Test");
    World::Frame();
    for (const Mixer::Group group : {Mixer::Group::Effects, Mixer::Group::Music})
        Object::Create("Sound")->AddComponent<AudioSource>()->group = group;

    // The device keeps real time. On a busy machine it may fall behind the game, which makes a step of its own.
    constexpr int TRIES = 4;
    Heard heard;
    for (int i = 0; i < TRIES && (i == 0 || heard.step >= heard.loudest / 20); ++i) heard = Record(file);
    EXPECT_GT(heard.loudest, 10000) << "it was heard";
    EXPECT_LT(heard.step, heard.loudest / 20);
}
