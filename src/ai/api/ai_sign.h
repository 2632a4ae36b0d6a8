#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "ai/api/ai_error.h"
#include "company/sign.h"

/** Signs on the map. A script sees only those of its own company. */
class AISign : public AIObject {
public:
	static const ApiClass script_class;

	enum ErrorMessages : uint32_t {
		ERR_SIGN_BASE = AIError::ERR_CAT_SIGN << AIError::ERR_CAT_BIT_SIZE,
		ERR_SIGN_TOO_MANY_SIGNS, ///< there is no room for another sign on the map
	};

	/** Whether there is such a sign, and it belongs to the company. */
	static bool IsValidSign(SignID sign_id);
	/** Changes what a sign says. It needs a text of 30 bytes at most. */
	static bool SetName(SignID sign_id, const std::optional<std::string> &name);
	/** What a sign says; null when it isn't valid. */
	static std::optional<std::string> GetName(SignID sign_id);
	/** The tile where a sign stands; -1 when it isn't valid. */
	static TileIndex GetLocation(SignID sign_id);
	/** Puts up a sign with a text of 30 bytes at most. Gives back the new sign, or 65535. */
	static SignID BuildSign(TileIndex location, const std::optional<std::string> &text);
	/** Takes a sign away. */
	static bool RemoveSign(SignID sign_id);
};
