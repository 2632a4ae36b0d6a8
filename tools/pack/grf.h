/**
 * Packs pictures, colour maps and actions into GRF files.
 *
 * A file of a base set is a plain row of records, counted from its first. An add-on file begins with a container header
 * and tells in actions what its pictures are for. Invariant: the same calls give the same bytes.
 */
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "record.h"

namespace pack {

/** The size of a picture and the place of its upper left corner, seen from the point it is drawn at. */
struct PictureFrame {
	int width, height;
	int x, y;
};

class GrfFile {
public:
	enum class Kind : uint8_t { BASE, ADD_ON };

	explicit GrfFile(Kind kind);

	/** Adds a picture: palette entries row by row, 0 is transparent. At most 255 high. */
	void Picture(const PictureFrame &frame, std::span<const uint8_t> pixels);

	/** Adds a table that recolours pictures. */
	void ColourMap(const std::array<uint8_t, 256> &map);

	/** Adds an action; its first byte is the action's number. */
	void Action(const Record &action);

	/** Action 8, which every add-on file needs: `grf_id` in the order of its bytes in the file. */
	void Information(std::string_view grf_id, std::string_view name, std::string_view description, int version = 7);

	/** The whole file, with its end mark. */
	std::vector<uint8_t> Bytes() const;
	bool Write(const std::string &path) const { return WriteFile(path, this->Bytes()); }

private:
	Record out;
};

/** The pixels of a picture as runs and references to earlier runs. */
std::vector<uint8_t> Compress(std::span<const uint8_t> data);

} // namespace pack
