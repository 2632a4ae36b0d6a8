/**
 * Sizes and places of widgets.
 *
 * A row and a column are the same thing turned: one algorithm works along the container and across it.
 */
#include <algorithm>

#include "base/math_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/news.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "viewport/viewport_func.h"
#include "window/window.h"

// Works out sizes and places in two passes over the tree. SetupSmallestSize goes from the leaves
// upwards, as a holder needs the sizes, paddings and steps of what it holds; AssignSizePosition
// goes downwards and gives out places and room. The second starts from the smallest sizes and
// steps that the first has stored, so measuring has to come first. Rows and columns share out
// spare room in steps, which are resize for SIZING_RESIZE and fill otherwise. Four kinds of box
// keep their measured sizes in caches shared by all leaves.
Dimension NWidgetLeaf::shadebox_dimension;
Dimension NWidgetLeaf::stickybox_dimension;
Dimension NWidgetLeaf::resizebox_dimension;
Dimension NWidgetLeaf::closebox_dimension;

void NWidgetLeaf::InvalidateDimensionCache()
{
	shadebox_dimension = stickybox_dimension = resizebox_dimension = closebox_dimension = {};
}

namespace {

constexpr int FRAME_PADDING = 6; ///< between the line of a frame and what it holds
constexpr int BESIDE_TITLE = 35; ///< for the boxes; a title that is too long for the screen is cut

/** The members that mean the same in both directions. */
struct LayoutAxis {
	uint32_t NWidgetBase::*smallest;
	uint32_t NWidgetBase::*current;
	uint32_t NWidgetBase::*fill;
	uint32_t NWidgetBase::*resize;
	uint8_t NWidgetBase::*padding_before;
	uint8_t NWidgetBase::*padding_after;

