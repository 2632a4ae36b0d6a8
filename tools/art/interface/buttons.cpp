/**
 * Which icon stands under which number: toolbars, windows, lists and the cursors that go with tools.
 */
#include "catalogue.h"
#include "catalogue/sprites.h"
#include "interface/icons.h"
#include "interface/tracks.h"

namespace art {

namespace {

// One row of the tables below. PutButtons looks `icon` up by name, stores that picture under
// `number` and, when `cursor` is not zero, makes a cursor of the same picture. Zero therefore
// stands for no cursor and cannot be a cursor's number.
struct Button {
	uint32_t number;
	const char *icon;
	uint32_t cursor = 0; ///< the tool's cursor, if it has one
};

// These rows go to SetFile::BASE. Where a constant is followed by + 1, + 2 and so on, the pictures
// lie side by side under one name, so the order of the words matters: depot, garage, hangar, ship
// depot. Demolish, signals, raise land and lower land have no cursor here because PutMovingCursors
// draws theirs in several frames.
constexpr Button BASE_BUTTONS[] = {
	// Main toolbar
	{SPR_ICON_PAUSE, "pause"},
	{SPR_ICON_SETTINGS, "settings"},
	{SPR_ICON_SAVE, "save"},
	{SPR_ICON_MAP, "map"},
	{SPR_ICON_TOWNS, "towns", SPR_CURSOR_TOWN},
	{SPR_ICON_SUBSIDIES, "subsidies"},
	{SPR_ICON_STATIONS, "stations"},
	{SPR_ICON_FINANCES, "finances"},
	{SPR_ICON_COMPANIES, "companies", SPR_CURSOR_HEADQUARTERS},
	{SPR_ICON_GRAPHS, "graphs"},
	{SPR_ICON_LEAGUE, "league"},
	{SPR_ICON_INDUSTRIES, "industries", SPR_CURSOR_INDUSTRY},
	{SPR_ICON_TRAINS, "trains"},
	{SPR_ICON_ROAD_VEHICLES, "road vehicles"},
	{SPR_ICON_SHIPS, "ships"},
	{SPR_ICON_AIRCRAFT, "aircraft"},
	{SPR_ICON_ZOOM_IN, "zoom in"},
	{SPR_ICON_ZOOM_OUT, "zoom out"},
	{SPR_ICON_BUILD_RAIL, "rail slant"},
	{SPR_ICON_BUILD_ROAD, "road slant"},
	{SPR_ICON_BUILD_WATER, "build water"},
	{SPR_ICON_BUILD_AIRPORT, "build airport"},
	{SPR_ICON_LANDSCAPING, "landscaping"},
	{SPR_ICON_MUSIC, "music"},
	{SPR_ICON_MESSAGES, "messages"},
	{SPR_QUERY, "help", SPR_CURSOR_QUERY},

	// Small map
	{SPR_ICON_MAP_CONTOURS, "contours"},
	{SPR_ICON_MAP_VEHICLES, "map vehicles"},
	{SPR_ICON_MAP_INDUSTRIES, "map industries"},
	{SPR_ICON_MAP_ROUTES, "map routes"},
	{SPR_ICON_MAP_VEGETATION, "map vegetation"},
	{SPR_ICON_MAP_OWNERS, "map owners"},

	// Vehicle window
	{SPR_ICON_CENTRE_VIEW, "centre view"},
	{SPR_ICON_GOTO_DEPOT, "to train depot"},
	{SPR_ICON_GOTO_DEPOT + 1, "to garage"},
	{SPR_ICON_GOTO_DEPOT + 2, "to hangar"},
	{SPR_ICON_GOTO_DEPOT + 3, "to ship depot"},
	{SPR_ICON_PASS_SIGNAL, "pass signal"},
	{SPR_ICON_ORDERS, "orders"},
	{SPR_ICON_DETAILS, "details"},
	{SPR_ICON_REFIT, "refit"},
	{SPR_ICON_TURN_AROUND, "turn around"},

	// Tools
	{SPR_ICON_RAISE_LAND, "raise land"},
	{SPR_ICON_LOWER_LAND, "lower land"},
	{SPR_ICON_DEMOLISH, "demolish"},
	{SPR_ICON_REMOVE, "remove"},
	{SPR_ICON_SIGN, "sign", SPR_CURSOR_SIGN},
	{SPR_ICON_BUY_LAND, "buy land", SPR_CURSOR_BUY_LAND},
	{SPR_ICON_TREES, "trees", SPR_CURSOR_TREES},
	{SPR_ICON_AIRPORT, "airport"},
	{SPR_ICON_DOCK, "dock", SPR_CURSOR_DOCK},
	{SPR_ICON_SHIP_DEPOT, "ship depot", SPR_CURSOR_SHIP_DEPOT},
	{SPR_ICON_BUS_STOP, "bus stop", SPR_CURSOR_BUS_STOP},
	{SPR_ICON_LORRY_STOP, "lorry stop", SPR_CURSOR_LORRY_STOP},
	{SPR_ICON_SIGNALS, "signals"},
	{SPR_ICON_RAIL_DEPOT, "rail depot", SPR_CURSOR_RAIL_DEPOT},
	{SPR_ICON_ROAD_DEPOT, "road depot", SPR_CURSOR_ROAD_DEPOT},
	{SPR_ICON_RAIL_STATION, "station", SPR_CURSOR_RAIL_STATION},
	{SPR_ICON_BRIDGE, "bridge", SPR_CURSOR_BRIDGE},
	{SPR_ICON_ROAD_Y, "road y", SPR_CURSOR_ROAD_Y},
	{SPR_ICON_ROAD_X, "road x", SPR_CURSOR_ROAD_X},
	{SPR_ICON_ROAD_TUNNEL, "road tunnel", SPR_CURSOR_ROAD_TUNNEL},
	{SPR_ICON_RAIL_TUNNEL, "rail tunnel", SPR_CURSOR_RAIL_TUNNEL},
	{SPR_ICON_MONORAIL_TUNNEL, "monorail tunnel", SPR_CURSOR_MONORAIL_TUNNEL},
	{SPR_ICON_MAGLEV_TUNNEL, "maglev tunnel", SPR_CURSOR_MAGLEV_TUNNEL},
	{SPR_ICON_ROCKS, "rocks", SPR_CURSOR_ROCKS},
	{SPR_ICON_LIGHTHOUSE_DESERT, "lighthouse", SPR_CURSOR_LIGHTHOUSE_DESERT},
	{SPR_ICON_TRANSMITTER, "transmitter", SPR_CURSOR_TRANSMITTER},

	// Lists and windows
	{SPR_ICON_WINDOW_SIZE, "window size"},
	{SPR_COMPANY_ICON, "company"},
	{SPR_FLAG_STOPPED, "flag stopped"},
	{SPR_FLAG_RUNNING, "flag running"},
	{SPR_CURSOR_BUSY, "busy"},
	{SPR_CURSOR_MOUSE, "pointer"},
};

// These rows go to SetFile::EXTRA, and so do their cursors, since PutButtons writes both to the
// same file. A row moved between the two tables changes the file its picture lands in. The
// right-hand caret is missing on purpose of the table's form: PutTheRest turns the left one.
constexpr Button EXTRA_BUTTONS[] = {
	{SPR_ICON_FAST_FORWARD, "fast forward"},
	{SPR_ICON_SWITCH_TOOLBAR, "switch"},
	{SPR_ICON_LEVEL_LAND, "level land", SPR_CURSOR_LEVEL_LAND},
	{SPR_ICON_CANAL, "canal x", SPR_CURSOR_CANAL},
	{SPR_ICON_LOCK, "lock", SPR_CURSOR_LOCK},
	{SPR_ICON_BUOY, "buoy", SPR_CURSOR_BUOY},
	{SPR_ICON_RIVER, "river", SPR_CURSOR_RIVER},
	{SPR_ICON_AQUEDUCT, "aqueduct", SPR_CURSOR_AQUEDUCT},
	{SPR_ICON_WAYPOINT, "waypoint", SPR_CURSOR_WAYPOINT},
	{SPR_ICON_RAIL_AUTO, "rail auto", SPR_CURSOR_RAIL_AUTO},
	{SPR_ICON_RAIL_CONVERT, "rail convert", SPR_CURSOR_RAIL_CONVERT},
	{SPR_ICON_ELRAIL_AUTO, "elrail auto", SPR_CURSOR_ELRAIL_AUTO},
	{SPR_ICON_ELRAIL_CONVERT, "elrail convert", SPR_CURSOR_ELRAIL_CONVERT},
	{SPR_ICON_ELRAIL_DEPOT, "elrail depot", SPR_CURSOR_ELRAIL_DEPOT},
	{SPR_ICON_ELRAIL_TUNNEL, "elrail tunnel", SPR_CURSOR_ELRAIL_TUNNEL},
	{SPR_ICON_MONORAIL_AUTO, "monorail auto", SPR_CURSOR_MONORAIL_AUTO},
	{SPR_ICON_MONORAIL_CONVERT, "monorail convert", SPR_CURSOR_MONORAIL_CONVERT},
	{SPR_ICON_MONORAIL_DEPOT, "monorail depot", SPR_CURSOR_MONORAIL_DEPOT},
	{SPR_ICON_MAGLEV_AUTO, "maglev auto", SPR_CURSOR_MAGLEV_AUTO},
	{SPR_ICON_MAGLEV_CONVERT, "maglev convert", SPR_CURSOR_MAGLEV_CONVERT},
	{SPR_ICON_MAGLEV_DEPOT, "maglev depot", SPR_CURSOR_MAGLEV_DEPOT},
	{SPR_ICON_AUTOROAD, "road auto", SPR_CURSOR_AUTOROAD},
	{SPR_ICON_AUTOTRAM, "tram auto", SPR_CURSOR_AUTOTRAM},
	{SPR_ICON_ONE_WAY, "one way"},
	{SPR_ICON_TRAM_Y, "tram y", SPR_CURSOR_TRAM_Y},
	{SPR_ICON_TRAM_X, "tram x", SPR_CURSOR_TRAM_X},
	{SPR_ICON_CATENARY, "catenary"},
	{SPR_ICON_LOADING, "loading"},
	{SPR_ICON_CONVERT_SIGNAL, "convert signal"},

	{SPR_COLOUR_SQUARE, "colour square"},
	{SPR_COLOUR_DOT, "colour dot"},
	{SPR_PADLOCK, "padlock"},
	{SPR_TICK_BOX, "tick box empty"},
	{SPR_TICK_BOX + 1, "tick box ticked"},
	{SPR_WARNING, "warning"},
	{SPR_RESIZE_RIGHT, "resize right"},
	{SPR_RESIZE_LEFT, "resize left"},
	{SPR_ARROW_DOWN_UP, "arrow down"},
	{SPR_ARROW_DOWN_UP + 1, "arrow up"},
	{SPR_ARROW_LEFT_RIGHT, "arrow left"},
	{SPR_ARROW_LEFT_RIGHT + 1, "arrow right"},
	{SPR_ICON_HOME, "home"},
	{SPR_STICKY_BOX, "pin stuck"},
	{SPR_STICKY_BOX + 1, "pin loose"},
	{SPR_SHADE_BOX, "shaded"},
	{SPR_SHADE_BOX + 1, "unshaded"},
	{SPR_ICON_SHARED_ORDERS, "shared orders"},
	{SPR_ARROW_BIG_UP_DOWN, "big arrow up"},
	{SPR_ARROW_BIG_UP_DOWN + 1, "big arrow down"},
	{SPR_FOLD_MARK, "folded"},
	{SPR_FOLD_MARK + 1, "unfolded"},
	{SPR_KEY_CARET_LEFT, "caret left"},
	{SPR_KEY_CAPS, "caps"},
	{SPR_KEY_SHIFT, "shift"},
	{SPR_KEY_BACKSPACE, "backspace"},
	{SPR_KEY_SPECIAL, "special"},
};

/** In the order of the cargo types. */
constexpr const char *CARGO[] = {
	"passengers",
	"coal",
	"mail",
	"oil",
	"livestock",
	"goods",
	"grain",
	"wood",
	"iron ore",
	"steel",
	"valuables",
	"fruit",
	"copper ore",
	"water",
	"diamonds",
	"food",
	"paper",
	"rubber",
	"sweets",
	"sugar",
	"toys",
	"candyfloss",
	"fizzy drinks",
	"toffee",
	"bubbles",
	"plastic",
	"batteries",
};

/** Mirrored in its own frame. */
Picture Turned(const Picture &picture)
{
	// The offset of the source is written back after mirroring, so that the turned picture stands
	// in the same place as the unturned one.
	Picture turned = Mirrored(picture);
	turned.x = picture.x;
	return turned;
}

/** An icon whose first rows are shifted behind the rest. */
Picture WithTopMoved(const Picture &grid, int rows, int dx, int dy)
{
	// The moved rows are put down first and the remaining rows second, which is why the top seems
	// to slide behind the rest. With rows = 7 and dy = 4, rows 0 to 6 land on 4 to 10 and meet the
	// fixed part from row 7 on.
	Picture moved(grid.width, grid.height);
	moved.Put(Part(grid, 0, 0, grid.width, rows), dx, dy);
	moved.Put(Part(grid, 0, rows, grid.width, grid.height - rows), 0, rows);
	// Outlining comes last so that the line follows the joined shape; callers therefore pass a
	// bare grid that has no outline yet.
	return Outlined(moved);
}

// Writes pictures to one sheet and takes them from one set of icons. The public Put methods each
// cover their own group of numbers and hand nothing to one another; what they share is the way to
// the sheet, through Put for pictures without an offset and PutAt for those with one.
class Painter {
public:
	explicit Painter(Sheet &sheet) : sheet(sheet) {}

