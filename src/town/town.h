/**
 * Towns: where they are, how they grow, and what they think of each company.
 *
 * Invariants: a town's population is the sum over its completed houses; its zones follow from the number of its houses.
 */
#pragma once

#include <algorithm>
#include <array>
#include <iterator>
#include <string>

#include "base/pool.h"
#include "base/strings_type.h"
#include "cargo/subsidy_type.h"
#include "grid/owner_type.h"
#include "grid/tile_type.h"
#include "town/town_map.h"
#include "viewport/viewport_sign.h"

struct Town;
using TownPool = Pool<Town, TownID, 64, 64000>;
extern TownPool _town_pool;

constexpr size_t MAX_LENGTH_TOWN_NAME_BYTES = 31; ///< with the ending zero

/** Zones from the edge of a town to its centre. */
constexpr unsigned NUM_HOUSE_ZONES = 5;

constexpr int RATING_MINIMUM = -1000;
constexpr int RATING_MAXIMUM = 1000;
constexpr int RATING_INITIAL = 500;
constexpr int RATING_FOR_BRIBE = 800; ///< a town with a better opinion takes no money
/** The best rating of each step but the last. */
constexpr int RATING_STEPS[] = {-400, -200, 0, 200, 400, 600, 800};

/** Players and scripts hear of a rating by its step, of which 0 is the worst and 7 the best. */
constexpr unsigned GetRatingStep(int rating)
{
	return static_cast<unsigned>(std::ranges::lower_bound(RATING_STEPS, rating) - std::begin(RATING_STEPS));
}

enum TownFlags : uint8_t {
	TOWN_FLAGS_NONE = 0,
	TOWN_IS_GROWING = 1,
	TOWN_HAS_CHURCH = 2,
	TOWN_HAS_STADIUM = 4,
};
DECLARE_ENUM_AS_BIT_SET(TownFlags)

struct Town : TownPool::PoolItem<&_town_pool> {
	TileIndex centre_tile = INVALID_TILE;
	uint32_t house_count = 0; ///< cache: buildings, finished or not, as the next one
	uint32_t population = 0;

	uint32_t name_grfid = 0; ///< add-on that generates the name; 0 for a built-in generator
	uint16_t name_style = 0; ///< the generator's text, or the add-on's style
	uint32_t name_seed = 0;  ///< what the generator makes the name of
	std::string custom_name; ///< given by a player; empty for the generated one
	ViewportSign label;

	TownFlags flags = TOWN_FLAGS_NONE;
	CompanyMask statue_companies = 0;               ///< who has a statue here
	CompanyMask rated_companies = 0;                ///< who has done something here
	std::array<int8_t, MAX_COMPANIES> ban_months{}; ///< after a bribe that was found out
	CompanyID exclusive_company = INVALID_COMPANY;  ///< the only one whose stations are served
	uint8_t exclusive_months = 0;
	std::array<int16_t, MAX_COMPANIES> ratings;

	/* What houses produce, and stations take. */
	uint32_t pass_produced_last_month = 0;
	uint32_t mail_produced_last_month = 0;
	uint32_t pass_produced = 0; ///< this month
	uint32_t mail_produced = 0;
	uint32_t pass_moved_last_month = 0;
	uint32_t mail_moved_last_month = 0;
	uint32_t pass_moved = 0;
	uint32_t mail_moved = 0;
	uint8_t pass_moved_share = 0; ///< last month, in 256ths
	uint8_t mail_moved_share = 0;
	uint16_t food_received_last_month = 0;
	uint16_t water_received_last_month = 0;
	uint16_t food_received = 0; ///< this month
	uint16_t water_received = 0;

	uint16_t rebuild_countdown = 0; ///< houses that are looked at until one is replaced
	uint16_t growth_countdown = 0;  ///< town ticks until it grows
	int16_t growth_interval = 0;
	uint8_t funding_months = 0;    ///< somebody pays for new buildings
	uint8_t road_works_months = 0; ///< somebody has its roads dug up

	bool is_city = false; ///< grows twice as fast
	TownLayout road_layout = TL_ORIGINAL;

	std::array<uint32_t, NUM_HOUSE_ZONES> zone_radius_sq{}; ///< cache
	/* Caches of add-on houses. */
	std::array<uint16_t, NUM_HOUSES> house_type_counts{};
	std::array<uint16_t, HOUSE_CLASS_MAX> house_class_counts{};

	uint16_t noise_reached = 0;                   ///< cache: by airports
	SubsidyRole subsidy_role = SUBSIDY_ROLE_NONE; ///< cache

	explicit Town(TileIndex tile = INVALID_TILE);
	/** Houses, roads and industries go with it. */
	~Town();

	bool IsGrowing() const { return (this->flags & TOWN_IS_GROWING) != 0; }
	/** The airport noise that it accepts. */
	uint16_t MaxTownNoise() const;
	/** Stores a layout; a random one is chosen by the place. */
	void InitializeLayout(TownLayout layout);
	void UpdateVirtCoord();

	/** The town of a house, a statue, or a road that a town owns; other roads may have none. */
	static Town *GetByTile(TileIndex tile) { return Town::Get(GetTownIndex(tile)); }
	/** Null when there is no town; else draws one number. */
	static Town *GetRandom();
	static void PostDestructor(size_t index);
};
