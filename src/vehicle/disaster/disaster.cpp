/**
 * Disasters: when they come, and what all kinds have in common.
 *
 * Invariant: a disaster ends by itself, and is sent elsewhere when its target goes first. Only a saucer may wait for
 * years: above a depot from which its prey doesn't come out.
 */
#include "vehicle/disaster/disaster.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <vector>

#include "base/bitmath_func.h"
#include "base/date_func.h"
#include "base/random_func.h"
#include "catalogue/sounds.h"
#include "catalogue/sprites.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "grid/tile_map.h"
#include "industry/industry.h"
#include "map/land.h"
#include "rail/signal.h"
#include "settings/game_settings.h"
#include "sound/sound_func.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/disaster/steps.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/vehicle_move.h"
#include "vehicle/vehicle_position.h"

// Counts down the days to the next disaster, starts a random kind that fits the year, and then
// runs and places the vehicles it consists of. DisasterDailyLoop calls the start function of a
// kind, which builds a chain of parts with CreateDisasterVehicle or CreateDisasterFlyer. Tick then
// looks up the function for the subtype of a part, and that function moves the whole chain through
// SetDisasterVehiclePos. The tables here are indexed by subtype, so their rows must keep the order
// of DisasterSubtype.
uint16_t _disaster_delay;

namespace {

// A kind is possible from first_year up to the year before end_year: one with 1930 and 1955 may
// still come in 1954.
struct DisasterKind {
	void (*start)();
	Year first_year;
	Year end_year; ///< the first one without it
};

// The periods overlap: in 1945 the airship, the small saucer and the small submarine are possible.
// Before 1930 and from 2100 on there is nothing to choose from.
constexpr DisasterKind _disasters[] = {
	{Disaster_Zeppeliner_Init, 1930, 1955},
	{Disaster_Small_Ufo_Init, 1940, 1970},
	{Disaster_Airplane_Init, 1960, 1990},
	{Disaster_Helicopter_Init, 1970, 2000},
	{Disaster_Big_Ufo_Init, 2000, 2100},
	{Disaster_Small_Submarine_Init, 1940, 1965},
	{Disaster_Big_Submarine_Init, 1975, 2010},
	{Disaster_CoalMine_Init, 1950, 1985},
};

// A null entry means that the part does nothing by itself and stays until its chain is moved or
// deleted.
constexpr std::array<bool (*)(DisasterVehicle *), DST_END> _disastervehicle_tick_procs = {
	DisasterTick_Zeppeliner,
	nullptr, // shadows only follow
	DisasterTick_Ufo,
	nullptr,
	DisasterTick_Airplane,
	nullptr,
	DisasterTick_Helicopter,
	nullptr,
	DisasterTick_Helicopter_Rotors,
	DisasterTick_Big_Ufo,
	nullptr,
	DisasterTick_Big_Ufo_Destroyer,
	nullptr,
	DisasterTick_Submarine,
	DisasterTick_Submarine,
};

/** Pictures by direction: every `directions` of them share one. */
struct DisasterImages {
	SpriteID first;
	// The default yields 0 for any valid direction when divided, hence a single picture. With 2,
	// direction 5 gives 5 / 2 = 2, the third picture.
	uint8_t directions = DIR_END;
};

constexpr DisasterImages _disaster_images[DST_END] = {
	{SPR_ZEPPELIN},
	{SPR_ZEPPELIN},
	{SPR_UFO_SMALL},
	{SPR_UFO_SMALL},
	{SPR_JET_ATTACK},
	{SPR_JET_ATTACK},
	{SPR_HELICOPTER_ATTACK},
	{SPR_HELICOPTER_ATTACK},
	{SPR_ROTOR + 1},
	{SPR_UFO_BIG},
	{SPR_UFO_BIG},
	{SPR_JET_HUNTER},
	{SPR_JET_HUNTER},
	{SPR_SUBMARINE_SMALL, 2},
	{SPR_SUBMARINE_BIG, 2},
};

SpriteID GetDisasterImage(const DisasterVehicle *v)
{
	if (v->image_override != 0) return v->image_override;
	const DisasterImages &images = _disaster_images[v->subtype];
	return images.first + v->direction / images.directions;
}

void PlacePart(DisasterVehicle *part, int x, int y, int z)
{
	part->x_pos = x;
	part->y_pos = y;
	part->z_pos = z;
	// Worked out even for places beyond the map, where flyers start and end, so it must not be
	// used there to read the map.
	part->tile = TileVirtXY(x, y);
	VehicleMove(part, true);
}

void PlaceShadow(DisasterVehicle *shadow, const DisasterVehicle *v)
{
	// Zero at least, for ground that is higher than the vehicle.
	const int height = std::max(v->z_pos - GetGroundBelow(v->x_pos, v->y_pos - 1), 0);
	// The higher it flies, the further off the shadow falls: 135 above the ground gives 1 + 135 /
	// 8 = 17 units, on the ground it is 1.
	const int y = v->y_pos - 1 - height / 8;
	shadow->direction = v->direction;
	shadow->image = v->image;
	// The ground is measured again at the shadow's own place, so that it follows slopes there.
	PlacePart(shadow, v->x_pos, y, GetGroundBelow(v->x_pos, y));
}

// 730 to 1241 days, which is two to nearly three and a half years.
void ResetDisasterDelay() { _disaster_delay = GB(Random(), 0, 9) + 730; }

bool IsPlayersCompany(Owner owner) { return Company::IsValidID(owner) && !Company::IsValidAiID(owner); }

} // namespace

