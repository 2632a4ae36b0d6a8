/**
 * Add-on files: the program's own extra pictures, small files that do one thing, and broken ones.
 */
#include <functional>

#include <gtest/gtest.h>

#include "cargo/cargotype.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/newgrf.h"
#include "files/ini.h"
#include "files/slots.h"
#include "files/tar.h"
#include "gfx/base_media.h"
#include "gfx/blitter/factory.h"
#include "gfx/fontcache.h"
#include "gfx/set_layout.h"
#include "gfx/spritecache.h"
#include "gui/options/newgrf_picker.h"
#include "newgrf/loader.h"
#include "pack/grf.h"
#include "pack/samples.h"
#include "settings/climate_type.h"
#include "settings/game_settings.h"
#include "settings/groups.h"
#include "sound/sound_pool.h"
#include "support/paths.h"
#include "support/tar_archive.h"
#include "support/temp_directory.h"

namespace {

// Load passes this slot to LoadNewGRF together with ADD_ON_START, so that a test can tell in
// advance which numbers its first new pictures get.
constexpr int FIRST_SLOT = 4;

// A test builds a file with Begin, adds records and pictures, hands it to Use and calls Load.
// Files load from the global _grfconfig in the order of the Use calls. A test that loads several
// times has to empty that list itself, and the picture memory too where it looks for pictures that
// must not exist.
class AddOns : public testing::Test {
protected:
	void SetUp() override
	{
		// Files of a test lie under data/ in its own directory. Tests that need the game's real
		// pictures must point this path elsewhere.
		_searchpaths[SP_BINARY_DIR] = this->dir.path;
		_use_palette = PAL_DOS;
		SetPaletteRemap();
		GfxInitSpriteMem();
	}

	/** A file that begins with its identification. */
	static pack::GrfFile Begin(std::string_view grfid = "TEST", std::string_view name = "Test")
	{
		// The identification counts as the first record, so whatever a test adds next is record 2
		// in messages.
		pack::GrfFile file(pack::GrfFile::Kind::ADD_ON);
		file.Information(grfid, name, "For tests");
		return file;
	}

	/** Adds pictures, each a pixel wider than the one before. */
	static void AddPictures(pack::GrfFile &file, int count)
	{
		// The pixels are shared by all widths, so count may not exceed 255. The differing widths
		// let a test recognise a picture by its size later.
		const std::vector<uint8_t> pixels(255, 1);
		for (int width = 1; width <= count; width++) {
			file.Picture({width, 1, 0, 0}, std::span(pixels).first(width));
		}
	}

	GRFConfig &Use(const std::string &name, const pack::GrfFile &file) { return this->Use(name, file.Bytes()); }
	GRFConfig &Use(const std::string &name, const std::vector<uint8_t> &bytes)
	{
		// The file is written below data/, but the configuration gets the bare name, as a player's
		// list would hold it.
		this->dir.Write("data/" + name, bytes);
		// The list owns the configuration through a pointer, so the returned reference outlives
		// further calls of Use, but not _grfconfig.clear().
		return *_grfconfig.emplace_back(std::make_unique<GRFConfig>(name));
	}

	static void Load() { LoadNewGRF(ADD_ON_START, FIRST_SLOT); }

	TempDirectory dir;
};

} // namespace

TEST_F(AddOns, TheGameHasAllItsPicturesInEveryClimate)
{
	BlitterFactoryBase::ChooseBlitter("null");
	// SetUp pointed this path at the test's directory, which holds no base graphics; those of the
	// build are wanted here.
	_searchpaths[SP_BINARY_DIR] = std::string(BUILD_DIR) + "/";
	BaseGraphics::FindSets();
	ASSERT_TRUE(BaseGraphics::SetSet(""));
	EXPECT_TRUE(BaseGraphics::GetUsedSet()->IsValid());
	for (uint8_t climate = CLIMATE_TEMPERATE; climate < CLIMATE_END; climate++) {
		_settings_game.game_creation.landscape = climate;
		// Missing pictures are reported on the error stream, so an empty capture means that this
		// climate lacks none.
		testing::internal::CaptureStderr();
		GfxLoadSprites();
		CheckForMissingSprites();
		// The braces turn the climate into an int, since a uint8_t would be printed as a
		// character.
		EXPECT_EQ(testing::internal::GetCapturedStderr(), "") << int{climate};
	}
	EXPECT_TRUE(_grfconfig.empty()) << "the extra file is nothing that players see";
}

