/**
 * Companies of old savegames, and what they pay with.
 */
#include "base/math_func.h"
#include "cargo/cargotype.h"
#include "cargo/subsidy.h"
#include "catalogue/texts/company.h"
#include "command/outside.h"
#include "company/company_base.h"
#include "company/economy.h"
#include "company/manager_face.h"
#include "company/performance.h"
#include "company/sign.h"
#include "industry/industry.h"
#include "saveload/convert.h"
#include "saveload/old_names.h"
#include "settings/client_settings.h"
#include "settings/game_settings.h"
#include "station/station.h"
#include "town/town.h"

/* Names and places. */

void NameCompany(Company *c, const SavegameVersion &from)
{
	TakeOldName(c->custom_name, c->name_id, TXT_COMPANY_UNNAMED, from);
	TakeOldName(c->custom_president_name, c->president_name_id, TXT_COMPANY_GENERATED_PRESIDENT_NAME, from);
}

void ForgetMissingHeadquarters(Company *c, const SavegameVersion &from)
{
	constexpr TileIndex OLD_NOWHERE = 0xFFFF;
	// Tile 0 means no headquarters in any version, but 0xFFFF only before version 4; in later
	// files it is kept as a tile like any other.
	if (c->hq_tile == 0 || (from.IsOlderThan(4) && c->hq_tile == OLD_NOWHERE)) c->hq_tile = INVALID_TILE;
}

void ForgetLostSignOwner(Sign *sign)
{
	if (!Company::IsValidID(sign->owner)) sign->owner = OWNER_NONE;
}

/* Portraits. */

/** Each part had some bits, whose values were spread over the parts that the face can have. */
static CompanyManagerFace ConvertFromOldCompanyManagerFace(CompanyManagerFace old)
{
	// The parts overlap: bits 20 and 21, for instance, feed both the eye colour and the jacket. So
	// everything is read from `old`, and the new face is built apart from it.
	const auto bits = [old](uint8_t first, uint8_t count) { return static_cast<unsigned>(GB(old, first, count)); };
	const bool is_woman = bits(31, 1) != 0;
	const bool is_second_group = bits(27, 1) != 0 && bits(26, 1) == bits(19, 1);

	CompanyManagerFace face = 0;
	SetCompanyManagerFaceBits(face, CMFV_GENDER, is_woman);
	SetCompanyManagerFaceBits(face, CMFV_ETHNICITY, is_second_group);
	// Taken from the new face, so gender and ethnicity must be set before this. It decides how
	// many values each part can have.
	const GenderEthnicity kind = GetFaceKind(face);
	const auto set_scaled = [&](CompanyManagerFaceVariable part, uint8_t first, uint8_t count) {
		// Spreads the old values evenly over the valid ones and never reaches their count. With 4
		// bits and 9 valid values, 8 becomes 72 >> 4 = 4, and 15 becomes 135 >> 4 = 8.
		SetCompanyManagerFaceBits(face, part, bits(first, count) * _cmf_info[part].valid_values[kind] >> count);
	};

	// Two of the eight values mean glasses, and for these the lowest bit alone tells which pair.
	SetCompanyManagerFaceBits(face, CMFV_HAS_GLASSES, bits(28, 3) <= 1);
	SetCompanyManagerFaceBits(face, CMFV_GLASSES, bits(28, 1));
	// Values 0 to 5 become 0, 6 becomes 1 and 7 becomes 2. The maximum is taken first because an
	// unsigned difference would wrap below zero.
	if (!is_second_group) SetCompanyManagerFaceBits(face, CMFV_EYE_COLOUR, std::max(bits(20, 3), 5U) - 5);
	set_scaled(CMFV_CHIN, 4, 2);
	set_scaled(CMFV_EYEBROWS, 6, 4);
	set_scaled(CMFV_HAIR, 16, 4);
	set_scaled(CMFV_JACKET, 20, 2);
	set_scaled(CMFV_COLLAR, 22, 2);

	constexpr unsigned MOUSTACHES = 4; // the first of a man's mouths
	const unsigned mouth = bits(10, 4);
	if (is_woman) {
		set_scaled(CMFV_LIPS, 10, 4);
	} else if (mouth < MOUSTACHES) {
		SetCompanyManagerFaceBits(face, CMFV_HAS_MOUSTACHE, 1);
		// 0 and 1 give the first moustache, 2 the second and 3 the third.
		SetCompanyManagerFaceBits(face, CMFV_MOUSTACHE, std::max(mouth, 1U) - 1);
	} else {
		// 4 becomes 60 / 16 - 3 = 0 and 15 becomes 14 - 3 = 11; as `mouth` is at least 4 here, it
		// can't fall below zero. For the second group, results above 8, from 13 on, become 0.
		const unsigned lips = mouth * 15 / 16 - 3;
		SetCompanyManagerFaceBits(face, CMFV_LIPS, is_second_group && lips > 8 ? 0 : lips);
	}
	if (kind == GE_WOMAN_1) {
		// Scaled twice, rounding down each time: 0 to 5 give nose 0, while 6 and 7 give 2 * 3 >> 2
		// = 1.
		SetCompanyManagerFaceBits(face, CMFV_NOSE, (bits(13, 3) * 3 >> 3) * 3 >> 2);
	} else if (is_woman || mouth >= MOUSTACHES) {
		set_scaled(CMFV_NOSE, 13, 3);
	}

	constexpr unsigned EARRINGS = 3;
	if (!is_woman) {
		set_scaled(CMFV_TIE_EARRING, 25, 3);
	} else if (bits(24, 4) < EARRINGS) {
		SetCompanyManagerFaceBits(face, CMFV_HAS_TIE_EARRING, 1);
		SetCompanyManagerFaceBits(face, CMFV_TIE_EARRING, bits(24, 4));
	}
	return face;
}

