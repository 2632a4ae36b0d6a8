/** Engines come, are tried out, grow reliable and go. */
#include "vehicle/engine.h"

#include "base/bitmath_func.h"
#include "cargo/cargotype.h"
#include "catalogue/texts/engine.h"
#include "catalogue/texts/error.h"
#include "command/rename.h"
#include "newgrf/callbacks.h"
#include "newgrf/loader.h"
#include "rail/rail.h"
#include "road/road_func.h"
#include "settings/climate_type.h"
#include "support/company_world.h"
#include "vehicle/ship/ship.h"
#include "vehicle/vehicle_cmd.h"

namespace {

/** The numbers of some models. */
constexpr EngineID FIRST_TRAIN = 0;
constexpr EngineID FIRST_SHIP = 204;
constexpr EngineID HOVERCRAFT = 208;
constexpr EngineID FIRST_AIRCRAFT = 215;

// Runs the calendar and the engines without the rest of the game. A test calls Begin() for a year
// and climate and then moves on with PassDay(), so decades pass quickly.
class Engines : public CompanyWorld {
protected:
	// The steps build on each other. Date and cargoes come before the engines that refer to them,
	// and the year in which aging stops must be known before StartupEngines() gives them their
	// ages.
	static void Begin(Year year, Climate climate = CLIMATE_TEMPERATE)
	{
		_settings_game.game_creation.landscape = climate;
		_settings_game.game_creation.starting_year = year;
		SetDate(ConvertYMDToDate(year, 0, 1));
		SetupCargoForClimate(climate);
		SetupEngines();
		FinaliseRefitMasks();
		SetYearEngineAgingStops();
		StartupEngines();
	}

	/** The calendar turns, and nothing else happens. */
	static void PassDay()
	{
		SetDate(_date + 1);
		EnginesDailyLoop();
		// The monthly loop runs on the first of a month, after the daily one. Engines age and go
		// on sale there, so tests need to look only on that day.
		if (ConvertDateToYMD(_date).day == 1) EnginesMonthlyLoop();
	}

	/** Whether a company can buy something of a type for a cargo. */
	static bool HasCarrier(VehicleType type, CargoID cargo)
	{
		for (const Engine *e : Engine::Iterate()) {
			if (e->type != type || !HasBit(e->available_to, COMPANY_FIRST) || !e->CanCarryCargo()) continue;
			// Locomotives don't count for trains even if they have room for cargo; a wagon is
			// needed.
			if (e->type == VEH_TRAIN && !e->IsWagon()) continue;
			if (e->info.cargo_type == cargo || HasBit(e->info.refit_mask, cargo)) return true;
		}
		return false;
	}