/* When they come. */

void StartupDisasters() { ResetDisasterDelay(); }

void DisasterDailyLoop()
{
	// The counter is unsigned and must be at least 1 here: from 0 it would wrap to 65535.
	// StartupDisasters and the reset below see to that.
	_disaster_delay--;
	if (_disaster_delay != 0) return;
	// Comes before the setting is looked at, so the countdown goes on while disasters are off, and
	// switching them on doesn't set one off at once.
	ResetDisasterDelay();
	if (_settings_game.difficulty.disasters == 0) return;

	std::vector<const DisasterKind *> possible;
	for (const DisasterKind &kind : _disasters) {
		if (_cur_year >= kind.first_year && _cur_year < kind.end_year) possible.push_back(&kind);
	}
	// A kind that finds no target or no room starts nothing, and the next chance comes after
	// another full delay.
	if (!possible.empty()) possible[RandomRange(possible.size())]->start();
}

/* Their parts. */

void DisasterVehicle::UpdateDeltaXY(Direction)
{
	this->box_x_offset = this->box_y_offset = -1;
	this->box_x_extent = this->box_y_extent = 2;
	this->box_z_extent = 5;
}

bool DisasterVehicle::Tick()
{
	const auto tick = _disastervehicle_tick_procs[this->subtype];
	// False means that the vehicle has deleted itself and must not be used any more.
	return tick == nullptr || tick(this);
}

/** Whether a vehicle heads for the border beyond which it vanishes. Ufos turn by themselves. */
static bool HasSoundDirection(const DisasterVehicle *v)
{
	switch (v->subtype) {
		case DST_ZEPPELIN: return v->direction == DIR_SE;
		case DST_AIRPLANE: return v->direction == DIR_NE;
		case DST_HELICOPTER:
		case DST_BIG_UFO_DESTROYER: return v->direction == DIR_SW;
		case DST_SMALL_SUBMARINE:
		// Holds just for the four directions along an axis, as the way there and back loses the
		// others. A submarine looks at the tile ahead in such a direction and turns by 90 degrees,
		// so it keeps to them.
		case DST_BIG_SUBMARINE: return v->direction == DiagDirToDir(DirToDiagDir(v->direction));
		default: return true;
	}
}

bool DisasterVehicle::IsSound() const
{
	// The ranges come first because the subtype is used as an index into the tables and the
	// direction picks the picture.
	if (this->subtype >= DST_END || this->direction >= DIR_END || !HasSoundDirection(this)) return false;
	// Next() hands out the following part as a disaster vehicle, which must be true.
	if (this->next != nullptr && this->next->type != VEH_DISASTER) return false;
	const uint32_t target = this->dest_tile;
	switch (this->subtype) {
		case DST_SMALL_UFO: {
			// While it roams, the target is a tile; afterwards it is the index of the road vehicle
			// it hunts.
			if (this->Stage() == 0) return target < MapSize();
			const RoadVehicle *prey = RoadVehicle::GetIfValid(target);
			return prey != nullptr && prey->IsRoadVehFront();
		}
		case DST_AIRPLANE:
		// In stages 1 and 2 a bomber looks its industry up without a check. Before and after them
		// the number has no meaning.
		case DST_HELICOPTER: return this->Stage() == 0 || this->Stage() > 2 || Industry::IsValidID(target);
		case DST_BIG_UFO: return target < MapSize();
		case DST_BIG_UFO_DESTROYER: {
			// Needed until the shot; after that the fighter just flies on.
			const DisasterVehicle *ufo = DisasterVehicle::GetIfValid(this->big_ufo_destroyer_target);
			return this->Stage() != 0 || (ufo != nullptr && ufo->subtype == DST_BIG_UFO);
		}
		default: return true;
	}
}

