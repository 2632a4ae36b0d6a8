/** What in the world still names a company. */
#pragma once

#include "cargo/cargopacket.h"
#include "cargo/subsidy.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "company/sign.h"
#include "grid/tile_map.h"
#include "road/road_map.h"
#include "station/station.h"
#include "town/town.h"
#include "vehicle/engine.h"
#include "vehicle/group.h"
#include "vehicle/vehicle.h"

/* T needs a pool to iterate over and an `owner`. Each match adds one. */
template <class T>
int CountOwnedBy(CompanyID company)
{
	int count = 0;
	for (const T *thing : T::Iterate()) count += thing->owner == company;
	return count;
}

/** Whether a company owns a tile, or a road on it. */
inline bool IsOwnedBy(TileIndex tile, CompanyID company)
{
	const TileType type = GetTileType(tile);
	/* Houses and industries are answered first, so that GetTileOwner is not asked about them. */
	if (type == MP_HOUSE || type == MP_INDUSTRY) return false;
	/* Road and tram tracks can have owners other than the tile's own, which is still compared at
	   the end. */
	if (type == MP_ROAD || type == MP_STATION || type == MP_TUNNELBRIDGE) {
		for (RoadType rt : {ROADTYPE_ROAD, ROADTYPE_TRAM}) {
			if (HasTileRoadType(tile, rt) && GetRoadOwner(tile, rt) == company) return true;
		}
	}
	return GetTileOwner(tile) == company;
}

/** How many things in the world still name a company. */
inline int CountTraces(CompanyID company)
{
	/* A sum rather than a yes or no; it is 0 when nothing that is looked at here names the company
	   any more. */
	int traces = CountOwnedBy<Vehicle>(company) + CountOwnedBy<BaseStation>(company) + CountOwnedBy<Sign>(company) +
				 CountOwnedBy<Group>(company);
	for (const Subsidy *s : Subsidy::Iterate()) traces += s->awarded == company;
	for (const CargoPacket *packet : CargoPacket::Iterate()) {
		traces += packet->source_type == ST_HEADQUARTERS && packet->source_id == company;
	}
	for (const Company *c : Company::Iterate()) {
		/* Adds the whole amount, so a company that holds two shares of another leaves two traces. */
		traces += static_cast<int>(GetAmountOwnedBy(c, company));
		/* The mark for "all" is ruled out first, or its bits would be read as single companies. */
		traces += c->offered_to != OFFERED_TO_ALL && HasBit(c->offered_to, company);
	}
	for (const Engine *e : Engine::Iterate()) {
		/* Without an exclusive preview the bit doesn't count, or each engine on sale to everyone
		   would be a trace. */
		traces += (e->flags & ENGINE_EXCLUSIVE_PREVIEW) != 0 && HasBit(e->available_to, company);
	}
	for (const Town *t : Town::Iterate()) {
		traces += HasBit(t->rated_companies, company) + HasBit(t->statue_companies, company);
		traces += t->exclusive_company == company;
		/* Ban and rating make one trace together, so a town adds at most four. */
		traces += t->ban_months[company] != 0 || t->ratings[company] != RATING_INITIAL;
	}
	for (TileIndex tile = 0; tile < MapSize(); tile++) traces += IsOwnedBy(tile, company);
	return traces;
}
