/**
 * The player's choices about screen, sound and keyboard, with their defaults.
 */
#include "settings/misc_settings.h"

// Gives one definition to each variable that the header declares, with the value it holds until
// the configuration file is read. Rows of `MISC_SETTINGS` point at many of them, and the numeric
// rows there take the values set here as their defaults.
MusicFileSettings msf;
FreeTypeSettings _freetype;

// Bits 0 to 3, 5 and 6, which is everything that `DisplayOption` names; bit 4 has no name and
// stays clear.
uint8_t _display_opt = 0x6F;
bool _news_ticker_sound = true;
bool _fullscreen = false;
Dimension _cur_resolution{640, 480};
bool _rightclick_emulate = false;
uint32_t _sprite_cache_size = 4;
uint32_t _company_manager_face = 0;
uint32_t _transparency_opt = 0;
uint32_t _transparency_lock = 0;
uint32_t _invisibility_opt = 0;

std::string _ini_graphicsset;
std::string _ini_soundsset;
std::string _ini_musicset;
std::string _ini_videodriver;
std::string _ini_musicdriver;
std::string _ini_sounddriver;
std::string _ini_blitter;

std::string _language_file;
std::string _screenshot_format_name;
std::string _savegame_format;

std::array<std::string, 2> _keyboard_opt;

std::vector<std::string> _network_bind_list;
std::vector<std::string> _network_host_list;
std::vector<std::string> _network_ban_list;

std::string _master_server;
std::string _content_server;
std::string _content_mirror;
