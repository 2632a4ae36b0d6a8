/** Orders that scripts give their vehicles, read and change. */
#include "vehicle/order.h"

#include "support/script_world.h"
#include "support/slow_network.h"

namespace {

// Gives orders to a train, a bus and a plane through scripts and reads them back. SetUp builds the
// vehicles at the depots and stops that the base class names, and keeps them as script globals.
// Rows of one Expect run in turn on the same vehicles, so later rows depend on earlier ones.
// Expected texts hold the answer, then the last error if there is one, then in brackets how many
// commands were carried out; no brackets mean none.
class ScriptOrders : public ScriptWorldWithStops {
protected:
	void SetUp() override
	{
		// First, because the lines below use the depots that it names.
		ScriptWorldWithStops::SetUp();
		this->Run("train <- AIVehicle.BuildVehicle(rail_depot, 0)");
		this->Run("bus <- AIVehicle.BuildVehicle(road_depot, 116)");
		this->Run("plane <- AIVehicle.BuildVehicle(hangar, 215); return 0");
		/* Destination, flags, stop, jump, condition, comparison and value. */
		this->Run("function Tell(v, i) { local t = \"\";"
				  "	foreach (f in [\"GetOrderDestination\", \"GetOrderFlags\", \"GetStopLocation\", \"GetOrderJumpTo\","
				  "		\"GetOrderCondition\", \"GetOrderCompareFunction\", \"GetOrderCompareValue\"])"
				  "		t += AIOrder[f](v, i) + \" \"; return t } return 0");
	}
};

TEST_F(ScriptOrders, LeadWhereTheyShall)
{
	// Tell(train, 0) reads as destination 654, flags 64, stop 2 and -1 for the four parts that
	// only conditional orders have. Order 4 is conditional, so it has a jump but no destination,
	// and order 5 lies past the end. After the skip to 2, inserting at ORDER_CURRENT puts the new
	// order at 2 and moves the current one to 3. Moving the new order to the front then gives
	// flags "0 64", as the full load has become second.
	this->Expect({
		{"AIOrder.GetOrderCount(train) + \" \" + AIOrder.IsValidVehicleOrder(train, AIOrder.ORDER_CURRENT)", "0 true"},
		{"AIOrder.AppendOrder(train, platform, AIOrder.AIOF_FULL_LOAD)", "true (1)"},
		{"AIOrder.AppendOrder(train, rail_waypoint, AIOrder.AIOF_NON_STOP_FLAGS)", "true (1)"},
		{"AIOrder.AppendOrder(train, rail_depot, AIOrder.AIOF_SERVICE_IF_NEEDED)", "true (1)"},
		{"AIOrder.AppendOrder(train, 0, AIOrder.AIOF_GOTO_NEAREST_DEPOT | AIOrder.AIOF_STOP_IN_DEPOT)", "true (1)"},
		{"AIOrder.AppendConditionalOrder(train, 1)", "true (1)"},
		{"Tell(train, 0)", "654 64 2 -1 -1 -1 -1 "},
		{"Tell(train, 1)", "657 3 -1 -1 -1 -1 -1 "},
		{"Tell(train, 2)", "650 4 -1 -1 -1 -1 -1 "},
		{"Tell(train, 3)", "-1 264 -1 -1 -1 -1 -1 "},
		{"Tell(train, 4)", "-1 65535 -1 1 0 0 0 "},
		{"Tell(train, 5)", "-1 65535 -1 -1 -1 -1 -1 "},
		{"AIOrder.IsGotoWaypointOrder(train, 1) && AIOrder.IsGotoDepotOrder(train, 3)", "true"},

		{"AIOrder.SkipToOrder(train, 2)", "true (1)"},
		{"AIOrder.InsertOrder(train, AIOrder.ORDER_CURRENT, platform, AIOrder.AIOF_NONE)", "true (1)"},
		{"AIOrder.ResolveOrderPosition(train, AIOrder.ORDER_CURRENT)", "3"},
		{"AIOrder.MoveOrder(train, 2, 0)", "true (1)"},
		{"AIOrder.GetOrderFlags(train, 0) + \" \" + AIOrder.GetOrderFlags(train, 1)", "0 64"},
		{"AIOrder.RemoveOrder(train, 0)", "true (1)"},
		{"AIOrder.GetOrderCount(train)", "5"},

		{"AIOrder.AppendOrder(plane, apron, 0) && AIOrder.AppendOrder(plane, hangar, 0)", "true (2)"},
		{"AIOrder.GetOrderDestination(plane, 0) == apron && AIOrder.GetOrderDestination(plane, 1) == hangar", "true"},
		{"AIOrder.AppendOrder(bus, bus_stop, 0)", "true (1)"},
		{"AIOrder.GetOrderDestination(bus, 0) == bus_stop", "true"},
	});
}

TEST_F(ScriptOrders, ChangeWhereTheyStand)
{
	// Order 0 goes to the platform and order 1 to the depot, both without flags. The next line
	// adds order 2, which is conditional.
	this->Run("AIOrder.AppendOrder(train, platform, 0) && AIOrder.AppendOrder(train, rail_depot, 0)");
	this->Run("AIOrder.AppendConditionalOrder(train, 0)");
	this->Run("all <- AIOrder.AIOF_NON_STOP_INTERMEDIATE | AIOrder.AIOF_UNLOAD | AIOrder.AIOF_FULL_LOAD");
	// `all` differs from the old flags in three kinds, hence three commands; setting it again
	// needs none. Whether an order goes to the nearest depot can't be changed later, not even for
	// a depot order. The compared speed of 100 reads back as 99, so a script may not get the very
	// value it has set. A condition of 256 is refused rather than cut to a byte, which would make
	// it 0.
	this->Expect({
		/* A command for each kind of flags. */
		{"AIOrder.SetOrderFlags(train, AIOrder.ORDER_CURRENT, all)", "true (3)"},
		{"AIOrder.GetOrderFlags(train, 0) == all", "true"},
		{"AIOrder.SetOrderFlags(train, 0, all)", "true"},
		{"AIOrder.SetOrderFlags(train, 0, AIOrder.AIOF_GOTO_NEAREST_DEPOT)", "false ERR_PRECONDITION_FAILED"},
		{"AIOrder.SetOrderFlags(train, 1, AIOrder.AIOF_GOTO_NEAREST_DEPOT)", "false ERR_PRECONDITION_FAILED"},
		{"AIOrder.SetOrderFlags(train, 1, AIOrder.AIOF_STOP_IN_DEPOT)", "true (1)"},
		{"AIOrder.GetOrderFlags(train, 1) == AIOrder.AIOF_STOP_IN_DEPOT", "true"},
		{"AIOrder.SetOrderFlags(train, 2, 0)", "false ERR_PRECONDITION_FAILED"},
		{"AIOrder.SetStopLocation(train, 0, AIOrder.STOPLOCATION_MIDDLE)", "true (1)"},
		{"AIOrder.SetStopLocation(train, 0, 3)", "false ERR_PRECONDITION_FAILED"},

		{"AIOrder.SetOrderCondition(train, 2, AIOrder.OC_MAX_SPEED)", "true (1)"},
		{"AIOrder.SetOrderCompareFunction(train, 2, AIOrder.CF_MORE_THAN)", "true (1)"},
		{"AIOrder.SetOrderCompareValue(train, 2, 100)", "true (1)"},
		{"AIOrder.SetOrderJumpTo(train, 2, 1)", "true (1)"},
		{"Tell(train, 2)", "-1 65535 -1 1 2 4 99 "},
		{"AIOrder.SetOrderCompareValue(train, 2, 2048)", "false ERR_PRECONDITION_FAILED"},
		{"AIOrder.SetOrderCondition(train, 2, 256)", "false ERR_PRECONDITION_FAILED"},
		{"AIOrder.SetOrderJumpTo(train, 2, AIOrder.ORDER_CURRENT)", "false ERR_PRECONDITION_FAILED"},
		{"AIOrder.SetOrderCondition(train, 0, AIOrder.OC_AGE)", "false ERR_PRECONDITION_FAILED"},
	});

	/* The same over a network. */
	const SlowNetwork network(3);
	// Going from `all` to no loading changes three kinds of flags again, now with commands that
	// arrive late. Only the answer is compared, so the number of turns is left open.
	EXPECT_EQ(this->script->Run("AIOrder.SetOrderFlags(train, 0, AIOrder.AIOF_NO_LOAD)").answer, "true");
	EXPECT_EQ(this->Run("AIOrder.GetOrderFlags(train, 0) == AIOrder.AIOF_NO_LOAD"), "true");
}

TEST_F(ScriptOrders, AreRefusedForAReason)
{
	this->Run("AIOrder.AppendOrder(train, platform, 0)");
	// With one order, position 2 lies beyond the end, as only 1 would append. The bus has no
	// orders yet, so there is no current one to remove. The loop then fills its list: 254 orders
	// fit, and the refused attempt adds nothing to the count.
	this->Expect({
		{"AIOrder.AppendOrder(train, 100, 0)", "false ERR_PRECONDITION_FAILED"},
		{"AIOrder.AppendOrder(train, -1, 0)", "false ERR_PRECONDITION_FAILED"},
		{"AIOrder.AppendOrder(train, road_depot, 0)", "false ERR_PRECONDITION_FAILED"},
		{"AIOrder.AppendOrder(train, hangar, 0)", "false ERR_PRECONDITION_FAILED"},
		{"AIOrder.AppendOrder(plane, rail_depot, 0)", "false ERR_PRECONDITION_FAILED"},
		{"AIOrder.InsertOrder(train, 2, platform, 0)", "false ERR_PRECONDITION_FAILED"},
		{"AIOrder.InsertOrder(train, 256, platform, 0)", "false ERR_PRECONDITION_FAILED"},
		{"AIOrder.InsertConditionalOrder(train, 256, 0)", "false ERR_PRECONDITION_FAILED"},
		{"AIOrder.RemoveOrder(train, 1)", "false ERR_PRECONDITION_FAILED"},
		{"AIOrder.RemoveOrder(bus, AIOrder.ORDER_CURRENT)", "false ERR_PRECONDITION_FAILED"},
		{"AIOrder.CopyOrders(train, 65535)", "false ERR_PRECONDITION_FAILED"},
		{"while (AIOrder.AppendOrder(bus, bus_stop, 0)); return AIOrder.GetOrderCount(bus)",
			"254 ERR_ORDER_TOO_MANY (254)"},
	});

	struct Flags {
		const char *destination;
		const char *flags;
		const char *are_valid;
	};
	// Flags have to fit both each other and the destination: a full load suits the platform but
	// not the depot. Going to the nearest depot makes it a depot order whatever the tile, so even
	// the platform passes there.
	constexpr Flags FLAGS[] = {
		{"platform", "AIOF_UNLOAD | AIOrder.AIOF_NO_LOAD", "true"},
		{"platform", "AIOF_UNLOAD | AIOrder.AIOF_TRANSFER", "false"},
		{"platform", "AIOF_NO_UNLOAD | AIOrder.AIOF_NO_LOAD", "false"},
		{"platform", "AIOF_FULL_LOAD | AIOrder.AIOF_NO_LOAD", "false"},
		{"rail_depot", "AIOF_SERVICE_IF_NEEDED | AIOrder.AIOF_STOP_IN_DEPOT", "false"},
		{"rail_depot", "AIOF_FULL_LOAD", "false"},
		{"platform", "AIOF_GOTO_NEAREST_DEPOT | AIOrder.AIOF_NON_STOP_INTERMEDIATE", "true"},
		{"rail_waypoint", "AIOF_NON_STOP_FLAGS", "true"},
		{"rail_waypoint", "AIOF_UNLOAD", "false"},
		{"100", "AIOF_NONE", "false"},
	};
	for (const auto &[destination, flags, are_valid] : FLAGS) {
		// The prefix goes before the first flag only, so further flags in a row carry their own.
		const std::string line = std::string("AIOrder.AreOrderFlagsValid(") + destination + ", AIOrder." + flags + ')';
		EXPECT_EQ(this->Run(line), are_valid) << line;
	}
}

TEST_F(ScriptOrders, AreSharedCopiedAndLeftForADepot)
{
	this->Run("other <- AIVehicle.BuildVehicle(road_depot, 116)");
	// What is appended to the bus shows up in the other while they share. Unsharing leaves the
	// other without orders, and the bus keeps both. A copy is independent: the bus loses an order
	// and the other still has two.
	this->Expect({
		{"AIOrder.AppendOrder(bus, bus_stop, 0)", "true (1)"},
		{"AIOrder.ShareOrders(other, bus)", "true (1)"},
		{"AIOrder.AppendOrder(bus, road_depot, 0)", "true (1)"},
		{"AIOrder.GetOrderCount(other) + \" \" + AIVehicle.HasSharedOrders(bus)", "2 true"},
		{"AIOrder.UnshareOrders(other)", "true (1)"},
		{"AIOrder.GetOrderCount(other) + \" \" + AIVehicle.HasSharedOrders(bus)", "0 false"},
		{"AIOrder.CopyOrders(other, bus)", "true (1)"},
		{"AIOrder.RemoveOrder(bus, 1)", "true (1)"},
		{"AIOrder.GetOrderCount(other)", "2"},

		{"AIVehicle.StartStopVehicle(bus)", "true (1)"},
	});
	// The bus has only just been started and gets time to set out before it is called back.
	Wait(50);
	// Being sent to a depot replaces the current order but leaves the list alone. So ORDER_CURRENT
	// reads flags 9 while order 0 still has 0.
	this->Expect({
		{"AIOrder.IsCurrentOrderPartOfOrderList(bus)", "true"},
		{"AIVehicle.SendVehicleToDepot(bus)", "true (1)"},
		{"AIOrder.IsCurrentOrderPartOfOrderList(bus)", "false"},
		{"AIOrder.GetOrderDestination(bus, AIOrder.ORDER_CURRENT) == road_depot", "true"},
		{"AIOrder.GetOrderFlags(bus, AIOrder.ORDER_CURRENT) + \" \" + AIOrder.GetOrderFlags(bus, 0)", "9 0"},
	});
}

} // namespace
