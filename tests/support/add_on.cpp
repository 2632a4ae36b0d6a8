/*
 * Turns a text of statements into the bytes of a GRF file, and lets tests list, shorten and damage
 * those bytes. MakeAddOn gives the text to a Maker, which finds a function by the first word of
 * each statement. That function reads the words from left to right, collects them in a Record and
 * puts it into the file, followed by the pictures it announces. Names and numbers that statements
 * share are kept in one Values for the whole text. Bad text throws a TextError, which WriteAddOn
 * prints and MakeAddOn passes on.
 */
#include "support/add_on.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <iterator>
#include <map>
#include <utility>

#include "base/random_func.h"
#include "pack/grf.h"
#include "support/add_on/pictures.h"
#include "support/add_on/properties.h"
#include "support/add_on/values.h"

using namespace add_on;
using pack::Record;

namespace {

/** Blocks of the game's pictures that files can replace. */
constexpr Name GRAPHICS[] = {
	{"signals", 0x04},
	{"catenary", 0x05},
	{"foundations", 0x06},
	{"canals", 0x08},
	{"one_way_roads", 0x09},
	{"colour_maps", 0x0A},
	{"tramways", 0x0B},
	{"shores", 0x0D},
	{"sloped_rails", 0x0F},
	{"airports", 0x10},
	{"road_stops", 0x11},
	{"aqueducts", 0x12},
	{"autorail", 0x13},
	{"flags", 0x14},
	{"icons", 0x15},
};

constexpr Name FONTS[] = {{"normal", 0}, {"small", 1}, {"large", 2}};

constexpr Name SEVERITIES[] = {{"notice", 0}, {"warning", 1}, {"error", 2}, {"fatal", 3}};

/** What a step of a choice does with the number so far and its own. */
constexpr Name STEPS[] = {
	{"add", 0},
	{"sub", 1},
	{"smin", 2},
	{"smax", 3},
	{"umin", 4},
	{"umax", 5},
	{"sdiv", 6},
	{"smod", 7},
	{"udiv", 8},
	{"umod", 9},
	{"mul", 10},
	{"and", 11},
	{"or", 12},
	{"xor", 13},
	{"store", 14},
	{"take", 15},
	{"keep", 16},
	{"ror", 17},
	{"scmp", 18},
	{"ucmp", 19},
};

// Those from 0x60 to 0x7F are written with one more byte, the argument in brackets, so register
// and parameter need one and the others don't.
constexpr Name VARIABLES[] = {
	{"callback", 0x0C},
	{"callback_param1", 0x10},
	{"callback_param2", 0x18},
	{"last_value", 0x1C},
	{"random_bits", 0x5F},
	{"register", 0x7D},
	{"parameter", 0x7F},
};
constexpr int ALL_BITS = 0x1A; ///< masked, it is any number
constexpr int PROCEDURE = 0x7E;

/** What parameters are calculated with. */
constexpr Name OPERATIONS[] = {
	{"add", 1},
	{"sub", 2},
	{"mul", 3},
	{"smul", 4},
	{"shift", 5},
	{"sshift", 6},
	{"and", 7},
	{"or", 8},
	{"udiv", 9},
	{"sdiv", 10},
	{"umod", 11},
	{"smod", 12},
};

// SkipIf goes by these numbers: below 2 the number of a bit follows, from 2 to 5 a number of four
// bytes.
constexpr Name COMPARISONS[] = {
	{"has_bit", 0},
	{"lacks_bit", 1},
	{"is", 2},
	{"is_not", 3},
	{"below", 4},
	{"above", 5},
};

/** Conditions about another file, a cargo or a rail type. */
constexpr Name PRESENCES[] = {
	{"activated", 6},
	{"not_activated", 7},
	{"initialised", 8},
	{"present", 9},
	{"absent", 10},
	{"no_cargo", 11},
	{"cargo", 12},
	{"no_rail_type", 13},
	{"rail_type", 14},
};

// Writes the lowest byte first: 0x1234 in two bytes is 34 12. Higher bits that don't fit are
// dropped without an error.
void PutNumber(Record &record, uint32_t value, int bytes)
{
	for (; bytes > 0; bytes--, value >>= 8) record.Byte(static_cast<int>(value & 0xFF));
}

int Feature(Words &words) { return words.Named(FEATURES, "a kind of thing, like train"); }

bool IsVehicle(int feature) { return feature <= AIRCRAFT; }

/** A parameter, or from 0x80 on a number of the game. */
int Parameter(Words &words)
{
	words.Expect("$");
	return words.Byte();
}

/** Numbers like 5 8..10, up to a word. */
std::vector<int> ReadThings(Words &words)
{
	std::vector<int> things;
	while (words.NextIs(Token::NUMBER)) {
		const int first = words.Word();
		// Both ends belong to a range, so 5 8..10 gives 5, 8, 9 and 10.
		const int last = words.Take("..") ? static_cast<int>(words.Number(first, 0xFFFF)) : first;
		for (int thing = first; thing <= last; thing++) things.push_back(thing);
	}
	return things;
}

/** How many there are, as a byte. */
int Count(size_t count, const Words &words)
{
	if (count > 0xFF) throw TextError(words.line, "a record has at most 255 of a kind");
	return static_cast<int>(count);
}

/** Adds texts in quotes, up to the end, and tells how many there are. */
int ReadTexts(Words &words, Record &texts)
{
	size_t count = 0;
	for (; !words.AtEnd(); count++) texts.Text(EncodeText(words.Take(Token::STRING, "a text in quotes")));
	return Count(count, words);
}

/** Adds the pictures behind a "=", and tells how many there are. */
size_t ReadBlock(Words &words, std::vector<Picture> &pictures)
{
	// The pictures of several blocks pile up in one list, to be written after the record; the
	// difference is what this block added.
	const size_t before = pictures.size();
	words.Expect("=");
	ReadPictures(words, pictures);
	return pictures.size() - before;
}

/** Goes through the statements of a text; each kind has a function. What it leaves of the words is an error. */
class Maker {
public:
	static std::vector<uint8_t> Make(std::string_view text)
	{
		Maker maker;
		for (Statement &statement : ReadStatements(text)) maker.Obey(statement);
		return maker.file.Bytes();
	}

private:
	using Items = std::vector<Words>;

