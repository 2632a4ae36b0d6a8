/**
 * Values for the texts of add-ons.
 *
 * A text that answers a callback takes them from a stack of bytes, which the callback has filled through the temporary
 * registers. Its codes tell how wide the next value is and how it is shown, and may put the stack in another order.
 * Other texts take the usual parameters.
 */
#include <algorithm>
#include <array>
#include <span>

#include "base/bitmath_func.h"
#include "base/date_type.h"
#include "command/command_type.h"
#include "newgrf/storage.h"
#include "newgrf/texts.h"
#include "text/addon_texts.h"
#include "text/control_codes.h"
#include "text/text_reader.h"

namespace {

/** Numbers stand there with their lowest byte first; behind the end are zeros. */
class TextRefStack {
public:
	// Fill takes no more entries than this; at four bytes each they make up the 48 bytes of data.
	static constexpr size_t NUM_ENTRIES = 12;

	// While this is false, RemapNewGRFStringControlCode neither reads nor changes the stack.
	// StopTextRefStackUsage clears only this flag; bytes and position stay.
	bool used = false;

	/** Takes get(i) for each entry. */
	template <class F>
	void Fill(size_t num_entries, F &&get)
	{
		this->used = true;
		this->position = 0;
		// get isn't called for entries from NUM_ENTRIES on, so a longer list merely loses its end.
		for (size_t i = 0; i < std::min(num_entries, NUM_ENTRIES); i++) {
			this->Put(i * sizeof(uint32_t), get(i), sizeof(uint32_t));
		}
	}

	// Popping leaves the bytes in place, so the same values can be read once more. Words that were
	// pushed or rotated in between stay as they are now.
	void Rewind() { this->position = 0; }

	// The first byte becomes the lowest one: 0x34 and 0x12 give 0x1234. Bytes beyond the end count
	// as 0. More than eight bytes would shift past the width of the result.
	uint64_t Pop(size_t bytes)
	{
		uint64_t value = 0;
		for (size_t i = 0; i < bytes; i++) value |= uint64_t{this->Get(this->position + i)} << i * 8;
		this->Drop(bytes);
		return value;
	}
	uint64_t PopUnsignedQWord() { return this->Pop(sizeof(uint64_t)); }

	// The position stops at the end of the data, so PushWord and RotateTop4Words can make
	// iterators from it.
	void Drop(size_t bytes) { this->position = std::min(this->position + bytes, this->data.size()); }

	void PushWord(uint16_t word)
	{
		// Two bytes that were read already make room: from position 4 the word goes to bytes 2 and
		// 3, and the position becomes 2.
		if (this->position >= sizeof(word)) {
			this->position -= sizeof(word);
		} else {
			// At position 0 or 1 there is no room in front, so the unread bytes move back by two
			// and the last two are lost.
			std::shift_right(this->data.begin() + this->position, this->data.end(), sizeof(word));
		}
		this->Put(this->position, word, sizeof(word));
	}

	/** The fourth word comes before the first three. */
	void RotateTop4Words()
	{
		constexpr size_t WORDS = 4 * sizeof(uint16_t);
		// With fewer than eight bytes left, that is beyond position 40, the order stays as it is.
		if (this->position + WORDS > this->data.size()) return;
		const auto top = this->data.begin() + this->position;
		// Words A B C D are popped as D A B C afterwards. The position doesn't move.
		std::rotate(top, top + WORDS - sizeof(uint16_t), top + WORDS);
	}

private:
	uint8_t Get(size_t place) const { return place < this->data.size() ? this->data[place] : 0; }
	// Writes the low bytes of the value, lowest first, and drops those that would fall behind the
	// end.
	void Put(size_t place, uint32_t value, size_t bytes)
	{
		for (size_t i = 0; i < bytes && place + i < this->data.size(); i++) this->data[place + i] = GB(value, i * 8, 8);
	}

