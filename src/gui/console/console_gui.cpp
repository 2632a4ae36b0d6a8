/**
 * The console's window: the newest lines, and below them the one that is being typed.
 *
 * Printed lines are kept whether the window is open or not, and so are the last lines that were entered. The window
 * lies across the top of the screen, or over all but its lowest rows.
 */
#include <algorithm>
#include <array>
#include <deque>

#include "base/string_func.h"
#include "base/version.h"
#include "catalogue/texts/osk.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/console/command_line.h"
#include "gui/console/console_internal.h"
#include "settings/client_settings.h"
#include "window/osk.h"
#include "window/outside.h"
#include "window/querystring.h"

using namespace widgets;

namespace {

enum IConsoleWidgets {
	W_BACKGROUND, ///< everything; a box for typing, so that the keyboard on the screen opens for it
	W_ENTER,      ///< only that keyboard has such a button
};

enum IConsoleMode : uint8_t {
	ICONSOLE_FULL, ///< only the lowest rows of the screen are free
	ICONSOLE_OPENED,
	ICONSOLE_CLOSED,
};
IConsoleMode _iconsole_mode = ICONSOLE_CLOSED;

struct IConsoleLine {
	std::string text;
	ConsoleColour colour;
	uint16_t age = 0; ///< in hundreds of frames with an open window
};
std::deque<IConsoleLine> _iconsole_lines; ///< the newest first

constexpr uint16_t CMDLINE_SIZE = 1024;
std::string _iconsole_cmdline; ///< what was typed when the window closed

constexpr int HISTORY_SIZE = 20;
constexpr int NOT_NAVIGATING = HISTORY_SIZE - 1;
std::array<std::string, HISTORY_SIZE> _iconsole_history; ///< the newest first; empty where there is none
int _iconsole_historypos = NOT_NAVIGATING;

constexpr char PROMPT[] = "]";
constexpr int BORDER = 5;                  ///< pixels beside the lines
constexpr int ROOM_AFTER_TEXT = 10;        ///< behind a line that is longer than the window
constexpr int FREE_ROWS_IN_FULL_MODE = 12; ///< of pixels

constexpr Widgets _nested_console_window_widgets{
	EditBox{W_BACKGROUND, TXT_OSK_CONSOLE_CAPTION, Resize{1, 1}},
};

constexpr WindowDesc _console_window_desc{
	.default_pos = WPOS_MANUAL,
	.cls = WCL_CONSOLE,
	.nwid_parts = _nested_console_window_widgets,
};

/** An older line (1) or a newer one (-1) than the last one that was asked for; null when there are none. */
const std::string *IConsoleHistoryNavigate(int direction)
{
	if (_iconsole_history[0].empty()) return nullptr;
	int i = (_iconsole_historypos + direction + HISTORY_SIZE) % HISTORY_SIZE;
	if (direction > 0 && _iconsole_history[i].empty()) i = 0;
	while (direction < 0 && i > 0 && _iconsole_history[i].empty()) i--;

	_iconsole_historypos = i;
	return &_iconsole_history[i];
}

/** Remembers a line, unless it is the last one again. */
void IConsoleHistoryAdd(const std::string &line)
{
	if (_iconsole_history[0] != line) {
		std::shift_right(_iconsole_history.begin(), _iconsole_history.end(), 1);
		_iconsole_history[0] = line;
	}
	_iconsole_historypos = NOT_NAVIGATING;
}

void EnterLine(const std::string &typed)
{
	IConsolePrint(CC_COMMAND, std::string(PROMPT) + " " + HidePasswords(typed));
	const std::string line = typed.substr(std::min(typed.find_first_not_of(' '), typed.size()));
	if (line.empty()) return;
	IConsoleHistoryAdd(line);
	IConsoleCmdExec(line);
}

struct IConsoleWindow : QueryStringBaseWindow {
	static int scroll; ///< how many of the newest lines are below the window

	IConsoleWindow()
		: QueryStringBaseWindow(CMDLINE_SIZE),
		  line_height(GetCharacterHeight(FS_NORMAL) + 2),
		  line_offset(static_cast<int>(GetStringBoundingBox(std::string(PROMPT) + " ").width) + BORDER)
	{
		_iconsole_mode = ICONSOLE_OPENED;
		InitializeTextBuffer(&this->text_buffer, _iconsole_cmdline, CMDLINE_SIZE, 0);
		this->InitNested(_console_window_desc);
		IConsoleResize(this);
		this->SetFocusedWidget(W_BACKGROUND);
	}

