/** What the game does with the answers of vehicles' add-ons, what those can know, and how vehicles look. */
#include "cargo/cargopacket.h"
#include "cargo/loading.h"
#include "catalogue/texts/news.h"
#include "command/pause.h"
#include "gui/news/news_queue.h"
#include "gui/vehicle/engine_gui.h"
#include "newgrf/vehicle_variables.h"
#include "newgrf/vehicles.h"
#include "rail/rail_cmd.h"
#include "rail/rail_map.h"
#include "road/road_cmd.h"
#include "station/station.h"
#include "support/add_on_game.h"
#include "support/busy/business.h"
#include "support/company_world.h"
#include "support/scenery.h"
#include "text/strings_func.h"
#include "vehicle/engine.h"
#include "vehicle/group_cmd.h"
#include "vehicle/livery.h"
#include "vehicle/refit_options.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_cmd.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_stop.h"
#include "vehicle/vehicle_tick.h"

namespace {

constexpr EngineID STEAM_ENGINE = 0;
constexpr EngineID PASSENGER_WAGON = 27;
constexpr EngineID COAL_WAGON = 28;
// What add-ons call road_vehicle 0, since the engines of trains are numbered before those of
// roads.
constexpr EngineID BUS = 116;
constexpr CargoID MAIL = 2;

// A company with both kinds of depot, which can begin a new game with any add-on. The helpers for
// buying are public and static, so that the plain functions in the table of questions can use
// them. Vehicles are bought after Load, since that destroys the ones before.
class VehiclesOfAddOns : public CompanyAndRival {
protected:
	void SetUp() override
	{
		CompanyAndRival::SetUp();
		this->company->money = 100'000'000;
		this->AllowAll();
		ASSERT_TRUE(Do(CMD_BUILD_TRAIN_DEPOT, RAIL_DEPOT, TrainDepotToBuild{.exit = DIAGDIR_SW}).Succeeded());
		ASSERT_TRUE(Do(CMD_BUILD_ROAD_DEPOT, ROAD_DEPOT, RoadDepotToBuild{.exit = DIAGDIR_SW}).Succeeded());
	}

	/** Begins the game with an add-on. */
	void Load(const std::string &text)
	{
		// Vehicles of the last game must go before their engines are set up anew. Wagons left in
		// the depot would also join the next engine bought there.
		for (Vehicle *v : Vehicle::Iterate()) {
			if (v->Previous() == nullptr) v->Destroy();
		}
		_grfconfig.clear();
		_engine_mngr.ResetToDefaultMapping();
		SetupEngines();
		this->game.Use("add_on TEST \"Vehicles\" \"\"\n" + text);
		AddOnGame::Load();
		EXPECT_EQ(_grfconfig[0]->status, GRF_STATUS_ACTIVATED);
		StartupEngines();
		SetCachedEngineCounts();
		// The engines have been set up again since the last call, so they have to be made
		// available once more.
		this->AllowAll();
	}
	void AllowAll() const
	{
		for (Engine *e : Engine::Iterate()) e->available_to = EVERY_COMPANY;
		this->company->rail_types = 1 << RAILTYPE_RAIL;
		this->company->road_types = ROADTYPES_ALL;
	}

