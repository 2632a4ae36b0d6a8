/** Which picture each tile of a rail station gets: the built-in ones put roofs over pairs of platforms. */
#include <algorithm>

#include "newgrf/station_spec.h"
#include "station/station_build.h"

namespace {

/* Pictures of the tiles along x; those along y follow each. */
constexpr uint8_t PLATFORM = 0;
constexpr uint8_t PLATFORM_WITH_BUILDING = 2;
constexpr uint8_t ROOF_FIRST_TRACK = 4;
constexpr uint8_t ROOF_SECOND_TRACK = 6;

/** An add-on's own plan for this size, or null. */
const std::vector<uint8_t> *GetCustomLayout(const StationSpec *spec, size_t platforms, size_t length)
{
	if (spec == nullptr || spec->tile_layouts.size() < length) return nullptr;
	const auto &of_length = spec->tile_layouts[length - 1];
	if (of_length.size() < platforms || of_length[platforms - 1].size() < platforms * length) return nullptr;
	return &of_length[platforms - 1];
}

} // namespace

std::vector<uint8_t> GetStationLayout(unsigned platforms, unsigned length, const StationSpec *spec)
{
	const std::vector<uint8_t> *custom = GetCustomLayout(spec, platforms, length);
	if (custom != nullptr) return *custom;

	std::vector<uint8_t> layout(platforms * length, PLATFORM);
	if (length == 1) {
		layout[(platforms - 1) / 2] = PLATFORM_WITH_BUILDING;
		return layout;
	}
	unsigned platform = platforms % 2;
	if (platform == 1) layout[(length - 1) / 2] = PLATFORM_WITH_BUILDING;
	const unsigned open_end = length > 4 ? 1 : 0;
	for (uint8_t roof = ROOF_FIRST_TRACK; platform < platforms; platform++) {
		const auto row = layout.begin() + platform * length;
		std::fill(row + open_end, row + length - open_end, roof);
		roof = roof == ROOF_FIRST_TRACK ? ROOF_SECOND_TRACK : ROOF_FIRST_TRACK;
	}
	return layout;
}
