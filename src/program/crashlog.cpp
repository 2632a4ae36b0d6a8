/**
 * The report of a crash.
 *
 * It is made inside the signal handler, on a stack of its own, by a program that no longer works. Invariant: the text
 * comes first, and where it comes to an early end, what there is of it is written.
 */
#include "program/crashlog.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <SDL_version.h>
#include <fcntl.h>
#include <png.h>
#include <sys/utsname.h>
#include <unistd.h>
#include <zlib.h>

#include <bit>
#include <cerrno>
#include <csignal>
#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <ctime>
#include <exception>
#include <new>
#include <string_view>

#include "ai/ai.h"
#include "base/date_func.h"
#include "base/driver.h"
#include "base/log.h"
#include "base/version.h"
#include "command/acting.h"
#include "command/gamelog.h"
#include "company/company_base.h"
#include "files/fileio.h"
#include "gfx/base_media.h"
#include "gfx/blitter/factory.h"
#include "gfx/gfx_func.h"
#include "gfx/screenshot.h"
#include "grid/map.h"
#include "network/network_func.h"
#include "program/allocation.h"
#include "program/stacktrace.h"
#include "saveload/saveload_func.h"
#include "settings/misc_settings.h"

const char *CrashLog::message;

// Static, because WriteHalfReport is a signal handler and gets no pointer to the report that was
// interrupted.
static CrashText _report;
// Filled in before the report is begun, so that WriteHalfReport finds the name ready.
static char _report_file[4096];

void CrashText::Add(const char *format, ...)
{
	// Includes the closing zero, so one byte is always left over for it.
	const size_t room = sizeof(this->text) - this->length;
	va_list arguments;
	va_start(arguments, format);
	const int written = std::vsnprintf(this->text + this->length, room, format, arguments);
	va_end(arguments);
	// vsnprintf returns the length it would have needed, so the sum is limited to what fitted:
	// with room for 10 and 25 wanted, 9 are added. Once the buffer is full, later calls add
	// nothing. The length grows only after the text is in place, so a crash while formatting
	// leaves the earlier report intact.
	if (written > 0) this->length += std::min<size_t>(written, room - 1);
}

/* The parts of the report. */

void CrashLog::LogError(CrashText &report) const
{
	report.Add("Crash reason:\n Signal:  %s (%d)\n Message: %s\n\n", strsignal(this->signum), this->signum,
		CrashLog::message != nullptr ? CrashLog::message : "<none>");
}

void CrashLog::LogQuarvexVersion(CrashText &report)
{
	report.Add("Quarvex version:\n"
			   " Version:    %s (%d)\n"
			   " NewGRF ver: %08x\n"
			   " Bits:       %d\n"
			   " Endian:     %s\n"
			   " Dedicated:  %s\n"
			   " Build date: %s\n\n",
		_quarvex_revision, _quarvex_revision_modified, _quarvex_newgrf_version, static_cast<int>(sizeof(void *) * 8),
		std::endian::native == std::endian::little ? "little" : "big", _network_dedicated ? "yes" : "no",
		_quarvex_build_date);
}

void CrashLog::LogStacktrace(CrashText &report)
{
	report.Add("Stacktrace:\n");
	// Each frame is added as soon as it is found, so that those before a crash in the walk itself
	// are kept.
	if (!ForEachStackFrame([&report](const char *frame) { report.Add(" %s\n", frame); })) {
		report.Add(" Not supported.\n");
	}
	report.Add("\n");
}

void CrashLog::LogOSVersion(CrashText &report)
{
	utsname name;
	if (uname(&name) < 0) {
		report.Add("Could not get OS version: %s\n", std::strerror(errno));
		return;
	}
	report.Add("Operating system:\n Name:     %s\n Release:  %s\n Version:  %s\n Machine:  %s\n", name.sysname,
		name.release, name.version, name.machine);
}

void CrashLog::LogCompiler(CrashText &report)
{
	// Goes on with the list of LogOSVersion, which therefore ends without an empty line.
	report.Add(" Compiler: GCC %d.%d.%d \"%s\"\n\n", __GNUC__, __GNUC_MINOR__, __GNUC_PATCHLEVEL__, __VERSION__);
}

