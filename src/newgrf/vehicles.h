/**
 * Add-ons' say about vehicles: pictures, properties, sounds and behaviour.
 */
#pragma once

#include <optional>
#include <span>

#include "gfx/sprite_type.h"
#include "grid/direction_type.h"
#include "newgrf/callbacks.h"
#include "newgrf/grf_config.h"
#include "vehicle/engine_type.h"
#include "vehicle/vehicle_type.h"

struct Aircraft;
struct GRFFile;
struct SpriteGroup;
struct Vehicle;

/** Properties that can change while a vehicle is used, by the number that files give them. */
enum PropertyID : uint8_t {
	PROP_TRAIN_SPEED = 0x09,
	PROP_TRAIN_POWER = 0x0B,
	PROP_TRAIN_RUNNING_COST_FACTOR = 0x0D,
	PROP_TRAIN_CARGO_CAPACITY = 0x14,
	PROP_TRAIN_WEIGHT = 0x16,
	PROP_TRAIN_COST_FACTOR = 0x17,
	PROP_TRAIN_TRACTIVE_EFFORT = 0x1F,
	PROP_TRAIN_USER_DATA = 0x25,

	PROP_ROADVEH_RUNNING_COST_FACTOR = 0x09,
	PROP_ROADVEH_CARGO_CAPACITY = 0x0F,
	PROP_ROADVEH_COST_FACTOR = 0x11,

	PROP_SHIP_COST_FACTOR = 0x0A,
	PROP_SHIP_SPEED = 0x0B,
	PROP_SHIP_CARGO_CAPACITY = 0x0D,
	PROP_SHIP_RUNNING_COST_FACTOR = 0x0F,

	PROP_AIRCRAFT_COST_FACTOR = 0x0B,
	PROP_AIRCRAFT_SPEED = 0x0C,
	PROP_AIRCRAFT_RUNNING_COST_FACTOR = 0x0E,
	PROP_AIRCRAFT_PASSENGER_CAPACITY = 0x0F,
	PROP_AIRCRAFT_MAIL_CAPACITY = 0x11,
};

/** What may change a vehicle's random pictures. */
enum VehicleTrigger : uint8_t {
	VEHICLE_TRIGGER_NEW_CARGO = 0x01, ///< an empty part got cargo
	VEHICLE_TRIGGER_DEPOT = 0x02,
	VEHICLE_TRIGGER_EMPTY = 0x04,
	VEHICLE_TRIGGER_ANY_NEW_CARGO = 0x08,
	VEHICLE_TRIGGER_CALLBACK_32 = 0x10, ///< the add-on itself wanted it
};

/** Without a vehicle it is about a new one. */
std::optional<uint16_t> GetVehicleCallback(
	VehicleCallback callback, uint32_t param1, uint32_t param2, EngineID engine, const Vehicle *v);
/** The same as part of another vehicle. */
std::optional<uint16_t> GetVehicleCallbackParent(VehicleCallback callback, uint32_t param1, uint32_t param2,
	EngineID engine, const Vehicle *v, const Vehicle *parent);
/** A property as the add-on wants it now, or `orig_value`. */
unsigned GetVehicleProperty(const Vehicle *v, PropertyID property, unsigned orig_value);
unsigned GetEngineProperty(EngineID engine, PropertyID property, unsigned orig_value);

/** 0 for none, as the next one. */
SpriteID GetCustomEngineSprite(EngineID engine, const Vehicle *v, Direction direction);
SpriteID GetRotorOverrideSprite(EngineID engine, const Aircraft *v, bool info_view);

void TriggerVehicle(Vehicle *v, VehicleTrigger trigger);
/** From this part on, something has changed that add-ons asked for, or was only supposed for a question. */
void ForgetVariables(Vehicle *v);
/** Whether the add-on took care of the sound; else the built-in one is due. */
bool PlayVehicleSound(const Vehicle *v, VehicleSoundEvent event);

/** The file that defines an engine; null for a built-in one. */
const GRFFile *GetEngineGRF(EngineID engine);
uint32_t GetEngineGRFID(EngineID engine);
/** The engine of a file by the file's number; for other types of things than the file may define, INVALID_ENGINE. */
EngineID GetNewEngineID(const GRFFile *file, VehicleType type, uint16_t internal_id);

/* The order of engines in lists. */
unsigned ListPositionOfEngine(EngineID engine);
/** An engine wants to stand before the one that has a number in its file; that happens when all are loaded. */
void AlterVehicleListOrder(EngineID engine, uint16_t target);
void CommitVehicleListOrderChanges();

/* Looks of wagons behind certain engines. */
void SetWagonOverrideSprites(
	EngineID engine, CargoID cargo, const SpriteGroup *group, std::span<const EngineID> train_id);
const SpriteGroup *GetWagonOverrideSpriteSet(EngineID engine, CargoID cargo, EngineID front_engine);
bool UsesWagonOverride(const Vehicle *v);
void SetCustomEngineSprites(EngineID engine, uint8_t cargo, const SpriteGroup *group);

/** Tells players once that an add-on's vehicle does not behave; a critical fault pauses the game. */
void ShowNewGrfVehicleError(EngineID engine, StringID part1, StringID part2, GRFBugs bug_type, bool critical);
