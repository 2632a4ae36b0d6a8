/** The portraits of companies' managers. */
#pragma once

#include "company/company_type.h"
#include "gfx/colours_type.h"
#include "grid/owner_type.h"

struct Window;

/** Draws a portrait of 92 x 119 pixels. */
void DrawCompanyManagerFace(CompanyManagerFace face, Colours colour, int x, int y);
/** Lets the player put together another face; closes with the window that opened it. */
void ShowManagerFaceWindow(CompanyID company, Window *parent);
