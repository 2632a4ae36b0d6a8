/**
 * Shares, takeovers, and what becomes of a company's property.
 *
 * Invariant: when ChangeOwnershipOfCompanyItems is done, nothing in the world names the old owner any more, so its
 * number is free for a new company.
 */
#include <algorithm>
#include <array>
#include <limits>

#include "base/date_func.h"
#include "cargo/cargopacket.h"
#include "cargo/subsidy.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "command/news.h"
#include "command/outside.h"
#include "command/script_event.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "company/company_func.h"
#include "company/company_news.h"
#include "company/performance.h"
#include "company/players.h"
#include "company/sign.h"
#include "gfx/gfx_func.h"
#include "grid/landscape.h"
#include "grid/track_func.h"
#include "pathfinder/pathfinder.h"
#include "rail/pbs.h"
#include "rail/rail_map.h"
#include "rail/signal.h"
#include "road/road_map.h"
#include "settings/game_settings.h"
#include "station/station.h"
#include "station/waypoint.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "vehicle/autoreplace.h"
#include "vehicle/engine.h"
#include "vehicle/group.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_count.h"
#include "window/window_func.h"

namespace {

/** A company must be older than this before others may buy its shares. */
constexpr Year MAX_PROTECTED_YEARS = 5;

/** Clearing property never fails for lack of money with this much. */
constexpr int64_t PLENTY_OF_MONEY = std::numeric_limits<int64_t>::max() / 2;

/** A quarter of the company. */
Money GetSharePrice(const Company *c) { return CalculateCompanyValue(c) >> 2; }

/** Sells a share of the acting company, whether it acts by a command or not. */
void SellShare(CompanyID company)
{
	const CommandCost result = DoCommand(0, OneCompany{company}, DCF_EXECUTE, CMD_SELL_SHARE_IN_COMPANY);
	if (_docommand_recursive != 0) SubtractMoneyFromCompany(result); // nested commands do not pay
}

void SellSharesHeldBy(CompanyID holder)
{
	for (Company *c : Company::Iterate()) {
		for (unsigned shares = GetAmountOwnedBy(c, holder); shares > 0; shares--) SellShare(c->index);
		/* Shares may not be traded any more, but their holder goes all the same. */
		std::replace(c->share_owners.begin(), c->share_owners.end(), holder, INVALID_COMPANY);
	}
}

void SellSharesOf(const Company *c)
{
	for (const CompanyID holder : std::array(c->share_owners)) {
		if (holder == INVALID_COMPANY) continue;
		const ActAs shareholder(holder);
		SellShare(c->index);
	}
}

void HandOverSubsidies(CompanyID old_owner, CompanyID new_owner)
{
	for (Subsidy *s : Subsidy::Iterate()) {
		if (s->awarded != old_owner) continue;
		if (new_owner == INVALID_COMPANY) {
			s->Destroy();
		} else {
			s->awarded = new_owner;
		}
	}
	if (new_owner == INVALID_COMPANY) RebuildSubsidisedSourceAndDestinationCache();
	InvalidateWindowData(WCL_SUBSIDIES_LIST, 0);
}

/** Towns think of the new owner what they thought of the better one of the two, and forget the old one. */
void HandOverTownRatings(CompanyID old_owner, CompanyID new_owner)
{
	for (Town *t : Town::Iterate()) {
		if (new_owner != INVALID_COMPANY && HasBit(t->rated_companies, old_owner)) {
			int16_t &rating = t->ratings[new_owner];
			const bool both_rated = HasBit(t->rated_companies, new_owner);
			rating = both_rated ? std::max(rating, t->ratings[old_owner]) : t->ratings[old_owner];
			SetBit(t->rated_companies, new_owner);
		}
		ClrBit(t->rated_companies, old_owner);
		t->ratings[old_owner] = RATING_INITIAL;
		t->ban_months[old_owner] = 0;

		if (t->exclusive_company == old_owner) {
			t->exclusive_company = INVALID_COMPANY;
			t->exclusive_months = 0;
		}
	}
}

/** The next company with this number was not asked to buy others, and did not accept engines before all others. */
void ForgetOffersTo(CompanyID company)
{
	for (Company *c : Company::Iterate()) {
		if (c->offered_to != OFFERED_TO_ALL) ClrBit(c->offered_to, company);
	}
	for (Engine *e : Engine::Iterate()) {
		if ((e->flags & ENGINE_EXCLUSIVE_PREVIEW) != 0) ClrBit(e->available_to, company);
	}
}

void DeleteVehicles(CompanyID owner)
{
	for (Vehicle *v : Vehicle::Iterate()) {
		if (v->owner == owner && v->type < VEH_COMPANY_END && v->Previous() == nullptr) v->Destroy();
	}
}

void HandOverVehicles(CompanyID old_owner, Company *new_owner)
{
	std::array numbers = {FreeUnitIDGenerator(VEH_TRAIN, new_owner->index),
		FreeUnitIDGenerator(VEH_ROAD, new_owner->index), FreeUnitIDGenerator(VEH_SHIP, new_owner->index),
		FreeUnitIDGenerator(VEH_AIRCRAFT, new_owner->index)};
	/* Intervals between services are days for one company, and percent for another. */
	const bool was_in_percent = Company::Get(old_owner)->settings.vehicle.servint_ispercent;
	const bool keep_intervals = was_in_percent == new_owner->settings.vehicle.servint_ispercent;

	for (Vehicle *v : Vehicle::Iterate()) {
		if (v->owner != old_owner || v->type >= VEH_COMPANY_END) continue;
		v->owner = new_owner->index;
		v->colour_map = 0;
		if (v->IsEngineCountable()) new_owner->engine_counts[v->engine]++;
		if (!v->IsPrimaryVehicle()) continue;
		v->unit_number = numbers[v->type].NextID();
		if (!keep_intervals) v->service_interval = GetUsualServiceInterval(v);
	}
	AskAddOnsAgain();
}

/** Networks that are one now have common signals and crossings. */
void JoinRailways(CompanyID owner)
{
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (IsTileType(tile, MP_RAILWAY) && IsTileOwner(tile, owner) && HasSignals(tile)) {
			for (TrackBits tracks = GetTrackBits(tile); tracks != TRACK_BIT_NONE;) {
				const Track track = RemoveFirstTrack(&tracks);
				if (HasSignalOnTrack(tile, track)) AddTrackToSignalBuffer(tile, track, owner);
			}
		} else if (IsLevelCrossingTile(tile) && IsTileOwner(tile, owner)) {
			UpdateLevelCrossing(tile, true);
		}
	}
}

