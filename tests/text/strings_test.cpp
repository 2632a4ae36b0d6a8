/** The formatter: every text of the game, numbers and money, plurals, genders and cases, and texts that mean harm. */
#include <gtest/gtest.h>

#include "base/date_type.h"
#include "base/string_func.h"
#include "cargo/cargotype.h"
#include "catalogue/texts/cargo.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/company.h"
#include "catalogue/texts/menu.h"
#include "catalogue/texts/music.h"
#include "catalogue/texts/smallmap.h"
#include "catalogue/texts/timetable.h"
#include "company/company_base.h"
#include "settings/climate_type.h"
#include "settings/currency.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "support/test_language.h"
#include "support/texts.h"
#include "text/control_codes.h"
#include "text/numbers.h"
#include "text/plural_rules.h"
#include "text/strings_func.h"

// Negative money is shown between these two: one colour code before the sign, and after the digits
// the code that brings back the colour used before.
static const std::string RED = Code(SCC_COLOUR + 3);
static const std::string PREVIOUS = Code(SCC_PREVIOUS_COLOUR);

/** Formats a text of the test's own. */
static std::string Compose(const std::string &text, std::vector<StringParameter> args = {})
{
	// The text itself becomes parameter 0, which TXT_COMMON_RAW_TEXT shows, so the codes inside it
	// read the test's own parameters from 1 on.
	args.insert(args.begin(), StringParameter(text));
	return GetStringWithArgs(TXT_COMMON_RAW_TEXT, args);
}

// Some codes read two parameters: SCC_ZEROFILL_NUM takes the number first and then its count of
// digits, so 7 and 3 give "007".
static std::string Compose(StringControlCode code, int64_t value, uint64_t second = 0)
{
	return Compose(Code(code), {StringParameter(static_cast<uint64_t>(value)), StringParameter(second)});
}

TEST(Strings, NumbersAndMoney)
{
	// The rows sit at the edges of each format. Compact money rounds before it picks its unit:
	// 999,999,499 is still 999,999k, but 999,999,500 would round to 1,000,000k and so becomes
	// 1,000M. Bytes keep three digits, 5000 / 1024 being 4.88 and 20000 / 1024 being 19.5. The
	// lowest money comes out one short of INT64_MIN, because its positive counterpart doesn't fit
	// in 64 signed bits.
	const struct {
		StringControlCode code;
		int64_t value;
		std::string text;
	} cases[] = {
		{SCC_COMMA, 1234567, "1,234,567"},
		{SCC_COMMA, -1000, "-1,000"},
		{SCC_COMMA, 0, "0"},
		{SCC_COMMA, INT64_MIN, "-9,223,372,036,854,775,808"},
		{SCC_NUM, 1234567, "1234567"},
		{SCC_HEX, 0xBEEF, "0xbeef"},
		{SCC_CURRENCY, 1234567, "£1,234,567"},
		{SCC_CURRENCY, -5, RED + "-£5" + PREVIOUS},
		{SCC_CURRENCY, INT64_MIN, RED + "-£9,223,372,036,854,775,807" + PREVIOUS},
		{SCC_CURRENCY_COMPACT, 999999, "£999,999"},
		{SCC_CURRENCY_COMPACT, 1234567, "£1,235k"},
		{SCC_CURRENCY_COMPACT, 999999499, "£999,999k"},
		{SCC_CURRENCY_COMPACT, 999999500, "£1,000M"},
		{SCC_CURRENCY_COMPACT, INT64_MAX, "£9,223,372,036,854M"},
		{SCC_BYTES, 1023, "1023 B"},
		{SCC_BYTES, 5000, "4.88 KiB"},
		{SCC_BYTES, 20000, "19.5 KiB"},
		{SCC_BYTES, 5242880, "5.00 MiB"},
		{SCC_DATE_LONG, DAYS_TILL_ORIGINAL_BASE_YEAR, "1st Jan 1920"},
		{SCC_DATE_SHORT, DAYS_TILL_ORIGINAL_BASE_YEAR + 31, "February 1920"},
		{SCC_DATE_TINY, DAYS_TILL_ORIGINAL_BASE_YEAR + 31, "01-02-1920"},
		{SCC_DATE_ISO, DAYS_TILL_ORIGINAL_BASE_YEAR + 31, "1920-02-01"},
	};
	for (const auto &c : cases) EXPECT_EQ(Compose(c.code, c.value), c.text);
	EXPECT_EQ(Compose(SCC_ZEROFILL_NUM, 7, 3), "007");
	EXPECT_EQ(Compose(SCC_ZEROFILL_NUM, 0, 0), "");
}

