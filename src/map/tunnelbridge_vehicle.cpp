/**
 * Between the two heads of a tunnel or bridge, vehicles are in the wormhole: the land below knows nothing of them.
 *
 * They enter and leave it at certain places on the heads. Invariant: inside a tunnel a vehicle is hidden, and its tile
 * is the head that it entered by; on a bridge it can be seen.
 */
#include "map/tunnelbridge_vehicle.h"

#include <algorithm>
#include <cstdlib>

#include "catalogue/sounds.h"
#include "grid/landscape.h"
#include "map/bridge.h"
#include "newgrf/vehicles.h"
#include "sound/sound_func.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"

/* Places on a tunnel's head, by the direction into the tunnel: y in the high digit, x in the low one. */
static constexpr uint8_t _tunnel_fractcoord_1[DIAGDIR_END] = {0x8E, 0x18, 0x81, 0xE8}; ///< trains whistle
static constexpr uint8_t _tunnel_fractcoord_2[DIAGDIR_END] = {0x81, 0x98, 0x87, 0x38}; ///< trains enter
static constexpr uint8_t _tunnel_fractcoord_3[DIAGDIR_END] = {0x82, 0x88, 0x86, 0x48}; ///< trains leave
/* Road vehicles, on either lane. */
static constexpr uint8_t _tunnel_fractcoord_4[DIAGDIR_END] = {0x52, 0x85, 0x98, 0x29}; ///< they enter
static constexpr uint8_t _tunnel_fractcoord_5[DIAGDIR_END] = {0x92, 0x89, 0x58, 0x25};
static constexpr uint8_t _tunnel_fractcoord_6[DIAGDIR_END] = {0x92, 0x89, 0x56, 0x45}; ///< they leave
static constexpr uint8_t _tunnel_fractcoord_7[DIAGDIR_END] = {0x52, 0x85, 0x96, 0x49};
/** Where on its path a road vehicle goes on that leaves a tunnel. */
static constexpr uint8_t _road_exit_tunnel_frame[DIAGDIR_END] = {2, 7, 9, 4};

static constexpr int HIGHEST_STEP = 2; ///< onto a bridge, or off it

namespace {

/** A vehicle that comes to a head. */
struct Arrival {
	TileIndex tile;
	DiagDirection dir; ///< into the tunnel, or onto the bridge
	uint8_t place;     ///< on the tile, as in the tables above
	int climb;         ///< how much higher the ground is than the vehicle
	DiagDirection vehicle_dir;

	bool IsEntering() const { return this->vehicle_dir == this->dir; }
	bool IsLeaving() const { return this->vehicle_dir == ReverseDiagDir(this->dir); }
	/** The way out, on the head itself. */
	TrackBits TrackOnHead() const { return DiagDirToDiagTrackBits(this->dir); }
	uint8_t DriveStateOnHead() const { return DiagDirToDiagTrackdir(ReverseDiagDir(this->dir)); }
};

} // namespace

static void Hide(Vehicle *v) { v->status |= VS_HIDDEN; }
static void Show(Vehicle *v) { v->status &= ~VS_HIDDEN; }

static void WhistleInTunnel(const Train *v)
{
	if (PlayVehicleSound(v, VSE_TUNNEL)) return;
	if (Engine::Get(v->engine)->rail.engine_class == EC_STEAM) SndPlayVehicleFx(SND_STEAM_WHISTLE_TUNNEL, v);
}

static VehicleEnterTileStatus EnterTunnel(Train *v, const Arrival &a)
{
	if (v->track_bits != TRACK_BIT_WORMHOLE && a.IsEntering()) {
		if (v->IsFrontEngine() && a.place == _tunnel_fractcoord_1[a.dir]) {
			WhistleInTunnel(v);
			return VETS_CONTINUE;
		}
		if (a.place != _tunnel_fractcoord_2[a.dir]) return VETS_CONTINUE;
		v->track_bits = TRACK_BIT_WORMHOLE;
		Hide(v);
	} else {
		if (!a.IsLeaving() || a.place != _tunnel_fractcoord_3[a.dir] || a.climb != 0) return VETS_CONTINUE;
		v->track_bits = a.TrackOnHead();
		Show(v);
	}
	v->tile = a.tile;
	return VETS_ENTERED_WORMHOLE;
}

static VehicleEnterTileStatus EnterTunnel(RoadVehicle *v, const Arrival &a)
{
	if (v->drive_state != RVS_WORMHOLE && a.IsEntering()) {
		if (a.place != _tunnel_fractcoord_4[a.dir] && a.place != _tunnel_fractcoord_5[a.dir]) return VETS_CONTINUE;
		v->drive_state = RVS_WORMHOLE;
		Hide(v);
	} else {
		const bool at_exit = a.place == _tunnel_fractcoord_6[a.dir] || a.place == _tunnel_fractcoord_7[a.dir];
		if (!a.IsLeaving() || !at_exit || a.climb != 0) return VETS_CONTINUE;
		v->drive_state = a.DriveStateOnHead();
		v->frame = _road_exit_tunnel_frame[a.dir];
		Show(v);
	}
	v->tile = a.tile;
	return VETS_ENTERED_WORMHOLE;
}

