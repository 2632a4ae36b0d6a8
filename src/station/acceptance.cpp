/**
 * Which cargos a station accepts, and the news of it.
 */
#include "cargo/cargotype.h"
#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "command/news.h"
#include "station/station.h"
#include "station/station_func.h"
#include "text/strings_func.h"
#include "window/window_func.h"
#include "window/window_type.h"

// Works out which cargos a station accepts from the tiles around its rectangle, and reports the
// change to the player who owns it. UpdateStationAcceptance reads the GOODS_ACCEPTED flags as a
// bit mask, rewrites them and reads them again. The difference between the two masks gives the
// cargos gained and those lost, and each group makes at most one news item.
static CargoTypes GetAcceptedCargos(const Station *st)
{
	CargoTypes accepted = 0;
	for (CargoID cargo = 0; cargo < NUM_CARGO; cargo++) {
		if (st->goods[cargo].IsAccepted()) SetBit(accepted, cargo);
	}
	return accepted;
}

/** Lorry stops are not for passengers, and bus stops for nobody else. */
static bool HasPartForCargo(const Station *st, CargoID cargo)
{
	const StationFacility useless = IsCargoInClass(cargo, CC_PASSENGERS) ? FACILITY_TRUCK_STOP : FACILITY_BUS_STOP;
	return (st->facilities & ~useless) != FACILITY_NONE;
}

/** Tells of the first two cargos. */
static void AddAcceptanceNews(const Station *st, CargoTypes cargos, StringID text_for_one, StringID text_for_two)
{
	constexpr unsigned MAX_TOLD = 2;
	unsigned told = 0;
	for (CargoID cargo : SetBits(cargos)) {
		if (told == MAX_TOLD) break;
		// Parameter 0 belongs to the station, so the count is raised first and the names land in 1
		// and 2.
		SetDParam(++told, CargoSpec::Get(cargo)->name);
	}
	if (told == 0) return;
	SetDParam(0, st->index);
	AddNewsItem(told == 1 ? text_for_one : text_for_two, NEWS_SUB_ACCEPTANCE, {NEWS_REF_STATION, st->index});
}

void UpdateStationAcceptance(Station *st, bool show_msg)
{
	const CargoTypes before = GetAcceptedCargos(st);

	CargoArray acceptance;
	// An empty rectangle runs from 0 to -1, so there would be an area of width 0 to ask about.
	if (!st->rect.IsEmpty()) {
		acceptance = GetAcceptanceAroundTiles(TileXY(st->rect.left, st->rect.top), st->rect.right - st->rect.left + 1,
			st->rect.bottom - st->rect.top + 1, st->GetCatchmentRadius(), &st->always_accepted);
	}
	for (CargoID cargo = 0; cargo < NUM_CARGO; cargo++) {
		GoodsFlags &flags = st->goods[cargo].flags;
		flags &= ~GOODS_ACCEPTED;
		if (acceptance[cargo] >= FULL_ACCEPTANCE && HasPartForCargo(st, cargo)) flags |= GOODS_ACCEPTED;
	}

	const CargoTypes now = GetAcceptedCargos(st);
	if (now == before) return;
	if (show_msg && st->owner == _local_company && st->IsInUse()) {
		// With before = 0011 and now = 0110, this one tells of bit 2 and the next of bit 0.
		AddAcceptanceNews(st, now & ~before, TXT_NEWS_STATION_ACCEPTS_ONE, TXT_NEWS_STATION_ACCEPTS_TWO);
		AddAcceptanceNews(st, before & ~now, TXT_NEWS_STATION_REFUSES_ONE, TXT_NEWS_STATION_REFUSES_TWO);
	}
	SetWindowWidgetDirty(WCL_STATION_VIEW, st->index, SVW_ACCEPTANCE_OR_RATINGS);
}
