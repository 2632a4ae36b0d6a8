/**
 * Runs the tests.
 *
 * Each of them finds a game that has just started and a player who has no files yet, whatever ran before in the same
 * process. Every run has a folder of its own for temporary files, which is also the player's home: tests can run side
 * by side under the same file names, and never touch what belongs to a person.
 */
#include <cerrno>
#include <cinttypes>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include <gtest/gtest.h>
#if __has_include(<valgrind/valgrind.h>)
#include <valgrind/valgrind.h>
#endif

#include "network/tick.h"
#include "program/quarvex.h"
#include "saveload/state_hash.h"
#include "support/add_on.h"
#include "support/busy_game.h"
#include "support/chronicle.h"
#include "support/crowded_game.h"
#include "support/ferry_game.h"
#include "support/fresh_game.h"
#include "support/full_game.h"
#include "support/large_game.h"
#include "support/listener.h"
#include "support/living_add_on.h"
#include "support/old_savegame.h"
#include "support/predecessor_game.h"
#include "support/railway_game.h"
#include "support/replay.h"
#include "support/rivals.h"
#include "support/temp_directory.h"
#include "support/title_game.h"
#include "video/frame.h"

namespace fs = std::filesystem;

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>

/** Looks for lost memory while the pools still hold theirs. */
static void CheckForLeaks() { __lsan_do_leak_check(); }

/** What SDL loses is not ours. */
extern "C" const char *__lsan_default_suppressions() { return "leak:libSDL"; }

extern "C" const char *__ubsan_default_options() { return "print_stacktrace=1"; }
#else
static void CheckForLeaks() {}
#endif

/** The temporary folder of this run. */
class Home {
public:
	Home()
	{
		this->path = fs::temp_directory_path() / "quarvex_tests.XXXXXX";
		if (mkdtemp(this->path.data()) == nullptr)
			throw fs::filesystem_error(this->path, std::error_code(errno, std::generic_category()));
	}
	~Home()
	{
		std::error_code left_behind;
		fs::remove_all(this->path, left_behind);
	}
	Home(const Home &) = delete;
	Home &operator=(const Home &) = delete;

	/** Whoever runs the tests, they find the same surroundings. */
	void MoveIn() const
	{
		for (const char *place : {"TMPDIR", "HOME"}) setenv(place, this->path.c_str(), 1);
		setenv("TEST_TMPDIR", (this->path + '/').c_str(), 1); // GoogleTest looked nowhere else before version 1.12
		for (const char *driver : {"SDL_VIDEODRIVER", "SDL_AUDIODRIVER"}) setenv(driver, "dummy", 1);
		for (const char *other :
			{"XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_CACHE_HOME", "LANGUAGE", "LC_ALL", "LC_MESSAGES", "LANG"}) {
			unsetenv(other);
		}
	}

	void Empty() const
	{
		std::error_code left_behind; // a process that is ending may still write
		for (const fs::directory_entry &entry : fs::directory_iterator(this->path)) fs::remove_all(entry, left_behind);
	}

private:
	std::string path;
};

class BetweenTests : public testing::EmptyTestEventListener {
public:
	explicit BetweenTests(const Home &home) : home(home) {}

private:
	void OnTestStart(const testing::TestInfo &) override
	{
		this->home.MoveIn();
		StartAfresh();
	}
	void OnTestEnd(const testing::TestInfo &) override
	{
		ForgetSettings();
		this->home.Empty();
		if (IsEndSignalled()) std::exit(1); // a game that ran here has caught what was meant for the tests
	}

	const Home &home;
};

/** Does nothing where the program runs by itself. */
static void AskValgrind([[maybe_unused]] const char *command)
{
#if __has_include(<valgrind/valgrind.h>)
	VALGRIND_MONITOR_COMMAND(command);
#endif
}

/**
 * Makes no test but a game that can be measured and compared, and returns how it goes on; empty for another name. Some
 * games can have any number of vehicles, or of lines.
 */
