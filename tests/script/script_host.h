/**
 * A host for scripts in tests: one engine, whose printed text is collected. When it closes, every byte must be back.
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

	/** The last error, which is forgotten. */
	std::string Error();
	/** Takes the value on top, as text. */
	std::string Pop();

	const size_t before = ScrMemoryInUse();
	ScrVM *const v = scr_open(64);
	std::string printed;
};
