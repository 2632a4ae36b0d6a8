/*
 * Reads the values in a statement and appends them to a record as the bytes of the file format. A
 * Values object keeps the numbers behind the names of texts, labels, groups, sets and cargos, so
 * the order of calls matters: groups, sets and cargos must be known before they are looked up,
 * while texts and labels get a number at their first mention. WriteValue walks through a
 * property's format and hands each letter to WritePart, which picks the reader for it. Lists are
 * gathered in a record of their own first, because their count or size stands in front of them.
 */
#include "support/add_on/values.h"

#include <algorithm>

#include "support/add_on/properties.h"

namespace add_on {

namespace {

constexpr int ANSWER = 0x8000;     ///< marks a reference that is no group but a number
constexpr int MAX_ANSWER = 0x7EFF; ///< above it the game reads the lower byte alone

constexpr int FIRST_TEXT = 0xD000;
constexpr int LAST_TEXT = 0xD3FF;

constexpr int LAST_SPRITE = 0x3FFF;

constexpr int OLDEST_LANGUAGE_NUMBERS = 7; ///< older files name languages by bits

constexpr Name LANGUAGES[] = {
	{"american", 0},
	{"english", 1},
	{"german", 2},
	{"french", 3},
	{"spanish", 4},
};

// Tries each known name against the next word. Nothing is returned after Fail, so Fail must not
// come back.
int TakeName(Words &words, const std::map<std::string, int> &names, const std::string &expected)
{
	for (const auto &[name, number] : names) {
		if (words.Take(name)) return number;
	}
	words.Fail("expected " + expected);
}

/** Reads what stands in brackets, parted by commas or not. */
template <class Read>
int ReadList(Words &words, Read read)
{
	// Each call of `read` has to take at least one word, or the loop would stand still. The count
	// is of calls, not of bytes: [1 2, 3] gives 3.
	int count = 0;
	words.Expect("[");
	while (!words.Take("]")) {
		read();
		words.Take(",");
		count++;
	}
	return count;
}

/** Fills a table with numbers; the last of them goes on to its end. */
void WriteTable(pack::Record &record, Words &words, size_t size)
{
	pack::Record table;
	ReadList(words, [&] {
		const int value = words.Byte();
		for (int i = words.Times(); i > 0; i--) table.Byte(value);
	});
	// For the 384 bytes of a snow line, [10 * 200 12] gives 200 times 10 and one 12, and the
	// resize adds 183 more 12s. An empty list becomes zeros, and what is beyond the size is cut
	// off.
	table.bytes.resize(size, table.bytes.empty() ? 0 : table.bytes.back());
	record.Raw(table.bytes);
}

void WritePlatforms(pack::Record &record, Words &words)
{
	// [2x1 0 2] becomes 2 1 0 2: the size, then length times platforms tile numbers. The two zeros
	// after the list mark its end, as a size of nothing.
	ReadList(words, [&] {
		const Token &size = words.Take(Token::SIZE, "length and platforms, like 3x2");
		record.Byte(static_cast<int>(size.number)).Byte(size.height);
		for (int64_t i = size.number * size.height; i > 0; i--) record.Byte(words.Byte());
	});
	record.Byte(0).Byte(0);
}

/** Tiles as x, y and number; @3 is the file's own tile 3. */
void WriteIndustryLayouts(pack::Record &record, Words &words)
{
	constexpr int OWN = 0xFE;
	constexpr int COPY = 0xFE; // in place of a first x
	pack::Record layouts;
	const int count = ReadList(words, [&] {
		words.Expect("[");
		if (words.Take("copy")) {
			// A copy is complete with its three bytes, so it leaves before the end mark below is
			// written.
			layouts.Byte(COPY).Byte(words.Byte()).Byte(words.Byte());
			words.Expect("]");
			return;
		}
		while (!words.Take("]")) {
			layouts.Byte(words.Byte()).Byte(words.Byte());
			if (words.Take("@")) {
				layouts.Byte(OWN).Word(words.Word());
			} else {
				layouts.Byte(words.Byte());
			}
			words.Take(",");
		}
		layouts.Byte(0).Byte(0x80);
	});
	// The size in bytes goes in front so that a reader can reserve room. [[0 0 5, 1 0 @3] [copy 2
	// 0]] has 3 + 5 + 2 bytes in the first layout and 3 in the second: count 2, size 13.
	record.Byte(count).Dword(static_cast<uint32_t>(layouts.bytes.size())).Raw(layouts.bytes);
}

} // namespace

// Files before version 7 get a bit instead of a number: german is 2 in new files and 1 << 2 = 4 in
// old ones, and `any` sets the bits of all five languages. A plain number is taken as it stands in
// both.
int Values::Language(Words &words) const
{
	constexpr int ANY = 0x7F, ANY_BIT = 0x1F;
	const bool bits = this->version < OLDEST_LANGUAGE_NUMBERS;
	if (words.NextIs(Token::NUMBER)) return static_cast<int>(words.Number(0, 0x7F));
	if (words.Take("any")) return bits ? ANY_BIT : ANY;
	for (const Name &language : LANGUAGES) {
		if (words.Take(language.name)) return bits ? 1 << language.number : language.number;
	}
	words.Fail("expected a language");
}

// A label's place in the remembered table is its number: after PASS COAL MAIL, MAIL is 2.
int Values::Cargo(Words &words) const
{
	if (words.NextIs(Token::NUMBER)) return words.Byte();
	for (size_t i = 0; i < this->cargos.size(); i++) {
		if (words.Take(this->cargos[i])) return static_cast<int>(i);
	}
	words.Fail("expected a number, or a cargo of the file's cargo_table");
}

int Values::Text(Words &words)
{
	if (words.NextIs(Token::NUMBER)) return words.Word();
	const std::string &name = words.Take(Token::WORD, "a text's name or number").text;
	// The size is taken before the name goes in, so the first text gets 0xD000, the next 0xD001. A
	// known name keeps its number, which lets a property mention a text that is defined later.
	const int number = this->texts.try_emplace(name, FIRST_TEXT + static_cast<int>(this->texts.size())).first->second;
	if (number > LAST_TEXT) words.Fail("there are too many texts");
	return number;
}

int Values::Label(Words &words)
{
	if (words.NextIs(Token::NUMBER)) return words.Byte();
	const std::string &name = words.Take(Token::WORD, "a label").text;
	// Labels count down from 0xFF, so low numbers stay free for plain ones the longest. 0 is
	// refused, which leaves room for 255 names.
	const int number = this->labels.try_emplace(name, 0xFF - static_cast<int>(this->labels.size())).first->second;
	if (number <= 0) words.Fail("there are too many labels");
	return number;
}

int Values::NewGroup(Words &words)
{
	if (words.Take("@")) return words.Byte();
	const std::string &name = words.Take(Token::WORD, "a name for the group").text;
	// A name used again keeps its number, so from then on it means the newer group. Names count
	// from 0 and share that range with @ numbers: the first name and @0 are the same group.
	const int number = this->groups.try_emplace(name, static_cast<int>(this->groups.size())).first->second;
	if (number > 0xFF) words.Fail("there are too many names of groups; use one again");
	return number;
}

int Values::Group(Words &words) const
{
	if (words.Take("@")) return static_cast<int>(words.Number(0, 0x7FFF));
	if (words.Take("none")) return NO_GROUP;
	return TakeName(words, this->groups, "a group that stands further above");
}

// An answer carries the bit 0x8000, which tells it from a group: 100 becomes 0x8064. A text is
// given as its distance from 0xD000, so 0xD005 becomes 0x8005. The word `text` is tried first and
// thus can't serve as a group's name here.
int Values::GroupOrAnswer(Words &words)
{
	if (words.Take("text")) return ANSWER | (this->Text(words) - FIRST_TEXT);
	return words.NextIs(Token::NUMBER) ? ANSWER | static_cast<int>(words.Number(0, MAX_ANSWER)) : this->Group(words);
}

int Values::Set(Words &words) const
{
	if (words.Take("@")) return static_cast<int>(words.Number(0, 0x7FFF));
	return TakeName(words, this->sets, "a set of the last sprites");
}

int Values::SetOrAnswer(Words &words) const
{
	return words.NextIs(Token::NUMBER) ? ANSWER | static_cast<int>(words.Number(0, MAX_ANSWER)) : this->Set(words);
}

// Sets are numbered from 0 in the order of the calls, so this must be called once for each set, in
// the order in which their pictures are written. Unlike a group, a name can't serve twice, as the
// second set would get no number of its own.
void Values::NewSet(Words &words)
{
	const Token &name = words.Take(Token::WORD, "a name for the set");
	if (!this->sets.try_emplace(name.text, static_cast<int>(this->sets.size())).second)
		throw TextError(name.line, "two sets are called " + name.text);
}

std::string Values::FourBytes(Words &words)
{
	const bool quoted = words.NextIs(Token::STRING);
	const Token &token = words.Take(quoted ? Token::STRING : Token::WORD, "four characters");
	std::string bytes = StringBytes(token);
	// Without quotes there must be exactly four characters; in quotes fewer will do, and zeros
	// fill the rest.
	if (bytes.size() > 4 || (!quoted && bytes.size() < 4))
		throw TextError(token.line, token.text + " hasn't four characters");
	bytes.resize(4);
	return bytes;
}

// The flags share the words with the numbers, which is why numbers end at 0x3FFF. `1420 recolour
// 775` gives the sprite 0x058C | 0x8000 = 0x858C and the palette 0x0307. The words that follow a
// picture are taken in this order alone: transparent, recolour, opaque.
LayoutSprite Values::Sprite(Words &words) const
{
	constexpr int TRANSPARENT = 0x4000, RECOLOURED = 0x8000; // in the word of the sprite
	constexpr int OPAQUE = 0x4000;                           // in the word of the palette
	LayoutSprite sprite;
	sprite.own = !words.NextIs(Token::NUMBER);
	sprite.sprite = sprite.own ? this->Set(words) : static_cast<int>(words.Number(0, LAST_SPRITE));
	if (words.Take("transparent")) sprite.sprite |= TRANSPARENT;
	if (words.Take("recolour")) {
		sprite.sprite |= RECOLOURED;
		sprite.palette = static_cast<int>(words.Number(0, LAST_SPRITE));
	}
	if (words.Take("opaque")) sprite.palette |= OPAQUE;
	return sprite;
}

void Values::ReadLayout(Words &words, Layout &layout) const
{
	// The comma is dropped before the test for the end, so one may also stand last. Stopping at a
	// bracket as well as at the end lets this read both layouts in a list and whole statements. A
	// second `ground` replaces the first.
	while (words.Take(","), !words.AtEnd() && !words.NextIs("]")) {
		if (words.Take("ground")) {
			layout.ground = this->Sprite(words);
			continue;
		}
		const bool joined = words.Take("joined");
		if (!joined) words.Expect("building");
		LayoutSprite building = this->Sprite(words);
		building.joined = joined;
		if (words.Take("at")) {
			// A joined building has two offsets and no height or size of its own.
			for (int i = 0; i < (joined ? 2 : 3); i++) building.at[i] = words.Byte();
		}
		if (!joined && words.Take("size")) {
			for (int &side : building.size) side = words.Byte();
		}
		layout.buildings.push_back(building);
	}
}

// The top bit of the palette says whose picture it is, but its sense depends on the place.
// Normally it marks the file's own; with `reversed` it marks the game's, so an own picture with
// palette 0 is written as 0, and one of the game as 0x8000.
void Values::WriteSprite(pack::Record &record, const LayoutSprite &sprite, bool reversed)
{
	constexpr int OWN = 0x8000;
	record.Word(sprite.sprite).Word(sprite.palette | (sprite.own != reversed ? OWN : 0));
}

void Values::WriteStationLayouts(pack::Record &record, Words &words) const
{
	constexpr int END = 0x80;
	constexpr int JOINED = 0x80; // in place of the height
	pack::Record layouts;
	const int count = ReadList(words, [&] {
		words.Expect("[");
		Layout layout;
		this->ReadLayout(words, layout);
		words.Expect("]");
		WriteSprite(layouts, layout.ground);
		// The game's sprite 0 as ground means an empty layout. Its four bytes are all there is:
		// neither buildings nor the end mark may follow.
		if (layout.ground.sprite == 0 && !layout.ground.own) return;
		for (const LayoutSprite &building : layout.buildings) {
			layouts.Byte(building.at[0]).Byte(building.at[1]).Byte(building.joined ? JOINED : building.at[2]);
			for (int side : building.size) layouts.Byte(side);
			WriteSprite(layouts, building, true);
		}
		layouts.Byte(END);
	});
	record.Extended(count).Raw(layouts.bytes);
}

void Values::WriteBridgeTables(pack::Record &record, Words &words) const
{
	constexpr size_t SPRITES = 32;
	record.Byte(words.Byte()); // the first table
	pack::Record tables;
	int count = 0;
	for (; words.NextIs("["); count++) {
		std::vector<LayoutSprite> sprites;
		ReadList(words, [&] { sprites.push_back(this->Sprite(words)); });
		// Tables have a fixed length of 32 sprites of four bytes. [2545 2546] is written as 2545
		// once and 2546 31 times; an empty pair of brackets gives default sprites.
		sprites.resize(SPRITES, sprites.empty() ? LayoutSprite() : sprites.back());
		for (const LayoutSprite &sprite : sprites) WriteSprite(tables, sprite);
	}
	record.Byte(count).Raw(tables.bytes);
}

void Values::WritePart(pack::Record &record, Words &words, char format)
{
	switch (format) {
		case 'B': record.Byte(words.Byte()); break;
		case 'W': record.Word(words.Word()); break;
		case 'D': record.Dword(words.Bytes(4)); break;
		case 'X': record.Extended(words.Word()); break;
		case 'C': record.Byte(this->Cargo(words)); break;
		case 'T': record.Word(this->Text(words)); break;
		case 'Y': {
			constexpr int BEGIN_OF_1920 = 701265;
			// Dates are turned into days since the beginning of 1920, so 1920-02-01 is written as
			// 31. A plain number already counts from there and is written unchanged.
			const int begin = words.NextIs(Token::DATE) ? BEGIN_OF_1920 : 0;
			record.Word(static_cast<int>(words.Number(begin, begin + 0xFFFF)) - begin);
			break;
		}
		case 'L':
			if (words.NextIs(Token::NUMBER)) {
				record.Dword(words.Bytes(4));
			} else {
				record.Raw(FourBytes(words));
			}
			break;
		case 's': this->WriteStationLayouts(record, words); break;
		case 'b': this->WriteBridgeTables(record, words); break;
		case 'p': WritePlatforms(record, words); break;
		case 'i': WriteIndustryLayouts(record, words); break;
		case 'h': WriteTable(record, words, 12 * 32); break;
		default: words.Fail(std::string("the table of properties has a strange format: ") + format);
	}
}

void Values::WriteValue(pack::Record &record, Words &words, std::string_view format)
{
	// In brackets the one letter at format[1] is read until the list closes: [C] with COAL MAIL,
	// after the table PASS COAL MAIL, writes 2 1 2. Without brackets each letter takes one value
	// in turn. The format must not be empty.
	if (format[0] == '[') {
		pack::Record list;
		const int count = ReadList(words, [&] { this->WritePart(list, words, format[1]); });
		record.Byte(count).Raw(list.bytes);
		return;
	}
	for (char part : format) this->WritePart(record, words, part);
}

// Replaces the whole table, so earlier names are gone and later lookups go by the new order. The
// record must hold nothing but labels of four bytes each.
void Values::RememberCargos(const pack::Record &labels)
{
	this->cargos.clear();
	for (size_t i = 0; i < labels.bytes.size(); i += 4) {
		this->cargos.emplace_back(labels.bytes.begin() + i, labels.bytes.begin() + i + 4);
	}
}

void Values::WriteData(pack::Record &record, Words &words)
{
	while (!words.AtEnd()) {
		pack::Record part;
		if (words.Take("word")) {
			part.Word(words.Word());
		} else if (words.Take("dword")) {
			part.Dword(words.Bytes(4));
		} else if (words.Take("extended")) {
			part.Extended(words.Word());
		} else if (words.Take("text")) {
			part.Text(EncodeText(words.Take(Token::STRING, "a text in quotes")));
		} else if (words.NextIs(Token::STRING)) {
			part.Raw(StringBytes(words.Take(Token::STRING, "")));
		} else {
			part.Byte(words.Byte());
		}
		// Repeats the encoded bytes and not the words, so `word 300 * 2` writes the same two bytes
		// twice. A number without a word before it takes a single byte.
		for (int i = words.Times(); i > 0; i--) record.Raw(part.bytes);
	}
}

} // namespace add_on
