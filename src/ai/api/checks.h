/**
 * What the numbers that scripts give mean, and what actions check before they give a command.
 *
 * The functions that begin with Known find the thing of a number: null when there is none, or when it is no business of
 * the acting company's script. What belongs to nobody is known to all: `Town::GetIfValid`, the same for industries and
 * subsidies, and `IsValidTile`. Ask again after each command, since things go.
 *
 *     const Vehicle *v = KnownVehicle(vehicle_id);
 *     return v != nullptr ? v->tile : INVALID_TILE;
 *
 * An action requires what it needs; what isn't met becomes the script's last error:
 *
 *     if (!Require(IsValidSign(sign_id)) || !RequireName(name)) return false;
 */
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

#include "ai/api/ai_error.h"
#include "base/money.h"
#include "cargo/cargo_type.h"
#include "grid/direction_type.h"
#include "station/station_build.h"
#include "vehicle/engine_type.h"
#include "vehicle/group_type.h"
#include "vehicle/vehicle_type.h"

struct BaseStation;
struct CargoSpec;
struct Company;
struct Engine;
struct Group;
struct Station;
struct TileArea;
struct Vehicle;
struct Waypoint;
enum Price : uint8_t;

/** Whether something is so. */
bool Require(bool met, uint32_t error = AIError::ERR_PRECONDITION_FAILED);
/** Whether a text may become a name: neither null nor empty, and no longer than names can be. */
bool RequireName(const std::optional<std::string> &name);

/** How scripts call their own company; the others have their numbers. */
constexpr int32_t OWN_COMPANY = 254;

const Company *KnownCompany(int32_t company);
const CargoSpec *KnownCargo(CargoID cargo);
/** Stations and waypoints of the company or of nobody. */
const BaseStation *KnownBaseStation(StationID station);
const Station *KnownStation(StationID station);
const Waypoint *KnownWaypoint(StationID waypoint);
/** The company's vehicles, by their front, and its wagons without an engine, by the first one. */
const Vehicle *KnownVehicle(VehicleID vehicle);
/** An engine that the company can buy, or still has. */
const Engine *KnownEngine(EngineID engine);
const Group *KnownGroup(uint32_t group);

/* Whether the company can buy or build this. */
bool CanBuyEngine(EngineID engine);
bool CanUseRailType(int32_t rail_type);
bool CanUseRoadType(int32_t road_type);

/**
 * The way from a tile to another one in the same row of tiles; INVALID_DIAGDIR when there is none, or one of them isn't
 * valid.
 */
DiagDirection FindDirection(TileIndex from, TileIndex to);

/** The edge behind which a neighbour lies; INVALID_DIAGDIR when it is none, or one of them isn't valid. */
DiagDirection FindEdge(TileIndex tile, TileIndex neighbour);

/* What it takes to ask a tile, or to try a command on it: values that the script could touch meanwhile. */
constexpr size_t ASKING_A_TILE = 5;
constexpr size_t TRYING_A_TILE = 32;
/** Books this to each of some tiles. */
void ChargeForTiles(size_t tiles, size_t work);
void ChargeForTiles(const TileArea &area, size_t work);

/** What something costs of which a script knows the number; -1 for a number that the table doesn't have. */
Money FindPrice(std::span<const Price> prices, int32_t number);

/** How far a station reaches for which a script gives a radius: no farther than the map, or as far as all others. */
int GetStationRadius(int32_t radius);

/** Whether a new part can join what the script names. */
bool CanJoinStation(StationID station);
/** The same for the command that builds the part. */
StationToJoin GetStationToJoin(StationID station);
