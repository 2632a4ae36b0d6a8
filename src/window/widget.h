/**
 * How windows are written down.
 *
 * A window is a tree of widgets: rows and columns that hold panels, buttons and texts. The tree is written as it looks;
 * every widget tells in braces its number in the window, what it shows, its tooltip, then whatever differs from the
 * usual, and last what it holds:
 *
 *     constexpr Widgets _greeting_widgets{
 *         COLOUR_GREY, // of all widgets that don't say otherwise
 *         Row{CloseBox{}, Caption{W_CAPTION, TXT_GREETING_CAPTION}},
 *         Panel{
 *             Label{TXT_GREETING, Padding{2}},
 *             PushTextButton{W_THANKS, TXT_GREETING_THANKS, TXT_GREETING_TIP_THANKS, MinSize{80, 12}, Fill{1, 0}},
 *         },
 *     };
 *
 * The compiler makes one flat table of it; `window/nested_widget.h` builds the tree from that when the window opens.
 * Numbers of widgets are enumerations, and texts and pictures can't be mistaken for each other.
 */
#pragma once

#include <algorithm>
#include <array>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <type_traits>

#include "base/enum_type.h"
#include "base/strings_type.h"
#include "gfx/colours_type.h"
#include "gfx/gfx_type.h"

struct NWidgetBase;

enum WidgetType : uint8_t {
	WGT_EMPTY,          ///< drawn by the window
	WGT_PANEL,          ///< raised, may hold others
	WGT_INSET,          ///< lowered, with a text, may hold others
	WGT_IMAGE_BTN,      ///< button with a picture; this and the next three stay pressed until the window raises them
	WGT_IMAGE_TWIN_BTN, ///< shows the next picture while pressed
	WGT_TEXT_BTN,
	WGT_TEXT_TWIN_BTN, ///< shows the next text while pressed
	WGT_LABEL,         ///< text in the middle
	WGT_PLAIN_TEXT,    ///< text at the left, in a text colour
	WGT_MATRIX,        ///< grid of columns and rows
	WGT_VSCROLLBAR,    ///< the window's first upright scrollbar
	WGT_FRAME,         ///< line around others, with a title
	WGT_CAPTION,
	WGT_HSCROLLBAR,
	WGT_SHADE_BOX,
	WGT_STICKY_BOX,
	WGT_VSCROLLBAR2,
	WGT_RESIZE_BOX,
	WGT_CLOSE_BOX,
	WGT_DROPDOWN, ///< a choice, with an arrow that opens the list
	WGT_EDIT_BOX,

	WGT_HORIZONTAL = 22, ///< row, from the right in languages that are read so
	WGT_HORIZONTAL_LTR,  ///< row, always from the left
	WGT_VERTICAL,
	WGT_SPACER,
	WGT_STACKED, ///< planes of which one is shown
	WGT_VIEWPORT,
	WGT_DROPDOWN_BTN, ///< button, and beside it an arrow that opens a list
	WGT_ARROW_BTN,

	WPC_END = 37, ///< the innermost open container ends
	WPC_FUNCTION, ///< a function makes the widget, with all it holds

	WGT_PUSH = 0x80, ///< rises again by itself, in windows with WDFL_AUTO_RAISE
	WGT_PUSH_PANEL = WGT_PANEL | WGT_PUSH,
	WGT_PUSH_IMAGE_BTN = WGT_IMAGE_BTN | WGT_PUSH,
	WGT_PUSH_TEXT_BTN = WGT_TEXT_BTN | WGT_PUSH,
};

constexpr WidgetType WithoutPush(WidgetType type) { return static_cast<WidgetType>(type & ~WGT_PUSH); }

enum NWidContainerFlags : uint8_t {
	NCF_NONE = 0,
	NCF_EQUAL_SIZE = 1, ///< all that can grow freely along the container get the size of the largest
};
DECLARE_ENUM_AS_BIT_SET(NWidContainerFlags)

/**
 * Where the triangle of an arrow button points; the first two change sides in languages that are read from the right.
 */
enum ArrowKind : uint8_t {
	ARROW_DECREASE,
	ARROW_INCREASE,
	ARROW_LEFT,
	ARROW_RIGHT,
};

/** What a button does with the window's `sorted_list`. */
enum SortRole : uint8_t {
	SR_NONE,
	SR_DIRECTION, ///< shows its direction, and turns it round
	SR_CRITERIA,  ///< offers all criteria
	SR_CRITERION, ///< sorts by the criterion that has the button's text for a name, or turns round
};

