/**
 * News of industries.
 *
 * They differ by whether this player's company serves the industry, so nothing here may touch the state of the game.
 */
#include "industry/industry_news.h"

#include <algorithm>

#include "catalogue/texts/common.h"
#include "command/acting.h"
#include "command/news.h"
#include "command/script_event.h"
#include "industry/industry.h"
#include "industry/industrytype.h"
#include "newgrf/callbacks.h"
#include "newgrf/grf_file.h"
#include "newgrf/industries.h"
#include "newgrf/storage.h"
#include "station/station.h"
#include "station/station_func.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "vehicle/vehicle.h"

// Sends the news and the script event of a new industry, and sorts news of changed production by
// whose vehicles serve the place. For the latter, GetProductionNewsSubtype goes through
// WhoCanServiceIndustry from the stations around the industry to the order lists that lead there,
// and on to the vehicles that share each list. A vehicle counts once Serves finds a matching cargo
// and HasOrderToServe a fitting order. The lists come from OrdersByStation, which scans all orders
// at the first question and answers later ones from memory.
void AnnounceNewIndustry(const Industry *i)
{
	const IndustrySpec *spec = GetIndustrySpec(i->type);
	SetDParam(0, spec->name_text);
	if (spec->new_industry_text >= FIRST_ADDON_NEWS_TEXT) {
		SetDParam(1, TXT_COMMON_NAME_OF_TOWN);
		SetDParam(2, i->town->index);
	} else {
		SetDParam(1, i->town->index);
	}
	AddIndustryNewsItem(spec->new_industry_text, NEWS_SUB_INDUSTRY_OPEN, i->index);
	BroadcastScriptEvent({.type = AI_ET_INDUSTRY_OPEN, .industry = i->index});
}

void CanCargoServiceIndustry(CargoID cargo, Industry *i, bool *accepts, bool *produces)
{
	// Unused slots hold INVALID_CARGO as well, so a vehicle without a cargo would otherwise match
	// them.
	if (cargo == INVALID_CARGO) return;
	if (std::ranges::find(i->accepted_cargo, cargo) != i->accepted_cargo.end()) {
		const IndustrySpec *spec = GetIndustrySpec(i->type);
		const bool ask_addon = spec->addon.Answers(CBID_INDUSTRY_REFUSE_CARGO);
		// An add-on refuses the cargo by answering 0; without that callback, being on the list is
		// enough.
		if (!ask_addon || GetIndustryCallback(CBID_INDUSTRY_REFUSE_CARGO, 0,
							  GetReverseCargoTranslation(cargo, spec->addon.file), i, i->type, i->location.tile) != 0) {
			*accepts = true;
		}
	}
	if (std::ranges::find(i->produced_cargo, cargo) != i->produced_cargo.end()) *produces = true;
}

/** Whether some order leads to one of the stations, to load or to deliver there. */
static bool HasOrderToServe(const OrderList *orders, const StationList *stations, bool carries_input)
{
	for (const Order *o = orders->first; o != nullptr; o = o->next) {
		if (!o->IsType(OT_GOTO_STATION) || (o->GetUnloadType() & OUF_TRANSFER) != 0) continue;
		/* From here on a vehicle has nothing that the industry wants. */
		if ((o->GetUnloadType() & OUF_UNLOAD) != 0 && !carries_input) return false;
		const bool is_near = std::ranges::any_of(*stations, [o](const Station *st) { return st->index == o->dest; });
		if (is_near) return true;
	}
	return false;
}

/** Whether a vehicle with these orders carries what the industry needs or makes, and brings or fetches it. */
static bool Serves(const Vehicle *v, const OrderList *orders, Industry *i, const StationList *stations)
{
	bool accepts = false;
	bool produces = false;
	for (const Vehicle *part = v; part != nullptr; part = part->Next()) {
		CanCargoServiceIndustry(part->cargo_type, i, &accepts, &produces);
		// Trains are judged by all their parts, whose cargos can differ; for other vehicles the
		// first part decides.
		if (v->type != VEH_TRAIN) break;
	}
	return (accepts || produces) && HasOrderToServe(orders, stations, accepts);
}

// The span points into the entries, so it lasts no longer than this object.
std::span<const OrdersByStation::Entry> OrdersByStation::FindTo(StationID station)
{
	if (!this->is_known) {
		for (const OrderList *orders : OrderList::Iterate()) {
			for (const Order *o = orders->first; o != nullptr; o = o->next) {
				if (o->IsType(OT_GOTO_STATION)) this->entries.push_back({o->dest, orders->index});
			}
		}
		std::ranges::sort(this->entries);
		this->is_known = true;
	}
	// Entries are sorted by station first, so those of one station lie together: of {3,1}, {4,0},
	// {4,2}, {5,1} station 4 gets the middle two.
	return {std::ranges::lower_bound(this->entries, station, {}, &Entry::station),
		std::ranges::upper_bound(this->entries, station, {}, &Entry::station)};
}

namespace {

/** Whose vehicles serve an industry. */
enum IndustryService : uint8_t {
	SERVED_BY_NOBODY,
	SERVED_BY_OTHERS,
	SERVED_BY_LOCAL_COMPANY,
};

} // namespace

static IndustryService WhoCanServiceIndustry(Industry *i, OrdersByStation &orders_by_station)
{
	StationFinder finder(i->location);
	const StationList *stations = finder.GetStations();
	const LocalQuestion only_for_this_player;

	IndustryService service = SERVED_BY_NOBODY;
	for (const Station *st : *stations) {
		for (const OrdersByStation::Entry &entry : orders_by_station.FindTo(st->index)) {
			const OrderList *orders = OrderList::GetIfValid(entry.orders);
			// A list can go after the index was built, so its number may lead nowhere by now.
			if (orders == nullptr) continue;
			for (const Vehicle *v = orders->first_shared; v != nullptr; v = v->NextShared()) {
				// Another foreign list cannot change the result any more, but one of the local
				// company still can, so only this list is left.
				if (v->owner != _local_company && service != SERVED_BY_NOBODY) break; // all have the same owner
				if (!Serves(v, orders, i, stations)) continue;
				if (v->owner == _local_company) return SERVED_BY_LOCAL_COMPANY;
				service = SERVED_BY_OTHERS;
			}
		}
	}
	return service;
}

NewsSubtype GetProductionNewsSubtype(Industry *i, OrdersByStation &orders)
{
	switch (WhoCanServiceIndustry(i, orders)) {
		case SERVED_BY_LOCAL_COMPANY: return NEWS_SUB_PRODUCTION_OWN;
		case SERVED_BY_OTHERS: return NEWS_SUB_PRODUCTION_OTHER;
		default: return NEWS_SUB_PRODUCTION_NOBODY;
	}
}
