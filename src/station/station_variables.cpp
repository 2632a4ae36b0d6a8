/** What stations and waypoints tell add-ons of their cargo and of the other parts they have. */
#include <algorithm>

#include "base/bitmath_func.h"
#include "base/log.h"
#include "newgrf/grf_file.h"
#include "newgrf/spritegroup.h"
#include "newgrf/station_spec.h"
#include "station/airport.h"
#include "station/roadstop.h"
#include "station/station.h"
#include "station/waypoint.h"

namespace {

// This is the largest number that fits in twelve bits. Variable 0x60 and the second of the old
// cargo variables are capped by it, while the first old one gives the full count.
constexpr unsigned MOST_WAITING = 4095; // that add-ons see

/* Variables that older add-ons read: eight for each of the first cargos. */
constexpr uint8_t FIRST_OF_CARGOS = 0x8C;
constexpr uint8_t LAST_OF_CARGOS = 0xEC;

uint32_t GetOldCargoVariable(const GoodsEntry &goods, unsigned item)
{
	const unsigned waiting = goods.cargo.Count();
	switch (item) {
		case 0: return waiting;
		// The cap comes before the low four bits are cut out: 20 waiting gives 4, or 0x84 if the
		// cargo is accepted, and 5000 becomes 4095 and gives 15.
		case 1: return GB(std::min(waiting, MOST_WAITING), 0, 4) | (goods.IsAccepted() ? 0x80 : 0);
		case 2: return goods.days_since_pickup;
		case 3: return goods.rating;
		case 4: return goods.cargo.Source();
		case 5: return goods.cargo.DaysInTransit();
		case 6: return goods.last_speed;
		default: return goods.last_age;
	}
}

uint32_t GetCargoVariable(const GoodsEntry &goods, uint8_t variable)
{
	switch (variable) {
		case 0x60: return std::min(goods.cargo.Count(), MOST_WAITING);
		case 0x61: return goods.days_since_pickup;
		case 0x62: return goods.rating;
		case 0x63: return goods.cargo.DaysInTransit();
		// The age lies above the low byte: a speed of 100 and an age of 3 give 868.
		case 0x64: return goods.last_speed | goods.last_age << 8;
		// The caller lets only 0x60 to 0x65 through, so this is 0x65.
		default: return goods.IsAccepted() ? 8 : 0;
	}
}

uint32_t ReportUnknown(uint8_t variable, bool *available)
{
	// The zero returned here is no answer; the flag tells that. Known variables leave the flag
	// alone, so the caller has to set it beforehand.
	DEBUG(grf, 1, "Unhandled station variable 0x%X", variable);
	*available = false;
	return 0;
}

} // namespace

uint32_t Station::GetNewGRFVariable(
	const ResolverObject *object, uint8_t variable, uint8_t parameter, bool *available) const
{
	if (variable >= 0x60 && variable <= 0x65) {
		// The parameter counts cargos in the add-on's own way. One that has no counterpart in the
		// game gives 0, but the variable still counts as available.
		const CargoID cargo = GetCargoTranslation(parameter, object->file);
		return cargo != INVALID_CARGO ? GetCargoVariable(this->goods[cargo], variable) : 0;
	}
	if (variable >= FIRST_OF_CARGOS && variable <= LAST_OF_CARGOS) {
		// For 0x97 the place is 11, which is the rating (3) of cargo 1.
		const unsigned place = variable - FIRST_OF_CARGOS;
		return GetOldCargoVariable(this->goods[place / 8], place % 8);
	}
	// Only the stop that the station points to directly is asked, not others behind it; without
	// one the status is 0.
	const auto get_status = [](const RoadStop *stop) { return stop != nullptr ? stop->status : 0; };
	switch (variable) {
		case 0x48: {
			uint32_t supplied = 0;
			for (CargoID cargo = 0; cargo < NUM_CARGO; cargo++) {
				// Each cargo has one bit: if cargos 0 and 3 are supplied, the result is 9. There
				// is room for 32 cargos.
				if (this->goods[cargo].IsSupplied()) SetBit(supplied, cargo);
			}
			return supplied;
		}
		case 0x8A: return this->arrived_vehicle_kinds;
		case 0xF1: return MapAirportTypeToKZOType(this->airport_type);
		case 0xF2: return get_status(this->truck_stops);
		case 0xF3: return get_status(this->bus_stops);
		case 0xF6: return static_cast<uint32_t>(this->airport_blocks);
		case 0xF7: return GB(this->airport_blocks, 8, 8);
		default: return ReportUnknown(variable, available);
	}
}

/** Waypoints have no cargo, but look as if it were served well. */
uint32_t Waypoint::GetNewGRFVariable(const ResolverObject *, uint8_t variable, uint8_t, bool *available) const
{
	constexpr uint8_t PASSED_BY_TRAINS = 0x40;
	if (variable >= 0x60 && variable <= 0x65) return 0;
	if (variable >= FIRST_OF_CARGOS && variable <= LAST_OF_CARGOS) {
		// The places are those of GetOldCargoVariable: 3 is the rating, and 4 the source, which is
		// no station here.
		switch ((variable - FIRST_OF_CARGOS) % 8) {
			case 3: return INITIAL_STATION_RATING;
			case 4: return INVALID_STATION;
			default: return 0;
		}
	}
	switch (variable) {
		case 0x48:
		case 0xF1:
		case 0xF2:
		case 0xF3:
		case 0xF6:
		// These are the variables that a Station knows, so an add-on finds the same ones available
		// at a waypoint and gets 0 instead of an error.
		case 0xF7: return 0;
		case 0x8A: return PASSED_BY_TRAINS;
		default: return ReportUnknown(variable, available);
	}
}

uint8_t MapAirportTypeToKZOType(uint8_t airport_type)
{
	enum KnownType : uint8_t { SMALL, LARGE, HELIPORT, RIG };
	switch (airport_type) {
		case AIRPORT_COUNTRY:
		case AIRPORT_COMMUTER:
		case AIRPORT_HELIDEPOT:
		case AIRPORT_HELISTATION: return SMALL;
		case AIRPORT_HELIPORT: return HELIPORT;
		case AIRPORT_OILRIG: return RIG;
		// An airport type that isn't listed above is reported as a large one.
		default: return LARGE;
	}
}
