/** Properties of canals, rivers and what belongs to them. */
#include "newgrf/infrastructure.h"
#include "newgrf/properties.h"

// Copies two bytes per water feature straight into the global table, after the handler has refused
// runs that end beyond CF_END, since the lookup is unchecked.
static constexpr Property<WaterFeature> ROWS[] = {
	{0x08, BYTE, FIELD(addon.callback_mask)},
	{0x09, BYTE, FIELD(flag_bits)},
};

ChangeInfoResult CanalChangeInfo(const PropertyRun &run)
{
	if (run.Exceeds(CF_END, "CanalChangeInfo: Canal feature %u is invalid, max %u, ignoreing")) {
		return CIR_ID_OUT_OF_RANGE;
	}
	return run.Apply(ROWS, [](unsigned id) { return &_water_feature[id]; });
}