	void OnPaint() override
	{
		GfxFillRect(0, 0, this->width, this->height - 1, 0);
		this->DrawLines();
		this->DrawCommandLine();
	}

	EventState OnKeyPress(char32_t key, uint16_t keycode) override
	{
		if (_focused_window != this) return ES_NOT_HANDLED;

		const int page = this->GetLinesPerPage();
		const int count = static_cast<int>(_iconsole_lines.size());
		switch (keycode) {
			case WKC_BACKQUOTE: IConsoleSwitch(); break;

			case WKC_UP: this->Navigate(1); break;
			case WKC_DOWN: this->Navigate(-1); break;

			case WKC_SHIFT | WKC_PAGEUP: this->ScrollTo(std::min(scroll + page, count - page)); break;
			case WKC_SHIFT | WKC_PAGEDOWN: this->ScrollTo(scroll - page); break;
			case WKC_SHIFT | WKC_UP: this->ScrollTo(std::min(scroll + 1, count)); break;
			case WKC_SHIFT | WKC_DOWN: this->ScrollTo(scroll - 1); break;

			case WKC_RETURN:
			case WKC_NUM_ENTER: this->Enter(); break;
			case WKC_CTRL | WKC_RETURN:
				_iconsole_mode = _iconsole_mode == ICONSOLE_FULL ? ICONSOLE_OPENED : ICONSOLE_FULL;
				IConsoleResize(this);
				break;
			case WKC_CTRL | 'L': IConsoleCmdExec("clear"); break;
			case WKC_CTRL | 'U': this->SetCommand(""); break;

			case WKC_CTRL | 'V': this->Edited(InsertTextBufferClipboard(&this->text_buffer)); break;
			case WKC_BACKSPACE:
			case WKC_DELETE: this->Edited(DeleteTextBufferChar(&this->text_buffer, keycode)); break;
			case WKC_LEFT:
			case WKC_RIGHT:
			case WKC_HOME:
			case WKC_END: this->Edited(MoveTextBufferPos(&this->text_buffer, keycode)); break;

			default:
				if (!IsValidChar(key, CS_ALPHANUMERAL)) return ES_NOT_HANDLED;
				scroll = 0;
				InsertTextBufferChar(&this->text_buffer, key);
				this->Edited(true);
				break;
		}
		return ES_HANDLED;
	}

	void OnOpenOSKWindow(int) override { ShowOnScreenKeyboard(this, W_BACKGROUND, 0, W_ENTER); }

	void OnClick(Point, int widget, int) override
	{
		if (widget == W_ENTER) this->Enter();
	}

	/** Who has no keyboard looks for old lines as he moves the map. */
	void OnMouseLoop() override
	{
		this->HandleEditBox(W_BACKGROUND);
		if (_focused_window != this) return;
		if ((_dirkeys & DIRKEY_UP) != 0) this->ScrollBy(1);
		if ((_dirkeys & DIRKEY_DOWN) != 0) this->ScrollBy(-1);
	}

	void OnMouseWheel(int wheel) override { this->ScrollBy(-wheel); }

	/** Old lines go when there are too many. */
	void OnHundredthTick() override
	{
		for (size_t i = 1; i < _iconsole_lines.size(); i++) {
			IConsoleLine &line = _iconsole_lines[i];
			if (line.age > _settings_client.gui.console_backlog_timeout &&
				i > _settings_client.gui.console_backlog_length) {
				_iconsole_lines.resize(i, IConsoleLine{"", CC_DEFAULT});
				const int count = static_cast<int>(_iconsole_lines.size());
				if (scroll > count) this->ScrollTo(count - this->height / this->line_height + 1);
				return;
			}
			if (line.age < UINT16_MAX) line.age++;
		}
	}

protected:
	void OnClose() override
	{
		_iconsole_mode = ICONSOLE_CLOSED;
		_iconsole_cmdline = this->text_buffer.text;
		MarkWholeScreenDirty();
	}

private:
	int GetLinesPerPage() const { return this->height / this->line_height - 1; }

	void ScrollTo(int line)
	{
		scroll = std::max(line, 0);
		this->SetDirty();
	}

	/** Up to the oldest line. */
	void ScrollBy(int lines) { this->ScrollTo(std::min(scroll + lines, static_cast<int>(_iconsole_lines.size()) - 1)); }

	void SetCommand(const std::string &text)
	{
		this->text_buffer.text = text;
		UpdateTextBufferSize(&this->text_buffer);
		SetTextDirty(this, W_BACKGROUND);
	}

