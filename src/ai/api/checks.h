/**
 * What actions check before they give a command. What isn't met becomes the script's last error:
 *
 *     if (!Require(IsValidSign(sign_id)) || !RequireName(name)) return false;
 */
#pragma once

#include <optional>
#include <string>

#include "ai/api/ai_error.h"

/** Whether something is so. */
bool Require(bool met, uint32_t error = AIError::ERR_PRECONDITION_FAILED);
/** Whether a text may become a name: neither null nor empty, and no longer than names can be. */
bool RequireName(const std::optional<std::string> &name);
