/** What vehicles, their groups and their models are called. */
#include "catalogue/texts/engine.h"
#include "catalogue/texts/group.h"
#include "catalogue/texts/vehicle.h"
#include "text/names.h"
#include "vehicle/engine.h"
#include "vehicle/group.h"
#include "vehicle/vehicle.h"

// Looks an id up in its pool and hands back the name given to the thing, its default text and the
// parameters of that text. No state is kept between calls, and an id that is not in the pool
// yields an empty Naming, not an error.
Naming GetVehicleNaming(uint32_t vehicle)
{
	const Vehicle *v = Vehicle::GetIfValid(vehicle);
	if (v == nullptr) return {};
	static constexpr StringID DEFAULT_NAMES[VEH_COMPANY_END] = {
		TXT_VEHICLE_DEFAULT_NAME_TRAIN,
		TXT_VEHICLE_DEFAULT_NAME_ROADVEH,
		TXT_VEHICLE_DEFAULT_NAME_SHIP,
		TXT_VEHICLE_DEFAULT_NAME_AIRCRAFT,
	};
	// Types from VEH_COMPANY_END on have no entry, so the comparison must come before the table is
	// indexed.
	const StringID text = v->type < VEH_COMPANY_END ? DEFAULT_NAMES[v->type] : StringID{0};
	return {.given = v->name, .text = text, .parameters = {v->unit_number}};
}

Naming GetGroupNaming(uint32_t group)
{
	const Group *g = Group::GetIfValid(group);
	if (g == nullptr) return {};
	return {.given = g->name, .text = TXT_GROUP_DEFAULT_NAME, .parameters = {group}};
}

Naming GetEngineNaming(uint16_t engine)
{
	const Engine *e = Engine::GetIfValid(engine);
	if (e == nullptr) return {};
	/* An add-on made it invalid: that matters more than its name. */
	if (e->info.name_text == TXT_ENGINE_INVALID) return {.text = TXT_ENGINE_INVALID};
	return {.given = e->name, .text = e->info.name_text};
}
