/**
 * Playing a sound: read it, turn it to where it comes from, and leave the rest to the mixer.
 */
#include <algorithm>

#include "files/slots.h"
#include "grid/landscape.h"
#include "grid/map.h"
#include "settings/misc_settings.h"
#include "sound/mixer.h"
#include "sound/sound_func.h"
#include "sound/sound_pool.h"
#include "window/window.h"

// Brings a sound from its file into a mixer channel. A tile is turned into a rectangle of the
// world's picture, the rectangle into a panning and a volume by the viewport that shows it, and
// StartSound reads the samples and activates the channel. A sound that can't be played, or finds
// no free channel, is dropped without a word.
static constexpr int PANNING_RANGE = 16; ///< from wholly left (-16) to wholly right

static void StartSound(uint16_t sound, int panning, unsigned volume)
{
	if (volume == 0) return;
	const SoundEntry *entry = GetSound(sound);
	if (entry == nullptr || entry->rate == 0 || entry->file_size == 0) return;
	const bool is16bit = entry->bits_per_sample == 16;
	if (!is16bit && entry->bits_per_sample != 8) return;

	FioSeekToFile(entry->file_slot, entry->file_offset);
	if (entry->file_size > FioBytesLeft()) return;
	MixerChannel *mc = MxAllocateChannel();
	if (mc == nullptr) return;

	constexpr size_t SILENT_END = 2; // the mixer looks one sample ahead
	// The added bytes stay zero; there are two because a 16 bit sample needs both.
	std::vector<int8_t> data(entry->file_size + SILENT_END);
	FioReadBlock(data.data(), entry->file_size);
	if (!is16bit) {
		for (size_t i = 0; i < entry->file_size; i++) data[i] = static_cast<int8_t>(data[i] ^ 0x80); // 128 was silence
	}
	MxSetChannelRawSrc(mc, std::move(data), entry->file_size, entry->rate, is16bit);

	const unsigned loudness = volume * entry->volume / 128;
	if (panning <= -PANNING_RANGE) {
		MxSetChannelVolume(mc, loudness * 256, 0);
	} else if (panning >= PANNING_RANGE) {
		MxSetChannelVolume(mc, 0, loudness * 256);
	} else {
		// The shares add up to 32: at panning -8 the left side gets 24, thus loudness * 192, and
		// the right side loudness * 64.
		const auto side = [loudness](unsigned share) { return loudness * 128 * share / PANNING_RANGE; };
		MxSetChannelVolume(mc, side(PANNING_RANGE - panning), side(PANNING_RANGE + panning));
	}
	MxActivateChannel(mc);
}

void SndPlayFx(uint16_t sound) { StartSound(sound, 0, msf.effect_vol); }

void SndPlayScreenCoordFx(uint16_t sound, const Rect &box)
{
	static constexpr unsigned _vol_factor_by_zoom[] = {255, 190, 134, 87}; // of 256

	if (msf.effect_vol == 0) return;
	// The first viewport from the back that overlaps the box decides, so the sound starts once
	// even if several show it.
	for (const Window *w : WindowsFromBack()) {
		const ViewPort *vp = w->viewport.get();
		if (vp == nullptr) continue;
		if (box.left >= vp->virtual_left + vp->virtual_width || box.right <= vp->virtual_left) continue;
		if (box.top >= vp->virtual_top + vp->virtual_height || box.bottom <= vp->virtual_top) continue;

		const int distance = (box.left + box.right) / 2 - vp->virtual_left;
		// In a view 800 wide, a middle at 200 gives 200 * 32 / 800 - 16 = -8. A box that is partly
		// outside may give less than -16 or more than 16, which StartSound takes as wholly one
		// side.
		const int panning = distance * 2 * PANNING_RANGE / std::max(vp->virtual_width, 1) - PANNING_RANGE;
		StartSound(sound, panning, _vol_factor_by_zoom[vp->zoom] * msf.effect_vol / 256);
		return;
	}
}

void SndPlayTileFx(uint16_t sound, TileIndex tile)
{
	/* The last row and column of the map have no ground of their own. */
	const int x = static_cast<int>(std::min(TileX(tile), MapSizeX() - 2) * TILE_SIZE + TILE_SIZE / 2);
	const int y = static_cast<int>(std::min(TileY(tile), MapSizeY() - 2) * TILE_SIZE);
	const int north = y - TILE_SIZE / 2;
	const int south = y + TILE_SIZE * 3 / 2;

	// In row 0 north is negative and off the map, so no slope is looked up there and the height is
	// 0.
	const Point first = RemapCoords(x, north, north < 0 ? 0 : static_cast<int>(GetSlopeZ(x, north)));
	const Point last = RemapCoords(x, south, static_cast<int>(GetSlopeZ(x, south)));
	SndPlayScreenCoordFx(sound, {first.x, first.y, last.x, last.y});
}
