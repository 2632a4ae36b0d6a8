/**
 * What the player chose about screen, sound and keyboard; the groups "misc" and "music" of the configuration file.
 *
 * The rooms that use these values read and write them here, so that the file can be read before any of them is up.
 */
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "base/geometry_type.h"

/** One file, size and smoothing for each size of text; an empty name chooses the game's own letters. */
struct FreeTypeSettings {
	std::string small_font;
	std::string medium_font;
	std::string large_font;
	uint32_t small_size = 8; ///< pixels
	uint32_t medium_size = 10;
	uint32_t large_size = 16;
	bool small_aa = false;
	bool medium_aa = false;
	bool large_aa = false;
};

struct MusicFileSettings {
	uint8_t playlist = 0;
	uint8_t music_vol = 127;
	uint8_t effect_vol = 127;
	std::array<uint8_t, 33> custom_1{}; ///< up to 32 numbers of songs, ended by 0
	std::array<uint8_t, 33> custom_2{};
	bool playing = true;
	bool shuffle = false;
};

/** The bits of `_display_opt`. */
enum DisplayOption : uint8_t {
	DO_SHOW_TOWN_NAMES = 0,
	DO_SHOW_STATION_NAMES = 1,
	DO_SHOW_SIGNS = 2,
	DO_FULL_ANIMATION = 3,
	DO_FULL_DETAIL = 5,
	DO_SHOW_WAYPOINT_NAMES = 6,
};

extern MusicFileSettings msf;
extern FreeTypeSettings _freetype;

extern uint8_t _display_opt; ///< what the view shows
extern bool _news_ticker_sound;
extern bool _fullscreen;
extern Dimension _cur_resolution;
extern bool _rightclick_emulate;       ///< only kept: no window asks for it
extern uint32_t _sprite_cache_size;    ///< megabytes
extern uint32_t _company_manager_face; ///< the face of this player's next company; 0: any
extern uint32_t _transparency_opt;     ///< a bit for each kind of object, as the next two
extern uint32_t _transparency_lock;
extern uint32_t _invisibility_opt;

extern std::string _ini_graphicsset; ///< names of the base sets; empty: the best there is
extern std::string _ini_soundsset;
extern std::string _ini_musicset;
extern std::string _ini_videodriver; ///< names with parameters; empty: the best there is
extern std::string _ini_musicdriver;
extern std::string _ini_sounddriver;
extern std::string _ini_blitter;

extern std::string _language_file; ///< file name of the current language pack
extern std::string _screenshot_format_name;
extern std::string _savegame_format;

/** The letters of the keyboard on the screen, without and with shift; empty: those of the language. */
extern std::array<std::string, 2> _keyboard_opt;

extern std::vector<std::string> _network_bind_list; ///< addresses on which a server listens
extern std::vector<std::string> _network_host_list; ///< servers that the player added to the list
extern std::vector<std::string> _network_ban_list;  ///< addresses that may not join

/* Who helps players to find each other, as "host:port"; empty: nobody. */
extern std::string _master_server;  ///< knows which games can be joined
extern std::string _content_server; ///< knows what can be downloaded
extern std::string _content_mirror; ///< has the same files for those who fetch them over HTTP