	uint32_t Padding(const NWidgetBase &w) const { return w.*padding_before + w.*padding_after; }
	uint32_t PaddedSmallest(const NWidgetBase &w) const { return w.*smallest + this->Padding(w); }
	// A step of 0 means that the widget keeps its size along this axis; 1 lets it take any amount
	// of room.
	uint32_t Step(const NWidgetBase &w, SizingType sizing) const
	{
		return sizing == SIZING_RESIZE ? w.*resize : w.*fill;
	}
};

constexpr LayoutAxis HORIZONTAL{&NWidgetBase::smallest_width, &NWidgetBase::current_width, &NWidgetBase::fill_x,
	&NWidgetBase::resize_x, &NWidgetBase::padding_left, &NWidgetBase::padding_right};
constexpr LayoutAxis VERTICAL{&NWidgetBase::smallest_height, &NWidgetBase::current_height, &NWidgetBase::fill_y,
	&NWidgetBase::resize_y, &NWidgetBase::padding_top, &NWidgetBase::padding_bottom};

// The largest size within the space that can be reached from the base in whole steps: base 10,
// space 25 and step 4 give 25 - 15 % 4 = 22. A base that already fills or exceeds the space is
// returned unchanged, which also keeps the subtraction from wrapping.
uint32_t GrowInSteps(uint32_t base, uint32_t space, uint32_t step)
{
	if (base >= space || step == 0) return base;
	return space - (space - base) % step;
}

/** Across a container, what can't take any amount of room must be met in its steps; if none fits all, it stays. */
uint32_t FitSteps(const std::vector<std::unique_ptr<NWidgetBase>> &children, const LayoutAxis &across, uint32_t size)
{
	// Which sizes fit repeats after the least common multiple of the steps, so one period from the
	// given size upwards is enough to search. For children of 10 in steps of 4 and 12 in steps of
	// 3, starting at 12, the first fit is 18.
	uint32_t period = 1;
	for (const auto &child : children) {
		if ((*child).*across.fill > 1) period = LeastCommonMultiple(period, (*child).*across.fill);
	}
	for (uint32_t candidate = size; candidate < size + period; candidate++) {
		const bool fits = std::all_of(children.begin(), children.end(), [&](const auto &child) {
			const uint32_t step = (*child).*across.fill;
			// The size passed in is at least the padded smallest size of the largest child, so
			// this difference can't go below 0.
			return step <= 1 || (candidate - across.PaddedSmallest(*child)) % step == 0;
		});
		if (fits) return candidate;
	}
	return size;
}

/** The smaller of two steps, where 0 doesn't grow at all. */
uint32_t SmallestStep(uint32_t a, uint32_t b)
{
	// If one of them is 0, the larger is the other one; two zeros stay 0.
	if (a == 0 || b == 0) return std::max(a, b);
	return std::min(a, b);
}

Dimension Plus(Dimension size, const Dimension &padding)
{
	return {size.width + padding.width, size.height + padding.height};
}

/** The size of a text; no text is as high as any other. */
Dimension MeasureText(StringID string)
{
	return string == 0 ? GetStringBoundingBox(std::string_view()) : GetStringBoundingBox(string);
}

Dimension MeasurePictures(SpriteID first, SpriteID second)
{
	return maxdim(GetSpriteSize(first), GetSpriteSize(second));
}

const Dimension &Cached(Dimension &cache, const Dimension &measured)
{
	// A width of 0 marks an empty cache. Once filled, it wins over any new measurement until
	// InvalidateDimensionCache is called, so that is needed when sprites or fonts change.
	if (cache.width == 0) cache = measured;
	return cache;
}

/** Lets children grow along an axis. Those with large steps choose first; the others take what is left over. */
void ShareOut(
	std::span<const std::unique_ptr<NWidgetBase>> children, const LayoutAxis &along, SizingType sizing, uint32_t extra)
{
	// Counts the children that still wait for their share. Each is served once, in the round of
	// its own step, so the count is at least 1 whenever it divides.
	uint32_t growing = 0;
	uint32_t step = 0;
	for (const auto &child : children) {
		const uint32_t child_step = along.Step(*child, sizing);
		growing += child_step != 0;
		step = std::max(step, child_step);
	}

	// One round for each different step, from the largest down. With 10 to share and steps 3, 1
	// and 1, the first gets 10 / 3 = 3, the second 7 / 2 = 3 and the last the remaining 4.
	while (step > 0) {
		uint32_t next_step = 0;
		for (const auto &child : children) {
			const uint32_t child_step = along.Step(*child, sizing);
			if (child_step < step) next_step = std::max(next_step, child_step);
			if (child_step != step) continue;
			const uint32_t share = extra / growing;
			// Rounded down to whole steps. What is cut off stays in extra, for those served later;
			// if the last one can't use it either, it remains empty room.
			const uint32_t increment = share - share % step;
			(*child).*along.current += increment;
			extra -= increment;
			growing--;
		}
		step = next_step;
	}
}

} // namespace

void NWidgetBase::StoreSizePosition(
	SizingType sizing, uint32_t x, uint32_t y, uint32_t given_width, uint32_t given_height)
{
	this->pos_x = x;
	this->pos_y = y;
	this->current_width = given_width;
	this->current_height = given_height;
	// What the smallest layout gave becomes the new least size, so a later resize starts from the
	// room the widget really got and not from what it asked for.
	if (sizing == SIZING_SMALLEST) {
		this->smallest_width = given_width;
		this->smallest_height = given_height;
	}
}

void NWidgetBase::StoreSmallestSize(const Dimension &size, const Dimension &fill, const Dimension &resize)
{
	this->smallest_width = size.width;
	this->smallest_height = size.height;
	this->fill_x = fill.width;
	this->fill_y = fill.height;
	this->resize_x = resize.width;
	this->resize_y = resize.height;
}

void NWidgetResizeBase::AssignSizePosition(
	SizingType sizing, uint32_t x, uint32_t y, uint32_t given_width, uint32_t given_height, bool)
{
	this->StoreSizePosition(sizing, x, y, given_width, given_height);
}

