/** Views of a small world, drawn with the game's own pictures. */
#include <gtest/gtest.h>

#include "base/date_func.h"
#include "base/random_func.h"
#include "catalogue/sprites.h"
#include "gfx/base_media.h"
#include "gfx/blitter/factory.h"
#include "gfx/palette.h"
#include "grid/tile_map.h"
#include "map/clear_map.h"
#include "map/tree_map.h"
#include "map/unmovable_map.h"
#include "map/water_map.h"
#include "settings/client_settings.h"
#include "settings/climate_type.h"
#include "settings/game_settings.h"
#include "station/station_map.h"
#include "support/paths.h"
#include "support/robot.h"
#include "support/scenery.h"
#include "support/test_pictures.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/engine.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_move.h"

// Draws whole maps of made scenery, roads, rails, stations, vehicles, buildings and a saved game,
// and keeps many of the pictures to be looked at. Since few of them have a reference, the checks
// mostly compare drawings with each other: in one go against in pieces, with one blitter against
// another, or before against after an update. DrawField bundles this for the tests that show all
// kinds of something. Where the climate changes, it is set first, then the sprites are loaded, and
// only then is anything drawn.
TEST(View, IsTheSameWithEveryBlitterAndInPieces)
{
	Robot::Play([](Robot &) {
		MakeScenery();
		const ViewPort vp = WholeMap();
		Picture first;
		for (const char *blitter : {"32bpp-anim", "32bpp-simple", "32bpp-optimized"}) {
			BlitterFactoryBase::ChooseBlitter(blitter);
			// All blitters start at the same step of the palette animation; otherwise moving
			// colours would differ between the pictures.
			_palette_animation_counter = 0;
			// Sprites are loaded anew after the change, as each blitter has its own way to store
			// them.
			GfxLoadSprites();
			const Picture whole = DrawView(vp, vp.width, vp.height);
			KeepPicture(whole, blitter);
			// The first blitter sets the standard for the others, so its own comparison passes by
			// itself.
			if (first.width == 0) first = whole;
			EXPECT_TRUE(whole == first) << blitter;
		}
		// The pieces are drawn with the last blitter of the list but compared with the picture of
		// the first.
		for (const int size : {150, 233, 501}) EXPECT_TRUE(DrawView(vp, size, size) == first) << "seams after " << size;
	});
}

TEST(View, HasTheSameColoursInBothPalettes)
{
	const auto draw = [](const char *palette) {
		// The picture is declared outside the game and filled by reference, so that it outlives
		// the run.
		Picture whole;
		const auto play = [&whole](Robot &) {
			MakeScenery();
			_palette_animation_counter = 0;
			DoPaletteAnimations();
			const ViewPort vp = WholeMap();
			whole = DrawView(vp, vp.width, vp.height);
		};
		// The palette is chosen at the start, so each one needs a run of its own. The same seed
		// goes to both, to keep chance from making them differ.
		Robot::Play(play, {"-i", palette, "-G", "1", "-g"});
		KeepPicture(whole, std::string("palette ") + palette);
		return whole;
	};
	const Picture dos = draw("0"), windows = draw("1");
	int greatest = 0; // some greys are a little off
	for (size_t i = 0; i < dos.pixels.size(); i++) {
		const Colour a(dos.pixels[i]), b(windows.pixels[i]);
		// The largest difference of any one channel counts: 100, 100, 100 against 104, 97, 100
		// gives 4.
		greatest = std::max({greatest, std::abs(a.r() - b.r()), std::abs(a.g() - b.g()), std::abs(a.b() - b.b())});
	}
	EXPECT_LE(greatest, 12);
}

