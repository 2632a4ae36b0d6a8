/** What a company's player makes of it: its face, colours and names, and its rules for replacing engines. */
#include <algorithm>
#include <cstring>

#include "base/string_func.h"
#include "catalogue/texts/company.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "command/rename.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "company/company_func.h"
#include "company/manager_face.h"
#include "gfx/gfx_func.h"
#include "vehicle/autoreplace.h"
#include "vehicle/engine.h"
#include "vehicle/group.h"
#include "vehicle/group_cmd.h"
#include "vehicle/livery.h"
#include "vehicle/vehicle_cmd.h"
#include "window/window_func.h"

namespace {

bool IsColourTaken(Colours colour)
{
	for (const Company *c : Company::Iterate()) {
		if (c->index != _current_company && c->colour == colour) return true;
	}
	return false;
}

void SetLivery(Company *c, uint8_t scheme, LiveryPart part, Colours colour)
{
	Livery &livery = c->liveries[scheme];
	switch (part) {
		case LP_COLOUR1:
			livery.colour1 = colour;
			if (scheme == LS_DEFAULT) _company_colours[c->index] = c->colour = colour;
			break;
		case LP_COLOUR2: livery.colour2 = colour; break;
		default:
			livery.in_use = colour != 0;
			c->liveries[LS_DEFAULT].in_use = false;
			c->liveries[LS_DEFAULT].in_use = colour != 0 || std::any_of(c->liveries.begin(), c->liveries.end(),
																[](const Livery &other) { return other.in_use; });
	}
}

/** Everything that shows the colours of the acting company does it anew. */
void ShowNewColours()
{
	ResetVehicleColourMap();
	MarkWholeScreenDirty();
	for (WindowClass graph :
		{WCL_INCOME_GRAPH, WCL_OPERATING_PROFIT, WCL_DELIVERED_CARGO, WCL_PERFORMANCE_HISTORY, WCL_COMPANY_VALUE}) {
		InvalidateWindowData(graph, 0);
	}
	AskAddOnsAgain();
}

/** Gives the acting company, or its president, a name; without one the game's own name counts again. */
CommandCost Rename(std::string Company::*name, DoCommandFlag flags, const std::string &text)
{
	Company *acting = Company::GetIfValid(_current_company);
	if (acting == nullptr) return CMD_ERROR;

	const CommandCost allowed = CheckNewName(text, name);
	if (allowed.Succeeded() && (flags & DCF_EXECUTE)) {
		acting->*name = text;
		MarkWholeScreenDirty();
	}
	return allowed;
}

} // namespace

/** Gives the manager another face. */
CommandCost CmdSetCompanyManagerFace(TileIndex, DoCommandFlag flags, const NewManagerFace &wish)
{
	Company *c = Company::GetIfValid(_current_company);
	if (c == nullptr || !IsValidCompanyManagerFace(wish.face)) return CMD_ERROR;
	if (flags & DCF_EXECUTE) {
		c->manager_face = wish.face;
		MarkWholeScreenDirty();
	}
	return CommandCost();
}

/** Paints a group of vehicles, or all, in another colour. */
CommandCost CmdSetCompanyColour(TileIndex, DoCommandFlag flags, const LiveryChange &wish)
{
	const auto [scheme, part, value] = wish;
	const Colours colour = static_cast<Colours>(value);

	Company *c = Company::GetIfValid(_current_company);
	if (c == nullptr) return CMD_ERROR;
	if (scheme == LS_DEFAULT && part == LP_COLOUR1 && IsColourTaken(colour)) return CMD_ERROR;

	if (flags & DCF_EXECUTE) {
		SetLivery(c, scheme, part, colour);
		ShowNewColours();
	}
	return CommandCost();
}

CommandCost CmdRenameCompany(TileIndex, DoCommandFlag flags, const NewName &wish)
{
	return Rename(&Company::custom_name, flags, wish.name);
}

/** A company that has no name yet is called after its president. */
CommandCost CmdRenamePresident(TileIndex, DoCommandFlag flags, const NewName &wish)
{
	const CommandCost result = Rename(&Company::custom_president_name, flags, wish.name);
	if (result.Failed() || !(flags & DCF_EXECUTE)) return result;

	const Company *c = Company::Get(_current_company);
	if (!c->custom_president_name.empty() && c->name_id == TXT_COMPANY_UNNAMED && c->custom_name.empty()) {
		const std::string company_name = c->custom_president_name + " Transport";
		DoCommand(0, NewName{.name = company_name}, DCF_EXECUTE, CMD_RENAME_COMPANY);
	}
	return result;
}

/** Sets a rule by which the company replaces engines, or removes it. */
CommandCost CmdSetAutoReplace(TileIndex, DoCommandFlag flags, const ReplacementRule &wish)
{
	const auto [old_engine, new_engine, group] = wish;

	Company *c = Company::GetIfValid(_current_company);
	if (c == nullptr || !Engine::IsValidID(old_engine)) return CMD_ERROR;
	/* Nobody else would hear when a group is gone. */
	const Group *g = Group::GetIfValid(group);
	const bool is_own = g != nullptr && g->owner == c->index;
	if (!is_own && group != ALL_GROUP && group != DEFAULT_GROUP) return CMD_ERROR;

	CommandCost cost;
	if (new_engine == INVALID_ENGINE) {
		cost = RemoveEngineReplacement(&c->engine_renewals, old_engine, group, flags);
	} else {
		if (!Engine::IsValidID(new_engine) || !CheckAutoreplaceValidity(old_engine, new_engine, c->index)) {
			return CMD_ERROR;
		}
		cost = AddEngineReplacement(&c->engine_renewals, old_engine, new_engine, group, flags);
	}

	if ((flags & DCF_EXECUTE) && c->index == _local_company) {
		InvalidateWindowData(WCL_REPLACE_VEHICLE, Engine::Get(old_engine)->type, RVM_ENGINES_IN_USE);
	}
	return cost;
}
