#include <gtest/gtest.h>

#include "ExpectLog.h"
#include "engine/Engine.h"

using namespace engine;

namespace {

class Worker : public Component {
public:
    std::vector<std::string> done;
    Routine running;

    Routine Steps(std::string name, double seconds) {
        done.push_back(name + " begins");
        co_await Seconds(seconds);
        done.push_back(name + " ends");
    }
    Routine Outer() {
        co_await Steps("inner", 0.1);
        done.push_back("outer ends");
    }
    Routine Fails() {
        co_await NextFrame();
        throw std::runtime_error("broken");
    }
    Routine Catches() {
        try {
            co_await Fails();
        } catch (const std::exception& error) {
            done.push_back(error.what());
        }
        co_await NextFrame();
        done.push_back("goes on");
    }
    Routine HidesItself() {
        co_await NextFrame();
        object->SetActive(false);
        done.push_back("still here");
        co_await NextFrame();
        done.push_back("never");
    }
    Routine WaitsFor(Routine other) {
        co_await other;
        done.push_back("heard");
    }
    Routine AtOnce() {
        done.push_back("at once");
        co_return;
    }
    Routine AwaitsAtOnce() {
        co_await AtOnce();
        co_await AtOnce();
    }
};

using Words = std::vector<std::string>;

Ref<Worker> MakeWorker() { return Object::Create("worker")->AddComponent<Worker>(); }

TEST(Routine, WaitsExactFrames) {
    Ref<Worker> worker = MakeWorker();
    Routine routine = worker->StartRoutine(worker->Steps("a", 0.1));
    EXPECT_EQ(worker->done, Words{"a begins"});
    World::Run(0.08);
    EXPECT_TRUE(routine);
    World::Frame();
    EXPECT_FALSE(routine);
    EXPECT_EQ(worker->done.size(), 2u);
}

TEST(Routine, ScaledWaitsStandStillInPause) {
    Ref<Worker> worker = MakeWorker();
    worker->StartRoutine(worker->Steps("a", 0.1));
    Time::scale = 0;
    World::Run(10);
    EXPECT_EQ(worker->done.size(), 1u);
    Time::scale = 1;
    World::Run(0.1);
    EXPECT_EQ(worker->done.size(), 2u);
}

TEST(Routine, RunsOthersWithinItself) {
    Ref<Worker> worker = MakeWorker();
    worker->StartRoutine(worker->Outer());
    worker->StartRoutine(worker->AwaitsAtOnce());
    World::Run(0.2);
    EXPECT_EQ(worker->done, (Words{"inner begins", "at once", "at once", "inner ends", "outer ends"}));
}

TEST(Routine, StoppingOneOfTwoStopsBoth) {
    Ref<Worker> worker = MakeWorker();
    Routine outer = worker->StartRoutine(worker->Outer());
    worker->StopRoutine(outer);
    Routine inner = worker->StartRoutine(worker->Steps("b", 0.1));
    worker->StartRoutine(worker->WaitsFor(inner));
    worker->StopRoutine(inner);
    World::Run(1);
    EXPECT_EQ(worker->done, (Words{"inner begins", "b begins"}));
}

TEST(Routine, ErrorsPassToTheAwaitingOne) {
    ExpectLog("worker: broken");
    Ref<Worker> worker = MakeWorker();
    worker->StartRoutine(worker->Catches());
    World::Run(0.2);
    EXPECT_EQ(worker->done, (Words{"broken", "goes on"}));

    static int errors = 0;
    Log::AddListener([](const std::string&, const std::string&, Log::Kind kind) { errors += kind == Log::Kind::Exception; });
    worker->StartRoutine(worker->Fails());
    World::Run(0.2);
    EXPECT_EQ(errors, 1);
}

TEST(Routine, EndsWhenItsObjectIsSwitchedOff) {
    Ref<Worker> worker = MakeWorker();
    worker->StartRoutine(worker->HidesItself());
    Ref<Worker> other = MakeWorker();
    Routine foreign = other->StartRoutine(other->Steps("foreign", 0.1));
    worker->StartRoutine(worker->WaitsFor(foreign));
    World::Run(1);
    EXPECT_EQ(worker->done, Words{"still here"});
    EXPECT_FALSE(worker->StartRoutine(worker->Steps("no", 1)));

    Destroy(other->object);
    World::Run(0.2);
    EXPECT_FALSE(other);
}

TEST(Routine, OfAnotherComponentEndsWithItsMemory) {
    Scene::Define("place", [](Scene&) { MakeWorker(); });
    Scene::Load("place");
    World::Frame();
    Ref<Worker> guest = FindAny<Worker>();
    Ref<Worker> host = MakeWorker();
    KeepAcrossScenes(host->object);
    Routine routine = host->StartRoutine(guest->Steps("guest", 0.1));
    Scene::Unload("place");
    World::Run(1);
    EXPECT_FALSE(routine);
    EXPECT_FALSE(guest.IsReadable());
}

TEST(Routine, ThatHasEndedKeepsNobody) {
    static bool freed = false;
    struct Keeper : Worker {
        ~Keeper() override { freed = true; }
    };
    Ref<Keeper> keeper = Object::Create("keeper")->AddComponent<Keeper>();
    keeper->running = keeper->StartRoutine(keeper->Steps("a", 0.1));
    World::Run(0.2);
    Destroy(keeper->object);
    keeper = nullptr;
    World::Run(0.1);
    EXPECT_TRUE(freed);
}

}  // namespace
