/**
 * Between scripts and the game: how a script's call becomes the call of a C++ function, and its answer a script's
 * value.
 *
 * | C++ type                                      | a script gives or gets                                            |
 * |-----------------------------------------------|-------------------------------------------------------------------|
 * | integers, enumerations                        | an integer; smaller types get its lower bits                      |
 * | `bool`                                        | a boolean                                                         |
 * | `std::string`                                 | gives any value, which becomes a text; gets a text                |
 * | `std::optional<std::string>`                  | the same, but null is nothing                                     |
 * | `std::vector<int32_t>`                        | gives an array of numbers                                         |
 * | `T &`, where T is an AIObject                 | gives an object of that class or of one derived from it           |
 * | `std::unique_ptr<T>`                          | gets a new object, or null                                        |
 * | `Money`                                       | gets an integer, clamped to 32 bits                               |
 *
 * Texts have passed `str_validate`. A method that wants to see the script's values themselves is a member function that
 * takes a `ScrVM *` and returns as a native function does. Any method may throw a ScriptError.
 */
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

#include "ai/ai_object.h"
#include "ai/script_class.h"
#include "base/money.h"
#include "base/string_func.h"
#include "script/scrapi.h"

/** The script has made a mistake, which it may catch. */
struct ScriptError {
	std::string text;
};

namespace ScrConvert {

/* Parameters: the value at `idx` of the stack. Those that can't be what is wanted throw. */
int32_t GetInteger(ScrVM *v, int32_t idx);
bool GetBool(ScrVM *v, int32_t idx);
std::string GetText(ScrVM *v, int32_t idx, StringValidation settings = SVS_NONE);
std::vector<int32_t> GetArray(ScrVM *v, int32_t idx);
/** The game's side of an instance; null when it has none. */
AIObject *GetObject(ScrVM *v, int32_t idx);
[[noreturn]] void ThrowWrongClass(ScrVM *v, int32_t idx);

/* Answers; each returns what a native function returns. */
int32_t PushInteger(ScrVM *v, int32_t value);
int32_t PushBool(ScrVM *v, bool value);
int32_t PushMoney(ScrVM *v, Money value);
int32_t PushText(ScrVM *v, const std::string &text);
int32_t PushNull(ScrVM *v);
int32_t PushObject(ScrVM *v, const ScriptClass &script_class, std::unique_ptr<AIObject> object);

/** Gives an instance the game's side; it lets go of it when the script has dropped the instance. */
void Attach(ScrVM *v, int32_t idx, std::unique_ptr<AIObject> object);
int32_t DefScrDestructorCallback(void *object, int32_t size);

int32_t Fail(ScrVM *v, const ScriptError &error);

template <class T>
concept Object = std::is_base_of_v<AIObject, std::remove_const_t<T>>;

/** A parameter of type P, by the stack index of the script's value. */
template <class P>
struct Parameter;

template <class P>
requires(std::is_integral_v<P> || std::is_enum_v<P>) struct Parameter<P> {
	static_assert(
		!std::is_enum_v<P> || sizeof(P) == 4, "the number has to be checked before it is cut: take an int32_t");
	static constexpr char LETTER = 'i';
	static P Get(ScrVM *v, int32_t idx) { return static_cast<P>(GetInteger(v, idx)); }
};

template <>
struct Parameter<bool> {
	static constexpr char LETTER = 'b';
	static bool Get(ScrVM *v, int32_t idx) { return GetBool(v, idx); }
};

template <>
struct Parameter<std::string> {
	static constexpr char LETTER = '.';
	static std::string Get(ScrVM *v, int32_t idx) { return GetText(v, idx); }
};

template <>
struct Parameter<std::optional<std::string>> {
	static constexpr char LETTER = '.';
	static std::optional<std::string> Get(ScrVM *v, int32_t idx)
	{
		if (scr_gettype(v, idx) == SCRT_NULL) return std::nullopt;
		return GetText(v, idx);
	}
};

template <>
struct Parameter<std::vector<int32_t>> {
	static constexpr char LETTER = 'a';
	static std::vector<int32_t> Get(ScrVM *v, int32_t idx) { return GetArray(v, idx); }
};

template <Object T>
struct Parameter<T &> {
	static constexpr char LETTER = 'x';
	static T &Get(ScrVM *v, int32_t idx)
	{
		T *object = dynamic_cast<T *>(GetObject(v, idx));
		if (object == nullptr) ThrowWrongClass(v, idx);
		return *object;
	}
};

/** What a parameter is declared as, without the const & that saves a copy. */
template <class P>
using Plain = std::conditional_t<Object<std::remove_reference_t<P>>, P, std::remove_cvref_t<P>>;

template <class R>
int32_t Answer(ScrVM *v, R &&answer)
{
	using T = std::remove_cvref_t<R>;
	if constexpr (std::is_same_v<T, bool>) {
		return PushBool(v, answer);
	} else if constexpr (std::is_same_v<T, Money>) {
		return PushMoney(v, answer);
	} else if constexpr (std::is_same_v<T, std::string>) {
		return PushText(v, answer);
	} else if constexpr (std::is_same_v<T, std::optional<std::string>>) {
		return answer ? PushText(v, *answer) : PushNull(v);
	} else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>) {
		return PushInteger(v, static_cast<int32_t>(answer));
	} else {
		return answer == nullptr ? PushNull(v) : PushObject(v, T::element_type::script_class, std::move(answer));
	}
}

