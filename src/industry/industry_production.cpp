/**
 * Industries at work: every 256 ticks they produce, and the stations around take what waits.
 *
 * A tile hands cargo over in its own turn, so large industries are emptied more often. Nothing is lost between.
 */
#include <algorithm>

#include "base/math_func.h"
#include "base/random_func.h"
#include "catalogue/sounds.h"
#include "company/economy.h"
#include "industry/industry.h"
#include "industry/industry_build.h"
#include "industry/industry_func.h"
#include "industry/industrytype.h"
#include "newgrf/callbacks.h"
#include "newgrf/industries.h"
#include "settings/game_mode.h"
#include "sound/sound_func.h"
#include "station/station_func.h"
#include "viewport/viewport_func.h"

/** A felled tree creaks, and lands a little later. */
static void PlayTreeSounds()
{
	constexpr uint8_t FALLS = 74;
	constexpr uint8_t LANDS = 159;
	if (_industry_sound_ctr == 0) return;

	// The old value is compared: the fall sounds in the tick that finds 74, the landing 85 ticks
	// later in the one that finds 159, and then the counter rests at 0.
	const uint8_t ticks = _industry_sound_ctr++;
	if (ticks == FALLS) {
		SndPlayTileFx(SND_TREE_FALLS, _industry_sound_tile);
	} else if (ticks == LANDS) {
		_industry_sound_ctr = 0;
		SndPlayTileFx(SND_TREE_LANDS, _industry_sound_tile);
	}
}

static void PlayAmbientSound(const Industry *i)
{
	uint32_t r;
	if (!Chance16R(1, 14, r)) return;
	const std::vector<uint8_t> &sounds = GetIndustrySpec(i->type)->random_sounds;
	// The upper 16 random bits are scaled to the number of sounds, so the index stays below it:
	// with 3 sounds and 40000, 120000 >> 16 gives 1.
	if (!sounds.empty()) SndPlayTileFx(sounds[(sounds.size() * (r >> 16)) >> 16], i->location.tile);
}

/** What an add-on says about fields and trees. */
static bool AskAddonForSpecialEffect(Industry *i, uint32_t random, uint32_t effect)
{
	return GetIndustryCallback(CBID_INDUSTRY_SPECIAL_EFFECT, random, effect, i, i->type, i->location.tile) != 0;
}

static void PlantFieldNowAndThen(Industry *i, bool ask_addon)
{
	const uint32_t r = Random();
	// Without an add-on three random bits must all be 0, which is one chance in eight at each
	// call.
	const bool plant = ask_addon ? AskAddonForSpecialEffect(i, r, 0) : GB(r, 13, 3) == 0;
	if (plant) PlantRandomFarmField(i);
}

static void FellTreeNowAndThen(Industry *i, bool ask_addon)
{
	constexpr unsigned SEARCHED_SQUARE = 40;
	constexpr uint32_t CARGO_OF_A_TREE = 45;
	// This runs when the low eight bits of the counter are 0, so asking for nine fells a tree at
	// every second run, once in 512 ticks.
	const bool fell = ask_addon ? AskAddonForSpecialEffect(i, 0, 1) : GB(i->counter, 0, 9) == 0;
	TileIndex tile = i->location.tile;
	if (!fell || !IsTileType(tile, MP_INDUSTRY) || !IsIndustryCompleted(tile)) return;

	if (CircularTileSearch(&tile, SEARCHED_SQUARE, SearchLumberMillTrees)) {
		i->produced_waiting[0] = ClampToU16(i->produced_waiting[0] + CARGO_OF_A_TREE);
	}
}

/** The work of 256 ticks. */
static void ProduceIndustryGoods(Industry *i)
{
	const IndustrySpec *spec = GetIndustrySpec(i->type);
	if (spec->addon.Answers(CBID_INDUSTRY_PRODUCTION_256_TICKS)) IndustryProductionCallback(i, IPR_256_TICKS);
	for (size_t slot = 0; slot < INDUSTRY_NUM_OUTPUTS; slot++) {
		// The sum stops at the top of 16 bits: 65530 waiting and 15 more give 65535, where plain
		// storing would wrap round to 9.
		i->produced_waiting[slot] = ClampToU16(i->produced_waiting[slot] + i->production_rate[slot]);
	}

	const bool ask_addon = spec->addon.Answers(CBID_INDUSTRY_SPECIAL_EFFECT);
	if ((spec->behaviour & INDUSTRYBEH_PLANT_FIELDS) != 0) PlantFieldNowAndThen(i, ask_addon);
	if ((spec->behaviour & INDUSTRYBEH_CUT_TREES) != 0) FellTreeNowAndThen(i, ask_addon);

	TriggerIndustry(i, INDTILE_TRIG_INDUSTRY_TICK);
	StartStopIndustryTileAnimation(i, ANIM_TRIGGER_INDUSTRY_TICK);
}

void OnTick_Industry()
{
	PlayTreeSounds();
	// In the editor the tree sounds still run out, but industries stand still and their counters
	// do not move.
	if (_game_mode == GM_EDITOR) return;

	for (Industry *i : Industry::Iterate()) {
		// One chance in 14 every 64 ticks lets an industry with sounds be heard about once in 896
		// ticks.
		if (GB(i->counter, 0, 6) == 0) PlayAmbientSound(i);
		i->counter--;
		if (GB(i->counter, 0, 8) == 0) ProduceIndustryGoods(i);
	}
}

/** Offers what waits of one cargo to the stations; returns how much they took. */
static unsigned MoveCargo(Industry *i, size_t slot, StationFinder &stations)
{
	constexpr unsigned MOST_AT_ONCE = 255;
	unsigned amount = std::min<unsigned>(i->produced_waiting[slot], MOST_AT_ONCE);
	const CargoID cargo = i->produced_cargo[slot];
	// The amount must exceed the minimum: with a minimum of 5, five units keep waiting and six are
	// sent.
	if (amount <= GetIndustrySpec(i->type)->minimal_cargo || cargo == INVALID_CARGO) return 0;

	// The whole amount leaves the industry, even if a recession then halves what is counted and
	// offered: 101 units taken become 51.
	i->produced_waiting[slot] -= amount;
	if (_economy.IsRecession()) amount = (amount + 1) / 2;
	i->month_production[slot] = ClampToU16(i->month_production[slot] + amount);
	const unsigned moved = MoveGoodsToStation(cargo, amount, ST_INDUSTRY, i->index, stations.GetStations());
	i->month_transported[slot] = ClampToU16(i->month_transported[slot] + moved);
	return moved;
}

void MoveIndustryCargoToStations(TileIndex tile)
{
	Industry *const i = Industry::GetByTile(tile);
	StationFinder stations(i->location);
	bool any_moved = false;
	// The |= evaluates MoveCargo for each slot; a short-circuiting || would stop offering the
	// other cargos after the first success.
	for (size_t slot = 0; slot < INDUSTRY_NUM_OUTPUTS; slot++) any_moved |= MoveCargo(i, slot, stations) > 0;
	if (!any_moved || StartStopIndustryTileAnimation(i, ANIM_TRIGGER_CARGO_DISTRIBUTED)) return;

	/* Woods are cut down for it. */
	const uint8_t gfx = GetIndustryTileSpec(GetIndustryGfx(tile))->production_gfx;
	// MakeTileSpecs names such a look just for the grown woods, for example 17 for tile 16.
	if (gfx == IndustryTileSpec::NO_GFX) return;
	ResetIndustryConstructionStage(tile);
	SetIndustryCompleted(tile, true);
	SetIndustryGfx(tile, gfx);
	MarkTileDirtyByTile(tile);
}
