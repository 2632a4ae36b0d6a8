/**
 * Thousands of commands for the orders of five ships, beside a plain model in which every order keeps its identity.
 *
 * Ships travel and load meanwhile, and what their orders lead to vanishes and comes back under the same number.
 */
#include <algorithm>
#include <map>
#include <memory>
#include <vector>

#include "map/water_map.h"
#include "saveload/check.h"
#include "station/depot.h"
#include "station/station.h"
#include "station/waypoint.h"
#include "support/vehicle_world.h"
#include "vehicle/engine.h"
#include "vehicle/order_cmd.h"
#include "vehicle/ship/ship.h"

namespace {

// A jump points at its target instead of holding a place, so inserting and moving orders needs no
// renumbering here. The real places are compared with PlaceOf. The pointer owns nothing and has to
// be redirected before its target is freed.
struct ModelOrder {
	OrderType type;
	DestinationID dest;
	uint16_t wait_time = 0;
	uint16_t travel_time = 0;
	CargoID refit = CARGO_NO_REFIT;
	const ModelOrder *target = nullptr; ///< of a jump
};

using ModelList = std::vector<std::shared_ptr<ModelOrder>>;

// A null list and an empty one are different states, and both occur: taking all orders away leaves
// null, while deleting the last single order leaves an empty list. The current order is null in
// both.
struct ModelShip {
	Ship *ship;
	std::shared_ptr<ModelList> list; ///< the same one for all that share; null for none
	const ModelOrder *current = nullptr;
	bool is_ordered_stop = false; ///< it stands where its current order led it
};

class RandomOrders : public VehicleWorld {
protected:
	static constexpr unsigned PLACES = 5; ///< of each kind
	static constexpr unsigned NUM_ACTIONS = 15;

	void SetUp() override
	{
		VehicleWorld::SetUp();
		SetupEngines();
		// Stations and waypoints share one row of numbers, so creating them in turns gives
		// stations the even ones from 0 to 8 and waypoints the odd ones from 1 to 9. Depots count
		// for themselves from 0 to 4. Later code relies on this.
		for (unsigned i = 0; i < PLACES; i++) {
			Station::Create(TileXY(5 + 10 * i, 10));
			Waypoint::Create(TileXY(5 + 10 * i, 30));
			Depot::Create(TileXY(5 + 10 * i, 50));
		}
		for (unsigned i = 0; i < PLACES; i++) {
			this->PrepareDock(i * 2);
			PrepareBuoy(i * 2 + 1);
			MakeShipDepot(Depot::Get(i)->tile, this->company->index, i, DEPOT_PART_NORTH, AXIS_X, WATER_CLASS_SEA);
		}
		for (int i = 0; i < 5; i++) {
			Ship *ship = Ship::Create();
			ship->owner = this->company->index;
			ship->engine = _engine_offsets[VEH_SHIP];
			this->ships.push_back({ship, nullptr});
		}
		// With a fixed seed a failure comes back at the same step.
		this->dice.SetSeed(1);
	}

	unsigned Dice(unsigned sides) { return this->dice.Next(sides); }

	void PrepareDock(StationID id) const
	{
		Station *st = Station::Get(id);
		st->owner = this->company->index;
		st->facilities |= FACILITY_DOCK;
		st->dock_tile = st->sign_tile;
	}
	static void PrepareBuoy(StationID id) { Waypoint::Get(id)->facilities |= FACILITY_DOCK; }

	/* The model. */

	static size_t PlaceOf(const ModelList &list, const ModelOrder *order)
	{
		// Orders are told apart by address, since two of them may have equal contents. An order
		// that is not in the list yields the size of the list.
		return std::ranges::find(list, order, &std::shared_ptr<ModelOrder>::get) - list.begin();
	}
	static const ModelOrder *Behind(const ModelList &list, const ModelOrder *order)
	{
		// The first order follows the last, and a single order follows itself. The list must not
		// be empty.
		return list[(PlaceOf(list, order) + 1) % list.size()].get();
	}
	/** The order at a place that may be behind the end: then it is the first. */
	static const ModelOrder *At(const ModelList *list, size_t place)
	{
		if (list == nullptr || list->empty()) return nullptr;
		return (*list)[place < list->size() ? place : 0].get();
	}

