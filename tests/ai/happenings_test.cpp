/**
 * Whatever can happen happens in a game, and computer players hear of it: all of them, or only the one it concerns.
 */
#include <map>
#include <memory>
#include <set>

#include <gtest/gtest.h>

#include "base/date_func.h"
#include "cargo/subsidy.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "company/company_func.h"
#include "industry/industry.h"
#include "industry/industry_func.h"
#include "industry/industry_news.h"
#include "network/tick.h"
#include "station/station.h"
#include "support/complete_game.h"
#include "support/script_line.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/air/flight.h"
#include "vehicle/disaster/steps.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_tick.h"

namespace {

/** Whom an event must reach. */
enum class Audience { ALL, ALL_OTHERS, OWNER_OF_VEHICLE, OWNER_OF_STATION, ANY_ONE };

// Listen checks an event against this table only if its type is listed, and the end of the test
// requires each listed type to have happened at least once.
constexpr std::pair<ScriptEventType, Audience> EVENTS[] = {
	{AI_ET_SUBSIDY_OFFER, Audience::ALL},
	{AI_ET_SUBSIDY_OFFER_EXPIRED, Audience::ALL},
	{AI_ET_SUBSIDY_AWARDED, Audience::ALL},
	{AI_ET_SUBSIDY_EXPIRED, Audience::ALL},
	{AI_ET_ENGINE_PREVIEW, Audience::ANY_ONE},
	{AI_ET_COMPANY_NEW, Audience::ALL_OTHERS},
	{AI_ET_COMPANY_IN_TROUBLE, Audience::ALL},
	{AI_ET_COMPANY_ASK_MERGER, Audience::ANY_ONE},
	{AI_ET_COMPANY_MERGER, Audience::ALL},
	{AI_ET_COMPANY_BANKRUPT, Audience::ALL},
	{AI_ET_VEHICLE_CRASHED, Audience::OWNER_OF_VEHICLE},
	{AI_ET_VEHICLE_LOST, Audience::OWNER_OF_VEHICLE},
	{AI_ET_VEHICLE_WAITING_IN_DEPOT, Audience::OWNER_OF_VEHICLE},
	{AI_ET_VEHICLE_UNPROFITABLE, Audience::OWNER_OF_VEHICLE},
	{AI_ET_INDUSTRY_OPEN, Audience::ALL},
	{AI_ET_INDUSTRY_CLOSE, Audience::ALL},
	{AI_ET_ENGINE_AVAILABLE, Audience::ALL},
	{AI_ET_STATION_FIRST_VEHICLE, Audience::OWNER_OF_VEHICLE},
	{AI_ET_DISASTER_ZEPPELINER_CRASHED, Audience::OWNER_OF_STATION},
	{AI_ET_DISASTER_ZEPPELINER_CLEARED, Audience::OWNER_OF_STATION},
};

// A played game with three listening companies. The test changes state that the game's own loops
// read and then calls those loops. Run and CloseQuarter finish by way of Listen, which empties the
// scripts' queues, checks the audience and notes the type in happened.
class Happenings : public testing::Test {
protected:
	void SetUp() override
	{
		PlayCompleteGame();
		this->poor = DoStartupNewCompany(false);
		for (CompanyID company = COMPANY_FIRST; company < SCRIPTS; ++company) {
			this->scripts.push_back(std::make_unique<ScriptLine>(company));
		}
	}

	/** Reads what all scripts have heard since the last time. */
	void Listen()
	{
		// One entry per script and event: two events heard by three scripts make six entries. The
		// other map keeps only the event read last.
		std::map<ScriptEventType, std::vector<CompanyID>> heard;
		std::map<ScriptEventType, ScriptEvent> what;
		for (const auto &script : this->scripts) {
			for (const ScriptEvent &event : script->storage.events) {
				heard[event.type].push_back(script->storage.company);
				what[event.type] = event;
			}
			// Left in the queue, an event would be counted again by the next Listen and upset the
			// sizes that IsRight compares.
			script->storage.events.clear();
		}
		for (const auto &[type, audience] : EVENTS) {
			// Also keeps IsRight from getting an empty list, on which back() and front() would be
			// undefined.
			if (!heard.contains(type)) continue;
			EXPECT_TRUE(IsRight(audience, what[type], heard[type])) << "event " << int{type};
			this->happened.insert(type);
		}
	}

	/** Several events of a type may have come at once. */
	static bool IsRight(Audience audience, const ScriptEvent &event, const std::vector<CompanyID> &heard)
	{
		switch (audience) {
			// One event gives 3 entries and two give 6, while one that missed a script gives 2 and
			// fails.
			case Audience::ALL: return heard.size() % SCRIPTS == 0;
			// Holds for a single event between two calls of Listen: 2 entries, none from the
			// company that the event is about.
			case Audience::ALL_OTHERS: return heard.size() == SCRIPTS - 1 && !std::ranges::count(heard, event.company);
			// The last listener and the stored event come from the same step of Listen, so they
			// belong together even after several events. The vehicle is looked up by index and
			// must still exist.
			case Audience::OWNER_OF_VEHICLE: return heard.back() == Vehicle::Get(event.vehicle)->owner;
			case Audience::OWNER_OF_STATION: return heard.back() == Station::Get(event.station)->owner;
			default: return std::ranges::count(heard, heard.front()) == static_cast<int>(heard.size());
		}
	}

