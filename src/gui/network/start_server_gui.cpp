/**
 * What the player's own server shall be like, and the map that it begins with.
 *
 * Every choice goes into the settings at once; the server reads them when its game begins.
 */
#include <algorithm>
#include <array>
#include <numeric>
#include <vector>

#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/network.h"
#include "catalogue/texts/osk.h"
#include "gfx/gfx_func.h"
#include "gui/main/saveload_gui.h"
#include "gui/network/network_gui.h"
#include "gui/worldgen/genworld_gui.h"
#include "gui/worldgen/world_choices.h"
#include "network/game_packets.h"
#include "network/network_func.h"
#include "settings/client_settings.h"
#include "settings/switch_mode.h"
#include "text/language.h"
#include "text/names.h"
#include "text/strings_func.h"
#include "window/choice_window.h"
#include "window/draw.h"
#include "window/dropdown.h"
#include "window/query.h"
#include "window/querystring.h"

using namespace widgets;

namespace {

/** By their texts in the player's language. */
std::array<StringID, 36> _language_dropdown;

// Indexed by server_advertise: false picks the first text, true the second. OnDropdownSelect turns
// the row back into the setting in the same way, so the order matters.
constexpr StringID _connection_types_dropdown[] = {TXT_NETWORK_START_NOT_ADVERTISED, TXT_NETWORK_START_ADVERTISED};

NetworkSettings &Settings() { return _settings_client.network; }

// The number of each limit stands directly between its two arrows. LimitChoice derives the arrows
// from that, so nothing may be put between them.
enum StartServerWidgets {
	W_NAME,
	W_PASSWORD,
	W_MAPS,
	W_SCROLLBAR,
	W_CONNECTION,
	W_FEWER_CLIENTS,
	W_CLIENTS,
	W_MORE_CLIENTS,
	W_FEWER_COMPANIES,
	W_COMPANIES,
	W_MORE_COMPANIES,
	W_FEWER_SPECTATORS,
	W_SPECTATORS,
	W_MORE_SPECTATORS,
	W_LANGUAGE,
	W_START,
	W_LOAD,
	W_CANCEL,
};

// No figure here exceeds 255, which matters because the setters cast to uint8_t without a check:
// 256 would be stored as 0.
constexpr SteppedNumber _limits[] = {
	{W_CLIENTS, 2, 255, 16, TXT_NETWORK_START_MOST_CLIENTS, 4, []() -> int { return Settings().max_clients; },
		[](int value) { Settings().max_clients = static_cast<uint8_t>(value); }},
	{W_COMPANIES, 1, 15, 8, TXT_NETWORK_START_MOST_COMPANIES, 3, []() -> int { return Settings().max_companies; },
		[](int value) { Settings().max_companies = static_cast<uint8_t>(value); }},
	{W_SPECTATORS, 0, 255, 8, TXT_NETWORK_START_MOST_SPECTATORS, 4, []() -> int { return Settings().max_spectators; },
		[](int value) { Settings().max_spectators = static_cast<uint8_t>(value); }},
};

// Knows a limit by the widget of its number only. The arrows and all other widgets give null, by
// which the callers tell that something else is meant.
const SteppedNumber *FindLimit(int widget)
{
	const auto found = std::ranges::find(_limits, widget, &SteppedNumber::widget);
	return found != std::end(_limits) ? found : nullptr;
}

constexpr Fill WIDE{1, 0};
constexpr Spacer GAP{MinSize{0, 6}, WIDE};

// Heads a number with its label and sets an arrow on either side. For W_CLIENTS the arrows become
// W_FEWER_CLIENTS and W_MORE_CLIENTS; the number within the text comes from SetStringParameters.
constexpr auto LimitChoice(int widget, StringID label, StringID text, StringID tip)
{
	return Column{
		Spacing{0, 1, 0},
		PlainText{label, WIDE},
		Row{
			ImageButton{Index{widget - 1}, SPR_ARROW_DOWN_UP, tip, MinSize{12, 12}, Fill{0, 1}},
			PushTextButton{Index{widget}, text, tip, WIDE},
			ImageButton{Index{widget + 1}, SPR_ARROW_DOWN_UP + 1, tip, MinSize{12, 12}, Fill{0, 1}},
		},
		GAP,
	};
}

constexpr Widgets _nested_network_start_server_window_widgets{
	COLOUR_LIGHT_BLUE,
	Row{CloseBox{}, Caption{TXT_NETWORK_START_CAPTION}},
	Panel{
		Row{
			Spacing{10, 8, 10},
			Column{
				Spacing{10, 0, 10},
				Row{
					Spacing{0, 2, 0},
					PlainText{TXT_NETWORK_START_NAME},
					EditBox{W_NAME, TXT_OSK_SERVER_NAME_CAPTION, TXT_NETWORK_START_TIP_NAME, MinSize{10, 12}, WIDE},
				},
				Spacer{MinSize{0, 8}, WIDE},
				PlainText{TXT_NETWORK_START_MAP, WIDE},
				GAP,
				Row{
					Panel{W_MAPS, Tip{TXT_NETWORK_START_TIP_MAP}, Rows{14}, MinSize{250, 0}, Fill{1, 1}, Resize{0, 0}},
					VScrollbar{W_SCROLLBAR},
				},
			},
			Column{
				Spacing{10, 0, 10},
				PushTextButton{
					W_PASSWORD, COLOUR_WHITE, TXT_NETWORK_START_PASSWORD, TXT_NETWORK_START_TIP_PASSWORD, WIDE},
				Spacer{Fill{1, 1}},
				PlainText{TXT_NETWORK_CONNECTION, WIDE},
				Spacer{MinSize{0, 1}},
				Dropdown{W_CONNECTION, TXT_COMMON_ANY_TEXT_BLACK, TXT_NETWORK_TIP_CONNECTION, WIDE},
				GAP,
				LimitChoice(W_CLIENTS, TXT_NETWORK_START_MOST_CLIENTS, TXT_NETWORK_START_CLIENTS,
					TXT_NETWORK_START_TIP_CLIENTS),
				LimitChoice(W_COMPANIES, TXT_NETWORK_START_MOST_COMPANIES, TXT_NETWORK_START_COMPANIES,
					TXT_NETWORK_START_TIP_COMPANIES),
				LimitChoice(W_SPECTATORS, TXT_NETWORK_START_MOST_SPECTATORS, TXT_NETWORK_START_SPECTATORS,
					TXT_NETWORK_START_TIP_SPECTATORS),
				PlainText{TXT_NETWORK_START_LANGUAGE, WIDE},
				Spacer{MinSize{0, 1}},
				Dropdown{W_LANGUAGE, TXT_COMMON_ANY_TEXT_BLACK, TXT_NETWORK_START_TIP_LANGUAGE, WIDE},
			},
		},
		Row{
			NCF_EQUAL_SIZE,
			COLOUR_WHITE,
			Spacing{10, 5, 10},
			PushTextButton{W_START, TXT_NETWORK_START_GAME, TXT_NETWORK_START_TIP_GAME, WIDE},
			PushTextButton{W_LOAD, TXT_NETWORK_START_LOAD, TXT_NETWORK_START_TIP_LOAD, WIDE},
			PushTextButton{W_CANCEL, TXT_COMMON_CANCEL, WIDE},
		},
		Spacer{MinSize{0, 10}},
	},
};

constexpr WindowDesc _network_start_server_window_desc{
	.default_pos = WPOS_CENTER,
	.cls = WCL_NETWORK_WINDOW,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_network_start_server_window_widgets,
};

constexpr uint16_t SERVER_NAME_WIDTH = 160;
constexpr int RANDOM_MAP = 0; ///< the first row

/** The list holds the rows: behind the random map those of the scenarios. */
struct NetworkStartServerWindow : ChoiceWindow<std::vector<int>, QueryStringBaseWindow> {
	NetworkStartServerWindow() : ChoiceWindow(NETWORK_TITLE_LENGTH + 1)
	{
		InitializeTextBuffer(&this->text_buffer, Settings().server_name, NETWORK_TITLE_LENGTH + 1, SERVER_NAME_WIDTH);
		this->scenarios = ListScenarios();
		// One row more than there are scenarios: three scenarios give the rows 0, 1, 2 and 3,
		// where 0 is the random map and 1 the first scenario.
		this->list.resize(this->scenarios.size() + 1);
		std::iota(this->list.begin(), this->list.end(), RANDOM_MAP);
		// Something is chosen from the beginning, so the start button works even if the player
		// never clicks a row.
		this->chosen = RANDOM_MAP;
		this->vscroll.SetCount(this->list.size());

		this->InitNested(_network_start_server_window_desc);
		this->SetFocusedWidget(W_NAME);
	}

