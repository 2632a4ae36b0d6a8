/**
 * Towns of old savegames, and the names of stations, which belong to them.
 */
#include "catalogue/texts/station.h"
#include "catalogue/texts/townname.h"
#include "company/company_base.h"
#include "grid/map.h"
#include "saveload/convert.h"
#include "saveload/old_names.h"
#include "settings/game_settings.h"
#include "station/station.h"
#include "text/names.h"
#include "town/town.h"

/** A town that a player had named would now get a name of the game's own kind, should he take his back. */
void NameTown(Town *t, const SavegameVersion &from)
{
	const unsigned generator = _settings_game.game_creation.town_name;
	const bool is_built_in = generator < TOWN_NAME_GENERATORS; // the others belong to add-ons
	const StringID generated = TXT_TOWNNAME_GENERATED + (is_built_in ? generator : 0);
	if (TakeOldName(t->custom_name, t->name_style, generated, from)) t->name_grfid = 0;
}

void NameStation(Station *st, const SavegameVersion &from)
{
	TakeOldName(st->custom_name, st->default_name, TXT_STATION_DEFAULT_NAME_NUMBERED, from);
}

/** Companies that ended kept theirs, and the first versions meant something else by them. */
void EndExclusiveRights(Town *t, const SavegameVersion &from)
{
	const bool is_real = !from.IsOlderThan(4, 1) && Company::IsValidID(t->exclusive_company);
	if (is_real) return;
	t->exclusive_company = INVALID_COMPANY;
	t->exclusive_months = 0; // else nobody would be served until they are over
}

void ChooseLargerTown(Town *t)
{
	const uint8_t one_in = _settings_game.economy.larger_towns;
	if (one_in != 0 && t->index % one_in == 0) t->is_city = true;
}

/** There were eight companies. */
void WidenRatings(Town *t)
{
	constexpr int OLD_COMPANIES = 8;
	t->rated_companies = WidenCompanyMask(t->rated_companies);
	std::fill(t->ratings.begin() + OLD_COMPANIES, t->ratings.end(), RATING_INITIAL);
}

/** Each town's own layout in a game with random ones followed from its place, in another way than today. */
static TownLayout GetOldRandomLayout(TileIndex centre)
{
	constexpr TownLayout LAYOUTS[] = {
		TL_BETTER_ROADS, TL_ORIGINAL, TL_BETTER_ROADS, TL_2X2_GRID, TL_3X3_GRID, TL_ORIGINAL};
	const unsigned x = TileX(centre);
	const unsigned y = TileY(centre);
	return LAYOUTS[(((x >> 6) ^ (x >> 4) ^ (y >> 4)) - (y >> 6)) % std::size(LAYOUTS)];
}

/** The layout of all towns had one value more, the first: they build no roads. Before there was a choice, they did. */
void ConvertTownLayouts(const SavegameVersion &from)
{
	EconomySettings &economy = _settings_game.economy;
	if (from.IsOlderThan(59)) economy.town_layout = TL_ORIGINAL + 1;
	economy.allow_town_roads = economy.town_layout != 0;
	economy.town_layout = economy.allow_town_roads ? economy.town_layout - 1 : TL_BETTER_ROADS;

	for (Town *t : Town::Iterate()) {
		const TownLayout layout = static_cast<TownLayout>(economy.town_layout);
		t->road_layout = layout == TL_RANDOM ? GetOldRandomLayout(t->centre_tile) : layout;
	}
}
