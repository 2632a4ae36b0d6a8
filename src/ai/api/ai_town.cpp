/*
 * Answers questions of scripts about towns and passes on what they want to pay a town for. Each
 * call looks the town up by its number again and keeps no pointer, so a number that has become
 * invalid gives -1, false or another invalid value. The traffic figures share one look-up that
 * also picks passengers or mail. What depends on a company uses either the one asked for or
 * _current_company, and an action goes out as a command only after the same check that scripts can
 * make themselves.
 */
#include "ai/api/ai_town.h"

#include "ai/api/ai_map.h"
#include "ai/api/checks.h"
#include "ai/script_convert.h"
#include "base/percent.h"
#include "cargo/cargotype.h"
#include "catalogue/texts/common.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "script/scrmem.h"
#include "settings/game_settings.h"
#include "station/airport.h"
#include "station/station.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "town/town_cmd.h"
#include "town/town_func.h"

namespace {

constexpr ScriptMember MEMBERS[] = {
	CONSTRUCTOR(AITown),
	CONSTANT(AITown, TOWN_ACTION_ADVERTISE_SMALL),
	CONSTANT(AITown, TOWN_ACTION_ADVERTISE_MEDIUM),
	CONSTANT(AITown, TOWN_ACTION_ADVERTISE_LARGE),
	CONSTANT(AITown, TOWN_ACTION_ROAD_REBUILD),
	CONSTANT(AITown, TOWN_ACTION_BUILD_STATUE),
	CONSTANT(AITown, TOWN_ACTION_FUND_BUILDINGS),
	CONSTANT(AITown, TOWN_ACTION_BUY_RIGHTS),
	CONSTANT(AITown, TOWN_ACTION_BRIBE),
	CONSTANT(AITown, TOWN_RATING_NONE),
	CONSTANT(AITown, TOWN_RATING_APPALLING),
	CONSTANT(AITown, TOWN_RATING_VERY_POOR),
	CONSTANT(AITown, TOWN_RATING_POOR),
	CONSTANT(AITown, TOWN_RATING_MEDIOCRE),
	CONSTANT(AITown, TOWN_RATING_GOOD),
	CONSTANT(AITown, TOWN_RATING_VERY_GOOD),
	CONSTANT(AITown, TOWN_RATING_EXCELLENT),
	CONSTANT(AITown, TOWN_RATING_OUTSTANDING),
	CONSTANT(AITown, TOWN_RATING_INVALID),
	CONSTANT(AITown, ROAD_LAYOUT_ORIGINAL),
	CONSTANT(AITown, ROAD_LAYOUT_BETTER_ROADS),
	CONSTANT(AITown, ROAD_LAYOUT_2x2),
	CONSTANT(AITown, ROAD_LAYOUT_3x3),
	CONSTANT(AITown, ROAD_LAYOUT_INVALID),
	METHOD(AITown, GetTownCount),
	METHOD(AITown, IsValidTown),
	METHOD(AITown, GetName),
	METHOD(AITown, GetPopulation),
	METHOD(AITown, GetHouseCount),
	METHOD(AITown, GetLocation),
	METHOD(AITown, GetLastMonthProduction),
	METHOD(AITown, GetLastMonthTransported),
	METHOD(AITown, GetLastMonthTransportedPercentage),
	METHOD(AITown, GetDistanceManhattanToTile),
	METHOD(AITown, GetDistanceSquareToTile),
	METHOD(AITown, IsWithinTownInfluence),
	METHOD(AITown, HasStatue),
	METHOD(AITown, GetRoadReworkDuration),
	METHOD(AITown, GetExclusiveRightsCompany),
	METHOD(AITown, GetExclusiveRightsDuration),
	METHOD(AITown, IsActionAvailable),
	METHOD(AITown, PerformTownAction),
	METHOD(AITown, GetRating),
	METHOD(AITown, GetAllowedNoise),
	METHOD(AITown, GetRoadLayout),
};

/** Of passengers or mail, last month. */
struct Traffic {
	// The defaults are the answer for an unknown town or cargo: returning empty braces sets all
	// three figures to -1.
	int32_t produced = -1;
	int32_t moved = -1;
	int32_t percent = -1;
};

/** -1 for what a town doesn't send. */
Traffic FindTraffic(TownID town, CargoID cargo)
{
	const Town *t = Town::GetIfValid(town);
	const CargoSpec *cs = KnownCargo(cargo);
	if (t == nullptr || cs == nullptr) return {};
	const auto describe = [](uint32_t produced, uint32_t moved, uint8_t share) {
		return Traffic{static_cast<int32_t>(produced), static_cast<int32_t>(moved), ToPercent(share)};
	};
	// Chosen by the effect of the cargo on towns and not by its number, so that any cargo with the
	// passenger effect gets the passenger figures. A cargo with another effect gets -1, not 0.
	switch (cs->town_effect) {
		case TE_PASSENGERS: return describe(t->pass_produced_last_month, t->pass_moved_last_month, t->pass_moved_share);
		case TE_MAIL: return describe(t->mail_produced_last_month, t->mail_moved_last_month, t->mail_moved_share);
		default: return {};
	}
}

} // namespace

