#include <gtest/gtest.h>

#include "engine/core/World.h"

// Every test runs in a process of its own, so that each starts with a fresh world.
int main(int argumentCount, char** arguments) {
    testing::InitGoogleTest(&argumentCount, arguments);
    const int result = RUN_ALL_TESTS();
    engine::World::Shutdown();
    return result;
}
