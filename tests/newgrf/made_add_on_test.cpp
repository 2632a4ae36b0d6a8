/**
 * The maker of add-ons: the same bytes as written by hand, and what the game makes of them.
 */
#include <gtest/gtest.h>

#include <fstream>
#include <iterator>
#include <regex>
#include <set>

#include "gfx/fontcache.h"
#include "gfx/spritecache.h"
#include "sound/sound_pool.h"
#include "support/add_on.h"
#include "support/add_on/properties.h"
#include "support/add_on_game.h"
#include "support/paths.h"

using pack::Record;

// The texts go through MakeAddOn, and the last record it makes is compared byte by byte. Earlier
// lines of a text only prepare the last one, for example by naming a group that it uses.
TEST(MadeAddOns, HoldTheSameBytesAsThoseWrittenByHand)
{
	// Numbers have the low byte first: in the second case, 300 is 44, 1. A single value, like
	// power 7, is repeated for both trains. A thing's number from 255 on takes three bytes, so
	// train 300 is 0xFF, 44, 1. Dates count days from 1920 on: the first of February is 31. Named
	// texts are numbered from 0xD000 as they first appear, so b comes before a. A label with a
	// name, like x, gets 255.
	const struct {
		const char *text;
		Record record; ///< the last one
	} cases[] = {
		{R"(add_on "TEST" "Tom" "Hi" version 6)", Record{0x08, 6}.Raw("TEST").Text("Tom").Text("Hi")},
		{"train 116..117: max_speed 160 300, power 7", {0x00, 0x00, 2, 2, 116, 0x09, 160, 0, 44, 1, 0x0B, 7, 0, 7, 0}},
		{"train 300: list_order 255, intro_date 1920-02-01, 0x99 1 word 2",
			{0x00, 0x00, 3, 1, 0xFF, 44, 1, 0x1A, 0xFF, 255, 0, 0x00, 31, 0, 0x99, 1, 2, 0}},
		{"house 0: building_name b\nhouse 0: building_name a\ntext b: any \"B\"",
			{0x04, 0x08, 0xFF, 1, 0x00, 0xD0, 'B', 0}},
		{"industry 3: random_sounds [1 2], layouts [[0 0 5, -1 0 @3] [copy 2 1]]",
			{0x00, 0x0A, 2, 1, 3, 0x15, 2, 1, 2, 0x0A, 2, 13, 0, 0, 0, 0, 0, 5, 0xFF, 0, 0xFE, 3, 0, 0, 0x80, 0xFE, 2,
				1}},
		{"station 0: tile_layouts [2x1 4 6]", {0x00, 0x04, 1, 1, 0, 0x0E, 2, 1, 4, 6, 0, 0}},
		{"station 0: sprite_layouts [[ground 1012, building @1 at 1 2 3 size 4 5 6] [ground 0]]",
			{0x00, 0x04, 1, 1, 0, 0x09, 2, 0xF4, 3, 0, 0, 1, 2, 3, 4, 5, 6, 1, 0, 0, 0, 0x80, 0, 0, 0, 0}},
		{"choose ship a word parent: 0x40 >> 4 & 15, mul 0x61(5) + 2 % 8, 1..2 -> text t, 9 -> @3, else -> none",
			{0x02, 0x02, 0, 0x86, 0x40, 0x24, 15, 0, 10, 0x61, 5, 0x80, 0xFF, 0xFF, 2, 0, 8, 0, 2, 0, 0x80, 1, 0, 2, 0,
				3, 0, 9, 0, 9, 0, 0xFF, 0x7F}},
		{"choose train a: value 1\nchoose train b byte: call a / 3",
			{0x02, 0x00, 1, 0x81, 0x7E, 0, 0x40, 0xFF, 0, 3, 0, 0xFF, 0x7F}},
		{"random train a relative 0x42 bit 3 all triggers 1: 5 * 2",
			{0x02, 0x00, 0, 0x84, 0x42, 0x81, 3, 2, 5, 0x80, 5, 0x80}},
		{"layout house a: ground 1420 transparent, building @2 recolour 775 at 1 2 3 size 4 5 6, joined 9 at 7 8",
			{0x02, 0x07, 0, 2, 0x8C, 0x45, 0, 0, 2, 0x80, 0x07, 0x83, 1, 2, 3, 4, 5, 6, 9, 0, 0, 0, 7, 8, 0x80}},
		{"layout industry_tile a: ground 1420", {0x02, 0x09, 0, 0, 0x8C, 0x05, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}},
		{"production a: takes 1 0 -1, makes 5, again 1", {0x02, 0x0A, 0, 0, 1, 0, 0, 0, 0xFF, 0xFF, 5, 0, 0, 0, 1}},
		{"global 0..1: cargo_table PASS COAL\nuse train 1 300 behind: COAL -> @2, purchase -> @3, @4",
			{0x03, 0x00, 0x82, 1, 0xFF, 44, 1, 2, 1, 2, 0, 0xFF, 3, 0, 4, 0}},
		{"use canal: @4", {0x03, 0x05, 0, 0, 4, 0}},
		{"name station 3: german \"Küste {word}\"", Record{0x04, 0x04, 0x82, 1, 3, 0xC5}.Text("\u00DEKüste \uE07E")},
		{"add_on TEST version 6\nname train 3: german \"A{word}\" \"B\"", {0x04, 0, 4, 2, 3, 'A', 0x7E, 0, 'B', 0}},
		{"patch: 300 = $0x83 bytes 2 added", {0x06, 0x83, 0x82, 0xFF, 44, 1, 0xFF}},
		{"skip 3 if $0x83 is 2 bytes 1", {0x09, 0x83, 1, 2, 2, 3}},
		{"skip_late rest if $5 above 2 mask 15", {0x07, 5, 8, 5, 2, 0, 0, 0, 15, 0, 0, 0, 0}},
		{"label x\nskip x if no_cargo COAL", {0x09, 0x88, 4, 11, 'C', 'O', 'A', 'L', 0xFF}},
		{"default $5 = $7 sshift -3", {0x0D, 5, 0x86, 7, 0xFF, 0xFD, 0xFF, 0xFF, 0xFF}},
		{"set $5 = $3 of TEST", {0x0D, 5, 0, 3, 0xFE, 'T', 'E', 'S', 'T'}},
		{"reserve $5 = 300 sprites", {0x0D, 5, 0, 0, 0xFE, 0xFF, 8, 44, 1}},
		{"error fatal early: any \"A\" \"B\" $3", {0x0B, 0x83, 0x7F, 0xFF, 'A', 0, 'B', 0, 3}},
		{"towns 1: style english \"S\", bits 4 1 @0 \"E\" * 3",
			{0x0F, 0x81, 1, 'S', 0, 0, 1, 2, 4, 1, 0x81, 0, 3, 'E', 0}},
		{"translate TEST 0xD000: \"A\" \"B\"", {0x13, 'T', 'E', 'S', 'T', 2, 0, 0xD0, 'A', 0, 'B', 0}},
	};
	for (const auto &c : cases) {
		const AddOn made = MakeAddOn(c.text);
		// The span points into made, which has to live until the comparison is done.
		const std::span<const uint8_t> record = made.Records().back();
		EXPECT_EQ(std::vector<uint8_t>(record.begin(), record.end()), c.record.bytes) << c.text;
	}
}

