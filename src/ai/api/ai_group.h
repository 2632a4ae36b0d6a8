#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "ai/api/ai_vehicle.h"

/**
 * Groups into which the company sorts its vehicles, and rules by which other engines take the place of theirs: that
 * happens when a vehicle comes to a depot.
 */
class AIGroup : public AIObject {
public:
	static const ApiClass script_class;

	static constexpr int32_t GROUP_ALL = ALL_GROUP;         ///< all vehicles of the company
	static constexpr int32_t GROUP_DEFAULT = DEFAULT_GROUP; ///< the vehicles that are in no group
	static constexpr int32_t GROUP_INVALID = INVALID_GROUP; ///< no group

	/** Whether there is such a group, and it belongs to the company. It is none of the constants. */
	static bool IsValidGroup(uint32_t group);
	/** Makes a group for vehicles of a type: one of the `VT_` constants of `AIVehicle`. Gives it back, or 65535. */
	static GroupID CreateGroup(int32_t vehicle_type);
	/** Takes a group away. Its vehicles stay, without a group. */
	static bool DeleteGroup(uint32_t group);
	/** The type of its vehicles: one of the `VT_` constants of `AIVehicle`. */
	static AIVehicle::VehicleType GetVehicleType(uint32_t group);
	/** Gives a group a name of 30 bytes at most, which no other group has. */
	static bool SetName(uint32_t group, const std::optional<std::string> &name);
	/** Its name; null when it isn't valid. */
	static std::optional<std::string> GetName(uint32_t group);
	/** Decides whether the rules for `GROUP_ALL` also hold for the vehicles of a group: not while it is protected. */
	static bool EnableAutoReplaceProtection(uint32_t group, bool enable);
	/** Whether a group is protected. */
	static bool GetAutoReplaceProtection(uint32_t group);
	/** How many vehicles of an engine are in a group, or in one of the constants; -1 when it isn't valid. */
	static int32_t GetNumEngines(uint32_t group, EngineID engine);
	/** Puts a vehicle into a group for its type, or with `GROUP_DEFAULT` into none. */
	static bool MoveVehicle(uint32_t group, VehicleID vehicle);
	/** Decides for all trains: whether one that has become longer by its new engines gives up wagons. */
	static bool EnableWagonRemoval(bool enable_removal);
	/** Whether that is so. */
	static bool HasWagonRemoval();
	/**
	 * From now on, vehicles with the old engine get the new one: those of a group, of none with `GROUP_DEFAULT`, or all
	 * with `GROUP_ALL`. The company must be able to buy the new engine, and it must suit.
	 */
	static bool SetAutoReplace(uint32_t group, EngineID engine_old, EngineID engine_new);
	/** What replaces an engine in a group, also by the rule for `GROUP_ALL`; 65535 for nothing. */
	static EngineID GetEngineReplacement(uint32_t group, EngineID engine);
	/** Ends what `SetAutoReplace` has begun. */
	static bool StopAutoReplace(uint32_t group, EngineID engine);
};
