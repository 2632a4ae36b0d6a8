/** Old vehicles in depots are replaced by new ones. */
#include "vehicle/autoreplace.h"

#include <vector>

#include "catalogue/texts/error.h"
#include "command/rename.h"
#include "map/water_map.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "saveload/state_hash.h"
#include "support/airport_world.h"
#include "vehicle/group.h"
#include "vehicle/group_cmd.h"
#include "vehicle/order_cmd.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_cmd.h"
#include "vehicle/vehicle_cmd.h"

namespace {

/* Models by number. */
constexpr EngineID STEAM = 0;
constexpr EngineID STRONG_STEAM = 1;
constexpr EngineID TWO_HEADS = 13;
constexpr EngineID FAST_TWO_HEADS = 14;
constexpr EngineID COACH = 27;
constexpr EngineID COAL_WAGON = 28;
constexpr EngineID MAIL_VAN = 29;

using Models = std::vector<EngineID>;

// Gives the company a place to buy each type of vehicle. The tests buy there, set rules or age,
// call Replace() and look the result up again, because a replaced vehicle is a new one and
// pointers to the old one are dead.
class Replacing : public AirportWorld {
protected:
	void SetUp() override
	{
		AirportWorld::SetUp();
		const CompanyID owner = this->company->index;
		this->company->rail_types = 1 << RAILTYPE_RAIL;
		this->company->road_types = ROADTYPES_ALL;
		this->company->settings.engine_renew_money = 0;
		// The array is indexed by vehicle type, so that Buy() finds the right place from the model
		// alone.
		this->depots[VEH_TRAIN] = TileXY(10, 4);
		this->depots[VEH_ROAD] = TileXY(12, 4);
		this->depots[VEH_SHIP] = TileXY(14, 4);
		MakeRailDepot(this->depots[VEH_TRAIN], owner, 0, DIAGDIR_SW, RAILTYPE_RAIL);
		MakeRoadDepot(this->depots[VEH_ROAD], owner, 0, DIAGDIR_SW, ROADTYPE_ROAD);
		// A ship depot covers two tiles. Only the northern one is kept as the place to buy at; the
		// southern one follows next to it along the X axis.
		MakeShipDepot(this->depots[VEH_SHIP], owner, 0, DEPOT_PART_NORTH, AXIS_X, WATER_CLASS_CANAL);
		MakeShipDepot(TileXY(15, 4), owner, 0, DEPOT_PART_SOUTH, AXIS_X, WATER_CLASS_CANAL);
		this->depots[VEH_AIRCRAFT] = GetHangar(BuildAirport(AIRPORT_CITY, West()));
	}

	Vehicle *Buy(EngineID engine) const
	{
		const VehicleType type = Engine::Get(engine)->type;
		// Without leave_wagons a new engine could collect the loose wagons in the depot, and the
		// spare ones in PutsTrainsTogetherAgain must stay where they are.
		const VehicleToBuild order{.engine = engine, .leave_wagons = true};
		const CommandCost bought = Do(_veh_build_proc_table[type], this->depots[type], order);
		EXPECT_TRUE(bought.Succeeded()) << engine << " " << bought.GetErrorMessage();
		// The build command reports its vehicle through this global, which the next purchase
		// overwrites, so it is read at once.
		return Vehicle::Get(_new_vehicle_id);
	}

	// Buys the parts one by one and moves each behind the one before, so the order of the models
	// is the order in the train. The list must not be empty, as the first model is bought without
	// a check.
	Train *BuyTrain(const Models &models) const
	{
		Train *last = Train::From(this->Buy(models[0]));
		for (size_t i = 1; i < models.size(); i++) {
			const Train *part = Train::From(this->Buy(models[i]));
			EXPECT_TRUE(Do(CMD_MOVE_RAIL_VEHICLE, 0, TrainPartToMove{part->index, last->index}).Succeeded());
			last = Train::Get(part->index);
		}
		// The head is looked up from the last part and is the front of the finished chain. A
		// single model is its own head.
		return last->First();
	}

	// INVALID_ENGINE as the new model takes a rule away again. A failed ASSERT leaves only this
	// function, not the test that called it.
	static void SetRule(EngineID from, EngineID to, GroupID group = ALL_GROUP)
	{
		ASSERT_TRUE(Do(CMD_SET_AUTO_REPLACE, 0, ReplacementRule{from, to, group}).Succeeded()) << from;
	}

