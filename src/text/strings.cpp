/**
 * The formatter: copies a text and obeys the codes in it.
 *
 * Texts come from language packs and add-ons, so nothing here trusts them: reading past the end of a text or of its
 * parameters gives zeros, and texts that contain each other come to an end.
 */
#include "text/strings_func.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

#include "base/date_func.h"
#include "base/string_func.h"
#include "base/version.h"
#include "catalogue/texts/cargo.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/date.h"
#include "catalogue/texts/newgrf.h"
#include "catalogue/texts/option.h"
#include "catalogue/texts/screenshot.h"
#include "catalogue/texts/townname.h"
#include "catalogue/texts/unit.h"
#include "gfx/gfx_func.h"
#include "gfx/screenshot.h"
#include "text/addon_texts.h"
#include "text/control_codes.h"
#include "text/generated_names.h"
#include "text/language.h"
#include "text/names.h"
#include "text/numbers.h"
#include "text/plural_rules.h"
#include "text/text_reader.h"

// GetString reads these for the outermost text only. Texts inside it get views or lists of their
// own, so writing a text leaves this array unchanged.
std::array<StringParameter, NUM_STRING_PARAMETERS> _decode_parameters;

namespace {

using Parameters = std::span<const StringParameter>;

/** How many texts one text may contain, in each other or side by side. */
constexpr int MAX_NESTED_TEXTS = 1000;
/** No text grows much longer, in bytes: one with a thousand long ones in it would hold up whoever shows it. */
constexpr size_t MAX_LENGTH = 10'000;

/** From here on a tab holds no texts of languages, only such that the program makes. */
constexpr StringID FIRST_PROGRAM_TEXT = 0x70E4;
// Not part of the run: 0x7800 >> 11 is 15, the tab that IsOldCustomName looks for.
constexpr StringID END_PROGRAM_TEXTS = 0x7800;

// The pictures stand in the order of the facility bits: facilities 5, with bits 0 and 2 set, shows
// 0xE2B4 and 0xE2B6.
constexpr WChar FIRST_FACILITY_PICTURE = 0xE2B4;

constexpr uint8_t CT_INVALID = 0xFF; ///< no cargo

/** A text that is being written. */
struct Frame {
	const StringParameter &Next()
	{
		// It is static because a reference to it is handed out. At the end `next` stays where it
		// is, and an index that SCC_ARG_INDEX set too high ends up here as well.
		static const StringParameter NOTHING;
		return this->next < this->args.size() ? this->args[this->next++] : NOTHING;
	}
	uint64_t Number() { return this->Next().number; }

	/** The parameters that are left for a text inside this one. */
	Parameters Rest() const { return this->args.subspan(std::min(this->next, this->args.size())); }

	/** The case that was asked for the text that comes now. */
	uint8_t TakeCase() { return std::exchange(this->next_case, 0); }

	/** Puts a value in the place of the next parameter. */
	void Replace(uint64_t value)
	{
		// The parameters belong to the caller, so they are copied before one is changed. The copy
		// is made before `owned` is overwritten, because after an earlier call `args` already
		// looks into `owned`. `next` does not move: the code that follows reads the value as if
		// the caller had passed it.
		std::vector<StringParameter> changed(this->args.begin(), this->args.end());
		if (changed.size() <= this->next) changed.resize(this->next + 1);
		changed[this->next] = StringParameter(value);
		this->owned = std::move(changed);
		this->args = this->owned;
	}

	TextReader reader;
	// Only a view: whoever starts a text keeps its parameters alive until it is written. After
	// Replace it points into this frame's own `owned`, so a frame must not be copied then.
	Parameters args;
	uint8_t text_case; ///< of this text
	size_t next = 0;
	// Set by SCC_SET_CASE and used up by the next insertion that takes a case; 0 is the usual one.
	uint8_t next_case = 0;
	std::vector<StringParameter> owned;
};

// Writes one whole text, with all the texts inside it, into a single `out`. Text finds the words
// for a number, FormatString walks through them and hands each code to Obey, and the codes that
// insert texts lead back to Text. Each text has its own Frame, while `out` and the count of texts
// are shared, so the limits hold for the whole and not for each level.
class Formatter {
public:
	/** Writes a text by its number. */
	void Text(StringID string, Parameters args, uint8_t text_case);