	void Obey(Statement &statement);
	void Put(const Record &record, const Words &words);
	void Put(const std::vector<Picture> &pictures);

	void AddOnInformation(Words &head, Items &items);
	void Properties(Words &head, Items &items);
	void Sprites(Words &head, Items &items);
	void Look(Words &head, Items &items);
	void Choose(Words &head, Items &items);
	void Random(Words &head, Items &items);
	void LookOfTile(Words &head, Items &items);
	void Production(Words &head, Items &items);
	void Use(Words &head, Items &items);
	void NameThings(Words &head, Items &items);
	void Text(Words &head, Items &items);
	void Graphics(Words &head, Items &items);
	void Replace(Words &head, Items &items);
	void Letters(Words &head, Items &items);
	void Patch(Words &head, Items &items);
	void Skip(Words &head, Items &) { this->SkipIf(head, 0x09); }
	void SkipLate(Words &head, Items &) { this->SkipIf(head, 0x07); }
	void Label(Words &head, Items &) { this->Put(Record{0x10, this->values.Label(head)}, head); }
	void Set(Words &head, Items &) { this->SetParameter(head, 0); }
	void Default(Words &head, Items &) { this->SetParameter(head, 0x80); }
	void Reserve(Words &head, Items &items);
	void SwitchOff(Words &head, Items &items);
	void Error(Words &head, Items &items);
	void Comment(Words &head, Items &items);
	void Towns(Words &head, Items &items);
	void Sounds(Words &head, Items &items);
	void Translate(Words &head, Items &items);
	void Raw(Words &head, Items &items);
	void Pictures(Words &head, Items &items);

	void WriteStep(Record &record, Words &step, int bytes, bool first, bool last) const;
	void WriteNames(int feature, int first, int first_bytes, Items &items);
	void SkipIf(Words &head, int action);
	void SetParameter(Words &head, int flag);

	static const std::map<std::string_view, void (Maker::*)(Words &head, Items &items)> STATEMENTS;