template <class Media>
static void AddSet(CrashText &report, const char *label)
{
	// A crash may come before a set is chosen. The version is then printed as the highest unsigned
	// number, 4294967295.
	const auto *set = Media::GetUsedSet();
	report.Add(
		" %s %s (%u)\n", label, set != nullptr ? set->name.c_str() : "none", set != nullptr ? set->version : -1u);
}

static void AddDriver(CrashText &report, const char *label, Driver::Type type)
{
	const Driver *driver = DriverFactoryBase::GetActiveDriver(type);
	report.Add(" %s %s\n", label, driver != nullptr ? driver->GetName() : "none");
}

void CrashLog::LogConfiguration(CrashText &report)
{
	// Like the drivers and sets below, it may not exist yet when the game crashes early.
	Blitter *blitter = BlitterFactoryBase::CurrentBlitter();
	report.Add("Configuration:\n Blitter:      %s\n", blitter != nullptr ? blitter->GetName() : "none");
	AddSet<BaseGraphics>(report, "Graphics set:");
	report.Add(" Language:     %s\n", _language_file.empty() ? "none" : _language_file.c_str());
	AddDriver(report, "Music driver:", Driver::DRIVER_MUSIC);
	AddSet<BaseMusic>(report, "Music set:   ");
	report.Add(" Network:      %s\n", _networking ? (_network_server ? "server" : "client") : "no");
	AddDriver(report, "Sound driver:", Driver::DRIVER_SOUND);
	AddSet<BaseSounds>(report, "Sound set:   ");
	AddDriver(report, "Video driver:", Driver::DRIVER_VIDEO);

	report.Add("\nAI Configuration (local: %i):\n", _local_company);
	for (const Company *c : Company::Iterate()) {
		report.Add(" %2i: %s\n", c->index, c->is_ai ? AI::GetScriptName(c->index).c_str() : "Human");
	}
	report.Add("\n");
}

void CrashLog::LogLibraries(CrashText &report)
{
	report.Add("Libraries:\n");

	FT_Library freetype;
	// FreeType tells its version only through an opened library; if that fails, its line is left
	// out.
	if (FT_Init_FreeType(&freetype) == 0) {
		FT_Int major, minor, patch;
		FT_Library_Version(freetype, &major, &minor, &patch);
		FT_Done_FreeType(freetype);
		report.Add(" FreeType:   %d.%d.%d\n", major, minor, patch);
	}
	report.Add(" PNG:        %s\n", png_get_libpng_ver(nullptr));
	// The version that is running, which may differ from the one in the headers.
	const SDL_version *sdl = SDL_Linked_Version();
	report.Add(" SDL:        %d.%d.%d\n", sdl->major, sdl->minor, sdl->patch);
	report.Add(" Zlib:       %s\n\n", zlibVersion());
}

void CrashLog::LogGamelog(CrashText &report)
{
	GamelogPrint([&report](const std::string &line) { report.Add("%s\n", line.c_str()); });
	report.Add("\n");
}

// Each part goes straight into the buffer. When one of them crashes or hangs, WriteHalfReport
// still has all that was added before, but the parts after it are lost.
void CrashLog::FillCrashLog(CrashText &report) const
{
	const std::time_t now = std::time(nullptr);
	const YearMonthDay today = ConvertDateToYMD(_date);
	report.Add("*** Quarvex Crash Report ***\n\n");
	// No line break is needed here, since asctime ends with one.
	report.Add("Crash at: %s", std::asctime(std::gmtime(&now)));
	// Months count from 0, so January has to be printed as 01.
	report.Add("In game date: %i-%02i-%02i (%i)\n\n", today.year, today.month + 1, today.day, _date_fract);

	this->LogError(report);
	LogQuarvexVersion(report);
	LogStacktrace(report);
	LogOSVersion(report);
	LogCompiler(report);
	LogConfiguration(report);
	LogLibraries(report);
	LogGamelog(report);

	report.Add("*** End of Quarvex Crash Report ***\n");
}

/* What is written. */

