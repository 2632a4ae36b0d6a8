/** Who owns what, and how companies show in texts and lists. */
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_type.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "gfx/gfx_func.h"
#include "gfx/palette.h"
#include "grid/tile_map.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "town/town_func.h"

namespace {

/** A text that names an owner, and its parameter. */
struct NameOfOwner {
	// Fills in only what differs from the defaults below: a town's property without any town, or a
	// number without a company, keeps the text for nobody.
	NameOfOwner(Owner owner, TileIndex tile)
	{
		const Town *t = owner == OWNER_TOWN ? ClosestTownFromTile(tile, NO_DISTANCE_LIMIT) : nullptr;
		if (t != nullptr) {
			this->text = TXT_COMMON_NAME_OF_TOWN;
			this->whose = t->index;
		} else if (Company::IsValidID(owner)) {
			this->text = TXT_COMMON_NAME_OF_COMPANY;
			this->whose = owner;
		}
	}

	StringID text = TXT_COMMON_OWNER_NOBODY;
	uint16_t whose = 0;
};

} // namespace

void GetNameOfOwner(Owner owner, TileIndex tile)
{
	const NameOfOwner name(owner, tile);
	// The text comes first and its own parameter follows, so that a message can nest the name; the
	// bare owner is added behind them.
	SetDParam(0, name.text);
	SetDParam(1, name.whose);
	SetDParam(2, owner);
}

CommandCost CheckOwnership(Owner owner, TileIndex tile)
{
	// Leaves before the name is looked up, which for a town's property means a search for the
	// nearest town.
	if (owner == _current_company) return CommandCost();
	const NameOfOwner name(owner, tile);
	return CommandCost(TXT_ERROR_OWNED_BY, {name.text, name.whose, owner});
}

CommandCost CheckTileOwnership(TileIndex tile)
{
	const Owner owner = GetTileOwner(tile);
	const bool read = _current_company == _local_company; // else the name of the nearest town isn't worth its search
	// An own tile succeeds through CheckOwnership at once. Otherwise only the local player's
	// refusal carries the name; for other companies it is the same error without parameters, so
	// whether the command fails doesn't depend on who is watching.
	return owner == _current_company || read ? CheckOwnership(owner, tile) : CommandCost(TXT_ERROR_OWNED_BY);
}

TextColour GetDrawStringCompanyColour(CompanyID company)
{
	constexpr int READABLE_SHADE = 4;
	// Validity is tested before the colour is looked up, so owners that are no company come out
	// white.
	const Colours colour = Company::IsValidID(company) ? _company_colours[company] : COLOUR_WHITE;
	return static_cast<TextColour>(TC_PALETTE_FLAG | _colour_gradient[colour][READABLE_SHADE]);
}

PaletteID GetCompanyPalette(Owner owner)
{
	// Only the range is tested, not whether the company exists, so a number below MAX_COMPANIES
	// gets a colour map even when no company has it; 0 means no recolouring.
	return owner < MAX_COMPANIES ? SPR_MAP_COMPANY + _company_colours[owner] : 0;
}

void DrawCompanyIcon(CompanyID company, int x, int y)
{
	DrawSprite(SPR_COMPANY_ICON, GetCompanyPalette(company), x, y);
}
