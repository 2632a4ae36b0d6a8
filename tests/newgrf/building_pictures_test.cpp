/** Houses and industries of add-ons as players see them. With a folder in QUARVEX_PICTURES it leaves them there. */
#include <gtest/gtest.h>

#include "files/fileio.h"
#include "gfx/base_media.h"
#include "grid/map.h"
#include "grid/slope_func.h"
#include "industry/industry.h"
#include "newgrf/grf_config.h"
#include "newgrf/override.h"
#include "newgrf/reload.h"
#include "support/add_on.h"
#include "support/robot.h"
#include "support/scenery.h"
#include "support/temp_directory.h"
#include "town/house.h"
#include "town/town.h"

namespace {

// The first letter is in the lowest byte. The letters must be those after add_on below, or GetID
// finds neither building.
constexpr uint32_t GRFID = 'L' | 'O' << 8 | 'O' << 16 | 'K' << 24;

/** Each building has a picture for each stage: it rises from a foundation to its full height. */
constexpr char BUILDINGS[] = R"(
add_on "LOOK" "Buildings" "For tests"
house 0: substitute 2, building_flags 1, random_colour 1 5 9 13, callback_mask 0x10
sprites house: wall = 40x8 company at -20 -4 40x16 company at -20 -12 40x28 company at -20 -24 40x40 company at -20 -36
layout house building: ground 1420, building wall recolour 0 at 0 0 0 size 16 16 40
use house 0: building
industry_tile 0: substitute 0
sprites industry_tile: shaft = 30x8 white at -15 -4 30x16 white at -15 -12 30x28 white at -15 -24 30x40 red at -15 -36
layout industry_tile tower: ground 3924, building shaft at 1 1 0 size 14 14 40
use industry_tile 0: tower
industry 0: substitute 0, layouts [[0 0 @0]]
)";

// As many as there are pictures in each sprite set below; on every slope so many tiles go to the
// house and as many to the industry.
constexpr unsigned STAGES = 4;

} // namespace

TEST(AddOnBuildings, RiseOnEverySlope)
{
	// Draws all buildings in a game of its own. The picture is declared outside because the game
	// ends with Robot::Play, while its result must last.
	const auto draw = [](const std::string &text) {
		Picture picture;
		Robot::Play([&](Robot &) {
			const TempDirectory dir;
			_searchpaths[SP_AUTODOWNLOAD_DIR] = dir.path;
			// The file has to lie in the searched folder before its details are read, and its
			// entry must be in _grfconfig before the sprites are loaded.
			dir.Write("data/look.grf", MakeAddOn(text).bytes);
			_grfconfig.clear();
			FillGRFDetails(_grfconfig.emplace_back(std::make_unique<GRFConfig>("look.grf")).get(), false);
			GfxLoadSprites();
			// The file calls both its buildings 0; the game gives them numbers of its own, which
			// are known only after loading.
			const HouseID house = _house_mngr.GetID(0, GRFID);
			const IndustryGfx gfx = _industile_mngr.GetID(0, GRFID);
			ASSERT_LT(house, NUM_HOUSES);
			ASSERT_LT(gfx, NUM_INDUSTRYTILES);

			MakeFieldOfSlopes(2 * STAGES, 1);
			const TownID town = Town::Create(TileXY(1, 1))->index;
			const Industry *industry = Industry::Create();
			for (unsigned slope = 0; slope < NUM_SLOPES; slope++) {
				for (unsigned stage = 0; stage < STAGES; stage++) {
					// Each slope has eight tiles in a row: the house in stages 0 to 3, then the
					// industry in the same stages.
					const TileIndex house_tile = SlopeAt(slope, stage), tile = SlopeAt(slope, STAGES + stage);
					// Nothing is built on steep slopes, so those places stay empty in the picture.
					if (IsSteepSlope(GetTileSlope(tile))) continue;
					MakeHouseTile(house_tile, town, 0, stage, house, 0, 0);
					MakeIndustry(tile, industry->index, gfx, 0, WATER_CLASS_INVALID);
					SetIndustryConstructionStage(tile, stage);
					SetIndustryCompleted(tile, stage == INDUSTRY_COMPLETED);
				}
			}
			const ViewPort vp = WholeMap();
			picture = DrawView(vp, vp.width, vp.height);
			_grfconfig.clear();
		});
		return picture;
	};
	const Picture usual = draw(BUILDINGS);
	KeepPicture(usual, "buildings of an add-on");
	// The same file with one change: asked by callback 0x1E, the house answers 778, which
	// recolours it. If the answer were ignored, both pictures would be equal and the last check
	// would fail.
	const Picture yellow = draw(std::string(BUILDINGS) + R"(
choose house painted: callback
	0 -> building
	0x1E -> 778
	else -> none
use house 0: painted
)");
	KeepPicture(yellow, "yellow buildings of an add-on");
	EXPECT_FALSE(usual == yellow);
}

TEST(AddOnBuildings, LookLikeTheirModelsWhenTheirFileIsGone)
{
	Robot::Play([](Robot &) {
		const TempDirectory dir;
		_searchpaths[SP_AUTODOWNLOAD_DIR] = dir.path;
		dir.Write("data/look.grf", MakeAddOn(std::string(BUILDINGS) + "industry_tile 1: substitute 7\n").bytes);
		_grfconfig.clear();
		FillGRFDetails(_grfconfig.emplace_back(std::make_unique<GRFConfig>("look.grf")).get(), false);
		GfxLoadSprites();

		MakeFlatLand(1);
		const TileIndex tile = TileXY(32, 32);
		// The number has to be fetched while the file is loaded. Afterwards the tile on the map
		// still carries it, though nothing defines its looks any more.
		const IndustryGfx gone = _industile_mngr.GetID(1, GRFID);
		MakeIndustry(tile, Industry::Create()->index, gone, 0, WATER_CLASS_INVALID);
		SetIndustryCompleted(tile, true);
		_grfconfig.clear();
		ReloadNewGRFData();
		const ViewPort vp = WholeMap();
		const auto draw = [&](IndustryGfx gfx) {
			// Both pictures show the same tile on the same land, so they can differ only by what
			// is drawn for the number.
			SetIndustryGfx(tile, gfx);
			return DrawView(vp, vp.width, vp.height);
		};
		EXPECT_TRUE(draw(gone) == draw(7));
		// There is no model 255, so tile 0 is drawn instead.
		_industile_mngr.slots[gone] = {.substitute = 255}; // as a damaged savegame may say
		EXPECT_TRUE(draw(gone) == draw(0));
	});
}
