/** Texts of add-ons: what players read, in their language and with the values of callbacks. */
#include <gtest/gtest.h>

#include "catalogue/texts/common.h"
#include "catalogue/texts/engine.h"
#include "catalogue/texts/newgrf.h"
#include "catalogue/texts/townname.h"
#include "newgrf/storage.h"
#include "newgrf/texts.h"
#include "newgrf/townnames.h"
#include "newgrf/vehicles.h"
#include "saveload/check.h"
#include "settings/game_settings.h"
#include "support/add_on_game.h"
#include "text/addon_texts.h"
#include "text/strings_func.h"
#include "town/townname.h"
#include "town/townname_generators.h"
#include "vehicle/engine.h"

namespace {

// The first letter is in the lowest byte, which makes 0x54534554 of "TEST".
constexpr uint32_t TEST_ID = 'T' | 'E' << 8 | 'S' << 16 | 'T' << 24;
constexpr uint8_t ENGLISH = 1, GERMAN = 2, SPANISH = 4;

// Goes through the file's mapping first, because an add-on's number for a train need not be the
// EngineID.
std::string GetEngineName(uint16_t train)
{
	const EngineID engine = GetNewEngineID(GetFileByGRFID(TEST_ID), VEH_TRAIN, train);
	return GetString(Engine::Get(engine)->info.name_text);
}

std::string GetText(uint16_t number) { return GetString(GetGRFStringID(TEST_ID, number)); }

} // namespace

TEST(AddOnTexts, NameEnginesInThePlayersLanguage)
{
	const AddOnGame game;
	for (const char *version : {"8", "6"}) {
		// The list of files is global. Without this the second version would be loaded beside the
		// first.
		_grfconfig.clear();
		// The two words name trains 116 and 117 in turn. The text 0x0074 has the number 116 as
		// well, and must not be taken for the engine's name.
		game.Use("add_on TEST \"Names\" version " + std::string(version) +
				 "\nname train 116: english \"Swift\" \"Wagon\", german \"Segler\" \"Wagen\""
				 "\nname train 0: german \"Alte Dame\""
				 "\ntext 0x0074: english \"Not the name of engine 116\"");
		game.Load();
		// The language is still English, in which the file has no name for train 0, so that of the
		// game remains.
		const std::string built_in = GetEngineName(0);
		EXPECT_EQ(built_in, GetString(TXT_ENGINE_MODEL_NAME));
		EXPECT_EQ(GetEngineName(116), "Swift") << version;
		SetCurrentGrfLangID(GERMAN);
		EXPECT_EQ(GetEngineName(116), "Segler") << version;
		EXPECT_EQ(GetEngineName(117), "Wagen") << version;
		EXPECT_EQ(GetEngineName(0), "Alte Dame") << version;
		// Nothing is given in Spanish, and the English word is expected rather than the German
		// one.
		SetCurrentGrfLangID(SPANISH);
		EXPECT_EQ(GetEngineName(117), "Wagon") << version;
		SetCurrentGrfLangID(ENGLISH);
	}
}

/* Numbers belong to a file, unless all share the engines of the game. */
TEST(AddOnTexts, ReachTheEnginesOfTheirFile)
{
	const AddOnGame game;
	for (const char *grfid : {"TEST", "OTHR"}) {
		game.Use("add_on " + std::string(grfid) + " \"Names\"\nname train 0: any \"Old\"\nname train 300: any \"New\"");
	}
	for (const bool dynamic : {true, false}) {
		_settings_game.vehicle.dynamic_engines = dynamic;
		// Engines that were assigned under the other setting must not be carried into this round.
		_engine_mngr.ResetToDefaultMapping();
		game.Load();
		for (const uint16_t train : {0, 300}) {
			const EngineID first = GetNewEngineID(_grf_files[0].get(), VEH_TRAIN, train);
			const EngineID second = GetNewEngineID(_grf_files[1].get(), VEH_TRAIN, train);
			ASSERT_TRUE(Engine::IsValidID(first) && Engine::IsValidID(second));
			// With dynamic engines each file has an engine of its own for the number, without them
			// both reach the same one.
			EXPECT_EQ(first != second, dynamic) << train;
		}
		EXPECT_NO_THROW(CheckLoadedEngines()) << "a savegame of it can be loaded";
	}
}

