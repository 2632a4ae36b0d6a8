/**
 * The looks that a station's tiles have from add-ons.
 *
 * Tiles name their look by its place in the station's list. Invariant: a look stays there as long as some tile has it,
 * also while its add-on is missing.
 */
#include <algorithm>

#include "base/bitmath_func.h"
#include "newgrf/grf_file.h"
#include "newgrf/station_spec.h"
#include "station/base_station.h"
#include "station/station_map.h"

static bool IsFree(const StationSpecList &entry) { return entry.spec == nullptr && entry.grfid == 0; }

bool IsStationLookAvailable(const StationSpec *spec)
{
	return spec == nullptr || GetStationCallback(CBID_STATION_AVAILABILITY, 0, 0, spec, nullptr, INVALID_TILE) != 0;
}

int AllocateSpecToStation(const StationSpec *statspec, BaseStation *st, bool exec)
{
	constexpr ptrdiff_t FULL = 255; // entries, with the first one
	if (statspec == nullptr || st == nullptr) return 0;

	std::vector<StationSpecList> &list = st->spec_list;
	const auto first = list.begin() + (list.empty() ? 0 : 1);
	const ptrdiff_t place = std::max<ptrdiff_t>(1, std::find_if(first, list.end(), IsFree) - list.begin());
	if (place == FULL) {
		const auto same = std::ranges::find(list, statspec, &StationSpecList::spec);
		return same != list.end() ? static_cast<int>(same - list.begin()) : -1;
	}
	if (exec) {
		if (place >= std::ssize(list)) list.resize(place + 1);
		list[place] = {statspec, statspec->addon.file->grfid, static_cast<uint8_t>(statspec->addon.local_id)};
		st->spec_count = static_cast<uint8_t>(list.size());
		StationUpdateAnimTriggers(st);
	}
	return static_cast<int>(place);
}

void DeallocateSpecFromStation(BaseStation *st, uint8_t specindex)
{
	if (specindex == 0) return;
	for (TileIndex tile : st->train_area) {
		if (st->TileBelongsToRailStation(tile) && GetCustomStationSpecIndex(tile) == specindex) return;
	}
	std::vector<StationSpecList> &list = st->spec_list;
	list[specindex] = {};
	while (!list.empty() && IsFree(list.back())) list.pop_back();
	st->spec_count = static_cast<uint8_t>(list.size());
	StationUpdateAnimTriggers(st);
}

void StationUpdateAnimTriggers(BaseStation *st)
{
	st->anim_triggers = 0;
	for (const StationSpecList &entry : st->spec_list) {
		if (entry.spec != nullptr) st->anim_triggers |= entry.spec->addon.animation.triggers;
	}
}

const StationSpec *GetStationSpec(TileIndex tile)
{
	const uint8_t place = GetCustomStationSpecIndex(tile);
	if (place == 0) return nullptr;
	const std::vector<StationSpecList> &list = BaseStation::GetByTile(tile)->spec_list;
	return place < list.size() ? list[place].spec : nullptr;
}

/** Whether the look of a tile is one of those in a mask. */
static bool IsLookIn(uint8_t looks, TileIndex tile)
{
	const uint8_t look = GetStationGfx(tile);
	return look < 8 && HasBit(looks, look);
}

bool IsStationTileBlocked(TileIndex tile)
{
	const StationSpec *spec = GetStationSpec(tile);
	return spec != nullptr && IsLookIn(spec->blocked, tile);
}

bool IsStationTileElectrifiable(TileIndex tile)
{
	const StationSpec *spec = GetStationSpec(tile);
	return spec == nullptr || IsLookIn(spec->pylons, tile) || !IsLookIn(spec->wires, tile);
}