	/** The test must leave everything as it is, and tell what the execution costs. */
	CommandCost Replace(const Vehicle *v) const
	{
		// The hash covers the game state. It is compared after the test run, which must change
		// nothing, and after a failed execution, which must undo whatever it had begun.
		const uint64_t before = StateHash();
		const CommandCost test = Test(CMD_AUTOREPLACE_VEHICLE, 0, OneVehicle{v->index});
		EXPECT_EQ(StateHash(), before);
		const Money money = this->company->money;
		const CommandCost result = Do(CMD_AUTOREPLACE_VEHICLE, 0, OneVehicle{v->index});
		// This holds for failures too: execution must not stumble over something that the test run
		// did not report.
		EXPECT_EQ(result.GetErrorMessage(), test.GetErrorMessage());
		if (result.Failed()) {
			EXPECT_EQ(StateHash(), before);
			return result;
		}
		EXPECT_EQ(result.GetCost(), test.GetCost());
		// The balance must fall by exactly the announced cost, so nothing may be charged or paid
		// back on the side.
		EXPECT_EQ(this->company->money, money - test.GetCost());
		return result;
	}

	static Models GetModels(const Train *front)
	{
		Models models;
		// GetNextUnit() passes over the rear part of a two-headed engine, so such an engine
		// appears once in the list although it has two parts in the chain.
		for (const Train *u = front; u != nullptr; u = u->GetNextUnit()) models.push_back(u->engine);
		return models;
	}

	/** The only primary vehicle. */
	static Vehicle *FindPrimary()
	{
		Vehicle *found = nullptr;
		// The loop goes on after the first find, so that a second primary vehicle, such as an old
		// one left beside its successor, is reported. The result is null when there is none.
		for (Vehicle *v : Vehicle::Iterate()) {
			if (!v->IsPrimaryVehicle()) continue;
			EXPECT_EQ(found, nullptr);
			found = v;
		}
		return found;
	}

