/** The colours in use, and the steps of those that cycle. */
#include "gfx/palette.h"

#include <algorithm>
#include <span>
#include <utility>

#include "gfx/blitter/factory.h"
#include "gfx/palette_table.h"
#include "settings/game_rules.h"

// Builds the colour table in use and moves its cycling entries through their colours.
// `GfxInitPalettes` copies one of two fixed tables into `_cur_palette` and then calls
// `DoPaletteAnimations`, which rewrites the entries from 217 on according to the counter and marks
// them for the video driver. `_use_palette` steers both of these and the choice of remap tables,
// so `SetPaletteRemap` has to run again after it changes.
PaletteType _use_palette = PAL_AUTODETECT;
std::array<Colour, 256> _cur_palette;
uint8_t _colour_gradient[COLOUR_END][8];
int _pal_first_dirty;
int _pal_count_dirty;
uint32_t _palette_animation_counter;

namespace {

using ColourIndices = std::array<uint8_t, 256>;

/** A table that leaves every index alone but those of a list. */
constexpr ColourIndices MapIndices(std::initializer_list<std::pair<uint8_t, uint8_t>> changes)
{
	ColourIndices map{};
	for (int i = 0; i < 256; i++) map[i] = static_cast<uint8_t>(i);
	for (const auto &[from, to] : changes) map[from] = to;
	return map;
}

/* clang-format off */
constexpr ColourIndices _palmap_d2w = MapIndices({
	{1, 215}, {2, 216}, {3, 136}, {4, 88}, {5, 106}, {6, 32}, {7, 33}, {8, 40}, {9, 245}, {32, 53}, {33, 54},
	{40, 178}, {88, 96}, {106, 53}, {136, 170}, {218, 246}, {219, 247}, {220, 248}, {221, 249}, {222, 250},
	{223, 251}, {224, 252}, {225, 253}, {226, 254}, {245, 217}, {246, 218}, {247, 219}, {248, 220}, {249, 221},
	{250, 222}, {251, 223}, {252, 224}, {253, 225}, {254, 226},
});
// Not an exact inverse of the table above. Entry 6 goes to 32 there and comes back to 6 here, but
// 32 and 106 both go to 53 there, and 53 stays 53 here.
constexpr ColourIndices _palmap_w2d = MapIndices({
	{32, 6}, {33, 7}, {40, 8}, {88, 4}, {106, 5}, {136, 3}, {215, 1}, {216, 2}, {217, 245}, {218, 246},
	{219, 247}, {220, 248}, {221, 249}, {222, 250}, {223, 251}, {224, 252}, {225, 253}, {226, 254}, {227, 229},
	{228, 230}, {229, 231}, {230, 227}, {231, 228}, {232, 235}, {233, 236}, {234, 237}, {235, 238}, {236, 232},
	{237, 233}, {238, 234}, {243, 244}, {244, 243}, {245, 9}, {246, 218}, {247, 219}, {248, 220}, {249, 221},
	{250, 222}, {251, 223}, {252, 224}, {253, 225}, {254, 226},
});
/* clang-format on */

constexpr std::array<Colour, 256> MakePalette(PaletteType type)
{
	std::array<Colour, 256> palette;
	// Entry 0 is left out and keeps what a default `Colour` holds; the others get 0xFF in their
	// top byte.
	for (int i = 1; i < 256; i++) palette[i] = Colour(0xFF000000 | PALETTE_COLOURS[i]);
	if (type == PAL_DOS) return palette;

	/* Windows kept these entries for itself, and some greys moved into others. */
	constexpr Colour RESERVED(0xD4, 0x00, 0xD4);
	for (int i = 1; i <= 9; i++) palette[i] = RESERVED;
	// These lie beyond 217 to 244, the entries that cycle in this arrangement, so the animation
	// leaves them alone.
	for (int i = 246; i <= 254; i++) palette[i] = RESERVED;
	// The places to which `_palmap_d2w` sends entries 3 to 8.
	constexpr std::pair<uint8_t, uint8_t> GREYS[] = {
		{32, 0x64}, {33, 0x74}, {40, 0x84}, {88, 0x40}, {106, 0x50}, {136, 0x30}};
	for (const auto &[index, grey] : GREYS) palette[index] = Colour(grey, grey, grey);
	return palette;
}

// Indexed by `PaletteType`, so the order must follow the enum. PAL_AUTODETECT has no table here.
constexpr std::array<Colour, 256> _palettes[] = {MakePalette(PAL_DOS), MakePalette(PAL_WINDOWS)};

/* The colours that pass through the cycling entries. */

constexpr Colour DARK_WATER[] = {{32, 68, 112}, {36, 72, 116}, {40, 76, 120}, {44, 80, 124}, {48, 84, 128}};
constexpr Colour DARK_WATER_TOYLAND[] = {
	{28, 108, 124}, {32, 112, 128}, {36, 116, 132}, {40, 120, 136}, {44, 124, 140}};
// Four entries show these four colours at once, so exactly one of them is lit at any time.
constexpr Colour LIGHTHOUSE[] = {{240, 208, 0}, {0, 0, 0}, {0, 0, 0}, {0, 0, 0}};
constexpr Colour OIL_REFINERY[] = {
	{252, 60, 0}, {252, 84, 0}, {252, 108, 0}, {252, 124, 0}, {252, 148, 0}, {252, 172, 0}, {252, 196, 0}};
constexpr Colour FIZZY_DRINK[] = {{76, 24, 8}, {108, 44, 24}, {144, 72, 52}, {176, 108, 84}, {212, 148, 128}};
// Eight of the fifteen are the darkest shade. Five entries show them three apart: at phase 0 they
// take colours 0, 3, 6, 9 and 12, which is one highlight, two middle shades and two dark ones.
constexpr Colour GLITTERY_WATER[] = {{216, 244, 252}, {172, 208, 224}, {132, 172, 196}, {100, 132, 168}, {72, 100, 144},
	{72, 100, 144}, {72, 100, 144}, {72, 100, 144}, {72, 100, 144}, {72, 100, 144}, {72, 100, 144}, {72, 100, 144},
	{100, 132, 168}, {132, 172, 196}, {172, 208, 224}};
constexpr Colour GLITTERY_WATER_TOYLAND[] = {{216, 244, 252}, {180, 220, 232}, {148, 200, 216}, {116, 180, 196},
	{92, 164, 184}, {92, 164, 184}, {92, 164, 184}, {92, 164, 184}, {92, 164, 184}, {92, 164, 184}, {92, 164, 184},
	{92, 164, 184}, {116, 180, 196}, {148, 200, 216}, {180, 220, 232}};

/** Where a cycle of `length` colours stands; `speed` rounds of it take 65536 steps of the counter. */
constexpr size_t CyclePhase(uint32_t counter, uint32_t speed, size_t length)
{
	// The low 16 bits are the part of a round that has passed, so overflow of the product does no
	// harm and the result stays below `length`. At speed 320 and length 5, counter 40 gives 12800
	// * 5 >> 16 = 0, and 48 gives 15360 * 5 >> 16 = 1.
	return (counter * speed & 0xFFFF) * length >> 16;
}

/** Writes `count` entries from a cycle, `step` colours apart. */
Colour *WriteCycle(Colour *entry, int count, std::span<const Colour> cycle, size_t phase, size_t step = 1)
{
	// The first colour is read before the modulo, so `phase` must already be below the size of the
	// cycle.
	for (int i = 0; i < count; i++) {
		*entry++ = cycle[phase];
		phase = (phase + step) % cycle.size();
	}
	return entry;
}

/** A lamp that is bright, dark, and faint for a moment before and after. */
Colour BlinkingRed(uint32_t phase)
{
	// In a round of 128 steps it is bright up to 62, faint up to 73, dark up to 116 and faint
	// again up to 127.
	const uint8_t red = phase < 63 ? 255 : phase >= 74 && phase < 117 ? 20 : 128;
	return Colour(red, 0, 0);
}

} // namespace

