/*
 * Asks a function about each cargo in turn and joins the non-empty answers into one text, which is
 * then drawn behind a prefix for a set of cargos.
 */
#include "gui/map/cargo_list.h"

#include "base/bitmath_func.h"
#include "cargo/cargotype.h"
#include "catalogue/texts/common.h"
#include "gfx/gfx_func.h"
#include "text/strings_func.h"

std::string ListCargos(FunctionRef<std::string(CargoID)> tell)
{
	std::string list;
	for (CargoID cargo = 0; cargo < NUM_CARGO; cargo++) {
		const std::string text = tell(cargo);
		// The comma waits until a second text really comes, so cargos with an empty answer leave
		// no stray separators.
		if (!list.empty() && !text.empty()) list += ", ";
		list += text;
	}
	return list;
}

std::string ListCargos(CargoTypes cargos)
{
	return ListCargos([cargos](CargoID cargo) {
		std::string name;
		if (HasBit(cargos, cargo)) InlineString(name, CargoSpec::Get(cargo)->name);
		return name;
	});
}

int DrawCargoListText(CargoTypes cargos, const Rect &r, StringID prefix)
{
	std::string list = ListCargos(cargos);
	if (list.empty()) InlineString(list, TXT_COMMON_NOTHING);
	SetDParamComposed(0, std::move(list));
	return DrawStringMultiLine(r.left, r.right, r.top, r.bottom, prefix);
}
