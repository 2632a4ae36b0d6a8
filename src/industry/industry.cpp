/**
 * The pool of industries, and what goes with an industry that ends.
 */
#include "industry/industry.h"

#include "base/random_func.h"
#include "cargo/cargopacket.h"
#include "cargo/subsidy.h"
#include "command/news.h"
#include "company/economy.h"
#include "industry/industry_func.h"
#include "industry/industrytype.h"
#include "map/animated_tile.h"
#include "map/clear_map.h"
#include "map/water.h"
#include "settings/game_settings.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "vehicle/disaster/disaster.h"
#include "viewport/viewport_func.h"
#include "window/window_func.h"

IndustryPool _industry_pool("Industry");
std::array<std::vector<IndustryID>, NUM_INDUSTRYTYPES> _industries_of_type;

bool _ignore_restrictions;
uint8_t _industry_sound_ctr;
TileIndex _industry_sound_tile;

void InitializeIndustries()
{
	_industry_pool.CleanPool();
	_industries_of_type = {};
	_industry_sound_tile = 0;
}

Industry *Industry::GetRandom() { return RandomObject<Industry>(); }

/** Land and water come back where it stood. */
static void ClearTilesOf(const Industry *i)
{
	for (TileIndex tile : i->location) {
		if (IsTileType(tile, MP_INDUSTRY) && GetIndustryIndex(tile) == i->index) {
			MakeWaterKeepingClass(tile, OWNER_NONE);
			DeleteAnimatedTile(tile);
			MarkTileDirtyByTile(tile);
		} else if (IsStationTypeTile(tile, STATION_OILRIG)) {
			DeleteOilRig(tile);
		}
	}
}

/**
 * Nobody tills its fields any more, not even those under snow. Any industry may have some: its type may have planted
 * them in the beginning alone, or have come with an add-on that is gone.
 */
static void AbandonFieldsOf(const Industry *i)
{
	constexpr unsigned REACH = 21; // of fields, beyond the farm's own tiles
	const unsigned x = TileX(i->location.tile);
	const unsigned y = TileY(i->location.tile);
	const TileIndex north = TileXY(x - std::min(x, REACH), y - std::min(y, REACH));
	TileArea around(north, i->location.w + 2 * REACH, i->location.h + 2 * REACH);
	around.ClampToMap();
	for (TileIndex tile : around) {
		const bool is_field = IsTileType(tile, MP_CLEAR) && GetRawClearGround(tile) == CLEAR_FIELDS;
		if (is_field && GetIndustryIndexOfField(tile) == i->index) SetIndustryIndexOfField(tile, INVALID_INDUSTRY);
	}
}

Industry::~Industry()
{
	if (_industry_pool.CleaningPool() || this->index == INVALID_INDUSTRY) return;

	ClearTilesOf(this);
	AbandonFieldsOf(this);

	ReleaseDisastersTargetingIndustry(this->index);
	std::erase(_industries_of_type[this->type], this->index);
	DeleteIndustryNews(this->index);
	DeleteWindowById(WCL_INDUSTRY_VIEW, this->index);
	DeleteSubsidyWith(ST_INDUSTRY, this->index);
	CargoPacket::InvalidateAllFrom(ST_INDUSTRY, this->index);
	UpdateIndustriesNear(this->location);
}

void Industry::PostDestructor(size_t) { InvalidateWindowData(WCL_INDUSTRY_DIRECTORY, 0); }

bool IndustrySpec::IsRawIndustry() const
{
	const bool from_the_land = (this->life_type & (INDUSTRYLIFE_EXTRACTIVE | INDUSTRYLIFE_ORGANIC)) != 0;
	return from_the_land && (this->behaviour & INDUSTRYBEH_CUT_TREES) == 0;
}

Money IndustrySpec::GetConstructionCost() const
{
	const bool has_own_price = _settings_game.construction.raw_industry_construction == 1 && this->IsRawIndustry();
	return _price[has_own_price ? BPR_INDUSTRY_RAW_BUILD : BPR_INDUSTRY_BUILD] * this->cost_multiplier >> 8;
}

Money IndustrySpec::GetRemovalCost() const { return _price[BPR_INDUSTRY_CLEAR] * this->removal_cost_multiplier >> 8; }
