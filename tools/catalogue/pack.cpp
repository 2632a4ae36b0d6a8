/**
 * Makes the file that the game reads from a language file.
 *
 * Every wording is held against the English one: a translation may leave a parameter out or show parameters in another
 * order, but it never reads one as something that it is not. So no language file can break the game.
 */
#include "tools/catalogue/pack.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <span>
#include <utility>

#include "base/string_func.h"
#include "text/control_codes.h"
#include "text/language_pack.h"
#include "text/plural_rules.h"

namespace catalogue {

namespace {

// Turns the wordings of one language into the bytes of its pack. MakeLanguagePack sorts the lines
// of English and of the language by text number and encodes the English wording of each number
// first. The Signature from that run is checked against texts.txt and then against the
// translation, and English itself is encoded where a translation is lacking. The encoded texts
// gather in tabs, which are written behind the header in the order of their numbers. Faults are
// thrown as SourceError, and WriteLanguagePack opens its output only after the whole pack has been
// made.
constexpr size_t MAX_PARAMETERS = 20;

/** How a text reads its parameters, by their places. */
using Signature = std::vector<const ControlCodeInfo *>;

/** The piece of a wording between braces: a name and what stands behind it. */
struct Code {
	std::string name;
	std::vector<std::string> arguments;
};

// Gives null for a name outside the table. Write relies on this to tell the table's codes from
// those that it encodes itself.
const ControlCodeInfo *FindCode(std::string_view name)
{
	const auto *found = std::find_if(std::begin(CONTROL_CODES), std::end(CONTROL_CODES),
		[&](const ControlCodeInfo &info) { return info.name == name; });
	return found == std::end(CONTROL_CODES) ? nullptr : found;
}

/** Splits `PLURAL 0 "tonne" "tonnes"`. */
Code ParseCode(std::string_view inside, const Place &place)
{
	// A quoted word runs to the next quote, so it may hold blanks or be empty; another word runs
	// to the next space. `PLURAL 0 "tonne" "tonnes"` becomes the name PLURAL and the arguments 0,
	// tonne and tonnes.
	std::vector<std::string> words;
	for (;;) {
		inside = Trim(inside);
		if (inside.empty()) break;
		const bool quoted = inside[0] == '"';
		if (quoted) inside.remove_prefix(1);
		const size_t end = inside.find(quoted ? '"' : ' ');
		if (quoted && end == std::string_view::npos) throw SourceError(place, "a quote has no end");
		words.emplace_back(inside.substr(0, end));
		if (end == std::string_view::npos) break;
		inside.remove_prefix(end + 1);
	}
	if (words.empty()) return {};
	return {.name = words[0], .arguments = {words.begin() + 1, words.end()}};
}

/** What a language knows of itself. */
struct Grammar {
	explicit Grammar(const LanguageFile &language);