TEST_F(AddOns, BlocksOfPicturesStayInTheirPlace)
{
	// An action 5 names a block, a count and, if 0x80 is added to the block, an offset. In the
	// first case block 0x14 begins at 6087 - 30 = 6057 and ends before 6093. Of ten pictures from
	// offset 30 on, six fit and four are dropped. Offset 36 lies just behind the block, so nothing
	// is taken. Without an offset, too few pictures, such as 70 where 80 are taken, count for
	// nothing. The last case is an action A that replaces 16 to 18.
	const struct {
		pack::Record action;
		int pictures;
		SpriteID first; ///< of those that are taken
		int taken;
	} cases[] = {
		{{0x05, 0x94, 10, 30}, 10, 6087, 6},
		{{0x05, 0x06, 80}, 80, 5374, 80},
		{{0x05, 0x06, 70}, 70, 5374, 0},
		{{0x05, 0x84, 48, 5}, 48, 5049, 48},
		{{0x05, 0x0D, 10}, 10, 5897, 0},
		{{0x05, 0x94, 3, 36}, 3, 6093, 0},
		{{0x05, 0x16, 3}, 3, 6094, 0},
		{{0x0A, 1, 3, 0x10, 0}, 3, 16, 3},
	};
	for (const auto &c : cases) {
		// Pictures of the case before would otherwise pass for those of this one.
		GfxInitSpriteMem();
		_grfconfig.clear();
		pack::GrfFile file = Begin();
		file.Action(c.action);
		AddPictures(file, c.pictures);
		// If pictures that aren't taken were not skipped as well, the loader would meet one where
		// it expects a record and disable the file.
		file.Action({0x0C}); // must be read as what it is
		const GRFConfig &config = this->Use("test.grf", file);
		Load();
		EXPECT_EQ(config.status, GRF_STATUS_ACTIVATED);
		// The range includes the neighbours on both sides, which must stay empty: 6086 and 6093 in
		// the first case. With none taken, it covers first - 1 and first.
		for (int i = -1; i <= c.taken; i++) {
			const bool taken = i >= 0 && i < c.taken;
			EXPECT_EQ(SpriteExists(c.first + i), taken) << c.first << ' ' << i;
		}
	}
}

/** Whoever writes an add-on must hear of it: the records that follow are lost. */
TEST_F(AddOns, AnnounceNoMorePicturesThanTheyHave)
{
	pack::GrfFile file = Begin();
	// Three pictures are announced and one follows. The two records behind it are used up in place
	// of the others, which is why the message speaks of two.
	file.Action({0x0A, 1, 3, 0x10, 0});
	AddPictures(file, 1);
	file.Action({0x0C, 1, 2, 3});
	file.Action({0x0C});
	this->Use("test.grf", file);
	// The message only appears from this level on. The level is global and is put back after
	// loading.
	_debug_grf_level = 1;
	testing::internal::CaptureStderr();
	Load();
	const std::string told = testing::internal::GetCapturedStderr();
	_debug_grf_level = 0;
	EXPECT_NE(told.find("Record 2 announces 3 pictures, but 2 of them are missing"), std::string::npos) << told;
}

