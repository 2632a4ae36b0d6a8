/**
 * The regular work of towns.
 *
 * Invariant: each town has its turn every 70 ticks, and their numbers spread them over this time.
 */
#include <algorithm>

#include "base/date_func.h"
#include "company/company_base.h"
#include "grid/tile_map.h"
#include "settings/game_mode.h"
#include "town/town.h"
#include "town/town_func.h"
#include "town/town_growth.h"
#include "window/window_func.h"

/** Ticks between two turns of a town. */
static constexpr unsigned TOWN_GROWTH_TICKS = 70;

void OnTick_Town()
{
	if (_game_mode == GM_EDITOR) return;

	// Picks the towns whose number plus the tick is a multiple of 70: at tick 3 these are 67, 137,
	// 207 and so on. The outer modulo turns 70 into 0, for ticks that are multiples themselves.
	for (size_t index = (TOWN_GROWTH_TICKS - _tick_counter % TOWN_GROWTH_TICKS) % TOWN_GROWTH_TICKS;
		 index < Town::GetPoolSize(); index += TOWN_GROWTH_TICKS) {
		Town *t = Town::GetIfValid(index);
		if (t == nullptr || !t->IsGrowing()) continue;
		if (t->growth_countdown != 0) {
			t->growth_countdown--;
		} else {
			// After a failure the countdown stays at 0, so the town tries again at its next turn,
			// 70 ticks later.
			t->growth_countdown = GrowTown(t) ? t->growth_interval : 0;
		}
	}
}

/** The part that stations took, in 256ths. */
static uint8_t GetMovedShare(uint32_t moved, uint32_t produced)
{
	// The added 1 prevents a division by zero and hardly matters otherwise: 50 moved of 99 give 50
	// * 256 / 100 = 128. The limit keeps a full share from wrapping round to 0 in 8 bits.
	return static_cast<uint8_t>(std::min<uint64_t>(uint64_t{moved} * 256 / (uint64_t{produced} + 1), 0xFF));
}

static void CloseBooks(Town *t)
{
	const auto turn = [](auto &this_month, auto &last_month) {
		last_month = this_month;
		this_month = 0;
	};
	turn(t->pass_produced, t->pass_produced_last_month);
	turn(t->mail_produced, t->mail_produced_last_month);
	turn(t->pass_moved, t->pass_moved_last_month);
	turn(t->mail_moved, t->mail_moved_last_month);
	turn(t->food_received, t->food_received_last_month);
	turn(t->water_received, t->water_received_last_month);
	// Needs the turned books, as both figures are now last month's.
	t->pass_moved_share = GetMovedShare(t->pass_moved_last_month, t->pass_produced_last_month);
	t->mail_moved_share = GetMovedShare(t->mail_moved_last_month, t->mail_produced_last_month);
}

void TownsMonthlyLoop()
{
	// Sorted once here and shared by all towns, rather than searched anew for each.
	const StationsInRows stations;
	for (Town *t : Town::Iterate()) {
		if (t->road_works_months != 0) t->road_works_months--;
		if (t->exclusive_months != 0 && --t->exclusive_months == 0) t->exclusive_company = INVALID_COMPANY;

		// Comes before CloseBooks, so hunger is judged by the deliveries that the previous run
		// closed.
		UpdateTownGrowRate(t, stations);
		CloseBooks(t);

		for (const Company *c : Company::Iterate()) {
			if (t->ban_months[c->index] != 0) t->ban_months[c->index]--;
		}
	}
	SetWindowClassesDirty(WCL_TOWN_VIEW);
	SetWindowClassesDirty(WCL_TOWN_AUTHORITY);
}

void TownsYearlyLoop()
{
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		// Each tile of a larger house keeps its own age. Building sites are left alone, because
		// their age bits hold the progress of the work.
		if (IsTileType(tile, MP_HOUSE)) IncrementHouseAge(tile);
	}
}
