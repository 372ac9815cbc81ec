#pragma once

namespace game {

// The screens that show new cards one after another: the end of a run, a draw's result.
struct CardSequence {
    static bool TryGoOn();  // a card is to be closed; false: it stays open for now
    static void CardClosed();
};

}  // namespace game
