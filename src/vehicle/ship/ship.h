/**
 * Ships.
 */
#pragma once

#include "vehicle/vehicle.h"

struct Depot;

struct Ship final : SpecializedVehicle<Ship, VEH_SHIP> {
	TrackBits ship_state = TRACK_BIT_NONE; ///< the track it is on; TRACK_BIT_WORMHOLE on an aqueduct, TRACK_BIT_DEPOT

	~Ship() override { this->PreDestructor(); }

	const char *GetTypeString() const override { return "ship"; }
	void MarkDirty() override;
	void UpdateDeltaXY(Direction direction) override;
	ExpensesType GetExpenseType(bool income) const override { return income ? EXPENSES_SHIP_INC : EXPENSES_SHIP_RUN; }
	void PlayLeaveStationSound() const override;
	bool IsPrimaryVehicle() const override { return true; }
	SpriteID GetImage(Direction direction) const override;
	int GetDisplaySpeed() const override { return this->speed / 2; }
	int GetDisplayMaxSpeed() const override { return this->max_speed / 2; }
	Money GetRunningCost() const override;
	bool IsInDepot() const override { return this->ship_state == TRACK_BIT_DEPOT; }
	bool Tick() override;
	void OnNewDay() override;
	Trackdir GetVehicleTrackdir() const override;
	TileIndex GetOrderStationLocation(StationID station) override;
	bool FindClosestDepot(TileIndex *location, DestinationID *destination, bool *reverse) override;

	/** Whether it is where its state tells, and goes along its track. */
	bool IsSound() const;
};

/**
 * Its owner's nearest depot as the gull flies, of those it can reach; `max_distance` 0 for any distance. Null when
 * there is none.
 */
const Depot *FindClosestShipDepot(const Ship *v, unsigned max_distance);
/** Finds box and picture again after it turned or left a depot. */
void RecalcShipStuff(Ship *v);
void PlayShipSound(const Ship *v);

void DrawShipEngine(int left, int right, int preferred_x, int y, EngineID engine, PaletteID pal);
void GetShipSpriteSize(EngineID engine, unsigned &width, unsigned &height);