TEST(Strings, EverybodyReadsTheirOwnUnits)
{
	const struct {
		uint8_t units;
		const char *speed, *weight;
	} cases[] = {
		{0, "100 mph", "1 tonne"},
		{1, "160 km/h", "1 tonne"},
		{2, "44 m/s", "1,000 kg"},
	};
	for (const auto &c : cases) {
		_settings_game.locale.units = c.units;
		EXPECT_EQ(Compose(SCC_VELOCITY, 160), c.speed);
		EXPECT_EQ(Compose(SCC_WEIGHT, 1), c.weight);
		// The way back starts from the speed as shown, not from the internal one. In m/s several
		// internal speeds share one number, so an internal speed can't be expected to return, but
		// what a player reads and types must.
		for (uint32_t speed = 0; speed < 2048; speed++) {
			const uint32_t shown = ConvertSpeedToDisplaySpeed(speed);
			EXPECT_EQ(ConvertSpeedToDisplaySpeed(ConvertDisplaySpeedToSpeed(shown)), shown);
		}
	}
	// The units are still those of the last row. The result, 5,000,000,000, is more than 32 bits
	// hold, so the product has to be made in 64.
	EXPECT_EQ(Compose(SCC_WEIGHT, 5'000'000), "5,000,000,000 kg");

	/* The title screen shows the currency of the next game. */
	_settings_game.locale.currency = 9;
	_game_mode = GM_MENU;
	EXPECT_EQ(Compose(SCC_CURRENCY, 100), "£100");
	_game_mode = GM_NORMAL;
	EXPECT_EQ(Compose(SCC_CURRENCY, 100), "1,100\u00A0kr");
	// Money has a separator of its own, which takes the place of the comma once it is set.
	_settings_game.locale.digit_group_separator_currency = ".";
	EXPECT_EQ(Compose(SCC_CURRENCY, 100), "1.100\u00A0kr");
}

/** Parameters that suit the codes of a wording. */
static std::vector<StringParameter> MakeParameters(std::string_view wording, uint64_t number)
{
	// All slots start as the number, so codes that count or calculate find it wherever they read.
	// The loop below then replaces those slots that a code reads as a text.
	std::vector<StringParameter> args(NUM_STRING_PARAMETERS, StringParameter(number));
	size_t next = 0;
	for (size_t brace; (brace = wording.find('{')) != std::string_view::npos;) {
		wording.remove_prefix(brace + 1);
		const std::string_view inside = wording.substr(0, wording.find('}'));
		// ARG_INDEX moves the place of reading instead of reading: after "{ARG_INDEX 1}", the next
		// code that wants a text finds TXT_CARGO_COAL in args[1].
		if (inside.starts_with("ARG_INDEX ")) next = std::stoul(std::string(inside.substr(10)));
		for (const ControlCodeInfo &info : CONTROL_CODES) {
			// The whole inside of the braces must match, so a code written with an argument, such
			// as a plural with its forms, matches none here and takes no slot.
			if (inside != info.name) continue;
			if (info.kind == ParameterKind::TEXT) args[next] = StringParameter(TXT_CARGO_COAL);
			if (info.kind == ParameterKind::RAW) args[next] = StringParameter(std::string("raw"));
			next += info.parameters;
		}
	}
	return args;
}

