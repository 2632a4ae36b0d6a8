/**
 * Engines, the models that vehicles are built after: their numbers and properties.
 */
#pragma once

#include <cstddef>
#include <cstdint>

#include "base/date_type.h"
#include "base/enum_type.h"
#include "base/strings_type.h"
#include "cargo/cargo_type.h"
#include "rail/rail_type.h"

using EngineID = uint16_t;

constexpr EngineID INVALID_ENGINE = 0xFFFF;
constexpr size_t MAX_LENGTH_ENGINE_NAME_BYTES = 31; ///< with the ending zero

constexpr uint8_t NEVER_EXPIRES = 255;         ///< EngineInfo::model_life of models that stay for sale
constexpr uint8_t CLIMATE_NONE = 0x80;         ///< EngineInfo::climates of models that are nowhere for sale
constexpr uint8_t NO_RUNNING_COST = 255;       ///< where a record names a base price
constexpr uint8_t CUSTOM_VEHICLE_SPRITE = 253; ///< from this `sprite_index` on, an add-on draws the vehicle
constexpr uint8_t CUSTOM_VEHICLE_SPRITE_REVERSED = 254;

enum RailVehicleKind : uint8_t {
	RAILVEH_SINGLEHEAD,
	RAILVEH_MULTIHEAD, ///< comes with a second head for the train's end
	RAILVEH_WAGON,
};

enum EngineClass : uint8_t {
	EC_STEAM,
	EC_DIESEL,
	EC_ELECTRIC,
	EC_MONORAIL,
	EC_MAGLEV,
};

struct RailEngineInfo {
	uint8_t sprite_index = 0;
	RailVehicleKind rail_kind = RAILVEH_SINGLEHEAD;
	uint8_t cost_factor = 0;
	RailType railtype = RAILTYPE_RAIL;
	uint16_t max_speed = 0;
	uint16_t power = 0;
	uint16_t weight = 0;
	uint8_t running_cost = 0;
	uint8_t running_cost_price = 0; ///< the base price that `running_cost` multiplies
	EngineClass engine_class = EC_STEAM;
	uint8_t capacity = 0;
	uint8_t ai_flag = 0;          ///< what scripts should use it for
	uint16_t wagon_power = 0;     ///< more power for each wagon that it drives
	uint8_t wagon_weight = 0;     ///< more weight of each wagon that it drives
	uint8_t smoke_effect = 0;     ///< as Train::visual_effect
	uint8_t length_reduction = 0; ///< by which it is shorter than FULL_PART_LENGTH
	uint8_t tractive_effort = 0;  ///< in 1/256 of its weight
	uint8_t user_bits = 0;        ///< for add-ons
};

struct RoadEngineInfo {
	uint8_t sprite_index = 0;
	uint8_t cost_factor = 0;
	uint8_t running_cost = 0;
	uint8_t running_cost_price = 0;
	uint16_t sound_effect = 0;
	uint16_t max_speed = 0; ///< in half units
	uint8_t capacity = 0;
	uint8_t weight = 0;
	uint8_t power = 0;
	uint8_t tractive_effort = 0;
	uint8_t air_drag = 0;
};

struct ShipEngineInfo {
	uint8_t sprite_index = 0;
	uint8_t cost_factor = 0;
	uint16_t max_speed = 0; ///< in half units
	uint16_t capacity = 0;
	uint8_t running_cost = 0;
	uint16_t sound_effect = 0;
	bool refittable = false;
};

enum PlaneKind : uint8_t {
	PLANE_HELICOPTER = 0,
	PLANE_FIXED_WING = 1,
	PLANE_LARGE = 2, ///< in danger on short runways
};
DECLARE_ENUM_AS_BIT_SET(PlaneKind)

struct AircraftEngineInfo {
	uint8_t sprite_index = 0;
	uint8_t cost_factor = 0;
	uint8_t running_cost = 0;
	PlaneKind plane_kind = PLANE_HELICOPTER;
	uint16_t sound_effect = 0;
	uint8_t acceleration = 0;
	uint16_t max_speed = 0;
	uint8_t mail_capacity = 0;
	uint16_t passenger_capacity = 0;
};

/** Bits of EngineInfo::extra_flags. */
enum EngineExtraFlags : uint8_t {
	EF_NONE = 0x00,
	EF_RAIL_TILTS = 0x01, ///< trains: faster in curves
	EF_ROAD_TRAM = 0x01,  ///< road vehicles: runs on tram tracks
	EF_USES_2CC = 0x02,   ///< drawn in two company colours
	EF_RAIL_IS_MU = 0x04, ///< multiple unit; has a livery of its own
};
DECLARE_ENUM_AS_BIT_SET(EngineExtraFlags)

/** What all kinds of engines have. */
struct EngineInfo {
	Date base_intro_date = 0; ///< before chance moves it
	Year vehicle_life = 0;    ///< years until a vehicle is old
	Year model_life = 0;      ///< years for which it is sold, or NEVER_EXPIRES
	uint8_t decay_speed = 0;
	uint8_t load_amount = 0; ///< units loaded in a step
	uint8_t climates = 0;    ///< a bit for each climate
	CargoID cargo_type = 0;  ///< unless refitted; INVALID_CARGO for none
	CargoTypes refit_mask = 0;
	uint8_t refit_cost = 0;
	EngineExtraFlags extra_flags = EF_NONE;
	int8_t early_retirement = 0; ///< years before the end of its best time at which it is withdrawn
	StringID name_text = 0;
};

/** Bits of Engine::flags. */
enum EngineFlags : uint8_t {
	ENGINE_NONE = 0x00,
	ENGINE_AVAILABLE = 0x01,
	ENGINE_EXCLUSIVE_PREVIEW = 0x02, ///< only companies that accept an offer may build it
	ENGINE_OFFER_WINDOW_OPEN = 0x04, ///< one company has an offer now
};
DECLARE_ENUM_AS_BIT_SET(EngineFlags)

/** What the window that replaces vehicles of a type is told to list anew. */
enum ReplaceVehicleMessage : int {
	RVM_ENGINES_FOR_SALE = 0, ///< on its right
	RVM_ENGINES_IN_USE = 1,   ///< on its left
};
