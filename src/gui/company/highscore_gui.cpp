/**
 * The end of a game: what the company has reached, then the table of the best ones. Both pictures fill the screen, and
 * the game stands still behind them. Invariant: a closed window takes back only its own pause.
 */
#include "gui/company/highscore_gui.h"

#include <algorithm>

#include "base/string_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/difficulty.h"
#include "catalogue/texts/league.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/outside.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "company/highscore.h"
#include "company/performance.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/main/main_gui.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "text/control_codes.h"
#include "text/strings_func.h"
#include "window/window.h"
#include "window/window_system.h"

using namespace widgets;

namespace {

enum HighscoreWidgets { W_PICTURE };

constexpr Widgets _nested_highscore_widgets{
	COLOUR_GREY,
	Panel{W_PICTURE, Resize{1, 1}},
};

constexpr WindowDesc _highscore_desc{
	.default_pos = WPOS_MANUAL,
	.cls = WCL_HIGHSCORE,
	.nwid_parts = _nested_highscore_widgets,
};

constexpr WindowDesc _endgame_desc{
	.default_pos = WPOS_MANUAL,
	.cls = WCL_ENDSCREEN,
	.nwid_parts = _nested_highscore_widgets,
};

/** Pauses the game or lets it go on. This happens also within a tick, in which somebody else acts. */
void SetPause(bool pause)
{
	const ActAs same_as_before(_current_company);
	DoCommandP(0, PauseChange{PM_PAUSED_NORMAL, pause}, CMD_PAUSE);
}

/** Puts something in the place of each code of a kind. */
void ReplaceCode(std::string &text, WChar code, std::string_view by)
{
	std::string replaced;
	Utf8Append(replaced, code);
	for (size_t at = 0; (at = text.find(replaced, at)) != std::string::npos;) text.replace(at, replaced.size(), by);
}

/** The text with white letters in place of black ones, which nobody could read on the dark picture. */
StringID MakeWhite(StringID text)
{
	std::string white;
	Utf8Append(white, SCC_COLOUR + TC_WHITE);
	std::string result = GetString(text);
	ReplaceCode(result, SCC_COLOUR + TC_BLACK, white);
	SetDParamComposed(0, result);
	return TXT_COMMON_RAW_TEXT;
}

/** The text in large letters, or in normal ones when names in it are so long that the end would be missing. */
StringID FitInto(std::string text, int width, int height)
{
	SetDParamComposed(0, text);
	if (GetStringHeight(TXT_COMMON_RAW_TEXT, width) > height) ReplaceCode(text, SCC_LARGEFONT, "");
	SetDParamComposed(0, text);
	return TXT_COMMON_RAW_TEXT;
}

/** A picture that fills the screen until the player has seen it; the window's number is the table. */
struct EndGameHighScoreBaseWindow : Window {
	EndGameHighScoreBaseWindow(const WindowDesc &desc, int table, int rank, SpriteID background_img)
		: rank(rank), background_img(background_img)
	{
		if (!_networking && (_pause_mode & PM_PAUSED_NORMAL) == 0) {
			SetPause(true);
			this->has_paused = true;
		}
		this->InitNested(desc, table);
		MarkWholeScreenDirty();
	}

	Point OnInitialPosition(const WindowDesc &, int, int, int) override { return {0, 0}; }

	void UpdateWidgetSize(int, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		*size = {static_cast<uint32_t>(_screen.width), static_cast<uint32_t>(_screen.height)};
	}

	void OnPaint() override
	{
		if (this->width != _screen.width || this->height != _screen.height) {
			ResizeWindow(this, _screen.width - this->width, _screen.height - this->height);
		}
		constexpr int STRIPS = 10;
		constexpr int STRIP_HEIGHT = 50;
		GfxFillRect(0, 0, this->width - 1, this->height - 1, 0);
		const Point corner = GetCorner();
		for (int i = 0; i < STRIPS; i++) {
			DrawSprite(this->background_img + i, 0, corner.x, corner.y + i * STRIP_HEIGHT);
		}
		this->DrawText(corner);
	}

	void OnClick(Point, int, int) override { this->Close(); }

	EventState OnKeyPress(char32_t, uint16_t keycode) override
	{
		switch (keycode) {
			case WKC_CTRL | 'Q':
			case WKC_META | 'Q': return ES_NOT_HANDLED; // ends the program
			case WKC_ESC:
			case WKC_RETURN:
			case WKC_SPACE: this->Close(); break;
			default: break;
		}
		return ES_HANDLED;
	}

protected:
	int rank; ///< the marked place of the table; -1: none
	SpriteID background_img;

	/** Texts are placed on a picture whose corner stands here. */
	virtual void DrawText(Point corner) const = 0;
	/** What follows when the player has seen enough. */
	virtual void GoOn() = 0;

