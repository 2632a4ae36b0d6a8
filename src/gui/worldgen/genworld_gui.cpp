/**
 * The window that asks what the next world shall be like, with a heightmap or without one.
 */
#include "gui/worldgen/genworld_gui.h"

#include <algorithm>

#include "base/date_func.h"
#include "base/random_func.h"
#include "catalogue/texts/difficulty.h"
#include "catalogue/texts/editor.h"
#include "catalogue/texts/setting.h"
#include "gfx/gfx_func.h"
#include "grid/direction_type.h"
#include "grid/tile_type.h"
#include "gui/console/setting_console.h"
#include "gui/worldgen/replace_scenario.h"
#include "gui/worldgen/world_choices.inc"
#include "settings/game_mode.h"
#include "text/strings_func.h"
#include "window/draw.h"
#include "window/querystring.h"
#include "window/window_func.h"
#include "worldgen/genworld.h"
#include "worldgen/heightmap.h"

namespace {

constexpr SteppedNumber _start_year = MakeStartYear(GLW_YEAR);
// The two functions go to the setting at each call, so this object keeps no height of its own, and
// the arrows, the typed question and the painted number can't drift apart.
constexpr SteppedNumber _snow_line = {GLW_SNOW, 2, 13, GameCreationSettings().snow_line_height,
	TXT_GENWORLD_QUERY_SNOW_LINE_CAPTION, 3, []() -> int { return Creation().snow_line_height; },
	[](int value) { Creation().snow_line_height = static_cast<uint8_t>(value); }};

DifficultySettings &Difficulty() { return _settings_newgame.difficulty; }

/* Choices from lists: each text stands for the value of its position. */

constexpr StringID _num_towns[] = {TXT_DIFFICULTY_NUMBER_VERY_LOW, TXT_DIFFICULTY_NUMBER_LOW,
	TXT_DIFFICULTY_NUMBER_NORMAL, TXT_DIFFICULTY_NUMBER_HIGH, TXT_DIFFICULTY_NUMBER_CUSTOM};
// Must stay the position of the custom text in _num_towns: choosing that entry opens the question
// for a number, and showing it swaps in the text that holds the number.
constexpr int CUSTOM_TOWN_COUNT = 4;
// Unlike the towns, this list begins with none, so the same text has another value: very low is 1
// here and 0 in _num_towns.
constexpr StringID _num_inds[] = {TXT_DIFFICULTY_INDUSTRIES_NONE, TXT_DIFFICULTY_NUMBER_VERY_LOW,
	TXT_DIFFICULTY_NUMBER_LOW, TXT_DIFFICULTY_NUMBER_NORMAL, TXT_DIFFICULTY_NUMBER_HIGH};
constexpr StringID _tree_placer[] = {
	TXT_SETTING_TREE_PLACER_NONE, TXT_SETTING_TREE_PLACER_ORIGINAL, TXT_SETTING_TREE_PLACER_IMPROVED};
constexpr StringID _landscape[] = {TXT_SETTING_LAND_GENERATOR_ORIGINAL, TXT_SETTING_LAND_GENERATOR_NOISE};
constexpr StringID _rotation[] = {
	TXT_SETTING_HEIGHTMAP_ROTATION_COUNTER_CLOCKWISE, TXT_SETTING_HEIGHTMAP_ROTATION_CLOCKWISE};
constexpr StringID _elevations[] = {TXT_DIFFICULTY_TERRAIN_VERY_FLAT, TXT_DIFFICULTY_TERRAIN_FLAT,
	TXT_DIFFICULTY_TERRAIN_HILLY, TXT_DIFFICULTY_TERRAIN_MOUNTAINOUS};
constexpr StringID _sea_lakes[] = {
	TXT_DIFFICULTY_SEA_VERY_LOW, TXT_DIFFICULTY_AMOUNT_LOW, TXT_DIFFICULTY_AMOUNT_MEDIUM, TXT_DIFFICULTY_AMOUNT_HIGH};
constexpr StringID _smoothness[] = {TXT_SETTING_ROUGHNESS_VERY_SMOOTH, TXT_SETTING_ROUGHNESS_SMOOTH,
	TXT_SETTING_ROUGHNESS_ROUGH, TXT_SETTING_ROUGHNESS_VERY_ROUGH};
constexpr StringID _variety[] = {TXT_GENWORLD_VARIETY_NONE, TXT_GENWORLD_VARIETY_VERY_LOW, TXT_GENWORLD_VARIETY_LOW,
	TXT_GENWORLD_VARIETY_MEDIUM, TXT_GENWORLD_VARIETY_HIGH, TXT_GENWORLD_VARIETY_VERY_HIGH};

// One row ties a drop-down to its setting. `value` gives a reference, so the same function serves
// to show, to preselect and to store. Where `setting` is null the choice is written straight
// through that reference; otherwise it goes through ChangeDifficulty.
struct Choice {
	int widget;
	std::span<const StringID> texts;
	uint8_t &(*value)();
	const char *setting = nullptr; ///< part of the difficulty level, which changes with it
};

constexpr Choice _choices[] = {
	{GLW_TOWNS, _num_towns, []() -> uint8_t & { return Difficulty().number_towns; }, "difficulty.number_towns"},
	{GLW_INDUSTRIES, _num_inds, []() -> uint8_t & { return Difficulty().number_industries; },
		"difficulty.number_industries"},
	{GLW_TERRAIN, _elevations, []() -> uint8_t & { return Difficulty().terrain_type; }, "difficulty.terrain_type"},
	{GLW_SEA, _sea_lakes, []() -> uint8_t & { return Difficulty().quantity_sea_lakes; },
		"difficulty.quantity_sea_lakes"},
	{GLW_TREES, _tree_placer, []() -> uint8_t & { return Creation().tree_placer; }},
	{GLW_LAND_GENERATOR, _landscape, []() -> uint8_t & { return Creation().land_generator; }},
	{GLW_HEIGHTMAP_ROTATION, _rotation, []() -> uint8_t & { return Creation().heightmap_rotation; }},
	{GLW_SMOOTHNESS, _smoothness, []() -> uint8_t & { return Creation().tgen_smoothness; }},
	{GLW_VARIETY, _variety, []() -> uint8_t & { return Creation().variety; }},
};

// Null means that the widget is no such list, and the callers then go on to the edges or to their
// own switch. The order of the rows doesn't matter.
const Choice *FindChoice(int widget)
{
	const auto found = std::ranges::find(_choices, widget, &Choice::widget);
	return found != std::end(_choices) ? found : nullptr;
}

/** Such a setting belongs to new games: the editor, which has one already, would refuse to change it. */
void ChangeDifficulty(const char *setting, int value)
{
	// The pretended mode lasts for this one call only. It has to be put back, because painting and
	// Generate read _game_mode to tell the editor from a new game.
	const GameMode mode = _game_mode;
	_game_mode = GM_MENU;
	IConsoleSetSetting(setting, value);
	_game_mode = mode;
}

/* Edges of the map. */

struct Edge {
	int widget;
	uint8_t bit; ///< set: sea; clear: whatever the land is like
};
constexpr Edge _edges[] = {
	{GLW_BORDER_NE, 1 << DIAGDIR_NE},
	{GLW_BORDER_SE, 1 << DIAGDIR_SE},
	{GLW_BORDER_SW, 1 << DIAGDIR_SW},
	{GLW_BORDER_NW, 1 << DIAGDIR_NW},
};
// Picked by position in SetStringParameters: 0 when the borders are random, 1 for an edge whose
// bit is set, 2 for one whose bit is clear.
constexpr StringID _border_texts[] = {
	TXT_GENWORLD_BORDER_RANDOM, TXT_GENWORLD_BORDER_WATER, TXT_GENWORLD_BORDER_FREE_FORM};

// Random borders are a value of the same byte that holds the bits of the edges, so a choice by
// hand and the random one can't be remembered side by side.
bool AreBordersRandom() { return Creation().water_borders == RANDOM_BORDERS; }

const Edge *FindEdge(int widget)
{
	const auto found = std::ranges::find(_edges, widget, &Edge::widget);
	return found != std::end(_edges) ? found : nullptr;
}

constexpr int SEED_SIZE = 11; ///< ten digits and their end
constexpr int SEED_WIDTH = 120;

constexpr int MAX_CUSTOM_TOWNS = 5000;

/** Whether land made from that many pixels to that many tiles is unlike the picture. */
bool DiffersALot(unsigned pixels, uint8_t side)
{
	// The side is a power of two: 8 means 256 tiles. Then 128 to 513 pixels are near enough, while
	// 127 (254 < 256) and 514 (256 < 257) differ a lot. The halving rounds down, which is why 513
	// still passes.
	const unsigned tiles = 1u << side;
	return 2 * pixels < tiles || tiles < pixels / 2;
}

struct GenerateLandscapeWindow : QueryStringBaseWindow {
	GenerateLandscapeWindow(
		const WindowDesc &desc, GenenerateLandscapeWindowMode mode, FileToLoad heightmap = {}, Dimension size = {})
		: QueryStringBaseWindow(SEED_SIZE), mode(mode), heightmap(std::move(heightmap)), heightmap_size(size)
	{
		// The field starts with the seed in the settings, so that has to be drawn before the
		// window is made; ForgetLastWorld does it.
		InitializeTextBuffer(&this->text_buffer, std::to_string(Creation().generation_seed), SEED_SIZE, SEED_WIDTH);
		this->filter = CS_NUMERAL;
		this->InitNested(desc, mode);
		LowerChosenClimate(this);
		this->SetFocusedWidget(GLW_SEED);
	}

