/** What can be downloaded. The numbers go over the network. */
#pragma once

#include <cstdint>

enum ContentType : uint8_t {
	CONTENT_BASE_GRAPHICS = 1,
	CONTENT_NEWGRF,
	CONTENT_AI,
	CONTENT_AI_LIBRARY,
	CONTENT_SCENARIO,
	CONTENT_HEIGHTMAP,
	CONTENT_BASE_SOUNDS,
	CONTENT_BASE_MUSIC,
	CONTENT_ALL_TYPES,
};
