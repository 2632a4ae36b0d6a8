/**
 * When a vehicle gets to its destinations, as far as its timetable tells.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

struct Vehicle;

/** In ticks since today began. */
struct StopTimes {
	std::optional<int64_t> arrival;
	std::optional<int64_t> departure;
};

struct ArrivalForecast {
	std::vector<StopTimes> stops; ///< one for each order; empty while the timetable hasn't started
	int early_stop = -1;          ///< where the vehicle will be before its time; -1 for none
};

ArrivalForecast ForecastArrivals(const Vehicle *v);
