/**
 * From the table of a window's widgets to their tree.
 */
#include <algorithm>

#include "catalogue/texts/common.h"
#include "gfx/fontcache.h"
#include "window/nested_widget.h"

namespace {

/** What a type of leaf is like unless its record says otherwise. */
struct LeafDefaults {
	// The zeros mean no growing, no resizing and no least size. A row of the table below may stop
	// early and leaves the rest at these values.
	NWidgetPart::Size fill{0, 0};
	NWidgetPart::Size resize{0, 0};
	NWidgetPart::Size min_size{0, 0};
	StringID tooltip = 0;
	StringID text = 0;
};

// Types that aren't listed get zeros for everything. NWidgetLeaf applies sizes and steps in any
// case, but a tooltip or text only if it isn't 0.
LeafDefaults GetLeafDefaults(WidgetType type)
{
	switch (type) {
		/*                            fill    resize  least     tooltip */
		case WGT_EMPTY: return {{1, 1}};
		case WGT_VSCROLLBAR:
		case WGT_VSCROLLBAR2: return {{0, 1}, {0, 1}, {12, 0}, TXT_COMMON_TIP_VERTICAL_SCROLLBAR};
		case WGT_HSCROLLBAR: return {{1, 0}, {1, 0}, {0, 12}, TXT_COMMON_TIP_HORIZONTAL_SCROLLBAR};
		case WGT_CAPTION: return {{1, 0}, {1, 0}, {0, 14}, TXT_COMMON_TIP_TITLE_BAR};
		case WGT_SHADE_BOX: return {{0, 0}, {0, 0}, {3, 14}, TXT_COMMON_TIP_SHADE_BOX};
		case WGT_STICKY_BOX: return {{0, 0}, {0, 0}, {12, 14}, TXT_COMMON_TIP_STICKY_BOX};
		case WGT_RESIZE_BOX: return {{0, 0}, {0, 0}, {12, 12}, TXT_COMMON_TIP_RESIZE_BOX};
		case WGT_CLOSE_BOX: return {{0, 0}, {0, 0}, {11, 14}, TXT_COMMON_TIP_CLOSE_BOX, TXT_COMMON_CLOSE_CROSS};
		case WGT_DROPDOWN: return {{0, 0}, {0, 0}, {0, 12}};
		case WGT_EDIT_BOX: return {{0, 0}, {0, 0}, {10, 0}};
		default: return {};
	}
}

// Tells MakeWidgetTree whether the records that follow, up to WPC_END, belong inside. It has to
// agree with CreateWidget: what is listed here must be made there as a background or a container,
// since AddTo knows nothing else.
bool HoldsOthers(WidgetType type)
{
	switch (type) {
		case WGT_PANEL:
		case WGT_INSET:
		case WGT_FRAME:
		case WGT_HORIZONTAL:
		case WGT_HORIZONTAL_LTR:
		case WGT_VERTICAL:
		case WGT_STACKED: return true;
		default: return false;
	}
}

std::unique_ptr<NWidgetBase> CreateWidget(const NWidgetPart &part, int *biggest_index)
{
	switch (part.type) {
		case WGT_PANEL:
		case WGT_INSET:
		case WGT_FRAME: return std::make_unique<NWidgetBackground>(part.type, part.colour, part.index);
		case WGT_HORIZONTAL: return std::make_unique<NWidgetHorizontal>(part.flags);
		case WGT_HORIZONTAL_LTR: return std::make_unique<NWidgetHorizontalLTR>(part.flags);
		case WGT_VERTICAL: return std::make_unique<NWidgetVertical>(part.flags);
		case WGT_STACKED: {
			auto stacked = std::make_unique<NWidgetStacked>();
			// The constructor takes no number. It is needed to find the widget later and switch
			// its plane.
			stacked->SetIndex(part.index);
			return stacked;
		}
		case WGT_VIEWPORT: return std::make_unique<NWidgetViewport>(part.index);
		case WGT_SPACER: return std::make_unique<NWidgetSpacer>(0, 0);
		case WPC_FUNCTION: {
			// The function gets a counter of its own, because it may start it afresh, as
			// MakeNWidgets does with -1. Joining by the maximum keeps the numbers seen so far.
			int biggest = -1;
			std::unique_ptr<NWidgetBase> subtree = part.function(&biggest);
			*biggest_index = std::max(*biggest_index, biggest);
			return subtree;
		}
		// Every type not named above becomes a leaf, so a new kind of holder needs its own case.
		default: return std::make_unique<NWidgetLeaf>(part.type, part.colour, part.index);
	}
}

/** What the record sets beside number and colour. */
void ApplyAttributes(const NWidgetPart &part, NWidgetBase *widget)
{
	const auto [top, right, bottom, left] = part.padding;
	// All zeros count as nothing said, so a subtree made by a function keeps the padding it came
	// with.
	if (top + right + bottom + left != 0) widget->SetPadding(top, right, bottom, left);

	if (const auto [before, between, after] = part.spacing; before + between + after != 0) {
		if (auto *container = dynamic_cast<NWidgetPIPContainer *>(widget)) container->SetPIP(before, between, after);
		// A background passes the spacing on to the column inside it, which is made here if need
		// be, before the first child is added. A stacked widget has no room between its planes and
		// ignores the spacing.
		if (auto *background = dynamic_cast<NWidgetBackground *>(widget)) background->SetPIP(before, between, after);
	}

	if (auto *resizable = dynamic_cast<NWidgetResizeBase *>(widget)) {
		// The order matters: SetMinimalSize clears the text lines. If a record gives both, the
		// width comes from here and the height from the lines.
		if (part.min_size.IsSet()) resizable->SetMinimalSize(part.min_size.x, part.min_size.y);
		if (part.text_lines != 0) resizable->SetMinimalTextLines(part.text_lines, part.text_spacing, part.text_size);
		if (part.fill.IsSet()) resizable->SetFill(part.fill.x, part.fill.y);
		if (part.resize.IsSet()) resizable->SetResize(part.resize.x, part.resize.y);
	}

	if (auto *core = dynamic_cast<NWidgetCore *>(widget)) {
		core->text_colour = part.text_colour;
		if (part.data != NWidgetPart::NO_DATA) core->data = part.data;
		// A sort role brings its own tooltip, and for the direction also its own text in place of
		// the data of the record. A tooltip given in the record still wins, as it is set after
		// this.
		if (part.sort_role != SR_NONE) {
			const bool offers_all = part.sort_role == SR_CRITERIA;
			core->tooltip = offers_all ? TXT_COMMON_TIP_SORT_CRITERION : TXT_COMMON_TIP_SORT_ORDER;
			if (part.sort_role == SR_DIRECTION) core->data = TXT_COMMON_SORT_BY;
			core->sort_role = part.sort_role;
		}
		if (part.tooltip != INVALID_STRING_ID) core->tooltip = part.tooltip;
		core->rows.least = part.least_rows;
		core->rows.if_empty = part.if_empty;
	}
}

void AddTo(NWidgetBase *holder, std::unique_ptr<NWidgetBase> widget)
{
	// A background isn't a container itself but has one inside, so it must be told apart before
	// the cast, which isn't checked.
	if (auto *background = dynamic_cast<NWidgetBackground *>(holder)) {
		background->Add(std::move(widget));
	} else {
		static_cast<NWidgetContainer *>(holder)->Add(std::move(widget));
	}
}

/** Makes the first widget of the table with all it holds, and takes their records off the table. */
std::unique_ptr<NWidgetBase> MakeWidgetTree(std::span<const NWidgetPart> &parts, int *biggest_index)
{
	const NWidgetPart &part = parts.front();
	// The caller's view of the table moves on with this one, which is how a nested call tells the
	// loop above it where to continue. The record stays valid, as only the view shrinks.
	parts = parts.subspan(1);

	std::unique_ptr<NWidgetBase> widget = CreateWidget(part, biggest_index);
	*biggest_index = std::max<int>(*biggest_index, part.index);
	ApplyAttributes(part, widget.get());

	// A holder takes widgets until its own WPC_END. Nested holders have already removed theirs by
	// then, so each needs exactly one in the table.
	if (HoldsOthers(part.type)) {
		while (parts.front().type != WPC_END) AddTo(widget.get(), MakeWidgetTree(parts, biggest_index));
		parts = parts.subspan(1);
	}
	return widget;
}

} // namespace

