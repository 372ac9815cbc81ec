#pragma once

#include <gtest/gtest.h>

#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "engine/views/input/Finger.h"
#include "game/Play.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shell/scenes/SceneController.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

// The title at noon on 4 March, with the save MidGame.json and these fields in place of its own.
inline void ToMidGameTitle(const std::string& fields = "{}") {
    Play("set clock 2026-03-04T12:00:00; prepare saves/MidGame.json; prepare " + fields + "; call parts/ToTitle.txt; home");
}

inline int CardsOwned() {
    int cards = static_cast<int>(Save().p_minionLevels.size());
    for (const auto& [id, spare] : Save().p_minionCards) cards += spare;
    return cards;
}

// As after the game was in the background.
inline void ReturnAt(const std::string& time) { Play("app blur; set clock " + time + "; app focus; run 2"); }

inline void ExpectNothingHeld() {
    EXPECT_EQ(SceneController::instance->backButtonDisable, 0);
    EXPECT_EQ(ReferenceAssets::instance->UIBlockCount(), 0);
}

// Names of the rows that a list shows, each followed by a blank.
inline std::string RowsOf(const std::string& list) {
    std::string names;
    for (const Ref<Object>& row : Object::FindAnywhere(list)->Children())
        if (row->ActiveSelf()) names += row->name + " ";
    return names;
}

}  // namespace game
