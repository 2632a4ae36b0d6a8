/**
 * What a crash leaves.
 */
#include <gtest/gtest.h>

#include <csignal>
#include <filesystem>
#include <new>
#include <string>

#include "base/log.h"
#include "files/fileio.h"
#include "program/crashlog.h"
#include "saveload/saveload_func.h"
#include "station/station.h"
#include "support/paths.h"
#include "support/run_program.h"
#include "support/temp_directory.h"

namespace {

void ExpectInReport(const TempDirectory &dir, const std::vector<const char *> &lines)
{
	const std::string report = dir.Read("crash.log");
	for (const char *line : lines) EXPECT_NE(report.find(line), std::string::npos) << line << "\n" << report;
}

// Called only within death tests, so the changed output and directory belong to the child process.
// The error output stays open, because the tests look there for the message.
void PrepareToCrash(const TempDirectory &dir)
{
	ASSERT_NE(std::freopen("/dev/null", "w", stdout), nullptr);
	_personal_dir = dir.path;
	CrashLog::InitialiseCrashLog();
}

} // namespace

/** More than any machine has. */
constexpr size_t TOO_MANY_BYTES = PTRDIFF_MAX - 0xFFFF;

void FindNoMemory()
{
	const volatile size_t bytes = TOO_MANY_BYTES; // compilers refuse the number itself
	// Volatile, since a compiler may otherwise leave out a new and its delete as a pair, and
	// nothing would fail.
	char *volatile memory = new char[bytes];
	delete[] memory;
}

// Each call keeps at least 256 integers on the stack. The addition after the call and the volatile
// array keep the compiler from turning the recursion into a loop. The depth counts up from 1, so
// the stack is full long before the number could turn negative.
__attribute__((noinline)) int OverflowTheStack(volatile int *depth)
{
	volatile int here[256] = {*depth + 1};
	if (here[0] < 0) return 0;
	return OverflowTheStack(here) + here[0];
}

TEST(CrashLog, TellsWhereARunningGameWas)
{
	const TempDirectory dir;
	dir.Write("scripts/game_start.scr", "script running\n"); // makes this file when the game runs
	// The shell waits until the script has made its file, or the game has died early, and only
	// then sends the signal. The last wait lasts until the game has ended, and so until its report
	// is written.
	const std::string crash_when_it_runs = "cd " + Quoted(dir.path) + " && { " + Quoted(PROGRAM) +
										   " -x -s null -m null -c q.cfg -v null:ticks=1000000000 -G 1 -g & } && "
										   "while kill -0 $! && ! test -e running; do sleep 0.01; done; "
										   "kill -s SEGV $!; wait $!";
	// Some C libraries have functions through which no stack can be followed: then the game is hit once more.
	for (int tries = 0; tries < 10; tries++) {
		// A file left by the try before would end the waiting at once, and the signal could come
		// before the game runs.
		std::filesystem::remove(dir.path + "running");
		pclose(popen(("{ " + crash_when_it_runs + "; } >/dev/null 2>&1").c_str(), "r"));
		if (dir.Read("crash.log").find("kzo_main(") != std::string::npos) break;
	}
	ExpectInReport(dir, {
							"*** Quarvex Crash Report ***\n\nCrash at: ",
							" Signal:  Segmentation fault (11)\n Message: <none>\n",
							" HandleCrash(int) (",
							"kzo_main(int, char**) (",
							"Tick 0: new game started\n",
							"*** End of Quarvex Crash Report ***\n",
						});
}

TEST(CrashLog, TellsWhyTheProgramGaveUp)
{
	const TempDirectory dir;
	const auto fail = [&dir] {
		PrepareToCrash(dir);
		// The save has begun but nobody waits for it here. Both this file and the one that the
		// crash adds must still be complete.
		BeginToSave(dir.path + "mine.sav", NO_DIRECTORY, [](bool) {});
		error("no more %s", "rails");
	};
	EXPECT_EXIT(fail(), testing::KilledBySignal(SIGABRT), "Error: no more rails");
	ExpectInReport(dir, {" Signal:  Aborted (6)\n Message: no more rails\n"});
	for (const char *file : {"crash.sav", "mine.sav"}) {
		EXPECT_TRUE(CheckSavegame(dir.path + file, SL_LOAD, NO_DIRECTORY)) << GetSaveLoadErrorString();
	}
}

/** However broken the world is, and the report: it was whole when the player saved it. */
TEST(CrashLog, ComesWithTheGameThatWasBeingSaved)
{
	const TempDirectory dir;
	for (const bool breaks_report : {false, true}) {
		// Each round has its own file, so the second can't pass with what the first has left.
		const std::string file = dir.path + (breaks_report ? "first.sav" : "second.sav");
		const auto fail = [&] {
			PrepareToCrash(dir);
			BeginToSave(file, NO_DIRECTORY, [](bool) {});
			// Address 1 isn't null, but reading there crashes, so whoever follows this station to
			// its town fails. It is built after the save began, and the saved file must not suffer
			// from it.
			Station::Create(INVALID_TILE)->town = reinterpret_cast<Town *>(1);
			if (breaks_report) CrashLog::SetErrorMessage(reinterpret_cast<const char *>(1));
			std::raise(SIGSEGV);
		};
		// Any violent end will do: what counts is the file.
		EXPECT_DEATH(fail(), "");
		EXPECT_TRUE(CheckSavegame(file, SL_LOAD, NO_DIRECTORY)) << GetSaveLoadErrorString();
	}
}

TEST(CrashLog, TellsOfExceptionsThatNobodyCaught)
{
#ifdef __SANITIZE_ADDRESS__
	GTEST_SKIP() << "the sanitizer ends the program itself";
#endif
	const TempDirectory dir;
	// An exception can't leave a noexcept function, so the program is terminated. Otherwise the
	// test framework would catch it and no crash would follow.
	const auto fail = [&dir]() noexcept {
		PrepareToCrash(dir);
		FindNoMemory();
	};
	EXPECT_EXIT(fail(), testing::KilledBySignal(SIGABRT), "Error: Out of memory");
	const std::string message =
		" Message: Out of memory. Cannot allocate " + std::to_string(TOO_MANY_BYTES) + " bytes\n";
	ExpectInReport(dir, {message.c_str()});
}

TEST(CrashLog, IsWrittenAsFarAsItGoes)
{
	const TempDirectory dir;
	const auto fail = [&dir] {
		PrepareToCrash(dir);
		// The report crashes when it reads this message. What was written before must stay,
		// followed by the line that tells why it ends.
		CrashLog::SetErrorMessage(reinterpret_cast<const char *>(1));
		std::raise(SIGSEGV);
	};
	EXPECT_EXIT(fail(), testing::KilledBySignal(SIGABRT), "");
	ExpectInReport(dir, {"In game date: ", "*** The report ends here, because it crashed too ***\n"});
}

TEST(CrashLog, SurvivesAnOverflowOfTheStack)
{
	const TempDirectory dir;
	const auto fail = [&dir] {
		PrepareToCrash(dir);
		volatile int depth = 0;
		OverflowTheStack(&depth);
	};
	// A handler can't run on a stack that is full. The report is complete to its last line only if
	// the handler has a stack of its own.
	EXPECT_EXIT(fail(), testing::KilledBySignal(SIGABRT), "");
	ExpectInReport(dir, {" Signal:  Segmentation fault (11)\n", "*** End of Quarvex Crash Report ***\n"});
}
