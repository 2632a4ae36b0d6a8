/*
 * Turns what the player clicked into an order for one vehicle, without sending it; the caller does
 * that. A tile is tried as the player's own depot first and as a station second, and a station
 * leads either to a waypoint order or to a stop with loading and platform flags. An order left
 * empty means that the vehicle cannot go there. The Ctrl key and the client settings are read at
 * the time of the call.
 */
#include "gui/vehicle/order_from_tile.h"

#include "command/acting.h"
#include "gfx/cursor.h"
#include "grid/tile_map.h"
#include "settings/client_settings.h"
#include "settings/game_settings.h"
#include "station/depot.h"
#include "station/station.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "vehicle/order.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/vehicle_cmd.h"

namespace {

OrderNonStopFlags GetPreferredNonStop(const Vehicle *v)
{
	return v->IsOnRailsOrRoad() && _settings_client.gui.new_nonstop ? ONSF_NO_STOP_AT_INTERMEDIATE_STATIONS
																	: ONSF_STOP_EVERYWHERE;
}

Order GetDepotOrder(const Vehicle *v, TileIndex tile)
{
	// An aircraft goes to a hangar, which is known by the number of its airport's station and not
	// of a depot.
	const DestinationID depot = v->type == VEH_AIRCRAFT ? GetStationIndex(tile) : Depot::GetByTile(tile)->index;
	const OrderDepotTypeFlags service = _ctrl_pressed ? ODTF_SERVICE : ODTF_MANUAL;
	Order order;
	order.MakeGoToDepot(depot, ODTF_PART_OF_ORDERS | service, GetPreferredNonStop(v));
	return order;
}

Order GetWaypointOrder(const BaseStation &waypoint)
{
	Order order;
	order.MakeGoToWaypoint(waypoint.index);
	const bool is_mine = (waypoint.facilities & FACILITY_TRAIN) != 0 && waypoint.owner == _local_company;
	// Ctrl turns the setting round: with `new_nonstop` on, a plain click passes without stopping
	// and a Ctrl click keeps the default.
	if (is_mine && _settings_client.gui.new_nonstop != _ctrl_pressed) order.SetNonStopType(ONSF_NO_STOP_AT_ANY);
	return order;
}

StationFacility GetNeededFacility(const Vehicle *v)
{
	switch (v->type) {
		case VEH_TRAIN: return FACILITY_TRAIN;
		case VEH_SHIP: return FACILITY_DOCK;
		case VEH_AIRCRAFT: return FACILITY_AIRPORT;
		default: return RoadVehicle::From(v)->IsBus() ? FACILITY_BUS_STOP : FACILITY_TRUCK_STOP;
	}
}

} // namespace

Order GetOrderFromTile(const Vehicle *v, TileIndex tile)
{
	const bool may_be_depot = _settings_game.order.gotodepot && IsDepotOf(v->type, tile);
	if (may_be_depot && GetTileOwner(tile) == _local_company) return GetDepotOrder(v, tile);
	return IsTileType(tile, MP_STATION) ? GetOrderToStation(v, *BaseStation::GetByTile(tile)) : Order{};
}

Order GetOrderToStation(const Vehicle *v, const BaseStation &st)
{
	if ((st.facilities & GetNeededFacility(v)) == 0) return {};
	if (st.IsWaypoint()) return GetWaypointOrder(st);
	// A station that belongs to nobody is open to all, a rival's is not.
	if (st.owner != _local_company && st.owner != OWNER_NONE) return {};

	Order order;
	order.MakeGoToStation(st.index);
	if (_ctrl_pressed) order.SetLoadType(OLF_FULL_LOAD_ANY);
	order.SetNonStopType(GetPreferredNonStop(v));
	const auto preferred = static_cast<OrderStopLocation>(_settings_client.gui.stop_location);
	order.SetStopLocation(v->type == VEH_TRAIN ? preferred : OSL_PLATFORM_FAR_END);
	return order;
}

Order GetOrderToNearestDepot(const Vehicle *v)
{
	Order order;
	order.MakeGoToDepot(0, ODTF_PART_OF_ORDERS, GetPreferredNonStop(v), ODAF_NEAREST_DEPOT);
	return order;
}