TEST(View, IsShownFromFarAway)
{
	Robot::Play([](Robot &) {
		MakeScenery();
		constexpr TreeType WIDE = static_cast<TreeType>(TREE_RAINFOREST + 1);
		// All trees become one kind, so that its picture crosses the edges of pieces all over the
		// map.
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			if (IsTileType(tile, MP_TREES)) MakeTree(tile, WIDE, 3, 3, TREE_GROUND_GRASS, 3);
		}
		for (ZoomLevel zoom = ZOOM_OUT_2X; zoom < ZOOM_END; ++zoom) {
			const ViewPort vp = WholeMap(zoom);
			const Picture whole = DrawView(vp, vp.width, vp.height);
			KeepPicture(whole, "world from " + std::to_string(zoom));
			// At the farthest level a piece of 9 pixels spans 72 in the world, hardly more than
			// the 64 of one tile, so nearly everything is cut somewhere.
			EXPECT_TRUE(DrawView(vp, 9, 9) == whole) << "there are seams at level " << int{zoom};
		}
	});
}

/** Each vehicle stands in one place of the hash that the view asks, however far its picture reaches. */
TEST(View, ShowsVehiclesWithoutSeams)
{
	Robot::Play([](Robot &) {
		MakeScenery();
		SetRandomSeed(1); // clouds that lie in each other may be drawn in any order
		// The count also serves as the index of the first vehicle made below, which holds as long
		// as the numbers before it have no gaps.
		const unsigned first = Vehicle::GetNumItems();
		for (int i = 0; i < 200; i++) {
			// The two coordinates are drawn in separate statements, so their order, and with it
			// the scene, is the same in each run.
			const int x = RandomRange(MapMaxX() * TILE_SIZE);
			const int y = RandomRange(MapMaxY() * TILE_SIZE);
			Vehicle *v = CreateEffectVehicleAbove(x, y, 0, static_cast<EffectVehicleType>(i % EV_END));
			if (i % EV_END != EV_EXPLOSION_LARGE) continue;
			v->image += 8; // when it is largest
			// The image was changed by hand, so the vehicle has to be placed anew for the larger
			// picture to be taken into account.
			VehicleMove(v, false);
		}
		EXPECT_EQ(Vehicle::GetNumItems(), first + 200);
		const ViewPort vp = WholeMap();
		const Picture whole = DrawView(vp, vp.width, vp.height);
		KeepPicture(whole, "smoke and explosions");
		for (const int size : {64, 233}) EXPECT_TRUE(DrawView(vp, size, size) == whole) << "there are seams";
		for (ZoomLevel zoom = ZOOM_OUT_2X; zoom < ZOOM_END; ++zoom) {
			const ViewPort far = WholeMap(zoom);
			EXPECT_TRUE(DrawView(far, 9, 9) == DrawView(far, far.width, far.height)) << "seams at level " << int{zoom};
		}

		// Hiding a single vehicle must change the picture. This shows that the vehicles were drawn
		// at all, without which the seam checks would prove little.
		Vehicle::Get(first)->status |= VS_HIDDEN;
		EXPECT_FALSE(DrawView(vp, vp.width, vp.height) == whole);
	});
}

/** Nobody keeps the pictures of vehicles up to date that are far from all views: they must be right when one comes. */
TEST(View, IsUpToDateWhereverThePlayerLooks)
{
	const auto play = [](Robot &robot) {
		int places = 0;
		for (const Vehicle *v : Vehicle::Iterate()) {
			// Every sixteenth index is enough, as each place costs two drawings and an update of
			// all vehicles.
			if (!v->IsPrimaryVehicle() || v->IsHidden() || v->index % 16 != 0) continue;
			places++;
			robot.Wait(10);
			const Point middle = RemapCoords(v->x_pos, v->y_pos, v->z_pos);
			// A view of 320 by 240 with the vehicle in its middle, hence the offsets of 160 and
			// 120.
			const ViewPort vp = {0, 0, 320, 240, middle.x - 160, middle.y - 120, 320, 240};
			const Picture seen = DrawView(vp, vp.width, vp.height);
			// The update has to come after the first drawing. It forces the pictures of trains,
			// road vehicles and ships to be right, so a difference means that the first drawing
			// used an old one.
			for (Vehicle *u : Vehicle::Iterate()) {
				if (u->type <= VEH_SHIP && !u->IsHidden()) u->UpdateViewport(true, true);
			}
			EXPECT_TRUE(DrawView(vp, vp.width, vp.height) == seen) << v->index;
		}
		// The saved game must hold enough visible vehicles for the comparison to mean something.
		EXPECT_GT(places, 20);
	};
	Robot::Play(play, {"-g", SOURCE_DIR + std::string("/tests/play/full_game.sav")});
}

