/** Land with industries where companies have stations, each of one rail tile. */
#pragma once

#include "station/station.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "support/industry_world.h"

class StationWorld : public IndustryWorld {
protected:
	/* Fills in by hand what a station of one tile needs. The tile stores the station's index, so
	   the station must be created first. */
	Station *FoundStation(TileIndex tile, Owner owner)
	{
		Station *st = Station::Create(tile);
		st->town = this->town;
		st->owner = owner;
		st->facilities = FACILITY_TRAIN;
		st->train_area = TileArea(tile, 1, 1);
		const int x = TileX(tile);
		const int y = TileY(tile);
		/* Both corners belong to the rect, so a station at (5, 7) has {5, 7, 5, 7}. */
		static_cast<Rect &>(st->rect) = {x, y, x, y};
		MakeRailStation(tile, owner, st->index, AXIS_X, 0, RAILTYPE_RAIL);
		return st;
	}
};
