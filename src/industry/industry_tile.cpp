/**
 * Industry tiles: they are built up, work, and change their look.
 *
 * Invariant: an industry is removed as a whole, whichever of its tiles is cleared.
 */
#include "base/random_func.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/land.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "command/script_event.h"
#include "company/cheat.h"
#include "company/economy.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "industry/industry.h"
#include "industry/industry_animation.h"
#include "industry/industry_build.h"
#include "industry/industry_draw.h"
#include "industry/industry_gfx.h"
#include "industry/industrytype.h"
#include "map/animated_tile.h"
#include "map/autoslope.h"
#include "map/water.h"
#include "newgrf/callbacks.h"
#include "newgrf/grf_file.h"
#include "newgrf/industries.h"
#include "station/station_func.h"
#include "vehicle/effectvehicle.h"
#include "viewport/viewport_func.h"

// Supplies the table of handlers through which the program draws, clears, reshapes, queries and
// runs a tile of an industry. They find the industry by its tile and the look through
// GetIndustryGfx, and callbacks of add-ons may replace values from the tile's spec. The tile loop
// carries a tile through its life: construction by counter and stage, then OnTileCompleted, and on
// later turns cargo, animation, a change of look or work. State lives in the map and in the
// Industry, so each handler must check or know that the tile is still an industry before it reads
// it.
static unsigned GetSlopeZ_Industry(TileIndex tile, unsigned, unsigned) { return GetTileMaxZ(tile); }

static Foundation GetFoundation_Industry(TileIndex tile, Slope tileh)
{
	if (tileh == SLOPE_FLAT) return FOUNDATION_NONE;
	const IndustryGfx gfx = GetIndustryGfx(tile);
	const std::optional<uint16_t> answer =
		GetIndustryTileCallback(CBID_INDTILE_DRAW_FOUNDATIONS, 0, 0, gfx, Industry::GetByTile(tile), tile);
	// Only an explicit 0 does without a foundation. An empty answer is not equal to 0, so tiles
	// without the callback are levelled.
	return answer == 0 ? FOUNDATION_NONE : FOUNDATION_LEVELED;
}

/* Clearing. */

static bool MayBeFlooded(TileIndex tile)
{
	const IndustrySpec *spec = GetIndustrySpec(GetIndustryType(tile));
	// Either the type or the single look can keep water out: one built on water, or a look with
	// NO_WATER_CHECK, does not flood.
	return (spec->behaviour & INDUSTRYBEH_BUILT_ONWATER) == 0 &&
		   (GetIndustryTileSpec(GetIndustryGfx(tile))->refused_slopes & IndustryTileSpec::NO_WATER_CHECK) == 0;
}

static CommandCost ClearTile_Industry(TileIndex tile, DoCommandFlag flags)
{
	Industry *const i = Industry::GetByTile(tile);
	const IndustrySpec *spec = GetIndustrySpec(i->type);
	if (flags & DCF_NO_STRUCTURES) return CommandCost(TXT_ERROR_INDUSTRY_IN_THE_WAY, {0, spec->name_text});

	const bool is_flood = _current_company == OWNER_WATER;
	// Companies need the editor or the cheat. Water skips this test, but has to pass MayBeFlooded
	// instead.
	if (!is_flood && _game_mode != GM_EDITOR && !_cheats.remove_anything.value) return CMD_ERROR;
	if (is_flood && !MayBeFlooded(tile)) return CMD_ERROR;

	const CommandCost cost(EXPENSES_CONSTRUCTION, spec->GetRemovalCost());
	if (flags & DCF_EXECUTE) {
		// Sent before Destroy, because the event takes its number from the industry.
		BroadcastScriptEvent({.type = AI_ET_INDUSTRY_CLOSE, .industry = i->index});
		i->Destroy();
	}
	return cost;
}

/** Whether an add-on wants the land under one of its tiles to stay. */
static bool DoesAddonRefuseAutoslope(TileIndex tile)
{
	const IndustryGfx gfx = GetIndustryGfx(tile);
	// No answer counts as 0, which lets the land change.
	return GetIndustryTileCallback(CBID_INDTILE_AUTOSLOPE, 0, 0, gfx, Industry::GetByTile(tile), tile).value_or(0) != 0;
}

