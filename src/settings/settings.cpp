/**
 * The settings in use.
 */
#include "settings/settings_type.h"

#include "settings/changed.h"
#include "settings/game_mode.h"

GameMode _game_mode = GM_MENU;
bool _generating_world = false;

GameSettings _settings_game;
GameSettings _settings_newgame;
ClientSettings _settings_client;
VehicleDefaultSettings _old_vds;

/* "*" is how a password is taken away. */

bool UpdateServerPassword(int32_t)
{
	if (_settings_client.network.server_password == "*") _settings_client.network.server_password.clear();
	return true;
}

bool UpdateRconPassword(int32_t)
{
	if (_settings_client.network.rcon_password == "*") _settings_client.network.rcon_password.clear();
	return true;
}
