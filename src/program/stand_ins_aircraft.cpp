/**
 * Stand-ins for aircraft.
 */
#include "program/stand_in.h"
#include "vehicle/air/aircraft.h"

// None of these bodies touches the aircraft or station it is given, so callers find positions,
// orders and caches as they left them. Questions get a constant: zero, a truth value, a null
// pointer or INVALID_TILE.
STAND_IN void Aircraft::MarkDirty() {}
STAND_IN void Aircraft::UpdateDeltaXY(Direction) {}
STAND_IN SpriteID Aircraft::GetImage(Direction) const { return 0; }
STAND_IN Money Aircraft::GetRunningCost() const { return 0; }
STAND_IN bool Aircraft::IsInDepot() const { return false; }
STAND_IN bool Aircraft::Tick() { return true; }
STAND_IN void Aircraft::OnNewDay() {}
STAND_IN unsigned Aircraft::Crash(bool) { return 0; }
STAND_IN TileIndex Aircraft::GetOrderStationLocation(StationID) { return INVALID_TILE; }
// The three results behind the pointers stay unwritten, so a caller may not read them after false.
STAND_IN bool Aircraft::FindClosestDepot(TileIndex *, DestinationID *, bool *) { return false; }
STAND_IN void UpdateAircraftCache(Aircraft *) {}
// Callers must be ready for null, whatever the aircraft's orders say.
STAND_IN Station *GetTargetAirportIfValid(const Aircraft *) { return nullptr; }
STAND_IN void AircraftNextAirportPos_and_Order(Aircraft *) {}
STAND_IN void HandleMissingAircraftOrders(Aircraft *) {}
STAND_IN int GetAircraftFlyingAltitude(const Aircraft *) { return 0; }
STAND_IN void SetAircraftPosition(Aircraft *, int, int, int) {}
STAND_IN SpriteID GetRotorImage(const Aircraft *) { return 0; }
STAND_IN void HandleAircraftEnterHangar(Aircraft *) {}
STAND_IN void UpdateAirplanesOnNewStation(const Station *) {}
