#include "rail/pbs.h"
#include "station/station.h"
#include "station/station_map.h"
#include "support/land_world.h"

namespace {

using Platforms = LandWorld;

/** A row of six tiles: four of one platform, then one of another type of rail, and one that runs across. */
TEST_F(Platforms, EndWhereTrainsCannotGoOn)
{
	const TileIndex first = TileXY(0, 20); // at the border of the map
	const Station *const st = Station::Create(first);
	const Owner owner = this->company->index;
	for (int x = 0; x < 4; x++) MakeRailStation(first + x, owner, st->index, AXIS_X, 0, RAILTYPE_RAIL);
	MakeRailStation(first + 4, owner, st->index, AXIS_X, 0, RAILTYPE_MAGLEV);
	MakeRailStation(first + 5, owner, st->index, AXIS_Y, 0, RAILTYPE_MAGLEV);

	EXPECT_EQ(st->GetPlatformLength(first + 1), 4u);
	EXPECT_EQ(st->GetPlatformLength(first + 1, DIAGDIR_SW), 3u);
	EXPECT_EQ(st->GetPlatformLength(first + 1, DIAGDIR_NE), 2u);
	EXPECT_EQ(st->GetPlatformLength(first + 4), 1u);
	EXPECT_EQ(st->GetPlatformLength(first + 5), 1u);

	SetRailStationPlatformReservation(first + 1, DIAGDIR_SW, true);
	for (int x = 0; x < 6; x++) EXPECT_EQ(HasStationReservation(first + x), x >= 1 && x < 4) << x;
	SetRailStationPlatformReservation(first + 3, DIAGDIR_NE, false);
	for (int x = 0; x < 6; x++) EXPECT_FALSE(HasStationReservation(first + x)) << x;
}

} // namespace