std::string CrashLog::WriteCrashLog()
{
	FILE *file = std::fopen(_report_file, "w");
	if (file == nullptr) return "";
	const bool written = std::fwrite(_report.Text(), 1, _report.Length(), file) == _report.Length();
	// fclose writes out what is still buffered, so its failure counts too. It stands first in the
	// condition to close the file even after a short write. An empty name tells the caller of the
	// failure.
	return std::fclose(file) == 0 && written ? _report_file : "";
}

std::string CrashLog::WriteSavegame()
{
	// Without a map there is no game to save.
	if (_m == nullptr) return "";
	const std::string name = _personal_dir + "crash.sav";
	// An exception only makes this one step fail, and the screenshot still gets its turn.
	try {
		// Must come before saving. HandleCrash asks for this mark with GamelogTestEmergency and
		// makes no report for such a game.
		GamelogEmergency();
		return SaveCrashedGame(name) ? name : "";
	} catch (...) {
		return "";
	}
}

std::string CrashLog::WriteScreenshot()
{
	if (_screen.dst == nullptr || _screen.width < 1 || _screen.height < 1) return "";
	return MakeScreenshot(SCREENSHOT_RAW, "crash") ? _full_screenshot_name : "";
}

/* The signals. */

static constexpr int _signals_to_handle[] = {SIGSEGV, SIGABRT, SIGFPE, SIGBUS, SIGILL};

static constexpr unsigned LONGEST_REPORT = 10; ///< seconds for its text
static constexpr unsigned LONGEST_RESCUE = 60; ///< and for saving the game

/** From now on this answers when something goes wrong, or takes longer than some seconds. */
static void EndWith(void (*handler)(int), unsigned seconds)
{
	// All else stays zero: no further signals are blocked, and without SA_ONSTACK the handler runs
	// on the stack that is in use.
	struct sigaction action = {};
	action.sa_handler = handler;
	action.sa_flags = SA_NODEFER; // it may take too long as well
	for (const int i : _signals_to_handle) sigaction(i, &action, nullptr);
	// Running out of time is handled just like a crash.
	sigaction(SIGALRM, &action, nullptr);
	// Replaces the alarm that was set before, so each call starts the time anew. With SIG_DFL the
	// alarm ends the program.
	alarm(seconds);
}

/** Making the report has failed itself. */
static void WriteHalfReport(int)
{
	constexpr std::string_view END = "\n*** The report ends here, because it crashed too ***\n";
	// Comes first, so that another crash in here ends the program instead of calling this again.
	EndWith(SIG_DFL, LONGEST_REPORT);
	// Only open and write are used, which POSIX allows in signal handlers; the crash may have
	// interrupted stdio halfway through its work.
	for (const int fd : {STDOUT_FILENO, open(_report_file, O_WRONLY | O_CREAT | O_TRUNC, 0644)}) {
		for (const std::string_view text : {std::string_view(_report.Text(), _report.Length()), END}) {
			// If the file couldn't be opened, `fd` is -1 and the first write fails; the output on
			// the terminal is already done by then.
			if (write(fd, text.data(), text.size()) < 0) break;
		}
	}
	EndWith(SIG_DFL, LONGEST_RESCUE);
	RescueSaving();
	std::abort();
}