TEST(AddOnTexts, ShowTheValuesOfCallbacks)
{
	// As words of 16 bits the values are 0xFFFE, 0xFFFF, 100, 3, 15 and 0. So {dword} takes the
	// first two as -2, two {drop} lead to 100, and {rotate} brings the fourth, 3, to the front. As
	// money, 0x00030064 is 3 * 65536 + 100 = 196,708.
	const struct {
		const char *text;
		const char *shown; ///< with the values -2, 0x00030064 and 15
	} cases[] = {
		{"{dword} of {word}", "-2 of 100"},
		{"{short}, {byte}{byte}", "-2, -1-1"},
		{"{drop}{drop}{word}/{word}", "100/3"},
		{"{rotate}{word} {short}", "3 -2"},
		{"{9A}\\x03\\x07\\x01{word} {short}", "263 -2"},
		{"abcde{9A}\\x04\\x02f", "abcf"},
		{"{9A}\\x06 {9A}\\x07", "0xfe 0xffff"},
		{"{drop}{drop}{drop}{drop}{text}", "Passengers"}, // as the predecessor numbered it
		{"100 € and {9E}, Ÿ, {81}\\x01\\xD0!", "100 € and €, Ÿ, a second text!"},
		{"{drop}{drop}{money}", "£196,708"},
	};
	const AddOnGame game;
	for (const auto &c : cases) {
		_grfconfig.clear();
		game.Use(std::string("add_on TEST \"Texts\"\ntext 0xD001: any \"a second text\"\ntext 0xD000: any \"") +
				 c.text + '"');
		game.Load();
		_temp_store.Store(0x100, -2);
		_temp_store.Store(0x101, 0x00030064);
		_temp_store.Store(0x102, 0x0F);
		// Takes the three values from 0x100 upwards, so they must have been stored before.
		PrepareTextRefStackUsage(3);
		EXPECT_EQ(GetText(0xD000), c.shown) << c.text;
		StopTextRefStackUsage();
	}
}