// The same field holds the old layout before and the new one after, so a second call would garble
// the face.
void ConvertManagerFace(Company *c) { c->manager_face = ConvertFromOldCompanyManagerFace(c->manager_face); }

/* Shares and offers. */

void ForgetLostShareOwners(Company *c)
{
	for (CompanyID &owner : c->share_owners) {
		// Asks which companies exist, so all of them must have been loaded. A company can't hold
		// shares in itself either.
		if (owner == c->index || !Company::IsValidID(owner)) owner = INVALID_COMPANY;
	}
}

void WidenBankruptcyOffers(Company *c) { c->offered_to = WidenCompanyMask(c->offered_to); }

/* Settings that were the whole game's, or none. */

/** The company that the player goes on with takes over what he has chosen for new ones. */
void ResetRenewal()
{
	for (Company *c : Company::Iterate()) {
		// A fresh object supplies the defaults. Only the three renewal settings are reset; the
		// others stay as loaded.
		const CompanySettings defaults;
		c->settings.engine_renew = defaults.engine_renew;
		c->settings.engine_renew_months = defaults.engine_renew_months;
		c->settings.engine_renew_money = defaults.engine_renew_money;
		c->engine_renewals = nullptr;
	}
	Company *first = Company::GetIfValid(COMPANY_FIRST);
	// Must follow the loop, which would otherwise reset what is copied here. A dedicated server
	// has no player whose choices could count.
	if (first != nullptr && !_network_dedicated) first->settings = _settings_client.company;
}

void ForgetTrainLength(Company *c) { c->settings.renew_keep_length = false; }
void SetServiceIntervals(Company *c) { c->settings.vehicle = _old_vds; }

/* Money. */

void ConvertCurrency()
{
	constexpr uint8_t CURRENCIES[] = {
		0, 1, 12, 8, 3, 10, 14, 19, 4, 5, 9, 11, 13, 6, 17, 16, 22, 21, 7, 15, 18, 2, 20}; // by their old numbers
	uint8_t &currency = _settings_game.locale.currency;
	// Old number 2 becomes 12. Numbers beyond the table stay as they are. A second call would
	// translate again, from 12 to 13.
	if (currency < std::size(CURRENCIES)) currency = CURRENCIES[currency];
}

