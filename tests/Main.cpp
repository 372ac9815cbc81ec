#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/core/World.h"
#include "engine/text/DateTime.h"

// Every test starts with a fresh world. The suite also runs each in a process of its own.
class FreshWorld : public testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo&) override { engine::World::Shutdown(); }
};

int main(int argumentCount, char** arguments) {
    testing::InitGoogleTest(&argumentCount, arguments);
    engine::DateTime::SetClock(engine::DateTime(2025, 9, 10, 12));  // a Wednesday
    engine::Content::allDelivered = true;
    testing::UnitTest::GetInstance()->listeners().Append(new FreshWorld);
    return RUN_ALL_TESTS();
}
