/**
 * The game options: choices from lists, each of which has its effect at once.
 *
 * A game that runs keeps its base sets, and its town names and side of the road while somebody relies on them. After
 * another base set was chosen the title screen is shown anew, which loads it.
 */
#include <algorithm>
#include <vector>

#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/option.h"
#include "catalogue/texts/screenshot.h"
#include "catalogue/texts/townname.h"
#include "command/outside.h"
#include "command/setting_cmd.h"
#include "gfx/base_media.h"
#include "gfx/gfx_func.h"
#include "gfx/screenshot.h"
#include "gui/options/currency_gui.h"
#include "gui/options/language_check.h"
#include "gui/options/settings_gui.h"
#include "newgrf/loaded.h"
#include "newgrf/townnames.h"
#include "settings/client_settings.h"
#include "settings/currency.h"
#include "settings/find_setting.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "settings/misc_settings.h"
#include "settings/switch_mode.h"
#include "text/language.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "town/townname_generators.h"
#include "vehicle/vehicle_count.h"
#include "viewport/scene.h"
#include "window/draw.h"
#include "window/dropdown.h"
#include "window/error.h"
#include "window/window.h"

using namespace widgets;

namespace {

// Shows the current options and lets the player change them. OnClick opens a list whose items
// carry the values of the option, OnDropdownSelect stores the chosen value and refreshes as much
// of the screen as it affects, and SetStringParameters supplies the text for the closed list.
// Graphics, sounds and music share templates for their lists and descriptions. Choosing a base set
// records its name and marks the window, and closing the window then asks for the title screen.
// What is locked is worked out when a list is opened; town names and base sets are checked again
// on selection.
enum GameOptionsWidgets {
	W_BACKGROUND,
	W_CURRENCY,
	W_UNITS,
	W_ROAD_SIDE,
	W_TOWN_NAMES,
	W_AUTOSAVE,
	W_LANGUAGE,
	W_RESOLUTION,
	W_FULL_SCREEN,
	W_SCREENSHOT,
	W_GRAPHICS,
	W_GRAPHICS_STATUS,
	W_GRAPHICS_INFO,
	W_SOUNDS,
	W_SOUNDS_INFO,
	W_MUSIC,
	W_MUSIC_STATUS,
	W_MUSIC_INFO,
};

constexpr Fill WIDE{1, 0};
constexpr MinSize CHOICE{150, 12};
constexpr MinSize DESCRIPTION{330, 0};
constexpr Padding AT_SIDES{0, 10, 0, 10};
constexpr Padding ABOVE{6, 0, 0, 0};

// The text of the closed list is a mere placeholder, which SetStringParameters fills with the text
// of the current value. The lists of base sets are built without this helper, since they show raw
// names instead of catalogue texts.
constexpr auto Choice(StringID title, GameOptionsWidgets widget, StringID tooltip)
{
	return Frame{title, Dropdown{widget, TXT_COMMON_ANY_TEXT, tooltip, CHOICE, WIDE}};
}

constexpr Widgets _nested_game_options_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{TXT_OPTION_WINDOW_CAPTION}},
	Panel{
		W_BACKGROUND,
		Spacing{6, 6, 10},
		Row{
			NCF_EQUAL_SIZE,
			Spacing{10, 10, 10},
			Column{
				Spacing{0, 6, 0},
				Choice(TXT_OPTION_FRAME_CURRENCY, W_CURRENCY, TXT_OPTION_TIP_CURRENCY),
				Choice(TXT_OPTION_FRAME_ROAD_SIDE, W_ROAD_SIDE, TXT_OPTION_TIP_ROAD_SIDE),
				Choice(TXT_OPTION_FRAME_AUTOSAVE, W_AUTOSAVE, TXT_OPTION_TIP_AUTOSAVE),
				Frame{
					TXT_OPTION_FRAME_RESOLUTION,
					Dropdown{W_RESOLUTION, TXT_COMMON_ANY_TEXT, TXT_OPTION_TIP_RESOLUTION, CHOICE, WIDE,
						Padding{0, 0, 3, 0}},
					Row{
						PlainText{TXT_OPTION_FULL_SCREEN, MinSize{0, 12}, WIDE},
						TextButton{W_FULL_SCREEN, TXT_COMMON_EMPTY, TXT_OPTION_TIP_FULL_SCREEN, MinSize{21, 9}},
					},
				},
			},
			Column{
				Spacing{0, 6, 0},
				Choice(TXT_OPTION_FRAME_UNITS, W_UNITS, TXT_OPTION_TIP_UNITS),
				Choice(TXT_OPTION_FRAME_TOWN_NAMES, W_TOWN_NAMES, TXT_OPTION_TIP_TOWN_NAMES),
				Choice(TXT_OPTION_FRAME_LANGUAGE, W_LANGUAGE, TXT_OPTION_TIP_LANGUAGE),
				Choice(TXT_OPTION_FRAME_SCREENSHOT, W_SCREENSHOT, TXT_OPTION_TIP_SCREENSHOT),
				Spacer{Fill{0, 1}},
			},
		},
		Frame{
			TXT_OPTION_FRAME_GRAPHICS,
			AT_SIDES,
			Row{
				Spacing{0, 30, 0},
				Dropdown{W_GRAPHICS, TXT_COMMON_RAW_TEXT, TXT_OPTION_TIP_GRAPHICS, CHOICE},
				PlainText{W_GRAPHICS_STATUS, TXT_OPTION_GRAPHICS_STATUS, CHOICE, WIDE},
			},
			Empty{W_GRAPHICS_INFO, TXT_OPTION_TIP_GRAPHICS_INFO, DESCRIPTION, ABOVE, WIDE},
		},
		Frame{
			TXT_OPTION_FRAME_SOUNDS,
			AT_SIDES,
			Row{Dropdown{W_SOUNDS, TXT_COMMON_RAW_TEXT, TXT_OPTION_TIP_SOUNDS, CHOICE}, Spacer{WIDE}},
			Empty{W_SOUNDS_INFO, TXT_OPTION_TIP_SOUNDS_INFO, DESCRIPTION, ABOVE, WIDE},
		},
		Frame{
			TXT_OPTION_FRAME_MUSIC,
			AT_SIDES,
			Row{
				Spacing{0, 30, 0},
				Dropdown{W_MUSIC, TXT_COMMON_RAW_TEXT, TXT_OPTION_TIP_MUSIC, CHOICE},
				PlainText{W_MUSIC_STATUS, TXT_OPTION_MUSIC_STATUS, CHOICE, WIDE},
			},
			Empty{W_MUSIC_INFO, TXT_OPTION_TIP_MUSIC_INFO, DESCRIPTION, ABOVE, WIDE},
		},
	},
};

