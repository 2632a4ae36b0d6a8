/** Subsidies are offered, won, and end. */
#include "cargo/subsidy.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "base/random_func.h"
#include "base/string_func.h"
#include "cargo/cargotype.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "command/news.h"
#include "command/script_event.h"
#include "company/company_base.h"
#include "grid/tile_map.h"
#include "industry/industry.h"
#include "settings/game_settings.h"
#include "station/station.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "window/window_func.h"

// Runs subsidies from offer to end. Once a month `SubsidyMonthlyLoop` counts down the time left,
// ends what has run out, and sometimes offers a random new route. Deliveries go through
// `CheckSubsidised`, which turns a matching offer into a contract for the company that delivers.
// Towns and industries carry role flags as a quick first test, so these must be rebuilt after
// subsidies are destroyed.
SubsidyPool _subsidy_pool("Subsidy");

void InitializeSubsidies() { _subsidy_pool.CleanPool(); }

/* What makes a route worth a subsidy. */
static constexpr uint32_t SUBSIDY_PAX_MIN_POPULATION = 400;
static constexpr uint32_t SUBSIDY_CARGO_MIN_POPULATION = 900;
// About 17 percent. The tests use >=, so a share of 42 still counts as badly served and 43 does
// not.
static constexpr uint8_t SUBSIDY_MAX_PCT_TRANSPORTED = 43; ///< 256ths
// In tiles along both axes added together; exactly 70 is still allowed.
static constexpr unsigned SUBSIDY_MAX_DISTANCE = 70;

static SubsidyRole &GetRole(SourceType type, SourceID place)
{
	// Whatever is not a town is looked up as an industry, so callers must rule out other source
	// types first.
	return type == ST_TOWN ? Town::Get(place)->subsidy_role : Industry::Get(place)->subsidy_role;
}

static void SetRoles(const Subsidy *s)
{
	// Flags are added, not assigned, because a place can be the source of one subsidy and the
	// destination of another. For the same reason one subsidy's end can't simply clear them; that
	// takes a rebuild.
	GetRole(s->src_type, s->src) |= SUBSIDY_ROLE_SOURCE;
	GetRole(s->dst_type, s->dst) |= SUBSIDY_ROLE_DESTINATION;
}

void RebuildSubsidisedSourceAndDestinationCache()
{
	for (Town *t : Town::Iterate()) t->subsidy_role = SUBSIDY_ROLE_NONE;
	for (Industry *i : Industry::Iterate()) i->subsidy_role = SUBSIDY_ROLE_NONE;
	for (const Subsidy *s : Subsidy::Iterate()) SetRoles(s);
}

void DeleteSubsidyWith(SourceType type, SourceID index)
{
	bool is_any_gone = false;
	for (Subsidy *s : Subsidy::Iterate()) {
		const bool begins_here = s->src_type == type && s->src == index;
		const bool ends_here = s->dst_type == type && s->dst == index;
		if (!begins_here && !ends_here) continue;
		s->Destroy();
		is_any_gone = true;
	}
	if (!is_any_gone) return;
	InvalidateWindowData(WCL_SUBSIDIES_LIST, 0);
	// Must come after the loop, so that the roles are derived from the subsidies that remain.
	RebuildSubsidisedSourceAndDestinationCache();
}

/* News. */

/** Sets the kind of name and the number of one end. */
static NewsReference SetPlaceDecodeParam(size_t n, SourceType type, SourceID place)
{
	SetDParam(n, type == ST_TOWN ? TXT_COMMON_NAME_OF_TOWN : TXT_COMMON_NAME_OF_INDUSTRY);
	SetDParam(n + 1, place);
	return {type == ST_TOWN ? NEWS_REF_TOWN : NEWS_REF_INDUSTRY, place};
}

std::pair<NewsReference, NewsReference> SetupSubsidyDecodeParam(const Subsidy *s, bool plural)
{
	const CargoSpec *cs = CargoSpec::Get(s->cargo_type);
	SetDParam(0, plural ? cs->name : cs->name_single);
	const NewsReference source = SetPlaceDecodeParam(1, s->src_type, s->src);
	// Each end takes two parameters: the source 1 and 2, the destination 4 and 5. The news texts
	// rely on these positions.
	const NewsReference destination = SetPlaceDecodeParam(4, s->dst_type, s->dst);
	return {source, destination};
}

void Subsidy::AwardTo(CompanyID company)
{
	this->awarded = company;
	// Replaces what was left of the offer's time, so the contract runs its full length however
	// late it was won.
	this->remaining = SUBSIDY_CONTRACT_MONTHS;

	std::string company_name = GetString(TXT_COMMON_NAME_OF_COMPANY, {company});
	Utf8TrimString(company_name, MAX_LENGTH_COMPANY_NAME_BYTES);

	const auto [source, destination] = SetupSubsidyDecodeParam(this, false);
	// Makes room at the front for the company's name, which moves cargo and places up by one.
	InjectDParam(1);
	SetDParamStr(0, company_name);
	// The multiplier setting is an offset from the first text, so the texts must stand in the
	// catalogue in the order of the setting's values.
	AddNewsItem(TXT_NEWS_SUBSIDY_WON_HALF_MORE + _settings_game.difficulty.subsidy_multiplier, NEWS_SUB_SUBSIDIES,
		source, destination);
	BroadcastScriptEvent({.type = AI_ET_SUBSIDY_AWARDED, .subsidy = this->index});
	InvalidateWindowData(WCL_SUBSIDIES_LIST, 0);
}

