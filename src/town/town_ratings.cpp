/**
 * What towns think of companies.
 *
 * Invariant: while a command is tested, changes are noted in a table beside the towns, and asked there first. So one
 * step of a test sees what the steps before it would have cost, and no town changes.
 */
#include <algorithm>
#include <cmath>
#include <vector>

#include "base/bitmath_func.h"
#include "base/math_func.h"
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_type.h"
#include "company/cheat.h"
#include "company/company_base.h"
#include "settings/game_settings.h"
#include "station/station.h"
#include "town/town.h"
#include "town/town_func.h"
#include "town/town_growth.h"
#include "window/window_func.h"

namespace {

/** What the acting company's rating would be. */
struct TestedRating {
	const Town *town;
	int rating;
};
std::vector<TestedRating> _town_test_ratings;
int _town_rating_test; ///< how many tests are open, one inside the other

TestedRating *FindTestedRating(const Town *t)
{
	if (_town_rating_test == 0) return nullptr;
	const auto it = std::ranges::find(_town_test_ratings, t, &TestedRating::town);
	return it == _town_test_ratings.end() ? nullptr : &*it;
}

int GetRating(const Town *t)
{
	const TestedRating *tested = FindTestedRating(t);
	return tested != nullptr ? tested->rating : t->ratings[_current_company];
}

void SetRating(Town *t, int rating)
{
	if (_town_rating_test == 0) {
		SetBit(t->rated_companies, _current_company);
		t->ratings[_current_company] = rating;
		SetWindowDirty(WCL_TOWN_AUTHORITY, t->index);
	} else if (TestedRating *tested = FindTestedRating(t); tested != nullptr) {
		tested->rating = rating;
	} else {
		_town_test_ratings.push_back({t, rating});
	}
}

} // namespace

void SetTownRatingTestMode(bool mode)
{
	if (mode && _town_rating_test == 0) _town_test_ratings.clear();
	_town_rating_test += mode ? 1 : -1;
}

void ChangeTownRating(Town *t, int add, int bound, DoCommandFlag flags)
{
	if (t == nullptr || (flags & DCF_NO_TOWN_RATING_CHANGE) != 0) return;
	if (!Company::IsValidID(_current_company) || (add < 0 && _cheats.remove_anything.value)) return;

	/* A rating that is beyond the bound already stays there. */
	const int rating = GetRating(t);
	SetRating(
		t, add < 0 ? std::min(rating, std::max(rating + add, bound)) : std::max(rating, std::min(rating + add, bound)));
}

CommandCost CheckTownRating(DoCommandFlag flags, const Town *t, int needed)
{
	if (t == nullptr || !Company::IsValidID(_current_company)) return CommandCost();
	if (_cheats.remove_anything.value || (flags & DCF_NO_TOWN_RATING_TEST) != 0) return CommandCost();
	return GetRating(t) >= needed ? CommandCost() : CommandCost(TXT_ERROR_TOWN_REFUSES, {t->index});
}

CommandCost CheckforTownRating(DoCommandFlag flags, Town *t, TownRatingCheckType type)
{
	/* By the tolerance of the councils. */
	static constexpr int16_t needed_rating[3][TOWN_RATING_CHECK_TYPE_END] = {{16, 144}, {64, 208}, {112, 400}};
	return CheckTownRating(flags, t, needed_rating[_settings_game.difficulty.town_council_tolerance][type]);
}

CommandCost CheckIfAuthorityAllowsNewStation(TileIndex tile, DoCommandFlag flags)
{
	constexpr int WORST_RATING_FOR_STATION = -199;

	if (!Company::IsValidID(_current_company) || (flags & DCF_NO_TOWN_RATING_TEST) != 0) return CommandCost();
	const Town *t = ClosestTownFromTile(tile, _settings_game.economy.dist_local_authority);
	if (t == nullptr || GetRating(t) >= WORST_RATING_FOR_STATION) return CommandCost();
	return CommandCost(TXT_ERROR_TOWN_REFUSES, {t->index});
}

/** Whether a vehicle has come to load or unload in the last four months. */
static bool IsServed(const Station *st)
{
	constexpr uint8_t RECENTLY = 20; // rating periods
	return std::min(st->time_since_load, st->time_since_unload) <= RECENTLY;
}

StationsInRows::StationsInRows()
{
	this->stations.reserve(BaseStation::GetNumItems());
	for (const Station *st : Station::Iterate()) this->stations.push_back(st);
	std::ranges::sort(this->stations, {}, &Station::sign_tile);
}

std::span<const Station *const> StationsInRows::FindNear(TileIndex tile, unsigned rows) const
{
	const unsigned y = TileY(tile);
	const TileIndex begin = TileXY(0, y - std::min(y, rows));
	const TileIndex last = TileXY(MapMaxX(), std::min(y + rows, MapMaxY()));
	return {std::ranges::lower_bound(this->stations, begin, {}, &Station::sign_tile),
		std::ranges::upper_bound(this->stations, last, {}, &Station::sign_tile)};
}

unsigned UpdateTownRatings(Town *t, const StationsInRows &stations)
{
	constexpr int FORGOTTEN_BY_TIME = 5;
	constexpr int BEST_RATING_BY_TIME = 200;
	constexpr int RATING_FOR_SERVICE = 12;
	constexpr int RATING_FOR_NEGLECT = -15;

	for (const Company *c : Company::Iterate()) {
		int16_t &rating = t->ratings[c->index];
		if (rating < BEST_RATING_BY_TIME) rating = std::min(rating + FORGOTTEN_BY_TIME, BEST_RATING_BY_TIME);
	}

	/* Sums up first: only the result has to stay within the limits. */
	std::array<int, MAX_COMPANIES> ratings;
	std::ranges::copy(t->ratings, ratings.begin());
	unsigned served_stations = 0;
	const auto radius = static_cast<unsigned>(std::ceil(std::sqrt(t->zone_radius_sq[0])));
	const unsigned first_column = TileX(t->centre_tile) - radius; // below 0 it wraps round, as do the differences
	for (const Station *st : stations.FindNear(t->centre_tile, radius)) {
		if (TileX(st->sign_tile) - first_column > 2 * radius) continue; // most of these rows
		if (DistanceSquare(st->sign_tile, t->centre_tile) > t->zone_radius_sq[0]) continue;
		const bool served = IsServed(st);
		served_stations += served;
		if (Company::IsValidID(st->owner)) ratings[st->owner] += served ? RATING_FOR_SERVICE : RATING_FOR_NEGLECT;
	}
	std::ranges::transform(
		ratings, t->ratings.begin(), [](int rating) { return Clamp(rating, RATING_MINIMUM, RATING_MAXIMUM); });
	return served_stations;
}