	/** Writes a text and what its codes ask for. */
	void FormatString(std::string_view text, Parameters args, uint8_t text_case);

	std::string out;

private:
	void Obey(WChar code, Frame &frame);

	/* These obey the codes of one kind, and say whether a code was of theirs. */
	bool InsertName(WChar code, Frame &frame);
	bool InsertText(WChar code, Frame &frame);
	bool InsertValue(WChar code, Frame &frame);
	bool ChooseForm(WChar code, Frame &frame);

	void Insert(const Naming &naming, uint8_t text_case = 0);
	void InsertMeasure(Measure measure, Frame &frame);
	void InsertCargoAmount(Frame &frame);
	void InsertDate(WChar code, Date date);
	uint8_t GetGender(WChar code, Parameters args);

	int nested = 0;           ///< texts written so far
	// Set just in the second formatter that GetGender makes. In others the gender mark is read and
	// dropped, so it does not reach the screen.
	bool keep_gender = false; ///< somebody asks for the gender of a text
};

/** Texts that the program writes itself; nothing for the others. */
std::optional<std::string> MakeProgramText(StringID string, Parameters args)
{
	// Generated names take their seed from the first parameter; without parameters it is 0.
	const uint32_t seed = args.empty() ? 0 : static_cast<uint32_t>(args[0].number);
	auto in_run = [string](StringID first, size_t count) { return string >= first && string < first + count; };

	if (in_run(TXT_TOWNNAME_GENERATED, TOWN_NAME_GENERATORS))
		return GenerateTownNameString(string - TXT_TOWNNAME_GENERATED, seed);
	if (in_run(TXT_OPTION_LANGUAGE_NAME, MAX_LANGUAGES)) {
		const size_t index = string - TXT_OPTION_LANGUAGE_NAME;
		// An index past the list gives an empty text, not nullopt, which would make the caller
		// look the number up in the language pack.
		if (index >= _dynlang.entries.size()) return "";
		const bool current = static_cast<int>(index) == _dynlang.current;
		return current ? GetCurrentLanguage().native_name : _dynlang.entries[index].english_name;
	}
	if (in_run(TXT_OPTION_RESOLUTION, 32)) {
		const size_t index = string - TXT_OPTION_RESOLUTION;
		if (index >= _resolutions.size()) return "";
		return str_fmt("%ux%u", static_cast<unsigned>(_resolutions[index].width),
			static_cast<unsigned>(_resolutions[index].height));
	}
	if (in_run(TXT_SCREENSHOT_FORMAT_NAME, 32)) {
		const int index = string - TXT_SCREENSHOT_FORMAT_NAME;
		return index < _num_screenshot_formats ? GetScreenshotFormatDesc(index) : "";
	}
	// Tested last, so a number that also lies in one of the runs above is answered there.
	if (in_run(FIRST_PROGRAM_TEXT, END_PROGRAM_TEXTS - FIRST_PROGRAM_TEXT)) return GetSpecialNameString(string, seed);
	return std::nullopt;
}

/** Old savegames kept names under numbers of their own; loading turns them into texts, so none is left. */
bool IsOldCustomName(StringID string) { return string >> 11 == 15; }

void Formatter::Text(StringID string, Parameters args, uint8_t text_case)
{
	// The count goes up for refused texts too and is not lowered on return. A text that contains
	// itself twice therefore stops after 1000 texts, not after 1000 levels with ever more
	// branches.
	if (++this->nested > MAX_NESTED_TEXTS) return;
	if (string == 0) string = TXT_COMMON_UNDEFINED;
	// These numbers stand for others at the same distance from TXT_NEWGRF_CALLBACK_TEXT: the sixth
	// here is the sixth there. The swap comes first, so that the result is looked up like any
	// other number.
	if (string >= TXT_NEWGRF_CURRENT_FILE_TEXT && string < TXT_NEWGRF_CURRENT_FILE_TEXT + 0x400) {
		string = GetGRFStringID(0, TXT_NEWGRF_CALLBACK_TEXT + (string - TXT_NEWGRF_CURRENT_FILE_TEXT));
	}

	if (std::optional<std::string> text = MakeProgramText(string, args); text.has_value()) {
		// Made texts are added as they are; codes in them are not obeyed here.
		this->out += *text;
	} else if (IsOldCustomName(string)) {
		DEBUG(misc, 0, "Incorrect conversion of custom name string.");
	} else {
		// The asked case reaches texts of the language only; those from add-ons are written in the
		// usual one.
		this->FormatString(GetStringPtr(string), args, string >= TXT_NEWGRF_TEXT ? 0 : text_case);
	}
}

void Formatter::FormatString(std::string_view text, Parameters args, uint8_t text_case)
{
	Frame frame{.reader = TextReader(text), .args = args, .text_case = text_case};
	while (const WChar c = frame.reader.Character()) {
		// Checked before each character, so one code may still carry the text past the limit.
		// Inner texts write to the same `out`, so once it is full the outer ones stop at their
		// next character too.
		if (this->out.size() >= MAX_LENGTH) return;
		if (c >= SCC_SETX && c <= SCC_LAST) {
			this->Obey(c, frame);
		} else {
			Utf8Append(this->out, c);
		}
	}
}

void Formatter::Obey(WChar code, Frame &frame)
{
	if (code >= SCC_NEWGRF_FIRST && code <= SCC_NEWGRF_LAST) {
		// An add-on's code is turned into one of the ordinary codes, and the call also gets the
		// output and the unread rest of the text. A value that comes back takes the place of the
		// next parameter, where the mapped code finds it. Zero means that nothing is left to do,
		// and a code that is still an add-on's is dropped.
		const NewGRFStringCode mapped = RemapNewGRFStringControlCode(code, this->out, frame.reader.rest);
		if (mapped.value.has_value()) frame.Replace(*mapped.value);
		code = mapped.code;
		if (code == 0 || code >= SCC_NEWGRF_FIRST) return;
	}

	switch (code) {
		case SCC_SETX:
		case SCC_SETXY:
			Utf8Append(this->out, code);
			// The offsets travel with the code to whoever draws. They must be taken as bytes here,
			// or the loop would read them as characters of the text.
			this->out += static_cast<char>(frame.reader.Byte());
			if (code == SCC_SETXY) this->out += static_cast<char>(frame.reader.Byte());
			break;

		case SCC_REVISION: this->out += _quarvex_revision; break;

		case SCC_STATION_FEATURES: {
			static constexpr int FACILITIES = 5; // train, lorry, bus, aircraft, ship
			const uint64_t facilities = frame.Number();
			for (int i = 0; i < FACILITIES; i++) {
				if (facilities >> i & 1) Utf8Append(this->out, FIRST_FACILITY_PICTURE + i);
			}
			break;
		}

		default:
			// Each of these returns false before it reads anything, so a code can be offered to
			// the next one with the frame unchanged.
			if (this->InsertName(code, frame) || this->InsertText(code, frame) || this->InsertValue(code, frame)) break;
			if (this->ChooseForm(code, frame)) break;
			/* What is left tells how to draw. */
			if (code <= SCC_PREVIOUS_COLOUR) Utf8Append(this->out, code);
			break;
	}
}

bool Formatter::InsertName(WChar code, Frame &frame)
{
	switch (code) {
		case SCC_COMPANY_NUM: this->Insert(GetCompanyNumberNaming(static_cast<uint32_t>(frame.Number()))); break;
		case SCC_WAYPOINT_NAME: this->Insert(GetWaypointNaming(static_cast<uint32_t>(frame.Number()))); break;
		case SCC_STATION_NAME: this->Insert(GetStationNaming(static_cast<uint16_t>(frame.Number()))); break;
		case SCC_TOWN_NAME: this->Insert(GetTownNaming(static_cast<uint32_t>(frame.Number()))); break;
		case SCC_GROUP_NAME: this->Insert(GetGroupNaming(static_cast<uint32_t>(frame.Number()))); break;
		case SCC_VEHICLE_NAME: this->Insert(GetVehicleNaming(static_cast<uint32_t>(frame.Number()))); break;
		case SCC_SIGN_NAME: this->Insert(GetSignNaming(static_cast<uint32_t>(frame.Number()))); break;
		case SCC_COMPANY_NAME: this->Insert(GetCompanyNaming(static_cast<uint32_t>(frame.Number()))); break;
		case SCC_PRESIDENT_NAME: this->Insert(GetPresidentNaming(static_cast<uint32_t>(frame.Number()))); break;
		case SCC_ENGINE_NAME: this->Insert(GetEngineNaming(static_cast<uint16_t>(frame.Number()))); break;
		case SCC_INDUSTRY_NAME: {
			// The industry's name is the one here that takes the requested case; the other names
			// leave it for a later insertion.
			const Naming industry = GetIndustryNaming(static_cast<uint32_t>(frame.Number()));
			this->Insert(industry, frame.TakeCase());
			break;
		}

		default: return false;
	}
	return true;
}

bool Formatter::InsertText(WChar code, Frame &frame)
{
	switch (code) {
		case SCC_STRING1:
		case SCC_STRING2:
		case SCC_STRING3:
		case SCC_STRING4:
		case SCC_STRING5:
		case SCC_STRING: {
			// Read in a statement of its own, because Rest must start behind this number and the
			// order in which arguments are evaluated is not fixed.
			const StringID string = static_cast<StringID>(frame.Number());
			this->Text(string, frame.Rest(), frame.TakeCase());
			// The inner text reads its parameters through a view, which does not move this frame.
			// The numbered codes therefore skip them here: with SCC_STRING2 and the parameters
			// text, a, b, c, the outer text goes on at c. After SCC_STRING it goes on at a, the
			// first one the inner text saw.
			if (code != SCC_STRING) frame.next += code - SCC_STRING1 + 1;
			break;
		}
		// The number stands in the text itself, as InlineString writes it, so no parameter is used
		// up.
		case SCC_STRING_ID: this->Text(static_cast<StringID>(frame.reader.Character()), frame.Rest(), 0); break;
		case SCC_RAW_STRING: {
			const std::string &text = frame.Next().text;
			// FormatString does not count texts, so the count is kept here. The inserted text
			// inherits the case of the one around it.
			if (++this->nested <= MAX_NESTED_TEXTS) this->FormatString(text, frame.Rest(), frame.text_case);
			break;
		}

		default: return false;
	}
	return true;
}

bool Formatter::InsertValue(WChar code, Frame &frame)
{
	switch (code) {
		case SCC_CURRENCY_COMPACT: FormatGenericCurrency(this->out, static_cast<int64_t>(frame.Number()), true); break;
		case SCC_CURRENCY: FormatGenericCurrency(this->out, static_cast<int64_t>(frame.Number()), false); break;

		case SCC_CARGO: {
			const uint8_t cargo = static_cast<uint8_t>(frame.Number());
			this->Text(
				cargo == CT_INVALID ? TXT_CARGO_NOT_AVAILABLE : GetCargoTexts(cargo).quantifier, frame.Rest(), 0);
			// The phrase read the amount through its own view, so it is skipped here. The code
			// thus uses up two parameters, also when there is no cargo.
			frame.next++;
			break;
		}
		case SCC_CARGO_AMOUNT: this->InsertCargoAmount(frame); break;

		case SCC_POWER: this->InsertMeasure(Measure::POWER, frame); break;
		case SCC_VOLUME: this->InsertMeasure(Measure::VOLUME, frame); break;
		case SCC_VOLUME_SHORT: this->InsertMeasure(Measure::VOLUME_SHORT, frame); break;
		case SCC_WEIGHT: this->InsertMeasure(Measure::WEIGHT, frame); break;
		case SCC_WEIGHT_SHORT: this->InsertMeasure(Measure::WEIGHT_SHORT, frame); break;
		case SCC_FORCE: this->InsertMeasure(Measure::FORCE, frame); break;
		case SCC_VELOCITY: this->InsertMeasure(Measure::VELOCITY, frame); break;

		case SCC_DATE_TINY:
		case SCC_DATE_SHORT:
		case SCC_DATE_LONG:
		case SCC_DATE_ISO: this->InsertDate(code, static_cast<Date>(frame.Number())); break;

		case SCC_COMMA: FormatCommaNumber(this->out, static_cast<int64_t>(frame.Number())); break;
		case SCC_NUM: FormatNumber(this->out, static_cast<int64_t>(frame.Number()), ""); break;
		case SCC_ZEROFILL_NUM: {
			// The number comes first and its width second; two statements keep that order.
			const int64_t number = static_cast<int64_t>(frame.Number());
			FormatNumber(this->out, number, "", frame.Number());
			break;
		}
		case SCC_HEX: this->out += str_fmt("0x%llx", static_cast<unsigned long long>(frame.Number())); break;
		case SCC_BYTES: FormatBytes(this->out, static_cast<int64_t>(frame.Number())); break;

		default: return false;
	}
	return true;
}

bool Formatter::ChooseForm(WChar code, Frame &frame)
{
	switch (code) {
		case SCC_PLURAL_LIST: {
			// A place counted from the first parameter of this text, not from the next one. The
			// number can thus be shown before or after the word that depends on it, and `next`
			// does not move.
			const size_t place = frame.reader.Byte();
			const int64_t number = place < frame.args.size() ? static_cast<int64_t>(frame.args[place].number) : 0;
			// The sign does not matter for the form: -1 counts like 1.
			const uint64_t magnitude = number < 0 ? 0 - static_cast<uint64_t>(number) : static_cast<uint64_t>(number);
			this->out += frame.reader.ChooseForm(GetPluralForm(GetCurrentLanguage().plural_rule, magnitude));
			break;
		}
		case SCC_GENDER_LIST: {
			// The gender is that of what another code would insert: the first byte names that code
			// by its distance from SCC_SETX, the second the parameter it starts from.
			const WChar asked = SCC_SETX + frame.reader.Byte();
			// A view may start at the end but not behind it; a place too far gives an empty one,
			// and the code then reads zeros.
			const size_t place = std::min<size_t>(frame.reader.Byte(), frame.args.size());
			this->out += frame.reader.ChooseForm(this->GetGender(asked, frame.args.subspan(place)));
			break;
		}
		case SCC_GENDER_INDEX: {
			// Read before the test, so that the byte is gone from the text even when the mark is
			// dropped.
			const uint8_t gender = frame.reader.Byte();
			if (!this->keep_gender) break;
			Utf8Append(this->out, code);
			this->out += static_cast<char>(gender);
			break;
		}
		case SCC_ARG_INDEX: frame.next = frame.reader.Byte(); break;
		case SCC_SET_CASE: frame.next_case = frame.reader.Byte(); break;
		// This uses the case in which this text was asked for, not the one kept for the next
		// insertion.
		case SCC_SWITCH_CASE: frame.reader.SwitchCase(frame.text_case); break;

		default: return false;
	}
	return true;
}

void Formatter::Insert(const Naming &naming, uint8_t text_case)
{
	if (!naming.given.empty()) {
		// A player typed this name, so it must not bring codes into the text.
		this->out += DropControlCodes(naming.given);
	} else if (naming.text != 0) {
		// A text gets StringParameters, so the plain numbers are wrapped; the list has to live
		// until Text returns.
		const std::vector<StringParameter> args(naming.parameters.begin(), naming.parameters.end());
		this->Text(naming.text, args, text_case);
	}
}

void Formatter::InsertMeasure(Measure measure, Frame &frame)
{
	const Measured measured = ConvertMeasure(measure, static_cast<int32_t>(frame.Number()));
	const StringParameter value(measured.value);
	this->Text(measured.text, {&value, 1}, frame.TakeCase());
}

void Formatter::InsertCargoAmount(Frame &frame)
{
	const StringID unit = GetCargoTexts(static_cast<uint8_t>(frame.Number())).units_volume;
	// The cargo is used up by now, so InsertMeasure finds the amount as the next parameter and
	// shows it in the player's units.
	if (unit == TXT_UNIT_WORD_TONNES) return this->InsertMeasure(Measure::WEIGHT, frame);
	if (unit == TXT_UNIT_WORD_LITRES) return this->InsertMeasure(Measure::VOLUME, frame);

	const StringParameter &amount = frame.Next();
	frame.TakeCase(); // these units have none
	// An add-on's unit is a text with the amount as its parameter. For the others the number, a
	// space and the bare word are put together below.
	if (unit >= TXT_NEWGRF_TEXT && unit < TXT_NEWGRF_TEXT + 6144) return this->Text(unit, {&amount, 1}, 0);
	FormatCommaNumber(this->out, static_cast<int32_t>(amount.number));
	this->out += ' ';
	this->out += GetStringPtr(unit);
}

void Formatter::InsertDate(WChar code, Date date)
{
	const YearMonthDay ymd = ConvertDateToYMD(date);
	const StringParameter year(static_cast<uint64_t>(ymd.year));
	// Months count from 0 and days from 1: for 1 February the long form takes the texts
	// TXT_DATE_DAY_1 + 0 and TXT_DATE_MONTH_SHORT_JANUARY + 1, and the ISO form "01" and "02".
	const uint64_t month = ymd.month;
	switch (code) {
		case SCC_DATE_SHORT: {
			const StringParameter args[] = {TXT_DATE_MONTH_JANUARY + month, year};
			return this->Text(TXT_DATE_FORM_SHORT, args, 0);
		}
		case SCC_DATE_LONG: {
			const StringParameter args[] = {
				TXT_DATE_DAY_1 + uint64_t{ymd.day} - 1, TXT_DATE_MONTH_SHORT_JANUARY + month, year};
			return this->Text(TXT_DATE_FORM_LONG, args, 0);
		}
		default: {
			const StringParameter args[] = {
				StringParameter(str_fmt("%02i", ymd.day)), StringParameter(str_fmt("%02i", ymd.month + 1)), year};
			return this->Text(code == SCC_DATE_ISO ? TXT_DATE_FORM_ISO : TXT_DATE_FORM_TINY, args, 0);
		}
	}
}

// Lets a second formatter write what the code would insert and looks at the start of the result.
// If the gender mark stands first, the byte behind it is the answer; otherwise it is 0.
uint8_t Formatter::GetGender(WChar code, Parameters args)
{
	std::string asked;
	Utf8Append(asked, code);
	Formatter other;
	other.nested = this->nested + 1;
	other.keep_gender = true;
	if (other.nested <= MAX_NESTED_TEXTS) other.FormatString(asked, args, 0);
	// The count is taken over, so that texts written just to find a gender use up the same limit.
	this->nested = other.nested;

	TextReader answer(other.out);
	return answer.Character() == SCC_GENDER_INDEX ? answer.Byte() : 0;
}

} // namespace