	// The picture is taken by value because its offset is wiped before it is stored. This holds
	// for cursors too: whatever offset a picture arrives with is lost here, so one that needs an
	// offset must go through PutAt.
	void Put(SetFile file, uint32_t number, Picture picture)
	{
		picture.x = picture.y = 0;
		this->sheet.Put(file, static_cast<int>(number), std::move(picture));
	}

	void PutButtons(SetFile file, std::span<const Button> buttons)
	{
		for (const Button &button : buttons) {
			const Picture &icon = this->icons.Get(button.icon);
			this->Put(file, button.number, icon);
			// The cursor is made from the icon itself, so a change to the drawing reaches both.
			if (button.cursor != 0) this->Put(file, button.cursor, this->icons.Cursor(icon));
		}
	}

	// Names are put together from a kind of track and a heading, for example "rail" and "x" to
	// "rail x". The four headings lie under consecutive numbers, in an order that depends on the
	// kind of track.
	void PutTracks()
	{
		// Icon and cursor numbers advance together, so this serves kinds whose icons and cursors
		// share one order. For "rail" the offsets 0 to 3 become north-south, x, east-west and y in
		// both rows.
		const auto put = [&](SetFile file, uint32_t icon, uint32_t cursor, const std::string &way, const char *third,
							 const char *fourth) {
			for (const char *heading : {"north-south", "x", third, fourth}) {
				const Picture &picture = this->icons.Get(way + " " + heading);
				this->Put(file, icon++, picture);
				this->Put(file, cursor++, this->icons.Cursor(picture));
			}
		};
		put(SetFile::BASE, SPR_ICON_RAIL_TRACK, SPR_CURSOR_RAIL_TRACK, "rail", "east-west", "y");
		put(SetFile::BASE, SPR_ICON_MONORAIL_TRACK, SPR_CURSOR_MONORAIL_TRACK, "monorail", "east-west", "y");
		put(SetFile::EXTRA, SPR_ICON_ELRAIL_TRACK, SPR_CURSOR_ELRAIL_TRACK, "elrail", "east-west", "y");
		// Maglev cannot use the helper above because its icons and cursors are ordered
		// differently: y is icon 2 but cursor 3, and east-west is icon 3 but cursor 2. Hence two
		// loops with offsets written out.
		for (const auto &[offset, heading] : {std::pair{0, "north-south"}, {1, "x"}, {2, "y"}, {3, "east-west"}}) {
			this->Put(SetFile::BASE, SPR_ICON_MAGLEV_TRACK + offset, this->icons.Get(std::string("maglev ") + heading));
		}
		for (const auto &[offset, heading] : {std::pair{0, "north-south"}, {1, "x"}, {2, "east-west"}, {3, "y"}}) {
			this->Put(SetFile::BASE, SPR_CURSOR_MAGLEV_TRACK + offset,
				this->icons.Cursor(this->icons.Get(std::string("maglev ") + heading)));
		}
	}

