/*
 * Gives scripts their view of railways and the means to change them. Queries check the tile or
 * rail type first and then read the map. Changes turn tiles such as "from, tile, to" into a track,
 * a line or a driving direction, refuse what doesn't fit through `Require`, and hand a small
 * struct to `DoCommand`. Work on lines and areas is charged by the number of tiles before its
 * command is given. The rail type in the script's storage links the calls: `SetCurrentRailType`
 * sets it, and tracks, depots, stations and waypoints are only built while the company can use it.
 */
#include "ai/api/ai_rail.h"

#include <algorithm>
#include <cstdlib>

#include "ai/ai_storage.h"
#include "ai/api/ai_map.h"
#include "ai/api/ai_tile.h"
#include "ai/api/checks.h"
#include "ai/script_convert.h"
#include "base/bitmath_func.h"
#include "base/log.h"
#include "base/math_func.h"
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "company/economy.h"
#include "newgrf/grf_file.h"
#include "newgrf/infrastructure.h"
#include "rail/rail.h"
#include "rail/rail_cmd.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "station/station_cmd.h"
#include "station/station_map.h"

namespace {

// `script_class` is made from this table. The `REFUSAL` entries pair an error text of the game
// with the error that a script gets; several texts can lead to the same one, as the three for
// `ERR_UNSUITABLE_TRACK` do.
constexpr ScriptMember MEMBERS[] = {
	CONSTRUCTOR(AIRail),
	CONSTANT(AIRail, ERR_RAIL_BASE),
	CONSTANT(AIRail, ERR_CROSSING_ON_ONEWAY_ROAD),
	CONSTANT(AIRail, ERR_UNSUITABLE_TRACK),
	CONSTANT(AIRail, ERR_NONUNIFORM_STATIONS_DISABLED),
	CONSTANT(AIRail, ERR_RAILTYPE_DISALLOWS_CROSSING),
	CONSTANT(AIRail, RAILTYPE_INVALID),
	CONSTANT(AIRail, RAILTRACK_NE_SW),
	CONSTANT(AIRail, RAILTRACK_NW_SE),
	CONSTANT(AIRail, RAILTRACK_NW_NE),
	CONSTANT(AIRail, RAILTRACK_SW_SE),
	CONSTANT(AIRail, RAILTRACK_NW_SW),
	CONSTANT(AIRail, RAILTRACK_NE_SE),
	CONSTANT(AIRail, RAILTRACK_INVALID),
	CONSTANT(AIRail, SIGNALTYPE_NORMAL),
	CONSTANT(AIRail, SIGNALTYPE_ENTRY),
	CONSTANT(AIRail, SIGNALTYPE_EXIT),
	CONSTANT(AIRail, SIGNALTYPE_COMBO),
	CONSTANT(AIRail, SIGNALTYPE_PBS),
	CONSTANT(AIRail, SIGNALTYPE_PBS_ONEWAY),
	CONSTANT(AIRail, SIGNALTYPE_TWOWAY),
	CONSTANT(AIRail, SIGNALTYPE_NORMAL_TWOWAY),
	CONSTANT(AIRail, SIGNALTYPE_ENTRY_TWOWAY),
	CONSTANT(AIRail, SIGNALTYPE_EXIT_TWOWAY),
	CONSTANT(AIRail, SIGNALTYPE_COMBO_TWOWAY),
	CONSTANT(AIRail, SIGNALTYPE_NONE),
	CONSTANT(AIRail, BT_TRACK),
	CONSTANT(AIRail, BT_SIGNAL),
	CONSTANT(AIRail, BT_DEPOT),
	CONSTANT(AIRail, BT_STATION),
	CONSTANT(AIRail, BT_WAYPOINT),
	REFUSAL(TXT_ERROR_CROSSING_ON_ONE_WAY_ROAD, AIRail::ERR_CROSSING_ON_ONEWAY_ROAD),
	REFUSAL(TXT_ERROR_NO_SUITABLE_TRACK, AIRail::ERR_UNSUITABLE_TRACK),
	REFUSAL(TXT_ERROR_SIGNAL_ON_SWITCH, AIRail::ERR_UNSUITABLE_TRACK),
	REFUSAL(TXT_ERROR_IMPOSSIBLE_TRACK_COMBINATION, AIRail::ERR_UNSUITABLE_TRACK),
	REFUSAL(TXT_ERROR_NONUNIFORM_STATION, AIRail::ERR_NONUNIFORM_STATIONS_DISABLED),
	REFUSAL(TXT_ERROR_RAIL_TYPE_ALLOWS_NO_CROSSING, AIRail::ERR_RAILTYPE_DISALLOWS_CROSSING),
	METHOD(AIRail, IsRailTile),
	METHOD(AIRail, IsLevelCrossingTile),
	METHOD(AIRail, IsRailDepotTile),
	METHOD(AIRail, IsRailStationTile),
	METHOD(AIRail, IsRailWaypointTile),
	METHOD(AIRail, IsRailTypeAvailable),
	METHOD(AIRail, GetCurrentRailType),
	METHOD(AIRail, SetCurrentRailType),
	METHOD(AIRail, TrainCanRunOnRail),
	METHOD(AIRail, TrainHasPowerOnRail),
	METHOD(AIRail, GetRailType),
	METHOD(AIRail, ConvertRailType),
	METHOD(AIRail, GetRailDepotFrontTile),
	METHOD(AIRail, GetRailStationDirection),
	METHOD(AIRail, BuildRailDepot),
	METHOD(AIRail, BuildRailStation),
	METHOD(AIRail, BuildNewGRFRailStation),
	METHOD(AIRail, BuildRailWaypoint),
	METHOD(AIRail, RemoveRailWaypointTileRectangle),
	METHOD(AIRail, RemoveRailStationTileRectangle),
	METHOD(AIRail, GetRailTracks),
	METHOD(AIRail, BuildRailTrack),
	METHOD(AIRail, RemoveRailTrack),
	METHOD(AIRail, AreTilesConnected),
	METHOD(AIRail, BuildRail),
	METHOD(AIRail, RemoveRail),
	METHOD(AIRail, GetSignalType),
	METHOD(AIRail, BuildSignal),
	METHOD(AIRail, RemoveSignal),
	METHOD(AIRail, GetBuildCost),
	METHOD(AIRail, GetMaxSpeed),
};

RailType CurrentType() { return AIObject::GetStorage().rail_type; }

/** The tracks of a tile that touch one of its edges. */
TrackBits TracksAtEdge(DiagDirection edge) { return DiagdirReachesTracks(ReverseDiagDir(edge)); }
/** The one that joins two edges. */
Track TrackBetween(DiagDirection edge, DiagDirection other)
{
	// Three pieces touch each edge, and two different edges have exactly one in common: for NE and
	// SW that is the X piece. With the same edge twice, three would be left and the first of them
	// returned, so callers have to pass different edges.
	return FindFirstTrack(TracksAtEdge(edge) & TracksAtEdge(other));
}

/** A bit for a piece of track, alone. */
bool IsOneTrack(int32_t rail_track)
{
	// The range comes first, so that negative numbers and higher bits are out before the bits are
	// counted. 1, 2, 4, 8, 16 and 32 pass; 3 is refused, as it stands for two pieces.
	return IsInsideMM(rail_track, 1, TRACK_BIT_ALL + 1) && HasExactlyOneBit(rail_track);
}

/* ---- Lines ---- */

int Sign(int n) { return (n > 0) - (n < 0); }

/** Whether a line can come from a tile's neighbour, and go on to another tile. */
bool IsLine(TileIndex from, TileIndex tile, TileIndex to)
{
	if (FindEdge(tile, from) == INVALID_DIAGDIR || !IsValidTile(to) || tile == to) return false;
	const int dx = static_cast<int>(TileX(to) - TileX(tile));
	const int dy = static_cast<int>(TileY(to) - TileY(tile));
	// On a diagonal, steps along X and Y take turns, so the two distances differ by 1 at most: 3
	// and -2 fit, 3 and 1 don't. A single step to a neighbour passes here, too.
	if (std::abs(std::abs(dx) - std::abs(dy)) < 2) return true;
	// Longer straight lines have to go on in the direction in which they come from the neighbour,
	// so all three tiles share a row or column.
	return (dx == 0 && TileX(from) == TileX(tile)) || (dy == 0 && TileY(from) == TileY(tile));
}

/** Such a line up to the last tile before its end, with the piece on its first tile. */
TrackLine GetLine(TileIndex from, TileIndex tile, TileIndex to)
{
	// Relies on `IsLine` having accepted the same three tiles; nothing is checked again here.
	const int dx = static_cast<int>(TileX(to) - TileX(tile));
	const int dy = static_cast<int>(TileY(to) - TileY(tile));
	const DiagDirection entry = DiagdirBetweenTiles(tile, from);
	// Straight lines are settled first: the same Y at both ends gives the X piece, the same X
	// gives the Y piece. Only what is left is treated as a diagonal.
	bool ends_along_x = TileY(from) == TileY(to);
	Track track = ends_along_x ? TRACK_X : TRACK_Y;
	if (!ends_along_x && TileX(from) != TileX(to)) {
		/* Diagonal: its steps along both axes take turns. */
		const bool enters_along_x = DiagDirToAxis(entry) == AXIS_X;
		// The first step turns away from the axis of entry. With equal distances the number of
		// steps is even, so the last one is along the axis of entry again; with unequal ones it is
		// odd, and the last one is along the other axis. Entering along X, 2 and 2 gives Y, X, Y,
		// X, while 2 along X and 3 along Y gives Y, X, Y, X, Y.
		ends_along_x = enters_along_x == (std::abs(dx) == std::abs(dy));
		// The first piece joins the edge of entry with the edge on the other axis that faces the
		// end. The distance along that axis isn't 0 here, as the line would then be a straight
		// one.
		track = TrackBetween(entry, XYNSToDiagDir(enters_along_x ? AXIS_Y : AXIS_X, (enters_along_x ? dy : dx) >= 0));
	}
	// Neighbours along X have consecutive indexes, so the sign alone is a step; along Y it takes a
	// whole row. From (4,5) over (5,5) to (7,7) the last step is along X, so the line ends on
	// (6,7).
	const TileIndexDiff last_step = ends_along_x ? Sign(dx) : TileDiffXY(0, Sign(dy));
	return {.end = to - last_step, .track = track, .rail_type = CurrentType()};
}

/** Commands that remove rails want a type that the company can build, whichever lies there. */
RailType FindTypeForRemoving()
{
	// The current type is preferred. Otherwise the lowest one among the company's types is taken:
	// with the bits 0b0110 that is type 1.
	if (CanUseRailType(CurrentType())) return CurrentType();
	return static_cast<RailType>(FindFirstBit(Company::Get(_current_company)->rail_types));
}

bool GiveCommand(Command<TrackLine> cmd, TileIndex tile, const TrackLine &line)
{
	// Each step of a line enters one more tile, also on a diagonal, so the distance plus the first
	// tile is their number: 1 + 2 + 1 = 4 from (5,5) to (6,7). The charge comes before the command
	// and doesn't depend on its result.
	ChargeForTiles(DistanceManhattan(tile, line.end) + 1, TRYING_A_TILE);
	return AIObject::DoCommand(tile, line, cmd);
}

/* ---- Signals ---- */

/** The track on which trains come from a neighbour, the only one where signals can be; INVALID_TRACK for none. */
Track FindTrackFrom(TileIndex tile, TileIndex front)
{
	const DiagDirection edge = FindEdge(tile, front);
	if (edge == INVALID_DIAGDIR || !IsPlainRailTile(tile)) return INVALID_TRACK;
	// Signals can't stand on switches, so a tile that has them holds one piece or two parallel
	// ones, and those never touch the same edge. That is why the first track found is the right
	// one. If no piece touches the edge, the result is INVALID_TRACK.
	return FindFirstTrack(GetTrackBits(tile) & TracksAtEdge(edge));
}

/** The way of those trains. */
Trackdir GetWayFrom(TileIndex tile, TileIndex front, Track track)
{
	// The track must touch the edge towards `front`, which holds for what `FindTrackFrom` returns
	// unless it is INVALID_TRACK. Callers have to rule that out before.
	return TrackEnterdirToTrackdir(track, DiagdirBetweenTiles(front, tile));
}

/** How often a new signal has to be turned until only those trains see it. */
uint8_t GetTurns(Trackdir way, SignalType type)
{
	constexpr uint8_t SEEN_AFTER_LAST_TURN = 0b0101;
	// The way decides between the last two states of the signal. If its bit is 0b0100, a path
	// signal gets 1 turn and any other 2; if it is 0b1000, they get 0 and 1.
	const bool last = (SignalAlongTrackdir(way) & SEEN_AFTER_LAST_TURN) != 0;
	return last + !IsPbsSignal(type); // other signals begin with both directions
}

/* ---- Stations ---- */

/** What a script wants to build; nothing when it can't. */
std::optional<RailStationToBuild> CheckStation(
	TileIndex tile, int32_t direction, int32_t num_platforms, int32_t platform_length, StationID station)
{
	// Both sizes end up in a `uint8_t`, so the limit keeps the casts below from cutting anything
	// off.
	constexpr int32_t MAX_SIZE = 255;
	const bool along_x = direction == AIRail::RAILTRACK_NE_SW;
	const bool possible = IsValidTile(tile) && (along_x || direction == AIRail::RAILTRACK_NW_SE) &&
						  IsInsideMM(num_platforms, 1, MAX_SIZE + 1) && IsInsideMM(platform_length, 1, MAX_SIZE + 1) &&
						  CanUseRailType(CurrentType()) && CanJoinStation(station);
	if (!Require(possible)) return std::nullopt;
	// Only after the check are both numbers known to be positive; a negative one would become a
	// huge `size_t`. The cast is on the first factor, so the product is already calculated in the
	// wider type.
	ChargeForTiles(static_cast<size_t>(num_platforms) * platform_length, TRYING_A_TILE);
	return RailStationToBuild{.rail_type = CurrentType(),
		.axis = along_x ? AXIS_X : AXIS_Y,
		.platforms = static_cast<uint8_t>(num_platforms),
		.length = static_cast<uint8_t>(platform_length),
		.join = GetStationToJoin(station)};
}

/** Removes the parts of stations, or of waypoints, in a rectangle. */
bool RemoveRectangle(Command<PlatformsToRemove> cmd, TileIndex tile, TileIndex end, bool keep_rail)
{
	// Both corners must be valid before an area is made from them. `keep_rail` is passed on for
	// the command to deal with.
	if (!Require(IsValidTile(tile) && IsValidTile(end))) return false;
	ChargeForTiles(TileArea(tile, end), TRYING_A_TILE);
	return AIObject::DoCommand(tile, PlatformsToRemove{end, keep_rail}, cmd);
}

} // namespace