/** The size of what the widget shows with the frame around it, and that frame alone. */
Dimension NWidgetLeaf::MeasureContent(const Window *w, Dimension *padding) const
{
	// Both helpers read the padding at the moment they are called, so a case has to set it before
	// it measures.
	const auto text = [&](StringID string) {
		if (this->index >= 0) w->SetStringParameters(this->index);
		return Plus(MeasureText(string), *padding);
	};
	const auto pictures = [&](SpriteID first, SpriteID second) {
		return Plus(MeasurePictures(first, second), *padding);
	};
	const StringID string = static_cast<StringID>(this->data);

	switch (this->type) {
		case WGT_MATRIX: *padding = {4, 4}; return {};
		case WGT_PUSH_PANEL: *padding = {4, 2}; return {};
		// Only the height comes from the text; the width is left at 0, so the least size of the
		// widget or the window decides it.
		case WGT_EDIT_BOX: *padding = {4, 2}; return {0, GetStringBoundingBox("_").height + 2};
		case WGT_IMAGE_BTN:
		case WGT_PUSH_IMAGE_BTN: *padding = {3, 3}; return pictures(this->data, this->data);
		// The second picture is the next sprite number. Taking the larger of the two keeps the
		// button from changing size when it switches.
		case WGT_IMAGE_TWIN_BTN: *padding = {3, 3}; return pictures(this->data, this->data + 1);
		case WGT_ARROW_BTN: *padding = {3, 3}; return pictures(SPR_ARROW_LEFT_RIGHT, SPR_ARROW_LEFT_RIGHT + 1);
		case WGT_TEXT_BTN:
		case WGT_PUSH_TEXT_BTN: *padding = {4, 2}; return text(string);
		case WGT_TEXT_TWIN_BTN: *padding = {4, 2}; return maxdim(text(string), text(string + 1));
		case WGT_LABEL:
		case WGT_PLAIN_TEXT: return text(string);
		case WGT_CAPTION: {
			*padding = {4, 4};
			const Dimension size = text(string);
			// The inner maximum keeps a screen narrower than BESIDE_TITLE from giving a negative
			// number, which would be huge as unsigned. On a screen 320 wide, a title counts for at
			// most 285.
			return {std::min<uint32_t>(size.width, std::max(0, _screen.width - BESIDE_TITLE)), size.height};
		}
		case WGT_DROPDOWN:
		case WGT_DROPDOWN_BTN: *padding = {16, 2}; return text(string);
		case WGT_SHADE_BOX:
			*padding = {4, 6};
			return Cached(shadebox_dimension, pictures(SPR_SHADE_BOX, SPR_SHADE_BOX + 1));
		case WGT_STICKY_BOX:
			*padding = {4, 6};
			return Cached(stickybox_dimension, pictures(SPR_STICKY_BOX, SPR_STICKY_BOX + 1));
		case WGT_RESIZE_BOX:
			*padding = {5, 5};
			return Cached(resizebox_dimension, pictures(SPR_RESIZE_LEFT, SPR_RESIZE_RIGHT));
		case WGT_CLOSE_BOX:
			*padding = {3, 4};
			return Cached(closebox_dimension, maxdim(text(TXT_COMMON_CLOSE_CROSS), text(TXT_NEWS_CLOSE_CROSS)));
		default: return {};
	}
}

void NWidgetLeaf::SetupSmallestSize(Window *w)
{
	Dimension padding;
	// This also fills in the padding, which the next two calls need, so it has to come first.
	Dimension size = this->MeasureContent(w, &padding);
	this->MakeRoomToSort(w, &size, padding);
	// The least size set for the widget is a lower bound for each direction on its own: least 50
	// by 10 and content 30 by 14 ask for 50 by 14.
	this->AskForSize(w, maxdim(this->GetLeastSize(), size), padding);
}

