/** What vehicles do in stations, step by step. */
#include "cargo/loading.h"

#include "industry/industrytype.h"
#include "rail/rail_type.h"
#include "settings/game_settings.h"
#include "station/station_map.h"
#include "support/cargo_world.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/train/train.h"

// Takes vehicles through a stop at a station and checks, after a chosen number of steps, what is
// on board, what waits in the station and what the company has earned. Arrive gives the front
// vehicle its orders, puts it at the end of the station's queue and prepares unloading. After that
// LoadUnloadStation runs once per tick, mostly through Step, until VSF_LOADING_FINISHED is set.
// Cargo on board and acceptance are settled before Arrive.
class Loading : public CargoWorld {
protected:
	void Arrive(
		Vehicle *front, OrderUnloadFlags unload = OUF_UNLOAD_IF_POSSIBLE, OrderLoadFlags load = OLF_LOAD_IF_POSSIBLE)
	{
		front->current_order.SetUnloadType(unload);
		front->current_order.SetLoadType(load);
		this->station->loading_vehicles.push_back(front);
		PrepareUnload(front);
	}

	/** Ticks until a vehicle has had its next step. */
	unsigned Step(const Vehicle *front)
	{
		// Taken before the loop, because the ticks change the counter and the last one sets the
		// next wait. With a counter of 0 nothing runs at all.
		const unsigned ticks = front->load_unload_ticks;
		for (unsigned i = 0; i < ticks; i++) LoadUnloadStation(this->station);
		return ticks;
	}

	static bool MayLeave(const Vehicle *v) { return (v->state_flags & VSF_LOADING_FINISHED) != 0; }

	void Supply(CargoID cargo, uint16_t count)
	{
		// The packet goes straight to the waiting cargo, not through MoveGoodsToStation, so the
		// amount is exactly count.
		this->station->goods[cargo].cargo.Append(
			CargoPacket::Create(this->station->index, this->station->sign_tile, count, ST_TOWN, this->town->index));
	}

	GoodsEntry &Coal() { return this->station->goods[CARGO_COAL]; }
	// Acceptance is recorded in two places. The mask alone makes a direct delivery pay, as the
	// payment tests show; a whole stop gets both.
	void AcceptCoal()
	{
		this->Coal().flags |= GOODS_ACCEPTED;
		SetBit(this->station->always_accepted, CARGO_COAL);
	}
};

TEST_F(Loading, DeliversInStepsAndIsPaidAfterwards)
{
	this->AcceptCoal();
	this->Supply(CARGO_COAL, 3);
	RoadVehicle *v = this->MakeVehicle(CARGO_COAL, 20);
	v->cargo.Append(FromAfar(12));
	const Money before = this->company->money;
	this->Arrive(v);

	// The first step comes after one tick and takes 5 of the 12, the next 20 ticks later: 12, 7,
	// 2, 0.
	EXPECT_EQ(this->Step(v), 1u);
	EXPECT_EQ(v->cargo.Count(), 7u);
	EXPECT_EQ(this->Step(v), 20u);
	EXPECT_EQ(v->cargo.Count(), 2u);
	this->Step(v);
	EXPECT_EQ(v->cargo.Count(), 0u);
	// Everything is handed over, but the payment only collects until unloading is over, so the
	// money hasn't moved yet.
	EXPECT_EQ(this->company->money, before);

	this->Step(v); // only now it loads
	EXPECT_EQ(v->cargo.Count(), 3u);
	EXPECT_EQ(v->cargo.Packets()->front()->loaded_at_tile, this->station->sign_tile);
	EXPECT_GT(this->company->money, before);
	EXPECT_EQ(v->cargo_payment, nullptr);
	// The 3 units are loaded, yet it takes a further step with nothing left to do before the
	// vehicle may leave.
	EXPECT_FALSE(MayLeave(v));
	this->Step(v);
	EXPECT_TRUE(MayLeave(v));
}

TEST_F(Loading, MovesAllAtOnceWhenNotGradual)
{
	_settings_game.order.gradual_loading = false;
	this->AcceptCoal();
	RoadVehicle *v = this->MakeVehicle(CARGO_COAL, 30);
	v->cargo.Append(FromAfar(30));
	this->Arrive(v);
	this->Step(v);
	EXPECT_EQ(v->cargo.Count(), 0u);
	// The single move of 30 units is followed by a wait of 30 ticks, where a gradual step waited
	// 20.
	EXPECT_EQ(v->load_unload_ticks, 30);
}

