/** Changing a text character by character, and measuring it. */
#include "window/textbuf.h"

#include "base/os.h"
#include "base/string_func.h"
#include "gfx/gfx_func.h"
#include "window/keys.h"

// Edits a UTF-8 text at its caret and keeps the caret's place both in bytes and in pixels, so that
// neither has to be measured again after each key. Insertions ask `Fits` before `Insert` changes
// anything; deletions take the character behind the caret, for which backspace first moves left.
// `UpdateTextBufferSize` measures everything from scratch when the text was replaced as a whole.
uint32_t _caret_timer;

namespace {

constexpr uint32_t CARET_BIT = 1 << 5; ///< of the timer: the caret is seen

constexpr char SECRET_CHARACTER = '*';

// Widths are added and taken off through this function alone; if `is_secret` changed while there
// is text, the sums would no longer match.
uint16_t GetWidth(const Textbuf &tb, char32_t c)
{
	return GetCharacterWidth(FS_NORMAL, tb.is_secret ? SECRET_CHARACTER : c);
}

/** A character of the text, and the bytes it takes. */
struct CharacterAt {
	char32_t c;
	size_t length;
};

CharacterAt GetCharacterAt(const Textbuf &tb, size_t byte)
{
	CharacterAt at;
	at.length = Utf8Decode(&at.c, std::string_view(tb.text).substr(byte));
	return at;
}

// `byte` must be above 0. Bytes of the form 10xxxxxx continue a character, so it steps back over
// them: in 61 C3 A9, from byte 3 to byte 1, a length of 2.
CharacterAt GetCharacterBefore(const Textbuf &tb, size_t byte)
{
	size_t start = byte - 1;
	while (start > 0 && (tb.text[start] & 0xC0) == 0x80) start--;
	const CharacterAt at = GetCharacterAt(tb, start);
	return {at.c, byte - start};
}

// `UsedBytes` counts the ending zero, so a capacity of 32 holds 31 bytes of text. A capacity of 0
// lets nothing in, whereas a pixel width of 0 sets no limit.
bool Fits(const Textbuf &tb, size_t bytes, int pixels)
{
	return tb.UsedBytes() + bytes <= tb.capacity_bytes &&
		   (tb.max_pixel_width == 0 || tb.pixel_width + pixels <= tb.max_pixel_width);
}

void Insert(Textbuf *tb, const std::string &text, int pixels)
{
	tb->text.insert(tb->caret_byte, text);
	tb->caret_byte += text.size();
	tb->pixel_width += pixels;
	tb->caret_pixel += pixels;
}

// What goes stands behind the caret, so the caret's own byte and pixel stay right.
void Delete(Textbuf *tb, const CharacterAt &at)
{
	tb->text.erase(tb->caret_byte, at.length);
	tb->pixel_width -= GetWidth(*tb, at.c);
}

} // namespace

std::string Textbuf::GetShownText() const
{
	if (!this->is_secret) return str_validate(this->text); // names of files may hold anything
	std::string stars;
	for ([[maybe_unused]] const char32_t c : Utf8View(this->text)) stars += SECRET_CHARACTER;
	return stars;
}

void InitializeTextBuffer(Textbuf *tb, std::string text, uint16_t maxsize, uint16_t maxwidth)
{
	tb->text = std::move(text);
	tb->capacity_bytes = maxsize;
	tb->max_pixel_width = maxwidth;
	tb->caret_visible = true;
	UpdateTextBufferSize(tb);
}

void UpdateTextBufferSize(Textbuf *tb)
{
	// Cut before measuring, or the widths would include characters that are gone.
	if (tb->capacity_bytes != 0) Utf8TrimString(tb->text, tb->capacity_bytes);
	tb->pixel_width = 0;
	for (const char32_t c : Utf8View(tb->text)) tb->pixel_width += GetWidth(*tb, c);
	tb->caret_byte = tb->text.size();
	tb->caret_pixel = tb->pixel_width;
}

bool InsertTextBufferChar(Textbuf *tb, char32_t ch)
{
	std::string text;
	Utf8Append(text, ch);
	if (!Fits(*tb, text.size(), GetWidth(*tb, ch))) return false;
	Insert(tb, text, GetWidth(*tb, ch));
	return true;
}

bool InsertTextBufferText(Textbuf *tb, std::string_view text)
{
	std::string accepted;
	int pixels = 0;
	for (const char32_t c : Utf8View(text)) {
		std::string longer = accepted;
		Utf8Append(longer, c);
		// Stops at the first character that can't go in, and never splits one. With a capacity of
		// 10 and "abcd" typed, 5 bytes are left: "London" becomes "Londo" if the pixels allow it.
		if (!IsPrintable(c) || !Fits(*tb, longer.size(), pixels + GetWidth(*tb, c))) break;
		accepted = std::move(longer);
		pixels += GetWidth(*tb, c);
	}
	if (accepted.empty()) return false;
	Insert(tb, accepted, pixels);
	return true;
}

bool InsertTextBufferClipboard(Textbuf *tb)
{
	return InsertTextBufferText(tb, GetClipboardContents().value_or(std::string()));
}

bool DeleteTextBufferChar(Textbuf *tb, uint16_t keycode)
{
	// At the beginning the caret can't move left, so nothing is deleted and the result is false.
	if (keycode == WKC_BACKSPACE && MoveTextBufferPos(tb, WKC_LEFT)) {
		Delete(tb, GetCharacterAt(*tb, tb->caret_byte));
		return true;
	}
	if (keycode == WKC_DELETE && tb->caret_byte < tb->text.size()) {
		Delete(tb, GetCharacterAt(*tb, tb->caret_byte));
		return true;
	}
	return false;
}

bool DeleteTextBufferAll(Textbuf *tb)
{
	tb->text.clear();
	UpdateTextBufferSize(tb);
	return true;
}

bool MoveTextBufferPos(Textbuf *tb, uint16_t keycode)
{
	switch (keycode) {
		case WKC_LEFT: {
			if (tb->caret_byte == 0) return false;
			const CharacterAt at = GetCharacterBefore(*tb, tb->caret_byte);
			tb->caret_byte -= at.length;
			tb->caret_pixel -= GetWidth(*tb, at.c);
			return true;
		}
		case WKC_RIGHT: {
			if (tb->caret_byte >= tb->text.size()) return false;
			const CharacterAt at = GetCharacterAt(*tb, tb->caret_byte);
			tb->caret_byte += at.length;
			tb->caret_pixel += GetWidth(*tb, at.c);
			return true;
		}
		case WKC_HOME:
			tb->caret_byte = 0;
			tb->caret_pixel = 0;
			return true;
		case WKC_END:
			tb->caret_byte = tb->text.size();
			tb->caret_pixel = tb->pixel_width;
			return true;
		default: return false;
	}
}

bool HandleCaret(Textbuf *tb)
{
	// The bit flips whenever the timer passes a multiple of 32, as from 31 to 34; only then is the
	// result true and a new drawing needed.
	const bool visible = (_caret_timer & CARET_BIT) != 0;
	if (visible == tb->caret_visible) return false;
	tb->caret_visible = visible;
	return true;
}