/** Makes a part of a window that no table can tell; also tells the highest number of a widget in it. */
using NWidgetFunction = std::unique_ptr<NWidgetBase>(int *biggest_index);

/** One widget of the table. What is unset keeps what is usual for its type. */
struct NWidgetPart {
	static constexpr int16_t UNSET = -1;
	static constexpr uint32_t NO_DATA = 0xFFFF'FFFF;

	struct Size {
		int16_t x = UNSET;
		int16_t y = UNSET;
		constexpr bool IsSet() const { return this->x != UNSET; }
	};

	WidgetType type = WGT_EMPTY;
	NWidContainerFlags flags = NCF_NONE;
	Colours colour = INVALID_COLOUR;
	TextColour text_colour = TC_BLACK; ///< of plain texts
	int16_t index = -1;                ///< its number in the window; -1: nobody asks for it
	StringID tooltip = INVALID_STRING_ID;
	uint32_t data = NO_DATA; ///< text, picture, arrow, or columns and rows of a matrix
	Size min_size;
	Size fill;              ///< steps in which it takes spare room
	Size resize;            ///< steps in which it grows with the window
	uint8_t text_lines = 0; ///< not 0: the least height is that of lines, and some pixels
	uint8_t text_spacing = 0;
	FontSize text_size = FS_NORMAL;
	std::array<uint8_t, 4> padding{}; ///< top, right, bottom, left
	std::array<uint8_t, 3> spacing{}; ///< before, between and after what it holds
	SortRole sort_role = SR_NONE;
	uint8_t least_rows = 0; ///< not 0: it is a list
	StringID if_empty = 0;  ///< what a list without rows shows
	NWidgetFunction *function = nullptr;
};

