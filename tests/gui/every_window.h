/**
 * The robot tries every window. Whoever makes one tells in the tests of its group how it is opened:
 *
 *     TRY_WINDOWS(Signs, {"SignList", ShowSignList, WCL_SIGN_LIST});
 */
#pragma once

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "window/window_type.h"

struct Opener {
	const char *name; ///< letters and digits only
	void (*open)();   ///< in a new game, in which the player has a company; it may build what it needs
	WindowClass cls;
	int number = 0;
};

class EveryWindow : public testing::TestWithParam<Opener> {};

#define TRY_WINDOWS(group, ...)                                                                                        \
	INSTANTIATE_TEST_SUITE_P(group, EveryWindow, testing::ValuesIn(std::vector<Opener>{__VA_ARGS__}),                  \
		[](const auto &info) { return std::string(info.param.name); })