TEST(MadeAddOns, AreReadByTheGame)
{
	const AddOnGame game;
	// The script skips to its label in a temperate climate, whose number is 0, so picture 16 is
	// left out while 17 and those behind it are loaded.
	const GRFConfig &config = game.Use(R"(
		add_on "TEST" "Made" "For tests"
		skip there if $0x83 is 0             # in a temperate climate
		replace: 16 = 5x5 red
		label there
		replace: 17 = 8x4 red, 30 = 9x4 blue * 2 wider
		letters: small 0x20AC = 5x7 white * 2
		sounds: tone 440 100, import "TEST" 0
	)");
	// Name and description are already known before the file is loaded.
	EXPECT_EQ(config.name, "Made");
	EXPECT_EQ(config.info, "For tests");

	game.Load();
	EXPECT_EQ(config.status, GRF_STATUS_ACTIVATED);
	EXPECT_FALSE(SpriteExists(16));
	EXPECT_TRUE(SpriteExists(17));
	// "30 = 9x4 blue * 2" fills 30 and 31, so 32 must stay empty.
	EXPECT_TRUE(SpriteExists(31));
	EXPECT_FALSE(SpriteExists(32));
	// The letters are the first pictures with new numbers, and this is the second of them.
	EXPECT_EQ(GetUnicodeGlyph(FS_SMALL, 0x20AD), ADD_ON_START + 1);
	// The file adds two sounds at the end of the list: the tone, then the import.
	const SoundEntry *tone = GetSound(static_cast<uint16_t>(GetNumSounds() - 2));
	EXPECT_EQ(tone->file_size, 1102u);
	// The import refers to the same place in the file, so no second copy of the sound is stored.
	EXPECT_EQ(GetSound(static_cast<uint16_t>(GetNumSounds() - 1))->file_offset, tone->file_offset);
}