TEST_F(AddOns, PicturesThatTheGameNeedsKeepTheirKind)
{
	BlitterFactoryBase::ChooseBlitter("null");
	pack::GrfFile pictures = Begin("GOOD");
	// Picture numbers are stored with the low byte first.
	pictures.Action({0x0A, 1, 1, SPR_QUERY & 0xFF, SPR_QUERY >> 8});
	AddPictures(pictures, 1);
	this->Use("good.grf", pictures);
	pack::GrfFile maps = Begin("EVIL");
	maps.Action({0x0A, 1, 1, SPR_QUERY & 0xFF, SPR_QUERY >> 8});
	// This file loads last and would win the number, but a colour map can't stand where the game
	// draws a picture. The picture of good.grf, one pixel wide, has to survive.
	maps.ColourMap({});
	this->Use("evil.grf", maps);
	Load();
	EXPECT_EQ(GetSprite(SPR_QUERY)->width, 1);
}

TEST_F(AddOns, CoastsAreCompletedWithWhatThereIs)
{
	// A block of 16 pictures is a full set of coasts. Replacing single old coast pictures, from
	// 4065 on, is noted as another kind, from which the full set must be filled up. 4065 is
	// 0x0FE1, so its bytes are 0xE1 and 0x0F.
	const struct {
		pack::Record action;
		int pictures;
		ShoreReplacement result;
	} cases[] = {
		{{0x05, 0x0D, 16}, 16, SHORE_REPLACE_ACTION_5},
		{{0x0A, 1, 1, 4065 & 0xFF, 4065 >> 8}, 1, SHORE_REPLACE_ACTION_A},
		{{0x0A, 1, 1, 4070 & 0xFF, 4070 >> 8}, 1, SHORE_REPLACE_ACTION_A}, // nobody did anything
	};
	for (const auto &c : cases) {
		_grfconfig.clear();
		pack::GrfFile file = Begin();
		file.Action(c.action);
		AddPictures(file, c.pictures);
		this->Use("test.grf", file);
		Load();
		EXPECT_EQ(_loaded_newgrf_features.shore_replacement, c.result);
	}
	EXPECT_TRUE(SpriteExists(5905)) << "a copy of 4065";
}

TEST_F(AddOns, PaintAllLevelLandAnewWithOnePicture)
{
	BlitterFactoryBase::ChooseBlitter("null");
	pack::GrfFile file = Begin();
	file.Action(pack::Record{0x0A, 1, 1}.Word(SPR_GRASS_FULL));
	AddPictures(file, 1);
	this->Use("test.grf", file);
	// The add-on is now found through the working directory, which frees the binary directory for
	// the base graphics.
	_searchpaths[SP_WORKING_DIR] = this->dir.path;
	_searchpaths[SP_BINARY_DIR] = std::string(BUILD_DIR) + "/";
	BaseGraphics::FindSets();
	ASSERT_TRUE(BaseGraphics::SetSet(""));
	// This loads the base graphics and the files in _grfconfig in one go, so Load isn't called.
	GfxLoadSprites();
	// The add-on's grass is one pixel wide, and the meadow patches must have been made from it.
	// The patches of sea keep their usual width of 64.
	EXPECT_EQ(GetSprite(SPR_MEADOW_PATCHES + 5)->width, 1);
	EXPECT_EQ(GetSprite(SPR_SEA_PATCHES + 5)->width, 64);
}

TEST_F(AddOns, LettersComeInRanges)
{
	pack::GrfFile file = Begin();
	// Two ranges follow: three small letters from 0x20AC on, and one letter 0x41 of size 7. The
	// fourth picture belongs to the second range and must not end up behind the first.
	file.Action({0x12, 2, FS_SMALL, 3, 0xAC, 0x20, 7, 1, 0x41, 0});
	AddPictures(file, 4);
	this->Use("test.grf", file);
	Load();
	for (int i = 0; i < 3; i++) EXPECT_EQ(GetUnicodeGlyph(FS_SMALL, 0x20AC + i), ADD_ON_START + i);
	// The letter right behind the range has no picture, which is told by 0.
	EXPECT_EQ(GetUnicodeGlyph(FS_SMALL, 0x20AF), 0u);
}

