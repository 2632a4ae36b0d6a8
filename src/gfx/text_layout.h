/**
 * What stands in a text that is drawn: characters, and codes with bytes behind them.
 */
#pragma once

#include <algorithm>
#include <cstdint>
#include <string_view>

#include "base/string_func.h"
#include "gfx/gfx_type.h"
#include "text/control_codes.h"

/** A character, or a code with its position. */
struct TextItem {
	WChar c;
	int8_t x = 0;
	int8_t y = 0;

	bool IsPosition() const { return this->c == SCC_SETX || this->c == SCC_SETXY; }
	bool IsDrawable() const { return IsPrintable(this->c) && !this->IsDirectionMark(); }
	bool IsDirectionMark() const
	{
		return this->c == 0x200E || this->c == 0x200F || (this->c >= 0x202A && this->c <= 0x202E);
	}
	/** Lines may be broken behind it. */
	bool IsSpace() const { return this->c == ' ' || this->c == 0x3000; }

	/** Obeys a code that changes the size of letters; false for everything else. */
	bool ChangeSize(FontSize &size) const
	{
		if (this->c != SCC_SMALLFONT && this->c != SCC_LARGEFONT) return false;
		size = this->c == SCC_SMALLFONT ? FS_SMALL : FS_LARGE;
		return true;
	}
};

/** Reads a text from front to back. */
class TextItems {
public:
	explicit TextItems(std::string_view text) : text(text) {}

	bool AtEnd() const { return this->position == this->text.size(); }
	/** Where the next item begins. */
	size_t Position() const { return this->position; }

	TextItem Next()
	{
		TextItem item;
		this->position += Utf8Decode(&item.c, this->text.substr(this->position));
		if (item.IsPosition()) item.x = this->Byte();
		if (item.c == SCC_SETXY) item.y = this->Byte();
		return item;
	}

private:
	int8_t Byte() { return this->AtEnd() ? 0 : static_cast<int8_t>(this->text[this->position++]); }

	std::string_view text;
	size_t position = 0;
};