/** Calls a function with the script's arguments, from the first one on. */
template <class... P, class Function>
int32_t Call(ScrVM *v, const Function &function)
{
	const auto call = [&]<int32_t... I>(std::integer_sequence<int32_t, I...>)
	{
		/* Braces read the arguments in their order. */
		std::tuple<Plain<P>...> arguments{Parameter<Plain<P>>::Get(v, I + 2)...};
		if constexpr (std::is_void_v<std::invoke_result_t<Function, P...>>) {
			function(std::forward<P>(std::get<I>(arguments))...);
			return 0;
		} else {
			return Answer(v, function(std::forward<P>(std::get<I>(arguments))...));
		}
	};
	try {
		return call(std::make_integer_sequence<int32_t, sizeof...(P)>());
	} catch (const ScriptError &error) {
		return Fail(v, error);
	}
}

template <auto method, class... P>
int32_t DefScrStaticCallback(ScrVM *v)
{
	return Call<P...>(v, method);
}

template <auto method, class T, class... P>
int32_t DefScrNonStaticCallback(ScrVM *v)
{
	return Call<P...>(v, [v](P... arguments) -> decltype(auto) {
		return (Parameter<T &>::Get(v, 1).*method)(std::forward<P>(arguments)...);
	});
}

template <auto method, class T>
int32_t DefScrAdvancedNonStaticCallback(ScrVM *v)
{
	try {
		return (Parameter<T &>::Get(v, 1).*method)(v);
	} catch (const ScriptError &error) {
		return Fail(v, error);
	}
}

template <class T, class... P>
int32_t DefScrConstructorCallback(ScrVM *v)
{
	return Call<P...>(v, [v](P... arguments) { Attach(v, 1, std::make_unique<T>(std::forward<P>(arguments)...)); });
}

/** Constructs a list and lets a function fill it. */
template <auto fill, class List, class... P>
int32_t FilledListCallback(ScrVM *v)
{
	return Call<P...>(v, [v](P... arguments) {
		auto list = std::make_unique<List>();
		fill(*list, std::forward<P>(arguments)...);
		Attach(v, 1, std::move(list));
	});
}

template <char THIS, class... P>
inline constexpr char TYPE_MASK[] = {THIS, Parameter<Plain<P>>::LETTER..., '\0'};

constexpr ScriptMember Row(const char *name, ScrNativeFunction function, const char *type_mask)
{
	return {ScriptMember::METHOD, name, 0, 0, function, type_mask};
}

template <auto method, class R, class... P>
constexpr ScriptMember Method(const char *name, R (*)(P...))
{
	return Row(name, DefScrStaticCallback<method, P...>, TYPE_MASK<'.', P...>);
}

template <auto method, class T, class R, class... P>
constexpr ScriptMember Method(const char *name, R (T::*)(P...))
{
	return Row(name, DefScrNonStaticCallback<method, T, P...>, TYPE_MASK<'x', P...>);
}

template <auto method, class T, class R, class... P>
constexpr ScriptMember Method(const char *name, R (T::*)(P...) const)
{
	return Row(name, DefScrNonStaticCallback<method, T, P...>, TYPE_MASK<'x', P...>);
}

template <auto method, class T>
constexpr ScriptMember Method(const char *name, int32_t (T::*)(ScrVM *))
{
	return Row(name, DefScrAdvancedNonStaticCallback<method, T>, nullptr);
}

template <class T, class... P>
constexpr ScriptMember Constructor()
{
	return Row("constructor", DefScrConstructorCallback<T, P...>, TYPE_MASK<'x', P...>);
}

template <auto fill, class List, class... P>
constexpr ScriptMember Filled(void (*)(List &, P...))
{
	return Row("constructor", FilledListCallback<fill, List, P...>, TYPE_MASK<'x', P...>);
}

template <auto fill>
inline constexpr ScriptMember FILLED_LIST_MEMBERS[] = {Filled<fill>(fill)};

} // namespace ScrConvert

/** A method, static or not, or the engine's operators: `_get`, `_set`, `_nexti` and so on. */
#define METHOD(T, method) ScrConvert::Method<&T::method>(#method, &T::method)

/** What makes an object when a script calls the class; behind the class stand the types of its arguments. */
#define CONSTRUCTOR(...) ScrConvert::Constructor<__VA_ARGS__>()

/**
 * A whole class: a list that fills itself when it is made. `fill` is a function of the class's name:
 *
 *     void AIVehicleList_Station(AIAbstractList &list, StationID station);
 */
#define FILLED_LIST(List, fill) ApiClass(#fill, ScrConvert::FILLED_LIST_MEMBERS<fill>, &List::script_class)
