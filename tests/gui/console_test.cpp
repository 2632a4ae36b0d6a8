/**
 * What is typed on the console: words, aliases, scripts, passwords, and the window itself.
 */
#include <gtest/gtest.h>

#include "command/outside.h"
#include "files/fileio.h"
#include "files/fios.h"
#include "files/tar.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "grid/map.h"
#include "gui/console/command_line.h"
#include "gui/console/console_internal.h"
#include "gui/every_window.h"
#include "settings/client_settings.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "settings/switch_mode.h"
#include "support/robot.h"
#include "support/tar_archive.h"
#include "support/temp_directory.h"
#include "window/querystring.h"
#include "worldgen/genworld.h"
#include "worldgen/reset.h"

namespace {

/** A server's console, whose lines go to the terminal. */
class Console : public testing::Test {
protected:
	// Makes the console print to standard output, from which Exec reads it, and points both the
	// working directory's search path and the personal folder at the temporary folder, so commands
	// find just what a test has written there.
	void SetUp() override
	{
		IConsoleInit();
		_network_dedicated = true;
		// A date before each line would break the exact comparisons of output below.
		_settings_client.gui.show_date_in_logs = false;
		_searchpaths[SP_WORKING_DIR] = _personal_dir = this->folder.path;
	}

	// Runs one line and returns all that it has printed on standard output, line ends included.
	// Google Test can't nest captures of one stream, so a test must not hold its own capture of
	// standard output around this call. Standard error isn't part of the result.
	static std::string Exec(const std::string &line)
	{
		testing::internal::CaptureStdout();
		IConsoleCmdExec(line);
		return testing::internal::GetCapturedStdout();
	}

	TempDirectory folder;
};

// Brackets make empty words and blanks within words visible: a line with an empty pair of quotes
// gives "[]", which plain joining would lose.
std::string JoinWords(const std::string &line)
{
	std::string joined;
	for (const TypedWord &word : SplitCommandLine(line)) joined += "[" + word.text + "]";
	return joined;
}

void OpenConsole()
{
	// The commands run first, so that the window has lines to show when it opens.
	for (const char *line : {"help", "helpme", "help newgame"}) IConsoleCmdExec(line);
	IConsoleSwitch();
}

} // namespace

TRY_WINDOWS(Console, {"Console", OpenConsole, WCL_CONSOLE});

TEST_F(Console, SplitsLinesIntoWords)
{
	// Quotes keep blanks together and vanish, even in the middle of a word: a"b c"d becomes "ab
	// cd". A backslash is taken away before a quote but stays in "back\slash". Of the 21 words in
	// the fourth row, nineteen come out whole, the twentieth keeps only its first letter, and the
	// last is dropped.
	const struct {
		const char *line;
		const char *words;
	} cases[] = {
		{"  echo \"two words\"  third", "[echo][two words][third]"},
		{"a\"b c\"d e", "[ab cd][e]"},
		{"echo \\\"quoted\\\" \"\" back\\slash", "[echo][\"quoted\"][][back\\slash]"},
		{"1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16 17 18 19 twenty 21",
			"[1][2][3][4][5][6][7][8][9][10][11][12][13][14][15][16][17][18][19][t]"},
		{"   ", ""},
	};
	for (const auto &c : cases) EXPECT_EQ(JoinWords(c.line), c.words);
	// A word that is too long is cut, not refused: 2048 of the 5000 letters remain.
	EXPECT_EQ(SplitCommandLine(std::string(5000, 'x'))[0].text.size(), 2048u);
}

