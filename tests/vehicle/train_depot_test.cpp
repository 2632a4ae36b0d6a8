/** Trains are bought, put together, taken apart and sold. */
#include <algorithm>
#include <map>

#include "catalogue/texts/error.h"
#include "command/pause.h"
#include "command/rename.h"
#include "rail/pbs.h"
#include "saveload/state_hash.h"
#include "support/train_world.h"
#include "vehicle/group.h"
#include "vehicle/group_cmd.h"
#include "vehicle/order.h"
#include "vehicle/order_cmd.h"
#include "vehicle/train/train_cmd.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_tick.h"

namespace {

using TrainDepots = TrainWorld;

TEST_F(TrainDepots, SellTwoHeadsForThePriceOfOneEngine)
{
	// The test run only asks for the price, before the purchase is made.
	const CommandCost price = Test(CMD_BUILD_RAIL_VEHICLE, this->depot, VehicleToBuild{MODEL_TWO_HEADS});
	Train *front = Buy(MODEL_TWO_HEADS, this->depot);
	ASSERT_NE(front, nullptr);
	Train *rear = front->partner_head;
	EXPECT_EQ(front->Next(), rear);
	EXPECT_EQ(rear->partner_head, front);
	// Each head carries half the price, rounded down, so an odd price loses one unit when both are
	// sold again.
	EXPECT_EQ(front->value, price.GetCost() / 2);
	EXPECT_EQ(rear->value, front->value);
	EXPECT_EQ(front->consist_power, Engine::Get(MODEL_TWO_HEADS)->GetPower());
	EXPECT_TRUE(front->IsStoppedInDepot());
	EXPECT_EQ(front->unit_number, 1u);
	// The rear head can't be sold by itself; selling the front one takes it along, which leaves no
	// vehicle at all.
	EXPECT_EQ(Sell(rear).GetErrorMessage(), TXT_ERROR_REAR_ENGINE_FOLLOWS_FRONT);
	EXPECT_EQ(Sell(front).GetCost(), -2 * (price.GetCost() / 2));
	EXPECT_EQ(Vehicle::GetNumItems(), 0u);
}

TEST_F(TrainDepots, SellOnlyWhatTheirRailsCarry)
{
	EngineID monorail = 0;
	while (Engine::Get(monorail)->rail.railtype != RAILTYPE_MONORAIL) monorail++;
	// The company may use monorails, so the refusal below comes from the rails of the depot and
	// not from a lack of permission.
	this->company->rail_types |= 1 << RAILTYPE_MONORAIL;
	EXPECT_EQ(Buy(monorail, this->depot), nullptr);
	EXPECT_EQ(Buy(MODEL_STEAM_ENGINE, this->depot + 1), nullptr);

	_settings_game.vehicle.max_trains = 1;
	EXPECT_NE(Buy(MODEL_STEAM_ENGINE, this->depot), nullptr);
	const VehicleToBuild another{MODEL_STEAM_ENGINE};
	EXPECT_EQ(Test(CMD_BUILD_RAIL_VEHICLE, this->depot, another).GetErrorMessage(), TXT_ERROR_TOO_MANY_VEHICLES);
}

TEST_F(TrainDepots, LetTheNextEngineTakeOver)
{
	Train *first = Buy(MODEL_STEAM_ENGINE, this->depot);
	Train *second = Buy(MODEL_STEAM_ENGINE, this->depot);
	EXPECT_EQ(second->unit_number, 2u);
	second->orders = OrderList::Create(Order::Create(), second);
	// A second order makes index 1 valid, so that the reset to 0 after joining can be seen.
	second->orders->InsertOrderAt(Order::Create(), 0);
	second->current_order_index = 1;
	ASSERT_TRUE(Move(second, first).Succeeded());
	EXPECT_EQ(second->unit_number, 0u);
	EXPECT_EQ(second->orders, nullptr);
	EXPECT_EQ(second->current_order_index, 0);
	EXPECT_FALSE(second->IsPrimaryVehicle());

	Group *group = Group::Create(this->company->index);
	// The group is created without a command, so its counters need one entry for each engine model
	// before a vehicle is added.
	group->num_engines.assign(Engine::GetPoolSize(), 0);
	Do(CMD_ADD_VEHICLE_GROUP, 0, VehicleToGroup{group->index, first->index});
	first->orders = OrderList::Create(Order::Create(), first);
	first->profit_last_year = 1234;
	// Kept apart because the first engine is gone after the sale, while its order list has to live
	// on with the second.
	OrderList *orders = first->orders;

	// The engine behind becomes the front and inherits number, orders, last year's profit and
	// group. The group must count one vehicle and one engine afterwards, neither the sold one
	// still nor the new front twice.
	ASSERT_TRUE(Sell(first).Succeeded());
	EXPECT_TRUE(second->IsPrimaryVehicle());
	EXPECT_EQ(second->unit_number, 1u);
	EXPECT_EQ(second->orders, orders);
	EXPECT_FALSE(second->IsOrderListShared());
	EXPECT_EQ(second->profit_last_year, 1234);
	EXPECT_EQ(second->group, group->index);
	EXPECT_EQ(group->num_vehicle, 1u);
	EXPECT_EQ(group->num_engines[MODEL_STEAM_ENGINE], 1u);
}

TEST_F(TrainDepots, ChangeOnlyTrainsThatStandInside)
{
	Train *engine = Buy(MODEL_STEAM_ENGINE, this->depot);
	Train *wagon = Buy(MODEL_COAL_WAGON, this->depot);
	ASSERT_TRUE(Move(wagon, engine).Succeeded());
	// The train hasn't left the depot, but without the stop flag it no longer counts as standing
	// inside, and all four commands are refused.
	engine->status &= ~VS_STOPPED;

	const VehicleRefit refit{.vehicle = wagon->index, .cargo = 0};
	// With true only the named vehicle is turned; without it the whole train is, and then a wagon
	// in the middle may not be named.
	const TrainToTurn turn{wagon->index, true};
	EXPECT_EQ(Move(wagon, nullptr).GetErrorMessage(), TXT_ERROR_TRAIN_CHANGE_NOT_IN_DEPOT);
	EXPECT_EQ(Sell(wagon).GetErrorMessage(), TXT_ERROR_TRAIN_CHANGE_NOT_IN_DEPOT);
	EXPECT_EQ(Do(CMD_REVERSE_TRAIN_DIRECTION, 0, turn).GetErrorMessage(), TXT_ERROR_TRAIN_CHANGE_NOT_IN_DEPOT);
	EXPECT_EQ(Do(CMD_REFIT_RAIL_VEHICLE, 0, refit).GetErrorMessage(), TXT_ERROR_TRAIN_NOT_IN_DEPOT);

	engine->status |= VS_STOPPED;
	EXPECT_TRUE(Do(CMD_REFIT_RAIL_VEHICLE, 0, refit).Succeeded());
	EXPECT_TRUE(Do(CMD_REVERSE_TRAIN_DIRECTION, 0, turn).Succeeded());
	EXPECT_NE(wagon->rail_flags & TF_FLIPPED, 0);
	EXPECT_TRUE(Do(CMD_REVERSE_TRAIN_DIRECTION, 0, TrainToTurn{wagon->index}).Failed()); // not half a train

	/* A train that waits inside is let go, one that runs may pass a signal. */
	const auto proceed = [engine] {
		Do(CMD_FORCE_TRAIN_PROCEED, 0, OneVehicle{engine->index});
		return engine->proceed_mode;
	};
	EXPECT_EQ(proceed(), TPM_STUCK);
	engine->speed = 10;
	// Each further order to a running train switches between passing a signal and not, so a second
	// one takes back the first.
	for (TrainProceedMode mode : {TPM_SIGNAL, TPM_NONE, TPM_SIGNAL}) EXPECT_EQ(proceed(), mode);
}

/** Wherever a train turns round on its way out or in, it goes on, and parts of all lengths keep their distances. */
TEST_F(TrainDepots, LetTrainsTurnInTheDoor)
{
	constexpr unsigned LENGTHS = 8;
	constexpr int TRAINS = 10;
	constexpr int TILES_OF_LINE = 4;
	// A full part is 8 long, so the engine has length 3 and the eight coach models have lengths
	// from 8 down to 1. A train is at most 3 + 5 * 8 = 43 long.
	Engine::Get(MODEL_STEAM_ENGINE)->rail.length_reduction = 5;
	for (unsigned i = 0; i < LENGTHS; i++) Engine::Get(MODEL_COACH + i)->rail.length_reduction = i;
	Randomizer dice;
	// A fixed seed repeats the same trains and turns in each run, so the turn named in a failure
	// can be reached again.
	dice.SetSeed(1);

	std::vector<Train *> trains;
	for (int line = 0; line < TRAINS; line++) {
		// Each train has a row of its own with a depot at one end, so it goes to and fro without
		// meeting the others.
		const TileIndex door = TileXY(10, 30 + line);
		MakeRailDepot(door, this->company->index, 0, DIAGDIR_SW, RAILTYPE_RAIL);
		for (int i = 1; i <= TILES_OF_LINE; i++) {
			MakeRailNormal(door + i, this->company->index, TRACK_BIT_X, RAILTYPE_RAIL);
		}
		Train *front = Buy(MODEL_STEAM_ENGINE, door);
		for (int i = 0; i < 5; i++) Move(Buy(MODEL_COACH + dice.Next(LENGTHS), door), front->Last());
		front->status &= ~VS_STOPPED;
		trains.push_back(front);
	}

	_settings_game.pf.reserve_paths = true;
	for (int i = 0; i < 3000; i++) {
		// Between 0 and 49 ticks pass, so the order to turn reaches trains at any point of their
		// way, also with some parts inside the depot and some outside.
		for (uint32_t ticks = dice.Next(50); ticks > 0; ticks--) CallVehicleTicks();
		const Train *front = trains[dice.Next(TRAINS)];
		// The result isn't looked at: a turn may be refused, but the train has to be in order
		// either way.
		Do(CMD_REVERSE_TRAIN_DIRECTION, 0, TrainToTurn{front->index});
		CheckTrainsLengths();
		// Neither the ticks nor the check of the lengths may have paused the game.
		ASSERT_EQ(_pause_mode, PM_UNPAUSED) << "train " << front->index << ", turn " << i;
		ASSERT_FALSE(front->IsStopped()) << "train " << front->index << ", turn " << i;
		for (const Train *u = front; u != nullptr; u = u->Next()) {
			// Other trains find their way by reservations, so each part has to be hidden in a
			// depot or stand on a reserved track.
			const bool is_safe = u->track_bits == TRACK_BIT_DEPOT || GetReservedTrackbits(u->tile) != TRACK_BIT_NONE;
			ASSERT_TRUE(is_safe) << "others may run into train " << front->index << ", turn " << i;
		}
		// Only a front that is in the doorway and heads out is of interest here. Its reservation
		// has to end beyond the depot tile, or it would come out onto a track that others may
		// take.
		const bool goes_out = front->track_bits == TRACK_BIT_X && front->direction == DIR_SW;
		if (!goes_out || !IsRailDepotTile(front->tile)) continue;
		ASSERT_NE(FollowTrainReservation(front).tile, front->tile) << "train " << front->index << " has no way";
	}
}

TEST_F(TrainDepots, LeaveTheWayInToOthers)
{
	const Train *inside = Buy(MODEL_STEAM_ENGINE, this->depot);
	const TileIndex outside = this->depot + 1;
	MakeRailNormal(outside, this->company->index, TRACK_BIT_X, RAILTYPE_RAIL);
	// These reservations play the part of another train on its way in. Turning the train that
	// stands inside must not release them.
	for (TileIndex tile : {this->depot, outside}) ASSERT_TRUE(TryReserveRailTrack(tile, TRACK_X));
	ASSERT_TRUE(Do(CMD_REVERSE_TRAIN_DIRECTION, 0, TrainToTurn{inside->index}).Succeeded());
	EXPECT_EQ(GetReservedTrackbits(outside), TRACK_BIT_X);
}

TEST_F(TrainDepots, CloneTrainsWithAllTheirParts)
{
	const auto tell = [](const Train *front) {
		std::vector<std::pair<EngineID, int>> parts;
		for (const Train *u = front; u != nullptr; u = u->Next()) parts.emplace_back(u->engine, u->cargo_type);
		return parts;
	};
	Engine *railcar = Engine::Get(MODEL_TWO_HEADS);
	// With room for cargo and a second cargo to choose, both heads take part in the refit, and the
	// clone has to repeat it.
	railcar->rail.capacity = 30;
	railcar->info.cargo_type = 0;
	SetBit(railcar->info.refit_mask, 2);
	Train *front = Buy(MODEL_STEAM_ENGINE, this->depot);
	for (EngineID model : {MODEL_COACH, MODEL_TWO_HEADS, MODEL_COAL_WAGON, MODEL_COACH}) {
		const Train *last = front->Last();
		ASSERT_TRUE(Move(Buy(model, this->depot), last).Succeeded());
	}
	// One engine, four purchases and the rear head make six. Wagons that are put behind the rear
	// head slip in before it, so it stays last.
	ASSERT_EQ(tell(front).size(), 6u);
	EXPECT_EQ(front->Last()->engine, MODEL_TWO_HEADS);
	Do(CMD_REFIT_RAIL_VEHICLE, 0, VehicleRefit{.vehicle = front->index, .cargo = 2});
	EXPECT_EQ(front->Last()->cargo_type, 2);

	const Money before = this->company->money;
	const CommandCost cloned = Do(CMD_CLONE_VEHICLE, this->depot, VehicleToClone{front->index});
	ASSERT_TRUE(cloned.Succeeded());
	// The price has to include the refit of the copy, or the money wouldn't match.
	EXPECT_EQ(this->company->money, before - cloned.GetCost());
	EXPECT_EQ(tell(Train::Get(_new_vehicle_id)), tell(front));
	EXPECT_EQ(Train::Get(_new_vehicle_id)->unit_number, 2u);

	EXPECT_TRUE(Do(CMD_DEPOT_SELL_ALL_VEHICLES, this->depot, VehiclesInDepot{VEH_TRAIN}).Succeeded());
	EXPECT_EQ(Vehicle::GetNumItems(), 0u);
}

TEST_F(TrainDepots, GoOnCountingWhenANamedTrainIsCloned)
{
	struct Case {
		std::string name;
		std::string clone;
		std::string second_clone;
	};
	// A number at the end is counted up and keeps its leading zero, 08 to 09 and then 10; a name
	// that doesn't end in a number gets a 2. Both clones are made from the first train, so the
	// second has to pass over the name that is already taken.
	const Case cases[] = {
		{"Coal", "Coal 2", "Coal 3"},
		{"Mail 08", "Mail 09", "Mail 10"},
		{"Mail 09a", "Mail 09a 2", "Mail 09a 3"},
		{"Mail 7", "Mail 8", "Mail 9"},
		{std::string(30, 'a'), "", ""},
		{"1234567890", "", ""},
	};
	for (const auto &[name, clone, second_clone] : cases) {
		const Train *front = Buy(MODEL_STEAM_ENGINE, this->depot);
		ASSERT_TRUE(Do(CMD_RENAME_VEHICLE, 0, NewName{front->index, name}).Succeeded()) << name;
		for (const std::string &expected : {clone, second_clone}) {
			ASSERT_TRUE(Do(CMD_CLONE_VEHICLE, this->depot, VehicleToClone{front->index}).Succeeded()) << name;
			EXPECT_EQ(Train::Get(_new_vehicle_id)->name, expected);
		}
	}
}

TEST_F(TrainDepots, CloneNoTrainThatWouldLackItsOrders)
{
	const Train *front = Buy(MODEL_STEAM_ENGINE, this->depot);
	Order order;
	// A jump to the first order needs no station or other destination, so it can be inserted in an
	// empty world.
	order.MakeConditional(0);
	order.SetConditionVariable(OCV_UNCONDITIONALLY);
	ASSERT_TRUE(Do(CMD_INSERT_ORDER, 0, OrderToInsert{front->index, 0, order.Pack()}).Succeeded());
	while (Order::CanAllocateItem()) Order::Create();

	// A copy needs orders of its own and the pool is full, so it has to fail as a whole. Shared
	// orders need no new ones, so the second attempt succeeds.
	const CommandCost copied = Do(CMD_CLONE_VEHICLE, this->depot, VehicleToClone{front->index});
	EXPECT_EQ(copied.GetErrorMessage(), TXT_ERROR_NO_ROOM_FOR_ORDERS);
	EXPECT_TRUE(Do(CMD_CLONE_VEHICLE, this->depot, VehicleToClone{front->index, true}).Succeeded());
}

/* Dice. */

/** Trains as lists of vehicles. Rear heads aren't in them: they stand before the next engine or at the end. */
class Model {
public:
	// Counts the vehicles in the list, so without rear heads, and holds only for rows that an
	// engine leads. Free wagons may stand in longer rows.
	static constexpr size_t LONGEST = 9;
	static constexpr unsigned MOST_TRAINS = 6;

