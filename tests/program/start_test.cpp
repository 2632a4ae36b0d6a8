/**
 * The program starts, plays and ends.
 */
#include <gtest/gtest.h>

#include <sys/resource.h>

#include <algorithm>
#include <regex>
#include <vector>

#include "program/run_program.h"
#include "support/paths.h"

/** The release build's program, also where these tests belong to another build: every machine makes the same world. */
TEST(Program, PlaysTheSameGameFromTheSameSeed)
{
	const auto play = [](const char *program, int seed) {
		const ProgramRun run =
			RunProgram(HEADLESS + std::string("-v null:ticks=10000 -g -G ") + std::to_string(seed), program);
		EXPECT_EQ(run.status, 0);
		return run.output;
	};
	const std::string state = play(PROGRAM, 1);
	EXPECT_TRUE(std::regex_match(state, std::regex("Game state: [0-9a-f]{16}\n"))) << state;
	EXPECT_EQ(play(PROGRAM, 1), state);
	EXPECT_EQ(play(RELEASE_PROGRAM, 1), state) << "is the release build of the same sources?";
	EXPECT_NE(play(PROGRAM, 2), state);
}

TEST(Program, StartsInATenthOfASecond)
{
#if !defined(NDEBUG) || defined(__SANITIZE_ADDRESS__)
	GTEST_SKIP() << "only the finished program is fast";
#endif
	if (std::string(PROGRAM).ends_with(".sh")) GTEST_SKIP() << "an emulator is slow";

	/* The processor's time, because other work on the machine doesn't make the program slow. */
	const auto used = [] {
		rusage usage;
		getrusage(RUSAGE_CHILDREN, &usage);
		return usage.ru_utime.tv_sec + usage.ru_stime.tv_sec + (usage.ru_utime.tv_usec + usage.ru_stime.tv_usec) / 1e6;
	};
	std::vector<double> times;
	for (int i = 0; i < 10; i++) {
		const double start = used();
		RunProgram(HEADLESS + std::string("-v null:ticks=1"));
		times.push_back(used() - start);
	}
	std::ranges::nth_element(times, times.begin() + 5);
	EXPECT_LT(times[5], 0.1);
}