TEST_F(AddOns, ConditionsLeaveRecordsOut)
{
	_settings_game.game_creation.landscape = CLIMATE_TROPIC;
	// A condition holds a variable, the size of the value in bytes, the kind of comparison, the
	// value and how many records to skip. Four are skipped here: the action A and its three
	// pictures. Kind 2 is equal, 3 is unequal, 4 is below, 5 is above and 0 tests a bit. With
	// parameter 0 at 7, "4, 5, 6, 0, 0, 0" asks for 7 > 6 and holds. The last case breaks off
	// before its value, which disables the file.
	const struct {
		pack::Record condition; ///< before three replaced pictures, 16 to 18
		bool left_out;
		GRFConfigStatus status = GRF_STATUS_ACTIVATED;
	} cases[] = {
		{{0x07, 0x83, 1, 2, CLIMATE_TROPIC, 4}, true},
		{{0x07, 0x83, 1, 3, CLIMATE_TROPIC, 4}, false},
		{{0x09, 0x00, 1, 2, 7, 4}, true},          // parameter 0 is 7
		{{0x09, 0x01, 1, 2, 0, 4}, false},         // parameter 1 isn't set
		{{0x09, 0x00, 4, 5, 6, 0, 0, 0, 4}, true}, // more than 6
		{{0x09, 0x00, 0, 0, 2, 4}, true},          // bit 2
		{{0x09, 0x85, 1, 0, 35, 4}, false},        // bit 3 of the second word of flags
		{{0x09, 0x88, 4, 6, 'N', 'O', 'N', 'E', 4}, false},
		{{0x09, 0x88, 4, 10, 'N', 'O', 'N', 'E', 4}, true}, // there is no such file
		{{0x09, 0x00, 1, 2, 7, 0}, true},                   // the rest of the file
		{{0x09, 0x00, 1, 2, 7, 9}, true},                   // goes on at a label
		{{0x09, 0x00, 1, 2}, true, GRF_STATUS_DISABLED},
	};
	for (const auto &c : cases) {
		GfxInitSpriteMem();
		_grfconfig.clear();
		pack::GrfFile file = Begin();
		file.Action(c.condition);
		file.Action({0x0A, 1, 3, 16, 0});
		AddPictures(file, 3);
		// The case that skips to 9 goes on here, behind the pictures.
		file.Action({0x10, 9});
		GRFConfig &config = this->Use("test.grf", file);
		config.param[0] = 7;
		// Only parameter 0 counts as set. Parameter 1 is not equal to 0 for a condition, although
		// an unset parameter reads as 0 in calculations.
		config.num_params = 1;
		Load();
		EXPECT_EQ(SpriteExists(16), !c.left_out) << c.condition.bytes[1] << ' ' << int{c.condition.bytes[3]};
		EXPECT_EQ(config.status, c.status);
	}
}