bool CrashLog::MakeCrashLog() const
{
	// There is one report for each run; a second call returns at once.
	static bool crashlogged = false;
	if (crashlogged) return false;
	crashlogged = true;

	std::puts("Crash encountered, generating crash log...");
	// The program ends by abort or by a signal, and neither need write out what stdio has
	// buffered.
	std::fflush(stdout);
	std::snprintf(_report_file, sizeof(_report_file), "%scrash.log", _personal_dir.c_str());
	// Until the next EndWith, a crash or 10 seconds without an end lead to WriteHalfReport.
	// `_report_file` has to be set by now.
	EndWith(WriteHalfReport, LONGEST_REPORT);
	this->FillCrashLog(_report);
	std::puts(_report.Text());
	std::puts("Crash log generated.\n");

	bool complete = true;
	// Takes the name that a Write method returns, where empty means failure. One failure makes the
	// whole result false, but doesn't stop the steps after it. `success` is a format with one %s
	// for the name.
	const auto tell = [&complete](const std::string &name, const char *success, const char *failure) {
		if (name.empty()) {
			complete = false;
			std::puts(failure);
		} else {
			std::printf(success, name.c_str());
		}
		std::fflush(stdout);
	};

	std::puts("Writing crash log to disk...");
	tell(WriteCrashLog(), "Crash log written to %s. Please add this file to any bug reports.\n\n",
		"Writing crash log failed. Please attach the output above to any bug reports.\n");

	// The report has had its turn, so a new crash may simply end the program. The 60 seconds are
	// shared by all that follows, the savegame and the screenshot included.
	EndWith(SIG_DFL, LONGEST_RESCUE);
	RescueSaving(); // before the broken world, which may end all this

	std::puts("Writing crash savegame...");
	tell(WriteSavegame(),
		"Crash savegame written to %s. Please add this file and the last (auto)save to any bug reports.\n\n",
		"Writing crash savegame failed. Please attach the last (auto)save to any bug reports.\n");

	std::puts("Writing crash screenshot...");
	tell(WriteScreenshot(), "Crash screenshot written to %s. Please add this file to any bug reports.\n\n",
		"Writing crash screenshot failed.\n");
	return complete;
}

void CrashLog::AfterCrashLogCleanup() { DriverFactoryBase::StopDrivers(); }

static void HandleCrash(int signum)
{
	// Covers the tests below, which read the state of a broken game. MakeCrashLog sets its own
	// handlers afterwards.
	EndWith(SIG_DFL, LONGEST_RESCUE);

	constexpr char SHUT_DOWN[] = "A serious fault condition occured in the game. The game will shut down.";
	// No report is made for a game that was saved in a crash, nor for one that lacks its NewGRFs.
	if (GamelogTestEmergency()) {
		std::puts(SHUT_DOWN);
		std::puts("As you loaded an emergency savegame no crash information will be generated.");
	} else if (SaveloadCrashWithMissingNewGRFs()) {
		std::puts(SHUT_DOWN);
		std::puts("As you loaded an savegame for which you do not have the required NewGRFs");
		std::puts("no crash information will be generated.");
	} else {
		CrashLog(signum).MakeCrashLog();
		CrashLog::AfterCrashLogCleanup();
	}
	std::fflush(stdout);
	RescueSaving(); // if there was no report
	// SIGABRT has its default action again by now, so this ends the program and doesn't come back
	// here.
	std::abort();
}

/** An exception that nobody expected is an error of the program, and its text belongs into the report. */
[[noreturn]] static void HandleUncaught()
{
	try {
		// Throwing it again is the way to learn its type. There is no exception when
		// std::terminate was called for another reason.
		if (const std::exception_ptr exception = std::current_exception()) std::rethrow_exception(exception);
	} catch (const std::bad_alloc &) {
		error("Out of memory. Cannot allocate %zu bytes", GetFailedAllocation());
	} catch (const std::exception &exception) {
		error("%s", exception.what());
	} catch (...) {
	}
	// Raises SIGABRT, which HandleCrash answers, so that uncaught exceptions get a report as well.
	std::abort();
}

void CrashLog::InitialiseCrashLog()
{
	std::set_terminate(HandleUncaught);

	/* The usual stack may be what overflowed, and the game is saved on this one. */
	static char stack[1 << 20];
	stack_t own_stack = {}; // machines order its members differently
	own_stack.ss_sp = stack;
	own_stack.ss_size = sizeof(stack);
	// Needed for SA_ONSTACK below to have an effect. It holds only for the thread that calls it.
	sigaltstack(&own_stack, nullptr);

	struct sigaction action = {};
	action.sa_handler = HandleCrash;
	action.sa_flags = SA_ONSTACK | SA_NODEFER; // a report may crash as well
	// No other signal is blocked while HandleCrash runs, so the alarm of EndWith can get through.
	sigemptyset(&action.sa_mask);
	for (const int i : _signals_to_handle) sigaction(i, &action, nullptr);

	// Done while the program still works, and not in the signal handler.
	PrepareStacktrace();
}
