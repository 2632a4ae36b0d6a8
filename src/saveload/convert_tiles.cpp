/**
 * What the bytes of tiles meant in old savegames.
 */
#include "saveload/convert.h"
#include "station/station_map.h"

/** Each picture of an animation was a look of its own. */
void ConvertAirportTile(TileIndex tile)
{
	struct Animation {
		uint8_t first; ///< look
		uint8_t frames;
	};
	static constexpr Animation ANIMATIONS[] = {
		{31, 12}, {50, 4}, {62, 2}, {66, 12}, {78, 12}, {101, 10}, {111, 8}, {119, 15}, {140, 4}};

	if (!IsAirportTile(tile)) return;
	const uint8_t old = GetStationGfx(tile);
	int dropped = 0; // looks that are frames now
	for (const auto &[first, frames] : ANIMATIONS) {
		if (old < first) return SetStationGfx(tile, old - dropped);
		if (old < first + frames) {
			SetStationAnimationFrame(tile, old - first);
			return SetStationGfx(tile, first - dropped);
		}
		dropped += frames - 1;
	}
}
