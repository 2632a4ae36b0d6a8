/** Stations as records: their parts, their label, and what goes with a station. */
#include "station/station.h"

#include "base/date_func.h"
#include "base/log.h"
#include "base/random_func.h"
#include "catalogue/texts/viewport.h"
#include "command/acting.h"
#include "command/news.h"
#include "station/airport.h"
#include "station/station_map.h"
#include "text/strings_func.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/order.h"
#include "viewport/viewport_func.h"
#include "window/window_func.h"
#include "window/window_type.h"

// Takes every reference to this station out of the game before its index is gone: vehicles,
// windows, orders, news and cargo. The loop over loading_vehicles depends on LeaveStation() taking
// each vehicle out of that list.
Station::~Station()
{
	// When the pools are emptied as a whole, the objects touched below may already be gone.
	if (CleaningPool()) return;

	while (!this->loading_vehicles.empty()) this->loading_vehicles.front()->LeaveStation();
	for (Aircraft *a : Aircraft::Iterate()) {
		if (a->IsNormalAircraft() && a->target_airport == this->index) a->target_airport = INVALID_STATION;
	}
	for (Vehicle *v : Vehicle::Iterate()) {
		if (v->last_station == this->index) v->last_station = INVALID_STATION;
	}

	this->sign.MarkDirty();
	InvalidateWindowData(WCL_STATION_LIST, this->owner, LIST_REBUILD);
	DeleteWindowById(WCL_STATION_VIEW, this->index);
	for (VehicleType type : {VEH_TRAIN, VEH_ROAD, VEH_SHIP, VEH_AIRCRAFT}) this->DeleteVehicleListWindow(type);

	RemoveOrderFromAllVehicles(OT_GOTO_STATION, this->index);
	DeleteStationNews(this->index);
	for (GoodsEntry &entry : this->goods) entry.cargo.Truncate(0);
	// Packets elsewhere can still name this station as their origin; those that waited here went
	// with the line above.
	CargoPacket::InvalidateAllFrom(this->index);
}

void Station::AddFacility(StationFacility facility, TileIndex tile)
{
	// Must be asked before the facility is added. A station that lost all its parts passes here
	// again, so it gets a new sign tile and new random bits when it is reused.
	if (this->facilities == FACILITY_NONE) {
		this->sign_tile = tile;
		this->random_bits = GB(Random(), 0, 16);
	}
	this->facilities |= facility;
	// Set with each part, so _current_company must be the station's rightful owner here;
	// FindStationForPart() refuses stations of others.
	this->owner = _current_company;
	this->build_date = _date;
}

bool Station::TileBelongsToRailStation(TileIndex tile) const
{
	// The type comes first, because bus stops or docks of the same station share its index.
	return IsRailStationTile(tile) && GetStationIndex(tile) == this->index;
}

void Station::GetTileArea(TileArea *area, StationType type) const
{
	switch (type) {
		case STATION_RAIL: *area = this->train_area; return;
		case STATION_TRUCK: *area = this->truck_area; return;
		case STATION_BUS: *area = this->bus_area; return;
		case STATION_AIRPORT: {
			const bool has_airport = this->airport_tile != INVALID_TILE;
			// Without an airport the type means nothing, so the dummy gives the size.
			const AirportSpec *as = has_airport ? AirportSpec::Get(this->airport_type) : &AirportSpec::dummy;
			*area = TileArea(this->airport_tile, as->size_x, as->size_y);
			return;
		}
		case STATION_OILRIG:
		case STATION_DOCK: *area = TileArea(this->dock_tile, 1, 1); return;
		default: NOT_REACHED();
	}
}

void Station::MarkTilesDirty(bool cargo_change) const
{
	if (this->train_area.tile == INVALID_TILE) return;
	if (cargo_change && this->spec_count == 0) return; // the built-in look never changes
	// The area is a rectangle that may also enclose tiles of others, hence the check of each one.
	for (TileIndex tile : this->train_area) {
		if (this->TileBelongsToRailStation(tile)) MarkTileDirtyByTile(tile);
	}
}

/* The label. */

void Station::UpdateVirtCoord()
{
	constexpr int OILRIG_HEIGHT = 16; // the label stands above the rig
	Point label = this->GetLabelPoint();
	if ((this->facilities & FACILITY_AIRPORT) != 0 && this->airport_type == AIRPORT_OILRIG) label.y -= OILRIG_HEIGHT;

	// The label's text takes these two parameters, so they must be set before UpdatePosition().
	SetDParam(0, this->index);
	SetDParam(1, this->facilities);
	this->sign.UpdatePosition(label.x, label.y, TXT_VIEWPORT_STATION);
	SetWindowDirty(WCL_STATION_VIEW, this->index);
}