/** Gives things to a new owner, or leaves them to nobody. */
template <class T>
void HandOver(CompanyID old_owner, CompanyID new_owner)
{
	for (T *thing : T::Iterate()) {
		if (thing->owner == old_owner) thing->owner = new_owner == INVALID_COMPANY ? OWNER_NONE : new_owner;
	}
}

/** The acting company takes over another one. */
void DoAcquireCompany(Company *c)
{
	const CompanyID index = c->index;
	Company *buyer = Company::Get(_current_company);

	const bool bought_by_shares = c->offer_value == 0;
	SetDParam(4, c->offer_value);
	AddCompanyNews(NEWS_SUB_COMPANY_MERGER, TXT_NEWS_COMPANY_MERGER_TITLE,
		bought_by_shares ? TXT_NEWS_COMPANY_MERGED : TXT_NEWS_COMPANY_SOLD, c, buyer);
	BroadcastScriptEvent({.type = AI_ET_COMPANY_MERGER, .company = index, .new_company = buyer->index});

	ChangeOwnershipOfCompanyItems(index, buyer->index);

	if (bought_by_shares) buyer->loan += c->loan;

	/* Shares are left only when they could not be sold. */
	const Money share_price = GetSharePrice(c);
	for (const CompanyID holder : c->share_owners) {
		if (holder == INVALID_COMPANY) continue;
		const ActAs shareholder(holder);
		SubtractMoneyFromCompany(CommandCost(EXPENSES_OTHER, -share_price));
	}

	if (c->is_ai) StopComputerPlayer(index);
	DeleteCompanyWindows(index);
	for (WindowClass list : {WCL_TRAINS_LIST, WCL_ROADVEH_LIST, WCL_SHIPS_LIST, WCL_AIRCRAFT_LIST}) {
		InvalidateWindowClassesData(list, LIST_REBUILD);
	}
	c->Destroy();
}

/** The company whose shares the acting one trades; null when it may not. */
Company *GetTradedCompany(uint32_t company)
{
	Company *c = Company::GetIfValid(company);
	const bool allowed = c != nullptr && Company::IsValidID(_current_company) && _settings_game.economy.allow_shares &&
						 c->index != _current_company;
	return allowed ? c : nullptr;
}

} // namespace

