/** Commands that every vehicle of a company obeys. */
#include "vehicle/vehicle_cmd.h"

#include "catalogue/texts/error.h"
#include "command/rename.h"
#include "support/vehicle_world.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/ship/ship.h"

namespace {

class VehicleCommands : public VehicleWorld {
protected:
	// Gives a ship the state it has when it waits in the depot: on the tile, hidden and stopped.
	// Tests that need another one change these fields afterwards.
	Ship *MakeShip(CompanyID owner)
	{
		Ship *ship = Ship::Create();
		ship->owner = owner;
		ship->tile = DEPOT;
		ship->ship_state = TRACK_BIT_DEPOT;
		ship->status = VS_HIDDEN | VS_STOPPED;
		return ship;
	}

	// Executes the command at once and hands back its result, so that a test can ask for success
	// or for the error.
	static CommandCost Rename(const Vehicle *v, const std::string &name)
	{
		return DoCommand(0, NewName{v->index, name}, DCF_EXECUTE, CMD_RENAME_VEHICLE);
	}

	static inline const TileIndex DEPOT = 1000;
};

TEST_F(VehicleCommands, GiveNamesThatNobodyElseHas)
{
	Ship *own = this->MakeShip(this->company->index);
	Ship *foreign = this->MakeShip(this->other->index);
	// Thirty characters are the most that is allowed; one more is refused.
	const std::string longest(30, 'a');
	EXPECT_TRUE(Rename(own, longest).Succeeded());
	EXPECT_EQ(own->name, longest);
	EXPECT_TRUE(Rename(own, longest + 'a').Failed());
	// The name is taken even though the ship that has it is the one to be renamed.
	EXPECT_EQ(Rename(own, longest).GetErrorMessage(), TXT_ERROR_NAME_NOT_UNIQUE);
	// The current company may only rename its own ships.
	EXPECT_TRUE(Rename(foreign, "Mine").Failed());
	EXPECT_TRUE(Rename(own, "").Succeeded());
	EXPECT_EQ(own->name, "");
}

TEST_F(VehicleCommands, SellAllInADepotEvenWhatIsWorthNothing)
{
	// Fails if there is nothing to sell. These ships have no value, so success has to depend on
	// the number sold and not on the money.
	const auto sell_all = [] {
		return DoCommand(DEPOT, VehiclesInDepot{VEH_SHIP}, DCF_EXECUTE, CMD_DEPOT_SELL_ALL_VEHICLES);
	};
	EXPECT_TRUE(sell_all().Failed());
	this->MakeShip(this->company->index);
	this->MakeShip(this->company->index);
	EXPECT_TRUE(sell_all().Succeeded());
	EXPECT_EQ(Ship::GetNumItems(), 0u);
	EXPECT_TRUE(sell_all().Failed());
}

TEST_F(VehicleCommands, StartAndStopAllInADepotOrAList)
{
	// One ship for each reason to be left alone: already running, not in the depot, or owned by
	// somebody else.
	Ship *stopped = this->MakeShip(this->company->index);
	Ship *running = this->MakeShip(this->company->index);
	Ship *outside = this->MakeShip(this->company->index);
	Ship *foreign = this->MakeShip(this->other->index);
	running->status = VS_HIDDEN;
	outside->ship_state = TRACK_BIT_X;
	outside->status = VS_STOPPED;
	const auto give = [](const VehiclesToStartStop &order) {
		EXPECT_TRUE(DoCommand(DEPOT, order, DCF_EXECUTE, CMD_MASS_START_STOP_VEHICLE).Succeeded());
	};

	// Goes by the depot tile: only the stopped ship of the company inside it changes.
	give({.type = VEH_SHIP, .start = true});
	EXPECT_FALSE(stopped->IsStopped());
	EXPECT_FALSE(running->IsStopped());
	EXPECT_TRUE(outside->IsStopped());
	EXPECT_TRUE(foreign->IsStopped());
	// Goes by the list of the company instead, which reaches the ship outside as well.
	give({.type = VEH_SHIP, .start = true, .from_list = true, .list_kind = VLK_COMPANY});
	EXPECT_FALSE(outside->IsStopped());
	// Back to the depot tile, so the ship outside keeps running.
	give({.type = VEH_SHIP, .start = false});
	EXPECT_TRUE(stopped->IsStopped());
	EXPECT_FALSE(outside->IsStopped());
}

TEST_F(VehicleCommands, TellWhyWrecksCannotBeSoldOrRefitted)
{
	struct Case {
		Vehicle *wreck;
		StringID not_sold;
		StringID not_refitted;
	};
	// Neither wreck is in a depot. When sold, the road vehicle is refused for being destroyed, the
	// aircraft for not being in a depot; for a refit, both hear about the depot.
	const Case cases[] = {
		{RoadVehicle::Create(), TXT_ERROR_CANT_SELL_DESTROYED_VEHICLE, TXT_ERROR_ROADVEH_NOT_IN_DEPOT},
		{Aircraft::Create(), TXT_ERROR_AIRCRAFT_NOT_IN_DEPOT, TXT_ERROR_AIRCRAFT_NOT_IN_DEPOT},
	};
	for (const auto &[wreck, not_sold, not_refitted] : cases) {
		wreck->owner = this->company->index;
		wreck->status = VS_CRASHED;
		// Both commands are looked up by vehicle type, so one pair of lines serves every case.
		const auto give = [](const auto &order, auto command) {
			return DoCommand(0, order, DCF_EXECUTE, command).GetErrorMessage();
		};
		EXPECT_EQ(give(VehicleToSell{wreck->index}, _veh_sell_proc_table[wreck->type]), not_sold);
		EXPECT_EQ(give(VehicleRefit{wreck->index}, _veh_refit_proc_table[wreck->type]), not_refitted);
	}
}

} // namespace