	void SetStringParameters(int widget) const override
	{
		if (const Choice *choice = FindChoice(widget)) {
			// A stored value beyond the list shows the last text instead of reading past the end:
			// 7 towns levels would become min(7, 4) = 4, the custom one.
			const size_t value = std::min<size_t>(choice->value(), choice->texts.size() - 1);
			StringID shown = choice->texts[value];
			if (widget == GLW_TOWNS && value == CUSTOM_TOWN_COUNT) shown = TXT_GENWORLD_CUSTOM_TOWNS;
			// This comes after the custom text and so wins over it: in the editor neither towns
			// nor industries show a level.
			const bool is_editors = _game_mode == GM_EDITOR && (widget == GLW_TOWNS || widget == GLW_INDUSTRIES);
			if (is_editors) shown = TXT_GENWORLD_OFF_IN_EDITOR;
			SetDParam(0, shown);
			// The custom text is itself a parameter here, so its number follows as the second one.
			// UpdateWidgetSize measures that text directly and therefore puts the number first.
			SetDParam(1, Creation().custom_town_number);
			return;
		}
		if (const Edge *edge = FindEdge(widget)) {
			const int land = (Creation().water_borders & edge->bit) != 0 ? 1 : 2;
			SetDParam(0, _border_texts[AreBordersRandom() ? 0 : land]);
			return;
		}

		switch (widget) {
			case GLW_MAPSIZE_X: SetMapSideParam(Creation().map_x); break;
			case GLW_MAPSIZE_Y: SetMapSideParam(Creation().map_y); break;
			case GLW_YEAR: SetDParam(0, ConvertYMDToDate(Creation().starting_year, 0, 1)); break;
			case GLW_SNOW: SetDParam(0, Creation().snow_line_height); break;
			case GLW_BORDERS:
				SetDParam(0, AreBordersRandom() ? TXT_GENWORLD_BORDERS_RANDOM : TXT_GENWORLD_BORDERS_MANUAL);
				break;
			case GLW_HEIGHTMAP_SIZE: {
				// Turned like the map, so that the numbers shown are those which Generate compares
				// with its sides.
				const Dimension size = this->GetTurnedHeightmap();
				SetDParam(0, size.width);
				SetDParam(1, size.height);
				break;
			}
			default: break;
		}
	}

