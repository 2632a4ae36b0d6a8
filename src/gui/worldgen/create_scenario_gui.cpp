/** The window that asks for the size of a new map in the editor. */
#include "base/date_func.h"
#include "catalogue/texts/editor.h"
#include "grid/tile_type.h"
#include "gui/worldgen/genworld_gui.h"
#include "gui/worldgen/replace_scenario.h"
#include "gui/worldgen/world_choices.inc"
#include "window/draw.h"
#include "window/window_func.h"

namespace {

// Lets the player choose climate, map size, starting year and flat height for a new scenario, then
// makes flat land or goes on to the window for random land. The choices are kept in Creation(),
// not in the window, which reads them back for each text. Year and height are SteppedNumbers,
// which handle their arrows and the typed answer alike. A typed number takes two events, the click
// that asks and the answer that arrives later, with the window remembering in between which number
// was meant.
constexpr SteppedNumber _scenario_year = MakeStartYear(CSW_YEAR);
// The lambdas read and write Creation() when called, so the constant holds no height itself. The
// setter narrows to a byte, so MAX_TILE_HEIGHT must not exceed 255.
constexpr SteppedNumber _flat_height = {CSW_HEIGHT, 0, MAX_TILE_HEIGHT, 1, TXT_EDITOR_CREATE_QUERY_HEIGHT_CAPTION, 3,
	[]() -> int { return Creation().se_flat_world_height; },
	[](int value) { Creation().se_flat_world_height = static_cast<uint8_t>(value); }};

// Labels and choices stand in separate columns and match only by position: size, date, height in
// both. NCF_EQUAL_SIZE keeps their rows level.
constexpr Widgets _nested_create_scenario_widgets{
	COLOUR_ORANGE,
	Row{COLOUR_BROWN, CloseBox{}, Caption{TXT_EDITOR_CREATE_CAPTION}},
	Panel{
		COLOUR_BROWN,
		Spacer{MinSize{0, 10}},
		ClimateButtons(MinSize{3, 0}, WIDE),
		Row{
			COLOUR_ORANGE,
			Spacing{10, 8, 10},
			Column{
				Spacing{10, 6, 10},
				PushTextButton{COLOUR_GREEN, CSW_FLAT, TXT_EDITOR_CREATE_BUTTON_FLAT, TXT_EDITOR_CREATE_TIP_FLAT,
					MinSize{84, 20}, BOTH_WAYS},
				PushTextButton{COLOUR_GREEN, CSW_RANDOM, TXT_EDITOR_CREATE_BUTTON_RANDOM, TXT_EDITOR_CREATE_TIP_RANDOM,
					MinSize{84, 20}, BOTH_WAYS},
			},
			Column{
				NCF_EQUAL_SIZE,
				Spacing{10, 6, 10},
				PlainText{TXT_GENWORLD_LABEL_MAP_SIZE, BOTH_WAYS},
				PlainText{TXT_GENWORLD_LABEL_START_DATE, BOTH_WAYS},
				PlainText{TXT_EDITOR_CREATE_LABEL_HEIGHT, BOTH_WAYS},
			},
			Column{
				NCF_EQUAL_SIZE,
				Spacing{10, 6, 10},
				MapSizeChoice(CSW_MAPSIZE_X, CSW_MAPSIZE_Y),
				YearChoice(CSW_YEAR),
				NumberBetweenArrows(CSW_HEIGHT, TXT_COMMON_NUMBER_BLACK, TXT_EDITOR_CREATE_TIP_HEIGHT_DOWN,
					TXT_EDITOR_CREATE_TIP_HEIGHT, TXT_EDITOR_CREATE_TIP_HEIGHT_UP),
			},
		},
	},
};

constexpr WindowDesc _create_scenario_desc = MakeDesc(_nested_create_scenario_widgets);

struct CreateScenarioWindow : Window {
	CreateScenarioWindow()
	{
		this->InitNested(_create_scenario_desc, GLWM_SCENARIO);
		// Needs the widgets, so it follows InitNested.
		LowerChosenClimate(this);
	}

