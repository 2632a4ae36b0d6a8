/** The pool of industries, and the tables of their types and tiles. */
#include "industry/industry.h"
#include "industry/industrytype.h"

#include "base/random_func.h"
#include "industry/industry_func.h"

IndustryPool _industry_pool("Industry");
std::array<uint16_t, NUM_INDUSTRYTYPES> _industry_counts;

IndustrySpec _industry_specs[NUM_INDUSTRYTYPES];
IndustryTileSpec _industry_tile_specs[NUM_INDUSTRYTILES];

bool _ignore_restrictions;
uint8_t _industry_sound_ctr;
TileIndex _industry_sound_tile;

void InitializeIndustries()
{
	_industry_pool.CleanPool();
	_industry_counts = {};
	_industry_sound_tile = 0;
}

Industry *Industry::GetRandom() { return RandomObject<Industry>(); }