	// The rule by which the language's own {PLURAL} lists are counted.
	int plural_rule;
	int pack_plural_rule; ///< differs where English stands in for another language
	std::vector<std::string> genders;
	std::vector<std::string> cases;
};

std::vector<std::string> SplitWords(std::string_view text)
{
	std::vector<std::string> words;
	while (!(text = Trim(text)).empty()) {
		// Without a further space `find` gives npos; the minimum turns that into the end of the
		// text, which remove_prefix can take.
		const size_t end = std::min(text.find(' '), text.size());
		words.emplace_back(text.substr(0, end));
		text.remove_prefix(end);
	}
	return words;
}

// Without `usual` the line is compulsory and its lack is a fault; with it, even an empty one, the
// line may be left out.
std::string Trait(const LanguageFile &language, std::string_view name, const char *usual = nullptr)
{
	auto found = language.traits.find(name);
	if (found != language.traits.end()) return found->second.text;
	if (usual == nullptr)
		throw SourceError({language.path, 0}, "the line '" + std::string(name) + " : ...' is missing");
	return usual;
}

// A missing line counts as 0. `most` is itself allowed, so callers pass the last valid number,
// such as PLURAL_RULES - 1.
uint32_t NumberTrait(const LanguageFile &language, std::string_view name, uint32_t most)
{
	auto found = language.traits.find(name);
	if (found == language.traits.end()) return 0;
	const uint32_t number = ParseNumber(found->second.text, found->second.place);
	if (number > most) throw SourceError(found->second.place, "the highest number is " + std::to_string(most));
	return number;
}

// `pack_plural_rule` copies `plural_rule`, which works because members are initialised in the
// order of their declaration. The two stay equal unless MakeLanguagePack changes the copy for
// English.
Grammar::Grammar(const LanguageFile &language)
	: plural_rule(NumberTrait(language, "plural rule", PLURAL_RULES - 1)),
	  pack_plural_rule(plural_rule),
	  genders(SplitWords(Trait(language, "genders", ""))),
	  cases(SplitWords(Trait(language, "cases", "")))
{
}

uint8_t PlaceOf(const std::vector<std::string> &names, const std::string &name, const Place &place, const char *what)
{
	auto found = std::find(names.begin(), names.end(), name);
	if (found == names.end()) throw SourceError(place, "the language has no " + std::string(what) + " '" + name + "'");
	return static_cast<uint8_t>(found - names.begin());
}

/** Turns one wording into what the game reads. */
class Encoder {
public:
	// All the work is done here, so callers only pick up `bytes` or `signature` afterwards.
	// `english` is null when the wording is English itself, and then nothing is held against
	// another signature.
	Encoder(const TextCatalogue &texts, const Grammar &grammar, const Wording &wording, const Signature *english)
		: texts(texts), grammar(grammar), wording(wording), english(english)
	{
		/* A gender may be asked of a parameter that is shown later, so find out first who reads what. */
		this->Walk(&Encoder::NoteParameters);
		// Walk clears `bytes` before it starts again, so the plain text gathered by the first pass
		// isn't doubled. `signature` stays, for the {GENDER} codes that Write meets.
		this->Walk(&Encoder::Write);
	}

	std::string bytes;
	// Holds a code at the first parameter that it reads and null elsewhere: a code that reads
	// parameters 0 and 1 fills place 0 and leaves place 1 null.
	Signature signature;

private:
	[[noreturn]] void Fail(const std::string &what) const { throw SourceError(this->wording.place, what); }

	// Copies plain text to `bytes` and hands each code to `visit`, which may add bytes of its own.
	// As both go to the same string in turn, the order of the wording is kept.
	void Walk(void (Encoder::*visit)(const Code &))
	{
		this->next = 0;
		this->bytes.clear();
		for (std::string_view rest = this->wording.text; !rest.empty();) {
			const size_t brace = rest.find('{');
			this->bytes += rest.substr(0, brace);
			if (brace == std::string_view::npos) return;
			// The first closing brace ends the code, even between quotes, so a form in a list
			// can't contain a code.
			const size_t end = rest.find('}', brace);
			if (end == std::string_view::npos) this->Fail("a brace has no end");
			const Code code = ParseCode(rest.substr(brace + 1, end - brace - 1), this->wording.place);
			// Empty braces have no name and leave nothing behind.
			if (!code.name.empty()) (this->*visit)(code);
			rest.remove_prefix(end + 1);
		}
	}

	size_t ParameterPlace(const Code &code) const
	{
		if (code.arguments.empty()) this->Fail("{" + code.name + "} needs the place of a parameter");
		const size_t place = ParseNumber(code.arguments[0], this->wording.place);
		if (place >= MAX_PARAMETERS) this->Fail("there are at most 20 parameters");
		return place;
	}