void NWidgetResizeBase::SetupSmallestSize(Window *)
{
	const Dimension size = this->GetLeastSize();
	this->smallest_width = size.width;
	this->smallest_height = size.height;
}

void NWidgetBackground::SetupSmallestSize(Window *w)
{
	// Setting the parameters of a title takes a window. Without one the title isn't measured, and
	// a frame adds no room around its child.
	const bool has_title = w != nullptr && (this->type == WGT_FRAME || this->type == WGT_INSET);
	uint32_t title_width = 0;
	if (has_title) {
		if (this->index >= 0) w->SetStringParameters(this->index);
		title_width = MeasureText(static_cast<StringID>(this->data)).width;
	}

	if (this->child != nullptr) {
		this->child->SetupSmallestSize(w);
		this->smallest_width = this->child->smallest_width;
		this->smallest_height = this->child->smallest_height;
		// The steps of the child replace those set for the background itself, which therefore
		// count only while it is empty.
		this->SetFill(this->child->fill_x, this->child->fill_y);
		this->SetResize(this->child->resize_x, this->child->resize_y);

		if (w != nullptr && this->type == WGT_FRAME) {
			// The title stands in the upper padding, so this grows with the font: a height of 10
			// gives 13. Without a title all four sides are alike.
			const int top =
				this->data == 0 ? FRAME_PADDING : std::max(FRAME_PADDING, GetCharacterHeight(FS_NORMAL) + 3);
			// The padding is set, not added to, so measuring a second time gives the same size.
			this->child->SetPadding(static_cast<uint8_t>(top), FRAME_PADDING, FRAME_PADDING, FRAME_PADDING);
			this->smallest_width += HORIZONTAL.Padding(*this->child);
			this->smallest_height += VERTICAL.Padding(*this->child);
			// A title may be wider than everything in the frame: one of 100 needs 112 with both
			// sides.
			this->smallest_width = std::max(this->smallest_width, title_width + 2 * FRAME_PADDING);
		}
		return;
	}

	Dimension size = this->GetLeastSize();
	if (has_title) {
		Dimension title = MeasureText(static_cast<StringID>(this->data));
		title.width += this->type == WGT_FRAME ? 8 : 4;
		size = maxdim(size, title);
	}
	this->AskForSize(w, size, {});
}

void NWidgetBackground::AssignSizePosition(
	SizingType sizing, uint32_t x, uint32_t y, uint32_t given_width, uint32_t given_height, bool rtl)
{
	this->StoreSizePosition(sizing, x, y, given_width, given_height);
	if (this->child == nullptr) return;

	// When mirrored, the right padding lies on the left. The room given must cover the padding of
	// the child, as these are unsigned subtractions.
	this->child->AssignSizePosition(sizing, x + (rtl ? this->child->padding_right : this->child->padding_left),
		y + this->child->padding_top, given_width - HORIZONTAL.Padding(*this->child),
		given_height - VERTICAL.Padding(*this->child), rtl);
}

void NWidgetStacked::SetupSmallestSize(Window *w)
{
	this->smallest_width = 0;
	this->smallest_height = 0;
	if (this->IsHidden()) {
		/* It is a line without thickness, which lies across what it stands in. */
		const bool level =
			this->displayed_plane == PLANE_ZERO_HEIGHT || (this->displayed_plane == PLANE_NONE && this->in_column);
		Dimension size;
		// For PLANE_NONE the 1 lies across the holder, where it is neutral to the common multiple,
		// and the 0 along it, where SmallestStep passes over it. So hiding doesn't alter how the
		// neighbours grow.
		Dimension fill = {level ? 1u : 0u, level ? 0u : 1u};
		Dimension resize = fill;
		// A window can still give a hidden one a size or other steps, if it has a number.
		if (this->index >= 0) w->UpdateWidgetSize(this->index, &size, {}, &fill, &resize);
		this->StoreSmallestSize(size, fill, resize);
		return;
	}

	// The common multiple has to start from 1. Without planes there is nothing that could grow.
	this->fill_x = this->fill_y = this->resize_x = this->resize_y = this->children.empty() ? 0 : 1;
	// All planes are measured, not just the displayed one, so the size stays the same when another
	// is shown.
	for (const auto &child : this->children) {
		child->SetupSmallestSize(w);
		for (const LayoutAxis &axis : {HORIZONTAL, VERTICAL}) {
			this->*axis.smallest = std::max(this->*axis.smallest, axis.PaddedSmallest(*child));
			this->*axis.fill = LeastCommonMultiple(this->*axis.fill, (*child).*axis.fill);
			this->*axis.resize = LeastCommonMultiple(this->*axis.resize, (*child).*axis.resize);
		}
	}
}

