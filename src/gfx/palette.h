/**
 * The 256 colours, and those among them that cycle: water, lamps, fire.
 */
#pragma once

#include <array>
#include <cstdint>

#include "gfx/colours_type.h"
#include "gfx/gfx_type.h"

/** The two arrangements of colours that pictures come in. */
enum PaletteType : uint8_t {
	PAL_DOS,
	PAL_WINDOWS,
	PAL_AUTODETECT, ///< that of the base graphics
};

/** Entries from here on may cycle. */
constexpr uint8_t PALETTE_ANIM_START = 217;
/** How many of them do so in each arrangement. */
constexpr int PaletteAnimSize(PaletteType type) { return type == PAL_DOS ? 38 : 28; }

extern PaletteType _use_palette;
extern std::array<Colour, 256> _cur_palette;

/* The entries that have changed since the video driver looked last. */
extern int _pal_first_dirty;
extern int _pal_count_dirty;

/** Goes on by 8 every tick. */
extern uint32_t _palette_animation_counter;

/** The eight shades of each company colour, from dark to light, as the recolour maps hold them. */
extern uint8_t _colour_gradient[COLOUR_END][8];

/**
 * Pictures are loaded with it, and all is drawn anew. So only the colours that cycle are marked as changed: those that
 * were mixed for a view from far away are in no palette.
 */
void GfxInitPalettes();
void DoPaletteAnimations();

/* Pictures in the other arrangement are translated when they are loaded. */

extern const uint8_t *_palette_remap;           ///< from the other arrangement to the one in use
extern const uint8_t *_palette_reverse_remap;   ///< and back
extern std::array<bool, 64> _palette_remap_grf; ///< for each slot: the file is in the other arrangement

/** The entry that shows a colour of the first arrangement. */
inline uint8_t MapDosColour(uint8_t entry) { return _use_palette == PAL_DOS ? entry : _palette_remap[entry]; }
/** Makes the two tables fit `_use_palette`. */
void SetPaletteRemap();