	// Call this only after the real command has succeeded, because the place and the jump's target
	// are used unchecked.
	void InsertIntoModel(ModelShip &ship, const Order &order, size_t place)
	{
		if (ship.list == nullptr) ship.list = std::make_shared<ModelList>();
		ModelList &list = *ship.list;
		const auto added = std::make_shared<ModelOrder>(ModelOrder{order.GetType(), order.dest});
		if (order.IsType(OT_CONDITIONAL)) {
			// Looked up before the insertion, because the number in the order counts places in the
			// list as it was. A jump that comes first of all has only itself to lead to.
			added->target = list.empty() ? added.get() : list[order.GetConditionSkipToOrder()].get();
		}
		std::vector<ModelOrder *> idle; // jump to themselves, and the new order comes behind them
		// Collected before the insertion, while the places still fit, and redirected after it,
		// when Behind can see the new neighbour. If order 1 jumps to itself and an order is
		// inserted at place 2, the jump then leads to the new one.
		for (size_t i = 0; i < place; i++) {
			if (list[i]->target == list[i].get()) idle.push_back(list[i].get());
		}
		list.insert(list.begin() + place, added);
		for (ModelOrder *jump : idle) jump->target = Behind(list, jump);
		for (ModelShip &s : this->ships) {
			// A ship with a list but no current order had an empty list until now, so the new
			// order is its first.
			if (s.list == ship.list && s.current == nullptr) s.current = added.get();
		}
	}

	void DeleteFromModel(const ModelShip &ship, size_t place)
	{
		ModelList &list = *ship.list;
		// Keeps the order alive until the end, so that its address can still be compared once it
		// has left the list.
		const std::shared_ptr<ModelOrder> gone = list[place];
		list.erase(list.begin() + place);
		for (const auto &order : list) {
			// Jumps to the deleted order lead to the one before it: when order 3 goes, they lead
			// to 2. At place 0 they lead to the new first order.
			if (order->target == gone.get()) order->target = list[place > 0 ? place - 1 : 0].get();
			// The step above may have made a jump its own target, and then the order behind it
			// takes over. This has to come second. A jump that is left alone still leads to
			// itself.
			if (order->target == order.get()) order->target = Behind(list, order.get());
		}
		for (ModelShip &s : this->ships) {
			if (s.list != ship.list || s.current != gone.get()) continue;
			// The following order moves up into the same place. If the last one was deleted the
			// first becomes current, and in an emptied list none does.
			s.current = At(&list, place);
			s.is_ordered_stop = false;
		}
	}

	// The ship keeps its place and not its order, because the new list holds other orders. A ship
	// at place 3 that gets a list of two starts again at 0. The place must be read before the list
	// is exchanged.
	void ReplaceInModel(ModelShip &ship, const std::shared_ptr<ModelList> &list)
	{
		const size_t place = ship.current == nullptr ? 0 : PlaceOf(*ship.list, ship.current);
		ship.list = list;
		ship.current = At(list.get(), place);
		/* It loads on for the order in that place, if there is one. */
		ship.is_ordered_stop &= list != nullptr && (place == 0 || place < list->size());
	}

	static std::shared_ptr<ModelList> Copy(const ModelList *list)
	{
		// Copying nothing yields an empty list and not null, as the real ship then has a list too.
		auto copy = std::make_shared<ModelList>();
		if (list == nullptr) return copy;
		for (const auto &order : *list) copy->push_back(std::make_shared<ModelOrder>(*order));
		// The copied jumps still point into the old list. Their targets can be translated by place
		// only when all copies exist, because a jump may lead forward.
		for (const auto &order : *copy) {
			if (order->target != nullptr) order->target = (*copy)[PlaceOf(*list, order->target)].get();
		}
		return copy;
	}