TEST(View, ShowsBridgesOfAllTypes)
{
	Robot::Play([](Robot &) {
		for (const Axis axis : {AXIS_X, AXIS_Y}) {
			MakeValleyWithBridges(axis);
			const ViewPort vp = WholeMap();
			const Picture whole = DrawView(vp, vp.width, vp.height);
			KeepPicture(whole, axis == AXIS_X ? "bridges along x" : "bridges along y");
			EXPECT_TRUE(DrawView(vp, 233, 233) == whole) << "there are seams";
		}
	});
}

/** Keeps a picture of the whole map, near and from afar. */
void DrawField(const std::string &name)
{
	const ViewPort vp = WholeMap();
	const Picture whole = DrawView(vp, vp.width, vp.height);
	KeepPicture(whole, name);
	EXPECT_TRUE(DrawView(vp, 233, 233) == whole) << "there are seams";
	// The far view is only kept and not compared with one in pieces.
	const ViewPort small = WholeMap(ZOOM_OUT_2X);
	KeepPicture(DrawView(small, small.width, small.height), name + " from afar");
}

TEST(View, ShowsRoadsOfAllKinds)
{
	Robot::Play([](Robot &) {
		MakeFieldOfRoads();
		// Counts down and still includes 0: the value is compared before it is lowered, so the
		// body never sees it wrap around. The field is made once and only the pictures change. The
		// loop ends with climate 0, in which the slopes below are drawn.
		for (unsigned climate = CLIMATE_END; climate-- > 0;) {
			_settings_game.game_creation.landscape = climate;
			GfxLoadSprites();
			DrawField("roads in climate " + std::to_string(climate));
		}
		for (const bool trams : {false, true}) {
			MakeSlopesWithRoads(trams);
			DrawField(trams ? "trams on slopes" : "roads on slopes");
		}
	});
}

TEST(View, ShowsRailsOfAllKinds)
{
	Robot::Play([](Robot &) {
		// Reserved tracks look different only while this setting is on.
		_settings_client.gui.show_track_reservation = true;
		MakeFieldOfRails();
		for (unsigned climate = 0; climate < CLIMATE_END; climate++) {
			_settings_game.game_creation.landscape = climate;
			GfxLoadSprites();
			DrawField("rails in climate " + std::to_string(climate));
		}
		// The loop above counts up and leaves the last climate behind, so the one for the slopes
		// is set explicitly and its sprites are loaded.
		_settings_game.game_creation.landscape = CLIMATE_ARCTIC;
		GfxLoadSprites();
		MakeSlopesWithRails(RAIL_GROUND_GRASS, RAILTYPE_ELECTRIC);
		DrawField("rails on slopes");
		MakeSlopesWithRails(RAIL_GROUND_HALF_SNOW, RAILTYPE_MONORAIL);
		DrawField("rails on slopes in snow");
		MakeSlopesWithRails(RAIL_GROUND_WATER, RAILTYPE_RAIL);
		DrawField("rails by the sea");
	});
}

TEST(View, ShowsStationsOfAllKinds)
{
	Robot::Play([](Robot &) {
		_settings_client.gui.show_track_reservation = true;
		MakeFieldOfStations();
		for (unsigned climate = CLIMATE_END; climate-- > 0;) {
			_settings_game.game_creation.landscape = climate;
			GfxLoadSprites();
			DrawField("stations in climate " + std::to_string(climate));
		}
		// The slopes replace the field and are drawn in climate 0, where the loop ended.
		MakeSlopesWithStations();
		DrawField("stations on slopes");
	});
}

