/**
 * Packets: what instances of the game say to each other, and to the servers that know of games and downloads.
 *
 * A packet is its size in bytes (two of them), its type (one), and its fields, without gaps and with the lowest byte
 * first. Each type is a struct and has one procedure, which names the fields in their order; what stands behind it
 * writes or reads:
 *
 *     struct ServerMove {
 *         static constexpr uint8_t TYPE = PACKET_SERVER_MOVE;
 *         ClientID client_id = INVALID_CLIENT_ID;
 *         CompanyID company = COMPANY_SPECTATOR;
 *
 *         void Describe(PacketFields &fields) { fields.Numbers(this->client_id, this->company); }
 *     };
 *
 *     client->Send_Packet(ServerMove{id, company});
 *     if (const std::optional<ServerMove> move = packet.Read<ServerMove>()) ...
 *
 * Invariant: a packet that is read fits its procedure and all bounds named there. What stands behind the last field is
 * left alone: a newer program may add to its packets.
 */
#pragma once

#include <array>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/string_func.h"

struct GRFIdentifier;
class PacketFields;

constexpr size_t MAX_PACKET_SIZE = 1460; ///< in bytes, of all packets, and of a datagram
constexpr size_t PACKET_HEADER_SIZE = 3;
constexpr size_t MAX_PACKET_FIELDS_SIZE = MAX_PACKET_SIZE - PACKET_HEADER_SIZE;

template <class T>
concept PacketType = requires(T packet, PacketFields &fields)
{
	{
		T::TYPE
		} -> std::convertible_to<uint8_t>;
	packet.Describe(fields);
};

/** A packet as it travels. */
class Packet {
public:
	/** Writes a packet. Texts are cut to their bounds; lists and the whole must keep to theirs. */
	template <PacketType T>
	Packet(T packet);

	/** What has arrived, all of it; nothing when it isn't exactly one packet. */
	static std::optional<Packet> FromBytes(std::vector<uint8_t> bytes);
	/** The size that a packet begins with. */
	static size_t SizeOf(const std::array<uint8_t, 2> &first_bytes) { return first_bytes[0] | first_bytes[1] << 8; }

	uint8_t Type() const { return this->bytes[2]; }
	/** Nothing when it is of another type or malformed. */
	template <PacketType T>
	std::optional<T> Read() const;

	std::span<const uint8_t> Bytes() const { return this->bytes; }

private:
	explicit Packet(std::vector<uint8_t> bytes) : bytes(std::move(bytes)) {}

	std::vector<uint8_t> bytes;
};

/** The fields of a packet, while they are written or read one after the other. */
class PacketFields {
public:
	/** Reads these bytes, which needn't be all of a packet. */
	explicit PacketFields(std::span<const uint8_t> bytes) : to_read(bytes) {}
	/** Writes behind what is there. */
	explicit PacketFields(std::vector<uint8_t> &packet) : written(&packet) {}

	bool IsReading() const { return this->written == nullptr; }
	/** What is there to be read, or the room that is left. */
	size_t BytesLeft() const;
	/** The packet makes no sense. From here on, all that is read is zero and empty. */
	void Refuse();
	bool IsRefused() const { return this->is_refused; }

	/** Numbers and arrays of them, each as wide as its type. */
	template <class... T>
	void Numbers(T &...values)
	{
		(this->Number(values), ...);
	}
	/** A number that only newer or certain programs send, at the packet's end. */
	template <class T>
	void OptionalNumber(std::optional<T> &value);
	/**
	 * A text of at most so many bytes; of a longer one the beginning. What is read has passed `str_validate`. A packet
	 * may end within its last text.
	 */
	void Text(std::string &text, size_t max_length, StringValidation settings = SVS_NONE);
	/** Bytes whose number is known. */
	void Bytes(std::span<uint8_t> bytes);
	/** All bytes up to the packet's end. */
	void Rest(std::vector<uint8_t> &bytes);
	/** A count, as wide as `Count`, and as many records, each described by `describe(fields, record)`. */
	template <std::unsigned_integral Count, class T, class Record>
	void List(std::vector<T> &records, size_t max_count, Record describe);

private:
	uint64_t Integer(uint64_t value, size_t width);