	struct Row {
		TileIndex depot;
		std::vector<const Train *> vehicles;
	};
	// No row is empty between two changes, so front() may be used on each. The order of the rows
	// has no meaning: where it matters, the lowest vehicle number decides.
	std::vector<Row> rows;

	static bool IsEngine(const Train *v) { return !Engine::Get(v->engine)->IsWagon(); }

	/** The place of a vehicle; `size()` of the rows when there is none. */
	std::pair<size_t, size_t> Find(const Train *v) const
	{
		for (size_t r = 0; r < this->rows.size(); r++) {
			const auto &vehicles = this->rows[r].vehicles;
			const auto it = std::find(vehicles.begin(), vehicles.end(), v);
			if (it != vehicles.end()) return {r, it - vehicles.begin()};
		}
		// This is also the answer for a rear head, which is in no list.
		return {this->rows.size(), 0};
	}

	unsigned CountTrains() const
	{
		return std::count_if(this->rows.begin(), this->rows.end(), [](const Row &r) { return LeadsTrain(r); });
	}

	/** The row of free wagons that a wagon joins, led by the lowest number; null for none. */
	const Train *FindRowFor(const Train *wagon, TileIndex depot, bool all_alike) const
	{
		const Train *found = nullptr;
		for (const Row &row : this->rows) {
			const auto is_alike = [wagon](const Train *v) { return v->engine == wagon->engine; };
			const Train *head = row.vehicles.front();
			if (row.depot != depot || IsEngine(head) || !is_alike(head) || head == wagon) continue;
			// A wagon that is moved joins only a row of its own model throughout; for one that is
			// bought it's enough that the first wagon matches.
			if (all_alike && !std::all_of(row.vehicles.begin(), row.vehicles.end(), is_alike)) continue;
			if (found == nullptr || head->index < found->index) found = head;
		}
		return found;
	}

