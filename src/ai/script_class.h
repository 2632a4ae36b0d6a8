/**
 * The classes that scripts see, each of them one table.
 *
 *     constexpr ScriptMember MEMBERS[] = {
 *         CONSTRUCTOR(AISign),
 *         CONSTANT(AISign, ERR_SIGN_TOO_MANY_SIGNS),
 *         REFUSAL(TXT_ERROR_TOO_MANY_SIGNS, AISign::ERR_SIGN_TOO_MANY_SIGNS),
 *         METHOD(AISign, BuildSign),
 *     };
 *     const ApiClass AISign::script_class("AISign", MEMBERS);
 *
 * What a method takes and gives back follows from its C++ type, as `script_convert.h` tells.
 */
#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/strings_type.h"
#include "script/scrtypes.h"

class ScriptEngine;

/** A row of a class's table. */
struct ScriptMember {
	enum Kind : uint8_t { METHOD, INTEGER, BOOLEAN, REFUSAL };

	Kind kind;
	const char *name = nullptr;
	int32_t value = 0; ///< of a constant; the error code of a refusal
	StringID text = 0; ///< of a refusal
	ScrNativeFunction function = nullptr;
	/** What `this` and each parameter may be, as scr_setparamscheck has it; null: the method looks itself. */
	const char *type_mask = nullptr;

	template <class T>
	static constexpr ScriptMember Constant(const char *name, T value)
	{
		return {std::is_same_v<T, bool> ? BOOLEAN : INTEGER, name, static_cast<int32_t>(value)};
	}

	static constexpr ScriptMember Refusal(StringID text, int64_t error)
	{
		return {REFUSAL, nullptr, static_cast<int32_t>(error), text};
	}

	/** The same method with stricter types. */
	constexpr ScriptMember WithMask(const char *mask) const
	{
		ScriptMember result = *this;
		result.type_mask = mask;
		return result;
	}
};

struct ScriptClass {
	std::string_view name; ///< ends with a zero
	std::span<const ScriptMember> members;
	const ScriptClass *parent = nullptr; ///< lends its members
};

/** A class of the game; every script has all of them. */
struct ApiClass : ScriptClass {
	ApiClass(std::string_view name, std::span<const ScriptMember> members, const ScriptClass *parent = nullptr);
	ApiClass(const ApiClass &) = delete;
	ApiClass &operator=(const ApiClass &) = delete;

	/** By name, so that parents come before their children. */
	static const std::vector<const ApiClass *> &GetAll();
};

/** Gives a script the whole game: its classes, and some mathematics. */
void RegisterAPI(ScriptEngine &engine);

/** A constant. Those whose names begin with ERR_ are error codes, but for ERR_CAT_... and ERR_..._BASE. */
#define CONSTANT(T, constant) ScriptMember::Constant(#constant, T::constant)

/** The error code that a script gets when the game refuses something with this text. Of two codes the later counts. */
#define REFUSAL(text, code) ScriptMember::Refusal(text, code)
