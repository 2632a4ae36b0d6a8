#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "ai/ai_object.h"
#include "ai/script_class.h"
#include "base/money.h"
#include "command/script_event.h"

/**
 * Something that has happened. Its type tells which class knows more:
 * `if (e.GetEventType() == AIEvent.AI_ET_VEHICLE_LOST) local vehicle = AIEventVehicleLost.Convert(e).GetVehicleID()`.
 */
class AIEvent : public AIObject {
public:
	static const ApiClass script_class;

	static constexpr int32_t AI_ET_INVALID = ::AI_ET_INVALID; ///< nothing has happened
	static constexpr int32_t AI_ET_TEST = ::AI_ET_TEST;       ///< doesn't happen

	/** An event of which the game knows nothing, and which has nothing to tell. */
	explicit AIEvent(int32_t type) : type(type) {}

	/** What has happened: one of the constants. */
	int32_t GetEventType();

private:
	const int32_t type;
};

/**
 * An event of the game, and what its class tells of it. What it names may have gone since.
 */
class AIGameEvent : public AIEvent {
public:
	static constexpr int32_t CRASH_TRAIN = ::CRASH_TRAIN;                         ///< two trains met
	static constexpr int32_t CRASH_RV_LEVEL_CROSSING = ::CRASH_RV_LEVEL_CROSSING; ///< a train met a road vehicle
	static constexpr int32_t CRASH_RV_UFO = ::CRASH_RV_UFO;               ///< something landed on a road vehicle
	static constexpr int32_t CRASH_PLANE_LANDING = ::CRASH_PLANE_LANDING; ///< an aircraft missed the runway
	static constexpr int32_t CRASH_AIRCRAFT_NO_AIRPORT = ::CRASH_AIRCRAFT_NO_AIRPORT; ///< it found no airport
	static constexpr int32_t CRASH_FLOODED = ::CRASH_FLOODED;                         ///< the sea came

	explicit AIGameEvent(const ScriptEvent &event) : AIEvent(event.type), event(event) {}

	/** The subsidy. */
	int32_t GetSubsidyID();
	/** The engine's name; null when there is no such engine any more. */
	std::optional<std::string> GetName();
	/** What it carries most of; 255 for nothing. */
	int32_t GetCargoType();
	/** How much it carries; -1 when a train's or road vehicle's engine carries nothing. */
	int32_t GetCapacity();
	/** Its top speed, in km/h or nearly so. */
	int32_t GetMaxSpeed();
	/** What it costs. */
	Money GetPrice();
	/** What it costs each year. */
	Money GetRunningCost();
	/** One of the `VT_` constants of `AIVehicle`. */
	int32_t GetVehicleType();
	/** Takes the engine. It fails when the offer has ended. */
	bool AcceptPreview();
	/** The company. */
	int32_t GetCompanyID();
	/** Its price. */
	int32_t GetValue();
	/** Buys the company. It fails when the offer has ended, or the money isn't there. */
	bool AcceptMerger();
	/** The company that was bought. */
	int32_t GetOldCompanyID();
	/** The company that has bought it. */
	int32_t GetNewCompanyID();
	/** The vehicle. */
	int32_t GetVehicleID();
	/** The tile where it happened. */
	TileIndex GetCrashSite();
	/** How it happened: one of the `CRASH_` constants. */
	int32_t GetCrashReason();
	/** The industry. */
	int32_t GetIndustryID();
	/** The engine. */
	int32_t GetEngineID();
	/** The station. */
	int32_t GetStationID();

	const ScriptEvent event;
};

/** What has happened, one event after the other. They wait until the script asks. */
class AIEventController : public AIObject {
public:
	static const ApiClass script_class;

	/** Whether there is an event that the script has not yet got. */
	static bool IsEventWaiting();
	/** The next event; null when none waits. */
	static std::unique_ptr<AIEvent> GetNextEvent();
};
