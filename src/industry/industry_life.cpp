/**
 * How industries come, change and go.
 *
 * Production follows one of two models: by some percent each month, or by doubling and halving at any time. Invariant:
 * in the second one, the rates follow from the type and the production level. What closes is gone a month later.
 */
#include <algorithm>
#include <cstdlib>
#include <optional>

#include "base/date_func.h"
#include "base/math_func.h"
#include "base/random_func.h"
#include "cargo/cargotype.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/industry.h"
#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "command/news.h"
#include "command/script_event.h"
#include "company/economy.h"
#include "industry/industry.h"
#include "industry/industry_build.h"
#include "industry/industry_func.h"
#include "industry/industry_news.h"
#include "industry/industrytype.h"
#include "newgrf/callbacks.h"
#include "newgrf/grf_file.h"
#include "newgrf/industries.h"
#include "newgrf/storage.h"
#include "newgrf/texts.h"
#include "settings/game_rules.h"
#include "settings/game_settings.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "window/window_func.h"

static bool IsTemperate() { return GetClimate() == CLIMATE_TEMPERATE; }

// A type whose add-on answers one of these callbacks follows the level model even under a smooth
// economy, because rates moved by percent would no longer follow from the production level.
bool IsProductionSmooth(const IndustrySpec *spec)
{
	const bool has_own_rules = spec->addon.Answers(CBID_INDUSTRY_PRODUCTION_CARGO_ARRIVAL) ||
							   spec->addon.Answers(CBID_INDUSTRY_PRODUCTION_256_TICKS) ||
							   spec->addon.Answers(CBID_INDUSTRY_PRODUCTION_CHANGE) ||
							   spec->addon.Answers(CBID_INDUSTRY_MONTHLYPROD_CHANGE);
	return _settings_game.economy.smooth_economy && !has_own_rules;
}

namespace {

/** One change of an industry's production. First it is decided what shall happen, then it does. */
class ProductionChange {
public:
	ProductionChange(Industry *i, bool monthly, OrdersByStation &orders)
		: i(i), spec(GetIndustrySpec(i->type)), orders(orders), monthly(monthly), smooth(IsProductionSmooth(this->spec))
	{
	}

	void Run()
	{
		// An add-on that answers the callback of this loop replaces the usual rules, including the
		// closing of idle works further down. It gets the standard change only by asking for it.
		const bool ask_addon = this->spec->addon.Answers(this->GetCallback());
		if (ask_addon) {
			if (!this->AskAddon()) return;
		} else {
			// Each type without an answering callback changes in just one of the two loops: smooth
			// ones in the monthly run, the others when the daily loop picks them.
			if (this->monthly != this->smooth || this->spec->life_type == INDUSTRYLIFE_BLACK_HOLE) return;
			constexpr IndustryLifeType FROM_THE_LAND = INDUSTRYLIFE_EXTRACTIVE | INDUSTRYLIFE_ORGANIC;
			this->standard = (this->spec->life_type & FROM_THE_LAND) != 0;
		}

		// From here on the order matters. The decisions only collect wishes, ChangeLevel() may add
		// a closure to them, Close() may refuse it, and TellPlayers() reads what is left. Only
		// ChangeRates() acts at once.
		if (this->standard) this->DecideByTheBook();
		if (!ask_addon && (this->spec->life_type & INDUSTRYLIFE_PROCESSING) != 0) this->CloseWithoutWork();
		if (this->i->production_level == PRODLEVEL_CLOSURE) return; // its end is announced already
		this->ChangeLevel();
		if (this->closes) this->Close();
		this->TellPlayers();
	}

private:
	/** Only in the temperate climate. */
	bool OnlyDecreases() const { return (this->spec->behaviour & INDUSTRYBEH_DONT_INCR_PROD) != 0 && IsTemperate(); }

	IndustryCallback GetCallback() const
	{
		return this->monthly ? CBID_INDUSTRY_MONTHLYPROD_CHANGE : CBID_INDUSTRY_PRODUCTION_CHANGE;
	}

