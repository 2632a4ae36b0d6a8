/**
 * Files of the predecessor: their titles, runs and patches, and what their tiles become.
 */
#include "saveload/old_file.h"

#include <bit>
#include <cstring>

#include "company/economy.h"
#include "company/sign.h"
#include "files/old_savegame.h"
#include "grid/map.h"
#include "newgrf/grf_config.h"
#include "saveload/old_game.h"
#include "saveload/saveload_func.h"
#include "support/game_state.h"
#include "support/generated_world.h"
#include "support/temp_directory.h"
#include "town/town.h"

namespace {

// Fills the title with zeros to its full length, or cuts it, and appends a sum of 16 bits, low
// byte first. For "A" with length 1 the sum is 0x41, turned left by one bit 0x82, and with 0xAAAA
// mixed in 0xAA28, so 0x28 and 0xAA follow. The zeros count too, because the sum is turned for
// them as well.
std::string MakeTitle(std::string title, size_t length)
{
	title.resize(length);
	uint16_t sum = 0;
	// Bytes count as signed: 0xFC adds -4, not 252.
	for (const char c : title) sum = std::rotl(static_cast<uint16_t>(sum + static_cast<signed char>(c)), 1);
	sum ^= 0xAAAA;
	return title + static_cast<char>(sum) + static_cast<char>(sum >> 8);
}

// Overwrites bytes from place onwards and does not lengthen the image, so it must already reach
// that far.
void Put(std::string &image, size_t place, auto... bytes)
{
	for (const int byte : {static_cast<int>(bytes)...}) image[place++] = static_cast<char>(byte);
}

/** Alternating runs of both kinds. */
std::string Pack(const std::string &image)
{
	std::string packed;
	for (size_t i = 0; i < image.size();) {
		// At the end of the image nothing different is found, and min turns that npos into the
		// size.
		const size_t end = std::min(image.find_first_not_of(image[i], i), image.size());
		const size_t count = std::min<size_t>(end - i, 129);
		// A negative head repeats the next byte 1 - head times, and 0 announces one plain byte. So
		// "aaab" becomes -2, 'a', 0, 'b'. The limit of 129 gives -128, the lowest value a signed
		// byte holds.
		packed += static_cast<char>(1 - static_cast<int>(count));
		packed += image[i];
		i += count;
	}
	return packed;
}

constexpr size_t KZO_SIZE = 618873;
constexpr size_t MAP3 = 150714;

/** A map of grass with a town and a sign; `more` is room for more vehicles. */
std::string MakeImage(size_t more = 0)
{
	// What is not put in below stays zero. The town and the company stand before the vehicles and
	// keep their places, while names and signs stand behind them and move by the extra room.
	std::string image(KZO_SIZE + more, '\0');
	Put(image, 612, 50, 50, 0, 0, 0xC1, 0x20);                       // a town with a generated name
	Put(image, 338530, 0, 0x70, 0, 0, 0, 0, 0, 0, 0, 0, 0xE7, 0x70); // a company
	Put(image, 454898 + more + 32, 'G', 'r', 0xFC, 'n');
	// Words have their low byte first: 1, 0x78 is 0x7801, and 0, 4 is the x of 0x400 that
	// BecomeGames looks for.
	Put(image, 479090 + more, 1, 0x78, 0, 4, 0, 5); // the sign with the second name
	return image;
}

class OldFiles : public GeneratedWorld {
protected:
	void SetUp() override
	{
		GeneratedWorld::SetUp();
		Generate();
	}

	std::string Write(const std::string &image) const
	{
		return this->home.Write("old.ss1", MakeTitle("Over the hills", 47) + image);
	}
	static SaveOrLoadResult Load(const std::string &file) { return SaveOrLoad(file, SL_OLD_LOAD, NO_DIRECTORY); }