TEST_F(AddOns, BrokenFilesAreNamedAndLeftOut)
{
	const auto with = [](std::initializer_list<pack::Record> actions, int pictures = 0) {
		pack::GrfFile file = Begin();
		for (const pack::Record &action : actions) file.Action(action);
		AddPictures(file, pictures);
		return file;
	};
	// The first condition asks for a climate above 255 and never holds. The second asks for one
	// below 255, holds, and leads back to label 1, so the loader itself has to stop the round.
	pack::GrfFile endless = with({{0x10, 1}, {0x09, 0x83, 1, 5, 255, 1}});
	endless.Action({0x09, 0x83, 1, 4, 255, 1});
	// Some cases differ from good records by one step. Cargos 30 to 32 are one too many, as 31 is
	// the last. Two cargos with a picture number of two bytes each need four bytes, but only three
	// are there.
	const struct {
		pack::GrfFile file;
		StringID message;
	} cases[] = {
		{with({}, 1), TXT_NEWGRF_UNEXPECTED_SPRITE},
		{with({{0x0A, 9}}), TXT_NEWGRF_READ_PAST_END},
		{with({{0x00, 0x0B, 1, 3, 30, 0x0F, 1, 2, 3}}), TXT_NEWGRF_INVALID_ID},
		{with({{0x00, 0x0B, 2, 1, 30, 0x0F, 1, 0x1B, 1}}), TXT_NEWGRF_UNKNOWN_PROPERTY},
		{with({{0x00, 0x0B, 1, 2, 30, 0x0E, 1, 2, 3}}), TXT_NEWGRF_READ_PAST_END},
		{with({pack::Record{0x08, 7}.Raw("MORE").Text("")}), TXT_NEWGRF_SEVERAL_IDENTIFICATIONS},
		{with({pack::Record{0x0B, 0x83, 0x7F, 2}.Text("extra")}), TXT_NEWGRF_MESSAGE_2},
		{endless, TXT_NEWGRF_READ_PAST_END},
	};
	for (const auto &c : cases) {
		_grfconfig.clear();
		const GRFConfig &broken = this->Use("broken.grf", c.file);
		const GRFConfig &good = this->Use("good.grf", Begin("GOOD"));
		// This one is listed but never written. It stands behind the broken file to show that
		// loading goes on past it.
		const GRFConfig &missing = *_grfconfig.emplace_back(std::make_unique<GRFConfig>("missing.grf"));
		Load();
		EXPECT_EQ(broken.status, GRF_STATUS_DISABLED) << c.message;
		// The lines below read the error, so the test has to stop here if there is none.
		ASSERT_TRUE(broken.error.has_value()) << c.message;
		EXPECT_EQ(broken.error->message, c.message);
		EXPECT_EQ(broken.error->severity, TXT_NEWGRF_FATAL);
		EXPECT_NE(GetNewGRFErrorText(broken).find("broken.grf"), std::string::npos);
		EXPECT_EQ(good.status, GRF_STATUS_ACTIVATED);
		EXPECT_EQ(missing.status, GRF_STATUS_NOT_FOUND);
	}
}