	/** Cursors that move keep the pointer still. */
	void PutMovingCursors()
	{
		const auto put = [&](uint32_t number, const Picture &icon) {
			this->Put(SetFile::BASE, number, this->icons.Cursor(icon));
		};
		// The first five rows of the "demolish" grid are left out of each frame, to make room for
		// the fuse of that frame.
		constexpr int FUSE_ROWS = 5;
		const Picture &sticks = this->icons.Grid("demolish");
		// Four frames: the sticks without their top rows are joined with the grids "fuse 1 on" to
		// "fuse 4 on", and the outline is drawn around the result.
		for (int k = 0; k < 4; k++) {
			Picture icon(sticks.width, sticks.height);
			icon.Put(Part(sticks, 0, FUSE_ROWS, sticks.width, sticks.height - FUSE_ROWS), 0, FUSE_ROWS);
			put(SPR_CURSOR_DEMOLISH + k,
				Outlined(Over(icon, this->icons.Grid("fuse " + std::to_string(k + 1) + " on"))));
		}
		// Three frames each, in which just the top rows travel. For k = 0, 1, 2 the raising part
		// is shifted down by 4, 2, 0 and so climbs into place, the lowering part by 0, 2, 4 and so
		// sinks, and the goto part runs from 4 pixels left to its own place.
		for (int k = 0; k < 3; k++) {
			put(SPR_CURSOR_RAISE_LAND + k, WithTopMoved(this->icons.Grid("raise land"), 7, 0, 4 - 2 * k));
			put(SPR_CURSOR_LOWER_LAND + k, WithTopMoved(this->icons.Grid("lower land"), 7, 0, 2 * k));
			put(SPR_CURSOR_GOTO + k, WithTopMoved(this->icons.Grid("goto"), 8, 2 * k - 4, 0));
		}
		// Both maps start as the identity and alter a few entries, so the two frames of the
		// signals cursor differ from the icon in nothing but those colours.
		ColourMap only_red = IdentityMap(), only_green = IdentityMap();
		only_red[208] = 2, only_red[206] = 1;
		only_green[163] = 2, only_green[165] = 3, only_green[162] = 1;
		put(SPR_CURSOR_SIGNALS, Recoloured(this->icons.Get("signals"), only_red));
		put(SPR_CURSOR_SIGNALS + 1, Recoloured(this->icons.Get("signals"), only_green));
	}

