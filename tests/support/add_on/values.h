/**
 * Turns words into the values of an add-on's records, and remembers what its text has named.
 */
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "pack/record.h"
#include "support/add_on/words.h"

namespace add_on {

/** A picture within a layout, and the room it takes. */
struct LayoutSprite {
	int sprite = 0;
	int palette = 0;
	bool own = false;    ///< one of the file's sets, not of the game's pictures
	bool joined = false; ///< drawn onto the one before, without a room of its own
	int at[3] = {};      ///< x, y and z from the tile's corner
	int size[3] = {16, 16, 16};
};

/** What a tile looks like: the ground, then what stands on it. */
struct Layout {
	LayoutSprite ground;
	std::vector<LayoutSprite> buildings;
};

class Values {
public:
	static constexpr int NO_GROUP = 0x7FFF; ///< no file has that many

	int version = 7; ///< of the file's format

	/* Names that stand for numbers. A number may stand there itself; that of a group or set begins with @. */

	int Language(Words &words) const;
	/** The number of a cargo: its place in the file's table, or what the game calls it where there is no table. */
	int Cargo(Words &words) const;
	/** A text that the file brings, even further below. */
	int Text(Words &words);
	/** A place to skip to, even further below. */
	int Label(Words &words);

	int NewGroup(Words &words);
	int Group(Words &words) const;
	/** A group, or a number or text that answers a question of the game. */
	int GroupOrAnswer(Words &words);
	int Set(Words &words) const;
	int SetOrAnswer(Words &words) const;
	/** Forgets the sets before, as the game does. */
	void BeginSets() { this->sets.clear(); }
	void NewSet(Words &words);

	/** Four bytes: a label in letters, or anything in quotes. */
	static std::string FourBytes(Words &words);

	/** Adds parts like "ground 1420, building @0 at 0 0 0 size 16 16 40", up to the end or a closing bracket. */
	void ReadLayout(Words &words, Layout &layout) const;
	/** Sprite and palette of a layout; for things on stations `own` is told the other way round. */
	static void WriteSprite(pack::Record &record, const LayoutSprite &sprite, bool reversed = false);

	/** A value as `Property::format` describes it. */
	void WriteValue(pack::Record &record, Words &words, std::string_view format);
	/** Keeps a table by which cargos have names from then on. */
	void RememberCargos(const pack::Record &labels);

	/** Plain bytes, with words and texts among them, up to the end. */
	static void WriteData(pack::Record &record, Words &words);

private:
	void WritePart(pack::Record &record, Words &words, char format);
	void WriteStationLayouts(pack::Record &record, Words &words) const;
	void WriteBridgeTables(pack::Record &record, Words &words) const;
	LayoutSprite Sprite(Words &words) const;

	std::map<std::string, int> groups;
	std::map<std::string, int> sets; ///< of the last `sprites`
	std::map<std::string, int> texts;
	std::map<std::string, int> labels;
	std::vector<std::string> cargos;
};

} // namespace add_on