constexpr WindowDesc _game_options_desc{
	.default_pos = WPOS_CENTER,
	.cls = WCL_OPTIONS_DIALOG,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_game_options_widgets,
};

// In these three tables the position is the value of the setting, so the order can't be changed
// freely: units 2 is SI, side 0 is left, and autosave 0 is off. SetStringParameters looks the
// setting up without a check, so it has to lie within the table.
constexpr StringID _units_dropdown[] = {TXT_OPTION_UNITS_IMPERIAL, TXT_OPTION_UNITS_METRIC, TXT_OPTION_UNITS_SI};
constexpr StringID _driveside_dropdown[] = {TXT_OPTION_DRIVE_LEFT, TXT_OPTION_DRIVE_RIGHT};
constexpr StringID _autosave_dropdown[] = {TXT_OPTION_AUTOSAVE_OFF, TXT_OPTION_AUTOSAVE_EVERY_MONTH,
	TXT_OPTION_AUTOSAVE_EVERY_3_MONTHS, TXT_OPTION_AUTOSAVE_EVERY_6_MONTHS, TXT_OPTION_AUTOSAVE_EVERY_12_MONTHS};

std::vector<StringID> _grf_names; ///< town name generators of add-ons, which follow the game's own

/** A mask for lists: all but one item can't be chosen. */
constexpr uint32_t AllBut(int item) { return ~(1u << item); }

/** Texts that follow each other; there are never more than a list's masks can tell. */
std::vector<StringID> BuildDynamicDropdown(StringID base, size_t num)
{
	// A mask has 32 bits, one for each item, so of 40 texts the first 32 are kept.
	std::vector<StringID> texts(std::min<size_t>(num, 32));
	for (StringID &text : texts) text = base++;
	return texts;
}