TEST_F(Loading, OrdersDecideWhereCargoGoes)
{
	const struct {
		const char *what;
		OrderUnloadFlags unload;
		bool is_accepted, is_from_here;
		// Where the 5 units end up; when both are 0, they were delivered.
		unsigned on_board, in_station;
		bool is_paid;
	} cases[] = {
		{"delivered", OUF_UNLOAD_IF_POSSIBLE, true, false, 0, 0, true},
		{"not accepted", OUF_UNLOAD_IF_POSSIBLE, false, false, 5, 0, false},
		{"transferred although accepted", OUF_TRANSFER, true, false, 0, 5, false},
		{"unloaded", OUF_UNLOAD, false, false, 0, 5, false},
		{"delivered in place of unloaded", OUF_UNLOAD, true, false, 0, 0, true},
		{"unloaded where it comes from", OUF_UNLOAD, true, true, 0, 5, false},
		{"kept where it comes from", OUF_UNLOAD_IF_POSSIBLE, true, true, 5, 0, false},
		{"kept on board", OUF_NO_UNLOAD, true, false, 5, 0, false},
	};
	for (const auto &c : cases) {
		SCOPED_TRACE(c.what);
		// The cases share one station, so both records of acceptance are written each time, also
		// to clear them.
		this->Coal().flags = c.is_accepted ? GOODS_ACCEPTED : GOODS_NONE;
		this->station->always_accepted = c.is_accepted ? 1 << CARGO_COAL : 0;
		RoadVehicle *v = this->MakeVehicle(CARGO_COAL, 20);
		CargoPacket *packet = FromAfar(5);
		if (c.is_from_here) packet->source_station = this->station->index;
		v->cargo.Append(packet);
		const Money before = this->company->money;
		// Without OLF_NO_LOAD the vehicle could pick up again what it has just put down, and the
		// counts would prove nothing.
		this->Arrive(v, c.unload, OLF_NO_LOAD);
		while (!MayLeave(v)) this->Step(v);

		EXPECT_EQ(v->cargo.Count(), c.on_board);
		EXPECT_EQ(this->Coal().cargo.Count(), c.in_station);
		// A transfer credits the vehicle and not the company, so it counts as unpaid here.
		EXPECT_EQ(this->company->money > before, c.is_paid);
		this->Coal().cargo.Truncate(0);
		// The queue holds plain pointers, so it is emptied before the vehicle is destroyed.
		this->station->loading_vehicles.clear();
		v->Destroy();
	}
}

/** What comes from here can't be delivered, wherever it lies among the rest. */
TEST_F(Loading, LeavesNothingOnBoardWhenItUnloads)
{
	this->AcceptCoal();
	for (const bool is_gradual : {true, false}) {
		for (const bool from_here_first : {true, false}) {
			SCOPED_TRACE(testing::Message() << is_gradual << from_here_first);
			_settings_game.order.gradual_loading = is_gradual;
			RoadVehicle *v = this->MakeVehicle(CARGO_COAL, 30);
			// Puts one packet of each kind on board, in either order. With steps of 5 and packets
			// of 12, a gradual step can begin in one packet and end in the other.
			for (const bool is_from_here : {from_here_first, !from_here_first}) {
				CargoPacket *packet = FromAfar(12);
				if (is_from_here) {
					packet->source_station = this->station->index;
					packet->source_tile = this->station->sign_tile;
				}
				v->cargo.Append(packet);
			}
			this->Arrive(v, OUF_UNLOAD, OLF_NO_LOAD);
			while (!MayLeave(v)) this->Step(v);
			EXPECT_EQ(v->cargo.Count(), 0u);
			// The 12 from afar are delivered, the 12 from here are put down.
			EXPECT_EQ(this->Coal().cargo.Count(), 12u);
			this->Coal().cargo.Truncate(0);
			this->station->loading_vehicles.clear();
			v->Destroy();
		}
	}
}

TEST_F(Loading, FirstToComeIsFirstToBeFull)
{
	this->Supply(CARGO_COAL, 12);
	RoadVehicle *first = this->MakeVehicle(CARGO_COAL, 10);
	RoadVehicle *second = this->MakeVehicle(CARGO_COAL, 10);
	this->Arrive(first, OUF_UNLOAD_IF_POSSIBLE, OLF_FULL_LOAD);
	this->Arrive(second, OUF_UNLOAD_IF_POSSIBLE, OLF_FULL_LOAD);
	// Time for about ten steps. Of the 12 units the first takes its full 10 and the second gets
	// the remaining 2, not 6 each.
	for (int i = 0; i < 200; i++) LoadUnloadStation(this->station);
	EXPECT_EQ(first->cargo.Count(), 10u);
	EXPECT_EQ(second->cargo.Count(), 2u);
	EXPECT_TRUE(MayLeave(first));
	EXPECT_FALSE(MayLeave(second));
}

/** No packet can be split, and none can be made. */
TEST_F(Loading, GoesOnWhenTheGameHasNoRoomForMorePackets)
{
	// Supplied before the pool is filled up, since this needs a packet itself.
	this->Supply(CARGO_COAL, 12);
	RoadVehicle *small = this->MakeVehicle(CARGO_COAL, 10);
	RoadVehicle *large = this->MakeVehicle(CARGO_COAL, 20);
	small->cargo.Append(FromAfar(9));
	while (CargoPacket::CanAllocateItem()) CargoPacket::Create();

	this->Arrive(small, OUF_UNLOAD);
	this->Step(small);
	// Taking only 5 would mean splitting the packet, so all 9 go at once and the station has 12 +
	// 9.
	EXPECT_EQ(small->cargo.Count(), 0u);
	EXPECT_EQ(this->Coal().cargo.Count(), 21u);
	this->Step(small);
	// The packet of 12 is too large for a capacity of 10, which leaves the one of 9.
	EXPECT_EQ(small->cargo.Count(), 9u) << "it takes what fits";
	this->Step(small);
	EXPECT_TRUE(MayLeave(small));
	this->Arrive(large);
	this->Step(large);
	EXPECT_EQ(large->cargo.Count(), 12u);

	// The rating is high, so that the 0 below comes from the lack of packets and not from poor
	// service.
	this->Coal().rating = 255;
	const StationList all = {this->station};
	EXPECT_EQ(MoveGoodsToStation(CARGO_COAL, 100, ST_TOWN, this->town->index, &all), 0u);
}

