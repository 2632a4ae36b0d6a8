/**
 * How well a company does: its value, and a rating from 0 to 1000 made of nine parts.
 */
#pragma once

#include "base/money.h"
#include "grid/owner_type.h"

struct Company;

enum ScoreID : uint8_t {
	SCORE_VEHICLES,   ///< with a profit last year
	SCORE_STATIONS,   ///< parts of stations that were served lately
	SCORE_MIN_PROFIT, ///< of a vehicle that is older than two years
	SCORE_MIN_INCOME, ///< of a quarter in the last three years
	SCORE_MAX_INCOME,
	SCORE_DELIVERED, ///< units of cargo in the last year
	SCORE_CARGO,     ///< cargo types in this quarter
	SCORE_MONEY,
	SCORE_LOAN, ///< how far it is below 250,000
	SCORE_TOTAL,
	SCORE_END,
};

struct ScoreInfo {
	int needed; ///< for the full score
	int score;
};

inline constexpr ScoreInfo _score_info[SCORE_END] = {
	{120, 100},
	{80, 100},
	{10'000, 100},
	{50'000, 50},
	{100'000, 100},
	{40'000, 400},
	{8, 50},
	{10'000'000, 50},
	{250'000, 50},
	{0, 0},
};
constexpr int SCORE_MAX = 1000;

/** What each company had of each part when its rating was last found; of SCORE_TOTAL the rating. */
extern int32_t _score_part[MAX_COMPANIES][SCORE_END];

/** Money and everything it owns, at least 1. */
Money CalculateCompanyValue(const Company *c, bool including_loan = true);
/** Finds the rating; with `update` it closes the quarter. */
int UpdateCompanyRatingAndValue(Company *c, bool update);
