/*
 * Describes add-ons in words and lets the player pick an installed one for a list that another
 * window owns. The picker copies the installed add-ons, and a filter over name, file name and
 * description decides which copies are listed. Picking one appends a further copy to the owner's
 * list, then tells the owner, then closes the picker; the owner reads its list when told, so this
 * order matters. The error and information texts also serve the window that shows the chosen
 * add-ons. They use the global text parameters, so callers must set their own parameters
 * afterwards.
 */
#include "gui/options/newgrf_picker.h"

#include <algorithm>

#include "base/bitmath_func.h"
#include "base/string_func.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/newgrf.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/options/newgrf_gui.h"
#include "text/strings_func.h"
#include "window/choice_window.h"
#include "window/draw.h"
#include "window/error.h"
#include "window/querystring.h"

using namespace widgets;

// The add-on must have an error. Parameter 0 is the add-on's own text, 1 and 2 give the file name,
// 3 and 4 the extra text, and the numbers follow from 5 on, so the second number is parameter 6. A
// message of its own replaces the standard one and is shown by way of parameter 0.
std::string GetNewGRFErrorText(const GRFConfig &config)
{
	const GRFError &error = *config.error;
	SetDParamComposed(0, error.custom_text);
	SetDParam(1, TXT_COMMON_RAW_TEXT);
	SetDParamStr(2, config.filename);
	SetDParam(3, TXT_COMMON_RAW_TEXT);
	SetDParamComposed(4, error.extra_text);
	for (size_t i = 0; i < error.message_params.size(); i++) SetDParam(5 + i, error.message_params[i]);
	return GetString(error.custom_text.empty() ? error.message : TXT_COMMON_RAW_TEXT);
}

void ShowNewGRFInfo(const Rect &panel, const GRFConfig &config, bool with_parameters)
{
	Rect rest = RowRect::Inside(panel);
	// Moves the top of the free space below the text just drawn, so the order of the calls is the
	// order on the panel.
	const auto draw = [&rest](StringID text) {
		rest.top = DrawStringMultiLine(rest.left, rest.right, rest.top, rest.bottom, text);
	};
	const auto draw_value = [&draw](StringID text, const std::string &value) {
		SetDParamStr(0, value);
		draw(text);
	};

	if (config.error) {
		// The inner call uses parameter 0 itself; its finished text is put there afterwards, for
		// the severity to enclose.
		SetDParamComposed(0, GetNewGRFErrorText(config));
		draw(config.error->severity);
	}
	if (!config.filename.empty()) draw_value(TXT_NEWGRF_INFO_FILE, config.filename);
	// The bytes are reversed for reading: 0x01020304 appears as 04030201.
	draw_value(TXT_NEWGRF_INFO_ID, str_fmt("%08X", ByteSwap(config.grfid)));
	draw_value(TXT_NEWGRF_INFO_MD5, md5sumToString(config.md5sum));
	if (with_parameters) {
		SetDParam(0, config.num_params == 0 ? TXT_NEWGRF_INFO_NO_PARAMETERS : TXT_COMMON_RAW_TEXT);
		SetDParamStr(1, GRFBuildParamList(config));
		DrawString(rest, TXT_NEWGRF_INFO_PARAMETERS); // the beginning: a hundred of them would hide what follows
		// This text is drawn as a single line and not by draw, so the top has to be moved by hand.
		rest.top += GetCharacterHeight(FS_NORMAL);
		draw_value(TXT_NEWGRF_INFO_PALETTE, config.windows_palette ? "Windows" : "DOS");
	}
	if (config.status == GRF_STATUS_NOT_FOUND) draw(TXT_NEWGRF_INFO_NOT_FOUND);
	if (config.status == GRF_STATUS_DISABLED) draw(TXT_NEWGRF_INFO_DISABLED);
	if ((config.flags & GRF_FLAG_COMPATIBLE) != 0) draw(TXT_NEWGRF_INFO_COMPATIBLE);
	if (config.info.empty()) return draw(TXT_NEWGRF_INFO_NONE);
	draw_value(TXT_COMMON_RAW_TEXT_BLACK, config.info);
}

namespace {

enum NewGRFPickerWidgets { NGAW_FILTER, NGAW_FILE_LIST, NGAW_SCROLLBAR, NGAW_INFO, NGAW_ADD, NGAW_RESCAN };

constexpr Fill WIDE{1, 0};
constexpr Resize WIDER{1, 0};

constexpr Widgets _nested_newgrf_add_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{TXT_NEWGRF_PICKER_CAPTION}},
	Panel{
		WIDER,
		Row{
			Spacing{6, 6, 6},
			Padding{6, 0, 6, 0},
			Label{TXT_NEWGRF_PICKER_FILTER, Fill{0, 1}},
			EditBox{NGAW_FILTER, TXT_NEWGRF_PICKER_FILTER, TXT_COMMON_TIP_FILTER, MinSize{100, 12}, WIDE, WIDER},
		},
	},
	Row{Panel{NGAW_FILE_LIST, Rows{10, TXT_NEWGRF_PICKER_NONE}, MinSize{290, 0}}, VScrollbar{NGAW_SCROLLBAR}},
	Panel{NGAW_INFO, TextLines{10, 4}, WIDE, WIDER},
	Row{
		Row{
			NCF_EQUAL_SIZE,
			PushTextButton{NGAW_ADD, TXT_NEWGRF_PICKER_BUTTON_ADD, TXT_NEWGRF_PICKER_TIP_ADD, WIDE, WIDER},
			PushTextButton{NGAW_RESCAN, TXT_NEWGRF_PICKER_BUTTON_RESCAN, TXT_NEWGRF_PICKER_TIP_RESCAN, WIDE, WIDER},
		},
		ResizeBox{},
	},
};

