#pragma once

#include <string>
#include <vector>

#include "engine/core/Object.h"

namespace engine {

// How trees of objects are copied and come to life. Used by the core and by content.
class Copies {
public:
    // A copy outside all scenes, with all below it. Links within the tree lead to the copies.
    static Ref<Object> Make(const Ref<Object>& original, std::string name, const Ref<Object>& parent = nullptr);
    // Frees a tree that is outside all scenes, whoever still refers to it.
    static void Discard(const Ref<Object>& tree);
    // Trees that were made outside all scenes come into one; when all are there, OnCreate runs, parents first.
    static void BringToLife(const std::vector<Ref<Object>>& trees, Scene& scene);
};

}  // namespace engine
