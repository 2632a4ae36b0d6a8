/**
 * A value for each character up to U+FFFF, in pages that are made when somebody writes to them.
 */
#pragma once

#include <array>
#include <memory>

template <class T>
class CharacterTable {
public:
	/** Characters beyond have no place here. */
	static constexpr char32_t LAST = 0xFFFF;

	/** Null when nobody has written anything nearby. */
	T *Find(char32_t c) const
	{
		if (c > LAST || this->pages[c >> 8] == nullptr) return nullptr;
		return &(*this->pages[c >> 8])[c & 0xFF];
	}

	/** The place of a character, which is at most LAST. */
	T &At(char32_t c)
	{
		std::unique_ptr<Page> &page = this->pages[c >> 8];
		if (page == nullptr) page = std::make_unique<Page>();
		return (*page)[c & 0xFF];
	}

private:
	using Page = std::array<T, 256>;
	std::array<std::unique_ptr<Page>, 256> pages;
};
