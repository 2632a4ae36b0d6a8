/** How commands for rail stations and waypoints travel. */
#include "station/station_cmd.h"

#include <algorithm>

#include "base/bitmath_func.h"

namespace {

/* Both commands name look and station in the same bits. */

constexpr unsigned ADJACENT_BIT = 24; ///< of p1

// The number comes from a command and can be anything from 0 to 255; what is above STAT_CLASS_MAX
// becomes STAT_CLASS_MAX.
StationLook UnpackLook(uint32_t p2)
{
	const unsigned sclass = std::min<unsigned>(GB(p2, 0, 8), STAT_CLASS_MAX);
	return {static_cast<StationClassID>(sclass), static_cast<uint8_t>(GB(p2, 8, 8))};
}

StationToJoin UnpackJoin(uint32_t p1, uint32_t p2)
{
	return {static_cast<StationID>(GB(p2, 16, 16)), HasBit(p1, ADJACENT_BIT)};
}

// The counterpart of UnpackLook() and UnpackJoin(), to be changed together with them. Class 1,
// index 2 and station 5 give 0x00050201.
uint32_t PackLookAndStation(const StationLook &look, const StationToJoin &join)
{
	return look.sclass | look.index << 8 | static_cast<uint32_t>(join.station) << 16;
}

} // namespace

// Takes the numbers as they come; platforms or length may be 0 here, so whoever builds must check
// them.
RailStationToBuild RailStationToBuild::Unpack(uint32_t p1, uint32_t p2)
{
	return {.rail_type = static_cast<RailType>(GB(p1, 0, 4)),
		.axis = static_cast<Axis>(GB(p1, 4, 1)),
		.platforms = static_cast<uint8_t>(GB(p1, 8, 8)),
		.length = static_cast<uint8_t>(GB(p1, 16, 8)),
		.look = UnpackLook(p2),
		.join = UnpackJoin(p1, p2)};
}

// Axis 1, 2 platforms and length 5 with rail type 0 give p1 = 0x00050210; with adjacent set it is
// 0x01050210.
CommandParameters RailStationToBuild::Pack() const
{
	const uint32_t p1 = this->rail_type | this->axis << 4 | this->platforms << 8 | this->length << 16 |
						this->join.adjacent << ADJACENT_BIT;
	return {p1, PackLookAndStation(this->look, this->join)};
}

// Bits 0 to 3 of p1, the rail type of a station, stay unused; the tracks are there already.
WaypointToBuild WaypointToBuild::Unpack(uint32_t p1, uint32_t p2)
{
	return {.axis = static_cast<Axis>(GB(p1, 4, 1)),
		.width = static_cast<uint8_t>(GB(p1, 8, 8)),
		.height = static_cast<uint8_t>(GB(p1, 16, 8)),
		.look = UnpackLook(p2),
		.join = UnpackJoin(p1, p2)};
}

CommandParameters WaypointToBuild::Pack() const
{
	const uint32_t p1 = this->axis << 4 | this->width << 8 | this->height << 16 | this->join.adjacent << ADJACENT_BIT;
	return {p1, PackLookAndStation(this->look, this->join)};
}
