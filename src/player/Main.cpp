#include "engine/Engine.h"

int main() {
    engine::World::Run(1);
    engine::World::Shutdown();
}
