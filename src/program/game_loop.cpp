/**
 * Frames and ticks.
 *
 * The video driver asks for frames, and each of them moves the game on by one tick; in a network game the network does,
 * when everybody is ready for it. Invariant: the order of the work in a tick is part of the game's rules.
 */
#include <string>

#include "ai/ai.h"
#include "base/bitmath_func.h"
#include "base/date_func.h"
#include "base/log.h"
#include "base/random_func.h"
#include "base/string_func.h"
#include "command/acting.h"
#include "command/pause.h"
#include "company/cheat.h"
#include "gfx/cursor.h"
#include "gfx/palette.h"
#include "gfx/spritecache.h"
#include "gui/main/main_gui.h"
#include "gui/news/news_func.h"
#include "map/animated_tile.h"
#include "map/land.h"
#include "music/playlist.h"
#include "network/network_func.h"
#include "network/tick.h"
#include "newgrf/storage.h"
#include "program/cache_check.h"
#include "program/calendar.h"
#include "program/mode_switch.h"
#include "saveload/saveload_func.h"
#include "settings/client_settings.h"
#include "settings/game_settings.h"
#include "settings/misc_settings.h"
#include "sound/sound_driver.h"
#include "vehicle/vehicle_tick.h"
#include "video/frame.h"
#include "viewport/texteff.h"
#include "window/textbuf.h"
#include "window/window_system.h"
#include "worldgen/reset.h"

bool IsGamePaused() { return _pause_mode != PM_UNPAUSED; }

/** The server has begun another game, which this player may watch as soon as it is there. */
static void CountDownToReconnect()
{
	if (_network_reconnect != 0 && --_network_reconnect == 0) NetworkFollowServer();
}

void GameLoop()
{
	const bool is_saving = !ContinueSaving();
	if (_do_autosave) {
		_do_autosave = false;
		if (!is_saving) DoAutosave(); // else all would wait for the game of a moment ago
		RedrawAutosave();
	}

	if (RequestedSwitch().mode != SWITCH_NONE) CarryOutSwitch();

	IncreaseSpriteLRU();
	InteractiveRandom(); // what players can't foresee depends on when they do something

	_caret_timer += 3;
	_palette_animation_counter += 8;
	CursorTick();

	if (_network_available) NetworkUDPGameLoop();

	if (_networking && !IsGeneratingWorld()) {
		NetworkGameLoop();
	} else {
		CountDownToReconnect();
		StateGameLoop();
	}

	if (!IsGamePaused() && HasBit(_display_opt, DO_FULL_ANIMATION)) DoPaletteAnimations();
	if (!IsGamePaused() || _cheats.build_in_pause.value) MoveAllTextEffects();

	InputLoop();
	SoundDriver::Current()->MainLoop();
	MusicLoop();
}

/** Keeps a game that has lost its way for whoever looks into it: every 32nd day, the state before the day's work. */
static void SaveDesyncDump()
{
	if (_debug_desync_level < 3 || _date_fract != 0 || (_date & 0x1F) != 0) return;
	const std::string name =
		str_fmt("dmp_cmds_%08x_%08x.sav", _settings_game.game_creation.generation_seed, static_cast<unsigned>(_date));
	SaveOrLoad(name, SL_SAVE, AUTOSAVE_DIR);
}

void StateGameLoop()
{
	if (IsGamePaused()) {
		CallWindowTickEvent();
		return;
	}
	if (IsGeneratingWorld()) return;

	if (_game_mode == GM_EDITOR) {
		{
			const StoringTick tick;
			RunTileLoop();
			CallVehicleTicks();
			CallLandscapeTick();
		}
		CallWindowTickEvent();
		NewsLoop();
		return;
	}

	const ActAs nobody(OWNER_NONE);
	{
		const StoringTick tick;
		SaveDesyncDump();
		if (_debug_desync_level >= 2) CheckCaches();

		AnimateAnimatedTiles();
		IncreaseDate();
		RunTileLoop();
		CallVehicleTicks();
		CallLandscapeTick();
	}

	AI::GameLoop();
	CallWindowTickEvent();
	NewsLoop();
}
