/**
 * The program starts, plays and ends.
 */
#include <gtest/gtest.h>

#include <sys/resource.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <random>
#include <regex>
#include <vector>

#include "support/paths.h"
#include "support/run_program.h"
#include "support/temp_directory.h"

/** The release build's program, also where these tests belong to another build: every machine makes the same world. */
TEST(Program, PlaysTheSameGameFromTheSameSeed)
{
	constexpr int TWO_YEARS = 54'020;
	const auto play = [](const char *program, int seed, int ticks = 10'000) {
		const std::string options = "-v null:ticks=" + std::to_string(ticks) + " -g -G " + std::to_string(seed);
		const ProgramRun run = RunProgram(HEADLESS + options, program);
		EXPECT_EQ(run.status, 0);
		return run.output;
	};
	const std::string state = play(PROGRAM, 1);
	EXPECT_TRUE(std::regex_match(state, std::regex("Game state: [0-9a-f]{16}\n"))) << state;
	EXPECT_EQ(play(PROGRAM, 1), state);
	EXPECT_NE(play(PROGRAM, 2), state);
	EXPECT_EQ(play(PROGRAM, 1, TWO_YEARS), play(RELEASE_PROGRAM, 1, TWO_YEARS))
		<< "is the release build of the same sources?";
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

/** Puts the program and its files into folders of their own; tells the program's path. */
static std::string Install(const std::filesystem::path &program_folder, const std::filesystem::path &data_folder)
{
	for (const std::filesystem::path &folder : {program_folder, data_folder})
		std::filesystem::create_directories(folder);
	const std::filesystem::path release = std::filesystem::path(RELEASE_PROGRAM).parent_path();
	for (const char *data : {"lang", "data", "gm"}) std::filesystem::create_symlink(release / data, data_folder / data);
	std::filesystem::copy(RELEASE_PROGRAM, program_folder / "quarvex");
	return program_folder / "quarvex";
}

/** Other programs lie beside it there. */
TEST(Program, KeepsThePlayersFilesInHisHomeWhenItIsInstalled)
{
	const TempDirectory prefix;
	const std::string program = Install(prefix.path + "bin", prefix.path + "share/games/quarvex");
	const ProgramRun run = RunShell(Quoted(program) + " -d misc=3 -x -s null -m null -v null:ticks=1");
	const std::string found = std::string(getenv("HOME")) + "/.local/share/quarvex/ found as personal directory";
	EXPECT_NE(run.output.find(found), std::string::npos) << run.output;
}

/** Nobody may leave orders for others where they start the game; a configuration names programs to be run. */
TEST(Program, ObeysNothingThatOthersCouldHaveWritten)
{
	const TempDirectory program;
	Install(program.path, program.path);
	const TempDirectory folder;
	const std::string files[] = {folder.Write("quarvex.cfg", ""), folder.Write("scripts/autoexec.scr", "echo done")};
	const struct {
		unsigned folder_mode;
		unsigned file_mode;
		bool is_obeyed;
	} cases[] = {{0755, 0644, true}, {0777, 0644, false}, {01777, 0644, false}, {0755, 0666, false}};
	for (const auto &[folder_mode, file_mode, is_obeyed] : cases) {
		std::filesystem::permissions(folder.path, std::filesystem::perms(folder_mode));
		for (const std::string &file : files) std::filesystem::permissions(file, std::filesystem::perms(file_mode));
		const ProgramRun run = RunShell("cd " + Quoted(folder.path) + " && " + Quoted(program.path + "quarvex") +
										" -d misc=3,console=4 -x -s null -m null -v null:ticks=1");
		const std::string found = (is_obeyed ? folder : program).path + " found as personal directory";
		EXPECT_NE(run.output.find(found), std::string::npos) << run.output;
		EXPECT_EQ(run.output.find("'echo done'") != std::string::npos, is_obeyed) << run.output;
	}
}

/** There is nothing to save yet, which is no reason to end. */
TEST(Program, StartsWithAScriptThatSaves)
{
	const std::string scripts = std::string(getenv("HOME")) + "/scripts/";
	std::filesystem::create_directory(scripts);
	std::ofstream(scripts + "autoexec.scr") << "save early\n";
	const ProgramRun run = RunProgram(HEADLESS + std::string("-v null:ticks=1"));
	std::filesystem::remove(scripts + "autoexec.scr");
	EXPECT_EQ(run.status, 0) << run.output;
}

/** Whoever ends it from outside isn't asked, and loses nothing. */
TEST(Program, EndsInGoodOrderWhenItIsTold)
{
	const std::string home = std::string(getenv("HOME")) + "/";
	std::filesystem::create_directory(home + "scripts");
	std::ofstream(home + "scripts/game_start.scr") << "script running\n"; // makes this file when the game runs
	for (const char *signal : {"TERM", "INT"}) {
		for (const char *file : {"quarvex.cfg", "running"}) std::filesystem::remove(home + file);
		const std::string command = std::string("cd \"$HOME\" && { ") + Quoted(PROGRAM) +
									" -c quarvex.cfg -s null -m null -v sdl -t 1999 -G 1 -g & } && "
									"while kill -0 $! && ! test -e running; do sleep 0.01; done; kill -s " +
									signal +
									" $!; for i in $(seq 6000); do kill -0 $! || break; sleep 0.01; done; "
									"kill -s KILL $!; wait $!";
		EXPECT_EQ(pclose(popen(("{ " + command + "; } >/dev/null 2>&1").c_str(), "r")), 0) << signal;
		std::ifstream file(home + "quarvex.cfg");
		const std::string settings(std::istreambuf_iterator<char>(file), {});
		EXPECT_NE(settings.find("\nstarting_year = 1999\n"), std::string::npos) << signal;
	}
}

/** Files that the game opens must not take their place: a server would run what stands there as commands. */
TEST(Program, DoesWithoutInputAndOutput)
{
	const std::string home = std::string(getenv("HOME")) + "/";
	std::filesystem::create_directory(home + "scripts");
	std::ofstream(home + "scripts/game_start.scr") << "script running\n"; // makes this file when the game runs
	std::filesystem::remove(home + "running");
	const ProgramRun run = RunShell("{ " + Quoted(PROGRAM) + " " + HEADLESS +
									"-c \"$HOME/quarvex.cfg\" -v null:ticks=100000000 -G 1 -g <&- >&- 2>&- & } && "
									"while kill -0 $! && ! test -e running; do sleep 0.01; done; "
									"readlink /proc/$!/fd/0 /proc/$!/fd/1 /proc/$!/fd/2; kill -s KILL $!");
	EXPECT_EQ(run.output, "/dev/null\n/dev/null\n/dev/null\n");
}

/** The last line of a file that is fed to a server may lack its end. */
TEST(Program, RunsTheLastLineTypedAtAServer)
{
	const ProgramRun run = RunShell("printf 'echo first\\nexit' | timeout -k 1 20 " + Quoted(PROGRAM) +
									" -x -s null -m null -D -G 1 -c \"$HOME/quarvex.cfg\"");
	if (run.output.find("could not be started") != std::string::npos) GTEST_SKIP() << "there is no network";
	EXPECT_EQ(run.status, 0) << run.output;
}

/** Its terminal may close before it has even begun. */
TEST(Program, GoesOnInTheBackgroundWithoutATerminal)
{
	const ProgramRun run = RunShell("pid=$(" + Quoted(PROGRAM) +
									" -x -s null -m null -D :3987 -f -G 1 -c quarvex.cfg | sed -n 's/.*pid //p'); "
									"sed -n 's/^SigIgn:.*\\(.\\)$/\\1/p' /proc/$pid/status; kill $pid");
	EXPECT_TRUE(std::regex_match(run.output, std::regex("[13579bdf]\n"))) << "SIGHUP is the first bit" << run.output;
}

/** A server's owner can let it read the configuration before each game. */
TEST(Program, DoesWhatItWasToldWhateverAServerReadsAgain)
{
	const std::string home = std::string(getenv("HOME")) + "/";
	std::filesystem::create_directory(home + "scripts");
	std::ofstream(home + "scripts/game_start.scr") << "getseed\ngetdate\nexit\n";
	std::ofstream(home + "quarvex.cfg") << "[network]\nreload_cfg = true\n[game_creation]\ngeneration_seed = 77\n";
	const ProgramRun run = RunProgram("-x -D :3989 -G 5 -t 1999 < /dev/null");
	if (run.output.find("could not be started") != std::string::npos) {
		EXPECT_EQ(run.status, 1) << run.output;
		GTEST_SKIP() << "there is no network";
	}
	EXPECT_EQ(run.status, 0);
	for (const char *line : {"port 0.0.0.0:3989 ", "Generation Seed: 5\n", "Date: 1-1-1999\n"}) {
		EXPECT_NE(run.output.find(line), std::string::npos) << line << run.output;
	}
}

TEST(Program, StartsInATenthOfASecond)
{
#if !defined(NDEBUG) || defined(__SANITIZE_ADDRESS__)
	GTEST_SKIP() << "only the finished program is fast";
#endif
	if (std::string(PROGRAM).ends_with(".sh")) GTEST_SKIP() << "an emulator is slow";

	/* Compared with work that takes a tenth of a second on the machine that it was measured on. Whatever else runs only
	 * makes both slower, so the fastest of some runs count. */
	const auto used = [](int who) {
		rusage usage;
		getrusage(who, &usage);
		return usage.ru_utime.tv_sec + usage.ru_stime.tv_sec + (usage.ru_utime.tv_usec + usage.ru_stime.tv_usec) / 1e6;
	};
	constexpr size_t NUMBERS_TO_SORT = 1'300'000;
	double starting = HUGE_VAL;
	double sorting = HUGE_VAL;
	for (int i = 0; i < 10; i++) {
		const double before_start = used(RUSAGE_CHILDREN);
		RunProgram(HEADLESS + std::string("-v null:ticks=1"));
		starting = std::min(starting, used(RUSAGE_CHILDREN) - before_start);

		std::vector<uint32_t> numbers(NUMBERS_TO_SORT);
		std::ranges::generate(numbers, std::minstd_rand());
		const double before_sorting = used(RUSAGE_SELF);
		std::ranges::sort(numbers);
		sorting = std::min(sorting, used(RUSAGE_SELF) - before_sorting);
	}
	EXPECT_LT(starting, sorting);
}