	/** Whether the game may do this; then it is done. */
	bool Move(const Train *part, const Train *behind, bool with_rest)
	{
		const bool is_rear = part->IsRearDualheaded();
		if (behind == nullptr && !IsEngine(part)) {
			const auto [row, place] = this->Find(part);
			const auto &own = this->rows[row].vehicles;
			const bool leads_alike = place == 0 && std::all_of(own.begin(), own.end(),
													   [part](const Train *v) { return v->engine == part->engine; });
			behind = this->FindRowFor(part, part->tile, true);
			// A wagon that leads a row of its own kind stays unless another such row has a lower
			// head. Number 3 stays when the other is led by 5, but joins a row led by 2.
			if (leads_alike && (behind == nullptr || part->index < behind->index)) return true;
		}
		// This comes before the refusal of rear heads, because putting one behind itself is
		// accepted and changes nothing.
		if (part == behind) return true;
		if (behind != nullptr && behind->tile != part->tile) return false;
		if (is_rear) return false;

		// The front head already stands before its rear head, so this alone changes nothing.
		// Together with the next checks it also makes sure that the place to insert at is never
		// among the vehicles taken out.
		if (behind != nullptr && part->partner_head == behind && !with_rest) return true;
		const Train *place = this->GetLastBefore(behind, part);
		const size_t to = place == nullptr ? this->rows.size() : this->Find(place).first;
		if (with_rest && this->Find(part).first == to) return true;

		// The change is made on a copy, so a refusal leaves this model as it was.
		Model changed = *this;
		const std::vector<const Train *> moved = changed.Take(part, with_rest);
		if (place == nullptr) {
			changed.rows.push_back({part->tile, moved});
		} else {
			// Looked up again after the removal: if the part stood earlier in the same row, the
			// place has moved forward.
			const auto [row, column] = changed.Find(place);
			auto &vehicles = changed.rows[row].vehicles;
			vehicles.insert(vehicles.begin() + column + 1, moved.begin(), moved.end());
		}
		return this->Become(std::move(changed));
	}