constexpr WindowDesc _newgrf_add_desc{
	.default_pos = WPOS_CENTER,
	.default_width = 306,
	.default_height = 347,
	.cls = WCL_SAVELOAD,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_newgrf_add_widgets,
};

constexpr uint16_t FILTER_SIZE = 50;

/** Its list holds copies: a scan throws away what the game knows. */
struct NewGRFAddWindow : ChoiceWindow<std::vector<std::shared_ptr<const GRFConfig>>, QueryStringBaseWindow> {
	NewGRFAddWindow(const WindowDesc &desc, Window *parent, GRFConfigList &target_list)
		: ChoiceWindow(FILTER_SIZE), target_list(target_list)
	{
		this->parent = parent;
		this->caption = TXT_NEWGRF_PICKER_FILTER;
		this->CopyInstalled();
		this->InitNested(desc);
		this->SetFocusedWidget(NGAW_FILTER);
	}

	EventState OnKeyPress(char32_t key, uint16_t keycode) override
	{
		// The key has to reach the edit box first, so that Filter sees the changed word.
		const EventState state = this->ChoiceWindow::OnKeyPress(key, keycode);
		this->Filter();
		return state;
	}

	void OnOSKInput(int) override { this->Filter(); }

	/** New files have arrived. */
	void OnInvalidateData(int) override { this->CopyInstalled(); }

	void OnPaint() override
	{
		// Set at each painting, so it follows the choice without further calls.
		this->SetWidgetDisabledState(NGAW_ADD, !this->chosen || (*this->chosen)->IsQuarvexBaseGRF());
		this->DrawWidgets();
	}

	void DrawRow(RowRect r, int, int row) const override
	{
		const GRFConfig &config = *this->list[row];
		SetDParamStr(0, config.name.empty() ? config.filename : config.name);
		DrawString(r, TXT_COMMON_RAW_TEXT, MarkRow(r, this->list[row] == this->chosen));
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget == NGAW_INFO && this->chosen) ShowNewGRFInfo(r, **this->chosen, false);
	}

	void OnClick(Point, int widget, int) override
	{
		if (widget == NGAW_ADD) return this->OnDoubleClick();
		if (widget != NGAW_RESCAN) return;
		ScanNewGRFFiles();
		// The scan has replaced what the game knows, so the copies are made anew.
		this->CopyInstalled();
	}

protected:
	void OnDoubleClick() override
	{
		const GRFConfig &picked = **this->chosen;
		// Checked again because a double click gets here without the button.
		if (picked.IsQuarvexBaseGRF()) return;
		// Compares the number alone: another version of an add-on that is in the list is refused,
		// too.
		if (std::ranges::any_of(this->target_list, [&](const auto &config) { return config->grfid == picked.grfid; })) {
			return ShowErrorMessage(TXT_NEWGRF_ALREADY_ADDED, INVALID_STRING_ID, 0, 0);
		}
		this->target_list.push_back(std::make_unique<GRFConfig>(picked));
		// The new add-on must already be in the list, as the parent reads it at once. Closing
		// comes last, since picked belongs to the choice of this window.
		this->parent->InvalidateData(NEWGRF_WAS_PICKED);
		this->Close();
	}

private:
	void CopyInstalled()
	{
		this->installed.clear();
		for (const auto &config : _all_grfs) this->installed.push_back(std::make_shared<const GRFConfig>(*config));
		this->Filter();
	}

	void Filter()
	{
		const std::string &word = this->text_buffer.text;
		this->list.clear();
		std::ranges::copy_if(this->installed, std::back_inserter(this->list), [&word](const auto &config) {
			// A match in one of the three is enough. The order of the installed add-ons is kept.
			return PassesFilter(config->name, word) || PassesFilter(config->filename, word) ||
				   PassesFilter(config->info, word);
		});
		this->UpdateList();
		this->ScrollToChoice();
		this->SetDirty();
	}

	// The working list of the parent, which therefore has to outlive this window.
	GRFConfigList &target_list;
	std::vector<std::shared_ptr<const GRFConfig>> installed;
};

} // namespace

void ShowNewGRFPicker(Window *parent, GRFConfigList &list)
{
	// Closes an earlier picker, which might hold the list of another parent, and whatever else is
	// open in this class.
	DeleteWindowByClass(WCL_SAVELOAD);
	OpenWindow<NewGRFAddWindow>(_newgrf_add_desc, parent, list);
}