	static constexpr TileIndex RAIL_DEPOT = 64 * 10 + 10;
	static constexpr TileIndex ROAD_DEPOT = 64 * 20 + 10;
	const AddOnGame game;

public:
	static Vehicle *Buy(EngineID engine)
	{
		const bool is_train = Engine::Get(engine)->type == VEH_TRAIN;
		const CommandCost cost = Do(is_train ? CMD_BUILD_RAIL_VEHICLE : CMD_BUILD_ROAD_VEH,
			is_train ? RAIL_DEPOT : ROAD_DEPOT, VehicleToBuild{engine});
		EXPECT_TRUE(cost.Succeeded()) << engine << ": " << cost.GetErrorMessage();
		// The command leaves the number of what it built in a global, which the next purchase
		// overwrites.
		return Vehicle::Get(_new_vehicle_id);
	}
	static Train *BuyTrain(std::initializer_list<EngineID> wagons = {})
	{
		// Wagons are bought first and wait in the depot, where the engine picks them up when it is
		// bought.
		for (EngineID wagon : wagons) Buy(wagon);
		return Train::From(Buy(STEAM_ENGINE));
	}
	static void Load(Vehicle *v, uint16_t count)
	{
		// Station 7 is the origin that variable 0xBE has to tell for a loaded wagon.
		v->cargo.Append(CargoPacket::Create(
			count, uint8_t{0}, StationID{7}, TileIndex{0}, TileIndex{0}, Money(0), ST_INDUSTRY, INVALID_SOURCE));
	}
};

/* What players see of the answers. */

int CountParts(const Vehicle *v)
{
	int parts = 0;
	for (; v != nullptr; v = v->Next()) parts++;
	return parts;
}

// Lets a bus load a single step and returns how many got on. With 30 waiting, more than the 6 or
// 17 expected, the crowd does not set the limit.
int GetLoadedInAStep()
{
	Station *st = Station::Create(TileIndex{64 * 30 + 30});
	st->owner = _current_company;
	Vehicle *v = VehiclesOfAddOns::Buy(BUS);
	v->status = VS_NONE;
	v->last_station = st->index;
	st->goods[v->cargo_type].cargo.Append(
		CargoPacket::Create(st->index, st->sign_tile, uint16_t{30}, ST_TOWN, INVALID_SOURCE));
	st->loading_vehicles.push_back(v);
	// Has to come before the loading step, as it prepares the vehicle's stay at the station.
	PrepareUnload(v);
	LoadUnloadStation(st);
	// The next Load destroys the bus, and the station must not keep a pointer to it.
	st->loading_vehicles.clear();
	return static_cast<int>(v->cargo.Count());
}

int GetCapacityForMail()
{
	Vehicle *v = VehiclesOfAddOns::Buy(PASSENGER_WAGON);
	// Mail is added to what the wagon may carry, so that the refit is not refused. The next Load
	// sets up the engine again.
	Engine::Get(PASSENGER_WAGON)->info.refit_mask |= 1 << MAIL;
	RefitVehicle(v, true, MAIL, 0, DCF_EXECUTE);
	return v->cargo_capacity;
}

int CountKindsOfMail()
{
	// With mail as the one cargo allowed, each entry of the list is a kind of mail.
	Engine::Get(PASSENGER_WAGON)->info.refit_mask = 1 << MAIL;
	return static_cast<int>(BuildRefitList(VehiclesOfAddOns::Buy(PASSENGER_WAGON)).size());
}

// Drawing begins at 0, so the position returned below the last line is the height of the whole
// text.
int GetHeightOfPurchaseInfo() { return DrawVehiclePurchaseInfo(0, 200, 0, STEAM_ENGINE); }

/** What becomes of the colours that a vehicle remembers, 32 days after the last time. */
int GetColoursAfter32Days()
{
	Vehicle *v = VehiclesOfAddOns::BuyTrain();
	v->colour_map = 99;
	v->day_counter = 32;
	// A vehicle's day begins at a tick that depends on its index. This makes it the very next one,
	// with the day counter at a multiple of 32.
	_date_fract = v->index % DAY_TICKS;
	CallVehicleTicks();
	return static_cast<int>(v->colour_map);
}

using World = VehiclesOfAddOns;

/** A question, its answer, and what the game makes of it. */
struct Row {
	const char *what;
	const char *asked; ///< "train 0"
	// The number of the question, which the add-on compares with its variable "callback".
	int callback;
	// Which optional questions the engine wants to be asked. 0 leaves them out, or belongs to a
	// question that needs no bit.
	int mask;
	const char *answer;
	int (*observe)();
	// What observe returns with an add-on that does nothing, and below it what it returns with the
	// answer.
	int without;
	int with;
	const char *more = ""; ///< that the answer needs

