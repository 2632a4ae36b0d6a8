/*
 * Tells scripts about bridge types, finds the ends of bridges and tunnels, and builds or removes
 * them. To build, a method checks its arguments, lets ChooseType fill in the rail or road type
 * from the company's AIStorage, and hands the result to DoCommand. For roads it adds JoinRoads as
 * a callback, which runs once the command is done, reads its outcome from `last_command_res`, and
 * lays a piece of road at the far end and then at the near one.
 */
#include "ai/api/ai_bridge.h"

#include "ai/ai_storage.h"
#include "ai/api/checks.h"
#include "ai/script_convert.h"
#include "base/date_func.h"
#include "base/math_func.h"
#include "catalogue/texts/error.h"
#include "command/command_func.h"
#include "grid/slope_func.h"
#include "map/bridge.h"
#include "map/tunnel_map.h"
#include "road/road_cmd.h"
#include "road/road_map.h"
#include "text/strings_func.h"

namespace {

// The REFUSAL rows pair the text with which a command is refused with the error code that stands
// for it in scripts.
constexpr ScriptMember BRIDGE[] = {
	CONSTRUCTOR(AIBridge),
	CONSTANT(AIBridge, ERR_BRIDGE_BASE),
	CONSTANT(AIBridge, ERR_BRIDGE_TYPE_UNAVAILABLE),
	CONSTANT(AIBridge, ERR_BRIDGE_CANNOT_END_IN_WATER),
	CONSTANT(AIBridge, ERR_BRIDGE_HEADS_NOT_ON_SAME_HEIGHT),
	REFUSAL(TXT_ERROR_BRIDGE_TYPE_UNAVAILABLE, AIBridge::ERR_BRIDGE_TYPE_UNAVAILABLE),
	REFUSAL(TXT_ERROR_BRIDGE_ENDS_ON_WATER, AIBridge::ERR_BRIDGE_CANNOT_END_IN_WATER),
	REFUSAL(TXT_ERROR_BRIDGE_ENDS_DIFFERENT_HEIGHT, AIBridge::ERR_BRIDGE_HEADS_NOT_ON_SAME_HEIGHT),
	METHOD(AIBridge, IsValidBridge),
	METHOD(AIBridge, IsBridgeTile),
	METHOD(AIBridge, GetBridgeID),
	METHOD(AIBridge, GetName),
	METHOD(AIBridge, GetMaxSpeed),
	METHOD(AIBridge, GetPrice),
	METHOD(AIBridge, GetMaxLength),
	METHOD(AIBridge, GetMinLength),
	METHOD(AIBridge, BuildBridge),
	METHOD(AIBridge, RemoveBridge),
	METHOD(AIBridge, GetOtherBridgeEnd),
};

constexpr ScriptMember TUNNEL[] = {
	CONSTRUCTOR(AITunnel),
	CONSTANT(AITunnel, ERR_TUNNEL_BASE),
	CONSTANT(AITunnel, ERR_TUNNEL_CANNOT_BUILD_ON_WATER),
	CONSTANT(AITunnel, ERR_TUNNEL_START_SITE_UNSUITABLE),
	CONSTANT(AITunnel, ERR_TUNNEL_ANOTHER_TUNNEL_IN_THE_WAY),
	CONSTANT(AITunnel, ERR_TUNNEL_END_SITE_UNSUITABLE),
	REFUSAL(TXT_ERROR_CANT_BUILD_ON_WATER, AITunnel::ERR_TUNNEL_CANNOT_BUILD_ON_WATER),
	REFUSAL(TXT_ERROR_TUNNEL_START_UNSUITABLE, AITunnel::ERR_TUNNEL_START_SITE_UNSUITABLE),
	REFUSAL(TXT_ERROR_TUNNEL_IN_THE_WAY, AITunnel::ERR_TUNNEL_ANOTHER_TUNNEL_IN_THE_WAY),
	REFUSAL(TXT_ERROR_TUNNEL_END_UNSUITABLE, AITunnel::ERR_TUNNEL_END_SITE_UNSUITABLE),
	METHOD(AITunnel, IsTunnelTile),
	METHOD(AITunnel, GetOtherTunnelEnd),
	METHOD(AITunnel, BuildTunnel),
	METHOD(AITunnel, RemoveTunnel),
};

/** Null when bridges of this type can't be built now. */
const BridgeSpec *FindSpec(uint32_t bridge)
{
	// The number is compared first, so that GetBridgeSpec is never asked for a type past the last
	// one.
	return bridge < MAX_BRIDGES && _cur_year >= GetBridgeSpec(bridge)->avail_year ? GetBridgeSpec(bridge) : nullptr;
}

/** Gives a bridge or tunnel the current rail or road type; false when the script has none that can be built. */
template <class Way>
bool ChooseType(Way &way, int32_t vehicle_type)
{
	// Callers must have checked the range of `vehicle_type`, because it is cast as it is.
	// Transport by water needs no type from the storage and always passes.
	const AIStorage &storage = AIObject::GetStorage();
	way.transport = static_cast<TransportType>(vehicle_type);
	switch (way.transport) {
		case TRANSPORT_RAIL: way.rail_type = storage.rail_type; return CanUseRailType(storage.rail_type);
		case TRANSPORT_ROAD:
			// The storage starts with INVALID_ROADTYPE, so the type is checked before it is made
			// into a set of road types.
			if (!CanUseRoadType(storage.road_type)) return false;
			way.road_types = RoadTypeToRoadTypes(storage.road_type);
			return true;
		default: return true;
	}
}

/** The tile before the head of a bridge or tunnel, and the piece of road there that leads to it. */
struct Approach {
	// Lies on the side of the head that faces away from the other end.
	TileIndex tile;
	// The half of the road that touches the head: if the head points southwest, the tile lies
	// northeast of it and gets its southwestern half.
	RoadBits piece;