static CommandCost TerraformTile_Industry(TileIndex tile, DoCommandFlag flags, unsigned z_new, Slope tileh_new)
{
	const bool has_steep_slope = IsSteepSlope(GetTileSlope(tile)) || IsSteepSlope(tileh_new);
	// The height of the highest corner: flat land has it at z_new, any other slope that is not
	// steep one TILE_HEIGHT above. Steep slopes reach higher, so they are ruled out first.
	const unsigned top = z_new + (tileh_new == SLOPE_FLAT ? 0 : TILE_HEIGHT);
	// The building may stay if its top keeps its height, as its foundation fills what is below.
	// The add-on is asked last, only when all else allows it.
	if (AutoslopeEnabled() && !has_steep_slope && top == GetTileMaxZ(tile) && !DoesAddonRefuseAutoslope(tile)) {
		return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_FOUNDATION_BUILD]);
	}
	// Otherwise the land must be cleared first, under the rules of ClearTile_Industry.
	return DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR);
}

/* What others see. */

static void AddAcceptedCargo_Industry(TileIndex tile, CargoArray &acceptance, uint32_t *always_accepted)
{
	const IndustryGfx gfx = GetIndustryGfx(tile);
	const IndustryTileSpec *spec = GetIndustryTileSpec(gfx);
	Industry *const i = Industry::GetByTile(tile);

	std::array<CargoID, INDUSTRY_NUM_INPUTS> cargos = std::to_array(spec->accepted_cargo);
	if (const std::optional<uint16_t> types = GetIndustryTileCallback(CBID_INDTILE_ACCEPT_CARGO, 0, 0, gfx, i, tile)) {
		for (size_t slot = 0; slot < cargos.size(); slot++) {
			// Five bits for each slot: 0x0C41 holds 1, 2 and 3, numbers that the add-on's own file
			// translates into cargos.
			cargos[slot] = GetCargoTranslation(GB(*types, slot * 5, 5), spec->addon.file);
		}
	}
	std::array<uint8_t, INDUSTRY_NUM_INPUTS> eighths = std::to_array(spec->acceptance);
	if (const std::optional<uint16_t> amounts =
			GetIndustryTileCallback(CBID_INDTILE_CARGO_ACCEPTANCE, 0, 0, gfx, i, tile)) {
		// Four bits for each slot: 0x0048 gives 8, 4 and 0 eighths, so the third slot then accepts
		// nothing.
		for (size_t slot = 0; slot < eighths.size(); slot++) eighths[slot] = GB(*amounts, slot * 4, 4);
	}

	for (size_t slot = 0; slot < cargos.size(); slot++) {
		const CargoID cargo = cargos[slot];
		// Must come before the sum, since INVALID_CARGO is no index into it.
		if (cargo == INVALID_CARGO || eighths[slot] == 0) continue;
		// Added rather than set, so that several tiles can together reach a full acceptance.
		acceptance[cargo] += eighths[slot];
		/* What the industry has no use for, its people have. */
		const bool wanted = std::ranges::find(i->accepted_cargo, cargo) != i->accepted_cargo.end();
		if (!wanted) SetBit(*always_accepted, cargo);
	}
}

static void GetTileDesc_Industry(TileIndex tile, TileDesc *td)
{
	const Industry *i = Industry::GetByTile(tile);
	const IndustrySpec *spec = GetIndustrySpec(i->type);
	td->owners[0] = i->owner;
	td->text = spec->name_text;
	if (!IsIndustryCompleted(tile)) {
		// The name has to be saved as a parameter before the next line replaces the text around
		// it.
		td->text_params[0] = td->text;
		td->text = TXT_LAND_TILE_UNDER_CONSTRUCTION;
	}
	td->grf_name = GetAddonName(spec->addon.file);
}

static TrackStatus GetTileTrackStatus_Industry(TileIndex, TransportType, unsigned, DiagDirection) { return 0; }

static bool ClickTile_Industry(TileIndex tile)
{
	ShowIndustryViewWindow(GetIndustryIndex(tile));
	return true;
}

static void ChangeTileOwner_Industry(TileIndex tile, Owner old_owner, Owner new_owner)
{
	Industry *const i = Industry::GetByTile(tile);
	// Only the founder changes, not the owner. INVALID_OWNER means that nobody takes over, and is
	// stored as OWNER_NONE. Further tiles of the same industry then no longer match old_owner, so
	// repeated calls do no harm.
	if (i->founder == old_owner) i->founder = new_owner == INVALID_OWNER ? OWNER_NONE : new_owner;
}

/* The turn of a tile. */

/** The northern one of the two tiles of a helipad becomes a station. */
static void FinishOilRig(TileIndex tile)
{
	const TileIndex other = tile + TileDiffXY(0, 1);
	// The type is tested first, as the neighbour may be no industry at all. Comparing the numbers
	// keeps adjoining industries apart. The southern helipad tile finds no helipad beyond it and
	// stays as it is.
	const bool is_north = IsTileType(other, MP_INDUSTRY) && GetIndustryIndex(other) == GetIndustryIndex(tile) &&
						  GetIndustryGfx(other) == GFX_RIG_HELIPAD;
	if (is_north) BuildOilRig(tile);
}

