/**
 * How far a script may go.
 *
 * Scripts are written by strangers. Passing a limit raises a script error that names it: no script ends the program,
 * hangs it or takes its memory.
 */
#pragma once

#include <cstddef>
#include <cstdint>

constexpr int32_t SCR_MAX_SOURCE_NESTING = 200;      ///< expressions, blocks and functions inside each other
constexpr int32_t SCR_MAX_FRAME_SLOTS = 256;         ///< registers of one function; operands have 8 bits
constexpr int32_t SCR_MAX_CALL_FRAMES = 10'000;      ///< calls in progress on one virtual machine
constexpr int32_t SCR_HANDLER_CALL_FRAMES = 100;     ///< more of them while an error handler runs
constexpr int32_t SCR_MAX_NATIVE_DEPTH = 100;        ///< nested runs of the execution loop and native calls
constexpr int32_t SCR_MAX_ELEMENTS = 2'100'000;      ///< in one array or table: the land of a 2048 x 1024 map
constexpr int32_t SCR_MAX_STRING_LENGTH = 16 << 20;  ///< bytes
constexpr int32_t SCR_MAX_MEMORY = 64 << 20;         ///< bytes held by one engine, unless its host allows less
constexpr int32_t SCR_MAX_STUBBORN_OPS = 20'000'000; ///< instructions, or as much compiling, that nobody can suspend

/* What a script hears when it passes one of them. */
constexpr const char *SCR_ERROR_SOURCE_NESTING = "source nested too deeply";
constexpr const char *SCR_ERROR_SOURCE_WORK = "source takes too long to compile";
constexpr const char *SCR_ERROR_CALL_FRAMES = "too many nested calls";
constexpr const char *SCR_ERROR_NATIVE_DEPTH = "Native stack overflow";
constexpr const char *SCR_ERROR_ELEMENTS = "too many elements in an array or table";
constexpr const char *SCR_ERROR_STRING_LENGTH = "string too long";
constexpr const char *SCR_ERROR_MEMORY = "the script uses too much memory";
constexpr const char *SCR_ERROR_STUBBORN_OPS = "too many instructions without a chance to suspend";