	void OnClose() override
	{
		if (IsWindowSystemClosing()) return;
		if (this->has_paused) SetPause(false);
		this->GoOn();
	}

private:
	static Point GetCorner() { return {std::max(0, _screen.width / 2 - 320), std::max(0, _screen.height / 2 - 240)}; }

	bool has_paused = false;
};

struct HighScoreWindow : EndGameHighScoreBaseWindow {
	HighScoreWindow(int table, int rank)
		: EndGameHighScoreBaseWindow(_highscore_desc, table, rank, SPR_HIGHSCORE_BACKGROUND)
	{
	}

protected:
	void DrawText(Point corner) const override
	{
		constexpr int FIRST_PLACE = 140;
		constexpr int PLACE_HEIGHT = 55;

		SetDParam(0, TXT_COMMON_PROGRAM_NAME);
		SetDParam(1, TXT_DIFFICULTY_LEVEL_EASY + this->window_number);
		DrawStringMultiLine(corner.x + 70, corner.x + 570, corner.y, corner.y + FIRST_PLACE,
			MakeWhite(this->window_number == HIGHSCORE_TABLE_NETWORK ? TXT_LEAGUE_HIGHSCORE_HEADING_NETWORK
																	 : TXT_LEAGUE_HIGHSCORE_HEADING),
			TC_WHITE, ALIGN_CENTRE);

		for (int place = 0; place < NUM_HIGHSCORES; place++) {
			const int y = corner.y + FIRST_PLACE + place * PLACE_HEIGHT;
			SetDParam(0, place + 1);
			DrawString(corner.x + 40, corner.x + 600, y, MakeWhite(TXT_LEAGUE_HIGHSCORE_PLACE), TC_WHITE);

			const HighScore &entry = _highscore_table[this->window_number][place];
			if (entry.company.empty()) continue;
			const TextColour colour = place == this->rank ? TC_GOLD : TC_WHITE;
			const int left = corner.x + 71;
			const int right = corner.x + 569;
			const int line_height = GetCharacterHeight(FS_LARGE);
			DrawString(left, right, y, FitInto(entry.company, right - left + 1, line_height), colour);
			SetDParam(0, entry.title);
			SetDParam(1, entry.score);
			DrawString(left, right, y + line_height, TXT_LEAGUE_HIGHSCORE_ENTRY, colour);
		}
	}

	void GoOn() override
	{
		if (_game_mode != GM_MENU) ShowVitalWindows();
	}
};

struct EndGameWindow : EndGameHighScoreBaseWindow {
	EndGameWindow(int table, int rank, SpriteID picture)
		: EndGameHighScoreBaseWindow(_endgame_desc, table, rank, picture)
	{
	}

protected:
	void DrawText(Point corner) const override
	{
		const Company *c = Company::GetIfValid(_local_company);
		if (c == nullptr) return;

		const bool is_best = this->background_img == SPR_END_TOP_SCORE;
		const Rect r = is_best ? Rect{15, 90, 615, 160} : Rect{36, 140, 640, 206};
		const StringID title = EndGameGetPerformanceTitleFromValue(c->history[0].performance);
		std::string text = is_best ? GetString(TXT_LEAGUE_END_TOP, {c->index, c->index, title})
								   : GetString(TXT_LEAGUE_END_NORMAL, {c->index, title});
		DrawStringMultiLine(corner.x + r.left, corner.x + r.right, corner.y + r.top, corner.y + r.bottom,
			FitInto(std::move(text), r.Width(), r.Height()), TC_BLACK, ALIGN_CENTRE);
	}

	void GoOn() override { ShowHighscoreTable(this->window_number, this->rank); }
};

} // namespace

void ShowEndGameChart()
{
	const Company *c = Company::GetIfValid(_local_company);
	if (_network_dedicated || (!_networking && c == nullptr)) return;

	HideVitalWindows();
	DeleteWindowByClass(WCL_ENDSCREEN);
	const bool is_best = c != nullptr && c->history[0].performance == SCORE_MAX;
	const int table = _networking ? HIGHSCORE_TABLE_NETWORK : _settings_game.difficulty.diff_level;
	const int rank = _networking ? SaveHighScoreValueNetwork() : SaveHighScoreValue(c);
	OpenWindow<EndGameWindow>(table, rank, is_best ? SPR_END_TOP_SCORE : SPR_END_ORDINARY);
}

void ShowHighscoreTable(int table, int rank)
{
	DeleteWindowByClass(WCL_HIGHSCORE);
	if (_game_mode != GM_MENU) HideVitalWindows();
	OpenWindow<HighScoreWindow>(table, rank);
}
