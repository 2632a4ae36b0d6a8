/**
 * New engines: for a year, single companies may try one out, the best ones first; then everybody can buy it.
 *
 * Invariant: at most one company has the offer of an engine, and who has accepted it has its bit in `available_to`.
 */
#include <algorithm>
#include <vector>

#include "base/bitmath_func.h"
#include "base/date_func.h"
#include "catalogue/texts/engine.h"
#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_type.h"
#include "command/news.h"
#include "command/script_event.h"
#include "company/company_base.h"
#include "grid/track_type.h"
#include "newgrf/storage.h"
#include "text/strings_func.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_windows.h"
#include "window/window_func.h"

namespace {

constexpr int DAYS_OF_PREVIEW = 365;
constexpr uint8_t DAYS_OF_OFFER = 20;
constexpr uint8_t NO_MORE_OFFERS = 255;      ///< Engine::preview_rank
constexpr uint16_t FULL_AGE = 0xFFFF;        ///< Engine::age counts no further
constexpr uint8_t QUARTERS_OF_DISTRUST = 20; ///< for a company that wanted an engine and never used it

/** The company of a rank by the performance of the last quarter; only those count that are offered engines at all. */
CompanyID GetBestPreviewCompany(uint8_t rank)
{
	std::vector<const Company *> companies;
	for (const Company *c : Company::Iterate()) {
		if (c->preview_block == 0 && c->history[0].performance >= 0) companies.push_back(c);
	}
	std::stable_sort(companies.begin(), companies.end(),
		[](const Company *a, const Company *b) { return a->history[0].performance > b->history[0].performance; });
	return rank >= 1 && rank <= companies.size() ? companies[rank - 1]->index : INVALID_COMPANY;
}

/** Who can buy an engine also builds what it runs on. */
void AllowTracksFor(const Engine *e, Company *c)
{
	if (e->type == VEH_TRAIN) SetBit(c->rail_types, e->rail.railtype);
	if (e->type == VEH_ROAD) {
		c->road_types |= e->IsTram() ? ROADTYPES_TRAM : ROADTYPES_ROAD;
	}
}

/** With the first engine of its kind, the player can use the button for its depots, or for all that it needs. */
void UpdateToolbar(const Engine *e)
{
	switch (e->type) {
		case VEH_ROAD: InvalidateWindowData(WCL_BUILD_TOOLBAR, TRANSPORT_ROAD); break;
		case VEH_SHIP: InvalidateWindowData(WCL_BUILD_TOOLBAR, TRANSPORT_WATER); break;
		default: SetWindowDirty(WCL_MAIN_TOOLBAR, 0); break;
	}
}

bool HasVehicleOf(CompanyID company, EngineID engine)
{
	for (const Vehicle *v : Vehicle::Iterate()) {
		if (v->owner != company || v->engine != engine) continue;
		if (v->type < VEH_AIRCRAFT || (v->type == VEH_AIRCRAFT && v->IsEngineCountable())) return true;
	}
	return false;
}

void BlockThoseWhoNeverUsedIt(const Engine *e)
{
	for (Company *c : Company::Iterate()) {
		if (HasBit(e->available_to, c->index) && !HasVehicleOf(c->index, e->index)) {
			c->preview_block = QUARTERS_OF_DISTRUST;
		}
	}
}

void AnnounceEngine(const Engine *e)
{
	BroadcastScriptEvent({.type = AI_ET_ENGINE_AVAILABLE, .engine = e->index});
	SetDParam(0, GetEngineCategoryName(e->index));
	SetDParam(1, e->index);
	AddNewsItem(TXT_NEWS_NEW_VEHICLE_ONE_LINE, NEWS_SUB_NEW_VEHICLES, {NEWS_REF_ENGINE, e->index});
}

void IntroduceEngineToAll(Engine *e)
{
	if ((e->flags & ENGINE_EXCLUSIVE_PREVIEW) != 0) BlockThoseWhoNeverUsedIt(e);

	e->flags &= ~ENGINE_EXCLUSIVE_PREVIEW;
	e->flags |= ENGINE_AVAILABLE;
	e->available_to = EVERY_COMPANY;
	AddRemoveEngineFromAutoreplaceAndBuildWindows(e->type);
	if (e->IsWagon()) return;

	for (Company *c : Company::Iterate()) AllowTracksFor(e, c);
	AnnounceEngine(e);
	UpdateToolbar(e);
}

void BeginPreview(Engine *e)
{
	e->flags |= ENGINE_EXCLUSIVE_PREVIEW;
	if (!e->IsWagon()) e->preview_rank = 1;
}

void OfferToNextCompany(Engine *e)
{
	const CompanyID company = GetBestPreviewCompany(e->preview_rank);
	if (company == INVALID_COMPANY) {
		e->preview_rank = NO_MORE_OFFERS;
		return;
	}
	e->flags |= ENGINE_OFFER_WINDOW_OPEN;
	e->preview_wait = DAYS_OF_OFFER;
	SendScriptEvent(company, {.type = AI_ET_ENGINE_PREVIEW, .engine = e->index});
	if (company == _local_company) {
		const LocalQuestion only_its_manager_sees;
		ShowEnginePreviewWindow(e->index);
	}
}

void WaitForAnswer(Engine *e)
{
	if (--e->preview_wait != 0) return;
	e->flags &= ~ENGINE_OFFER_WINDOW_OPEN;
	DeleteWindowById(WCL_ENGINE_PREVIEW, e->index);
	e->preview_rank++;
}

} // namespace

void EnginesDailyLoop()
{
	if (_cur_year >= _year_engine_aging_stops) return;
	for (Engine *e : Engine::Iterate()) {
		if ((e->flags & ENGINE_EXCLUSIVE_PREVIEW) == 0 || e->preview_rank == NO_MORE_OFFERS) continue;
		if ((e->flags & ENGINE_OFFER_WINDOW_OPEN) != 0) {
			WaitForAnswer(e);
		} else {
			OfferToNextCompany(e);
		}
	}
}

void EnginesMonthlyLoop()
{
	if (_cur_year >= _year_engine_aging_stops) return;
	for (Engine *e : Engine::Iterate()) {
		if ((e->flags & ENGINE_AVAILABLE) != 0) {
			if (e->age == FULL_AGE) continue;
			e->age++;
			CalcEngineReliability(e);
		} else if (e->intro_date <= _date - DAYS_OF_PREVIEW) {
			IntroduceEngineToAll(e);
		} else if ((e->flags & ENGINE_EXCLUSIVE_PREVIEW) == 0 && e->intro_date <= _date) {
			BeginPreview(e);
		}
	}
}

/** The acting company accepts the offer that it has. */
CommandCost CmdWantEnginePreview(TileIndex, DoCommandFlag flags, const EngineToTry &wish)
{
	Engine *e = Engine::GetIfValid(wish.engine);
	if (e == nullptr) return CMD_ERROR;
	const CompanyID company = GetBestPreviewCompany(e->preview_rank);
	if (company == INVALID_COMPANY) return CMD_ERROR;
	if (company != _current_company) return CommandCost(TXT_ENGINE_PREVIEW_OTHER_COMPANY);
	if (!(flags & DCF_EXECUTE)) return CommandCost();

	SetBit(e->available_to, company);
	AllowTracksFor(e, Company::Get(company));
	e->preview_rank = NO_MORE_OFFERS;
	if (company == _local_company) AddRemoveEngineFromAutoreplaceAndBuildWindows(e->type);
	UpdateToolbar(e);
	return CommandCost();
}