	/** There is room for whatever may be chosen. */
	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *) override
	{
		if (const Choice *choice = FindChoice(widget)) {
			MakeRoomFor(size, padding, choice->texts);
			// The largest number that may be typed stands in for the current one, so the button
			// needn't grow after an answer.
			SetDParam(0, MAX_CUSTOM_TOWNS);
			if (widget == GLW_TOWNS) MakeRoomFor(size, padding, TXT_GENWORLD_CUSTOM_TOWNS);
			return;
		}
		if (FindEdge(widget) != nullptr) {
			MakeRoomFor(size, padding, _border_texts);
			return;
		}

		switch (widget) {
			case GLW_MAPSIZE_X:
			case GLW_MAPSIZE_Y:
				SetMapSideParam(LARGEST_MAP_SIDE);
				MakeRoomFor(size, padding, TXT_COMMON_PLAIN_NUMBER);
				break;
			case GLW_YEAR:
				SetDParam(0, ConvertYMDToDate(MAX_YEAR, 0, 1));
				MakeRoomFor(size, padding, TXT_GENWORLD_DATE);
				break;
			case GLW_SNOW:
				SetDParam(0, MAX_TILE_HEIGHT);
				MakeRoomFor(size, padding, TXT_COMMON_NUMBER_BLACK);
				break;
			case GLW_BORDERS:
				MakeRoomFor(size, padding, {{TXT_GENWORLD_BORDERS_RANDOM, TXT_GENWORLD_BORDERS_MANUAL}});
				break;
			default: break;
		}
	}

