/**
 * A jet that bombs oil refineries, and a helicopter that bombs factories.
 *
 * Invariant: an industry under attack exists; when it closes, the attack is over.
 */
#include "base/bitmath_func.h"
#include "base/random_func.h"
#include "catalogue/sounds.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/news.h"
#include "command/news.h"
#include "industry/industry.h"
#include "industry/industry_map.h"
#include "industry/industrytype.h"
#include "sound/sound_func.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "vehicle/disaster/steps.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/vehicle_move.h"
#include "viewport/viewport_func.h"

namespace {

// Flies a jet or a helicopter straight along the x axis over an industry that one of the init
// functions has picked. In a tick, Attack moves the bomber one step, deletes it once it has left
// the map, and otherwise runs the step for its stage. LookAhead stores the index of an industry in
// dest_tile and opens fire, Fire wrecks that industry after a countdown, and LetTargetBurn adds
// explosions until the bomber merely flies on. BeginStage restarts age, which counts ticks in one
// stage and explosions in another. The attack steps look the industry up without a check, so
// ReleaseDisastersTargetingIndustry has to run before an industry disappears.
enum Stage : uint16_t {
	SEARCHES,
	FIRES,
	HAS_HIT,
	LEAVES,
};

/** What tells the jet from the helicopter. */
struct Bomber {
	SpriteID firing_image;
	// The sign also tells HasLeft which border ends the flight: negative means towards lower x.
	int ahead; ///< along x, in which it flies: where it looks for its target
	StringID news;
	IndustryBehaviour target;
};

constexpr Bomber JET = {SPR_JET_ATTACK + 1, -240, TXT_NEWS_DISASTER_REFINERY, INDUSTRYBEH_AIRPLANE_ATTACKS};
constexpr Bomber HELICOPTER = {SPR_HELICOPTER_ATTACK + 1, 240, TXT_NEWS_DISASTER_FACTORY, INDUSTRYBEH_CHOPPER_ATTACKS};

bool IsTarget(const Industry *i, const Bomber &bomber)
{
	return (GetIndustrySpec(i->type)->behaviour & bomber.target) != 0;
}

const Industry *ChooseTarget(const Bomber &bomber)
{
	const Industry *found = nullptr;
	for (const Industry *i : Industry::Iterate()) {
		// The first candidate is taken at once, so null means that there is none. Later ones
		// replace it with a chance of one half: of three, the first two end up with 1/4 each and
		// the last with 1/2.
		if (IsTarget(i, bomber) && (found == nullptr || Chance16(1, 2))) found = i;
	}
	return found;
}

/** Flies across the middle of the target. */
int GetWayOver(const Industry *target) { return TileY(target->location.tile) * TILE_SIZE + 37; }

bool HasLeft(const DisasterVehicle *v, const Bomber &bomber)
{
	// Only the border ahead counts. Both bombers start beyond the opposite one, where a test of
	// both sides would delete them at once.
	if (bomber.ahead < 0) return v->x_pos < -10 * static_cast<int>(TILE_SIZE);
	return v->x_pos > static_cast<int>(MapSizeX() * TILE_SIZE) + DISASTER_WAY_OUT;
}

void LookAhead(DisasterVehicle *v, const Bomber &bomber)
{
	const TileIndex tile = GetTileOnMap(v->x_pos + bomber.ahead, v->y_pos);
	// Near a border the spot ahead lies outside the map, so this test has to come before the tile
	// is read.
	if (tile == INVALID_TILE || !IsTileType(tile, MP_INDUSTRY)) return;
	// This may be an industry that is no target. It does no harm, because dest_tile isn't used as
	// long as the stage is SEARCHES.
	v->dest_tile = GetIndustryIndex(tile);
	if (IsTarget(Industry::GetByTile(tile), bomber)) v->BeginStage(FIRES);
}

/** All of it must be built anew. */
void Wreck(const Industry *i)
{
	for (const TileIndex tile : i->location) {
		// The location is a rectangle, which may also hold bare ground or tiles of a neighbour;
		// those are left alone. The type is tested first because other tiles have no industry
		// index.
		if (!IsTileType(tile, MP_INDUSTRY) || GetIndustryIndex(tile) != i->index) continue;
		ResetIndustryConstructionStage(tile);
		MarkTileDirtyByTile(tile);
	}
}

void Fire(DisasterVehicle *v, const Bomber &bomber)
{
	constexpr int TICKS_UNTIL_IT_HITS = 112;
	v->age++;
	// Age began at 0 with this stage, so the hit comes in its 112th tick, and once only.
	if (v->age != TICKS_UNTIL_IT_HITS) return;
	const Industry *i = Industry::Get(v->dest_tile);
	v->BeginStage(HAS_HIT);
	Wreck(i);
	SetDParam(0, i->town->index);
	AddIndustryNewsItem(bomber.news, NEWS_SUB_ACCIDENT, i->index);
	SndPlayTileFx(SND_EXPLOSION, i->location.tile);
}

void LetTargetBurn(DisasterVehicle *v)
{
	constexpr int EXPLOSIONS = 55;
	// One explosion in four ticks, counted by age: 55 of them take about 220 ticks.
	if (v->tick_counter % 4 != 0) return;
	const TileIndex tile = Industry::Get(v->dest_tile)->location.tile;
	const uint32_t r = Random();
	// Separate bits of one random number give offsets of 0 to 63 along x and y, and a height of 0
	// to 15.
	const int x = TileX(tile) * TILE_SIZE + GB(r, 0, 6);
	const int y = TileY(tile) * TILE_SIZE + GB(r, 6, 6);
	CreateEffectVehicleAbove(x, y, GB(r, 12, 4), EV_EXPLOSION_SMALL);
	v->age++;
	if (v->age >= EXPLOSIONS) v->BeginStage(LEAVES);
}

bool Attack(DisasterVehicle *v, const Bomber &bomber)
{
	v->tick_counter++;
	// Bit 2 changes every four ticks, so the picture flickers: usual for ticks 0 to 3, firing for
	// 4 to 7. It is set before the move because that is when the picture is worked out.
	v->image_override = v->Stage() == FIRES && HasBit(v->tick_counter, 2) ? bomber.firing_image : 0;
	MoveOneStep(v);
	// The vehicle is gone after this, so nothing below may touch it, and false tells the caller.
	if (HasLeft(v, bomber)) return Vanish(v);

	switch (v->Stage()) {
		case SEARCHES: LookAhead(v, bomber); break;
		case FIRES: Fire(v, bomber); break;
		case HAS_HIT: LetTargetBurn(v); break;
		default: break;
	}
	return true;
}

} // namespace

