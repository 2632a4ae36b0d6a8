/**
 * The look of station tiles: foundation, ground, tracks and wires, then the buildings.
 *
 * Platforms and waypoints may look as an add-on wants; its numbers of pictures count from places that it tells.
 */
#include "station/station_draw.h"

#include "catalogue/sprites.h"
#include "command/acting.h"
#include "company/company_func.h"
#include "gfx/gfx_func.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "map/bridge_draw.h"
#include "map/clear_map.h"
#include "map/land.h"
#include "map/water.h"
#include "newgrf/infrastructure.h"
#include "newgrf/station_spec.h"
#include "rail/elrail.h"
#include "rail/rail_draw.h"
#include "rail/rail_func.h"
#include "road/road_func.h"
#include "station/airport_draw.h"
#include "station/base_station.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "viewport/sprite_layout.h"
#include "viewport/viewport_func.h"

namespace {

// Here the picture for y comes first, whereas an add-on's tracks follow the order of Axis.
// GetCustomTrack() therefore translates by name and not by difference.
constexpr SpriteID TRACK_Y_PICTURE = SPR_RAIL_FLAT;
constexpr SpriteID TRACK_X_PICTURE = SPR_RAIL_FLAT + 1;
constexpr PaletteID NOBODYS_COLOURS = SPR_MAP_COMPANY + 14; // grey

/** Which pictures a tile is made of. */
struct StationLook {
	const DrawTileSprites *layout = nullptr;
	const RailtypeInfo *rti = nullptr; ///< of rail tiles
	const StationSpec *spec = nullptr; ///< the add-on's look
	int32_t offset = 0;                ///< from plain rail's pictures to those of the rail type
	uint32_t ground_offset = 0;        ///< the same for an add-on's ground
	uint32_t relocation = 0;           ///< where an add-on's pictures begin
	PaletteID palette = NOBODYS_COLOURS;
};

/** An add-on's look, or its first one for the axis where it has no such number; null when it brings none. */
const DrawTileSprites *GetCustomLayout(const StationSpec *spec, unsigned number, Axis axis)
{
	if (spec->tiles == 0) return nullptr;
	const unsigned first = axis;
	// Looks come in pairs, and the lowest bit is the axis. Number 6 along axis 1 becomes 7; if the
	// add-on has only 4 looks, 1 is taken instead.
	number = (number & ~1) | first;
	return &spec->renderdata[number < spec->tiles ? number : first];
}

void SetRailType(StationLook &look, RailType railtype)
{
	look.rti = GetRailTypeInfo(railtype);
	look.offset = static_cast<int32_t>(look.rti->graphics_offset);
	look.ground_offset = look.rti->station_ground_offset;
}

void FindRailLook(StationLook &look, TileIndex tile)
{
	SetRailType(look, GetRailType(tile));
	look.spec = GetStationSpec(tile);
	// The layout stays null, and FindLook() takes the built-in one.
	if (look.spec == nullptr) return;

	const BaseStation *st = BaseStation::GetByTile(tile);
	look.relocation = GetCustomStationRelocation(look.spec, st, tile);
	const std::optional<uint16_t> number = GetStationCallback(CBID_STATION_SPRITE_LAYOUT, 0, 0, look.spec, st, tile);
	// The add-on's answer goes before the number kept in the map. Its lowest bit is replaced by
	// the tile's axis, so an answer cannot turn the platform.
	look.layout = GetCustomLayout(look.spec, number.value_or(GetStationGfx(tile)), GetRailStationAxis(tile));
}

StationLook FindLook(TileIndex tile)
{
	StationLook look;
	const Owner owner = GetTileOwner(tile);
	// Owners from MAX_COMPANIES on are no companies and have no colours, so the grey stays.
	if (owner < MAX_COMPANIES) look.palette = GetCompanyPalette(owner);
	if (HasStationRail(tile)) FindRailLook(look, tile);
	if (IsAirport(tile)) look.layout = GetAirportTileLayout(GetStationGfx(tile), GetStationAnimationFrame(tile));
	// Reached by all tiles without a look of their own, and also when a look was found that has no
	// list of buildings.
	if (look.layout == nullptr || look.layout->seq == nullptr) {
		look.layout = GetStationTileLayout(GetStationType(tile), GetStationGfx(tile));
	}
	return look;
}

/* Foundations. */

/** The walls that an add-on brings, in one picture for each slope or in pieces that fit together. */
void DrawCustomFoundation(const TileInfo *ti, const StationSpec *spec, SpriteID image)
{
	/* By slope. */
	static constexpr uint8_t foundation_parts[] = {0, 0, 0, 0, 0, 1, 2, 3, 0, 4, 5, 6, 7, 8, 9};
	// Each bit stands for one piece, whose picture is at `image` plus the bit's number. Both
	// tables have 15 entries, so the slope must be from 0 to 14.
	static constexpr uint8_t composite_foundation_parts[] = {
		0x00, 0xD1, 0xE4, 0xE0, 0xCA, 0xC9, 0xC4, 0xC0, 0xD2, 0x91, 0xE4, 0xA0, 0x4A, 0x09, 0x44};
	constexpr int HEIGHT = 7;
	// All pieces get the same box over the whole tile, at the height of the ground before it is
	// levelled.
	const auto add = [ti](SpriteID sprite) {
		AddSortableSpriteToDraw(sprite, 0, ti->x, ti->y, TILE_SIZE, TILE_SIZE, HEIGHT, ti->z);
	};
	if ((spec->flags & SSF_EXTENDED_FOUNDATIONS) != 0) {
		add(image + foundation_parts[ti->tileh]);
		return;
	}

	uint8_t parts = composite_foundation_parts[ti->tileh];
	unsigned z;
	const Slope tileh = GetFoundationSlope(ti->tile, &z);
	// Bits 6 and 7 are the walls to the north-west and north-east; they are left out where no
	// foundation shows on that side.
	if (!HasFoundationNW(ti->tile, tileh, z)) ClrBit(parts, 6);
	if (!HasFoundationNE(ti->tile, tileh, z)) ClrBit(parts, 7);
	// Leaves before the group of sprites is opened, so that no empty one is made.
	if (parts == 0) return;
	StartSpriteCombine();
	for (unsigned i = 0; i < 8; i++) {
		if (HasBit(parts, i)) add(image + i);
	}
	EndSpriteCombine();
}

/** Levels the tile; *ti rises to the floor. */
void DrawStationFoundation(TileInfo *ti, const StationSpec *spec)
{
	constexpr int GROUND_X = 31; // where the floor's picture lies on that of the walls
	constexpr int GROUND_Y = 1;
	const bool has_walls = spec != nullptr && (spec->flags & SSF_CUSTOM_FOUNDATIONS) != 0;
	const SpriteID walls =
		has_walls ? GetCustomStationFoundationRelocation(spec, BaseStation::GetByTile(ti->tile), ti->tile) : 0;
	// Also the way for an add-on that has the flag but gives no pictures for this tile.
	if (walls == 0) {
		DrawFoundation(ti, FOUNDATION_LEVELED);
		return;
	}
	DrawCustomFoundation(ti, spec, walls);
	OffsetGroundSprite(GROUND_X, GROUND_Y);
	// Must follow DrawCustomFoundation(), which still needs the old slope and height.
	ti->z += ApplyFoundationToSlope(FOUNDATION_LEVELED, &ti->tileh);
}

/* The ground. */

bool IsOnWater(TileIndex tile)
{
	const StationType type = GetStationType(tile);
	// A rig may also stand on land; then it has no water class and gets the ground of its layout.
	if (type == STATION_OILRIG) return GetWaterClass(tile) != WATER_CLASS_INVALID;
	return type == STATION_DOCK || type == STATION_BUOY;
}

void DrawGroundOnWater(const TileInfo *ti)
{
	if (ti->tileh == SLOPE_FLAT) {
		DrawWaterClassGround(ti);
		return;
	}
	// Only docks still have a slope here, since DrawTile_Station() levels all other tiles first.
	// This is the half on land, and the water at the pier next to it decides whether it looks like
	// a shore or like grass.
	const TileIndex pier = TileAddByDiagDir(ti->tile, GetDockDirection(ti->tile));
	if (GetWaterClass(pier) == WATER_CLASS_SEA) {
		DrawShoreTile(ti->tileh);
	} else {
		DrawClearLandTile(ti, MAX_DENSITY);
	}
}

/** The ground's picture, and its colour map. Windows have neither a station nor a tile. */
PalSpriteID GetGround(const StationLook &look, const BaseStation *st, TileIndex tile)
{
	auto [image, pal] = look.layout->ground;
	// The flag is a bit within the picture's number. Only with an add-on does the number count
	// from the add-on's own ground pictures; otherwise it is shifted from plain rail to the rail
	// type.
	if ((image & SPRITE_MODIFIER_CUSTOM) != 0 && look.spec != nullptr) {
		image += GetCustomStationGroundRelocation(look.spec, st, tile) + look.ground_offset;
	} else {
		image += look.offset;
	}
	if ((image & SPRITE_MODIFIER_RECOLOUR) == 0) return {image, 0}; // an add-on may name a colour map all the same
	// The layout's own colour map goes first, then the owner's colours.
	return {image, pal != 0 ? pal : look.palette};
}

/** The track that an add-on brings for the rail type, to lie on plain grass; 0 for none. */
SpriteID GetCustomTrack(const StationLook &look, TileIndex tile)
{
	const SpriteID ground = look.layout->ground.sprite;
	// Only the plain track pictures are replaced. The whole number is compared, so a ground with
	// any modifier bit keeps its own picture.
	if (look.rti == nullptr || (ground != TRACK_X_PICTURE && ground != TRACK_Y_PICTURE)) return 0;
	const SpriteID first = GetCustomRailSprite(look.rti, tile, RTSG_GROUND);
	return first != 0 ? first + (ground == TRACK_X_PICTURE ? AXIS_X : AXIS_Y) : 0;
}

void DrawBuiltGround(const StationLook &look, TileIndex tile)
{
	const SpriteID track = GetCustomTrack(look, tile);
	if (track != 0) {
		DrawGroundSprite(SPR_GRASS_FULL, 0);
		DrawGroundSprite(track, 0);
	} else {
		const PalSpriteID ground = GetGround(look, BaseStation::GetByTile(tile), tile);
		DrawGroundSprite(ground.sprite, ground.pal);
	}
	// Drawn over the ground, so it has to come last; the same rails are laid again in another
	// colour.
	if (look.rti != nullptr && AreReservationsShown() && HasStationReservation(tile)) {
		DrawGroundSprite(GetStraightRails(look.rti, tile, GetRailStationAxis(tile)), SPR_MAP_CRASHED);
	}
}

void DrawTramTrack(const TileInfo *ti)
{
	const Axis axis = DiagDirToAxis(GetRoadStopDir(ti->tile));
	// Where the tile also has a road, the rails are drawn to lie in its surface; otherwise they
	// bring their own ground. Either way the picture for x follows that for y.
	const SpriteID rails = HasTileRoadType(ti->tile, ROADTYPE_ROAD) ? SPR_TRAM_IN_ROAD : SPR_TRAM_ALONE;
	DrawGroundSprite(rails + (axis == AXIS_X ? 1 : 0), 0);
	DrawTramCatenary(ti, AxisToRoadBits(axis));
}

} // namespace

