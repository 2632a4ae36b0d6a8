/** The colours of a company and its vehicles. */
#pragma once

#include "base/geometry_type.h"
#include "gfx/colours_type.h"
#include "gfx/sprite_type.h"
#include "grid/owner_type.h"

/** Lets the player choose them. */
void ShowCompanyLiveryWindow(CompanyID company);

/* Samples of a colour: a small bus, seen from two sides. */
constexpr SpriteID COLOUR_SAMPLE_SLANTED = 3097;
constexpr SpriteID COLOUR_SAMPLE_LEVEL = 3098;

Dimension GetColourSampleSize(SpriteID sample);
/** Draws a sample with its middle at a point. */
void DrawColourSample(SpriteID sample, Colours colour, int x, int y);
