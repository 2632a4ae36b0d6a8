/**
 * Bytes of a file format, put together number by number, low byte first.
 */
#pragma once

#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace pack {

class Record {
public:
	Record() = default;
	Record(std::initializer_list<int> bytes)
	{
		for (int byte : bytes) this->Byte(byte);
	}

	Record &Byte(int value)
	{
		this->bytes.push_back(static_cast<uint8_t>(value));
		return *this;
	}
	Record &Word(int value) { return this->Byte(value).Byte(value >> 8); }
	Record &Dword(uint32_t value)
	{
		return this->Word(static_cast<int>(value & 0xFFFF)).Word(static_cast<int>(value >> 16));
	}

	/** One byte, or three from 255 on. */
	Record &Extended(int value) { return value < 0xFF ? this->Byte(value) : this->Byte(0xFF).Word(value); }

	/** The bytes of a text alone, as for tags and labels. */
	Record &Raw(std::string_view text)
	{
		this->bytes.insert(this->bytes.end(), text.begin(), text.end());
		return *this;
	}
	Record &Raw(std::span<const uint8_t> data)
	{
		this->bytes.insert(this->bytes.end(), data.begin(), data.end());
		return *this;
	}

	/** A text with its terminating zero. */
	Record &Text(std::string_view text) { return this->Raw(text).Byte(0); }

	std::vector<uint8_t> bytes;
};

/** Writes a file whole: under another name first, so that a broken file never takes a good one's place. */
bool WriteFile(const std::string &path, std::span<const uint8_t> bytes);

} // namespace pack
