#include <gtest/gtest.h>

#include "engine/core/World.h"

// Every test starts with a fresh world. The suite also runs each in a process of its own.
class FreshWorld : public testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo&) override { engine::World::Shutdown(); }
};

int main(int argumentCount, char** arguments) {
    testing::InitGoogleTest(&argumentCount, arguments);
    testing::UnitTest::GetInstance()->listeners().Append(new FreshWorld);
    return RUN_ALL_TESTS();
}
