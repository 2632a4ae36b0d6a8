/**
 * Companies: their money, their history, and what they may build.
 *
 * Invariant: a company's number is its place among the owners; `_company_colours` agrees with its colour.
 */
#pragma once

#include <array>
#include <string>
#include <vector>

#include "base/date_type.h"
#include "base/money.h"
#include "base/pool.h"
#include "base/strings_type.h"
#include "cargo/cargo_type.h"
#include "command/command_type.h"
#include "company/company_type.h"
#include "grid/owner_type.h"
#include "grid/tile_type.h"
#include "rail/rail_type.h"
#include "road/road_type.h"
#include "settings/company_settings.h"

struct Company;
struct EngineRenew;

using CompanyPool = Pool<Company, CompanyID, 1, MAX_COMPANIES>;
extern CompanyPool _company_pool;

constexpr size_t MAX_LENGTH_COMPANY_NAME_BYTES = 31; ///< with the ending zero, as the next one
constexpr size_t MAX_LENGTH_PRESIDENT_NAME_BYTES = 31;

constexpr unsigned NUM_SHARES = 4;
constexpr unsigned MAX_HISTORY_QUARTERS = 24;
constexpr unsigned NUM_EXPENSE_YEARS = 3;
constexpr int POINTS_PER_TITLE = 64; ///< of the rating

/** `Company::offered_to` when everybody was asked, or nobody shall be. */
constexpr CompanyMask OFFERED_TO_ALL = 0xFFFF;

/** What a company did in a quarter of a year. */
struct EconomyQuarter {
	Money income = 0;
	Money expenses = 0; ///< negative
	int32_t delivered_cargo = 0;
	int32_t performance = 0; ///< rating, 0 to 1000
	Money company_value = 0;
};

struct Company : CompanyPool::PoolItem<&_company_pool> {
	uint32_t name_seed = 0;
	StringID name_id = 0;    ///< with the seed: the name that the game made up
	std::string custom_name; ///< given by a player; empty for the other one
	StringID president_name_id = 0;
	uint32_t president_name_seed = 0;
	std::string custom_president_name;
	CompanyManagerFace manager_face = 0;

	Money money = 0;
	uint8_t money_fraction = 0; ///< 1/256 parts of running costs that are not booked yet
	Money loan = 0;

	Colours colour = COLOUR_DARK_BLUE; ///< no other company has it
	std::array<Livery, LS_END> liveries;
	RailTypes rail_types = 0; ///< cache: what it can build
	RoadTypes road_types = ROADTYPES_NONE;
	uint8_t preview_block = 0; ///< quarters in which it is not offered new engines

	CargoTypes cargo_types = 0; ///< delivered in this quarter

	TileIndex hq_tile = INVALID_TILE; ///< north tile of the headquarters
	TileIndex last_build_tile = 0;    ///< 0 before it has built anything

	std::array<CompanyID, NUM_SHARES> share_owners{INVALID_COMPANY, INVALID_COMPANY, INVALID_COMPANY, INVALID_COMPANY};
	Year founding_year = 0;

	uint8_t quarters_in_debt = 0; ///< one after the other; the fourth ends the company
	CompanyMask offered_to = 0;   ///< who was asked to buy it; 0 while it is not for sale
	int16_t offer_timeout = 0;    ///< ticks that the one asked last has left
	Money offer_value = 0;        ///< the price

	bool is_ai = false;

	std::array<std::array<Money, EXPENSES_END>, NUM_EXPENSE_YEARS> expenses_by_year; ///< this year first
	EconomyQuarter cur_quarter;
	std::array<EconomyQuarter, MAX_HISTORY_QUARTERS> history; ///< newest first
	uint8_t history_count = 0;                                ///< how many of them have passed

	EngineRenew *engine_renewals = nullptr; ///< the first rule; each knows the next
	CompanySettings settings;
	std::vector<uint16_t> engine_counts; ///< cache: vehicles of each engine

	explicit Company(StringID name_id = 0, bool is_ai = false);
	~Company();

	static void PostDestructor(size_t index);

	/** Whether a number is that of a computer player's company. */
	static bool IsValidAiID(size_t index)
	{
		const Company *c = GetIfValid(index);
		return c != nullptr && c->is_ai;
	}
};

/** Also of the companies that draw nothing else: who looks up colours needs no company. */
extern Colours _company_colours[MAX_COMPANIES];
extern uint8_t _cur_company_tick_index; ///< the company whose turn is next
extern unsigned _next_competitor_start; ///< ticks until a computer player may start; 0: to be found out