TEST(Strings, EveryTextUnderEveryPluralRule)
{
	const LanguageFolder folder;
	for (int rule = 0; rule < PLURAL_RULES; rule++) {
		// Directions alternate with the rules, so both are covered without a second round through
		// all texts.
		const std::string direction = rule % 2 == 0 ? "left to right" : "right to left";
		folder.Speak("plural rule : " + std::to_string(rule) + "\ndirection : " + direction);
		for (const catalogue::Wording &wording : folder.english.wordings) {
			// A text that stands for a run of numbers is worded as name+offset. The catalogue
			// knows the name alone, so the offset is cut off and added to the number it finds.
			// Without a plus, substr gets npos and keeps the whole name.
			const size_t plus = wording.name.find('+');
			const size_t offset = plus == std::string::npos ? 0 : std::stoul(wording.name.substr(plus + 1));
			const StringID string =
				static_cast<StringID>(folder.texts.Find(wording.name.substr(0, plus))->number + offset);
			for (uint64_t number : {0, 1, 2, 5, 21}) {
				const std::string text = GetStringWithArgs(string, MakeParameters(wording.text, number));
				// Texts that begin with a code and end with a name code may come out empty, since
				// a number like 21 need not belong to anything that has a name.
				const bool names_only =
					wording.text.empty() || (wording.text[0] == '{' && wording.text.ends_with("_NAME}"));
				EXPECT_TRUE(!text.empty() || names_only) << wording.name;
				for (WChar c : Utf8View(text)) {
					// Of the control codes, just those for font size and colour may be left for
					// the drawing code. Any other one in the result was not carried out, and a
					// brace means that a code was never translated.
					const bool drawn = c < SCC_SETX || c > SCC_LAST || c == SCC_SMALLFONT || c == SCC_LARGEFONT ||
									   (c >= SCC_COLOUR && c <= SCC_PREVIOUS_COLOUR);
					EXPECT_TRUE(drawn && c != '{') << wording.name << ": " << text;
				}
			}
		}
	}
}

TEST(Strings, PluralsGendersAndCases)
{
	const LanguageFolder folder;
	// {IS} tells the gender of a text without showing anything, {GENDER 0} picks its word by the
	// gender of parameter 0, and {CASE} asks the text after it for the form named in square
	// brackets. Rule 6 has three forms, so {PLURAL} lists three words.
	folder.Speak("plural rule : 6\n"
				 "genders : m f n\n"
				 "cases : genitive dative\n"
				 "TXT_CARGO_COAL : {IS f}Kohle\n"
				 "TXT_CARGO_MAIL[genitive] : der Post\n"
				 "TXT_CARGO_MAIL[dative] : mit Post\n"
				 "TXT_CARGO_MAIL : {IS f}Post\n"
				 "TXT_CARGO_STEEL : {IS m}Stahl\n"
				 "TXT_CARGO_GOLD : {IS n}Gold\n"
				 "TXT_MENU_INTRO_DIFFICULTY : {GENDER 0 \"der\" \"die\" \"das\"} {STRING}\n"
				 "TXT_SMALLMAP_CAPTION : Wert {CASE genitive}{STRING}\n"
				 "TXT_MUSIC_PLAYLIST_NAME : Zug {CASE dative}{STRING}\n"
				 "TXT_TIMETABLE_DAYS : {COMMA} {PLURAL 0 \"den\" \"dny\" \"dni\"}\n");

	const struct {
		StringID text;
		uint64_t value;
		const char *expected;
	} cases[] = {
		{TXT_MENU_INTRO_DIFFICULTY, TXT_CARGO_COAL, "die Kohle"},
		{TXT_MENU_INTRO_DIFFICULTY, TXT_CARGO_MAIL, "die Post"},
		{TXT_MENU_INTRO_DIFFICULTY, TXT_CARGO_STEEL, "der Stahl"},
		{TXT_MENU_INTRO_DIFFICULTY, TXT_CARGO_GOLD, "das Gold"},
		{TXT_MENU_INTRO_DIFFICULTY, TXT_CARGO_OIL, "der Oil"}, // says no gender: the first
		{TXT_SMALLMAP_CAPTION, TXT_CARGO_MAIL, "Wert der Post"},
		{TXT_MUSIC_PLAYLIST_NAME, TXT_CARGO_MAIL, "Zug mit Post"},
		{TXT_MUSIC_PLAYLIST_NAME, TXT_CARGO_COAL, "Zug Kohle"}, // has no such form
		{TXT_TIMETABLE_DAYS, 1, "1 den"},
		{TXT_TIMETABLE_DAYS, 3, "3 dny"},
		{TXT_TIMETABLE_DAYS, 12, "12 dni"},
		{TXT_TIMETABLE_DAYS, 21, "21 den"},
	};
	// Texts that this language doesn't word keep their English: oil appears as "Oil", and without
	// a gender it gets the first article.
	for (const auto &c : cases) {
		SetDParam(0, c.value);
		EXPECT_EQ(GetString(c.text), c.expected);
	}

	/* A case is for the next text only, and passengers have none. */
	SetupCargoForClimate(CLIMATE_TEMPERATE);
	// Case 2 is the dative, counted from 1. The cargo amount reads two parameters, cargo 0 and
	// amount 7, and uses up the case although it has no form for it. So the mail after it is
	// "Post" and not "mit Post".
	const std::string passengers_and_mail = Code(SCC_SET_CASE, "\x02") + Code(SCC_CARGO_AMOUNT) + Code(SCC_STRING);
	EXPECT_EQ(Compose(passengers_and_mail, {StringParameter(0), StringParameter(7), StringParameter(TXT_CARGO_MAIL)}),
		"7 passengersPost");
}

