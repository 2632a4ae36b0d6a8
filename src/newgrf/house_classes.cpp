/** Classes of houses: each file numbers its own, and towns count the houses of each. */
#include <algorithm>
#include <vector>

#include "newgrf/houses.h"

namespace {

struct HouseClass {
	uint32_t grfid;
	uint8_t number; ///< in the file

	bool operator==(const HouseClass &) const = default;
};

std::vector<HouseClass> _class_mapping; ///< from class 1 on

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

void ForgetHouseClasses() { _class_mapping.clear(); }