	bool Sell(const Train *part, bool with_rest)
	{
		if (part->IsRearDualheaded()) return false;
		Model changed = *this;
		changed.Take(part, with_rest);
		// Even a sale can be refused: when a leading wagon goes and an engine stands behind it,
		// the row becomes a train, which may be one too many or too long.
		return this->Become(std::move(changed));
	}

private:
	/** The vehicle itself, or the last one before a rear head, other than the one that moves. */
	const Train *GetLastBefore(const Train *v, const Train *moving) const
	{
		// Behind a rear head means before it, since that head closes its section. In the list A,
		// w1, w2, B the rear head of A stands after w2, so a newcomer goes behind w2, or behind w1
		// if w2 is the one that moves.
		if (v == nullptr || !v->IsRearDualheaded()) return v;
		const auto [row, column] = this->Find(v->partner_head);
		const auto &vehicles = this->rows[row].vehicles;
		const Train *last = v->partner_head;
		for (size_t i = column + 1; i < vehicles.size() && !IsEngine(vehicles[i]); i++) {
			if (vehicles[i] != moving) last = vehicles[i];
		}
		return last;
	}

	static bool LeadsTrain(const Row &row) { return !row.vehicles.empty() && IsEngine(row.vehicles.front()); }

	std::vector<const Train *> Take(const Train *part, bool with_rest)
	{
		const auto [row, column] = this->Find(part);
		auto &vehicles = this->rows[row].vehicles;
		const auto begin = vehicles.begin() + column;
		const auto end = with_rest ? vehicles.end() : begin + 1;
		// Copied before the removal, which makes the iterators invalid. The row may be empty
		// afterwards; Become drops it.
		const std::vector<const Train *> taken(begin, end);
		vehicles.erase(begin, end);
		return taken;
	}