	void OnPaint() override
	{
		// States are worked out anew from the settings at each paint, before the widgets are
		// drawn. Code that changes a setting therefore needs only SetDirty, and no widget has to
		// be updated by hand.
		this->DisableUselessWidgets();
		LowerChosenClimate(this);
		this->DrawWidgets();
		// Drawn after the widgets, since it spans several of them and would otherwise be painted
		// over.
		if (this->mode == GLWM_HEIGHTMAP) this->DrawHeightmapTitle();
	}

	void OnClick(Point, int widget, int) override
	{
		// A click on an arrow is used up here. What is left is tried as a list, then as an edge,
		// and only then by number in the switch.
		if (_start_year.ClickArrow(this, widget) || _snow_line.ClickArrow(this, widget)) return;
		if (const Choice *choice = FindChoice(widget)) {
			ShowDropDownMenu(this, choice->texts, choice->value(), widget);
			return;
		}
		if (const Edge *edge = FindEdge(widget)) {
			// Flips this edge alone between sea and free form; the bits of the other three stay.
			Creation().water_borders ^= edge->bit;
			this->SetDirty();
			return;
		}

		switch (widget) {
			case GLW_TEMPERATE:
			case GLW_ARCTIC:
			case GLW_TROPICAL:
			case GLW_TOYLAND: ChooseClimate(widget); break;
			case GLW_MAPSIZE_X: ShowDropDownList(this, BuildMapsizeDropDown(), Creation().map_x, widget); break;
			case GLW_MAPSIZE_Y: ShowDropDownList(this, BuildMapsizeDropDown(), Creation().map_y, widget); break;
			case GLW_RANDOM_SEED:
				// Setting and text get the same number in one go. The buffer's size must be
				// brought up to date after its text is replaced from outside.
				this->text_buffer.text = std::to_string(Creation().generation_seed = InteractiveRandom());
				UpdateTextBufferSize(&this->text_buffer);
				SetTextDirty(this, GLW_SEED);
				break;
			case GLW_GENERATE: this->Generate(); break;
			case GLW_YEAR:
				// Every question of this window is answered in OnQueryTextFinished, which knows
				// only by this field whose number it gets. So it is set before the question opens.
				this->asked_widget = widget;
				_start_year.AskFor(this, QUERY_SHOW_DEFAULT);
				break;
			case GLW_SNOW:
				this->asked_widget = widget;
				_snow_line.AskFor(this, QUERY_SHOW_DEFAULT);
				break;
			case GLW_BORDERS:
				// Going back to choosing by hand starts with no edge at sea, whatever was chosen
				// before the borders became random.
				Creation().water_borders = AreBordersRandom() ? 0 : RANDOM_BORDERS;
				this->SetDirty();
				break;
			default: break;
		}
	}

	void OnTimeout() override
	{
		_start_year.RaiseArrows(this);
		_snow_line.RaiseArrows(this);
	}

	void OnDropdownSelect(int widget, int index) override
	{
		if (widget == GLW_MAPSIZE_X) {
			// The index is the exponent of the side, not its length: DiffersALot takes 1 << 8, or
			// 256 tiles, for an 8.
			Creation().map_x = static_cast<uint8_t>(index);
		} else if (widget == GLW_MAPSIZE_Y) {
			Creation().map_y = static_cast<uint8_t>(index);
		} else if (const Choice *choice = FindChoice(widget)) {
			// The question doesn't hold up the choice: custom is stored below right away. If the
			// player cancels, it stays chosen with the number of towns from before.
			if (widget == GLW_TOWNS && index == CUSTOM_TOWN_COUNT) this->AskForTownCount();
			if (choice->setting != nullptr) {
				ChangeDifficulty(choice->setting, index);
			} else {
				choice->value() = static_cast<uint8_t>(index);
			}
		}
		this->SetDirty();
	}