const ApiClass AITown::script_class("AITown", MEMBERS);

int32_t AITown::GetTownCount() { return static_cast<int32_t>(Town::GetNumItems()); }
bool AITown::IsValidTown(TownID town_id) { return Town::IsValidID(town_id); }

std::optional<std::string> AITown::GetName(TownID town_id)
{
	if (!IsValidTown(town_id)) return std::nullopt;
	return GetString(TXT_COMMON_NAME_OF_TOWN, {town_id});
}

int32_t AITown::GetPopulation(TownID town_id)
{
	const Town *t = Town::GetIfValid(town_id);
	return t != nullptr ? static_cast<int32_t>(t->population) : -1;
}

int32_t AITown::GetHouseCount(TownID town_id)
{
	const Town *t = Town::GetIfValid(town_id);
	return t != nullptr ? static_cast<int32_t>(t->house_count) : -1;
}

/* ---- Traffic ---- */

int32_t AITown::GetLastMonthProduction(TownID town_id, CargoID cargo_id)
{
	// One look-up works out all three figures, so this method and the two below give -1 in the
	// same cases.
	return FindTraffic(town_id, cargo_id).produced;
}
int32_t AITown::GetLastMonthTransported(TownID town_id, CargoID cargo_id)
{
	return FindTraffic(town_id, cargo_id).moved;
}
int32_t AITown::GetLastMonthTransportedPercentage(TownID town_id, CargoID cargo_id)
{
	return FindTraffic(town_id, cargo_id).percent;
}

/* ---- Where it is ---- */

TileIndex AITown::GetLocation(TownID town_id)
{
	const Town *t = Town::GetIfValid(town_id);
	return t != nullptr ? t->centre_tile : INVALID_TILE;
}

int32_t AITown::GetDistanceManhattanToTile(TownID town_id, TileIndex tile)
{
	// The town isn't checked here: an unknown one turns into INVALID_TILE, and AIMap answers for
	// both tiles.
	return AIMap::DistanceManhattan(tile, GetLocation(town_id));
}

int32_t AITown::GetDistanceSquareToTile(TownID town_id, TileIndex tile)
{
	return AIMap::DistanceSquare(tile, GetLocation(town_id));
}

bool AITown::IsWithinTownInfluence(TownID town_id, TileIndex tile)
{
	const Town *t = Town::GetIfValid(town_id);
	// Both sides are squares, so no root is needed. With a zone_radius_sq[0] of 100, a tile 6 and
	// 8 tiles away is just inside (36 + 64 = 100), and one 7 and 8 away is outside (113). The tile
	// is checked before its distance is taken.
	return t != nullptr && IsValidTile(tile) && DistanceSquare(tile, t->centre_tile) <= t->zone_radius_sq[0];
}