void ChangeOwnershipOfCompanyItems(Owner old_owner, Owner new_owner)
{
	const bool remove = new_owner == INVALID_OWNER;
	if (_networking) NetworkClientsToSpectators(old_owner);

	const ActAs actor(old_owner);
	Company *c = Company::Get(old_owner);
	SellSharesHeldBy(old_owner);
	SellSharesOf(c);
	if (remove) c->money = PLENTY_OF_MONEY;

	HandOverSubsidies(old_owner, new_owner);
	HandOverTownRatings(old_owner, new_owner);
	ForgetOffersTo(old_owner);
	if (remove) {
		DeleteVehicles(old_owner);
	} else {
		FreePathsToTracksOf(old_owner, new_owner);
		FreePathsToTracksOf(new_owner, old_owner);
		HandOverVehicles(old_owner, Company::Get(new_owner));
	}

	for (TileIndex tile = 0; tile < MapSize(); tile++) ChangeTileOwner(tile, old_owner, new_owner);
	ZodiNotifyTrackLayoutChange();
	CargoPacket::InvalidateAllFrom(ST_HEADQUARTERS, old_owner); // which nobody takes over
	if (!remove) JoinRailways(new_owner);
	UpdateSignalsInBuffer();

	HandOver<BaseStation>(old_owner, new_owner);
	RemoveAllEngineReplacement(&c->engine_renewals);
	if (remove) {
		RemoveAllGroupsForCompany(old_owner);
	} else {
		HandOver<Group>(old_owner, new_owner);
		FindMissingPathsOf(new_owner);
	}
	HandOver<Sign>(old_owner, new_owner);
	if (!remove) ChangeWindowOwner(old_owner, new_owner);

	MarkWholeScreenDirty();
}

unsigned GetAmountOwnedBy(const Company *c, Owner owner)
{
	return static_cast<unsigned>(std::count(c->share_owners.begin(), c->share_owners.end(), owner));
}

/** Buys a quarter of another company; with the fourth one the company itself. */
CommandCost CmdBuyShareInCompany(TileIndex, DoCommandFlag flags, const OneCompany &wish)
{
	Company *c = GetTradedCompany(wish.company);
	if (c == nullptr) return CMD_ERROR;
	if (_cur_year - c->founding_year <= MAX_PROTECTED_YEARS) return CommandCost(TXT_ERROR_COMPANY_TOO_YOUNG);

	CommandCost cost(EXPENSES_OTHER);
	const unsigned unsold = GetAmountOwnedBy(c, INVALID_COMPANY);
	if (unsold == 0) return cost; // somebody else was faster
	if (unsold == 1) {
		if (!c->is_ai) return cost; // people are not bought out
		const bool takes_over = GetAmountOwnedBy(c, _current_company) == NUM_SHARES - 1;
		if (takes_over && !MayCompanyTakeOver(_current_company, c->index)) {
			return CommandCost(TXT_ERROR_TOO_MANY_VEHICLES);
		}
	}

	cost.AddCost(GetSharePrice(c));
	if (flags & DCF_EXECUTE) {
		*std::find(c->share_owners.begin(), c->share_owners.end(), INVALID_COMPANY) = _current_company;
		const CompanyID index = c->index;
		if (GetAmountOwnedBy(c, _current_company) == NUM_SHARES) {
			c->offer_value = 0;
			DoAcquireCompany(c);
		}
		SetWindowDirty(WCL_COMPANY, index);
	}
	return cost;
}

/** Sells a quarter of another company. */
CommandCost CmdSellShareInCompany(TileIndex, DoCommandFlag flags, const OneCompany &wish)
{
	Company *c = GetTradedCompany(wish.company);
	if (c == nullptr) return CMD_ERROR;
	const auto share = std::find(c->share_owners.begin(), c->share_owners.end(), _current_company);
	if (share == c->share_owners.end()) return CommandCost();

	constexpr int SALES_COST_SHIFT = 7; // 1/128 of the price
	Money price = GetSharePrice(c);
	price -= price >> SALES_COST_SHIFT;

	if (flags & DCF_EXECUTE) {
		*share = INVALID_COMPANY;
		SetWindowDirty(WCL_COMPANY, c->index);
	}
	return CommandCost(EXPENSES_OTHER, -price);
}

/** Buys a company in trouble that was offered to the acting one. */
CommandCost CmdBuyCompany(TileIndex, DoCommandFlag flags, const OneCompany &wish)
{
	Company *c = Company::GetIfValid(wish.company);
	if (c == nullptr || !Company::IsValidID(_current_company) || !HasBit(c->offered_to, _current_company)) {
		return CMD_ERROR;
	}
	if (!_networking && c->index == _local_company) return CMD_ERROR;
	if (c->index == _current_company || !MayCompanyTakeOver(_current_company, c->index)) return CMD_ERROR;

	const CommandCost cost(EXPENSES_OTHER, c->offer_value);
	if (flags & DCF_EXECUTE) DoAcquireCompany(c);
	return cost;
}