/** The notation. Sources of windows say `using namespace widgets`. */
namespace widgets {

/* What may stand behind a widget's texts. */

/** At least this many pixels. */
struct MinSize {
	int16_t width;
	int16_t height;
	constexpr void Apply(NWidgetPart &part) const { part.min_size = {this->width, this->height}; }
};
/** As high as lines of text, and some pixels. */
struct TextLines {
	uint8_t lines;
	uint8_t spacing = 0;
	FontSize size = FS_NORMAL;
	constexpr void Apply(NWidgetPart &part) const
	{
		part.text_lines = this->lines;
		part.text_spacing = this->spacing;
		part.text_size = this->size;
	}
};
/** Takes spare room in steps; 0: none, 1: all there is. */
struct Fill {
	int16_t x;
	int16_t y;
	constexpr void Apply(NWidgetPart &part) const { part.fill = {this->x, this->y}; }
};
/** Grows with the window in steps. */
struct Resize {
	int16_t x;
	int16_t y;
	constexpr void Apply(NWidgetPart &part) const { part.resize = {this->x, this->y}; }
};
/** Room around the widget: on all sides, or at the top, right, bottom and left. */
struct Padding {
	std::array<uint8_t, 4> sides;
	constexpr explicit Padding(uint8_t all) : sides{all, all, all, all} {}
	constexpr Padding(uint8_t top, uint8_t right, uint8_t bottom, uint8_t left) : sides{top, right, bottom, left} {}
	constexpr void Apply(NWidgetPart &part) const { part.padding = this->sides; }
};
/** Room before the first widget that it holds, between them and after the last. */
struct Spacing {
	uint8_t before;
	uint8_t between;
	uint8_t after;
	constexpr void Apply(NWidgetPart &part) const { part.spacing = {this->before, this->between, this->after}; }
};
/**
 * Makes a panel, an inset or a matrix a list with room for some rows; `if_empty` stands there when it has none. The
 * window draws them in `DrawRow` and hears of clicks in `OnRowClick`. A row is as high as a line of text, or as the
 * step in `UpdateWidgetSize`. The list grows with the window unless `Fill` and `Resize` say otherwise.
 */
struct Rows {
	uint8_t least = 1;
	StringID if_empty = 0;
	constexpr void Apply(NWidgetPart &part) const
	{
		part.least_rows = this->least;
		part.if_empty = this->if_empty;
		if (!part.fill.IsSet()) part.fill = {1, 0};
		if (!part.resize.IsSet()) part.resize = {1, 1};
	}
};
/** A tooltip of a widget whose text or picture is set later. */
struct Tip {
	StringID tooltip;
	constexpr void Apply(NWidgetPart &part) const { part.tooltip = this->tooltip; }
};
/** A number that is counted from another: `Index{W_FIRST + 3}`. */
struct Index {
	int index;
	constexpr void Apply(NWidgetPart &part) const { part.index = static_cast<int16_t>(this->index); }
};
/** Columns and rows of a matrix. */
struct Grid {
	uint8_t columns;
	uint8_t rows;
	constexpr void Apply(NWidgetPart &part) const { part.data = this->rows << 8 | this->columns; }
};

/* How the notation becomes a table. */

template <typename Item>
concept Attribute = requires(const Item &item, NWidgetPart &part)
{
	item.Apply(part);
};

constexpr bool ShowsPicture(WidgetType type)
{
	return WithoutPush(type) == WGT_IMAGE_BTN || type == WGT_IMAGE_TWIN_BTN;
}

/** Whether a widget's table tells a text or a picture for it; the others have only a tooltip. */
constexpr bool ShowsText(WidgetType type)
{
	switch (WithoutPush(type)) {
		case WGT_INSET:
		case WGT_FRAME:
		case WGT_TEXT_BTN:
		case WGT_TEXT_TWIN_BTN:
		case WGT_LABEL:
		case WGT_PLAIN_TEXT:
		case WGT_CAPTION:
		case WGT_DROPDOWN:
		case WGT_DROPDOWN_BTN:
		case WGT_EDIT_BOX: return true; // title of the keyboard on the screen
		default: return false;
	}
}

template <typename... Items>
struct FirstNumber {
	using Type = void;
};
template <typename Head, typename... Tail>
struct FirstNumber<Head, Tail...> : FirstNumber<Tail...> {
};
template <std::integral Head, typename... Tail>
struct FirstNumber<Head, Tail...> {
	using Type = Head;
};

/**
 * Puts what stands in a widget's braces into its record. The first number is what it shows, if anything, the next its
 * tooltip.
 */
template <typename Item>
constexpr void SetItem(NWidgetPart &part, const Item &item)
{
	if constexpr (Attribute<Item>) {
		item.Apply(part);
	} else if constexpr (std::same_as<Item, Colours>) {
		part.colour = item;
	} else if constexpr (std::same_as<Item, TextColour>) {
		part.text_colour = item;
	} else if constexpr (std::same_as<Item, NWidContainerFlags>) {
		part.flags |= item;
	} else if constexpr (std::same_as<Item, ArrowKind>) {
		part.data = item;
	} else if constexpr (std::is_enum_v<Item>) {
		part.index = static_cast<int16_t>(item);
	} else if constexpr (std::is_function_v<Item>) {
		part.function = item;
	} else if (part.data == NWidgetPart::NO_DATA && (ShowsText(part.type) || ShowsPicture(part.type))) {
		part.data = static_cast<uint32_t>(item);
	} else {
		part.tooltip = static_cast<StringID>(item);
	}
}

/** A widget that holds no others. */
template <WidgetType TYPE>
struct Leaf {
	template <typename... Items>
	constexpr Leaf(const Items &...items) : part{.type = TYPE}
	{
		using Shown = typename FirstNumber<Items...>::Type;
		static_assert(!ShowsPicture(TYPE) || !std::same_as<Shown, StringID>, "this widget shows a picture, not a text");
		static_assert(ShowsPicture(TYPE) || !std::same_as<Shown, SpriteID>, "this widget shows a text, not a picture");
		(SetItem(this->part, items), ...);
	}

