/** The catalogues: every fault in them is told with file and line, and numbers come out as promised. */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "catalogue/sounds.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/cargo.h"
#include "catalogue/texts/engine.h"
#include "catalogue/texts/rail.h"
#include "tools/catalogue/headers.h"
#include "tools/catalogue/pack.h"

using namespace catalogue;

// The stream is a temporary and closes at the end of its statement, so the content is on disk
// before the path is used. A second file of the same name replaces the first.
static std::string WriteFile(const std::string &name, const std::string &content)
{
	std::string path = testing::TempDir() + name;
	std::ofstream(path) << content;
	return path;
}

static TextCatalogue ReadTexts(const std::string &rows)
{
	return TextCatalogue(WriteFile("texts.txt", "name | number | parameters | shown\n" + rows));
}

TEST(Catalogue, TextsGetTheirNumbers)
{
	// Rows may refer to later ones: TXT_A_LAST follows TXT_A_NEXT, which follows TXT_A_HEAD, and
	// the three need numbers in a row. At 0x0B80 there is room for one text before the taken
	// 0x0B81, so TXT_A_FREE gets it and the chain goes to 0x0B82, 0x0B83 and 0x0B84.
	TextCatalogue texts = ReadTexts("TXT_A_FREE | auto | | \n"
									"TXT_A_HEAD | auto | | \n"
									"TXT_TAKEN  | 0x0B81 | | \n"
									"TXT_A_LAST | after TXT_A_NEXT | | \n"
									"TXT_A_NEXT | after TXT_A_HEAD | | \n"
									"TXT_A_LATE | auto | | \n"
									"TXT_B_FREE | auto | | \n"
									"TXT_RUN    | 0x8000+256 | | \n"
									"TXT_MADE   | made 0x70E5 | | \n");
	EXPECT_EQ(texts.Find("TXT_A_FREE")->number, 0x0B80);
	EXPECT_EQ(texts.Find("TXT_A_HEAD")->number, 0x0B82) << "three in a row don't fit before the taken number";
	EXPECT_EQ(texts.Find("TXT_A_LAST")->number, 0x0B84);
	EXPECT_EQ(texts.Find("TXT_A_LATE")->number, 0x0B85);
	// Texts with another beginning don't continue at 0x0B86 but start at 0x0BA0, so that new texts
	// of the first group don't move them.
	EXPECT_EQ(texts.Find("TXT_B_FREE")->number, 0x0BA0) << "the others have room for more";
	EXPECT_EQ(texts.Find("TXT_RUN")->count, 256);
	EXPECT_TRUE(texts.Find("TXT_MADE")->made);
	EXPECT_EQ(texts.Find("TXT_OTHER"), nullptr);
}

TEST(Catalogue, FaultsAreToldWithFileAndLine)
{
	struct {
		const char *rows, *fault;
	} cases[] = {
		{"TXT_A | 0x0010 | | \nTXT_B | 0x000F+2 | | ", "texts.txt:3: error: TXT_B has the same number as TXT_A"},
		{"TXT_A | auto | | \nTXT_A | auto | | ", "texts.txt:3: error: TXT_A is there twice"},
		{"TXT_A | after TXT_B | | ", "texts.txt:2: error: there is no text TXT_B"},
		{"TXT_A | after TXT_B | | \nTXT_B | after TXT_A | | ", "texts follow each other in a ring"},
		{"TXT_A | 0x70E5 | | ", "texts.txt:2: error: TXT_A lies where the game looks for no text of a language"},
		{"TXT_A | 0x12G4 | | ", "texts.txt:2: error: '0x12G4' is not a number"},
		{"TXT_A | auto", "texts.txt:2: error: 2 cells in a table of 4 columns"},
	};
	// Reading must throw a SourceError that contains the expected words. An exception of another
	// type isn't caught here and fails the test as well.
	for (const auto &c : cases) {
		try {
			ReadTexts(c.rows);
			ADD_FAILURE() << "no fault in " << c.rows;
		} catch (const SourceError &error) {
			EXPECT_NE(std::string(error.what()).find(c.fault), std::string::npos) << error.what();
		}
	}
}

TEST(Catalogue, ConstantsAreMade)
{
	// These are checked by the compiler, so a wrong constant stops the build before any test runs.
	// Buttons 1 to 7 must have numbers in a row, because code may add to the first.
	static_assert(TXT_CARGO_COAL == 0x0006 && TXT_ENGINE_MODEL_NAME == 0x8000 && SPR_FONT_NORMAL == 2);
	static_assert(TXT_RAIL_STATION_PICKER_BUTTON_7 == TXT_RAIL_STATION_PICKER_BUTTON_1 + 6);
	static_assert(std::size(SOUND_SOURCES) == 73 && SOUND_SOURCES[SND_FACTORY_MACHINES].entry == 3);
}

