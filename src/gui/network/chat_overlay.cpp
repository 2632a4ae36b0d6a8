/**
 * What players say and what happens in a network game: lines over all windows, for some days each.
 *
 * Invariant: while they are seen, the screen below them is kept. It comes back before anything on the screen changes,
 * and the lines are drawn above it anew.
 */
#include <algorithm>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "base/date_func.h"
#include "base/string_func.h"
#include "catalogue/sprites.h"
#include "gfx/blitter/factory.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/network/network_gui.h"
#include "network/network_func.h"
#include "settings/client_settings.h"
#include "window/chat_overlay.h"
#include "window/outside.h"
#include "window/window.h"
#include "worldgen/reset.h"

namespace {

constexpr size_t MAX_TEXT_BYTES = 2048; ///< of all lines of a message, with an ending zero
constexpr int BOX_LEFT = 10;            ///< on the screen
constexpr int MARGIN = 3;               ///< before a line
constexpr int ROOM_BESIDE_LINE = 8;
constexpr int LINE_GAP = 3;
constexpr int ROWS_OF_TEXT_BELOW = 3; ///< room for the status bar and the line to type

struct ChatLine {
	std::string text;
	TextColour colour;
	Date expiry; ///< the last day on which it is shown
};
std::vector<ChatLine> _chatmsg_list; ///< the newest last

bool _chatmessage_dirty; ///< to be drawn

/** What the screen has shown below the lines. */
class CoveredScreen {
public:
	/** Keeps a part of the screen, which is about to change. */
	void Cover(int left, int top, int width, int height)
	{
		this->left = left;
		this->top = top;
		this->width = width;
		this->height = height;
		this->TakePointerOff();
		Blitter *blitter = BlitterFactoryBase::CurrentBlitter();
		this->pixels.resize(blitter->BufferSize(width, height));
		blitter->CopyToBuffer(blitter->MoveTo(_screen.dst, left, top), this->pixels.data(), width, height);
		MakeScreenDirty(left, top, width, height);
	}

	void Restore() const
	{
		/* A screen of another size is drawn anew anyway. */
		if (_screen.dst == nullptr || this->left + this->width > _screen.width ||
			this->top + this->height > _screen.height) {
			return;
		}
		this->TakePointerOff();
		Blitter *blitter = BlitterFactoryBase::CurrentBlitter();
		blitter->CopyFromBuffer(
			blitter->MoveTo(_screen.dst, this->left, this->top), this->pixels.data(), this->width, this->height);
		MakeScreenDirty(this->left, this->top, this->width, this->height);
	}

private:
	/** The pointer lies over all else. */
	void TakePointerOff() const
	{
		const Point pos = _cursor.draw_pos;
		const Point size = _cursor.draw_size;
		if (pos.x < this->left + this->width && this->left < pos.x + size.x && pos.y < this->top + this->height &&
			this->top < pos.y + size.y) {
			UndrawMouseCursor();
		}
	}

	int left, top, width, height;
	std::vector<uint8_t> pixels; ///< in the blitter's form
};
CoveredScreen _chatmessage_backup;
bool _chatmessage_visible;

int GetBoxWidth() { return std::min<int>(_settings_client.gui.network_chat_box_width, _screen.width - BOX_LEFT); }
int GetBoxBottom() { return _screen.height - ROWS_OF_TEXT_BELOW * GetCharacterHeight(FS_NORMAL); }
int GetLineHeight() { return GetCharacterHeight(FS_NORMAL) + LINE_GAP; }

/** The console tells all of it, too. */
bool IsBehindConsole()
{
	const Window *console = FindWindowById(WCL_CONSOLE, 0);
	return console != nullptr && console->height >= GetBoxBottom();
}

void DrawLines(int width, int height)
{
	GfxFillRect(0, 0, width - 1, height - 1, SPR_MAP_TRANSPARENT, FILL_RECOLOUR);
	int y = LINE_GAP;
	for (const ChatLine &line : _chatmsg_list) {
		DrawString(MARGIN, width - 1, y, line.text, line.colour);
		y += GetLineHeight();
	}
}

} // namespace

void NetworkInitChatMessage()
{
	NetworkUndrawChatMessage();
	_chatmsg_list.clear();
}

void NetworkReInitChatBoxSize() { _chatmessage_dirty = true; }

void NetworkAddChatMessage(TextColour colour, uint8_t days, const std::string &text)
{
	std::string message = text;
	Utf8TrimString(message, MAX_TEXT_BYTES);
	std::vector<std::string> lines = FormatStringLinebreaks(message, GetBoxWidth() - ROOM_BESIDE_LINE).lines;
	const size_t most = _settings_client.gui.network_chat_box_height;
	if (lines.size() >= most) return;

	const size_t kept = std::min(_chatmsg_list.size(), most - lines.size());
	_chatmsg_list.erase(_chatmsg_list.begin(), _chatmsg_list.end() - kept);
	if ((colour & TC_PALETTE_FLAG) == 0) colour = TC_WHITE;
	for (std::string &line : lines) {
		_chatmsg_list.push_back({std::move(line), std::exchange(colour, TC_WHITE), _date + days});
	}
	_chatmessage_dirty = true;
}

void NetworkChatMessageDailyLoop()
{
	if (std::erase_if(_chatmsg_list, [](const ChatLine &line) { return line.expiry < _date; }) != 0) {
		_chatmessage_dirty = true;
	}
}

void NetworkUndrawChatMessage()
{
	if (!std::exchange(_chatmessage_visible, false)) return;
	_chatmessage_dirty = true;
	_chatmessage_backup.Restore();
}

void NetworkDrawChatMessage()
{
	if (!_chatmessage_dirty || _screen.dst == nullptr) return;
	NetworkUndrawChatMessage();
	if (IsBehindConsole()) return;
	_chatmessage_dirty = false;

	const int width = GetBoxWidth();
	const int height = static_cast<int>(_chatmsg_list.size()) * GetLineHeight() + 1;
	const int top = GetBoxBottom() - height - 1;
	const DrawInto screen(_screen);
	DrawPixelInfo target;
	if (_chatmsg_list.empty() || !FillDrawPixelInfo(&target, BOX_LEFT, top, width, height)) return;
	_chatmessage_backup.Cover(BOX_LEFT + target.left, top + target.top, target.width, target.height);
	const DrawInto box(target);
	DrawLines(width, height);
	_chatmessage_visible = true;
}
