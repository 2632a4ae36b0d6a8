/**
 * The economy and payments that are still counted in savegames.
 */
#include "company/economy.h"

#include "cargo/cargopayment.h"
#include "saveload/chunk.h"

using enum FileType;

/* clang-format off */

static constexpr auto _economy_desc = FieldsOf<Economy>(
	SKIPPED(4, 0, 64),
	SKIPPED(8, 65),
	FIELD(old_max_loan_unrounded, I32, 0, 64),
	FIELD(old_max_loan_unrounded, I64, 65, 125),
	FIELD(old_max_loan_fraction, U16, 70, 125),
	FIELD(price_inflation, U64, 126),
	FIELD(payment_inflation, U64, 126),
	FIELD(cycle, I16),
	FIELD(interest_rate, U8),
	FIELD(inflation_amount, U8),
	FIELD(payment_inflation_amount, U8),
	FIELD(industry_change_counter, U32, 102));

// The front vehicle is saved as its number plus one, so 0 stands for a payment without one.
static constexpr auto _cargopayment_desc = FieldsOf<CargoPayment>(
	FIELD(front, REFERENCE),
	FIELD(route_profit, I64),
	FIELD(visual_profit, I64));

/* What everything cost, and cargo earned. It follows from the inflation now. */
static constexpr auto _old_prices_desc = FieldsOf<Globals>(
	SKIPPED(49 * 4, 0, 64),
	SKIPPED(49 * 8, 65),
	SKIPPED(49 * 2));
// The sizes must match what each version wrote, or whatever follows is read from the wrong place.
// Version 40 has 12 * 4 + 12 * 2 = 72 bytes, version 60 has 32 * 4 + 32 * 2 = 192, and version 65
// has 32 * 8 + 32 * 2 = 320.
static constexpr auto _old_payments_desc = FieldsOf<Globals>(
	SKIPPED(12 * 4, 0, 54),
	SKIPPED(32 * 4, 55, 64),
	SKIPPED(32 * 8, 65),
	SKIPPED(12 * 2, 0, 54),
	SKIPPED(32 * 2, 55));

/* clang-format on */

static void PRIC(Archive &archive) { SlGlobList(archive, _old_prices_desc); }
static void CAPR(Archive &archive) { SlGlobList(archive, _old_payments_desc); }

static void CAPY(Archive &archive) { SlPool<CargoPayment>(archive, _cargopayment_desc); }

static void ECMY(Archive &archive)
{
	SlObject(archive, &_economy, _economy_desc);
	// The industry change counter is in the file only from version 102 on, so for older games the
	// call is told so. It comes after SlObject, once the saved counter is in place.
	if (archive.IsLoading()) StartupIndustryDailyChanges(archive.Version().IsOlderThan(102));
}

static constexpr ChunkHandler HANDLERS[] = {
	{"CAPY", CH_ARRAY, CAPY},
	{"PRIC", CH_RIFF, PRIC, OLD_GAMES},
	{"CAPR", CH_RIFF, CAPR, OLD_GAMES},
	{"ECMY", CH_RIFF, ECMY},
};
const ChunkTable _economy_chunk_handlers = HANDLERS;