TEST(Catalogue, BuildingsShowPicturesThatExist)
{
	// SPR_HUT has two pictures, so SPR_HUT+1 is the last that exists and SPR_HUT+2 the first that
	// doesn't.
	WriteFile("sprites.txt", "first | count | name\n 1 | 1 | SPR_GROUND\n 2 | 2 | SPR_HUT\n");
	const std::string pit = " | SPR_GROUND | SPR_HUT | 4 | 0\n";
	// The site gets a row for each of its three stages, so that the faults expected below come
	// from the houses alone.
	WriteFile("building_sites.txt",
		"site | stage | ground | building | height | moving\npit | 0" + pit + "pit | 1" + pit + "pit | 2" + pit);
	const struct {
		const char *row, *fault;
	} cases[] = {
		{"0 | pit | SPR_GROUND | SPR_HUT+1 | 9 | - | 0", nullptr},
		{"0 | pit | SPR_GROUND | SPR_HUT+2 | 9 | - | 0", "houses.txt:2: error: there is no picture SPR_HUT+2"},
		{"0 | pit | SPR_SAND | SPR_HUT | 9 | - | 0", "there is no picture SPR_SAND"},
		{"0 | hole | SPR_GROUND | SPR_HUT | 9 | - | 0", "there is no site hole"},
		{"1 | pit | SPR_GROUND | SPR_HUT | 9 | - | 0", "tiles are numbered without a gap, this is 0"},
	};
	for (const auto &c : cases) {
		WriteFile("houses.txt", std::string("tile | site | ground | building | height | colours | moving\n") + c.row);
		try {
			const std::string table = MakeHouseTables(testing::TempDir());
			EXPECT_EQ(c.fault, nullptr);
			// The generated table keeps the names of the pictures instead of their numbers, and
			// the "-" for no colours becomes a 0.
			EXPECT_NE(table.find("{SPR_GROUND, SPR_HUT+1, 0, 9, 0}"), std::string::npos) << table;
		} catch (const SourceError &error) {
			ASSERT_NE(c.fault, nullptr) << error.what();
			EXPECT_NE(std::string(error.what()).find(c.fault), std::string::npos) << error.what();
		}
	}
}

TEST(Catalogue, WordingsKeepTheSpaceBeforeWhatFollowsThem)
{
	// One space after the colon separates and is dropped, the one at the end belongs to the text.
	EXPECT_EQ(LanguageFile(WriteFile("test.txt", "TXT_LIST : Carries: ")).wordings.at(0).text, "Carries: ");
}

TEST(Catalogue, TranslationsCannotBreakTheGame)
{
	const TextCatalogue texts = ReadTexts("TXT_TONS | auto | 0 tons, 1 cargo (text) | \nTXT_MADE | made 0x70E5 | | ");
	const std::string head = "language : x\nnative name : x\nlocale : xx\ngenders : m f\ncases : dative\n";
	const LanguageFile english(WriteFile("english.txt", head + "TXT_TONS : {COMMA} {STRING}"));
	const struct {
		const char *line, *fault;
	} cases[] = {
		{"TXT_TONS : {STRING}", "test.txt:6: error: parameter 0 is for {COMMA}, not for {STRING}"},
		{"TXT_TONS : {COMMA}{STRING}{NUM}", "{NUM} reads parameter 2, which English doesn't show"},
		{"TXT_TONS : {PLURAL 0 \"one\"}", "{PLURAL} needs 2 forms"},
		{"TXT_TONS : {GENDER 1 \"der\"}", "{GENDER} needs 2 forms"},
		{"TXT_TONS : {CASE genitive}", "the language has no case 'genitive'"},
		{"TXT_TONS : {COMA}", "there is no code {COMA}"},
		{"TXT_TONS : {COMMA", "a brace has no end"},
		{"TXT_TONS[dative] : x", "TXT_TONS has a form for a case, but no usual one"},
		{"TXT_OTHER : x", "there is no text TXT_OTHER to word"},
		{"TXT_MADE : x", "there is no text TXT_MADE to word"},
	};
	for (const auto &c : cases) {
		try {
			MakeLanguagePack(texts, english, LanguageFile(WriteFile("test.txt", head + c.line)));
			ADD_FAILURE() << "no fault in " << c.line;
		} catch (const SourceError &error) {
			EXPECT_NE(std::string(error.what()).find(c.fault), std::string::npos) << error.what();
		}
	}
	// A translation may leave a parameter out if it says so: ARG_INDEX moves on to parameter 1,
	// and there {STRING} is right.
	EXPECT_NO_THROW(MakeLanguagePack(
		texts, english, LanguageFile(WriteFile("test.txt", head + "TXT_TONS : {ARG_INDEX 1}{STRING}"))));
}

TEST(Catalogue, EnglishShowsWhatCodeSets)
{
	const std::string head = "language : x\nnative name : x\nlocale : xx\n";
	const struct {
		const char *parameters, *wording, *fault;
	} cases[] = {
		{"0 town, 1 name, old or new (raw text), 2 to 3 numbers", "{TOWN_NAME}{RAW_STRING}{NUM}{NUM}", nullptr},
		{"0 cargo, 1 amount, 2 town (not shown)", "{CARGO}", nullptr},
		{"", "{NUM}", "{NUM} reads parameter 0, which texts.txt doesn't list"},
		{"0 cargo", "{CARGO}", "{CARGO} reads parameter 1, which texts.txt doesn't list"},
		{"0 name (raw text)", "{NUM}", "parameter 0 is a raw text, for {RAW_STRING}, not for {NUM}"},
		{"0 name", "{RAW_STRING}", "parameter 0 is no raw text, so it isn't for {RAW_STRING}"},
		{"0 town, 1 year", "{TOWN_NAME}", "parameter '1 year' isn't shown"},
		{"0 town, 0 year", "{TOWN_NAME}", "texts.txt:2: error: parameter 0 stands at the wrong place"},
	};
	for (const auto &c : cases) {
		const TextCatalogue texts = ReadTexts("TXT_A | auto | " + std::string(c.parameters) + " | ");
		const LanguageFile english(WriteFile("english.txt", head + "TXT_A : " + c.wording));
		try {
			// English is passed as the translation too, so what can fail is its agreement with the
			// list of parameters.
			MakeLanguagePack(texts, english, english);
			EXPECT_EQ(c.fault, nullptr) << c.wording;
		} catch (const SourceError &error) {
			ASSERT_NE(c.fault, nullptr) << error.what();
			EXPECT_NE(std::string(error.what()).find(c.fault), std::string::npos) << error.what();
		}
	}
}