	void ForgetInModel(OrderType type, DestinationID destination)
	{
		for (const ModelShip &s : this->ships) {
			for (size_t i = 0; s.list != nullptr && i < s.list->size(); i++) {
				ModelOrder &order = *(*s.list)[i];
				// The order keeps its place and its number and loses only its type. A shared list
				// is met once for each ship, which does no harm, as the type no longer matches the
				// second time.
				if (order.type == type && order.dest == destination) order.type = OT_DUMMY;
			}
		}
	}

	/* What happens. */

	/** Tests a command, which must change nothing, and gives it. */
	bool Give(auto cmd, const auto &what)
	{
		// The trial run comes first, and the comparison behind it finds anything it changed,
		// because the model is still untouched. The real run must then agree on whether the
		// command is possible. Callers update the model only when this returns true.
		const bool possible = DoCommand(0, what, DCF_NONE, cmd).Succeeded();
		this->ExpectAgreement();
		EXPECT_EQ(DoCommand(0, what, DCF_EXECUTE, cmd).Succeeded(), possible);
		if (possible) this->given[cmd]++;
		return possible;
	}

	// With three orders this gives 0 to 4: the three places, the end, and one beyond it, so
	// commands also have to cope with places that don't exist.
	VehicleOrderID AnyPlace(const ModelShip &ship) { return this->Dice(ship.ship->GetNumOrders() + 2); }

	Order AnyOrder(const ModelShip &ship)
	{
		Order order;
		// Numbers from 0 to 9 hit stations, waypoints and depots only half the time each, so many
		// wishes name something of the wrong kind or nothing.
		const DestinationID id = this->Dice(PLACES * 2);
		switch (this->Dice(4)) {
			case 0:
				order.MakeGoToStation(id);
				order.SetStopLocation(OSL_PLATFORM_FAR_END);
				if (this->Dice(2) == 0) order.SetLoadType(OLF_FULL_LOAD);
				break;
			case 1: order.MakeGoToWaypoint(id); break;
			case 2: order.MakeGoToDepot(id, ODTF_PART_OF_ORDERS, ONSF_STOP_EVERYWHERE); break;
			default:
				order.MakeConditional(this->AnyPlace(ship));
				order.SetConditionVariable(OCV_UNCONDITIONALLY);
				break;
		}
		return order;
	}

	void Insert(ModelShip &ship)
	{
		// Lists grow to 13 orders at most.
		if (ship.ship->GetNumOrders() > 12) return;
		const Order order = this->AnyOrder(ship);
		const VehicleOrderID place = this->AnyPlace(ship);
		if (this->Give(CMD_INSERT_ORDER, OrderToInsert{ship.ship->index, place, order.Pack()})) {
			this->InsertIntoModel(ship, order, place);
		}
	}

	void Delete(ModelShip &ship)
	{
		const VehicleOrderID place = this->AnyPlace(ship);
		const bool is_listed = place < ship.ship->GetNumOrders();
		// If this were tried every time, lists would seldom grow long.
		if (!is_listed && this->Dice(4) != 0) return; // that takes all orders
		if (!this->Give(CMD_DELETE_ORDER, OrderOfVehicle{ship.ship->index, place})) return;
		if (is_listed) {
			this->DeleteFromModel(ship, place);
		} else {
			// Only this ship loses its list; others that share it keep theirs.
			this->ReplaceInModel(ship, nullptr);
		}
	}

	void Move(ModelShip &ship)
	{
		const VehicleOrderID from = this->AnyPlace(ship);
		const VehicleOrderID to = this->AnyPlace(ship);
		if (!this->Give(CMD_MOVE_ORDER, OrderToMove{ship.ship->index, from, to})) return;
		// The target place counts in the list without the moved order: moving place 0 to 2 in A,
		// B, C gives B, C, A. Jumps and current orders hold pointers and need no change.
		const std::shared_ptr<ModelOrder> order = (*ship.list)[from];
		ship.list->erase(ship.list->begin() + from);
		ship.list->insert(ship.list->begin() + to, order);
	}