int32_t AITown::GetAllowedNoise(TownID town_id)
{
	const Town *t = Town::GetIfValid(town_id);
	if (t == nullptr) return -1;
	// Goes below 0 when the limit is exceeded: 3 allowed and 5 reached give -2. A result of -1 can
	// therefore also come from a valid town, and IsValidTown tells the two apart.
	if (_settings_game.economy.station_noise_level) return t->MaxTownNoise() - t->noise_reached;
	// The price follows the size of the whole station pool, not the number of airports near this
	// town.
	_scr_account->Charge(Station::GetPoolSize());
	return static_cast<int32_t>(GetNumAirportsAllowed(t));
}

AITown::RoadLayout AITown::GetRoadLayout(TownID town_id)
{
	const Town *t = Town::GetIfValid(town_id);
	// The cast needs the ROAD_LAYOUT_ constants to keep the same numbers as the values stored in
	// road_layout.
	return t != nullptr ? static_cast<RoadLayout>(t->road_layout) : ROAD_LAYOUT_INVALID;
}

/* ---- Its authority ---- */

bool AITown::HasStatue(TownID town_id)
{
	const Town *t = Town::GetIfValid(town_id);
	// One bit for each company: for company 2, bit 2 decides.
	return t != nullptr && HasBit(t->statue_companies, _current_company);
}

int32_t AITown::GetRoadReworkDuration(TownID town_id)
{
	const Town *t = Town::GetIfValid(town_id);
	return t != nullptr ? t->road_works_months : -1;
}

int32_t AITown::GetExclusiveRightsCompany(TownID town_id)
{
	const Town *t = Town::GetIfValid(town_id);
	// INVALID_COMPANY is turned into -1, so an unknown town and one without exclusive rights look
	// the same.
	return t != nullptr && t->exclusive_company != INVALID_COMPANY ? t->exclusive_company : -1;
}

int32_t AITown::GetExclusiveRightsDuration(TownID town_id)
{
	const Town *t = Town::GetIfValid(town_id);
	return t != nullptr ? t->exclusive_months : -1;
}

AITown::TownRating AITown::GetRating(TownID town_id, int32_t company_id)
{
	const Town *t = Town::GetIfValid(town_id);
	const Company *c = KnownCompany(company_id);
	if (t == nullptr || c == nullptr) return TOWN_RATING_INVALID;
	// Must come before ratings is read, as the entry of a company without this bit is no opinion
	// of the town.
	if (!HasBit(t->rated_companies, c->index)) return TOWN_RATING_NONE;
	// Step 0 is TOWN_RATING_APPALLING (1), step 3 TOWN_RATING_MEDIOCRE (4) and step 7
	// TOWN_RATING_OUTSTANDING (8). The constants between must stay in order and without gaps.
	return static_cast<TownRating>(TOWN_RATING_APPALLING + GetRatingStep(t->ratings[c->index]));
}

bool AITown::IsActionAvailable(TownID town_id, int32_t town_action)
{
	const Town *t = Town::GetIfValid(town_id);
	// The range is checked before HasBit, since a shift by a negative or too large number is
	// undefined. The constants are bit numbers in the mask: TOWN_ACTION_BUILD_STATUE is bit 4.
	return t != nullptr && IsInsideMM(town_action, 0, TOWN_ACTION_END) &&
		   HasBit(GetMaskOfTownActions(nullptr, _current_company, t), town_action);
}

bool AITown::PerformTownAction(TownID town_id, int32_t town_action)
{
	// This covers the town as well as the action, so below it the cast can't meet a negative
	// number and GetLocation has a town to find.
	if (!Require(IsActionAvailable(town_id, town_action))) return false;
	const TownActionToTake action = {town_id, static_cast<uint32_t>(town_action)};
	return DoCommand(GetLocation(town_id), action, CMD_DO_TOWN_ACTION);
}