int GetCurrentResolution()
{
	const auto is_current = [](const Dimension &size) {
		return static_cast<int>(size.width) == _screen.width && static_cast<int>(size.height) == _screen.height;
	};
	// If the screen has none of the listed sizes, the search stops at the end and the result is
	// the size of the list. Callers have to check for that before they use it as an index.
	return static_cast<int>(std::find_if(_resolutions.begin(), _resolutions.end(), is_current) - _resolutions.begin());
}

/** The names of all styles, in the order of their values. */
std::vector<StringID> GetTownNameStyles()
{
	// The position in this list is the value kept in the settings. If the game has 20 styles of
	// its own, the first one of an add-on has the value 20, so the add-ons' names have to come
	// last.
	std::vector<StringID> styles = BuildDynamicDropdown(TXT_TOWNNAME_STYLE_ENGLISH_ORIGINAL, _nb_orig_names);
	styles.insert(styles.end(), _grf_names.begin(), _grf_names.end());
	return styles;
}

/** Other players would not hear of the change, and the towns there are keep their names. */
bool AreTownNamesLocked() { return _game_mode != GM_MENU && (_networking || Town::GetNumItems() != 0); }

// Vehicles count only while a game runs, but a client that follows a server is locked in the menu
// too.
bool IsRoadSideLocked() { return (_game_mode != GM_MENU && RoadVehiclesAreBuilt()) || FollowsServer(); }

// Keeps the value beside its name, so that sorting changes the place in the list but not what a
// choice means.
struct NamedValue {
	StringID name;
	int value;
};

/** A list sorted by names; of two with the same name only the lower value is shown. */
DropDownList BuildSortedDropDown(std::vector<NamedValue> items, int current, bool locked)
{
	const auto is_before = [](const NamedValue &a, const NamedValue &b) { return StringIDSorter(a.name, b.name); };
	// Callers add the items with rising values, and a stable sort keeps that order among equal
	// names. That is what leaves the lower value in front for the next step.
	std::stable_sort(items.begin(), items.end(), is_before);
	// In a sorted list the former of two neighbours can't come after the latter, so "not before"
	// means the same name. From B 0, A 1, A 2 the sort makes A 1, A 2, B 0, and A 1, B 0 are left.
	items.erase(std::unique(items.begin(), items.end(),
					[&](const NamedValue &a, const NamedValue &b) { return !is_before(a, b); }),
		items.end());

	DropDownList list;
	for (const NamedValue &item : items) {
		// A locked list can still be opened and read; the current item stays the one that can be
		// picked.
		list.push_back(
			std::make_unique<DropDownListStringItem>(item.name, item.value, locked && item.value != current));
	}
	return list;
}

/* Base sets. */

/** What a set tells of itself: in the player's language, in a kindred one, or in that of its maker. */
template <class Set>
const std::string &GetDescription(const Set &set)
{
	const std::string_view language = GetCurrentLanguageIsoCode();
	// The first pass compares the whole code, the second its first two letters. For a player with
	// "de_AT", a text marked "de_AT" wins even if one marked "de_DE" stands before it; without it
	// the second pass takes "de_DE".
	for (const size_t length : {language.size(), size_t{2}}) {
		for (const auto &[code, text] : set.description) {
			if (!code.empty() && code.substr(0, length) == language.substr(0, length)) return text;
		}
	}
	// Falls back on the first text, so a set has to have at least one description.
	return set.description.front().second;
}

template <class Media>
void SetNameParam()
{
	// Without a set in use the closed list shows an empty name.
	const auto *set = Media::GetUsedSet();
	SetDParamStr(0, set != nullptr ? set->name : "");
}

// Gives the number of files that are not in order: with 6 files of which 4 are valid, the text
// gets 2.
template <class Set>
void SetDamageParam(const Set &set)
{
	SetDParam(0, Set::NUM_FILES - set.files_valid);
}

/** Makes room for whatever a status line may have to tell. */
template <class Media>
void MeasureStatus(Dimension *size, StringID text)
{
	for (int i = 0; i < Media::GetNumSets(); i++) {
		if (Media::GetSet(i)->IsValid()) continue;
		// The number is part of the text, so it has to be set before the text is measured.
		SetDamageParam(*Media::GetSet(i));
		MakeRoomFor(size, {}, text);
	}
}

template <class Media>
void MeasureDescriptions(Dimension *size)
{
	for (int i = 0; i < Media::GetNumSets(); i++) {
		SetDParamStr(0, GetDescription(*Media::GetSet(i)));
		// The width is taken as it is and only the height grows, up to that of the tallest
		// description when wrapped. So the space also suits a set chosen later.
		size->height = std::max<uint32_t>(size->height, GetStringHeight(TXT_COMMON_RAW_TEXT, size->width));
	}
}

