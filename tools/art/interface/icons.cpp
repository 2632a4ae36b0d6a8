/*
 * Builds a table of finished icons from text grids and drawn strips of track, and mouse cursors
 * from icons. The constructor first reads the grids, then outlines those that are icons, and last
 * lets AddTracks lay the "on" parts over strips. That step looks its parts up among the grids, so
 * it must follow the reading. Cursor takes its pointer from the finished table.
 */
#include "interface/icons.h"

#include <array>
#include <string_view>
#include <utility>

#include "catalogue.h"
#include "interface/grids.h"
#include "interface/tracks.h"

namespace art {

namespace {

constexpr const char *FILES[] = {
	"cargo", "cursors", "depot", "jukebox", "map", "signs", "toolbar", "tools", "vehicle", "windows"};

constexpr std::pair<char, uint8_t> COLOURS[] = {
	{'k', 1}, {'d', 3}, {'s', 6}, {'g', 9}, {'l', 12}, {'w', 15}, // black, greys, white
	{'R', 162}, {'r', 163}, {'p', 165},                           // red
	{'O', 64}, {'o', 66}, {'y', 67}, {'Y', 69},                   // gold
	{'E', 83}, {'e', 206}, {'v', 208},                            // green
	{'B', 145}, {'b', 149}, {'c', 152}, {'C', 153},               // blue
	{'N', 106}, {'n', 109}, {'t', 111}, {'T', 38},                // wood and sand
	{'U', 74}, {'u', 77}, {'a', 79},                              // brick, skin
	{'M', 46}, {'m', 49}, {'F', 194},                             // pink, orange
};

// The digits count on from FIRST_COMPANY_ENTRY, so '3' gives that entry plus 3; a result of 0
// makes ReadGrids throw.
uint8_t ColourOf(char c)
{
	if (c >= '0' && c <= '7') return static_cast<uint8_t>(FIRST_COMPANY_ENTRY + c - '0');
	for (const auto &[letter, colour] : COLOURS) {
		if (letter == c) return colour;
	}
	return 0;
}

constexpr int TOOL_ICON = 19; ///< what fits beside the pointer
// Cursor puts the icon at 12, 12, so the widest one ends at 12 + 19 = 31.
constexpr int CURSOR_SIZE = 31;

} // namespace

Icons::Icons()
{
	// merge keeps a name that is already there, so when two files share a grid's name, the earlier
	// file wins.
	for (const char *file : FILES) this->grids.merge(ReadGrids(AssetsFolder() + "icons/" + file + ".txt", ColourOf));
	for (const auto &[name, grid] : this->grids) {
		constexpr std::string_view PLAIN = " plain", PART = " on";
		if (name.ends_with(PART)) continue;
		if (name.ends_with(PLAIN)) {
			// The ending is cut off: a grid named "a plain" is found as "a".
			this->icons[name.substr(0, name.size() - PLAIN.size())] = grid;
		} else {
			this->icons[name] = Outlined(grid);
		}
	}
	for (auto &[name, icon] : this->icons) icon.x = icon.y = 0;
	this->AddTracks();
}

void Icons::AddTracks()
{
	constexpr std::array<std::pair<Way, const char *>, 7> WAYS = {{
		{Way::RAIL, "rail"},
		{Way::ELRAIL, "elrail"},
		{Way::MONORAIL, "monorail"},
		{Way::MAGLEV, "maglev"},
		{Way::ROAD, "road"},
		{Way::TRAM, "tram"},
		{Way::CANAL, "canal"},
	}};
	constexpr std::array<std::pair<Heading, const char *>, 5> HEADINGS = {{
		{Heading::NORTH_SOUTH, "north-south"},
		{Heading::EAST_WEST, "east-west"},
		{Heading::X, "x"},
		{Heading::Y, "y"},
		{Heading::SLANT, "slant"},
	}};
	const auto add = [&](const std::string &name, Picture picture) {
		picture = Outlined(picture);
		picture.x = picture.y = 0;
		this->icons[name] = std::move(picture);
	};
	for (const auto &[way, name] : WAYS) {
		const std::string prefix = std::string(name) + " ";
		const auto add_way = [&, way = way](const std::string &what, Picture picture) {
			// The bolt goes on before the outline is drawn, so it shares the outline of the whole
			// picture.
			if (way == Way::ELRAIL) picture.Put(this->Grid("bolt on"), picture.width - 9, 8);
			add(prefix + what, std::move(picture));
		};
		for (const auto &[heading, word] : HEADINGS) add_way(word, DrawStrip(way, heading));
		// A canal has only the strips; its lock is added after the loop.
		if (way == Way::CANAL) continue;

		const bool street = way == Way::ROAD || way == Way::TRAM;
		const Picture down = DrawStrip(way, Heading::NORTH_SOUTH);
		add_way("auto", DrawStar(way));
		const Picture tunnel = Over(down, this->Grid("portal on"));
		add_way("tunnel", street ? tunnel : Part(tunnel, 1, 0, tunnel.width - 2, tunnel.height)); // a narrower button
		add_way("depot", Over(down, this->Grid(street ? "garage on" : "shed on")));

		// The bed of an old track on the left becomes the new one on the right.
		Picture convert = DrawStrip(way, Heading::EAST_WEST, 5);
		convert.Put(Part(DrawStrip(Way::BED, Heading::EAST_WEST, 5), 0, 0, STRIP_SIZE / 3, STRIP_SIZE), 0, 0);
		// The sign gets its own outline here, as add outlines only the whole picture.
		add_way("convert", Over(convert, Outlined(this->Grid("convert on")), 2, -1));
	}
	add("lock", Over(DrawStrip(Way::CANAL, Heading::NORTH_SOUTH), this->Grid("lock on"), 0, 2));
	add("waypoint", Over(DrawStrip(Way::RAIL, Heading::EAST_WEST, 6), this->Grid("waypoint on")));
}

Picture Icons::Cursor(const Picture &icon) const
{
	Picture cursor(CURSOR_SIZE, CURSOR_SIZE);
	const bool wide = icon.width > TOOL_ICON;
	// A wide icon loses its old outline, keeps the 17 columns from 1 on and is outlined again, so
	// that the cut side has an edge too.
	cursor.Put(wide ? Outlined(Part(icon, 1, 1, TOOL_ICON - 2, icon.height - 2)) : icon, 12, 12);
	// Put last, so that the pointer covers the icon where they meet.
	cursor.Put(this->Get("pointer"), 0, 0);
	return cursor;
}

} // namespace art