void NWidgetStacked::AssignSizePosition(
	SizingType sizing, uint32_t x, uint32_t y, uint32_t given_width, uint32_t given_height, bool rtl)
{
	this->StoreSizePosition(sizing, x, y, given_width, given_height);
	if (this->IsHidden()) return;

	// Those not displayed get their places too, so a change of plane between them finds each
	// already laid out.
	for (const auto &child : this->children) {
		// In the smallest layout a plane takes all the room, whatever its fill; only on resizing
		// is it held to its own steps.
		const uint32_t step_x = sizing == SIZING_RESIZE ? child->resize_x : 1;
		const uint32_t step_y = sizing == SIZING_RESIZE ? child->resize_y : 1;
		child->AssignSizePosition(sizing, x + (rtl ? child->padding_right : child->padding_left),
			y + child->padding_top,
			GrowInSteps(child->smallest_width, given_width - HORIZONTAL.Padding(*child), step_x),
			GrowInSteps(child->smallest_height, given_height - VERTICAL.Padding(*child), step_y), rtl);
	}
}

void NWidgetPIPContainer::SetupSmallestSize(Window *w)
{
	const LayoutAxis &along = this->type == WGT_VERTICAL ? VERTICAL : HORIZONTAL;
	const LayoutAxis &across = this->type == WGT_VERTICAL ? HORIZONTAL : VERTICAL;
	// Sums and SmallestStep start from 0, common multiples from 1.
	this->*along.smallest = this->*along.fill = this->*along.resize = 0;
	this->*across.smallest = 0;
	this->*across.fill = this->*across.resize = 1;

	uint32_t longest = 0;
	for (const auto &child : this->children) {
		child->SetupSmallestSize(w);
		longest = std::max(longest, (*child).*along.smallest);
		this->*across.smallest = std::max(this->*across.smallest, across.PaddedSmallest(*child));
	}
	// This has to wait until all children are measured, as it searches upwards from the largest.
	this->*across.smallest = FitSteps(this->children, across, this->*across.smallest);

	/* The room between widgets becomes theirs, so that measuring again doesn't add it again. */
	if (!this->children.empty()) {
		(*this->children.front()).*along.padding_before += this->pip_before;
		// With three children and room of 2, 1 and 3 before, between and after, the paddings grow
		// by 2 + 1 + 1 + 3 = 7.
		for (const auto &child : this->children) {
			(*child).*along.padding_after += child == this->children.back() ? this->pip_after : this->pip_between;
		}
	}
	this->SetPIP(0, 0, 0);

	for (const auto &child : this->children) {
		// Only those with a fill of exactly 1 are made equal. A fixed one, or one that grows in
		// larger steps, keeps its size, though it may be the longest.
		if ((this->flags & NCF_EQUAL_SIZE) != 0 && (*child).*along.fill == 1) (*child).*along.smallest = longest;
		this->*along.smallest += along.PaddedSmallest(*child);
		// Along the container one growing child is enough, so the smallest step counts: 0, 4 and 1
		// give 1. Across it all must grow together, hence the common multiple.
		this->*along.fill = SmallestStep(this->*along.fill, (*child).*along.fill);
		this->*along.resize = SmallestStep(this->*along.resize, (*child).*along.resize);
		this->*across.fill = LeastCommonMultiple(this->*across.fill, (*child).*across.fill);
		this->*across.resize = LeastCommonMultiple(this->*across.resize, (*child).*across.resize);
	}
}

