/** The airport toolbar, and the window that chooses the kind of airport. */
#include "gui/construction/airport_gui.h"

#include "catalogue/sounds.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/airport.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/setting.h"
#include "catalogue/texts/station.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "company/company_base.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/construction/construction_toolbar.h"
#include "gui/construction/station_picker.h"
#include "gui/construction/terraform_gui.h"
#include "settings/game_settings.h"
#include "sound/sound_func.h"
#include "station/port_cmd.h"
#include "text/strings_func.h"
#include "worldgen/reset.h"

using namespace widgets;

// Lets a player choose a type of airport and place it on the map. The table of the toolbar's
// buttons ties the airport tool both to PlaceAirport and to the picker window. Picker and tool
// share this variable: Choose writes it and PlaceAirport reads it, so the choice outlasts the
// window. The result of the command comes back to CcBuildAirport, which puts the tool away after a
// success.
static uint8_t _selected_airport_type = AIRPORT_COUNTRY;

void InitializeAirportGui() { _selected_airport_type = AIRPORT_COUNTRY; }

namespace {

/* The window that chooses. */

/** The widgets before these are the types. */
enum AirportPickerWidgets { W_PANEL = NUM_AIRPORTS, W_COVERAGE_OFF, W_COVERAGE_ON };

template <StringID CAPTION>
constexpr auto CATEGORY = Label{CAPTION, MinSize{148, 14}, Fill{1, 0}};

// The number of the button is the airport type itself, so clicks and availability need no table to
// translate between them.
template <AirportType TYPE, StringID NAME>
constexpr auto TYPE_BUTTON =
	TextButton{TYPE, COLOUR_GREY, NAME, TXT_AIRPORT_PICKER_TIP_TYPE, MinSize{144, 12}, Fill{1, 0}, Padding{0, 2, 0, 2}};

// Each airport type needs its button in here, because OnInvalidateData goes through all numbers
// below NUM_AIRPORTS as widgets.
constexpr Widgets _nested_build_airport_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{TXT_AIRPORT_PICKER_CAPTION}},
	Panel{
		CATEGORY<TXT_AIRPORT_PICKER_SMALL>,
		TYPE_BUTTON<AIRPORT_COUNTRY, TXT_AIRPORT_TYPE_COUNTRY>,
		TYPE_BUTTON<AIRPORT_COMMUTER, TXT_AIRPORT_TYPE_COMMUTER>,
		Spacer{MinSize{0, 1}},
	},
	Panel{
		CATEGORY<TXT_AIRPORT_PICKER_LARGE>,
		TYPE_BUTTON<AIRPORT_CITY, TXT_AIRPORT_TYPE_CITY>,
		TYPE_BUTTON<AIRPORT_METROPOLITAN, TXT_AIRPORT_TYPE_METROPOLITAN>,
		Spacer{MinSize{0, 1}},
	},
	Panel{
		CATEGORY<TXT_AIRPORT_PICKER_HUB>,
		TYPE_BUTTON<AIRPORT_INTERNATIONAL, TXT_AIRPORT_TYPE_INTERNATIONAL>,
		TYPE_BUTTON<AIRPORT_INTERCONTINENTAL, TXT_AIRPORT_TYPE_INTERCONTINENTAL>,
		Spacer{MinSize{0, 1}},
	},
	Panel{
		CATEGORY<TXT_AIRPORT_PICKER_HELICOPTER>,
		TYPE_BUTTON<AIRPORT_HELIPORT, TXT_AIRPORT_TYPE_HELIPORT>,
		TYPE_BUTTON<AIRPORT_HELISTATION, TXT_AIRPORT_TYPE_HELISTATION>,
		TYPE_BUTTON<AIRPORT_HELIDEPOT, TXT_AIRPORT_TYPE_HELIDEPOT>,
		Spacer{MinSize{0, 1}},
	},
	Panel{
		W_PANEL,
		CATEGORY<TXT_STATION_COVERAGE_HEADING>,
		Row{
			NCF_EQUAL_SIZE,
			Spacing{14, 0, 14},
			TextButton{W_COVERAGE_OFF, COLOUR_GREY, TXT_SETTING_OFF, TXT_STATION_COVERAGE_TIP_OFF, MinSize{60, 12},
				Fill{1, 0}},
			TextButton{
				W_COVERAGE_ON, COLOUR_GREY, TXT_SETTING_ON, TXT_STATION_COVERAGE_TIP_ON, MinSize{60, 12}, Fill{1, 0}},
		},
		Spacer{MinSize{0, 10}, Fill{1, 0}, Resize{0, 1}},
	},
};

constexpr WindowDesc _build_airport_desc{
	.cls = WCL_BUILD_STATION,
	.parent_cls = WCL_BUILD_TOOLBAR,
	.flags = WDFL_CONSTRUCTION,
	.nwid_parts = _nested_build_airport_widgets,
};

struct AirportPickerWindow : StationPickerWindow {
	explicit AirportPickerWindow(Window *toolbar) : StationPickerWindow(toolbar)
	{
		this->InitNested(_build_airport_desc, TRANSPORT_AIR);
		this->InitCoverageButtons(W_COVERAGE_OFF);
		// The widgets must exist before this call. It greys out what cannot be built and lowers
		// the button of the current choice, which would otherwise look unselected in a new window.
		this->OnInvalidateData(0);
	}

