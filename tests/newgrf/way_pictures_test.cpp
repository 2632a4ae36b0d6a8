/** Ways of add-ons, and what moves on them and above, in the colours of two companies. */
#include <gtest/gtest.h>

#include <algorithm>
#include <climits>
#include <map>
#include <string>

#include "company/company_base.h"
#include "company/company_func.h"
#include "files/fileio.h"
#include "gfx/base_media.h"
#include "newgrf/grf_config.h"
#include "road/road_map.h"
#include "settings/climate_type.h"
#include "support/add_on.h"
#include "support/living_add_on.h"
#include "support/robot.h"
#include "support/scenery.h"
#include "support/temp_directory.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"

namespace {

/** Marks where each track lies, grey for its bed and red for its rails, and where each side of a canal is. */
constexpr char WAYS[] = R"(
add_on "WAYS" "Ways" "For tests"
sprites rail_type:
	bed = 20x6 grey at -10 12 * 2 8x4 grey at -4 5 8x4 grey at -4 22 6x6 grey at 16 13 6x6 grey at -22 13 20x4 pink at -10 8 * 10
look rail_type bed: bed
sprites rail_type:
	rails = 16x2 red at -8 14 * 2 6x1 red at -3 6 6x1 red at -3 24 2x4 red at 18 14 2x4 red at -20 14 16x1 red at -8 9 * 4
look rail_type rails: rails
sprites rail_type: road = 12x8 yellow at -6 12 * 2 2x8 red at -1 -8 * 8
look rail_type road: road
sprites rail_type: shed = 24x14 company at -12 -10 * 6
look rail_type shed: shed
sprites rail_type: fence = 10x4 green at -5 -3 * 8
look rail_type fence: fence
use rail_type 0..3: bed, 1 -> rails, 2 -> bed, 7 -> road, 8 -> shed, 9 -> fence
sprites canal: slope = 16x10 purple at -8 10 * 4
look canal slope: slope
use canal 0: slope
sprites canal: wall = 10x10 red at -5 -6 * 24
look canal wall: wall
use canal 1: wall
sprites canal: bank = 6x2 white at 8 8 6x2 white at 8 21 6x2 white at -14 21 6x2 white at -14 8 2x2 yellow at 0 4 * 8
look canal bank: bank
use canal 2: bank
)";

// Strings three parts together, half a tile apart, towards growing x or y, and lays tram road
// under each. With tiles 16 units wide the parts lie at 0, 8 and 16, so the first two share `tile`
// and the third stands on the next one.
void PutTram(TileIndex tile, Direction direction, EngineID engine)
{
	constexpr int PARTS = 3;
	constexpr int LENGTH = TILE_SIZE / 2;
	const bool along_x = direction == DIR_NE || direction == DIR_SW;
	RoadVehicle *before = nullptr;
	for (int part = 0; part < PARTS; part++) {
		RoadVehicle *v = RoadVehicle::Create();
		v->engine = engine;
		v->sprite_set = CUSTOM_VEHICLE_SPRITE;
		v->subtype = part == 0 ? RVST_FRONT : RVST_ARTICULATED_PART;
		v->road_type = ROADTYPE_TRAM;
		v->status = VS_RECOLOURED;
		v->direction = direction;
		v->x_pos = static_cast<int>(TileX(tile) * TILE_SIZE) + (along_x ? part * LENGTH : 8);
		v->y_pos = static_cast<int>(TileY(tile) * TILE_SIZE) + (along_x ? 8 : part * LENGTH);
		v->z_pos = TILE_HEIGHT;
		// Taken from the position and not from the argument, so that the third part gets its own
		// tile, and road is laid there too.
		v->tile = TileVirtXY(v->x_pos, v->y_pos);
		MakeRoadNormal(v->tile, along_x ? ROAD_X : ROAD_Y, ROADTYPES_TRAM, INVALID_TOWN, COMPANY_FIRST, COMPANY_FIRST);
		// Without this link each part would be its own `First()`, and the parts of one tram could
		// get different owners below.
		if (before != nullptr) before->SetNext(v);
		before = v;
		// Comes last, when position, direction and sprite set are known.
		v->UpdateViewport(true, true);
	}
}

