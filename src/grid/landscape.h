/**
 * Dispatch by tile type: everything that depends on what stands on a tile goes through one table of procedures.
 *
 * Each tile type's room fills its row; the rest of the game asks through the functions below.
 */
#pragma once

#include <string>

#include "base/date_type.h"
#include "base/strings_type.h"
#include "grid/map.h"
#include "grid/owner_type.h"
#include "grid/track_type.h"

class CommandCost;
struct CargoArray;
struct Vehicle;
enum DoCommandFlag : uint32_t;

/** What a draw procedure gets: a tile and the ground under it. */
struct TileInfo {
	unsigned x; ///< world position of the north corner
	unsigned y;
	Slope tileh; ///< DrawFoundation changes it to the slope on top
	TileIndex tile;
	unsigned z; ///< height of the lowest corner in world units
};

/** What the land-info window tells of a tile. */
struct TileDesc {
	StringID text = 0; ///< the tile's name
	Owner owners[4] = {OWNER_NONE, OWNER_NONE, OWNER_NONE, OWNER_NONE};
	StringID owner_labels[4] = {}; ///< the label of each owner; 0 shows no line
	Date build_date = INVALID_DATE;
	StringID station_class = 0;
	StringID station_name = 0;
	std::string grf_name;         ///< the add-on that brought the tile's picture; empty for none
	uint64_t text_params[2] = {}; ///< parameters of `text`
	uint16_t rail_speed = 0;      ///< speed limit of the rail; 0 for none
};

/** A tile type's procedures. Those marked optional may be null, and callers ask first. */
struct TileTypeProcs {
	void (*draw_tile)(TileInfo *ti);
	unsigned (*get_slope_z)(TileIndex tile, unsigned x, unsigned y);
	CommandCost (*clear_tile)(TileIndex tile, DoCommandFlag flags);
	void (*add_accepted_cargo)(TileIndex tile, CargoArray &acceptance, uint32_t *always_accepted); ///< optional
	void (*get_tile_desc)(TileIndex tile, TileDesc *td);
	TrackStatus (*get_tile_track_status)(TileIndex tile, TransportType mode, unsigned sub_mode, DiagDirection side);
	bool (*click_tile)(TileIndex tile);   ///< optional; true when the click was handled
	void (*animate_tile)(TileIndex tile); ///< optional
	void (*tile_loop)(TileIndex tile);
	void (*change_tile_owner)(TileIndex tile, Owner old_owner, Owner new_owner);
	void (*add_produced_cargo)(TileIndex tile, CargoArray &produced);         ///< optional
	uint32_t (*vehicle_enter_tile)(Vehicle *v, TileIndex tile, int x, int y); ///< optional; VehicleEnterTileStatus
	Foundation (*get_foundation)(TileIndex tile, Slope tileh);
	CommandCost (*terraform_tile)(TileIndex tile, DoCommandFlag flags, unsigned z_new, Slope tileh_new);
};

extern const TileTypeProcs _tile_type_clear_procs;
extern const TileTypeProcs _tile_type_rail_procs;
extern const TileTypeProcs _tile_type_road_procs;
extern const TileTypeProcs _tile_type_town_procs;
extern const TileTypeProcs _tile_type_trees_procs;
extern const TileTypeProcs _tile_type_station_procs;
extern const TileTypeProcs _tile_type_water_procs;
extern const TileTypeProcs _tile_type_dummy_procs;
extern const TileTypeProcs _tile_type_industry_procs;
extern const TileTypeProcs _tile_type_tunnelbridge_procs;
extern const TileTypeProcs _tile_type_unmovable_procs;

/** By tile type; null from MP_END on. */
extern const TileTypeProcs *const _tile_type_procs[16];

/** Height of the ground at a world position. */
unsigned GetSlopeZ(int x, int y);
TrackStatus GetTileTrackStatus(
	TileIndex tile, TransportType mode, unsigned sub_mode, DiagDirection side = INVALID_DIAGDIR);
void ChangeTileOwner(TileIndex tile, Owner old_owner, Owner new_owner);
void GetTileDesc(TileIndex tile, TileDesc *td);

/** The slope on top of what a tile stands on; *z, when given, receives its height. */
Slope GetFoundationSlope(TileIndex tile, unsigned *z = nullptr);
/** Whether the wall of a foundation shows on the north-eastern (north-western) side. */
bool HasFoundationNE(TileIndex tile, Slope tileh, unsigned z);
bool HasFoundationNW(TileIndex tile, Slope tileh, unsigned z);
