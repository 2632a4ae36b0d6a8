/**
 * What a command takes.
 *
 * A command travels with two numbers of 32 bits and a text. Who gives it, its procedure and its callback know only its
 * record: a struct in the command's room. One function there names the fields with their bits, and whoever writes or
 * reads them goes through it:
 *
 *     struct TrackPiece {
 *         Track track = TRACK_X;
 *         RailType rail_type = RAILTYPE_RAIL;
 *
 *         void Describe(CommandFields &fields)
 *         {
 *             fields.P1(0, 4, this->rail_type);
 *             fields.P2(0, 3, this->track, TRACK_END);
 *         }
 *     };
 *
 *     DoCommand(tile, TrackPiece{track, rail_type}, flags, CMD_BUILD_SINGLE_RAIL);
 *
 * A field that only some modes have stands behind an `if`, after the mode.
 *
 * Invariant: any bits may arrive, but a procedure only meets fields within the bounds that are named there.
 */
#pragma once

#include <cassert>
#include <cstdint>
#include <optional>
#include <string>
#include <type_traits>

#include "command/command_type.h"

/** The fields of a record as they travel. They are written or read one after the other. */
class CommandFields {
public:
	/** To be written. */
	CommandFields() = default;
	/** To be read. */
	CommandFields(uint32_t p1, uint32_t p2, const char *text) : p1(p1), p2(p2), text(text), is_reading(true) {}

	/**
	 * A field in `count` bits of the first number, from bit `first` on. What isn't below `end`, or doesn't fit the
	 * field, is refused. A signed field takes all 32 bits.
	 */
	template <class T>
	void P1(unsigned first, unsigned count, T &field, uint64_t end = UINT64_MAX)
	{
		this->Bits(this->p1, this->named_in_p1, first, count, field, end);
	}
	/** The same in the second number. */
	template <class T>
	void P2(unsigned first, unsigned count, T &field, uint64_t end = UINT64_MAX)
	{
		this->Bits(this->p2, this->named_in_p2, first, count, field, end);
	}
	void Text(std::string &field)
	{
		if (this->is_reading) {
			field = this->text;
		} else {
			this->text = field.c_str();
		}
	}

	uint32_t p1 = 0;
	uint32_t p2 = 0;
	const char *text = ""; ///< never null
	bool is_refused = false;

private:
	template <class T>
	void Bits(uint32_t &number, uint32_t &named, unsigned first, unsigned count, T &field, uint64_t end)
	{
		if (this->is_refused) return; // perhaps a mode that doesn't exist: nothing is known of its fields
		const uint32_t mask = UINT32_MAX >> (32 - count);
		assert(first + count <= 32 && (named & mask << first) == 0);
		assert(count == 32 || !std::is_signed_v<T>);
		named |= mask << first;

		if (!this->is_reading) {
			assert((static_cast<uint32_t>(field) & ~mask) == 0);
			number |= (static_cast<uint32_t>(field) & mask) << first;
			return;
		}
		const uint32_t value = number >> first & mask;
		field = static_cast<T>(value);
		if (static_cast<uint32_t>(field) != value || value >= end) this->is_refused = true;
	}

	/* Each bit belongs to one field. */
	uint32_t named_in_p1 = 0;
	uint32_t named_in_p2 = 0;
	bool is_reading = false;
};

template <class T>
concept RecordType = requires(T record, CommandFields &fields)
{
	record.Describe(fields);
};

/** The text in it lives as long as the record. */
template <RecordType Record>
CommandFields WriteRecord(Record &record)
{
	CommandFields fields;
	record.Describe(fields);
	return fields;
}

/** What came with a command; nothing when it makes no sense. */
template <RecordType Record>
std::optional<Record> ReadRecord(uint32_t p1, uint32_t p2, const char *text = "")
{
	CommandFields fields(p1, p2, text);
	Record record;
	record.Describe(fields);
	return fields.is_refused ? std::nullopt : std::optional(std::move(record));
}

/** For commands that take only their tile. */
struct NoFields {
	void Describe(CommandFields &) {}
};

/** A command word that knows what its command takes. */
template <class Record>
struct Command {
	uint32_t word;

	constexpr operator uint32_t() const { return this->word; }
	/** With a caption, or another bit of the command word. */
	constexpr Command operator|(uint32_t bits) const { return {this->word | bits}; }
};

/** To be given later, or sent. */
template <RecordType Record>
CommandContainer MakeCommand(
	TileIndex tile, std::type_identity_t<Record> what, Command<Record> cmd, CommandCallback *callback = nullptr)
{
	const CommandFields fields = WriteRecord(what);
	return {tile, fields.p1, fields.p2, cmd.word, callback, fields.text};
}

/** What such a command takes; nothing when it is another than the expected one, or makes no sense. */
template <RecordType Record>
std::optional<Record> ReadCommand(const CommandContainer &command, Command<Record> expected)
{
	if ((command.cmd & CMDW_NUMBER_MASK) != expected) return std::nullopt;
	return ReadRecord<Record>(command.p1, command.p2, command.text.c_str());
}
