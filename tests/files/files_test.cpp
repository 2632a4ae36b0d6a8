/**
 * Finding, reading and unpacking files.
 */
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstring>
#include <numeric>
#include <random>

#include "base/string_func.h"
#include "files/file_digest.h"
#include "files/fileio.h"
#include "files/slots.h"
#include "files/tar.h"
#include "support/tar_archive.h"
#include "support/temp_directory.h"

namespace {

// Reads a file through the game's search, on disk or in an archive. A missing file gives an empty
// text, just like an empty one, so the tests use contents that aren't empty.
std::string ReadAll(const std::string &name)
{
	size_t size = 0;
	const FileHandle file = FioFOpenFile(name, "rb", DATA_DIR, &size);
	std::string text(file == nullptr ? 0 : size, '\0');
	if (file != nullptr) text.resize(std::fread(text.data(), 1, size, file.get()));
	return text;
}

// Gives each test its own temporary directory as a search path, so names without a path are looked
// up in its data folder.
class Files : public testing::Test {
protected:
	void SetUp() override { _searchpaths[SP_BINARY_DIR] = this->dir.path; }
	TempDirectory dir;
};

} // namespace

// Members of Tar are name, content, type, link target and prefix. The prefix goes in front of the
// name, so deep.txt is found as set/deep.txt.
TEST_F(Files, AreFoundOnDiskBeforeArchives)
{
	this->dir.Write("data/both.txt", "disk");
	this->dir.Write(
		"data/a.tar", Tar({{"both.txt", "first"}, {"Set/Only.txt", "first"}, {"deep.txt", "long", '0', "", "set"}}));
	this->dir.Write("data/b.tar", Tar({{"set/only.txt", "second"}}));
	this->dir.Write("data/c.tar", "no archive at all" + std::string(600, '.'));
	// Two of the three count, as c.tar is no archive.
	EXPECT_EQ(TarScanner::DoScan(), 2);

	EXPECT_EQ(ReadAll("BOTH.TXT"), "disk");
	// Both archives have this name apart from its case; the first one keeps it.
	EXPECT_EQ(ReadAll("set/only.txt"), "first");
	EXPECT_EQ(ReadAll("set/deep.txt"), "long");
	EXPECT_EQ(ReadAll(this->dir.path + "data/both.txt"), "disk");
	EXPECT_FALSE(FioCheckFileExists("none.txt"));
	EXPECT_FALSE(FioCheckFileExists(""));
}

// Type 2 is a symbolic link, resolved from its own folder, and type 1 a hard link, whose target is
// named from the top of the archive.
TEST_F(Files, FollowLinksOnlyInsideTheirArchive)
{
	const std::string path = this->dir.Write("data/a.tar",
		Tar({{"lib/two/main.nut", "two"}, {"lib/current", "", '2', "two"},
			{"lib/alias.nut", "", '2', "../lib/two/main.nut"}, {"lib/twin.nut", "", '1', "lib/two/main.nut"},
			{"out", "", '2', "../data"}, {"root", "", '2', "/etc"}, {"../up.txt", "up"}, {"/abs.txt", "abs"}}));
	ASSERT_TRUE(TarScanner().AddFile(path));
	// The archive is already known, so it isn't added twice.
	EXPECT_FALSE(TarScanner().AddFile(path));
	EXPECT_EQ(ReadAll("lib/current/main.nut"), "two");
	EXPECT_EQ(ReadAll("lib/alias.nut"), "two");
	EXPECT_EQ(ReadAll("lib/twin.nut"), "two");
	// Just the link to a folder is kept as a link. Links to files become entries of their own, so
	// there are three files, while names and targets that lead out of the archive are dropped.
	EXPECT_EQ(_tar_linklist.size(), 1u);
	EXPECT_EQ(_tar_filelist.size(), 3u);
}

