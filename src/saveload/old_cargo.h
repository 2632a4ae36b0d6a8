/**
 * Cargo of old savegames, which had no packets: a vehicle or station held one lot of it.
 *
 * The rows of its fields fill these variables, and whoever has read the record makes a packet of them. No version tells
 * all of them, so they are forgotten before each record.
 */
#pragma once

#include "base/money.h"
#include "grid/tile_type.h"
#include "station/station_type.h"

struct CargoPacket;
struct SavegameVersion;

/** No station, when each had a byte for its number. */
constexpr StationID OLD_INVALID_STATION = 0xFF;

extern uint16_t _cargo_count;
extern uint8_t _cargo_days;
extern StationID _cargo_source;
extern TileIndex _cargo_source_xy;
extern TileIndex _cargo_loaded_at_xy; ///< 0 for cargo that was loaded where it comes from
extern Money _cargo_feeder_share;

void ForgetOldCargo();
/** A packet for whoever holds the cargo; there must be some. */
CargoPacket *MakeOldCargo(const SavegameVersion &from);
