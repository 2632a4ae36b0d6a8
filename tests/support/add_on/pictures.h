/**
 * The pictures and sounds of an add-on: plain shapes in one colour, and tones.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "pack/grf.h"
#include "support/add_on/words.h"

namespace add_on {

struct Picture {
	enum Shape : uint8_t {
		BOX,
		NOISE,      ///< of all colours, so that it takes as much room as pictures that somebody drew
		TILE,       ///< level land
		COLOUR_MAP, ///< no picture, but a table that turns every colour into one
	};

	Shape shape = BOX;
	uint8_t colour = 0;
	pack::PictureFrame frame{};
};

/** Adds pictures like "32x12 red at -16 -6 * 8", up to the end. */
void ReadPictures(Words &words, std::vector<Picture> &pictures);

void AddPicture(pack::GrfFile &file, const Picture &picture);

/** The record that brings a tone as a sound. */
pack::Record Tone(int hertz, int milliseconds);

} // namespace add_on
