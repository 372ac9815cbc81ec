#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/motion/AnimatorController.h"
#include "engine/motion/TreeScript.h"
#include "game/Prelude.h"

using namespace game;

namespace {

template <class T> void ExpectAllLoad(const char* folder) {
    for (const std::string& key : Content::Keys(folder)) {
        try {
            EXPECT_TRUE(Content::Get<T>(key)) << folder << "/" << key;
        } catch (const std::exception& error) {
            ADD_FAILURE() << folder << "/" << key << ": " << error.what();
        }
    }
}

TEST(MotionContent, AllOfItLoads) {
    ExpectAllLoad<ClipSet>("clips");
    ExpectAllLoad<AnimatorController>("animators");
    ExpectAllLoad<TreeScript>("trees");
}

}  // namespace