	bool Become(Model changed)
	{
		std::erase_if(changed.rows, [](const Row &row) { return row.vehicles.empty(); });
		const auto is_too_long = [](const Row &row) { return LeadsTrain(row) && row.vehicles.size() > LONGEST; };
		if (std::any_of(changed.rows.begin(), changed.rows.end(), is_too_long)) return false;
		// A change that adds no train passes even when the limit is reached.
		if (changed.CountTrains() > std::max(this->CountTrains(), MOST_TRAINS)) return false;
		*this = std::move(changed);
		return true;
	}
};

class RandomTrains : public TrainWorld {
protected:
	void SetUp() override
	{
		TrainWorld::SetUp();
		// These two settings have to agree with LONGEST and MOST_TRAINS, or the model would expect
		// other refusals than the game gives.
		_settings_game.vehicle.mammoth_trains = false;
		_settings_game.vehicle.max_trains = Model::MOST_TRAINS;
	}

	// Picks among all parts, rear heads too, so that commands which have to be refused come up as
	// well. Null when there are no trains.
	Train *AnyPart()
	{
		std::vector<Train *> parts;
		for (Train *t : Train::Iterate()) parts.push_back(t);
		return parts.empty() ? nullptr : parts[this->dice.Next(parts.size())];
	}

	/** Gives a command twice, first as a test, and returns whether it was done. */
	static bool Give(auto cmd, TileIndex tile, const auto &what)
	{
		const uint64_t before = StateHash();
		const CommandCost price = Test(cmd, tile, what);
		EXPECT_EQ(StateHash(), before) << "the test has changed the world";
		const CommandCost cost = Do(cmd, tile, what);
		EXPECT_EQ(cost.Succeeded(), price.Succeeded());
		EXPECT_EQ(cost.GetCost(), price.GetCost());
		EXPECT_TRUE(cost.Succeeded() || StateHash() == before) << "what was refused has changed the world";
		return cost.Succeeded();
	}

