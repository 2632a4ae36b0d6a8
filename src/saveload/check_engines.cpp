/** What the numbers of engines, houses and industries stand for, as far as add-ons define them. */
#include "newgrf/override.h"
#include "saveload/check.h"
#include "vehicle/engine.h"

static void CheckSubstitutes(const OverrideManagerBase &manager)
{
	for (const EntityIDMapping &slot : manager.slots) {
		Require(slot.grfid == 0 || slot.substitute < manager.builtin_count, "Invalid substitute");
	}
}

void CheckLoadedEngines()
{
	Require(_engine_mngr.mapping.size() <= EnginePool::MAX_SIZE, "Too many engines");
	for (const EngineMappingEntry &entry : _engine_mngr.mapping) {
		Require(entry.type < VEH_COMPANY_END, "Invalid engine type");
		Require(entry.substitute_id <= _engine_counts[entry.type], "Invalid engine");
	}
	CheckSubstitutes(_house_mngr);
	CheckSubstitutes(_industry_mngr);
	CheckSubstitutes(_industile_mngr);
}
