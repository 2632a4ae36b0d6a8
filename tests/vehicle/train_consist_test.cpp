/** What trains weigh, how strong they are and how fast they go; the numbers are worked out by hand. */
#include "cargo/cargopacket.h"
#include "catalogue/sprites.h"
#include "command/setting_cmd.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "settings/find_setting.h"
#include "settings/game_mode.h"
#include "support/vehicle_world.h"
#include "vehicle/engine.h"
#include "vehicle/train/train.h"

namespace {

constexpr CargoID COAL = 1;
// What GetCurveSpeedLimit returns when no bend in the train holds it back.
constexpr int NO_LIMIT = 0xFFFF;

class Trains : public VehicleWorld {
protected:
	// LayRails reads the company, which the base class holds, so the base has to be set up first.
	void SetUp() override
	{
		VehicleWorld::SetUp();
		this->LayRails(RAILTYPE_RAIL);

		this->engine = MakeModel({.rail_kind = RAILVEH_SINGLEHEAD,
			.max_speed = 160,
			.power = 1000,
			.weight = 100,
			.running_cost = 100,
			.running_cost_price = BPR_TRAIN_RUNNING_1,
			.tractive_effort = 128});
		this->wagon =
			MakeModel({.sprite_index = 34, .rail_kind = RAILVEH_WAGON, .max_speed = 96, .weight = 20, .capacity = 30});
	}

	void LayRails(RailType rt) const { MakeRailNormal(this->place, this->company->index, TRACK_BIT_X, rt); }

	static Engine *MakeModel(RailEngineInfo rail)
	{
		Engine *e = Engine::Create();
		e->type = VEH_TRAIN;
		e->info.cargo_type = COAL;
		e->rail = rail;
		return e;
	}

	// Creates one unlinked part; with cargo 0 it gets no packet. Sums such as the weight are right
	// only after the caller has linked the parts and called ConsistChanged on the front.
	Train *MakePart(const Engine *e, uint8_t subtype, uint16_t cargo = 0)
	{
		Train *t = Train::Create();
		t->subtype = subtype;
		t->engine = e->index;
		t->sprite_set = e->rail.sprite_index;
		t->owner = this->company->index;
		t->cargo_type = COAL;
		t->direction = DIR_NE;
		t->track_bits = TRACK_BIT_X;
		PlaceAt(t, this->place);
		if (cargo > 0) {
			t->cargo.Append(CargoPacket::Create(
				cargo, uint8_t{0}, StationID{0}, TileIndex{0}, TileIndex{0}, Money(0), ST_INDUSTRY, INVALID_SOURCE));
		}
		return t;
	}

	/** An engine, a wagon with 30 tonnes of coal, and an empty one. */
	Train *MakeTrain()
	{
		Train *front = this->MakePart(this->engine, TS_FRONT | TS_ENGINE);
		front->SetNext(this->MakePart(this->wagon, TS_WAGON, 30));
		front->Next()->SetNext(this->MakePart(this->wagon, TS_WAGON));
		front->ConsistChanged(false);
		return front;
	}