void DrawTile_Station(TileInfo *ti)
{
	// Comes before the foundation, which needs the add-on's look to find its walls.
	const StationLook look = FindLook(ti->tile);
	// Changes *ti, so all that is drawn below stands on the levelled floor. Docks keep their slope
	// for DrawGroundOnWater().
	if (ti->tileh != SLOPE_FLAT && !IsDockTile(ti->tile)) DrawStationFoundation(ti, look.spec);

	if (IsOnWater(ti->tile)) {
		DrawGroundOnWater(ti);
	} else {
		DrawBuiltGround(look, ti->tile);
	}

	const bool has_wires = HasStationRail(ti->tile) && IsCatenaryDrawn(GetRailType(ti->tile));
	// The rail type must have wires, and the tile must allow them as well.
	if (has_wires && IsStationTileElectrifiable(ti->tile)) DrawCatenary(ti);
	if (IsRoadStop(ti->tile) && HasTileRoadType(ti->tile, ROADTYPE_TRAM)) DrawTramTrack(ti);

	// A waypoint's buildings do not vary with the rail type; only the ground below them does.
	const int32_t offset = IsRailWaypoint(ti->tile) ? 0 : look.offset;
	DrawCommonTileSeq(ti, look.layout, TO_BUILDINGS, offset, look.relocation, look.palette);
}

