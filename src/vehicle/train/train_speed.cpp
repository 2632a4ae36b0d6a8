/**
 * How fast trains are: two models of acceleration, and what slows them down.
 *
 * The original model gives each train one acceleration, and takes speed away in turns and on slopes. The realistic one
 * balances forces in each step, and limits the speed in curves, at platforms and in depots. All numbers are 32 bits
 * wide, and the products of very strong trains wrap around.
 */
#include <algorithm>

#include "base/log.h"
#include "base/math_func.h"
#include "grid/tile_type.h"
#include "rail/rail.h"
#include "settings/client_settings.h"
#include "settings/game_settings.h"
#include "station/station_map.h"
#include "vehicle/train/train.h"
#include "window/window_func.h"

namespace {

constexpr int NO_LIMIT = 0xFFFF;
constexpr int MAGLEV = 2; ///< RailtypeInfo::acceleration_kind

constexpr int32_t Wrap(int64_t value) { return static_cast<int32_t>(value); }

bool IsBraking(const Train *v) { return v->IsStopped() || (v->rail_flags & (TF_REVERSING | TF_STUCK)) != 0; }

bool HasRealisticAcceleration()
{
	switch (_settings_game.vehicle.train_acceleration_model) {
		case TAM_ORIGINAL: return false;
		case TAM_REALISTIC: return true;
		default: NOT_REACHED();
	}
}

uint32_t GetWeight(const Train *v) { return std::max(v->consist_weight, 1U); }

/** Of the air, and of rails below wheels. */
uint32_t GetResistance(const Train *v, uint32_t speed, bool is_maglev)
{
	const uint32_t air = v->air_drag_area * 120 * speed * speed;
	if (is_maglev) return air / 20000;
	const uint32_t weight = GetWeight(v);
	const uint32_t standing = Wrap(int64_t{weight} * 13) / 10;
	return v->axle_resistance + standing + weight * 35 * speed / 1000 + air / 10000;
}

/** What pulls the train down its slopes. */
uint32_t GetIncline(const Train *front)
{
	uint32_t incline = 0;
	for (const Train *u = front; u != nullptr; u = u->Next()) {
		if ((u->rail_flags & TF_GOING_UP) != 0) incline += u->slope_force;
		if ((u->rail_flags & TF_GOING_DOWN) != 0) incline -= u->slope_force;
	}
	return incline;
}

int32_t GetForce(const Train *v, int32_t speed, bool is_maglev, int32_t resistance)
{
	const int32_t power = Wrap(int64_t{v->consist_power} * 746);
	if (speed > 0 && is_maglev) return power / 25;

	const int32_t wanted = speed > 0 ? Wrap(int64_t{power / speed} * 22) / 10 : power;
	const bool has_grip = is_maglev || IsBraking(v);
	const int32_t force = has_grip ? wanted : std::min(wanted, Wrap(v->max_tractive_effort));
	if (speed > 0) return force;
	return std::max(force, Wrap(int64_t{resistance} + int64_t{GetWeight(v)} * 8)); // every train starts
}

/** How fast a train may come to the place where it stops. */
int GetPlatformLimit(const Train *v, int limit)
{
	constexpr int TILE = TILE_SIZE;
	constexpr int USUAL = 120;
	constexpr int PER_TILE = 25;
	int ahead;
	int length;
	const int stop = GetTrainStopLocation(GetStationIndex(v->tile), v->tile, v, &ahead, &length);
	const int tiles_left = ahead / TILE - (length - stop) / TILE;
	if (tiles_left <= 0) return limit;

	const int step = v->speed / (tiles_left + 1);
	const int platform_limit = v->speed - step < limit ? v->speed - step / 10 : USUAL;
	return std::min(limit, std::max(platform_limit, PER_TILE * tiles_left));
}

/** The bends between neighbouring parts, from the front to the end. */
class Bends {
public:
	explicit Bends(const Train *front)
	{
		int position = 0;
		for (const Train *u = front; u->Next() != nullptr; u = u->Next()) {
			this->Add(DirDifference(u->Next()->direction, u->direction), position++);
		}
	}

	int GetSpeedLimit() const
	{
		if (this->pairs == 0 || this->limit <= SHARP) return this->limit;
		if (this->left == 1 && this->right == 1) return NO_LIMIT; // it only changes to the next track
		const int missing = 13 - Clamp(this->distances / this->pairs, 1, 12);
		return 232 - missing * missing;
	}

private:
	static constexpr int SHARP = 88;
	static constexpr int RIGHT_ANGLE = 61;

	int limit = NO_LIMIT;
	int left = 0; ///< bends of an eighth of a turn, as the next one
	int right = 0;
	int last = -1; ///< where the last one of them was
	int pairs = 0;
	int distances = 0;

	void Add(DirDiff turn, int position)
	{
		if (turn == DIRDIFF_90LEFT || turn == DIRDIFF_90RIGHT) this->limit = RIGHT_ANGLE;
		if (turn != DIRDIFF_45LEFT && turn != DIRDIFF_45RIGHT) return;

		(turn == DIRDIFF_45LEFT ? this->left : this->right)++;
		if (this->last >= 0) {
			this->pairs++;
			this->distances += position - this->last;
			if (position - this->last == 1) this->limit = SHARP;
		}
		this->last = position;
	}
};

/** What the original model takes from the speed, in 256ths, and what a step down gives. */
struct Slowdown {
	uint8_t small_turn;
	uint8_t large_turn;
	uint8_t climb;
	uint8_t descent;
};
constexpr Slowdown _railtype_slowdown[] = {
	{64, 128, 64, 2}, // rail
	{64, 128, 64, 2}, // electric
	{64, 128, 64, 2}, // monorail
	{0, 128, 64, 2},  // maglev
};
const Slowdown &GetSlowdown(const Train *v)
{
	return _railtype_slowdown[v->rail_type < std::size(_railtype_slowdown) ? v->rail_type : RAILTYPE_RAIL];
}

/** The less way there is left, the slower. */
constexpr uint16_t _breakdown_speeds[16] = {225, 210, 195, 180, 165, 150, 135, 120, 105, 90, 75, 60, 45, 30, 15, 15};

void SlowDown(Train *v, unsigned step)
{
	v->status |= VS_TRAIN_SLOWING;
	v->speed = std::min(v->speed, _breakdown_speeds[step & 15]);
}

} // namespace