/** Ships get their orders by a click on what the player sees. */
TEST(View, ShowsBuoysOnTheTileThatIsClicked)
{
	Robot::Play([](Robot &) {
		MakeFlatLand(0);
		const TileIndex tile = TileXY(20, 20);
		MakeSea(tile);
		const ViewPort vp = WholeMap();
		// The same view is drawn without and with the buoy, so the pixels that differ are those of
		// the buoy.
		const Picture sea = DrawView(vp, vp.width, vp.height);
		MakeBuoy(tile, OWNER_NONE, 0, WATER_CLASS_SEA);
		const Picture buoy = DrawView(vp, vp.width, vp.height);

		int left = vp.width, right = 0, foot = 0;
		for (int i = 0; i < vp.width * vp.height; i++) {
			if (buoy.pixels[i] == sea.pixels[i]) continue;
			left = std::min(left, i % vp.width);
			right = std::max(right, i % vp.width);
			// Pixels are visited row by row, so the last one that differs gives the lowest row; no
			// maximum is needed.
			foot = i / vp.width;
		}
		// The middle of tile 20, 20 is at 20 * 16 + 8 = 328 on both axes. The buoy has to stand
		// over it from left to right and touch the water close to it.
		const Point middle =
			RemapCoords(TileX(tile) * TILE_SIZE + TILE_SIZE / 2, TileY(tile) * TILE_SIZE + TILE_SIZE / 2, 0);
		EXPECT_NEAR((left + right) / 2, middle.x - vp.virtual_left, 4);
		EXPECT_NEAR(foot, middle.y - vp.virtual_top, 6);
	});
}

/** All models of a type as windows show them, each in a frame with the picture left, in the middle or right. */
Picture DrawForWindows(VehicleType type, decltype(DrawTrainEngine) *draw)
{
	constexpr int WIDTH = 84;
	constexpr int HEIGHT = 32;
	constexpr int COLUMNS = 9;
	constexpr int GREY = 12;
	// Rounded up, so that a row that is not full still gets its space: 20 models need 3 rows.
	const int rows = (_engine_counts[type] + COLUMNS - 1) / COLUMNS;
	return DrawPicture(COLUMNS * WIDTH, rows * HEIGHT, [type, draw] {
		for (int i = 0; i < _engine_counts[type]; i++) {
			const EngineID engine = _engine_offsets[type] + i;
			const int left = i % COLUMNS * WIDTH;
			// Frames end 2 short of the next one, and both ends are filled, which leaves a line of
			// one pixel between them.
			const int right = left + WIDTH - 2;
			const int top = i / COLUMNS * HEIGHT;
			GfxFillRect(left, top, right, top + HEIGHT - 2, GREY);
			// The picture is placed at 0, 42 or 84 from the left of its frame. The last is even
			// beyond the right edge at 82, so the drawing function has to use the limits it is
			// given. With 9 columns, each column keeps one of the three places.
			draw(left, right, left + i % 3 * WIDTH / 2, top + HEIGHT / 2 + 2, engine,
				GetEnginePalette(engine, COMPANY_FIRST));
		}
	});
}

TEST(View, ShowsTrainsOfAllKinds)
{
	Robot::Play([](Robot &) {
		for (unsigned climate = CLIMATE_END; climate-- > 0;) {
			_settings_game.game_creation.landscape = climate;
			GfxLoadSprites();
			// The trains depend on the climate, so the field is made again each time, unlike that
			// of the roads.
			MakeFieldOfTrains(climate);
			DrawField("trains in climate " + std::to_string(climate));
			KeepPicture(
				DrawForWindows(VEH_TRAIN, DrawTrainEngine), "trains in windows in climate " + std::to_string(climate));
		}
	});
}

TEST(View, ShowsShipsFromAllSides)
{
	Robot::Play([](Robot &) {
		MakeSeaWithShips();
		DrawField("ships");
		KeepPicture(DrawForWindows(VEH_SHIP, DrawShipEngine), "ships in windows");
	});
}

