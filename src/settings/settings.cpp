/**
 * The settings in use.
 */
#include "settings/settings_type.h"

#include "settings/game_mode.h"

GameMode _game_mode = GM_MENU;

GameSettings _settings_game;
GameSettings _settings_newgame;
ClientSettings _settings_client;
VehicleDefaultSettings _old_vds;
