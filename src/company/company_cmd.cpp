/**
 * Companies come, are offered for sale, and go.
 *
 * Every instance of a network game founds the same company: the draws from the game's generator keep their number and
 * order.
 */
#include <algorithm>

#include "base/bitmath_func.h"
#include "base/date_func.h"
#include "base/random_func.h"
#include "catalogue/sounds.h"
#include "catalogue/texts/company.h"
#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "command/news.h"
#include "command/outside.h"
#include "command/script_event.h"
#include "command/setting_cmd.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "company/company_func.h"
#include "company/company_news.h"
#include "company/graph_legend.h"
#include "company/manager_face.h"
#include "company/new_company.h"
#include "company/players.h"
#include "gfx/gfx_func.h"
#include "rail/rail.h"
#include "road/road_func.h"
#include "settings/client_settings.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "sound/sound_func.h"
#include "vehicle/engine.h"
#include "vehicle/livery.h"
#include "vehicle/vehicle_count.h"
#include "window/window_func.h"

// Founds companies, offers them for sale, closes their years and ends them. OnTick_Companies gives
// one company number a turn each tick, for its name and its sale, and counts down to the next
// computer player. That player, like the company of a network client, is founded through
// CmdCompanyCtrl, which leads to DoStartupNewCompany; deleting leads to CloseDownCompany. The turn
// and the countdown live in globals between ticks, and a countdown of 0 means that a delay has yet
// to be found.
CompanyMask _legend_excluded_companies;

namespace {

constexpr int64_t START_MONEY = 100'000; ///< all of it is borrowed

/** A quarter of a year, shared by the possible buyers: the ticks that each has to answer. */
constexpr int16_t OFFER_TICKS = 90 * DAY_TICKS / (MAX_COMPANIES - 1);

/* Companies for sale. */

/** The most successful company that was not asked yet, is not for sale itself, and could run all the vehicles. */
Company *FindNextBuyer(const Company *for_sale)
{
	Company *best = nullptr;
	// Starting at -1 lets a company with a rating of 0 be chosen; among equals the first one found
	// stays.
	int32_t best_performance = -1;
	for (Company *c : Company::Iterate()) {
		// The company for sale rules itself out here, since its own mask is not 0 while it is
		// offered.
		if (c->offered_to != 0 || HasBit(for_sale->offered_to, c->index)) continue;
		if (c->history[1].performance > best_performance && MayCompanyTakeOver(c->index, for_sale->index)) {
			best_performance = c->history[1].performance;
			best = c;
		}
	}
	return best;
}

// Takes one step per turn: wait for the buyer asked last, or ask the next one, or give up when
// nobody is left.
void OfferForSale(Company *c)
{
	if (c->offer_timeout != 0) {
		// The remainder is cut off at 0, because the test above takes any other number, even a
		// negative one, as still waiting.
		c->offer_timeout =
			std::max(c->offer_timeout - MAX_COMPANIES, 0); // each company has its turn after so many ticks
		return;
	}
	if (c->offered_to == OFFERED_TO_ALL) return;

	const Company *buyer = FindNextBuyer(c);
	if (buyer == nullptr) {
		// From now on the test above ends each turn early, so no buyer is sought again.
		c->offered_to = OFFERED_TO_ALL;
		return;
	}
	// The bit keeps this buyer from being asked twice. Mask and time change on every machine; just
	// the dialog below depends on who sits at this one.
	SetBit(c->offered_to, buyer->index);
	c->offer_timeout = OFFER_TICKS;

	if (buyer->is_ai) {
		SendScriptEvent(
			buyer->index, {.type = AI_ET_COMPANY_ASK_MERGER, .company = c->index, .value = ClampToI32(c->offer_value)});
	} else if (buyer->index == _local_company) {
		ShowBuyCompanyDialog(c->index);
	}
}

/* Computer players. */

size_t CountComputerPlayers()
{
	size_t count = 0;
	// A bool adds 0 or 1.
	for (const Company *c : Company::Iterate()) count += c->is_ai;
	return count;
}

void MaybeStartNewCompany()
{
	if (_networking && Company::GetNumItems() >= _settings_client.network.max_companies) return;
	if (CountComputerPlayers() >= _settings_game.difficulty.max_no_competitors) return;

	const ActAs same_as_before(_current_company); // the command leaves somebody else behind
	DoCommandP(0, CompanyControl{CCM_FOUND_FOR_AI, INVALID_COMPANY}, CMD_COMPANY_CTRL);
}

/* Companies that come and go by command. */

/** Gives a client of a network game a company of its own. Only the server knows whether the client is still there. */
void FoundCompanyForClient(uint32_t client)
{
	const bool is_own = IsOwnNetworkClient(client);
	if (is_own) DeleteWindowById(WCL_NETWORK_STATUS, 0); // others may wait for their own company, or a download
	const Company *c = DoStartupNewCompany(false);
	// The server reports a failed founding as well, with INVALID_COMPANY, before the others leave.
	if (_network_server) NetworkClientFoundedCompany(client, c != nullptr ? c->index : INVALID_COMPANY);
	if (!is_own || c == nullptr) return;
	SetLocalCompany(c->index);

	const std::string &password = _settings_client.network.default_company_pass;
	if (!password.empty()) NetworkChangeCompanyPassword(password);
	// CmdCompanyCtrl has set the acting company to OWNER_NONE, but SyncCompanySettings reads the
	// settings of `_current_company`, so it must be the new one first.
	_current_company = _local_company;
	SyncCompanySettings();
	MarkWholeScreenDirty();
}

} // namespace

