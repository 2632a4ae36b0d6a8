/**
 * The widgets of an open window: a tree that knows how large it must be, shares out the room, draws itself and finds
 * what lies under the pointer.
 *
 * A window's size comes from its widgets, theirs from what they show. First every widget tells upwards how small it may
 * be and in which steps it grows; then every container shares out the room that it gets downwards. Steps are in pixels:
 * 0 never grows, 1 takes any amount. Positions are counted from the window's corner.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "window/widget.h"

struct NWidgetCore;
struct Scrollbar;
struct Window;

enum SizingType : uint8_t {
	SIZING_SMALLEST, ///< the window has opened
	SIZING_RESIZE,   ///< the player changes its size
};

enum WidgetDisplayFlags : uint8_t {
	DISP_NONE = 0x00,
	DISP_LOWERED = 0x01,
	DISP_DISABLED = 0x02,
	DISP_NO_TRANSPARENCY = 0x04, ///< a view that shows everything
	DISP_SHADE_GREY = 0x08,      ///< a view in grey
	DISP_SHADE_DIMMED = 0x10,    ///< a dark view
	DISP_DROPDOWN_ACTIVE = 0x20, ///< the list of a button with an arrow is open
};
DECLARE_ENUM_AS_BIT_SET(WidgetDisplayFlags)

struct NWidgetBase {
	explicit NWidgetBase(WidgetType type) : type(type) {}
	NWidgetBase(const NWidgetBase &) = delete;
	NWidgetBase &operator=(const NWidgetBase &) = delete;
	virtual ~NWidgetBase() = default;

	WidgetType type;
	uint32_t fill_x = 0; ///< steps in which it takes spare room
	uint32_t fill_y = 0;
	uint32_t resize_x = 0; ///< steps in which it grows with the window
	uint32_t resize_y = 0;

	uint32_t smallest_width = 0;
	uint32_t smallest_height = 0;
	uint32_t current_width = 0;
	uint32_t current_height = 0;
	uint32_t pos_x = 0;
	uint32_t pos_y = 0;

	uint8_t padding_top = 0; ///< room around it
	uint8_t padding_right = 0;
	uint8_t padding_bottom = 0;
	uint8_t padding_left = 0;

	Rect GetCurrentRect() const;
	bool Contains(int x, int y) const;
	void SetPadding(uint8_t top, uint8_t right, uint8_t bottom, uint8_t left);

	/** Finds the smallest size and the steps. */
	virtual void SetupSmallestSize(Window *w) = 0;
	/** Takes a place and a size, which is never less than the smallest. */
	virtual void AssignSizePosition(
		SizingType sizing, uint32_t x, uint32_t y, uint32_t given_width, uint32_t given_height, bool rtl) = 0;
	/** Puts each widget where its number says. */
	virtual void FillNestedArray(std::span<NWidgetBase *> array) = 0;
	/** The innermost widget at a point; null when there is none. */
	virtual NWidgetCore *GetWidgetFromPos(int x, int y) = 0;
	/** The first of a type among this one and all it holds. */
	virtual NWidgetBase *GetWidgetOfType(WidgetType tp);
	virtual void Draw(const Window *w) = 0;
	virtual void SetDirty(const Window *w) const;

protected:
	void StoreSmallestSize(const Dimension &size, const Dimension &fill, const Dimension &resize);
	void StoreSizePosition(SizingType sizing, uint32_t x, uint32_t y, uint32_t given_width, uint32_t given_height);
};

/** A widget with a least size of its own. */
struct NWidgetResizeBase : NWidgetBase {
	NWidgetResizeBase(WidgetType type, uint32_t fill_x, uint32_t fill_y);

	uint32_t min_width = 0;
	uint32_t min_height = 0;
	struct {
		uint8_t lines = 0; ///< not 0: in place of `min_height`
		uint8_t spacing = 0;
		FontSize size = FS_NORMAL;
	} min_text;

	/** A language may bring higher letters, so lines are measured each time. */
	Dimension GetLeastSize() const;
	void SetMinimalSize(uint32_t min_x, uint32_t min_y);
	void SetMinimalTextLines(uint8_t lines, uint8_t spacing, FontSize size);
	void SetFill(uint32_t fill_x, uint32_t fill_y);
	void SetResize(uint32_t resize_x, uint32_t resize_y);

	void SetupSmallestSize(Window *w) override;
	void AssignSizePosition(
		SizingType sizing, uint32_t x, uint32_t y, uint32_t given_width, uint32_t given_height, bool rtl) override;
};

