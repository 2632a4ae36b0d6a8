/**
 * The look of station tiles: foundation, ground, tracks and wires, then the buildings.
 *
 * Platforms and waypoints may look as an add-on wants; its numbers of pictures count from places that it tells.
 */
#include "station/station_draw.h"

#include "catalogue/sprites.h"
#include "command/command_func.h"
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

/** Asks the add-on which of its looks a tile has; null for a built-in one. */
const DrawTileSprites *GetCustomLayout(const StationSpec *spec, const BaseStation *st, TileIndex tile)
{
	unsigned number = GetStationGfx(tile);
	const std::optional<uint16_t> answer = GetStationCallback(CBID_STATION_SPRITE_LAYOUT, 0, 0, spec, st, tile);
	if (answer.has_value()) number = (*answer & ~1) | GetRailStationAxis(tile);
	if (spec->renderdata == nullptr) return nullptr;
	if (number >= spec->tiles) number = GetRailStationAxis(tile);
	return &spec->renderdata[number];
}

void FindRailLook(StationLook &look, TileIndex tile)
{
	look.rti = GetRailTypeInfo(GetRailType(tile));
	look.offset = static_cast<int32_t>(look.rti->graphics_offset);
	look.ground_offset = look.rti->station_ground_offset;
	look.spec = GetStationSpec(tile);
	if (look.spec == nullptr) return;

	const BaseStation *st = BaseStation::GetByTile(tile);
	look.relocation = GetCustomStationRelocation(look.spec, st, tile);
	look.layout = GetCustomLayout(look.spec, st, tile);
}

StationLook FindLook(TileIndex tile)
{
	StationLook look;
	const Owner owner = GetTileOwner(tile);
	if (owner < MAX_COMPANIES) look.palette = GetCompanyPalette(owner);
	if (HasStationRail(tile)) FindRailLook(look, tile);
	if (IsAirport(tile)) look.layout = GetAirportTileLayout(GetStationGfx(tile), GetStationAnimationFrame(tile));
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
	static constexpr uint8_t composite_foundation_parts[] = {
		0x00, 0xD1, 0xE4, 0xE0, 0xCA, 0xC9, 0xC4, 0xC0, 0xD2, 0x91, 0xE4, 0xA0, 0x4A, 0x09, 0x44};
	constexpr int HEIGHT = 7;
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
	if (!HasFoundationNW(ti->tile, tileh, z)) ClrBit(parts, 6);
	if (!HasFoundationNE(ti->tile, tileh, z)) ClrBit(parts, 7);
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
	if (spec == nullptr || (spec->flags & SSF_CUSTOM_FOUNDATIONS) == 0) {
		DrawFoundation(ti, FOUNDATION_LEVELED);
		return;
	}
	const BaseStation *st = BaseStation::GetByTile(ti->tile);
	DrawCustomFoundation(ti, spec, GetCustomStationFoundationRelocation(spec, st, ti->tile));
	OffsetGroundSprite(GROUND_X, GROUND_Y);
	ti->z += ApplyFoundationToSlope(FOUNDATION_LEVELED, &ti->tileh);
}

/* The ground. */

bool IsOnWater(TileIndex tile)
{
	const StationType type = GetStationType(tile);
	if (type == STATION_OILRIG) return GetWaterClass(tile) != WATER_CLASS_INVALID;
	return type == STATION_DOCK || type == STATION_BUOY;
}

void DrawGroundOnWater(const TileInfo *ti)
{
	if (ti->tileh == SLOPE_FLAT) {
		DrawWaterClassGround(ti);
		return;
	}
	const TileIndex pier = TileAddByDiagDir(ti->tile, GetDockDirection(ti->tile));
	if (GetWaterClass(pier) == WATER_CLASS_SEA) {
		DrawShoreTile(ti->tileh);
	} else {
		DrawClearLandTile(ti, MAX_DENSITY);
	}
}

/** The track that an add-on brings for a rail type lies on plain grass. */
void DrawCustomTrack(const StationLook &look, TileIndex tile, bool reserved)
{
	const unsigned axis = look.layout->ground.sprite == TRACK_X_PICTURE ? 0 : 1;
	DrawGroundSprite(SPR_GRASS_FULL, 0);
	DrawGroundSprite(GetCustomRailSprite(look.rti, tile, RTSG_GROUND) + axis, 0);
	if (reserved) DrawGroundSprite(GetCustomRailSprite(look.rti, tile, RTSG_OVERLAY) + axis, SPR_MAP_CRASHED);
}