	void Enter()
	{
		const std::string line = this->text_buffer.text;
		this->SetCommand(""); // the line may close this window
		EnterLine(line);
	}

	void Navigate(int direction)
	{
		if (const std::string *line = IConsoleHistoryNavigate(direction)) this->SetCommand(*line);
	}

	void Edited(bool changed)
	{
		if (!changed) return;
		_iconsole_historypos = NOT_NAVIGATING;
		SetTextDirty(this, W_BACKGROUND);
	}

	/** From the newest upwards; those that are too long for one row take several. */
	void DrawLines() const
	{
		const int right = this->width - BORDER;
		int rows_left = this->GetLinesPerPage();
		int y = this->height - 2 * this->line_height;
		for (size_t i = scroll; i < _iconsole_lines.size() && rows_left > 0; i++) {
			const IConsoleLine &line = _iconsole_lines[i];
			const std::vector<std::string> rows = FormatStringLinebreaks(line.text, right - BORDER).lines;
			for (size_t row = rows.size(); row-- > 0 && rows_left > 0; rows_left--) {
				DrawString(BORDER, right, y, rows[row], static_cast<TextColour>(line.colour), ALIGN_LEFT | ALIGN_FORCE);
				y -= this->line_height;
			}
			if (rows.empty()) {
				y -= this->line_height;
				rows_left--;
			}
		}
	}

	/** The end of a long line is seen, and no prompt. */
	void DrawCommandLine() const
	{
		const Textbuf &line = this->text_buffer;
		const int y = this->height - this->line_height;
		const int spare = this->width - this->line_offset - line.pixel_width - ROOM_AFTER_TEXT;
		if (spare > 0) {
			DrawString(BORDER, this->width, y, PROMPT, static_cast<TextColour>(CC_COMMAND), ALIGN_LEFT | ALIGN_FORCE);
		}
		const int x = this->line_offset + std::min(spare, 0);
		DrawString(x, this->width, y, line.text, static_cast<TextColour>(CC_COMMAND), ALIGN_LEFT | ALIGN_FORCE);

		if (_focused_window != this || !line.caret_visible) return;
		DrawString(x + line.caret_pixel, this->width, y, "_", TC_WHITE, ALIGN_LEFT | ALIGN_FORCE);
	}

	int line_height;
	int line_offset; ///< of the typed line
};

int IConsoleWindow::scroll = 0;

} // namespace

void IConsoleGUIInit()
{
	_iconsole_mode = ICONSOLE_CLOSED;
	_iconsole_historypos = NOT_NAVIGATING;
	_iconsole_history = {};
	IConsoleWindow::scroll = 0;
	IConsoleClearBuffer();

	IConsolePrintF(CC_WARNING, "Quarvex Game Console Revision 7 - %s", _quarvex_revision);
	IConsolePrint(CC_WHITE, "------------------------------------");
	IConsolePrint(CC_WHITE, "use \"help\" for more information");
	IConsolePrint(CC_WHITE, "");
	_iconsole_cmdline.clear();
}

void IConsoleGUIFree()
{
	_iconsole_cmdline.clear();
	IConsoleClearBuffer();
}

void IConsoleGUIPrint(ConsoleColour colour, std::string text)
{
	constexpr size_t ENOUGH = 5000; // strangers write here, too, and lines grow old only while the window is open
	const size_t most = std::max<size_t>(ENOUGH, _settings_client.gui.console_backlog_length);
	if (_iconsole_lines.size() > most) _iconsole_lines.pop_back();
	_iconsole_lines.push_front({std::move(text), colour});
	SetWindowDirty(WCL_CONSOLE, 0);
}

void IConsoleClearBuffer() { _iconsole_lines.clear(); }

void IConsoleSwitch()
{
	if (Window *w = FindWindowById(WCL_CONSOLE, 0)) {
		w->Close();
	} else {
		OpenWindow<IConsoleWindow>();
	}
	MarkWholeScreenDirty();
}

void IConsoleClose()
{
	if (_iconsole_mode == ICONSOLE_OPENED) IConsoleSwitch();
}

void IConsoleResize(Window *w)
{
	if (_iconsole_mode == ICONSOLE_CLOSED) return;
	const int height = _iconsole_mode == ICONSOLE_FULL ? _screen.height - FREE_ROWS_IN_FULL_MODE : _screen.height / 3;
	ResizeWindow(w, _screen.width - w->width, height - w->height);
	MarkWholeScreenDirty();
}
