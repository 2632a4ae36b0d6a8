/**
 * What can be downloaded. The numbers go over the network.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/md5.h"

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

/** Its number at the server. */
using ContentID = uint32_t;

struct ContentInfo {
	enum State : uint8_t {
		STATE_UNSELECTED,
		STATE_SELECTED,
		STATE_AUTOSELECTED, ///< something that is selected needs it
		STATE_PRESENT,
		STATE_UNAVAILABLE, ///< neither here nor there
		STATE_INVALID,
	};

	ContentType type = CONTENT_ALL_TYPES;
	ContentID id = 0;
	uint32_t file_size = 0; ///< 0: the server has no file
	std::string file_name;  ///< without extension; known while it is downloaded
	std::string name;
	std::string version;
	std::string url;
	std::string description;
	uint32_t unique_id = 0; ///< the thing itself, whatever its version: an add-on's number, a script's short name
	Md5Digest md5sum = {};
	std::vector<ContentID> dependencies;
	std::vector<std::string> tags;
	State state = STATE_UNSELECTED;
	bool upgrade = false; ///< an older version is here

	bool IsSelected() const { return this->state >= STATE_SELECTED && this->state <= STATE_PRESENT; }
	bool IsValid() const
	{
		return this->state < STATE_INVALID && this->type >= CONTENT_BASE_GRAPHICS && this->type < CONTENT_ALL_TYPES;
	}
};
