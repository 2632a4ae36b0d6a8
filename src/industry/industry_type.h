/**
 * Industries, their types and the looks of their tiles, by number.
 */
#pragma once

#include <cstddef>
#include <cstdint>

using IndustryID = uint16_t;

constexpr IndustryID INVALID_INDUSTRY = 0xFFFF;

/** A row of `_industry_specs`. */
using IndustryType = uint8_t;

constexpr size_t NUM_INDUSTRYTYPES = 64;
constexpr IndustryType NEW_INDUSTRYOFFSET = 37; ///< add-ons define the types from here on
constexpr IndustryType INVALID_INDUSTRYTYPE = 64;

/** Cargos that a type can take and make. */
constexpr unsigned INDUSTRY_NUM_INPUTS = 3;
constexpr unsigned INDUSTRY_NUM_OUTPUTS = 2;

/** A row of `_industry_tile_specs`. */
using IndustryGfx = uint16_t;

constexpr size_t NUM_INDUSTRYTILES = 512;
constexpr IndustryGfx NEW_INDUSTRYTILEOFFSET = 175; ///< add-ons define the tiles from here on
constexpr IndustryGfx INVALID_INDUSTRYTILE = 512;
constexpr IndustryGfx GFX_WATERTILE_SPECIALCHECK = 255; ///< in a layout: no building, but flat water that stays
