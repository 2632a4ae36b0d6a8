/**
 * A line of text that is being typed.
 *
 * Invariant: the caret stands before a character or at the end, and the text never grows beyond its limits in bytes and
 * in pixels of the normal font, as it is shown.
 */
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

struct Textbuf {
	std::string text;
	uint16_t capacity_bytes = 0;  ///< with the ending zero that files and packets want
	uint16_t max_pixel_width = 0; ///< 0: any
	uint16_t pixel_width = 0;
	bool is_secret = false;    ///< a password: wherever it is shown, each character is a star; set before the text
	bool caret_visible = true; ///< it blinks
	uint16_t caret_byte = 0;
	uint16_t caret_pixel = 0;

	size_t UsedBytes() const { return this->text.size() + 1; }
	/** What may be drawn of it. */
	std::string GetShownText() const;
};

/** Goes on by 3 every frame; all carets blink with it. */
extern uint32_t _caret_timer;

void InitializeTextBuffer(Textbuf *tb, std::string text, uint16_t maxsize, uint16_t maxwidth);
/** After the text was changed from outside: measures it, and the caret goes to its end. */
void UpdateTextBufferSize(Textbuf *tb);

/* These tell whether something has changed. */

bool InsertTextBufferChar(Textbuf *tb, char32_t ch);
/** As much of a text as fits, up to the end of its first line. */
bool InsertTextBufferText(Textbuf *tb, std::string_view text);
bool InsertTextBufferClipboard(Textbuf *tb);
/** WKC_BACKSPACE takes the character before the caret, WKC_DELETE the one behind it. */
bool DeleteTextBufferChar(Textbuf *tb, uint16_t keycode);
bool DeleteTextBufferAll(Textbuf *tb);
/** Moves the caret: WKC_LEFT, WKC_RIGHT, WKC_HOME or WKC_END. */
bool MoveTextBufferPos(Textbuf *tb, uint16_t keycode);
bool HandleCaret(Textbuf *tb);
