/**
 * The command line.
 *
 * Options act in the order in which they are given; what only matters once, while the program starts, is collected
 * here.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "base/geometry_type.h"
#include "grid/owner_type.h"
#include "worldgen/genworld.h"

struct ConnectionString;

struct Options {
	std::string videodriver; ///< names, with parameters; empty: as configured, as all names here
	std::string sounddriver;
	std::string musicdriver;
	std::string blitter;
	std::string graphics_set;
	std::string sounds_set;
	std::string music_set;
	std::optional<Dimension> resolution;
	std::optional<int32_t> startyear;
	uint32_t generation_seed = GENERATE_NEW_SEED;

	bool dedicated = false;
	std::string dedicated_host;
	uint16_t dedicated_port = 0;

	std::string join_host; ///< the game to join; empty: none
	uint16_t join_port = 0;
	CompanyID join_as = COMPANY_NEW_COMPANY;
	std::string join_server_password;
	std::string join_company_password;
	std::string debuglog_conn; ///< where diagnostics go; empty: nowhere else

	bool save_config = true;
};

/** Reads the command line; nothing when the program shall show its help and end. Passwords are wiped from it. */
std::optional<Options> ParseOptions(int argc, char **argv);

/** What this run of the program was asked for. */
extern Options _options;

/** Puts where it serves in place of what the configuration file says; whoever reads the file calls this afterwards. */
void OverrideConfiguration();

/** The port of an address that the program was given; a wrong one ends it. */
uint16_t ReadPort(const ConnectionString &address, uint16_t usual_port);

/** Tells how the program is called, and what is installed. */
void ShowHelp();
