/**
 * The settings in use.
 */
#include "settings/changed.h"
#include "settings/client_settings.h"
#include "settings/game_mode.h"
#include "settings/game_rules.h"
#include "settings/game_settings.h"

// Defines the records of settings that the program shares, and answers common questions about the
// running game from `_settings_game`, not from `_settings_newgame`. The two password functions are
// the `on_change` handlers of rows in `settings_rows.cpp`.
GameMode _game_mode = GM_MENU;
bool _generating_world = false;

GameSettings _settings_game;
GameSettings _settings_newgame;
ClientSettings _settings_client;
VehicleDefaultSettings _old_vds;

Climate GetClimate() { return static_cast<Climate>(_settings_game.game_creation.landscape); }
bool HasFreeformEdges() { return _settings_game.construction.freeform_edges; }
bool CanBuildOnSlopes() { return _settings_game.construction.build_on_slopes; }
bool AllowsAutoslope() { return _settings_game.construction.autoslope; }

/* "*" is how a password is taken away. */

bool UpdateServerPassword(int32_t)
{
	// Looks at the stored text, so it must run after that text is written; the argument is not
	// used, and true accepts the change either way.
	if (_settings_client.network.server_password == "*") _settings_client.network.server_password.clear();
	return true;
}

bool UpdateRconPassword(int32_t)
{
	if (_settings_client.network.rcon_password == "*") _settings_client.network.rcon_password.clear();
	return true;
}