	void Skip(ModelShip &ship)
	{
		const VehicleOrderID place = this->AnyPlace(ship);
		if (!this->Give(CMD_SKIP_TO_ORDER, OrderOfVehicle{ship.ship->index, place})) return;
		ship.current = At(ship.list.get(), place);
		// The model does not predict measured times, so it takes them over from the ships.
		this->ReadTimes();
	}

	void Clone(ModelShip &ship)
	{
		const ModelShip &source = this->ships[this->Dice(5)];
		const auto option = static_cast<CloneOptions>(this->Dice(CO_END));
		if (!this->Give(CMD_CLONE_ORDER, OrdersToClone{ship.ship->index, source.ship->index, option})) return;
		if (option == CO_UNSHARE) return this->ReplaceInModel(ship, nullptr);
		if (option == CO_COPY) return this->ReplaceInModel(ship, Copy(source.list.get()));
		for (ModelShip &s : this->ships) {
			// Sharing with a ship that has no orders gives both an empty list. It must be made
			// before the next step, which reads it through the source.
			if (&s == &source && s.list == nullptr) s.list = std::make_shared<ModelList>();
		}
		this->ReplaceInModel(ship, source.list);
	}

	void Aim(ModelShip &ship)
	{
		const VehicleOrderID place = this->AnyPlace(ship);
		const uint16_t target = this->AnyPlace(ship);
		const OrderChange wish{ship.ship->index, place, MOF_COND_DESTINATION, target};
		if (this->Give(CMD_MODIFY_ORDER, wish)) (*ship.list)[place]->target = At(ship.list.get(), target);
	}

	void Refit(ModelShip &ship)
	{
		const VehicleOrderID place = this->AnyPlace(ship);
		// The range goes one past the last cargo, so an invalid one is tried as well.
		const CargoID cargo = this->Dice(2) == 0 ? CARGO_NO_REFIT : this->Dice(NUM_CARGO + 1);
		const OrderRefit wish{.vehicle = ship.ship->index, .place = place, .cargo = cargo};
		if (this->Give(CMD_ORDER_REFIT, wish)) (*ship.list)[place]->refit = cargo;
	}

