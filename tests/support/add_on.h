/**
 * Makes add-on files from texts that people can read.
 *
 *     const AddOn file = MakeAddOn(R"(
 *         add_on "TEST" "Fast trains" "For tests"
 *         train 116..117:                             # two models, with a value for each
 *             max_speed 160 200
 *             climates 15                             # one value for both
 *         sprites train:
 *             side = 32x12 red at -16 -6 * 8          # eight pictures, one for each direction
 *         look train fast: side
 *         use train 116..117: fast
 *         name train 116: english "Swift" "Arrow", german "Segler" "Pfeil"
 *     )");
 *
 * A statement begins at the left margin. Its items follow a colon, parted by commas, or stand on lines of their own
 * further right. Each statement becomes one record, in the order of the text, with its pictures and sounds behind it;
 * texts in several languages become one record for each. What makes no sense ends in an `add_on::TextError` that names
 * the line. Numbers are like 12, -3 or 0x1F, dates like 1950-12-31; # begins a comment.
 *
 * `add_on_game.h` puts such files into a game, and `add_on/everything.txt` is one with a thing of every kind.
 *
 * About the file
 *
 *     add_on "TEST" "Name" "Description" version 8    # 7 unless told; older ones speak of languages in another way
 *     comment "Nobody reads this"
 *     error fatal early: english 3 "Other file" $0    # a message of the game with its text and parameters, or
 *                                                     # "My own {text}"; also notice, warning, error
 *     switch_off "EVIL" "UGLY"
 *
 * About things: train, road_vehicle, ship, aircraft, station, canal, bridge, house, global, industry_tile, industry,
 * cargo, sound, rail_type, or a number for a kind that doesn't exist. `add_on/properties.cpp` lists their properties,
 * which are called as in the game.
 *
 *     house 0: substitute 4, building_name cottage, random_colour 1 2 3 4
 *     global 0..2: cargo_table PASS COAL MAIL         # from here on cargos have these names
 *     industry 0: random_sounds [1 2 3], produced_cargo COAL MAIL
 *         layouts [[0 0 5, 1 0 @3] [copy 2 0]]        # x, y and tile; @3 is the file's own; a layout of the game
 *     station 0: station_class "TEST", tile_layouts [2x1 0 2, 1x1 4]
 *         sprite_layouts [[ground 1012, building @1069 at 0 0 0 size 16 5 10] [ground 1011]] # @1069 is a set's first
 *     bridge 2: sprite_table 5 [2545 2546] [2547]     # from table 5 on; the last picture fills a table
 *     global 0: snow_line [10 * 200 12]               # the last height fills the year
 *     train 5: 0x99 1 2 word 300                      # a property by its number, then data as for `raw`
 *
 * Texts hold codes: {newline} {small} {large}; for what the game fills in {dword} {short} {byte} {word} {money} {text}
 * {date} {short_date} {speed} {volume}; {drop} {rotate} for its order; any other by its number, {88}. \x0D is a plain
 * byte. Languages are american, english, german, french, spanish, any, or a number.
 *
 *     text cottage: english "Cottage", any "House"    # properties ask for it by this name, also further above
 *     text 0xD010: any "By its number"
 *     name train 5: english "Swift"                   # also vehicles of other kinds, station, station_class, house
 *     translate "TEST" 0xD000: "Texts" "of another file"
 *
 * Pictures are a size and a colour, perhaps with their place, and how many there are: 32x12 red at -16 -6 * 8. With
 * `wider` behind it each is a pixel wider than the one before. `tile green` is level land, `map blue` a table that
 * paints all blue. Colours are black, white, grey, red, green, blue, yellow, brown, orange, purple, pink, company, a
 * number, or `noise`, which can't be packed.
 *
 *     sprites train: empty = 32x12 red * 8, full = 32x12 blue * 8
 *     graphics flags from 3: 16x10 red, 16x10 blue    # signals, catenary, foundations, canals, one_way_roads,
 *                                                     # colour_maps, tramways, shores, sloped_rails, airports,
 *                                                     # road_stops, aqueducts, autorail, flags, icons
 *     replace: 3981 = tile red, 4062 = tile green * 3 # pictures of the game, from these numbers on
 *     letters: small 0x20AC = 5x7 white               # also normal, large
 *     sounds: tone 440 200, import "TEST" 0           # hertz and milliseconds; another file's first sound
 *
 * Groups choose among pictures, or answer what the game asks. They have names, which may serve again, or numbers like
 * @7. A plain number in place of a group is an answer; `none` leaves it to the game.
 *
 *     look train wagon: empty full, loading full      # sets while it travels and loads; the same for both unless told
 *     choose canal answer: value 12                   # always answers 12
 *     choose train what word parent:                  # 4 bytes unless `byte` or `word`; `parent` is whom it belongs to
 *         0x40 >> 8 & 0xFF + 1 % 4                    # a variable, shifted, masked, added to, divided or its remainder
 *         add 0x61(2)                                 # then add sub smin smax umin umax sdiv smod udiv umod mul and or
 *         mul value 3                                 # xor store take keep ror scmp ucmp
 *         1..3 -> wagon
 *         4 -> 100
 *         5 -> text cottage                           # where the game asks for one of the file's texts
 *         else -> none                                # without any arrow the number itself is the answer
 *     random train dice bit 2 all triggers 0x03: wagon * 3 what   # also `parent`, `relative 0x81`
 *     layout house brick: ground 1420, building full at 0 0 0 size 16 16 40, joined 1425 at 3 5
 *     production mine: takes 1 0 0, makes 5 2, again 0 # `mine registers:` has the amounts there
 *     use train 116 118..120: wagon, PASS -> wagon, purchase -> what   # and no_cargo for stations
 *     use train 27 behind: wagon                      # for wagons behind the engines of the `use` before
 *     use canal: what                                 # without things: for all questions that are about none
 *
 * Variables have names, too: callback, callback_param1, callback_param2, last_value, random_bits, register(3),
 * parameter(0); `call what` asks another group. `take` forgets the number so far, `store` puts it into a register, and
 * `keep` into what the thing remembers.
 *
 * A layout's pictures are the game's by their number, or a set. `transparent`, `recolour 775` and `opaque` may follow.
 *
 * Parameters are $0 to $127, and from $0x80 on the game's own numbers.
 *
 *     set $5 = $0x83 add 7                            # add sub mul smul shift sshift and or udiv sdiv umod smod
 *     default $5 = 7                                  # unless it is set already
 *     set $5 = $3 of "TEST"                           # another file's parameter
 *     set $5 = game 0x13                              # what the game tells in this way alone
 *     reserve $5 = 100 sprites operation 0            # or of things: 2 cargo
 *     patch: 4 = $5 bytes 2, 6 = $0 bytes 1 added     # bytes of the next record, from its fourth on
 *     skip 3 if $0x83 is 2 bytes 1                    # records; or to a label, or the `rest`; also is_not, below,
 *     skip_late there if absent "TEST"                # above, has_bit, lacks_bit; present, activated,
 *     label there                                     # not_activated, initialised; cargo, no_cargo, rail_type,
 *                                                     # no_rail_type
 *
 * Town names: parts in a row, each chosen by some bits of a number.
 *
 *     towns 0: bits 0 2 "North" "South" * 3           # from bit 0 on two bits
 *     towns 1: style english "Coast", bits 4 1 @0 "East", bits 5 1 "ham" "port"
 *
 * Whatever is wrong, or new
 *
 *     raw 0x05 0x0D extended 300 word 7 dword 9 "abc" text "Text with its end" 0 * 20
 *     pictures 10x10 red * 3                          # that nobody has announced
 */
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "pack/record.h"

struct AddOn {
	std::vector<uint8_t> bytes;

	bool Write(const std::string &path) const { return pack::WriteFile(path, this->bytes); }

	/** What each record holds; an action begins with its number. */
	std::vector<std::span<const uint8_t>> Records() const;

	/** The beginning alone, as after a broken download. */
	AddOn Cut(size_t size) const;
	/** A copy in which up to three bytes are wrong; every seed gives another. */
	AddOn Damaged(uint32_t seed) const;
};

AddOn MakeAddOn(std::string_view text);

/** Turns the text in a file into an add-on to play with. Says on stderr what went wrong. */
bool WriteAddOn(const std::string &text_path, const std::string &path);