/** Old games tell the inflation only by how far it has raised the largest loan. */
void ConvertInflation()
{
	if (_economy.inflation_amount == 0) return;
	constexpr int64_t MAX_INFLATION = 0x7FFF'FFFF;
	constexpr int64_t MAX_OLD_LOAN = int64_t{1} << 40; // before it would overflow below
	// The limit of 2^40 leaves room for the shift by 16 below: 2^56 still fits in 64 bits.
	const int64_t loan = Clamp<int64_t>(_economy.old_max_loan_unrounded, 0, MAX_OLD_LOAN);
	// At least 1, since it is divided by.
	const int64_t start = std::max<int64_t>(_settings_game.difficulty.max_loan, 1);
	// The ratio of the loans with 16 bits of fraction: a loan grown from 300,000 to 600,000 gives
	// 2 * 65,536 = 131,072. Inflation is then added step by step until prices reach or pass that.
	const int64_t aimed = std::min((loan << 16 | _economy.old_max_loan_fraction) / start, MAX_INFLATION);
	while (_economy.price_inflation < static_cast<uint64_t>(aimed)) AddInflation(false);
}

void ValueCompany(Company *c, const SavegameVersion &from)
{
	if (from.type == SGT_KZQ) c->cur_quarter.company_value = CalculateCompanyValue(c);
}

/* Subsidies. */

static bool IsForPeople(const Subsidy &s)
{
	const TownEffect effect = CargoSpec::Get(s.cargo_type)->town_effect;
	return effect == TE_PASSENGERS || effect == TE_MAIL;
}

/** What kinds of places an offer is about followed from its cargo. */
static bool ConvertOffer(Subsidy &s)
{
	const TownEffect effect = CargoSpec::Get(s.cargo_type)->town_effect;
	const bool is_for_people = IsForPeople(s);
	s.awarded = INVALID_COMPANY;
	s.src_type = is_for_people ? ST_TOWN : ST_INDUSTRY;
	// Passengers and mail go from town to town, goods and food from an industry to a town, and all
	// else between industries.
	s.dst_type = is_for_people || effect == TE_GOODS || effect == TE_FOOD ? ST_TOWN : ST_INDUSTRY;
	const auto exists = [](SourceType type, SourceID place) {
		return type == ST_TOWN ? Town::IsValidID(place) : Industry::IsValidID(place);
	};
	// The numbers of the places are kept; only their kinds were missing. An offer whose places are
	// gone is dropped by the caller.
	return exists(s.src_type, s.src) && exists(s.dst_type, s.dst);
}

/** A subsidy that was won belonged to two stations. Only of towns does anybody still know which ones were meant. */
static bool ConvertAward(Subsidy &s)
{
	// Here `src` and `dst` are still numbers of stations; below they become those of the stations'
	// towns.
	const Station *from = Station::GetIfValid(s.src);
	const Station *to = Station::GetIfValid(s.dst);
	const bool is_sound = IsForPeople(s) && from != nullptr && to != nullptr && from->town != nullptr &&
						  to->town != nullptr && from->owner == to->owner && Company::IsValidID(from->owner);
	// Nothing has been changed yet, and the caller destroys the subsidy.
	if (!is_sound) return false;
	s.awarded = static_cast<CompanyID>(from->owner);
	s.src_type = s.dst_type = ST_TOWN;
	s.src = from->town->index;
	s.dst = to->town->index;
	return true;
}

/** Their months were counted upwards, on from those of the offer. */
void ConvertSubsidies()
{
	constexpr int END = SUBSIDY_OFFER_MONTHS + SUBSIDY_CONTRACT_MONTHS;
	for (Subsidy *s : Subsidy::Iterate()) {
		const int age = s->remaining;
		const bool is_offer = age < SUBSIDY_OFFER_MONTHS;
		// Turns months gone by into months left. Were both periods 12 months, an offer of age 3
		// would have 9 left, and a contract of age 14 would have 24 - 14 = 10. An age of `END` or
		// more gives nonsense, but such a subsidy is destroyed below.
		s->remaining = static_cast<uint8_t>((is_offer ? SUBSIDY_OFFER_MONTHS : END) - age);
		// The order matters: both conversions look up the cargo's spec, so its number is checked
		// before they run.
		const bool is_sound =
			age < END && s->cargo_type < NUM_CARGO && (is_offer ? ConvertOffer(*s) : ConvertAward(*s));
		if (!is_sound) s->Destroy();
	}
}