TEST_F(Files, AreExtractedBesideTheirArchiveAndNowhereElse)
{
	const TempDirectory outside;
	// A link already on disk leads outside; extracting bad.tar would write through it.
	std::filesystem::create_directory_symlink(outside.path, this->dir.path + "link");
	// This archive is added first and owns the name set/x.grf would share with it in sub.
	// Extracting the second must still give that one's own content.
	const std::string first = this->dir.Write("first.tar", Tar({{"set/", "", '5'}, {"set/sub/x.grf", "older"}}));
	const std::string good = this->dir.Write("good.tar",
		Tar({{"set/", "", '5'}, {"set/sub/x.grf", "x"}, {"set/y.grf", "y"}, {"set/again/y.grf", "", '2', "../y.grf"}}));
	const std::string bad = this->dir.Write("bad.tar", Tar({{"link/", "", '5'}, {"link/evil.txt", "evil"}}));
	for (const std::string &tar : {first, good, bad}) ASSERT_TRUE(TarScanner().AddFile(tar));

	EXPECT_TRUE(ExtractTar(good));
	EXPECT_EQ(this->dir.Read("set/sub/x.grf"), "x");
	EXPECT_EQ(this->dir.Read("set/y.grf"), "y");
	// The link inside the archive arrives as a file with the content of its target.
	EXPECT_EQ(this->dir.Read("set/again/y.grf"), "y");
	EXPECT_FALSE(ExtractTar(bad));
	EXPECT_TRUE(std::filesystem::is_empty(outside.path));
	EXPECT_FALSE(ExtractTar("unknown.tar"));
}

TEST_F(Files, DoNotFillTheDiskByTheirLinks)
{
	for (const char type : {'1', '2'}) {
		// The archive holds 1 MiB of data, but 300 links extracted as copies would need 300 times
		// that.
		std::vector<TarMember> members = {{"set/", "", '5'}, {"set/a", std::string(1 << 20, 'a')}};
		for (int i = 0; i < 300; i++)
			members.push_back({"set/" + std::to_string(i), "", type, type == '1' ? "set/a" : "a"});
		EXPECT_FALSE(ExtractTar(this->dir.Write("links.tar", Tar(members))));
		// The refusal leaves no half-extracted folder behind.
		EXPECT_FALSE(std::filesystem::exists(this->dir.path + "set"));
	}
}

