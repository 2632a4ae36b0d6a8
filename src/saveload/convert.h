/**
 * Conversions: what old games lack, or told in another way.
 *
 * To add one, write its row in `load_steps.inc` and its function in the `convert_*.cpp` of its subject. The row
 * declares the function here and tells when it is called, for which versions and for what: once, or for every tile or
 * object. Those of `rescue.cpp` are for all versions.
 *
 * Invariant: a conversion meets what nobody has judged yet, since the checks know only today's games. So it bounds all
 * that it follows, and ends with `SlErrorCorrupt` where it can't go on. What a single record needs while it is read
 * stays with the record's table of fields.
 */
#pragma once

#include "grid/owner_type.h"
#include "grid/tile_type.h"
#include "saveload/savegame_version.h"

struct Aircraft;
struct CargoPacket;
struct Company;
struct Engine;
struct Industry;
struct Order;
struct RoadVehicle;
struct Sign;
struct Station;
struct Town;
struct Train;
struct Vehicle;
struct Waypoint;

#define STEP(versions, function)
#define CONVERSION(versions, function, ...) void function(__VA_ARGS__);
#include "saveload/load_steps.inc"
#undef CONVERSION
#undef STEP

/** There were eight companies, and everybody was a full byte. */
constexpr CompanyMask WidenCompanyMask(CompanyMask old) { return old == 0xFF ? 0xFFFF : old; }