/** The time of an offer or a contract is over. */
static void Expire(Subsidy *s)
{
	// An offer that nobody took is news for everybody; the end of a contract is shown just to the
	// company that held it.
	if (!s->IsAwarded() || s->awarded == _local_company) {
		const auto [source, destination] = SetupSubsidyDecodeParam(s, true);
		const StringID text = s->IsAwarded() ? TXT_NEWS_SUBSIDY_ENDED : TXT_NEWS_SUBSIDY_OFFER_EXPIRED;
		AddNewsItem(text, NEWS_SUB_SUBSIDIES, source, destination);
	}
	BroadcastScriptEvent(
		{.type = s->IsAwarded() ? AI_ET_SUBSIDY_EXPIRED : AI_ET_SUBSIDY_OFFER_EXPIRED, .subsidy = s->index});
	// Comes last, since news and event still read the record. The roles are left to the caller,
	// who rebuilds them once for all that expired.
	s->Destroy();
}

/* New offers. */

namespace {

/** A service that could be subsidised. */
struct SubsidyRoute {
	CargoID cargo;
	SourceType src_type;
	SourceID src;
	SourceType dst_type;
	SourceID dst;

	bool IsSubsidised() const
	{
		// The direction counts: a subsidy from one town to another doesn't block an offer for the
		// way back.
		for (const Subsidy *s : Subsidy::Iterate()) {
			if (s->cargo_type == this->cargo && s->src_type == this->src_type && s->src == this->src &&
				s->dst_type == this->dst_type && s->dst == this->dst) {
				return true;
			}
		}
		return false;
	}
};

} // namespace

static std::optional<SubsidyRoute> FindPassengerRoute()
{
	const Town *from = Town::GetRandom();
	if (from == nullptr || from->population < SUBSIDY_PAX_MIN_POPULATION ||
		from->pass_moved_share >= SUBSIDY_MAX_PCT_TRANSPORTED) {
		return {};
	}
	// Needs no test for null, since `from` has shown that there is a town. The same town may be
	// drawn twice, which fails this attempt.
	const Town *to = Town::GetRandom();
	if (to == from || to->population < SUBSIDY_PAX_MIN_POPULATION ||
		DistanceManhattan(from->centre_tile, to->centre_tile) > SUBSIDY_MAX_DISTANCE) {
		return {};
	}
	return SubsidyRoute{CARGO_PASSENGERS, ST_TOWN, from->index, ST_TOWN, to->index};
}

/** Who wants a cargo: a town, or another industry; `from` is where it is made. */
static std::optional<SubsidyRoute> FindDestination(CargoID cargo, const Industry *from)
{
	const TownEffect effect = CargoSpec::Get(cargo)->town_effect;
	// Just these two effects look for a town; other cargos, mail and water among them, need an
	// industry that accepts them.
	if (effect == TE_GOODS || effect == TE_FOOD) {
		const Town *to = Town::GetRandom();
		if (to == nullptr || to->population < SUBSIDY_CARGO_MIN_POPULATION ||
			DistanceManhattan(from->location.tile, to->centre_tile) > SUBSIDY_MAX_DISTANCE) {
			return {};
		}
		return SubsidyRoute{cargo, ST_INDUSTRY, from->index, ST_TOWN, to->index};
	}

	const Industry *to = Industry::GetRandom();
	if (to == nullptr || to == from || std::ranges::find(to->accepted_cargo, cargo) == to->accepted_cargo.end() ||
		DistanceManhattan(from->location.tile, to->location.tile) > SUBSIDY_MAX_DISTANCE) {
		return {};
	}
	return SubsidyRoute{cargo, ST_INDUSTRY, from->index, ST_INDUSTRY, to->index};
}

static std::optional<SubsidyRoute> FindCargoRoute()
{
	const Industry *from = Industry::GetRandom();
	if (from == nullptr) return {};
	// With two outputs each has an even chance. With one, no random number is drawn.
	const size_t output = from->produced_cargo[1] != INVALID_CARGO && HasBit(Random(), 0) ? 1 : 0;

	const CargoID cargo = from->produced_cargo[output];
	// INVALID_CARGO has to be ruled out before the cargo's slot is read. Passengers are left to
	// `FindPassengerRoute`.
	if (from->last_month_production[output] == 0 ||
		from->last_month_transported_share[output] >= SUBSIDY_MAX_PCT_TRANSPORTED || cargo == INVALID_CARGO ||
		CargoSpec::Get(cargo)->town_effect == TE_PASSENGERS) {
		return {};
	}
	return FindDestination(cargo, from);
}

