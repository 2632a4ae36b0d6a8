/**
 * Where drawings get their numbers.
 *
 * A group is a function that draws pictures which belong together and puts each under its number. Groups register
 * themselves; the art program runs them side by side, so a group draws only from its own description and never asks for
 * another one's pictures. Invariant: a number of a file is drawn by one group, and numbers that no group draws get a
 * plain stand-in, so that the set is complete at all times.
 *
 *     const art::Group trees("trees", [](art::Sheet &sheet) {
 *         sheet.Put(art::SetFile::BASE, 1576, DrawOak());
 *     });
 */
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "picture.h"

namespace art {

/**
 * The files of a graphics set. A climate's file holds pictures in place of the base file's, under the base file's
 * numbers; where it has none of its own, the base file's picture stands in. A picture with a number of the extra file
 * may differ by climate too: it then lies in the extra file once for each climate.
 */
enum class SetFile : uint8_t { BASE, LOGOS, ARCTIC, TROPIC, TOYLAND, EXTRA, END };

enum class FontSize : uint8_t { NORMAL, SMALL, LARGE };

/** What one number holds: a picture, or a table that recolours pictures. */
using Drawing = std::variant<Picture, ColourMap>;

/** The drawings of one group, or of all. */
class Sheet {
public:
	using Key = std::pair<SetFile, int>;
	using GlyphKey = std::pair<FontSize, char32_t>;

	/** `number` is the number the game draws by, in every file. */
	void Put(SetFile file, int number, Drawing drawing)
	{
		this->drawings.insert_or_assign({file, number}, std::move(drawing));
	}

	/** Pictures under `first` and the numbers after it. */
	void PutRun(SetFile file, int first, const std::vector<Picture> &pictures)
	{
		for (const Picture &picture : pictures) this->Put(file, first++, picture);
	}

	/** A letter that has no number of its own. */
	void PutGlyph(FontSize size, char32_t character, Picture glyph)
	{
		this->glyphs.insert_or_assign({size, character}, std::move(glyph));
	}

	std::map<Key, Drawing> drawings;
	std::map<GlyphKey, Picture> glyphs;
};

/** Draws a group. Texts and grids that it reads lie in `AssetsFolder()`. */
using DrawGroup = std::function<void(Sheet &)>;

struct Group {
	Group(std::string name, DrawGroup draw);

	std::string name;
	DrawGroup draw;
};

/** All registered groups, sorted by name. */
std::vector<const Group *> AllGroups();

/** The folder `assets/` of the source tree, with a "/" at its end. */
const std::string &AssetsFolder();
void SetAssetsFolder(const std::string &folder);

} // namespace art
