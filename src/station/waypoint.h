/**
 * Waypoints on rails, and buoys: places that vehicles pass on their way, without cargo.
 */
#pragma once

#include "station/base_station.h"

enum RailType : uint8_t;

/* `default_name` of a waypoint is no text, but tells what it is named as. */
constexpr StringID WAYPOINT_NAME_BUOY = 0x6017;
constexpr StringID WAYPOINT_NAME_RAIL = 0x6018;

struct Waypoint final : SpecializedStation<Waypoint, true> {
	uint16_t town_number = 0; ///< tells waypoints of one town and default name apart; 0 for the first

	explicit Waypoint(TileIndex tile = INVALID_TILE) : SpecializedStation(tile) {}
	~Waypoint() override;

	bool TileBelongsToRailStation(TileIndex tile) const override;
	uint32_t GetNewGRFVariable(
		const ResolverObject *object, uint8_t variable, uint8_t parameter, bool *available) const override;
	void UpdateVirtCoord() override;
	void GetTileArea(TileArea *area, StationType type) const override;
	unsigned GetPlatformLength(TileIndex) const override { return 1; }
	unsigned GetPlatformLength(TileIndex, DiagDirection) const override { return 1; }
};

/** The axis of a waypoint on this tile, or of the single straight track there; INVALID_AXIS for neither. */
Axis GetAxisForNewWaypoint(TileIndex tile);
/** Names a waypoint after its town, with the lowest number that is free. */
void MakeDefaultWaypointName(Waypoint *wp);
/** A waypoint in a window. */
void DrawWaypointSprite(int x, int y, int station_type, RailType railtype);
