/**
 * Companies in savegames: the record, what it did in each quarter, and its colours.
 */
#include "company/company_base.h"
#include "saveload/chunk.h"

using enum FileType;

/* clang-format off */

static constexpr auto _company_desc = FieldsOf<Company>(
	FIELD(name_seed, U32),
	FIELD(name_id, STRING_ID),
	FIELD(custom_name, TEXT, 84),
	FIELD(president_name_id, U16),
	FIELD(president_name_seed, U32),
	FIELD(custom_president_name, TEXT, 84),
	FIELD(manager_face, U32),

	FIELD(money, I32, 0, 0),
	FIELD(money, I64, 1),
	FIELD(loan, I32, 0, 64),
	FIELD(loan, I64, 65),
	FIELD(colour, U8),
	FIELD(money_fraction, U8),
	FIELD(rail_types, U8, 0, 57),
	FIELD(preview_block, U8),
	FIELD(cargo_types, U16, 0, 93),
	FIELD(cargo_types, U32, 94),
	FIELD(hq_tile, U16, 0, 5),
	FIELD(hq_tile, U32, 6),
	FIELD(last_build_tile, U16, 0, 5),
	FIELD(last_build_tile, U32, 6),
	FIELD(founding_year, U8, 0, 30),
	FIELD(founding_year, I32, 31),
	FIELD(share_owners, U8),
	FIELD(history_count, U8),

	FIELD(quarters_in_debt, U8),
	FIELD(offered_to, U8, 0, 103),
	FIELD(offered_to, U16, 104),
	FIELD(offer_timeout, I16),
	FIELD(offer_value, I32, 0, 64),
	FIELD(offer_value, I64, 65),
	FIELD(expenses_by_year, I32, 0, 1),
	FIELD(expenses_by_year, I64, 2),

	FIELD(is_ai, I8, 2),
	SKIPPED(1, 107, 111),
	SKIPPED(1, 4, 99),
	SKIPPED(512, 16, 18),
	FIELD(engine_renewals, REFERENCE, 19),
	FIELD(settings.engine_renew, I8, 16),
	FIELD(settings.engine_renew_months, I16, 16),
	FIELD(settings.engine_renew_money, U32, 16),
	FIELD(settings.renew_keep_length, I8, 2),
	FIELD(settings.vehicle.servint_ispercent, I8, 120),
	FIELD(settings.vehicle.servint_trains, U16, 120),
	FIELD(settings.vehicle.servint_roadveh, U16, 120),
	FIELD(settings.vehicle.servint_aircraft, U16, 120),
	FIELD(settings.vehicle.servint_ships, U16, 120),
	SKIPPED(63, 2));

// A field that grew has two rows whose versions don't overlap, so one of them applies: income
// takes 32 bits in version 1 and 64 bits from version 2.
static constexpr auto _company_economy_desc = FieldsOf<EconomyQuarter>(
	FIELD(income, I32, 0, 1),
	FIELD(income, I64, 2),
	FIELD(expenses, I32, 0, 1),
	FIELD(expenses, I64, 2),
	FIELD(company_value, I32, 0, 1),
	FIELD(company_value, I64, 2),
	FIELD(delivered_cargo, I32),
	FIELD(performance, I32));

// Before version 34 no row applies, and nothing is read for a livery.
static constexpr auto _company_livery_desc = FieldsOf<Livery>(
	FIELD(in_use, I8, 34),
	FIELD(colour1, U8, 34),
	FIELD(colour2, U8, 34));

namespace {

/** The first computer players saved what they were about to build, as many records as this says. */
struct OldAI {
	// The one value that is kept, since it tells how many records follow.
	uint8_t build_count;
};

} // namespace

// Though nearly all of it is skipped, sizes and order must stay exact, or everything after it is
// read from the wrong place. Paired rows are one value that grew: 2 bytes up to version 5, 4 bytes
// from version 6.
static constexpr auto _company_ai_desc = FieldsOf<OldAI>(
	SKIPPED(2, 0, 106),
	SKIPPED(2, 0, 12),
	SKIPPED(4, 13, 106),
	SKIPPED(8, 0, 106),
	FIELD(build_count, U8, 0, 106),
	SKIPPED(3, 0, 106),
	SKIPPED(2, 0, 5),
	SKIPPED(4, 6, 106),
	SKIPPED(2, 0, 5),
	SKIPPED(4, 6, 106),
	SKIPPED(2, 0, 106),
	SKIPPED(2, 0, 5),
	SKIPPED(4, 6, 106),
	SKIPPED(2, 0, 5),
	SKIPPED(4, 6, 106),
	SKIPPED(2, 0, 106),
	SKIPPED(2, 0, 68),
	SKIPPED(4, 69, 106),
	SKIPPED(18, 0, 106),
	SKIPPED(20, 0, 106),
	SKIPPED(32, 0, 106),
	SKIPPED(64, 2, 106));