TEST(Strings, EveryRuleCountsItsOwnWay)
{
	/* The forms for 0, 1, 2, 3, 5, 11, 12, 21, 22, 101 and 102. */
	const char *forms[PLURAL_RULES] = {
		"10111111111",
		"00000000000",
		"00111111111",
		"20111110101",
		"20122444444",
		"20111220101",
		"20112220101",
		"20112222121",
		"30123333301",
		"10111110101",
		"20112222222",
		"00101010101",
		"10111223331",
	};
	for (int rule = 0; rule < PLURAL_RULES; rule++) {
		std::string chosen;
		for (uint64_t n : {0, 1, 2, 3, 5, 11, 12, 21, 22, 101, 102}) chosen += std::to_string(GetPluralForm(rule, n));
		EXPECT_EQ(chosen, forms[rule]) << rule;
	}
	// A rule that doesn't exist gives the first form, so a text is still shown.
	EXPECT_EQ(GetPluralForm(200, 5), 0);
}

TEST(Strings, TextsFromOutsideGiveNoOrders)
{
	// A name loses its control codes but keeps the letters that follow them: the "A" after
	// SCC_SETX stays. Braces are plain letters at this point, because they mean something only
	// when a language is compiled.
	const std::string name =
		"Ann" + Code(SCC_STRING) + Code(SCC_SETX, "A") + Code(SCC_COLOUR + 3) + " {STRING} " + Code(0xE2AC);
	SetDParamStr(0, name);
	// A code that survived in the name would read this parameter and show "Coal".
	SetDParam(1, TXT_CARGO_COAL);
	EXPECT_EQ(GetString(TXT_COMMON_RAW_TEXT), "AnnA {STRING} " + Code(0xE2AC));

	// A composed text comes from the game itself and keeps its codes, so SCC_STRING now reads
	// parameter 1, which still holds the coal.
	SetDParamComposed(0, "Ann carries " + Code(SCC_STRING));
	EXPECT_EQ(GetString(TXT_COMMON_RAW_TEXT), "Ann carries Coal");

	_settings_game.locale.currency = CUSTOM_CURRENCY_ID;
	_game_mode = GM_NORMAL;
	// If the code in the prefix were obeyed, showing an amount would show an amount again, without
	// end. It is dropped, and "T " remains.
	_currency_specs[CUSTOM_CURRENCY_ID].prefix = Code(SCC_CURRENCY) + "T ";
	_currency_specs[CUSTOM_CURRENCY_ID].suffix.clear();
	EXPECT_EQ(Compose(SCC_CURRENCY, 3), "T 3");
}

TEST(Strings, BrokenTextsEnd)
{
	// These lists break off before their content is complete. Reading must stop at the end of the
	// text and keep the "x" that came before.
	EXPECT_EQ(Compose("x" + Code(SCC_PLURAL_LIST)), "x");
	EXPECT_EQ(Compose("x" + Code(SCC_PLURAL_LIST, "\x07\xFF\xFF")), "x");
	EXPECT_EQ(Compose("x" + Code(SCC_SWITCH_CASE, "\x05\x01\xFF\xFFy")), "x");
	// Index 200 lies far beyond the parameters given. What is read there counts as 0, which is no
	// text for SCC_STRING1 and a plain 0 for SCC_NUM.
	EXPECT_EQ(Compose("x" + Code(SCC_ARG_INDEX, "\xC8") + Code(SCC_STRING1) + Code(SCC_NUM)), "x(undefined)0");

	std::string itself; // a text that contains itself
	InlineString(itself, TXT_COMMON_RAW_TEXT);
	// Each parameter shows the raw text twice, and each of those shows a parameter again, so every
	// level doubles the work: ten levels make 1024 texts. A limit has to end this, and the result
	// is then empty.
	std::vector<StringParameter> args(NUM_STRING_PARAMETERS, StringParameter(itself + itself));
	EXPECT_EQ(GetStringWithArgs(TXT_COMMON_RAW_TEXT, args), "");
	EXPECT_EQ(GetString(0), "(undefined)");
	EXPECT_EQ(GetString(0x2800 - 1), "(undefined)") << "no such number in the pack";
}