	// Follows the parameters as the codes take them. {ARG_INDEX 3} sets `next` to 3; a code that
	// reads two parameters is then noted at place 3 and moves `next` to 5. Codes that read nothing
	// leave it alone.
	void NoteParameters(const Code &code)
	{
		if (code.name == "ARG_INDEX") this->next = this->ParameterPlace(code);
		const ControlCodeInfo *info = FindCode(code.name);
		if (info == nullptr || info->parameters == 0) return;
		// The last parameter of a code counts too: at place 19 a code may read one, but not two.
		// CheckParameters needs this limit, because its list has exactly MAX_PARAMETERS entries.
		if (this->next + info->parameters > MAX_PARAMETERS) this->Fail("there are at most 20 parameters");

		if (this->english != nullptr) {
			// Null comes out both beyond the end of the English signature and at a place where no
			// English code begins, such as the second parameter of a wider code.
			const ControlCodeInfo *expected =
				this->next < this->english->size() ? (*this->english)[this->next] : nullptr;
			if (expected == nullptr) {
				this->Fail("{" + code.name + "} reads parameter " + std::to_string(this->next) +
						   ", which English doesn't show");
			}
			// A code of the same kind may read fewer parameters than the English one, but not
			// more, since those behind it may be of another kind or absent.
			if (expected->kind != info->kind || expected->parameters < info->parameters) {
				this->Fail("parameter " + std::to_string(this->next) + " is for {" + std::string(expected->name) +
						   "}, not for {" + code.name + "}");
			}
		}
		// New places in between become null. If a wording shows a parameter twice, the later code
		// stays in the signature.
		if (this->signature.size() <= this->next) this->signature.resize(this->next + 1);
		this->signature[this->next] = info;
		this->next += info->parameters;
	}

	void Put(uint32_t byte) { this->bytes += static_cast<char>(byte); }

	/** Writes a list of forms: their number, their lengths, and the forms, each with a zero behind it. */
	void PutForms(std::span<const std::string> forms)
	{
		// "tonne" and "tonnes" give the bytes 2, 6, 7, then both words with their zeros: each
		// length includes the zero.
		this->Put(static_cast<uint32_t>(forms.size()));
		for (const std::string &form : forms) {
			// With its zero a form of 254 bytes has the length 255, the most that one byte holds.
			if (form.size() > 254) this->Fail("a form is longer than 254 bytes");
			this->Put(static_cast<uint32_t>(form.size()) + 1);
		}
		for (const std::string &form : forms) this->bytes += form + '\0';
	}

	/** English words in another language's pack: that rule's form for 1 is the singular, if it isn't for other numbers
	 * too. */
	void PutPluralForms(std::span<const std::string> forms)
	{
		// The rules differ only in the grammar that MakeLanguagePack prepares for English; any
		// other list goes out as it stands.
		const int rule = this->grammar.pack_plural_rule;
		if (rule == this->grammar.plural_rule) return this->PutForms(forms);

		// Starts with the last English form everywhere. For a rule with three forms "tonne" and
		// "tonnes" first become three times "tonnes"; then the form for 1 is replaced by "tonne"
		// if no number from 2 to 19 shares it. `forms` mustn't be empty here.
		std::vector<std::string> adapted(PLURAL_FORMS[rule], forms.back());
		const int singular = GetPluralForm(rule, 1);
		bool alone = true;
		for (int n = 2; n < 20; n++) alone &= GetPluralForm(rule, n) != singular;
		if (alone) adapted[singular] = forms.front();
		this->PutForms(adapted);
	}

	// The first argument is the parameter's place, hence one argument more than there are forms.
	// The span points into `code` and is valid only as long as that is.
	std::span<const std::string> Forms(const Code &code, size_t count) const
	{
		if (code.arguments.size() != count + 1)
			this->Fail("{" + code.name + "} needs " + std::to_string(count) + " forms");
		return std::span(code.arguments).subspan(1);
	}

