/** Companies sort their vehicles into groups. */
#include "vehicle/group.h"

#include "catalogue/texts/error.h"
#include "command/rename.h"
#include "support/company_world.h"
#include "vehicle/autoreplace.h"
#include "vehicle/engine.h"
#include "vehicle/group_cmd.h"
#include "vehicle/order.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"

namespace {

constexpr EngineID LOCOMOTIVE = 3;
constexpr EngineID WAGON = 30;
constexpr EngineID FERRY = 206;

class Groups : public CompanyAndRival {
protected:
	void SetUp() override
	{
		SetupEngines();
		CompanyAndRival::SetUp();
	}

	// Runs each command twice, first as a test and then for real, and expects both to agree on
	// success. A check made only while executing, or a test run that spoils the real one, fails
	// here in whichever test uses the command. The result returned is that of the real run.
	static CommandCost Do(auto cmd, const auto &what)
	{
		const CommandCost test = DoCommand(0, what, DCF_NONE, cmd);
		const CommandCost result = DoCommand(0, what, DCF_EXECUTE, cmd);
		EXPECT_EQ(test.Succeeded(), result.Succeeded());
		return result;
	}

	// The command leaves the new group's number in a global that the next creation overwrites, so
	// it is read at once.
	static Group *Make(VehicleType type)
	{
		EXPECT_TRUE(Do(CMD_CREATE_GROUP, GroupToCreate{static_cast<VehicleType>(type)}).Succeeded());
		return Group::Get(_new_group_id);
	}

	static bool Put(const Vehicle *v, GroupID group)
	{
		return Do(CMD_ADD_VEHICLE_GROUP, VehicleToGroup{group, v->index}).Succeeded();
	}

	// The ship is put together by hand and not bought, so the cached engine counts must be
	// computed anew before a test moves it between groups.
	Ship *MakeShip(const Company *owner)
	{
		Ship *ship = Ship::Create();
		ship->owner = owner->index;
		ship->engine = FERRY;
		SetCachedEngineCounts();
		return ship;
	}

