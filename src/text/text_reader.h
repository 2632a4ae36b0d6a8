/**
 * Reading texts with codes in them. They come from language packs and add-ons, so nothing here trusts them.
 */
#pragma once

#include <algorithm>
#include <cstdint>
#include <string_view>

#include "base/string_func.h"

/** Reads a text from front to back; behind its end are zeros. */
class TextReader {
public:
	explicit TextReader(std::string_view text) : rest(text) {}

	WChar Character()
	{
		if (this->rest.empty()) return 0;
		WChar c;
		this->Skip(Utf8Decode(&c, this->rest));
		return c;
	}

	uint8_t Byte()
	{
		if (this->rest.empty()) return 0;
		const uint8_t byte = static_cast<uint8_t>(this->rest[0]);
		this->Skip(1);
		return byte;
	}

	void Skip(size_t bytes) { this->rest.remove_prefix(std::min(bytes, this->rest.size())); }

	/** Reads a list of forms and returns one; the first stands in for a form that is missing. */
	std::string_view ChooseForm(size_t form)
	{
		const size_t count = this->Byte();
		size_t start = 0, length = 0, total = 0;
		for (size_t i = 0; i < count; i++) {
			const size_t size = this->Byte();
			if (i == 0 || i == form) {
				start = total;
				length = size;
			}
			total += size;
		}
		const std::string_view chosen =
			start < this->rest.size() ? this->rest.substr(start, length) : std::string_view();
		this->Skip(total);
		return chosen.substr(0, chosen.find('\0'));
	}

	/** Goes on with the form of a text for a case, or with the usual form behind them all. */
	void SwitchCase(uint8_t text_case)
	{
		for (size_t count = this->Byte(); count > 0; count--) {
			const uint8_t form = this->Byte();
			const size_t high = this->Byte();
			const size_t length = high << 8 | this->Byte();
			if (form == text_case) return;
			this->Skip(length);
		}
	}

	std::string_view rest;
};