// `MEMBERS` is a compile-time constant, so it is complete before this object is constructed.
const ApiClass AIRail::script_class("AIRail", MEMBERS);

/* ---- Tiles ---- */

bool AIRail::IsLevelCrossingTile(TileIndex tile) { return IsValidTile(tile) && ::IsLevelCrossingTile(tile); }
// The tile is checked first, because the function of the game reads the map right away. The `::`
// matters in these methods: without it they would call themselves.
bool AIRail::IsRailDepotTile(TileIndex tile) { return IsValidTile(tile) && ::IsRailDepotTile(tile); }
bool AIRail::IsRailStationTile(TileIndex tile) { return IsValidTile(tile) && ::IsRailStationTile(tile); }
bool AIRail::IsRailWaypointTile(TileIndex tile) { return IsValidTile(tile) && ::IsRailWaypointTile(tile); }
bool AIRail::IsRailTile(TileIndex tile)
{
	if (!IsValidTile(tile)) return false;
	// Station tiles are settled first, waypoints included: they count unless trains can't enter
	// them. Depots don't count as rail tiles here.
	if (HasStationTileRail(tile)) return !IsStationTileBlocked(tile);
	return IsPlainRailTile(tile) || ::IsLevelCrossingTile(tile);
}

TileIndex AIRail::GetRailDepotFrontTile(TileIndex depot)
{
	return IsRailDepotTile(depot) ? TileAddByDiagDir(depot, GetRailDepotDirection(depot)) : INVALID_TILE;
}

