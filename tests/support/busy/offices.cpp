/** What companies do at their desks: headquarters, names, colours, loans and signs. */
#include <string>

#include "command/rename.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "grid/tile_map.h"
#include "support/busy/business.h"

// Headquarters and signs need a tile from a search, while names, colours and loans concern the
// company itself and are given with tile 0. Chance picks the details, except for loans, where the
// company's debt decides.
static bool BuildHeadquarters(Randomizer &dice)
{
	const TileIndex tile = FindTile(dice, [](TileIndex t) { return MayDo(CMD_BUILD_COMPANY_HQ, t); });
	return Do(CMD_BUILD_COMPANY_HQ, tile).Succeeded();
}

static bool ChangeName(Randomizer &dice)
{
	const std::string name = "Ada " + std::to_string(dice.Next(1000));
	return Do(CMD_RENAME_PRESIDENT, 0, NewName{.name = name}).Succeeded();
}

static bool PaintVehicles(Randomizer &dice)
{
	// Scheme 0 is left out: draws from 0 to LS_END - 2 become 1 to LS_END - 1.
	const auto scheme = static_cast<LiveryScheme>(1 + dice.Next(LS_END - 1));
	const auto colour = static_cast<uint8_t>(dice.Next(16));
	// First the colour, then the mark that the scheme is in use; when the colour is refused, the
	// mark is not set.
	return Do(CMD_SET_COMPANY_COLOUR, 0, LiveryChange{scheme, LP_COLOUR1, colour}).Succeeded() &&
		   Do(CMD_SET_COMPANY_COLOUR, 0, LiveryChange{scheme, LP_IN_USE, true}).Succeeded();
}

static bool ChangeLoan(Randomizer &)
{
	// Any loan at all means paying back; only a company with none borrows.
	const bool in_debt = Company::Get(_current_company)->loan != 0;
	const auto cmd = in_debt ? CMD_DECREASE_LOAN : CMD_INCREASE_LOAN;
	return Do(cmd, 0, LoanChange{LOAN_ALL}).Succeeded();
}

static bool PlaceSign(Randomizer &dice)
{
	const std::string text = "Line " + std::to_string(dice.Next(1000));
	return Do(CMD_PLACE_SIGN, FindTile(dice, IsValidTile), NewName{.name = text}).Succeeded();
}

static const Business _colours("colours", 3, PaintVehicles);
static const Business _headquarters("headquarters", 1, BuildHeadquarters);
static const Business _loans("loans", 1, ChangeLoan);
static const Business _names("names", 1, ChangeName);
static const Business _signs("signs", 3, PlaceSign);
