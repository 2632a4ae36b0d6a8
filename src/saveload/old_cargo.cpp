/*
 * Keeps the single lot of cargo that an old record describes, from the reset before the record is
 * read until a packet is made of it.
 */
#include "saveload/old_cargo.h"

#include "cargo/cargopacket.h"
#include "saveload/archive.h"

uint16_t _cargo_count;
uint8_t _cargo_days;
StationID _cargo_source;
TileIndex _cargo_source_xy;
TileIndex _cargo_loaded_at_xy;
Money _cargo_feeder_share;

void ForgetOldCargo()
{
	_cargo_count = 0;
	_cargo_days = 0;
	_cargo_source = INVALID_STATION;
	_cargo_source_xy = 0;
	_cargo_loaded_at_xy = 0;
	_cargo_feeder_share = 0;
}

CargoPacket *MakeOldCargo(const SavegameVersion &from)
{
	if (!CargoPacket::CanAllocateItem()) SlErrorCorrupt("Too many packets of cargo");
	// Only before version 7 does 255 mean no station; later it is a number like others.
	const bool is_lost = from.IsOlderThan(7) && _cargo_source == OLD_INVALID_STATION;
	// A loading place of 0 is replaced by the source's tile.
	return CargoPacket::Create(_cargo_count, _cargo_days, is_lost ? INVALID_STATION : _cargo_source, _cargo_source_xy,
		_cargo_loaded_at_xy != 0 ? _cargo_loaded_at_xy : _cargo_source_xy, _cargo_feeder_share, ST_INDUSTRY,
		INVALID_SOURCE);
}
