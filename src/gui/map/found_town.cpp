/**
 * The window in which players found towns.
 *
 * A name that the game made up travels as its seed, and only one that was typed as a text. After each town that was
 * founded there is another name.
 */
#include "town/found_town.h"
#include "catalogue/sounds.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/town.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "command/outside.h"
#include "company/company_base.h"
#include "gui/main/main_gui.h"
#include "gui/map/town_gui.h"
#include "settings/client_settings.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "sound/sound_func.h"
#include "town/town.h"
#include "town/town_cmd.h"
#include "town/townname.h"
#include "viewport/tilehighlight.h"
#include "viewport/viewport_func.h"
#include "window/error.h"
#include "window/osk.h"
#include "window/querystring.h"

using namespace widgets;

namespace {

// OnClick subtracts the first button of a group from the clicked widget to get the chosen value,
// and ShowChoices adds it back: W_LAYOUT_GRID_2 is 16 and W_LAYOUT_ORIGINAL 14, which gives layout
// 2. No widget may come between the buttons of a group, and none may follow W_LAYOUT_RANDOM,
// because OnClick takes every number from W_LAYOUT_ORIGINAL upwards for a layout.
enum FoundTownWidgets {
	W_BACKGROUND,
	W_NEW,
	W_RANDOM,
	W_MANY,
	W_NAME = 5,
	W_RANDOM_NAME,
	W_SIZE_SMALL = 8, // the sizes stand in the order of TownSize
	W_SIZE_MEDIUM,
	W_SIZE_LARGE,
	W_SIZE_RANDOM,
	W_CITY,
	W_LAYOUT_TITLE,
	W_LAYOUT_ORIGINAL, // the layouts stand in the order of TownLayout
	W_LAYOUT_BETTER,
	W_LAYOUT_GRID_2,
	W_LAYOUT_GRID_3,
	W_LAYOUT_RANDOM,
};

constexpr MinSize WIDE{156, 12};
constexpr MinSize HALF{78, 12};
constexpr Fill FILL{1, 0};
constexpr Padding SIDES{0, 2, 0, 2};
constexpr Padding SIDES_AND_BELOW{0, 2, 1, 2};

/** A button of one of the groups, of which one is pressed. */
constexpr TextButton Choice(FoundTownWidgets widget, StringID text, StringID tip)
{
	return {widget, COLOUR_GREY, text, tip, HALF, FILL};
}

constexpr Widgets _nested_found_town_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{TXT_TOWN_FOUND_CAPTION}, ShadeBox{}, StickyBox{}},
	Panel{
		W_BACKGROUND,
		Spacing{2, 0, 2},
		TextButton{W_NEW, COLOUR_GREY, TXT_TOWN_FOUND_BUTTON_NEW, TXT_TOWN_FOUND_TIP_NEW, WIDE, FILL, SIDES_AND_BELOW},
		TextButton{W_RANDOM, COLOUR_GREY, TXT_TOWN_FOUND_BUTTON_RANDOM, TXT_TOWN_FOUND_TIP_RANDOM, WIDE, FILL,
			SIDES_AND_BELOW},
		TextButton{W_MANY, COLOUR_GREY, TXT_TOWN_FOUND_BUTTON_MANY, TXT_TOWN_FOUND_TIP_MANY, WIDE, FILL, SIDES},

		Label{TXT_TOWN_FOUND_NAME, MinSize{156, 14}, FILL, SIDES},
		EditBox{W_NAME, COLOUR_WHITE, TXT_TOWN_RENAME_CAPTION, WIDE, FILL, Padding{0, 2, 3, 2}},
		TextButton{W_RANDOM_NAME, COLOUR_GREY, TXT_TOWN_FOUND_BUTTON_RANDOM_NAME, TXT_TOWN_FOUND_TIP_RANDOM_NAME, HALF,
			FILL, SIDES},

		Label{TXT_TOWN_FOUND_SIZE, MinSize{148, 14}, FILL, SIDES},
		Row{
			NCF_EQUAL_SIZE,
			Spacing{2, 1, 2},
			Choice(W_SIZE_SMALL, TXT_TOWN_FOUND_SIZE_SMALL, TXT_TOWN_FOUND_TIP_SIZE),
			Choice(W_SIZE_MEDIUM, TXT_TOWN_FOUND_SIZE_MEDIUM, TXT_TOWN_FOUND_TIP_SIZE),
		},
		Spacer{MinSize{0, 1}},
		Row{
			NCF_EQUAL_SIZE,
			Spacing{2, 1, 2},
			Choice(W_SIZE_LARGE, TXT_TOWN_FOUND_SIZE_LARGE, TXT_TOWN_FOUND_TIP_SIZE),
			Choice(W_SIZE_RANDOM, TXT_TOWN_FOUND_SIZE_RANDOM, TXT_TOWN_FOUND_TIP_SIZE),
		},
		Spacer{MinSize{0, 3}},
		TextButton{W_CITY, COLOUR_GREY, TXT_TOWN_FOUND_BUTTON_CITY, TXT_TOWN_FOUND_TIP_CITY, WIDE, FILL, SIDES},

		Label{W_LAYOUT_TITLE, TXT_TOWN_FOUND_LAYOUT, MinSize{148, 14}, FILL, SIDES},
		Row{
			NCF_EQUAL_SIZE,
			Spacing{2, 1, 2},
			Choice(W_LAYOUT_ORIGINAL, TXT_TOWN_FOUND_LAYOUT_ORIGINAL, TXT_TOWN_FOUND_TIP_LAYOUT),
			Choice(W_LAYOUT_BETTER, TXT_TOWN_FOUND_LAYOUT_BETTER, TXT_TOWN_FOUND_TIP_LAYOUT),
		},
		Spacer{MinSize{0, 1}},
		Row{
			NCF_EQUAL_SIZE,
			Spacing{2, 1, 2},
			Choice(W_LAYOUT_GRID_2, TXT_TOWN_FOUND_LAYOUT_GRID_2, TXT_TOWN_FOUND_TIP_LAYOUT),
			Choice(W_LAYOUT_GRID_3, TXT_TOWN_FOUND_LAYOUT_GRID_3, TXT_TOWN_FOUND_TIP_LAYOUT),
		},
		Spacer{MinSize{0, 1}},
		TextButton{W_LAYOUT_RANDOM, COLOUR_GREY, TXT_TOWN_FOUND_LAYOUT_RANDOM, TXT_TOWN_FOUND_TIP_LAYOUT,
			MinSize{0, 12}, FILL, SIDES},
	},
};

