/**
 * What a server tells of its game to those who look for one.
 *
 * The record has come in four versions: each has put its additions in front of the older fields. This program sends the
 * last one and reads them all.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/date_type.h"
#include "newgrf/grf_config.h"
#include "settings/climate_type.h"

class PacketFields;

struct NetworkGameInfo {
	static constexpr uint8_t VERSION = 4;
	static constexpr size_t MAX_NEWGRFS = 62; ///< so that the record fits into a packet

	uint8_t info_version = VERSION;
	std::vector<GRFIdentifier> grf_list; ///< what a player needs, see `GetNewGRFsOfServer`
	Date game_date = 0;
	Date start_date = 0; ///< 1 January of the game's first year
	uint8_t company_limit = 0;
	uint8_t company_count = 0;
	uint8_t spectator_limit = 0;
	std::string server_name;
	std::string revision; ///< its first letters; empty: the server speaks of itself in a way not known here
	uint8_t language = 0; ///< 0: any; a place in the list of server languages
	bool has_password = false;
	uint8_t client_limit = 0;
	uint8_t client_count = 0;
	uint8_t spectator_count = 0;
	std::string map_name;
	uint16_t map_width = 0;
	uint16_t map_height = 0;
	Climate landscape = CLIMATE_TEMPERATE;
	bool is_dedicated = false;

	void Describe(PacketFields &fields);
};

/** What a player needs for the running game, which can't use more add-ons than fit into a packet. */
std::vector<GRFIdentifier> GetNewGRFsForPlayers();
