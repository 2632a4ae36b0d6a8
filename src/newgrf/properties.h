/**
 * What the actions that define things share: the tables that only last while files are loaded, and how a file's numbers
 * become the game's.
 *
 * A thing's handler reads one property for a run of the file's numbers. Invariant: unless it does not know the
 * property, it has read the values of all of them, whatever it makes of them.
 */
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "base/strings_type.h"
#include "cargo/cargo_type.h"
#include "vehicle/vehicle_type.h"

class ByteReader;
struct Engine;
struct GRFFile;
struct PalSpriteID;
enum Price : uint8_t;

enum ChangeInfoResult : uint8_t {
	CIR_APPLIED,
	CIR_NOT_IMPLEMENTED,    ///< read, and without effect
	CIR_UNDEFINED_PROPERTY, ///< the values are still to be read
	CIR_ID_OUT_OF_RANGE,
};

using ChangeInfoHandler = ChangeInfoResult(unsigned first_id, int num_ids, int property, ByteReader &reader);

ChangeInfoHandler RailVehicleChangeInfo, RoadVehicleChangeInfo, ShipVehicleChangeInfo, AircraftVehicleChangeInfo;
ChangeInfoHandler StationChangeInfo, CanalChangeInfo, BridgeChangeInfo, GlobalVarChangeInfo, SoundEffectChangeInfo;
ChangeInfoHandler TownHouseChangeInfo, IndustriesChangeInfo, IndustrytilesChangeInfo, RailTypeChangeInfo;

/* While files are loaded. */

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
/** Texts that wait for the last file, with the file that named them. */
extern std::multimap<StringID *, uint32_t> _string_to_grf_mapping;

/* A file's numbers. */

/** The engine, made if it has to be; with `static_access` null instead. */
Engine *GetNewEngine(const GRFFile *file, VehicleType type, uint16_t internal_id, bool static_access = false);
/** The cargo of a group; also CT_DEFAULT and so on. INVALID_CARGO when the game has none. */
CargoID TranslateCargo(uint8_t feature, uint8_t ctype);
/** Leaves the price alone when the file names none. */
void ConvertKZOBasePrice(uint32_t base_pointer, const char *error_location, Price *price);
/** Pictures tell by other bits how they are coloured. */
void MapSpriteMappingRecolour(PalSpriteID *image);
/** Whether the file has defined a group; else `function` is named in a message. */
bool IsValidGroupID(uint16_t group, const char *function);