	void SetStringParameters(int widget) const override
	{
		if (const SteppedNumber *limit = FindLimit(widget)) SetDParam(0, limit->get());
		if (widget == W_CONNECTION) SetDParam(0, _connection_types_dropdown[Settings().server_advertise]);
		// The setting holds the distance from TXT_NETWORK_LANGUAGE_ANY, not a row of the sorted
		// menu, so it stays valid when the menu is sorted differently.
		if (widget == W_LANGUAGE) SetDParam(0, TXT_NETWORK_LANGUAGE_ANY + Settings().server_lang);
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *) override
	{
		if (widget == W_CONNECTION) MakeRoomFor(size, padding, _connection_types_dropdown);
	}

	void OnPaint() override
	{
		this->DrawWidgets();
		this->DrawEditBox(W_NAME);
		// The star drawn below tells that a password is set without showing it. It lies beside the
		// button, so it has to follow DrawWidgets, which would otherwise paint the panel over it.
		if (Settings().server_password.empty()) return;
		const Rect button = this->GetWidget<NWidgetBase>(W_PASSWORD)->GetCurrentRect();
		// Spans the whole window at the height of the button, then is cut to begin just beyond the
		// button: at its right, or at its left where text runs from right to left.
		RowRect behind({0, button.top, this->width - 1, button.bottom});
		behind.BeginAfter(IsRightToLeft() ? button.left : button.right, 2);
		DrawString(behind, "*", TC_RED);
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget == W_MAPS) GfxFillRect(r.left + 1, r.top + 1, r.right - 1, r.bottom - 1, TEXT_FIELD_COLOUR);
	}