	unsigned Count(GroupID group, EngineID engine) const
	{
		return GetGroupNumEngines(this->company->index, group, engine);
	}
};

TEST_F(Groups, CountAllPartsOfATrain)
{
	Train *front = Train::Create();
	front->subtype = TS_FRONT | TS_ENGINE;
	front->engine = LOCOMOTIVE;
	Train *last = front;
	// Builds a chain of one locomotive and three wagons, which makes one vehicle but four engines
	// in the counts.
	for (int i = 0; i < 3; i++) {
		Train *wagon = Train::Create();
		wagon->subtype = TS_WAGON;
		wagon->engine = WAGON;
		last->SetNext(wagon);
		last = wagon;
	}
	SetCachedEngineCounts();

	const Group *a = Make(VEH_TRAIN);
	const Group *b = Make(VEH_TRAIN);
	// Going to a, b and a again covers entering from the default group, changing groups and coming
	// back. In each round the group without the train must be down to zero, so counts that are
	// added but not taken off show up.
	for (const Group *g : {a, b, a}) {
		ASSERT_TRUE(Put(front, g->index));
		for (const Group *any : {a, b}) {
			const unsigned times = any == g ? 1 : 0;
			EXPECT_EQ(any->num_vehicle, times);
			EXPECT_EQ(Count(any->index, LOCOMOTIVE), times);
			EXPECT_EQ(Count(any->index, WAGON), times * 3);
		}
		EXPECT_EQ(Count(DEFAULT_GROUP, WAGON), 0u);
		EXPECT_EQ(Count(ALL_GROUP, WAGON), 3u);
		// Only the front was put into the group, and the last wagon has to follow it.
		EXPECT_EQ(last->group, g->index);
	}
	EXPECT_FALSE(Put(last, b->index)) << "a wagon is no vehicle";

	/* Two wagons are left behind in a depot. */
	Train *rest = front->Next()->Next();
	// The second wagon is fetched before this link is cut, as it can't be reached from the front
	// afterwards. One wagon stays in group a, and the other two count for the default group.
	front->Next()->SetNext(nullptr);
	rest->subtype |= TS_FREE_WAGON;
	UpdateTrainGroupID(front);
	UpdateTrainGroupID(rest);
	EXPECT_EQ(Count(a->index, WAGON), 1u);
	EXPECT_EQ(Count(DEFAULT_GROUP, WAGON), 2u);

	// The front brings its one wagon to the two that are already there, which makes three.
	ASSERT_TRUE(Put(front, DEFAULT_GROUP));
	EXPECT_EQ(a->num_vehicle, 0);
	EXPECT_EQ(Count(DEFAULT_GROUP, WAGON), 3u);
}

TEST_F(Groups, TakeOnlyWhatFits)
{
	const Ship *mine = this->MakeShip(this->company);
	const Ship *foreign = this->MakeShip(this->other);
	const GroupID ships = Make(VEH_SHIP)->index;
	const GroupID trains = Make(VEH_TRAIN)->index;
	// The company that acts when a group is made owns it, so the rival acts for just one creation
	// before the player's company takes over again.
	const ActAs rival(this->other->index);
	const GroupID of_rival = Make(VEH_SHIP)->index;
	const ActAs me(this->company->index);

	EXPECT_FALSE(Put(mine, trains));
	EXPECT_FALSE(Put(mine, of_rival));
	EXPECT_FALSE(Put(foreign, ships));
	EXPECT_FALSE(Put(foreign, DEFAULT_GROUP));
	EXPECT_FALSE(Put(mine, ALL_GROUP));
	EXPECT_TRUE(Put(mine, DEFAULT_GROUP));
	EXPECT_TRUE(Put(mine, ships));
	for (const uint32_t type : {4, 5, 7})
		EXPECT_TRUE(Do(CMD_CREATE_GROUP, GroupToCreate{static_cast<VehicleType>(type)}).Failed());
	// These four commands all name a group first, so one set of fields serves them all, once with
	// the rival's group and once with a number that no group here has.
	static constexpr uint32_t OF_OWNERS[] = {
		CMD_DELETE_GROUP, CMD_RENAME_GROUP, CMD_REMOVE_ALL_VEHICLES_GROUP, CMD_SET_GROUP_REPLACE_PROTECTION};
	for (const uint32_t cmd : OF_OWNERS) {
		EXPECT_TRUE(Do(cmd, CommandFields{of_rival, VEH_SHIP, ""}).Failed()) << GetCommandName(cmd);
		EXPECT_TRUE(Do(cmd, CommandFields{1000, VEH_SHIP, ""}).Failed()) << GetCommandName(cmd);
	}
}

TEST_F(Groups, TakeInWhoSharesOrders)
{
	Ship *first = this->MakeShip(this->company);
	Ship *second = this->MakeShip(this->company);
	Ship *alone = this->MakeShip(this->company);
	// Only the second ship is put into the group by hand. The first must come in through the
	// shared orders, while the third shares with nobody and stays out.
	second->AddToShared(first);
	const Group *g = Make(VEH_SHIP);
	ASSERT_TRUE(Put(second, g->index));

	const GroupOfType all_ships{g->index, VEH_SHIP};
	EXPECT_TRUE(Do(CMD_ADD_SHARED_VEHICLE_GROUP, all_ships).Succeeded());
	EXPECT_EQ(first->group, g->index);
	EXPECT_EQ(alone->group, DEFAULT_GROUP);
	EXPECT_EQ(g->num_vehicle, 2);
	EXPECT_EQ(Count(g->index, FERRY), 2u);

	EXPECT_TRUE(Do(CMD_REMOVE_ALL_VEHICLES_GROUP, all_ships).Succeeded());
	EXPECT_EQ(g->num_vehicle, 0);
	// The two that were sent out join the one that never left.
	EXPECT_EQ(Count(DEFAULT_GROUP, FERRY), 3u);
}

TEST_F(Groups, LeaveNothingBehind)
{
	const Ship *ship = this->MakeShip(this->company);
	const GroupID group = Make(VEH_SHIP)->index;
	ASSERT_TRUE(Put(ship, group));
	// Besides the ship itself, the order backup and the replacement rules keep the group's number,
	// and all of them must let go of it when the group is deleted.
	_backup_orders_data.group = group;
	EngineRenewList &rules = this->company->engine_renewals;
	for (const EngineID engine : {1, 2, 3}) AddEngineReplacement(&rules, engine, 9, group, DCF_EXECUTE);
	// The same replacement also exists for all groups. Of the four rules just this one may
	// survive, so deletion has to go by group and not by engine.
	AddEngineReplacement(&rules, 2, 9, ALL_GROUP, DCF_EXECUTE);

	EXPECT_TRUE(Do(CMD_DELETE_GROUP, GroupToDelete{group}).Succeeded());
	EXPECT_FALSE(Group::IsValidID(group));
	EXPECT_EQ(ship->group, DEFAULT_GROUP);
	EXPECT_EQ(_backup_orders_data.group, DEFAULT_GROUP);
	EXPECT_EQ(EngineRenew::GetNumItems(), 1u);
	EXPECT_EQ(Count(DEFAULT_GROUP, FERRY), 1u);
}

TEST_F(Groups, HaveNamesOfTheirOwn)
{
	const GroupID a = Make(VEH_SHIP)->index;
	const GroupID b = Make(VEH_TRAIN)->index;
	EXPECT_TRUE(Do(CMD_RENAME_GROUP, NewName{a, "Ferries"}).Succeeded());
	// Names are unique across vehicle types: a group of trains can't take the name of a group of
	// ships.
	EXPECT_EQ(Do(CMD_RENAME_GROUP, NewName{b, "Ferries"}).GetErrorMessage(), TXT_ERROR_NAME_NOT_UNIQUE);
	EXPECT_TRUE(Do(CMD_RENAME_GROUP, NewName{b, std::string(30, 'x')}).Succeeded());
	EXPECT_TRUE(Do(CMD_RENAME_GROUP, NewName{b, std::string(31, 'x')}).Failed());
	EXPECT_TRUE(Do(CMD_RENAME_GROUP, NewName{a}).Succeeded());
	EXPECT_EQ(Group::Get(a)->name, "");
}

} // namespace