	/** Obeys an add-on; false when it wants nothing to happen. */
	bool AskAddon()
	{
		constexpr unsigned TEXT_REGISTER = 0x100;
		const std::optional<uint16_t> answer =
			GetIndustryCallback(this->GetCallback(), 0, Random(), this->i, this->i->type, this->i->location.tile);
		if (!answer.has_value()) return false;

		// The callback leaves more results in this register: the low 16 bits number a text of the
		// add-on, and bits 16 to 23 hold the new level for answer 15.
		const uint32_t value = _temp_store.Get(TEXT_REGISTER);
		this->is_silent = HasBit(*answer, 7);
		if (HasBit(*answer, 8) && this->spec->addon.file != nullptr) {
			this->text = MapGRFStringID(this->spec->addon.file->grfid, GB(value, 0, 16));
		}
		const unsigned wish = GB(*answer, 0, 4);
		switch (wish) {
			case 0: break;
			case 1: this->halvings = 1; break;
			case 2: this->doublings = 1; break;
			case 3: this->closes = true; break;
			case 4: this->standard = true; break;
			case 13: this->increment = -1; break;
			case 14: this->increment = 1; break;
			case 15: this->level = GB(value, 16, 8); break;
			// 5 to 8 halve two to five times, 9 to 12 double two to five times. An answer of 6
			// gives 3 halvings, an eighth of the level; 9 gives 2 doublings, four times the level.
			default: (wish < 9 ? this->halvings : this->doublings) = wish < 9 ? wish - 3 : wish - 7; break;
		}
		return true;
	}

	void DecideByTheBook()
	{
		if (this->smooth) {
			this->ChangeRates();
		} else if (this->OnlyDecreases()) {
			this->halvings = 1;
		} else if (Chance16(1, 3)) {
			// A well served industry doubles in two of three cases and halves in the third; for a
			// badly served one it is the other way round. With the draw before, good service means
			// 2 in 9 for doubling and 1 in 9 for halving. Only the first output counts.
			const bool well_served = this->i->last_month_transported_share[0] > GOOD_SHARE;
			(well_served != Chance16(1, 3) ? this->doublings : this->halvings) = 1;
		}
	}

	/** Moves each rate by some percent; the industry closes when none of them is worth it any more. */
	void ChangeRates()
	{
		// Assumed until some output has a rate above 1. That test has to come before the one for
		// an unchanged rate, or an industry whose good rates stay the same would close.
		this->closes = true;
		for (size_t slot = 0; slot < INDUSTRY_NUM_OUTPUTS; slot++) {
			if (this->i->produced_cargo[slot] == INVALID_CARGO) continue;
			const int old_rate = this->i->production_rate[slot];
			const int new_rate = this->FindNewRate(slot, old_rate);
			if (new_rate > 1) this->closes = false;
			if (new_rate == old_rate) continue;

			this->i->production_rate[slot] = static_cast<uint8_t>(new_rate);
			// A rate of 0 can't be divided by, so its rise to 1 counts as 100 percent. From 100 to
			// 95 gives -5 and no news; from 30 to 27 gives -10 and is told.
			const int percent = old_rate == 0 ? 100 : new_rate * 100 / old_rate - 100;
			if (std::abs(percent) >= 10) this->TellOfRate(slot, percent);
		}
	}