	pack::GrfFile file{pack::GrfFile::Kind::ADD_ON};
	Values values;
};

const std::map<std::string_view, void (Maker::*)(Words &, std::vector<Words> &)> Maker::STATEMENTS = {
	{"add_on", &Maker::AddOnInformation},
	{"sprites", &Maker::Sprites},
	{"look", &Maker::Look},
	{"choose", &Maker::Choose},
	{"random", &Maker::Random},
	{"layout", &Maker::LookOfTile},
	{"production", &Maker::Production},
	{"use", &Maker::Use},
	{"name", &Maker::NameThings},
	{"text", &Maker::Text},
	{"graphics", &Maker::Graphics},
	{"replace", &Maker::Replace},
	{"letters", &Maker::Letters},
	{"patch", &Maker::Patch},
	{"skip", &Maker::Skip},
	{"skip_late", &Maker::SkipLate},
	{"label", &Maker::Label},
	{"set", &Maker::Set},
	{"default", &Maker::Default},
	{"reserve", &Maker::Reserve},
	{"switch_off", &Maker::SwitchOff},
	{"error", &Maker::Error},
	{"comment", &Maker::Comment},
	{"towns", &Maker::Towns},
	{"sounds", &Maker::Sounds},
	{"translate", &Maker::Translate},
	{"raw", &Maker::Raw},
	{"pictures", &Maker::Pictures},
};

// Properties is what remains when no word of the table fits, since its statements begin with a
// kind of thing. Take removes the word it finds, so the function sees what comes after it.
void Maker::Obey(Statement &statement)
{
	Words &head = statement.head;
	auto function = &Maker::Properties;
	for (const auto &[word, known] : STATEMENTS) {
		if (head.Take(word)) {
			function = known;
			break;
		}
	}
	(this->*function)(head, statement.items);
	// Functions that leave their items unread need no check of their own: leftover words are
	// refused here, as is a value too many in a list.
	head.MustEnd();
	for (const Words &item : statement.items) item.MustEnd();
}

void Maker::Put(const Record &record, const Words &words)
{
	// The size goes into two bytes, hence 65535, and Records takes a size of 0 for the end.
	if (record.bytes.empty() || record.bytes.size() > 0xFFFF)
		throw TextError(words.line, "a record has at least 1 byte and at most 65535");
	this->file.Action(record);
}

// To be called right after the record that announces the pictures, as a reader takes what follows
// it for them.
void Maker::Put(const std::vector<Picture> &pictures)
{
	for (const Picture &picture : pictures) AddPicture(this->file, picture);
}

void Maker::AddOnInformation(Words &head, Items &)
{
	const std::string id = Values::FourBytes(head);
	Record texts;
	while (head.NextIs(Token::STRING)) texts.Text(EncodeText(head.Take(Token::STRING, "")));
	if (head.Take("version")) this->values.version = head.Byte();
	this->Put(Record{0x08, this->values.version}.Raw(id).Raw(texts.bytes), head);
}

void Maker::Properties(Words &head, Items &items)
{
	const int feature = Feature(head);
	const std::vector<int> things = ReadThings(head);
	const int count = Count(things.size(), head);
	// The record holds just the first number and the count. 5..7 passes, as 7 - 5 = 3 - 1, while 5
	// 8 is refused, as 8 - 5 isn't 1.
	if (things.empty() || things.back() - things.front() != count - 1)
		head.Fail("expected the numbers of things that follow each other");
	Record record{0x00, feature, Count(items.size(), head), count};
	record.Extended(things.front());
	for (Words &item : items) {
		// A property given by number has no known format: its data is taken as it stands, and has
		// to cover all the things.
		if (item.NextIs(Token::NUMBER)) {
			record.Byte(item.Byte());
			Values::WriteData(record, item);
			continue;
		}
		const std::string &name = item.Take(Token::WORD, "a property").text;
		const Property *property = FindProperty(feature, name);
		if (property == nullptr) throw TextError(item.line, "there is no property " + name + " for such things");
		Record data;
		this->values.WriteValue(data, item, property->format);
		if (item.AtEnd()) { // one value for all
			// A copy is repeated, because data itself grows in the loop. With three things, a
			// value of 2 bytes becomes 6.
			const Record value = data;
			for (int i = 1; i < count; i++) data.Raw(value.bytes);
		} else {
			for (int i = 1; i < count; i++) this->values.WriteValue(data, item, property->format);
		}
		if (name == "cargo_table") this->values.RememberCargos(data);
		record.Byte(property->number).Raw(data.bytes);
	}
	this->Put(record, head);
}

void Maker::Sprites(Words &head, Items &items)
{
	const int feature = Feature(head);
	std::vector<Picture> pictures;
	size_t set_size = 0;
	this->values.BeginSets();
	for (Words &item : items) {
		this->values.NewSet(item);
		const size_t size = ReadBlock(item, pictures);
		// The record has one size for all sets, so the first decides: two sets of 8 pictures give
		// the numbers 2 and 8, then 16 pictures.
		if (&item == &items.front()) set_size = size;
		if (size != set_size) throw TextError(item.line, "sets have equally many pictures");
	}
	Record record{0x01, feature, Count(items.size(), head)};
	this->Put(record.Extended(static_cast<int>(set_size)), head);
	this->Put(pictures);
}

void Maker::Look(Words &head, Items &items)
{
	const int feature = Feature(head);
	const int group = this->values.NewGroup(head);
	std::vector<int> loaded, loading;
	// Unless an item begins with loading, the same sets serve in both states; a bare loading
	// leaves its list empty.
	bool same = true;
	for (Words &item : items) {
		const bool is_loading = item.Take("loading");
		if (is_loading) same = false;
		while (!item.AtEnd()) (is_loading ? loading : loaded).push_back(this->values.SetOrAnswer(item));
	}
	if (same) loading = loaded;
	Record record{0x02, feature, group, Count(loaded.size(), head), Count(loading.size(), head)};
	for (int set : loaded) record.Word(set);
	for (int set : loading) record.Word(set);
	this->Put(record, head);
}

// Writes what to do, the variable with its argument, the shift with flags, the mask and, if
// needed, a number to add and a divisor. In a choice by bytes, add register(5) >> 4 & 0xFF with a
// step after it becomes 00 7D 05 24 FF, where 24 is the shift 4 and MORE.
void Maker::WriteStep(Record &record, Words &step, int bytes, bool first, bool last) const
{
	// A shift of 0 to 31 fills the lower five bits, and the flags are the three above. ADDED has
	// the bits of both DIVIDED and REMAINDER, so it also serves as a mask to ask for either.
	constexpr int MORE = 0x20, DIVIDED = 0x40, REMAINDER = 0x80, ADDED = 0xC0;
	if (!first) record.Byte(step.Named(STEPS, "what to do with the number so far, like add"));

	uint32_t mask = 0xFFFFFFFF;
	// A plain number is written as ALL_BITS with itself as the mask: value 12 reads all ones and
	// keeps 12.
	if (step.Take("value")) {
		record.Byte(ALL_BITS);
		mask = step.Bytes(bytes);
	} else if (step.Take("call")) {
		record.Byte(PROCEDURE).Byte(this->values.Group(step));
	} else {
		const int variable = step.Named(VARIABLES, "a variable");
		record.Byte(variable);
		if (variable >= 0x60 && variable < 0x80) {
			step.Expect("(");
			record.Byte(step.Byte());
			step.Expect(")");
		}
	}
	int adjustment = step.Take(">>") ? static_cast<int>(step.Number(0, 31)) : 0;
	if (step.Take("&")) mask = step.Bytes(bytes);

	uint32_t added = 0, divisor = 0;
	if (step.Take("+")) {
		added = step.Bytes(bytes);
		adjustment |= ADDED;
	}
	const bool divided = step.Take("/");
	// A division replaces the ADDED flag but keeps the number to add: + 3 / 10 has DIVIDED with 3
	// and 10.
	if (divided || step.Take("%")) {
		divisor = step.Bytes(bytes);
		adjustment = (adjustment & ~ADDED) | (divided ? DIVIDED : REMAINDER);
	}
	record.Byte(adjustment | (last ? 0 : MORE));
	PutNumber(record, mask, bytes);
	// Both numbers are written or neither: a lone + 3 is followed by a divisor of 0, and a lone /
	// 10 comes after an added 0.
	if ((adjustment & ADDED) == 0) return;
	PutNumber(record, added, bytes);
	PutNumber(record, divisor, bytes);
}

void Maker::Choose(Words &head, Items &items)
{
	const int feature = Feature(head);
	const int group = this->values.NewGroup(head);
	const int size = head.Take("byte") ? 0 : head.Take("word") ? 1 : 2;
	const int bytes = 1 << size;
	const int parent = head.Take("parent") ? 1 : 0;
	// Size and parent are part of the type: 0x81 for one byte, 0x82 for the same of the parent,
	// 0x85 for a word, and 0x89 for four bytes, which is the size if none is named.
	Record record{0x02, feature, group, 0x81 + 4 * size + parent};
	// The first item with an arrow parts the steps from the ranges, so steps have to come first.
	// Having no items at all fails below as well, since begin is then also the end.
	const auto first_range = std::ranges::find_if(items, [](const Words &item) { return item.Has("->"); });
	if (first_range == items.begin()) head.Fail("expected a variable to choose by");
	for (auto step = items.begin(); step != first_range; ++step) {
		this->WriteStep(record, *step, bytes, step == items.begin(), std::next(step) == first_range);
	}

	Record ranges;
	size_t count = 0;
	int otherwise = Values::NO_GROUP;
	for (auto range = first_range; range != items.end(); ++range) {
		// An else may stand anywhere among the ranges, as it isn't counted and is written behind
		// them. Without one, NO_GROUP stands there.
		if (range->Take("else")) {
			range->Expect("->");
			otherwise = this->values.GroupOrAnswer(*range);
			continue;
		}
		const uint32_t low = range->Bytes(bytes);
		const uint32_t high = range->Take("..") ? range->Bytes(bytes) : low;
		range->Expect("->");
		ranges.Word(this->values.GroupOrAnswer(*range));
		PutNumber(ranges, low, bytes);
		PutNumber(ranges, high, bytes);
		count++;
	}
	this->Put(record.Byte(Count(count, head)).Raw(ranges.bytes).Word(otherwise), head);
}

void Maker::Random(Words &head, Items &items)
{
	const int feature = Feature(head);
	Record record{0x02, feature, this->values.NewGroup(head)};
	if (head.Take("relative")) {
		record.Byte(0x84).Byte(head.Byte());
	} else {
		record.Byte(head.Take("parent") ? 0x83 : 0x80);
	}
	const int lowest_bit = head.Take("bit") ? head.Byte() : 0;
	// This is a flag on the triggers: all triggers 5 gives 0x85. Without triggers the byte is 0
	// and the flag is lost.
	const int all = head.Take("all") ? 0x80 : 0;
	record.Byte(head.Take("triggers") ? head.Byte() | all : 0).Byte(lowest_bit);

	Record groups;
	size_t count = 0;
	for (Words &item : items) {
		while (!item.AtEnd()) {
			const int group = this->values.GroupOrAnswer(item);
			// Repetition is the weight: a group that is there 3 times and another once make a
			// count of 4, so the first has 3 chances in 4.
			for (int i = item.Times(); i > 0; i--, count++) groups.Word(group);
		}
	}
	this->Put(record.Byte(Count(count, head)).Raw(groups.bytes), head);
}

void Maker::LookOfTile(Words &head, Items &items)
{
	constexpr int JOINED = 0x80; // in place of the height
	const int feature = Feature(head);
	const int group = this->values.NewGroup(head);
	Layout layout;
	for (Words &item : items) this->values.ReadLayout(item, layout);
	Record record{0x02, feature, group, Count(layout.buildings.size(), head)};
	Values::WriteSprite(record, layout.ground);
	for (const LayoutSprite &building : layout.buildings) {
		Values::WriteSprite(record, building);
		// A joined building shares the box of the one before it: JOINED stands where its height
		// would be, and no sides follow.
		record.Byte(building.at[0]).Byte(building.at[1]).Byte(building.joined ? JOINED : building.at[2]);
		if (building.joined) continue;
		for (int side : building.size) record.Byte(side);
	}
	if (layout.buildings.empty()) { // the short form still has room for one
		Values::WriteSprite(record, {});
		record.Byte(0).Byte(0).Byte(0).Byte(0).Byte(0);
	}
	this->Put(record, head);
}

void Maker::Production(Words &head, Items &items)
{
	const int group = this->values.NewGroup(head);
	// With registers the five numbers name registers of one byte each, otherwise they are amounts
	// of two.
	const int version = head.Take("registers") ? 1 : 0;
	const int bytes = version == 1 ? 1 : 2;
	uint32_t amounts[5] = {}; // three are taken, two are produced
	int again = 0;
	for (Words &item : items) {
		if (item.Take("again")) {
			again = item.Byte();
			continue;
		}
		const bool taken = item.Take("takes");
		if (!taken) item.Expect("makes");
		// Fills 0 to 2 for takes and 3 to 4 for makes; what isn't given stays 0. A third number
		// after makes is left over and refused in Obey.
		for (int i = taken ? 0 : 3; i < (taken ? 3 : 5) && !item.AtEnd(); i++) amounts[i] = item.Bytes(bytes);
	}
	Record record{0x02, INDUSTRY, group, version};
	for (uint32_t amount : amounts) PutNumber(record, amount, bytes);
	this->Put(record.Byte(again), head);
}

void Maker::Use(Words &head, Items &items)
{
	constexpr Name CARGOS[] = {{"purchase", 0xFF}, {"no_cargo", 0xFE}};
	constexpr int WAGONS = 0x80;
	const int feature = Feature(head);
	const std::vector<int> things = ReadThings(head);
	// This is the top bit of the byte that counts the things: 3 of them with it give 0x83.
	const int wagons = head.Take("behind") ? WAGONS : 0;
	Record record{0x03, feature, Count(things.size(), head) | wagons};
	for (int thing : things) {
		if (IsVehicle(feature)) {
			record.Extended(thing);
		} else {
			record.Byte(thing);
		}
	}
	Record cargos;
	size_t count = 0;
	int otherwise = Values::NO_GROUP;
	for (Words &item : items) {
		// A group without an arrow is for the cargos not listed. It isn't counted, and is written
		// last.
		if (!item.Has("->")) {
			otherwise = this->values.Group(item);
			continue;
		}
		// Asked before Named is called, which would refuse the name of a common cargo.
		const bool special = item.NextIs("purchase") || item.NextIs("no_cargo");
		cargos.Byte(special ? item.Named(CARGOS, "") : this->values.Cargo(item));
		item.Expect("->");
		cargos.Word(this->values.Group(item));
		count++;
	}
	this->Put(record.Byte(Count(count, head)).Raw(cargos.bytes).Word(otherwise), head);
}

/** One record for each language. */
void Maker::WriteNames(int feature, int first, int first_bytes, Items &items)
{
	// Tells that the first number is that of a text, written as a whole word, and not that of a
	// thing.
	constexpr int NUMBERS_OF_TEXTS = 0x80;
	for (Words &item : items) {
		const int language = this->values.Language(item);
		Record texts;
		const int count = ReadTexts(item, texts);
		Record record{0x04, feature, language | (first_bytes == 2 ? NUMBERS_OF_TEXTS : 0), count};
		if (first_bytes == 2) {
			record.Word(first);
		} else {
			record.Extended(first);
		}
		this->Put(record.Raw(texts.bytes), item);
	}
}

void Maker::NameThings(Words &head, Items &items)
{
	// The number of the thing is the lower byte: the name of station 7 is text 0xC507. So these
	// things are numbered up to 0xFF.
	constexpr int STATION_CLASS_NAMES = 0xC400, STATION_NAMES = 0xC500, HOUSE_NAMES = 0xC900;
	const bool is_class = head.Take("station_class");
	const int feature = is_class ? STATION : Feature(head);
	const int first = static_cast<int>(head.Number(0, IsVehicle(feature) ? 0xFFFF : 0xFF));
	if (IsVehicle(feature)) {
		this->WriteNames(feature, first, 1, items);
	} else if (feature == STATION || feature == HOUSE) {
		const int names = is_class ? STATION_CLASS_NAMES : feature == STATION ? STATION_NAMES : HOUSE_NAMES;
		this->WriteNames(feature, names + first, 2, items);
	} else {
		head.Fail("expected a vehicle, a station or a house before this; other things have a property for their name");
	}
}

void Maker::Text(Words &head, Items &items) { this->WriteNames(GLOBAL, this->values.Text(head), 2, items); }

void Maker::Graphics(Words &head, Items &items)
{
	constexpr int HAS_OFFSET = 0x80;
	const int type = head.Named(GRAPHICS, "a block of pictures, like signals");
	// An offset of 0 isn't the same as none: the flag is set and the 0 is written.
	const bool has_offset = head.Take("from");
	const int offset = has_offset ? head.Word() : 0;
	std::vector<Picture> pictures;
	for (Words &item : items) ReadPictures(item, pictures);
	Record record{0x05, type | (has_offset ? HAS_OFFSET : 0)};
	record.Extended(static_cast<int>(pictures.size()));
	if (has_offset) record.Extended(offset);
	this->Put(record, head);
	this->Put(pictures);
}

// The record lists the blocks, and the pictures of all of them follow in the same order: 3 from
// 100 on and 2 from 200 on give two blocks, then five pictures.
void Maker::Replace(Words &head, Items &items)
{
	std::vector<Picture> pictures;
	Record record{0x0A, Count(items.size(), head)};
	for (Words &item : items) {
		const int first = item.Word();
		record.Byte(Count(ReadBlock(item, pictures), item)).Word(first);
	}
	this->Put(record, head);
	this->Put(pictures);
}

void Maker::Letters(Words &head, Items &items)
{
	std::vector<Picture> pictures;
	Record record{0x12, Count(items.size(), head)};
	for (Words &item : items) {
		const int font = item.Named(FONTS, "a font: normal, small or large");
		const int first = item.Word();
		record.Byte(font).Byte(Count(ReadBlock(item, pictures), item)).Word(first);
	}
	this->Put(record, head);
	this->Put(pictures);
}

// Describes changes to the record that comes next: the parameter to take bytes from, how many, and
// the offset to put them at, with 0xFF behind the last change.
void Maker::Patch(Words &head, Items &items)
{
	constexpr int ADD = 0x80;
	Record record{0x06};
	for (Words &item : items) {
		const int offset = item.Word();
		item.Expect("=");
		record.Byte(Parameter(item));
		item.Expect("bytes");
		// The top bit of this byte is ADD, which leaves room for 127 at most.
		const int bytes = static_cast<int>(item.Number(0, 0x7F));
		record.Byte(bytes | (item.Take("added") ? ADD : 0)).Extended(offset);
	}
	this->Put(record.Byte(0xFF), head);
}

// The word after if tells two kinds of conditions apart: a $ begins the comparison of a parameter,
// anything else is a question about something known by four characters. The target is written
// last, and 0 there skips the rest of the file.
void Maker::SkipIf(Words &head, int action)
{
	constexpr int OTHER_FILE = 0x88;
	constexpr int FIRST_PRESENCE = 6;
	const int target = head.Take("rest") ? 0 : this->values.Label(head);
	head.Expect("if");
	const bool compares = head.NextIs("$");
	const int parameter = compares ? Parameter(head) : OTHER_FILE;
	const int condition = compares ? head.Named(COMPARISONS, "a comparison, like is")
								   : head.Named(PRESENCES, "a parameter, or a condition like cargo");
	Record value;
	if (condition < 2) {
		value.Byte(head.Byte()); // the number of a bit
	} else if (condition >= FIRST_PRESENCE) {
		value.Raw(Values::FourBytes(head));
	} else {
		value.Dword(head.Bytes(4));
	}
	if (head.Take("mask")) {
		value.Dword(head.Bytes(4));
	} else if (head.Take("bytes")) {
		// Shortens the value from its high end, or fills it up with zeros: 5 is 05 00 00 00, and
		// with bytes 1 just 05.
		value.bytes.resize(head.Byte());
	}
	Record record{action, parameter, static_cast<int>(value.bytes.size()), condition};
	this->Put(record.Raw(value.bytes).Byte(target), head);
}

// Each operand becomes a byte: the number of a parameter, or DATA for a number that stands behind
// them. $1 = $2 is written 0D 01 00 02 00, and $1 = 7 is 0D 01 00 FF 00 07 00 00 00.
void Maker::SetParameter(Words &head, int flag)
{
	// ELSEWHERE as the second operand means that the first belongs to another file, whose four
	// characters follow, or with GAME to the game.
	constexpr int DATA = 0xFF, ELSEWHERE = 0xFE;
	constexpr uint32_t GAME = 0xFFFF;
	const int target = Parameter(head);
	head.Expect("=");
	Record data;
	const auto read_operand = [&] {
		if (head.NextIs("$")) return Parameter(head);
		const Record value = Record().Dword(head.Bytes(4));
		// There is room for one number, so two plain ones must be equal: 5 add 5 works, 5 add 6 is
		// refused.
		if (!data.bytes.empty() && data.bytes != value.bytes)
			head.Fail("expected one plain number at most before this");
		data = value;
		return DATA;
	};
	int operation = 0, first = 0, second = 0;
	if (head.Take("game")) {
		first = head.Byte();
		second = ELSEWHERE;
		data.Dword(GAME);
	} else {
		first = read_operand();
		if (head.Take("of")) {
			second = ELSEWHERE;
			data.Raw(Values::FourBytes(head));
		} else if (!head.AtEnd()) {
			operation = head.Named(OPERATIONS, "what to calculate, like add");
			second = read_operand();
		}
	}
	this->Put(Record{0x0D, target, operation | flag, first, second}.Raw(data.bytes), head);
}

// Uses the action of SetParameter with ELSEWHERE, but the four bytes behind it are RESERVATION,
// the kind of thing and the count as a word. The operation stands in place of the first operand.
void Maker::Reserve(Words &head, Items &)
{
	constexpr int ELSEWHERE = 0xFE, RESERVATION = 0xFF;
	constexpr int SPRITES = 0x08;
	const int target = Parameter(head);
	head.Expect("=");
	const int count = head.Word();
	const int feature = head.Take("sprites") ? SPRITES : Feature(head);
	const int operation = head.Take("operation") ? head.Byte() : 0;
	this->Put(Record{0x0D, target, 0, operation, ELSEWHERE, RESERVATION, feature}.Word(count), head);
}

void Maker::SwitchOff(Words &head, Items &)
{
	Record files;
	while (!head.AtEnd()) files.Raw(Values::FourBytes(head));
	this->Put(Record{0x0E, Count(files.bytes.size() / 4, head)}.Raw(files.bytes), head);
}

void Maker::Error(Words &head, Items &items)
{
	constexpr int EARLY = 0x80, OWN_MESSAGE = 0xFF;
	const int severity = head.Named(SEVERITIES, "a severity, like fatal") | (head.Take("early") ? EARLY : 0);
	for (Words &item : items) {
		Record record{0x0B, severity, this->values.Language(item)};
		// A text in front is the file's own message; otherwise a number picks one of the game's.
		// Further texts and parameters are there to fill it in.
		record.Byte(item.NextIs(Token::STRING) ? OWN_MESSAGE : item.Byte());
		while (item.NextIs(Token::STRING)) record.Text(EncodeText(item.Take(Token::STRING, "")));
		while (item.NextIs("$")) record.Byte(Parameter(item));
		this->Put(record, item);
	}
}

void Maker::Comment(Words &head, Items &)
{
	this->Put(Record{0x0C}.Text(EncodeText(head.Take(Token::STRING, "a comment in quotes"))), head);
}

void Maker::Towns(Words &head, Items &items)
{
	// The top bit has a meaning in two bytes, the id and the weight of a part; the id is read up
	// to 0x7F to leave it free.
	constexpr int STYLE = 0x80, DEFINITION = 0x80;
	const int id = static_cast<int>(head.Number(0, 0x7F));
	Record styles, lists;
	int count = 0;
	for (Words &item : items) {
		if (item.Take("style")) {
			styles.Byte(this->values.Language(item));
			styles.Text(EncodeText(item.Take(Token::STRING, "a name in quotes")));
			continue;
		}
		item.Expect("bits");
		const int first_bit = item.Byte();
		const int bit_count = item.Byte();
		Record parts;
		int part_count = 0;
		for (; !item.AtEnd(); part_count++) {
			Record part;
			const bool refers = item.Take("@");
			if (refers) {
				part.Byte(item.Byte());
			} else {
				part.Text(EncodeText(item.Take(Token::STRING, "a part of names in quotes")));
			}
			// The weight stands in front of the part. With DEFINITION the part is the number of
			// another definition, not a text.
			parts.Byte(item.Times() | (refers ? DEFINITION : 0)).Raw(part.bytes);
		}
		lists.Byte(part_count).Byte(first_bit).Byte(bit_count).Raw(parts.bytes);
		count++;
	}
	Record record{0x0F, id};
	// The list of styles ends with a 0. Without styles both the flag and that 0 are left out.
	if (!styles.bytes.empty()) record = Record{0x0F, id | STYLE}.Raw(styles.bytes).Byte(0);
	this->Put(record.Byte(count).Raw(lists.bytes), head);
}

void Maker::Sounds(Words &head, Items &items)
{
	constexpr int IMPORT = 0xFE, SOUND_DATA = 0;
	// The count promises as many records as there are items, and each item below gives exactly
	// one.
	this->Put(Record{0x11}.Word(static_cast<int>(items.size())), head);
	for (Words &item : items) {
		if (item.Take("import")) {
			Record record{IMPORT, SOUND_DATA};
			record.Raw(Values::FourBytes(item));
			this->Put(record.Word(item.Word()), item);
			continue;
		}
		item.Expect("tone");
		const int hertz = static_cast<int>(item.Number(1, 5000));
		const int milliseconds = static_cast<int>(item.Number(0, 5000));
		this->Put(Tone(hertz, milliseconds), item);
	}
}

void Maker::Translate(Words &head, Items &items)
{
	Record record{0x13}, texts;
	record.Raw(Values::FourBytes(head));
	const int first = head.Word();
	int count = 0;
	for (Words &item : items) count += ReadTexts(item, texts);
	this->Put(record.Byte(count).Word(first).Raw(texts.bytes), head);
}

// Joins head and items into one record as they stand; just its size is checked.
void Maker::Raw(Words &head, Items &items)
{
	Record record;
	Values::WriteData(record, head);
	for (Words &item : items) Values::WriteData(record, item);
	this->Put(record, head);
}

// Adds pictures without a record, as for one written with raw before.
void Maker::Pictures(Words &head, Items &items)
{
	std::vector<Picture> pictures;
	ReadPictures(head, pictures);
	for (Words &item : items) ReadPictures(item, pictures);
	this->Put(pictures);
}

} // namespace

