/*
 * Turns a script's table into tagged bytes and back again. The writer walks the value recursively,
 * appends to one growing buffer and throws a ScriptError when something can't be stored. The
 * reader walks the same form with a shrinking view of what is left; BrokenData unwinds it from
 * whatever depth it has reached, and the entry function turns that into false. Both count the same
 * nesting levels down, so what was written within the limit can be read within it.
 */
#include "ai/script_data.h"

#include <string_view>

#include "ai/script_convert.h"
#include "script/scrarray.h"
#include "script/scrstate.h"
#include "script/scrstring.h"
#include "script/scrvm.h"

namespace {

enum ValueTag : uint8_t {
	TAG_INTEGER,
	TAG_STRING, ///< a byte with its length, and a zero at its end
	TAG_ARRAY,
	TAG_TABLE, ///< each key before its value
	TAG_BOOL,
	TAG_NULL,
	TAG_END = 255,
};

constexpr int MAX_NESTING = 25;
constexpr size_t MAX_TEXT_BYTES = 254;
/** Values that occur in several places are written each time, so a small script could fill the disk. */
constexpr size_t MAX_BYTES = 4 << 20;

class Packer {
public:
	void Write(const tagScrObject &value, int levels_left = MAX_NESTING)
	{
		// The outermost table uses up one level and a plain value needs one, too, so 24 tables
		// inside each other can still hold a number. A table that contains itself ends here
		// instead of recursing without end.
		if (levels_left == 0) throw ScriptError{"Savedata can only be nested to 25 deep. No data saved."};
		// Checked before a value is added, so the result may pass 4,194,304 bytes by the last
		// value and the end marks after it.
		if (this->bytes.size() > MAX_BYTES) throw ScriptError{"Savedata can only have 4 MB. No data saved."};
		switch (value.type) {
			case SCRT_INTEGER: return this->WriteNumber(value.Integer());
			case SCRT_STRING: return this->WriteText(value.String()->View());
			case SCRT_BOOL: return this->Add({TAG_BOOL, value.Bool()});
			case SCRT_NULL: return this->Add({TAG_NULL});

			case SCRT_ARRAY:
				this->Add({TAG_ARRAY});
				for (const ScrObjectPtr &member : value.Array()->values) {
					this->Write(ScrRealValue(member), levels_left - 1);
				}
				return this->Add({TAG_END});

			case SCRT_TABLE:
				this->Add({TAG_TABLE});
				ForEachSlot(*value.Table(), [&](const tagScrObject &key, const tagScrObject &member) {
					this->Write(key, levels_left - 1);
					this->Write(member, levels_left - 1);
				});
				return this->Add({TAG_END});

			default: throw ScriptError{"You tried to save an unsupported type. No data saved."};
		}
	}

	std::vector<uint8_t> bytes;

private:
	void Add(std::initializer_list<uint8_t> more) { this->bytes.insert(this->bytes.end(), more); }

	void WriteNumber(uint32_t number)
	{
		this->Add({TAG_INTEGER, static_cast<uint8_t>(number >> 24), static_cast<uint8_t>(number >> 16),
			static_cast<uint8_t>(number >> 8), static_cast<uint8_t>(number)});
	}

	void WriteText(std::string_view text)
	{
		if (text.size() >= MAX_TEXT_BYTES) {
			throw ScriptError{"Maximum string length is 254 chars. No data saved."};
		}
		// The length counts the closing zero: "abc" is stored as the tag, 4, the three letters and
		// 0.
		this->Add({TAG_STRING, static_cast<uint8_t>(text.size() + 1)});
		this->bytes.insert(this->bytes.end(), text.begin(), text.end());
		this->Add({0});
	}
};

/** The bytes are not what a Packer writes. */
struct BrokenData {};

class Unpacker {
public:
	Unpacker(ScrSharedState *state, std::span<const uint8_t> bytes) : state(state), rest(bytes) {}

	/** False at the end of an array or table. */
	bool Read(ScrObjectPtr &value, int levels_left = MAX_NESTING)
	{
		const uint8_t tag = this->Take(1)[0];
		// Comes before the check of the nesting: an empty array with one level left has its end
		// mark read with none left.
		if (tag == TAG_END) return false;
		if (levels_left == 0 || !this->state->_account.CanTake(0)) throw BrokenData();
		switch (tag) {
			case TAG_INTEGER: value = this->ReadNumber(); return true;
			case TAG_STRING: value = this->ReadText(); return true;
			case TAG_ARRAY: value = this->ReadArray(levels_left); return true;
			case TAG_TABLE: value = this->ReadTable(levels_left); return true;
			case TAG_BOOL: value = int32_t{this->Take(1)[0] != 0}; return true; // scripts are used to it
			case TAG_NULL: value.Null(); return true;
			default: throw BrokenData();
		}
	}

private:
	std::span<const uint8_t> Take(size_t count)
	{
		if (this->rest.size() < count) throw BrokenData();
		const std::span<const uint8_t> taken = this->rest.first(count);
		this->rest = this->rest.subspan(count);
		return taken;
	}

	int32_t ReadNumber()
	{
		uint32_t number = 0;
		for (const uint8_t byte : this->Take(4)) number = number << 8 | byte;
		return static_cast<int32_t>(number);
	}

	ScrObjectPtr ReadText()
	{
		// The inner Take reads the length, the outer one that many bytes; both throw when too few
		// are left.
		const std::span<const uint8_t> bytes = this->Take(this->Take(1)[0]);
		const std::string_view text(reinterpret_cast<const char *>(bytes.data()), bytes.size());
		return ScrString::Create(this->state, text.substr(0, text.find('\0')));
	}

	ScrObjectPtr ReadArray(int levels_left)
	{
		const ScrObjectPtr array = ScrArray::Create(this->state);
		for (ScrObjectPtr member; this->Read(member, levels_left - 1);) {
			if (!array.Array()->Append(member)) throw BrokenData();
		}
		return array;
	}

	ScrObjectPtr ReadTable(int levels_left)
	{
		const ScrObjectPtr table = ScrTable::Create(this->state);
		for (ScrObjectPtr key, member; this->Read(key, levels_left - 1);) {
			// An end mark may stand in place of a key, but after a key it leaves a slot without a
			// value, which counts as broken.
			if (key.IsNull() || !this->Read(member, levels_left - 1)) throw BrokenData();
			if (!table.Table()->NewSlot(key, member)) throw BrokenData();
		}
		return table;
	}

	ScrSharedState *const state;
	std::span<const uint8_t> rest;
};

} // namespace

std::vector<uint8_t> PackScriptData(const tagScrObject &value)
{
	if (value.type != SCRT_TABLE) throw ScriptError{"Save function should return a table."};
	Packer packer;
	packer.Write(value);
	// A member isn't moved by itself on return; without this the whole buffer would be copied.
	return std::move(packer.bytes);
}

bool PushScriptData(ScrVM *v, std::span<const uint8_t> bytes)
{
	const ScrAccountScope scope(v->_shared_state->_account);
	try {
		ScrObjectPtr table;
		// Bytes after the table's own end mark aren't looked at; empty input fails at the first
		// Take.
		if (!Unpacker(v->_shared_state, bytes).Read(table) || table.type != SCRT_TABLE) return false;
		v->Push(table);
		return true;
	} catch (const BrokenData &) {
		return false;
	}
}