static std::function<void()> MakeGame(std::string_view name, int number)
{
	constexpr std::string_view LIVELY = "lively_"; // the same with an add-on
	if (name.starts_with(LIVELY)) {
		const std::string_view rest = name.substr(LIVELY.size());
		const std::function<void()> game = MakeGame(rest, number);
		if (!game) return {};
		return [game, file = UseLivelyThings(rest == "town" ? LivelyHouses() : LivelyVehicles())] { game(); };
	}
	StartAfresh();
	if (name == "busy_game") return [game = std::make_shared<BusyGame>()] { game->Run(1); };
	if (name == "living_game") {
		const auto folder = std::make_shared<TempDirectory>();
		InstallLivingAddOn(*folder);
		return [folder, game = std::shared_ptr(BeginLivingGame(*folder))] { game->Run(1); };
	}
	if (name == "ferries")
		return [game = std::make_shared<FerryGame>(FerryGame::Options{.ferries = number})] { game->Run(1); };
	if (name == "full_game") {
		LoadFullGame();
		return StateGameLoop;
	}
	if (name == "town") return LookAtLargestTown();
	if (name == "rivals") {
		const auto rivals = std::make_shared<InstalledRivals>();
		LoadFullGame();
		InstalledRivals::Found();
		return [rivals] { StateGameLoop(); };
	}
	if (name == "railway") {
		const SingleTrackLine game({.acceleration = TAM_REALISTIC});
		return [] { RailwayGame::Run(1); };
	}
	if (name == "railway_network") {
		const RailwayNetwork game(number);
		return [] { RailwayGame::Run(1); };
	}
	if (name == "lattice" || name == "signalled_lattice") {
		const RailwayLattice game(number, name != "lattice");
		return [] { RailwayGame::Run(1); };
	}
	if (name.ends_with(".sav")) {
		LoadGame(std::string(name));
		return StateGameLoop;
	}
	if (LoadLargeGame(name)) return StateGameLoop;
	return {};
}

static bool PlayGame(std::string_view name, int ticks, int number)
{
	const std::function<void()> play = MakeGame(name, number);
	if (!play) return false;
	const char *first = std::getenv("QUARVEX_FIRST_TICK"); // to count instructions, as tests/instructions does
	const int from = first != nullptr ? std::atoi(first) : ticks;
	for (int i = 0; i < ticks; i++) {
		if (i == from) AskValgrind("instrumentation on");
		play();
		if (i >= from) AskValgrind("status internal");
	}
	std::printf("%016" PRIx64 "\n", StateHash());
	return true;
}

/** What else the program can do with a file or folder. */
static const std::map<std::string_view, void (*)(const std::string &file)> WORDS = {
	{"title_game", WriteTitleGame},
	{"listen", ListenToGame},
	{"make_full_game", WriteFullGame},
	{"make_crowded_home", WriteCrowdedHome},
	{"old_version", TryOldVersion},
	{"eight_companies", WriteEightCompanies},
	{"replay", [](const std::string &log) { std::fputs(ReplayGame(log).c_str(), stdout); }},
};

/** False when nothing is called so. */
static bool TryTask(const std::vector<std::string> &words)
{
	if (words.size() < 2) return false;
	const std::string &task = words[0];
	if (const auto word = WORDS.find(task); word != WORDS.end()) {
		StartAfresh();
		word->second(words[1]);
		return true;
	}
	const int number = words.size() > 2 ? std::atoi(words[2].c_str()) : FerryGame::Options{}.ferries;
	if (task != "years") return PlayGame(task, std::atoi(words[1].c_str()), number);
	const std::function<void()> play = MakeGame(words[1], number);
	if (play) TellYears(play, number);
	return static_cast<bool>(play);
}

/** Whatever the program does besides tests; returns its exit status. */
static int DoTask(const std::vector<std::string> &words)
{
	if (words.size() > 2 && words[0] == "add_on") return WriteAddOn(words[1], words[2]) ? 0 : 1;
	try {
		if (TryTask(words)) return 0;
		std::string all;
		for (const std::string &word : words) all += ' ' + word;
		std::fprintf(stderr, "quarvex_tests can't do this:%s. tests/README.md tells what it can.\n", all.c_str());
	} catch (const std::runtime_error &error) {
		std::fprintf(stderr, "%s\n", error.what());
	}
	return 1;
}

int main(int argc, char **argv)
{
	/* Somebody in a network game, who has a home already. */
	if (argc > 1 && argv[1] == std::string_view("play")) {
		std::signal(SIGPIPE, SIG_IGN);
		return kzo_main(argc - 1, argv + 1);
	}

	testing::InitGoogleTest(&argc, argv);
	const Home home;
	if (argc > 1 && argv[1][0] != '-') {
		home.MoveIn();
		return DoTask({argv + 1, argv + argc});
	}
	testing::UnitTest::GetInstance()->listeners().Append(new BetweenTests(home));
	const int result = RUN_ALL_TESTS();
	CheckForLeaks();
	return result;
}