AIRail::RailTrack AIRail::GetRailStationDirection(TileIndex tile)
{
	// The cast relies on the `RAILTRACK_` constants having the same values as the track bits of
	// the game, as `GetRailTracks` does.
	return IsRailStationTile(tile) ? static_cast<RailTrack>(GetRailStationTrackBits(tile)) : RAILTRACK_INVALID;
}

int32_t AIRail::GetRailTracks(TileIndex tile)
{
	// This check lets the lines below tell the cases apart by tile type alone: a station tile has
	// rails, a road tile is a level crossing, and anything else is plain track.
	if (!IsRailTile(tile)) return RAILTRACK_INVALID;
	if (IsTileType(tile, MP_STATION)) return GetRailStationTrackBits(tile);
	return IsTileType(tile, MP_ROAD) ? GetCrossingRailBits(tile) : GetTrackBits(tile);
}

bool AIRail::AreTilesConnected(TileIndex from, TileIndex tile, TileIndex to)
{
	const DiagDirection entry = FindEdge(tile, from);
	const DiagDirection exit = FindEdge(tile, to);
	// The order matters: `TrackBetween` needs two valid and different edges, and the tracks can
	// only be tested as bits once the tile is known to have rails. A `Track` is the number of its
	// bit, so `HasBit` can take it as it is.
	return entry != INVALID_DIAGDIR && exit != INVALID_DIAGDIR && entry != exit && IsRailTile(tile) &&
		   HasBit(GetRailTracks(tile), TrackBetween(entry, exit));
}