constexpr WindowDesc _found_town_desc{
	.default_width = 160,
	.default_height = 162,
	.cls = WCL_FOUND_TOWN,
	.flags = WDFL_CONSTRUCTION,
	.nwid_parts = _nested_found_town_widgets,
};

constexpr int FOUND_WITH_ANY_LAYOUT = 2; ///< of `economy.found_town`

struct FoundTownWindow : QueryStringBaseWindow {
	FoundTownWindow(const WindowDesc &desc, int number)
		: QueryStringBaseWindow(MAX_LENGTH_TOWN_NAME_BYTES),
		  layout(static_cast<TownLayout>(_settings_game.economy.town_layout)),
		  name_params(TownNameParams::FromSetting(_settings_game.game_creation.town_name))
	{
		// The widgets must exist before the rest runs: MakeUpName marks the edit box dirty, and
		// OnInvalidateData disables and presses buttons.
		this->InitNested(desc, number);
		InitializeTextBuffer(&this->text_buffer, "", MAX_LENGTH_TOWN_NAME_BYTES, TOWN_NAME_WIDTH);
		this->MakeUpName();
		this->OnInvalidateData(0);
		this->SetFocusedWidget(W_NAME);
	}

	/** A setting has changed that allows more or less. */
	void OnInvalidateData(int) override
	{
		if (_game_mode != GM_EDITOR) {
			const bool any_layout = _settings_game.economy.found_town == FOUND_WITH_ANY_LAYOUT;
			// Where players may not choose, the layout falls back to that of the game. Otherwise a
			// layout picked earlier would stay pressed and be sent with the next town, though its
			// buttons are disabled.
			if (!any_layout) this->layout = static_cast<TownLayout>(_settings_game.economy.town_layout);
			this->SetWidgetsDisabledState(true, W_RANDOM, W_MANY, W_SIZE_LARGE);
			// The state is set in both directions, so the buttons come back as soon as the setting
			// allows a free choice again.
			this->SetWidgetsDisabledState(
				!any_layout, W_LAYOUT_ORIGINAL, W_LAYOUT_BETTER, W_LAYOUT_GRID_2, W_LAYOUT_GRID_3, W_LAYOUT_RANDOM);
		}
		this->ShowChoices();
	}