	// Reads the direction from the map, so a bridge or tunnel must stand on `head` now. Afterwards
	// the object no longer depends on it.
	explicit Approach(TileIndex head)
		: tile(TileAddByDiagDir(head, ReverseDiagDir(GetTunnelBridgeDirection(head)))),
		  piece(DiagDirToRoadBits(GetTunnelBridgeDirection(head)))
	{
	}

	// The answer of DoCommand is dropped; `callback` finds the outcome in `last_command_res`.
	void Build(const ResumeCallback &callback) const
	{
		const RoadToBuild road = {.pieces = this->piece, .type = AIObject::GetStorage().road_type};
		AIObject::DoCommand(this->tile, road, CMD_BUILD_ROAD, callback);
	}
};

/** Joins a road bridge or tunnel to the roads on both sides, if it was built. It counts as built whatever follows. */
LateAnswer JoinRoads(TileIndex start)
{
	// At this point it still holds the result of building the bridge or tunnel itself; the pieces
	// of road below overwrite it.
	if (!AIObject::GetStorage().last_command_res) return false;
	if (!IsTileType(start, MP_TUNNELBRIDGE)) return true; // and has gone since
	const Approach far_side(GetOtherTunnelBridgeEnd(start));
	// Worked out before any road is ordered, while the head is known to stand.
	const Approach near_side(start);
	// `near_side` is captured by value, because the callback may run after this function has
	// returned.
	far_side.Build([near_side] {
		// The near piece is only tried when the far one was accepted. After a refusal nothing more
		// is ordered, so the last error stays that of the refused piece.
		if (AIObject::GetStorage().last_command_res) near_side.Build([] { return LateAnswer(true); });
		return LateAnswer(true);
	});
	return true;
}

} // namespace

const ApiClass AIBridge::script_class("AIBridge", BRIDGE);
const ApiClass AITunnel::script_class("AITunnel", TUNNEL);

/* ---- Types of bridges ---- */

bool AIBridge::IsValidBridge(uint32_t bridge_id) { return FindSpec(bridge_id) != nullptr; }

std::optional<std::string> AIBridge::GetName(uint32_t bridge_id)
{
	const BridgeSpec *spec = FindSpec(bridge_id);
	if (spec == nullptr) return std::nullopt;
	return GetString(spec->material);
}

int32_t AIBridge::GetMaxSpeed(uint32_t bridge_id)
{
	const BridgeSpec *spec = FindSpec(bridge_id);
	return spec != nullptr ? spec->speed : -1;
}

// A length outside the map's range is clamped and not refused: -5 is priced like 0.
Money AIBridge::GetPrice(uint32_t bridge_id, int32_t length)
{
	if (FindSpec(bridge_id) == nullptr) return -1;
	return GetBridgePrice(static_cast<BridgeType>(bridge_id), Clamp<int>(length, 0, MAX_MAP_SIZE));
}

// The game counts the length without the ramps, scripts count with them; hence BRIDGE_RAMPS is
// added here and in GetMinLength.
int32_t AIBridge::GetMaxLength(uint32_t bridge_id)
{
	const BridgeSpec *spec = FindSpec(bridge_id);
	return spec != nullptr ? BRIDGE_RAMPS + static_cast<int32_t>(GetMaxBridgeLength(spec)) : -1;
}

