/**
 * Where tests find the sources, what was built, and the programs. They stand in one source, so that all others compile
 * to the same in every folder, and a compiler cache can share them.
 */
#pragma once

extern const char *const SOURCE_DIR;
extern const char *const BUILD_DIR;
extern const char *const PROGRAM;         ///< the game, started through the emulator where it needs one
extern const char *const TESTS;           ///< the tests themselves, in the same way
extern const char *const RELEASE_PROGRAM; ///< the game of the release build
extern const char *const RELEASE_TESTS;   ///< the tests of the release build, which also play the busy game
extern const char *const DRAW_ART;