/* ---- Rail types ---- */

bool AIRail::IsRailTypeAvailable(int32_t rail_type) { return CanUseRailType(rail_type); }
int32_t AIRail::GetCurrentRailType() { return CurrentType(); }

void AIRail::SetCurrentRailType(int32_t rail_type)
{
	// A type that the company can't use is ignored without an error, and the former one stays.
	// `RemoveRail` relies on that.
	if (CanUseRailType(rail_type)) GetStorage().rail_type = static_cast<RailType>(rail_type);
}

bool AIRail::TrainCanRunOnRail(int32_t engine_rail_type, int32_t track_rail_type)
{
	return CanUseRailType(engine_rail_type) && CanUseRailType(track_rail_type) &&
		   IsCompatibleRail(static_cast<RailType>(engine_rail_type), static_cast<RailType>(track_rail_type));
}

bool AIRail::TrainHasPowerOnRail(int32_t engine_rail_type, int32_t track_rail_type)
{
	// This asks for more than `TrainCanRunOnRail`: an electric engine can run on plain rail, but
	// has no power there. The answer is also false when the company can't use one of the types.
	return CanUseRailType(engine_rail_type) && CanUseRailType(track_rail_type) &&
		   HasPowerOnRail(static_cast<RailType>(engine_rail_type), static_cast<RailType>(track_rail_type));
}