TEST_F(Console, RunsAliases)
{
	// As echo prints only its first argument, "and two" comes out whole only if %B is put in as a
	// single word.
	Exec("alias both \"echo %A; echo %B\"");
	EXPECT_EQ(Exec("both one \"and two\""), "one\nand two\n");
	EXPECT_EQ(Exec("both one"), "ERROR: too many or wrong amount of parameters passed to alias, aborting\n"
								"Usage of alias 'both': echo %A; echo %B\n");
	// Single quotes in an alias act as double quotes when it runs, so both blanks of 'a  b'
	// survive. %! puts in all parameters as one word, with a blank after each, hence the one at
	// the end of "one two ".
	Exec("alias both \"echo 'a  b'; echo %!\""); // anew
	EXPECT_EQ(Exec("both one two"), "a  b\none two \n");
	// %+ puts in the parameters as separate words, so echoc takes "one" as its text and "two"
	// isn't printed.
	Exec("alias both \"echoc 1 %+\"");
	EXPECT_EQ(Exec("both one two"), "one\n");
	// Only a # in the very first column starts a comment; after a blank it is looked up as a
	// command.
	EXPECT_EQ(Exec(" # no comment"), "ERROR: command not found\n");
	EXPECT_EQ(Exec("# a comment"), "");
	EXPECT_EQ(Exec("echo a\tb"), "ERROR: command contains malformed characters, aborting\n"
								 "ERROR: command was: 'echo a b'\n");
	// U+009B begins a control sequence in terminals, and with "2J" behind it would clear the
	// screen. It is replaced by a question mark, while the letter after it passes unchanged.
	EXPECT_EQ(Exec("echo \u009B2J\u00E4"), "?2J\u00E4\n") << "terminals obey some characters";
	EXPECT_EQ(Exec("echo"), "- Print back the first argument to the console. Usage: 'echo <arg>'\n");
	EXPECT_EQ(Exec("help set"), "ERROR: alias is of special type, please see its execution-line: 'setting %+'\n");
	EXPECT_EQ(Exec("help dir"), Exec("help ls"));
	EXPECT_EQ(Exec("info_cmd ls"), "command name: ls\ncommand proc: ConListFiles\n");
}

/** One line tells it, however many calls there were. */
TEST_F(Console, EndsCallsWithoutAnEnd)
{
	const std::string error = "ERROR: aliases or scripts call each other without an end, aborting\n";
	// Each alias runs the other twice, so the calls double with each level: ten levels down there
	// would be 1024. The abort therefore has to end all pending calls, not just the deepest one,
	// or the error would be printed again and again.
	Exec("alias a \"b; b\"");
	Exec("alias b \"a; a\"");
	EXPECT_EQ(Exec("a"), error);
	this->folder.Write("loop.scr", "exec loop.scr\nexec loop.scr\n");
	EXPECT_EQ(Exec("exec loop.scr"), error);
	// The abort must leave no count of calls behind, or this harmless line would fail too.
	EXPECT_EQ(Exec("echo again"), "again\n");
	// The aliases never arrive at a real command that could tell which word is a password, so the
	// argument is hidden.
	EXPECT_EQ(HidePasswords("a secret"), "a ********") << "who knows what becomes of it";
}

TEST_F(Console, RunsScripts)
{
	// The first line ends in CR LF, yet no CR may reach the output. The return keeps "echo three"
	// from running.
	this->folder.Write("scripts/three.scr", "echo one\r\n# nothing\nreturn\necho three\n");
	this->folder.Write("outer.scr", "exec scripts/three.scr\necho outer\n");
	EXPECT_EQ(Exec("exec scripts/three.scr"), "one\n");
	EXPECT_EQ(Exec("exec outer.scr"), "one\n") << "the end of a script ends the one that has called it";
	EXPECT_EQ(Exec("exec missing.scr"), "ERROR: script file not found\n");
	// The 0 asks for silence about a missing file.
	EXPECT_EQ(Exec("exec missing.scr 0"), "");
	// The file exists at this path, and so does the one in the next check: absolute paths and ".."
	// are refused for their form.
	EXPECT_EQ(Exec("exec \"" + this->folder.path + "outer.scr\""), "ERROR: script file not found\n");
	EXPECT_EQ(Exec("exec scripts/../outer.scr"), "ERROR: script file not found\n");

	this->folder.Write("add_on.tar", Tar({{"scripts/on_server.scr", "set rcon_password mine\n"}}));
	// Were the archive not registered, the script would be missing anyway and the next check would
	// prove nothing.
	ASSERT_TRUE(TarScanner().AddFile(this->folder.path + "add_on.tar"));
	EXPECT_EQ(Exec("exec scripts/on_server.scr"), "ERROR: script file not found\n") << "downloads give no orders";
}

TEST_F(Console, ListsSettingsByTheirNames)
{
	const std::string all = Exec("list_settings");
	// The line ends on both sides pin down a whole line. The next check looks for lines that have
	// a value but no name.
	EXPECT_NE(all.find("\nvehicle.max_trains = 500\n"), std::string::npos);
	EXPECT_EQ(all.find("\n = "), std::string::npos);
	EXPECT_EQ(Exec("list_settings max_trains"),
		"All settings with their current value:\nvehicle.max_trains = 500\nUse 'setting' command to change a value\n");
}

