/**
 * Rails and signals of old savegames.
 */
#include <utility>

#include "map/tunnelbridge_map.h"
#include "rail/rail_map.h"
#include "saveload/convert.h"
#include "station/station_map.h"
#include "vehicle/engine.h"
#include "vehicle/train/train.h"

// Roads swap two whole bytes, but plain rails only the low four bits of m2 and m4, so the upper
// halves survive. A second run would undo both swaps.
void SwapTrackBits(TileIndex tile)
{
	uint8_t &m5 = _m[tile].m5;
	if (IsTileType(tile, MP_ROAD)) {
		std::swap(_m[tile].m3, _m[tile].m4);
	} else if (IsPlainRailTile(tile)) {
		const unsigned ground = GB(_m[tile].m2, 0, 4);
		SB(_m[tile].m2, 0, 4, GB(_m[tile].m4, 0, 4));
		SB(_m[tile].m4, 0, 4, ground);
	} else if (IsTileType(tile, MP_RAILWAY) && HasBit(m5, 2)) { // a waypoint
		ClrBit(m5, 2);
		ClrBit(m5, 6);
	}
}

/* Types. */

/**
 * There were no wires: electric engines ran on all rails. Where somebody has one, all rails get wires.
 */
void AddElectricRails()
{
	// Rail types from this one to just below maglev move up by one in the tile loop. Plain rails
	// stay as they are unless a train turns out to be electric, so all trains must be seen first.
	RailType first_moved = RAILTYPE_ELECTRIC;
	for (Train *t : Train::Iterate()) {
		const Engine *e = Engine::GetIfValid(t->engine);
		if (e != nullptr && e->type == VEH_TRAIN) t->rail_type = e->rail.railtype;
		if (t->rail_type == RAILTYPE_ELECTRIC) first_moved = RAILTYPE_RAIL;
	}
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		const RailType type = GetTileRailType(tile);
		if (type >= first_moved && type < RAILTYPE_MAGLEV) SetRailType(tile, static_cast<RailType>(type + 1));
	}
}

/* Signals and reservations. */

void ClearOldReservations(TileIndex tile)
{
	if (HasStationTileRail(tile) || IsRailDepotTile(tile)) {
		ClrBit(_m[tile].m3, 6);
	} else if (IsTileType(tile, MP_RAILWAY)) {
		SB(_m[tile].m4, 4, 4, 0);
		if (!HasSignals(tile)) return;
		// Types 4 to 7 all become combo signals; 0 to 3 stay.
		if (HasBit(_m[tile].m2, 2)) SB(_m[tile].m2, 0, 3, SIGTYPE_COMBO);
		ClrBit(_m[tile].m2, 3);
	}
}

void SplitSignalStates(TileIndex tile)
{
	if (!IsTileType(tile, MP_RAILWAY) || !HasSignals(tile)) return;
	// The states have to be taken out first, as the next line overwrites their bits with a copy of
	// the type. With m2 at 0xA3, the states are 0xA and the upper half becomes 3.
	SetSignalStates(tile, GB(_m[tile].m2, 4, 4));
	SB(_m[tile].m2, 4, 4, GB(_m[tile].m2, 0, 3));
}

/** A signal's variant stood where its type has got another bit. */
static void MoveSignalVariant(TileIndex tile, Track track)
{
	const uint8_t old = SignalBitsOffset(track) + 2;
	SetSignalVariant(tile, track, static_cast<SignalVariant>(GB(_m[tile].m2, old, 1)));
	ClrBit(_m[tile].m2, old);
}

// Leaves nothing reserved. ReserveTrackOfTrain claims track for trains, so it has to run later or
// its work would be wiped.
void ConvertReservation(TileIndex tile)
{
	if (IsLevelCrossingTile(tile)) {
		SetCrossingReservation(tile, false);
	} else if (HasStationTileRail(tile)) {
		SetRailStationReservation(tile, false);
	} else if (IsTileType(tile, MP_TUNNELBRIDGE) && GetTunnelBridgeTransportType(tile) == TRANSPORT_RAIL) {
		SetTunnelBridgeReservation(tile, false);
	} else if (IsRailDepotTile(tile)) {
		SetDepotReservation(tile, false);
	} else if (IsTileType(tile, MP_RAILWAY)) {
		if (HasSignals(tile)) {
			MoveSignalVariant(tile, TRACK_UPPER);
			MoveSignalVariant(tile, TRACK_LOWER);
		}
		SetTrackReservation(tile, TRACK_BIT_NONE);
	}
}