std::unique_ptr<NWidgetContainer> MakeNWidgets(
	std::span<const NWidgetPart> parts, int *biggest_index, std::unique_ptr<NWidgetContainer> container)
{
	*biggest_index = -1;
	// A caller may pass a container of its own to be filled; otherwise the widgets stand below
	// each other.
	if (container == nullptr) container = std::make_unique<NWidgetVertical>();
	while (!parts.empty()) container->Add(MakeWidgetTree(parts, biggest_index));
	return container;
}

std::unique_ptr<NWidgetContainer> MakeWindowNWidgetTree(
	std::span<const NWidgetPart> parts, int *biggest_index, NWidgetStacked **shade_select)
{
	*biggest_index = -1;
	*shade_select = nullptr;

	auto root = std::make_unique<NWidgetVertical>();
	// An empty table gives an empty column and a biggest index of -1.
	if (parts.empty()) return root;
	std::unique_ptr<NWidgetBase> first = MakeWidgetTree(parts, biggest_index);
	// Only a row with both a caption and a shade box counts as a title bar that can fold the
	// window. It must be asked before the row is moved into the root.
	const bool can_shade = dynamic_cast<NWidgetHorizontal *>(first.get()) != nullptr &&
						   first->GetWidgetOfType(WGT_CAPTION) != nullptr &&
						   first->GetWidgetOfType(WGT_SHADE_BOX) != nullptr;
	root->Add(std::move(first));
	if (parts.empty()) return root;

	// The body is counted apart, since MakeNWidgets sets its counter back to -1. With 3 in the
	// title bar and 1 in the body the result is still 3.
	int biggest_of_body = -1;
	if (can_shade) {
		// The whole body becomes the single plane of a stacked widget, so that hiding this one
		// leaves just the title bar. The pointer handed out doesn't own it; the root does.
		auto planes = std::make_unique<NWidgetStacked>();
		planes->Add(MakeNWidgets(parts, &biggest_of_body));
		*shade_select = planes.get();
		root->Add(std::move(planes));
	} else {
		while (!parts.empty()) root->Add(MakeWidgetTree(parts, &biggest_of_body));
	}
	*biggest_index = std::max(*biggest_index, biggest_of_body);
	return root;
}

