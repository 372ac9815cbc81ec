/*
 * Plays the same short scene over and over and compares the memory in use before and after, to
 * find whatever a scene leaves behind. Each round makes guests that refer to one another, wait in
 * routines and hold delayed calls, then ends them in different ways: destroyed singly, or with
 * their scene.
 */
#include <gtest/gtest.h>

#include <malloc.h>

#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/records/Files.h"

using namespace engine;

// Declared weak, so its address is null when no sanitizer is linked in, and UsedBytes then asks
// the C library's allocator instead.
extern "C" std::size_t __sanitizer_get_current_allocated_bytes() __attribute__((weak));

namespace {

std::size_t UsedBytes() {
    return __sanitizer_get_current_allocated_bytes ? __sanitizer_get_current_allocated_bytes() : mallinfo2().uordblks;
}

// Refers to a neighbour and waits for something that never comes, as units do when a fight is left.
class Guest : public Component {
public:
    Ref<Guest> neighbour;
    std::string name = "a name that is too long to be kept in place";
    Event<> left;

    void OnStart() override {
        StartRoutine(WaitForever());
        // Far longer than a round lasts, so the call and what it captures are still pending when
        // the guest goes.
        CallLater(100, [this] { left.Invoke(); });
    }
    Routine WaitForever() {
        while (neighbour) co_await NextFrame();
    }
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(neighbour, name, left);
    }
};
REGISTER(Guest);

void PlayScene() {
    Scene::Load("Party");
    World::Frame();
    std::vector<Ref<Object>> pool;
    for (int i = 0; i < 8; ++i) {
        const Ref<Object> guest = Instantiate(Content::GetTemplate("GuestPair"));
        guest->GetComponent<Guest>()->neighbour = Object::FindAnywhere("host")->GetComponent<Guest>();
        pool.push_back(guest);
    }
    const ContentHandle loaded = Content::Instantiate("GuestPair", Object::FindAnywhere("host"));
    for (const Ref<Object>& guest : pool) guest->SetActive(false);
    World::Frame();
    for (const Ref<Object>& guest : pool) guest->SetActive(true);
    // Half of the guests are destroyed one by one; the others are left for the scene's unloading.
    for (std::size_t i = 0; i < pool.size() / 2; ++i) Destroy(pool[i]);
    World::Frame();
    Scene::Unload("Party");
    Scene::FreeUnused();
    World::Frame();
}

TEST(Memory, StaysWhereItWasOverAThousandScenes) {
    Content::SetFolder(Files::DataFolder() + "/content");
    Files::Write(Content::Folder() + "/templates/GuestPair.json",
                 R"({"Guest": {"neighbour": "other"}, "children": {"other": {"Guest": {"neighbour": "GuestPair"}}}})");
    Files::Write(Content::Folder() + "/scenes/Party.json",
                 R"({"children": {"host": {"Guest": {"neighbour": "guest"}}, "guest": {"use": "GuestPair"}}})");
    // Caches and pools fill in these first rounds, so their growth isn't taken for a leak.
    for (int i = 0; i < 20; ++i) PlayScene();
    const std::size_t before = UsedBytes();
    for (int i = 0; i < 1000; ++i) PlayScene();
    // The margin is 10 bytes a round: even one block of 16 bytes lost each time would add up to
    // 16000 and fail.
    EXPECT_NEAR(static_cast<double>(UsedBytes()), static_cast<double>(before), 10000);
}

}  // namespace
