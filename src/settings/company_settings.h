/**
 * What each company decides for itself, and every player for the next company.
 */
#pragma once

#include <cstdint>

/** Service intervals of new vehicles: days, or percent of their reliability. 0: never. */
struct VehicleDefaultSettings {
	bool servint_ispercent = false;
	uint16_t servint_trains = 150;
	uint16_t servint_roadveh = 150;
	uint16_t servint_aircraft = 100;
	uint16_t servint_ships = 360;
};

/** What each company decides for itself. */
struct CompanySettings {
	bool engine_renew = false;
	int16_t engine_renew_months = 6;       ///< after a vehicle's maximum age; negative: before
	uint32_t engine_renew_money = 100'000; ///< what must be left
	bool renew_keep_length = false;        ///< wagons are sold to keep a train's length
	VehicleDefaultSettings vehicle;
};

/** The service intervals of old savegames, which had them for the whole game. */
extern VehicleDefaultSettings _old_vds;
