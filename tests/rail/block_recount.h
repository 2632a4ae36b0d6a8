/** Finds the blocks of the whole map anew, in another way than the game does. */
#pragma once

/** Expects that every block signal shows what its block holds. */
void ExpectSignalsToAgreeWithBlocks();
