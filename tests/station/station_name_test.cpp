/*
 * Checks which default name a new station gets from its surroundings, and who may give it another
 * one. The fixture's helper creates a station, asks for its name and leaves the station in the
 * town. Each name given is thus taken for the stations that follow, and the order of the calls
 * decides the results. The last test renames stations by command and looks at length, uniqueness
 * and ownership.
 */
#include "catalogue/texts/error.h"
#include "catalogue/texts/industry.h"
#include "catalogue/texts/station.h"
#include "command/rename.h"
#include "map/tree_map.h"
#include "map/water_map.h"
#include "station/station.h"
#include "station/station_func.h"
#include "support/industry_world.h"

namespace {

/** The town's centre is at 30, 30. */
class StationNames : public IndustryWorld {
protected:
	Station *Name(TileIndex tile, StationNaming naming = STATIONNAMING_RAIL)
	{
		Station *st = Station::Create(tile);
		st->town = this->town;
		st->owner = this->company->index;
		// The town is set first, because the generator learns about it only through the station
		// that it is handed.
		st->default_name = GenerateStationName(st, tile, naming);
		return st;
	}
};

TEST_F(StationNames, TellWhatIsThere)
{
	// This lays sea at x 8 to 11 and trees at x 50 to 53, both at y 50 and 51, around the two
	// tiles that the table expects to be named after them.
	for (int x = 8; x < 12; x++) {
		for (int y = 50; y < 52; y++) {
			MakeSea(TileXY(x, y));
			MakeTree(TileXY(x + 42, y), TREE_TEMPERATE, 0, 3, TREE_GROUND_GRASS, 3);
		}
	}
	ASSERT_NE(Found(COAL_MINE, TileXY(8, 8)), nullptr);
	SetTileHeight(TileXY(40, 40), 2);
	SetTileHeight(TileXY(42, 42), 0);

	struct Case {
		TileIndex tile;
		StringID name;
		StationNaming naming = STATIONNAMING_RAIL;
	};
	// The rows depend on their order. The same tile is used four times, and each time the better
	// names are already taken, so the next one follows. The dock's second row works in the same
	// way.
	const Case cases[] = {
		{TileXY(37, 23), TXT_STATION_DEFAULT_NAME_TOWN},
		{TileXY(37, 23), TXT_STATION_DEFAULT_NAME_CENTRAL},
		{TileXY(37, 23), TXT_STATION_DEFAULT_NAME_WEST},
		{TileXY(37, 23), TXT_STATION_DEFAULT_NAME_SPARE_JUNCTION},
		{TileXY(22, 22), TXT_STATION_DEFAULT_NAME_NORTH},
		{TileXY(22, 38), TXT_STATION_DEFAULT_NAME_EAST},
		{TileXY(38, 38), TXT_STATION_DEFAULT_NAME_SOUTH},
		{TileXY(40, 40), TXT_STATION_DEFAULT_NAME_HEIGHTS},
		{TileXY(42, 42), TXT_STATION_DEFAULT_NAME_VALLEY},
		{TileXY(10, 50), TXT_STATION_DEFAULT_NAME_LAKESIDE},
		{TileXY(52, 50), TXT_STATION_DEFAULT_NAME_WOODS},
		{TileXY(8, 7), TXT_STATION_DEFAULT_NAME_MINES},
		{TileXY(30, 30), TXT_STATION_DEFAULT_NAME_AIRPORT, STATIONNAMING_AIRPORT},
		{TileXY(30, 30), TXT_STATION_DEFAULT_NAME_HELIPORT, STATIONNAMING_HELIPORT},
		{TileXY(30, 30), TXT_STATION_DEFAULT_NAME_OILFIELD, STATIONNAMING_OILRIG},
		{TileXY(30, 30), TXT_STATION_DEFAULT_NAME_DOCKS, STATIONNAMING_DOCK},
		{TileXY(30, 30), TXT_STATION_DEFAULT_NAME_SPARE_GATE, STATIONNAMING_DOCK},
	};
	for (const Case &c : cases) {
		EXPECT_EQ(this->Name(c.tile, c.naming)->default_name, c.name) << TileX(c.tile) << " " << TileY(c.tile);
	}
	// Six more stations use up what is left for this tile, so the one after them gets a number.
	for (int i = 0; i < 6; i++) this->Name(TileXY(30, 30));
	EXPECT_EQ(this->Name(TileXY(30, 30))->default_name, TXT_STATION_DEFAULT_NAME_NUMBERED);
}

/** An add-on's industries can give their names, each to one station of a town. */
TEST_F(StationNames, ComeFromIndustriesThatHaveOne)
{
	ASSERT_NE(Found(COAL_MINE, TileXY(8, 8)), nullptr);
	// Any text will do here; what counts is that the industry now has one for stations.
	_industry_specs[COAL_MINE].station_name_text = TXT_INDUSTRY_OIL_RIG;
	EXPECT_EQ(this->Name(TileXY(8, 7))->name_industry_type, COAL_MINE);
	// The second station can't take the industry's name again and doesn't fall back to the usual
	// one for mines. It gets its name from its direction, since 8, 7 lies north of the centre.
	EXPECT_EQ(this->Name(TileXY(8, 7))->default_name, TXT_STATION_DEFAULT_NAME_NORTH); // no mines either
}

TEST_F(StationNames, AreGivenByTheirOwners)
{
	const Station *a = this->Name(TileXY(20, 20));
	const Station *b = this->Name(TileXY(40, 20));
	const auto rename = [](const Station *st, const std::string &name) {
		return DoCommand(0, NewName{st->index, name}, DCF_EXECUTE, CMD_RENAME_STATION);
	};
	EXPECT_TRUE(rename(a, std::string(30, 'a')).Succeeded());
	EXPECT_TRUE(rename(b, std::string(31, 'b')).Failed());
	for (const Station *st : {a, b}) {
		// The name is refused even to the station that already bears it, as a is in this loop too.
		EXPECT_EQ(rename(st, std::string(30, 'a')).GetErrorMessage(), TXT_ERROR_NAME_NOT_UNIQUE);
	}
	EXPECT_TRUE(rename(a, "").Succeeded());
	EXPECT_EQ(a->custom_name, "");

	// From here to the end of the test no company acts, so the owner's right to rename is gone.
	const ActAs nobody(OWNER_NONE);
	EXPECT_TRUE(rename(a, "Mine").Failed());
}

} // namespace
