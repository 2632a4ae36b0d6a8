/** Which widget lies at a point of a window: the innermost that contains it. */
#include "text/language.h"
#include "window/frame_parts.h"
#include "window/window.h"

// Passes a point, in coordinates of the window, from the root down to the index of a widget.
// Containers ask their children in order and take the first answer; a background answers for
// itself when nothing inside it does.
bool NWidgetBase::Contains(int x, int y) const
{
	// Left of the widget the unsigned difference wraps to a huge number: with pos_x 10 and width
	// 5, x = 9 fails as x = 15 does.
	return static_cast<uint32_t>(x) - this->pos_x < this->current_width &&
		   static_cast<uint32_t>(y) - this->pos_y < this->current_height;
}

NWidgetCore *NWidgetCore::GetWidgetFromPos(int x, int y) { return this->Contains(x, y) ? this : nullptr; }

NWidgetCore *NWidgetSpacer::GetWidgetFromPos(int, int) { return nullptr; }

NWidgetCore *NWidgetBackground::GetWidgetFromPos(int x, int y)
{
	if (!this->Contains(x, y)) return nullptr;
	NWidgetCore *found = this->child != nullptr ? this->child->GetWidgetFromPos(x, y) : nullptr;
	return found != nullptr ? found : this;
}

NWidgetCore *NWidgetContainer::GetWidgetFromPos(int x, int y)
{
	if (!this->Contains(x, y)) return nullptr;
	for (const auto &child : this->children) {
		if (NWidgetCore *found = child->GetWidgetFromPos(x, y)) return found;
	}
	return nullptr;
}

NWidgetCore *NWidgetStacked::GetWidgetFromPos(int x, int y)
{
	if (this->IsHidden() || !this->Contains(x, y)) return nullptr;
	return this->children.at(this->displayed_plane)->GetWidgetFromPos(x, y);
}

int GetWidgetFromPos(const Window *w, int x, int y)
{
	const NWidgetCore *found = w->nested_root->GetWidgetFromPos(x, y);
	return found != nullptr ? found->index : -1;
}

bool NWidgetLeaf::ButtonHit(const Point &pt) const
{
	const int left = this->pos_x;
	// Mirrored, the arrow takes the leftmost ARROW_WIDTH pixels.
	if (IsRightToLeft()) return pt.x >= left + ARROW_WIDTH;
	return pt.x < left + static_cast<int>(this->current_width) - ARROW_WIDTH;
}