/** Whether a place is the last one on the head in a direction. */
static bool IsAtFarEdge(uint8_t place, DiagDirection dir)
{
	constexpr unsigned LAST = TILE_SIZE - 1;
	const unsigned x = GB(place, 0, 4);
	const unsigned y = GB(place, 4, 4);
	switch (dir) {
		case DIAGDIR_NE: return x == 0;
		case DIAGDIR_SE: return y == LAST;
		case DIAGDIR_SW: return x == LAST;
		default: return y == 0;
	}
}

static void GoOntoBridge(Vehicle *v)
{
	switch (v->type) {
		case VEH_TRAIN: {
			Train *t = Train::From(v);
			t->track_bits = TRACK_BIT_WORMHOLE;
			t->rail_flags &= ~(TF_GOING_UP | TF_GOING_DOWN);
			break;
		}
		case VEH_ROAD: RoadVehicle::From(v)->drive_state = RVS_WORMHOLE; break;
		case VEH_SHIP: Ship::From(v)->ship_state = TRACK_BIT_WORMHOLE; break;
		default: NOT_REACHED();
	}
}

/** False when the vehicle was not on the bridge. */
static bool ComeOffBridge(Vehicle *v, const Arrival &a)
{
	switch (v->type) {
		case VEH_TRAIN: {
			Train *t = Train::From(v);
			if (t->track_bits != TRACK_BIT_WORMHOLE) return false;
			t->track_bits = a.TrackOnHead();
			return true;
		}
		case VEH_ROAD: {
			RoadVehicle *rv = RoadVehicle::From(v);
			if (rv->drive_state != RVS_WORMHOLE) return false;
			rv->drive_state = a.DriveStateOnHead();
			rv->frame = 0;
			return true;
		}
		case VEH_SHIP: {
			Ship *ship = Ship::From(v);
			if (ship->ship_state != TRACK_BIT_WORMHOLE) return false;
			ship->ship_state = a.TrackOnHead();
			return true;
		}
		default: NOT_REACHED();
	}
}

static VehicleEnterTileStatus EnterBridge(Vehicle *v, const Arrival &a)
{
	if (v->IsPrimaryVehicle() && v->type != VEH_SHIP) {
		const int limit = GetBridgeSpec(GetBridgeType(a.tile))->speed * (v->type == VEH_ROAD ? 2 : 1);
		v->speed = static_cast<uint16_t>(std::min<int>(v->speed, limit));
	}

	if (a.IsEntering()) {
		/* A ship may have run aground across the way, before the bridge was built there. */
		const bool lies_across = v->type == VEH_SHIP && !IsDiagonalDirection(v->direction);
		if (lies_across || !IsAtFarEdge(a.place, a.dir)) return VETS_CONTINUE;
		GoOntoBridge(v);
		return VETS_ENTERED_WORMHOLE;
	}
	if (!a.IsLeaving()) return VETS_CONTINUE;
	v->tile = a.tile;
	return ComeOffBridge(v, a) ? VETS_ENTERED_WORMHOLE : VETS_CONTINUE;
}

uint32_t VehicleEnter_TunnelBridge(Vehicle *v, TileIndex tile, int x, int y)
{
	const Arrival a = {
		.tile = tile,
		.dir = GetTunnelBridgeDirection(tile),
		.place = static_cast<uint8_t>((y & 0xF) << 4 | (x & 0xF)),
		.climb = static_cast<int>(GetSlopeZ(x, y)) - v->z_pos,
		.vehicle_dir = DirToDiagDir(v->direction),
	};
	if (std::abs(a.climb) > HIGHEST_STEP) return VETS_CANNOT_ENTER;
	if (IsBridge(tile)) return EnterBridge(v, a);

	switch (v->type) {
		case VEH_TRAIN: return EnterTunnel(Train::From(v), a);
		case VEH_ROAD: return EnterTunnel(RoadVehicle::From(v), a);
		default: return VETS_CONTINUE;
	}
}

bool IsBetweenHeads(const Vehicle *v)
{
	const TileIndex here = TileVirtXY(v->x_pos, v->y_pos);
	const TileIndex end = GetOtherTunnelBridgeEnd(v->tile);
	if (DistanceManhattan(v->tile, here) + DistanceManhattan(here, end) != DistanceManhattan(v->tile, end))
		return false;

	/* From another place it would go on behind the far head, and beyond the map. */
	const int lane = (GetTunnelBridgeAxis(v->tile) == AXIS_X ? v->y_pos : v->x_pos) % TILE_SIZE;
	const bool is_on_lane = v->type == VEH_ROAD ? lane == 5 || lane == 9 : lane == 8;
	const int way = static_cast<int>(IsBridge(v->tile) ? GetBridgeHeight(v->tile) : GetTileZ(v->tile));
	return is_on_lane && std::abs(way - v->z_pos) <= (IsBridge(v->tile) ? HIGHEST_STEP : 0);
}