	/** Buttons for each kind of vehicle, put together from the vehicle and a sign. */
	void PutVehicleButtons()
	{
		// The large picture is for selling a single vehicle; the small one is for icons that show
		// several vehicles or a sign beside one.
		struct Kind {
			const char *icon, *small;
		};
		// The index is added to each first number below, so this order is also the order of the
		// stored sprites: trains + 0, road vehicles + 1, ships + 2, aircraft + 3.
		constexpr Kind KINDS[] = {{"trains", "small train"}, {"road vehicles", "small lorry"}, {"ships", "small ship"},
			{"aircraft", "small aircraft"}};
		for (int k = 0; k < 4; k++) {
			const Picture &vehicle = this->icons.Get(KINDS[k].icon), &small = this->icons.Get(KINDS[k].small);
			this->Put(SetFile::EXTRA, SPR_ICON_SELL + k, this->Sell(vehicle));
			this->Put(SetFile::EXTRA, SPR_ICON_SELL_ALL + k, this->SellAll(small));
			this->Put(SetFile::EXTRA, SPR_ICON_REPLACE_ALL + k, this->ReplaceAll(small));
			// Road vehicles (k = 1) take the ready-made "clone" icon; the others are put together
			// from two small vehicles. The result is kept as a value because the button and its
			// cursor both need it.
			const Picture clone = k == 1 ? this->icons.Get("clone") : Clone(small);
			this->Put(SetFile::EXTRA, SPR_ICON_CLONE + k, clone);
			this->Put(SetFile::EXTRA, SPR_CURSOR_CLONE + k, this->icons.Cursor(clone));
			// Five signs on the same folder. The number paired with each sign is the one for
			// trains, and k leads on to the other kinds.
			for (const auto &[number, sign] : {std::pair{SPR_ICON_GROUP_NEW, "new"}, {SPR_ICON_GROUP_DELETE, "delete"},
					 {SPR_ICON_GROUP_RENAME, "rename"}, {SPR_ICON_GROUP_PROTECTED, "protected"},
					 {SPR_ICON_GROUP_OPEN, "open"}}) {
				this->Put(SetFile::EXTRA, number + k, this->Folder(small, this->icons.Get(sign)));
			}
		}
		// Two small trains 10 pixels apart make a chain. Its width of 21 equals that of the icon
		// in Sell, so centring puts it at column 0.
		Picture chain(21, 11);
		for (int wagon = 0; wagon < 2; wagon++) chain.Put(this->icons.Get("small train"), 10 * wagon, 0);
		this->Put(SetFile::EXTRA, SPR_ICON_SELL_CHAIN, this->Sell(chain));
	}

