/**
 * The settings in use.
 */
#include "settings/settings_type.h"

GameSettings _settings_game;
GameSettings _settings_newgame;
ClientSettings _settings_client;
VehicleDefaultSettings _old_vds;