	void OnPaint() override
	{
		this->DrawWidgets();
		if (!this->IsShaded()) this->DrawEditBox(W_NAME);
	}

	EventState OnKeyPress(char32_t key, uint16_t keycode) override
	{
		EventState state = ES_NOT_HANDLED;
		// Cancelling takes the focus from the edit box but leaves the window open. The returned
		// state is what the edit box made of the key.
		if (this->HandleEditBoxKey(W_NAME, key, keycode, state) == EBK_CANCEL) this->UnfocusFocusedWidget();
		return state;
	}

	void OnClick(Point, int widget, int) override
	{
		switch (widget) {
			// This only puts the tool in the player's hand; the town is founded when he clicks a
			// tile and OnPlaceObject runs.
			case W_NEW: HandlePlacePushButton(this, W_NEW, SPR_CURSOR_TOWN, HLS_AREA, nullptr); break;
			case W_RANDOM:
				this->HandleButtonClick(W_RANDOM);
				// The tile is a mere placeholder here, because the wish asks for a random place.
				this->Found(0, true, CMD_MSG(TXT_ERROR_CANT_FOUND_RANDOM_TOWN), CcFoundRandomTown);
				break;
			case W_MANY:
				this->HandleButtonClick(W_MANY);
				// Just the layout is handed over: the chosen size, the city button and the name
				// play no part when many towns are founded at once.
				if (FoundManyTowns(this->layout)) break;
				ShowErrorMessage(TXT_ERROR_CANT_FOUND_RANDOM_TOWN, TXT_ERROR_NO_SPACE_FOR_TOWN, 0, 0);
				break;
			case W_RANDOM_NAME:
				this->MakeUpName();
				this->SetFocusedWidget(W_NAME);
				break;
			case W_CITY:
				this->is_city = !this->is_city;
				this->ShowChoices();
				break;
			default:
				// Clicks on the background or on the layout title also arrive here. They fit
				// neither range, so they change no choice and merely show the buttons again.
				if (widget >= W_SIZE_SMALL && widget <= W_SIZE_RANDOM) {
					this->size = static_cast<TownSize>(widget - W_SIZE_SMALL);
				} else if (widget >= W_LAYOUT_ORIGINAL) {
					this->layout = static_cast<TownLayout>(widget - W_LAYOUT_ORIGINAL);
				}
				this->ShowChoices();
				break;
		}
	}

	void OnPlaceObject(Point, TileIndex tile) override
	{
		this->Found(tile, false, CMD_MSG(TXT_ERROR_CANT_FOUND_TOWN_HERE), CcFoundTown);
	}

	void OnPlaceObjectAbort() override
	{
		// RaiseButtons doesn't know which buttons stand for choices, so the pressed size, layout
		// and city have to be shown again afterwards.
		this->RaiseButtons();
		this->ShowChoices();
	}