	void BuySomething()
	{
		static constexpr EngineID MODELS[] = {
			MODEL_STEAM_ENGINE, MODEL_TWO_HEADS, MODEL_COACH, MODEL_COAL_WAGON, MODEL_COACH, MODEL_COAL_WAGON};
		const EngineID model = MODELS[this->dice.Next(std::size(MODELS))];
		const TileIndex where = this->dice.Next(3) == 0 ? this->other_depot : this->depot;
		const bool leave_wagons = this->dice.Next(4) != 0;
		const bool is_wagon = Engine::Get(model)->IsWagon();
		// Only engines use up a train number, so wagons can be bought even at the limit.
		const bool expected = is_wagon || this->model.CountTrains() < Model::MOST_TRAINS;
		ASSERT_EQ(Give(CMD_BUILD_RAIL_VEHICLE, where, VehicleToBuild{model, leave_wagons}), expected);
		if (!expected) return;

		const Train *bought = Train::Get(_new_vehicle_id);
		const Train *row = is_wagon ? this->model.FindRowFor(bought, where, false) : nullptr;
		if (row != nullptr) {
			this->model.rows[this->model.Find(row).first].vehicles.push_back(bought);
			return;
		}
		this->model.rows.push_back({where, {bought}});
		// The game has already gathered the free wagons by now; the model has to catch up.
		if (!is_wagon && !leave_wagons) this->TakeWagons(bought);
	}

