/**
 * Land that companies own, and their headquarters.
 *
 * Invariant: a company has one headquarters of four tiles, and its `hq_tile` is the north one.
 */
#include "cargo/cargopacket.h"
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "company/performance.h"
#include "grid/tilearea_type.h"
#include "map/land.h"
#include "map/unmovable.h"
#include "map/unmovable_map.h"
#include "station/station_build.h"
#include "vehicle/vehicle_position.h"
#include "viewport/viewport_func.h"
#include "window/window_func.h"

// Buys and sells single tiles of land, and builds, enlarges and takes away company headquarters.
// Each command works out its cost in any case, but changes the map only when the flags hold
// DCF_EXECUTE. CmdBuildCompanyHQ brings the rest together: DestroyCompanyHQ removes the old
// building, a new one of the smallest size is placed, and UpdateCompanyHQ raises it to the
// company's score. They share the company's hq_tile, where INVALID_TILE means that it has no
// headquarters.
CommandCost CmdPurchaseLandArea(TileIndex tile, DoCommandFlag flags, const NoFields &)
{
	constexpr int PRICE_FACTOR = 10;
	if (IsUnmovableTile(tile, UNMOVABLE_OWNED_LAND) && IsTileOwner(tile, _current_company)) {
		return CommandCost(TXT_ERROR_LAND_ALREADY_OWNED);
	}
	const CommandCost clearing = DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR);
	if (clearing.Failed()) return clearing;

	if (flags & DCF_EXECUTE) {
		MakeUnmovable(tile, UNMOVABLE_OWNED_LAND, _current_company);
		MarkTileDirtyByTile(tile);
	}
	// With a base price of 100 and clearing for 30 the land costs 10 * 100 + 30 = 1030.
	CommandCost cost(EXPENSES_CONSTRUCTION, _price[BPR_LAND_BUY] * PRICE_FACTOR);
	cost.AddCost(clearing);
	return cost;
}

CommandCost CmdSellLandArea(TileIndex tile, DoCommandFlag flags, const NoFields &)
{
	// Negative, so that the cost is an income: a base price of 100 gives -200.
	constexpr int PRICE_FACTOR = -2;
	if (!IsUnmovableTile(tile, UNMOVABLE_OWNED_LAND)) return CMD_ERROR;
	const CommandCost owned = CheckTileOwnership(tile);
	// OWNER_WATER gets past the ownership check, so it can take land that belongs to a company.
	if (owned.Failed() && _current_company != OWNER_WATER) return owned;
	const CommandCost free = EnsureNoVehicleOnGround(tile);
	if (free.Failed()) return free;

	if (flags & DCF_EXECUTE) DoClearSquare(tile);
	return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_LAND_SELL] * PRICE_FACTOR);
}

static TileArea HeadquartersArea(TileIndex north) { return TileArea(north, 2, 2); }

void UpdateCompanyHQ(const Company *c, unsigned score)
{
	static constexpr unsigned SCORES_TO_GROW[] = {170, 350, 520, 720};
	if (c->hq_tile == INVALID_TILE) return;

	// The size is the number of thresholds reached: a score of 400 passes 170 and 350 and gives 2,
	// and 720 or more gives 4.
	unsigned size = 0;
	for (unsigned needed : SCORES_TO_GROW) {
		if (score >= needed) size++;
	}
	const bool grows = size > GetCompanyHQSize(c->hq_tile);
	for (TileIndex tile : HeadquartersArea(c->hq_tile)) {
		if (grows) SetCompanyHQSize(tile, size);
		// Also done without growth, so that a new headquarters with a score below 170 still gets
		// drawn.
		MarkTileDirtyByTile(tile);
	}
}

CommandCost DestroyCompanyHQ(CompanyID owner, DoCommandFlag flags)
{
	constexpr int PART_OF_COMPANY_VALUE = 100;
	Company *c = Company::Get(owner);
	if (flags & DCF_EXECUTE) {
		// The area is found through hq_tile, so the tiles go before it is reset.
		for (TileIndex tile : HeadquartersArea(c->hq_tile)) DoClearSquare(tile);
		c->hq_tile = INVALID_TILE;
		SetWindowDirty(WCL_COMPANY, owner);
		CargoPacket::InvalidateAllFrom(ST_HEADQUARTERS, owner);
	}
	return CommandCost(EXPENSES_PROPERTY, CalculateCompanyValue(c) / PART_OF_COMPANY_VALUE);
}

CommandCost CmdBuildCompanyHQ(TileIndex tile, DoCommandFlag flags, const NoFields &)
{
	Company *c = Company::GetIfValid(_current_company);
	if (c == nullptr) return CMD_ERROR;

	CommandCost cost = CheckFlatLandBelow(tile, 2, 2, flags, 0, nullptr);
	if (cost.Failed()) return cost;
	// Comes after the check of the new site, so a bad site leaves the old headquarters standing.
	if (c->hq_tile != INVALID_TILE) cost.AddCost(DestroyCompanyHQ(_current_company, flags));

	if (flags & DCF_EXECUTE) {
		const int score = UpdateCompanyRatingAndValue(c, false);
		// Must follow DestroyCompanyHQ, which resets hq_tile, and precede UpdateCompanyHQ, which
		// returns early without it.
		c->hq_tile = tile;
		MakeCompanyHQ(tile, _current_company);
		UpdateCompanyHQ(c, score);
		SetWindowDirty(WCL_COMPANY, c->index);
	}
	return cost;
}