/* Making single widgets. */

NWidgetResizeBase::NWidgetResizeBase(WidgetType type, uint32_t fill_x, uint32_t fill_y) : NWidgetBase(type)
{
	this->fill_x = fill_x;
	this->fill_y = fill_y;
}

NWidgetCore::NWidgetCore(
	WidgetType type, Colours colour, uint32_t fill_x, uint32_t fill_y, uint32_t data, StringID tooltip)
	: NWidgetResizeBase(type, fill_x, fill_y), colour(colour), data(data), tooltip(tooltip)
{
}

NWidgetLeaf::NWidgetLeaf(WidgetType type, Colours colour, int index, uint32_t data, StringID tooltip)
	: NWidgetCore(type, colour, 0, 0, data, tooltip)
{
	const LeafDefaults defaults = GetLeafDefaults(type);
	this->SetFill(defaults.fill.x, defaults.fill.y);
	this->SetResize(defaults.resize.x, defaults.resize.y);
	this->SetMinimalSize(defaults.min_size.x, defaults.min_size.y);
	// A default replaces what was passed to the constructor. The record has its say later, in
	// ApplyAttributes.
	if (defaults.tooltip != 0) this->tooltip = defaults.tooltip;
	if (defaults.text != 0) this->data = defaults.text;
	if (index >= 0) this->index = index;
}

// With a fill of 1 in both directions a view takes whatever room it is given in the smallest
// layout.
NWidgetViewport::NWidgetViewport(int index) : NWidgetCore(WGT_VIEWPORT, INVALID_COLOUR, 1, 1, 0, 0)
{
	this->index = index;
}

NWidgetSpacer::NWidgetSpacer(uint32_t length, uint32_t height) : NWidgetResizeBase(WGT_SPACER, 0, 0)
{
	this->SetMinimalSize(length, height);
}

// The fill of 1 holds for an empty background; with a child, measuring replaces it by the child's.
NWidgetBackground::NWidgetBackground(
	WidgetType type, Colours colour, int index, std::unique_ptr<NWidgetPIPContainer> child)
	: NWidgetCore(type, colour, 1, 1, 0, 0), child(std::move(child))
{
	if (index >= 0) this->index = index;
}

NWidgetStacked::NWidgetStacked() : NWidgetContainer(WGT_STACKED) {}

NWidgetPIPContainer::NWidgetPIPContainer(WidgetType type, NWidContainerFlags flags)
	: NWidgetContainer(type), flags(flags)
{
}

NWidgetHorizontal::NWidgetHorizontal(NWidContainerFlags flags) : NWidgetPIPContainer(WGT_HORIZONTAL, flags) {}
// It keeps its own type, but the layout compares only with WGT_VERTICAL, so it is treated as a
// row.
NWidgetHorizontalLTR::NWidgetHorizontalLTR(NWidContainerFlags flags) : NWidgetHorizontal(WGT_HORIZONTAL_LTR, flags) {}
NWidgetVertical::NWidgetVertical(NWidContainerFlags flags) : NWidgetPIPContainer(WGT_VERTICAL, flags) {}

/* Changing them. */

void NWidgetBase::SetPadding(uint8_t top, uint8_t right, uint8_t bottom, uint8_t left)
{
	this->padding_top = top;
	this->padding_right = right;
	this->padding_bottom = bottom;
	this->padding_left = left;
}

void NWidgetResizeBase::SetMinimalSize(uint32_t min_x, uint32_t min_y)
{
	this->min_width = min_x;
	this->min_height = min_y;
	// Otherwise GetLeastSize would go on using the lines and ignore the new height.
	this->min_text.lines = 0;
}