	int FindNewRate(size_t slot, int old_rate) const
	{
		constexpr uint8_t VERY_GOOD_SHARE = 204;
		constexpr int MOST_OF_SECOND_CARGO_ON_WATER = 16;

		const uint32_t r = Random();
		const uint8_t share = this->i->last_month_transported_share[slot];
		// GOOD_SHARE is about 60 percent and VERY_GOOD_SHARE about 80. Good service makes a rise
		// likely, but the direction turns round in one of 3 cases, or one of 6 with very good
		// service. A type that only decreases skips that draw.
		int direction = share > GOOD_SHARE ? 1 : -1;
		if (this->OnlyDecreases()) {
			direction = -1;
		} else if (Chance16I(1, share > VERY_GOOD_SHARE ? 6 : 3, r)) {
			direction = -direction;
		}

		int rate = old_rate;
		// The upper half of the random number decides whether the rate moves at all, on average
		// once in 22 months for each output. A rate of 100 then moves by 3 to 23. For a rate of 20
		// the product can round down to 0, so the step is at least 1.
		if (Chance16I(1, 22, r >> 16)) {
			const int change = static_cast<int>(((RandomRange(50) + 10) * old_rate) >> 8);
			rate += direction * std::max(change, 1);
		}
		rate = Clamp(rate, 1, 255);
		const bool on_water = (this->spec->behaviour & INDUSTRYBEH_BUILT_ONWATER) != 0;
		return slot == 1 && on_water ? std::min(rate, MOST_OF_SECOND_CARGO_ON_WATER) : rate;
	}

	void CloseWithoutWork()
	{
		constexpr uint8_t PATIENCE = 5; // years
		const uint8_t idle_years = static_cast<uint8_t>(_cur_year - this->i->last_production_year);
		// The smooth model asks once a month, so 1 in 180 means 15 more years on average. In the
		// other model each change that hits the industry is an even chance.
		if (idle_years >= PATIENCE && Chance16(1, this->smooth ? 180 : 2)) this->closes = true;
	}

	void SetLevel(int level)
	{
		this->i->production_level = static_cast<uint8_t>(Clamp<int>(level, PRODLEVEL_MINIMUM, PRODLEVEL_MAXIMUM));
		for (size_t slot = 0; slot < INDUSTRY_NUM_OUTPUTS; slot++) {
			// Level 16 gives the rate of the type, and fractions round up: a rate of 9 at level 8
			// is (72 + 15) / 16 = 5. The limit of 255 keeps the result from wrapping in its byte.
			const int rate = (this->spec->production_rate[slot] * this->i->production_level + 15) / 16;
			this->i->production_rate[slot] = static_cast<uint8_t>(std::min(rate, 255));
		}
	}

	void SetTextUnlessSet(StringID usual)
	{
		// A text of the add-on was set before and so wins over the usual one.
		if (this->text == INVALID_STRING_ID) this->text = usual;
	}

	void ChangeLevel()
	{
		if (this->level.has_value()) this->SetLevel(*this->level);
		for (; this->doublings > 0 && this->i->production_level < PRODLEVEL_MAXIMUM; this->doublings--) {
			this->SetLevel(this->i->production_level * 2);
			this->SetTextUnlessSet(this->spec->production_up_text);
		}
		// An industry that closes anyway is not halved first. A halving at the lowest level turns
		// into a closure and ends the loop.
		for (; this->halvings > 0 && !this->closes; this->halvings--) {
			if (this->i->production_level == PRODLEVEL_MINIMUM) {
				this->closes = true;
			} else {
				this->SetLevel(this->i->production_level / 2);
				this->SetTextUnlessSet(this->spec->production_down_text);
			}
		}
		// A single step sets no usual text, so it makes news only when the add-on gave a text or
		// the step leads to closure.
		if (this->increment == 0) return;
		if (this->increment < 0 && this->i->production_level == PRODLEVEL_MINIMUM) {
			this->closes = true;
		} else {
			this->SetLevel(this->i->production_level + this->increment);
		}
	}

	/** Those whose end is announced don't count. */
	bool IsLastOfItsType() const
	{
		// When the last two of a type want to close in the same month, the first is marked for
		// closure and no longer counts, so the second stays.
		return std::ranges::none_of(_industries_of_type[this->i->type], [this](IndustryID id) {
			const Industry *other = Industry::Get(id);
			return other != this->i && other->production_level != PRODLEVEL_CLOSURE;
		});
	}