	static void ExpectCarriersOfEverything()
	{
		for (const CargoID cargo : SetBits(_cargo_mask)) {
			// Aircraft are left out, since they need not carry every cargo. A failed ASSERT ends
			// only this helper, so a caller that wants to stop must ask HasFailure().
			for (VehicleType type : {VEH_TRAIN, VEH_ROAD, VEH_SHIP}) {
				ASSERT_TRUE(HasCarrier(type, cargo)) << "cargo " << int{cargo} << ", type " << int{type};
			}
		}
	}
};

class EnginesOfAClimate : public Engines, public testing::WithParamInterface<Climate> {};

TEST_P(EnginesOfAClimate, ComeInTimeAndLeaveNoCargoBehind)
{
	// HasCarrier() looks at what the first company may buy, so it has to exist before the engines
	// start.
	DoStartupNewCompany(false);
	for (uint32_t seed = 0; seed < 10; seed++) {
		SCOPED_TRACE(seed);
		SetRandomSeed(seed);
		Begin(1930, this->GetParam());
		ExpectCarriersOfEverything();

		// Holds the day when an engine was first seen on sale, by its number; 0 means not yet.
		std::vector<Date> on_sale(Engine::GetPoolSize());
		int appeared = 0;
		while (_cur_year < 2060) {
			PassDay();
			if (ConvertDateToYMD(_date).day != 1) continue;
			for (const Engine *e : Engine::Iterate()) {
				if (on_sale[e->index] != 0 || (e->flags & ENGINE_AVAILABLE) == 0) continue;
				on_sale[e->index] = _date;
				// Older models are on sale from the start, so their waiting time would say
				// nothing.
				if (e->intro_date < ConvertYMDToDate(1930, 1, 1)) continue;
				if (!HasBit(e->info.climates, this->GetParam())) continue;
				// At least a year passes between the planned date and the sale, as the engine is
				// first offered for trial, and at most 907 days with the random delay and the wait
				// for the next month.
				const Date waited = _date - e->info.base_intro_date;
				EXPECT_TRUE(waited >= 365 && waited <= 907) << "engine " << e->index << " took " << waited << " days";
				appeared++;
			}
			ExpectCarriersOfEverything();
			if (this->HasFailure()) return;
		}
		// Includes engines of other climates: they get the flag too, although no company can buy
		// them.
		for (const Engine *e : Engine::Iterate()) EXPECT_NE(on_sale[e->index], 0) << "engine " << e->index;
		// Makes sure that the check of the waiting time was reached often enough to mean
		// something.
		EXPECT_GT(appeared, 25);
	}
}

INSTANTIATE_TEST_SUITE_P(InEveryClimate, EnginesOfAClimate,
	testing::Values(CLIMATE_TEMPERATE, CLIMATE_ARCTIC, CLIMATE_TROPIC, CLIMATE_TOYLAND));

TEST_F(Engines, AreTriedOutByTheBestCompaniesFirst)
{
	Company *companies[3];
	for (Company *&c : companies) c = DoStartupNewCompany(false);
	// By performance the order is 1, 2, 0, which differs from the order of founding, so a mix-up
	// of the two would show.
	companies[0]->history[0].performance = 100;
	companies[1]->history[0].performance = 300;
	companies[2]->history[0].performance = 200;
	Begin(1960);
	Engine *e = Engine::Get(HOVERCRAFT);
	// Accepts for real, so an unexpected success would take the offer away from the others.
	const auto accept = [&](int company) {
		const ActAs actor(companies[company]->index);
		return DoCommand(0, EngineToTry{e->index}, DCF_EXECUTE, CMD_WANT_ENGINE_PREVIEW).Succeeded();
	};
	const auto can_buy = [&](int company) { return IsEngineBuildable(e->index, VEH_SHIP, companies[company]->index); };

	while (_date < e->intro_date) {
		PassDay();
		ASSERT_FALSE(accept(0) || accept(1) || accept(2));
	}
	while ((e->flags & ENGINE_OFFER_WINDOW_OPEN) == 0) PassDay();
	EXPECT_FALSE(accept(0) || accept(2)) << "the second company has the offer";
	// After 21 days without an answer the offer passes to the next in rank, here company 2 with
	// 200 points.
	for (int day = 0; day < 21; day++) PassDay();
	EXPECT_FALSE(accept(1)) << "its time is over";
	EXPECT_TRUE(accept(2));
	EXPECT_FALSE(accept(0) || accept(1) || accept(2)) << "it is taken";
	// The trial gives the engine to the one that accepted; the others wait for the general sale.
	EXPECT_TRUE(can_buy(2) && !can_buy(0) && !can_buy(1));

	while ((e->flags & ENGINE_AVAILABLE) == 0) PassDay();
	EXPECT_TRUE(can_buy(0) && can_buy(1) && can_buy(2));
	EXPECT_GE(_date, e->intro_date + 365);
}

/** The ranking may change while the offer stands. */
TEST_F(Engines, TellWhoHasLostTheirOffer)
{
	Company *first = DoStartupNewCompany(false), *second = DoStartupNewCompany(false);
	Begin(1960);
	Engine *e = Engine::Get(HOVERCRAFT);
	// Set by hand to offer it to the best company. No day passes in this test, so only the ranking
	// decides who that is.
	e->preview_rank = 1;
	const auto accept = [e](const Company *c) {
		const ActAs actor(c->index);
		// Only tested, not executed, so the offer remains open for the next question.
		return DoCommand(0, EngineToTry{e->index}, DCF_NONE, CMD_WANT_ENGINE_PREVIEW);
	};
	first->history[0].performance = 200;
	EXPECT_TRUE(accept(first).Succeeded());
	second->history[0].performance = 300;
	EXPECT_EQ(accept(first).GetErrorMessage(), TXT_ENGINE_PREVIEW_OTHER_COMPANY);
	EXPECT_TRUE(accept(second).Succeeded());
}

/** Offers go on to others while a company has left an engine unused that it wanted. */
TEST_F(Engines, AreNotOfferedToThoseWhoNeverUsedOne)
{
	for (const bool uses_it : {false, true}) {
		Company *c = DoStartupNewCompany(false);
		Begin(1960);
		Engine *e = Engine::Get(HOVERCRAFT);
		e->flags = ENGINE_EXCLUSIVE_PREVIEW;
		// Ranks count from 1, so the company with index 0 has rank 1. None has any performance
		// yet, so they rank in order of their index.
		e->preview_rank = c->index + 1;
		// One day short of the year after which an engine goes on sale, so the trial ends with one
		// of the next months.
		e->intro_date = _date - 364;
		const ActAs actor(c->index);
		ASSERT_TRUE(DoCommand(0, EngineToTry{e->index}, DCF_EXECUTE, CMD_WANT_ENGINE_PREVIEW).Succeeded());
		if (uses_it) {
			// A bare ship with owner and model is enough to count as use. It is made in the last
			// round, so it can't spoil the other one.
			Ship *ship = Ship::Create();
			ship->owner = c->index;
			ship->engine = e->index;
		}
		while ((e->flags & ENGINE_AVAILABLE) == 0) PassDay();
		// Whoever accepted the trial and never bought one is left out of offers for 20 months.
		EXPECT_EQ(c->preview_block, uses_it ? 0 : 20);
		c->preview_block = 0;
	}
}

TEST_F(Engines, GrowReliableAndThenWorse)
{
	Begin(1960);
	Engine *e = Engine::Get(FIRST_TRAIN);
	e->reliability_start = 30'000;
	e->reliability_max = 60'000;
	e->reliability_final = 20'000;
	e->phase1_months = 10;
	e->phase2_months = 100;
	e->phase3_months = 40;
	// Reliability rises over phase 1, stays at its best in phase 2 and falls in phase 3. At 5 of
	// 10 months it is 30,000 + 30,000 / 2 = 45,000; at 130 it is 20 of 40 months into the fall,
	// 60,000 - 40,000 / 2 = 40,000. Early retirement counts years back from the end of phase 2: 10
	// + 100 - 2 * 12 = 86 months, so 85 is still sold. Engines that never expire keep their best
	// value.
	const struct {
		uint32_t age;
		bool never_expires;
		int8_t early_retirement;
		uint16_t reliability;
		bool is_sold;
	} cases[] = {
		{0, false, 0, 30'000, true},
		{5, false, 0, 45'000, true},
		{10, false, 0, 60'000, true},
		{109, false, 0, 60'000, true},
		{130, false, 0, 40'000, true},
		{149, false, 0, 21'000, true},
		{150, false, 0, 20'000, false},
		{150, true, 0, 60'000, true},
		{85, false, 2, 60'000, true},
		{86, false, 2, 60'000, false},
		{86, true, 2, 60'000, true},
		{0, false, 100, 30'000, false},
	};
	for (const auto &c : cases) {
		SCOPED_TRACE(testing::Message() << c.age << " months, early by " << int{c.early_retirement});
		_settings_game.vehicle.never_expire_vehicles = c.never_expires;
		e->info.early_retirement = c.early_retirement;
		e->age = c.age;
		// An expired engine loses all its buyers, so they are given back before each case.
		e->available_to = EVERY_COMPANY;
		CalcEngineReliability(e);
		EXPECT_EQ(e->reliability, c.reliability);
		EXPECT_EQ(e->available_to != 0, c.is_sold);
	}
}

/** A model that is made for a short time has no long best time, and late games no aged engines. */
TEST_F(Engines, BeginWithTheRightAge)
{
	Begin(1960);
	Engine *e = Engine::Get(FIRST_TRAIN);
	e->info.model_life = 3;
	// The start draws random numbers, so one round wouldn't prove much.
	for (int i = 0; i < 20; i++) {
		StartupOneEngine(e, _date);
		EXPECT_EQ(e->phase2_months, 0);
		// Age is in months reckoned at 32 days, so 320 days after the introduction make 10.
		EXPECT_EQ(e->age, (_date - e->info.base_intro_date) / 32);
	}

	_settings_game.vehicle.never_expire_vehicles = true;
	Begin(2100);
	// Engines that never expire don't age beyond this year. The ages in 2100 must therefore be
	// reckoned up to it, not up to the current date.
	const Date stop = ConvertYMDToDate(_year_engine_aging_stops, 0, 1);
	EXPECT_LT(stop, _date);
	for (const Engine *e : Engine::Iterate()) {
		const bool exists = HasBit(e->info.climates, CLIMATE_TEMPERATE);
		EXPECT_EQ(e->available_to, exists ? EVERY_COMPANY : 0) << e->index;
		EXPECT_EQ(e->age, (stop - e->info.base_intro_date) / 32) << e->index;
	}
}

/** Who joins a game finds out by the engines what companies can build; those that were there know it from the news. */
TEST_F(Engines, TellWhatTracksCompaniesCanBuild)
{
	Company *c = DoStartupNewCompany(false);
	Begin(1950);
	while (_cur_year < 2040) {
		PassDay();
		if (ConvertDateToYMD(_date).day != 1) continue;
		// The company's own record grows as engines appear; the other value is worked out afresh
		// from all engines. Both must agree at the start of every month.
		ASSERT_EQ(c->rail_types, GetCompanyRailtypes(c->index)) << _cur_year;
		ASSERT_EQ(c->road_types, GetCompanyRoadtypes(c->index)) << _cur_year;
	}
	EXPECT_EQ(c->rail_types, 0xFu);
}

TEST_F(Engines, AreWhatTheTablesSay)
{
	Begin(1960);
	EXPECT_EQ(Engine::GetNumItems(), 256u);
	// A lookup goes from the number within a type to the engine: ships begin at 204, so number 4
	// is 208. They end before 215, so there are eleven, numbered 0 to 10, and 11 finds nothing.
	EXPECT_EQ(_engine_mngr.GetID(VEH_SHIP, 4, EngineOverrideManager::INVALID_GRFID), HOVERCRAFT);
	EXPECT_EQ(_engine_mngr.GetID(VEH_SHIP, 11, EngineOverrideManager::INVALID_GRFID), INVALID_ENGINE);
	// Reserving hands the engine over to the set with this id. From then on the default lookup no
	// longer finds it, while the one for the set does.
	_engine_mngr.Reserve(HOVERCRAFT, 7);
	_engine_mngr.Add({.grfid = 7, .internal_id = 11, .type = VEH_SHIP});
	EXPECT_EQ(_engine_mngr.GetID(VEH_SHIP, 4, EngineOverrideManager::INVALID_GRFID), INVALID_ENGINE);
	EXPECT_EQ(_engine_mngr.GetID(VEH_SHIP, 4, 7), HOVERCRAFT);
	// The added entry follows the 256 that exist, so its number is 256.
	EXPECT_EQ(_engine_mngr.GetID(VEH_SHIP, 11, 7), 256);
	EXPECT_EQ(GetEngineCategoryName(FIRST_SHIP), TXT_ENGINE_CATEGORY_SHIP);
	EXPECT_EQ(GetEngineCategoryName(FIRST_TRAIN), TXT_ENGINE_CATEGORY_RAIL);

	// Number 11 is beyond the table of ships, so the engine gets neutral data: it never expires
	// and belongs to no climate.
	const Engine unknown(VEH_SHIP, 11);
	EXPECT_EQ(unknown.info.model_life, NEVER_EXPIRES);
	EXPECT_EQ(unknown.info.climates, CLIMATE_NONE);

	for (const Engine *e : Engine::Iterate()) {
		if (e->type == VEH_TRAIN && !e->IsWagon()) {
			EXPECT_EQ(e->rail.ai_flag != 0, e->rail.capacity != 0) << e->index << " is for freight, or not";
		}
		if (e->type != VEH_AIRCRAFT) continue;
		EXPECT_EQ(e->info.cargo_type, CARGO_PASSENGERS) << e->index;
		EXPECT_TRUE(IsEngineRefittable(e->index)) << e->index;
	}
	Engine *ship = Engine::Get(FIRST_SHIP);
	EXPECT_FALSE(IsEngineRefittable(FIRST_SHIP));
	// A mask with just the cargo that it carries already offers no choice. Only the callback for
	// kinds of a cargo makes a refit useful then.
	ship->info.refit_mask = 1 << ship->info.cargo_type;
	EXPECT_FALSE(IsEngineRefittable(FIRST_SHIP)) << "it carries that already";
	ship->addon.callback_mask = CBID_VEHICLE_CARGO_SUFFIX.mask;
	EXPECT_TRUE(IsEngineRefittable(FIRST_SHIP)) << "there may be kinds of it";
}

TEST_F(Engines, ShowWhatTheyCanDo)
{
	Begin(1960);
	Engine *plane = Engine::Get(FIRST_AIRCRAFT);
	plane->air.passenger_capacity = 40;
	plane->air.mail_capacity = 10;
	// A value that no capacity here has, so it shows whether the call really writes the mail.
	uint16_t mail = 99;
	EXPECT_EQ(plane->GetDisplayDefaultCapacity(&mail), 40u);
	EXPECT_EQ(mail, 10);
	plane->info.cargo_type = GetCargoIDByLabel(LettersToNumber("GOOD"));
	// For goods the room for passengers and mail is put together and halved, (40 + 10) / 2 = 25,
	// and no mail is left.
	EXPECT_EQ(plane->GetDisplayDefaultCapacity(&mail), 25u);
	EXPECT_EQ(mail, 0);

	Engine *train = Engine::Get(FIRST_TRAIN);
	EXPECT_EQ(train->GetDisplayWeight(), 47u);
	EXPECT_EQ(train->GetDisplayMaxTractiveEffort(), 139u);
	EXPECT_EQ(train->GetDisplayDefaultCapacity(), 0u);
	// Prices are the base price times the model's factor, in parts of 256.
	EXPECT_EQ(train->GetCost(), _price[BPR_TRAIN_ENGINE_BUY] * 7 / 256);
	EXPECT_EQ(train->GetRunningCost(), _price[BPR_TRAIN_RUNNING_1] * 50 / 256);
	train->rail.rail_kind = RAILVEH_MULTIHEAD;
	train->rail.capacity = 30;
	// Two heads double what one has: 2 * 47 is 94, and 2 * 30 is 60.
	EXPECT_EQ(train->GetDisplayWeight(), 94u);
	EXPECT_EQ(train->GetDisplayDefaultCapacity(), 60u);
	EXPECT_EQ(train->GetLifeLengthInDays(), 15 * 366);
}

TEST_F(Engines, HaveNamesOfTheirOwn)
{
	DoStartupNewCompany(false);
	Begin(1960);
	const ActAs actor(COMPANY_FIRST);
	const auto rename = [](EngineID engine, const std::string &name) {
		return DoCommand(0, NewName{engine, name}, DCF_EXECUTE, CMD_RENAME_ENGINE);
	};
	// Thirty characters are the most that a name may have; the rename with 31 below must fail.
	EXPECT_TRUE(rename(1, std::string(30, 'x')).Succeeded());
	EXPECT_EQ(rename(2, std::string(30, 'x')).GetErrorMessage(), TXT_ERROR_NAME_NOT_UNIQUE);
	EXPECT_TRUE(rename(2, std::string(31, 'x')).Failed());
	// There are 256 engines, so number 300 doesn't exist.
	EXPECT_TRUE(rename(300, "Puffer").Failed());
	// An empty name takes the player's name away, so the engine goes by its default again.
	EXPECT_TRUE(rename(1, "").Succeeded());
	EXPECT_EQ(Engine::Get(1)->name, "");
}

} // namespace
