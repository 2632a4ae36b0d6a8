/**
 * A player for measuring frames, preloaded into the real program: it takes the place of SDL's clock and keys.
 *
 * The clock goes on by a frame each time the main loop looks at it, so frames follow each other without waiting and
 * every run plays the same. After each frame that counts it asks for its parent process, which nobody else does; the
 * instruction counter takes that for its mark.
 */
#include <algorithm>
#include <cstdlib>
#include <string_view>

#include <SDL.h>
#include <unistd.h>

#include "gfx/gfx_func.h"
#include "grid/map.h"
#include "gui/main/main_gui.h"
#include "settings/switch_mode.h"
#include "town/town.h"
#include "video/frame.h"
#include "viewport/viewport_func.h"
#include "window/window.h"

namespace {

constexpr int WARM_UP = 256; ///< frames that load pictures and texts; several turns of scrolling
constexpr int TURN = 32;     ///< frames of scrolling to the right, then to the left

Uint8 _keys[SDLK_LAST];

TileIndex LargestTown()
{
	const Town *largest = nullptr;
	for (const Town *town : Town::Iterate())
		if (largest == nullptr || town->population > largest->population) largest = town;
	return largest->centre_tile;
}

/** Where no town is near. */
TileIndex QuietPlace()
{
	constexpr unsigned STEP = 16;
	TileIndex best = 0;
	unsigned best_distance = 0;
	for (unsigned y = STEP; y < MapSizeY(); y += STEP) {
		for (unsigned x = STEP; x < MapSizeX(); x += STEP) {
			unsigned distance = DistanceFromEdge(TileXY(x, y));
			for (const Town *town : Town::Iterate())
				distance = std::min(distance, DistanceManhattan(TileXY(x, y), town->centre_tile));
			if (distance <= best_distance) continue;
			best = TileXY(x, y);
			best_distance = distance;
		}
	}
	return best;
}

/** Moves and draws what the scene asks for in the frame to come. */
void Play(std::string_view scene, int frame)
{
	if (frame == 1 && scene == "quiet") ScrollMainWindowToTile(QuietPlace(), true);
	const bool draws_all = scene == "anew" || scene == "afar";
	if (frame == 1 && (scene == "town" || draws_all)) ScrollMainWindowToTile(LargestTown(), true);
	if (scene == "afar") DoZoomInOutWindow(ZOOM_OUT, FindWindowById(WCL_MAIN_WINDOW, 0)); // until it is farthest away
	if (draws_all) MarkWholeScreenDirty();
	if (scene == "autosave" && frame == WARM_UP) _do_autosave = true;
	if (scene == "town") {
		const bool to_the_right = (frame + TURN / 2) / TURN % 2 == 0;
		_keys[SDLK_SPACE] = 1;
		_keys[SDLK_RIGHT] = to_the_right;
		_keys[SDLK_LEFT] = !to_the_right;
	}
}

} // namespace

extern "C" Uint8 *SDL_GetKeyState(int *) { return _keys; }

extern "C" void SDL_Delay(Uint32) {}

extern "C" Uint32 SDL_GetTicks()
{
	static const std::string_view scene = std::getenv("SCENE");
	static const int frames = std::atoi(std::getenv("FRAMES")); // 0 measures the start, with the first frame
	static int frame = -2;                                      // the main loop looks twice before it draws

	if (++frame > 0) {
		if (frames == 0 || frame >= WARM_UP) getppid();
		if (frames == 0 || frame == WARM_UP + frames) _exit_game = true;
		Play(scene, frame);
	}
	return (frame + 2) * MILLISECONDS_PER_FRAME;
}
