/** Somebody who runs companies without any plan. */
#pragma once

#include "base/random_func.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "grid/map.h"

class RandomManager {
public:
	explicit RandomManager(uint32_t seed) { this->random.SetSeed(seed); }

	/** Gives one command for a company; most are refused. */
	CommandCost Decide(CompanyID company)
	{
		uint32_t cmd;
		do cmd = this->random.Next(CMD_END);
		while (!IsBusiness(cmd));
		const TileIndex tile = this->random.Next(MapSize());
		const uint32_t p1 = this->Parameter(tile);
		const uint32_t p2 = this->Parameter(tile);

		const ActAs actor(company);
		return DoCommandPInternal({tile, p1, p2, cmd});
	}

private:
	/** Most commands need a place nearby as a parameter. */
	uint32_t Parameter(TileIndex tile)
	{
		const uint32_t kind = this->random.Next(3);
		const uint32_t number = this->random.Next();
		if (kind == 0) return number & 0x1F;
		if (kind == 1) return TileAddWrap(tile, static_cast<int>(number & 7), static_cast<int>(number >> 3 & 7));
		return number & 0x0F0F'0F0F;
	}
	static TileIndex TileAddWrap(TileIndex tile, int x, int y) { return (tile + TileXY(x, y)) % MapSize(); }

	/** Only what the company itself decides; shares are other companies' money, too. */
	static bool IsBusiness(uint32_t cmd)
	{
		switch (cmd) {
			case CMD_BUY_SHARE_IN_COMPANY:
			case CMD_SELL_SHARE_IN_COMPANY:
			case CMD_BUY_COMPANY: return false;
			default: return (GetCommandFlags(cmd) & (CMDF_SERVER | CMDF_SPECTATOR)) == 0;
		}
	}

	Randomizer random;
};