	TileIndex depots[VEH_COMPANY_END] = {};
};

/** All that players gave a vehicle. */
void GiveHistory(Vehicle *v, GroupID group, int num_orders)
{
	DoCommand(0, VehicleToGroup{group, v->index}, DCF_EXECUTE, CMD_ADD_VEHICLE_GROUP);
	DoCommand(0, NewName{v->index, "Old Faithful"}, DCF_EXECUTE, CMD_RENAME_VEHICLE);
	for (int i = 0; i < num_orders; i++) {
		Order order;
		// An order for the nearest depot needs no destination, so the same order suits trains,
		// road vehicles, ships and aircraft.
		order.MakeGoToDepot(0, ODTF_PART_OF_ORDERS, ONSF_STOP_EVERYWHERE, ODAF_NEAREST_DEPOT);
		const OrderToInsert what = {v->index, v->GetNumOrders(), order.Pack()};
		EXPECT_TRUE(DoCommand(0, what, DCF_EXECUTE, CMD_INSERT_ORDER).Succeeded());
	}
	// The numbers all differ from each other and from those of a new vehicle, so a field that is
	// forgotten or mixed up with another shows.
	v->unit_number = 7;
	// With orders the vehicle is at the second one, since a reset to the first would go unnoticed.
	// Without orders only 0 is possible.
	v->current_order_index = num_orders == 0 ? 0 : 1;
	v->profit_this_year = 1111;
	v->profit_last_year = 2222;
	v->lateness = 33;
	v->state_flags |= VSF_TIMETABLE_STARTED;
	v->service_interval = 123;
	v->cargo.Append(CargoPacket::Create(StationID{0}, TileIndex{0}, uint16_t{5}, ST_INDUSTRY, INVALID_SOURCE));
}

TEST_F(Replacing, HandsEverythingOver)
{
	// One pair for each type of vehicle: train, road vehicle, ship and aircraft. Each runs by rule
	// and by age, with and without orders.
	constexpr EngineID CASES[][2] = {{TWO_HEADS, FAST_TWO_HEADS}, {116, 118}, {211, 212}, {FAST_JET, 224}};
	for (const auto &[old_engine, new_engine] : CASES) {
		for (const bool by_age : {false, true}) {
			for (const int num_orders : {0, 3}) {
				SCOPED_TRACE(testing::Message() << old_engine << " by age " << by_age << " orders " << num_orders);
				Vehicle *old = this->Buy(old_engine);
				// A fresh group in each round keeps the rules of earlier rounds from matching, as
				// they are never removed here but are bound to their own groups.
				DoCommand(0, GroupToCreate{old->type}, DCF_EXECUTE, CMD_CREATE_GROUP);
				const GroupID group = _new_group_id;
				GiveHistory(old, group, num_orders);
				// The pointer is kept because the successor must take over this very list, not a
				// copy of it.
				const OrderList *orders = old->orders;
				const CargoID cargo = old->cargo_type;
				const bool runs = num_orders != 0;
				// Vehicles are stopped when bought. The one with orders is started, so that both
				// states are checked for being handed over.
				if (runs) Do(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{old->index});

				// There is no rule for the new group yet and the vehicle is young, so neither way
				// of replacing may apply, even if the renewal setting is still on from an earlier
				// round.
				EXPECT_EQ(this->Replace(old).GetErrorMessage(), TXT_ERROR_NOTHING_TO_REPLACE);
				this->company->settings.engine_renew = by_age;
				if (by_age) {
					// The age is the greatest age plus the months of the setting, at 30 days each.
					// That alone must be enough for renewal.
					old->age = old->max_age + this->company->settings.engine_renew_months * 30;
				} else {
					SetRule(old_engine, new_engine, group);
				}
				ASSERT_TRUE(this->Replace(old).Succeeded());

				Vehicle *v = FindPrimary();
				ASSERT_NE(v, nullptr);
				// Renewal by age buys the same model again; only a rule changes it.
				EXPECT_EQ(v->engine, by_age ? old_engine : new_engine);
				EXPECT_EQ(v->age, 0);
				EXPECT_EQ(v->IsStopped(), !runs);
				EXPECT_EQ(v->orders, orders);
				EXPECT_EQ(OrderList::GetNumItems(), num_orders == 0 ? 0u : 1u);
				EXPECT_FALSE(v->IsOrderListShared());
				EXPECT_EQ(v->current_order_index, num_orders == 0 ? 0 : 1);
				EXPECT_EQ(v->name, "Old Faithful");
				EXPECT_EQ(v->group, group);
				EXPECT_EQ(Group::Get(group)->num_vehicle, 1u);
				EXPECT_EQ(v->unit_number, 7u);
				EXPECT_EQ(v->profit_this_year, 1111);
				EXPECT_EQ(v->profit_last_year, 2222);
				EXPECT_EQ(v->lateness, 33);
				EXPECT_EQ(v->state_flags, VSF_TIMETABLE_STARTED);
				EXPECT_EQ(v->service_interval, 123);
				EXPECT_EQ(v->cargo_type, cargo);
				EXPECT_EQ(v->cargo.Count(), 5u);

				// A running vehicle can't be sold, so it is stopped by hand. The pool must be
				// empty afterwards, since FindPrimary() expects one primary vehicle in the next
				// round.
				v->status |= VS_STOPPED;
				EXPECT_TRUE(Do(_veh_sell_proc_table[v->type], 0, VehicleToSell{v->index}).Succeeded());
				ASSERT_EQ(Vehicle::GetNumItems(), 0u);
			}
		}
	}
}

TEST_F(Replacing, PutsTrainsTogetherAgain)
{
	// The coach carries passengers, so the mail van must be able to take them, or the rule from
	// coach to mail van would be refused.
	Engine::Get(MAIL_VAN)->info.refit_mask |= 1 << CARGO_PASSENGERS;
	struct {
		const char *what;
		// When set, the train may not take more tiles than before, at two parts a tile and rounded
		// up. An engine with two heads counts as two parts. Wagons are dropped from the front
		// until it fits: steam engine and three wagons are 4 parts or 2 tiles, two heads and three
		// wagons would be 5 parts, so the first wagon goes. A steam engine with two wagons takes
		// 1.5 tiles, counted as 2, and has room for the second head.
		bool keep_length;
		Models train;
		std::vector<std::pair<EngineID, EngineID>> rules;
		Models replaced; ///< empty when it would be too long
	} const CASES[] = {
		{"all engines", false, {STEAM, COACH, COAL_WAGON, STEAM, COACH}, {{STEAM, STRONG_STEAM}},
			{STRONG_STEAM, COACH, COAL_WAGON, STRONG_STEAM, COACH}},
		{"a later engine", false, {STEAM, COACH, STRONG_STEAM, TWO_HEADS, COAL_WAGON}, {{STRONG_STEAM, TWO_HEADS}},
			{STEAM, COACH, TWO_HEADS, TWO_HEADS, COAL_WAGON}},
		{"two heads by one", false, {TWO_HEADS, COACH, COAL_WAGON}, {{TWO_HEADS, STEAM}}, {STEAM, COACH, COAL_WAGON}},
		{"two heads by two", false, {TWO_HEADS, COACH, TWO_HEADS}, {{TWO_HEADS, FAST_TWO_HEADS}},
			{FAST_TWO_HEADS, COACH, FAST_TWO_HEADS}},
		{"wagons, refitted", false, {STEAM, COACH, COAL_WAGON, COACH}, {{COACH, MAIL_VAN}},
			{STEAM, MAIL_VAN, COAL_WAGON, MAIL_VAN}},
		{"one wagon too many", true, {STEAM, COACH, COAL_WAGON, COACH}, {{STEAM, TWO_HEADS}},
			{TWO_HEADS, COAL_WAGON, COACH}},
		{"new wagons that don't fit", true, {STEAM, STEAM, COACH, COACH, COAL_WAGON, COACH},
			{{STEAM, TWO_HEADS}, {COACH, MAIL_VAN}}, {TWO_HEADS, TWO_HEADS, COAL_WAGON, MAIL_VAN}},
		{"half a tile is left", true, {STEAM, COACH, COAL_WAGON}, {{STEAM, TWO_HEADS}}, {TWO_HEADS, COACH, COAL_WAGON}},
		{"too long without wagons", true, {STEAM, STEAM, COACH}, {{STEAM, TWO_HEADS}}, {TWO_HEADS, TWO_HEADS}},
		{"too long", true, {STEAM, STEAM}, {{STEAM, TWO_HEADS}}, {}},
	};
	for (const auto &c : CASES) {
		SCOPED_TRACE(c.what);
		constexpr size_t SPARE_WAGONS = 3; // in two rows that stay where they are
		this->Buy(COACH);
		// The second coach joins the row of the first. It gets cargo below, to show that replacing
		// a train in the same depot leaves strangers alone.
		Vehicle *const spare = this->Buy(COACH);
		this->Buy(COAL_WAGON);
		Train *old = this->BuyTrain(c.train);
		this->company->settings.renew_keep_length = c.keep_length;
		for (const auto &[from, to] : c.rules) SetRule(from, to);
		// Finds the first coach, or the last part of a train that has none, so that there is
		// something to load in every case.
		Train *wagon = old;
		while (wagon->Next() != nullptr && wagon->engine != COACH) wagon = wagon->Next();
		for (Vehicle *loaded : {static_cast<Vehicle *>(wagon), spare}) {
			loaded->cargo.Append(
				CargoPacket::Create(StationID{0}, TileIndex{0}, uint16_t{5}, ST_INDUSTRY, INVALID_SOURCE));
		}

		const CommandCost result = this->Replace(old);
		// A result without an error carries INVALID_STRING_ID as its message.
		EXPECT_EQ(result.GetErrorMessage(),
			c.replaced.empty() ? TXT_ERROR_TRAIN_TOO_LONG_AFTER_REPLACING : INVALID_STRING_ID);
		const Train *front = Train::From(FindPrimary());
		ASSERT_NE(front, nullptr);
		// When the new train would be too long, the old one must stand there whole, with its
		// models in the old order.
		EXPECT_EQ(GetModels(front), c.replaced.empty() ? c.train : c.replaced);
		size_t parts = 0;
		// Next() visits the rear heads as well, unlike GetModels(). With them the sum must match
		// the pool, so neither replaced parts nor dropped wagons may linger.
		for (const Train *u = front; u != nullptr; u = u->Next()) parts++;
		EXPECT_EQ(Vehicle::GetNumItems(), parts + SPARE_WAGONS);
		EXPECT_EQ(spare->cargo.Count(), 5u);

		// A rule left over would act in the next case: after steam by strong steam follows one for
		// strong steam, and that train's front must stay as it is.
		for (const auto &[from, to] : c.rules) SetRule(from, INVALID_ENGINE);
		for (const Train *t : Train::Iterate()) {
			// Selling from the head of a chain with this flag takes along everything behind it, so
			// the other parts are skipped.
			if (t->Previous() == nullptr) Do(CMD_SELL_RAIL_WAGON, 0, VehicleToSell{t->index, true});
		}
		ASSERT_EQ(Vehicle::GetNumItems(), 0u);
	}
}

TEST_F(Replacing, RenewsWagonsThatStandAlone)
{
	Engine::Get(MAIL_VAN)->info.refit_mask |= 1 << CARGO_PASSENGERS;
	SetRule(COACH, MAIL_VAN);
	const Train *row = this->BuyTrain({COACH, COACH});
	// The wagon inside the row is named, so only this one is replaced though the rule fits both.
	// The pointer to the first coach thus stays good for the checks below.
	ASSERT_TRUE(this->Replace(row->Next()).Succeeded());
	EXPECT_EQ(GetModels(row), Models({COACH, MAIL_VAN}));
	// The new van is refitted to what the old coach carried instead of keeping its own mail.
	EXPECT_EQ(row->Next()->cargo_type, CARGO_PASSENGERS);
	EXPECT_EQ(Test(CMD_AUTOREPLACE_VEHICLE, 0, OneVehicle{row->Next()->index}).GetErrorMessage(),
		TXT_ERROR_NOTHING_TO_REPLACE);
}

TEST_F(Replacing, FollowsRulesOnlyWhereTheNewModelCanServe)
{
	constexpr struct {
		EngineID from;
		EngineID to;
		bool allowed;
	} CASES[] = {
		{STEAM, STRONG_STEAM, true},
		{STEAM, STEAM, false},
		{STEAM, COACH, false},
		{STEAM, 54, false},         // runs on one beam
		{COACH, COAL_WAGON, false}, // nothing that both carry
		{116, 118, true},
		{116, 123, false}, // a bus and a lorry
		{FAST_JET, SMALL_HELICOPTER, false},
		{FAST_JET, 116, false},
	};
	// With all four kinds of rails at hand, the engine on one beam is refused for its kind of
	// track and not because the company couldn't run it.
	this->company->rail_types = 0xF;
	for (const auto &[from, to, allowed] : CASES) {
		EXPECT_EQ(CheckAutoreplaceValidity(from, to, this->company->index), allowed) << from << " by " << to;
	}

	/* A rival's group may be gone at any time. */
	const Group *foreign = Group::Create(DoStartupNewCompany(false)->index);
	// The pair of models is allowed, as the table above shows, so only the foreign group can make
	// this fail.
	EXPECT_TRUE(Test(CMD_SET_AUTO_REPLACE, 0, ReplacementRule{116, 118, foreign->index}).Failed());

	/* The rule is good, but not the depot's rails. */
	const auto is_electric = [](const Engine *e) {
		return e->type == VEH_TRAIN && !e->IsWagon() && e->rail.railtype == RAILTYPE_ELECTRIC;
	};
	// The search has no end of its own and relies on an electric engine being among the models.
	EngineID electric = 0;
	while (!is_electric(Engine::Get(electric))) electric++;
	const Vehicle *train = this->Buy(STEAM);
	SetRule(STEAM, electric);
	// The depot has plain rails. The rule could be set, but carrying it out fails, so the old
	// engine remains and can be sold below.
	EXPECT_EQ(Do(CMD_DEPOT_MASS_AUTO_REPLACE, this->depots[VEH_TRAIN], VEH_TRAIN).GetErrorMessage(),
		TXT_ERROR_TRAIN_NEEDS_OTHER_RAILS);
	EXPECT_TRUE(Do(CMD_SELL_RAIL_WAGON, 0, VehicleToSell{train->index, true}).Succeeded());

	/* Orders ask for a cargo that the new model can't take. */
	Engine::Get(211)->info.refit_mask = 1 << CARGO_PASSENGERS | 1 << CARGO_MAIL;
	// Both ships still share passengers, so the rule is valid. Mail is what only the old one can
	// take.
	Engine::Get(212)->info.refit_mask = 1 << CARGO_PASSENGERS;
	const Vehicle *ship = this->Buy(211);
	SetRule(211, 212);
	// Succeeds while there are no orders, which shows that the order added next is the sole reason
	// for the refusal.
	ASSERT_TRUE(Test(CMD_AUTOREPLACE_VEHICLE, 0, OneVehicle{ship->index}).Succeeded());
	Order order;
	order.MakeGoToDepot(0, ODTF_PART_OF_ORDERS, ONSF_STOP_EVERYWHERE, ODAF_NEAREST_DEPOT, CARGO_MAIL);
	ASSERT_TRUE(Do(CMD_INSERT_ORDER, 0, OrderToInsert{ship->index, 0, order.Pack()}).Succeeded());
	ship->orders->first->SetRefit(CARGO_MAIL);
	// A model that can't serve the orders counts as no replacement at all, so the message is the
	// same as without a rule.
	EXPECT_EQ(this->Replace(ship).GetErrorMessage(), TXT_ERROR_NOTHING_TO_REPLACE);
}

} // namespace
