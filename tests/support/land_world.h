/** A small world of flat grass and a company with money that acts on it. */
#pragma once

#include "command/acting.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "map/animated_tile.h"
#include "map/clear_map.h"
#include "map/land.h"
#include "map/terraform.h"
#include "settings/game_settings.h"
#include "support/company_world.h"

/* The company made in SetUp is also the current one, so commands act for it until a test changes
   _current_company. A derived fixture must call this SetUp before it touches land or company. */
class LandWorld : public CompanyWorld {
protected:
	void SetUp() override
	{
		CompanyWorld::SetUp();
		/* Has to be set before the land is laid out: without freeform edges the tiles at x = 0 and
		   y = 0 are land, too. */
		_settings_game.construction.freeform_edges = false;
		InitializeLandscape();
		InitializeClearLand();
		this->company = DoStartupNewCompany(false);
		this->company->money = 100'000'000;
		_current_company = this->company->index;
	}

	/** Flat land at a height, in levels. */
	static void RaiseAll(unsigned height)
	{
		/* A tile stores the height of its northern corner, so equal values everywhere leave no
		   slopes. */
		for (TileIndex tile = 0; tile < MapSize(); tile++) SetTileHeight(tile, height);
	}

	/* For CMD_TERRAFORM_LAND. */
	static CornersToMove Raise(Slope corners) { return CornersToMove{corners, true}; }
	static CornersToMove Lower(Slope corners) { return CornersToMove{corners, false}; }

	/* Without DCF_EXECUTE the command only tells its cost or why it is refused. The record's type
	   is taken from the command alone, which lets callers write its contents in braces. */
	template <RecordType Record>
	static CommandCost Test(Command<Record> cmd, TileIndex tile, const std::type_identity_t<Record> &what = {})
	{
		return DoCommand(tile, what, DCF_NONE, cmd);
	}
	template <RecordType Record>
	static CommandCost Do(Command<Record> cmd, TileIndex tile, const std::type_identity_t<Record> &what = {})
	{
		return DoCommand(tile, what, DCF_EXECUTE, cmd);
	}

	/* For strangers, who may send any bits. */
	static CommandCost Test(uint32_t cmd, TileIndex tile, uint32_t p1 = 0, uint32_t p2 = 0)
	{
		return DoCommand(tile, {p1, p2, ""}, DCF_NONE, cmd);
	}
	static CommandCost Do(uint32_t cmd, TileIndex tile, uint32_t p1 = 0, uint32_t p2 = 0)
	{
		return DoCommand(tile, {p1, p2, ""}, DCF_EXECUTE, cmd);
	}

	Company *company = nullptr;
};