void InitializeCompanies()
{
	_company_pool.CleanPool();
	_cur_company_tick_index = 0;
}

// 0 makes the next tick that gets that far work out a new delay.
void StartupCompanies() { _next_competitor_start = 0; }

// Returns null when the pool is full or the wished number is out of range or taken;
// INVALID_COMPANY leaves the number to the pool.
Company *DoStartupNewCompany(bool is_ai, CompanyID company)
{
	if (!Company::CanAllocateItem()) return nullptr;
	const Colours colour = GenerateCompanyColour();

	Company *c;
	if (company == INVALID_COMPANY) {
		c = Company::Create(TXT_COMPANY_UNNAMED, is_ai);
	} else {
		if (company >= MAX_COMPANIES || Company::IsValidID(company)) return nullptr;
		c = Company::CreateAt(company, TXT_COMPANY_UNNAMED, is_ai);
	}

	// The colour must be set before the livery, which copies it, and `_company_colours` has to
	// agree with it.
	c->colour = colour;
	ResetCompanyLivery(c);
	_company_colours[c->index] = colour;

	// Money and loan cancel out: 100,000 in hand less 100,000 owed is 0.
	c->money = c->loan = START_MONEY;
	c->rail_types = GetCompanyRailtypes(c->index);
	c->road_types = GetCompanyRoadtypes(c->index);
	c->founding_year = _cur_year;

	c->manager_face = Random();
	ScaleAllCompanyManagerFaceBits(c->manager_face);

	GeneratePresidentName(c);

	// The number may have belonged to an earlier company that was hidden in the graphs.
	ClrBit(_legend_excluded_companies, c->index);
	InvalidateWindowData(WCL_GRAPH_LEGEND, 0, c->index);
	InvalidateWindowData(WCL_PERFORMANCE_DETAIL, 0, c->index);
	SetWindowDirty(WCL_CLIENT_LIST, 0);
	SetWindowDirty(WCL_POPUP_MENU, 0);

	// One counter for each place in the pool of engines, all at 0, since the company owns no
	// vehicles yet.
	c->engine_counts.assign(Engine::GetPoolSize(), 0);
	// A client that follows a server founds the company too, but starts no script for it.
	if (is_ai && !FollowsServer()) StartComputerPlayer(c->index);
	return c;
}

void ResetCompanyLivery(Company *c) { c->liveries.fill({.in_use = false, .colour1 = c->colour, .colour2 = c->colour}); }

void SetLocalCompany(CompanyID new_company)
{
	constexpr int CHAT_WITH_OWN_COMPANY = 1;
	// This needs the old number, so it comes before the assignment.
	InvalidateWindowData(WCL_CHAT, CHAT_WITH_OWN_COMPANY, _local_company);

	_local_company = new_company;
	NetworkFollowLocalCompany();
	ResetVehicleColourMap(); // a player may see only his own company's liveries
	DeleteConstructionWindows();
	MarkWholeScreenDirty();
}

// Adds up the vehicles of both, type by type, and all four sums must stay within their limits.
// With a limit of 500 trains, 300 and 200 fit, while 300 and 201 do not.
bool MayCompanyTakeOver(CompanyID buyer, CompanyID target)
{
	const VehicleSettings &limits = _settings_game.vehicle;
	unsigned of_buyer[VEH_COMPANY_END];
	unsigned of_target[VEH_COMPANY_END];
	CountCompanyVehicles(buyer, of_buyer);
	CountCompanyVehicles(target, of_target);
	const auto fits = [&](VehicleType type, unsigned limit) { return of_buyer[type] + of_target[type] <= limit; };
	return fits(VEH_TRAIN, limits.max_trains) && fits(VEH_ROAD, limits.max_roadveh) &&
		   fits(VEH_SHIP, limits.max_ships) && fits(VEH_AIRCRAFT, limits.max_aircraft);
}