	void Run(int ticks, std::initializer_list<ScriptEventType> awaited)
	{
		const auto has_happened = [this](ScriptEventType type) { return this->happened.contains(type); };
		// Types heard before this call count too, as happened is never emptied. Running out of
		// ticks is no failure here; the last loop of the test reports what is still absent.
		for (int tick = 0; tick < ticks && !std::ranges::all_of(awaited, has_happened); tick++) {
			StateGameLoop();
			this->Listen();
		}
	}

	void CloseQuarter()
	{
		// Months count from 0, so 3 is April, the start of a quarter. Going by the current year
		// lets a second call move on again.
		SetDate(ConvertYMDToDate(_cur_year + 1, 3, 1));
		CompaniesMonthlyLoop();
		this->Listen();
	}

	static constexpr int SCRIPTS = 3;
	std::vector<std::unique_ptr<ScriptLine>> scripts;
	std::set<ScriptEventType> happened;
	Company *poor = nullptr;
};

TEST_F(Happenings, AreHeardByThoseWhomTheyConcern)
{
	/* Vehicles and airports. */
	for (Station *st : Station::Iterate()) st->arrived_vehicle_kinds = ARRIVED_NONE;
	StationID away = INVALID_STATION; // no rails lead there
	for (const Station *st : Station::Iterate()) {
		if (st->facilities == FACILITY_AIRPORT) away = st->index;
	}
	for (const Train *v : Train::Iterate()) {
		for (Order *order = v->GetOrder(0); order != nullptr; order = order->next) {
			// Trains can't reach an airport, so they get lost.
			if (order->IsType(OT_GOTO_STATION)) order->dest = away;
		}
	}
	for (RoadVehicle *v : RoadVehicle::Iterate()) {
		if (!v->IsPrimaryVehicle()) continue;
		v->age = 1000;
		v->profit_this_year = -1;
		// The command has to come from the vehicle's owner, which changes from one pass to the
		// next.
		const ActAs owner(v->owner);
		DoCommandP(v->tile, VehicleToDepot{v->index}, CMD_SEND_ROAD_VEH_TO_DEPOT);
	}
	VehiclesYearlyLoop();
	this->Listen();
	Disaster_Zeppeliner_Init();
	this->Run(20'000, {AI_ET_STATION_FIRST_VEHICLE, AI_ET_VEHICLE_LOST, AI_ET_VEHICLE_WAITING_IN_DEPOT,
						  AI_ET_DISASTER_ZEPPELINER_CLEARED});

	CrashAirplane(*Aircraft::Iterate().begin());
	this->Listen();

	/* Subsidies, industries and engines. */
	(*Subsidy::Iterate().begin())->AwardTo(COMPANY_FIRST);
	for (Subsidy *s : Subsidy::Iterate()) s->remaining = 1;
	// The first month ends the subsidies at hand, the others leave room for a new offer.
	for (int month = 0; month < 100; month++) SubsidyMonthlyLoop();
	AnnounceNewIndustry(*Industry::Iterate().begin());
	for (Industry *i : Industry::Iterate()) i->last_production_year = 0;
	for (int month = 0; month < 100; month++) IndustryMonthlyLoop();
	Date introduction = _date - 1000;
	for (Engine *e : Engine::Iterate()) {
		if ((e->flags & ENGINE_AVAILABLE) != 0) continue;
		// The first engine not yet available gets a date 1000 days ago. The exchange leaves
		// today's date behind, which the later ones get.
		e->intro_date = std::exchange(introduction, _date);
	}
	EnginesMonthlyLoop();
	this->Listen();
	EnginesDailyLoop();
	this->Listen();

	/* A company comes and goes. */
	this->poor->last_build_tile = 70;
	this->Run(MAX_COMPANIES, {AI_ET_COMPANY_NEW});
	this->poor->money = -100'000'000;
	this->poor->quarters_in_debt = 1;
	this->CloseQuarter();
	this->CloseQuarter();
	// The offer to take over the poor company reaches a script only if the company asked is a
	// computer player.
	for (Company *c : Company::Iterate()) c->is_ai = true;
	for (int tick = 0; tick < MAX_COMPANIES; tick++) OnTick_Companies();
	this->Listen();
	_current_company = COMPANY_FIRST;
	DoCommandP(0, OneCompany{this->poor->index}, CMD_BUY_COMPANY);
	// Company 3 is the first without a script, so closing it takes none of the three listeners
	// away.
	CloseDownCompany(DoStartupNewCompany(true, CompanyID{SCRIPTS}));
	this->Listen();

	for (const auto &[type, audience] : EVENTS) EXPECT_TRUE(this->happened.contains(type)) << "event " << int{type};
}

} // namespace