template <class Media>
void DrawDescription(const Rect &r)
{
	const auto *set = Media::GetUsedSet();
	if (set == nullptr) return;
	SetDParamStr(0, GetDescription(*set));
	DrawStringMultiLine(r.left, r.right, r.top, r.bottom + 1, TXT_COMMON_RAW_TEXT, TC_BLACK);
}

template <class Media>
void ShowSets(Window *w, int widget)
{
	const int used = Media::GetIndexOfUsedSet();
	DropDownList list;
	for (int i = 0; i < Media::GetNumSets(); i++) {
		// Base sets can't be exchanged while a game runs, so the list then serves for looking,
		// with the used set as the one free item.
		const bool locked = _game_mode != GM_MENU && i != used;
		list.push_back(std::make_unique<DropDownListCharStringItem>(Media::GetSet(i)->name, i, locked));
	}
	// With no set found there is nothing to choose from, and no list is opened.
	if (!list.empty()) ShowDropDownList(w, std::move(list), used, widget);
}

struct GameOptionsWindow : Window {
	explicit GameOptionsWindow(const WindowDesc &desc)
	{
		this->InitNested(desc);
		// Needs the widgets that InitNested has made. It gives the full screen button and the
		// status lines their first state, by the same way as later changes.
		this->OnInvalidateData(0);
	}

	void OnInvalidateData(int) override
	{
		// Follows what the screen really is, not what was clicked, so the button stays up when the
		// switch to full screen has failed.
		this->SetWidgetLoweredState(W_FULL_SCREEN, _fullscreen);
		this->SetWidgetDisabledState(W_RESOLUTION, true); // the picture has the same size on every display
		const GraphicsSet *graphics = BaseGraphics::GetUsedSet();
		const MusicSet *music = BaseMusic::GetUsedSet();
		// Without a set in use there is nothing to complain of, and the line stays empty.
		this->ShowStatus(W_GRAPHICS_STATUS, TXT_OPTION_GRAPHICS_STATUS, graphics != nullptr && !graphics->IsComplete());
		this->ShowStatus(W_MUSIC_STATUS, TXT_OPTION_MUSIC_STATUS, music != nullptr && !music->IsValid());
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *) override
	{
		switch (widget) {
			case W_CURRENCY: MakeRoomFor(size, padding, BuildCurrencyDropdown()); break;
			case W_TOWN_NAMES: MakeRoomFor(size, padding, GetTownNameStyles()); break;
			case W_GRAPHICS_STATUS: MeasureStatus<BaseGraphics>(size, TXT_OPTION_GRAPHICS_STATUS); break;
			case W_MUSIC_STATUS: MeasureStatus<BaseMusic>(size, TXT_OPTION_MUSIC_STATUS); break;
			case W_GRAPHICS_INFO: MeasureDescriptions<BaseGraphics>(size); break;
			case W_SOUNDS_INFO: MeasureDescriptions<BaseSounds>(size); break;
			case W_MUSIC_INFO: MeasureDescriptions<BaseMusic>(size); break;
			default: break;
		}
	}

