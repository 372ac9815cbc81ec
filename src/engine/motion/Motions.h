#pragma once

#include "engine/core/Object.h"
#include "engine/motion/Clip.h"

namespace engine {

class Animator;
class ClipPlayer;

// Moves all that plays clips on, once a frame: first single clips, then animators. Used by these alone.
class Motions {
public:
    static void Add(ClipPlayer& player);
    static void Remove(ClipPlayer& player);
    static void Add(Animator& animator);
    static void Remove(Animator& animator);

    // Runs the operation on every component of the object that has it.
    static void Tell(const Ref<Object>& object, const Clip::Event& event);

    static void AdvancePlayers();
    static void AdvanceAnimators();
};

}  // namespace engine
