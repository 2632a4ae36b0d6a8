/** What add-ons define for canals, and for questions that belong to no thing. */
#include "newgrf/infrastructure.h"

#include <vector>

#include "newgrf/loader.h"

std::array<WaterFeature, CF_END> _water_feature;

namespace {

struct GenericCallback {
	const GRFFile *file;
	const SpriteGroup *group;
};

/** By feature. */
std::array<std::vector<GenericCallback>, GSF_END> _gcl;

} // namespace

void ResetGenericCallbacks() { _gcl.fill({}); }

void AddGenericCallback(uint8_t feature, const GRFFile *file, const SpriteGroup *group)
{
	if (feature >= GSF_END) return grfmsg(5, "AddGenericCallback: Unsupported feature 0x%02X", feature);
	_gcl[feature].push_back({file, group});
}