TEST(View, ShowsAircraftInTheAirAndOnAirports)
{
	Robot::Play([](Robot &) {
		// The temperate climate comes last, so the aircraft in windows and the airports below are
		// drawn with its sprites.
		for (unsigned climate : {CLIMATE_TOYLAND, CLIMATE_TEMPERATE}) {
			_settings_game.game_creation.landscape = climate;
			GfxLoadSprites();
			MakeSkyWithAircraft(climate);
			DrawField("aircraft in climate " + std::to_string(climate));
		}
		KeepPicture(DrawForWindows(VEH_AIRCRAFT, DrawAircraftEngine), "aircraft in windows");
		MakeAirportsAtWork(50);
		DrawField("airports at work");
	});
}

TEST(View, ShowsHousesOfAllKinds)
{
	Robot::Play([](Robot &) {
		for (unsigned climate = CLIMATE_END; climate-- > 0;) {
			_settings_game.game_creation.landscape = climate;
			GfxLoadSprites();
			MakeFieldOfHouses(climate);
			DrawField("houses in climate " + std::to_string(climate));
		}
	});
}

TEST(View, ShowsIndustriesOfAllKinds)
{
	constexpr unsigned FINISHED = 3;
	Robot::Play([](Robot &) {
		for (unsigned climate = CLIMATE_END; climate-- > 0;) {
			_settings_game.game_creation.landscape = climate;
			GfxLoadSprites();
			const std::string name = "industries in climate " + std::to_string(climate);
			// Four stages, 0 to 3. The last one leaves the finished industries on the map, and
			// these are what is animated afterwards.
			for (unsigned stage = 0; stage <= FINISHED; stage++) {
				MakeFieldOfIndustries(stage);
				DrawField(name + ", stage " + std::to_string(stage));
			}
			SetAnimationOfIndustries(33); // sparks fly, the sieve is half full, and a toy is done
			if (climate == CLIMATE_TOYLAND) DrawField(name + " at work");
		}
	});
}

TEST(View, ShowsGrownTowns)
{
	Robot::Play([](Robot &) {
		// The date is set before a town grows, since it decides which houses can be built. Months
		// count from 0, so this is the first of January.
		SetDate(ConvertYMDToDate(1990, 0, 1)); // old houses and the first towers
		_settings_game.game_creation.snow_line = 3 * TILE_HEIGHT;
		for (unsigned climate = CLIMATE_END; climate-- > 0;) {
			_settings_game.game_creation.landscape = climate;
			GfxLoadSprites();
			// The number of the climate also picks the layout of the streets, so each town shows a
			// different one.
			MakeGrownTown(static_cast<TownLayout>(climate), 200);
			DrawField("town in climate " + std::to_string(climate));
		}
	});
}

TEST(View, ShowsTheTopsOfAllBuildings)
{
	Robot::Play([](Robot &) {
		constexpr int HEIGHT = 225;
		const TempDirectory dir;
		pack::GrfFile file(pack::GrfFile::Kind::BASE);
		// The offset of -225 puts the foot of the picture at the place where it is drawn, and all
		// of it reaches upwards from there.
		file.Picture({8, HEIGHT, 0, -HEIGHT}, std::vector<uint8_t>(8 * HEIGHT, 15));
		// The plain column takes the place of the transmitter's own picture, so it has to be
		// loaded before the view is drawn.
		LoadPictures(dir, "tower.grf", SPR_TRANSMITTER, file.Bytes(), MAX_FILE_SLOTS - 1);

		MakeScenery();
		MakeClear(TileXY(14, 14), CLEAR_GRASS, 3); // one stands on a hill
		MakeUnmovable(TileXY(36, 40), UNMOVABLE_TRANSMITTER, OWNER_NONE);
		const ViewPort vp = WholeMap();
		const Picture whole = DrawView(vp, vp.width, vp.height);
		KeepPicture(whole, "towers");
		// In strips of 10 rows a tower of 225 spans at least 23 of them. Those near its top lie
		// far above its tile and must still find it, or the tower would be cut off.
		EXPECT_TRUE(DrawView(vp, vp.width, 10) == whole) << "they are cut";
	});
}