bool HasTractiveEffort(RailType rail_type)
{
	return HasRealisticAcceleration() && GetRailTypeInfo(rail_type)->acceleration_kind != MAGLEV;
}

void Train::UpdateAcceleration()
{
	this->max_speed = this->track_max_speed;
	this->acceleration = Clamp(this->consist_power / GetWeight(this) * 4, 1U, 255U);
}

int Train::GetAcceleration() const
{
	const bool is_maglev = GetRailTypeInfo(this->rail_type)->acceleration_kind == MAGLEV;
	const int32_t speed = this->speed * 10 / 16;
	const int32_t resistance = Wrap(4 * (GetResistance(this, speed, is_maglev) + GetIncline(this)));
	const int32_t force = GetForce(this, speed, is_maglev, resistance);
	const int32_t weight = Wrap(GetWeight(this));
	if (IsBraking(this)) return std::min(Wrap(-int64_t{force} - resistance), -10000) / weight;
	return Wrap(int64_t{force} - resistance) / (2 * weight);
}

int Train::GetCurveSpeedLimit() const
{
	if (!HasRealisticAcceleration()) return NO_LIMIT;
	int limit = Bends(this).GetSpeedLimit();
	if (limit == NO_LIMIT) return limit;
	limit += limit / 2 * GetRailTypeInfo(this->rail_type)->curve_speed_factor;
	return this->can_tilt ? limit + limit / 5 : limit;
}

int Train::GetCurrentMaxSpeed() const
{
	int limit = this->curve_speed_limit;
	const bool stops_here =
		IsRailStationTile(this->tile) && this->current_order.ShouldStopAtStation(this, GetStationIndex(this->tile));
	if (stops_here) limit = GetPlatformLimit(this, limit);
	for (const Train *u = this; u != nullptr; u = u->Next()) {
		if (u->track_bits != TRACK_BIT_DEPOT) continue;
		limit = std::min<int>(limit, MAX_SPEED_IN_DEPOT);
		break;
	}
	return std::min<int>(limit, this->track_max_speed);
}

int Train::UpdateSpeed()
{
	int change;
	if (HasRealisticAcceleration()) {
		this->max_speed = this->GetCurrentMaxSpeed();
		change = this->GetAcceleration();
	} else {
		change = this->acceleration * (IsBraking(this) ? -4 : 2);
	}
	const int fraction = this->speed_fraction + change;
	this->speed_fraction = fraction;

	/* Who is too fast slows down bit by bit. */
	const int limit = this->speed > this->max_speed ? this->speed - this->speed / 10 - 1 : this->max_speed;
	this->speed = Clamp(this->speed + (fraction >> 8), 0, limit);

	const int way = this->speed * 3 / 4 + this->progress;
	this->progress = 0;
	return way;
}

void SetLastSpeed(Train *v, int speed)
{
	const int before = v->last_shown_speed;
	if (speed == before) return;
	v->last_shown_speed = speed;
	if (_settings_client.gui.vehicle_speed || (before == 0) != (speed == 0)) {
		SetWindowWidgetDirty(WCL_VEHICLE_VIEW, v->index, VVW_START_STOP);
	}
}

void SlowDownInTurn(Train *front, Direction before)
{
	if (HasRealisticAcceleration()) return;
	const DirDiff turn = DirDifference(before, front->direction);
	if (turn == DIRDIFF_SAME) return;
	const bool is_small = turn == DIRDIFF_45LEFT || turn == DIRDIFF_45RIGHT;
	const Slowdown &slowdown = GetSlowdown(front);
	front->speed -= (is_small ? slowdown.small_turn : slowdown.large_turn) * front->speed >> 8;
}

void ChangeSpeedOnSlope(Train *front, uint8_t height_before)
{
	if (HasRealisticAcceleration() || front->z_pos == height_before) return;
	const Slowdown &slowdown = GetSlowdown(front);
	if (front->z_pos > height_before) {
		front->speed -= slowdown.climb * front->speed >> 8;
	} else if (front->speed + slowdown.descent <= front->max_speed) {
		front->speed += slowdown.descent;
	}
}

void SlowDownToBreakDown(Train *front)
{
	if (front->breakdown_counter > 1) {
		SlowDown(front, ~front->breakdown_counter >> 4);
	} else {
		front->status &= ~VS_TRAIN_SLOWING;
	}
}

int GetWayAlongTile(const Train *front)
{
	const int x = front->x_pos % TILE_SIZE;
	const int y = front->y_pos % TILE_SIZE;
	switch (front->direction) {
		case DIR_N: return 23 - x - y;
		case DIR_NE: return 15 - x;
		case DIR_E: return y - x + 8;
		case DIR_SE: return y;
		case DIR_S: return x + y - 7;
		case DIR_SW: return x;
		case DIR_W: return x - y + 8;
		default: return 15 - y;
	}
}

void SlowDownToLineEnd(Train *front) { SlowDown(front, GetWayAlongTile(front)); }