	void OnTimeout() override
	{
		// Only the two buttons that spring back are raised. Raising all of them would also release
		// the chosen size and layout, and W_NEW while its tool is in use.
		this->SetWidgetsLoweredState(false, W_RANDOM, W_MANY);
		this->SetDirty();
	}

private:
	// Both ways to a single town end here: W_RANDOM with any tile, and OnPlaceObject with the
	// clicked one. The caption heads the error message if the command fails.
	void Found(TileIndex tile, bool at_random_place, uint32_t caption, CommandCallback *callback)
	{
		const TownToFound wish{.size = this->size,
			.is_city = this->is_city,
			.layout = this->layout,
			.at_random_place = at_random_place,
			.name_seed = this->name_seed.value_or(0),
			.name = this->IsNameMadeUp() ? "" : this->text_buffer.text};
		const CommandCost result = DoCommandP(tile, wish, CMD_FOUND_TOWN | caption, callback);
		// An estimate founds nothing and a failed command neither, so the name stays in the box
		// for the next try.
		if (result.Succeeded() && !IsEstimateWanted()) this->MakeUpName();
	}

	// Compares texts instead of remembering whether the player typed. One changed letter makes it
	// a typed name, and changing it back makes it a made-up one again. Without a seed the answer
	// is false, and the seed isn't read.
	bool IsNameMadeUp() const
	{
		return this->name_seed.has_value() &&
			   GetTownName(this->name_params, *this->name_seed) == this->text_buffer.text;
	}

	void MakeUpName()
	{
		this->name_seed = GenerateTownName();
		this->text_buffer.text =
			this->name_seed.has_value() ? GetTownName(this->name_params, *this->name_seed) : std::string();
		// The text was replaced directly, not through key presses, so the buffer has to measure it
		// anew before it is drawn; the on-screen keyboard is told as well.
		UpdateTextBufferSize(&this->text_buffer);
		UpdateOSKOriginalText(this, W_NAME);
		this->SetWidgetDirty(W_NAME);
	}

	/** Presses exactly the buttons of what is chosen. */
	void ShowChoices()
	{
		// Exactly one size and one layout end up pressed, whatever was pressed before. This relies
		// on TS_END and TL_END matching the number of buttons in each group.
		for (int i = 0; i < TS_END; i++) this->SetWidgetLoweredState(W_SIZE_SMALL + i, i == this->size);
		for (int i = 0; i < TL_END; i++) this->SetWidgetLoweredState(W_LAYOUT_ORIGINAL + i, i == this->layout);
		this->SetWidgetLoweredState(W_CITY, this->is_city);
		this->SetDirty();
	}

	TownSize size = TS_MEDIUM;
	TownLayout layout;
	bool is_city = false;
	// Read once when the window opens. MakeUpName and IsNameMadeUp must use the same parameters,
	// or a seed would give another name than the one in the box.
	TownNameParams name_params;
	std::optional<uint32_t> name_seed; ///< of the last name that was made up; none when all are taken
};

} // namespace

void ShowFoundTownWindow()
{
	// Outside the scenario editor a town is founded for a company, so a player without one gets no
	// window.
	if (_game_mode != GM_EDITOR && !Company::IsValidID(_local_company)) return;
	AllocateWindowDescFront<FoundTownWindow>(_found_town_desc, 0);
}

void CcFoundTown(const CommandCost &result, const CommandContainer &command)
{
	// After a failure the tool stays in hand, so the player can try another tile at once.
	if (result.Failed()) return;
	SndPlayTileFx(SND_CONSTRUCTION_LAND, command.tile);
	/* In a network game the player may hold another tool when he hears of it. */
	if (!_settings_client.gui.persistent_buildingtools && _thd.owner_class == WCL_FOUND_TOWN) ResetObjectToPlace();
}

void CcFoundRandomTown(const CommandCost &result, const CommandContainer &)
{
	// The town is looked up only after success, as _new_town_id says nothing about a command that
	// failed. If the town no longer exists, the view stays where it is.
	const Town *t = result.Succeeded() ? Town::GetIfValid(_new_town_id) : nullptr;
	if (t != nullptr) ScrollMainWindowToTile(t->centre_tile);
}
