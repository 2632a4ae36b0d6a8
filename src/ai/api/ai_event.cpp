/*
 * Keeps a queue of events for each company's script and turns them into objects that the script
 * can ask. SendScriptEvent puts an event at the end of one company's queue, and GetNextEvent takes
 * the oldest out as an AIGameEvent, which it returns as a plain AIEvent that tells only its type.
 * The script then passes it to Convert of the class for that type, which wraps the same data with
 * the methods that fit. One C++ class stands behind those script classes, whose tables all come
 * from event_table.inc.
 */
#include "ai/api/ai_event.h"

#include "ai/ai_storage.h"
#include "ai/api/ai_engine.h"
#include "ai/script_convert.h"
#include "command/commands.h"
#include "company/company_commands.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle_cmd.h"

namespace {

constexpr ScriptMember ANY_EVENT[] = {
	CONSTRUCTOR(AIEvent, int32_t),
	CONSTANT(AIEvent, AI_ET_INVALID),
	CONSTANT(AIEvent, AI_ET_TEST),
#define EVENT(type, ...) ScriptMember::Constant(#type, type),
#include "ai/api/event_table.inc"
#undef EVENT
	METHOD(AIEvent, GetEventType),
};

constexpr ScriptMember CONTROLLER[] = {
	CONSTRUCTOR(AIEventController),
	METHOD(AIEventController, IsEventWaiting),
	METHOD(AIEventController, GetNextEvent),
};

/** By type, from AI_ET_SUBSIDY_OFFER on. */
extern const ApiClass EVENT_CLASSES[];

/** Gives the script the same event as an instance of the class that belongs to a type. */
template <ScriptEventType TYPE>
int32_t Convert(ScrVM *v)
{
	try {
		const AIGameEvent &game_event = ScrConvert::Parameter<AIGameEvent &>::Get(v, 2);
		if (game_event.event.type != TYPE) throw ScriptError{"the event is of another type"};
		// The new object has its own copy of the event, so it doesn't depend on the one that was
		// passed in.
		return ScrConvert::PushObject(
			v, EVENT_CLASSES[TYPE - AI_ET_SUBSIDY_OFFER], std::make_unique<AIGameEvent>(game_event.event));
	} catch (const ScriptError &error) {
		return ScrConvert::Fail(v, error);
	}
}

#define TELLS(method) METHOD(AIGameEvent, method)
#define REASON(reason) CONSTANT(AIGameEvent, reason)
// Each row of the table becomes a member list that starts with Convert for its own type, followed
// by the row's other entries.
#define EVENT(type, name, ...)                                                                                         \
	constexpr ScriptMember name[] = {ScrConvert::Row("Convert", Convert<type>, ".x"), __VA_ARGS__};
#include "ai/api/event_table.inc"
#undef EVENT

// Convert picks a class by the distance of its type from AI_ET_SUBSIDY_OFFER: 0 for that type, 1
// for the next. So the rows must stand in the order of the type numbers, without gaps.
const ApiClass EVENT_CLASSES[] = {
#define EVENT(type, name, ...) {#name, name, &AIEvent::script_class},
#include "ai/api/event_table.inc"
#undef EVENT
};

} // namespace

const ApiClass AIEvent::script_class("AIEvent", ANY_EVENT);
const ApiClass AIEventController::script_class("AIEventController", CONTROLLER);

/* ---- The queue ---- */

void SendScriptEvent(CompanyID company, const ScriptEvent &event)
{
	AIStorage *storage = AIStorage::Find(company);
	// For a company without storage or an engine the event is dropped, not kept for later.
	if (storage != nullptr && storage->engine != nullptr) storage->events.push_back(event);
}

void BroadcastScriptEvent(const ScriptEvent &event, CompanyID skip_company)
{
	for (CompanyID company = COMPANY_FIRST; company < MAX_COMPANIES; ++company) {
		if (company != skip_company) SendScriptEvent(company, event);
	}
}

bool AIEventController::IsEventWaiting() { return !GetStorage().events.empty(); }

std::unique_ptr<AIEvent> AIEventController::GetNextEvent()
{
	if (!IsEventWaiting()) return nullptr;
	// The copy must be made before pop_front, which destroys the element that front refers to.
	auto event = std::make_unique<AIGameEvent>(GetStorage().events.front());
	GetStorage().events.pop_front();
	return event;
}

/* ---- What events tell ---- */

int32_t AIEvent::GetEventType() { return this->type; }

int32_t AIGameEvent::GetSubsidyID() { return this->event.subsidy; }
int32_t AIGameEvent::GetCompanyID() { return this->event.company; }
// Reads the same field as GetCompanyID: in a merger, company is the one that was bought and
// new_company its buyer.
int32_t AIGameEvent::GetOldCompanyID() { return this->event.company; }
int32_t AIGameEvent::GetNewCompanyID() { return this->event.new_company; }
int32_t AIGameEvent::GetValue() { return this->event.value; }
int32_t AIGameEvent::GetVehicleID() { return this->event.vehicle; }
TileIndex AIGameEvent::GetCrashSite() { return this->event.crash_site; }
int32_t AIGameEvent::GetCrashReason() { return this->event.crash_reason; }
int32_t AIGameEvent::GetIndustryID() { return this->event.industry; }
int32_t AIGameEvent::GetEngineID() { return this->event.engine; }
int32_t AIGameEvent::GetStationID() { return this->event.station; }

bool AIGameEvent::AcceptMerger() { return DoCommand(0, OneCompany{this->event.company}, CMD_BUY_COMPANY); }

/* ---- A new engine ---- */

bool AIGameEvent::AcceptPreview() { return DoCommand(0, EngineToTry{this->event.engine}, CMD_WANT_ENGINE_PREVIEW); }

std::optional<std::string> AIGameEvent::GetName()
{
	// The event holds only the engine's number, so each of these getters looks it up anew and must
	// expect that it has gone.
	const Engine *e = Engine::GetIfValid(this->event.engine);
	return e != nullptr ? std::optional(GetNameOfEngine(e)) : std::nullopt;
}

int32_t AIGameEvent::GetCargoType()
{
	const Engine *e = Engine::GetIfValid(this->event.engine);
	return e != nullptr ? GetMainCargo(e) : INVALID_CARGO;
}

int32_t AIGameEvent::GetCapacity()
{
	const Engine *e = Engine::GetIfValid(this->event.engine);
	return e != nullptr ? GetUsualCapacity(e) : -1;
}

int32_t AIGameEvent::GetMaxSpeed()
{
	const Engine *e = Engine::GetIfValid(this->event.engine);
	return e != nullptr ? GetTopSpeed(e) : -1;
}

Money AIGameEvent::GetPrice()
{
	const Engine *e = Engine::GetIfValid(this->event.engine);
	// The price as it is when the script asks, not when the event was sent.
	return e != nullptr ? e->GetCost() : Money(-1);
}

Money AIGameEvent::GetRunningCost()
{
	const Engine *e = Engine::GetIfValid(this->event.engine);
	return e != nullptr ? e->GetRunningCost() : Money(-1);
}

int32_t AIGameEvent::GetVehicleType()
{
	const Engine *e = Engine::GetIfValid(this->event.engine);
	return e != nullptr ? e->type : VEH_INVALID;
}