// One record takes 2 + 2 + 8 = 12 bytes up to version 5, and 4 + 4 + 8 = 16 from version 6.
static constexpr auto _company_ai_build_rec_desc = FieldsOf<OldAI>(
	SKIPPED(2, 0, 5),
	SKIPPED(4, 6, 106),
	SKIPPED(2, 0, 5),
	SKIPPED(4, 6, 106),
	SKIPPED(8, 0, 106));

/* clang-format on */

static void SkipOldAI(Archive &archive)
{
	OldAI ai = {};
	SlObject(archive, &ai, _company_ai_desc);
	// The count comes from the object just read. The same `ai` can serve for the records, because
	// their rows are all skipped and leave the count alone.
	for (int i = 0; i < ai.build_count; i++) SlObject(archive, &ai, _company_ai_build_rec_desc);
}

/** The first groups of vehicles with colours were fewer, and those that came later take theirs from similar ones. */
static void SaveLoadLiveries(Archive &archive, std::array<Livery, LS_END> &liveries)
{
	const bool has_trams = !archive.Version().IsOlderThan(63);
	const bool has_all_wagons = !archive.Version().IsOlderThan(85);
	// Version 70 has all schemes but the two wagons; version 50 also lacks the trams and whatever
	// comes after them in the enumeration.
	const auto is_saved = [&](LiveryScheme scheme) {
		if (scheme == LS_PASSENGER_WAGON_MONORAIL || scheme == LS_PASSENGER_WAGON_MAGLEV) return has_all_wagons;
		return has_trams || scheme < LS_PASSENGER_TRAM;
	};
	for (LiveryScheme scheme = LS_DEFAULT; scheme < LS_END; ++scheme) {
		if (is_saved(scheme)) SlObject(archive, &liveries[scheme], _company_livery_desc, "liveries", scheme);
	}
	// The copies below are for loading alone; a company that is being saved keeps its own colours.
	if (!archive.IsLoading()) return;
	// Comes after the loop, because the liveries copied from must have been read already. A game
	// older than version 63 goes through both blocks.
	if (!has_all_wagons) {
		liveries[LS_PASSENGER_WAGON_MONORAIL] = liveries[LS_MONORAIL_ENGINE];
		liveries[LS_PASSENGER_WAGON_MAGLEV] = liveries[LS_MAGLEV_ENGINE];
	}
	if (!has_trams) {
		liveries[LS_PASSENGER_TRAM] = liveries[LS_BUS];
		liveries[LS_FREIGHT_TRAM] = liveries[LS_TRUCK];
	}
}

// The order of the calls is the layout of the record in the file. The company itself comes first,
// because its `is_ai` and `history_count` decide what follows.
static void SaveLoadCompany(Archive &archive, Company &c)
{
	constexpr VersionRange WITH_OLD_AI = Between(2, 106);
	SlObject(archive, &c, _company_desc);
	if (c.is_ai && WITH_OLD_AI.Has(archive.Version())) SkipOldAI(archive);
	// Must stand before the loop, which uses the count as its limit: a larger one would write past
	// the end of the history. A full history is sound.
	if (c.history_count > std::size(c.history)) SlErrorCorrupt("Invalid company history");
	SlObject(archive, &c.cur_quarter, _company_economy_desc, "cur_quarter");
	for (int i = 0; i < c.history_count; i++) {
		SlObject(archive, &c.history[i], _company_economy_desc, "history", i);
	}
	SaveLoadLiveries(archive, c.liveries);
	// The colours are also kept in a table outside the company, which has to follow what was
	// loaded.
	if (archive.IsLoading()) _company_colours[c.index] = c.colour;
}

static void PLYR(Archive &archive) { SlPool<Company>(archive, SaveLoadCompany); }

// No versions are given, so the default ALWAYS holds; differences between versions are left to the
// rows of fields above.
static constexpr ChunkHandler HANDLERS[] = {{"PLYR", CH_ARRAY, PLYR}};
const ChunkTable _company_chunk_handlers = HANDLERS;