/* Each property is read for two cargos, and the one behind it must find its place. */
TEST_F(AddOns, DefineCargos)
{
	// The last two cargos there are, 30 and 31. The checks look at 31.
	constexpr CargoID FIRST = 30;
	const auto is_used = [](const CargoSpec &cargo) { return HasBit(_cargo_mask, cargo.Index()); };
	const struct {
		int property;
		std::string_view value; ///< for the second of them
		std::function<uint32_t(const CargoSpec &)> get;
		uint32_t expected;
	} rows[] = {
		{0x08, "\x1F", is_used, 1},
		{0x08, "\xFF", is_used, 0},
		{0x09, "\x01\xD0", [](const CargoSpec &c) { return c.name; }, TXT_NEWGRF_TEXT},
		{0x0A, "\x02\xD0", [](const CargoSpec &c) { return c.name_single; }, TXT_NEWGRF_TEXT + 1},
		{0x0B, "\x03\xD0", [](const CargoSpec &c) { return c.units_volume; }, TXT_NEWGRF_TEXT + 2},
		{0x0C, "\x04\xD0", [](const CargoSpec &c) { return c.quantifier; }, TXT_NEWGRF_TEXT + 3},
		{0x0D, "\x05\xD0", [](const CargoSpec &c) { return c.abbreviation; }, TXT_NEWGRF_TEXT + 4},
		{0x0E, "\x34\x12", [](const CargoSpec &c) { return c.sprite; }, 0x1234},
		{0x10, "\x09", [](const CargoSpec &c) { return c.transit_days[0]; }, 9},
		{0x11, "\x0A", [](const CargoSpec &c) { return c.transit_days[1]; }, 10},
		{0x12, "\x56\x34\x12\x01", [](const CargoSpec &c) { return c.initial_payment; }, 0x3456},
		{0x13, "\x0B", [](const CargoSpec &c) { return c.rating_colour; }, 11},
		{0x14, "\x0C", [](const CargoSpec &c) { return c.legend_colour; }, 12},
		{0x15, "\x02", [](const CargoSpec &c) { return c.is_freight; }, 1},
		{0x16, "\x10\x80", [](const CargoSpec &c) { return c.classes; }, CC_BULK | CC_SPECIAL},
		{0x17, "SAND", [](const CargoSpec &c) { return c.label; }, LettersToNumber("SAND")},
		{0x18, "\x0B", [](const CargoSpec &c) { return c.town_effect; }, TE_FOOD},
		{0x18, "\x03", [](const CargoSpec &c) { return c.town_effect; }, TE_NONE},
		{0x19, "\x01\x02", [](const CargoSpec &c) { return c.town_growth_multiplier; }, 0x201},
		{0x1A, "\x03", [](const CargoSpec &c) { return c.addon.callback_mask; }, 3},
	};
	for (const auto &row : rows) {
		_grfconfig.clear();
		pack::GrfFile file = Begin();
		// Three properties for two cargos: 0x08 makes them usable, then comes the tested one, then
		// the weight. The first cargo gets filler bytes of the same length. For 0x0E the bytes are
		// 01 01 34 12, then 0F 07 08. If the loader read a wrong number of bytes, the weight of
		// the second cargo would not be 8.
		file.Action(pack::Record{0x00, GSF_CARGOS, 3, 2, FIRST, 0x08, 30, 31, row.property}
						.Raw(std::string(row.value.size(), '\1'))
						.Raw(row.value)
						.Raw("\x0F\x07\x08"));
		// The texts 0xD001 to 0xD005 follow the record that uses them, so references must be
		// resolved afterwards. The length of 10 is given because the string contains zeros; the
		// last of them is the terminator of the literal.
		file.Action(
			pack::Record{0x04, GSF_CARGOS, 0xFF, 5}.Word(0xD001).Raw(std::string_view("1\0002\0003\0004\0005", 10)));
		this->Use("test.grf", file);
		Load();
		const CargoSpec &cargo = *CargoSpec::Get(FIRST + 1);
		EXPECT_EQ(row.get(cargo), row.expected) << row.property;
		EXPECT_EQ(cargo.weight, 8) << row.property;
	}
}

/* Whatever stands in a file, reading it comes to an end. */
TEST_F(AddOns, DamageDoesNoHarm)
{
	pack::GrfFile file = Begin();
	file.Action({0x09, 0x83, 1, 5, 9, 2});
	file.Action({0x0A, 1, 3, 16, 0});
	AddPictures(file, 3);
	file.Action({0x05, 0x94, 10, 30});
	AddPictures(file, 10);
	file.Action({0x12, 1, FS_SMALL, 3, 0xAC, 0x20});
	AddPictures(file, 3);
	const std::vector<uint8_t> whole = file.Bytes();

	// A fixed seed makes the damage the same in each run, so a failure can be repeated.
	uint32_t random = 1;
	const auto next = [&random](size_t limit) {
		random = random * 1664525 + 1013904223;
		// The lowest bits of such a generator repeat quickly, so they are dropped.
		return (random >> 8) % limit;
	};
	for (int round = 0; round < 300; round++) {
		std::vector<uint8_t> bytes = whole;
		// The first seven bytes stay whole here, so that the damage hits what lies behind them.
		for (int i = 0; i < 4; i++) bytes[7 + next(bytes.size() - 7)] = static_cast<uint8_t>(next(256));
		// Every third round also cuts the file at a random length, which may be 0.
		if (round % 3 == 0) bytes.resize(next(bytes.size()));
		_grfconfig.clear();
		this->Use("test.grf", bytes);
		// Nothing is compared: the test passes if each of the 300 calls returns.
		Load();
	}
}

