/**
 * What players hear of industries, and which of them it concerns.
 */
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "base/strings_type.h"
#include "cargo/cargo_type.h"
#include "station/station_type.h"
#include "vehicle/order_type.h"

struct Industry;
enum NewsSubtype : uint8_t;

/** Texts from here on are those of add-ons; they get the names of towns as texts. */
constexpr StringID FIRST_ADDON_NEWS_TEXT = 0x8858;

/** Tells players and scripts of an industry that was just founded. */
void AnnounceNewIndustry(const Industry *i);

/**
 * Which lists of orders lead to each station: found when first asked for, and then good for all industries that change
 * in the same loop. Meanwhile orders may go, but none may come.
 */
class OrdersByStation {
public:
	struct Entry {
		StationID station;
		OrderListID orders;
		auto operator<=>(const Entry &) const = default;
	};
	std::span<const Entry> FindTo(StationID station);

private:
	std::vector<Entry> entries; ///< sorted
	bool is_known = false;
};

/** Sets what an industry does with a cargo, and leaves the rest as it is. */
void CanCargoServiceIndustry(CargoID cargo, Industry *i, bool *accepts, bool *produces);
/** The kind of news that tell of a change in an industry's production. */
NewsSubtype GetProductionNewsSubtype(Industry *i, OrdersByStation &orders);
