/**
 * Flags of languages in the list of servers, 15 x 10 with their frame.
 *
 * A flag is its stripes and what lies on them.
 */
#include <array>
#include <vector>

#include "catalogue.h"
#include "catalogue/sprites.h"
#include "interface/canvas.h"

namespace art {

namespace {

// The stripes and marks are worked out in this inner area. The frame adds one pixel on each side
// afterwards, which makes 15 x 10. The strings in FLAGS depend on these numbers: a rows string
// needs 8 letters and a columns string needs 13.
constexpr int WIDTH = 13, HEIGHT = 8; ///< without the frame

constexpr uint8_t ColourOf(char c)
{
	switch (c) {
		case 'r': return 163;
		case 'R': return 180; // crimson
		case 'b': return 147;
		case 'B': return 151; // light blue
		case 'g': return 83;
		case 'y': return 67;
		case 'o': return 194;
		case 'k': return 1;
		// White, 'w', has no case of its own and ends here, and so does a letter that is not
		// listed, without any error.
		default: return 15;
	}
}

enum class Kind : uint8_t { BOX, DISC, TRIANGLE, LINE };

/** A box or line from a corner to another, a disc in a box, a triangle at the hoist with its tip at a box's right side.
 */
struct Mark {
	Kind kind;
	char colour;
	// In pixels of the area inside the frame, counted from its top left corner. They are edges and
	// not pixel indices, so 0 to 13 spans the full width, and fractions are allowed.
	double left, top, right, bottom;
};

// One of the two strings must be set. If rows is there, columns is not read; if rows is nullptr,
// columns is indexed without a check.
struct Flag {
	const char *rows;    ///< a colour for every row, or nullptr
	const char *columns; ///< a colour for every column
	// Painted in this order over the stripes, so a later mark covers an earlier one. The Turkish
	// crescent is a white disc partly covered by a red one.
	std::vector<Mark> marks;
};

/** The cross of the north, with a rim of another colour if there is one. */
std::vector<Mark> Cross(char colour, char rim = 0)
{
	// Both bars are 2 pixels thick: the upright from 3 to 5 across, the level one from 3 to 5
	// down.
	if (rim == 0) return {{Kind::BOX, colour, 3, 0, 5, 8}, {Kind::BOX, colour, 0, 3, 13, 5}};
	// Both rim bars come before both coloured ones; otherwise the rim of one bar would cut through
	// the colour of the other. The rim is 4 thick and the colour 2, as in 3 to 7 under 4 to 6,
	// which leaves 1 pixel of rim on each side.
	return {{Kind::BOX, rim, 3, 0, 7, 8}, {Kind::BOX, rim, 0, 2, 13, 6}, {Kind::BOX, colour, 4, 0, 6, 8},
		{Kind::BOX, colour, 0, 3, 13, 5}};
}

constexpr const char *NO_COLUMNS = nullptr;

/** In the order of the languages. */
const std::vector<Flag> FLAGS = {
	{"bbbbbbbb", NO_COLUMNS,
		{{Kind::DISC, 'B', 3, 0, 10, 8}, {Kind::DISC, 'g', 4, 1, 8, 4}, {Kind::DISC, 'g', 6, 4, 9, 7}}}, // a globe
	{"bbbbbbbb", NO_COLUMNS,
		{{Kind::LINE, 'w', 0, 0, 13, 8}, {Kind::LINE, 'w', 13, 0, 0, 8}, {Kind::BOX, 'w', 5, 0, 8, 8},
			{Kind::BOX, 'w', 0, 2, 13, 6}, {Kind::BOX, 'r', 6, 0, 7, 8}, {Kind::BOX, 'r', 0, 3, 13, 5}}}, // English
	{"kkkrrryy", NO_COLUMNS, {}},                                                                         // German
	{nullptr, "bbbbwwwwwrrrr", {}},                                                                       // French
	{"gggggggg", NO_COLUMNS,
		{{Kind::LINE, 'y', 2, 4, 7, 1}, {Kind::DISC, 'y', 2, 1, 11, 7}, {Kind::DISC, 'b', 4, 2, 9, 6}}}, // Brazilian
	{"wwwgggrr", NO_COLUMNS, {}},                                                                        // Bulgarian
	{"rrrrrrrr", NO_COLUMNS,
		{{Kind::DISC, 'y', 1, 1, 5, 5}, {Kind::BOX, 'y', 6, 1, 7, 2}, {Kind::BOX, 'y', 6, 4, 7, 5}}}, // Chinese
	{"wwwwrrrr", NO_COLUMNS, {{Kind::TRIANGLE, 'b', 0, 0, 6, 8}}},                                    // Czech
	{"rrrrrrrr", NO_COLUMNS, Cross('w')},                                                             // Danish
	{"rrrwwwbb", NO_COLUMNS, {}},                                                                     // Dutch
	{"gggggggg", NO_COLUMNS, {{Kind::BOX, 'w', 0, 0, 5, 4}, {Kind::DISC, 'g', 1, 0, 4, 3.5}}},        // Esperanto
	{"wwwwwwww", NO_COLUMNS, Cross('b')},                                                             // Finnish
	{"rrrwwwgg", NO_COLUMNS, {}},                                                                     // Hungarian
	{"bbbbbbbb", NO_COLUMNS, Cross('r', 'w')},                                                        // Icelandic
	{nullptr, "ggggwwwwwrrrr", {}},                                                                   // Italian
	{"wwwwwwww", NO_COLUMNS, {{Kind::DISC, 'R', 4, 1.5, 9, 6.5}}},                                    // Japanese
	{"wwwwwwww", NO_COLUMNS,
		{{Kind::DISC, 'b', 4, 1.5, 9, 6.5}, {Kind::BOX, 'r', 4.8, 2, 8.2, 4}, {Kind::BOX, 'k', 1, 1, 3, 2},
			{Kind::BOX, 'k', 10, 1, 12, 2}, {Kind::BOX, 'k', 1, 6, 3, 7}, {Kind::BOX, 'k', 10, 6, 12, 7}}}, // Korean
	{"yyygggrr", NO_COLUMNS, {}},                                                                      // Lithuanian
	{"rrrrrrrr", NO_COLUMNS, Cross('b', 'w')},                                                         // Norwegian
	{"wwwwrrrr", NO_COLUMNS, {}},                                                                      // Polish
	{nullptr, "gggggrrrrrrrr", {{Kind::DISC, 'y', 3, 2, 7, 6}, {Kind::BOX, 'r', 4.5, 3.5, 5.5, 4.5}}}, // Portuguese
	{nullptr, "bbbbyyyyyrrrr", {}},                                                                    // Romanian
	{"wwwbbbrr", NO_COLUMNS, {}},                                                                      // Russian
	{"wwwbbbrr", NO_COLUMNS,
		{{Kind::BOX, 'w', 2, 1, 7, 6}, {Kind::BOX, 'r', 3, 2, 6, 6}, {Kind::BOX, 'w', 4, 2, 5, 5}}}, // Slovak
	{"wwwbbbrr", NO_COLUMNS,
		{{Kind::BOX, 'r', 2, 1, 6, 5}, {Kind::BOX, 'b', 3, 1, 5, 4}, {Kind::BOX, 'w', 3, 3, 5, 4}}}, // Slovenian
	{"rryyyyrr", NO_COLUMNS, {{Kind::BOX, 'r', 3, 3, 5, 5}}},                                        // Spanish
	{"bbbbbbbb", NO_COLUMNS, Cross('y')},                                                            // Swedish
	{"rrrrrrrr", NO_COLUMNS,
		{{Kind::DISC, 'w', 2, 1, 8, 7}, {Kind::DISC, 'r', 4, 2, 8.5, 6}, {Kind::BOX, 'w', 8, 3, 10, 5}}}, // Turkish
	{"BBBByyyy", NO_COLUMNS, {}},                                                                         // Ukrainian
	{"rrrggbbb", NO_COLUMNS,
		{{Kind::BOX, 'w', 0, 2, 13, 6}, {Kind::BOX, 'g', 0, 3, 13, 5}, {Kind::TRIANGLE, 'y', 0, 0, 6, 8},
			{Kind::TRIANGLE, 'k', 0, 1, 4, 7}}}, // Afrikaans
	{"rrrwwwbb", NO_COLUMNS,
		{{Kind::BOX, 'w', 4, 1, 9, 6}, {Kind::BOX, 'r', 5, 1, 6, 3}, {Kind::BOX, 'r', 7, 1, 8, 3},
			{Kind::BOX, 'r', 4, 3, 5, 5}, {Kind::BOX, 'r', 6, 3, 7, 5}, {Kind::BOX, 'r', 8, 3, 9, 5}}}, // Croatian
	{"yryryryr", NO_COLUMNS, {}},                                                                       // Catalan
	{"bbbkkkww", NO_COLUMNS, {}},                                                                       // Estonian
	{"wwwwwwww", NO_COLUMNS, {{Kind::LINE, 'B', 0, 0, 13, 8}, {Kind::LINE, 'B', 0, 1, 12, 8}}},         // Galician
	{"bwbwbwbw", NO_COLUMNS,
		{{Kind::BOX, 'b', 0, 0, 5, 5}, {Kind::BOX, 'w', 2, 0, 3, 5}, {Kind::BOX, 'w', 0, 2, 5, 3}}}, // Greek
	{"RRRwwRRR", NO_COLUMNS, {}},                                                                    // Latvian
};

void DrawMark(Canvas &canvas, const Mark &mark)
{
	const uint8_t colour = ColourOf(mark.colour);
	// The names are bound by position, so they must follow the order of the fields in Mark. The
	// letter is called name here because colour already holds the palette number.
	const auto &[kind, name, left, top, right, bottom] = mark;
	switch (kind) {
		case Kind::BOX: canvas.Fill(Box(left, top, right, bottom), colour); break;
		case Kind::DISC:
			// The box becomes a centre and two half widths. The Japanese disc, 4, 1.5, 9, 6.5,
			// gets its centre at 6.5, 4, the middle of the flag, and 2.5 both ways. A box that is
			// not square gives an ellipse.
			canvas.Fill(Oval((left + right) / 2, (top + bottom) / 2, (right - left) / 2, (bottom - top) / 2), colour);
			break;
		// The tip is halfway down the right side: the Czech box 0, 0, 6, 8 gives the corners 0, 0
		// and 6, 4 and 0, 8.
		case Kind::TRIANGLE: canvas.Fill({{left, top}, {right, (top + bottom) / 2}, {left, bottom}}, colour); break;
		// Here the corners are just a start and an end, so left may be larger than right. The
		// English flag uses 13, 0 to 0, 8 for its second diagonal.
		case Kind::LINE: canvas.Stroke({{left, top}, {right, bottom}}, 1.2, colour); break;
	}
}

// Reads FLAGS, which is built at run time and so has to stay defined above this object.
const Group flags("flags", [](Sheet &sheet) {
	int number = SPR_FLAGS;
	for (const Flag &flag : FLAGS) {
		Canvas canvas(WIDTH, HEIGHT);
		for (int row = 0; row < HEIGHT; row++) {
			for (int column = 0; column < WIDTH; column++) {
				// Sets every pixel, so the marks always lie on a full ground. With "kkkrrryy" the
				// rows 0 to 2 are black, 3 to 5 red, 6 and 7 yellow; with "bbbbwwwwwrrrr" the
				// letter is picked by column, for upright stripes of 4, 5 and 4.
				canvas.picture.Set(column, row, ColourOf(flag.rows != nullptr ? flag.rows[row] : flag.columns[column]));
			}
		}
		for (const Mark &mark : flag.marks) DrawMark(canvas, mark);
		Picture framed(WIDTH + 2, HEIGHT + 2, 0, 0, 1);
		// The offset of 1, 1 centres the flag in the larger picture and leaves a border of one
		// pixel all round.
		framed.Put(canvas.picture, 1, 1);
		// The number goes up once for each flag, so the sprites follow one another without gaps.
		sheet.Put(SetFile::EXTRA, number++, framed);
	}
});

} // namespace

} // namespace art
