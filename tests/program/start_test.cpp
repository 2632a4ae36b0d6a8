/**
 * The program starts, plays and ends.
 */
#include <gtest/gtest.h>

#include <sys/resource.h>

#include <algorithm>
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