DisasterVehicle *CreateDisasterVehicle(int x, int y, int z, Direction direction, DisasterSubtype subtype)
{
	DisasterVehicle *v = DisasterVehicle::Create();
	v->subtype = subtype;
	v->direction = direction;
	v->owner = OWNER_NONE;
	v->status = VS_UNCLICKABLE;
	v->UpdateDeltaXY(direction);
	// Needs subtype and direction, so it follows them.
	v->image = GetDisasterImage(v);
	PlacePart(v, x, y, z);
	MarkSingleVehicleDirty(v);
	return v;
}

DisasterVehicle *CreateDisasterFlyer(int x, int y, Direction direction, DisasterSubtype subtype)
{
	DisasterVehicle *v = CreateDisasterVehicle(x, y, DISASTER_FLYING_HEIGHT, direction, subtype);
	// Relies on the enum, where the shadow of a flyer comes right after it. Its proper place is
	// found with the first move.
	DisasterVehicle *shadow = CreateDisasterVehicle(x, y, 0, direction, static_cast<DisasterSubtype>(subtype + 1));
	shadow->status |= VS_SHADOW;
	v->SetNext(shadow);
	return v;
}

void SetDisasterVehiclePos(DisasterVehicle *v, int x, int y, int z)
{
	// Before the shadow is placed, because that copies the picture.
	v->image = GetDisasterImage(v);
	PlacePart(v, x, y, z);

	DisasterVehicle *shadow = v->Next();
	// Submarines have none.
	if (shadow == nullptr) return;
	PlaceShadow(shadow, v);
	// A third part exists for the helicopter alone: its rotors.
	if (shadow->Next() != nullptr) PlacePart(shadow->Next(), x, y, z + HEIGHT_OF_CABIN);
}

void MoveOneStep(DisasterVehicle *v)
{
	const GetNewVehiclePosResult to = GetNewVehiclePos(v);
	SetDisasterVehiclePos(v, to.x, to.y, v->z_pos);
}

void MoveOneStepTowards(DisasterVehicle *v, int x, int y)
{
	v->direction = GetDirectionTowards(v, x, y);
	MoveOneStep(v);
}

/* Places. */

int GetRandomColumn() { return TileX(Random()) * TILE_SIZE + TILE_SIZE / 2; }

TileIndex GetTileOnMap(int x, int y)
{
	const int side_x = MapMaxX() * TILE_SIZE;
	const int side_y = MapMaxY() * TILE_SIZE;
	// The last row and column of the map count as outside. The bounds are tested before the
	// conversion, which can't tell a negative coordinate from one on the map.
	if (x < 0 || y < 0 || x >= side_x || y >= side_y) return INVALID_TILE;
	const TileIndex tile = TileVirtXY(x, y);
	return IsValidTile(tile) ? tile : INVALID_TILE;
}

int GetDistance(const Vehicle *v, int x, int y) { return std::abs(v->x_pos - x) + std::abs(v->y_pos - y); }

/* Damage. */

void ShowLargeExplosion(const Vehicle *v)
{
	CreateEffectVehicleRel(v, 0, 7, 8, EV_EXPLOSION_LARGE);
	SndPlayVehicleFx(SND_EXPLOSION, v);
}

static void ClearAs(Owner owner, TileIndex tile)
{
	// The role lasts as long as this object, so the command below runs in the name of that owner.
	const ActAs actor(owner);
	DoCommand(tile, {}, DCF_EXECUTE, CMD_LANDSCAPE_CLEAR);
}

void DisasterClearSquare(TileIndex tile)
{
	if (EnsureNoVehicleOnGround(tile).Failed()) return;
	switch (GetTileType(tile)) {
		case MP_RAILWAY:
			// Rails of computer players, and those without a company, stay.
			if (!IsPlayersCompany(GetTileOwner(tile))) return;
			ClearAs(OWNER_WATER, tile);
			// Taking up rails may change signal blocks, so the signals are brought up to date
			// right away.
			UpdateSignalsInBuffer();
			break;
		case MP_HOUSE: ClearAs(OWNER_NONE, tile); break;
		case MP_TREES:
		case MP_CLEAR: DoClearSquare(tile); break;
		// Whatever isn't listed stays as it is, such as industries, stations and roads.
		default: break;
	}
}