	/** A new engine takes one row after the other, until one is too long. */
	void TakeWagons(const Train *engine)
	{
		// The heads are collected first, because each move changes the rows that are being walked
		// through.
		std::vector<const Train *> heads;
		for (const Model::Row &row : this->model.rows) {
			if (row.depot == engine->tile && !Model::IsEngine(row.vehicles.front()))
				heads.push_back(row.vehicles.front());
		}
		std::sort(heads.begin(), heads.end(), [](const Train *a, const Train *b) { return a->index < b->index; });
		for (const Train *head : heads) {
			if (!this->model.Move(head, engine, true)) return;
		}
	}

	void MoveSomething()
	{
		const Train *part = this->AnyPart();
		const Train *behind = this->dice.Next(4) == 0 ? nullptr : this->AnyPart();
		const bool with_rest = this->dice.Next(2) == 0;
		if (part == nullptr) return;
		const VehicleID place = behind == nullptr ? INVALID_VEHICLE : behind->index;
		// The model has to decide before the command runs: it reads tiles and partner heads from
		// the real vehicles, which the command may change.
		const bool expected = this->model.Move(part, behind, with_rest);
		const TrainPartToMove order{part->index, place, with_rest};
		ASSERT_EQ(Give(CMD_MOVE_RAIL_VEHICLE, 0, order), expected) << part->index << " behind " << place;
	}

	void SellSomething()
	{
		const Train *part = this->AnyPart();
		const bool with_rest = this->dice.Next(4) == 0;
		if (part == nullptr) return;
		// The model goes first here too, since the sold vehicles are gone after the command and
		// their pointers must be out of the lists by then.
		const bool expected = this->model.Sell(part, with_rest);
		ASSERT_EQ(Give(CMD_SELL_RAIL_WAGON, 0, VehicleToSell{part->index, with_rest}), expected) << part->index;
	}

