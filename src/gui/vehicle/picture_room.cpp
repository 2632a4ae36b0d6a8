/*
 * Keeps the room that the pictures of each vehicle type need. GetPictureRoom measures ships and
 * aircraft when first asked and then answers from the table, until InitDepotWindowBlockSizes has
 * it measured again.
 */
#include "gui/vehicle/picture_room.h"

#include <algorithm>

#include "newgrf/loaded.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/engine.h"
#include "vehicle/ship/ship.h"

static constexpr PictureRoom _built_in_room[VEH_COMPANY_END] = {{0, 17, 12}, {32, 14, 10}, {88, 31, 20}, {73, 30, 21}};

static PictureRoom _base_block_sizes[VEH_COMPANY_END];
static bool _is_measured = false;

/** Add-ons may bring larger ones. */
static void InitBlocksizeForShipAircraft(VehicleType type)
{
	PictureRoom &room = _base_block_sizes[type];
	for (const Engine *e : Engine::Iterate()) {
		if (e->type != type) continue;
		unsigned width = 0;
		unsigned height = 0;
		type == VEH_SHIP ? GetShipSpriteSize(e->index, width, height) : GetAircraftSpriteSize(e->index, width, height);
		// Only grows: a picture smaller than the built-in room changes nothing.
		room.width = std::max<int>(room.width, width);
		room.height = std::max<int>(room.height, height);
	}
}

/** Only for the first window: a server without a screen may have no pictures. */
const PictureRoom &GetPictureRoom(VehicleType type)
{
	if (!_is_measured) {
		_is_measured = true;
		// Goes back to the built-in sizes first, so that room for engines no longer loaded does
		// not remain.
		std::ranges::copy(_built_in_room, _base_block_sizes);
		InitBlocksizeForShipAircraft(VEH_SHIP);
		InitBlocksizeForShipAircraft(VEH_AIRCRAFT);
	}
	return _base_block_sizes[type];
}

void InitDepotWindowBlockSizes() { _is_measured = false; }