/** What begins when a built-in building is finished. */
static void OnTileCompleted(TileIndex tile)
{
	const IndustryGfx gfx = GetIndustryGfx(tile);
	switch (gfx) {
		case GFX_POWER_CHIMNEY:
			CreateEffectVehicle(
				TileX(tile) * TILE_SIZE + 15, TileY(tile) * TILE_SIZE + 14, GetTileMaxZ(tile) + 59, EV_CHIMNEY_SMOKE);
			break;
		case GFX_RIG_HELIPAD: FinishOilRig(tile); break;
		case GFX_TOY_PRESS:
		case GFX_BUBBLE_CATCHER:
		case GFX_TOFFEE_HAMMER:
			SetIndustryAnimationFrame(tile, 0);
			SetIndustryAnimationLoop(tile, 0);
			break;
		default:
			// A range, for which the switch has no label. AddAnimatedTile ignores a tile that is
			// already listed.
			if (gfx >= GFX_FOUNTAIN_FIRST && gfx <= GFX_FOUNTAIN_LAST) AddAnimatedTile(tile);
			break;
	}
}

static void AdvanceIndustryTileConstruction(TileIndex tile)
{
	constexpr unsigned STEPS_OF_A_STAGE = 4;
	const unsigned counter = GetIndustryConstructionCounter(tile) + 1;
	// A stage takes four turns: from 0 the counter is stored as 1, 2 and 3, then 4 % 4 puts it
	// back to 0 and the stage rises.
	SetIndustryConstructionCounter(tile, counter % STEPS_OF_A_STAGE);
	if (counter < STEPS_OF_A_STAGE) return;

	const unsigned stage = GetIndustryConstructionStage(tile) + 1;
	SetIndustryConstructionStage(tile, stage);
	StartStopIndustryTileAnimation(tile, ANIM_TRIGGER_CONSTRUCTION_STAGE, Random());
	if (stage == INDUSTRY_COMPLETED) SetIndustryCompleted(tile, true);
	MarkTileDirtyByTile(tile);
	// Has to be last: a helipad may become a station here, and the tile can then no longer be used
	// as an industry's.
	if (stage == INDUSTRY_COMPLETED) OnTileCompleted(tile);
}

static void TileLoop_Industry(TileIndex tile)
{
	if (IsTileOnWater(tile)) {
		TileLoop_Water(tile);
		// The water's turn may have removed the industry, so the type is tested again before
		// anything of it is read.
		if (!IsTileType(tile, MP_INDUSTRY)) return;
	}
	// Comes before the test for completion, so tiles under construction are triggered too.
	TriggerIndustryTile(tile, INDTILE_TRIG_TILE_LOOP);

	if (!IsIndustryCompleted(tile)) {
		AdvanceIndustryTileConstruction(tile);
		// A tile that was finished just now starts to work on its next turn.
		return;
	}
	// In the editor tiles are still built up, but finished ones neither send cargo nor change.
	if (_game_mode == GM_EDITOR) return;

	MoveIndustryCargoToStations(tile);
	// If this returns true the turn ends here, with neither a new look nor work.
	if (StartStopIndustryTileAnimation(tile, ANIM_TRIGGER_TILE_LOOP, Random())) return;

	const uint8_t next = GetIndustryTileSpec(GetIndustryGfx(tile))->next_gfx;
	if (next != IndustryTileSpec::NO_GFX) {
		ResetIndustryConstructionStage(tile);
		SetIndustryGfx(tile, next);
		MarkTileDirtyByTile(tile);
		return;
	}
	// Reached only by finished tiles whose look has no successor.
	StartIndustryTileWork(tile);
}

// Without extern a const object would be private to its file, and no table elsewhere could refer
// to it. Null entries mean that there is no handler.
extern const TileTypeProcs _tile_type_industry_procs = {
	.draw_tile = DrawTile_Industry,
	.get_slope_z = GetSlopeZ_Industry,
	.clear_tile = ClearTile_Industry,
	.add_accepted_cargo = AddAcceptedCargo_Industry,
	.get_tile_desc = GetTileDesc_Industry,
	.get_tile_track_status = GetTileTrackStatus_Industry,
	.click_tile = ClickTile_Industry,
	.animate_tile = AnimateTile_Industry,
	.tile_loop = TileLoop_Industry,
	.change_tile_owner = ChangeTileOwner_Industry,
	.add_produced_cargo = nullptr,
	.vehicle_enter_tile = nullptr,
	.get_foundation = GetFoundation_Industry,
	.terraform_tile = TerraformTile_Industry,
};