	void DrawRow(RowRect r, int, int row) const override
	{
		// The bar comes first, as the text of the row is drawn on top of it.
		if (row == this->chosen) GfxFillRect(r.left, r.top, r.right, r.bottom, CHOICE_COLOUR);
		if (row == RANDOM_MAP) {
			DrawString(r, TXT_NETWORK_START_RANDOM_MAP, TC_DARK_GREEN);
		} else {
			const FiosItem &scenario = this->GetScenario(row);
			DrawString(r, scenario.title, GetFiosColour(scenario.type));
		}
	}

	void OnClick(Point, int widget, int) override
	{
		// Arrows are tried first; the limit that takes the click ends the handling. A click on the
		// number itself goes on to FindLimit and asks for a value.
		for (const SteppedNumber &limit : _limits) {
			if (limit.ClickArrow(this, widget)) return;
		}
		if (const SteppedNumber *limit = FindLimit(widget)) {
			// Has to be noted for each question, since OnQueryTextFinished receives only the text
			// and decides by this where it belongs.
			this->query_widget = widget;
			limit->AskFor(this);
			return;
		}
		switch (widget) {
			case W_PASSWORD:
				this->query_widget = widget;
				ShowQueryString(TXT_COMMON_EMPTY, TXT_NETWORK_START_PASSWORD, PASSWORD_BYTES, PASSWORD_WIDTH, this,
					CS_ALPHANUMERAL, QUERY_SECRET);
				break;
			case W_CONNECTION:
				ShowDropDownMenu(this, _connection_types_dropdown, Settings().server_advertise, widget);
				break;
			case W_LANGUAGE: {
				const StringID language = TXT_NETWORK_LANGUAGE_ANY + Settings().server_lang;
				// The menu is sorted by text, so the row of the present language has to be looked
				// up; its number in the settings says nothing about its place.
				const auto place = std::ranges::find(_language_dropdown, language);
				ShowDropDownMenu(this, _language_dropdown, place - _language_dropdown.begin(), widget);
				break;
			}
			case W_START: this->Start(); break;
			case W_LOAD:
				_is_network_server = true;
				// After this only a free function is called, which needs nothing from the closed
				// window.
				this->Close();
				ShowSaveLoadDialog(DIALOG_LOAD_GAME);
				break;
			case W_CANCEL: ShowNetworkGameWindow(); break;
			default: break;
		}
	}

