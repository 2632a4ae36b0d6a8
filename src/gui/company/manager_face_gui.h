/** The portraits of companies' managers. */
#pragma once

#include "company/company_type.h"
#include "gfx/colours_type.h"

/** Draws a portrait of 92 x 119 pixels. */
void DrawCompanyManagerFace(CompanyManagerFace face, Colours colour, int x, int y);