AddOn MakeAddOn(std::string_view text) { return {Maker::Make(text)}; }

bool WriteAddOn(const std::string &text_path, const std::string &path)
{
	std::ifstream text(text_path);
	if (!text) {
		std::fprintf(stderr, "%s can't be read\n", text_path.c_str());
		return false;
	}
	try {
		if (MakeAddOn(std::string(std::istreambuf_iterator(text), {})).Write(path)) return true;
		std::fprintf(stderr, "%s can't be written\n", path.c_str());
	} catch (const TextError &error) {
		std::fprintf(stderr, "%s, %s\n", text_path.c_str(), error.what());
	}
	return false;
}

// The spans point into bytes, so they hold just as long as this AddOn isn't changed or destroyed.
std::vector<std::span<const uint8_t>> AddOn::Records() const
{
	constexpr size_t HEADER = 7;
	constexpr uint8_t ACTION = 0xFF;
	std::vector<std::span<const uint8_t>> records;
	std::span<const uint8_t> rest = std::span(this->bytes).subspan(std::min(HEADER, this->bytes.size()));
	while (rest.size() > 2) {
		const size_t size = rest[0] | rest[1] << 8;
		const size_t begin = rest[2] == ACTION ? 3 : 2; // the size of a picture counts its type
		// Ends at a size of 0 or at one that reaches beyond the file, so a cut file still gives
		// the records that are whole.
		if (size == 0 || begin + size > rest.size()) break;
		records.push_back(rest.subspan(begin, size));
		rest = rest.subspan(begin + size);
	}
	return records;
}