	NWidgetPart part;
};

/** A button that sorts the window's `sorted_list`. */
template <WidgetType TYPE, SortRole ROLE>
struct SortLeaf : Leaf<TYPE> {
	template <typename... Items>
	constexpr SortLeaf(const Items &...items) : Leaf<TYPE>(items...)
	{
		this->part.sort_role = ROLE;
	}
};

template <size_t N>
struct Parts;

template <size_t N>
constexpr size_t CountParts(const Parts<N> *)
{
	return N;
}
template <WidgetType TYPE>
constexpr size_t CountParts(const Leaf<TYPE> *)
{
	return 1;
}
constexpr size_t CountParts(...) { return 0; }
/** How many records the items of a container make. */
template <typename... Items>
inline constexpr size_t PART_COUNT = (0 + ... + CountParts(static_cast<Items *>(nullptr)));

/** Some records of the table. */
template <size_t N>
struct Parts {
	std::array<NWidgetPart, N> parts;

protected:
	template <typename... Items>
	constexpr explicit Parts(WidgetType type, const Items &...items)
	{
		size_t used = 0;
		NWidgetPart own{.type = type};
		if (type != WPC_END) used++;
		(this->Add(own, used, items), ...);
		if (type != WPC_END) {
			this->parts[0] = own;
			this->parts[used] = NWidgetPart{.type = WPC_END};
		}
		for (NWidgetPart &part : this->parts) {
			if (part.colour == INVALID_COLOUR) part.colour = own.colour;
		}
	}

private:
	template <typename Item>
	constexpr void Add(NWidgetPart &own, size_t &used, const Item &item)
	{
		if constexpr (PART_COUNT<Item> == 0) {
			SetItem(own, item);
		} else if constexpr (requires { item.part; }) {
			this->parts[used++] = item.part;
		} else {
			for (const NWidgetPart &part : item.parts) this->parts[used++] = part;
		}
	}
};

/* The last line of each tells the compiler that a row in a row is not the same row. */
#define WIDGET_CONTAINER(Name, type)                                                                                   \
	template <size_t N>                                                                                                \
	struct Name : Parts<N> {                                                                                           \
		template <typename... Items>                                                                                   \
		constexpr explicit Name(const Items &...items) : Parts<N>(type, items...)                                      \
		{                                                                                                              \
		}                                                                                                              \
	};                                                                                                                 \
	template <typename... Items>                                                                                       \
	Name(const Items &...) -> Name<PART_COUNT<Items...> + 2>;                                                          \
	template <size_t N>                                                                                                \
	Name(Name<N>) -> Name<N + 2>;

/* What holds others. A colour goes to all that is held and has none of its own. */

WIDGET_CONTAINER(Row, WGT_HORIZONTAL)
WIDGET_CONTAINER(RowLTR, WGT_HORIZONTAL_LTR)
WIDGET_CONTAINER(Column, WGT_VERTICAL)
WIDGET_CONTAINER(Planes, WGT_STACKED)
WIDGET_CONTAINER(Panel, WGT_PANEL)
WIDGET_CONTAINER(Inset, WGT_INSET)
WIDGET_CONTAINER(Frame, WGT_FRAME)

#undef WIDGET_CONTAINER

/* What doesn't. */

using Empty = Leaf<WGT_EMPTY>;
using ImageButton = Leaf<WGT_IMAGE_BTN>;
using ImageTwinButton = Leaf<WGT_IMAGE_TWIN_BTN>;
using TextButton = Leaf<WGT_TEXT_BTN>;
using PushPanel = Leaf<WGT_PUSH_PANEL>;
using PushImageButton = Leaf<WGT_PUSH_IMAGE_BTN>;
using PushTextButton = Leaf<WGT_PUSH_TEXT_BTN>;
using ArrowButton = Leaf<WGT_ARROW_BTN>;
using DropdownButton = Leaf<WGT_DROPDOWN_BTN>;
using Dropdown = Leaf<WGT_DROPDOWN>;
using EditBox = Leaf<WGT_EDIT_BOX>;
/* Above a sorted list stand the first two, or some of the third kind; only that one needs a text. */
using SortDirection = SortLeaf<WGT_PUSH_TEXT_BTN, SR_DIRECTION>;
using SortCriteria = SortLeaf<WGT_DROPDOWN, SR_CRITERIA>;
using SortButton = SortLeaf<WGT_PUSH_TEXT_BTN, SR_CRITERION>;
using Label = Leaf<WGT_LABEL>;
using PlainText = Leaf<WGT_PLAIN_TEXT>;
using Matrix = Leaf<WGT_MATRIX>;
using Caption = Leaf<WGT_CAPTION>;
using CloseBox = Leaf<WGT_CLOSE_BOX>;
using ShadeBox = Leaf<WGT_SHADE_BOX>;
using StickyBox = Leaf<WGT_STICKY_BOX>;
using ResizeBox = Leaf<WGT_RESIZE_BOX>;
using VScrollbar = Leaf<WGT_VSCROLLBAR>;
using VScrollbar2 = Leaf<WGT_VSCROLLBAR2>;
using HScrollbar = Leaf<WGT_HSCROLLBAR>;
using Viewport = Leaf<WGT_VIEWPORT>;
using Spacer = Leaf<WGT_SPACER>;
/** `Subtree{MakeRows, Padding{2}}`: what the function makes. */
using Subtree = Leaf<WPC_FUNCTION>;

} // namespace widgets

/** All widgets of a window: first its title row, then what folds away below it. */
template <size_t N>
struct Widgets : widgets::Parts<N> {
	template <typename... Items>
	constexpr explicit Widgets(const Items &...items) : widgets::Parts<N>(WPC_END, items...)
	{
	}
	constexpr operator std::span<const NWidgetPart>() const { return this->parts; }
};
template <typename... Items>
Widgets(const Items &...) -> Widgets<widgets::PART_COUNT<Items...>>;
