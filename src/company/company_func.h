/**
 * What the rest of the game asks of companies: to pay, to own, to come and to go.
 */
#pragma once

#include "command/command_type.h"
#include "gfx/sprite_type.h"
#include "grid/owner_type.h"

struct Company;
enum TextColour : uint16_t;

void InitializeCompanies();
void StartupCompanies();
void OnTick_Companies();
void CompaniesMonthlyLoop();
void CompaniesYearlyLoop();

/** Founds a company with the lowest free number, or the given one; null when there is no room. */
Company *DoStartupNewCompany(bool is_ai, CompanyID company = INVALID_COMPANY);
/** Ends a company: everything it owned goes, and everybody hears of it. */
void CloseDownCompany(Company *c);
/** Makes a company the one that this player plays. */
void SetLocalCompany(CompanyID new_company);
/** All vehicles in the company's colour. */
void ResetCompanyLivery(Company *c);

/** Whether the acting company can pay. */
CommandCost CheckCompanyHasMoney(const CommandCost &cost);
/** Books a result for the acting company, if it is one. */
void SubtractMoneyFromCompany(const CommandCost &cost);
/** Books a cost that is given in 1/256 units. */
void SubtractMoneyFromCompanyFract(CompanyID company, const CommandCost &cost);
/** The company's money or loan changed: its windows show it. */
void InvalidateCompanyWindows(const Company *company);

/** Whether the acting company owns something; the refusal tells who does. */
CommandCost CheckOwnership(Owner owner, TileIndex tile = 0);
CommandCost CheckTileOwnership(TileIndex tile);
/** Sets text parameters 0 to 2 to the owner's name; for a town's property the nearest town to the tile. */
void GetNameOfOwner(Owner owner, TileIndex tile);

/** Hands everything of a company to another one; with INVALID_OWNER it is removed. */
void ChangeOwnershipOfCompanyItems(Owner old_owner, Owner new_owner);
/** Whether both companies' vehicles together stay within the limits. */
bool MayCompanyTakeOver(CompanyID buyer, CompanyID target);
/** How many of a company's four shares somebody has; INVALID_COMPANY counts those that nobody bought. */
unsigned GetAmountOwnedBy(const Company *c, Owner owner);

TextColour GetDrawStringCompanyColour(CompanyID company);
/** The colour map for what a company owns; none for other owners. */
PaletteID GetCompanyPalette(Owner owner);
void DrawCompanyIcon(CompanyID company, int x, int y);
