/**
 * Lists of vehicles, and the number that names a list for windows and commands.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "base/bitmath_func.h"
#include "grid/owner_type.h"
#include "grid/tile_type.h"
#include "vehicle/vehicle_type.h"

struct Vehicle;
enum WindowClass : uint16_t;

using VehicleList = std::vector<const Vehicle *>;

/** Whose vehicles a list holds; the place of these bits in a list's number is already taken into account. */
enum VehicleListKind : uint16_t {
	VLK_COMPANY = 0x000,
	VLK_SHARED = 0x100, ///< orders shared with a vehicle
	VLK_STATION = 0x200,
	VLK_DEPOT = 0x300,
	VLK_GROUP = 0x400,
	VLK_WAYPOINT = 0x500,
	VLK_MASK = 0x700,
};

/** The number of a list: bits 0-7 owner, 8-10 kind, 11-15 vehicle type, 16-31 the vehicle, station, depot or group. */
constexpr uint32_t MakeVehicleListNumber(VehicleListKind kind, VehicleType type, Owner owner, uint16_t id = 0)
{
	return static_cast<uint32_t>(id) << 16 | type << 11 | kind | owner;
}
constexpr Owner GetVehicleListOwner(uint32_t list) { return static_cast<Owner>(GB(list, 0, 8)); }
constexpr VehicleListKind GetVehicleListKind(uint32_t list) { return static_cast<VehicleListKind>(list & VLK_MASK); }
constexpr VehicleType GetVehicleListType(uint32_t list) { return static_cast<VehicleType>(GB(list, 11, 5)); }
constexpr uint16_t GetVehicleListID(uint32_t list) { return GB(list, 16, 16); }

/** Fills a list with primary vehicles, by rising number; false when there is no such list. */
bool GenerateVehicleSortList(
	VehicleList *list, VehicleType type, CompanyID owner, uint32_t index, VehicleListKind kind);
/**
 * What stands in a depot. Wagons without an engine go to `wagons`, if given: each one, or only the first of a chain.
 */
void BuildDepotVehicleList(VehicleType type, TileIndex tile, VehicleList *engines, VehicleList *wagons = nullptr,
	bool individual_wagons = false);

/** The window with a company's vehicles of a type. */
WindowClass GetWindowClassForVehicleType(VehicleType type);
