/**
 * What happens in the game reaches the scripts that it concerns, and each event tells what belongs to it.
 */
#include "command/script_event.h"

#include "company/company_base.h"
#include "support/company_world.h"
#include "support/script_line.h"
#include "vehicle/engine.h"

namespace {

// Sends events to the scripts of two companies and reads them back through the script's own event
// queue. Events wait in the order in which they were sent, until a script fetches them one at a
// time. A fetched event tells no more than its type until a script converts it to the class for
// that type, which then answers for the vehicle, station or company in it. A script has to exist
// before the event is sent, as the tests create theirs first.
class ScriptEvents : public CompanyAndRival {
protected:
	// Puts the mistake in the place of the answer when there is one, so a table can expect either
	// in the same column.
	std::string Run(ScriptLine &script, const std::string &line)
	{
		const ScriptOutcome outcome = script.Run(line);
		return outcome.mistake.empty() ? outcome.answer : outcome.mistake;
	}
};

TEST_F(ScriptEvents, ComeInTheirOrderToThoseWhomTheyConcern)
{
	ScriptLine mine(this->company->index);
	ScriptLine theirs(this->other->index);
	// The second argument is the company that is left out: the new company isn't told of itself.
	// The later broadcast about an industry leaves nobody out, and what is sent to
	// COMPANY_SPECTATOR reaches neither script.
	BroadcastScriptEvent({.type = AI_ET_COMPANY_NEW, .company = this->other->index}, this->other->index);
	SendScriptEvent(this->company->index, {.type = AI_ET_VEHICLE_LOST, .vehicle = 7});
	BroadcastScriptEvent({.type = AI_ET_INDUSTRY_OPEN, .industry = 3});
	SendScriptEvent(COMPANY_SPECTATOR, {.type = AI_ET_VEHICLE_LOST, .vehicle = 8});

	constexpr const char *READ = "local t = \"\"; while (AIEventController.IsEventWaiting())"
								 "t += AIEventController.GetNextEvent().GetEventType() + \" \"; return t";
	// These are the types in the order of sending: 7 for the new company, 13 for the lost vehicle,
	// 16 for the industry. The other company gets just the last.
	EXPECT_EQ(Run(mine, READ), "7 13 16 ");
	EXPECT_EQ(Run(theirs, READ), "16 ");
	// An empty queue gives null, not a mistake.
	EXPECT_EQ(Run(mine, "AIEventController.GetNextEvent()"), "null");

	// The company and its storage remain while the engine is gone. An event sent now would never
	// be fetched, so it must not be added to the queue.
	theirs.storage.engine = nullptr;
	SendScriptEvent(this->other->index, {.type = AI_ET_VEHICLE_LOST, .vehicle = 7});
	EXPECT_TRUE(theirs.storage.events.empty()) << "a dead script reads nothing";
}

TEST_F(ScriptEvents, TellWhatBelongsToThem)
{
	// Fields that a case doesn't name keep their defaults. The case that sets e to null before it
	// converts again shows that a converted event holds its own data and can be converted once
	// more. An event that a script makes itself is refused even with the right type number, since
	// the game never sent it.
	const struct {
		ScriptEvent event;
		const char *line; ///< with the event as `e`
		const char *expected;
	} cases[] = {
		{{.type = AI_ET_SUBSIDY_OFFER, .subsidy = 4}, "AIEventSubsidyOffer.Convert(e).GetSubsidyID()", "4"},
		{{.type = AI_ET_SUBSIDY_EXPIRED, .subsidy = 5}, "AIEventSubsidyExpired.Convert(e).GetSubsidyID()", "5"},
		{{.type = AI_ET_COMPANY_ASK_MERGER, .company = COMPANY_FIRST, .value = 900},
			"local m = AIEventCompanyAskMerger.Convert(e); return m.GetCompanyID() + \" \" + m.GetValue()", "0 900"},
		{{.type = AI_ET_COMPANY_MERGER, .company = COMPANY_FIRST, .new_company = static_cast<CompanyID>(2)},
			"local m = AIEventCompanyMerger.Convert(e); return m.GetOldCompanyID() + \" \" + m.GetNewCompanyID()",
			"0 2"},
		{{.type = AI_ET_VEHICLE_CRASHED, .vehicle = 9, .crash_site = 70, .crash_reason = CRASH_FLOODED},
			"local c = AIEventVehicleCrashed.Convert(e); return c.GetVehicleID() + \" \" + c.GetCrashSite() + \" \" + "
			"(c.GetCrashReason() == AIEventVehicleCrashed.CRASH_FLOODED)",
			"9 70 true"},
		{{.type = AI_ET_STATION_FIRST_VEHICLE, .vehicle = 9, .station = 3},
			"local f = AIEventStationFirstVehicle.Convert(e); return f.GetVehicleID() + \" \" + f.GetStationID()",
			"9 3"},
		{{.type = AI_ET_VEHICLE_LOST, .vehicle = 9},
			"local l = AIEventVehicleLost.Convert(e); e = null; return AIEventVehicleLost.Convert(l).GetVehicleID()",
			"9"},
		/* Only the game's own events have something to tell, and only of what has happened. */
		{{.type = AI_ET_VEHICLE_LOST, .vehicle = 9}, "AIEventIndustryOpen.Convert(e)", "the event is of another type"},
		{{.type = AI_ET_VEHICLE_LOST, .vehicle = 9}, "e.GetVehicleID()", "the index 'GetVehicleID' does not exist"},
		{{}, "AIEventVehicleLost.Convert(AIEvent(AIEvent.AI_ET_VEHICLE_LOST))",
			"parameter 1 is an object of the wrong class"},
		{{}, "AIEventVehicleLost(13).GetVehicleID()", "class method is non-static"},
	};
	for (const auto &[event, line, expected] : cases) {
		// A new script for each case starts with an empty queue, so the event sent next is the one
		// that GetNextEvent gives.
		ScriptLine script(this->company->index);
		SendScriptEvent(this->company->index, event);
		// Stored in a global slot, because a local would be gone when the tested line runs.
		Run(script, "e <- AIEventController.GetNextEvent(); return 0");
		EXPECT_EQ(Run(script, line), expected) << line;
	}
}

} // namespace
