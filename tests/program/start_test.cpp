/**
 * The program starts, plays and ends.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <vector>

#include "program/run_program.h"

TEST(Program, PlaysANewGameWithoutAScreen)
{
	const ProgramRun run = RunProgram(HEADLESS + std::string("-v null:ticks=10000 -G 1 -g"));
	EXPECT_EQ(run.status, 0);
	EXPECT_EQ(run.output, "");
}

TEST(Program, StartsInATenthOfASecond)
{
#if !defined(NDEBUG) || defined(__SANITIZE_ADDRESS__)
	GTEST_SKIP() << "only the finished program is fast";
#endif
	if (std::string(PROGRAM).ends_with(".sh")) GTEST_SKIP() << "an emulator is slow";

	std::vector<std::chrono::duration<double>> times;
	for (int i = 0; i < 10; i++) {
		const auto start = std::chrono::steady_clock::now();
		RunProgram(HEADLESS + std::string("-v null:ticks=1"));
		times.push_back(std::chrono::steady_clock::now() - start);
	}
	std::ranges::nth_element(times, times.begin() + 5);
	EXPECT_LT(times[5].count(), 0.1);
}