TEST_F(AddOns, SoundsStayInTheirFile)
{
	const std::vector<uint8_t> wave = pack::WaveFile({"", 11025, {1, 2, 3, 4}}, 16);
	const auto block = [](std::span<const uint8_t> sound) { return pack::Record{0xFF, 1, 'a', 0}.Raw(sound); };
	pack::GrfFile file = Begin();
	// Three sounds are announced: a good one, one cut off after 30 bytes, and one imported from
	// this same file.
	file.Action({0x11, 3, 0});
	file.Action(block(wave));
	file.Action(block(std::span(wave).first(30)));
	file.Action(pack::Record{0xFE, 0}.Raw("TEST").Word(0));
	file.Action(block(wave)); // more than was announced
	this->Use("test.grf", file);
	Load();

	// Sounds of all files share one list; this is where those of the file begin in it. The
	// identification is read with its first letter in the lowest byte.
	const unsigned first = GetFileByGRFID('T' | 'E' << 8 | 'S' << 16 | 'T' << 24)->sound_offset;
	// The damaged sound keeps its number, so that later ones don't move up, and the fourth one
	// gets none.
	ASSERT_EQ(GetNumSounds(), first + 3);
	const SoundEntry &sound = *GetSound(static_cast<uint16_t>(first));
	EXPECT_EQ(sound.rate, 11025);
	EXPECT_EQ(sound.bits_per_sample, 16);
	// Four samples of two bytes each.
	EXPECT_EQ(sound.file_size, 8u);
	FioSeekToFile(sound.file_slot, sound.file_offset);
	// The samples 1 and 2, with the low byte first, form one number. This proves that the offset
	// points at the samples and not at the header before them.
	EXPECT_EQ(FioReadDword(), 0x00020001u);
	EXPECT_EQ(GetSound(static_cast<uint16_t>(first + 1))->file_size, 0u) << "damaged";
	EXPECT_EQ(GetSound(static_cast<uint16_t>(first + 2))->file_offset, sound.file_offset) << "imported";
}

TEST_F(AddOns, AreFoundByWhatTheyAre)
{
	const auto write = [this](const std::string &name, const pack::GrfFile &file) {
		this->dir.Write("data/" + name, file.Bytes());
	};
	write("1.grf", Begin("BETA", "Beta"));
	write("sub/2.grf", Begin("BETA", "Beta"));
	write("3.grf", Begin("BETA", "alpha"));
	// An identification that begins with 0xFF keeps a file out of the list.
	write("4.grf", Begin("\xFFQV\x01", "Extra"));
	write("5.grf", pack::GrfFile(pack::GrfFile::Kind::ADD_ON));
	this->dir.Write("data/6.grf", "no add-on at all");
	pack::GrfFile unsafe = Begin("SAFE", "unsafe");
	unsafe.Action({0x03, 0});
	write("7.grf", unsafe);

	ScanNewGRFFiles();
	// What remains is alpha, Beta and unsafe. The copy in the folder sub has the same content as
	// 1.grf and is listed once, while 3.grf shares the identification but differs in content and
	// is kept.
	ASSERT_EQ(_all_grfs.size(), 3u);
	// Names are sorted without regard to case, or else "Beta" would come first.
	EXPECT_EQ(_all_grfs[0]->name, "alpha");
	EXPECT_EQ(_all_grfs[1]->name, "Beta");
	EXPECT_EQ(_all_grfs[1]->info, "For tests");
	GRFConfig config("7.grf");
	EXPECT_TRUE(FillGRFDetails(&config, false));
	// With true, the file is also checked for whether one player may use it alone, which the
	// record of action 3 rules out.
	EXPECT_FALSE(FillGRFDetails(&config, true));

	/* New bridges only look different, and nobody shares the engines of a file that isn't used. */
	const pack::Record bridge = {0x00, GSF_BRIDGES, 1, 1, 0, 0x0D, 0, 0};
	const pack::Record longer_bridge = {0x00, GSF_BRIDGES, 1, 1, 0, 0x0A, 9};
	const pack::Record engines = pack::Record{0x00, GSF_GLOBALVAR, 1, 1, 0, 0x11}.Raw("SAFEBETA");
	for (const auto &[action, safe] : {std::pair(bridge, true), {longer_bridge, false}, {engines, true}}) {
		pack::GrfFile file = Begin();
		file.Action(action);
		write("8.grf", file);
		GRFConfig scanned("8.grf");
		EXPECT_EQ(FillGRFDetails(&scanned, true), safe) << action.bytes[5];
	}

	/* A game that was saved with a third version takes the first one there is. */
	const uint32_t grfid = _all_grfs[0]->grfid;
	auto saved = std::make_unique<GRFConfig>(*_all_grfs[1]);
	_grfconfig.clear();
	_grfconfig.push_back(std::move(saved));
	EXPECT_EQ(IsGoodGRFConfigList(), GRF_LIST_ALL_GOOD);
	// A checksum that no file has stands for the third version. The list then takes over the first
	// file with the same identification, which is alpha.
	_grfconfig[0]->md5sum = {};
	EXPECT_EQ(IsGoodGRFConfigList(), GRF_LIST_COMPATIBLE);
	EXPECT_EQ(_grfconfig[0]->md5sum, _all_grfs[0]->md5sum);
	// A file whose identification is already in the list isn't added again.
	AppendToGRFConfigList(_grfconfig, std::make_unique<GRFConfig>(*_all_grfs[0]));
	EXPECT_EQ(_grfconfig.size(), 1u);
	_grfconfig[0]->grfid = grfid + 1;
	EXPECT_EQ(IsGoodGRFConfigList(), GRF_LIST_NOT_FOUND);

	GRFConfig &params = *_grfconfig[0];
	params.param = {1, 2, 0xFFFFFFFF};
	params.num_params = 3;
	// Parameters are written as signed numbers, and only the first num_params of them.
	EXPECT_EQ(GRFBuildParamList(params), "1 2 -1");
}

