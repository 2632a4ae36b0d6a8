/** The two forms of world generation: for land of its own, and for that of a heightmap. */
#include "gui/worldgen/world_choices.inc"

namespace {

// Lays out two forms as compile-time widget trees and wraps each in a window description. Pieces
// that both forms have, such as the title bar, the seed box and the snow line, are defined once
// and placed in each tree. Widgets for the same choice carry the same GLW_ number in both, so one
// set of event code can serve either form. Labels and their controls sit in neighbouring columns
// and belong together only by their position, so a line added to one column needs its partner at
// the same place in the other.
constexpr auto SNOW_LINE_CHOICE = NumberBetweenArrows(GLW_SNOW, TXT_COMMON_NUMBER_BLACK,
	TXT_GENWORLD_TIP_SNOW_LINE_DOWN, TXT_GENWORLD_TIP_SNOW_LINE, TXT_GENWORLD_TIP_SNOW_LINE_UP);

// One constant for both trees, so prompt, tip and the number GLW_SEED can't drift apart between
// them.
constexpr EditBox SEED_BOX{COLOUR_WHITE, GLW_SEED, TXT_GENWORLD_SEED_PROMPT, TXT_GENWORLD_TIP_SEED, WIDE};

// Brings its own brown, as the trees it is put into start with orange for what follows.
constexpr auto TITLE_BAR = Row{COLOUR_BROWN, CloseBox{}, Caption{TXT_GENWORLD_CAPTION}};

// The left half pairs nine labels with nine controls, the right half four with four;
// NCF_EQUAL_SIZE and the same LINES keep each pair level. The empty Spacer above the generate
// button takes up spare height, which pushes that button to the bottom. In the border block the
// buttons lie as the edges do on the map: north-west and north-east in the first row, south-west
// and south-east in the second, each beside its label.
constexpr Widgets _nested_generate_landscape_widgets{
	COLOUR_ORANGE,
	TITLE_BAR,
	Panel{
		COLOUR_BROWN,
		Spacer{MinSize{0, 10}},
		ClimateButtons(WIDE),
		Spacer{MinSize{0, 11}},
		Row{
			COLOUR_ORANGE,
			Spacing{10, 10, 10},
			Row{
				Spacing{0, 5, 0},
				Column{
					NCF_EQUAL_SIZE,
					LINES,
					PlainText{TXT_GENWORLD_LABEL_MAP_SIZE, BOTH_WAYS},
					PlainText{TXT_GENWORLD_LABEL_LAND_GENERATOR, BOTH_WAYS},
					PlainText{TXT_GENWORLD_LABEL_TOWNS, BOTH_WAYS},
					PlainText{TXT_GENWORLD_LABEL_TERRAIN, BOTH_WAYS},
					PlainText{TXT_GENWORLD_LABEL_SEED, BOTH_WAYS},
					PlainText{TXT_GENWORLD_LABEL_SEA_LEVEL, BOTH_WAYS},
					PlainText{TXT_GENWORLD_LABEL_TREES, BOTH_WAYS},
					PlainText{TXT_GENWORLD_LABEL_VARIETY, BOTH_WAYS},
					PlainText{TXT_GENWORLD_LABEL_BORDERS, BOTH_WAYS},
				},
				Column{
					NCF_EQUAL_SIZE,
					LINES,
					MapSizeChoice(GLW_MAPSIZE_X, GLW_MAPSIZE_Y),
					Dropdown{GLW_LAND_GENERATOR, TXT_COMMON_ANY_TEXT, WIDE},
					Dropdown{GLW_TOWNS, TXT_COMMON_ANY_TEXT, WIDE},
					Dropdown{GLW_TERRAIN, TXT_COMMON_ANY_TEXT, WIDE},
					SEED_BOX,
					Dropdown{GLW_SEA, TXT_COMMON_ANY_TEXT, WIDE},
					Dropdown{GLW_TREES, TXT_COMMON_ANY_TEXT, WIDE},
					Dropdown{GLW_VARIETY, TXT_COMMON_ANY_TEXT, WIDE},
					TextButton{GLW_BORDERS, TXT_COMMON_ANY_TEXT, WIDE},
				},
			},
			Column{
				LINES,
				Row{
					Spacing{0, 5, 0},
					Column{
						NCF_EQUAL_SIZE,
						LINES,
						PlainText{TXT_GENWORLD_LABEL_START_DATE, BOTH_WAYS},
						PlainText{TXT_GENWORLD_LABEL_SNOW_LINE, BOTH_WAYS},
						PlainText{TXT_GENWORLD_LABEL_INDUSTRIES, BOTH_WAYS},
						PlainText{TXT_GENWORLD_LABEL_SMOOTHNESS, BOTH_WAYS},
					},
					Column{
						NCF_EQUAL_SIZE,
						LINES,
						YearChoice(GLW_YEAR),
						SNOW_LINE_CHOICE,
						Dropdown{GLW_INDUSTRIES, TXT_COMMON_ANY_TEXT, WIDE},
						Dropdown{GLW_SMOOTHNESS, TXT_COMMON_ANY_TEXT, WIDE},
					},
				},
				PushTextButton{GLW_RANDOM_SEED, TXT_GENWORLD_BUTTON_RANDOM_SEED, TXT_GENWORLD_TIP_RANDOM_SEED, WIDE},
				Spacer{BOTH_WAYS},
				PushTextButton{COLOUR_GREEN, GLW_GENERATE, TXT_GENWORLD_BUTTON_GENERATE, MinSize{84, 30}, WIDE},
			},
		},
		Spacer{MinSize{0, 4}},
		Row{
			COLOUR_ORANGE,
			BESIDE_BORDER,
			Column{
				NCF_EQUAL_SIZE,
				LINES,
				PlainText{TXT_GENWORLD_EDGE_NORTH_WEST, Fill{0, 1}},
				PlainText{TXT_GENWORLD_EDGE_SOUTH_WEST, Fill{0, 1}},
			},
			Column{
				NCF_EQUAL_SIZE,
				LINES,
				Row{
					NCF_EQUAL_SIZE,
					TextButton{GLW_BORDER_NW, TXT_COMMON_ANY_TEXT, WIDE},
					TextButton{GLW_BORDER_NE, TXT_COMMON_ANY_TEXT, WIDE},
				},
				Row{
					NCF_EQUAL_SIZE,
					TextButton{GLW_BORDER_SW, TXT_COMMON_ANY_TEXT, WIDE},
					TextButton{GLW_BORDER_SE, TXT_COMMON_ANY_TEXT, WIDE},
				},
			},
			Column{
				NCF_EQUAL_SIZE,
				LINES,
				PlainText{TXT_GENWORLD_EDGE_NORTH_EAST, Fill{0, 1}},
				PlainText{TXT_GENWORLD_EDGE_SOUTH_EAST, Fill{0, 1}},
			},
		},
		Spacer{MinSize{0, 9}, BOTH_WAYS},
	},
};

// Pairs seven labels with seven controls on the left and four with four on the right.
// GLW_HEIGHTMAP_TITLE_END appears twice, once in each right-hand column, to fill the first line
// there; without both, the heightmap's size would move up beside the name. Land generator,
// terrain, sea level, variety, smoothness and borders have no widgets here, so code that looks up
// those numbers has to know which form is open. The generate button itself grows to take the spare
// height, where the other form uses a Spacer.
constexpr Widgets _nested_heightmap_load_widgets{
	COLOUR_ORANGE,
	TITLE_BAR,
	Panel{
		COLOUR_BROWN,
		Spacer{MinSize{0, 10}},
		ClimateButtons(WIDE),
		Spacer{MinSize{0, 11}, Fill{0, 1}},
		Row{
			COLOUR_ORANGE,
			BESIDE_BORDER,
			Column{
				NCF_EQUAL_SIZE,
				LINES,
				PlainText{TXT_GENWORLD_HEIGHTMAP_NAME, BOTH_WAYS},
				PlainText{TXT_GENWORLD_LABEL_MAP_SIZE, BOTH_WAYS},
				PlainText{TXT_GENWORLD_LABEL_TOWNS, BOTH_WAYS},
				PlainText{TXT_GENWORLD_LABEL_INDUSTRIES, BOTH_WAYS},
				PlainText{TXT_GENWORLD_LABEL_SEED, BOTH_WAYS},
				PlainText{TXT_GENWORLD_LABEL_TREES, BOTH_WAYS},
				PlainText{TXT_GENWORLD_HEIGHTMAP_ROTATION, BOTH_WAYS},
			},
			Column{
				NCF_EQUAL_SIZE,
				LINES,
				Empty{GLW_HEIGHTMAP_TITLE, BOTH_WAYS},
				MapSizeChoice(GLW_MAPSIZE_X, GLW_MAPSIZE_Y),
				Dropdown{GLW_TOWNS, TXT_COMMON_ANY_TEXT, WIDE},
				Dropdown{GLW_INDUSTRIES, TXT_COMMON_ANY_TEXT, WIDE},
				SEED_BOX,
				Dropdown{GLW_TREES, TXT_COMMON_ANY_TEXT, WIDE},
				Dropdown{GLW_HEIGHTMAP_ROTATION, TXT_COMMON_ANY_TEXT, WIDE},
			},
			Column{
				LINES,
				Row{
					Spacing{5, 5, 0},
					Column{
						NCF_EQUAL_SIZE,
						LINES,
						Empty{GLW_HEIGHTMAP_TITLE_END, LINE, WIDE},
						PlainText{TXT_GENWORLD_HEIGHTMAP_SIZE_LABEL, LINE, WIDE},
						PlainText{TXT_GENWORLD_LABEL_START_DATE, LINE, WIDE},
						PlainText{TXT_GENWORLD_LABEL_SNOW_LINE, LINE, WIDE},
					},
					Column{
						NCF_EQUAL_SIZE,
						LINES,
						Empty{GLW_HEIGHTMAP_TITLE_END, LINE, WIDE},
						Label{GLW_HEIGHTMAP_SIZE, TXT_GENWORLD_HEIGHTMAP_SIZE, LINE, WIDE},
						YearChoice(GLW_YEAR),
						SNOW_LINE_CHOICE,
					},
				},
				PushTextButton{GLW_RANDOM_SEED, TXT_GENWORLD_BUTTON_RANDOM_SEED, TXT_GENWORLD_TIP_RANDOM_SEED, WIDE},
				PushTextButton{COLOUR_GREEN, GLW_GENERATE, TXT_GENWORLD_BUTTON_GENERATE, BOTH_WAYS},
			},
		},
		Spacer{MinSize{0, 9}, BOTH_WAYS},
	},
};

} // namespace

// Stands outside the unnamed namespace so that other sources can use it. A const at this level
// stays private to its source unless it was declared extern before, so that declaration has to
// remain visible here. With constinit, a description that needed code at startup would fail to
// compile.
constinit const WindowDesc _generate_landscape_desc = MakeDesc(_nested_generate_landscape_widgets);
constinit const WindowDesc _heightmap_load_desc = MakeDesc(_nested_heightmap_load_widgets);
