/*
 * Lets a script manage its company's vehicle groups and the rules for replacing engines. Changes
 * are checked here first and then go out as commands, while questions are answered directly from
 * the game's data. Two checks divide the methods: IsValidGroup accepts only groups that KnownGroup
 * finds, and HasRules also accepts GROUP_ALL and GROUP_DEFAULT, which rules and counts can name.
 * SetAutoReplace and StopAutoReplace both go through SetRule, so a rule is ended by the same
 * command that makes one.
 */
#include "ai/api/ai_group.h"

#include "ai/api/checks.h"
#include "ai/script_convert.h"
#include "catalogue/texts/common.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/rename.h"
#include "command/setting_cmd.h"
#include "company/company_base.h"
#include "script/scrmem.h"
#include "settings/find_setting.h"
#include "text/strings_func.h"
#include "vehicle/autoreplace.h"
#include "vehicle/group.h"
#include "vehicle/group_cmd.h"

namespace {

constexpr ScriptMember MEMBERS[] = {
	CONSTRUCTOR(AIGroup),
	CONSTANT(AIGroup, GROUP_ALL),
	CONSTANT(AIGroup, GROUP_DEFAULT),
	CONSTANT(AIGroup, GROUP_INVALID),
	METHOD(AIGroup, IsValidGroup),
	METHOD(AIGroup, CreateGroup),
	METHOD(AIGroup, DeleteGroup),
	METHOD(AIGroup, GetVehicleType),
	METHOD(AIGroup, SetName),
	METHOD(AIGroup, GetName),
	METHOD(AIGroup, EnableAutoReplaceProtection),
	METHOD(AIGroup, GetAutoReplaceProtection),
	METHOD(AIGroup, GetNumEngines),
	METHOD(AIGroup, MoveVehicle),
	METHOD(AIGroup, EnableWagonRemoval),
	METHOD(AIGroup, HasWagonRemoval),
	METHOD(AIGroup, SetAutoReplace),
	METHOD(AIGroup, GetEngineReplacement),
	METHOD(AIGroup, StopAutoReplace),
};

/** Whether rules for replacing can name it. */
bool HasRules(uint32_t group) { return group == ALL_GROUP || group == DEFAULT_GROUP || KnownGroup(group) != nullptr; }

bool SetRule(uint32_t group, EngineID old_engine, EngineID new_engine)
{
	// The cast to GroupID comes after the callers have checked the full number with HasRules.
	const ReplacementRule rule = {old_engine, new_engine, static_cast<GroupID>(group)};
	return AIObject::DoCommand(0, rule, CMD_SET_AUTO_REPLACE);
}

} // namespace

const ApiClass AIGroup::script_class("AIGroup", MEMBERS);

bool AIGroup::IsValidGroup(uint32_t group) { return KnownGroup(group) != nullptr; }

GroupID AIGroup::CreateGroup(int32_t vehicle_type)
{
	/* The command reads only some bits of the type; this one it refuses. */
	const uint32_t type = IsInsideMM(vehicle_type, 0, VEH_COMPANY_END) ? vehicle_type : VEH_COMPANY_END;
	// The 0 only says that the command went through; the new group's number is left to the
	// callback passed along.
	return DoCommand(0, GroupToCreate{static_cast<::VehicleType>(type)}, CMD_CREATE_GROUP, DoCommandReturnGroupID)
			   ? 0
			   : INVALID_GROUP;
}

bool AIGroup::DeleteGroup(uint32_t group)
{
	return Require(IsValidGroup(group)) && DoCommand(0, GroupToDelete{group}, CMD_DELETE_GROUP);
}

AIVehicle::VehicleType AIGroup::GetVehicleType(uint32_t group)
{
	const Group *g = KnownGroup(group);
	return g != nullptr ? static_cast<AIVehicle::VehicleType>(g->vehicle_type) : AIVehicle::VT_INVALID;
}

bool AIGroup::SetName(uint32_t group, const std::optional<std::string> &name)
{
	// RequireName must agree before the name is read, since *name on an empty optional is
	// undefined.
	if (!Require(IsValidGroup(group)) || !RequireName(name)) return false;
	return DoCommand(0, NewName{group, *name}, CMD_RENAME_GROUP);
}

std::optional<std::string> AIGroup::GetName(uint32_t group)
{
	if (!IsValidGroup(group)) return std::nullopt;
	return GetString(TXT_COMMON_NAME_OF_GROUP, {group});
}

bool AIGroup::MoveVehicle(uint32_t group, VehicleID vehicle)
{
	// GROUP_DEFAULT is let through because it takes a vehicle out of its group; GROUP_ALL is
	// refused.
	if (!Require(IsValidGroup(group) || group == DEFAULT_GROUP) || !Require(KnownVehicle(vehicle) != nullptr)) {
		return false;
	}
	return DoCommand(0, VehicleToGroup{static_cast<GroupID>(group), vehicle}, CMD_ADD_VEHICLE_GROUP);
}

int32_t AIGroup::GetNumEngines(uint32_t group, EngineID engine)
{
	if (!HasRules(group)) return -1;
	// Counting for GROUP_DEFAULT costs the script more as the pool of groups grows, whoever owns
	// them.
	if (group == DEFAULT_GROUP) _scr_account->Charge(Group::GetPoolSize());
	return static_cast<int32_t>(GetGroupNumEngines(_current_company, static_cast<GroupID>(group), engine));
}

/* ---- Replacing old engines ---- */

bool AIGroup::EnableAutoReplaceProtection(uint32_t group, bool enable)
{
	return Require(IsValidGroup(group)) &&
		   DoCommand(0, GroupProtection{static_cast<GroupID>(group), enable}, CMD_SET_GROUP_REPLACE_PROTECTION);
}

bool AIGroup::GetAutoReplaceProtection(uint32_t group)
{
	const Group *g = KnownGroup(group);
	return g != nullptr && g->replace_protection;
}

bool AIGroup::SetAutoReplace(uint32_t group, EngineID engine_old, EngineID engine_new)
{
	// Only the new engine is checked here; the old one goes to the command as it is.
	return Require(HasRules(group) && CanBuyEngine(engine_new)) && SetRule(group, engine_old, engine_new);
}

bool AIGroup::StopAutoReplace(uint32_t group, EngineID engine)
{
	// INVALID_ENGINE in place of a new engine ends the rule. CanBuyEngine isn't asked, since there
	// is nothing to buy.
	return Require(HasRules(group)) && SetRule(group, engine, INVALID_ENGINE);
}

EngineID AIGroup::GetEngineReplacement(uint32_t group, EngineID engine)
{
	if (!HasRules(group)) return INVALID_ENGINE;
	return EngineReplacement(Company::Get(_current_company)->engine_renewals, engine, static_cast<GroupID>(group));
}

bool AIGroup::HasWagonRemoval() { return Company::Get(_current_company)->settings.renew_keep_length; }

bool AIGroup::EnableWagonRemoval(bool enable_removal)
{
	// When nothing would change, no command is sent and the answer is still true.
	if (HasWagonRemoval() == enable_removal) return true;
	// The command wants the setting's index, so the name is looked up first.
	const auto row = static_cast<uint32_t>(GetCompanySettingIndex("company.renew_keep_length"));
	return DoCommand(0, NewSettingValue{row, enable_removal}, CMD_CHANGE_COMPANY_SETTING);
}