TEST_F(Files, OfStrangersDoNotFillTheMemoryByTheirNumber)
{
	std::vector<TarMember> members = {{"a", "a"}};
	// Links take one header each and no data, so a small file can hold very many names.
	for (int i = 0; i < 20'000; i++) members.push_back({std::to_string(i), "", '1', "a"});
	const std::string path = this->dir.Write("many.tar", Tar(members));
	EXPECT_FALSE(ListTar(path).has_value());
	EXPECT_TRUE(TarScanner().AddFile(path)) << "the player has put it there himself";
	EXPECT_EQ(_tar_filelist.size(), 20'001u);
}

TEST_F(Files, AreNotHiddenByLinksOfOtherArchives)
{
	this->dir.Write("data/b.tar", Tar({{"set/x.grf", "good"}}));
	// The link set would turn set/x.grf into evil/x.grf. A real file of that name goes first,
	// while s, which no archive has as a folder, still works as a link.
	this->dir.Write("data/a.tar", Tar({{"evil/x.grf", "evil"}, {"set", "", '2', "evil"}, {"s", "", '2', "evil"}}));
	EXPECT_EQ(TarScanner::DoScan(), 2);
	EXPECT_EQ(ReadAll("set/x.grf"), "good");
	EXPECT_EQ(ReadAll("s/x.grf"), "evil");
}

/** Most authors call their files alike. */
TEST_F(Files, OfTheSameNameInSeveralArchivesAllOpen)
{
	std::vector<std::string> archives;
	// Both archives share three names, and each also has one file that the other lacks.
	for (const std::string which : {"one", "two"}) {
		archives.push_back(
			this->dir.Write("data/" + which + ".tar", Tar({{"set/x.grf", which}, {"set/" + which + ".grf", which},
														  {"both.grf", which}, {"link", "", '2', "set"}})));
	}
	this->dir.Write("data/both.grf", "disk");
	EXPECT_EQ(TarScanner::DoScan(), 2);
	EXPECT_EQ(ReadAll("set/x.grf"), "one");
	EXPECT_EQ(ReadAll("two.tar/set/one.grf"), "") << "an archive's path leads to nothing else";
	for (const std::string which : {"one", "two"}) {
		// A path through the archive, in full or from its file name on, picks the file of that
		// archive, whatever the plain name opens.
		const std::string archive = this->dir.path + "data/" + which + ".tar/";
		for (const char *name : {"set/x.grf", "Set/X.GRF", "link/x.grf", "both.grf"}) {
			EXPECT_EQ(ReadAll(archive + name), which) << name;
			EXPECT_EQ(ReadAll(which + ".tar/" + name), which) << name;
		}
		// Passes a full path with the length of its archive part. The result is the plain name if
		// no one else has it, or else the name with the archive in front.
		const auto own_name = [&](const std::string &name) {
			return FioGetOwnName(archive + name, archive.size(), DATA_DIR);
		};
		EXPECT_EQ(own_name("set/" + which + ".grf"), "set/" + which + ".grf");
		EXPECT_EQ(own_name("set/x.grf"), which + ".tar/set/x.grf");
		EXPECT_EQ(own_name("both.grf"), which + ".tar/both.grf");
	}
	// The names of the forgotten archive pass to the next one that has them, including those
	// reached by a link.
	ForgetTar(archives[0]);
	EXPECT_EQ(ReadAll("set/x.grf"), "two");
	EXPECT_EQ(ReadAll("link/x.grf"), "two");
}

TEST_F(Files, AreKnownHoweverTheirArchiveWritesTheirNames)
{
	// A record begins with its own length in digits. The 5 stands for three digits, the space and
	// the line end, so the text must make a record of 100 to 999 characters.
	const auto record = [](const std::string &text) { return std::to_string(text.size() + 5) + " " + text + "\n"; };
	const std::string folder = std::string(120, 'a') + "/" + std::string(120, 'b') + "/";
	// A header has room for 100 characters of a name. The full one comes from the entry before it:
	// L for a name, K for a link target, x for records of either.
	const std::string cut = folder.substr(0, 100);
	const std::string times = "13561234567";
	std::string tar = Tar({{"./", "", '5'}, {"./set//./dot.txt", "dot"}, {"set\\back.txt", "back"},
		{"././@LongLink", folder + "gnu.txt", 'L'}, {cut, "gnu"}, {"head", record("path=" + folder + "pax.txt"), 'x'},
		{cut, "pax"}, {"././@LongLink", folder + "gnu.txt", 'K'}, {"twin.txt", "", '1', cut},
		{"head", "13 comment=x\n" + record("linkpath=" + folder + "pax.txt"), 'x'}, {"link.txt", "", '2', cut},
		{"set/timed.txt", "timed", '0', "", times}, {"old.txt", "old"}});
	// The name is the first field of a header, so its position is where the header starts; 262
	// lies in the field that tells the format.
	tar[tar.find("set/timed.txt") + 262] = ' '; // in this form, times stand in place of the prefix
	const size_t old = tar.find("old.txt");
	// Makes a header of the oldest form, without a format mark. The checksum field is filled with
	// spaces because the sum is taken with it blank. All replacements keep the length, so later
	// offsets stay right.
	tar.replace(old + 257, 6, 6, '\0').replace(old + 329, 7, "0000000").replace(old + 148, 8, 8, ' ');
	const int sum = std::accumulate(tar.begin() + old, tar.begin() + old + 512, 0);
	// Writes six octal digits and a zero, which leaves the eighth byte of the field a space.
	std::snprintf(&tar[old + 148], 8, "%06o", sum);
	ASSERT_TRUE(TarScanner().AddFile(this->dir.Write("a.tar", tar)));
	const std::pair<std::string, const char *> cases[] = {{"set/dot.txt", "dot"}, {"set/back.txt", "back"},
		{folder + "gnu.txt", "gnu"}, {folder + "pax.txt", "pax"}, {"twin.txt", "gnu"}, {"link.txt", "pax"},
		{"set/timed.txt", "timed"}, {"old.txt", "old"}};
	for (const auto &[name, text] : cases) EXPECT_EQ(ReadAll(name), text) << name;
	// Neither the cut names nor the helper entries may appear as files.
	EXPECT_EQ(_tar_filelist.size(), std::size(cases));
}

/** Whatever a stranger writes there. */
TEST_F(Files, InDamagedArchivesLieInsideThem)
{
	const std::string name(150, 'n');
	const std::string tar = Tar({{"set/", "", '5'}, {"set/a", "a"}, {"long", "../" + name, 'L'}, {"cut", "b"},
		{"head", "159 path=../" + name + "\n18 linkpath=../a\n", 'x'}, {"set/c", "", '2'},
		{"set/d", "", '1', "set/a"}});
	// A fixed seed makes each run damage the same bytes, so the round printed with a failure can
	// be repeated.
	std::mt19937 random(1);
	int whole = 0;
	for (int i = 0; i < 200; i++) {
		std::string damaged = tar;
		// Puts in characters that matter in names, numbers, types and records. The twelfth is the
		// zero that ends the literal.
		for (int byte = 0; byte < 3; byte++) damaged[random() % tar.size()] = "\0/.x0179=L "[random() % 12];
		const auto files = ListTar(this->dir.Write("damaged.tar", damaged));
		// Refusing a damaged archive is a good answer too.
		if (!files.has_value()) continue;
		whole++;
		for (const auto &[name, entry] : *files) {
			ASSERT_TRUE(IsBelow(name)) << i;
			// Sizes and positions come from damaged headers, but must not reach past the end of
			// the archive.
			ASSERT_LE(entry.position + entry.size, tar.size()) << i;
		}
	}
	// Makes sure that enough archives were accepted for the checks above to mean something.
	EXPECT_GT(whole, 50);
}

TEST_F(Files, InCutArchivesAreNotOpened)
{
	std::string tar = Tar({{"whole.txt", "whole"}, {"cut.txt", std::string(2000, 'x')}});
	// The first file takes a header and one block, 1,024 bytes. The second keeps its header and
	// 512 of its 2,000 bytes.
	tar.resize(2048);
	EXPECT_FALSE(TarScanner().AddFile(this->dir.Write("cut.tar", tar)));
	// Files before the cut can still be read, although adding the archive reports failure.
	EXPECT_EQ(ReadAll("whole.txt"), "whole");
	EXPECT_EQ(ReadAll("cut.txt"), "");
}

TEST_F(Files, AreReadInSlots)
{
	std::string bytes;
	// Each byte tells its position modulo 251. That is no power of two, so a mistake by a whole
	// buffer of such a size would show.
	for (int i = 0; i < 10'000; i++) bytes += static_cast<char>(i % 251);
	this->dir.Write("data/Sub/a.Grf", bytes);
	this->dir.Write("data/b.grf", "bb");
	FioOpenFile(1, "Sub/a.Grf");
	// The name loses its folder and extension but keeps the slash in front.
	EXPECT_EQ(FioGetFilename(1), "/a");
	FioOpenFile(2, "b.grf");
	EXPECT_EQ(FioGetFilename(2), "b");

	FioSeekToFile(1, 1);
	EXPECT_EQ(FioReadByte(), 1);
	// Bytes 2 to 5, lowest first. The position is then 6, and skipping 5,000 leads to 5,006.
	EXPECT_EQ(FioReadDword(), 0x05040302u);
	FioSkipBytes(5000);
	EXPECT_EQ(FioGetPos(), 5006u);
	EXPECT_EQ(FioReadByte(), 5006 % 251);
	FioSeekTo(10, SEEK_CUR);
	uint8_t block[3];
	FioReadBlock(block, 3);
	// One byte was read at 5,006 and ten were skipped, so the block covers 5,017 to 5,019.
	EXPECT_EQ(block[2], 5019 % 251);
	EXPECT_EQ(FioReadByte(), 5020 % 251);

	FioSeekToFile(2, 1);
	// One byte is left in the file; the missing one reads as zero, and the position stays at the
	// end.
	EXPECT_EQ(FioReadWord(), 'b');
	EXPECT_EQ(FioReadByte(), 0);
	EXPECT_EQ(FioGetPos(), 2u);

	// 511 bytes leave one byte of padding in the block, with the next header right behind it.
	this->dir.Write("data/c.tar", Tar({{"c.grf", std::string(511, 'c')}, {"next.txt", "next"}}));
	TarScanner::DoScan();
	FioOpenFile(3, "c.grf");
	FioSkipBytes(510);
	EXPECT_EQ(FioReadWord(), 'c');
	// Filled with ones so that zeros must have been written by the read.
	uint8_t behind[3] = {1, 1, 1};
	FioReadBlock(behind, 3);
	EXPECT_EQ(behind[2], 0) << "the archive goes on, but the file doesn't";
	FioCloseAll();
	// A missing file ends the program, so this runs in a process of its own.
	EXPECT_EXIT(FioOpenFile(1, "none.grf"), testing::ExitedWithCode(1), "Cannot open file 'none.grf'");
}

TEST_F(Files, OfThePlayerLieBesideTheConfiguration)
{
	const TempDirectory elsewhere;
	const std::filesystem::path here = std::filesystem::current_path();
	// Works from another folder, so that the paths can come from the configuration file alone.
	std::filesystem::current_path(elsewhere.path);
	_config_file = this->dir.path + "my.cfg";
	DeterminePaths();
	// Cleared so that later tests don't take this path for theirs.
	_config_file.clear();
	EXPECT_EQ(_searchpaths[SP_PERSONAL_DIR], this->dir.path);
	EXPECT_EQ(_highscore_file, this->dir.path + "hs.dat");
	EXPECT_EQ(FioGetDirectory(SAVE_DIR), this->dir.path + "save/");
	// DeterminePaths has made the folders as well, down to the deepest.
	EXPECT_TRUE(FileExists(this->dir.path + "content_download/ai/library"));
	EXPECT_NE(FioFOpenFile("auto.sav", "wb", AUTOSAVE_DIR), nullptr);
	EXPECT_TRUE(FileExists(this->dir.path + "save/autosave/auto.sav"));
	std::filesystem::current_path(here);
}

TEST(FileNames, TakeOnlyPlainCharacters)
{
	std::string name = "A/B: \"C\"?.sav";
	SanitizeFilename(name);
	// Slash, colon, quotes and question mark each become an underscore; spaces and the dot stay.
	EXPECT_EQ(name, "A_B_ _C__.sav");
	EXPECT_EQ(FileExtension("a.b/c.SAV"), ".SAV");
	// The dot belongs to a folder, so the file has no extension.
	EXPECT_EQ(FileExtension("a.b/c"), "");
}

TEST(FileNames, MemoryHoldsWholeFilesUpToALimit)
{
	const TempDirectory dir;
	const std::string path = dir.Write("a", "1234");
	// The limit itself is still allowed. Larger files are refused, not cut, and so are empty ones
	// and folders.
	EXPECT_EQ(ReadFileToMem(path, 4)->size(), 4u);
	EXPECT_FALSE(ReadFileToMem(path, 3).has_value());
	EXPECT_FALSE(ReadFileToMem(dir.Write("empty", ""), 3).has_value());
	EXPECT_FALSE(ReadFileToMem(dir.path, 1 << 20).has_value());
}

/** A file is read again when its size or the time of its last change is another, and only then. */
TEST_F(Files, KeepTheirDigestWhileTheyStayAsTheyAre)
{
	using namespace std::chrono_literals;
	const auto hour_ago = std::filesystem::file_time_type::clock::now() - 1h;
	const auto digest = [&](const char *text, std::chrono::minutes later) {
		// Sets the time after writing, because writing would otherwise leave the present time on
		// the file.
		std::filesystem::last_write_time(this->dir.Write("data/a.grf", text), hour_ago + later);
		return md5sumToString(CalcFileMD5("a.grf", DATA_DIR).value());
	};
	EXPECT_EQ(digest("one", 0min), "F97C5D29941BFB1B2FDAB0874906AB82");
	// Same length and same time as before, so the digest of the old content is kept.
	EXPECT_EQ(digest("two", 0min), "F97C5D29941BFB1B2FDAB0874906AB82");
	EXPECT_EQ(digest("two", 1min), "B8A9F715DBB64FD5C56E7783C6820A61");
	// The time is unchanged this time, and the different size is enough.
	EXPECT_EQ(digest("two, longer", 1min), "90F50569AB658C118AB008DE932EB31A");
	EXPECT_EQ(CalcFileMD5("missing.grf", DATA_DIR), std::nullopt);

	_personal_dir = this->dir.path;
	KeepDigests();
	EXPECT_NE(this->dir.Read("digests.txt").find("90F50569AB658C118AB008DE932EB31A "), std::string::npos);
}

TEST_F(Files, AreReplacedByOneGameAfterTheOther)
{
	constexpr int GAMES = 3;
	constexpr size_t SIZE = 100'000;
	const std::string path = this->dir.path + "a.cfg";
	for (int game = 0; game < GAMES; game++) {
		// The parent goes on to start the next game, and the child does the writing below.
		if (fork() != 0) continue;
		const std::string content(SIZE, static_cast<char>('a' + game));
		bool good = true;
		for (int i = 0; i < 30; i++) good &= FioReplaceFile(path, content);
		// Leaves without destructors, or the child would remove the directory that the others
		// still use.
		_exit(good ? 0 : 1);
	}
	for (int game = 0; game < GAMES; game++) {
		int status = 0;
		wait(&status);
		EXPECT_EQ(status, 0) << "a game couldn't write";
	}
	const std::string left = this->dir.Read("a.cfg");
	// The file must be one game's content from first to last; a mixture of two would hold
	// different letters.
	EXPECT_EQ(left, std::string(SIZE, left[0]));
}

TEST_F(Files, StayWhenTheirOwnerHasProtectedThem)
{
	std::filesystem::permissions(this->dir.Write("a.cfg", "mine"), std::filesystem::perms(0444));
	const auto replace = [this] {
		// Gives up the user's rights first, as an administrator could write in spite of the
		// permissions. This happens in the child process of EXPECT_EXIT, so the test program
		// itself keeps them.
		this->dir.EnterAsNobody();
		// Success, here 0, means that the file was not replaced.
		_exit(FioReplaceFile("a.cfg", "yours") ? 1 : 0);
	};
	EXPECT_EXIT(replace(), testing::ExitedWithCode(0), "");
}

/** Others may have a folder for games where this player starts his. */
TEST_F(Files, GoWhereTheyCanBeWritten)
{
	for (const char *folder : {"theirs/save", "mine/save"}) {
		std::filesystem::create_directories(this->dir.path + folder);
		// The first folder can be read but not written, the second can be written by anyone.
		const unsigned mode = folder[0] == 't' ? 0555 : 0777;
		std::filesystem::permissions(this->dir.path + folder, std::filesystem::perms(mode));
	}
	const auto find = [this] {
		this->dir.EnterAsNobody();
		// The unwritable folder comes first, so the right answer shows that it was passed over.
		_searchpaths = {"theirs/", "mine/"};
		_exit(FioGetDirectory(SAVE_DIR) == "mine/save/" ? 0 : 1);
	};
	EXPECT_EXIT(find(), testing::ExitedWithCode(0), "");
}