TEST_F(Console, NeverShowsPasswords)
{
	// The alias swaps its parameters, so the password comes first when typed: "enter x 1" runs
	// "join 1 x". Hiding has to follow the alias to find the right word.
	Exec("alias enter \"join %B %A\"");
	// Here the password stands in the alias itself. What is typed after "remote" can be shown, but
	// a listing of the alias can't show its body.
	Exec("alias remote \"rcon hidden %!\"");
	const struct {
		const char *line;
		const char *shown;
	} cases[] = {
		{"rcon \"my secret\" status", "rcon ******** status"},
		{"rcon a \"setting server_password b\"", "rcon ******** ********"},
		{"company_pw x", "company_pw ********"},
		{"company_password x", "company_password ********"},
		{"join 1 x", "join 1 ********"},
		{"enter x 1", "enter ******** 1"},
		{"setting network.rcon_password x", "setting network.rcon_password ********"},
		{"set default_company_pass x", "set default_company_pass ********"},
		{"server_pw x", "server_pw ********"},
		{"setting server_name x", "setting server_name x"},
		{"remote status", "remote status"},
		{"alias r \"echo; rcon x %!\"", "alias r ********"},
	};
	for (const auto &c : cases) EXPECT_EQ(HidePasswords(c.line), c.shown);

	EXPECT_EQ(Exec("list_aliases remote"), "remote => ********\n");
	EXPECT_EQ(Exec("server_pw x\t"), "ERROR: command contains malformed characters, aborting\n"
									 "ERROR: command was: 'server_pw ******** '\n");
	testing::internal::CaptureStderr();
	// At this level the console logs the lines it runs to standard error. Finding "Executing
	// cmdline" first proves that there is a log in which the password could have appeared.
	_debug_console_level = 9;
	Exec("server_pw hush");
	_debug_console_level = 0;
	const std::string log = testing::internal::GetCapturedStderr();
	EXPECT_NE(log.find("Executing cmdline"), std::string::npos);
	EXPECT_EQ(log.find("hush"), std::string::npos) << log;
	// Hiding changes only what is shown; the setting receives the real word.
	EXPECT_EQ(_settings_client.network.server_password, "hush");
	_settings_client.network.server_password.clear();
}

TEST_F(Console, WritesOnlyIntoTheFoldersOfTheGame)
{
	Exec("script log.txt");
	Exec("echo \"a line\"");
	// While a log is open, the command closes it whatever name it is given, so other.txt isn't
	// started. The closing message still goes into log.txt.
	EXPECT_EQ(Exec("script other.txt"), "file output complete\n");
	EXPECT_EQ(this->folder.Read("log.txt"), "a line\nfile output complete\n");
	EXPECT_EQ(Exec("script ../log.txt"), "ERROR: could not open file\n");
	EXPECT_EQ(Exec("save ../game"), "Saving map...\nSaving map failed\n");
	EXPECT_EQ(Exec("screenshot ../picture"), "ERROR: screenshots need a plain file name\n");
}

TEST_F(Console, ListsAndRemovesSavegames)
{
	this->folder.Write("first.sav", "");
	this->folder.Write("old/second.sav", "");
	FiosGetSavegameList(DIALOG_LOAD_GAME);
	FiosBrowseTo({.type = FIOS_TYPE_DIRECT, .name = this->folder.path});

	// The numbers of this list serve as names in later commands: "cd 1" enters old/. Names also
	// work without their ending, as "first" does for first.sav.
	EXPECT_EQ(Exec("ls"), "0) .. (Parent directory)\n1) old/ (Directory)\n2) first.sav\n");
	EXPECT_EQ(Exec("cd first"), "first: Not a directory.\n");
	EXPECT_EQ(Exec("load old"), "old: Not a savegame.\n");
	EXPECT_EQ(Exec("rm old"), "old: Failed to delete file\n");
	EXPECT_EQ(Exec("cd 1"), "");
	EXPECT_EQ(Exec("pwd"), this->folder.path + "old/\n");
	EXPECT_EQ(Exec("rm second"), "");
	// The removed file must be gone from the list as well as from the disk.
	EXPECT_EQ(Exec("load second"), "second: No such file or directory.\n");
	EXPECT_EQ(Exec("cd .."), "");
	// This only requests a switch of the game mode, so the empty file is never read here. The
	// request is withdrawn at the end, as it would otherwise outlast the test.
	EXPECT_EQ(Exec("load first"), "");
	EXPECT_EQ(RequestedSwitch().mode, SWITCH_LOAD_GAME);
	EXPECT_EQ(RequestedSwitch().file.name, this->folder.path + "first.sav");
	RequestSwitch({});
}

