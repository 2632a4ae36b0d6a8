/**
 * Vehicles: everything that moves on the map, each part of a train or road vehicle on its own, and smoke.
 *
 * Parts are a chain from the front to the end; vehicles that share orders are another chain. Invariant: a vehicle that
 * is placed on the map stands in the tile hash under its tile and, near a view, in the view hash under its picture, and
 * its front engine, ship and so on (the primary vehicle) holds what belongs to the whole.
 */
#pragma once

#include <array>
#include <string>

#include "base/date_type.h"
#include "base/geometry_type.h"
#include "base/money.h"
#include "base/pool.h"
#include "cargo/cargo_type.h"
#include "cargo/cargopacket.h"
#include "command/command_type.h"
#include "gfx/sprite_type.h"
#include "grid/direction_type.h"
#include "grid/owner_type.h"
#include "grid/tile_type.h"
#include "grid/track_type.h"
#include "station/station_type.h"
#include "vehicle/engine_type.h"
#include "vehicle/group_type.h"
#include "vehicle/order.h"
#include "vehicle/vehicle_type.h"

struct CargoPayment;
struct Company;
struct Vehicle;

using VehiclePool = Pool<Vehicle, VehicleID, 512, 64000>;
extern VehiclePool _vehicle_pool;

/** The left side of the sprite box of a vehicle that is not on the map, or that no view shows. */
constexpr int INVALID_COORD = 0x7FFFFFFF;

constexpr uint16_t INVALID_TEXT_EFFECT_ID = 0xFFFF;

struct Vehicle : VehiclePool::PoolItem<&_vehicle_pool> {
	VehicleType type;

	Vehicle *next = nullptr;
	Vehicle *previous = nullptr;
	Vehicle *first; ///< the front, also of itself
	Vehicle *next_shared = nullptr;
	Vehicle *previous_shared = nullptr;

	std::string name; ///< given by a player; empty for type and unit number
	TileIndex tile = 0;
	TileIndex dest_tile = 0; ///< 0 for none

	Money profit_this_year = 0; ///< with 8 bits behind the point, as the next one
	Money profit_last_year = 0;
	Money value = 0;
	CargoPayment *cargo_payment = nullptr; ///< what the current stop earns, while it unloads

	uint32_t current_order_time = 0; ///< ticks since it follows its order
	int32_t lateness = 0;            ///< ticks behind the timetable
	Date timetable_start = 0;        ///< 0 for none

	Rect sprite_box{INVALID_COORD, 0, 0, 0}; ///< the picture on the screen of the whole world
	/* Chains of the two hashes; the link is what points here. */
	Vehicle *next_in_view_hash = nullptr;
	Vehicle **view_hash_link = nullptr;
	Vehicle *next_in_tile_hash = nullptr;
	Vehicle **tile_hash_link = nullptr;
	TileIndex listed_tile = INVALID_TILE; ///< of the tile hash; INVALID_TILE while it is not on the map

	PaletteID colour_map = 0; ///< cache of GetVehiclePalette; 0 to find it again

	Year build_year = 0;
	Date age = 0;     ///< in days
	Date max_age = 0; ///< in days; 0 for parts that never get old
	Date last_service_date = 0;
	int32_t service_interval = 0; ///< in days, or percent of reliability
	uint16_t reliability = 0;     ///< 0xFFFF is 100 percent
	uint16_t reliability_decay = 0;
	uint8_t breakdown_counter = 0; ///< 0 for none; 1 while it stands broken down
	uint8_t breakdown_delay = 0;
	uint8_t breakdowns_since_service = 0;
	uint8_t breakdown_chance = 0;

	int32_t x_pos = 0; ///< world position, TILE_SIZE units a tile
	int32_t y_pos = 0;
	uint8_t z_pos = 0;
	Direction direction = DIR_N;
	Owner owner = COMPANY_FIRST;

	uint8_t sprite_set = 0; ///< the engine's built-in pictures
	SpriteID image = 0;     ///< the picture drawn now; old where no view shows it
	uint8_t box_x_extent = 0;
	uint8_t box_y_extent = 0;
	uint8_t box_z_extent = 0;
	int8_t box_x_offset = 0;
	int8_t box_y_offset = 0;

