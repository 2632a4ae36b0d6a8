/*
 * Fills a square of the map with random tracks, streets, stops, depots, tunnels, bridges and
 * platforms by writing the tiles directly, without commands. LayRandomNetwork works in layers: a
 * random piece on each tile, then pairs of tunnel or bridge heads, then platforms. Later layers
 * replace what lies there, but leave existing heads alone. The choices come from the one
 * Randomizer passed through the calls, so the order of the draws is part of the result.
 */
#include "support/random_network.h"

#include "map/bridge_map.h"
#include "map/tunnel_map.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "station/station.h"
#include "station/station_map.h"

namespace {

// Next stays below its limit, so adding 1 leaves out the empty set and still reaches ROAD_ALL.
RoadBits AnyPieces(Randomizer &dice) { return static_cast<RoadBits>(1 + dice.Next(ROAD_ALL)); }

void LayRandomStreet(Randomizer &dice, TileIndex tile, Owner owner)
{
	const RoadTypes types = static_cast<RoadTypes>(1 + dice.Next(ROADTYPES_ALL));
	// Starts without pieces, so that road and tramway each get a shape of their own below.
	MakeRoadNormal(tile, ROAD_NONE, types, 0, owner, owner);
	if (HasRoadType(types, ROADTYPE_ROAD)) SetRoadBits(tile, AnyPieces(dice), ROADTYPE_ROAD);
	if (HasRoadType(types, ROADTYPE_TRAM)) SetRoadBits(tile, AnyPieces(dice), ROADTYPE_TRAM);
}

/** All platforms and stops belong to one. */
StationID GetStation()
{
	for (const Station *st : Station::Iterate()) return st->index;
	return Station::Create(TileXY(0, 0))->index;
}

void BuildRandomRoadStop(Randomizer &dice, TileIndex tile, Owner owner, DiagDirection entrance)
{
	const RoadTypes types = static_cast<RoadTypes>(1 + dice.Next(ROADTYPES_ALL));
	if (dice.Next(2) == 0) {
		MakeRoadStop(tile, owner, GetStation(), ROADSTOP_BUS, types, entrance);
	} else {
		// A drive-through stop is open at both ends, so just the axis of the entrance counts.
		MakeDriveThroughRoadStop(
			tile, owner, owner, owner, GetStation(), ROADSTOP_TRUCK, types, DiagDirToAxis(entrance));
	}
}

void LayRandomTile(Randomizer &dice, TileIndex tile, Owner owner)
{
	const DiagDirection exit = static_cast<DiagDirection>(dice.Next(DIAGDIR_END));
	// Of the 21 values, 3 to 8 give streets and 9 to 19 rail tracks; the other kinds have one
	// value each.
	const unsigned kind = dice.Next(21);
	if (kind == 0) {
		MakeRailDepot(tile, owner, 0, exit, RAILTYPE_RAIL);
	} else if (kind == 1) {
		MakeRoadDepot(tile, owner, 0, exit, static_cast<RoadType>(dice.Next(ROADTYPE_END)));
	} else if (kind == 2) {
		MakeRoadCrossing(tile, owner, owner, owner, DiagDirToAxis(exit), RAILTYPE_RAIL, ROADTYPES_ALL, 0);
	} else if (kind < 9) {
		LayRandomStreet(dice, tile, owner);
	} else if (kind == 20) {
		BuildRandomRoadStop(dice, tile, owner, exit);
	} else {
		LayRandomTracks(dice, tile, owner, SIGTYPE_NORMAL, SIGTYPE_PBS_ONEWAY);
	}
}

void BuildRandomPlatform(Randomizer &dice, TileIndex tile, Owner owner, Axis axis)
{
	for (unsigned length = 1 + dice.Next(5); length > 0; length--) {
		// A head stays, since its other end would lose its partner.
		if (!IsTileType(tile, MP_TUNNELBRIDGE)) MakeRailStation(tile, owner, GetStation(), axis, 0, RAILTYPE_RAIL);
		tile = TileAddByDiagDir(tile, AxisToDiagDir(axis));
	}
}

void MakeHead(TileIndex tile, Owner owner, DiagDirection dir, bool bridge, bool rail)
{
	if (bridge && rail) MakeBridgeRamp(tile, owner, 0, dir, TRANSPORT_RAIL, RAILTYPE_RAIL);
	if (bridge && !rail) MakeRoadBridgeRamp(tile, owner, 0, dir, ROADTYPES_ALL);
	if (!bridge && rail) MakeRailTunnel(tile, owner, dir, RAILTYPE_RAIL);
	if (!bridge && !rail) MakeRoadTunnel(tile, owner, dir, ROADTYPES_ALL);
}

/** One tunnel or bridge from a tile on, if no other is in the way. */
void MakeRandomHeads(Randomizer &dice, TileIndex tile, Owner owner, DiagDirection dir)
{
	const TileIndex end = tile + TileOffsByDiagDir(dir) * (1 + dice.Next(6));
	const bool bridge = dice.Next(2) == 0;
	const bool rail = dice.Next(3) != 0;
	// Both ends are tested before either is made, so a pair is built whole or not at all.
	if (IsTileType(tile, MP_TUNNELBRIDGE) || IsTileType(end, MP_TUNNELBRIDGE)) return;
	MakeHead(tile, owner, dir, bridge, rail);
	MakeHead(end, owner, ReverseDiagDir(dir), bridge, rail);
}

} // namespace