	void SetStringParameters(int widget) const override
	{
		switch (widget) {
			case CSW_MAPSIZE_X: SetMapSideParam(Creation().map_x); break;
			case CSW_MAPSIZE_Y: SetMapSideParam(Creation().map_y); break;
			// The text wants a date, so the year is given as its first day: month 0, day 1.
			case CSW_YEAR: SetDParam(0, ConvertYMDToDate(Creation().starting_year, 0, 1)); break;
			case CSW_HEIGHT: SetDParam(0, Creation().se_flat_world_height); break;
			default: break;
		}
	}

	// Measures with the largest values that can appear, so that stepping or typing a number
	// doesn't outgrow its box.
	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *) override
	{
		switch (widget) {
			case CSW_MAPSIZE_X:
			case CSW_MAPSIZE_Y:
				SetMapSideParam(LARGEST_MAP_SIDE);
				MakeRoomFor(size, padding, TXT_COMMON_PLAIN_NUMBER);
				break;
			case CSW_YEAR:
				SetDParam(0, ConvertYMDToDate(MAX_YEAR, 0, 1));
				MakeRoomFor(size, padding, TXT_GENWORLD_DATE);
				break;
			case CSW_HEIGHT:
				SetDParam(0, MAX_TILE_HEIGHT);
				MakeRoomFor(size, padding, TXT_COMMON_NUMBER_BLACK);
				break;
			default: break;
		}
	}

	void OnPaint() override
	{
		_scenario_year.DisableUselessArrows(this);
		_flat_height.DisableUselessArrows(this);
		LowerChosenClimate(this);
		this->DrawWidgets();
	}

	void OnClick(Point, int widget, int) override
	{
		// Arrows are tried first; a click that either number takes for its own goes no further.
		if (_scenario_year.ClickArrow(this, widget) || _flat_height.ClickArrow(this, widget)) return;

		switch (widget) {
			case CSW_TEMPERATE:
			case CSW_ARCTIC:
			case CSW_TROPICAL:
			case CSW_TOYLAND: ChooseClimate(widget); break;
			case CSW_FLAT:
				AskToReplaceScenario(TXT_EDITOR_CREATE_CAPTION, this, [](Window *, bool confirmed) {
					// Nothing is generated unless the player agrees to lose the current scenario.
					if (confirmed) StartGeneratingLandscape(GLWM_SCENARIO);
				});
				break;
			case CSW_RANDOM: ShowGenerateLandscape(); break;
			case CSW_MAPSIZE_X: ShowDropDownList(this, BuildMapsizeDropDown(), Creation().map_x, widget); break;
			case CSW_MAPSIZE_Y: ShowDropDownList(this, BuildMapsizeDropDown(), Creation().map_y, widget); break;
			case CSW_YEAR:
			case CSW_HEIGHT:
				// Noted before asking, as the answer comes without a widget.
				this->asked = widget == CSW_YEAR ? &_scenario_year : &_flat_height;
				this->asked->AskFor(this);
				break;
			default: break;
		}
	}

	void OnTimeout() override
	{
		// The event doesn't tell which arrow was pressed, so both pairs are raised.
		_scenario_year.RaiseArrows(this);
		_flat_height.RaiseArrows(this);
	}

	// Only the two map sides have a dropdown, so whatever isn't X is Y.
	void OnDropdownSelect(int widget, int index) override
	{
		(widget == CSW_MAPSIZE_X ? Creation().map_x : Creation().map_y) = static_cast<uint8_t>(index);
		this->SetDirty();
	}

	void OnQueryTextFinished(const std::optional<std::string> &answer) override
	{
		// No value means the question was cancelled; that and an empty answer leave the number as
		// it was.
		if (!answer.has_value() || answer->empty()) return;
		this->asked->TakeAnswer(*answer);
		this->SetDirty();
	}

private:
	// Starts with a valid target, so it is never null.
	const SteppedNumber *asked = &_scenario_year; ///< what the open question is for
};

} // namespace

void ShowCreateScenario()
{
	// Clears away open windows of this class first, so that the new one doesn't stand beside an
	// older form.
	DeleteWindowByClass(WCL_GENERATE_LANDSCAPE);
	OpenWindow<CreateScenarioWindow>();
}