int32_t AIRail::GetRailType(TileIndex tile)
{
	return AITile::HasTransportType(tile, TRANSPORT_RAIL) ? ::GetRailType(tile) : INVALID_RAILTYPE;
}

bool AIRail::ConvertRailType(TileIndex start_tile, TileIndex end_tile, int32_t convert_to)
{
	// The new type is an argument of its own; the current type plays no part here and stays as it
	// is.
	if (!Require(IsValidTile(start_tile) && IsValidTile(end_tile) && CanUseRailType(convert_to))) return false;
	ChargeForTiles(TileArea(start_tile, end_tile), TRYING_A_TILE);
	return DoCommand(start_tile, RailConversion{end_tile, static_cast<RailType>(convert_to)}, CMD_CONVERT_RAIL);
}

int32_t AIRail::GetMaxSpeed(int32_t railtype)
{
	return CanUseRailType(railtype) ? GetRailTypeInfo(static_cast<RailType>(railtype))->speed_limit : -1;
}

Money AIRail::GetBuildCost(int32_t railtype, int32_t build_type)
{
	// The type has to be usable for all kinds of building, although only the price of track
	// depends on it. An unknown kind gives -1, too.
	if (!CanUseRailType(railtype)) return -1;
	switch (build_type) {
		case BT_TRACK: return RailBuildCost(static_cast<RailType>(railtype));
		case BT_SIGNAL: return GetPrice(BPR_SIGNAL_BUILD, 1, nullptr);
		case BT_DEPOT: return GetPrice(BPR_RAIL_DEPOT_BUILD, 1, nullptr);
		case BT_STATION:
			// Stations have two prices, one for building and one for length, which are added here
			// for one unit of each.
			return GetPrice(BPR_RAIL_STATION_BUILD, 1, nullptr) + GetPrice(BPR_RAIL_STATION_LENGTH, 1, nullptr);
		case BT_WAYPOINT: return GetPrice(BPR_WAYPOINT_BUILD, 1, nullptr);
		default: return -1;
	}
}

/* ---- Depots, stations and waypoints ---- */

bool AIRail::BuildRailDepot(TileIndex tile, TileIndex front)
{
	// `front` only serves to tell on which side the depot opens. Without a direction between the
	// two tiles the depot is refused.
	const DiagDirection exit = FindDirection(tile, front);
	return Require(exit != INVALID_DIAGDIR && CanUseRailType(CurrentType())) &&
		   DoCommand(tile, TrainDepotToBuild{CurrentType(), exit}, CMD_BUILD_TRAIN_DEPOT);
}

