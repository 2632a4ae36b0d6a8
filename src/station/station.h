/**
 * Stations: where vehicles load and unload, and towns and industries leave their cargo.
 *
 * A station keeps, for each cargo, what waits and how well it is served. Invariant: `loading_vehicles` holds exactly
 * the front vehicles whose current order is loading here, the first to come first.
 */
#pragma once

#include <array>
#include <list>

#include "cargo/cargo_type.h"
#include "cargo/cargopacket.h"
#include "station/base_station.h"

class AirportFTAClass;
struct Industry;
struct RoadStop;
struct RoadVehicle;
struct Vehicle;

constexpr uint8_t INITIAL_STATION_RATING = 175;

enum GoodsFlags : uint8_t {
	GOODS_NONE = 0x00,
	GOODS_ACCEPTED = 0x01, ///< the station accepts the cargo
	GOODS_SUPPLIED = 0x02, ///< the cargo has been brought here by producers or vehicles; only then it is rated
};
DECLARE_ENUM_AS_BIT_SET(GoodsFlags)

/** What a station knows of one cargo. */
struct GoodsEntry {
	GoodsFlags flags = GOODS_NONE;
	uint8_t days_since_pickup = 255;         ///< rating periods since a vehicle came for it; stops at 255
	uint8_t rating = INITIAL_STATION_RATING; ///< 0 to 255
	uint8_t last_speed = 0;                  ///< of the last vehicle that came for it; 0 for none
	uint8_t last_age = 255;                  ///< of that vehicle, in years
	StationCargoList cargo;                  ///< what waits

	bool IsAccepted() const { return (this->flags & GOODS_ACCEPTED) != 0; }
	bool IsSupplied() const { return (this->flags & GOODS_SUPPLIED) != 0; }
};

struct Station final : SpecializedStation<Station, false> {
	RoadStop *bus_stops = nullptr; ///< the first one; each knows the next
	TileArea bus_area;
	RoadStop *truck_stops = nullptr;
	TileArea truck_area;

	TileIndex airport_tile = INVALID_TILE; ///< north corner
	TileIndex dock_tile = INVALID_TILE;    ///< the dock's half on land, or the oil rig's tile

	uint8_t name_industry_type = 255; ///< the industry type that the station is named after; 255 for none
	ArrivedVehicleKinds arrived_vehicle_kinds = ARRIVED_NONE;
	uint8_t time_since_load = 255; ///< rating periods; stops at 255
	uint8_t time_since_unload = 255;

	uint8_t airport_type = 0;    ///< means something only with an airport tile
	uint64_t airport_blocks = 0; ///< the parts of the airport that aircraft occupy

	uint8_t last_vehicle_type = 255; ///< VehicleType of the last one that loaded; 255 for none
	std::list<Vehicle *> loading_vehicles;
	std::array<GoodsEntry, NUM_CARGO> goods;
	CargoTypes always_accepted = 0; ///< some tile around takes these cargos in any amount

	std::vector<Industry *> industries_near; ///< cache: those in the catchment area that accept cargo, nearest first

	explicit Station(TileIndex tile = INVALID_TILE) : SpecializedStation(tile) {}
	~Station() override;

	bool TileBelongsToRailStation(TileIndex tile) const override;
	uint32_t GetNewGRFVariable(
		const ResolverObject *object, uint8_t variable, uint8_t parameter, bool *available) const override;
	void UpdateVirtCoord() override;
	void GetTileArea(TileArea *area, StationType type) const override;
	unsigned GetPlatformLength(TileIndex tile) const override;
	unsigned GetPlatformLength(TileIndex tile, DiagDirection dir) const override;

	/** Adds a part; the first one decides where the label stands. */
	void AddFacility(StationFacility facility, TileIndex tile);
	/** Draws the rail tiles again; with `cargo_change` only when their look may depend on waiting cargo. */
	void MarkTilesDirty(bool cargo_change) const;

	/** How many tiles around the station it serves. */
	unsigned GetCatchmentRadius() const;
	/** The tiles that the station serves, within the map. */
	Rect GetCatchmentRect() const;
	void RecomputeIndustriesNear();
	static void RecomputeIndustriesNearForAll();

	/** The first stop that a road vehicle can use; each stop knows the next one. */
	RoadStop *GetPrimaryRoadStop(const RoadVehicle *rv) const;
	RoadStop *GetPrimaryRoadStop(RoadStopType type) const
	{
		return type == ROADSTOP_BUS ? this->bus_stops : this->truck_stops;
	}

	/** The ways of aircraft on this airport; without an airport they circle. */
	const AirportFTAClass *Airport() const;
};