	void SayNonsense()
	{
		static constexpr uint32_t COMMANDS[] = {CMD_BUILD_RAIL_VEHICLE, CMD_MOVE_RAIL_VEHICLE, CMD_SELL_RAIL_WAGON};
		const uint32_t cmd = COMMANDS[this->dice.Next(std::size(COMMANDS))];
		const uint32_t nowhere = 0x8000 | this->dice.Next(0x8000); // no vehicle has such a number
		const uint32_t other = this->dice.Next();
		const TileIndex tile = this->dice.Next(MapSize());
		// The low 16 bits hold the impossible number and the high ones anything. Each of the three
		// commands has to refuse this without a trace.
		const CommandFields nonsense(nowhere | other << 16, this->dice.Next(), "");
		const uint64_t before = StateHash();
		ASSERT_TRUE(DoCommand(tile, nonsense, DCF_EXECUTE, cmd).Failed());
		ASSERT_EQ(StateHash(), before);
	}

	/** The parts of a row with the rear heads. */
	static std::vector<const Train *> GetParts(const Model::Row &row)
	{
		std::vector<const Train *> parts;
		const Train *rear = nullptr;
		for (const Train *v : row.vehicles) {
			// A rear head is held back until the next engine or the end. If A has a rear head R,
			// the list A, w, B becomes A, w, R, B. Single engines have no partner, so nothing is
			// held back.
			if (Model::IsEngine(v)) {
				if (rear != nullptr) parts.push_back(rear);
				rear = v->partner_head;
			}
			parts.push_back(v);
		}
		if (rear != nullptr) parts.push_back(rear);
		return parts;
	}

	/** What is remembered of a train is what would be found again. */
	static void CheckCaches(Train *front)
	{
		std::vector<TrainCache> before;
		// Copies only the cache out of each part. After ConsistChanged has worked everything out
		// afresh, a difference means that an earlier command left a stale value behind.
		for (const Train *u = front; u != nullptr; u = u->Next()) before.push_back(*u);
		front->ConsistChanged(true);
		const Train *u = front;
		for (const TrainCache &cache : before) {
			ASSERT_TRUE(static_cast<const TrainCache &>(*u) == cache) << u->index;
			u = u->Next();
		}
	}

	void CompareWithModel() const
	{
		size_t count = 0;
		std::map<uint16_t, int> numbers;
		for (const Model::Row &row : this->model.rows) {
			const std::vector<const Train *> expected = GetParts(row);
			std::vector<const Train *> parts;
			Train *front = expected.front()->First();
			CheckCaches(front);
			for (const Train *u = front; u != nullptr; u = u->Next()) {
				parts.push_back(u);
				ASSERT_EQ(u->First(), front);
				// Only the first part may be marked as a front or as a free wagon; a mark left
				// further back would make two trains of one.
				ASSERT_TRUE(u == front || (u->subtype & (TS_FRONT | TS_FREE_WAGON)) == 0);
			}
			ASSERT_EQ(parts, expected);
			count += parts.size();
			ASSERT_EQ(front->IsFrontEngine(), Model::IsEngine(front));
			ASSERT_EQ(front->IsFreeWagon(), !Model::IsEngine(front));
			// No model is shortened in these tests, so each part is 8 long, rear heads included.
			ASSERT_EQ(front->consist_length, 8 * parts.size());
			if (front->IsFrontEngine()) numbers[front->unit_number]++;
		}
		// Finds vehicles that the game still has but that no row of the model knows.
		ASSERT_EQ(Vehicle::GetNumItems(), count);
		// Each train needs a number of its own, and 0 is none.
		for (const auto &[number, trains] : numbers) ASSERT_TRUE(number != 0 && trains == 1) << number;
	}

	Randomizer dice;
	Model model;
};

TEST_F(RandomTrains, StayAsAListTellsThem)
{
	this->dice.SetSeed(1);
	// A failed ASSERT leaves only the function it stands in, so the loop has to ask for failures
	// itself. Once game and model differ, later steps would tell nothing new.
	for (int i = 0; i < 3000 && !this->HasFailure(); i++) {
		SCOPED_TRACE(i);
		// Of 16 throws 4 buy, 8 move, 3 sell and 1 gives a senseless command, so there are mostly
		// enough vehicles to move about.
		const unsigned what = this->dice.Next(16);
		if (what < 4)
			this->BuySomething();
		else if (what < 12)
			this->MoveSomething();
		else if (what < 15)
			this->SellSomething();
		else
			this->SayNonsense();
		this->CompareWithModel();
	}
}

} // namespace
