/** Where on its tile a ship is. */
#include "grid/track_func.h"
#include "map/bridge_map.h"
#include "map/tunnelbridge_map.h"
#include "map/tunnelbridge_vehicle.h"
#include "map/water_map.h"
#include "vehicle/ship/ship.h"

Trackdir Ship::GetVehicleTrackdir() const
{
	if (this->IsCrashed()) return INVALID_TRACKDIR;
	if (this->IsInDepot()) return DiagDirToDiagTrackdir(GetShipDepotDirection(this->tile));
	if (this->ship_state == TRACK_BIT_WORMHOLE) return DiagDirToDiagTrackdir(DirToDiagDir(this->direction));
	return TrackDirectionToTrackdir(FindFirstTrack(this->ship_state), this->direction);
}

/** Whether a place on a tile is on the line of a track. */
static bool IsOnTrack(Track track, int x, int y)
{
	constexpr int HALF = TILE_SIZE / 2;
	switch (track) {
		case TRACK_X: return y == HALF;
		case TRACK_Y: return x == HALF;
		case TRACK_UPPER: return x + y == HALF - 1;
		case TRACK_LOWER: return x + y == TILE_SIZE + HALF - 1;
		case TRACK_LEFT: return x - y == HALF;
		default: return y - x == HALF;
	}
}

/**
 * Ships may be anywhere on land, and on any bridge: the sea beside rails has dried up, or these and the land were
 * changed, and somebody has built there since. They sail on until they meet water.
 */
bool Ship::IsSound() const
{
	const bool is_on_map = IsInsideMM(this->x_pos, 0, MapSizeX() * TILE_SIZE) && //
						   IsInsideMM(this->y_pos, 0, MapSizeY() * TILE_SIZE);
	if (!is_on_map || this->direction >= DIR_END || this->IsCrashed()) return false;
	if (this->ship_state == TRACK_BIT_WORMHOLE) {
		return IsBridgeTile(this->tile) && IsBetweenHeads(this) &&
			   IsAlongTrack(GetTunnelBridgeTrack(this->tile), this->direction);
	}
	if (TileVirtXY(this->x_pos, this->y_pos) != this->tile || IsTileType(this->tile, MP_VOID)) return false;
	if (this->IsInDepot()) return IsShipDepotTile(this->tile);
	if (!HasExactlyOneBit(this->ship_state)) return false;
	const Track track = FindFirstTrack(this->ship_state);
	return IsAlongTrack(track, this->direction) && IsOnTrack(track, this->x_pos % TILE_SIZE, this->y_pos % TILE_SIZE);
}