	EngineID engine = 0;
	uint16_t fill_text_effect = INVALID_TEXT_EFFECT_ID; ///< shows how full it is while it loads
	uint16_t unit_number = 0;                           ///< 0 for parts that are not primary

	uint16_t max_speed = 0; ///< in the type's own units, as all speeds
	uint16_t speed = 0;
	uint8_t speed_fraction = 0;
	uint8_t acceleration = 0;
	uint32_t motion_counter = 0; ///< sum of speeds; gives sounds their rhythm
	uint8_t progress = 0;

	uint8_t random_bits = 0;      ///< for add-ons
	uint8_t pending_triggers = 0; ///< for add-ons

	StationID last_station = INVALID_STATION;

	CargoID cargo_type = 0;
	uint8_t cargo_subtype = 0;
	uint16_t cargo_capacity = 0;
	VehicleCargoList cargo;

	uint8_t day_counter = 0;
	uint8_t tick_counter = 0;
	uint8_t running_ticks = 0; ///< of this day; it costs only what it runs

	VehicleStatus status = VS_NONE;
	Order current_order;                    ///< a copy of the one it follows
	VehicleOrderID current_order_index = 0; ///< always in its list; 0 without orders
	OrderList *orders = nullptr;            ///< shared by all in the shared chain; null for none
	VehicleStateFlags state_flags = VSF_NONE;
	uint16_t load_unload_ticks = 0; ///< until the next step of loading

	GroupID group = DEFAULT_GROUP;
	uint8_t subtype = 0; ///< TrainSubtype, RoadVehicleSubtype, AircraftSubtype, EffectVehicleType, DisasterSubtype

	uint8_t grf_cache_valid = 0;            ///< a bit for each entry below that is known
	std::array<uint32_t, 4> grf_cache = {}; ///< what add-ons asked of it: variables 0x40 to 0x43

	explicit Vehicle(VehicleType type = VEH_INVALID) : type(type), first(this) {}
	virtual ~Vehicle();
	Vehicle(const Vehicle &) = delete;
	Vehicle &operator=(const Vehicle &) = delete;

	/** Takes a company's vehicle out of everything that knows it; destructors of the four types begin with it. */
	void PreDestructor();

	virtual const char *GetTypeString() const { return "base vehicle"; }
	/** Finds the picture again after something changed. */
	virtual void MarkDirty() {}
	/** Sets the bounding box for a direction. */
	virtual void UpdateDeltaXY(Direction) {}
	virtual ExpensesType GetExpenseType(bool) const { return EXPENSES_OTHER; }
	virtual void PlayLeaveStationSound() const {}
	/** Whether it is what players command: it has the orders, the number and the windows. */
	virtual bool IsPrimaryVehicle() const { return false; }
	virtual SpriteID GetImage(Direction) const { return 0; }
	virtual int GetDisplaySpeed() const { return 0; }
	virtual int GetDisplayMaxSpeed() const { return 0; }
	/** Of a year, with 8 bits behind the point. */
	virtual Money GetRunningCost() const { return 0; }
	Money GetDisplayProfitThisYear() const { return this->profit_this_year >> 8; }
	Money GetDisplayProfitLastYear() const { return this->profit_last_year >> 8; }
	/** Whether it passes stations on its way, unlike ships and aircraft. */
	bool IsOnRailsOrRoad() const { return this->type == VEH_TRAIN || this->type == VEH_ROAD; }
	/** Whether the last year of its life has begun. */
	bool IsOld() const { return this->age > int64_t{this->max_age} - DAYS_IN_LEAP_YEAR; }
	virtual bool IsInDepot() const { return false; }
	virtual bool IsStoppedInDepot() const { return this->IsInDepot() && (this->status & VS_STOPPED) != 0; }
	/** One tick; false when the vehicle deleted itself. */
	virtual bool Tick() { return true; }
	virtual void OnNewDay() {}
	/** Destroys the whole vehicle; returns the number of victims. */
	virtual unsigned Crash(bool flooded = false);
	virtual Trackdir GetVehicleTrackdir() const { return INVALID_TRACKDIR; }
	/** The tile to head for when an order leads to a station. */
	virtual TileIndex GetOrderStationLocation(StationID) { return INVALID_TILE; }
	/** Any pointer may be null; `reverse` tells whether it must turn round to get there. */
	virtual bool FindClosestDepot(TileIndex *, DestinationID *, bool *) { return false; }