	const TileIndex place = TileXY(10, 10);
	Engine *engine = nullptr;
	Engine *wagon = nullptr;
};

TEST_F(Trains, KnowWhatTheirPartsAddUpTo)
{
	Train *front = this->MakeTrain();
	// 100 for the engine, 20 for each wagon and 30 for the coal.
	EXPECT_EQ(front->consist_weight, 170u);
	EXPECT_EQ(front->consist_power, 1000u);
	// 100 tonnes times 10,000, of which the engine can use 128 of 256 parts.
	EXPECT_EQ(front->max_tractive_effort, 500'000u);
	EXPECT_EQ(front->air_drag_area, 29u);
	EXPECT_EQ(front->axle_resistance, 180u);
	EXPECT_EQ(front->consist_length, 24u);
	EXPECT_EQ(front->max_speed, 96u);
	// 1000 / 170 is rounded down to 5 first, and four times that is 20.
	EXPECT_EQ(front->acceleration, 20u);
	// The loaded wagon weighs 20 + 30 = 50, and 50 * 60 = 3000.
	EXPECT_EQ(front->Next()->slope_force, 3000u);
	EXPECT_EQ(front->Next()->lead_engine_type, this->engine->index);
	EXPECT_EQ(front->Next()->cargo_capacity, 30u);

	_game_mode = GM_NORMAL;
	// No ConsistChanged follows, so the change of a setting has to refresh the cached values by
	// itself. Without wagon limits the engine's 160 counts instead of 96; with coal counted three
	// times the weight is 100 + 40 + 3 * 30 = 230.
	for (const auto &[setting, value] : {std::pair("vehicle.wagon_speed_limits", 0), {"vehicle.freight_trains", 3}}) {
		int index = 0;
		GetSettingFromName(setting, &index);
		EXPECT_TRUE(SetSettingValue(index, value));
	}
	EXPECT_EQ(front->max_speed, 160u);
	EXPECT_EQ(front->consist_weight, 230u);

	/* One of two heads does half the work, for half the money. */
	const Money cost = front->GetRunningCost();
	EXPECT_GT(cost, 0);
	front->subtype |= TS_MULTIHEADED;
	front->ConsistChanged(true);
	EXPECT_EQ(front->consist_power, 500u);
	EXPECT_EQ(front->GetRunningCost(), cost / 2);
}

TEST_F(Trains, StandWhereTheyHaveNoPower)
{
	Train *front = this->MakeTrain();
	EXPECT_FALSE(front->IsStopped());
	// The rails change under a standing train. RailtypeChanged works out its power again, and a
	// train without power counts as stopped although the test never sets VS_STOPPED.
	this->LayRails(RAILTYPE_MONORAIL);
	front->RailtypeChanged();
	EXPECT_EQ(front->consist_power, 0u);
	EXPECT_TRUE(front->IsStopped());
}

TEST_F(Trains, ShowTheirLoad)
{
	Train *front = this->MakeTrain();
	const Train *full = front->Next();
	const Train *empty = full->Next();
	// The direction is added to the first sprite of the set: 3 for south-east, 7 for north-west.
	// The wagon looks the same from both ends, so its 7 becomes 3 as well.
	EXPECT_EQ(full->GetImage(DIR_SE), SPR_TRAIN_34_LOADED + 3);
	EXPECT_EQ(empty->GetImage(DIR_SE), SPR_TRAIN_34 + 3);
	EXPECT_EQ(empty->GetImage(DIR_NW), SPR_TRAIN_34 + 3);
	EXPECT_EQ(front->GetImage(DIR_NW), SPR_TRAIN_00 + 7);
	// A flipped engine shows the opposite view, 3 instead of 7.
	front->rail_flags |= TF_FLIPPED;
	EXPECT_EQ(front->GetImage(DIR_NW), SPR_TRAIN_00 + 3);
}

TEST_F(Trains, BalanceForces)
{
	_settings_game.vehicle.train_acceleration_model = TAM_REALISTIC;
	Train *front = this->MakeTrain();
	EXPECT_EQ(front->GetAcceleration(), 1465); // as much as the wheels can hold
	front->speed = 80;
	EXPECT_EQ(front->GetAcceleration(), 78);
	front->Next()->rail_flags |= TF_GOING_UP;
	EXPECT_EQ(front->GetAcceleration(), 42);
	// Assigned, not added, so that the wagon doesn't climb and descend at once. The same slope
	// force takes 36 on the way up and gives 35 on the way down; the odd one is rounding.
	front->Next()->rail_flags = TF_GOING_DOWN;
	EXPECT_EQ(front->GetAcceleration(), 113);
	front->Next()->rail_flags = TF_NONE;
	front->status |= VS_STOPPED;
	EXPECT_EQ(front->GetAcceleration(), -229);
	front->status = VS_NONE;
	front->rail_type = RAILTYPE_MAGLEV;
	EXPECT_EQ(front->GetAcceleration(), 82);

	// The weight is a divisor, so zero must neither fail nor give a standstill. The cached
	// acceleration is then capped at 255.
	front->consist_weight = 0; // parts of add-ons may weigh nothing
	EXPECT_GT(front->GetAcceleration(), 0);
	front->UpdateAcceleration();
	EXPECT_EQ(front->acceleration, 255u);
}

TEST_F(Trains, AreSlowInNarrowCurves)
{
	// Parts are listed from the front. Two bends the same way limit the speed more the closer they
	// are: three parts apart fit 232 - 10 * 10 = 132, one part apart 232 - 12 * 12 = 88. A right
	// angle between two parts gives 61.
	const struct {
		std::vector<Direction> parts;
		int limit;
	} rows[] = {
		{{DIR_NE, DIR_NE, DIR_NE, DIR_NE, DIR_NE}, NO_LIMIT},
		{{DIR_NE, DIR_N, DIR_N, DIR_N, DIR_N}, NO_LIMIT},
		{{DIR_NE, DIR_N, DIR_N, DIR_NE, DIR_NE}, NO_LIMIT}, // to the next track
		{{DIR_NE, DIR_N, DIR_N, DIR_N, DIR_NW}, 132},
		{{DIR_NE, DIR_N, DIR_NW, DIR_NW, DIR_NW}, 88},
		{{DIR_NE, DIR_NE, DIR_NW, DIR_NW, DIR_NW}, 61},
	};
	_settings_game.vehicle.train_acceleration_model = TAM_REALISTIC;
	for (const auto &row : rows) {
		Train *front = nullptr;
		for (Direction direction : row.parts) {
			Train *part = this->MakePart(this->wagon, TS_WAGON);
			part->direction = direction;
			if (front == nullptr)
				front = part;
			else
				front->Last()->SetNext(part);
		}
		EXPECT_EQ(front->GetCurveSpeedLimit(), row.limit);
		if (row.limit != 132) continue;
		// Maglev adds twice the half of 132, which makes 264; tilting adds a fifth of that, 52
		// when rounded down.
		front->rail_type = RAILTYPE_MAGLEV;
		EXPECT_EQ(front->GetCurveSpeedLimit(), 264);
		front->can_tilt = true;
		EXPECT_EQ(front->GetCurveSpeedLimit(), 316);
	}
}

TEST_F(Trains, ChangeTheirSpeedBitByBit)
{
	// Speeding up adds twice the acceleration in 256ths: 250 + 40 = 290 is one unit and a rest.
	// Braking takes four times as much: 4 * 128 / 256 = 2, so 50 becomes 48. The way is the old
	// progress plus three quarters of the new speed: 5 + 51 * 3 / 4 = 43.
	const struct {
		uint16_t before;
		uint8_t fraction, acceleration;
		bool stopped;
		uint16_t after;
		int way;
	} rows[] = {
		{0, 0, 20, false, 0, 5}, // 40 of 256 parts of the first unit
		{0, 250, 20, false, 1, 5},
		{50, 0, 255, false, 51, 43},
		{80, 0, 255, false, 80, 65},
		{100, 0, 20, false, 89, 71}, // too fast: a tenth and one less
		{1, 0, 255, true, 0, 5},
		{50, 0, 128, true, 48, 41},
	};
	Train *front = this->MakeTrain();
	front->max_speed = 80;
	for (const auto &row : rows) {
		front->speed = row.before;
		front->speed_fraction = row.fraction;
		front->acceleration = row.acceleration;
		front->progress = 5;
		front->status = row.stopped ? VS_STOPPED : VS_NONE;
		EXPECT_EQ(front->UpdateSpeed(), row.way) << row.before;
		EXPECT_EQ(front->speed, row.after) << row.before;
		EXPECT_EQ(front->progress, 0u);
	}
}

TEST_F(Trains, LoseSpeedInTurnsAndOnSlopes)
{
	Train *front = this->MakeTrain();
	front->speed = 80;
	// A turn of 45 degrees costs a quarter of the speed, one of 90 degrees half of it.
	SlowDownInTurn(front, DIR_N);
	EXPECT_EQ(front->speed, 60u);
	SlowDownInTurn(front, DIR_SE);
	EXPECT_EQ(front->speed, 30u);
	// The second argument is the height before the step. From 8 up to 9 costs a quarter, 30 - 7 =
	// 23; from 10 down to 9 adds 2.
	front->z_pos = 9;
	ChangeSpeedOnSlope(front, 8);
	EXPECT_EQ(front->speed, 23u);
	ChangeSpeedOnSlope(front, 10);
	EXPECT_EQ(front->speed, 25u);

	front->speed = 200;
	front->breakdown_counter = 0x45;
	SlowDownToBreakDown(front);
	EXPECT_EQ(front->speed, 60u);
	EXPECT_NE(front->status & VS_TRAIN_SLOWING, 0);
	front->breakdown_counter = 0;
	SlowDownToBreakDown(front);
	EXPECT_EQ(front->status & VS_TRAIN_SLOWING, 0);

	front->x_pos = front->x_pos / TILE_SIZE * TILE_SIZE + 2; // heads north-east
	SlowDownToLineEnd(front);
	EXPECT_EQ(front->speed, 30u);
}

} // namespace