	// The second pass. A code from the table becomes its character alone; the others add their
	// operands behind their character, in the order in which they are put here.
	void Write(const Code &code)
	{
		const Place &place = this->wording.place;
		if (const ControlCodeInfo *info = FindCode(code.name); info != nullptr) {
			if (!code.arguments.empty()) this->Fail("{" + code.name + "} stands alone");
			Utf8Append(this->bytes, info->code);
		} else if (code.name == "ARG_INDEX") {
			Utf8Append(this->bytes, SCC_ARG_INDEX);
			this->Put(static_cast<uint32_t>(this->ParameterPlace(code)));
		} else if (code.name == "PLURAL") {
			Utf8Append(this->bytes, SCC_PLURAL_LIST);
			this->Put(static_cast<uint32_t>(this->ParameterPlace(code)));
			// The wording must have as many forms as its own language's rule asks for; only then
			// are they fitted to the rule of the pack.
			this->PutPluralForms(this->Forms(code, PLURAL_FORMS[this->grammar.plural_rule]));
		} else if (code.name == "GENDER") {
			const size_t parameter = this->ParameterPlace(code);
			// The code that this wording uses for the parameter comes first. If the translation
			// leaves the parameter out, the English code stands in, so its gender can still be
			// asked for.
			const ControlCodeInfo *shown = parameter < this->signature.size() ? this->signature[parameter] : nullptr;
			if (shown == nullptr && this->english != nullptr && parameter < this->english->size())
				shown = (*this->english)[parameter];
			if (shown == nullptr) this->Fail("parameter " + code.arguments[0] + " is not shown, so it has no gender");
			if (this->grammar.genders.empty()) this->Fail("the language has no genders");
			Utf8Append(this->bytes, SCC_GENDER_LIST);
			this->Put(shown->code - SCC_SETX);
			this->Put(static_cast<uint32_t>(parameter));
			this->PutForms(this->Forms(code, this->grammar.genders.size()));
		} else if (code.name == "IS") {
			// Even a blank or another code before {IS} is a fault, as `bytes` must still be empty.
			if (!this->bytes.empty()) this->Fail("a text tells its gender first");
			if (code.arguments.size() != 1) this->Fail("{IS} needs a gender");
			Utf8Append(this->bytes, SCC_GENDER_INDEX);
			this->Put(PlaceOf(this->grammar.genders, code.arguments[0], place, "gender"));
		} else if (code.name == "CASE") {
			if (code.arguments.size() != 1) this->Fail("{CASE} needs a case");
			Utf8Append(this->bytes, SCC_SET_CASE);
			// Cases are counted from 1 here, as in EncodeForms: the first one in the language's
			// list is 1.
			this->Put(PlaceOf(this->grammar.cases, code.arguments[0], place, "case") + 1u);
		} else if (code.name == "TEXT") {
			const Text *text = code.arguments.size() == 1 ? this->texts.Find(code.arguments[0]) : nullptr;
			if (text == nullptr) this->Fail("{TEXT} needs the name of a text");
			Utf8Append(this->bytes, SCC_STRING_ID);
			Utf8Append(this->bytes, text->number);
		} else {
			this->Fail("there is no code {" + code.name + "}");
		}
	}

