/** The catalogues: every fault in them is told with file and line, and numbers come out as promised. */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "catalogue/sounds.h"
#include "catalogue/sprites.h"
#include "catalogue/texts.h"
#include "tools/catalogue/texts.h"

using namespace catalogue;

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
	TextCatalogue texts = ReadTexts(
		"TXT_FREE  | auto | | \n"
		"TXT_HEAD  | auto | | \n"
		"TXT_TAKEN | 0x0B63 | | \n"
		"TXT_LAST  | after TXT_NEXT | | \n"
		"TXT_NEXT  | after TXT_HEAD | | \n"
		"TXT_RUN   | 0x8000+256 | | \n"
		"TXT_MADE  | made 0x70E5 | | \n");
	EXPECT_EQ(texts.Find("TXT_FREE")->number, 0x0B62);
	EXPECT_EQ(texts.Find("TXT_HEAD")->number, 0x0B64) << "three in a row don't fit before the taken number";
	EXPECT_EQ(texts.Find("TXT_LAST")->number, 0x0B66);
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
	static_assert(TXT_CARGO_COAL == 0x0006 && TXT_ENGINE_MODEL_NAME == 0x8000 && SPR_FONT_NORMAL == 2);
	static_assert(TXT_RAIL_STATION_PICKER_BUTTON_7 == TXT_RAIL_STATION_PICKER_BUTTON_1 + 6);
	static_assert(std::size(SOUND_SOURCES) == 73 && SOUND_SOURCES[SND_FACTORY_MACHINES].entry == 3);
}
