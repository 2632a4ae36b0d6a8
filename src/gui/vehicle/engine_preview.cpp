/**
 * The window that offers a new model to the player's company before all others.
 */
#include "catalogue/texts/common.h"
#include "catalogue/texts/engine.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/vehicle/engine_gui.h"
#include "text/strings_func.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle_cmd.h"
#include "window/window.h"

using namespace widgets;

namespace {

enum EnginePreviewWidgets { W_OFFER, W_NO, W_YES };

constexpr int GAP = 8;             ///< between the offer and the model's name
constexpr int PICTURE_HEIGHT = 40; ///< below the name

constexpr Widgets _nested_engine_preview_widgets{
	COLOUR_LIGHT_BLUE,
	Row{CloseBox{}, Caption{TXT_ENGINE_PREVIEW_CAPTION}},
	Panel{
		Empty{W_OFFER, MinSize{300, 0}, Padding{8}, Fill{1, 0}},
		Row{
			NCF_EQUAL_SIZE,
			Spacing{85, 10, 85},
			PushTextButton{W_NO, TXT_COMMON_QUERY_NO, Fill{1, 0}},
			PushTextButton{W_YES, TXT_COMMON_QUERY_YES, Fill{1, 0}},
		},
		Spacer{MinSize{0, 8}},
	},
};

constexpr WindowDesc _engine_preview_desc{
	.default_pos = WPOS_CENTER,
	.cls = WCL_ENGINE_PREVIEW,
	.flags = WDFL_CONSTRUCTION,
	.nwid_parts = _nested_engine_preview_widgets,
};

// The window number is the engine's ID, and there is no other state. UpdateWidgetSize adds up the
// same heights that DrawWidget later walks through from top to bottom, so a change to one needs
// the same change in the other.
struct EnginePreviewWindow : Window {
	EnginePreviewWindow(const WindowDesc &desc, int number) { this->InitNested(desc, number); }

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		if (widget != W_OFFER) return;
		const int width = static_cast<int>(size->width);
		// The offer has to be measured before GetEngineInfoString, which puts the price into
		// parameter 0.
		SetDParam(0, GetEngineCategoryName(this->GetEngine()));
		const int offer = GetStringHeight(TXT_ENGINE_PREVIEW_OFFER, width);
		// The 4 are the two pixels that DrawWidget leaves free at both sides; with another width
		// the lines could break differently.
		const int info = GetStringHeight(GetEngineInfoString(this->GetEngine()), width - 4);
		// An offer 30 high, a font of 10 and an info of 40 give 30 + 8 + 10 + 40 + 40 = 128.
		size->height = offer + GAP + GetCharacterHeight(FS_NORMAL) + PICTURE_HEIGHT + info;
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget != W_OFFER) return;
		const EngineID engine = this->GetEngine();
		const int left = r.left + 2;
		const int right = r.right - 2;

		SetDParam(0, GetEngineCategoryName(engine));
		// Both edges belong to the rectangle, hence the + 1: from 10 to 309 it is 300 wide.
		const int offer = GetStringHeight(TXT_ENGINE_PREVIEW_OFFER, r.right - r.left + 1);
		int y =
			DrawStringMultiLine(r.left, r.right, r.top, r.top + offer, TXT_ENGINE_PREVIEW_OFFER, TC_KEEP, ALIGN_CENTRE);
		y += GAP;
		SetDParam(0, engine);
		DrawString(left, right, y, TXT_COMMON_NAME_OF_ENGINE, TC_BLACK, ALIGN_CENTRE);
		y += GetCharacterHeight(FS_NORMAL);
		// The y is that of the picture's middle, 20 below the name's line.
		DrawVehicleEngine(
			left, right, this->width / 2, y + PICTURE_HEIGHT / 2, engine, GetEnginePalette(engine, _local_company));
		y += PICTURE_HEIGHT;
		DrawStringMultiLine(left, right, y, r.bottom, GetEngineInfoString(engine), TC_KEEP, ALIGN_CENTRE);
	}

	void OnClick(Point, int widget, int) override
	{
		if (widget == W_YES) {
			// The answer isn't waited for: the window closes at once, and a failure is told by the
			// command's own message.
			DoCommandP(0, EngineToTry{this->GetEngine()}, CMD_WANT_ENGINE_PREVIEW | CMD_MSG(TXT_ENGINE_PREVIEW_ERROR));
		}
		if (widget == W_YES || widget == W_NO) this->Close();
	}

private:
	EngineID GetEngine() const { return static_cast<EngineID>(this->window_number); }
};

} // namespace

void ShowEnginePreviewWindow(EngineID engine)
{
	// The engine becomes the window number, from which GetEngine reads it back.
	AllocateWindowDescFront<EnginePreviewWindow>(_engine_preview_desc, engine);
}