/** What makes a widget a list. */
struct ListRows {
	uint8_t least = 0;              ///< that have room; 0: it is no list
	StringID if_empty = 0;          ///< stands in place of the first row
	int height = 1;                 ///< pixels
	Scrollbar *scrollbar = nullptr; ///< counts them
};

/** A widget that can be seen. */
struct NWidgetCore : NWidgetResizeBase {
	NWidgetCore(WidgetType type, Colours colour, uint32_t fill_x, uint32_t fill_y, uint32_t data, StringID tooltip);

	WidgetDisplayFlags display_flags = DISP_NONE;
	Colours colour;
	TextColour text_colour = TC_BLACK; ///< of plain texts
	int index = -1;                    ///< its number in the window; -1: nobody asks for it
	uint32_t data;                     ///< text, picture, arrow, or columns and rows of a matrix
	StringID tooltip;                  ///< 0: none
	SortRole sort_role = SR_NONE;
	ListRows rows;

	bool IsList() const { return this->rows.least != 0; }
	bool IsLowered() const { return (this->display_flags & DISP_LOWERED) != 0; }
	bool IsDisabled() const { return (this->display_flags & DISP_DISABLED) != 0; }
	void SetLowered(bool lowered) { this->SetDisplayFlag(DISP_LOWERED, lowered); }
	void SetDisabled(bool disabled) { this->SetDisplayFlag(DISP_DISABLED, disabled); }
	void SetDisplayFlag(WidgetDisplayFlags flag, bool set);

	void SetIndex(int index) { this->index = index; }
	void SetDataTip(uint32_t data, StringID tooltip);
	/** Of a matrix. */
	void SetGrid(int columns, int rows) { this->data = rows << 8 | columns; }

	void FillNestedArray(std::span<NWidgetBase *> array) override;
	NWidgetCore *GetWidgetFromPos(int x, int y) override;
	/**
	 * What the mouse wheel scrolls over this widget; with `allow_next` also the scrollbar that follows it in number.
	 */
	virtual Scrollbar *FindScrollbar(Window *w, bool allow_next) const = 0;

protected:
	/** The window may change what its table tells. A list has room for its rows. */
	void AskForSize(Window *w, Dimension size, const Dimension &padding);
	Scrollbar *FindNextScrollbar(Window *w, bool allow_next) const;
	void DrawRows(const Window *w) const;
	void DrawDisabled() const;
};

struct NWidgetLeaf : NWidgetCore {
	NWidgetLeaf(WidgetType type, Colours colour, int index = -1, uint32_t data = 0, StringID tooltip = 0);

	/** Letters or pictures have changed: the boxes in title rows are measured again. */
	static void InvalidateDimensionCache();

	/** Whether a point is on the button and not on the arrow beside it. */
	bool ButtonHit(const Point &pt) const;

	void SetupSmallestSize(Window *w) override;
	void Draw(const Window *w) override;
	Scrollbar *FindScrollbar(Window *w, bool allow_next) const override;

	static Dimension shadebox_dimension;
	static Dimension stickybox_dimension;
	static Dimension resizebox_dimension;
	static Dimension closebox_dimension;

private:
	Dimension MeasureContent(const Window *w, Dimension *padding) const;
	void MakeRoomToSort(const Window *w, Dimension *size, const Dimension &padding) const;
	void DrawSortButtonState(const Window *w) const;
};

/** The view of the world in a window. */
struct NWidgetViewport : NWidgetCore {
	explicit NWidgetViewport(int index);

	/** `follow` is a tile, or VIEWPORT_FOLLOW_VEHICLE with a vehicle. */
	void InitializeViewport(Window *w, uint32_t follow, ZoomLevel zoom);
	/** For windows' `OnResize`. */
	void UpdateViewportCoordinates(Window *w);

	void Draw(const Window *w) override;
	Scrollbar *FindScrollbar(Window *w, bool allow_next) const override;
};

struct NWidgetSpacer : NWidgetResizeBase {
	NWidgetSpacer(uint32_t length, uint32_t height);

	void FillNestedArray(std::span<NWidgetBase *> array) override;
	NWidgetCore *GetWidgetFromPos(int x, int y) override;
	void Draw(const Window *w) override;
	void SetDirty(const Window *w) const override;
};

struct NWidgetContainer : NWidgetBase {
	using NWidgetBase::NWidgetBase;

	std::vector<std::unique_ptr<NWidgetBase>> children;

	void Add(std::unique_ptr<NWidgetBase> widget);

	void FillNestedArray(std::span<NWidgetBase *> array) override;
	NWidgetCore *GetWidgetFromPos(int x, int y) override;
	NWidgetBase *GetWidgetOfType(WidgetType tp) override;
};