AddOn AddOn::Cut(size_t size) const
{
	// A size beyond the end gives the whole file.
	return {{this->bytes.begin(), this->bytes.begin() + std::min(size, this->bytes.size())}};
}

AddOn AddOn::Damaged(uint32_t seed) const
{
	constexpr size_t RECORD_HEADER = 3;
	// With dice of its own, a seed gives the same damage again.
	Randomizer dice;
	dice.SetSeed(seed);
	AddOn damaged = *this;
	// Places are found in the undamaged bytes, so a change to a size doesn't lead the next change
	// astray.
	const std::vector<std::span<const uint8_t>> records = this->Records();
	for (uint32_t changes = 1 + dice.Next(3); changes > 0 && !records.empty(); changes--) {
		const std::span<const uint8_t> record = records[dice.Next(static_cast<uint32_t>(records.size()))];
		// Steps back over size and type, so these can be hit too. For a picture, which begins 2
		// bytes after its size does, that reaches one byte further; the 7 bytes at the start of
		// the file keep it within bounds.
		const size_t begin = static_cast<size_t>(record.data() - this->bytes.data()) - RECORD_HEADER;
		uint8_t &byte = damaged.bytes[begin + dice.Next(static_cast<uint32_t>(record.size() + RECORD_HEADER))];
		const uint8_t values[] = {static_cast<uint8_t>(dice.Next(256)), 0, 0xFF, static_cast<uint8_t>(byte + 1),
			static_cast<uint8_t>(byte - 1)};
		const uint8_t value = values[dice.Next(5)];
		// A change that would leave the byte as it is inverts it instead: 0 replaced by 0 becomes
		// 0xFF.
		byte = value != byte ? value : static_cast<uint8_t>(~value);
	}
	return damaged;
}