	Vehicle *Next() const { return this->next; }
	Vehicle *Previous() const { return this->previous; }
	Vehicle *First() const { return this->first; }
	Vehicle *Last()
	{
		Vehicle *v = this;
		while (v->next != nullptr) v = v->next;
		return v;
	}
	/** Makes another part (with all behind it) or nothing the rest of the chain; the old rest becomes its own chain. */
	void SetNext(Vehicle *next);

	Vehicle *NextShared() const { return this->next_shared; }
	Vehicle *PreviousShared() const { return this->previous_shared; }
	Vehicle *FirstShared() const { return this->orders == nullptr ? this->first : this->orders->first_shared; }
	bool IsOrderListShared() const { return this->orders != nullptr && this->orders->IsShared(); }
	void AddToShared(Vehicle *shared_chain);
	void RemoveFromShared();

	VehicleOrderID GetNumOrders() const { return this->orders == nullptr ? 0 : this->orders->num_orders; }
	/** The order at a place of the list, or null. */
	Order *GetOrder(int index) const { return this->orders == nullptr ? nullptr : this->orders->GetOrderAt(index); }
	void IncrementOrderIndex();

	/** Whether it counts as one of a company's vehicles of its engine. */
	bool IsEngineCountable() const;
	bool HasArticulatedPart() const;

	bool IsStopped() const { return (this->status & VS_STOPPED) != 0; }
	bool IsCrashed() const { return (this->status & VS_CRASHED) != 0; }
	bool IsHidden() const { return (this->status & VS_HIDDEN) != 0; }
	/** Its pictures may change at any time, not only with its direction and load. */
	bool IsDrawnByAddon() const { return this->sprite_set >= CUSTOM_VEHICLE_SPRITE; }

	void BeginLoading();
	void LeaveStation();
	/** The stop at a station. Trains and aircraft run twice in a tick, and leave in its first half. */
	void HandleLoading(bool second_half = false)
	{
		if (this->current_order.IsType(OT_LOADING) || this->current_order.IsType(OT_DUMMY))
			this->GoOnLoading(second_half);
	}
	void GoOnLoading(bool second_half);
	CommandCost SendToDepot(DoCommandFlag flags, DepotCommand command);

	bool NeedsServicing() const;
	/** Whether it should look for a depot by itself. */
	bool NeedsAutomaticServicing() const;
	bool NeedsAutorenewing(const Company *c) const;

	/** Finds picture and, if wanted, bounding box again; draws when it changed, or in any case with `dirty`. */
	void UpdateViewport(bool dirty, bool update_delta);
};

/** Access to the vehicles of one type only. */
template <class T, VehicleType Type>
struct SpecializedVehicle : Vehicle {
	static constexpr VehicleType EXPECTED_TYPE = Type;

	SpecializedVehicle() : Vehicle(Type) {}

	T *Next() const { return static_cast<T *>(this->next); }
	T *Previous() const { return static_cast<T *>(this->previous); }
	T *First() const { return static_cast<T *>(this->first); }
	T *Last() { return static_cast<T *>(this->Vehicle::Last()); }

	static bool IsExpected(const Vehicle *v) { return v->type == Type; }
	static bool IsValidID(size_t index) { return GetIfValid(index) != nullptr; }
	static T *Get(size_t index) { return static_cast<T *>(Vehicle::Get(index)); }
	static T *GetIfValid(size_t index) { return From(Vehicle::GetIfValid(index)); }
	/** The same vehicle when it is of this type, or null. */
	static T *From(Vehicle *v) { return v != nullptr && IsExpected(v) ? static_cast<T *>(v) : nullptr; }
	static const T *From(const Vehicle *v)
	{
		return v != nullptr && IsExpected(v) ? static_cast<const T *>(v) : nullptr;
	}

	static T *Create() { return _vehicle_pool.Create<T>(); }
	static T *CreateAt(size_t index) { return _vehicle_pool.CreateAt<T>(index); }
	static VehiclePool::Range<T> Iterate(size_t from = 0) { return VehiclePool::Range<T>(&_vehicle_pool, from); }
};