	TempDirectory home;
};

TEST_F(OldFiles, ShowTheirTitles)
{
	// The literal is split because a hex escape takes in all hex digits that follow, and the e
	// would become part of \xDF.
	std::string broken = MakeTitle("Gr\xFC\xDF"
								   "e",
		47);
	broken.back()++;
	// A title of 39 with its sum takes 41 bytes, one of 47 takes 49. The eight digits fill the
	// first file up to 49 too, so its size does not tell the two programs apart.
	const std::pair<std::string, std::string> CASES[] = {{MakeTitle("First", 39) + "12345678", "(KZQ) First"},
		{MakeTitle("Second", 47), "(KZO) Second"}, {broken, "(broken) Gr??e"}, {"short", "(broken) "}};
	for (const auto &[content, title] : CASES) {
		EXPECT_EQ(GetOldSaveGameName(this->home.Write("old.ss1", content)), title);
	}
	EXPECT_EQ(GetOldSaveGameName(this->home.path + "none"), "");
}

TEST_F(OldFiles, BecomeGames)
{
	ASSERT_EQ(Load(this->Write(Pack(MakeImage()))), SL_OK) << GetSaveLoadErrorString();
	EXPECT_EQ(MapSize(), 0x10000);
	EXPECT_EQ(Town::Get(0)->centre_tile, TileXY(50, 50));
	EXPECT_EQ(Sign::Get(0)->name, "Grün");
	EXPECT_EQ(Sign::Get(0)->x, 0x400);
	EXPECT_EQ(_economy.industry_change_increment, MapSize() / 31) << "nothing of the game before it counts";
}

/** The patch pack made room for more vehicles, and wrote behind the image. */
TEST_F(OldFiles, MayHaveBeenPatched)
{
	constexpr size_t ROOM = 850 * 128;
	std::string image = MakeImage(ROOM);
	// This byte goes with ROOM, which is 850 vehicles of 128 bytes, or 108,800 bytes.
	Put(image, MAP3, 1);
	// The mark and the number of chunks, 3, stand in the last six bytes of an area of 0x20000.
	// Each of the three chunks below has two bytes of type, four of length, low byte first, and
	// its content.
	Put(image, MAP3 + 0x1FFFA, 'K', 'Z', 'O', 'p', 3);
	image += {9, 0, 2, 0, 0, 0, 'a', 'b'};                                                     // nobody knows it
	image += {3, 0, 5, 0, 0, 0, 4, 3, 2, 1, 'c'};                                              // the version
	// The 15 bytes are three entries of five: four for the id and one that is 1 for an add-on in
	// use. That is true of the middle one alone, so one is expected in the list.
	image += {2, 0, 15, 0, 0, 0, 0, 0, 0, 0, 0, 'A', 'B', 'C', 'D', 1, 'E', 'F', 'G', 'H', 0}; // add-ons
	ASSERT_EQ(Load(this->Write(Pack(image))), SL_OK) << GetSaveLoadErrorString();
	EXPECT_EQ(Sign::Get(0)->name, "Grün") << "it stands behind the vehicles";
	ASSERT_EQ(_grfconfig.size(), 1);
	EXPECT_EQ(_grfconfig[0]->grfid, LettersToNumber("DCBA"));
	_grfconfig.clear();
}

/** Whatever is wrong with a file, the running game stays. */
TEST_F(OldFiles, AreReadThroughFirst)
{
	const std::string before = GameState();
	const std::string packed = Pack(MakeImage());
	std::string endless = MakeImage();
	Put(endless, MAP3 + 2, 1);
	// The chunk claims 0xFFFFFFFF bytes, and none follow.
	endless += {9, 0, -1, -1, -1, -1};
	std::string crowded = MakeImage();
	// Announces more vehicles, but the image has no room added for them.
	Put(crowded, MAP3, 76);
	for (const std::string &content :
		{std::string(), packed.substr(0, 50), packed.substr(0, packed.size() - 2), Pack(endless), Pack(crowded)}) {
		EXPECT_EQ(Load(this->Write(content)), SL_ERROR);
	}
	EXPECT_EQ(Load(this->home.Write("broken.ss1", std::string(100, 'x'))), SL_ERROR);
	// One look after the last attempt is enough, as a change made by an earlier one would still be
	// there.
	EXPECT_EQ(GameState(), before);
}

/** Bytes m1 to m5, with the type in front. */
using Bytes = std::array<int, 6>;

TEST_F(OldFiles, HaveOtherTiles)
{
	struct Case {
		OldProgram program;
		Bytes old;
		Bytes now;
	};
	// In the first two rows m4 is 0x36: with 0x40 set in m5 its upper half, 3, remains, and
	// without it the lower half, 6.
	constexpr Case CASES[] = {
		{KZO, {MP_RAILWAY, 1, 0, 0, 0x36, 0x41}, {MP_RAILWAY, 1, 0, 0, 3, 0x41}},
		{KZO, {MP_RAILWAY, 1, 0, 0, 0x36, 1}, {MP_RAILWAY, 1, 0, 0, 6, 1}},
		{KZO, {MP_STATION, 1, 2, 3, 4, 0x56}, {MP_STATION, 1, 2, 3, 0, 171}},
		{KZO, {MP_STATION, 1, 2, 3, 4, 0x57}, {MP_STATION, 1, 2, 3, 0, 168}},
		{KZQ, {11, 1, 0, 0, 0, 2}, {MP_RAILWAY, 1, 1, 1, 0, 2}},
		{KZQ, {MP_RAILWAY, 1, 0, 0, 0, 0x78}, {MP_RAILWAY, 1, 0xC0, 0xC0, 4, 0x42}},
		{KZQ, {MP_RAILWAY, 1, 7, 0, 0, 0xC1}, {MP_RAILWAY, 1, 0, 0, 0, 0xC1}},
		{KZQ, {MP_ROAD, 15, 4, 0, 0, 0x0A}, {MP_ROAD, 15, 5, 0, 0, 0x0A}},
		{KZQ, {MP_ROAD, 3, 4, 0, 0, 0x1A}, {MP_ROAD, 3, 4, 3, 0, 0x1A}},
		{KZQ, {MP_HOUSE, 1, 0xC5, 0, 0, 9}, {MP_HOUSE, 1, 6, 0xC0, 0, 9}},
		{KZQ, {MP_TREES, 16, 1, 0, 0, 0xDB}, {MP_TREES, 16, 1, 3, 0, 0xC3}},
		{KZQ, {MP_STATION, 1, 2, 0, 0, 9}, {MP_STATION, 1, 2, 1, 0, 1}},
		{KZQ, {MP_STATION, 1, 2, 0, 0, 0x4A}, {MP_STATION, 1, 2, 0, 0, 0x43}},
		{KZQ, {MP_INDUSTRY, 1, 2, 0, 0, 0x24}, {MP_INDUSTRY, 1, 2, 0, 0, 0x25}},
		{KZQ, {MP_INDUSTRY, 1, 2, 0, 0, 0x26}, {MP_INDUSTRY, 1, 2, 0, 0, 0x26}},
		{KZQ, {MP_INDUSTRY, 1, 2, 0, 0, 0x2B}, {MP_INDUSTRY, 1, 2, 0, 0, 0x2A}},
		{KZQ, {MP_INDUSTRY, 1, 2, 0, 0, 0x2C}, {MP_INDUSTRY, 1, 2, 0, 0, 0x2F}},
		{KZQ, {MP_TUNNELBRIDGE, 1, 9, 0, 0, 0x0B}, {MP_TUNNELBRIDGE, 1, 0, 1, 0, 3}},
		{KZQ, {MP_TUNNELBRIDGE, 1, 0, 0, 0, 0xA7}, {MP_TUNNELBRIDGE, 1, 0xA0, 1, 0, 0xA1}},
		{KZQ, {MP_TUNNELBRIDGE, 1, 0, 0, 0, 0xCB}, {MP_TUNNELBRIDGE, 1, 0, 0, 0, 0xCB}},
	};
	const TileIndex index = TileXY(5, 5);
	Tile &tile = _m[index];
	for (const Case &c : CASES) {
		// The whole map is converted, so it is cleared for each case, and no neighbour from an
		// earlier row has a say.
		std::memset(_m, 0, MapSize() * sizeof(*_m));
		const auto &[type, m1, m2, m3, m4, m5] = c.old;
		// The type takes the upper four bits of its byte, and the height below it is 0.
		tile = {static_cast<uint8_t>(type << 4), static_cast<uint8_t>(m1), static_cast<uint16_t>(m2),
			static_cast<uint8_t>(m3), static_cast<uint8_t>(m4), static_cast<uint8_t>(m5), 0};
		ConvertOldTiles(c.program);
		EXPECT_EQ((Bytes{tile.type_height >> 4, tile.m1, tile.m2, tile.m3, tile.m4, tile.m5}), c.now)
			<< type << ' ' << m5;
	}
}

} // namespace