// `n` has to be below NUM_STRING_PARAMETERS; it is not checked.
void SetDParam(size_t n, uint64_t value) { _decode_parameters[n] = StringParameter(value); }

uint64_t GetDParam(size_t n) { return _decode_parameters[n].number; }

void SetDParamStr(size_t n, std::string_view text) { _decode_parameters[n] = StringParameter(DropControlCodes(text)); }

void SetDParamComposed(size_t n, std::string text) { _decode_parameters[n] = StringParameter(std::move(text)); }

void InjectDParam(size_t amount)
{
	// Moved from the back, since the two ranges overlap. With 2, parameter 0 goes to place 2 and
	// the last two are lost; places 0 and 1 must be set before they are used.
	std::move_backward(_decode_parameters.begin(), _decode_parameters.end() - amount, _decode_parameters.end());
}

std::string GetString(StringID string) { return GetStringWithArgs(string, _decode_parameters); }

std::string GetStringWithArgs(StringID string, std::span<const StringParameter> args, uint8_t text_case)
{
	Formatter formatter;
	formatter.Text(string, args, text_case);
	// A member is not moved by a plain return; without this the text would be copied.
	return std::move(formatter.out);
}

std::string_view GetStringPtr(StringID string)
{
	// Add-on texts are counted from 0 in their own store. The codes are still in the result; Text
	// is what has them obeyed.
	return string >= TXT_NEWGRF_TEXT ? GetGRFStringPtr(string - TXT_NEWGRF_TEXT) : GetLanguagePackText(string);
}

void InlineString(std::string &text, StringID string)
{
	Utf8Append(text, SCC_STRING_ID);
	// Stored as one UTF-8 character, which SCC_STRING_ID reads back with Character.
	Utf8Append(text, string);
}

std::string DropControlCodes(std::string_view text)
{
	std::string plain;
	TextReader reader(text);
	while (const WChar c = reader.Character()) {
		if (c < SCC_SETX || c > SCC_LAST) Utf8Append(plain, c);
	}
	return plain;
}

// Both texts are written out with the parameters that are set, so these must stay the same during
// a sort. The order is that of the bytes.
bool StringIDSorter(StringID a, StringID b) { return GetString(a) < GetString(b); }