	void SetStringParameters(int widget) const override
	{
		const GameSettings &settings = GetVisibleSettings();
		switch (widget) {
			case W_CURRENCY: SetDParam(0, _currency_specs[settings.locale.currency].name); break;
			case W_UNITS: SetDParam(0, _units_dropdown[settings.locale.units]); break;
			case W_ROAD_SIDE: SetDParam(0, _driveside_dropdown[settings.vehicle.road_side]); break;
			case W_TOWN_NAMES: {
				const std::vector<StringID> styles = GetTownNameStyles();
				const size_t current = settings.game_creation.town_name;
				// The game may name a style of an add-on that is not loaded now. Its value then
				// lies beyond the list, and a text for the unknown is shown instead of reading
				// past the end.
				SetDParam(0, current < styles.size() ? styles[current] : TXT_COMMON_UNDEFINED);
				break;
			}
			case W_AUTOSAVE: SetDParam(0, _autosave_dropdown[_settings_client.gui.autosave]); break;
			// Relies on the names of the languages having consecutive text numbers, in the order
			// of _dynlang.entries.
			case W_LANGUAGE: SetDParam(0, TXT_OPTION_LANGUAGE_NAME + _dynlang.current); break;
			case W_RESOLUTION: {
				const size_t current = GetCurrentResolution();
				const bool listed = current < _resolutions.size();
				// A screen size outside the list gives an index equal to the list's size, for
				// which there is no text of its own.
				SetDParam(0, listed ? TXT_OPTION_RESOLUTION + current : TXT_OPTION_OTHER_RESOLUTION);
				break;
			}
			case W_SCREENSHOT: SetDParam(0, TXT_SCREENSHOT_FORMAT_NAME + _cur_screenshot_format); break;
			case W_GRAPHICS: SetNameParam<BaseGraphics>(); break;
			case W_SOUNDS: SetNameParam<BaseSounds>(); break;
			case W_MUSIC: SetNameParam<BaseMusic>(); break;
			case W_GRAPHICS_STATUS:
				if (const GraphicsSet *set = BaseGraphics::GetUsedSet()) SetDamageParam(*set);
				break;
			case W_MUSIC_STATUS:
				if (const MusicSet *set = BaseMusic::GetUsedSet()) SetDamageParam(*set);
				break;
			default: break;
		}
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		switch (widget) {
			case W_GRAPHICS_INFO: DrawDescription<BaseGraphics>(r); break;
			case W_SOUNDS_INFO: DrawDescription<BaseSounds>(r); break;
			case W_MUSIC_INFO: DrawDescription<BaseMusic>(r); break;
			default: break;
		}
	}

	void OnClick(Point, int widget, int) override
	{
		const GameSettings &settings = GetVisibleSettings();
		switch (widget) {
			case W_CURRENCY:
				// A set bit in the last argument blocks an item, while the mask of currencies has
				// a bit for each allowed one, so it is inverted. If just currencies 0 and 2 are
				// allowed, the mask is 5 and ~5 blocks the others. In the menu 0 blocks none.
				ShowDropDownMenu(this, BuildCurrencyDropdown(), settings.locale.currency, widget,
					_game_mode == GM_MENU ? 0 : ~GetMaskOfAllowedCurrencies());
				break;
			case W_UNITS: ShowDropDownMenu(this, _units_dropdown, settings.locale.units, widget); break;
			case W_ROAD_SIDE: {
				const int side = settings.vehicle.road_side;
				// With side 1 in use, AllBut(1) is ~2, which leaves item 1 free. Picking it again
				// does no harm, as ChangeRoadSide ignores the side already in use.
				ShowDropDownMenu(this, _driveside_dropdown, side, widget, IsRoadSideLocked() ? AllBut(side) : 0);
				break;
			}
			case W_TOWN_NAMES: this->ShowTownNames(settings.game_creation.town_name); break;
			case W_AUTOSAVE: ShowDropDownMenu(this, _autosave_dropdown, _settings_client.gui.autosave, widget); break;
			case W_LANGUAGE: this->ShowLanguages(); break;
			case W_FULL_SCREEN:
				if (!ToggleFullScreen(!_fullscreen)) {
					ShowErrorMessage(TXT_ERROR_FULL_SCREEN_FAILED, INVALID_STRING_ID, 0, 0);
				}
				// Runs after success and failure alike, so that the button shows the real state
				// again.
				this->InvalidateData();
				break;
			case W_SCREENSHOT:
				ShowDropDownMenu(this, BuildDynamicDropdown(TXT_SCREENSHOT_FORMAT_NAME, _num_screenshot_formats),
					_cur_screenshot_format, widget);
				break;
			case W_GRAPHICS: ShowSets<BaseGraphics>(this, widget); break;
			case W_SOUNDS: ShowSets<BaseSounds>(this, widget); break;
			case W_MUSIC: ShowSets<BaseMusic>(this, widget); break;
			default: break;
		}
	}

