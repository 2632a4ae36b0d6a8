/*
 * Gives the paths, which come in as macros, one definition each that other sources link to.
 */
#include "support/paths.h"

const char *const SOURCE_DIR = SOURCE_DIR_PATH;
const char *const BUILD_DIR = BUILD_DIR_PATH;
const char *const PROGRAM = PROGRAM_PATH;
const char *const TESTS = TESTS_PATH;
const char *const RELEASE_PROGRAM = RELEASE_PROGRAM_PATH;
const char *const RELEASE_TESTS = RELEASE_TESTS_PATH;
const char *const DRAW_ART = DRAW_ART_PATH;
