/**
 * Boxes into which the player types.
 *
 * A window with an `EditBox` derives from `QueryStringBaseWindow`, which shows the text and takes the keys. To act on
 * Return or Escape, it overrides `OnKeyPress` and asks `HandleEditBoxKey` what the key did.
 */
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/string_func.h"
#include "window/textbuf.h"
#include "window/window.h"

constexpr uint8_t TEXT_FIELD_COLOUR = 215; ///< black; lists of files have it, too

/** What a key did to the text. */
enum EditBoxKeyResult : uint8_t {
	EBK_EDITING,     ///< changed it, or nothing
	EBK_CONFIRM,     ///< return
	EBK_CANCEL,      ///< escape
	EBK_NOT_FOCUSED, ///< nothing: the keys go elsewhere
};

struct QueryString {
	StringID caption = 0; ///< title of the query or of the keyboard on the screen
	Textbuf text_buffer;
	std::optional<std::string> initial_text; ///< such an answer would change nothing, and isn't told
	CharSetFilter filter = CS_ALPHANUMERAL;
	bool handled = false; ///< the answer was told

	bool HasEditBoxFocus(const Window *w, int wid) const;
	void HandleEditBox(Window *w, int wid);
	void DrawEditBox(const Window *w, int wid) const;
	EditBoxKeyResult HandleEditBoxKey(Window *w, int wid, char32_t key, uint16_t keycode, EventState &state);
};

/** Whether a list shows a text when this was typed to filter it; case doesn't matter. */
bool PassesFilter(std::string_view text, std::string_view typed);

/** The box is drawn again, and so is the keyboard on the screen that types into it. */
void SetTextDirty(Window *w, int wid);

struct QueryStringBaseWindow : Window, QueryString {
	/** The text with its ending zero takes at most `size` bytes. */
	explicit QueryStringBaseWindow(uint16_t size) { this->text_buffer.capacity_bytes = size; }

	void HandleEditBox(int wid) { this->QueryString::HandleEditBox(this, wid); }
	void DrawEditBox(int wid) const { this->QueryString::DrawEditBox(this, wid); }
	EditBoxKeyResult HandleEditBoxKey(int wid, char32_t key, uint16_t keycode, EventState &state)
	{
		return this->QueryString::HandleEditBoxKey(this, wid, key, keycode, state);
	}

	void OnMouseLoop() override { this->HandleEditBox(this->GetEditBox()); }
	EventState OnKeyPress(char32_t key, uint16_t keycode) override
	{
		EventState state = ES_NOT_HANDLED;
		this->HandleEditBoxKey(this->GetEditBox(), key, keycode, state);
		return state;
	}

	/** The box was clicked again: the keyboard on the screen opens. */
	virtual void OnOpenOSKWindow(int widget);
	/** That keyboard has changed the text. */
	virtual void OnOSKInput(int) {}

private:
	/** Its number; -1 when the window has none. */
	int GetEditBox() const;
};