	/** In a new year other types can be built. */
	void OnInvalidateData(int) override
	{
		// NUM_AIRPORTS stands for "none found", as it is one past the last type.
		uint8_t first = NUM_AIRPORTS;
		// The types are visited from the last to the first, so the final assignment to first
		// leaves the lowest available one. The test happens before the decrement, so the loop ends
		// cleanly after type 0 although the counter is unsigned.
		for (uint8_t type = NUM_AIRPORTS; type-- > 0;) {
			const bool available = AirportSpec::Get(type)->IsAvailable();
			this->SetWidgetDisabledState(type, !available);
			if (available) first = type;
		}
		// If types 0 and 1 are gone and 0 was chosen, the choice moves to 2 when that can be
		// built. When nothing is available the old choice stays, because NUM_AIRPORTS would be no
		// valid type.
		const bool is_lost = this->IsWidgetDisabled(_selected_airport_type) && first < NUM_AIRPORTS;
		this->Choose(is_lost ? first : _selected_airport_type);
	}

	void OnPaint() override
	{
		const AirportSpec *spec = AirportSpec::Get(_selected_airport_type);
		const auto radius = static_cast<int>(spec->GetCatchmentRadius());
		// Size and radius are passed on with each paint, so the marked area on the map follows a
		// changed choice.
		MarkStation(spec->size_x, spec->size_y, radius);
		this->DrawWidgets();

		// The texts start below the coverage buttons. The noise line appears only when the game
		// uses noise levels, and it moves the coverage text down by one line.
		int y = this->GetBottomOf(W_COVERAGE_ON) + LINE_GAP;
		if (_settings_game.economy.station_noise_level) {
			const Rect inside = this->GetWidget<NWidgetBase>(W_PANEL)->GetCurrentRect();
			SetDParam(0, spec->noise_level);
			DrawString(inside.left + 2, inside.right - 2, y, TXT_AIRPORT_PICKER_NOISE);
			y += GetCharacterHeight(FS_NORMAL) + LINE_GAP;
		}
		this->DrawCoverage(W_PANEL, y, SCT_ALL, radius);
	}

	void OnClick(Point, int widget, int) override
	{
		// The coverage buttons get the click first. What remains must be a type's number, which
		// also makes the cast to uint8_t lossless.
		if (this->ClickCoverage(widget) || widget < 0 || widget >= NUM_AIRPORTS) return;
		this->Choose(static_cast<uint8_t>(widget));
		this->AfterChoice();
	}

private:
	void Choose(uint8_t type)
	{
		// The old button is raised before the variable is overwritten, since its number is known
		// only from there. Choosing the same type again simply lowers it once more.
		this->SetWidgetLoweredState(_selected_airport_type, false);
		_selected_airport_type = type;
		this->SetWidgetLoweredState(type, true);
	}
};

void ShowAirportPicker(ConstructionToolbar *toolbar) { OpenWindow<AirportPickerWindow>(toolbar); }

/* The toolbar. */

enum AirToolbarWidgets { W_AIRPORT, W_DEMOLISH };

constexpr Widgets _nested_air_toolbar_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{TXT_AIRPORT_TOOLBAR_CAPTION}, StickyBox{}},
	Row{
		ImageButton{W_AIRPORT, SPR_ICON_AIRPORT, TXT_AIRPORT_TOOLBAR_TIP_BUILD, MinSize{42, 22}, Fill{0, 1}},
		Panel{MinSize{4, 22}, Fill{1, 1}},
		ImageButton{W_DEMOLISH, SPR_ICON_DEMOLISH, TXT_COMMON_TIP_DEMOLISH, MinSize{22, 22}, Fill{0, 1}},
	},
};

constexpr WindowDesc _air_toolbar_desc{
	.default_pos = WPOS_ALIGN_TOOLBAR,
	.cls = WCL_BUILD_TOOLBAR,
	.flags = WDFL_CONSTRUCTION,
	.nwid_parts = _nested_air_toolbar_widgets,
};

void PlaceAirport(TileIndex tile)
{
	const AirportSpec *spec = AirportSpec::Get(_selected_airport_type);
	// Holding Ctrl asks for a station that stands next to another one without being part of it.
	const AirportToBuild airport{.type = _selected_airport_type, .join = {.adjacent = _ctrl_pressed}};
	// The command is handed on together with the area it would cover instead of being sent from
	// here, so that the player can first be asked which station to join.
	ShowSelectStationIfNeeded(
		ForAnyStation(tile, airport, CMD_BUILD_AIRPORT | CMD_MSG(TXT_ERROR_CANT_BUILD_AIRPORT), CcBuildAirport),
		{tile, spec->size_x, spec->size_y});
}

/** By the number of the button. */
constexpr ConstructionButton _buttons[] = {
	{'1', SPR_CURSOR_AIRPORT, HLS_AREA, PlaceAirport, ShowAirportPicker},
	{'2', ANIMCURSOR_DEMOLISH, HLS_AREA, DragFor<PLACE_AREA, DemolishArea>},
};

struct BuildAirToolbarWindow : ConstructionToolbar {
	BuildAirToolbarWindow() : ConstructionToolbar(_buttons)
	{
		this->InitNested(_air_toolbar_desc, TRANSPORT_AIR);
		this->BeginWithoutTool();
	}
};

} // namespace

void CcBuildAirport(const CommandCost &result, const CommandContainer &command)
{
	// After a failure the tool stays in hand, so the player can try another tile at once.
	if (result.Failed()) return;
	SndPlayTileFx(SND_CONSTRUCTION_LAND, command.tile);
	PutAwayAfterUse(PlaceAirport);
}

void ShowBuildAirToolbar()
{
	// Spectators have no valid company and so get no toolbar.
	if (!Company::IsValidID(_local_company)) return;
	// Toolbars for construction share one window class, so an open one is closed before this one
	// takes its place.
	DeleteWindowByClass(WCL_BUILD_TOOLBAR);
	OpenWindow<BuildAirToolbarWindow>();
}
