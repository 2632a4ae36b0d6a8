/**
 * What companies can pay towns for: campaigns, road works, statues, new buildings, rights, and a better opinion.
 */
#include <algorithm>

#include "base/bitmath_func.h"
#include "base/random_func.h"
#include "base/string_func.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "command/news.h"
#include "command/rename.h"
#include "company/company_base.h"
#include "company/economy.h"
#include "grid/slope_func.h"
#include "map/bridge_map.h"
#include "map/unmovable_map.h"
#include "settings/game_settings.h"
#include "station/station.h"
#include "station/station_func.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "town/town_cmd.h"
#include "viewport/viewport_func.h"
#include "window/error.h"
#include "window/window_func.h"

namespace {

/** 256ths of BPR_TOWN_ACTION. */
constexpr uint8_t _town_action_costs[TOWN_ACTION_END] = {2, 4, 9, 35, 48, 53, 117, 175};

/** For the first actions, by their number. */
struct Campaign {
	uint8_t rating; ///< that stations gain
	uint8_t radius; ///< tiles around the town's centre
};
// TakeAction uses the action's number as the index, so the rows must keep the order of the first
// three TownActions.
constexpr Campaign _campaigns[] = {{64, 10}, {112, 15}, {160, 20}};

void TownActionRoadRebuild(Town *t)
{
	constexpr uint8_t MONTHS = 6;
	// Paying again during the works starts the six months anew and doesn't add to them.
	// TownsMonthlyLoop counts them down.
	t->road_works_months = MONTHS;

	std::string name = GetString(TXT_COMMON_NAME_OF_COMPANY, {_current_company});
	Utf8TrimString(name, MAX_NAME_LENGTH + 1);
	SetDParam(0, t->index);
	SetDParamStr(1, name);
	AddNewsItem(TXT_NEWS_ROAD_WORKS, NEWS_SUB_GENERAL, {NEWS_REF_TOWN, t->index});
}

/** Whether nobody but the town minds when a statue takes this place. */
bool IsPlaceForStatue(TileIndex tile)
{
	const TileType type = GetTileType(tile);
	if (type != MP_CLEAR && type != MP_HOUSE && type != MP_TREES) return false;
	if (IsBridgeAbove(tile) || IsSteepSlope(GetTileSlope(tile))) return false;
	// With no company acting, the town's opinion neither forbids the clearing nor suffers from it,
	// because the rating functions return early without a valid company.
	const ActAs nobody(OWNER_NONE);
	return DoCommand(tile, {}, DCF_NONE, CMD_LANDSCAPE_CLEAR).Succeeded();
}

CommandCost TownActionBuildStatue(Town *t, DoCommandFlag flags)
{
	constexpr unsigned SEARCHED_SQUARE = 9;
	TileIndex tile = t->centre_tile;
	// On success the search leaves the place it found in `tile`. It also runs when the command is
	// only tested, so a lack of space is reported before anything is paid.
	if (!CircularTileSearch(&tile, SEARCHED_SQUARE, IsPlaceForStatue))
		return CommandCost(TXT_ERROR_NO_PLACE_FOR_STATUE);

	if (flags & DCF_EXECUTE) {
		{
			// This has to end with its block: MakeStatue and the bit below need the paying company
			// in _current_company, not OWNER_NONE.
			const ActAs nobody(OWNER_NONE);
			DoCommand(tile, {}, DCF_EXECUTE, CMD_LANDSCAPE_CLEAR);
		}
		MakeStatue(tile, _current_company, t->index);
		// From now on IsActionOffered refuses this company a second statue in the town.
		SetBit(t->statue_companies, _current_company);
		MarkTileDirtyByTile(tile);
	}
	return CommandCost();
}

void TownActionFundBuildings(Town *t)
{
	constexpr uint8_t MONTHS = 3;
	// GetGrowthInterval uses up one of these each month and picks the faster row of its table
	// meanwhile. GetTownRadiusGroup also counts tiles close to the centre as the innermost zone
	// for as long.
	t->funding_months = MONTHS;
	// The town's next turn brings this to 0 and the one after it builds. Setting the flag as well
	// spares a town that stood still the wait for the monthly update.
	t->growth_countdown = 1;
	t->flags |= TOWN_IS_GROWING;
}

void TownActionBuyRights(Town *t)
{
	constexpr uint8_t MONTHS = 12;
	constexpr Campaign NEWS_OF_IT = {130, 17};
	t->exclusive_months = MONTHS;
	// Whoever pays last holds the rights, even if another company's months haven't run out.
	// TownsMonthlyLoop takes the company out again when the months reach 0.
	t->exclusive_company = _current_company;
	ModifyStationRatingAround(t->centre_tile, _current_company, NEWS_OF_IT.rating, NEWS_OF_IT.radius);
}

/** The press has heard of a bribe. */
void PunishBriber(Town *t)
{
	constexpr int8_t BAN_MONTHS = 6;
	constexpr int16_t BEST_RATING_OF_BRIBER = -50;

	// GetMaskOfTownActions offers the company nothing in this town until the months are over.
	t->ban_months[_current_company] = BAN_MONTHS;
	for (Station *st : Station::Iterate()) {
		if (st->town != t || st->owner != _current_company) continue;
		for (GoodsEntry &goods : st->goods) goods.rating = 0;
	}
	// Only the player of the bribing company gets the message. The changes to the game stay
	// outside this condition, so that they are the same for everybody.
	if (_local_company == _current_company) {
		ShowErrorMessage(TXT_ERROR_BRIBE_FAILED, TXT_ERROR_BRIBE_DISCOVERED, 0, 0);
	}
	// A rating that is already worse stays: 300 becomes -50, but -120 remains -120.
	t->ratings[_current_company] = std::min(t->ratings[_current_company], BEST_RATING_OF_BRIBER);
}

void TownActionBribe(Town *t)
{
	constexpr int RATING_GAIN = 200;
	// About one bribe in 14 is discovered. The dice are thrown only on execution, since TakeAction
	// isn't called in a test.
	if (Chance16(1, 14)) {
		PunishBriber(t);
	} else {
		ChangeTownRating(t, RATING_GAIN, RATING_FOR_BRIBE, DCF_EXECUTE);
	}
}

void TakeAction(Town *t, unsigned action)
{
	// The statue falls to the default case, because CmdDoTownAction has built it before.
	switch (action) {
		case TOWN_ACTION_ADVERTISE_SMALL:
		case TOWN_ACTION_ADVERTISE_MEDIUM:
		case TOWN_ACTION_ADVERTISE_LARGE: {
			const Campaign &campaign = _campaigns[action];
			ModifyStationRatingAround(t->centre_tile, _current_company, campaign.rating, campaign.radius);
			break;
		}
		case TOWN_ACTION_ROAD_REBUILD: TownActionRoadRebuild(t); break;
		case TOWN_ACTION_FUND_BUILDINGS: TownActionFundBuildings(t); break;
		case TOWN_ACTION_BUY_RIGHTS: TownActionBuyRights(t); break;
		case TOWN_ACTION_BRIBE: TownActionBribe(t); break;
		default: break;
	}
}

/** Whether an action makes sense, whatever it costs. */
bool IsActionOffered(unsigned action, CompanyID company, const Town *t)
{
	switch (action) {
		case TOWN_ACTION_BUILD_STATUE: return !HasBit(t->statue_companies, company);
		case TOWN_ACTION_BUY_RIGHTS: return _settings_game.economy.exclusive_rights;
		// At RATING_FOR_BRIBE or above there is nothing to gain, as ChangeTownRating wouldn't
		// raise the rating beyond that bound.
		case TOWN_ACTION_BRIBE: return _settings_game.economy.bribe && t->ratings[company] < RATING_FOR_BRIBE;
		default: return true;
	}
}

} // namespace

