/** Language packs: which one is chosen, and that a broken one changes nothing. */
#include <gtest/gtest.h>
#include <sys/stat.h>

#include <algorithm>
#include <cstdlib>

#include "catalogue/texts/cargo.h"
#include "support/test_language.h"
#include "text/strings_func.h"

// Packs are added step by step, so that the same locale gets a better match once there is one:
// "de_DE" takes the Austrian pack until the German one is written.
TEST(Language, TheBestPackIsChosen)
{
	const LanguageFolder folder;
	const auto write = [&](const char *name, const char *locale) {
		folder.Write(name, folder.Pack(std::string("language : ") + name + "\nnative name : x\nlocale : " + locale));
	};
	const auto choose = [&](const char *locale, const char *configured) {
		setenv("LANGUAGE", locale, 1);
		// Set anew each time, or the choice of the call before would count as the player's.
		_dynlang.current_file = configured;
		InitializeLanguagePacks({&folder.folder, 1});
		return _dynlang.current_file;
	};
	write("austrian.lng", "de_AT");
	write("british.lng", "en_GB");
	write("finnish.lng", "fi_FI");
	folder.Write("junk.lng", "LANG, but nothing else");
	ASSERT_EQ(mkfifo((folder.folder + "/endless.lng").c_str(), 0600), 0); // whoever opens it waits forever
	EXPECT_EQ(choose("de_DE.UTF-8", ""), "austrian.lng") << "the language without the country";
	write("german.lng", "de_DE");
	EXPECT_EQ(choose("de_DE.UTF-8", ""), "german.lng");
	// No pack has this language, so English is taken.
	EXPECT_EQ(choose("pt_BR", ""), "british.lng");
	EXPECT_EQ(choose("de_DE", "finnish.lng"), "finnish.lng") << "the player's choice wins";
	// Austrian, British, Finnish and German; neither the junk nor the pipe is listed.
	EXPECT_EQ(_dynlang.entries.size(), 4u);

	// The first folder comes twice and adds its four packs once; the English folder adds the
	// fifth.
	const std::string folders[] = {folder.folder, folder.english_folder, folder.folder};
	InitializeLanguagePacks(folders);
	EXPECT_EQ(_dynlang.entries.size(), 5u) << "a file name counts once";
}

TEST(Language, BrokenPacksAreRefused)
{
	const LanguageFolder folder;
	// A known text is loaded first, to show after each refusal that the old language is still in
	// use.
	folder.Speak("TXT_CARGO_COAL : Lumps");
	const std::string good = folder.Pack("language : x\nnative name : x\nlocale : xx_XX");

	std::string other_version = good, empty = good.substr(0, LANGUAGE_PACK_HEADER_SIZE);
	other_version[LPO_VERSION]++;
	// In order: nothing at all, a piece of 183 bytes, a header that promises texts which don't
	// follow, a pack that lacks its last byte, another version, and one beyond the largest size.
	for (const std::string &bytes : {std::string(), good.substr(0, 183), empty, good.substr(0, good.size() - 1),
			 other_version, good + std::string(LANGUAGE_PACK_MAX_SIZE, ' ')}) {
		folder.Write("test.lng", bytes);
		EXPECT_FALSE(ReadLanguagePack(0)) << bytes.size();
		EXPECT_EQ(GetString(TXT_CARGO_COAL), "Lumps");
	}

	/* A pack without any text is one. */
	std::fill_n(empty.begin() + LPO_STRING_COUNTS, 2 * TEXT_TABS, '\0');
	folder.Write("test.lng", empty);
	// The same header was refused above; with all its counts at zero it is a whole pack, and the
	// text that was "Lumps" is now empty.
	EXPECT_TRUE(ReadLanguagePack(0));
	EXPECT_EQ(GetString(TXT_CARGO_COAL), "");
}

TEST(Language, AllItsLettersAreKnown)
{
	const LanguageFolder folder;
	const std::set<char32_t> english = GetLanguageCharacters();
	folder.Speak("genders : m f\ncases : dative\n"
				 "TXT_CARGO_COAL[dative] : {IS f}ä\n"
				 "TXT_CARGO_COAL : {IS f}ö\n"
				 "TXT_TIMETABLE_DAYS : {GENDER 0 \"ü\" \"ß\"}{COMMA} {PLURAL 0 \"č\" \"ř\"}ů\n");
	std::set<char32_t> expected = english;
	// One letter for each place where a text can hide it: a case, the plain text, both genders,
	// both plural forms and what follows them.
	expected.insert({U'ä', U'ö', U'ü', U'ß', U'č', U'ř', U'ů'});
	EXPECT_EQ(GetLanguageCharacters(), expected);
	EXPECT_TRUE(
		english.contains(0xE2B4) && english.contains(U'£') && !english.contains('\n') && !english.contains(0xE026));
}
