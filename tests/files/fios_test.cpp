/**
 * The lists of files from which players choose.
 */
#include <chrono>

#include <gtest/gtest.h>

#include "files/fileio.h"
#include "files/fios.h"
#include "files/tar.h"
#include "settings/game_mode.h"
#include "support/tar_archive.h"
#include "support/temp_directory.h"

namespace {

// Closes each title with a bar, so that one comparison covers text, number and order of the
// entries.
std::string Titles()
{
	std::string titles;
	for (const FiosItem &item : _fios_items) titles += item.title + '|';
	return titles;
}

// Files written one right after the other could be too close in age to be sorted by date.
void SetAge(const std::string &path, int hours)
{
	const auto now = std::filesystem::file_time_type::clock::now();
	std::filesystem::last_write_time(path, now - std::chrono::hours(hours));
}

} // namespace

TEST(FileLists, ShowDirectoriesAndTheFilesOfTheirKind)
{
	const TempDirectory dir;
	_searchpaths[SP_PERSONAL_DIR] = dir.path;
	SetAge(dir.Write("save/b.sav", "x"), 1);
	SetAge(dir.Write("save/a.SAV", "x"), 2);
	SetAge(dir.Write("save/old.sv1", "x"), 3);
	// The text replaces the file name as title: the control character becomes a question mark, and
	// 8 + 55 = 63 of its 108 characters remain.
	dir.Write("save/a.SAV.title", "My \x01game" + std::string(100, '!'));
	dir.Write("save/notes.txt", "x");
	dir.Write("save/Club/c.sav", "x");
	dir.Write("save/.hidden/d.sav", "x");

	FiosGetSavegameList(DIALOG_LOAD_GAME);
	EXPECT_EQ(
		Titles(), ".. (Parent directory)|Club/ (Directory)|b.sav|My ?game" + std::string(55, '!') + "|(broken) |");
	_savegame_sort_order = SORT_BY_NAME;
	FiosGetSavegameList(DIALOG_SAVE_GAME);
	EXPECT_EQ(_fios_items.size(), 4u);
	// b.sav precedes "My ?game", though that file is called a.SAV and M has a lower code than b:
	// titles are compared, without regard to case.
	EXPECT_EQ(_fios_items[2].title, "b.sav");

	EXPECT_EQ(FiosBrowseTo(_fios_items[2]), dir.path + "save/b.sav");
	// A directory gives no path, but becomes the place where the next name is made and the next
	// list is filled.
	EXPECT_EQ(FiosBrowseTo(_fios_items[1]), std::nullopt);
	EXPECT_EQ(FiosMakeSavegameName("new"), dir.path + "save/Club/new.sav");
	FiosGetSavegameList(DIALOG_LOAD_GAME);
	EXPECT_EQ(Titles(), ".. (Parent directory)|c.sav|");
	EXPECT_TRUE(FiosDelete("c"));
	// The list was filled again inside Club, so entry 0 now leads back up to save/.
	FiosBrowseTo(_fios_items[0]);

	EXPECT_EQ(FiosMakeSavegameName("new.SAV"), dir.path + "save/new.SAV");
	for (const char *name : {"", "../b", "/etc/passwd"}) EXPECT_FALSE(FiosDelete(name)) << name;
	_game_mode = GM_EDITOR;
	EXPECT_EQ(FiosMakeSavegameName("new.sav"), dir.path + "save/new.sav.scn");
}

TEST(FileLists, KnowTheScenariosOfTheContentService)
{
	const TempDirectory dir;
	_searchpaths[SP_PERSONAL_DIR] = dir.path;
	dir.Write("scenario/deep/map.scn", "abc");
	// The number may be hexadecimal: 0x10 is the 16 asked for below.
	dir.Write("scenario/deep/map.scn.id", "0x10\n");
	dir.Write("scenario/lost.scn.id", "17\n");
	ScanScenarios();
	EXPECT_TRUE(HasScenario(16));
	EXPECT_FALSE(HasScenario(17));
	Md5 checksum;
	checksum.Append("abc", 3);
	EXPECT_TRUE(HasScenario(checksum.Finish()));

	FiosGetScenarioList(DIALOG_LOAD_SCENARIO);
	EXPECT_EQ(Titles(), ".. (Parent directory)|deep/ (Directory)|map.scn|");
}

TEST(FileLists, ShowAllWorldsInArchives)
{
	const TempDirectory dir;
	_searchpaths[SP_PERSONAL_DIR] = dir.path;
	// Both archives use the same inner names, so only the archive tells the worlds apart. The
	// first one gets the id 21 and the title "Isle 1".
	for (const std::string which : {"1", "2"}) {
		dir.Write("scenario/" + which + ".tar",
			Tar({{"isle/map.scn", which}, {"isle/map.scn.id", "2" + which}, {"isle/map.scn.title", "Isle " + which}}));
		dir.Write("scenario/heightmap/" + which + ".tar", Tar({{"hills.png", which}}));
	}
	dir.Write("data/add_on.tar", Tar({{"sprites/1.png", "a picture"}}));
	// Archives have to be scanned first, or the scenarios inside them would not be found.
	TarScanner::DoScan();
	ScanScenarios();
	EXPECT_TRUE(HasScenario(21) && HasScenario(22));

	_savegame_sort_order = SORT_BY_NAME;
	FiosGetScenarioList(DIALOG_LOAD_SCENARIO);
	EXPECT_EQ(Titles(), ".. (Parent directory)|heightmap/ (Directory)|Isle 1|Isle 2|");
	size_t size = 0;
	// Entry 3 is "Isle 2", whose file holds the single character 2; the other archive would give a
	// 1.
	const FileHandle chosen = FioFOpenFile(*FiosBrowseTo(_fios_items[3]), "rb", NO_DIRECTORY, &size);
	ASSERT_NE(chosen, nullptr);
	EXPECT_EQ(std::fgetc(chosen.get()), '2');
	EXPECT_EQ(size, 1u);
	FiosGetHeightmapList(DIALOG_LOAD_HEIGHTMAP);
	EXPECT_EQ(Titles(), ".. (Parent directory)|hills.png|hills.png|");
}
