/** Smoke of steam and diesel engines, and sparks of electric ones. */
#include "base/random_func.h"
#include "map/tunnel_map.h"
#include "newgrf/vehicles.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/engine.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_drive.h"

namespace {

/** What a part makes: its own wish, or what its engine's class does. */
EngineClass GetKind(const Train *u)
{
	const unsigned kind = GB(u->visual_effect, VE_KIND_SHIFT, 2);
	return kind == 0 ? Engine::Get(u->engine)->rail.engine_class : static_cast<EngineClass>(kind - 1);
}

bool CanSmoke(const Train *u)
{
	const bool no_own_effect = GB(u->visual_effect, VE_KIND_SHIFT, 2) == 0;
	if ((u->IsWagon() && no_own_effect) || u->IsHidden()) return false;
	if (IsRailDepotTile(u->tile) || IsTunnelTile(u->tile)) return false;
	return HasPowerOnRail(u->rail_type, GetRailType(u->tile));
}

/** Where along the part its chimney is. */
struct Place {
	int x;
	int y;
};

Place GetChimney(const Train *u)
{
	static constexpr int8_t _vehicle_smoke_pos[DIR_END] = {1, 1, 1, 0, -1, -1, -1, 0};
	int offset = (u->visual_effect & VE_POSITION_MASK) - VE_POSITION_MIDDLE;
	if ((u->rail_flags & TF_FLIPPED) != 0) offset = -offset;
	return {_vehicle_smoke_pos[u->direction] * offset, _vehicle_smoke_pos[(u->direction + 2) % DIR_END] * offset};
}

constexpr uint16_t DIESEL_IS_CLEAN = 40;
constexpr uint8_t SPARK_PERIOD = 4; ///< ticks; steam comes in every fourth of them

/** Most of the time no kind of engine makes anything. */
bool IsTimeToSmoke(const Train *u, uint16_t speed)
{
	return u->tick_counter % SPARK_PERIOD == 0 || speed <= DIESEL_IS_CLEAN;
}

/** Whether the part has just made something. */
bool MakeSmoke(const Train *u, uint16_t speed)
{
	constexpr int HEIGHT = 10;
	switch (GetKind(u)) {
		case EC_STEAM: {
			if (u->tick_counter % (4 * SPARK_PERIOD) != 0) return false;
			const Place chimney = GetChimney(u);
			CreateEffectVehicleRel(u, chimney.x, chimney.y, HEIGHT, EV_STEAM_SMOKE);
			return true;
		}
		case EC_DIESEL:
			if (speed > DIESEL_IS_CLEAN || !Chance16(15, 128)) return false;
			CreateEffectVehicleRel(u, 0, 0, HEIGHT, EV_DIESEL_SMOKE);
			return true;
		case EC_ELECTRIC:
			if (u->tick_counter % SPARK_PERIOD != 0 || !Chance16(1, 45)) return false;
			CreateEffectVehicleRel(u, 0, 0, HEIGHT, EV_ELECTRIC_SPARK);
			return true;
		default: return false;
	}
}

} // namespace

void MakeTrainSmoke(Train *v)
{
	if ((v->status & VS_TRAIN_SLOWING) != 0 || v->speed < 2) return;
	bool is_heard = false;
	for (const Train *u = v; u != nullptr; u = u->Next()) {
		if ((u->visual_effect & VE_NO_EFFECT) != 0 || !IsTimeToSmoke(u, v->speed)) continue;
		if (CanSmoke(u) && MakeSmoke(u, v->speed)) is_heard = true;
	}
	if (is_heard) PlayVehicleSound(v, VSE_VISUAL_EFFECT);
}