	std::array<uint8_t, NUM_ENTRIES * sizeof(uint32_t)> data{};
	// The next byte to pop, from 0 to data.size(); at the latter nothing is left.
	size_t position = 0;
};

TextRefStack _normal_stack;
TextRefStack _error_stack;
// Filling, reading and stopping go to the stack that this points to. After a switch to the error
// stack, the normal one must be chosen again before other texts are prepared.
TextRefStack *_newgrf_textrefstack = &_normal_stack;

enum class ValueKind : uint8_t { SIGNED, UNSIGNED, TEXT, DATE };

/** What stands on the stack for a code, and which of the game's codes shows it. */
struct StackValue {
	StringControlCode code;
	uint8_t bytes;
	ValueKind kind;
	StringControlCode shown_by;
};

// Width and kind do the conversion, so codes of different widths can share one shown_by. A code
// that isn't listed is taken for one that changes the stack or the output.
constexpr StackValue VALUES[] = {
	{SCC_NEWGRF_PRINT_DWORD, 4, ValueKind::SIGNED, SCC_COMMA},
	{SCC_NEWGRF_PRINT_SIGNED_WORD, 2, ValueKind::SIGNED, SCC_COMMA},
	{SCC_NEWGRF_PRINT_SIGNED_BYTE, 1, ValueKind::SIGNED, SCC_COMMA},
	{SCC_NEWGRF_PRINT_WORD, 2, ValueKind::UNSIGNED, SCC_COMMA},
	{SCC_NEWGRF_PRINT_DWORD_CURRENCY, 4, ValueKind::SIGNED, SCC_CURRENCY},
	{SCC_NEWGRF_PRINT_STRING_ID, 2, ValueKind::TEXT, SCC_STRING1},
	{SCC_NEWGRF_PRINT_DATE_LONG, 2, ValueKind::DATE, SCC_DATE_LONG},
	{SCC_NEWGRF_PRINT_DATE_SHORT, 2, ValueKind::DATE, SCC_DATE_TINY},
	{SCC_NEWGRF_PRINT_SPEED, 2, ValueKind::UNSIGNED, SCC_VELOCITY},
	{SCC_NEWGRF_PRINT_VOLUME, 2, ValueKind::UNSIGNED, SCC_VOLUME},
	{SCC_NEWGRF_PRINT_QWORD_CURRENCY, 8, ValueKind::SIGNED, SCC_CURRENCY},
	{SCC_NEWGRF_PRINT_HEX_BYTE, 1, ValueKind::UNSIGNED, SCC_HEX},
	{SCC_NEWGRF_PRINT_HEX_WORD, 2, ValueKind::UNSIGNED, SCC_HEX},
	{SCC_NEWGRF_PRINT_HEX_DWORD, 4, ValueKind::UNSIGNED, SCC_HEX},
	{SCC_NEWGRF_PRINT_HEX_QWORD, 8, ValueKind::UNSIGNED, SCC_HEX},
};

uint64_t PopValue(const StackValue &value)
{
	const uint64_t popped = _newgrf_textrefstack->Pop(value.bytes);
	switch (value.kind) {
		case ValueKind::SIGNED: {
			// Moves the sign bit to the top and back again, which fills the upper bits with it:
			// the single byte 0xFE becomes -2. For eight bytes the shift is 0.
			const int unused_bits = 64 - value.bytes * 8;
			return static_cast<uint64_t>(static_cast<int64_t>(popped << unused_bits) >> unused_bits);
		}
		// The stack holds a number without its file. With 0 for the file, GetGRFStringID takes the
		// one whose text was shown last.
		case ValueKind::TEXT: return MapGRFStringID(0, static_cast<StringID>(popped));
		// Two bytes can't hold a full date of the game, so the stack counts days from the original
		// base year.
		case ValueKind::DATE: return popped + DAYS_TILL_ORIGINAL_BASE_YEAR;
		default: return popped;
	}
}

void RemoveLastCharacters(std::string &text, size_t count)
{
	for (; count > 0 && !text.empty(); count--) {
		// In UTF-8 the bytes 10xxxxxx continue a character. They go first, then the byte that
		// leads them: of C3 A9 the loop takes A9 and the line behind it C3, which counts as one
		// character.
		const auto is_continuation = [&text] { return (text.back() & 0xC0) == 0x80; };
		while (text.size() > 1 && is_continuation()) text.pop_back();
		text.pop_back();
	}
}

} // namespace

static int32_t GetRegisterForTexts(size_t i)
{
	constexpr unsigned FIRST_REGISTER = 0x100;
	return _temp_store.Get(static_cast<unsigned>(FIRST_REGISTER + i));
}

void PrepareTextRefStackUsage(uint8_t num_entries) { _newgrf_textrefstack->Fill(num_entries, GetRegisterForTexts); }
void PrepareTextRefStackUsage(std::span<const uint32_t> values)
{
	_newgrf_textrefstack->Fill(values.size(), [values](size_t i) { return values[i]; });
}
CommandCost RefuseWithAddonText(StringID text)
{
	// The values of the first four registers are copied into the answer with their sign, so it
	// doesn't depend on what the registers hold later.
	const auto value = [](size_t i) { return int64_t{GetRegisterForTexts(i)}; };
	return CommandCost(text, {value(0), value(1), value(2), value(3)});
}

void StopTextRefStackUsage() { _newgrf_textrefstack->used = false; }
void SwitchToNormalRefStack() { _newgrf_textrefstack = &_normal_stack; }
void SwitchToErrorRefStack() { _newgrf_textrefstack = &_error_stack; }
void RewindTextRefStack() { _newgrf_textrefstack->Rewind(); }

NewGRFStringCode RemapNewGRFStringControlCode(WChar code, std::string &output, std::string_view &rest)
{
	const bool used = _newgrf_textrefstack->used;
	for (const StackValue &value : VALUES) {
		if (value.code != code) continue;
		// Without a filled stack the code is still replaced, but comes without a value, and
		// nothing is popped.
		return {value.shown_by, used ? std::optional(PopValue(value)) : std::nullopt};
	}

	TextReader reader(rest);
	// The argument is read even when the stack isn't in use; otherwise it would stay in rest and
	// be shown as a part of the text.
	const WChar argument = code == SCC_NEWGRF_PUSH_WORD || code == SCC_NEWGRF_UNPRINT ? reader.Character() : 0;
	rest = reader.rest;
	if (!used) return {};
	switch (code) {
		case SCC_NEWGRF_PUSH_WORD: _newgrf_textrefstack->PushWord(static_cast<uint16_t>(argument)); break;
		case SCC_NEWGRF_UNPRINT: RemoveLastCharacters(output, argument); break;
		case SCC_NEWGRF_DISCARD_WORD: _newgrf_textrefstack->Drop(sizeof(uint16_t)); break;
		// Whatever is neither in VALUES nor named above rotates the words, so a new code needs a
		// case of its own.
		default: _newgrf_textrefstack->RotateTop4Words(); break;
	}
	return {};
}
