/**
 * How new companies get their colours and names. No two have the same colour, and no two presidents the same name.
 */
#pragma once

#include "gfx/colours_type.h"

struct Company;

/** A colour that nobody has, if possible unlike all others. */
Colours GenerateCompanyColour();
void GeneratePresidentName(Company *c);
/** Names a company that has built its first thing, and tells everybody. */
void GenerateCompanyName(Company *c);