const uint8_t *_palette_remap = _palmap_w2d.data();
const uint8_t *_palette_reverse_remap = _palmap_d2w.data();
std::array<bool, 64> _palette_remap_grf;

void SetPaletteRemap()
{
	const bool dos = _use_palette == PAL_DOS;
	_palette_remap = (dos ? _palmap_w2d : _palmap_d2w).data();
	_palette_reverse_remap = (dos ? _palmap_d2w : _palmap_w2d).data();
}

void GfxInitPalettes()
{
	// PAL_AUTODETECT falls back to the DOS table, as its own value would index past the end.
	_cur_palette = _palettes[_use_palette == PAL_WINDOWS ? PAL_WINDOWS : PAL_DOS];
	DoPaletteAnimations();
}

void DoPaletteAnimations()
{
	Blitter *blitter = BlitterFactoryBase::CurrentBlitter();
	const bool shown = blitter == nullptr || blitter->UsePaletteAnimation() != PAL_ANIM_NONE;
	// Without palette animation the counter is held at 0: the entries still get colours that suit
	// the climate, but they stand still.
	const uint32_t counter = shown ? _palette_animation_counter : 0;
	const bool toyland = GetClimate() == CLIMATE_TOYLAND;
	const int count = PaletteAnimSize(_use_palette);

	// Kept to find out whether anything moved. From counter 0 to 8, for example, every cycle stays
	// at its phase, and the driver needn't be told.
	const auto before = _cur_palette;
	Colour *entry = &_cur_palette[PALETTE_ANIM_START];

	const std::span<const Colour> dark_water = toyland ? DARK_WATER_TOYLAND : DARK_WATER;
	const std::span<const Colour> glittery_water = toyland ? GLITTERY_WATER_TOYLAND : GLITTERY_WATER;
	const size_t dark_phase = CyclePhase(counter, 320, 5);
	const size_t glitter_phase = CyclePhase(counter, 128, 15);

	entry = WriteCycle(entry, 5, dark_water, dark_phase);
	entry = WriteCycle(entry, 5, glittery_water, glitter_phase, 3);
	// The inverted counter falls as the real one rises, so this cycle and the next run backwards.
	// At counter 0 they stand at their last colours, 4 and 6.
	entry = WriteCycle(entry, 5, FIZZY_DRINK, CyclePhase(~counter, 512, 5));
	entry = WriteCycle(entry, 7, OIL_REFINERY, CyclePhase(~counter, 512, 7));
	// One round takes 256 steps of the counter. Flipping bit 6 puts the second lamp half a round
	// away from the first.
	const uint32_t blink = counter >> 1 & 0x7F;
	*entry++ = BlinkingRed(blink);
	*entry++ = BlinkingRed(blink ^ 0x40);
	entry = WriteCycle(entry, 4, LIGHTHOUSE, CyclePhase(counter, 256, 4));
	// This arrangement holds the water twice, again at 245 to 254. Using the same phases keeps
	// both copies in step, and the total of 28 + 10 entries has to agree with `PaletteAnimSize`.
	if (_use_palette == PAL_DOS) {
		entry = WriteCycle(entry, 5, dark_water, dark_phase);
		WriteCycle(entry, 5, glittery_water, glitter_phase, 3);
	}

	if (shown && _cur_palette != before) {
		_pal_first_dirty = PALETTE_ANIM_START;
		_pal_count_dirty = count;
	}
}
