/** Who owns what, and how companies show in texts and lists. */
#include "catalogue/sprites.h"
#include "catalogue/texts.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "gfx/gfx_func.h"
#include "gfx/palette.h"
#include "grid/tile_map.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "town/town_func.h"

void GetNameOfOwner(Owner owner, TileIndex tile)
{
	SetDParam(2, owner);
	const Town *t = owner == OWNER_TOWN ? ClosestTownFromTile(tile, NO_DISTANCE_LIMIT) : nullptr;
	if (t != nullptr) {
		SetDParam(0, TXT_COMMON_NAME_OF_TOWN);
		SetDParam(1, t->index);
	} else if (Company::IsValidID(owner)) {
		SetDParam(0, TXT_COMMON_NAME_OF_COMPANY);
		SetDParam(1, owner);
	} else {
		SetDParam(0, TXT_COMMON_OWNER_NOBODY);
	}
}

bool CheckOwnership(Owner owner, TileIndex tile)
{
	if (owner == _current_company) return true;
	_error_message = TXT_ERROR_OWNED_BY;
	GetNameOfOwner(owner, tile);
	return false;
}

bool CheckTileOwnership(TileIndex tile)
{
	const Owner owner = GetTileOwner(tile);
	if (owner == _current_company) return true;
	_error_message = TXT_ERROR_OWNED_BY;
	if (_current_company == _local_company) GetNameOfOwner(owner, tile); // nobody else reads it
	return false;
}

TextColour GetDrawStringCompanyColour(CompanyID company)
{
	constexpr int READABLE_SHADE = 4;
	const Colours colour = Company::IsValidID(company) ? _company_colours[company] : COLOUR_WHITE;
	return static_cast<TextColour>(TC_PALETTE_FLAG | _colour_gradient[colour][READABLE_SHADE]);
}

PaletteID GetCompanyPalette(Owner owner)
{
	return owner < MAX_COMPANIES ? SPR_MAP_COMPANY + _company_colours[owner] : 0;
}

void DrawCompanyIcon(CompanyID company, int x, int y)
{
	DrawSprite(SPR_COMPANY_ICON, GetCompanyPalette(company), x, y);
}
