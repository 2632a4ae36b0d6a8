/**
 * Runs the tests.
 *
 * Every run has a folder of its own for temporary files, which is also the player's home: tests can run side by side
 * under the same file names, and never touch what belongs to a person.
 */
#include <cstdlib>
#include <filesystem>

#include <gtest/gtest.h>

#include "gfx/base_media.h"
#include "gfx/cursor.h"
#include "gfx/spritecache.h"
#include "settings/currency.h"
#include "settings/game_mode.h"
#include "settings/switch_mode.h"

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

/** Sets whose files went with their test. */
template <class Media>
class LostSets : public Media {
public:
	static void Forget()
	{
		Media::used_set = nullptr;
		Media::available_sets.clear();
		Media::duplicate_sets.clear();
	}
};

/**
 * Lets tests follow each other in one program. What the game remembers of a test's files goes with them: base sets,
 * pictures, the pointer that shows one. Nothing is played, and nothing is about to happen.
 */
class Cleaner : public testing::EmptyTestEventListener {
	void OnTestEnd(const testing::TestInfo &) override
	{
		LostSets<BaseGraphics>::Forget();
		LostSets<BaseSounds>::Forget();
		LostSets<BaseMusic>::Forget();
		GfxInitSpriteMem();
		_cursor = {};
		_switch_mode = SWITCH_NONE;
		_game_mode = GM_MENU;
		ResetCurrencies(false);
	}
};

int main(int argc, char **argv)
{
	testing::InitGoogleTest(&argc, argv);
	testing::UnitTest::GetInstance()->listeners().Append(new Cleaner);

	std::string folder = std::filesystem::temp_directory_path() / "quarvex_tests.XXXXXX";
	if (mkdtemp(folder.data()) == nullptr) {
		perror(folder.c_str());
		return EXIT_FAILURE;
	}
	for (const char *place : {"TMPDIR", "HOME"}) setenv(place, folder.c_str(), 1);
	for (const char *place : {"TEST_TMPDIR", "XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_CACHE_HOME"}) unsetenv(place);

	const int result = RUN_ALL_TESTS();
	CheckForLeaks();
	std::error_code left_behind;
	std::filesystem::remove_all(folder, left_behind);
	return result;
}