	void PutTheRest()
	{
		Picture open = this->icons.Grid("save"); // the shutter stands open in the pressed button
		// The shutter is copied out before the picture is changed, because its old and new places
		// overlap: columns 3 to 11 move to 5 to 13. The fill then darkens columns 3 and 4, which
		// the move has left behind.
		const Picture shutter = Part(open, 3, 0, 9, 7);
		open.Put(shutter, 5, 0);
		open.Fill(3, 1, 2, 5, 1);
		this->Put(SetFile::BASE, SPR_ICON_SAVE + 1, Outlined(open));

		// The jukebox buttons follow each other as previous, next, stop and play, and next is
		// simply previous turned round.
		const Picture &previous = this->icons.Get("previous"), &play = this->icons.Get("play");
		this->Put(SetFile::BASE, SPR_ICON_JUKEBOX, previous);
		this->Put(SetFile::BASE, SPR_ICON_JUKEBOX + 1, Turned(previous));
		this->Put(SetFile::BASE, SPR_ICON_JUKEBOX + 2, this->icons.Get("stop"));
		this->Put(SetFile::BASE, SPR_ICON_JUKEBOX + 3, play);
		this->Put(SetFile::EXTRA, SPR_ICON_PLAY_LEFT, Turned(play));
		this->Put(SetFile::EXTRA, SPR_KEY_CARET_RIGHT, Turned(this->icons.Get("caret left")));
		// The airport's icon is in the base file but its cursor in the extra one. A table row can
		// name only one file for both, so the cursor is stored here by hand.
		this->Put(SetFile::EXTRA, SPR_CURSOR_AIRPORT, this->icons.Cursor(this->icons.Get("airport")));

		this->Put(SetFile::TROPIC, SPR_ICON_DESERT, this->icons.Get("desert"));
		this->Put(SetFile::TROPIC, SPR_CURSOR_DESERT, this->icons.Cursor(this->icons.Get("desert")));

		// The place in CARGO is the offset of the sprite, so "mail" goes to SPR_CARGO_ICONS + 2.
		// Inserting or reordering a name shifts the icons of the cargoes after it.
		for (size_t k = 0; k < std::size(CARGO); k++) {
			this->Put(SetFile::BASE, SPR_CARGO_ICONS + static_cast<uint32_t>(k), this->icons.Get(CARGO[k]));
		}

		const Picture &dot = this->icons.Get("corner dot");
		this->PutAt(SetFile::BASE, SPR_CORNER_DOT, dot, -4, -4);
		// The far dot is the near one stretched to 17 by 17 by picking the nearest source pixel.
		// Multiplying before dividing keeps the fractions, and column 16 reads 16 * width / 17,
		// which stays below the width. The offset of -8 puts the middle pixel on the origin.
		Picture far(17, 17);
		for (int i = 0; i < 17 * 17; i++) {
			far.Set(i % 17, i / 17, dot.At(i % 17 * dot.width / 17, i / 17 * dot.height / 17));
		}
		this->PutAt(SetFile::BASE, SPR_CORNER_DOT_FAR, far, -8, -8);
		this->PutAt(SetFile::BASE, SPR_LAND_SIGN, this->icons.Get("land sign"), -5, -13);
		this->PutAt(SetFile::EXTRA, SPR_AREA_DOT, this->icons.Get("area dot"), -3, -2);
	}

private:
	// Counterpart of Put for pictures that are placed about a point on the map rather than in a
	// button; negative offsets reach left and up from that point.
	void PutAt(SetFile file, uint32_t number, Picture picture, int x, int y)
	{
		picture.x = x;
		picture.y = y;
		this->sheet.Put(file, static_cast<int>(number), std::move(picture));
	}

