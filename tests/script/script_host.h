/**
 * A host for scripts in tests: one engine that runs sources, in one piece or in slices, and collects what they print.
 * When it closes, every byte must have come back.
 */
#pragma once

#include <gtest/gtest.h>

#include <string>

#include "script/scrapi.h"
#include "script/scrmem.h"

class ScriptHost {
public:
	ScriptHost();
	~ScriptHost();
	ScriptHost(const ScriptHost &) = delete;
	ScriptHost &operator=(const ScriptHost &) = delete;

	/** Compiles a source and runs it. An error ends the printed text. */
	bool RunScript(const std::string &source, int32_t slice = -1);
	/**
	 * Runs the function on top, and takes it. Unless `slice` is -1, the script is suspended after so many instructions.
	 * Garbage is collected now and then while it waits, as in a game.
	 */
	bool RunTop(int32_t slice = -1);

	/** The last error, which is forgotten. */
	std::string Error();
	/** Takes the value on top, as text. */
	std::string Pop();

	const size_t before = ScrMemoryInUse();
	ScrVM *const v = scr_open(64);
	std::string printed;
};

std::string ReadFile(const std::string &path);
