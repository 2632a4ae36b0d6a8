/*
 * Keeps one list of the classes that scripts see, sorted by name, and hands it to a script's
 * engine. An ApiClass enters itself when it is constructed, so RegisterAPI finds only those that
 * exist by then.
 */
#include "ai/script_class.h"

#include <algorithm>

#include "ai/script_engine.h"
#include "script/scrapi.h"
#include "script/scrstdmath.h"

namespace {

std::vector<const ApiClass *> &Classes()
{
	// Made on first use, because static ApiClass objects elsewhere may be constructed before the
	// globals here.
	static std::vector<const ApiClass *> classes;
	return classes;
}

/** Pushes the smaller or the larger of two integers. */
template <bool SMALLER>
int32_t Choose(ScrVM *v)
{
	int32_t first = 0, second = 0;
	scr_getinteger(v, 2, &first);
	scr_getinteger(v, 3, &second);
	scr_pushinteger(v, SMALLER ? std::min(first, second) : std::max(first, second));
	return 1;
}

} // namespace

ApiClass::ApiClass(std::string_view name, std::span<const ScriptMember> members, const ScriptClass *parent)
	: ScriptClass{name, members, parent}
{
	std::vector<const ApiClass *> &classes = Classes();
	const auto next = std::find_if(classes.begin(), classes.end(), [&](const ApiClass *c) { return c->name > name; });
	// The list keeps the bare address, so the object has to outlive every use of the list.
	classes.insert(next, this);
}

const std::vector<const ApiClass *> &ApiClass::GetAll() { return Classes(); }

void RegisterAPI(ScriptEngine &engine)
{
	engine.AddMethod("min", Choose<true>, ".ii");
	engine.AddMethod("max", Choose<false>, ".ii");
	scr_pushroottable(engine.GetVM());
	scrstd_register_mathlib(engine.GetVM());
	scr_poptop(engine.GetVM());
	for (const ApiClass *api_class : ApiClass::GetAll()) engine.AddClass(*api_class);
}