void NWidgetResizeBase::SetMinimalTextLines(uint8_t lines, uint8_t spacing, FontSize size)
{
	this->min_text = {lines, spacing, size};
}

Dimension NWidgetResizeBase::GetLeastSize() const
{
	const auto [lines, spacing, size] = this->min_text;
	// The font is asked each time, so a changed font counts at the next measuring. Two lines of 10
	// with a spacing of 2 need 22.
	return {this->min_width, lines == 0 ? this->min_height : lines * GetCharacterHeight(size) + spacing};
}

void NWidgetResizeBase::SetFill(uint32_t fill_x, uint32_t fill_y)
{
	this->fill_x = fill_x;
	this->fill_y = fill_y;
}

void NWidgetResizeBase::SetResize(uint32_t resize_x, uint32_t resize_y)
{
	this->resize_x = resize_x;
	this->resize_y = resize_y;
}

void NWidgetCore::SetDisplayFlag(WidgetDisplayFlags flag, bool set)
{
	this->display_flags = set ? this->display_flags | flag : this->display_flags & ~flag;
}

void NWidgetCore::SetDataTip(uint32_t data, StringID tooltip)
{
	this->data = data;
	this->tooltip = tooltip;
}

void NWidgetContainer::Add(std::unique_ptr<NWidgetBase> widget)
{
	// A hidden stacked widget needs this to know which way to be thin. Inside a background the
	// holder is normally the column made for it, so it counts as standing in one.
	if (auto *stacked = dynamic_cast<NWidgetStacked *>(widget.get())) stacked->in_column = this->type == WGT_VERTICAL;
	this->children.push_back(std::move(widget));
}

void NWidgetStacked::SetDisplayedPlane(int plane) { this->displayed_plane = plane; }

void NWidgetPIPContainer::SetPIP(uint8_t pre, uint8_t inter, uint8_t post)
{
	// The next measuring moves these into the paddings of the children and sets them to 0, so
	// setting them again afterwards adds more room and doesn't replace the old.
	this->pip_before = pre;
	this->pip_between = inter;
	this->pip_after = post;
}

NWidgetPIPContainer &NWidgetBackground::GetOrMakeChild()
{
	// Made only when needed, because a background without a child is measured like a leaf, by its
	// own least size and title.
	if (this->child == nullptr) this->child = std::make_unique<NWidgetVertical>();
	return *this->child;
}

void NWidgetBackground::Add(std::unique_ptr<NWidgetBase> widget) { this->GetOrMakeChild().Add(std::move(widget)); }

void NWidgetBackground::SetPIP(uint8_t pre, uint8_t inter, uint8_t post)
{
	this->GetOrMakeChild().SetPIP(pre, inter, post);
}

/* Finding them by number and type. */

void NWidgetCore::FillNestedArray(std::span<NWidgetBase *> array)
{
	// A number that is negative or beyond the array is passed over. If two widgets share a number,
	// the one visited later takes the place.
	if (this->index >= 0 && static_cast<size_t>(this->index) < array.size()) array[this->index] = this;
}

void NWidgetSpacer::FillNestedArray(std::span<NWidgetBase *>) {}

void NWidgetContainer::FillNestedArray(std::span<NWidgetBase *> array)
{
	for (const auto &child : this->children) child->FillNestedArray(array);
}

void NWidgetStacked::FillNestedArray(std::span<NWidgetBase *> array)
{
	// It enters itself before its planes, and hidden planes are entered as well, so their widgets
	// can be changed while out of sight.
	if (this->index >= 0 && static_cast<size_t>(this->index) < array.size()) array[this->index] = this;
	NWidgetContainer::FillNestedArray(array);
}

void NWidgetBackground::FillNestedArray(std::span<NWidgetBase *> array)
{
	NWidgetCore::FillNestedArray(array);
	if (this->child != nullptr) this->child->FillNestedArray(array);
}

NWidgetBase *NWidgetBase::GetWidgetOfType(WidgetType tp) { return this->type == tp ? this : nullptr; }

NWidgetBase *NWidgetContainer::GetWidgetOfType(WidgetType tp)
{
	// Goes depth first in the order of the children, so the first match in the table is the one
	// returned.
	if (this->type == tp) return this;
	for (const auto &child : this->children) {
		if (NWidgetBase *found = child->GetWidgetOfType(tp)) return found;
	}
	return nullptr;
}

NWidgetBase *NWidgetBackground::GetWidgetOfType(WidgetType tp)
{
	// Unlike a container, a background looks inside first: of two nested panels the inner one is
	// found.
	if (this->child != nullptr) {
		if (NWidgetBase *found = this->child->GetWidgetOfType(tp)) return found;
	}
	return NWidgetBase::GetWidgetOfType(tp);
}
