/** Houses of all towns, and their building sites. */
#include "../houses.h"

#include "tiles.h"

namespace art::world {

namespace {

using Build = Model (*)();

/** What a house stands on, for the colour of its shadow. */
enum On : uint8_t { GRASS = 89, PAVING = 18, SNOW_GROUND = 132, SAND_GROUND = 36, EARTH_GROUND = 105 };

// A house of one tile. The tables hold the function that builds a model, not the model itself, so
// they can be constexpr and nothing is built before a group draws it. A row without a third value
// stands on paving.
struct House {
	int number;
	Build build;
	On on = PAVING;
};

constexpr int HEIGHT = 122; ///< what stands higher leaves remains on the screen

// One frame serves all these houses, and Trimmed takes off what stays empty around them, so the
// tables need no sizes. A house whose picture has to keep its corner must not come through here;
// the lift group calls Render by itself for that reason.
Picture DrawHouse(const Model &model, On on, double outline = 1)
{
	return Trimmed(Render(model, {-31, -HEIGHT, 33, 31}, {.outline = outline, .shadow = on}));
}

// Numbers that are missing in between are put by others: 04 and 05 by the lift group, 07, 20 and
// 32 from LARGE, together with the numbers that follow those three.
constexpr House TEMPERATE[] = {
	{SPR_HOUSE_00, WhiteOfficeTower},
	{SPR_HOUSE_01, Office},
	{SPR_HOUSE_02, SmallFlats, GRASS},
	{SPR_HOUSE_03, Church, GRASS},
	{SPR_HOUSE_06, Terrace},
	{SPR_HOUSE_09, Rider},
	{SPR_HOUSE_10, Fountain},
	{SPR_HOUSE_11, Park, GRASS},
	{SPR_HOUSE_12, PondPark, GRASS},
	{SPR_HOUSE_13, BusinessCentre},
	{SPR_HOUSE_14, Shops},
	{SPR_HOUSE_15, CornerShop},
	{SPR_HOUSE_16, Store},
	{SPR_HOUSE_17, SilverTerraces},
	{SPR_HOUSE_18, Warehouse},
	{SPR_HOUSE_19, Administration},
	{SPR_HOUSE_24, Halftimbered},
	{SPR_HOUSE_25, Cottages, GRASS},
	{SPR_HOUSE_26, Pair, GRASS},
	{SPR_HOUSE_27, RoundFlats},
	{SPR_HOUSE_28, TallFlats, GRASS},
	{SPR_HOUSE_29, Tenement},
	{SPR_HOUSE_30, SlabTower, GRASS},
	{SPR_HOUSE_31, Theatre},
	{SPR_HOUSE_36, SlantedTower},
	{SPR_HOUSE_39, Cinema},
};

constexpr House TROPIC[] = {
	{SPR_HOUSE_78, WhiteHouse, GRASS},
	{SPR_HOUSE_79, ClayHouse, GRASS},
	{SPR_HOUSE_80, Arcade, GRASS},
	{SPR_HOUSE_81, DesertHomes, SAND_GROUND},
	{SPR_HOUSE_82, StairFlats},
	{SPR_HOUSE_83, Mission},
	{SPR_HOUSE_84, Villa, GRASS},
	{SPR_HOUSE_85, WhiteFlats},
	{SPR_HOUSE_86, StiltFlats},
	{SPR_HOUSE_89, OldTropicFlats},
	{SPR_HOUSE_90, GoldenTower},
};

/** Each is followed by the same house under snow. */
constexpr House ARCTIC[] = {
	{SPR_HOUSE_37, LogHouse, GRASS},
	{SPR_HOUSE_44, RedFlats, GRASS},
	{SPR_HOUSE_46, YellowHouse, GRASS},
	{SPR_HOUSE_48, TurfCottage, GRASS},
	{SPR_HOUSE_50, CopperOffice},
	{SPR_HOUSE_52, BlueOffice},
	{SPR_HOUSE_54, StripedOffice},
	{SPR_HOUSE_56, HunterHut, GRASS},
	{SPR_HOUSE_58, VillageShop, GRASS},
	{SPR_HOUSE_60, WhiteChurch, GRASS},
	{SPR_HOUSE_62, BlueHouse, GRASS},
	{SPR_HOUSE_64, TurretHouse},
	{SPR_HOUSE_70, GlassShop},
	{SPR_HOUSE_72, DarkTower},
};

constexpr House TOYLAND[] = {
	{SPR_HOUSE_91, BlockChurch, GRASS},
	{SPR_HOUSE_92, BrickHouse, GRASS},
	{SPR_HOUSE_93, ShoeBox, GRASS},
	{SPR_HOUSE_94, DrumHouse, GRASS},
	{SPR_HOUSE_95, LanternHouse, GRASS},
	{SPR_HOUSE_96, CuckooClock, GRASS},
	{SPR_HOUSE_97, BirdHouse, GRASS},
	{SPR_HOUSE_98, AlphabetTower},
	{SPR_HOUSE_101, RingTower},
	{SPR_HOUSE_102, BeeHive, GRASS},
	{SPR_HOUSE_103, Thimble, GRASS},
	{SPR_HOUSE_104, MusicBox},
	{SPR_HOUSE_105, DrawerChest},
	{SPR_HOUSE_106, RocketTower},
	{SPR_HOUSE_107, TinDrummer},
	{SPR_HOUSE_108, SnowGlobe, GRASS},
	{SPR_HOUSE_109, CakeShop},
};

// A house over tiles_x by tiles_y tiles takes that many numbers in a row, so a stadium of 2 by 2
// tiles at number n also fills n + 1 to n + 3.
struct LargeHouse {
	SetFile file;
	int number; ///< of the north tile; the others follow
	Build build;
	int tiles_x, tiles_y;
	On on = PAVING;
	// 0 means that there is no snowy version. Otherwise this starts a second run, as long as the
	// first: the mountain hotel fills two numbers from SPR_HOUSE_66 bare and two from SPR_HOUSE_68
	// snowy.
	int snowy = 0; ///< the same house under snow
};

// Values go by position, so a row with a snowy number has to name its ground too, even where that
// is the default PAVING.
constexpr LargeHouse LARGE[] = {
	{SetFile::BASE, SPR_HOUSE_07, Hotel, 1, 2},
	{SetFile::BASE, SPR_HOUSE_20, OldStadium, 2, 2, GRASS},
	{SetFile::BASE, SPR_HOUSE_32, NewStadium, 2, 2},
	{SetFile::BASE, SPR_HOUSE_40, ShoppingCentre, 2, 2},
	{SetFile::BASE, SPR_HOUSE_66, MountainHotel, 1, 2, GRASS, SPR_HOUSE_68},
	{SetFile::BASE, SPR_HOUSE_74, OfficeSlab, 2, 1, PAVING, SPR_HOUSE_76},
	{SetFile::BASE, SPR_HOUSE_87, TwinSlabs, 2, 1},
	{SetFile::TOYLAND, SPR_HOUSE_99, ToyCarriage, 1, 2, GRASS},
};

// Number and ground are arguments and don't come from the house, because the large group calls
// this a second time for the snowy run. The numbers rise in the order in which RenderTiles gives
// the tiles.
void PutLarge(Sheet &sheet, const LargeHouse &house, const Model &model, int number, On on)
{
	const double outline = house.file == SetFile::TOYLAND ? 2.2 : 1;
	for (const Picture &part :
		RenderTiles(model, house.tiles_x, house.tiles_y, HEIGHT, {.outline = outline, .shadow = on})) {
		sheet.Put(house.file, number++, Trimmed(part));
	}
}

const Group temperate("world houses temperate", [](Sheet &sheet) {
	for (const House &house : TEMPERATE) sheet.Put(SetFile::BASE, house.number, DrawHouse(house.build(), house.on));
});

const Group tropic("world houses tropic", [](Sheet &sheet) {
	for (const House &house : TROPIC) sheet.Put(SetFile::BASE, house.number, DrawHouse(house.build(), house.on));
	// A fresh model, so the palms stay off the rider that the temperate group draws. The result
	// goes to the tropic file under its own number.
	Model rider = Rider();
	Palm(rider, 2.6, 13, 14);
	Palm(rider, 13, 2.6, 15, .4);
	sheet.Put(SetFile::TROPIC, SPR_HOUSE_09_TROPIC, DrawHouse(rider, PAVING));
	sheet.Put(SetFile::TROPIC, SPR_HOUSE_10_TROPIC, DrawHouse(TiledFountain(), PAVING));
});

const Group arctic("world houses arctic", [](Sheet &sheet) {
	for (const House &house : ARCTIC) {
		const Model model = house.build();
		sheet.Put(SetFile::BASE, house.number, DrawHouse(model, house.on));
		// The snowy picture takes the next number, 38 for the log house at 37, so two rows of
		// ARCTIC must not hold neighbouring numbers.
		sheet.Put(SetFile::BASE, house.number + 1, DrawHouse(Snowed(model), SNOW_GROUND));
	}
});

const Group toyland("world houses toyland", [](Sheet &sheet) {
	for (const House &house : TOYLAND)
		sheet.Put(SetFile::TOYLAND, house.number, DrawHouse(house.build(), house.on, 2.2));
});

const Group large("world houses large", [](Sheet &sheet) {
	for (const LargeHouse &house : LARGE) {
		const Model model = house.build();
		PutLarge(sheet, house, model, house.number, house.on);
		if (house.snowy != 0) PutLarge(sheet, house, Snowed(model), house.snowy, SNOW_GROUND);
	}
});

const Group lift("world houses with lifts", [](Sheet &sheet) {
	// the lift is placed from the picture's corner, so this house keeps its frame
	const Model tower = LiftTower();
	// The rows start at -46 here and not at -HEIGHT. Both pictures share this frame untrimmed, so
	// one position of the lift suits the bare and the snowy tower.
	constexpr Frame EXACT = {-31, -46, 33, 31};
	sheet.Put(SetFile::BASE, SPR_HOUSE_04, Render(tower, EXACT, {.shadow = PAVING}));
	sheet.Put(SetFile::BASE, SPR_HOUSE_05, Render(Snowed(tower), EXACT, {.shadow = SNOW_GROUND}));
	Picture cabin(7, 9, 0, 0, 20);
	// The fills overlap and the later one wins: the second repaints the top row of the first, the
	// third a block of 2 by 4 inside it. Swapping them would hide the details.
	cabin.Fill(1, 1, 5, 6, 68);
	cabin.Fill(1, 1, 5, 1, 69);
	cabin.Fill(3, 3, 2, 4, 146);
	cabin.Fill(0, 7, 7, 2, 17);
	sheet.Put(SetFile::BASE, SPR_LIFT, cabin);
});

const Group sites("world building sites", [](Sheet &sheet) {
	sheet.Put(SetFile::BASE, SPR_SITE_PIT, DrawHouse(SitePit(), EARTH_GROUND));
	// Added to a number, second counts as 0 or 1, so each kind of site takes two numbers in a row,
	// the one for false first.
	for (const bool second : {false, true}) {
		sheet.Put(SetFile::BASE, SPR_SITE_COTTAGE + second, DrawHouse(CottageSite(second), EARTH_GROUND));
		sheet.Put(SetFile::BASE, SPR_SITE_BLOCK + second, DrawHouse(BlockSite(second), EARTH_GROUND));
		sheet.Put(SetFile::BASE, SPR_SITE_TOWER + second, DrawHouse(TowerSite(second), EARTH_GROUND));
		sheet.Put(SetFile::BASE, SPR_SITE_HALL + second, DrawHouse(HallSite(second), EARTH_GROUND));
	}
});

} // namespace

} // namespace art::world