/* In windows. */

static void DrawPickerGround(const StationLook &look, int x, int y)
{
	// There is no tile in a window, so INVALID_TILE is passed on to the add-on's lookup.
	const SpriteID track = GetCustomTrack(look, INVALID_TILE);
	if (track != 0) {
		DrawSprite(SPR_GRASS_FULL, 0, x, y);
		DrawSprite(track, 0, x, y);
		return;
	}
	const PalSpriteID ground = GetGround(look, nullptr, INVALID_TILE);
	DrawSprite(ground.sprite, ground.pal, x, y);
}

static void DrawPickerBuildings(const StationLook &look, int x, int y, bool is_waypoint)
{
	DrawCommonTileSeqInGUI(x, y, look.layout, is_waypoint ? 0 : look.offset, look.relocation, look.palette);
}

// Shows built-in looks only; `image` is the number of the layout. With INVALID_RAILTYPE the
// offsets stay 0 and no rail type's track is looked for, as road stops and docks need it.
void StationPickerDrawSprite(int x, int y, StationType type, RailType railtype, RoadType roadtype, int image)
{
	constexpr SpriteID ROAD_ALONG_X = SPR_ROAD_PAVED + 1;
	StationLook look{.layout = GetStationTileLayout(type, image), .palette = GetCompanyPalette(_local_company)};
	if (railtype != INVALID_RAILTYPE) SetRailType(look, railtype);

	DrawPickerGround(look, x, y);
	if (roadtype == ROADTYPE_TRAM) {
		DrawSprite(SPR_TRAM_ALONE + (look.layout->ground.sprite == ROAD_ALONG_X ? 1 : 0), 0, x, y);
	}
	DrawPickerBuildings(look, x, y, type == STATION_WAYPOINT);
}

