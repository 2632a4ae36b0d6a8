/** What a running game makes must pass the checks of loaded games. */
#pragma once

#include <gtest/gtest.h>

#include "saveload/check.h"

/** The fault that loading this game would find; empty for none. */
inline std::string FindFault()
{
	try {
		CheckLoadedGame();
		return "";
	} catch (const SaveLoadError &error) {
		return error.detail;
	}
}