int32_t AIBridge::GetMinLength(uint32_t bridge_id)
{
	const BridgeSpec *spec = FindSpec(bridge_id);
	return spec != nullptr ? BRIDGE_RAMPS + spec->min_length : -1;
}

/* ---- Bridges ---- */

bool AIBridge::IsBridgeTile(TileIndex tile) { return IsValidTile(tile) && ::IsBridgeTile(tile); }
int32_t AIBridge::GetBridgeID(TileIndex tile) { return IsBridgeTile(tile) ? GetBridgeType(tile) : -1; }
TileIndex AIBridge::GetOtherBridgeEnd(TileIndex tile)
{
	// `::` picks the game's function; without it the method would call itself.
	return IsBridgeTile(tile) ? ::GetOtherBridgeEnd(tile) : INVALID_TILE;
}

bool AIBridge::BuildBridge(int32_t vehicle_type, uint32_t bridge_id, TileIndex start, TileIndex end)
{
	// The command runs at the tile `end` and carries `start` as the opposite end.
	BridgeToBuild bridge = {.end = start};
	// The bound lets rail, road and water through.
	const bool possible = FindDirection(start, end) != INVALID_DIAGDIR && IsInsideMM(vehicle_type, 0, TRANSPORT_AIR);
	// `possible` comes first, since ChooseType casts `vehicle_type` unchecked.
	if (!Require(possible && ChooseType(bridge, vehicle_type))) return false;
	const bool any_type = bridge.transport == TRANSPORT_WATER;
	// Bridges for water may have any number as their type, even one that isn't valid.
	if (!Require(any_type || IsValidBridge(bridge_id), ERR_BRIDGE_TYPE_UNAVAILABLE)) return false;
	// A number out of range, which only water lets get this far, leaves the default type in place.
	if (bridge_id < MAX_BRIDGES) bridge.type = static_cast<BridgeType>(bridge_id);
	if (bridge.transport != TRANSPORT_ROAD) return DoCommand(end, bridge, CMD_BUILD_BRIDGE);
	return DoCommand(end, bridge, CMD_BUILD_BRIDGE, [start] { return JoinRoads(start); });
}

bool AIBridge::RemoveBridge(TileIndex tile)
{
	return Require(IsBridgeTile(tile)) && DoCommand(tile, {}, CMD_LANDSCAPE_CLEAR);
}

/* ---- Tunnels ---- */

bool AITunnel::IsTunnelTile(TileIndex tile) { return IsValidTile(tile) && ::IsTunnelTile(tile); }

TileIndex AITunnel::GetOtherTunnelEnd(TileIndex tile)
{
	if (!IsValidTile(tile)) return INVALID_TILE;
	if (::IsTunnelTile(tile)) return ::GetOtherTunnelEnd(tile);
	// Only a slope that rises towards one side gives a direction; on other land no tunnel can
	// start.
	const DiagDirection way = GetInclinedSlopeDirection(GetTileSlope(tile));
	if (way == INVALID_DIAGDIR) return INVALID_TILE;
	TileIndex end = tile;
	// Goes into the hill until the land is as low as at the start. With heights of 1 at the start
	// and then 2, 3, 2, 1, it ends on the fourth tile. The step comes before the test, as the
	// start would match itself at once.
	do {
		end = TileAddByDiagDir(end, way);
	} while (IsValidTile(end) && GetTileZ(end) != GetTileZ(tile));
	// Charged after the walk, when its length is known, and also when it has left the map without
	// finding an end.
	ChargeForTiles(DistanceManhattan(tile, end), ASKING_A_TILE);
	return IsValidTile(end) ? end : INVALID_TILE;
}

bool AITunnel::BuildTunnel(int32_t vehicle_type, TileIndex start)
{
	TunnelToBuild tunnel;
	// The bound is lower than for bridges: only rail and road go through tunnels.
	const bool possible = IsValidTile(start) && IsInsideMM(vehicle_type, 0, TRANSPORT_WATER);
	if (!Require(possible && ChooseType(tunnel, vehicle_type))) return false;
	if (tunnel.transport != TRANSPORT_ROAD) return DoCommand(start, tunnel, CMD_BUILD_TUNNEL);
	// Only the start is known here; JoinRoads finds the other entrance on the map once the tunnel
	// has been dug.
	return DoCommand(start, tunnel, CMD_BUILD_TUNNEL, [start] { return JoinRoads(start); });
}

bool AITunnel::RemoveTunnel(TileIndex tile)
{
	return Require(IsTunnelTile(tile)) && DoCommand(tile, {}, CMD_LANDSCAPE_CLEAR);
}