// Returns false, with nothing drawn, when the class has no add-on's look at this place; the caller
// then has to draw the built-in one.
bool DrawStationTile(int x, int y, RailType railtype, Axis axis, StationClassID sclass, unsigned station)
{
	constexpr unsigned USUAL_LOOK = 2;
	const StationSpec *spec = GetCustomStationSpec(sclass, station);
	if (spec == nullptr) return false;

	// No station exists yet, so the add-on is asked about a single platform, with neither station
	// nor tile.
	const std::optional<uint16_t> answer =
		GetStationCallback(CBID_STATION_SPRITE_LAYOUT, SINGLE_PLATFORM, 0, spec, nullptr, INVALID_TILE);
	const unsigned number = answer.value_or(USUAL_LOOK);
	const bool is_waypoint = sclass == STAT_CLASS_WAYP;
	StationLook look{.layout = GetCustomLayout(spec, number, axis),
		.spec = spec,
		.relocation = GetCustomStationRelocation(spec, nullptr, INVALID_TILE),
		.palette = GetCompanyPalette(_local_company)};
	if (look.layout == nullptr || look.layout->seq == nullptr) {
		const StationType type = is_waypoint ? STATION_WAYPOINT : STATION_RAIL;
		// Keeps the number and puts in the axis: the usual 2 becomes 3 along axis 1.
		look.layout = GetStationTileLayout(type, static_cast<uint8_t>((number & ~1) | axis));
	}
	// Must come before the drawing, which reads the rail type and both offsets from the look.
	SetRailType(look, railtype);

	DrawPickerGround(look, x, y);
	DrawPickerBuildings(look, x, y, is_waypoint);
	return true;
}