/** One file holds everything, for tests that want to see it all, or break it. */
TEST(MadeAddOns, CanHoldOneOfEverything)
{
	const std::string path = std::string(SOURCE_DIR) + "/tests/support/add_on/everything.txt";
	std::ifstream file(path);
	// If the file can't be opened, the text is empty and the search below fails for each property.
	const std::string text(std::istreambuf_iterator<char>(file), {});
	for (const add_on::Property &property : add_on::AllProperties()) {
		// The word boundaries keep a name from being found inside a longer one: speed doesn't
		// match max_speed, as the underscore counts as a letter. Whoever adds a property has to
		// use it in everything.txt too.
		EXPECT_TRUE(std::regex_search(text, std::regex("\\b" + std::string(property.name) + "\\b"))) << property.name;
	}

	// Having the names in the text isn't enough: the script must also be understood, and the game
	// must accept the result.
	const AddOn everything = MakeAddOn(text);
	AddOnGame game;
	const GRFConfig &config = game.Use(everything);
	game.Load();
	EXPECT_EQ(config.status, GRF_STATUS_ACTIVATED);
}

TEST(MadeAddOns, NameTheLineThatMakesNoSense)
{
	const struct {
		const char *text;
		const char *message;
	} cases[] = {
		{"train 5:\n power 3\n speed 3", "line 3: there is no property speed for such things"},
		{"train 5: capacity 256", "line 1: expected a number from -128 to 255 at 256"},
		{"train 5..7: capacity 1 2", "line 1: expected a number at the end"},
		{"train 5: capacity 1 2", "line 1: expected nothing more at 2"},
		{"\n\ntram 5", "line 3: expected a kind of thing, like train at tram"},
		{"use train 5: fast", "line 1: expected a group that stands further above at fast"},
		{"sprites train: a = 5x5 red, b = 5x5 red * 2", "line 1: sets have equally many pictures"},
		{"comment \"{wurd}\"", "line 1: texts know no code {wurd}"},
		{"industry 5: random_sounds [1 2\ntrain 5", "line 1: a bracket is never closed"},
	};
	for (const auto &c : cases) {
		try {
			MakeAddOn(c.text);
			// Only reached if the maker accepts a text that it should refuse.
			ADD_FAILURE() << c.text;
		} catch (const std::runtime_error &error) {
			EXPECT_STREQ(error.what(), c.message);
		}
	}
}

/** Its examples make a file with a record of every kind. */
TEST(MadeAddOns, AreToldTrulyInTheirHeader)
{
	// The examples are taken from the header's own comment, so that the description can't drift
	// away from what the maker does.
	std::ifstream header(std::string(SOURCE_DIR) + "/tests/support/add_on.h");
	std::string line, examples;
	// Skips everything up to the line that ends with the closing of a raw string. The examples
	// stand between it and the end of the comment.
	while (std::getline(header, line) && !line.ends_with(")\");")) {}
	while (std::getline(header, line) && line != " */") {
		// Examples are set in by five spaces behind the asterisk. Those seven characters are cut
		// off, and lines of plain description, which are set in less, are passed over.
		if (line.starts_with(" *     ")) examples += line.substr(7) + '\n';
	}
	const AddOn made = MakeAddOn(examples);
	std::set<int> actions;
	// The first byte of a record is its action. A new kind of record needs an example in the
	// header and a higher limit in the loop below.
	for (std::span<const uint8_t> record : made.Records()) actions.insert(record[0]);
	for (int action = 0; action <= 0x13; action++) EXPECT_TRUE(actions.contains(action)) << action;
}
