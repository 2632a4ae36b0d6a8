/**
 * Sets of pictures and sounds: which descriptions are taken, and which set is chosen.
 */
#include <gtest/gtest.h>

#include "files/ini.h"
#include "files/tar.h"
#include "gfx/base_media.h"
#include "support/tar_archive.h"
#include "support/temp_directory.h"

namespace {

/** A sound set with one file; `changes` are pairs of what stands there and what stands there instead. */
std::string Describe(
	const std::string &name, std::initializer_list<std::pair<std::string_view, std::string_view>> changes = {})
{
	// The sum is the MD5 of "abc", which SetUp() writes to a.cat. Text after its 32 digits does no
	// harm.
	std::string text = "[metadata]\nname = " + name + "\nshortname = " + name +
					   "\nversion = 1\ndescription = Sounds\n[files]\nsamples = a.cat\n[md5s]\n"
					   "a.cat = 900150983cd24fb0d6963f7d28e17f72 and more\n[origin]\ndefault = nowhere\n";
	// Each change affects the first match in the text as changed so far, so giving a.cat twice
	// reaches the file name and then its sum. When the new name still contains the old one, as
	// ../a.cat does, the second change needs the line break to find the sum. What is to be
	// replaced must occur, or replace() throws.
	for (const auto &[from, to] : changes) text.replace(text.find(from), from.size(), to);
	return text;
}

class Sets : public testing::Test {
protected:
	void SetUp() override
	{
		// Descriptions and files are looked for in data/ below this path, which is new for each
		// test.
		_searchpaths[SP_BINARY_DIR] = this->dir.path;
		this->dir.Write("data/a.cat", "abc");
		this->dir.Write("data/bad.cat", "abcd");
	}
	TempDirectory dir;
};

} // namespace

TEST_F(Sets, ThatSayTooLittleAreLeftOut)
{
	// An empty file name counts as present and valid. A missing or damaged file only lowers the
	// counts, while a missing key, a sum of 31 digits or a path that leads out of the directory
	// makes the description refused.
	const struct {
		std::string text;
		size_t present;
		size_t valid;
		bool taken;
	} cases[] = {
		{Describe("good"), 1, 1, true},
		{Describe("none", {{"samples = a.cat", "samples ="}}), 1, 1, true},
		{Describe("gone", {{"a.cat", "b.cat"}, {"a.cat", "b.cat"}}), 0, 0, true},
		{Describe("torn", {{"a.cat", "bad.cat"}, {"\na.cat", "\nbad.cat"}}), 1, 0, true},
		{Describe("many", {{"version", "versions"}}), 0, 0, false},
		{Describe("sums", {{"72 and more", "7"}}), 0, 0, false},
		{Describe("else", {{"samples", "sample"}}), 0, 0, false},
		{Describe("away", {{"a.cat", "../a.cat"}, {"\na.cat", "\n../a.cat"}}), 0, 0, false},
		{Describe("root", {{"a.cat", "/a.cat"}, {"\na.cat", "\n/a.cat"}}), 0, 0, false},
	};
	for (const auto &c : cases) {
		this->dir.Write("data/test.qbs", c.text);
		IniFile ini;
		ini.LoadFromDisk("test.qbs");
		SoundsSet set;
		EXPECT_EQ(set.FillSetDetails(ini, "", "test.qbs"), c.taken) << c.text;
		// A refused set may be half filled, so its counts are not compared.
		if (!c.taken) continue;
		EXPECT_EQ(set.files_present, c.present) << c.text;
		EXPECT_EQ(set.files_valid, c.valid) << c.text;
	}
}

TEST_F(Sets, TheBestCompleteOneIsChosen)
{
	// The highest version does not help this set, because it calls itself a fallback.
	this->dir.Write("data/1.qbs", Describe("last", {{"version = 1", "version = 9\nfallback = yes"}}));
	// Its file is looked for beside the description, in data/2/, where there is none.
	this->dir.Write("data/2/2.qbs", Describe("lost"));
	this->dir.Write("data/3.qbs", Describe("torn", {{"a.cat", "bad.cat"}, {"\na.cat", "\nbad.cat"}}));
	this->dir.Write("data/4.qbs", Describe("good"));
	this->dir.Write("data/5.qbs", Describe("good", {{"version = 1", "version = 2"}}));
	BaseSounds::FindSets();

	// These are last, torn and good; the newer good replaces the older, and lost is not counted
	// while its file is missing.
	EXPECT_EQ(BaseSounds::GetNumSets(), 3);
	ASSERT_TRUE(BaseSounds::SetSet(""));
	EXPECT_EQ(BaseSounds::GetUsedSet()->name, "good");
	EXPECT_EQ(BaseSounds::GetUsedSet()->version, 2u);
	EXPECT_EQ(BaseSounds::GetSet(BaseSounds::GetIndexOfUsedSet()), BaseSounds::GetUsedSet());
	// The short name is packed with its first letter in the lowest byte.
	EXPECT_TRUE(BaseSounds::HasSet('g' | 'o' << 8 | 'o' << 16 | 'd' << 24, &BaseSounds::GetUsedSet()->files[0].hash));
	EXPECT_FALSE(BaseSounds::HasSet('l' | 'o' << 8 | 's' << 16 | 't' << 24));

	EXPECT_FALSE(BaseSounds::SetSet("no such set"));
	EXPECT_TRUE(BaseSounds::SetSet("lost"));
	EXPECT_EQ(BaseSounds::GetNumSets(), 4) << "the one in use can be chosen, too";
	std::string list;
	BaseSounds::GetSetsList(list);
	EXPECT_NE(list.find("              lost: Sounds (unuseable: 1 missing file)\n"), std::string::npos) << list;
	EXPECT_NE(list.find("              torn: Sounds (1 corrupt file)\n"), std::string::npos) << list;
}

/** Also when only their files are called alike, and not their descriptions. */
TEST_F(Sets, InArchivesHaveTheFilesBesideThem)
{
	this->dir.Write("data/1.tar", Tar({{"set/one.qbs", Describe("one")}, {"set/a.cat", "abc"}}));
	// The sum is that of "abcd", so this set is valid only with the a.cat of its own archive,
	// although the first archive has the same inner path.
	this->dir.Write("data/2.tar",
		Tar({{"set/two.qbs",
				 Describe("two", {{"900150983cd24fb0d6963f7d28e17f72", "e2fc714c4727ee9395f324cd2e7f331f"}})},
			{"set/a.cat", "abcd"}}));
	this->dir.Write("data/3.tar", Tar({{"set/a.cat", "not theirs"}}));
	// This archive has no a.cat; the one that SetUp() put into data/ completes the set.
	this->dir.Write("data/4.tar", Tar({{"outside.qbs", Describe("outside")}}));
	TarScanner::DoScan();
	BaseSounds::FindSets();
	for (const char *name : {"one", "two", "outside"}) {
		ASSERT_TRUE(BaseSounds::SetSet(name));
		EXPECT_TRUE(BaseSounds::GetUsedSet()->IsValid()) << name;
	}
}
