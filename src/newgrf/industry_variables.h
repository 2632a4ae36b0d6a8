/**
 * What add-ons can find out about industries, also about those that nobody has built yet.
 */
#pragma once

#include <optional>

#include "grid/tile_type.h"
#include "industry/industry.h"
#include "industry/industry_type.h"

struct GRFFile;

/** An industry that is only asked about: whether it could stand somewhere. */
struct PlannedIndustry : Industry {
	PlannedIndustry(TileIndex tile, IndustryType type, unsigned layout);
};

/** What a question is about. */
struct AskedIndustry {
	Industry *industry; ///< null for a type alone
	IndustryType type;
	TileIndex tile; ///< one of its tiles, or INVALID_TILE without an industry
	const GRFFile *file;

	AskedIndustry(Industry *industry, IndustryType type, TileIndex tile, const GRFFile *file);
	/** That of the industry, or the nearest one; null when there is none. */
	const Town *GetTown() const;
	/** How far the tile is from water; on water, from land. */
	unsigned GetDistanceFromCoast() const;

private:
	mutable std::optional<unsigned> distance_from_coast; ///< it takes thousands of tiles to find, so only once
};

/* Nothing when there is no such variable. */
std::optional<uint32_t> IndustryGetVariable(const AskedIndustry &asked, uint8_t variable, uint8_t parameter);
/** The same while a place is checked; `random_bits` belong to the attempt. */
std::optional<uint32_t> IndustryLocationGetVariable(
	const AskedIndustry &asked, uint32_t random_bits, uint8_t variable, uint8_t parameter);

/** The number that a file has for a tile of an industry; 0xFF00 and more for a built-in tile, or no such tile. */
uint32_t GetIndustryIDAtOffset(TileIndex tile, const Industry *industry, const GRFFile *file);
/** Bit 8 tells whether the tile belongs to the industry of that number. */
uint32_t GetNearbyIndustryTileInformation(
	uint8_t parameter, TileIndex tile, IndustryID industry, bool signed_offsets = true);

inline bool IsTileOfIndustry(TileIndex tile, const Industry *i)
{
	return IsTileType(tile, MP_INDUSTRY) && GetIndustryIndex(tile) == i->index;
}
