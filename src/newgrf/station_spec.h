/**
 * Looks of rail stations and waypoints that add-ons bring, sorted into classes.
 *
 * Class 0 are stations, class 1 waypoints; the first entry of both is null and stands for the built-in look.
 */
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "base/enum_type.h"
#include "base/strings_type.h"
#include "cargo/cargo_type.h"
#include "grid/direction_type.h"
#include "grid/map.h"
#include "newgrf/callbacks.h"

struct BaseStation;
struct DrawTileSprites;
enum RailType : uint8_t;

enum StationClassID : uint8_t {
	STAT_CLASS_DFLT,
	STAT_CLASS_WAYP,
	STAT_CLASS_MAX = 32,
};
DECLARE_ENUM_INCREMENT(StationClassID)

/** Bits of StationSpec::flags. */
enum StationSpecFlags : uint8_t {
	SSF_NONE = 0x00,
	SSF_SEPARATE_GROUND = 0x01,
	SSF_DIV_BY_STATION_SIZE = 0x02,
	SSF_CB141_RANDOM_BITS = 0x04,
	SSF_CUSTOM_FOUNDATIONS = 0x08,
	SSF_EXTENDED_FOUNDATIONS = 0x10,
};
DECLARE_ENUM_AS_BIT_SET(StationSpecFlags)

struct StationSpec {
	FromAddon<NUM_CARGO + 3> addon; ///< groups are by cargo, then CT_DEFAULT and so on
	bool allocated = false;         ///< stands in its class
	StationClassID sclass = STAT_CLASS_DFLT;
	StringID name = 0;

	uint8_t refused_platform_counts = 0; ///< bit n: not with n + 1 platforms
	uint8_t refused_lengths = 0;         ///< bit n: not n + 1 tiles long

	unsigned tiles = 0;                            ///< number of looks, two for each kind of tile: by axis
	std::shared_ptr<DrawTileSprites[]> renderdata; ///< null: the built-in ones; several specs may share them
	/** The looks of all tiles by length - 1 and number of platforms - 1; where it is empty, the built-in choice. */
	std::vector<std::vector<std::vector<uint8_t>>> tile_layouts;

	uint16_t cargo_threshold = 0;      ///< from this amount on the station looks full
	CargoTypes cargo_trigger_mask = 0; ///< only these cargos change the look
	StationSpecFlags flags = SSF_NONE;
	uint8_t pylons = 0;  ///< a bit for each look that has pylons
	uint8_t wires = 0;   ///< a bit for each look without wires
	uint8_t blocked = 0; ///< a bit for each look that trains cannot enter
};

struct StationClass {
	uint32_t id = 0; ///< four letters; 0 for a free class
	StringID name = 0;
	std::vector<StationSpec *> spec;
};

extern std::array<StationClass, STAT_CLASS_MAX> _station_classes;

/** What may start an animation, and where. */
enum StatAnimTrigger : uint8_t {
	STAT_ANIM_BUILT,         ///< this tile
	STAT_ANIM_NEW_CARGO,     ///< the station
	STAT_ANIM_CARGO_TAKEN,   ///< the station
	STAT_ANIM_TRAIN_ARRIVES, ///< the platform
	STAT_ANIM_TRAIN_DEPARTS, ///< the platform
	STAT_ANIM_TRAIN_LOADS,   ///< the platform
	STAT_ANIM_250_TICKS,     ///< the station
};

void ResetStationClasses();
StationClassID AllocateStationClass(uint32_t label);
void SetStationClassName(StationClassID sclass, StringID name);
StringID GetStationClassName(StationClassID sclass);
unsigned GetNumStationClasses();
unsigned GetNumCustomStations(StationClassID sclass);
void SetCustomStationSpec(StationSpec *statspec);
const StationSpec *GetCustomStationSpec(StationClassID sclass, unsigned station);
const StationSpec *GetCustomStationSpecByGrf(uint32_t grfid, uint8_t local_id, int *index = nullptr);
/** The look of a rail station or waypoint tile; null for the built-in one. */
const StationSpec *GetStationSpec(TileIndex tile);

/** Whether its add-on offers a look now; null, the built-in one, always is. */
bool IsStationLookAvailable(const StationSpec *spec);
/** The place of a look in a station's list, found or made; 0 for the built-in one, -1 when the list is full. */
int AllocateSpecToStation(const StationSpec *statspec, BaseStation *st, bool exec);
/** Frees a place when no tile uses it any longer. */
void DeallocateSpecFromStation(BaseStation *st, uint8_t specindex);
void StationUpdateAnimTriggers(BaseStation *st);

std::optional<uint16_t> GetStationCallback(StationCallback callback, uint32_t param1, uint32_t param2,
	const StationSpec *statspec, const BaseStation *st, TileIndex tile);
/* What to add to the numbers of built-in pictures. */
uint32_t GetCustomStationRelocation(const StationSpec *statspec, const BaseStation *st, TileIndex tile);
uint32_t GetCustomStationGroundRelocation(const StationSpec *statspec, const BaseStation *st, TileIndex tile);
uint32_t GetCustomStationFoundationRelocation(const StationSpec *statspec, const BaseStation *st, TileIndex tile);
/** The kind of an airport, as add-ons know it. */
uint8_t MapAirportTypeToKZOType(uint8_t airport_type);
/** A tile's place on its platform and in the station, packed as add-ons read it. */
uint32_t GetPlatformInfo(Axis axis, uint8_t tile, int platforms, int length, int x, int y, bool centred);
/** The same for the platform of one tile that windows show. */
constexpr uint32_t SINGLE_PLATFORM = 0x2110000;

/** Draws a look in a window; false when it is the built-in one. */
bool DrawStationTile(int x, int y, RailType railtype, Axis axis, StationClassID sclass, unsigned station);

/** Whether trains cannot enter a station tile. */
bool IsStationTileBlocked(TileIndex tile);
/** Whether a station tile can have wires. */
bool IsStationTileElectrifiable(TileIndex tile);

void AnimateStationTile(TileIndex tile);
/** Something happened at a station: `st` may be null, and `cargo` INVALID_CARGO. */
void StationAnimationTrigger(
	const BaseStation *st, TileIndex tile, StatAnimTrigger trigger, CargoID cargo = INVALID_CARGO);