bool AIRail::BuildRailStation(
	TileIndex tile, int32_t direction, int32_t num_platforms, int32_t platform_length, StationID station_id)
{
	// Nothing comes back when the arguments were refused, and then no command is given.
	const auto station = CheckStation(tile, direction, num_platforms, platform_length, station_id);
	return station && DoCommand(tile, *station, CMD_BUILD_RAIL_STATION);
}

bool AIRail::BuildNewGRFRailStation(TileIndex tile, int32_t direction, int32_t num_platforms, int32_t platform_length,
	StationID station_id, CargoID cargo_id, IndustryType source_industry, IndustryType goal_industry, int32_t distance,
	bool source_station)
{
	constexpr int32_t MAX_SIDE = 15; // that add-ons hear of
	auto station = CheckStation(tile, direction, num_platforms, platform_length, station_id);
	if (!station) return false;

	// Each side gets four bits, platforms in the upper ones, so longer sides are told as 15: 3
	// platforms of length 20 give 3 << 4 | 15 = 63. The station itself is still built with its
	// full length.
	const int32_t size = std::min(num_platforms, MAX_SIDE) << 4 | std::min(platform_length, MAX_SIDE);
	const GRFFile *file = nullptr;
	const AiPurchase purchase = {
		.cargo_type = cargo_id,
		.src_industry = source_industry,
		.dst_industry = goal_industry,
		.distance = static_cast<uint8_t>(Clamp(distance / 2, 0, 255)),
		.count = static_cast<uint8_t>(source_station ? 0 : 1),
		.station_size = static_cast<uint8_t>(size),
	};
	const std::optional<uint8_t> advice = GetAiPurchaseCallbackResult(GSF_STATIONS, purchase, &file);
	// `file` starts as null and is only read when there is advice, as it then names the add-on
	// that gave it.
	if (advice) {
		int index = 0;
		// The advice is an ID within that add-on, so its `grfid` is needed to find the station. An
		// unknown ID is only logged: the station is then built with its default look, as it is
		// without advice.
		const StationSpec *spec = GetCustomStationSpecByGrf(file->grfid, *advice, &index);
		if (spec != nullptr) {
			station->look = {spec->sclass, static_cast<uint16_t>(index)};
		} else {
			DEBUG(grf, 1, "%s returned an invalid station ID for 'AI construction/purchase selection (18)' callback",
				file->filename.c_str());
		}
	}
	return DoCommand(tile, *station, CMD_BUILD_RAIL_STATION);
}

bool AIRail::BuildRailWaypoint(TileIndex tile)
{
	const int32_t tracks = GetRailTracks(tile);
	// Compared as a whole, not bit by bit, so the tile must have exactly one straight piece; one
	// where X and Y cross is refused. For other tiles `waypoint` gets a meaningless axis, but
	// `Require` stops before it is used.
	const bool possible = tracks == RAILTRACK_NE_SW || tracks == RAILTRACK_NW_SE;
	const WaypointToBuild waypoint = {.axis = tracks == RAILTRACK_NE_SW ? AXIS_X : AXIS_Y};
	return Require(possible && CanUseRailType(CurrentType())) && DoCommand(tile, waypoint, CMD_BUILD_RAIL_WAYPOINT);
}

bool AIRail::RemoveRailWaypointTileRectangle(TileIndex tile, TileIndex tile2, bool keep_rail)
{
	return RemoveRectangle(CMD_REMOVE_FROM_RAIL_WAYPOINT, tile, tile2, keep_rail);
}

bool AIRail::RemoveRailStationTileRectangle(TileIndex tile, TileIndex tile2, bool keep_rail)
{
	return RemoveRectangle(CMD_REMOVE_FROM_RAIL_STATION, tile, tile2, keep_rail);
}

/* ---- Tracks ---- */

bool AIRail::BuildRailTrack(TileIndex tile, int32_t rail_track)
{
	if (!Require(IsValidTile(tile) && IsOneTrack(rail_track) && CanUseRailType(CurrentType()))) return false;
	// A line of a single tile, as it ends where it begins. The bit becomes the number of the
	// track: 4 becomes 2.
	const TrackLine piece = {tile, FindFirstTrack(static_cast<TrackBits>(rail_track)), CurrentType()};
	return GiveCommand(CMD_BUILD_RAILROAD_TRACK, tile, piece);
}

