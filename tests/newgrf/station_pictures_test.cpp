/** Pictures of stations that an add-on draws: they grow with their cargo, stand on slopes and wear their owner's
 * colours. */
#include <gtest/gtest.h>

#include "company/company_base.h"
#include "gfx/base_media.h"
#include "grid/slope_func.h"
#include "grid/tile_map.h"
#include "newgrf/station_spec.h"
#include "station/station.h"
#include "station/station_map.h"
#include "support/add_on_game.h"
#include "support/robot.h"
#include "support/scenery.h"

namespace {

// Draws an add-on's stations on a field of slopes, one station for each row, and checks that the
// view is the same in one piece and in many. The add-on must be loaded before its spec is looked
// up, and each station needs a place for that spec before its tiles can refer to it.
constexpr char STORE[] = R"(
add_on "STOR" "Storehouses" "For tests"
sprites station:
	empty = 14x8 company at -7 -4 * 2
	some = 14x16 company at -7 -12 * 2
	full = 14x26 company at -7 -22 * 2
look station heap: empty some full, loading full
station 0:
	station_class STOR, cargo_threshold 300
	sprite_layouts [[ground 1012, building @1069 recolour 0 at 0 0 0 size 16 5 8, building @1070 recolour 0 at 0 11 0 size 16 5 8]
		[ground 1011, building @1069 recolour 0 at 0 0 0 size 5 16 8, building @1070 recolour 0 at 11 0 0 size 5 16 8]]
use station 0: heap
)";

} // namespace

TEST(View, ShowsStationsOfAddOns)
{
	Robot::Play([](Robot &) {
		constexpr unsigned ROWS = 6;
		const TempDirectory dir;
		_searchpaths[SP_WORKING_DIR] = dir.path;
		dir.Write("data/store.grf", MakeAddOn(STORE).bytes);
		_grfconfig.emplace_back(std::make_unique<GRFConfig>("store.grf"));
		FillGRFDetails(_grfconfig.back().get(), false);
		GfxLoadSprites();
		const StationSpec *spec = GetCustomStationSpec(static_cast<StationClassID>(2), 0);
		ASSERT_NE(spec, nullptr);

		MakeFieldOfSlopes(ROWS, 1);
		_company_colours[0] = COLOUR_RED;
		_company_colours[1] = COLOUR_LIGHT_BLUE;
		for (unsigned row = 0; row < ROWS; row++) {
			Station *st = Station::Create(SlopeAt(0, row));
			// Two rows each get 1, 150 and 299 units, one amount in each third of the threshold of
			// 300.
			st->goods[0].cargo.Append(
				CargoPacket::Create(st->index, 0, static_cast<uint16_t>(1 + row / 2 * 149), ST_TOWN, 0));
			// The place belongs to this station's own list, so each row asks for its own.
			const int place = AllocateSpecToStation(spec, st, true);
			for (unsigned slope = 0; slope < NUM_SLOPES; slope++) {
				const TileIndex tile = SlopeAt(slope, row);
				if (IsSteepSlope(GetTileSlope(tile))) continue;
				// Owners take turns along the row, so both company colours appear at each amount
				// of cargo.
				const Owner owner = static_cast<Owner>(slope % 2);
				// The two rows with the same cargo differ in their axis, which shows both layouts.
				MakeRailStation(tile, owner, st->index, static_cast<Axis>(row % 2), 0, RAILTYPE_RAIL);
				SetCustomStationSpecIndex(tile, static_cast<uint8_t>(place));
			}
		}
		const ViewPort vp = WholeMap();
		const Picture whole = DrawView(vp, vp.width, vp.height);
		KeepPicture(whole, "stations of add-ons");
		// Pieces of 233 cut through buildings, which must still join up exactly.
		EXPECT_TRUE(DrawView(vp, 233, 233) == whole) << "there are seams";
		_grfconfig.clear();
	});
}
