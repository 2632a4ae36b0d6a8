/**
 * Bytes of a record that is being saved: numbers have their highest byte first.
 *
 * Games consist of a million small numbers, so each takes as few instructions as possible: all eight bytes of it are
 * written, and only those that count are kept.
 */
#pragma once

#include <bit>
#include <cstdint>
#include <cstring>
#include <span>
#include <string_view>
#include <vector>

class ByteBuffer {
public:
	size_t Size() const { return this->size; }
	std::span<const uint8_t> Get() const { return std::span(this->bytes).first(this->size); }
	void Clear() { this->size = 0; }

	/** The lowest bytes of a value, one to eight. */
	void Put(uint64_t value, int count)
	{
		this->MakeRoom(sizeof(value));
		value <<= 8 * (sizeof(value) - count);
		if constexpr (std::endian::native == std::endian::little) value = __builtin_bswap64(value);
		std::memcpy(this->bytes.data() + this->size, &value, sizeof(value));
		this->size += count;
	}
	void PutText(std::string_view text)
	{
		this->MakeRoom(text.size());
		std::memcpy(this->bytes.data() + this->size, text.data(), text.size());
		this->size += text.size();
	}
	void PutZeros(size_t count)
	{
		this->MakeRoom(count);
		std::memset(this->bytes.data() + this->size, 0, count);
		this->size += count;
	}

private:
	void MakeRoom(size_t count)
	{
		if (this->bytes.size() - this->size < count) this->bytes.resize(2 * this->bytes.size() + count);
	}

	std::vector<uint8_t> bytes = std::vector<uint8_t>(256); ///< more than are used
	size_t size = 0;
};
