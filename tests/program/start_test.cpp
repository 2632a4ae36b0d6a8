/**
 * The program starts, plays and ends.
 */
#include <gtest/gtest.h>

#include <sys/resource.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <regex>
#include <vector>

#include "support/paths.h"
#include "support/run_program.h"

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

TEST(Program, KeepsTheConfigurationUnlessToldNotTo)
{
	const std::string home = std::string(getenv("HOME")) + "/";
	const std::string written = "# mine\n[patches]\nmax_no_competitors = 3\n[vehicle]\nmax_trains = 0x10\n";
	std::ofstream(home + "quarvex.cfg") << written;
	std::filesystem::remove(home + "hs.dat");
	const auto play = [&home](const char *option) {
		EXPECT_EQ(RunProgram(std::string("-s null -m null -v null:ticks=1 -t 1999 ") + option).status, 0);
		std::ifstream file(home + "quarvex.cfg");
		return std::string(std::istreambuf_iterator<char>(file), {});
	};
	EXPECT_EQ(play("-x"), written);
	EXPECT_FALSE(std::filesystem::exists(home + "hs.dat"));

	const std::string kept = play("");
	for (const char *line :
		{"# mine\n[vehicle]\nmax_trains = 0x10\n", "\nmax_no_competitors = 3\n", "\nstarting_year = 1999\n"}) {
		EXPECT_NE(kept.find(line), std::string::npos) << line << kept;
	}
	EXPECT_TRUE(std::filesystem::exists(home + "hs.dat"));
	for (const char *file : {"quarvex.cfg", "hs.dat"}) std::filesystem::remove(home + file);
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
