/**
 * Stations and depots of old savegames, and the vehicles that load there.
 */
#include <vector>

#include "cargo/cargopacket.h"
#include "cargo/cargopayment.h"
#include "company/company_base.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "saveload/check.h"
#include "saveload/convert.h"
#include "station/airport.h"
#include "station/depot.h"
#include "station/station.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "town/town.h"
#include "town/town_func.h"
#include "vehicle/order.h"
#include "vehicle/vehicle.h"

/** The length of the platforms and their number lay in one byte. */
void UnpackPlatformSize(Station *st, const SavegameVersion &from)
{
	TileArea &area = st->train_area;
	if (area.tile == 0 || area.h != 0) return;
	Require(area.tile < MapSize(), "Invalid place of platforms");
	const int bits = from.type == SGT_QVXD ? 4 : 3;
	const unsigned packed = area.w;
	area.w = GB(packed, bits, bits);
	area.h = GB(packed, 0, bits);
	if (GetRailStationAxis(area.tile) == AXIS_Y) std::swap(area.w, area.h);
}

/** Tile 0 stood for none. */
void ForgetMissingParts(Station *st)
{
	for (TileIndex *tile : {&st->airport_tile, &st->dock_tile}) {
		if (*tile == 0) *tile = INVALID_TILE;
	}
	if (st->train_area.tile == 0) st->train_area.Clear();
}

/** It had the number that a large airport has today, for which there may be no room on the map. */
void SetTypeOfOilRig(TileIndex tile)
{
	Station *st = IsOilRigTile(tile) ? Station::GetIfValid(GetStationIndex(tile)) : nullptr;
	if (st != nullptr) st->airport_type = AIRPORT_OILRIG;
}

/** Stations didn't list the looks that add-ons gave them, so a tile's number leads nowhere. */
void ForgetLookOfPlatform(TileIndex tile)
{
	if (IsRailStationTile(tile)) SetCustomStationSpecIndex(tile, 0);
}

static constexpr uint8_t NO_TYPE = 255; // of vehicles or industries

void ForgetLastVehicleType(Station *st) { st->last_vehicle_type = NO_TYPE; }
void ForgetNamingIndustry(Station *st) { st->name_industry_type = NO_TYPE; }

void ForgetLostStationOwner(Station *st)
{
	if (!Company::IsValidID(st->owner)) st->owner = OWNER_NONE;
}

/* Cargo. */

void SetPickupOfWaitingCargo(Station *st)
{
	for (GoodsEntry &goods : st->goods) {
		goods.last_speed = 0;
		if (!goods.cargo.Packets()->empty()) goods.flags |= GOODS_SUPPLIED;
	}
}

/** Where cargo comes from was told by its station alone. What has lost that comes from where it lies. */
static void FindOrigin(const CargoPacketList &packets, TileIndex place)
{
	for (CargoPacket *packet : packets) {
		const Station *source = Station::GetIfValid(packet->source_station);
		packet->source_tile = packet->loaded_at_tile = source != nullptr ? source->sign_tile : place;
	}
}

void FindOriginOfLoad(Vehicle *v) { FindOrigin(*v->cargo.Packets(), v->tile); }

void FindOriginOfWaitingCargo(Station *st)
{
	for (GoodsEntry &goods : st->goods) FindOrigin(*goods.cargo.Packets(), st->sign_tile);
}

void ForgetLostSource(CargoPacket *packet)
{
	if (!Station::IsValidID(packet->source_station)) packet->source_station = INVALID_STATION;
}

void FindAcceptance(Station *st) { UpdateStationAcceptance(st, false); }

/* Vehicles that load. */

void DropVehiclesThatDontLoad(Station *st)
{
	st->loading_vehicles.remove_if([](const Vehicle *v) { return !v->current_order.IsType(OT_LOADING); });
}

void PayLoadingVehicles(Station *st)
{
	for (Vehicle *v : st->loading_vehicles) {
		if (v->cargo_payment != nullptr) continue;
		Require(CargoPayment::CanAllocateItem(), "Too many payments for cargo");
		v->cargo_payment = CargoPayment::Create(v);
	}
}

/* Depots. */

/** Gives a depot's tiles its number; false when there is no depot. */
static bool NumberTiles(const Depot *depot)
{
	const TileIndex tile = depot->tile;
	if (tile >= MapSize()) return false;
	if (IsShipDepotTile(tile)) {
		const TileIndex other = GetOtherShipDepotTile(tile);
		if (other >= MapSize() || !IsShipDepotTile(other)) return false;
		_m[other].m2 = depot->index;
	} else if (!IsRailDepotTile(tile) && !IsRoadDepotTile(tile)) {
		return false;
	}
	_m[tile].m2 = depot->index;
	return true;
}

void NumberDepotTiles()
{
	std::vector<Depot *> lost;
	for (Depot *depot : Depot::Iterate()) {
		if (!NumberTiles(depot)) {
			lost.push_back(depot);
		} else if (!Town::IsValidID(depot->town)) {
			const Town *town = CalcClosestTownFromTile(depot->tile);
			depot->town = town != nullptr ? town->index : INVALID_TOWN;
		}
	}
	if (lost.empty()) return;
	RequireChains<Order>([](const Order *order) { return order->next; }, "Orders go round"); // they forget the depots
	for (Depot *depot : lost) {
		depot->tile = 0;
		depot->Destroy();
	}
}