	/** The last one of its type stays, unless the type may die out. */
	void Close()
	{
		const bool may_die_out =
			(this->spec->behaviour & INDUSTRYBEH_CANCLOSE_LASTINSTANCE) != 0 || this->OnlyDecreases();
		this->closes = may_die_out || !this->IsLastOfItsType();
		if (!this->closes) return;
		// This value is only a mark; the monthly loop destroys the industry when it next comes by.
		// The production rates are left alone.
		this->i->production_level = PRODLEVEL_CLOSURE;
		// Replaces any text set before, even that of an add-on.
		this->text = this->spec->closure_text;
	}

	/* News. */

	void TellOfRate(size_t slot, int percent) const
	{
		// The percentage goes without its sign, since the choice of text tells the direction. Each
		// output has its own news, so one industry can make several in a month.
		SetDParam(0, CargoSpec::Get(this->i->produced_cargo[slot])->name);
		SetDParam(1, this->i->index);
		SetDParam(2, std::abs(percent));
		AddIndustryNewsItem(percent > 0 ? TXT_NEWS_PRODUCTION_UP_PERCENT : TXT_NEWS_PRODUCTION_DOWN_PERCENT,
			GetProductionNewsSubtype(this->i, this->orders), this->i->index);
	}

	void TellPlayers() const
	{
		if (this->is_silent || this->text == INVALID_STRING_ID) return;

		if (this->text >= FIRST_ADDON_NEWS_TEXT || this->closes) {
			SetDParam(0, this->text >= FIRST_ADDON_NEWS_TEXT ? TXT_COMMON_NAME_OF_TOWN : TXT_INDUSTRY_FULL_NAME);
			SetDParam(1, this->i->town->index);
			SetDParam(2, this->spec->name_text);
		} else {
			SetDParam(0, this->i->index);
		}

		if (!this->closes) {
			AddIndustryNewsItem(this->text, GetProductionNewsSubtype(this->i, this->orders), this->i->index);
			return;
		}
		/* The industry is gone before the news are old, its place is not. */
		BroadcastScriptEvent({.type = AI_ET_INDUSTRY_CLOSE, .industry = this->i->index});
		const TileIndex place = this->i->location.tile + TileDiffXY(1, 1);
		AddNewsItem(this->text, NEWS_SUB_INDUSTRY_CLOSE, {NEWS_REF_TILE, place});
	}

	static constexpr uint8_t GOOD_SHARE = 153; ///< of the production that is transported, in 256ths

	Industry *const i;
	// Has to stand before `smooth`, which is worked out from it: members are initialised in the
	// order of their declaration.
	const IndustrySpec *const spec;
	OrdersByStation &orders;
	const bool monthly;
	const bool smooth;

	bool standard = false; ///< the usual change, by how well the industry is served
	// How many doublings are left; ChangeLevel() counts them down, and the halvings likewise.
	int doublings = 0;
	int halvings = 0;
	int increment = 0;        ///< of the production level
	std::optional<int> level; ///< that it gets
	// Only a wish until Close() has run, then whether the industry really closes.
	bool closes = false;
	bool is_silent = false;
	StringID text = INVALID_STRING_ID;
};

} // namespace

/* Every month. */

static void UpdateIndustryStatistics(Industry *i)
{
	for (size_t slot = 0; slot < INDUSTRY_NUM_OUTPUTS; slot++) {
		if (i->produced_cargo[slot] == INVALID_CARGO) continue;
		uint32_t share = 0;
		if (i->month_production[slot] != 0) {
			i->last_production_year = _cur_year;
			// 90 of 120 units give 192. When all is transported the result is 256, which the limit
			// below turns into 255, as it would become 0 in a byte. A month without production
			// gives a share of 0 and leaves the last production year as it was.
			share = i->month_transported[slot] * 256u / i->month_production[slot];
		}
		i->last_month_transported_share[slot] = static_cast<uint8_t>(std::min(share, 255u));
		i->last_month_production[slot] = i->month_production[slot];
		i->last_month_transported[slot] = i->month_transported[slot];
		i->month_production[slot] = 0;
		i->month_transported[slot] = 0;
	}
}

