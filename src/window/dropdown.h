/**
 * Lists that open below a button.
 *
 * The window that opened one hears the choice in `OnDropdownSelect`, with the button and the item's value.
 */
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "base/strings_type.h"
#include "gfx/colours_type.h"
#include "text/strings_func.h"

struct Window;

/** An item; by itself it is a line between others. */
struct DropDownListItem {
	explicit DropDownListItem(int value = -1, bool disabled = false) : value(value), disabled(disabled) {}
	virtual ~DropDownListItem() = default;

	int value;
	bool disabled;

	virtual bool Selectable() const { return false; }
	virtual int Height(int width) const;
	virtual int Width() const { return 0; }
	/** `sel`: the pointer is on it. */
	virtual void Draw(int left, int right, int top, int bottom, bool sel, Colours bg_colour) const;
};

struct DropDownListStringItem : DropDownListItem {
	DropDownListStringItem(StringID string_id, int value, bool disabled = false)
		: DropDownListItem(value, disabled), string_id(string_id)
	{
	}

	StringID string_id;

	bool Selectable() const override { return true; }
	int Width() const override;
	void Draw(int left, int right, int top, int bottom, bool sel, Colours bg_colour) const override;
	/** The text, with its parameters set. */
	virtual StringID String() const { return this->string_id; }
};

struct DropDownListParamStringItem : DropDownListStringItem {
	using DropDownListStringItem::DropDownListStringItem;

	std::array<StringParameter, 10> string_params;

	void SetParam(unsigned index, StringParameter value) { this->string_params[index] = std::move(value); }
	StringID String() const override;
};

/** A text that is no text of the game: a name, a file. */
struct DropDownListCharStringItem : DropDownListItem {
	DropDownListCharStringItem(std::string text, int value, bool disabled = false)
		: DropDownListItem(value, disabled), text(std::move(text))
	{
	}

	std::string text;

	bool Selectable() const override { return true; }
	int Width() const override;
	void Draw(int left, int right, int top, int bottom, bool sel, Colours bg_colour) const override;
};

using DropDownList = std::vector<std::unique_ptr<DropDownListItem>>;

/**
 * Opens a list below a widget, or above it where there is no room. It is as wide as `width`, or as the button when that
 * is 0; `fit_width` makes room for all items. With `close_on_release` it closes when the button is released outside.
 */
void ShowDropDownList(Window *w, DropDownList list, int selected, int button, int width = 0, bool fit_width = false,
	bool close_on_release = false);

/** A list of texts, whose values are their positions. Bits of the masks disable or hide the first 32. */
void ShowDropDownMenu(Window *w, std::span<const StringID> strings, int selected, int button,
	uint32_t disabled_mask = 0, uint32_t hidden_mask = 0, int width = 0);

/** Closes the list that a window has opened, and tells its button; -1 when there is none. */
int HideDropDownMenu(Window *pw);