/** In place of a plane: nothing is shown, and the room is ... */
enum HiddenPlane : int {
	PLANE_ZERO_WIDTH = 0x3FFF'FFFF,  ///< as high as its neighbours
	PLANE_ZERO_HEIGHT = 0x4000'0000, ///< as wide as its neighbours
	PLANE_NONE = 0x4000'0001,        ///< whichever of the two suits what it stands in
};

/** Planes on top of each other. All of them count for the size; one is shown. */
struct NWidgetStacked : NWidgetContainer {
	NWidgetStacked();

	int displayed_plane = 0; ///< a child's number, or a HiddenPlane
	int index = -1;
	bool in_column = true; ///< it stands in one, not in a row

	void SetIndex(int index) { this->index = index; }
	/** The window must be laid out again (`ReInit`) when sizes change with it. */
	void SetDisplayedPlane(int plane);
	bool IsHidden() const { return this->displayed_plane >= PLANE_ZERO_WIDTH; }

	void SetupSmallestSize(Window *w) override;
	void AssignSizePosition(
		SizingType sizing, uint32_t x, uint32_t y, uint32_t given_width, uint32_t given_height, bool rtl) override;
	void FillNestedArray(std::span<NWidgetBase *> array) override;
	NWidgetCore *GetWidgetFromPos(int x, int y) override;
	void Draw(const Window *w) override;
};

/** Widgets in a line, with room before, between and after them. */
struct NWidgetPIPContainer : NWidgetContainer {
	NWidgetPIPContainer(WidgetType type, NWidContainerFlags flags);

	NWidContainerFlags flags;
	uint8_t pip_before = 0;
	uint8_t pip_between = 0;
	uint8_t pip_after = 0;

	void SetPIP(uint8_t pre, uint8_t inter, uint8_t post);

	void SetupSmallestSize(Window *w) override;
	void AssignSizePosition(
		SizingType sizing, uint32_t x, uint32_t y, uint32_t given_width, uint32_t given_height, bool rtl) override;
	void Draw(const Window *w) override;
};

struct NWidgetHorizontal : NWidgetPIPContainer {
	explicit NWidgetHorizontal(NWidContainerFlags flags = NCF_NONE);

protected:
	using NWidgetPIPContainer::NWidgetPIPContainer;
};

struct NWidgetHorizontalLTR : NWidgetHorizontal {
	explicit NWidgetHorizontalLTR(NWidContainerFlags flags = NCF_NONE);

	void AssignSizePosition(
		SizingType sizing, uint32_t x, uint32_t y, uint32_t given_width, uint32_t given_height, bool rtl) override;
};

struct NWidgetVertical : NWidgetPIPContainer {
	explicit NWidgetVertical(NWidContainerFlags flags = NCF_NONE);
};

/** A panel, inset or frame, and the column that it may hold. */
struct NWidgetBackground : NWidgetCore {
	NWidgetBackground(
		WidgetType type, Colours colour, int index = -1, std::unique_ptr<NWidgetPIPContainer> child = nullptr);

	std::unique_ptr<NWidgetPIPContainer> child;

	void Add(std::unique_ptr<NWidgetBase> widget);
	void SetPIP(uint8_t pre, uint8_t inter, uint8_t post);

	void SetupSmallestSize(Window *w) override;
	void AssignSizePosition(
		SizingType sizing, uint32_t x, uint32_t y, uint32_t given_width, uint32_t given_height, bool rtl) override;
	void FillNestedArray(std::span<NWidgetBase *> array) override;
	NWidgetCore *GetWidgetFromPos(int x, int y) override;
	NWidgetBase *GetWidgetOfType(WidgetType tp) override;
	void Draw(const Window *w) override;
	Scrollbar *FindScrollbar(Window *w, bool allow_next) const override;

private:
	NWidgetPIPContainer &GetOrMakeChild();
};

/* From the table to the tree. `biggest_index` gets the highest number of a widget, -1 when there is none. */

/** Adds what a table tells to a container, or to a new column. */
std::unique_ptr<NWidgetContainer> MakeNWidgets(
	std::span<const NWidgetPart> parts, int *biggest_index, std::unique_ptr<NWidgetContainer> container = nullptr);

/** The tree of a window. Where the title row has a shade box, all below it becomes a plane that can be hidden. */
std::unique_ptr<NWidgetContainer> MakeWindowNWidgetTree(
	std::span<const NWidgetPart> parts, int *biggest_index, NWidgetStacked **shade_select);
