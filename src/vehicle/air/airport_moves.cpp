/**
 * Aircraft at airports: at each position an aircraft asks the airport's ways where to go on in its state.
 *
 * Invariant: an aircraft moves towards a position only when it holds that position's blocks, and it gives the blocks of
 * the last one back when it has reached a position with others. Where a way leads against the traffic, it takes the
 * blocks of several positions at once.
 */
#include <algorithm>
#include <numeric>
#include <optional>

#include "base/bitmath_func.h"
#include "base/log.h"
#include "catalogue/sounds.h"
#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "command/news.h"
#include "command/script_event.h"
#include "newgrf/vehicles.h"
#include "settings/game_settings.h"
#include "sound/sound_func.h"
#include "station/airport.h"
#include "station/station.h"
#include "text/strings_func.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/air/flight.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle_stop.h"

namespace {

void AirportMove(Aircraft *v, const AirportFTAClass &airport);

/* Blocks. */

uint64_t GetBlocks(const AirportFTAClass &airport, uint8_t position) { return airport.layout[position].front().block; }

bool IsFirstRow(const AirportFTAClass &airport, const AirportFTA &row)
{
	return &row == &airport.layout[row.position].front();
}

/** Stops an aircraft when others hold some of these blocks. Where no station is, nobody is in its way. */
bool MustWait(Aircraft *v, uint64_t blocks)
{
	const Station *st = Station::GetIfValid(v->target_airport);
	if (st == nullptr || (st->airport_blocks & blocks) == 0) return false;
	v->speed = 0;
	v->speed_fraction = 0;
	return true;
}

void TakeBlocks(const Aircraft *v, uint64_t blocks)
{
	if (Station *st = Station::GetIfValid(v->target_airport)) st->airport_blocks |= blocks & ~AIRPORT_NO_BLOCK;
}

void GiveBlocksBack(const Aircraft *v, uint64_t blocks)
{
	if (Station *st = Station::GetIfValid(v->target_airport)) st->airport_blocks &= ~blocks;
}

/** Whether the way of a row is barred. */
bool AirportHasBlock(Aircraft *v, const AirportFTA &row, const AirportFTAClass &airport)
{
	const uint64_t next = GetBlocks(airport, row.next_position);
	if (GetBlocks(airport, row.position) == next) return false;
	const bool has_more = !IsFirstRow(airport, row) && row.block != AIRPORT_NO_BLOCK;
	return MustWait(v, has_more ? next | row.block : next);
}

/** The blocks that the way of a row takes besides those of the next position. */
uint64_t GetExtraBlocks(const AirportFTAClass &airport, const AirportFTA &row)
{
	const std::vector<AirportFTA> &rows = airport.layout[row.position];
	const auto first = rows.begin() + std::max<std::ptrdiff_t>(&row - rows.data(), 1);
	const auto found = std::find_if(
		first, rows.end(), [&row](const AirportFTA &r) { return r.heading == row.heading && r.block != 0; });
	return found == rows.end() ? 0 : found->block;
}

/** Takes what the way of a row needs; false when the aircraft must wait. */
bool AirportSetBlocks(Aircraft *v, const AirportFTA &row, const AirportFTAClass &airport)
{
	const uint64_t next = GetBlocks(airport, row.next_position);
	if ((next & ~GetBlocks(airport, row.position)) == 0) return true;

	uint64_t needed = next | GetExtraBlocks(airport, row);
	if (row.block == next) needed &= ~next; // it has taken them before
	if (MustWait(v, needed)) return false;
	if (next != AIRPORT_NO_BLOCK) TakeBlocks(v, needed);
	return true;
}

/** The row by which an aircraft in a state leaves a position; null when there is none. */
const AirportFTA *FindWay(const AirportFTAClass &airport, uint8_t position, uint8_t state)
{
	const std::vector<AirportFTA> &rows = airport.layout[position];
	if (rows.size() == 1) return &rows.front();
	const auto found = std::ranges::find_if(
		rows, [state](const AirportFTA &row) { return row.heading == state || row.heading == HEADING_ANY; });
	return found == rows.end() ? nullptr : &*found;
}

/* Terminals and helipads. */

constexpr unsigned FIRST_HELIPAD = MAX_TERMINALS;

/** Takes the first free one of some stands. */
bool TakeStand(Aircraft *v, unsigned from, unsigned count)
{
	const Station *st = Station::Get(v->target_airport);
	for (unsigned stand = from; stand < from + count; stand++) {
		const uint8_t block = _airport_terminal_flag[stand];
		if (HasBit(st->airport_blocks, block)) continue;
		v->state = _airport_terminal_state[stand];
		TakeBlocks(v, uint64_t{1} << block);
		return true;
	}
	return false;
}

/** Looks in the groups that can be entered from the aircraft's position; empty when that doesn't decide it. */
std::optional<bool> TakeStandOfGroup(
	Aircraft *v, const AirportFTAClass &airport, std::span<const uint8_t> groups, unsigned first_stand)
{
	const Station *st = Station::Get(v->target_airport);
	const std::vector<AirportFTA> &rows = airport.layout[v->position];
	for (const AirportFTA &row : std::span(rows).subspan(1)) {
		if (row.heading != HEADING_GROUP) return false;
		const uint8_t group = row.next_position;
		if ((st->airport_blocks & row.block) != 0 || group >= groups.size()) continue;
		const unsigned before = std::accumulate(groups.begin(), groups.begin() + group, 0u);
		if (TakeStand(v, first_stand + before, groups[group])) return true;
	}
	return std::nullopt;
}

bool AirportFindFreeTerminal(Aircraft *v, const AirportFTAClass &airport)
{
	const auto groups = airport.terminals;
	if (groups.size() > 1) {
		const std::optional<bool> decided = TakeStandOfGroup(v, airport, groups, 0);
		if (decided.has_value()) return *decided;
	}
	return TakeStand(v, 0, std::accumulate(groups.begin(), groups.end(), 0u));
}

bool AirportFindFreeHelipad(Aircraft *v, const AirportFTAClass &airport)
{
	const auto groups = airport.helipads;
	if (groups.empty()) return AirportFindFreeTerminal(v, airport);
	if (groups.size() == 1) return TakeStand(v, FIRST_HELIPAD, groups[0]);
	return TakeStandOfGroup(v, airport, groups, FIRST_HELIPAD).value_or(false);
}

bool FindFreeStand(Aircraft *v, const AirportFTAClass &airport)
{
	return v->subtype == AIR_HELICOPTER ? AirportFindFreeHelipad(v, airport) : AirportFindFreeTerminal(v, airport);
}

/* What happens at a position where an aircraft's state changes. */

uint8_t GetStateToTakeOff(const Aircraft *v)
{
	return v->subtype == AIR_HELICOPTER ? HEADING_HELI_TAKEOFF : HEADING_TAKEOFF;
}

void AircraftEventHandler_InHangar(Aircraft *v, const AirportFTAClass &airport)
{
	const AirportFTA &row = airport.layout[v->position].front();
	if (v->previous_position != v->position) {
		VehicleEnterDepot(v);
		v->state = row.heading;
		return;
	}

	Order &order = v->current_order;
	if (order.IsType(OT_GOTO_DEPOT) && v->IsStopped()) {
		order.Free();
		return;
	}
	if (!order.IsType(OT_GOTO_STATION) && !order.IsType(OT_GOTO_DEPOT)) return;
	if (AirportHasBlock(v, row, airport)) return;

	if (order.dest != v->target_airport) {
		v->state = GetStateToTakeOff(v);
	} else if (!FindFreeStand(v, airport)) {
		return;
	}
	AircraftLeaveHangar(v);
	AirportMove(v, airport);
}

void ReportFirstArrival(const Aircraft *v, Station *st)
{
	if ((st->arrived_vehicle_kinds & ARRIVED_AIRCRAFT) != 0) return;
	st->arrived_vehicle_kinds |= ARRIVED_AIRCRAFT;
	SetDParam(0, st->index);
	AddVehicleNewsItem(TXT_NEWS_FIRST_AIRCRAFT,
		v->owner == _local_company ? NEWS_SUB_ARRIVAL_OWN : NEWS_SUB_ARRIVAL_OTHER, v->index,
		{NEWS_REF_STATION, st->index});
	SendScriptEvent(v->owner, {.type = AI_ET_STATION_FIRST_VEHICLE, .vehicle = v->index, .station = st->index});
}

void ArriveAtStand(Aircraft *v, const AirportFTAClass &airport)
{
	if (!v->current_order.IsType(OT_GOTO_DEPOT)) {
		v->last_station = v->target_airport;
		ReportFirstArrival(v, Station::Get(v->target_airport));
		v->BeginLoading();
	}
	v->state = airport.layout[v->position].front().heading;

	const bool on_helipad = v->subtype == AIR_HELICOPTER && !airport.helipads.empty();
	if (on_helipad && _settings_game.order.serviceathelipad) VehicleServiceInDepot(v);
}

void AircraftEventHandler_AtTerminal(Aircraft *v, const AirportFTAClass &airport)
{
	if (v->previous_position != v->position) {
		ArriveAtStand(v, airport);
		return;
	}
	Order &order = v->current_order;
	if (order.IsType(OT_NOTHING)) return;
	if (AirportHasBlock(v, airport.layout[v->position].front(), airport)) return;

	bool to_hangar = false;
	switch (order.GetType()) {
		case OT_GOTO_STATION: break;
		case OT_GOTO_DEPOT: to_hangar = order.dest == v->target_airport; break;
		case OT_CONDITIONAL: return; // it will know in the next tick
		default:
			order.Free();
			to_hangar = HasHangar(Station::Get(v->target_airport));
			break;
	}
	v->state = to_hangar ? uint8_t{HEADING_HANGAR} : GetStateToTakeOff(v);
	AirportMove(v, airport);
}

void AircraftEventHandler_TakeOff(Aircraft *v, const AirportFTAClass &)
{
	if (!PlayVehicleSound(v, VSE_START)) SndPlayVehicleFx(Engine::Get(v->engine)->air.sound_effect, v);
	v->state = HEADING_START_TAKEOFF;
}

void AircraftEventHandler_StartTakeOff(Aircraft *v, const AirportFTAClass &)
{
	v->state = HEADING_END_TAKEOFF;
	v->UpdateDeltaXY(v->direction);
}

void AircraftEventHandler_EndTakeOff(Aircraft *v, const AirportFTAClass &)
{
	v->state = HEADING_FLYING;
	AircraftNextAirportPos_and_Order(v);
}

/** An aircraft that is due for a service visits a hangar, unless it is already on its way to one. */
void VisitHangarIfDue(Aircraft *v)
{
	if (v->NeedsAutomaticServicing()) SendToHangar(v, DEPOT_COMMAND_SERVICE | DEPOT_COMMAND_DONT_CANCEL);
}

void AircraftEventHandler_HeliTakeOff(Aircraft *v, const AirportFTAClass &)
{
	v->state = HEADING_FLYING;
	v->UpdateDeltaXY(v->direction);
	AircraftNextAirportPos_and_Order(v);
	VisitHangarIfDue(v);
}

bool MayLand(const Aircraft *v, const AirportFTAClass &airport)
{
	const Station *st = GetTargetAirportIfValid(v);
	if (st == nullptr || (st->owner != OWNER_NONE && st->owner != v->owner)) return false;
	const bool is_helicopter = v->subtype == AIR_HELICOPTER;
	return (airport.flags & (is_helicopter ? AirportFTAClass::FTA_HELICOPTERS : AirportFTAClass::FTA_PLANES)) != 0;
}

/** Begins to land when a runway or pad is free. */
bool Land(Aircraft *v, const AirportFTAClass &airport)
{
	const AirportHeading heading = v->subtype == AIR_HELICOPTER ? HEADING_HELI_LANDING : HEADING_LANDING;
	for (const AirportFTA &row : std::span(airport.layout[v->position]).subspan(1)) {
		if (row.heading != heading) continue;
		const uint16_t speed = v->speed;
		const uint8_t speed_fraction = v->speed_fraction;
		if (!AirportHasBlock(v, row, airport)) {
			v->state = heading;
			v->position = row.next_position;
			TakeBlocks(v, GetBlocks(airport, v->position));
			return true;
		}
		v->speed = speed; // nobody stops in the air
		v->speed_fraction = speed_fraction;
	}
	return false;
}

void AircraftEventHandler_Flying(Aircraft *v, const AirportFTAClass &airport)
{
	if (MayLand(v, airport) && Land(v, airport)) return;
	v->state = HEADING_FLYING;
	v->position = airport.layout[v->position].front().next_position;
}

void AircraftEventHandler_Landing(Aircraft *v, const AirportFTAClass &)
{
	v->state = HEADING_END_LANDING;
	v->UpdateDeltaXY(v->direction);
	if (!PlayVehicleSound(v, VSE_TOUCHDOWN)) SndPlayVehicleFx(SND_TYRES_ON_RUNWAY, v);
	VisitHangarIfDue(v);
}

void AircraftEventHandler_EndLanding(Aircraft *v, const AirportFTAClass &airport)
{
	if (AirportHasBlock(v, airport.layout[v->position].front(), airport)) return;
	if (v->current_order.IsType(OT_GOTO_STATION) && AirportFindFreeTerminal(v, airport)) return;
	v->state = HEADING_HANGAR; // others want to land
}

void AircraftEventHandler_HeliLanding(Aircraft *v, const AirportFTAClass &)
{
	v->state = HEADING_HELI_END_LANDING;
	v->UpdateDeltaXY(v->direction);
}

void AircraftEventHandler_HeliEndLanding(Aircraft *v, const AirportFTAClass &airport)
{
	if (AirportHasBlock(v, airport.layout[v->position].front(), airport)) return;
	if (v->current_order.IsType(OT_GOTO_STATION) && AirportFindFreeHelipad(v, airport)) return;
	v->state = HasHangar(Station::Get(v->target_airport)) ? HEADING_HANGAR : HEADING_HELI_TAKEOFF;
}

using StateHandler = void(Aircraft *v, const AirportFTAClass &airport);

/** By state; nobody is in state 0. */
constexpr StateHandler *_aircraft_state_handlers[MAX_HEADINGS + 1] = {
	nullptr,
	AircraftEventHandler_InHangar,
	AircraftEventHandler_AtTerminal,
	AircraftEventHandler_AtTerminal,
	AircraftEventHandler_AtTerminal,
	AircraftEventHandler_AtTerminal,
	AircraftEventHandler_AtTerminal,
	AircraftEventHandler_AtTerminal,
	AircraftEventHandler_AtTerminal,
	AircraftEventHandler_AtTerminal,
	AircraftEventHandler_TakeOff,
	AircraftEventHandler_StartTakeOff,
	AircraftEventHandler_EndTakeOff,
	AircraftEventHandler_HeliTakeOff,
	AircraftEventHandler_Flying,
	AircraftEventHandler_Landing,
	AircraftEventHandler_EndLanding,
	AircraftEventHandler_HeliLanding,
	AircraftEventHandler_HeliEndLanding,
	AircraftEventHandler_AtTerminal,
	AircraftEventHandler_AtTerminal,
	AircraftEventHandler_AtTerminal,
	AircraftEventHandler_AtTerminal,
};

/** Does what is to be done at the position in the aircraft's state. */
void ActAtPosition(Aircraft *v, const AirportFTAClass &airport)
{
	const uint8_t state = v->state;
	const uint8_t position = v->position;
	_aircraft_state_handlers[state](v, airport);
	if (v->state != HEADING_FLYING) v->previous_position = position;
	if (v->state != state || v->position != position) UpdateAircraftCache(v);
}

/** One step of the aircraft through its airport. */
void AirportMove(Aircraft *v, const AirportFTAClass &airport)
{
	if (v->state != HEADING_ANY && airport.layout[v->position].front().heading == v->state) {
		ActAtPosition(v, airport);
		return;
	}
	v->previous_position = v->position;
	const AirportFTA *way = FindWay(airport, v->position, v->state);
	if (way == nullptr || v->state == HEADING_ANY) {
		DEBUG(misc, 0, "[Ap] cannot move further on Airport! (pos %d state %d) for vehicle %d", v->position, v->state,
			v->index);
		JoinInTheAir(v);
	} else if (AirportSetBlocks(v, *way, airport)) {
		v->position = way->next_position;
		UpdateAircraftCache(v);
	}
}

/** The block of the terminal or helipad that an aircraft has taken. */
uint64_t GetBlockOfStand(uint8_t state)
{
	const auto stand = std::ranges::find(_airport_terminal_state, state);
	if (state == HEADING_ANY || stand == std::end(_airport_terminal_state)) return 0;
	return uint64_t{1} << _airport_terminal_flag[stand - std::begin(_airport_terminal_state)];
}

/** The blocks on the way ahead that an aircraft has taken long before it gets there. */
uint64_t GetBlocksTakenAhead(const Aircraft *v, const AirportFTAClass &airport)
{
	uint64_t taken = 0;
	uint64_t open = 0; // it will take them on its way
	uint8_t position = v->position;
	for (unsigned steps = 0; steps < airport.GetNumPositions(); steps++) {
		if (airport.layout[position].front().heading == v->state) break; // who knows what comes next
		const AirportFTA *way = FindWay(airport, position, v->state);
		if (way == nullptr) break;
		const uint64_t next = GetBlocks(airport, way->next_position);
		if (next != GetBlocks(airport, position)) {
			if (way->block == next) taken |= next & ~open;
			open |= next | GetExtraBlocks(airport, *way);
		}
		position = way->next_position;
	}
	return taken;
}

} // namespace

void LeaveAirportBlocks(const Aircraft *v)
{
	if (GetTargetAirportIfValid(v) == nullptr) return;
	const AirportFTAClass &airport = GetWays(v);
	uint64_t held = GetBlockOfStand(v->state);
	if (v->previous_position < airport.GetNumPositions()) held |= GetBlocks(airport, v->previous_position);
	if (v->position < airport.GetNumPositions()) {
		held |= GetBlocks(airport, v->position) | GetBlocksTakenAhead(v, airport);
	}
	GiveBlocksBack(v, held);
}

void JoinInTheAir(Aircraft *v)
{
	LeaveAirportBlocks(v);
	if (v->IsHidden()) AircraftLeaveHangar(v);
	v->state = HEADING_FLYING;
	UpdateAircraftCache(v);
	AircraftNextAirportPos_and_Order(v);
	v->tile = 0;
	SetAircraftPosition(v, v->x_pos, v->y_pos, GetAircraftFlyingAltitude(v));
}

void LeavePosition(Aircraft *v)
{
	const AirportFTAClass &airport = GetWays(v);
	const uint64_t left = GetBlocks(airport, v->previous_position);
	if (left != GetBlocks(airport, v->position)) GiveBlocksBack(v, left);
	AirportMove(v, airport);
}