static void Offer(const SubsidyRoute &route)
{
	// The caller must have made sure that the pool has room, as `SubsidyMonthlyLoop` does.
	Subsidy *s = Subsidy::Create();
	s->cargo_type = route.cargo;
	s->src_type = route.src_type;
	s->src = route.src;
	s->dst_type = route.dst_type;
	s->dst = route.dst;
	s->remaining = SUBSIDY_OFFER_MONTHS;
	// A new subsidy can only add roles, so no rebuild is needed.
	SetRoles(s);

	const auto [source, destination] = SetupSubsidyDecodeParam(s, false);
	AddNewsItem(TXT_NEWS_SUBSIDY_OFFERED, NEWS_SUB_SUBSIDIES, source, destination);
	BroadcastScriptEvent({.type = AI_ET_SUBSIDY_OFFER, .subsidy = s->index});
}

/** Looks at random for a service that nobody runs well; true when one was found and offered. */
static bool OfferSomething()
{
	// Most random picks fail one of the conditions, hence the many rounds. Each tries passengers
	// first and then cargo, and the first usable route ends the search.
	constexpr int ATTEMPTS = 1001;
	for (int i = 0; i < ATTEMPTS; i++) {
		for (const auto find_route : {FindPassengerRoute, FindCargoRoute}) {
			const std::optional<SubsidyRoute> route = find_route();
			if (!route || route->IsSubsidised()) continue;
			Offer(*route);
			return true;
		}
	}
	return false;
}

void SubsidyMonthlyLoop()
{
	bool is_changed = false;
	for (Subsidy *s : Subsidy::Iterate()) {
		// A subsidy with 1 month left drops to 0 and ends now; one with 2 stays until the next
		// call.
		if (--s->remaining > 0) continue;
		Expire(s);
		is_changed = true;
	}
	if (is_changed) RebuildSubsidisedSourceAndDestinationCache();

	// Two random bits must both be 0, a chance of one in four. Expired subsidies are already gone
	// here, so their places in the pool can be used again.
	const bool is_time_for_offer = Subsidy::CanAllocateItem() && GB(Random(), 14, 2) == 0;
	if (is_time_for_offer && OfferSomething()) is_changed = true;
	if (is_changed) InvalidateWindowData(WCL_SUBSIDIES_LIST, 0);
}

/* Deliveries. */

/** The towns with houses near a station to which some subsidy leads. */
static std::vector<TownID> GetSubsidisedTownsNear(const Station *st)
{
	std::vector<TownID> towns;
	if (st->rect.IsEmpty()) return towns;

	const Rect area = st->GetCatchmentRect();
	for (int y = area.top; y <= area.bottom; y++) {
		for (int x = area.left; x <= area.right; x++) {
			const TileIndex tile = TileXY(x, y);
			if (!IsTileType(tile, MP_HOUSE)) continue;
			const TownID town = GetTownIndex(tile);
			// Skips towns that no subsidy leads to, which keeps the list short; the next line
			// enters a town once, however many of its houses are in the area.
			if ((Town::Get(town)->subsidy_role & SUBSIDY_ROLE_DESTINATION) == 0) continue;
			if (std::ranges::find(towns, town) == towns.end()) towns.push_back(town);
		}
	}
	return towns;
}

static bool IsIndustryNear(const Station *st, IndustryID industry)
{
	return std::ranges::find(st->industries_near, industry, &Industry::index) != st->industries_near.end();
}

bool CheckSubsidised(CargoID cargo, CompanyID company, SourceType src_type, SourceID src, const Station *st)
{
	if (src == INVALID_SOURCE || (src_type != ST_INDUSTRY && src_type != ST_TOWN)) return false;
	// Settles most deliveries without a walk through the subsidies. It relies on the roles being
	// current: a source without its flag would earn nothing extra.
	if ((GetRole(src_type, src) & SUBSIDY_ROLE_SOURCE) == 0) return false;

	// The scan of the station's surroundings is costly, so it waits until a subsidy to a town
	// matches, and its result serves the rest of the loop.
	std::optional<std::vector<TownID>> towns_near;
	bool is_subsidised = false;
	for (Subsidy *s : Subsidy::Iterate()) {
		if (s->cargo_type != cargo || s->src_type != src_type || s->src != src) continue;
		// A contract held by another company doesn't count, while an open offer passes and is won
		// below.
		if (s->IsAwarded() && s->awarded != company) continue;

		if (s->dst_type == ST_TOWN) {
			if (!towns_near) towns_near = GetSubsidisedTownsNear(st);
			if (std::ranges::find(*towns_near, s->dst) == towns_near->end()) continue;
		} else if (!IsIndustryNear(st, s->dst)) {
			continue;
		}
		if (!s->IsAwarded()) s->AwardTo(company);
		// The loop goes on, because one delivery can win several offers, such as those from the
		// same source to two towns near the station.
		is_subsidised = true;
	}
	return is_subsidised;
}
