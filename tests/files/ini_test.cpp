/**
 * Ini files: what a player wrote stays, and every value comes back as it was.
 */
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>

#include <csignal>

#include "files/ini.h"
#include "support/temp_directory.h"

TEST(IniFile, KeepsWhatThePlayerWrote)
{
	const TempDirectory dir;
	const std::string text = "# mine\n\n[gui]\n; slow\nautosave = off\nautosave = twice\n\"my key\" = \"two words \"\n"
							 "\n[gui]\nother = 1\nalone = \n# end\n";
	const std::string path = dir.Write("a.cfg", text);

	IniFile ini;
	ASSERT_TRUE(ini.LoadFromDisk(path, NO_DIRECTORY));
	// The first of two equal keys counts, yet both lines are written back.
	EXPECT_EQ(ini.GetGroup("gui").GetItem("autosave")->value, "off");
	EXPECT_EQ(ini.GetGroup("gui").GetItem("my key")->value, "two words ");
	// A second [gui] stays a group of its own, and the lookup ends at the first one. Asking must
	// not add the item either, or the saved text would differ.
	EXPECT_EQ(ini.GetGroup("gui").GetItem("other"), nullptr);
	ASSERT_TRUE(ini.SaveToDisk(path));
	EXPECT_EQ(dir.Read("a.cfg"), text);

	struct stat info;
	ASSERT_EQ(stat(path.c_str(), &info), 0);
	EXPECT_EQ(info.st_mode & 0777, 0600u);
}

TEST(IniFile, ReadsLooseLines)
{
	const TempDirectory dir;
	// The line before the first group is dropped, and a group needs no closing bracket. Repeated
	// equals signs and the blanks around a value vanish, as does a lone quotation mark at its end.
	// The four items of "open" are a, quoted", and two with an empty name, of which the first is
	// found.
	const std::string path = dir.Write("a.cfg",
		"lost = 1\n[open\n \t\r\n  a\t== b c \r\nquoted\"=x\"\n=no name\n\"\"\n[]\nlong = " + std::string(5000, 'x') +
			"\nlast=\"\"");
	IniFile ini;
	ASSERT_TRUE(ini.LoadFromDisk(path, NO_DIRECTORY));
	ASSERT_EQ(ini.groups.size(), 2u);
	IniGroup &open = ini.GetGroup("open");
	EXPECT_EQ(open.items.size(), 4u);
	EXPECT_EQ(open.GetItem("a")->value, "b c");
	EXPECT_EQ(open.GetItem("quoted\"")->value, "x");
	EXPECT_EQ(open.GetItem("")->value, "no name");
	EXPECT_EQ(ini.GetGroup("").GetItem("long")->value->size(), 5000u);
	EXPECT_EQ(ini.GetGroup("").GetItem("last")->value, "");

	IniFile edited_elsewhere;
	// The three bytes in front are the UTF-8 byte order mark. If it were not skipped, the first
	// line would not start with a bracket and the group would be lost.
	edited_elsewhere.Parse("\xEF\xBB\xBF[gui]\r\nautosave = off\r\n");
	ASSERT_EQ(edited_elsewhere.groups.size(), 1u);
	EXPECT_EQ(edited_elsewhere.groups.front().name, "gui");
}

TEST(IniFile, BringsEveryKeyAndValueBack)
{
	const TempDirectory dir;
	const std::string path = dir.path + "a.cfg";
	const char *texts[] = {
		"=secret", "secret\"", "\"secret\"", "\"", "", " blank ", "tab\t", "a = b", "# no comment", "[x]"};

	IniFile ini;
	IniGroup &group = ini.GetGroup("g");
	for (const char *text : texts) {
		group.GetItem("v", false);
		group.items.push_back({.name = "value", .value = text});
		// Seven of the ten texts have no quotation mark and serve as names, too, which makes 17
		// items.
		if (std::string_view(text).find('"') == std::string_view::npos)
			group.items.push_back({.name = text, .value = "key"});
	}
	// Counted before the two items with line breaks are added, because saving leaves those out:
	// their second line would be read as an item of its own.
	const size_t count = group.items.size();
	group.items.push_back({.name = "several\nlines", .value = "gone"});
	group.items.push_back({.name = "several lines", .value = "[x]\ngone"});
	ASSERT_TRUE(ini.SaveToDisk(path));

	IniFile read;
	ASSERT_TRUE(read.LoadFromDisk(path, NO_DIRECTORY));
	ASSERT_EQ(read.groups.size(), 1u);
	ASSERT_EQ(read.groups.front().items.size(), count);
	auto expected = group.items.begin();
	for (const IniItem &item : read.groups.front().items) {
		EXPECT_EQ(item.name, expected->name);
		EXPECT_EQ(item.value, expected->value);
		++expected;
	}
}

TEST(IniFile, IsWrittenWhereALinkLeads)
{
	const TempDirectory dir;
	dir.Write("mine/there.cfg", "[old]\n");
	// A relative target counts from the directory of the link, so this one means mine/there.cfg.
	std::filesystem::create_symlink("there.cfg", dir.path + "mine/next.cfg");
	std::filesystem::create_symlink("mine/next.cfg", dir.path + "a.cfg");
	// The target does not exist yet; saving has to create it there.
	std::filesystem::create_symlink(dir.path + "mine/fresh.cfg", dir.path + "b.cfg");
	IniFile ini;
	ini.GetGroup("new");
	for (const char *link : {"a.cfg", "b.cfg"}) {
		ASSERT_TRUE(ini.SaveToDisk(dir.path + link));
		EXPECT_TRUE(std::filesystem::is_symlink(dir.path + link));
	}
	EXPECT_EQ(dir.Read("mine/there.cfg"), "\n[new]\n");
	EXPECT_EQ(dir.Read("mine/fresh.cfg"), "\n[new]\n");
}

TEST(IniFile, AFullDiskLeavesTheOldFile)
{
	const TempDirectory dir;
	const std::string path = dir.Write("a.cfg", "[old]\n");
	IniFile ini;
	ini.GetGroup("new").GetItem("long", true)->SetValue(std::string(100'000, 'x'));

	rlimit before;
	getrlimit(RLIMIT_FSIZE, &before);
	// Only the soft limit is lowered, so it can be raised again afterwards. The value alone has
	// 100,000 characters, so writing fails midway.
	const rlimit small = {16'384, before.rlim_max};
	// By default this signal ends the process; when it is ignored, the write reports an error
	// instead.
	const auto handler = std::signal(SIGXFSZ, SIG_IGN);
	setrlimit(RLIMIT_FSIZE, &small);
	const bool saved = ini.SaveToDisk(path);
	setrlimit(RLIMIT_FSIZE, &before);
	std::signal(SIGXFSZ, handler);

	EXPECT_FALSE(saved);
	EXPECT_EQ(dir.Read("a.cfg"), "[old]\n");
	EXPECT_FALSE(FileExists(path + ".new"));
}