	// The index is the value stored in the chosen item, not its place in the list, so the sorted
	// lists need no translation here.
	void OnDropdownSelect(int widget, int index) override
	{
		switch (widget) {
			case W_CURRENCY:
				if (index == CUSTOM_CURRENCY_ID) ShowCustomCurrencyWindow(this);
				GetVisibleSettings().locale.currency = static_cast<uint8_t>(index);
				// Amounts in another currency may need more or less room, so the windows are laid
				// out anew; for the units below a mere redraw is done.
				ReInitAllWindows();
				break;
			case W_UNITS:
				GetVisibleSettings().locale.units = static_cast<uint8_t>(index);
				MarkWholeScreenDirty();
				break;
			case W_ROAD_SIDE: ChangeRoadSide(index); break;
			case W_TOWN_NAMES:
				// The list may have been open while the game changed, for example when the first
				// town was founded, so the lock is tested again.
				if (AreTownNamesLocked()) break;
				GetVisibleSettings().game_creation.town_name = static_cast<uint8_t>(index);
				this->SetDirty();
				break;
			case W_AUTOSAVE:
				_settings_client.gui.autosave = static_cast<uint8_t>(index);
				this->SetDirty();
				break;
			case W_LANGUAGE:
				// The order matters. The check of the letters reads the texts of the new language
				// and loads the fonts and their widths, and what comes after it measures texts
				// with them: first the signs on the map, then the windows.
				ReadLanguagePack(index);
				CheckForMissingGlyphsInLoadedLanguagePack();
				UpdateAllVirtCoords();
				ReInitAllWindows();
				break;
			case W_SCREENSHOT:
				SetScreenshotFormat(index);
				this->SetDirty();
				break;
			case W_GRAPHICS: this->ChooseSet<BaseGraphics>(index, _ini_graphicsset); break;
			case W_SOUNDS: this->ChooseSet<BaseSounds>(index, _ini_soundsset); break;
			case W_MUSIC: this->ChooseSet<BaseMusic>(index, _ini_musicset); break;
			default: break;
		}
	}

protected:
	void OnClose() override
	{
		// Waits for the window to close, so that the player can choose graphics, sounds and music
		// one after another and the title screen is loaded once.
		if (this->reload_on_close) RequestSwitch({SWITCH_MENU});
	}

private:
	void ShowStatus(int widget, StringID text, bool shown)
	{
		// The text is exchanged but the widget stays; its room was measured beforehand, so nothing
		// moves when the line appears.
		this->GetWidget<NWidgetCore>(widget)->data = shown ? text : TXT_COMMON_EMPTY;
	}

	void ShowTownNames(int current)
	{
		std::vector<NamedValue> styles;
		// The number of styles already added is the value of the next one: the first gets 0, the
		// second 1.
		for (const StringID name : GetTownNameStyles()) styles.push_back({name, static_cast<int>(styles.size())});
		ShowDropDownList(
			this, BuildSortedDropDown(std::move(styles), current, AreTownNamesLocked()), current, W_TOWN_NAMES);
	}

	void ShowLanguages()
	{
		std::vector<NamedValue> languages;
		for (int i = 0; i < static_cast<int>(_dynlang.entries.size()); i++) {
			languages.push_back({static_cast<StringID>(TXT_OPTION_LANGUAGE_NAME + i), i});
		}
		ShowDropDownList(
			this, BuildSortedDropDown(std::move(languages), _dynlang.current, false), _dynlang.current, W_LANGUAGE);
	}

	static void ChangeRoadSide(int side)
	{
		// Choosing the current side again sends no change of the setting.
		if (side == GetVisibleSettings().vehicle.road_side) return;
		int row = 0;
		GetSettingFromName("vehicle.road_side", &row);
		// Goes through SetSettingValue by the row in the table, whereas currency and units are
		// written straight into the settings.
		SetSettingValue(row, side);
		MarkWholeScreenDirty();
	}

	/** `remembered` is the name in the configuration file. */
	template <class Media>
	void ChooseSet(int index, std::string &remembered)
	{
		// The used set can still be picked from the list in a running game, so that choice has to
		// be dropped here.
		if (_game_mode != GM_MENU) return;
		remembered = Media::GetSet(index)->name;
		Media::SetSet(remembered);
		// Set even if the same set is chosen again, so this too leads back to a new title screen.
		this->reload_on_close = true;
		this->InvalidateData();
	}

	bool reload_on_close = false; ///< another base set was chosen
};

} // namespace

// Replaces the whole list. The values of the styles depend on its order, so it has to be filled
// again when the loaded add-ons change.
void InitGRFTownGeneratorNames() { _grf_names = GetGRFTownNameList(); }

// The difficulty window has the same class and number, so it is closed as well.
void ShowGameOptions()
{
	DeleteWindowById(WCL_OPTIONS_DIALOG, 0);
	OpenWindow<GameOptionsWindow>(_game_options_desc);
}
