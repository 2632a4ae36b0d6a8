/**
 * What the rest of the game asks of objects.
 */
#pragma once

#include "command/command_type.h"

struct Company;

/** Lets a company's headquarters grow with its rating; it never shrinks. */
void UpdateCompanyHQ(const Company *c, unsigned score);
/** Takes a company's headquarters away; moving costs a part of the company's value. */
CommandCost DestroyCompanyHQ(CompanyID owner, DoCommandFlag flags);
/** World generation: transmitters and lighthouses. */
void GenerateUnmovables();
