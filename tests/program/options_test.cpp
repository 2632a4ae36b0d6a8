/**
 * The command line.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <vector>

#include "base/log.h"
#include "program/options.h"
#include "settings/switch_mode.h"
#include "support/run_program.h"

namespace {

constexpr char USAGE[] = "  -x                  = Do not automatically save to config file on exit\n";

struct Case {
	const char *arguments;
	int status;
	const char *output;
};

constexpr Case CASES[] = {
	{"-h", 0, USAGE},
	{"-q", 0, USAGE},
	{"-?", 0, USAGE},
	{"word", 0, USAGE},
	{"-t", 0, USAGE},
	{"-t -x", 0, USAGE},
	{"-i3", 1, "Error: Valid value for '-i' is 0, 1 or 2\n"},
	{"-i 12", 1, "Error: Valid value for '-i' is 0, 1 or 2\n"},
	{"-i", 1, "Error: Valid value for '-i' is 0, 1 or 2\n"},
	{"-r 640", 0, "Invalid resolution '640'\n"},
	{"-d 1,sl=0,foo=3,net=2", 0, "Unknown debug level 'foo=3'\n"},
	{"-b none", 1, "Error: Failed to select requested blitter 'none'; does it exist?\n"},
	{"-v none", 1, "Error: No such video driver: none\n"},
	{"-I none", 1, "Error: Failed to select requested graphics set 'none'\n"},
	{"-S none", 1, "Error: Failed to select requested sounds set 'none'\n"},
	{"-M none", 1, "Error: Failed to select requested music set 'none'\n"},
	{"-d desync=1 -t 1999 -g", 0, "\nDATE _date: 730120\n"}, // 1 January
	{"-n host:1#16", 1, "Error: Invalid company number '16'\n"},
};

/** Options as the program gets them. */
std::optional<Options> Parse(std::vector<std::string> words)
{
	words.insert(words.begin(), "quarvex");
	std::vector<char *> argv;
	for (std::string &word : words) argv.push_back(word.data());
	return ParseOptions(static_cast<int>(argv.size()), argv.data());
}

} // namespace

TEST(CommandLine, DoesWhatItsUsageLinesSay)
{
	for (const Case &test : CASES) {
		const ProgramRun run = RunProgram(std::string(HEADLESS) + "-v null:ticks=1 " + test.arguments);
		EXPECT_EQ(run.status, test.status) << test.arguments;
		EXPECT_NE(run.output.find(test.output), std::string::npos) << test.arguments << ":\n" << run.output;
	}
}

/** Whoever has made a set that was downloaded gives the terminal no orders. */
TEST(CommandLine, ListsSetsWithoutControlCodes)
{
	const std::string data = std::string(getenv("HOME")) + "/data/";
	std::filesystem::create_directory(data);
	std::ofstream(data + "made.qbs")
		<< "[metadata]\nname = Made\33[2J\nshortname = MADE\nversion = 1\ndescription = x\n"
		   "[files]\nsamples =\n[md5s]\n[origin]\n";
	const ProgramRun run = RunProgram("-h");
	EXPECT_NE(run.output.find("Made?[2J"), std::string::npos) << run.output;
}

TEST(CommandLine, SeedsTheNewWorld)
{
	const std::string log = std::string(getenv("HOME")) + "/save/autosave/commands-out.log";
	for (const char *arguments : {"-g -G 5", "-G5 -g"}) {
		RunProgram(std::string(HEADLESS) + "-v null:ticks=1 -d desync=1 " + arguments);
		EXPECT_EQ(system(("grep -q 'new_map: 00000005' " + Quoted(log)).c_str()), 0) << arguments;
	}
}

TEST(CommandLine, IsReadWordByWord)
{
	std::optional<Options> options = Parse({"-t1950", "-ex", "-G-5", "-r", "100x30", "-", "-d", "-n", "[::1]:77#3"});
	ASSERT_TRUE(options);
	EXPECT_EQ(options->startyear, 1950);
	EXPECT_EQ(RequestedSwitch().mode, SWITCH_EDITOR);
	EXPECT_FALSE(options->save_config);
	EXPECT_EQ(options->generation_seed, static_cast<uint32_t>(-5));
	EXPECT_EQ(options->resolution, (Dimension{100, 64}));
	EXPECT_EQ(options->join_host, "[::1]");
	EXPECT_EQ(options->join_port, 77);
	EXPECT_EQ(options->join_as, 2);

	EXPECT_EQ(Parse({"-n", ":99"})->join_host, "localhost");
	options = Parse({"-D", "example.org:1234", "-g", "save/my.sav", "-n", "host#255"});
	ASSERT_TRUE(options);
	EXPECT_EQ(options->videodriver, "dedicated");
	EXPECT_EQ(options->dedicated_host, "example.org");
	EXPECT_EQ(options->dedicated_port, 1234);
	EXPECT_EQ(_debug_net_level, 6);
	EXPECT_EQ(RequestedSwitch().mode, SWITCH_LOAD_GAME);
	EXPECT_EQ(RequestedSwitch().file.name, "save/my.sav");
	EXPECT_EQ(RequestedSwitch().file.title, "my.sav") << "servers tell it";
	EXPECT_EQ(RequestedSwitch().file.mode, SL_LOAD);
	EXPECT_EQ(options->join_port, 3979);
	EXPECT_EQ(options->join_as, COMPANY_SPECTATOR);
}

TEST(CommandLine, HidesPasswords)
{
	char program[] = "quarvex";
	char option[] = "-p";
	char secret[] = "secret";
	char company[] = "-Pother";
	char *argv[] = {program, option, secret, company};
	const std::optional<Options> options = ParseOptions(4, argv);
	ASSERT_TRUE(options);
	EXPECT_EQ(options->join_server_password, "secret");
	EXPECT_EQ(options->join_company_password, "other");
	EXPECT_STREQ(secret, "******");
	EXPECT_STREQ(company, "-P*****");
}