	void OnTimeout() override
	{
		// The timeout doesn't tell which arrow was clicked, so every limit raises its own.
		for (const SteppedNumber &limit : _limits) limit.RaiseArrows(this);
	}

	void OnDropdownSelect(int widget, int index) override
	{
		if (widget == W_CONNECTION) Settings().server_advertise = index != 0;
		// Turns a row of the sorted menu back into the number for the settings: if the row holds
		// TXT_NETWORK_LANGUAGE_ANY + 12, server_lang becomes 12.
		if (widget == W_LANGUAGE) Settings().server_lang = _language_dropdown[index] - TXT_NETWORK_LANGUAGE_ANY;
		this->SetDirty();
	}

	void OnQueryTextFinished(const std::optional<std::string> &answer) override
	{
		// Without a value the setting stays as it was. An empty text is an answer, though, and
		// removes the password.
		if (!answer.has_value()) return;
		if (const SteppedNumber *limit = FindLimit(this->query_widget)) {
			limit->TakeAnswer(*answer);
		} else {
			// A lone star removes the password too, so it can't serve as one itself; "**" is taken
			// as typed.
			Settings().server_password = *answer == "*" ? "" : *answer;
		}
		this->SetDirty();
	}

	EventState OnKeyPress(char32_t key, uint16_t keycode) override
	{
		// The base class handles the key first, so that the name copied afterwards is the one the
		// key has led to. Its result is handed on unchanged.
		const EventState state = this->ChoiceWindow::OnKeyPress(key, keycode);
		this->OnOSKInput(W_NAME);
		return state;
	}
	void OnOSKInput(int) override { Settings().server_name = this->text_buffer.text; }

private:
	static constexpr uint16_t PASSWORD_BYTES = 20;
	static constexpr uint16_t PASSWORD_WIDTH = 250;
	static constexpr int CHOICE_COLOUR = 155;

	static std::vector<FiosItem> ListScenarios()
	{
		// The return value is copied from the global _fios_items before this object is destroyed
		// at the end of the scope. The window thus owns its scenarios, whatever the global list
		// holds later.
		const BorrowedFileList list(DIALOG_SERVER_GAME);
		return _fios_items;
	}

	// Only for rows behind the random map: row 1 is scenarios[0], while RANDOM_MAP would lead to
	// index -1. Both callers rule it out first.
	const FiosItem &GetScenario(int row) const { return this->scenarios[row - 1]; }

	/** The window stays while the player thinks about the land of a random map. */
	void Start()
	{
		_is_network_server = true;
		if (this->chosen == RANDOM_MAP) return ShowGenerateLandscape();

		// The scenario lies in the window's own list, so it must be read before the window closes.
		RequestSwitch({.mode = SWITCH_PLAY_SCENARIO, .file = GetFileToLoad(this->GetScenario(*this->chosen))});
		this->Close();
	}

	std::vector<FiosItem> scenarios;
	int query_widget = W_PASSWORD; ///< whose question is open
};

} // namespace

// Fills the menu with 36 consecutive texts and sorts them. It has to run before the window offers
// the languages, as the array holds only zeros until then, and again after the player's language
// changes, because the order depends on the translated texts.
void SortNetworkLanguages()
{
	std::iota(_language_dropdown.begin(), _language_dropdown.end(), TXT_NETWORK_LANGUAGE_ANY);
	std::ranges::sort(_language_dropdown, StringIDSorter);
}

void ShowNetworkStartServerWindow()
{
	// The new window is of this class as well, so opening it again replaces the old one and lists
	// the scenarios afresh.
	DeleteWindowById(WCL_NETWORK_WINDOW, 0);
	OpenWindow<NetworkStartServerWindow>();
}
