/** All ways through a network, each step priced on its own: what the answer of a pathfinder must cost. */
#pragma once

#include <functional>
#include <map>
#include <queue>
#include <tuple>
#include <vector>

#include "base/bitmath_func.h"
#include "grid/tile_type.h"
#include "grid/track_type.h"

struct Place {
	TileIndex tile;
	Trackdir td;

	auto operator<=>(const Place &) const = default;
};

/** What each place costs to reach. `price(from, step, to)` is the cost of one step. */
template <class Follower, class VehicleT, class Price>
std::map<Place, int> FindAllCosts(const VehicleT *v, const std::map<Place, int> &starts, const Price &price)
{
	using Way = std::tuple<int, Place>;
	std::priority_queue<Way, std::vector<Way>, std::greater<>> open;
	for (const auto &[place, cost] : starts) open.push({cost, place});

	std::map<Place, int> costs;
	while (!open.empty()) {
		const auto [cost, from] = open.top();
		open.pop();
		if (!costs.try_emplace(from, cost).second) continue;
		Follower step(v);
		if (!step.Follow(from.tile, from.td)) continue;
		for (uint8_t td : SetBits(step.new_trackdirs)) {
			const Place to{step.new_tile, static_cast<Trackdir>(td)};
			open.push({cost + price(from, step, to), to});
		}
	}
	return costs;
}