bool AIRail::RemoveRailTrack(TileIndex tile, int32_t rail_track)
{
	// Narrower than `IsRailTile`, which also accepts stations and waypoints; their rails are
	// removed by rectangle instead. The check also makes the result of `GetRailTracks` usable as
	// bits in the next line.
	const bool has_plain_rails = IsValidTile(tile) && (IsPlainRailTile(tile) || ::IsLevelCrossingTile(tile));
	if (!Require(has_plain_rails && IsOneTrack(rail_track) && (GetRailTracks(tile) & rail_track) != 0)) return false;
	const TrackLine piece = {tile, FindFirstTrack(static_cast<TrackBits>(rail_track)), FindTypeForRemoving()};
	return GiveCommand(CMD_REMOVE_RAILROAD_TRACK, tile, piece);
}

bool AIRail::BuildRail(TileIndex from, TileIndex tile, TileIndex to)
{
	if (!Require(IsLine(from, tile, to) && CanUseRailType(CurrentType()))) return false;
	TrackLine line = GetLine(from, tile, to);
	// Only building sets this; `RemoveRail` leaves it at its default.
	line.all_or_nothing = true;
	return GiveCommand(CMD_BUILD_RAILROAD_TRACK, tile, line);
}

bool AIRail::RemoveRail(TileIndex from, TileIndex tile, TileIndex to)
{
	if (!Require(IsLine(from, tile, to))) return false;
	// This change outlasts the call: later building uses the type of this tile. If the company
	// can't use that one either, the stored type stays, and `FindTypeForRemoving` finds one for
	// the command.
	if (!CanUseRailType(CurrentType())) SetCurrentRailType(GetRailType(tile));
	TrackLine line = GetLine(from, tile, to);
	// Replaces the current type, which `GetLine` has filled in, since that may still be one that
	// the company can't use.
	line.rail_type = FindTypeForRemoving();
	return GiveCommand(CMD_REMOVE_RAILROAD_TRACK, tile, line);
}

/* ---- Signals ---- */

AIRail::SignalType AIRail::GetSignalType(TileIndex tile, TileIndex front)
{
	const Track track = FindTrackFrom(tile, front);
	if (track == INVALID_TRACK) return SIGNALTYPE_NONE;
	const Trackdir way = GetWayFrom(tile, front, track);
	// Only a signal for trains that come from `front` counts. One that faces the other way alone
	// gives SIGNALTYPE_NONE, though it stands on the same track.
	if (!HasSignalOnTrackdir(tile, way)) return SIGNALTYPE_NONE;
	const bool both = HasSignalOnTrackdir(tile, ReverseTrackdir(way));
	// Two-way is a flag on top of the type of the game, which `BuildSignal` takes off again.
	return static_cast<SignalType>(::GetSignalType(tile, track) | (both ? SIGNALTYPE_TWOWAY : 0));
}

bool AIRail::BuildSignal(TileIndex tile, TileIndex front, int32_t signal)
{
	const Track track = FindTrackFrom(tile, front);
	// The two-way range ends with combo signals, so path signals are only accepted without the
	// flag.
	const bool both = IsInsideMM(signal, SIGNALTYPE_NORMAL_TWOWAY, SIGNALTYPE_COMBO_TWOWAY + 1);
	if (!Require(track != INVALID_TRACK && (both || IsInsideMM(signal, SIGNALTYPE_NORMAL, SIGTYPE_END)))) return false;

	SignalToBuild wish = {.track = track, .type = static_cast<::SignalType>(signal & ~SIGNALTYPE_TWOWAY)};
	// Signals for both directions need no turns, as new ones that aren't path signals begin that
	// way. `GetWayFrom` can be called here because the track was checked above.
	if (!both) wish.turns = GetTurns(GetWayFrom(tile, front, track), wish.type);
	return DoCommand(tile, wish, CMD_BUILD_SINGLE_SIGNAL);
}

bool AIRail::RemoveSignal(TileIndex tile, TileIndex front)
{
	// A signal must be seen from `front`, which also proves that `FindTrackFrom` finds a track.
	// The command is told only the track, not a direction.
	return Require(GetSignalType(tile, front) != SIGNALTYPE_NONE) &&
		   DoCommand(tile, SignalToRemove{FindTrackFrom(tile, front)}, CMD_REMOVE_SINGLE_SIGNAL);
}