TEST_F(Loading, FullLoadOfAnyCargoNeedsPassengersInAPlane)
{
	Aircraft *plane = Aircraft::Create();
	Aircraft *hold = Aircraft::Create();
	plane->subtype = AIR_AEROPLANE;
	hold->subtype = AIR_SHADOW;
	// The hold is a part of its own behind the plane. The links are set by hand in both
	// directions, and first leads back to the front, which gets the orders.
	plane->next = hold;
	hold->previous = plane;
	hold->first = plane;
	for (Aircraft *part : {plane, hold}) {
		part->owner = this->company->index;
		part->engine = this->engine->index;
		part->last_station = this->station->index;
		part->cargo_capacity = 4;
	}
	hold->cargo_type = CARGO_MAIL;

	this->Supply(CARGO_MAIL, 10);
	this->Arrive(plane, OUF_UNLOAD_IF_POSSIBLE, OLF_FULL_LOAD_ANY);
	this->Step(plane);
	EXPECT_EQ(hold->cargo.Count(), 2u); // a quarter of the usual load
	for (int i = 0; i < 4; i++) this->Step(plane);
	EXPECT_EQ(hold->cargo.Count(), 4u);
	// The mail is full, but without passengers that isn't enough to leave.
	EXPECT_FALSE(MayLeave(plane));

	this->Supply(CARGO_PASSENGERS, 4);
	for (int i = 0; i < 2; i++) this->Step(plane);
	EXPECT_TRUE(MayLeave(plane));
}

TEST_F(Loading, TrainsThatAreTooLongTakeTheirTime)
{
	const TileIndex tile = this->station->sign_tile;
	MakeRailStation(tile, this->company->index, this->station->index, AXIS_X, 0, RAILTYPE_RAIL);
	Train *train = Train::Create();
	train->engine = this->engine->index;
	train->owner = this->company->index;
	train->last_station = this->station->index;
	train->tile = tile;
	train->cargo_type = CARGO_COAL;
	train->cargo_capacity = 20;
	// The train is 24 units longer than its platform, and the wait after a step becomes 320 ticks.
	train->consist_length = static_cast<uint16_t>(this->station->GetPlatformLength(tile) * TILE_SIZE + 24);
	this->Supply(CARGO_COAL, 20);
	this->Arrive(train);
	this->Step(train);
	EXPECT_EQ(train->load_unload_ticks, 320);

	train->tile = TileXY(1, 1); // it has turned round and left
	this->Step(train);
	EXPECT_TRUE(MayLeave(train));
}

TEST_F(Loading, IndustriesWorkWithWhatTheyGet)
{
	const IndustryType type = NUM_INDUSTRYTYPES - 1;
	// The table is shared, so the entry is copied here and put back at the end.
	const IndustrySpec before = _industry_specs[type];
	_industry_specs[type] = {};
	// Input 0 becomes output 1 at 128 parts of 256: 4 units delivered give 4 * 128 / 256 = 2.
	_industry_specs[type].input_cargo_multiplier[0][1] = 128;

	this->AcceptCoal();
	Industry *ind = this->MakeIndustry(CARGO_COAL);
	RoadVehicle *v = this->MakeVehicle(CARGO_COAL, 20);
	v->cargo.Append(FromAfar(4));
	this->Arrive(v);
	this->Step(v);
	EXPECT_EQ(ind->incoming_waiting[0], 0);
	EXPECT_EQ(ind->produced_waiting[0], 0);
	EXPECT_EQ(ind->produced_waiting[1], 2);
	EXPECT_EQ(ind->last_cargo_accepted_date, _date);
	_industry_specs[type] = before;
}

TEST_F(Loading, UnloadsAfterADamagedSavegame)
{
	this->AcceptCoal();
	RoadVehicle *v = this->MakeVehicle(CARGO_COAL, 20);
	v->cargo.Append(FromAfar(4));
	this->Arrive(v);
	v->cargo_payment->Destroy();
	v->load_unload_ticks = 0;
	const Money before = this->company->money;
	// Step would run no tick with the counter at 0, so this one is called directly.
	LoadUnloadStation(this->station);
	this->Step(v);
	EXPECT_EQ(v->cargo.Count(), 0u);
	// The first payment was destroyed before anything was unloaded, so the money must come from a
	// new one.
	EXPECT_GT(this->company->money, before);
}
