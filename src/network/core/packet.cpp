/** Writing and reading packets. */
#include "network/core/packet.h"

#include <algorithm>

#include "newgrf/grf_config.h"

// Checks arrived bytes and moves single fields into or out of a packet, with the same calls for
// both directions. Bytes are accepted only when their number is the size they begin with. Numbers
// and written texts go through Bytes, which keeps the limits: reading too much refuses the packet,
// while writing too much is a mistake in the program.
std::optional<Packet> Packet::FromBytes(std::vector<uint8_t> bytes)
{
	if (bytes.size() < PACKET_HEADER_SIZE || bytes.size() > MAX_PACKET_SIZE) return std::nullopt;
	if (SizeOf({bytes[0], bytes[1]}) != bytes.size()) return std::nullopt;
	return Packet(std::move(bytes));
}

size_t PacketFields::BytesLeft() const
{
	return this->IsReading() ? this->to_read.size() : MAX_PACKET_SIZE - this->written->size();
}

void PacketFields::Refuse()
{
	if (!this->IsReading()) NOT_REACHED();
	this->is_refused = true;
	this->to_read = {};
}

void PacketFields::Bytes(std::span<uint8_t> bytes)
{
	if (this->BytesLeft() < bytes.size()) this->Refuse();
	if (!this->IsReading()) {
		this->written->insert(this->written->end(), bytes.begin(), bytes.end());
	} else if (this->is_refused) {
		std::ranges::fill(bytes, 0);
	} else {
		std::ranges::copy(this->to_read.first(bytes.size()), bytes.begin());
		this->to_read = this->to_read.subspan(bytes.size());
	}
}

// The lowest byte goes first: 0x1234 with width 2 travels as 34 12. When reading, Bytes overwrites
// the array, so the result is the received number; when writing, it is the old one.
uint64_t PacketFields::Integer(uint64_t value, size_t width)
{
	std::array<uint8_t, sizeof(value)> bytes;
	for (size_t i = 0; i < width; i++) bytes[i] = static_cast<uint8_t>(value >> 8 * i);
	this->Bytes(std::span(bytes).first(width));
	value = 0;
	for (size_t i = 0; i < width; i++) value |= static_cast<uint64_t>(bytes[i]) << 8 * i;
	return value;
}

void PacketFields::Rest(std::vector<uint8_t> &bytes)
{
	if (this->IsReading()) bytes.resize(this->BytesLeft());
	this->Bytes(bytes);
}

void PacketFields::Text(std::string &text, size_t max_length, StringValidation settings)
{
	if (!this->IsReading()) {
		std::string sent = text.c_str(); // a zero byte ends it
		Utf8TrimString(sent, max_length + 1);
		this->Bytes({reinterpret_cast<uint8_t *>(sent.data()), sent.size() + 1});
		return;
	}

	// Only the last text may lack its zero byte; another text after such a one refuses the packet.
	if (this->is_cut) this->Refuse();
	const auto end = std::ranges::find(this->to_read, 0);
	text.assign(this->to_read.begin(), end);
	this->is_cut = end == this->to_read.end();
	// The whole text is passed over before it is trimmed, so the next field is found even behind
	// one that is too long.
	this->to_read = {this->is_cut ? end : end + 1, this->to_read.end()};
	Utf8TrimString(text, max_length + 1);
	text = str_validate(text, settings);
}

void DescribeAddOn(PacketFields &fields, GRFIdentifier &addon) { fields.Numbers(addon.grfid, addon.md5sum); }
