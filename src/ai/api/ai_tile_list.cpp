/*
 * Fills lists of tiles for scripts: by rectangle, by the parts of a station, or by where a station
 * would reach an industry. The size of an area is charged to the script's account or checked for
 * room before the area is walked. To find accepting places, a table of running counts is built
 * once, and each candidate tile then needs just four look-ups in it.
 */
#include "ai/api/ai_tile_list.h"

#include <algorithm>

#include "ai/api/checks.h"
#include "ai/script_convert.h"
#include "industry/industry.h"
#include "station/station.h"
#include "station/station_func.h"
#include "station/station_map.h"

namespace {

constexpr ScriptMember TILE_LIST[] = {
	CONSTRUCTOR(AITileList),
	METHOD(AITileList, AddRectangle),
	METHOD(AITileList, AddTile),
	METHOD(AITileList, RemoveRectangle),
	METHOD(AITileList, RemoveTile),
};

const ApiClass FILLED_LISTS[] = {
	FILLED_LIST(AITileList, AITileList_StationType),
	FILLED_LIST(AITileList, AITileList_IndustryAccepting),
	FILLED_LIST(AITileList, AITileList_IndustryProducing),
};

// The braces widen w first, so that the product is worked out in size_t: 2048 by 2048 tiles give
// 4194304.
size_t CountTiles(const TileArea &area) { return size_t{area.w} * area.h; }

bool IsPartOf(TileIndex tile, const Industry *industry)
{
	// The type is tested first, as only tiles of industries have an industry index to read.
	return IsTileType(tile, MP_INDUSTRY) && GetIndustryIndex(tile) == industry->index;
}

/** Counts the tiles of an area that accept some cargos, so that each of them is asked only once. */
class AcceptingTiles {
public:
	AcceptingTiles(const TileArea &area, std::span<const CargoID> cargos) : area(area), sums(GetSize(area))
	{
		for (TileIndex tile : area) {
			const CargoArray acceptance = GetAcceptanceAroundTiles(tile, 1, 1, 0);
			const bool accepts =
				std::ranges::any_of(cargos, [&](CargoID c) { return c != INVALID_CARGO && acceptance[c] > 0; });
			const unsigned x = TileX(tile) - TileX(area.tile);
			const unsigned y = TileY(tile) - TileY(area.tile);
			// The sums above and to the left overlap, so what both contain is taken off once. With
			// 2 above, 3 to the left and 1 in both, an accepting tile gets 1 + 2 + 3 - 1 = 5. Row
			// and column 0 stay 0, which spares the edges a special case.
			this->Sum(x + 1, y + 1) = accepts + this->Sum(x + 1, y) + this->Sum(x, y + 1) - this->Sum(x, y);
		}
	}

	unsigned CountWithin(const TileArea &part)
	{
		const unsigned x = TileX(part.tile) - TileX(this->area.tile);
		const unsigned y = TileY(part.tile) - TileY(this->area.tile);
		// The part must lie inside the area, or the indices leave the table. For 3 by 3 tiles at
		// offset 2, 1 this is Sum(5, 4) - Sum(5, 1) - Sum(2, 4) + Sum(2, 1).
		return this->Sum(x + part.w, y + part.h) - this->Sum(x + part.w, y) - this->Sum(x, y + part.h) +
			   this->Sum(x, y);
	}

private:
	static size_t GetSize(const TileArea &area)
	{
		constexpr size_t QUESTION = 16; // values that could be touched meanwhile
		const size_t size = (area.w + size_t{1}) * (area.h + size_t{1});
		// Runs while sums is being initialised, so the charge and the check come before the
		// allocation. An area of 10 by 6 needs 11 * 7 = 77 values and costs 1232.
		_scr_account->Charge(size * QUESTION);
		AIAbstractList::CheckRoomFor(size);
		return size;
	}