	/** The vehicle falls onto a heap of coins. */
	Picture Sell(const Picture &vehicle) const
	{
		// From top to bottom: the vehicle, centred with its lowest row at 18, the arrow from row
		// 20, and the coins flush with the bottom. A vehicle 11 high starts at row 19 - 11 = 8.
		// The arrow is put last so that it lies over the coins.
		Picture icon(21, 39);
		const Picture arrow = Outlined(this->icons.Grid("sell arrow on")),
					  coins = Outlined(this->icons.Grid("coins on"));
		icon.Put(vehicle, (icon.width - vehicle.width) / 2, 19 - vehicle.height);
		icon.Put(coins, 1, icon.height - coins.height);
		icon.Put(arrow, 1, 20);
		return icon;
	}

	// The third vehicle stands lower and between the first two and is put after them, so that it
	// appears in front; the coins come last and cover what reaches below row 10.
	Picture SellAll(const Picture &small) const
	{
		Picture icon(21, 22);
		for (const auto &[x, y] : {std::pair{0, 0}, {10, 0}, {5, 4}}) icon.Put(small, x, y);
		icon.Put(Outlined(this->icons.Grid("coins on")), 1, 10);
		return icon;
	}

	// The old vehicle stands at the upper left, the new one at the lower right, and the arrow
	// fills the free corner.
	Picture ReplaceAll(const Picture &small) const
	{
		Picture icon(22, 22);
		// The worn look mixes one third of a colour with a fixed grey and takes the nearest entry
		// of the grey ramp. A red part of 0 becomes 50 and one of 255 becomes 135, so contrast
		// shrinks. The loop starts at 1 to leave the transparent entry alone.
		ColourMap worn = IdentityMap();
		for (int i = 1; i < 256; i++)
			worn[i] = NearestColour({(PALETTE[i].r + 150) / 3, (PALETTE[i].g + 140) / 3, (PALETTE[i].b + 130) / 3},
				RampColours(Ramp::GREY));
		icon.Put(Recoloured(small, worn), 0, 0);
		icon.Put(small, 11, 11);
		icon.Put(Outlined(this->icons.Grid("replace arrow on")), 11, 1);
		return icon;
	}

