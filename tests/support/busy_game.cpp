/*
 * Generates a world from fixed seeds and lets companies build in it. Static Business objects enter
 * themselves in a list sorted by name; the constructor has every company do each of them as often
 * as its at_start says, and Run takes one kind in turn each month. All requests end in DoBusiness
 * for one company, which acts in its name, provides money and rights, and tries until the business
 * succeeds or the tries run out. Each business draws from dice of its own, seeded from its name.
 */
#include "support/busy_game.h"

#include <algorithm>
#include <stdexcept>
#include <string_view>

#include "base/date_func.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "company/company_func.h"
#include "network/tick.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "support/busy/business.h"
#include "support/fresh_game.h"
#include "vehicle/disaster/disaster.h"
#include "vehicle/vehicle.h"
#include "window/window_system.h"
#include "worldgen/genworld.h"

namespace {

constexpr uint32_t SEED = 1910;
constexpr uint16_t DAYS_TO_DISASTER = 50; ///< nobody waits for years

// A static inside a function exists from the first call on. Business objects in other sources are
// constructed before main in no fixed order, so a plain global might not exist yet when they need
// it.
std::vector<const Business *> &Known()
{
	static std::vector<const Business *> all;
	return all;
}

/** The same for a name, whatever others there are. */
uint32_t SeedOf(std::string_view name)
{
	uint32_t seed = SEED;
	// For "a" this gives 1910 * 31 + 97 = 59307. Overflow wraps, and the cast makes the result the
	// same whether char is signed or not.
	for (char c : name) seed = seed * 31 + static_cast<uint8_t>(c);
	return seed;
}

/** Nobody goes bankrupt, whatever the things cost. */
void FillPurse()
{
	constexpr uint32_t GIFT = 1'000'000'000;
	if (Company::Get(_current_company)->money < GIFT) Do(CMD_MONEY_CHEAT, 0, CheatedMoney{GIFT});
}

/** The acting company may build all rails and roads, whatever vehicles are for sale; loading a game forgets it. */
class AllWaysAllowed {
public:
	// Takes the company from _current_company, so ActAs must come first. The company member must
	// stay declared before the other two, which are read through it.
	AllWaysAllowed() : company(Company::Get(_current_company)), rails(company->rail_types), roads(company->road_types)
	{
		this->company->rail_types = 1 << RAILTYPE_RAIL | 1 << RAILTYPE_ELECTRIC | 1 << RAILTYPE_MONORAIL;
		this->company->road_types = ROADTYPES_ALL;
	}
	~AllWaysAllowed()
	{
		this->company->rail_types = this->rails;
		this->company->road_types = this->roads;
	}
	// A copy would write the saved rights back a second time.
	AllWaysAllowed(const AllWaysAllowed &) = delete;
	AllWaysAllowed &operator=(const AllWaysAllowed &) = delete;

private:
	Company *company;
	RailTypes rails;
	RoadTypes roads;
};

} // namespace

Business::Business(const char *name, int at_start, Act *act) : name(name), at_start(at_start), act(act)
{
	/* Sources are linked in any order. */
	const auto is_before = [](const Business *a, const Business *b) { return std::string_view(a->name) < b->name; };
	// Compares the text of the names, not their pointers. The sorted order decides who builds
	// first and whose turn it is in Run, so it must not depend on linking.
	Known().insert(std::upper_bound(Known().begin(), Known().end(), this, is_before), this);
}

const std::vector<const Business *> &Business::All() { return Known(); }

BusyGame::BusyGame(const Options &options)
{
	if (!PrepareToMakeWorlds()) throw std::runtime_error("The game's pictures are missing: build it first.");
	_game_mode = GM_NORMAL;
	_settings_newgame.game_creation.generation_seed = SEED;
	_interactive_random.SetSeed(SEED); // decides when rivals begin
	_settings_newgame.difficulty.disasters = 1;
	_settings_newgame.construction.raw_industry_construction = 1;
	_settings_newgame.economy.multiple_industry_per_town = true;
	GenerateWorld(GW_NEWGAME, options.map_side, options.map_side, true);

	while (Company::GetNumItems() < static_cast<size_t>(options.companies)) DoStartupNewCompany(false);
	for (const Business *business : Business::All()) {
		this->dice[business].SetSeed(SeedOf(business->name));
		// CountDone looks up with at(), which throws for a missing key, so even a business that
		// never succeeds needs its zero.
		this->done[business] = 0;
		for (int i = 0; i < business->at_start; i++) this->DoBusiness(business);
	}
}

/** Whether this tick is the first of a month. */
static bool IsNewMonth() { return _date_fract == 0 && ConvertDateToYMD(_date).day == 1; }

void BusyGame::Run(int ticks)
{
	for (int i = 0; i < ticks; i++) {
		StateGameLoop();
		_disaster_delay = std::min(_disaster_delay, DAYS_TO_DISASTER);
		if (!IsNewMonth()) continue;
		const std::vector<const Business *> &all = Business::All();
		// The counter is a member, so the round goes on where the last Run stopped, even when
		// ticks are played one by one.
		this->DoBusiness(all[this->next_business++ % all.size()]);
	}
}

/** Of which there must be one. */
static const Business *FindBusiness(std::string_view name)
{
	return *std::ranges::find(Business::All(), name, &Business::name);
}

void BusyGame::GrowUntil(Year year)
{
	const Business *fleets = FindBusiness("fleets");
	while (_cur_year < year) {
		StateGameLoop();
		if (!IsNewMonth()) continue;
		FreeClosedWindows(); // old news; nobody draws here
		this->DoBusiness(fleets);
	}
}

static size_t CountVehicles()
{
	size_t count = 0;
	// Only primary vehicles count, so a train is one, however many wagons it has.
	for (const Vehicle *v : Vehicle::Iterate()) count += v->IsPrimaryVehicle();
	return count;
}

void BusyGame::OpenLinesFor(size_t vehicles)
{
	static constexpr std::string_view LINES[] = {
		"lorries", "main lines", "lorries", "airlines", "freighters", "lorries", "trains", "ferries"};
	// Each pass is a full round for all companies, so the total may end above what was asked. A
	// round that takes the count from 40 to 52 leads to another; one that leaves it at 52 ends in
	// the exception.
	for (size_t before = 0, now = CountVehicles(); now < vehicles; before = now, now = CountVehicles()) {
		if (now == before) throw std::runtime_error("There is no room for more lines.");
		for (std::string_view line : LINES) this->DoBusiness(FindBusiness(line));
	}
}

/** Every company does it once. */
void BusyGame::DoBusiness(const Business *business)
{
	for (const Company *c : Company::Iterate()) this->DoBusiness(c->index, business);
}

bool BusyGame::DoBusiness(CompanyID company, const Business *business)
{
	constexpr int TRIES = 50;
	// The order matters: FillPurse and AllWaysAllowed both work on the company that ActAs has made
	// current. Destruction runs backwards, so the rights are restored before the former company
	// acts again.
	const ActAs same_as_before(company);
	FillPurse();
	const AllWaysAllowed rights;
	for (int i = 0; i < TRIES; i++) {
		// A failed try has moved the dice on, so the next one draws other places and models.
		if (!business->act(this->dice[business])) continue;
		this->done[business]++;
		return true;
	}
	return false;
}

bool BusyGame::DoBusiness(CompanyID company, std::string_view name)
{
	return this->DoBusiness(company, FindBusiness(name));
}
