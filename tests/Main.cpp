#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <optional>
#include <string_view>
#include <vector>

#include "ExpectLog.h"
#include "TestTemplate.h"
#include "engine/content/Content.h"
#include "engine/content/FaultWatch.h"
#include "engine/core/Copies.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/World.h"
#include "engine/text/DateTime.h"

namespace {

std::optional<engine::FaultWatch> faults;
std::vector<engine::Ref<engine::Object>> templates;

// Every test starts with a fresh world, and fails by what it logs. The suite also runs each in a process of its own.
class FreshWorld : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        engine::DateTime::SetClock(engine::DateTime(2025, 9, 10, 12));  // a Wednesday
        engine::Random::Seed(1);
        faults.emplace([](const std::string& fault) { ADD_FAILURE() << "logged: " << fault; });
    }
    void OnTestEnd(const testing::TestInfo&) override {
        engine::World::Shutdown();
        for (const auto& tree : std::exchange(templates, {})) engine::Copies::Discard(tree);
        for (const std::string& words : faults->Unmet()) ADD_FAILURE() << "expected, and not logged: " << words;
        faults.reset();
    }
    void OnTestProgramEnd(const testing::UnitTest& all) override {
        if (all.Failed() && all.test_to_run_count() > 1)
            std::puts(
                "These tests shared a process, where one may meet what another left. ctest gives each its own: docs/architecture.md.");
    }
};

}  // namespace

// g++ 12's leak checker misreads where a library has its thread_local variables if they begin a page, and dies of it. Whether the
// software renderer's do depends on all that was allocated before.
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }

// What the software renderer keeps to the end is not ours to free.
extern "C" const char* __lsan_default_suppressions() { return "leak:_dri.so\nleak:libgallium\nleak:libEGL_mesa\nleak:libLLVM\n"; }

void ExpectLog(std::string words) { faults->Expect(std::move(words)); }

engine::Ref<engine::Object> TestTemplate(std::string name) {
    return templates.emplace_back(engine::Object::CreateTemplate(std::move(name)));
}

int main(int argumentCount, char** arguments) {
    testing::InitGoogleTest(&argumentCount, arguments);
    if (std::find(arguments, arguments + argumentCount, std::string_view("--trace")) != arguments + argumentCount)
        engine::Log::quietest = engine::Log::Kind::Info;
    engine::Content::allDelivered = true;
    for (const char* desktop : {"DISPLAY", "SDL_VIDEODRIVER"}) unsetenv(desktop);  // the tests draw without one
    setenv("no_proxy", "127.0.0.1", /*overwrite=*/1);  // a proxy would look for the tests' servers on its own machine
    testing::UnitTest::GetInstance()->listeners().Append(new FreshWorld);
    return RUN_ALL_TESTS();
}
