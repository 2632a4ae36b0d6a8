/**
 * All commands by name. Each knows what it takes: another record doesn't compile.
 */
#pragma once

#include "command/command_record.h"
#include "command/command_type.h"

/** Numbers travel over the network and never change. */
enum class CommandNumber : uint8_t {
#define COMMAND(name, procedure, record, flags) procedure,
#include "command/command_table.inc"
#undef COMMAND
	END,
};
constexpr uint32_t CMD_END = static_cast<uint32_t>(CommandNumber::END);

#define COMMAND(name, procedure, record, flags)                                                                        \
	constexpr Command<record> name{static_cast<uint32_t>(CommandNumber::procedure)};
#include "command/command_table.inc"
#undef COMMAND