TileIndex RandomTile(Randomizer &dice, unsigned side)
{
	const unsigned y = dice.Next(side);
	const unsigned x = dice.Next(side);
	return TileXY(x, y);
}

void LayRandomTracks(Randomizer &dice, TileIndex tile, Owner owner, SignalType first, SignalType last)
{
	/* Long lines, and all that can join them. */
	static constexpr TrackBits TRACKS[] = {TRACK_BIT_X, TRACK_BIT_Y, TRACK_BIT_HORZ, TRACK_BIT_VERT, TRACK_BIT_CROSS};
	// Five values in eight pick from the table; the other three draw any set but the empty one.
	const unsigned choice = dice.Next(8);
	const TrackBits tracks = choice < 5 ? TRACKS[choice] : static_cast<TrackBits>(1 + dice.Next(TRACK_BIT_ALL));
	MakeRailNormal(tile, owner, tracks, RAILTYPE_RAIL);
	// Signals need tracks that do not overlap. Half of the tiles that could have them stay
	// without.
	if (TracksOverlap(tracks) || dice.Next(2) == 0) return;

	SetHasSignals(tile, true);
	for (uint8_t track : SetBits(tracks)) {
		// The mask keeps the drawn bits that belong to this track, so it may get signals for both
		// directions, for one or for none.
		const uint8_t places = dice.Next(16) & SignalOnTrack(static_cast<Track>(track));
		SetPresentSignals(tile, GetPresentSignals(tile) | places);
		SetSignalType(tile, static_cast<Track>(track), static_cast<SignalType>(first + dice.Next(last - first + 1)));
	}
	// When no signal was kept, the tile becomes plain rail again.
	SetHasSignals(tile, GetPresentSignals(tile) != 0);
}

void LayRandomNetwork(Randomizer &dice, Owner owner)
{
	for (unsigned y = 0; y < NETWORK_SIDE; y++) {
		for (unsigned x = 0; x < NETWORK_SIDE; x++) LayRandomTile(dice, TileXY(x, y), owner);
	}
	/* One along each row and column, so that none leads to the wrong end. */
	for (unsigned i = 0; i < NETWORK_SIDE; i++) {
		// The start is at most 17 and the far head at most 6 tiles on, so it lies at 23 or less,
		// inside the square of 24.
		const unsigned along_x = dice.Next(NETWORK_SIDE - 6);
		const unsigned along_y = dice.Next(NETWORK_SIDE - 6);
		MakeRandomHeads(dice, TileXY(along_x, i), owner, DIAGDIR_SW);
		MakeRandomHeads(dice, TileXY(i, along_y), owner, DIAGDIR_SE);
	}
	for (unsigned i = 0; i < NETWORK_SIDE; i++) {
		// A start of at most 18 and a length of at most 5 end at 22 or before.
		const unsigned along = dice.Next(NETWORK_SIDE - 5);
		const Axis axis = static_cast<Axis>(dice.Next(AXIS_END));
		BuildRandomPlatform(dice, axis == AXIS_X ? TileXY(along, i) : TileXY(i, along), owner, axis);
	}
}

Direction TrackdirToDirection(Trackdir td)
{
	// Entries 8 apart are opposite ways along the same track: 0 gives DIR_NE, 8 gives DIR_SW. The
	// slots 6, 7, 14 and 15 yield INVALID_DIR.
	constexpr Direction DIRECTIONS[TRACKDIR_END] = {DIR_NE, DIR_SE, DIR_E, DIR_E, DIR_S, DIR_S, INVALID_DIR,
		INVALID_DIR, DIR_SW, DIR_NW, DIR_W, DIR_W, DIR_N, DIR_N, INVALID_DIR, INVALID_DIR};
	return DIRECTIONS[td];
}
