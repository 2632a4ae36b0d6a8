/**
 * How the numbers in add-on files become the game's, while files are loaded.
 */
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "cargo/cargo_type.h"
#include "vehicle/vehicle_type.h"

struct Engine;
struct GRFFile;
struct PalSpriteID;
enum Price : uint8_t;

/** What an engine's file said, until all cargos and rail types are known. */
struct TempEngineGRFData {
	uint16_t cargo_allowed = 0; ///< classes of cargos, as the next one
	uint16_t cargo_disallowed = 0;
	uint32_t railtype_label = 0;
	bool refit_mask_valid = false; ///< some file told what it can be refitted to
	uint8_t road_max_speed = 0;    ///< in the unit of a late property; 0 for none
};
extern std::vector<TempEngineGRFData> _gted; ///< by engine

/** Files that take over the engines of another one; 0 for none. */
extern std::map<uint32_t, uint32_t> _grf_id_overrides;

/** For the engines there are before the first file is read. */
void ResetEngineData();
/**
 * The engine, made if it has to be. Null when there is none and `static_access` forbids to make one, or when there are
 * too many; the file that is read is off then.
 */
Engine *GetNewEngine(const GRFFile *file, VehicleType type, uint16_t internal_id, bool static_access = false);
/** The cargo of a group; also CT_DEFAULT and so on. INVALID_CARGO when the game has none. */
CargoID TranslateCargo(uint8_t feature, uint8_t ctype);
/** Leaves the price alone when the file names none. */
void ConvertKZOBasePrice(uint32_t base_pointer, const char *error_location, Price *price);
/** Pictures tell by other bits how they are coloured. */
void MapSpriteMappingRecolour(PalSpriteID *image);
/** Finds the file's own number of each cargo; when its table is complete. */
void MapCargos(GRFFile &file);
/** Whether the file has defined a group; else `function` is named in a message. */
bool IsValidGroupID(uint16_t group, const char *function);
