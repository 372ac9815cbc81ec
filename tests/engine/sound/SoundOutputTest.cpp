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

}  // namespace

// A device that writes what would be heard into a file. In a low tone nothing but a fault moves fast.
TEST(SoundOutput, NothingBeginsOrStopsWithAStep) {
    const std::string heard = Files::DataFolder() + "/heard.wav", settings = Files::DataFolder() + "/openal.conf";
    Files::Write(settings, "drivers = wave\nchannels = stereo\nsample-type = int16\n[wave]\nfile = " + heard + "\n");
    setenv("ALSOFT_CONF", settings.c_str(), 1);
    Scene::Define("Test", [](Scene&) {});
    Scene::Load("Test");
    World::Frame();
    for (const Mixer::Group group : {Mixer::Group::Effects, Mixer::Group::Music}) {
        const Ref<AudioSource> source = Object::Create("Sound")->AddComponent<AudioSource>();
        source->clip = LowTone("A1");
        source->group = group;
    }
    ASSERT_TRUE(SoundOutput::Open());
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

    const std::string file = Files::Read(heard);
    std::vector<std::int16_t> samples((file.size() - 100) / 2);
    std::memcpy(samples.data(), file.data() + 100, samples.size() * 2);
    int loudest = 0, step = 0;
    for (std::size_t i = 2; i < samples.size(); ++i) {
        loudest = std::max(loudest, std::abs(samples[i]));
        step = std::max(step, std::abs(samples[i] - samples[i - 2]));
    }
    EXPECT_GT(loudest, 10000) << "it was heard";
    EXPECT_LT(step, loudest / 20);
}
