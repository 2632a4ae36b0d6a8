/**
 * Founding towns by command, and renaming them.
 */
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "command/news.h"
#include "command/rename.h"
#include "company/economy.h"
#include "gfx/gfx_func.h"
#include "road/road_func.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "station/station_func.h"
#include "text/strings_func.h"
#include "town/found_town.h"
#include "town/town.h"
#include "town/town_cmd.h"
#include "town/townname.h"
#include "window/window_func.h"

namespace {

/**
 * Until the end of the block a town grows as in a new world, and roads of others have no town near them, since it may
 * be the new one.
 */
class FoundingOfTown {
public:
	// While the flag is set, houses may be finished as soon as they are built, and historical ones
	// are allowed outside the editor too.
	FoundingOfTown()
	{
		_generating_world = true;
		UpdateNearestTownForRoadTiles(true);
	}
	// Runs on every way out of the block. It sets the flag to false and not to its former value,
	// so two of these objects must not be nested.
	~FoundingOfTown()
	{
		UpdateNearestTownForRoadTiles(false);
		_generating_world = false;
	}
	// The destructor of a copy would end the state while the first object still needs it.
	FoundingOfTown(const FoundingOfTown &) = delete;
	FoundingOfTown &operator=(const FoundingOfTown &) = delete;
};

/** What a player may found depends on the settings. */
bool MayPlayersFound(const TownToFound &wish)
{
	// The order counts: the values are compared with the number in the setting, and any number but
	// 0 and 1 allows every layout.
	enum { FORBIDDEN, WITH_LAYOUT_OF_GAME, WITH_ANY_LAYOUT };
	if (_game_mode == GM_EDITOR) return true;
	if (wish.size == TS_LARGE || wish.at_random_place) return false;
	switch (_settings_game.economy.found_town) {
		case FORBIDDEN: return false;
		case WITH_LAYOUT_OF_GAME: return wish.layout == _settings_game.economy.town_layout;
		default: return true;
	}
}

CommandCost CheckTownName(const TownToFound &wish)
{
	// A name of the player's own is compared with the custom names; without one, it is the name
	// drawn from the seed that must be free.
	if (!wish.name.empty()) return CheckNewName<Town>(wish.name, &Town::custom_name);
	const TownNameParams params = TownNameParams::FromSetting(_settings_game.game_creation.town_name);
	return VerifyTownName(wish.name_seed, params) ? CommandCost() : NameNotUnique();
}

Money GetFoundingCost(const TownToFound &wish)
{
	static constexpr uint8_t price_mult[2][TS_END] = {
		{15, 25, 40, 25}, // small, medium, large, random
		{20, 35, 55, 35}, // cities
	};
	// A medium city costs 35 times the base price, a medium town 25 times.
	return _price[BPR_TOWN_FOUND] * price_mult[wish.is_city][wish.size];
}

Town *Found(TileIndex tile, const TownToFound &wish)
{
	constexpr unsigned TRIES = 20;
	// Needs a name: a temporary object would end the state before the town grows.
	const FoundingOfTown founding;
	NewTown plan = {
		.name_seed = wish.name_seed, .size = wish.size, .is_city = wish.is_city, .layout = wish.layout, .manual = true};
	if (!wish.at_random_place) return DoCreateTown(tile, plan);

	plan.manual = false;
	Town *t = CreateRandomTown(TRIES, plan);
	// The tile of the command says nothing about a random place, so the index tells which town it
	// became.
	if (t != nullptr) _new_town_id = t->index;
	return t;
}

void TellOfNewTown(const Town *t)
{
	SetDParamStr(0, GetString(TXT_COMMON_NAME_OF_COMPANY, {_current_company}));
	SetDParam(1, t->index);
	AddNewsItem(TXT_NEWS_TOWN_FOUNDED, NEWS_SUB_INDUSTRY_OPEN, {NEWS_REF_TILE, t->centre_tile});
}

} // namespace

bool FoundManyTowns(TownLayout layout)
{
	// The towns are generated before this object is destroyed, although the call stands in the
	// return statement.
	const FoundingOfTown founding;
	return GenerateTowns(layout);
}

CommandCost CmdFoundTown(TileIndex tile, DoCommandFlag flags, const TownToFound &wish)
{
	if (!MayPlayersFound(wish)) return CMD_ERROR;
	const CommandCost named = CheckTownName(wish);
	if (named.Failed()) return named;
	if (!Town::CanAllocateItem()) return CommandCost(TXT_ERROR_TOO_MANY_TOWNS);
	// For a random place CreateRandomTown does this check at each try.
	if (!wish.at_random_place) {
		const CommandCost place = TownCanBePlacedHere(tile);
		if (place.Failed()) return place;
	}

	const Money cost = GetFoundingCost(wish);
	if (flags & DCF_EXECUTE) {
		// Without enough money no town is founded: the sum needed is left in
		// _additional_cash_required, and the command returns no cost.
		if (cost > GetAvailableMoneyForCommand()) {
			_additional_cash_required = cost;
			return CommandCost(EXPENSES_OTHER);
		}
		Town *t = Found(tile, wish);
		// Happens just for a random place, when all tries have failed.
		if (t == nullptr) return CommandCost(TXT_ERROR_NO_SPACE_FOR_TOWN);
		if (!wish.name.empty()) {
			t->custom_name = wish.name;
			t->UpdateVirtCoord();
		}
		if (_game_mode != GM_EDITOR) TellOfNewTown(t);
	}
	return CommandCost(EXPENSES_OTHER, cost);
}

CommandCost CmdRenameTown(TileIndex, DoCommandFlag flags, const NewName &wish)
{
	Town *t = Town::GetIfValid(wish.thing);
	if (t == nullptr) return CMD_ERROR;
	const CommandCost allowed = CheckNewName<Town>(wish.name, &Town::custom_name);
	if (allowed.Failed()) return allowed;

	if (flags & DCF_EXECUTE) {
		// The name must be set first, so that the updates below work with the new one.
		t->custom_name = wish.name;
		t->UpdateVirtCoord();
		InvalidateWindowData(WCL_TOWN_DIRECTORY, 0, TDM_ORDER);
		/* Many names tell the town's. */
		UpdateAllStationVirtCoords();
		InvalidateWindowClassesData(WCL_STATION_LIST, LIST_SORT);
		InvalidateWindowData(WCL_INDUSTRY_DIRECTORY, 0, LIST_SORT);
		MarkWholeScreenDirty();
	}
	return CommandCost();
}
