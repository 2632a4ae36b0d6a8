/**
 * Signs: short texts that players put on the map. They have no effect on the game.
 */
#pragma once

#include <string>

#include "base/pool.h"
#include "grid/owner_type.h"
#include "viewport/viewport_sign.h"

using SignID = uint16_t;

constexpr SignID INVALID_SIGN = 0xFFFF;
constexpr size_t MAX_LENGTH_SIGN_NAME_BYTES = 31; ///< with the ending zero

struct Sign;
using SignPool = Pool<Sign, SignID, 16, 64000>;
extern SignPool _sign_pool;

struct Sign : SignPool::PoolItem<&_sign_pool> {
	std::string name;  ///< empty for a sign without a text
	ViewportSign sign; ///< where the label shows
	int32_t x = 0;     ///< world position of its tile's north corner
	int32_t y = 0;
	uint8_t z = 0;               ///< height of the ground when it was placed
	Owner owner = INVALID_OWNER; ///< who placed it, or changed its text last

	explicit Sign(Owner owner = INVALID_OWNER) : owner(owner) {}
	~Sign();

	void UpdateVirtCoord();
};

/** The sign that the last CmdPlaceSign made. */
extern SignID _new_sign_id;

void UpdateAllSignVirtCoords();
void InitializeSigns();