void DrawBuiltGround(const StationLook &look, TileIndex tile)
{
	const bool reserved = look.rti != nullptr && AreReservationsShown() && HasStationReservation(tile);
	const PalSpriteID &ground = look.layout->ground;
	const bool plain_track = ground.sprite == TRACK_X_PICTURE || ground.sprite == TRACK_Y_PICTURE;
	if (look.rti != nullptr && HasCustomTracks(look.rti) && plain_track) {
		DrawCustomTrack(look, tile, reserved);
		return;
	}

	SpriteID image = ground.sprite;
	if ((image & SPRITE_MODIFIER_CUSTOM) != 0) {
		const BaseStation *st = BaseStation::GetByTile(tile);
		image += GetCustomStationGroundRelocation(look.spec, st, tile) + look.ground_offset;
	} else {
		image += look.offset;
	}
	const bool recoloured = (image & SPRITE_MODIFIER_RECOLOUR) != 0; // an add-on may name a colour map all the same
	const PaletteID colours = ground.pal != 0 ? ground.pal : look.palette;
	DrawGroundSprite(image, recoloured ? colours : 0);
	if (reserved) DrawGroundSprite(look.rti->track_sprites[RTS_OVERLAY_X + GetRailStationAxis(tile)], SPR_MAP_CRASHED);
}

void DrawTramTrack(const TileInfo *ti)
{
	const Axis axis = DiagDirToAxis(GetRoadStopDir(ti->tile));
	const SpriteID rails = HasTileRoadType(ti->tile, ROADTYPE_ROAD) ? SPR_TRAM_IN_ROAD : SPR_TRAM_ALONE;
	DrawGroundSprite(rails + (axis == AXIS_X ? 1 : 0), 0);
	DrawTramCatenary(ti, AxisToRoadBits(axis));
}

} // namespace

void DrawTile_Station(TileInfo *ti)
{
	const StationLook look = FindLook(ti->tile);
	if (ti->tileh != SLOPE_FLAT && !IsDockTile(ti->tile)) DrawStationFoundation(ti, look.spec);

	if (IsOnWater(ti->tile)) {
		DrawGroundOnWater(ti);
	} else {
		DrawBuiltGround(look, ti->tile);
	}

	const bool has_wires = HasStationRail(ti->tile) && IsCatenaryDrawn(GetRailType(ti->tile));
	if (has_wires && IsStationTileElectrifiable(ti->tile)) DrawCatenary(ti);
	if (IsRoadStop(ti->tile) && HasTileRoadType(ti->tile, ROADTYPE_TRAM)) DrawTramTrack(ti);

	const int32_t offset = IsRailWaypoint(ti->tile) ? 0 : look.offset;
	DrawCommonTileSeq(ti, look.layout, TO_BUILDINGS, offset, look.relocation, look.palette);
}

/* In windows. */

static void DrawPickerGround(const PalSpriteID &ground, int x, int y, const RailtypeInfo *rti, PaletteID palette)
{
	const bool plain_track = ground.sprite == TRACK_X_PICTURE || ground.sprite == TRACK_Y_PICTURE;
	if (rti != nullptr && HasCustomTracks(rti) && plain_track) {
		const unsigned axis = ground.sprite == TRACK_X_PICTURE ? 0 : 1;
		DrawSprite(SPR_GRASS_FULL, 0, x, y);
		DrawSprite(GetCustomRailSprite(rti, INVALID_TILE, RTSG_GROUND) + axis, 0, x, y);
		return;
	}
	const bool recoloured = (ground.sprite & SPRITE_MODIFIER_RECOLOUR) != 0;
	DrawSprite(ground.sprite + (rti != nullptr ? rti->graphics_offset : 0), recoloured ? palette : 0, x, y);
}

void StationPickerDrawSprite(int x, int y, StationType type, RailType railtype, RoadType roadtype, int image)
{
	constexpr SpriteID ROAD_ALONG_X = SPR_ROAD_PAVED + 1;
	const DrawTileSprites *layout = GetStationTileLayout(type, image);
	const PaletteID palette = GetCompanyPalette(_local_company);
	const RailtypeInfo *rti = railtype != INVALID_RAILTYPE ? GetRailTypeInfo(railtype) : nullptr;

	DrawPickerGround(layout->ground, x, y, rti, palette);
	if (roadtype == ROADTYPE_TRAM) {
		DrawSprite(SPR_TRAM_ALONE + (layout->ground.sprite == ROAD_ALONG_X ? 1 : 0), 0, x, y);
	}
	const int32_t offset = rti != nullptr && type != STATION_WAYPOINT ? static_cast<int32_t>(rti->graphics_offset) : 0;
	DrawCommonTileSeqInGUI(x, y, layout, offset, 0, palette);
}