	// Writes the add-on for one row. "length" becomes "train 0: callback_mask 2", "choose train
	// answer: callback, 17 -> 3, else -> none" and "use train 0: answer", each on its own line.
	std::string GetAddOn() const
	{
		const std::string thing = this->asked;
		// The brackets are needed: a plain char added to the const char pointer would move the
		// pointer instead of joining texts.
		return this->more + ('\n' + thing) + ": callback_mask " + std::to_string(this->mask) + "\nchoose " +
			   thing.substr(0, thing.find(' ')) + " answer: callback, " + std::to_string(this->callback) + " -> " +
			   this->answer + ", else -> none\nuse " + thing + ": answer";
	}
};

int GetLength() { return World::BuyTrain()->part_length; }
int MayStart()
{
	const VehicleToStartStop order{World::BuyTrain()->index};
	return Do(CMD_START_STOP_VEHICLE, 0, order).Succeeded();
}

// The parameter counts the parts from 1. Two wagons follow and 0xFF ends the list, so the train
// has 3 parts with its engine.
constexpr const char *PARTS = "train 27: capacity 40\nchoose train parts: callback_param1, 1..2 -> 27, else -> 0xFF";
// The kinds are tried from 0 on until the answer is 0xFF, which makes two of them.
constexpr const char *MAILS = "text letters: any \"Letters\"\ntext parcels: any \"Parcels\"\n"
							  "choose train mails: 0xF2, 0 -> text letters, 1 -> text parcels, else -> 0xFF";
// The parameter names the property that is asked. All but 0x0B get no answer and keep their own
// value.
constexpr const char *POWER = "choose train power: callback_param1, 0x0B -> 4321, else -> none";
constexpr const char *TEXT = "text more: any \"One line{newline}and another\"";

// Lengths are answered as what to take off 8: 3 leaves 5, and 99 still leaves 1. The row with mask
// 0 shows that an unwanted question changes nothing. Of the smoke 0x12A the low byte 0x2A remains.
const Row ROWS[] = {
	{"smoke", "train 0", 0x10, 0x01, "0x12A", [] { return int{World::BuyTrain()->visual_effect}; }, 4, 0x2A},
	{"length", "train 0", 0x11, 0x02, "3", GetLength, 8, 5},
	{"impossible length", "train 0", 0x11, 0x02, "99", GetLength, 8, 1},
	{"unwanted question", "train 0", 0x11, 0, "3", GetLength, 8, 8},
	{"length on roads", "road_vehicle 0", 0x11, 0, "2",
		[] { return int{RoadVehicle::From(World::Buy(BUS))->part_length}; }, 8, 6},
	{"load amount", "road_vehicle 0", 0x12, 0x04, "17", GetLoadedInAStep, 6, 17},
	{"capacity after a refit", "train 27", 0x15, 0x08, "300", GetCapacityForMail, 18, 300},
	{"articulated parts", "train 0", 0x16, 0x10, "parts", [] { return CountParts(World::BuyTrain()); }, 1, 3, PARTS},
	{"kinds of mail", "train 27", 0x19, 0x20, "mails", CountKindsOfMail, 1, 2, MAILS},
	{"wagons that fit", "train 0", 0x1D, 0, "0xFD", [] { return CountParts(World::BuyTrain({PASSENGER_WAGON})); }, 2, 1,
		"choose train answer: value 0xFD\nuse train 27: answer"},
	{"text in the shop", "train 0", 0x23, 0, "text more", [] { return int{GetHeightOfPurchaseInfo() > 60}; }, 0, 1,
		TEXT},
	{"colours", "train 0", 0x2D, 0x40, "803", [] { return int{GetVehiclePalette(World::BuyTrain()) == 803}; }, 0, 1},
	{"leave to start", "train 0", 0x31, 0, "0", MayStart, 1, 0},
	{"new colours", "train 0", 0x32, 0, "2", GetColoursAfter32Days, 99, 0},
	{"sound", "train 0", 0x33, 0x80, "5", [] { return int{PlayVehicleSound(World::BuyTrain(), VSE_START)}; }, 0, 1},
	{"power", "train 0", 0x36, 0, "power", [] { return int(World::BuyTrain()->consist_power); }, 300, 4321, POWER},
	{"power in the shop", "train 0", 0x36, 0, "power", [] { return int(Engine::Get(STEAM_ENGINE)->GetPower()); }, 300,
		4321, POWER},
};

TEST_F(VehiclesOfAddOns, DoWhatTheirAddOnAnswers)
{
	for (const Row &row : ROWS) {
		SCOPED_TRACE(row.what);
		// Even the comparison is loaded anew, so that neither vehicles nor changed refit masks of
		// the row before have a part in it.
		this->Load("comment \"Nothing\"");
		EXPECT_EQ(row.observe(), row.without);
		this->Load(row.GetAddOn());
		EXPECT_EQ(row.observe(), row.with);
	}
}

TEST_F(VehiclesOfAddOns, SayWhyTheyMayNotStart)
{
	// The group "why" puts 3 into 0x100 before it chooses the text, and {dword} reads it from
	// there.
	this->Load(R"(
text refusal: any "Only {dword} at a time"
choose train why: value 3
	store value 0x100
	3 -> text refusal
choose train answer: callback, 0x31 -> why, else -> none
use train 0: answer
)");
	Train *train = World::BuyTrain();
	const CommandCost result = Do(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{train->index});
	ASSERT_TRUE(result.Failed());
	// Spoils the parameter on purpose. The result has to bring its own value of 3 along.
	SetDParam(0, 1234);
	result.SetTextParameters();
	EXPECT_EQ(GetString(result.GetErrorMessage()), "Only 3 at a time");

	/* The same ends its renewal. */
	this->company->settings.engine_renew = true;
	// Twice its greatest age makes the engine due for renewal, which the company has switched on.
	train->age = 2 * train->max_age;
	train->status &= ~VS_STOPPED;
	// Just notes the arrival. The renewal is tried in the vehicle ticks that follow, and its news
	// must carry the same refusal with the same 3.
	VehicleEnteredDepotThisTick(train);
	CallVehicleTicks();
	ASSERT_FALSE(_news.empty());
	EXPECT_EQ(_news.back().string, TXT_NEWS_ADVICE_REPLACE_FAILED);
	EXPECT_EQ(_news.back().params[1].number, result.GetErrorMessage());
	EXPECT_EQ(_news.back().params[2].number, 3u);
}

/* While trains are replaced, engines that follow another one are in front of the rest for a moment. */
TEST_F(VehiclesOfAddOns, AreReplacedBesideThoseThatPullNothing)
{
	constexpr EngineID LONER = 8;
	constexpr EngineID BETTER = 9;
	// Engine 8 refuses whatever is to be put behind it.
	this->Load("choose train answer: callback, 0x1D -> 0xFD, else -> none\nuse train 8: answer");
	const auto set_rule = [](EngineID from, EngineID to) {
		ASSERT_TRUE(Do(CMD_SET_AUTO_REPLACE, 0, ReplacementRule{from, to}).Succeeded()) << from;
	};
	const Train *last = BuyTrain();
	const VehicleID front = last->index;
	// Puts engines 1 to 3 in a row behind engine 0, each with the rule to become engine 8. This
	// has to work although an 8 would refuse the others if it led them.
	for (EngineID engine = 1; engine < 4; engine++) {
		const TrainPartToMove order{.part = Buy(engine)->index, .behind = last->index};
		ASSERT_TRUE(Do(CMD_MOVE_RAIL_VEHICLE, 0, order).Succeeded());
		last = Train::Get(order.part);
		set_rule(engine, LONER);
	}
	ASSERT_TRUE(Do(CMD_AUTOREPLACE_VEHICLE, 0, OneVehicle{front}).Succeeded());
	EXPECT_EQ(Vehicle::GetNumItems(), 4u) << "what the test had bought is sold";
	// Now the front itself is replaced, while engines that refuse followers are behind it.
	set_rule(STEAM_ENGINE, BETTER);
	EXPECT_TRUE(Do(CMD_AUTOREPLACE_VEHICLE, 0, OneVehicle{front}).Succeeded());
}

/** An engine, three coal wagons that are empty, half full and full, and a passenger wagon. */
std::array<Train *, 5> BuyMixedTrain()
{
	World::BuyTrain({PASSENGER_WAGON, COAL_WAGON, COAL_WAGON, COAL_WAGON});
	std::array<Train *, 5> parts{};
	// The engine was bought last, so the number is that of the front. The passenger wagon, bought
	// first, is at the end of the train.
	Train *next = Train::Get(_new_vehicle_id);
	for (Train *&part : parts) {
		part = next;
		next = next->Next();
	}
	// A coal wagon holds 20, so this one is half full and the next one full. The first stays
	// empty.
	World::Load(parts[2], 10);
	World::Load(parts[3], 20);
	return parts;
}

TEST_F(VehiclesOfAddOns, TellWhatTheyAre)
{
	this->Load("train 27 28: capacity 40 20, user_bits 0x04 0x20");
	const std::array<Train *, 5> parts = BuyMixedTrain();
	// The directions are 0, 7, 6, 5 and 4, so the train bends by one step from each part to the
	// next.
	for (unsigned i = 0; i < parts.size(); i++) parts[i]->direction = static_cast<Direction>((8 - i) % DIR_END);
	// Money is kept in 256ths here: 0xD2 tells -1000 as 0xFFFFFC18, and 0xD3 the same without its
	// low byte.
	parts[0]->profit_this_year = -1000 * 256;
	// Dates are told as days since the base year within 16 bits: 5 days before it becomes 0,
	// 0x1234 stays, and 0x12345 becomes 0xFFFF.
	parts[0]->last_service_date = DAYS_TILL_ORIGINAL_BASE_YEAR - 5;
	parts[1]->last_service_date = DAYS_TILL_ORIGINAL_BASE_YEAR + 0x1234;
	parts[2]->last_service_date = DAYS_TILL_ORIGINAL_BASE_YEAR + 0x12345;
	parts[0]->max_age = 0x10000;
	parts[0]->build_year = 2500;
	this->company->liveries[LS_DEFAULT].colour1 = static_cast<Colours>(3);
	this->company->liveries[LS_DEFAULT].colour2 = static_cast<Colours>(5);

	// For 0x40, part 2 has two parts before and two behind it, and the top byte is their sum, 4.
	// For 0x41 just the run of equal wagons counts, with one before and one behind, but its top
	// byte is the length of the run, 3. 0x60 counts from the part asked: three coal wagons from
	// the front, one from part 3.
	const struct {
		int part;
		uint8_t variable, parameter;
		uint32_t value;
	} rows[] = {
		{2, 0x40, 0, 0x040202},
		{2, 0x41, 0, 0x030101},
		{4, 0x41, 0, 0x010000},
		{0, 0x42, 0, 0x24000111},
		{0, 0x43, 0, 0x53000000},
		{0, 0x44, 0, 0xFFFFFFFF},
		{2, 0x45, 0, 0x020101},
		{0, 0x45, 0, 0x010100},
		{3, 0x47, 0, 0x101001},
		{0, 0x60, 28, 3},
		{3, 0x60, 28, 1},
		{0, 0x81, 0, 0},
		{1, 0x81, 0, 2},
		{0, 0x92, 0, 0},
		{1, 0x92, 0, 0x1234},
		{1, 0x93, 0, 0x12},
		{2, 0x92, 0, 0xFFFF},
		{2, 0x93, 0, 0xFF},
		{3, 0xBC, 0, 20},
		{3, 0xBE, 0, 7},
		{1, 0xBE, 0, INVALID_STATION},
		{0, 0xC2, 0, 0xFFFF},
		{0, 0xC4, 0, 170},
		{3, 0xC6, 0, 28},
		{0, 0xD2, 0, 0xFFFFFC18},
		{0, 0xD3, 0, 0xFFFFFC},
		{0, 0xD5, 0, 0xFF},
		{4, 0xDA, 0, INVALID_VEHICLE},
		{1, 0xF3, 0, 8},
		{3, 0xF5, 0, 300 >> 8},
		{0, 0xFE, 0, 0x20},
		{1, 0xFE, 0, 0},
	};
	for (const auto &row : rows) {
		EXPECT_EQ(VehicleGetVariable(parts[row.part], row.variable, row.parameter), row.value)
			<< std::hex << int{row.variable} << " of part " << row.part;
	}
	EXPECT_FALSE(VehicleGetVariable(parts[0], 0x4F, 0).has_value());

	/* In windows players suppose what might be, and nothing of it stays. */
	Engine::Get(COAL_WAGON)->info.refit_mask = Engine::Get(PASSENGER_WAGON)->info.refit_mask = 1 << MAIL;
	// The list is made by supposing that the wagons carry mail. Afterwards the variable has to
	// tell the real cargo again, as in the table above.
	BuildRefitList(parts[0]);
	EXPECT_EQ(VehicleGetVariable(parts[0], 0x42, 0), 0x24000111u);
}

TEST_F(VehiclesOfAddOns, KnowTheirOtherParts)
{
	this->Load(R"(
random train here relative 0x00: 10 11 12 13 14 15 16 17
random train before relative 0x41: 10 11 12 13 14 15 16 17
random train third relative 0x82: 10 11 12 13 14 15 16 17
random train first_like_it relative 0xC0: 10 11 12 13 14 15 16 17
random train nowhere relative 0x0F: 10 11 12 13 14 15 16 17
random train front parent: 10 11 12 13 14 15 16 17
choose train which: callback_param1
	0 -> here
	1 -> before
	2 -> third
	3 -> first_like_it
	4 -> nowhere
	else -> front
use train 28: which
)");
	const std::array<Train *, 5> parts = BuyMixedTrain();
	for (uint8_t i = 0; i < parts.size(); i++) parts[i]->random_bits = i + 1;
	// The bits of a part are its place plus 1. Part 3 has 4 and picks 14, the one before it and
	// the third of the train are both part 2 with 13, the first coal wagon gives 12, and the front
	// 11. No part is 15 places behind, so the first choice, 10, is taken.
	const int answers[] = {14, 13, 13, 12, 10, 11};
	// The index is passed as callback_param1 and so selects one of the groups, 5 falling to
	// "else".
	for (unsigned i = 0; i < std::size(answers); i++) {
		EXPECT_EQ(GetVehicleCallback(CBID_VEHICLE_32DAY, i, 0, COAL_WAGON, parts[3]), answers[i]) << i;
	}
}

/** The game pauses, but what was bought is paid for, and whoever bought it goes on. */
TEST_F(VehiclesOfAddOns, ArePaidForWhenTheyAreFaulty)
{
	// In the shop wagon 27 claims to have no further parts, but once built it gets a coal wagon as
	// its second. This contradiction is the fault the game has to notice.
	this->Load(R"(
choose train coal: callback_param1, 1 -> 28, else -> 0xFF
choose train nothing: value 0xFF
train 27..28: callback_mask 0x10 0
use train 27: coal, purchase -> nothing
)");
	const Money before = this->company->money;
	DoCommandP(RAIL_DEPOT, VehicleToBuild{PASSENGER_WAGON}, CMD_BUILD_RAIL_VEHICLE);
	EXPECT_EQ(CountParts(Vehicle::Get(_new_vehicle_id)), 2);
	EXPECT_EQ(_pause_mode, PM_PAUSED_NORMAL);
	EXPECT_LT(this->company->money, before);
	EXPECT_EQ(_current_company, this->company->index);
}

/** Else a loaded train would be stronger than the one that was saved. */
TEST_F(VehiclesOfAddOns, FindTheirPowerAnewHoweverStrongTheyWere)
{
	// Answers with the power the train has now plus 100. If the old result were the start of the
	// next one, it would grow to 200, 300 and so on. Each time it has to be counted from 0.
	this->Load(R"(
choose train stronger:
	0xF4
	add value 100
choose train properties: callback_param1, 0x0B -> stronger, else -> none
choose train answer: callback, 0x36 -> properties, else -> none
use train 0: answer
)");
	Train *train = BuyTrain();
	EXPECT_EQ(train->consist_power, 100u);
	// The plus turns each lambda into a plain function pointer, so that the list has one type.
	for (void (*change)(Train *) : {+[](Train *t) { t->ConsistChanged(true); }, +[](Train *t) { t->CargoChanged(); },
			 +[](Train *t) { t->RailtypeChanged(); }}) {
		change(train);
		EXPECT_EQ(train->consist_power, 100u);
	}
	EXPECT_EQ(VehicleGetVariable(train, 0xF4, 0), 100u);
}

TEST_F(VehiclesOfAddOns, ThrowDiceWhenSomethingHappens)
{
	// Eight choices need three random bits, so a trigger may change just the lowest three.
	this->Load(R"(
sprites train: box = 8x8 red
look train same: box
random train dice triggers 0x0E: same * 8
use train 0 27: dice
)");
	Train *front = BuyTrain({PASSENGER_WAGON, PASSENGER_WAGON});
	const struct {
		VehicleTrigger trigger;
		int part;
		std::array<int, 3> numbers; ///< which one drawn each part gets
		int drawn;
	} rows[] = {
		{VEHICLE_TRIGGER_DEPOT, 0, {0, 1, 2}, 3},
		{VEHICLE_TRIGGER_EMPTY, 0, {0, 0, 0}, 3},
		{VEHICLE_TRIGGER_NEW_CARGO, 1, {0, 0, 0}, 4},
	};
	for (const auto &row : rows) {
		// A copy of the game's generator foretells the numbers without using them up.
		Randomizer dice = _random;
		std::array<uint32_t, 4> numbers{};
		// Some triggers draw more numbers than they use: for the last row it is four, though each
		// part gets the first.
		for (int i = 0; i < row.drawn; i++) numbers[i] = dice.Next();
		Train *parts[] = {front, front->Next(), front->Next()->Next()};
		// The low three bits start at 0 and the others at 1, so a change to the wrong bits would
		// show.
		for (Train *part : parts) part->random_bits = 0xF8;
		TriggerVehicle(parts[row.part], row.trigger);
		for (int i = 0; i < 3; i++) {
			EXPECT_EQ(parts[i]->random_bits, 0xF8 | (numbers[row.numbers[i]] & 7)) << int{row.trigger} << ' ' << i;
		}
		// Both generators go on alike just if the game drew exactly as many numbers as the row
		// says.
		EXPECT_EQ(_random.Next(), dice.Next());
	}

	this->Load("comment \"Nothing\"");
	Train *built_in = BuyTrain();
	Randomizer before = _random;
	// No random group is used now, so the trigger must not draw any number.
	TriggerVehicle(built_in, VEHICLE_TRIGGER_DEPOT);
	EXPECT_EQ(_random.Next(), before.Next());
}

TEST_F(VehiclesOfAddOns, LookAsFullAsTheyAre)
{
	this->Load(R"(
train 28: sprite_index 253, capacity 20
sprites train:
	none = 8x8 grey * 8
	little = 8x8 red * 8
	half = 8x8 green * 8
	full = 8x8 blue * 8
	loading = 8x8 white * 8
look train wagon: none little half full, loading loading
use train 28: wagon
)");
	const std::array<Train *, 5> parts = BuyMixedTrain();
	// Each set has eight pictures, one for each direction. So "none" is at 0, "little" at 8,
	// "half" at 16, "full" at 24 and "loading" at 32.
	constexpr SpriteID HALF = ADD_ON_START + 16;
	EXPECT_EQ(parts[1]->GetImage(DIR_N), SpriteID{ADD_ON_START});
	// With 10 of 20 aboard, 10 * 4 / 20 picks the set at index 2 of the four.
	EXPECT_EQ(parts[2]->GetImage(DIR_E), HALF + DIR_E);
	EXPECT_EQ(parts[3]->GetImage(DIR_N), HALF + 8);
	// The order of the front decides for all parts: the full wagon now shows its loading set.
	parts[0]->current_order.MakeLoading(false);
	EXPECT_EQ(parts[3]->GetImage(DIR_W), HALF + 16 + DIR_W);
	// Without a vehicle, as in the shop, the picture comes from the loading sets too.
	EXPECT_EQ(GetCustomEngineSprite(COAL_WAGON, nullptr, DIR_N), HALF + 16);
}

} // namespace
