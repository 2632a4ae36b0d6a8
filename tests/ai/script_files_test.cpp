/**
 * The files that scripts are made of: their encodings, and which of them a script may require.
 */
#include <gtest/gtest.h>

#include "support/script_line.h"
#include "support/temp_directory.h"

namespace {

using namespace std::string_literals;

/** Each character of a text as two bytes. */
std::string Utf16(std::u16string_view text, bool big_endian)
{
	// The byte order mark comes first, in the same order as the characters after it.
	std::string bytes = big_endian ? "\xFE\xFF" : "\xFF\xFE";
	for (const char16_t c : text) {
		const char pair[] = {static_cast<char>(c), static_cast<char>(c >> 8)};
		// The flag serves as an index: pair[0] is the low byte and pair[1] the high one. U+017E
		// becomes 01 7E in big-endian order and 7E 01 otherwise. Appending single characters also
		// keeps zero bytes.
		bytes += pair[big_endian];
		bytes += pair[!big_endian];
	}
	return bytes;
}

TEST(ScriptFiles, KeepEveryLetterInEveryEncoding)
{
	const TempDirectory folder;
	// The train lies beyond U+FFFF and takes two UTF-16 units, which must be joined into one
	// character.
	const std::pair<std::string, const char *> cases[] = {
		{"text <- \"\u017E\u20AC\"", "\u017E\u20AC"},
		{"\xEF\xBB\xBFtext <- \"\u017E\u20AC\"", "\u017E\u20AC"},
		{Utf16(u"text <- \"\u017E\u20AC\U0001F682\"", false), "\u017E\u20AC\U0001F682"},
		{Utf16(u"text <- \"\u017E\u20AC\U0001F682\"", true), "\u017E\u20AC\U0001F682"},
		{"", "none"},
	};
	for (const auto &[bytes, text] : cases) {
		ScriptLine script(COMPANY_FIRST);
		// The slot exists beforehand, so an empty file shows as "none" and not as a missing index.
		script.Run("text <- \"none\"; return 0");
		EXPECT_TRUE(script.engine.LoadScript(folder.Write("main.nut", bytes)));
		EXPECT_EQ(script.Run("text").answer, text);
	}

	// Among these are a mark cut short, half of a surrogate pair and an odd number of bytes. "1/7"
	// is line and column: the = in "local = 3" is the seventh character.
	const std::pair<std::string, const char *> broken[] = {
		{"\xEF\xBB", "I/O error"},
		{"\xEF\xBB??", "Unrecognized encoding"},
		{"\xFA\xFA...", "Couldn't read bytecode"},
		{Utf16(u"//\n//\xD800", false), "broken character in line 2"},
		{Utf16(u"//", false) + 'x', "broken character in line 1"},
		{"local = 3", "1/7: "},
	};
	for (const auto &[bytes, reason] : broken) {
		ScriptLine script(COMPANY_FIRST);
		EXPECT_FALSE(script.engine.LoadScript(folder.Write("main.nut", bytes))) << reason;
		// The line itself does nothing; it is run to get at what was printed while loading.
		const std::string told = script.Run("0").printed;
		EXPECT_NE(told.find(folder.path + "main.nut"), std::string::npos) << told;
		EXPECT_NE(told.find(reason), std::string::npos) << told;
	}
}

TEST(ScriptFiles, RequireOthersOfTheirFolderOnly)
{
	const TempDirectory folder;
	folder.Write("secret.nut", "found <- true");
	// The name mine2 begins like mine, so comparing the beginnings of paths would not be enough to
	// keep it out.
	folder.Write("mine2/secret.nut", "found <- true");
	// The path is relative to the file that requires it. Going up from parts is allowed, because
	// it stays inside mine.
	folder.Write("mine/parts/one.nut", "require(\"../two.nut\")");
	folder.Write("mine/two.nut", "parts <- 2");
	// Five names fail in turn, and each failure is caught and counted. Had a secret file run,
	// found would be true.
	const std::string main = folder.Write("mine/main.nut",
		"found <- false; require(\"parts/one.nut\"); tries <- 0\n"
		"foreach (name in [\"../secret.nut\", \"../mine2/secret.nut\", \"parts/../../secret.nut\", \"" +
			folder.path + "secret.nut\", \"missing.nut\"]) try require(name) catch (e) tries++");
	ScriptLine script(COMPANY_FIRST);
	EXPECT_TRUE(script.engine.LoadScript(main));
	EXPECT_EQ(script.Run("parts + \" \" + tries + \" \" + found").answer, "2 5 false");
}

TEST(ScriptFiles, AreCompiledOnceHoweverOftenTheyAreRequired)
{
	const TempDirectory folder;
	folder.Write("part.nut", "runs++");
	const std::string main = folder.Write("main.nut", "runs <- 0\nfunction again() { require(\"part.nut\") }\nagain()");
	ScriptLine script(COMPANY_FIRST);
	EXPECT_TRUE(script.engine.LoadScript(main));
	// The file changes after its first run. The two further calls still add 1 each, 1 + 2 = 3;
	// reading it again would give 100.
	folder.Write("part.nut", "runs = 100");
	EXPECT_EQ(script.Run("again(), again(), runs").answer, "3");
}

} // namespace
