#pragma once

#include <string>
#include <vector>

namespace engine {

class Object;
class Scene;

// Loads and ends scenes at their moment in the frame. Used by the core alone.
class SceneWork {
public:
    static void Advance();
    static void EndAll();
    static const std::vector<Object*>& RootsOf(const Scene& scene);
    static void Move(Object& object, Scene& to);

private:
    static void Build(const std::string& name);
    static void End(Scene& scene);
};

}  // namespace engine
