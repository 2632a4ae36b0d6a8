/**
 * Electric rails can be switched off: then electric trains run on plain track.
 */
#include "company/company_base.h"
#include "rail/rail.h"
#include "settings/changed.h"
#include "vehicle/engine.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_windows.h"

bool SettingsDisableElrail(int32_t value)
{
	const bool disable = value != 0;
	const RailType from = disable ? RAILTYPE_ELECTRIC : RAILTYPE_RAIL;
	const RailType to = disable ? RAILTYPE_RAIL : RAILTYPE_ELECTRIC;
	for (Engine *e : Engine::Iterate()) {
		const bool electric = e->type == VEH_TRAIN && e->rail.engine_class == EC_ELECTRIC;
		if (electric && e->rail.railtype == from) e->rail.railtype = to;
	}

	for (Train *v : Train::Iterate()) {
		if (v->IsFrontEngine() || v->IsFreeWagon()) v->ConsistChanged(true);
	}

	for (Company *c : Company::Iterate()) c->rail_types = GetCompanyRailtypes(c->index);
	AddRemoveEngineFromAutoreplaceAndBuildWindows(VEH_TRAIN); // which rails they need decides what they are offered for
	ReinitGuiAfterToggleElrail(disable);
	return true;
}
