/**
 * How many houses there are of each type and class.
 *
 * Each file numbers its own classes, and the game puts them all into one row. Invariant: while add-ons bring houses, a
 * town's counts are those of its tiles, and those of the map the sum of all towns.
 */
#include <algorithm>
#include <array>
#include <vector>

#include "newgrf/grf_file.h"
#include "newgrf/houses.h"
#include "town/house.h"
#include "town/town.h"

namespace {

struct HouseClass {
	uint32_t grfid;
	uint8_t number; ///< in the file

	bool operator==(const HouseClass &) const = default;
};

std::vector<HouseClass> _class_mapping; ///< from class 1 on

struct BuildingCounts {
	std::array<uint32_t, NUM_HOUSES> types{};
	std::array<uint32_t, HOUSE_CLASS_MAX> classes{};
};

BuildingCounts _building_counts; ///< of the whole map

/** Calls change(count) for all counts that a house belongs to. */
template <class F>
void ForEachCount(Town *t, HouseID house, F &&change)
{
	if (!_loaded_newgrf_features.has_newhouses) return;
	change(t->house_type_counts[house]);
	change(_building_counts.types[house]);
	const uint16_t class_id = HouseSpec::Get(house)->class_id;
	if (class_id == 0) return;
	change(t->house_class_counts[class_id]);
	change(_building_counts.classes[class_id]);
}

} // namespace

uint16_t AllocateHouseClassID(uint8_t file_class, uint32_t grfid)
{
	const HouseClass wanted = {grfid, file_class};
	const auto known = std::ranges::find(_class_mapping, wanted);
	const auto class_id = static_cast<uint16_t>(known - _class_mapping.begin() + 1);
	if (known != _class_mapping.end()) return class_id;
	if (class_id >= HOUSE_CLASS_MAX) return 0;
	_class_mapping.push_back(wanted);
	return class_id;
}

uint8_t GetHouseClassInFile(uint16_t class_id) { return _class_mapping[class_id - 1].number; }

void ForgetHouseClasses() { _class_mapping.clear(); }

void InitializeBuildingCounts()
{
	_building_counts = {};
	for (Town *t : Town::Iterate()) {
		t->house_type_counts.fill(0);
		t->house_class_counts.fill(0);
	}
}

void IncreaseBuildingCount(Town *t, HouseID house)
{
	ForEachCount(t, house, [](auto &count) { count++; });
}

void DecreaseBuildingCount(Town *t, HouseID house)
{
	ForEachCount(t, house, [](auto &count) {
		if (count > 0) count--;
	});
}

uint32_t GetNumHouses(HouseID house, const Town *t)
{
	const auto byte = [](uint32_t count) { return std::min<uint32_t>(count, 0xFF); };
	const uint16_t class_id = HouseSpec::Get(house)->class_id;
	return byte(t->house_type_counts[house]) | byte(_building_counts.types[house]) << 8 |
		   byte(t->house_class_counts[class_id]) << 16 | byte(_building_counts.classes[class_id]) << 24;
}