/** Archives and folders hold files that are called like those of others. */
TEST_F(AddOns, StayTheChosenOnesWhenOthersGetTheirName)
{
	const auto install = [this](const std::string &archive) {
		// The identification is the name of the archive, so files called main.grf differ in
		// content from archive to archive.
		const std::vector<uint8_t> bytes = Begin(archive).Bytes();
		this->dir.Write("data/" + archive + ".tar", Tar({{"main.grf", {bytes.begin(), bytes.end()}}}));
		// Archives must be known before the scan for add-ons can look into them.
		TarScanner::DoScan();
		ScanNewGRFFiles();
	};
	install("SHIP");
	ASSERT_EQ(_all_grfs.size(), 1u);
	EXPECT_EQ(_all_grfs[0]->filename, "main.grf");
	const uint32_t chosen = _all_grfs[0]->grfid;
	_grfconfig_newgame.push_back(std::make_unique<GRFConfig>(*_all_grfs[0]));
	install("BOAT");
	EXPECT_EQ(_all_grfs.size(), 2u);
	IniFile ini;
	SaveGRFGroups(ini);

	const TempDirectory installed;
	_searchpaths[SP_INSTALLATION_DIR] = installed.path;
	this->dir.Write("data/main.grf", Begin("MINE").Bytes());
	installed.Write("data/main.grf", Begin("OLDS").Bytes());
	// The known archives are forgotten, as after a restart, so that the scan below has to find
	// them again.
	_tar_list.clear();
	_tar_filelist.clear();
	TarScanner::DoScan();
	// The groups are read before the files are scanned, and the choice must still lead to the file
	// from SHIP.
	LoadGRFGroups(ini);
	ScanNewGRFFiles();
	EXPECT_EQ(_all_grfs.size(), 4u);
	ASSERT_EQ(_grfconfig_newgame.size(), 1u);
	EXPECT_EQ(_grfconfig_newgame[0]->grfid, chosen);
	for (const auto &config : _all_grfs) {
		// Four files are called main.grf by now, so the listed name must be enough to open exactly
		// the file whose checksum was stored.
		GRFConfig opened(config->filename);
		EXPECT_TRUE(FillGRFDetails(&opened, false));
		EXPECT_EQ(opened.md5sum, config->md5sum);
	}
}