	const TextCatalogue &texts;
	const Grammar &grammar;
	const Wording &wording;
	const Signature *english;
	size_t next = 0; ///< the parameter that the next code takes
};

/** What texts.txt lists as a text's parameters, such as "0 amount, 1 to 3 its parts, 4 name (raw text)", by their
 * places. */
std::vector<std::string> ReadParameterList(const Text &text)
{
	std::vector<std::string> list;
	std::string_view rest = text.parameters;
	while (!rest.empty()) {
		size_t end = rest.find(", ");
		// A comma parts two entries only if a digit stands right behind its blank. In "0 name, if
		// known, 1 amount" the first comma is passed over and the second one ends the entry.
		while (end != std::string_view::npos && rest.find_first_of("0123456789", end) != end + 2) {
			end = rest.find(", ", end + 1); // this comma stood in a description
		}
		const std::vector<std::string> words = SplitWords(rest.substr(0, end));
		if (words.size() < 2) throw SourceError(text.place, "a parameter is its place and what it is");

		const size_t first = ParseNumber(words[0], text.place);
		// A range needs a description as a fourth word: "1 to 3 parts" covers the places 1, 2 and
		// 3.
		const size_t last = words[1] == "to" && words.size() > 3 ? ParseNumber(words[2], text.place) : first;
		// Places must rise from entry to entry, which also keeps one from being listed twice; gaps
		// are allowed.
		if (first < list.size() || last < first || last >= MAX_PARAMETERS) {
			throw SourceError(text.place, "parameter " + words[0] + " stands at the wrong place");
		}
		// Two steps, so that a gap is filled with empty strings, which mean "not listed", and only
		// the places from `first` to `last` get the description.
		list.resize(first);
		list.resize(last + 1, std::string(rest.substr(0, end)));
		rest.remove_prefix(end == std::string_view::npos ? rest.size() : end + 2);
	}
	return list;
}

/** Holds the English wording against the parameters that code sets. */
void CheckParameters(const Text &text, const Wording &wording, const Signature &english)
{
	std::vector<std::string> unshown = ReadParameterList(text);
	// Filled up to the limit, so every place that a signature can name has an entry, empty if
	// texts.txt doesn't list it.
	unshown.resize(MAX_PARAMETERS);
	for (size_t place = 0; place < english.size(); place++) {
		const ControlCodeInfo *code = english[place];
		if (code == nullptr) continue;
		const std::string name = "{" + std::string(code->name) + "}";
		// Must be asked before the loop below, which blanks the entry.
		const bool is_raw = unshown[place].find("raw text") != std::string::npos;
		for (size_t read = place; read < place + code->parameters; read++) {
			// Blanking each entry as it is read leaves only the parameters that no code showed,
			// for the last loop. An entry that is already empty was not listed or has been used
			// up.
			if (!std::exchange(unshown[read], "").empty()) continue;
			throw SourceError(
				wording.place, name + " reads parameter " + std::to_string(read) + ", which texts.txt doesn't list");
		}
		if (is_raw != (code->kind == ParameterKind::RAW)) {
			const std::string parameter = "parameter " + std::to_string(place);
			throw SourceError(wording.place, is_raw ? parameter + " is a raw text, for {RAW_STRING}, not for " + name
													: parameter + " is no raw text, so it isn't for " + name);
		}
	}
	for (const std::string &parameter : unshown) {
		if (parameter.empty() || parameter.find("not shown") != std::string::npos) continue;
		throw SourceError(
			wording.place, "parameter '" + parameter + "' isn't shown; if that is right, texts.txt says (not shown)");
	}
}

/** The wordings of one text in one language. */
struct Forms {
	// Null until a line without a case turns up. Both members point into the language's
	// `wordings`, which must stay alive and unchanged while they are used.
	const Wording *usual = nullptr;
	std::vector<const Wording *> cases;
};

/** Sorts the lines of a language file by the numbers of their texts. */
std::map<uint32_t, Forms> SortWordings(const TextCatalogue &texts, const LanguageFile &language)
{
	std::map<uint32_t, Forms> sorted;
	for (const Wording &wording : language.wordings) {
		// `NAME+2` words the third text of a run; without a plus the whole name is looked up and
		// the offset is 0.
		const size_t plus = wording.name.find('+');
		const Text *text = texts.Find(std::string_view(wording.name).substr(0, plus));
		// Texts marked as made take no wording from a language file.
		if (text == nullptr || text->made)
			throw SourceError(wording.place, "there is no text " + wording.name + " to word");
		const uint32_t offset =
			plus == std::string::npos ? 0 : ParseNumber(std::string_view(wording.name).substr(plus + 1), wording.place);
		if (offset >= text->count)
			throw SourceError(wording.place, text->name + " has " + std::to_string(text->count) + " texts");

		// Creates the entry on first sight, so each entry in the result has a usual form, a form
		// for a case, or both.
		Forms &forms = sorted[text->number + offset];
		if (!wording.case_name.empty()) {
			forms.cases.push_back(&wording);
		} else {
			if (forms.usual != nullptr) throw SourceError(wording.place, wording.name + " is there twice");
			forms.usual = &wording;
		}
	}
	return sorted;
}

/** Encodes a text with its forms for the language's cases. */
std::string EncodeForms(
	const TextCatalogue &texts, const Grammar &grammar, const Forms &forms, const Signature *english)
{
	// With cases, the bytes are the switch code, the number of cases, and for each its number,
	// length and form; the usual form follows last. Without cases only the usual form is written,
	// with no zero behind it. The caller must see to it that `usual` isn't null.
	std::string bytes;
	if (!forms.cases.empty()) {
		Utf8Append(bytes, SCC_SWITCH_CASE);
		bytes += static_cast<char>(forms.cases.size());
		for (const Wording *wording : forms.cases) {
			const std::string form = Encoder(texts, grammar, *wording, english).bytes + '\0';
			bytes += static_cast<char>(PlaceOf(grammar.cases, wording->case_name, wording->place, "case") + 1);
			// The high byte goes first, unlike in the header, and the zero is counted: 300 bytes
			// give 0x01, 0x2C.
			bytes += static_cast<char>(form.size() >> 8);
			bytes += static_cast<char>(form.size());
			bytes += form;
		}
	}
	return bytes + Encoder(texts, grammar, *forms.usual, english).bytes;
}

/** Writes the header's fields at their places. */
class HeaderWriter {
public:
	HeaderWriter(std::string &file, const LanguageFile &language) : file(file), language(language) {}

