/** What stations and waypoints have in common: their pool, and where their labels stand. */
#include "station/base_station.h"

#include "command/acting.h"
#include "company/company_base.h"
#include "grid/landscape.h"
#include "station/station_build.h"
#include "station/station_func.h"
#include "vehicle/vehiclelist.h"
#include "window/window_func.h"
#include "window/window_type.h"

// Owns the pool that stations and waypoints share, and works out where their labels stand. A tile
// leads to its object through the number in m2. A label hangs on sign_tile, which
// UpdateStationSignCoord keeps within the station's rectangle.
StationPool _station_pool("Station");

BaseStation *BaseStation::GetByTile(TileIndex tile) { return BaseStation::GetIfValid(_m[tile].m2); }

void BaseStation::PostDestructor(size_t) { InvalidateWindowData(WCL_SELECT_STATION, 0); }

void InitializeStations() { _station_pool.CleanPool(); }

void BaseStation::DeleteVehicleListWindow(VehicleType type) const
{
	// The window number includes a company, so the local one stands in when the owner isn't a
	// company.
	const Owner company = Company::IsValidID(this->owner) ? this->owner : _local_company;
	const auto close = [&](VehicleListKind kind) {
		DeleteWindowById(GetWindowClassForVehicleType(type), MakeVehicleListNumber(kind, type, company, this->index));
	};
	close(this->IsWaypoint() ? VLK_WAYPOINT : VLK_STATION);
	if (type == VEH_AIRCRAFT) close(VLK_DEPOT); // of its hangars
}

Point BaseStation::GetLabelPoint() const
{
	constexpr int HEIGHT = 32; // above the ground
	const int x = TileX(this->sign_tile) * TILE_SIZE;
	const int y = TileY(this->sign_tile) * TILE_SIZE;
	// For x = 32, y = 80 and ground at 8 this gives 2 * 48 = 96 across and 112 - 8 - 32 = 72 down.
	return {2 * (y - x), x + y - static_cast<int>(GetSlopeZ(x, y)) - HEIGHT};
}

void UpdateStationSignCoord(BaseStation *st)
{
	const StationRect &rect = st->rect;
	if (rect.IsEmpty()) return; // the label stays where the last part was
	const int x = TileX(st->sign_tile);
	const int y = TileY(st->sign_tile);
	// With columns 10 to 14, a label at 17 moves to 14; one inside stays.
	st->sign_tile = TileXY(Clamp(x, rect.left, rect.right), Clamp(y, rect.top, rect.bottom));
	st->UpdateVirtCoord();
}

void UpdateAllStationVirtCoords()
{
	for (BaseStation *st : BaseStation::Iterate()) st->UpdateVirtCoord();
}
