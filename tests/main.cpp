/**
 * Runs the tests.
 *
 * Every run has a folder of its own for temporary files, which is also the player's home: tests can run side by side
 * under the same file names, and never touch what belongs to a person.
 */
#include <cstdlib>
#include <filesystem>

#include <gtest/gtest.h>

#include "gfx/cursor.h"
#include "gfx/spritecache.h"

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

/** The pictures of a test go with their files, and the pointer that shows one of them. */
class PictureCleaner : public testing::EmptyTestEventListener {
	void OnTestEnd(const testing::TestInfo &) override
	{
		GfxInitSpriteMem();
		_cursor = {};
	}
};

int main(int argc, char **argv)
{
	testing::InitGoogleTest(&argc, argv);
	testing::UnitTest::GetInstance()->listeners().Append(new PictureCleaner);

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