void OnTick_Companies()
{
	if (_game_mode == GM_EDITOR) return;

	Company *c = Company::GetIfValid(_cur_company_tick_index);
	if (c != nullptr) {
		// A company stays unnamed until it has built something.
		if (c->name_id == TXT_COMPANY_UNNAMED && c->last_build_tile != 0) GenerateCompanyName(c);
		if (c->offered_to != 0) OfferForSale(c);
	}

	// At least 1 is needed: the countdown is unsigned, and taking 1 from 0 would wrap round to a
	// huge number.
	if (_next_competitor_start == 0) _next_competitor_start = std::max(GetComputerPlayerStartDelay() * DAY_TICKS, 1u);
	// The order matters: the countdown comes last, so it stands still in the menu and while no
	// computer player can start. Once it reaches 0, the next tick finds a new delay, whether or
	// not a company was founded.
	if (_game_mode != GM_MENU && CanStartComputerPlayer() && --_next_competitor_start == 0) MaybeStartNewCompany();

	// The turn moves on past numbers without a company too, so a company's turn returns after
	// exactly MAX_COMPANIES ticks, which OfferForSale relies on.
	_cur_company_tick_index = (_cur_company_tick_index + 1) % MAX_COMPANIES;
}

void CompaniesYearlyLoop()
{
	for (Company *c : Company::Iterate()) {
		// Moves the oldest year to the front, where it is then emptied: years A, B, C become C, A,
		// B, and C is cleared for the new year.
		std::rotate(c->expenses_by_year.begin(), c->expenses_by_year.end() - 1, c->expenses_by_year.end());
		c->expenses_by_year[0] = {};
		SetWindowDirty(WCL_FINANCES, c->index);
	}

	const Company *local = Company::GetIfValid(_local_company);
	if (!_settings_client.gui.show_finances || local == nullptr) return;
	ShowCompanyFinances(_local_company);
	// Entries 0 and 4 are the same quarter, one year apart; a company with a shorter history hears
	// the good sound.
	const bool got_worse = local->history_count > 5 && local->history[0].performance < local->history[4].performance;
	SndPlayFx(got_worse ? SND_YEAR_BAD : SND_YEAR_GOOD);
}

// The order counts: the news and the script need the company while it exists, its things lose
// their owner before it goes, and the number is copied first because `c` must not be used after
// Destroy.
void CloseDownCompany(Company *c)
{
	const CompanyID index = c->index;
	DeleteCompanyWindows(index);

	AddCompanyNews(NEWS_SUB_COMPANY_BANKRUPT, TXT_NEWS_COMPANY_BANKRUPT_TITLE, TXT_NEWS_COMPANY_BANKRUPT, c);

	ChangeOwnershipOfCompanyItems(index, INVALID_OWNER);
	if (c->is_ai) StopComputerPlayer(index);
	c->Destroy();
	BroadcastScriptEvent({.type = AI_ET_COMPANY_BANKRUPT, .company = index});
}

/** Founds or deletes a company. */
CommandCost CmdCompanyCtrl(TileIndex, DoCommandFlag flags, const CompanyControl &wish)
{
	const bool execute = (flags & DCF_EXECUTE) != 0;
	// Execution leaves OWNER_NONE behind, which is why MaybeStartNewCompany guards the acting
	// company.
	if (execute) _current_company = OWNER_NONE;
	InvalidateWindowData(WCL_COMPANY_LEAGUE, 0, LIST_REBUILD);

	const auto [mode, subject] = wish;
	switch (mode) {
		case CCM_FOUND_FOR_CLIENT:
			if (!_networking) return CMD_ERROR;
			// Success is returned even if no company could be founded; the client learns of that
			// from the server.
			if (execute) FoundCompanyForClient(subject);
			return CommandCost();

		case CCM_FOUND_FOR_AI:
			if (!execute) return CommandCost();
			if (subject != INVALID_COMPANY && (subject >= MAX_COMPANIES || Company::IsValidID(subject)))
				return CMD_ERROR;
			DoStartupNewCompany(true, static_cast<CompanyID>(subject));
			return CommandCost();

		case CCM_DELETE: {
			Company *c = Company::GetIfValid(subject);
			if (c == nullptr) return CMD_ERROR;
			// A test run only finds out whether the company exists.
			if (execute) CloseDownCompany(c);
			return CommandCost();
		}

		default: return CMD_ERROR;
	}
}