// Makes the add-on in `text` the only one in use. Each call writes the same file again, so a
// second call replaces the add-on of the first. The file must be there before its details are
// read, and the details before the sprites are loaded.
void Use(const TempDirectory &dir, const std::string &text)
{
	_searchpaths[SP_AUTODOWNLOAD_DIR] = dir.path;
	dir.Write("data/ways.grf", MakeAddOn(text).bytes);
	_grfconfig.clear();
	FillGRFDetails(_grfconfig.emplace_back(std::make_unique<GRFConfig>("ways.grf")).get(), false);
	GfxLoadSprites();
}

/** At once, or in blocks. */
Picture DrawMap(int block = INT_MAX)
{
	// A block never exceeds the view, so the default of INT_MAX draws everything in one piece.
	const ViewPort vp = WholeMap();
	return DrawView(vp, std::min(vp.width, block), std::min(vp.height, block));
}
constexpr int BLOCK = 233;

} // namespace

// Draws each scene with the game's own ways and then with those of the add-on. The pictures must
// differ, and drawing in blocks must give the same as drawing at once.
TEST(View, ShowsWaysOfAddOns)
{
	const struct {
		const char *name;
		void (*make)();
		// Where this is set, the scene is not drawn in blocks at all.
		bool has_seams = false;
	} scenes[] = {
		{"rails of an add-on", MakeFieldOfRails},
		{"rails of an add-on on slopes", [] { MakeSlopesWithRails(RAIL_GROUND_GRASS, RAILTYPE_RAIL); }},
		{"canals of an add-on", MakeScenery},
		{"crossings of an add-on", MakeFieldOfRoads, true}, // where barriers stand in the wires of trams
	};
	Robot::Play([&](Robot &) {
		// Must be filled before the add-on is loaded, for afterwards the game's own ways are no
		// longer drawn.
		std::map<std::string, Picture> usual;
		for (const auto &[name, make, has_seams] : scenes) {
			make();
			usual[name] = DrawMap();
		}
		const TempDirectory dir;
		Use(dir, WAYS);
		for (const auto &[name, make, has_seams] : scenes) {
			// The map still holds the last scene of the loop above, so each has to be made again.
			make();
			const Picture picture = DrawMap();
			KeepPicture(picture, name);
			EXPECT_FALSE(picture == usual[name]) << name;
			EXPECT_TRUE(has_seams || DrawMap(BLOCK) == picture) << "there are seams in " << name;
		}
		_grfconfig.clear();
	});
}

TEST(View, ShowsTramsAndRotorsOfAddOns)
{
	Robot::Play([](Robot &) {
		const TempDirectory dir;
		while (Company::GetNumItems() < 2) DoStartupNewCompany(false);
		// Builds the whole scene anew for both pictures, so that they differ by nothing but the
		// text for the rotors.
		const auto draw = [&](const std::string &rotors) {
			Use(dir, LivingAddOn() + rotors);
			MakeSkyWithAircraft(CLIMATE_TEMPERATE);
			const EngineID tram = FindTramOfLivingAddOn();
			for (unsigned i = 0; i < 8; i++) {
				constexpr Direction DIRECTIONS[] = {DIR_NE, DIR_SE, DIR_SW, DIR_NW};
				// Two rows of four, one tram for each direction in a row: number 6 stands at 48,
				// 15 and heads south-west.
				PutTram(TileXY(40 + i % 4 * 4, 10 + i / 4 * 5), DIRECTIONS[i % 4], tram);
			}
			// Goes by the front part, so a tram has one owner throughout. Fronts with index 0 to 2
			// belong to the first company, 3 to 5 to the second, 6 to 8 to the first again.
			for (Vehicle *v : Vehicle::Iterate()) v->owner = static_cast<Owner>(v->First()->index / 3 % 2);
			return DrawMap();
		};
		const Picture usual = draw("");
		const Picture picture = draw(R"(
sprites aircraft: blade = 44x2 white at -22 -16 22x2 white at -11 -16 2x8 white at -1 -20
look aircraft rotor: blade
use aircraft 0..40: aged
use aircraft 0..40 behind: rotor
)");
		KeepPicture(picture, "trams and rotors of an add-on");
		EXPECT_FALSE(picture == usual) << "the rotors are the game's";
		EXPECT_TRUE(DrawMap(BLOCK) == picture) << "there are seams";
		// Shows that the trams are in the picture at all, as the comparison above could pass by
		// the rotors alone. It changes the scene and so has to follow the check for seams.
		for (RoadVehicle *v : RoadVehicle::Iterate()) v->status |= VS_HIDDEN;
		EXPECT_FALSE(DrawMap() == picture) << "there are no trams";
		_grfconfig.clear();
	});
}