/* Add-ons fill parameters with whatever they have calculated. */
TEST(Strings, CodesTakeEveryNumber)
{
	constexpr int64_t NUMBERS[] = {0, -1, 0xFFFF, INT32_MAX, INT32_MIN, UINT32_MAX, INT64_MAX, INT64_MIN};
	for (unsigned code = SCC_SETX; code <= SCC_LAST; code++) {
		for (const int64_t first : NUMBERS) {
			for (const int64_t second : NUMBERS) {
				const std::string text = Compose(static_cast<StringControlCode>(code), first, second);
				// The limit finds numbers that are taken for a length. As the second parameter of
				// SCC_ZEROFILL_NUM, INT32_MAX would ask for two billion digits.
				EXPECT_LT(text.size(), 200u) << std::hex << code << ' ' << first << ' ' << second;
			}
		}
	}
}

TEST(Strings, ParametersMakeRoom)
{
	SetDParam(0, 7);
	SetDParamStr(1, "eight");
	// All parameters move up by two, 0 to 2 and 1 to 3, with their texts. The places in front can
	// then be filled without losing the 7.
	InjectDParam(2);
	SetDParam(0, 1);
	EXPECT_EQ(GetDParam(2), 7u);
	EXPECT_EQ(_decode_parameters[3].text, "eight");
}

TEST(Strings, CompaniesAndPeopleAreNamedBySeeds)
{
	EXPECT_EQ(GetString(TXT_COMPANY_GENERATED_NAME_COMIC, {12}), "Getout & Pushit Ltd.");
	// Seed 12 still has a name, 13 has none and gives an empty text.
	EXPECT_EQ(GetString(TXT_COMPANY_GENERATED_NAME_COMIC, {13}), "");
	EXPECT_EQ(GetString(TXT_COMPANY_GENERATED_NAME_SURNAME, {0xFF0000}), "Watkins & Co.");
	// Each byte of the seed picks one part: the lowest the first initial, the middle one the
	// second, the third the surname. 0x0000FF gives W, A and Adams; with 0xFF in the middle there
	// is no second initial, as in the next line.
	EXPECT_EQ(GetString(TXT_COMPANY_GENERATED_PRESIDENT_NAME, {0x0000FF}), "W. A. Adams");
	EXPECT_EQ(GetString(TXT_COMPANY_GENERATED_PRESIDENT_NAME, {0xFFFF00}), "A. Watkins");
	_settings_game.game_creation.landscape = 3;
	EXPECT_EQ(GetString(TXT_COMPANY_GENERATED_PRESIDENT_NAME, {0xFFFF00}), "A. Nutkins");
	_settings_game.game_creation.landscape = 0;
}

TEST(Strings, CompaniesSayWhatTheyAreCalled)
{
	Company *c = Company::Create(TXT_COMPANY_GENERATED_NAME_SURNAME);
	SetDParam(0, c->index);
	EXPECT_EQ(GetString(TXT_COMMON_NAME_OF_COMPANY), "Adams & Co.");
	// The name is stored with its code and loses it when it is shown.
	c->custom_name = "Blue" + Code(SCC_CURRENCY) + " Line";
	EXPECT_EQ(GetString(TXT_COMMON_NAME_OF_COMPANY), "Blue Line");
	EXPECT_EQ(Compose(SCC_COMPANY_NUM, c->index), "(Company 1)");
	// This deletes the company, so c must not be used afterwards. Parameter 0 still holds its
	// index, and a text that refers to it has to cope.
	_company_pool.CleanPool();
	EXPECT_EQ(GetString(TXT_COMMON_NAME_OF_COMPANY), "") << "news outlive companies";
}