	/** An empty answer is that of the button for the usual value. */
	void OnQueryTextFinished(const std::optional<std::string> &answer) override
	{
		// No answer at all means that the question was cancelled, and the old number stays. That
		// differs from an empty text, which brings back the default.
		if (!answer.has_value()) return;
		const SteppedNumber &number = *this->GetAskedNumber();
		number.TakeAnswer(answer->empty() ? std::to_string(number.default_value) : *answer);
		this->SetDirty();
	}

	EventState OnKeyPress(char32_t key, uint16_t keycode) override
	{
		// The base class edits the text first; read before that, the seed would lag one key
		// behind.
		const EventState state = this->QueryStringBaseWindow::OnKeyPress(key, keycode);
		this->TakeSeed();
		return state;
	}

	// Text from the on-screen keyboard is reported here and not as a key, so the seed is taken
	// here as well.
	void OnOSKInput(int) override { this->TakeSeed(); }

private:
	// Towns have no arrows in this window; the object serves the question and its answer, so that
	// TakeAnswer works for them as for the year and the snow line. The size of 5 is four digits
	// and their end, enough for 5000.
	static constexpr SteppedNumber CUSTOM_TOWNS = {GLW_TOWNS, 1, MAX_CUSTOM_TOWNS, 1, TXT_GENWORLD_QUERY_TOWNS_CAPTION,
		5, []() -> int { return Creation().custom_town_number; },
		[](int value) { Creation().custom_town_number = static_cast<uint16_t>(value); }};

	/** The picture as it will lie on the map. */
	Dimension GetTurnedHeightmap() const
	{
		// Rotation 0 keeps the sides and the other one swaps them: a picture of 1024 by 512 pixels
		// becomes 512 by 1024.
		const Dimension size = this->heightmap_size;
		return Creation().heightmap_rotation == 0 ? size : Dimension{size.height, size.width};
	}

	/** It lies over more than one widget. */
	void DrawHeightmapTitle() const
	{
		const Rect begin = this->GetWidget<NWidgetBase>(GLW_HEIGHTMAP_TITLE)->GetCurrentRect();
		const Rect end = this->GetWidget<NWidgetBase>(GLW_HEIGHTMAP_TITLE_END)->GetCurrentRect();
		// Taking the outermost sides of both widgets works whichever of them lies further left.
		DrawString(std::min(begin.left, end.left), std::max(begin.right, end.right), begin.top + 1,
			this->heightmap.title, TC_ORANGE);
	}

	void DisableUselessWidgets()
	{
		const bool natural = Creation().land_generator == LG_PERLIN;
		const bool is_arctic = Creation().landscape == GLW_ARCTIC;
		const bool is_editor = _game_mode == GM_EDITOR;

		// With a heightmap the shape of the land comes from the picture, so the widgets for it are
		// left alone.
		if (this->mode != GLWM_HEIGHTMAP) {
			this->SetWidgetsDisabledState(!natural, GLW_SMOOTHNESS, GLW_VARIETY);

			// Edges can be chosen only for land from noise, and only if new games allow free-form
			// edges. The single edges also need the borders not to be random, because flipping a
			// bit would spoil that special value.
			const bool can_choose_borders = natural && _settings_newgame.construction.freeform_edges;
			this->SetWidgetDisabledState(GLW_BORDERS, !can_choose_borders);
			this->SetWidgetLoweredState(GLW_BORDERS, AreBordersRandom());
			for (const Edge &edge : _edges) {
				this->SetWidgetDisabledState(edge.widget, !can_choose_borders || AreBordersRandom());
				this->SetWidgetLoweredState(edge.widget, (Creation().water_borders & edge.bit) != 0);
			}

			/* The hills of given shapes are as many as these climates want. */
			const bool given_by_climate = !natural && (is_arctic || Creation().landscape == GLW_TROPICAL);
			this->SetWidgetsDisabledState(given_by_climate, GLW_TERRAIN, GLW_SEA);
		}

		// The snow line counts in the arctic climate alone, so its arrows go with it; the year has
		// no such condition.
		this->SetWidgetDisabledState(GLW_SNOW, !is_arctic);
		this->SetWidgetsDisabledState(is_editor, GLW_TOWNS, GLW_INDUSTRIES, GLW_TREES);
		_start_year.DisableUselessArrows(this);
		_snow_line.DisableUselessArrows(this, is_arctic);
	}

