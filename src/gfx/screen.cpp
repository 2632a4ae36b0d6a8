/**
 * The screen: what of it must be drawn again, its parts that move, and its size.
 *
 * Changes are marked in blocks. A block keeps which part of it was marked: most of what changes are vehicles, and these
 * are much smaller than blocks.
 */
#include <algorithm>
#include <utility>
#include <vector>

#include "base/log.h"
#include "gfx/blitter/factory.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "settings/misc_settings.h"
#include "video/video_driver.h"
#include "window/chat_overlay.h"
#include "window/screen.h"

std::vector<Dimension> _resolutions;

static constexpr int DIRTY_BLOCK_WIDTH = 64;
static constexpr int DIRTY_BLOCK_HEIGHT = 8;

namespace {

/** The marked part of a block, counted from its corner; none where the right edge, which doesn't belong to it, is 0. */
struct DirtyBlock {
	uint8_t left;
	uint8_t top;
	uint8_t right;
	uint8_t bottom;
};

} // namespace

static std::vector<DirtyBlock> _dirty_blocks; ///< row by row
static int _dirty_blocks_per_line;
static bool _has_dirty_blocks;

static int BlockRows() { return (_screen.height + DIRTY_BLOCK_HEIGHT - 1) / DIRTY_BLOCK_HEIGHT; }

void ScreenSizeChanged()
{
	_dirty_blocks_per_line = (_screen.width + DIRTY_BLOCK_WIDTH - 1) / DIRTY_BLOCK_WIDTH;
	_dirty_blocks.assign(static_cast<size_t>(_dirty_blocks_per_line) * BlockRows(), {});
	_cursor.drawn = false; // what it covered went with the old screen
}

void SetDirtyBlocks(int left, int top, int right, int bottom)
{
	left = std::max(left, 0);
	top = std::max(top, 0);
	right = std::min(right, _screen.width);
	bottom = std::min(bottom, _screen.height);
	if (left >= right || top >= bottom) return;

	_has_dirty_blocks = true;
	for (int y = top & -DIRTY_BLOCK_HEIGHT; y < bottom; y += DIRTY_BLOCK_HEIGHT) {
		const uint8_t first_row = static_cast<uint8_t>(std::max(top - y, 0));
		const uint8_t end_row = static_cast<uint8_t>(std::min(bottom - y, DIRTY_BLOCK_HEIGHT));
		DirtyBlock *block = &_dirty_blocks[y / DIRTY_BLOCK_HEIGHT * _dirty_blocks_per_line + left / DIRTY_BLOCK_WIDTH];
		for (int x = left & -DIRTY_BLOCK_WIDTH; x < right; x += DIRTY_BLOCK_WIDTH, block++) {
			const uint8_t first_column = static_cast<uint8_t>(std::max(left - x, 0));
			const uint8_t end_column = static_cast<uint8_t>(std::min(right - x, DIRTY_BLOCK_WIDTH));
			if (block->right == 0) {
				*block = {first_column, first_row, end_column, end_row};
			} else {
				*block = {std::min(block->left, first_column), std::min(block->top, first_row),
					std::max(block->right, end_column), std::max(block->bottom, end_row)};
			}
		}
	}
}

void MarkWholeScreenDirty() { SetDirtyBlocks(0, 0, _screen.width, _screen.height); }

/** Clears `rows` blocks from here down if all of them are marked, and adds what was marked to a rectangle. */
static bool TakeDirtyColumn(int column, int row, int rows, Rect &marked)
{
	if (column >= _dirty_blocks_per_line) return false;
	DirtyBlock *const first = &_dirty_blocks[row * _dirty_blocks_per_line + column];
	for (int i = 0; i < rows; i++) {
		if (first[i * _dirty_blocks_per_line].right == 0) return false;
	}
	for (int i = 0; i < rows; i++) {
		const DirtyBlock block = std::exchange(first[i * _dirty_blocks_per_line], {});
		const int x = column * DIRTY_BLOCK_WIDTH, y = (row + i) * DIRTY_BLOCK_HEIGHT;
		marked = {std::min(marked.left, x + block.left), std::min(marked.top, y + block.top),
			std::max(marked.right, x + block.right), std::max(marked.bottom, y + block.bottom)};
	}
	return true;
}

void DrawDirtyBlocks()
{
	/*
	 * Marked blocks become few large rectangles: first as high as possible, then as wide. Drawing may mark more: what
	 * lies ahead is drawn now, the rest next time.
	 */
	if (!std::exchange(_has_dirty_blocks, false)) return;
	for (int row = 0; row < BlockRows(); row++) {
		for (int column = 0; column < _dirty_blocks_per_line; column++) {
			if (_dirty_blocks[row * _dirty_blocks_per_line + column].right == 0) continue;
			Rect marked = {_screen.width, _screen.height, 0, 0};
			int rows = 0;
			while (row + rows < BlockRows() && TakeDirtyColumn(column, row + rows, 1, marked)) rows++;
			for (int next = column + 1; TakeDirtyColumn(next, row, rows, marked);) next++;
			RedrawScreenRect(marked.left, marked.top, marked.right, marked.bottom);
		}
	}
}

void MakeScreenDirty(int left, int top, int width, int height)
{
	if (VideoDriver *driver = VideoDriver::Current()) driver->MakeDirty(left, top, width, height);
}

void RedrawScreenRect(int left, int top, int right, int bottom)
{
	if (_cursor.drawn && right > _cursor.draw_pos.x && left < _cursor.draw_pos.x + _cursor.draw_size.x &&
		bottom > _cursor.draw_pos.y && top < _cursor.draw_pos.y + _cursor.draw_size.y) {
		UndrawMouseCursor();
	}
	NetworkUndrawChatMessage();

	DrawOverlappedWindowForAll(left, top, right, bottom);
	MakeScreenDirty(left, top, right - left, bottom - top);
}

void GfxScroll(int left, int top, int width, int height, int dx, int dy)
{
	if (dx == 0 && dy == 0) return;

	if (_cursor.drawn) UndrawMouseCursor();
	NetworkUndrawChatMessage();
	VideoDriver *driver = VideoDriver::Current();
	const bool is_shown = driver != nullptr && driver->ScrollDisplay(left, top, width, height, dx, dy);
	BlitterFactoryBase::CurrentBlitter()->ScrollBuffer(_screen.dst, left, top, width, height, dx, dy);
	if (!is_shown) MakeScreenDirty(left, top, width, height);
}

/* The size of the screen. */

void SortResolutions()
{
	std::sort(_resolutions.begin(), _resolutions.end(), [](const Dimension &a, const Dimension &b) {
		return a.width != b.width ? a.width < b.width : a.height < b.height;
	});
}

bool ChangeResInGame(int width, int height)
{
	return (_screen.width == width && _screen.height == height) ||
		   VideoDriver::Current()->ChangeResolution(width, height);
}

bool ToggleFullScreen(bool fullscreen)
{
	const bool result = VideoDriver::Current()->ToggleFullscreen(fullscreen);
	if (_fullscreen != fullscreen && _resolutions.empty()) {
		DEBUG(driver, 0, "Could not find a suitable fullscreen resolution");
	}
	return result;
}