	/** Of the tiles in the first x columns and y rows. */
	uint32_t &Sum(unsigned x, unsigned y) { return this->sums[y * (this->area.w + size_t{1}) + x]; }

	const TileArea area;
	scrvector<uint32_t> sums;
};

} // namespace

const ApiClass AITileList::script_class("AITileList", TILE_LIST, &AIAbstractList::script_class);

void AITileList::AddRectangle(TileIndex tile_from, TileIndex tile_to)
{
	if (!IsValidTile(tile_from) || !IsValidTile(tile_to)) return;
	const TileArea area(tile_from, tile_to);
	// Asked for the whole rectangle before its first tile goes in, even if some tiles are in the
	// list already.
	CheckRoomFor(CountTiles(area));
	for (TileIndex tile : area) this->AddItem(tile);
}

void AITileList::AddTile(TileIndex tile)
{
	if (IsValidTile(tile)) this->AddItem(tile);
}

void AITileList::RemoveRectangle(TileIndex tile_from, TileIndex tile_to)
{
	if (!IsValidTile(tile_from) || !IsValidTile(tile_to)) return;
	const TileArea area(tile_from, tile_to);
	_scr_account->Charge(CountTiles(area));
	for (TileIndex tile : area) this->RemoveItem(tile);
}

void AITileList::RemoveTile(TileIndex tile)
{
	if (IsValidTile(tile)) this->RemoveItem(tile);
}

void AITileList_StationType(AITileList &list, StationID station, int32_t station_types)
{
	/* By StationType. */
	static constexpr int32_t PARTS[] = {FACILITY_TRAIN, FACILITY_AIRPORT, FACILITY_TRUCK_STOP, FACILITY_BUS_STOP,
		FACILITY_AIRPORT | FACILITY_DOCK, FACILITY_DOCK, FACILITY_NONE, FACILITY_NONE};

	const Station *st = KnownStation(station);
	if (st == nullptr || st->rect.IsEmpty()) return;
	const TileArea area(TileXY(st->rect.left, st->rect.top), TileXY(st->rect.right, st->rect.bottom));
	_scr_account->Charge(CountTiles(area));
	for (TileIndex tile : area) {
		// The rectangle around a station can also hold tiles that aren't its own.
		if (!IsTileType(tile, MP_STATION) || GetStationIndex(tile) != station) continue;
		// A type with two facilities matches on either of them.
		if ((PARTS[GetStationType(tile)] & station_types) != 0) list.AddItem(tile);
	}
}

void AITileList_IndustryAccepting(AITileList &list, IndustryID industry, int32_t radius)
{
	const Industry *i = Industry::GetIfValid(industry);
	if (i == nullptr || radius <= 0) return;
	radius = GetStationRadius(radius);
	const TileArea area = GetAreaAround(i->location, radius);
	// Grown by the radius a second time, because a station at the edge of the first area reaches
	// that much further.
	AcceptingTiles accepting(GetAreaAround(area, radius), i->accepted_cargo);
	for (TileIndex tile : area) {
		if (!IsValidTile(tile) || IsPartOf(tile, i)) continue;
		if (accepting.CountWithin(GetAreaAround(TileArea(tile, 1, 1), radius)) > 0) list.AddItem(tile);
	}
}

void AITileList_IndustryProducing(AITileList &list, IndustryID industry, int32_t radius)
{
	const Industry *i = Industry::GetIfValid(industry);
	if (i == nullptr || radius <= 0) return;
	// Also true when there are no cargo slots at all.
	if (std::ranges::all_of(i->produced_cargo, [](CargoID cargo) { return cargo == INVALID_CARGO; })) return;
	const TileArea area = GetAreaAround(i->location, GetStationRadius(radius));
	AIAbstractList::CheckRoomFor(CountTiles(area));
	for (TileIndex tile : area) {
		if (IsValidTile(tile) && !IsPartOf(tile, i)) list.AddItem(tile);
	}
}
