/**
 * The four climates: what `game_creation.landscape` can be.
 */
#pragma once

#include <cstdint>

enum Climate : uint8_t {
	CLIMATE_TEMPERATE,
	CLIMATE_ARCTIC, ///< snow on high ground
	CLIMATE_TROPIC, ///< deserts and rainforests
	CLIMATE_TOYLAND,
	CLIMATE_END,
};
