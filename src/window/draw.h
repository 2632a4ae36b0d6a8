/**
 * What windows draw themselves in the style of all others.
 */
#pragma once

#include <initializer_list>
#include <span>
#include <string_view>

#include "base/enum_type.h"
#include "base/geometry_type.h"
#include "base/strings_type.h"
#include "gfx/colours_type.h"
#include "gfx/gfx_type.h"
#include "grid/owner_type.h"

enum FrameFlags : uint8_t {
	FRAME_NONE = 0x00,
	FRAME_TRANSPARENT = 0x01, ///< darkens what is there
	FRAME_BORDER_ONLY = 0x10,
	FRAME_LOWERED = 0x20,
	FRAME_DARKENED = 0x40, ///< a lowered one that is as dark inside as a raised one
};
DECLARE_ENUM_AS_BIT_SET(FrameFlags)

/** A raised or lowered rectangle; all four sides belong to it. */
void DrawFrameRect(int left, int top, int right, int bottom, Colours colour, FrameFlags flags = FRAME_NONE);
inline void DrawFrameRect(const Rect &r, Colours colour, FrameFlags flags = FRAME_NONE)
{
	DrawFrameRect(r.left, r.top, r.right, r.bottom, colour, flags);
}

/** The colour in which a text can be read on this entry of the palette: white on dark ones, black on all others. */
TextColour GetReadableColour(uint8_t background);

/** Lays a bar below the chosen row of a list, and tells the colour of the row's texts. */
TextColour MarkRow(int left, int right, int top, bool is_chosen);
inline TextColour MarkRow(const Rect &r, bool is_chosen) { return MarkRow(r.left, r.right, r.top, is_chosen); }

/** Marks a picture that is chosen; buttons with pictures do it themselves while they stay pressed. */
void DrawChoiceFrame(const Rect &r);

/** A title bar, in its owner's colour if it has one. */
void DrawCaption(const Rect &r, Colours colour, Owner owner, StringID string);

/** A text with an arrow beside it that opens a list. */
void DrawButtonDropdown(const Rect &r, Colours colour, bool button_pressed, bool arrow_pressed, StringID string);

enum ArrowButtons : uint8_t {
	ARROWS_RELEASED,
	ARROWS_LEFT_PRESSED,
	ARROWS_RIGHT_PRESSED,
};
constexpr int SWITCH_WIDTH = 20;
/** Two small buttons that make a value less and more, together as wide as a switch. */
void DrawArrowButtons(int x, int y, Colours colour, ArrowButtons pressed, bool can_become_less, bool can_become_more);
void DrawSwitch(int x, int y, bool on, bool can_change);

/** The letters that the renderer shows as arrows. */
inline constexpr std::string_view UPARROW = "\uE2A0";
inline constexpr std::string_view DOWNARROW = "\uE2AA";

/* For `UpdateWidgetSize`: a widget is at least as large as texts with the frame around them. */

/** The parameters are set. */
void MakeRoomFor(Dimension *size, const Dimension &padding, StringID text);
/** As many as there are before an invalid one. */
void MakeRoomFor(Dimension *size, const Dimension &padding, std::span<const StringID> texts);
inline void MakeRoomFor(Dimension *size, const Dimension &padding, std::initializer_list<StringID> texts)
{
	MakeRoomFor(size, padding, std::span(texts.begin(), texts.size()));
}
/** The size in which there is room for each of some texts that follow each other. */
Dimension MeasureTexts(StringID first, int count);
