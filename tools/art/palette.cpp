/*
 * Holds the colour table and answers two kinds of question: which entries make up a ramp or a
 * company's shades, and which entry comes closest to a given colour. ColourMaps are built from
 * these answers: CompanyMap swaps the owner's eight entries, DarkerMap darkens a colour and
 * searches for its nearest entry. Searches compare with PALETTE, the colours at rest, while
 * ShownPalette makes a copy with the cycling entries set for one moment. The tables are filled
 * once at start-up and only read afterwards.
 */
#include "palette.h"

#include <initializer_list>
#include <vector>

namespace art {

namespace {

// One colour per entry as 0xRRGGBB; the position in the list is the entry's number, so lines can't
// be added or moved without changing what pictures show.
constexpr std::array<uint32_t, 256> COLOURS = {
	0x000000,
	0x101010,
	0x202020,
	0x303030,
	0x414041,
	0x525052,
	0x626562,
	0x737573,
	0x838583,
	0x949594,
	0xA8A8A8,
	0xB8B8B8,
	0xC8C8C8,
	0xD8D8D8,
	0xE8E8E8,
	0xFCFCFC,
	0x343C48,
	0x444C5C,
	0x586070,
	0x6C7484,
	0x848C98,
	0x9CA0AC,
	0xB0B8C4,
	0xCCD0DC,
	0x302C04,
	0x403C0C,
	0x504C14,
	0x605C1C,
	0x787840,
	0x949464,
	0xB0B084,
	0xCCCCA8,
	0x482C04,
	0x583C14,
	0x68502C,
	0x7C6848,
	0x98845C,
	0xB8A078,
	0xD4BC94,
	0xF4DCB0,
	0x400004,
	0x580410,
	0x701020,
	0x882034,
	0xA0384C,
	0xBC546C,
	0xCC687C,
	0xDC8490,
	0xEC9CA4,
	0xFCBCC0,
	0xFCD400,
	0xFCE83C,
	0xFCF880,
	0x4C2800,
	0x603C08,
	0x74581C,
	0x887438,
	0x9C8850,
	0xB09C6C,
	0xC4B488,
	0x441800,
	0x602C04,
	0x804408,
	0x9C6010,
	0xB87818,
	0xD49C20,
	0xE8B810,
	0xFCD400,
	0xFCF880,
	0xFCFCC0,
	0x200400,
	0x401408,
	0x541C10,
	0x6C2C1C,
	0x803828,
	0x944838,
	0xA85C4C,
	0xB86C58,
	0xC4806C,
	0xD49480,
	0x083400,
	0x104000,
	0x205004,
	0x306004,
	0x40700C,
	0x548414,
	0x68941C,
	0x80A82C,
	0x1C3418,
	0x2C4420,
	0x3C5830,
	0x50683C,
	0x687C4C,
	0x80945C,
	0x98B06C,
	0xB4CC7C,
	0x103418,
	0x20482C,
	0x386048,
	0x4C7458,
	0x60886C,
	0x78A488,
	0x98C0A8,
	0xB8DCC8,
	0x201800,
	0x381C00,
	0x482800,
	0x58340C,
	0x684018,
	0x7C542C,
	0x8C6C40,
	0xA08058,
	0x4C2810,
	0x603418,
	0x744428,
	0x885438,
	0xA46040,
	0xB87050,
	0xCC8060,
	0xD49470,
	0xE0A880,
	0xECBC94,
	0x501C04,
	0x642814,
	0x783828,
	0x8C4C40,
	0xA06460,
	0xB88888,
	0x242844,
	0x303454,
	0x404064,
	0x505074,
	0x646488,
	0x8484A4,
	0xACACC0,
	0xD4D4E0,
	0x281470,
	0x402C90,
	0x5840AC,
	0x684CC4,
	0x7858E0,
	0x8C68FC,
	0xA088FC,
	0xBCA8FC,
	0x00186C,
	0x002484,
	0x0034A0,
	0x0048B8,
	0x0060D4,
	0x1878DC,
	0x3890E8,
	0x58A8F0,
	0x80C4FC,
	0xBCE0FC,
	0x104060,
	0x18506C,
	0x286078,
	0x347084,
	0x508CA0,
	0x74ACC0,
	0x9CCCDC,
	0xCCF0FC,
	0xAC3434,
	0xD43434,
	0xFC3434,
	0xFC6458,
	0xFC907C,
	0xFCB8A0,
	0xFCD8C8,
	0xFCF4EC,
	0x481470,
	0x5C2C8C,
	0x7044A8,
	0x8C64C4,
	0xA888E0,
	0xCCB4FC,
	0xCCB4FC,
	0xE8D0FC,
	0x3C0000,
	0x5C0000,
	0x800000,
	0xA00000,
	0xC40000,
	0xE00000,
	0xFC0000,
	0xFC5000,
	0xFC6C00,
	0xFC8800,
	0xFCA400,
	0xFCC000,
	0xFCDC00,
	0xFCFC00,
	0xCC8808,
	0xE49004,
	0xFC9C00,
	0xFCB030,
	0xFCC464,
	0xFCD898,
	0x081858,
	0x0C2468,
	0x14347C,
	0x1C448C,
	0x285CA4,
	0x3878BC,
	0x4898D8,
	0x64ACE0,
	0x5C9C34,
	0x6CB040,
	0x7CC84C,
	0x90E05C,
	0xE0F4FC,
	0xCCF0FC,
	0xB4DCEC,
	0x84BCD8,
	0x5898AC,
	0x101010,
	0x202020,
	0x085C68,
	0x106470,
	0x186C78,
	0x207480,
	0x2C7C8C,
	0x5CA4B8,
	0x74B4C4,
	0x94C8D8,
	0xB4DCE8,
	0xD8F4FC,
	0x000000,
	0x000000,
	0x000000,
	0x000000,
	0x000000,
	0xFC3C00,
	0xFC5000,
	0xFC6800,
	0xFC8000,
	0xFC9400,
	0xFCAC00,
	0xFCC400,
	0xFC0000,
	0xFC0000,
	0x000000,
	0x000000,
	0x000000,
	0xFCE400,
	0x949494,
	0x106573,
	0x186D7B,
	0x207583,
	0x297D8B,
	0x5AA5BD,
	0x73B6C5,
	0x94CADE,
	0xB4DEEE,
	0xDEF6FF,
	0xFCFCFC,
};

// 0xFCD400 becomes 252, 212, 0. The top byte is zero, so red needs no mask.
constexpr Rgb FromHex(uint32_t c)
{
	return {static_cast<int>(c >> 16), static_cast<int>(c >> 8 & 0xFF), static_cast<int>(c & 0xFF)};
}

Palette BasePalette()
{
	Palette palette;
	for (int i = 0; i < 256; i++) palette[i] = FromHex(COLOURS[i]);
	return palette;
}

struct Run {
	int first, last;
};

// Joins runs in the order given, both ends included, without sorting: {178, 181} and {162, 169}
// give twelve entries that begin with 178. A ramp goes from dark to light only if its runs are
// listed that way.
std::vector<uint8_t> Entries(std::initializer_list<Run> runs)
{
	std::vector<uint8_t> entries;
	for (const Run &run : runs) {
		for (int i = run.first; i <= run.last; i++) entries.push_back(static_cast<uint8_t>(i));
	}
	return entries;
}

/** In the order of `Ramp`. */
const std::array<std::vector<uint8_t>, static_cast<size_t>(Ramp::END)> RAMPS = {
	Entries({{1, 15}}),                       // grey
	Entries({{16, 23}}),                      // steel
	Entries({{24, 31}}),                      // khaki
	Entries({{32, 39}}),                      // sand
	Entries({{40, 49}}),                      // rose
	Entries({{53, 59}}),                      // oak
	Entries({{60, 69}}),                      // gold
	Entries({{72, 79}}),                      // brick
	Entries({{80, 87}}),                      // grass
	Entries({{88, 95}}),                      // moss
	Entries({{96, 103}}),                     // fir
	Entries({{104, 111}}),                    // wood
	Entries({{112, 121}}),                    // tile
	Entries({{122, 127}}),                    // oldbrick
	Entries({{128, 135}}),                    // slate
	Entries({{136, 143}}),                    // violet
	Entries({{144, 153}}),                    // blue
	Entries({{154, 161}}),                    // sea
	Entries({{178, 181}, {162, 169}}),        // red
	Entries({{170, 175}}),                    // plum
	Entries({{178, 191}}),                    // fire
	Entries({{192, 197}}),                    // amber
	Entries({{198, 205}}),                    // company
	Entries({{83, 84}, {206, 209}}),          // lime
	Entries({{17, 23}, {13, 15}}),            // white
	{4, 5, 18, 7, 20, 9, 58, 59, 31, 39, 69}, // stone
	{134, 214, 160, 212, 161, 210, 15},       // ice
};

/** All entries that mean one colour at all times: neither cycling nor an owner's. */
const std::vector<uint8_t> FIXED_ENTRIES = Entries({{1, 197}, {206, 216}});

// Both tables are indexed by `toyland`: first the usual colours, then those of toyland.
constexpr std::array<Rgb, 5> WATER[2] = {
	{{{32, 68, 112}, {36, 72, 116}, {40, 76, 120}, {44, 80, 124}, {48, 84, 128}}},
	{{{28, 108, 124}, {32, 112, 128}, {36, 116, 132}, {40, 120, 136}, {44, 124, 140}}},
};

/** The first three, the middle eight times, and the first three backwards. */
constexpr std::array<Rgb, 5> GLINTS[2] = {
	{{{216, 244, 252}, {172, 208, 224}, {132, 172, 196}, {100, 132, 168}, {72, 100, 144}}},
	{{{216, 244, 252}, {180, 220, 232}, {148, 200, 216}, {116, 180, 196}, {92, 164, 184}}},
};

// The brightness of a glint at one step of a cycle of 15; `step` must not be negative, or the
// index would be too.
Rgb Glint(bool toyland, int step)
{
	step %= 15;
	// Steps 0 to 3 take colours 0 to 3, steps 4 to 11 stay at colour 4, and steps 12 to 14 return
	// through 3, 2 and 1, so that the next cycle starts at 0 again.
	return GLINTS[toyland][step < 4 ? step : step < 12 ? 4 : 15 - step];
}

} // namespace

// Filled before main starts. Globals in other source files must not read it while they are being
// initialised, because the order between files isn't fixed.
const Palette PALETTE = BasePalette();

// Indexed by `CompanyColour`, so the rows keep the order of that enum. The first row is the
// owner's own entries, which makes CompanyMap(DARK_BLUE) change nothing.
const std::array<std::array<uint8_t, 8>, COMPANY_COLOURS> COMPANY_SHADES = {{
	{198, 199, 200, 201, 202, 203, 204, 205}, // dark blue
	{96, 97, 98, 99, 100, 101, 102, 103},     // pale green
	{42, 43, 44, 45, 46, 47, 48, 49},         // pink
	{62, 63, 64, 65, 66, 67, 68, 69},         // yellow
	{178, 179, 180, 181, 182, 163, 165,
		166}, // red: a pure face hurts the eyes in windows, a dull side looks muddy on trains
	{154, 155, 156, 157, 158, 159, 160, 161}, // light blue
	{80, 81, 82, 83, 84, 85, 86, 87},         // green
	{88, 89, 90, 91, 92, 93, 94, 95},         // dark green
	{146, 147, 148, 149, 150, 151, 152, 153}, // blue
	{114, 115, 116, 117, 118, 119, 120, 121}, // cream
	{128, 129, 130, 131, 132, 133, 134, 135}, // mauve
	{136, 137, 138, 139, 140, 141, 142, 143}, // purple
	{62, 63, 192, 193, 194, 195, 196, 197},   // orange
	{104, 105, 106, 107, 108, 109, 110, 111}, // brown
	{4, 5, 6, 7, 8, 9, 10, 11},               // grey
	{8, 9, 10, 11, 12, 13, 14, 15},           // white
}};

// `phase` counts steps of the cycle and must not be negative. Water repeats after 5 phases and
// glints after 15, so the whole palette repeats after 15. Entries 227 to 238 keep their colours
// from PALETTE.
Palette ShownPalette(bool toyland, int phase)
{
	Palette shown = PALETTE;
	for (int k = 0; k < 5; k++) {
		// Both blocks of water get the same colours. At phase 1 entry 217 takes the second colour
		// and entry 221 wraps round to the first.
		shown[217 + k] = shown[245 + k] = WATER[toyland][(phase + k) % 5];
		// Five glints, 3 steps apart, spread evenly over the 15 steps: at phase 0 they stand at
		// steps 0, 3, 6, 9 and 12.
		shown[222 + k] = shown[250 + k] = Glint(toyland, phase + 3 * k);
	}
	shown[239] = {255, 0, 0};
	shown[240] = {128, 0, 0};
	shown[241] = {240, 208, 0};
	for (int k = 242; k < 245; k++) shown[k] = {};
	return shown;
}

// The span points into RAMPS and stays valid while the program runs. `Ramp::END` is no ramp and
// must not be passed.
std::span<const uint8_t> RampColours(Ramp ramp) { return RAMPS[static_cast<size_t>(ramp)]; }

// Starts from the identity, so only entries 198 to 205 change: with PINK, entry 200 becomes 44.
ColourMap CompanyMap(CompanyColour colour)
{
	ColourMap map = IdentityMap();
	for (int k = 0; k < 8; k++) map[FIRST_COMPANY_ENTRY + k] = COMPANY_SHADES[colour][k];
	return map;
}

// Looks through `entries` in order and keeps the least weighted distance. `entries` must not be
// empty, as the first one is the starting answer.
uint8_t NearestColour(Rgb colour, std::span<const uint8_t> entries)
{
	uint8_t best = entries.front();
	int least = INT32_MAX;
	for (uint8_t entry : entries) {
		const Rgb &c = PALETTE[entry];
		const int r = c.r - colour.r, g = c.g - colour.g, b = c.b - colour.b;
		// Differences in green weigh most and in blue least. The sum is at most 650250 for
		// channels from 0 to 255, well within an int.
		const int distance = 3 * r * r + 6 * g * g + b * b;
		// On a tie the earlier entry stays: 0xFCD400 stands at 50 and 67, and a search through all
		// fixed entries gives 50.
		if (distance >= least) continue;
		least = distance;
		best = entry;
	}
	return best;
}

// Entry 0 is not among the fixed entries, so black becomes entry 1 and never turns transparent.
uint8_t NearestColour(Rgb colour) { return NearestColour(colour, FIXED_ENTRIES); }

ColourMap DarkerMap(int part, bool toyland)
{
	const Palette shown = ShownPalette(toyland);
	// Starts as zeros and the loop begins at 1, which keeps entry 0 transparent.
	ColourMap map{};
	for (int i = 1; i < 256; i++) {
		const bool owners = i >= FIRST_COMPANY_ENTRY && i < FIRST_COMPANY_ENTRY + 8;
		// With `part` 128 a channel of 252 becomes 126. The colours come from ShownPalette, so a
		// cycling entry is darkened from its look at phase 0 and ends as an entry that stands
		// still.
		const Rgb dark = {shown[i].r * part / 256, shown[i].g * part / 256, shown[i].b * part / 256};
		// The owner's entries are matched only within their own ramp, so CompanyMap can still
		// recolour a darkened picture.
		map[i] = owners ? NearestColour(dark, RampColours(Ramp::COMPANY)) : NearestColour(dark);
	}
	return map;
}

} // namespace art
