/**
 * Producers hand their cargo to the stations around them: to the best one, or to the best two in proportion.
 *
 * A station receives the part that its rating says. Everything is computed in integers, always in the same order.
 */
#include "cargo/cargotype.h"
#include "newgrf/station_spec.h"
#include "settings/game_settings.h"
#include "station/station.h"
#include "station/station_func.h"
#include "town/town.h"
#include "window/window_func.h"
#include "window/window_type.h"

namespace {

struct Producer {
	CargoID cargo;
	SourceType source_type;
	SourceID source_id;
};

bool TakesCargo(const Station *st, CargoID cargo)
{
	if (st->town->exclusive_months > 0 && st->town->exclusive_company != st->owner) return false;
	const GoodsEntry &goods = st->goods[cargo];
	if (goods.rating == 0) return false;
	if (_settings_game.order.selectgoods && goods.last_speed == 0) return false; // nobody has come for it yet
	const StationFacility useless = IsCargoInClass(cargo, CC_PASSENGERS) ? FACILITY_TRUCK_STOP : FACILITY_BUS_STOP;
	return st->facilities != useless;
}

/** The part of an amount that a station with this rating gets, in 256ths and at least one unit. */
unsigned GetShare(unsigned amount, unsigned rating) { return amount * rating / 256 + 1; }

unsigned PutIntoStation(Station *st, const Producer &from, unsigned amount)
{
	if (!CargoPacket::CanAllocateItem()) return 0;
	GoodsEntry &goods = st->goods[from.cargo];
	goods.cargo.Append(
		CargoPacket::Create(st->index, st->sign_tile, static_cast<uint16_t>(amount), from.source_type, from.source_id));
	goods.flags |= GOODS_SUPPLIED;

	StationAnimationTrigger(st, st->sign_tile, STAT_ANIM_NEW_CARGO, from.cargo);
	SetWindowDirty(WCL_STATION_VIEW, st->index);
	st->MarkTilesDirty(true);
	return amount;
}

} // namespace

unsigned MoveGoodsToStation(
	CargoID type, unsigned amount, SourceType source_type, SourceID source_id, const StationList *all_stations)
{
	if (amount == 0) return 0;

	/* Among equals the later one is the better. */
	Station *best = nullptr;
	Station *second = nullptr;
	const auto rating = [type](const Station *st) -> unsigned { return st == nullptr ? 0 : st->goods[type].rating; };
	for (Station *st : *all_stations) {
		if (!TakesCargo(st, type)) continue;
		if (rating(st) >= rating(best)) {
			second = best;
			best = st;
		} else if (rating(st) >= rating(second)) {
			second = st;
		}
	}

	const Producer from{type, source_type, source_id};
	if (best == nullptr) return 0;
	if (second == nullptr) return PutIntoStation(best, from, GetShare(amount, rating(best)));

	/* The second one counts half. */
	const unsigned half = rating(second) / 2;
	const unsigned for_best = rating(best) * (amount + 1) / (rating(best) + half);
	const unsigned moved = PutIntoStation(best, from, GetShare(for_best, rating(best)));
	if (for_best == amount) return moved;
	const unsigned rest = for_best < amount ? amount - for_best : 0;
	return moved + PutIntoStation(second, from, GetShare(rest, half));
}
