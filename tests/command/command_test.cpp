/** The path of a command, from the player or the network to the company's money. */
#include "settings/game_settings.h"
#include "support/company_world.h"

#include "command/pause.h"
#include "command/rename.h"
#include "company/company_commands.h"
#include "company/sign.h"
#include "grid/tile_map.h"
#include "map/land.h"
#include "map/unmovable_map.h"
#include "newgrf/storage.h"
#include "support/slow_network.h"
#include "text/strings_func.h"

// Sends commands through DoCommandP as a player does, through DoCommandPInternal for estimates,
// and through DoCommand as one command calls another. Checks which are refused, when money moves
// and what reason a failure gives. With a SlowNetwork a command is only sent and takes effect in
// SlowNetwork::Run; without one it runs at once. ActAs sets the acting company for a scope.
class CommandPath : public CompanyAndRival {
protected:
	static bool PlaceSign(TileIndex tile, const char *text)
	{
		return DoCommandP(tile, NewName{.name = text}, CMD_PLACE_SIGN).Succeeded();
	}
};

TEST_F(CommandPath, DoesWhatCompaniesSay)
{
	const TileIndex tile = TileXY(3, 4);
	EXPECT_TRUE(PlaceSign(tile, "Here"));
	EXPECT_EQ(this->company->last_build_tile, tile);
	EXPECT_EQ(Sign::Get(_new_sign_id)->name, "Here");
	EXPECT_EQ(_docommand_recursive, 0);

	// Tile 0 counts as none, so the sign is placed but last_build_tile keeps its value.
	EXPECT_TRUE(PlaceSign(0, "")); // no tile
	EXPECT_EQ(this->company->last_build_tile, tile);
	// MapSize() is the first index beyond the map.
	EXPECT_FALSE(PlaceSign(MapSize(), ""));
	SetTileType(TileXY(63, 10), MP_VOID);
	EXPECT_FALSE(PlaceSign(TileXY(63, 10), ""));

	const ActAs nobody(OWNER_NONE);
	EXPECT_FALSE(PlaceSign(tile, ""));
	// Two commands succeeded, and the three refused ones left no sign behind.
	EXPECT_EQ(Sign::GetNumItems(), 2u);
}

TEST_F(CommandPath, CleansTexts)
{
	// There is one mark per character, not per byte: the three bytes after the a form one UTF-8
	// character, while the line feed and the stray 0xFF give one mark each. The z is no
	// hexadecimal digit and so ends the escape before it.
	EXPECT_TRUE(PlaceSign(1, "a\xEE\x80\x83z\n\xFF"));
	EXPECT_EQ(Sign::Get(_new_sign_id)->name, "a?z??");
}

TEST_F(CommandPath, OnlyPricesEstimates)
{
	const SlowNetwork network;
	const CommandContainer gift = MakeCommand(0, MoneyGift{500, this->other->index}, CMD_GIVE_MONEY);
	EXPECT_TRUE(DoCommandPInternal(gift, true).Failed()); // all money is borrowed
	// Without the loan the 100,000 are the company's own and can be given away.
	this->company->loan = 0;
	EXPECT_EQ(DoCommandPInternal(gift, true).GetCost(), 500);
	EXPECT_EQ(this->other->money, 100'000);
}

TEST_F(CommandPath, WaitsForTheNetwork)
{
	const SlowNetwork network;
	this->company->loan = 0;
	EXPECT_TRUE(DoCommandP(0, MoneyGift{500, this->other->index}, CMD_GIVE_MONEY).Succeeded());
	// Success was reported at once, but the money moves only when the network runs.
	EXPECT_EQ(this->other->money, 100'000);
	SlowNetwork::Run();
	EXPECT_EQ(this->other->money, 100'500);
	EXPECT_EQ(this->company->money, 99'500);
	EXPECT_EQ(this->company->expenses_by_year[0][EXPENSES_OTHER], 500);
}

TEST_F(CommandPath, RunsServerCommandsWithoutCompany)
{
	EXPECT_TRUE(DoCommandP(0, PauseChange{PM_PAUSED_NORMAL, true}, CMD_PAUSE).Succeeded());
	EXPECT_EQ(_pause_mode, PM_PAUSED_NORMAL);
	EXPECT_EQ(_current_company, COMPANY_SPECTATOR);
}

TEST_F(CommandPath, PaysOnceForNestedCommands)
{
	_settings_game.economy.allow_shares = true;
	this->company->loan = 0;
	this->company->share_owners[0] = this->other->index;
	const ActAs seller(this->other->index);

	// With a depth of 1, DoCommand takes itself for a nested call: it returns the cost and leaves
	// the paying to the outer command.
	_docommand_recursive = 1; // as inside an executing command
	const CommandCost cost = DoCommand(0, OneCompany{this->company->index}, DCF_EXECUTE, CMD_SELL_SHARE_IN_COMPANY);
	_docommand_recursive = 0;
	EXPECT_EQ(cost.GetCost(), -25'000 + 195);
	EXPECT_EQ(this->other->money, 100'000);

	// The first sale took the share away, so it is given back for the second.
	this->company->share_owners[0] = this->other->index;
	DoCommand(0, OneCompany{this->company->index}, DCF_EXECUTE, CMD_SELL_SHARE_IN_COMPANY);
	// A negative cost is income: 100,000 + 24,805.
	EXPECT_EQ(this->other->money, Money(100'000) - cost.GetCost());
}

/** Clearing an area has no reason of its own when all its tiles refuse; the last of theirs is told, with its owner. */
TEST_F(CommandPath, TellsWhyNestedCommandsFail)
{
	const TileIndex tile = TileXY(10, 10);
	MakeUnmovable(tile, UNMOVABLE_OWNED_LAND, this->other->index);
	this->other->custom_name = "Stubborn & Sons";
	_local_company = this->company->index;

	// Both commands have run before the loop begins, so each result has to carry its own reason
	// and owner.
	for (const CommandCost &result : {DoCommandP(tile, AreaToClear{tile}, CMD_CLEAR_AREA),
			 DoCommand(tile, AreaToClear{tile}, DCF_EXECUTE, CMD_CLEAR_AREA)}) {
		EXPECT_TRUE(result.Failed());
		// Wiped, so that the owner's name can come only from the result.
		SetDParam(0, 0);
		result.SetTextParameters();
		EXPECT_EQ(DropControlCodes(GetString(result.GetErrorMessage())), "This belongs to Stubborn & Sons");
	}
	EXPECT_EQ(DoCommandP({.p2 = 9, .cmd = CMD_DECREASE_LOAN}).GetErrorMessage(), INVALID_STRING_ID)
		<< "another command's reason";
}

TEST_F(CommandPath, KeepsWhatAddOnsStoredInTheTick)
{
	PersistentStorageArray industry;
	const SlowNetwork network; // the command is only sent
	{
		const StoringTick tick;
		industry.Store(3, 7);
		_temp_store.Store(5, 1);
		EXPECT_TRUE(PlaceSign(1, ""));
		EXPECT_EQ(_temp_store.Get(5), 1) << "the other machines know nothing of the command";
	}
	EXPECT_EQ(_temp_store.Get(5), 0);
	EXPECT_EQ(industry.Get(3), 7);

	// Stored outside a tick, so the next command throws the 8 away and the 7 is back.
	industry.Store(3, 8);
	EXPECT_TRUE(PlaceSign(1, ""));
	EXPECT_EQ(industry.Get(3), 7) << "a window asked";
}