	void Number(size_t at, uint32_t value, int bytes)
	{
		// The shift binds weaker than the product, so byte `i` takes bits from 8 * i on, lowest
		// first: 0x1234 in two bytes becomes 0x34, 0x12.
		for (int i = 0; i < bytes; i++) this->file[at + i] = static_cast<char>(value >> 8 * i);
	}

	void Text(size_t at, size_t size, std::string_view trait, const char *usual = nullptr)
	{
		const std::string text = Trait(this->language, trait, usual);
		// At least one byte of the field stays free, and as the header starts as zeros, the text
		// ends with a zero. A `usual` text has to fit, because the complaint looks up the line of
		// the trait.
		if (text.size() >= size) {
			throw SourceError(
				this->language.traits.find(trait)->second.place, "at most " + std::to_string(size - 1) + " bytes");
		}
		std::copy(text.begin(), text.end(), this->file.begin() + at);
	}

private:
	std::string &file;
	const LanguageFile &language;
};

} // namespace

std::string MakeLanguagePack(const TextCatalogue &texts, const LanguageFile &english, const LanguageFile &language)
{
	const std::map<uint32_t, Forms> originals = SortWordings(texts, english);
	const std::map<uint32_t, Forms> translations = SortWordings(texts, language);
	const Grammar grammar(language);
	Grammar english_grammar(english);
	// English forms that fill a gap are read by the game under the language's plural rule, so
	// PutPluralForms has to fit them to it.
	english_grammar.pack_plural_rule = grammar.plural_rule;

	std::vector<std::string> tabs[TEXT_TABS];
	for (const Text &text : texts.texts) {
		if (text.made) continue;
		for (uint32_t number = text.number; number < text.number + text.count; number++) {
			auto original = originals.find(number);
			if (original == originals.end() || original->second.usual == nullptr) {
				throw SourceError(text.place, text.name + " has no wording in " + english.path);
			}
			std::vector<std::string> &tab = tabs[number / TEXTS_IN_TAB];
			const size_t place = number % TEXTS_IN_TAB;
			// Numbers that no text uses stay as empty strings. They are written too, with the
			// length 0, so that a text's place in its tab remains its number.
			if (tab.size() <= place) tab.resize(place + 1);

			const Wording &english_wording = *original->second.usual;
			// Only the signature of this run is used. It comes from the usual English wording, and
			// all forms of the translation are held against it.
			const Signature signature = Encoder(texts, english_grammar, english_wording, nullptr).signature;
			CheckParameters(text, english_wording, signature);

			auto translation = translations.find(number);
			if (translation == translations.end()) {
				tab[place] = EncodeForms(texts, english_grammar, original->second, nullptr);
				continue;
			}
			// The entry exists, so without a usual form it has at least one for a case, whose line
			// can be named.
			if (translation->second.usual == nullptr) {
				throw SourceError(
					translation->second.cases[0]->place, text.name + " has a form for a case, but no usual one");
			}
			tab[place] = EncodeForms(texts, grammar, translation->second, &signature);
		}
	}

	// Starts as zeros, which end the header's texts. The fields are set in place, and the texts
	// are appended behind them later.
	std::string file(LANGUAGE_PACK_HEADER_SIZE, '\0');
	HeaderWriter header(file, language);
	std::copy(std::begin(LANGUAGE_PACK_IDENT), std::end(LANGUAGE_PACK_IDENT), file.begin() + LPO_IDENT);
	header.Number(LPO_VERSION, LANGUAGE_PACK_VERSION, 4);
	header.Text(LPO_ENGLISH_NAME, 32, "language");
	header.Text(LPO_NATIVE_NAME, 32, "native name");
	header.Text(LPO_ISO_CODE, 16, "locale");
	for (int tab = 0; tab < TEXT_TABS; tab++) {
		header.Number(LPO_STRING_COUNTS + 2 * tab, static_cast<uint32_t>(tabs[tab].size()), 2);
	}
	header.Text(LPO_THOUSANDS_SEPARATOR, 8, "thousands", ",");
	header.Text(LPO_CURRENCY_SEPARATOR, 8, "money thousands", ",");
	header.Text(LPO_DECIMAL_SEPARATOR, 8, "decimals", ".");
	header.Number(LPO_PLURAL_RULE, static_cast<uint32_t>(grammar.plural_rule), 1);
	header.Number(LPO_TEXT_DIRECTION, Trait(language, "direction", "left to right") == "right to left" ? 1 : 0, 1);
	header.Number(LPO_FONT_LANG_ID, NumberTrait(language, "font language", 0xFFFF), 2);
	header.Number(LPO_GRF_LANG_ID, NumberTrait(language, "add-on language", 0x7E), 1);

	for (const auto &tab : tabs) {
		for (const std::string &text : tab) {
			if (text.size() >= 0x4000) throw SourceError({language.path, 0}, "a text is longer than 16383 bytes");
			// A length below 192 takes one byte. Longer ones take two, the first with its two top
			// bits set: 300 becomes 0xC1, 0x2C. Six bits and eight leave room for 14, hence the
			// limit of 16383.
			if (text.size() >= 192) file += static_cast<char>(0xC0 | text.size() >> 8);
			file += static_cast<char>(text.size());
			file += text;
		}
	}
	if (file.size() > LANGUAGE_PACK_MAX_SIZE) {
		throw SourceError({language.path, 0}, "the texts take " + std::to_string(file.size()) +
												  " bytes, the game reads " + std::to_string(LANGUAGE_PACK_MAX_SIZE));
	}
	return file;
}

LanguageFile ReadEnglish(const std::string &assets)
{
	LanguageFile english(assets + "/lang/english.txt");
	const Table engines(assets + "/engines.txt");
	for (const Row &row : engines.rows) {
		if (row["name"].size() > 30) throw SourceError(row.place, "a model's name has at most 30 bytes");
		// The model names become ordinary lines, each with its row in engines.txt as its place, so
		// later complaints lead there. They must be added before SortWordings takes pointers into
		// the list.
		english.wordings.push_back(
			{.name = "TXT_ENGINE_MODEL_NAME+" + row["engine"], .text = row["name"], .place = row.place});
	}
	return english;
}

void WriteLanguagePack(const std::string &assets, const std::string &language, const std::string &output)
{
	const TextCatalogue texts(assets + "/texts.txt");
	const LanguageFile english = ReadEnglish(assets);
	// Compares the files themselves, so another spelling of the path still counts as English, and
	// the wordings already read, model names included, are used.
	const bool is_english = std::filesystem::equivalent(language, english.path);
	const std::string pack = MakeLanguagePack(texts, english, is_english ? english : LanguageFile(language));

	std::ofstream out(output, std::ios::binary | std::ios::trunc);
	out << pack;
	// Closing writes out what is still buffered, so the check below also sees a failure at the
	// very end.
	out.close();
	if (!out) throw SourceError({output, 0}, "can't be written");
}

} // namespace catalogue