	template <class T>
	void Number(T &value);
	template <class T, size_t N>
	void Number(std::array<T, N> &values)
	{
		for (T &value : values) this->Number(value);
	}

	std::vector<uint8_t> *written = nullptr;
	std::span<const uint8_t> to_read;
	bool is_cut = false; ///< a text ended with the packet
	bool is_refused = false;
};

/** An add-on, by its number and the digest of its file. */
void DescribeAddOn(PacketFields &fields, GRFIdentifier &addon);

/** A packet without fields. */
template <uint8_t NUMBER>
struct Signal {
	static constexpr uint8_t TYPE = NUMBER;
	void Describe(PacketFields &) {}
};

/**
 * The types that somebody understands:
 *
 *     using ClientPackets = PacketTypes<ClientJoin, ClientQuit>;
 *     const auto receive = [&](const auto &fields) { return Receive(fields); };
 *     const std::optional<bool> goes_on = ClientPackets::Handle(packet, receive);
 */
template <PacketType... Types>
struct PacketTypes {
	/** Hands a packet over as what it is, and returns the answer; nothing when it is none of these, or malformed. */
	template <class Handler>
	static auto Handle(const Packet &packet, Handler handler);
};

/* How it is done. */

template <PacketType T>
Packet::Packet(T packet) : bytes{0, 0, T::TYPE}
{
	PacketFields fields(this->bytes);
	packet.Describe(fields);
	this->bytes[0] = static_cast<uint8_t>(this->bytes.size());
	this->bytes[1] = static_cast<uint8_t>(this->bytes.size() >> 8);
}

template <PacketType T>
std::optional<T> Packet::Read() const
{
	if (this->Type() != T::TYPE) return std::nullopt;
	PacketFields fields(this->Bytes().subspan(PACKET_HEADER_SIZE));
	T packet;
	packet.Describe(fields);
	return fields.IsRefused() ? std::nullopt : std::optional(std::move(packet));
}

template <class T>
void PacketFields::Number(T &value)
{
	static_assert(std::is_integral_v<T> || std::is_enum_v<T>);
	const uint64_t number = this->Integer(static_cast<uint64_t>(value), sizeof(T));
	if constexpr (std::is_same_v<T, bool>) {
		value = number != 0;
	} else {
		value = static_cast<T>(number);
	}
}

template <class T>
void PacketFields::OptionalNumber(std::optional<T> &value)
{
	if (this->IsReading() && this->BytesLeft() != 0) value.emplace();
	if (value.has_value()) this->Number(*value);
}

template <std::unsigned_integral Count, class T, class Record>
void PacketFields::List(std::vector<T> &records, size_t max_count, Record describe)
{
	if (records.size() > max_count) NOT_REACHED();
	Count count = static_cast<Count>(records.size());
	this->Number(count);
	if (count > max_count) this->Refuse();
	if (this->IsReading()) records.clear();
	for (size_t i = 0; i < count && !this->IsRefused(); i++) {
		if (this->IsReading()) records.emplace_back();
		describe(*this, records[i]);
	}
}

template <PacketType... Types>
template <class Handler>
auto PacketTypes<Types...>::Handle(const Packet &packet, Handler handler)
{
	std::optional<std::common_type_t<std::invoke_result_t<Handler, const Types &>...>> answer;
	const auto try_type = [&]<class T>(const std::type_identity<T> &) {
		if (packet.Type() != T::TYPE) return false;
		if (const std::optional<T> fields = packet.Read<T>()) answer = handler(*fields);
		return true;
	};
	(try_type(std::type_identity<Types>{}) || ...);
	return answer;
}