	void Time(ModelShip &ship)
	{
		const VehicleOrderID place = this->AnyPlace(ship);
		const auto times = static_cast<TimetableChange::Times>(this->Dice(TimetableChange::BOTH_TIMES + 1));
		const uint16_t wait_time = this->Dice(65'536);
		const uint16_t travel_time = this->Dice(65'536);
		const TimetableChange wish{ship.ship->index, place, times, wait_time, travel_time};
		if (!this->Give(CMD_CHANGE_TIMETABLE, wish)) return;
		ModelOrder &order = *(*ship.list)[place];
		// Both times are drawn in any case, but only the chosen ones may change, so the other has
		// to keep its old value.
		if (times != TimetableChange::TRAVEL_TIME) order.wait_time = wait_time;
		if (times != TimetableChange::WAIT_TIME) order.travel_time = travel_time;
	}

	void Autofill(ModelShip &ship)
	{
		const TimetableAutofill wish{ship.ship->index, this->Dice(4) != 0, this->Dice(2) == 0};
		this->Give(CMD_AUTOFILL_TIMETABLE, wish);
		const auto fills = [](const ModelShip &s) { return (s.ship->state_flags & VSF_AUTOFILL_TIMETABLE) != 0; };
		// Of the ships that share a list, no other than the one commanded may be filling it. Ships
		// without a list compare equal too, as both pointers are null, so the last condition
		// exempts them.
		for (const ModelShip &s : this->ships) EXPECT_TRUE(&s == &ship || s.list != ship.list || !fills(s) || !s.list);
	}

	/** The ship gets to where its order leads, or leaves it. */
	void Travel(ModelShip &ship)
	{
		Ship *v = ship.ship;
		// This goes far beyond the 65,535 ticks that a timetable entry can hold.
		v->current_order_time = this->Dice(300'000);
		if (v->current_order.IsType(OT_LOADING)) {
			v->state_flags |= VSF_LOADING_FINISHED;
			// So late a ship has no reason to wait for its timetable, and it leaves in this one
			// call.
			v->lateness = INT32_MAX / 2;
			v->HandleLoading();
			EXPECT_TRUE(v->current_order.IsType(OT_LEAVESTATION));
			// The ship moves on only if it loaded for its current order. If that order was deleted
			// meanwhile, the one that took its place has yet to be served.
			if (ship.is_ordered_stop && ship.current != nullptr) ship.current = Behind(*ship.list, ship.current);
		} else if (ship.current != nullptr) {
			const Order *order = v->GetOrder(v->current_order_index);
			// The ship is put at its destination without sailing there, so the order has to be
			// made current by hand.
			v->current_order.AssignOrder(*order);
			if (order->IsType(OT_GOTO_STATION)) {
				v->last_station = order->dest;
				v->BeginLoading();
				ship.is_ordered_stop = true;
			} else {
				// Other orders are passed without a stop. The travel time has to be recorded
				// before the index moves on, while it still belongs to this order.
				UpdateVehicleTimetable(v, true);
				v->IncrementOrderIndex();
				ship.current = Behind(*ship.list, ship.current);
			}
		}
		this->ReadTimes();
	}

	/** A dock, buoy or depot vanishes, and another one takes its number. */
	void Vanish(ModelShip &)
	{
		const unsigned id = this->Dice(PLACES * 2);
		if (this->Dice(2) == 0) {
			Depot *depot = Depot::GetIfValid(id);
			if (depot == nullptr) return;
			// The tile has to be read before the depot is destroyed, so that the new one can stand
			// in the same spot.
			const TileIndex tile = depot->tile;
			depot->Destroy();
			Depot::CreateAt(id, tile);
			// Orders to the old depot stay blank although the number is valid again. Station
			// orders with this number are not touched, since depots count for themselves.
			this->ForgetInModel(OT_GOTO_DEPOT, id);
		} else if (const TileIndex tile = BaseStation::Get(id)->sign_tile; id % 2 == 0) {
			BaseStation::Get(id)->Destroy();
			Station::CreateAt(id, tile);
			this->PrepareDock(id);
			this->ForgetInModel(OT_GOTO_STATION, id);
		} else {
			BaseStation::Get(id)->Destroy();
			Waypoint::CreateAt(id, tile);
			PrepareBuoy(id);
			this->ForgetInModel(OT_GOTO_WAYPOINT, id);
		}
		this->ReadTimes();
	}

	/** Does one of all this. */
	void Act(size_t action, ModelShip &ship)
	{
		using Action = void (RandomOrders::*)(ModelShip &);
		// The test draws an index evenly, so an action that is listed more often comes up more
		// often: Insert has 4 chances in 15 and Travel 2.
		static constexpr Action ACTIONS[NUM_ACTIONS] = {&RandomOrders::Insert, &RandomOrders::Insert,
			&RandomOrders::Insert, &RandomOrders::Insert, &RandomOrders::Delete, &RandomOrders::Move,
			&RandomOrders::Skip, &RandomOrders::Clone, &RandomOrders::Aim, &RandomOrders::Refit, &RandomOrders::Time,
			&RandomOrders::Autofill, &RandomOrders::Travel, &RandomOrders::Travel, &RandomOrders::Vanish};
		(this->*ACTIONS[action])(ship);
	}

	/* Agreement. */

	/** Ships that fill their timetables have measured something. */
	void ReadTimes()
	{
		for (const ModelShip &s : this->ships) {
			// A ship without orders yields null here, so its missing model list is never touched.
			// For the others, both lists must already have the same length.
			const Order *order = s.ship->GetOrder(0);
			for (size_t i = 0; order != nullptr; order = order->next, i++) {
				(*s.list)[i]->wait_time = order->wait_time;
				(*s.list)[i]->travel_time = order->travel_time;
			}
		}
	}

	static void ExpectSameList(const ModelList &list, const OrderList &real)
	{
		// The length is checked first because the loop takes each place from both lists.
		ASSERT_EQ(real.num_orders, list.size());
		int duration = 0;
		for (size_t i = 0; i < list.size(); i++) {
			const Order *order = real.GetOrderAt(i);
			const ModelOrder &expected = *list[i];
			ASSERT_TRUE(order->IsType(expected.type)) << i;
			ASSERT_EQ(order->dest, expected.dest) << i;
			ASSERT_EQ(order->wait_time, expected.wait_time) << i;
			ASSERT_EQ(order->travel_time, expected.travel_time) << i;
			ASSERT_EQ(order->refit_cargo, expected.refit) << i;
			if (expected.target != nullptr) {
				ASSERT_EQ(order->GetConditionSkipToOrder(), PlaceOf(list, expected.target)) << i;
			}
			duration += expected.wait_time + expected.travel_time;
		}
		// The list keeps this sum up to date by itself, so it must match one added up afresh after
		// every change.
		ASSERT_EQ(real.timetable_duration, duration);
	}

	void ExpectAgreement()
	{
		for (const ModelShip &s : this->ships) {
			SCOPED_TRACE(s.ship->index);
			// Without a current order the real index has to be 0, whether the list is empty or
			// missing.
			const size_t place = s.current == nullptr ? 0 : PlaceOf(*s.list, s.current);
			ASSERT_EQ(s.ship->current_order_index, place);
			ASSERT_EQ(s.ship->orders != nullptr, s.list != nullptr);
			if (s.list == nullptr) continue;

			ExpectSameList(*s.list, *s.ship->orders);
			// Ships share orders exactly when their models hold the same list object; equal
			// contents are not enough. The loop below asks this for each pair in both directions.
			const auto shares = [&s](const ModelShip &other) { return other.list == s.list; };
			ASSERT_EQ(s.ship->orders->num_vehicles, std::ranges::count_if(this->ships, shares));
			for (const ModelShip &other : this->ships) {
				ASSERT_EQ(s.ship->orders->IsVehicleInSharedOrdersList(other.ship), shares(other));
			}
		}
	}

	std::vector<ModelShip> ships;
	std::map<uint32_t, int> given;
	Randomizer dice;
};

TEST_F(RandomOrders, KeepTheirIdentity)
{
	for (int i = 0; i < 20'000; i++) {
		const size_t action = this->Dice(NUM_ACTIONS);
		ModelShip &ship = this->ships[this->Dice(5)];
		SCOPED_TRACE(testing::Message() << "step " << i << ", action " << action << ", ship " << ship.ship->index);
		this->Act(action, ship);
		this->ExpectAgreement();
		if (i % 16 == 0) CheckLoadedOrders();
		for (const OrderList *list : OrderList::Iterate()) list->DebugCheckSanity();
		// An ASSERT in a helper leaves only that helper, so the loop has to stop by itself.
		// Otherwise one disagreement would be reported again at each later step.
		if (this->HasFailure()) return;
	}
	static constexpr uint32_t COMMANDS[] = {CMD_INSERT_ORDER, CMD_DELETE_ORDER, CMD_MOVE_ORDER, CMD_SKIP_TO_ORDER,
		CMD_CLONE_ORDER, CMD_MODIFY_ORDER, CMD_ORDER_REFIT, CMD_CHANGE_TIMETABLE, CMD_AUTOFILL_TIMETABLE};
	for (const uint32_t cmd : COMMANDS) {
		// Only commands that succeeded were counted. This guards against a test that passes
		// because nearly everything was refused; a command that never succeeded counts as 0.
		EXPECT_GT(this->given[cmd], 50) << GetCommandName(cmd);
	}

	// Lists may still be shared here, so each must go with its last ship, neither earlier nor
	// never.
	for (const ModelShip &s : this->ships) s.ship->Destroy();
	EXPECT_EQ(Order::GetNumItems(), 0u);
	EXPECT_EQ(OrderList::GetNumItems(), 0u);
}

} // namespace