// Multiplies before it shifts, so that the fraction isn't lost early: with a base price of
// 1,000,000 the road works cost 35,000,000 >> 8 = 136,718.
Money GetTownActionCost(unsigned action) { return _price[BPR_TOWN_ACTION] * _town_action_costs[action] >> 8; }

unsigned GetMaskOfTownActions(int *count, CompanyID company, const Town *t)
{
	constexpr int STATIONS_AS_CREDIT = 200; // what a company may spend beyond its money

	unsigned mask = 0;
	const Company *c = Company::GetIfValid(company);
	// The check for null comes first, so that ban_months is never indexed with a company that
	// doesn't exist. A ban counts only while the setting allows bribes.
	const bool banned = c == nullptr || (_settings_game.economy.bribe && t->ban_months[company] != 0);
	for (unsigned action = 0; action < TOWN_ACTION_END && !banned; action++) {
		const Money available = c->money + _price[BPR_STATION_VALUE] * STATIONS_AS_CREDIT;
		if (IsActionOffered(action, company, t) && GetTownActionCost(action) <= available) SetBit(mask, action);
	}
	if (count != nullptr) *count = static_cast<int>(CountBits(mask));
	return mask;
}

CommandCost CmdDoTownAction(TileIndex, DoCommandFlag flags, const TownActionToTake &wish)
{
	Town *t = Town::GetIfValid(wish.town);
	if (t == nullptr) return CMD_ERROR;
	// This one test covers a missing company, a ban, an action that makes no sense now and a lack
	// of money.
	if (!HasBit(GetMaskOfTownActions(nullptr, _current_company, t), wish.action)) return CMD_ERROR;

	if (wish.action == TOWN_ACTION_BUILD_STATUE) {
		// Unlike the other actions a statue can still fail here, so it is tried in the test run,
		// too, and an error returns before any cost does.
		const CommandCost built = TownActionBuildStatue(t, flags);
		if (built.Failed()) return built;
	}
	if (flags & DCF_EXECUTE) {
		TakeAction(t, wish.action);
		SetWindowDirty(WCL_TOWN_AUTHORITY, t->index);
	}
	// The price is the same in test and execution. What it costs to clear the statue's place isn't
	// added.
	return CommandCost(EXPENSES_OTHER, GetTownActionCost(wish.action));
}
