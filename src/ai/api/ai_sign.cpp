/*
 * Lets a script place, rename, find and remove its company's signs. Methods that take a sign's
 * number first ask IsValidSign, and changes go through DoCommand once Require has agreed.
 */
#include "ai/api/ai_sign.h"

#include "ai/api/checks.h"
#include "ai/script_convert.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/rename.h"
#include "grid/tile_map.h"
#include "text/strings_func.h"

namespace {

constexpr ScriptMember MEMBERS[] = {
	CONSTRUCTOR(AISign),
	CONSTANT(AISign, ERR_SIGN_BASE),
	CONSTANT(AISign, ERR_SIGN_TOO_MANY_SIGNS),
	REFUSAL(TXT_ERROR_TOO_MANY_SIGNS, AISign::ERR_SIGN_TOO_MANY_SIGNS),
	METHOD(AISign, IsValidSign),
	METHOD(AISign, SetName),
	METHOD(AISign, GetName),
	METHOD(AISign, GetLocation),
	METHOD(AISign, BuildSign),
	METHOD(AISign, RemoveSign),
};

} // namespace

const ApiClass AISign::script_class("AISign", MEMBERS);

bool AISign::IsValidSign(SignID sign_id)
{
	const Sign *sign = Sign::GetIfValid(sign_id);
	// Signs of other owners count as invalid, so no method here reads or changes them.
	return sign != nullptr && sign->owner == _current_company;
}

bool AISign::SetName(SignID sign_id, const std::optional<std::string> &name)
{
	if (!Require(IsValidSign(sign_id)) || !RequireName(name)) return false;
	// Dereferencing relies on RequireName having refused a missing name.
	return DoCommand(0, NewName{sign_id, *name}, CMD_RENAME_SIGN);
}

std::optional<std::string> AISign::GetName(SignID sign_id)
{
	if (!IsValidSign(sign_id)) return std::nullopt;
	return GetString(TXT_COMMON_NAME_OF_SIGN, {sign_id});
}

TileIndex AISign::GetLocation(SignID sign_id)
{
	if (!IsValidSign(sign_id)) return INVALID_TILE;
	const Sign *sign = Sign::Get(sign_id);
	// Signs are placed more finely than tiles: with a TILE_SIZE of 16, x = 40 lies on tile 2.
	return TileXY(sign->x / TILE_SIZE, sign->y / TILE_SIZE);
}

SignID AISign::BuildSign(TileIndex location, const std::optional<std::string> &text)
{
	if (!Require(IsValidTile(location)) || !RequireName(text)) return INVALID_SIGN;
	// The 0 only says that it worked; DoCommandReturnSignID goes along to supply the new number.
	return DoCommand(location, NewName{.name = *text}, CMD_PLACE_SIGN, DoCommandReturnSignID) ? 0 : INVALID_SIGN;
}

bool AISign::RemoveSign(SignID sign_id)
{
	// Removal is a renaming with the name left out.
	return Require(IsValidSign(sign_id)) && DoCommand(0, NewName{sign_id}, CMD_RENAME_SIGN);
}
