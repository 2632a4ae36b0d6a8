/** Drawing the pointer over all else, and taking it off again. */
#include "gfx/cursor.h"

#include <algorithm>
#include <vector>

#include "gfx/blitter/factory.h"
#include "gfx/gfx_func.h"
#include "gfx/spritecache.h"

// Keeps the pointer's state and paints it as the last layer on the screen. DrawMouseCursor saves
// the pixels below the pointer before it draws, and UndrawMouseCursor puts them back, at the place
// and size remembered from that drawing. Changes of sprite only mark the pointer dirty; the next
// DrawMouseCursor takes the old one off and draws anew. CursorTick moves animated pointers on
// through the same change of sprite.
CursorState _cursor;

bool _left_button_down;
bool _left_button_clicked;
bool _right_button_down;
bool _right_button_clicked;
bool _ctrl_pressed;
bool _shift_pressed;
uint8_t _dirkeys;

/** What the pointer covers, in the blitter's form. */
static std::vector<uint8_t> _cursor_backup;

void UpdateCursorSize()
{
	const Sprite *sprite = GetSprite(_cursor.sprite & SPRITE_MASK);
	_cursor.size = {sprite->width, sprite->height};
	_cursor.offs = {sprite->x_offs, sprite->y_offs};
	_cursor.dirty = true;
}

static void ChangeCursorSprite(SpriteID sprite, PaletteID pal)
{
	if (_cursor.sprite == sprite) return;
	_cursor.sprite = sprite;
	_cursor.palette = pal;
	UpdateCursorSize();
	_cursor.sprite_x_shift = 0;
}

void SetMouseCursor(SpriteID sprite, PaletteID pal)
{
	// Zero stops a running sequence, or CursorTick would soon replace this sprite with its next
	// frame.
	_cursor.anim_countdown = 0;
	ChangeCursorSprite(sprite, pal);
}

/** Shows a frame of the sequence, and starts again behind the last one. */
static void ShowCursorFrame(const AnimCursor *frame)
{
	if (frame == nullptr || frame->sprite == AnimCursor::END_SPRITE) frame = _cursor.anim_sequence;
	ChangeCursorSprite(frame->sprite, _cursor.palette);
	_cursor.anim_countdown = frame->ticks;
	// This may be the end mark; it is looked at only when the time of this frame is over.
	_cursor.anim_next = frame + 1;
}

void SetAnimatedMouseCursor(const AnimCursor *table)
{
	_cursor.anim_sequence = table;
	_cursor.palette = 0;
	ShowCursorFrame(table);
}

void CursorTick()
{
	// Zero means no animation, and testing it first keeps the countdown from going below it.
	if (_cursor.anim_countdown != 0 && --_cursor.anim_countdown == 0) ShowCursorFrame(_cursor.anim_next);
}

/** Cuts a stretch at both ends of the screen; false when nothing is left. */
static bool ClipToScreen(int &pos, int &size, int screen_size)
{
	if (pos < 0) {
		// A pointer 16 wide at -3 becomes 13 wide at 0.
		size += pos;
		pos = 0;
	}
	size = std::min(size, screen_size - pos);
	return size > 0;
}

void DrawMouseCursor()
{
	if (_screen.dst == nullptr || !_cursor.in_window) return;
	if (_cursor.drawn) {
		if (!_cursor.dirty) return;
		UndrawMouseCursor();
	}

	Point pos = {_cursor.pos.x + _cursor.offs.x + _cursor.sprite_x_shift, _cursor.pos.y + _cursor.offs.y};
	Point size = _cursor.size;
	if (!ClipToScreen(pos.x, size.x, _screen.width) || !ClipToScreen(pos.y, size.y, _screen.height)) return;
	// Kept for UndrawMouseCursor, since the pointer may have moved or changed its size by then.
	_cursor.draw_pos = pos;
	_cursor.draw_size = size;

	Blitter *blitter = BlitterFactoryBase::CurrentBlitter();
	const size_t bytes = blitter->BufferSize(size.x, size.y);
	if (_cursor_backup.size() < bytes) _cursor_backup.resize(bytes);
	// Has to happen before the sprite is drawn, or the pointer itself would be saved as
	// background.
	blitter->CopyToBuffer(blitter->MoveTo(_screen.dst, pos.x, pos.y), _cursor_backup.data(), size.x, size.y);

	_cur_dpi = &_screen;
	DrawSprite(_cursor.sprite, _cursor.palette, _cursor.pos.x + _cursor.sprite_x_shift, _cursor.pos.y);

	MakeScreenDirty(pos.x, pos.y, size.x, size.y);
	_cursor.drawn = true;
	_cursor.dirty = false;
}

void UndrawMouseCursor()
{
	if (_screen.dst == nullptr || !_cursor.drawn) return;
	_cursor.drawn = false;

	const Point pos = _cursor.draw_pos;
	const Point size = _cursor.draw_size;
	Blitter *blitter = BlitterFactoryBase::CurrentBlitter();
	blitter->CopyFromBuffer(blitter->MoveTo(_screen.dst, pos.x, pos.y), _cursor_backup.data(), size.x, size.y);
	MakeScreenDirty(pos.x, pos.y, size.x, size.y);
}
