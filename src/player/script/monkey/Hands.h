#pragma once

namespace engine {
class Random;
}

namespace script {

// Three fingers and the keys at once, at random, over whatever a run shows; all are lifted at the end. Throws when the leader begins a
// skill that neither the stick nor Space has asked for.
void PlayWithBothHands(double seconds, engine::Random& chance);
void TapWithBothHands(double seconds, engine::Random& chance);  // without the keys, as in a menu

}  // namespace script