void NWidgetPIPContainer::AssignSizePosition(
	SizingType sizing, uint32_t x, uint32_t y, uint32_t given_width, uint32_t given_height, bool rtl)
{
	const bool is_column = this->type == WGT_VERTICAL;
	const LayoutAxis &along = is_column ? VERTICAL : HORIZONTAL;
	const LayoutAxis &across = is_column ? HORIZONTAL : VERTICAL;
	const uint32_t given_along = is_column ? given_height : given_width;
	const uint32_t given_across = is_column ? given_width : given_height;
	// This must be read before StoreSizePosition, which in the smallest layout overwrites the
	// smallest size with the given one and would leave nothing to share.
	const uint32_t extra = given_along > this->*along.smallest ? given_along - this->*along.smallest : 0;
	this->StoreSizePosition(sizing, x, y, given_width, given_height);

	for (const auto &child : this->children) {
		// The minimum keeps the room from wrapping: 10 given and 14 of padding leave 0, and the
		// child then keeps its smallest size.
		const uint32_t room = given_across - std::min(given_across, across.Padding(*child));
		(*child).*along.current = (*child).*along.smallest;
		(*child).*across.current =
			GrowInSteps((*child).*across.smallest, room, sizing == SIZING_RESIZE ? (*child).*across.resize : 1);
	}
	// It adds to the current sizes, so the loop above has to reset them to the smallest first.
	ShareOut(this->children, along, sizing, extra);

	uint32_t position = 0;
	const auto place = [&](NWidgetBase &child) {
		const uint32_t left = rtl ? child.padding_right : child.padding_left;
		child.AssignSizePosition(sizing, x + left + (is_column ? 0 : position),
			y + child.padding_top + (is_column ? position : 0), child.current_width, child.current_height, rtl);
		position += child.*along.current + along.Padding(child);
	};
	// A mirrored row is placed from its last child to its first, so the first ends up on the
	// right. The room was shared in the usual order before, so sizes are the same either way.
	if (rtl && !is_column) {
		for (auto child = this->children.rbegin(); child != this->children.rend(); ++child) place(**child);
	} else {
		for (const auto &child : this->children) place(*child);
	}
}

void NWidgetHorizontalLTR::AssignSizePosition(
	SizingType sizing, uint32_t x, uint32_t y, uint32_t given_width, uint32_t given_height, bool)
{
	// The false is handed down to everything inside, so nested rows aren't mirrored either.
	NWidgetHorizontal::AssignSizePosition(sizing, x, y, given_width, given_height, false);
}

/* Views. */

void NWidgetViewport::InitializeViewport(Window *w, uint32_t follow, ZoomLevel zoom)
{
	// Takes the place and size as they are now, so the window must have been laid out before.
	InitializeWindowViewport(w, this->pos_x, this->pos_y, this->current_width, this->current_height, follow, zoom);
}

void NWidgetViewport::UpdateViewportCoordinates(Window *w)
{
	ViewPort *vp = w->viewport.get();
	if (vp == nullptr) return;
	// Places of widgets count from the corner of the window, those of a view from the corner of
	// the screen: a window at 100 and a widget at 3 give 103.
	vp->left = w->left + this->pos_x;
	vp->top = w->top + this->pos_y;
	vp->width = this->current_width;
	vp->height = this->current_height;
	// Derived from the size just stored, so it has to follow whenever that or the zoom changes.
	vp->virtual_width = ScaleByZoom(vp->width, vp->zoom);
	vp->virtual_height = ScaleByZoom(vp->height, vp->zoom);
}
