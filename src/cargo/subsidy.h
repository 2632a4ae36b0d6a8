/**
 * Subsidies: for a year, one company is paid more for a service that nobody offered before.
 *
 * Invariants: source and destination exist, and know their roles.
 */
#pragma once

#include <utility>

#include "base/pool.h"
#include "cargo/cargo_type.h"
#include "cargo/subsidy_type.h"
#include "grid/owner_type.h"

struct NewsReference;
struct Station;
struct Subsidy;

using SubsidyPool = Pool<Subsidy, SubsidyID, 1, 15>;
extern SubsidyPool _subsidy_pool;

constexpr uint8_t SUBSIDY_OFFER_MONTHS = 12;
constexpr uint8_t SUBSIDY_CONTRACT_MONTHS = 12;

struct Subsidy : SubsidyPool::PoolItem<&_subsidy_pool> {
	CargoID cargo_type = INVALID_CARGO;
	uint8_t remaining = 0;               ///< months, of the offer or of the award
	CompanyID awarded = INVALID_COMPANY; ///< the winner; INVALID_COMPANY while it is on offer
	SourceType src_type = ST_INDUSTRY;   ///< an industry or a town, as the destination
	SourceType dst_type = ST_INDUSTRY;
	SourceID src = INVALID_SOURCE;
	SourceID dst = INVALID_SOURCE;

	bool IsAwarded() const { return this->awarded != INVALID_COMPANY; }
	void AwardTo(CompanyID company);
};

void InitializeSubsidies();
void SubsidyMonthlyLoop();
/** Whether a delivery is subsidised; the first one on an offered route wins it. */
bool CheckSubsidised(CargoID cargo, CompanyID company, SourceType src_type, SourceID src, const Station *st);
/** A town or industry is gone, and its subsidies with it. */
void DeleteSubsidyWith(SourceType type, SourceID index);
/** Tells all towns and industries their roles again. */
void RebuildSubsidisedSourceAndDestinationCache();
/**
 * Sets text parameters 0 to 5: the cargo, in the plural or not, and the kinds and numbers of both ends. Returns both
 * ends for the news.
 */
std::pair<NewsReference, NewsReference> SetupSubsidyDecodeParam(const Subsidy *s, bool plural);