TEST(AddOnTexts, DoNotGrowWithoutEnd)
{
	// The bytes after {81} are a text's number, low byte first: this is 0xD001, the number the
	// text itself gets below.
	const std::string itself = "{81}\\x01\\xD0";
	const std::string others = "{81}\\x02\\xD0{81}\\x02\\xD0{81}\\x02\\xD0";
	const std::string letters(6000, 'W');
	// Three times 6000 letters would be 18,000, and a text that contains itself would have no end.
	// Each has to stop at exactly 10,000 bytes.
	for (const std::string &text : {others, itself + letters, letters + itself}) {
		const AddOnGame game;
		game.Use("add_on TEST \"Texts\"\ntext 0xD002: any \"" + letters + "\"\ntext 0xD001: any \"" + text + '"');
		game.Load();
		EXPECT_EQ(GetText(0xD001).size(), 10'000U);
	}
}

/* The error window writes its text again whenever it is drawn. */
TEST(AddOnTexts, KeepTheValuesOfAnError)
{
	const AddOnGame game;
	game.Use("add_on TEST \"Texts\"\ntext 0xD000: any \"{dword}\"");
	game.Load();
	SwitchToErrorRefStack();
	_temp_store.Store(0x100, 7);
	PrepareTextRefStackUsage(1);
	SwitchToNormalRefStack();
	// The error's stack has taken its 7 already, so neither the new value nor the normal stack may
	// change it.
	_temp_store.Store(0x100, 8);
	PrepareTextRefStackUsage(1);
	EXPECT_EQ(GetText(0xD000), "8");
	StopTextRefStackUsage();
	// Writing a text uses up its values, so they are rewound before each of the two rounds.
	for (int i = 0; i < 2; i++) {
		SwitchToErrorRefStack();
		RewindTextRefStack();
		EXPECT_EQ(GetText(0xD000), "7");
		SwitchToNormalRefStack();
	}
	// Each stack is ended while it is the current one. The normal one was stopped above, this is
	// the error's turn.
	SwitchToErrorRefStack();
	StopTextRefStackUsage();
	SwitchToNormalRefStack();
}

TEST(AddOnTexts, CanComeFromAnotherFile)
{
	const AddOnGame game;
	game.Use("add_on TEST \"Texts\"\ntext 0xD000: english \"Mine\"\ntext 0xD001: english \"Yours\"");
	// LATE is used after this file, so its texts cannot be translated yet. That disables EARL,
	// while MORE may translate TEST, which comes before it.
	const GRFConfig &early = game.Use("add_on EARL \"Early\"\ntranslate LATE 0xD000: \"Nothing\"");
	game.Use(
		"add_on MORE \"Translation\"\ntranslate TEST 0xD000: \"Meine\" \"Deine\"\ntranslate TEST 0xD3FF: \"Too far\"");
	game.Use("add_on LATE \"Late\"");
	game.Load();
	EXPECT_EQ(GetText(0xD001), "Yours");
	SetCurrentGrfLangID(GERMAN);
	EXPECT_EQ(GetText(0xD001), "Deine");
	SetCurrentGrfLangID(ENGLISH);
	EXPECT_EQ(GetGRFStringID(TEST_ID, 0xD3FF), TXT_COMMON_UNDEFINED);
	EXPECT_EQ(early.status, GRF_STATUS_DISABLED);
	EXPECT_EQ(early.error->message, TXT_NEWGRF_MESSAGE_LOAD_AFTER);
}

/* Whoever speaks no language of it must not play with another set of files. */
TEST(AddOnTexts, TellAFatalErrorToEverybody)
{
	const AddOnGame game;
	const GRFConfig &config = game.Use(R"(
		add_on TEST "Broken"
		error notice: english "A word before" ""
		error fatal: german "Kaputt" "", english "Broken" "")");
	// The German message is listed first and serves Spanish too, but English must replace it. The
	// language is set before each load, since the message is chosen there.
	for (const auto &[language, text] : {std::pair(ENGLISH, "Broken"), {GERMAN, "Kaputt"}, {SPANISH, "Kaputt"}}) {
		SetCurrentGrfLangID(language);
		game.Load();
		EXPECT_EQ(config.status, GRF_STATUS_DISABLED);
		ASSERT_TRUE(config.error.has_value());
		EXPECT_EQ(config.error->custom_text, text);
	}
	SetCurrentGrfLangID(ENGLISH);
}

TEST(AddOnTownNames, AreMadeFromBitsOfANumber)
{
	const AddOnGame game;
	// A low number picks from the end of the list. Two bits give 0 to 3: 0 to 2 are "South" with
	// its weight of 3, and 3 is the other entry. The later definition of 0 counts, whose @0 means
	// itself and adds nothing. So 0x12 is "South" and "port", and 0x13 is just "port".
	game.Use(R"(
		add_on TEST "Coast"
		towns 0: bits 0 2 "North" "South" * 3
		towns 1: style english "Coast", style german "Küste", bits 4 1 @0 "East", bits 5 1 "ham" "port"
		towns 0: bits 0 2 @0 "South" * 3
		towns 2: style english "Round", bits 0 0 @0
	)");
	// A seed has 32 bits and none at 40, but with a single word any seed has to give "Hill".
	game.Use("add_on OTHR \"Hills\"\ntowns 0: style english \"Hills\", bits 40 99 \"Hill\"");
	game.Load();

	const std::vector<StringID> styles = GetGRFTownNameList();
	ASSERT_EQ(styles.size(), 3u);
	EXPECT_EQ(GetString(styles[0]), "Hills") << "the latest file comes first";
	EXPECT_EQ(GetString(styles[1]), "Coast");
	const struct {
		int style;
		uint32_t seed;
		const char *name;
	} towns[] = {{1, 0x00, "Eastport"}, {1, 0x20, "Eastham"}, {1, 0x12, "Southport"}, {1, 0x13, "port"},
		{0, 0xFFFFFFFF, "Hill"}, {2, 3, ""}};
	for (const auto &town : towns) {
		EXPECT_EQ(GetTownName(TownNameParams::FromSetting(_nb_orig_names + town.style), town.seed), town.name);
	}
	// The three styles are 0 to 2, so 3 is one too far and falls back to the game's own generator.
	const TownNameParams none = TownNameParams::FromSetting(_nb_orig_names + 3);
	EXPECT_EQ(none.grfid, 0u);
	EXPECT_EQ(none.type, TXT_TOWNNAME_GENERATED);
}

TEST(AddOnTownNames, NeedWordsThatExist)
{
	const AddOnGame game;
	// No part 7 is defined, which disables the whole file, and its style must not be offered
	// either.
	const GRFConfig &config = game.Use("add_on TEST \"Coast\"\ntowns 1: style english \"Coast\", bits 4 1 @7 \"East\"");
	game.Load();
	EXPECT_EQ(config.status, GRF_STATUS_DISABLED);
	EXPECT_TRUE(GetGRFTownNameList().empty());
}