	// The second vehicle lies 4 pixels right and down, over the first, which leaves 11 by 11
	// pixels for each within the 15 by 15 icon.
	static Picture Clone(const Picture &small)
	{
		Picture icon(15, 15);
		icon.Put(small, 0, 0);
		icon.Put(small, 4, 4);
		return icon;
	}

	// The sign goes on last, at the lower right, so that it stays readable over both folder and
	// vehicle.
	Picture Folder(const Picture &small, const Picture &sign) const
	{
		Picture icon = Outlined(this->icons.Grid("folder on"));
		icon.Put(small, 2, 4);
		icon.Put(sign, 12, 12);
		return icon;
	}

	// Borrowed, not owned: the sheet has to outlive the painter.
	Sheet &sheet;
	Icons icons;
};

// The drawing is handed to Group as a function, under the name "buttons". One Painter does the
// whole run, so the icons are set up once and not per method.
const Group buttons("buttons", [](Sheet &sheet) {
	Painter painter(sheet);
	painter.PutButtons(SetFile::BASE, BASE_BUTTONS);
	painter.PutButtons(SetFile::EXTRA, EXTRA_BUTTONS);
	painter.PutTracks();
	painter.PutMovingCursors();
	painter.PutVehicleButtons();
	painter.PutTheRest();
});

} // namespace

} // namespace art
