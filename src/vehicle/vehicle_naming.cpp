/** What vehicles, their groups and their models are called. */
#include "catalogue/texts.h"
#include "text/names.h"
#include "vehicle/engine.h"
#include "vehicle/group.h"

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