void Disaster_Airplane_Init()
{
	if (!Vehicle::CanAllocateItem(2)) return;
	const Industry *target = ChooseTarget(JET);
	if (target == nullptr) return;
	const int x = MapSizeX() * TILE_SIZE + DISASTER_WAY_OUT;
	CreateDisasterFlyer(x, GetWayOver(target), DIR_NE, DST_AIRPLANE);
}

void Disaster_Helicopter_Init()
{
	constexpr int BEYOND_MAP = -16 * static_cast<int>(TILE_SIZE);
	// Body, shadow and rotors.
	if (!Vehicle::CanAllocateItem(3)) return;
	const Industry *target = ChooseTarget(HELICOPTER);
	if (target == nullptr) return;
	const int y = GetWayOver(target);
	DisasterVehicle *v = CreateDisasterFlyer(BEYOND_MAP, y, DIR_SW, DST_HELICOPTER);
	// The rotors must be third in the chain: SetDisasterVehiclePos takes the second part for the
	// shadow and lifts the third above the cabin.
	v->Next()->SetNext(CreateDisasterVehicle(BEYOND_MAP, y, 140, DIR_SW, DST_HELICOPTER_ROTORS));
}

bool DisasterTick_Airplane(DisasterVehicle *v) { return Attack(v, JET); }
bool DisasterTick_Helicopter(DisasterVehicle *v) { return Attack(v, HELICOPTER); }

bool DisasterTick_Helicopter_Rotors(DisasterVehicle *v)
{
	constexpr SpriteID FIRST = SPR_ROTOR + 1;
	constexpr SpriteID LAST = SPR_ROTOR + 3;
	v->tick_counter++;
	if (v->tick_counter % 2 != 0) return true;
	// Runs through the three pictures from FIRST to LAST and starts again. The body's tick moves
	// the rotors but leaves their picture alone.
	v->image = v->image >= LAST ? FIRST : v->image + 1;
	VehicleMove(v, true);
	return true;
}

void ReleaseDisastersTargetingIndustry(IndustryID industry)
{
	for (DisasterVehicle *v : DisasterVehicle::Iterate()) {
		const bool is_bomber = v->subtype == DST_AIRPLANE || v->subtype == DST_HELICOPTER;
		// While it searches, dest_tile may name an industry that it merely passed, so such a
		// bomber goes on searching.
		if (is_bomber && v->Stage() != SEARCHES && v->dest_tile == industry) v->BeginStage(LEAVES);
	}
}