	void Generate()
	{
		// A query takes a plain function, so this can't capture anything and finds the mode and
		// the heightmap through the window that asked.
		const auto start = [](Window *w, bool confirmed) {
			const auto *asker = static_cast<GenerateLandscapeWindow *>(w);
			// The heightmap is passed as a copy. It has to be, for StartGeneratingLandscape closes
			// the windows, this one included, before it uses the file.
			if (confirmed) StartGeneratingLandscape(asker->mode, asker->heightmap);
		};
		const Dimension size = this->GetTurnedHeightmap();
		if (this->mode == GLWM_HEIGHTMAP &&
			(DiffersALot(size.width, Creation().map_x) || DiffersALot(size.height, Creation().map_y))) {
			// This one question also covers the loss of an unsaved scenario, with a text of its
			// own, so the player isn't asked twice. Where the scale fits, or without a heightmap,
			// AskToReplaceScenario decides whether to ask.
			ShowQuery(TXT_GENWORLD_HEIGHTMAP_SCALE_CAPTION,
				IsScenarioUnsaved() ? TXT_GENWORLD_HEIGHTMAP_SCALE_ABANDON : TXT_GENWORLD_HEIGHTMAP_SCALE_QUESTION,
				this, start);
			return;
		}
		AskToReplaceScenario(TXT_EDITOR_CREATE_CAPTION, this, start);
	}

	void AskForTownCount()
	{
		constexpr int WIDTH = 50;
		this->asked_widget = GLW_TOWNS;
		// Fills the number text, so that the question opens with the current count.
		SetDParam(0, Creation().custom_town_number);
		ShowQueryString(
			TXT_COMMON_PLAIN_NUMBER, CUSTOM_TOWNS.caption, CUSTOM_TOWNS.question_size, WIDTH, this, CS_NUMERAL);
	}

	const SteppedNumber *GetAskedNumber() const
	{
		switch (this->asked_widget) {
			case GLW_YEAR: return &_start_year;
			case GLW_SNOW: return &_snow_line;
			default: return &CUSTOM_TOWNS;
		}
	}

	/** The last number means a random seed, and can't be typed. */
	void TakeSeed()
	{
		// Ten digits can exceed 32 bits: 9999999999 is more than 4294967295. Hence the 64 bits
		// while reading and the limit before the cast, which would otherwise wrap to an unrelated
		// seed.
		const uint64_t typed = ReadDigits(this->text_buffer.text);
		Creation().generation_seed = static_cast<uint32_t>(std::min<uint64_t>(typed, GENERATE_NEW_SEED - 1));
	}

	GenenerateLandscapeWindowMode mode;
	int asked_widget = GLW_YEAR; ///< whose question is open
	FileToLoad heightmap;
	Dimension heightmap_size; ///< in pixels
};

/** The next window asks about another world. */
void ForgetLastWorld()
{
	DeleteWindowByClass(WCL_GENERATE_LANDSCAPE);
	// In the editor the seed stays, so opening the window again offers the same one.
	if (_game_mode != GM_EDITOR) Creation().generation_seed = InteractiveRandom();
}

} // namespace

void ShowGenerateLandscape()
{
	// Must come before the window opens: the constructor copies the seed into its text field, and
	// a later draw would leave that field stale.
	ForgetLastWorld();
	OpenWindow<GenerateLandscapeWindow>(_generate_landscape_desc, GLWM_GENERATE);
}

void ShowHeightmapLoad(const FileToLoad &heightmap)
{
	ForgetLastWorld();
	Dimension size;
	// If the size can't be read no window opens, though the earlier one is closed by now. The
	// sizes are filled only by this call, so they mustn't be used after a failure.
	if (!GetHeightmapDimensions(heightmap, &size.width, &size.height)) return;
	OpenWindow<GenerateLandscapeWindow>(_heightmap_load_desc, GLWM_HEIGHTMAP, heightmap, size);
}