void IndustryMonthlyLoop()
{
	{
		const ActAs nobody(OWNER_NONE);
		OrdersByStation orders;
		for (Industry *i : Industry::Iterate()) {
			// Comes first because the change below judges the service by the shares of the month
			// that has just ended.
			UpdateIndustryStatistics(i);
			// Tested before the change runs, so an industry that is marked in this pass stays
			// until the next month.
			if (i->production_level == PRODLEVEL_CLOSURE) {
				i->Destroy();
			} else {
				ProductionChange(i, true, orders).Run();
			}
		}
	}
	SetWindowClassesDirty(WCL_INDUSTRY_VIEW);
	InvalidateWindowData(WCL_INDUSTRY_DIRECTORY, 0, 1);
}

/* Every day. */

/** A type that opens now, by the weights of the climate; INVALID_INDUSTRYTYPE for none. */
static IndustryType DrawNewIndustryType()
{
	std::array<uint32_t, NUM_INDUSTRYTYPES> weights{};
	uint32_t sum = 0;
	for (IndustryType type = 0; type < NUM_INDUSTRYTYPES; type++) {
		const IndustrySpec *spec = GetIndustrySpec(type);
		const uint8_t weight = spec->appear_ingame[GetClimate()];
		if (!spec->CanBeBuilt() || weight == 0) continue;
		if (!CheckIfCallBackAllowsAvailability(type, IACT_RANDOMCREATION)) continue;
		weights[type] = weight;
		sum += weight;
	}
	// Without this, the search below would find no weight above the drawn number and run past the
	// end of the array.
	if (sum == 0) return INVALID_INDUSTRYTYPE;

	// With weights 3, 0 and 5, a draw of 2 gives the first type. A draw of 3 leaves 0 after the
	// first, passes the second, as 0 is not below its weight of 0, and ends at the third.
	uint32_t drawn = RandomRange(sum);
	IndustryType type = 0;
	while (drawn >= weights[type]) drawn -= weights[type++];
	return type;
}

static bool IsOfThisTime(IndustryBehaviour behaviour)
{
	// Both limits include their year: 1950 is still early enough, and 1960 is late enough.
	if ((behaviour & INDUSTRYBEH_BEFORE_1950) != 0 && _cur_year > 1950) return false;
	return (behaviour & INDUSTRYBEH_AFTER_1960) == 0 || _cur_year >= 1960;
}

static void FoundIndustry()
{
	constexpr int TRIES = 2000;
	const IndustryType type = DrawNewIndustryType();
	// The weights take no account of the year. A type drawn outside its time is not replaced by
	// another, so nothing is founded this time.
	if (type == INVALID_INDUSTRYTYPE || !IsOfThisTime(GetIndustrySpec(type)->behaviour)) return;
	for (int i = 0; i < TRIES; i++) {
		const Industry *founded = CreateNewIndustry(RandomTile(), type);
		if (founded == nullptr) continue;
		AnnounceNewIndustry(founded);
		return;
	}
}

void IndustryDailyLoop()
{
	// The counter holds 65536ths of a change and carries the rest over to the next day. An
	// increment of 98304 gives 1 change on the first day, with 32768 left, and 2 on the second,
	// with nothing left.
	_economy.industry_change_counter += _economy.industry_change_increment;
	const uint32_t changes = _economy.industry_change_counter >> 16;
	_economy.industry_change_counter &= 0xFFFF;
	if (changes == 0) return;

	{
		const ActAs nobody(OWNER_NONE);
		OrdersByStation orders;
		for (uint32_t change = 0; change < changes; change++) {
			if (Chance16(3, 100)) {
				FoundIndustry();
			} else if (Industry *i = Industry::GetRandom(); i != nullptr) {
				// Does nothing for a type with smooth production, as that one changes in the
				// monthly loop.
				ProductionChange(i, false, orders).Run();
				SetWindowDirty(WCL_INDUSTRY_VIEW, i->index);
			}
		}
	}
	InvalidateWindowData(WCL_INDUSTRY_DIRECTORY, 0, 1);
}
