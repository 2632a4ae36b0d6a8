/*
 * Stores bytes in a neighbour of the wanted file, named with ".new" at the end, and renames that
 * once it is complete.
 */
#include "record.h"

#include <cstdio>

namespace pack {

bool WriteFile(const std::string &path, std::span<const uint8_t> bytes)
{
	const std::string unfinished = path + ".new";
	std::FILE *file = std::fopen(unfinished.c_str(), "wb");
	if (file == nullptr) return false;
	const bool written = std::fwrite(bytes.data(), 1, bytes.size(), file) == bytes.size();
	// Closing writes out what is still buffered, so a full disk may show only here.
	const bool closed = std::fclose(file) == 0;
	if (written && closed && std::rename(unfinished.c_str(), path.c_str()) == 0) return true;
	std::remove(unfinished.c_str());
	return false;
}

} // namespace pack