/** The player opens it with its key, types, and looks for old lines. */
TEST(ConsoleWindow, IsTypedInto)
{
	Robot::Play([](Robot &robot) {
		robot.Key(WKC_BACKQUOTE);
		const Window *w = FindWindowById(WCL_CONSOLE, 0);
		ASSERT_NE(w, nullptr);
		EXPECT_EQ(w->width, 640);
		EXPECT_EQ(w->height, 160);
		const auto enter = [&robot](const char *text) {
			robot.Type(text);
			robot.Key(WKC_RETURN);
		};

		enter("setting quick_goto on");
		EXPECT_TRUE(_settings_client.gui.quick_goto);
		enter("setting quick_goto off");
		EXPECT_FALSE(_settings_client.gui.quick_goto);
		enter("   ");
		// The blank line isn't remembered, so the first press brings back "setting quick_goto off"
		// and the second "setting quick_goto on". If it were, the second press would stop at "off"
		// and the check would fail.
		robot.Key(WKC_UP);
		robot.Key(WKC_UP);
		robot.Key(WKC_RETURN);
		EXPECT_TRUE(_settings_client.gui.quick_goto);

		/* Who has no keyboard clicks, and types "ls". */
		constexpr int OSK_ENTER = 3;
		constexpr int OSK_L = 11 + 34;
		constexpr int OSK_S = 11 + 27;
		robot.Click({300, 100});
		robot.Click(WCL_OSK, 0, OSK_L);
		robot.Click(WCL_OSK, 0, OSK_S);
		robot.Click(WCL_OSK, 0, OSK_ENTER);
		// That "ls" comes back from the history shows that the keyboard's own Enter key has run
		// the line.
		robot.Key(WKC_UP);
		Robot::KeepPicture("ConsoleKeyboard");
		EXPECT_EQ(static_cast<const QueryStringBaseWindow *>(w)->text_buffer.text, "ls");
		FindWindowById(WCL_OSK, 0)->Close();

		// Waits for a new picture and copies the rows 30 to 139 of the screen, which leaves out
		// the lower end of the console with the typed text. The copy is needed because later
		// frames draw over the same memory, and the cast relies on 32 bits per pixel.
		const auto look = [&robot] {
			robot.Wait();
			const auto *pixels = static_cast<const uint32_t *>(_screen.dst);
			return std::vector(pixels + 30 * _screen.pitch, pixels + 140 * _screen.pitch);
		};
		const std::vector<uint32_t> newest = look();
		// Stands for an arrow key held down, which scrolls during the next wait. It must be set
		// back to 0 afterwards, or the console would go on scrolling.
		_dirkeys = DIRKEY_UP;
		const std::vector<uint32_t> older = look();
		_dirkeys = DIRKEY_DOWN;
		EXPECT_EQ(look(), newest);
		_dirkeys = 0;
		EXPECT_NE(older, newest);

		robot.Key(WKC_CTRL | WKC_RETURN);
		EXPECT_EQ(w->height, 468);
		robot.Key(WKC_BACKQUOTE);
		EXPECT_EQ(FindWindowById(WCL_CONSOLE, 0), nullptr);

		robot.Key(WKC_BACKQUOTE);
		// Closing has kept the "ls" brought back above, so without this key the next line would
		// read "lspart".
		robot.Key(WKC_CTRL | 'U'); // it still knows what was typed
		enter("part");
		// The change of mode takes effect in a later frame, not within the command. It also closes
		// the console, which is why the key is pressed again below.
		robot.Wait(3);
		EXPECT_EQ(_game_mode, GM_MENU);
		// Map sizes are given as powers of two: 6 makes a map 2^6 = 64 tiles wide.
		_settings_newgame.game_creation.map_x = 6;
		robot.Key(WKC_BACKQUOTE);
		enter("newgame 77");
		robot.Wait(3);
		EXPECT_EQ(_game_mode, GM_NORMAL);
		EXPECT_EQ(MapSizeX(), 64u);
		EXPECT_EQ(_settings_game.game_creation.generation_seed, 77u);
	});
}
