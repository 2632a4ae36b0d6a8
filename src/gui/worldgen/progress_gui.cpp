/**
 * How far a new world is.
 *
 * The steps of making a world count their work, and here it becomes one percentage. A server tells it in its log, a
 * player sees it in a window with a button to give up. Invariant: the percentage never depends on how often a step
 * reports, only on how much of its work is done.
 */
#include "gui/worldgen/progress_gui.h"

#include <algorithm>
#include <chrono>

#include "base/log.h"
#include "base/random_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/genworld.h"
#include "command/outside.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/main/main_gui.h"
#include "gui/worldgen/genworld_widgets.h"
#include "map/worldgen_progress.h"
#include "settings/game_mode.h"
#include "text/strings_func.h"
#include "video/frame.h"
#include "video/video_driver.h"
#include "window/draw.h"
#include "window/query.h"
#include "window/window.h"
#include "window/window_system.h"
#include "worldgen/genworld.h"

using namespace widgets;

namespace {

constexpr StringID _generation_class_table[GEN_END] = {
	TXT_GENWORLD_PROGRESS_MAP,
	TXT_GENWORLD_PROGRESS_LANDSCAPE,
	TXT_GENWORLD_PROGRESS_ROUGH_LAND,
	TXT_GENWORLD_PROGRESS_TOWNS,
	TXT_GENWORLD_PROGRESS_INDUSTRIES,
	TXT_GENWORLD_PROGRESS_OBJECTS,
	TXT_GENWORLD_PROGRESS_TREES,
	TXT_GENWORLD_PROGRESS_GAME,
	TXT_GENWORLD_PROGRESS_TILE_LOOP,
	TXT_GENWORLD_PROGRESS_START,
};

/** Where each step begins, and where all is done. */
constexpr unsigned percent_table[GEN_END + 1] = {0, 5, 15, 20, 40, 60, 65, 80, 85, 99, 100};

struct GenerationProgress {
	unsigned percent = 0;
	StringID step = _generation_class_table[GEN_MAP];
	unsigned current = 0; ///< units of the step that are done
	unsigned total = 0;
	std::chrono::steady_clock::time_point last_redraw = std::chrono::steady_clock::now(); ///< or when all began
};
GenerationProgress _gws;

constexpr std::chrono::milliseconds TIME_BETWEEN_REDRAWS(200);

/** The unit that is being worked on doesn't count, so that a step never looks like the next one. */
unsigned GetPercent(GenWorldProgress step)
{
	const unsigned start = percent_table[step];
	if (_gws.current == 0 || _gws.total == 0) return start;
	return start + (percent_table[step + 1] - start) * (_gws.current - 1) / _gws.total;
}

/** A server's log isn't flooded: round numbers appear when they are new, others only after a leap. */
void LogPercent()
{
	static unsigned last_percent = 0;
	if (_gws.percent == 0) return;
	if (_gws.percent < last_percent) last_percent = 0; // another world

	const unsigned leap = _gws.percent % 5 == 0 ? 2 : 5;
	if (_gws.percent <= last_percent + leap) return;
	DEBUG(net, 1, "Map generation percentage complete: %d", _gws.percent);
	last_percent = _gws.percent;
}

/** The player sees how far it is and can give up. What is drawn at random must not change the world. */
void ShowPercent()
{
	if (FindWindowById(WCL_GENERATE_PROGRESS, 0) == nullptr) {
		DeleteAllNonVitalWindows();
		HideVitalWindows();
		ShowGenerateWorldProgress();
	}
	SetWindowDirty(WCL_GENERATE_PROGRESS, 0);
	const Randomizer before = _interactive_random;
	VideoDriver::Current()->DoWindowFrame();
	_interactive_random = before;
	_gws.last_redraw = std::chrono::steady_clock::now();
}

void Report(GenWorldProgress step, unsigned progress, unsigned total)
{
	const bool has_player = _game_mode != GM_MENU && IsGeneratingWorld() && VideoDriver::Current() != nullptr;
	if (!has_player && !_network_dedicated) return;
	if (IsGeneratingWorldAborted()) HandleGeneratingWorldAbortion();

	if (total != 0) {
		_gws.step = _generation_class_table[step];
		_gws.current = progress;
		_gws.total = total;
		_gws.percent = percent_table[step];
	} else {
		_gws.current += progress;
	}

	if (_network_dedicated) {
		_gws.percent = GetPercent(step);
		LogPercent();
		return;
	}
	if (std::chrono::steady_clock::now() - _gws.last_redraw < TIME_BETWEEN_REDRAWS) return;
	_gws.percent = GetPercent(step);
	ShowPercent();
}

/* The window. */

constexpr Widgets _nested_generate_progress_widgets{
	COLOUR_GREY,
	Caption{TXT_GENWORLD_PROGRESS_CAPTION, TXT_COMMON_TIP_TITLE_BAR},
	Panel{
		Row{
			Spacing{20, 0, 20},
			Column{
				Spacing{11, 8, 11},
				Empty{GPW_BAR, Fill{1, 0}},
				Empty{GPW_STEP, Fill{1, 0}},
				PushTextButton{COLOUR_WHITE, GPW_ABORT, TXT_GENWORLD_PROGRESS_BUTTON_ABORT, Fill{1, 0}},
			},
		},
	},
};

constexpr WindowDesc _generate_progress_desc{
	.default_pos = WPOS_CENTER,
	.cls = WCL_GENERATE_PROGRESS,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_generate_progress_widgets,
};

void AbortGeneratingWorldCallback(Window *, bool confirmed)
{
	if (confirmed) {
		AbortGeneratingWorld();
	} else if (IsGeneratingWorld() && !IsGeneratingWorldAborted()) {
		SetMouseCursor(SPR_CURSOR_BUSY, 0);
	}
}

struct GenerateProgressWindow : Window {
	GenerateProgressWindow(const WindowDesc &desc, int number) { this->InitNested(desc, number); }

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		constexpr unsigned BAR_PADDING = 8;
		switch (widget) {
			case GPW_BAR:
				SetDParam(0, 100);
				*size = GetStringBoundingBox(TXT_GENWORLD_PROGRESS_PERCENT);
				size->width += BAR_PADDING;
				size->height += BAR_PADDING;
				break;
			case GPW_STEP:
				MakeRoomFor(size, {}, _generation_class_table);
				size->height = (GetCharacterHeight(FS_NORMAL) + 1) * 2;
				break;
			default: break;
		}
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		switch (widget) {
			case GPW_BAR: {
				DrawFrameRect(r, COLOUR_GREY, FRAME_BORDER_ONLY);
				const int done = _gws.percent * (r.right - r.left - 2) / 100;
				DrawFrameRect(r.left + 1, r.top + 1, r.left + 1 + done, r.bottom - 1, COLOUR_MAUVE);
				SetDParam(0, _gws.percent);
				DrawString(r.left, r.right, r.top + 5, TXT_GENWORLD_PROGRESS_PERCENT, TC_KEEP, ALIGN_CENTRE);
				break;
			}
			case GPW_STEP:
				DrawString(r.left, r.right, r.top, _gws.step, TC_KEEP, ALIGN_CENTRE);
				SetDParam(0, _gws.current);
				SetDParam(1, _gws.total);
				DrawString(r.left, r.right, r.top + GetCharacterHeight(FS_NORMAL) + 2, TXT_GENWORLD_PROGRESS_COUNT,
					TC_KEEP, ALIGN_CENTRE);
				break;
			default: break;
		}
	}

	/** The new game gets its toolbar. */
	void OnClose() override
	{
		const bool is_missing = _game_mode != GM_MENU && FindWindowById(WCL_MAIN_TOOLBAR, 0) == nullptr;
		if (is_missing && !IsWindowSystemClosing()) ShowVitalWindows();
	}

	void OnClick(Point, int widget, int) override
	{
		if (widget != GPW_ABORT) return;
		if (_cursor.sprite == SPR_CURSOR_BUSY) SetMouseCursor(SPR_CURSOR_MOUSE, 0);
		ShowQuery(TXT_GENWORLD_PROGRESS_ABORT_CAPTION, TXT_GENWORLD_PROGRESS_ABORT_QUESTION, this,
			AbortGeneratingWorldCallback);
	}
};

} // namespace

void PrepareGenerateWorldProgress() { _gws = {}; }

void SetGeneratingWorldProgress(GenWorldProgress step, unsigned total)
{
	if (total != 0) Report(step, 0, total);
}

void IncreaseGeneratingWorldProgress(GenWorldProgress step) { Report(step, 1, 0); }

void ShowGenerateWorldProgress() { AllocateWindowDescFront<GenerateProgressWindow>(_generate_progress_desc, 0); }
