#pragma once

#include <cstdint>
#include <string>

#include "ai/ai_object.h"
#include "ai/script_class.h"

/** The settings of the running game, by the names that the console knows, such as "difficulty.max_loan". */
class AIGameSettings : public AIObject {
public:
	static const ApiClass script_class;

	/** Whether there is such a setting, and it is a number. */
	static bool IsValid(const std::string &setting);
	/** The value of a setting, 0 or 1 for those that are on or off; -1 when it isn't valid. */
	static int32_t GetValue(const std::string &setting);
	/** Whether computer players may not have vehicles of a type: one of the `VT_` constants of `AIVehicle`. */
	static bool IsDisabledVehicleType(int32_t vehicle_type);
};
