/** Tar archives from a few words. */
#pragma once

#include <cstdio>
#include <cstring>
#include <string>
#include <vector>

struct TarMember {
	std::string name;
	std::string text;
	char type = '0'; ///< 5: a folder
	std::string link;
	std::string prefix;
};

inline std::string Tar(const std::vector<TarMember> &members)
{
	std::string tar;
	for (const TarMember &member : members) {
		std::string header(512, '\0');
		member.name.copy(&header[0], 100);
		// Eleven octal digits and a zero byte fill the field: 10 bytes give 00000000012.
		std::snprintf(&header[124], 12, "%011zo", member.text.size());
		header[156] = member.type;
		member.link.copy(&header[157], 100);
		std::memcpy(&header[257], "ustar", 5);
		member.prefix.copy(&header[345], 155);
		tar += header + member.text;
		// Pads to whole blocks: 512 + 10 bytes become 1033 / 512 * 512 = 1024, while an empty text
		// adds nothing.
		tar.resize((tar.size() + 511) / 512 * 512);
	}
	return tar + std::string(1024, '\0');
}
