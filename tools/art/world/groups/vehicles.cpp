/** Vehicles of all kinds in their directions. */
#include "../engines.h"

#include "../cargo.h"
#include "tiles.h"

namespace art::world {

namespace {

/** The corner of a vehicle's box on which its picture is hung, seen from the vehicle's position. */
struct Corner {
	// In the units of the map, not in pixels; `DrawVehicle` turns them into a shift on the screen.
	int x, y;
};

/** Upright and level on the screen (N, E, S, W), along x (NE, SW), and along y (SE, NW). */
struct Boxes {
	// Which of the three applies depends on the heading alone, and opposite headings share one.
	Corner diagonal, along_x, along_y;
};

// The box reaches further back along the vehicle's length than across it, so -3 changes places
// with -1 when the vehicle turns from x to y.
constexpr Boxes LAND_BOXES = {{-1, -1}, {-3, -1}, {-1, -3}};
// The same pattern as on land, but for a much longer box: 16 along the ship and 3 across.
constexpr Boxes SHIP_BOXES = {{-3, -3}, {-16, -3}, {-3, -16}};
// All three are equal, so an aircraft is shifted by the same amount in every heading.
constexpr Boxes AIR_BOXES = {{-1, -1}, {-1, -1}, {-1, -1}};

// Colours of the shadow on the ground below: the first for roads and rails, the second for ships.
constexpr uint8_t ON_STONE = 18, ON_WATER = 16;

// All that sets one sort of vehicle apart when it is drawn. The defaults are those of a land
// vehicle, and the functions and constants below change only what differs.
struct Drawn {
	Boxes boxes = LAND_BOXES;
	// A copy, so `OnRoad` can change the shadow and outline of one sort without touching
	// `VEHICLE`.
	Look look = VEHICLE;
	// Half the side of the square in which the model is rendered, with the vehicle's position in
	// the middle: 24 gives a square from -24 to 24. It has to hold the model in every heading,
	// stretched as it is.
	int size = 24;
	double level_stretch = 1; ///< towards east and west, where a unit is widest: only wagons must reach each other
};

/** Roads and ballast are stone. */
Drawn OnRoad(bool toy)
{
	// Starts from the defaults, so the boxes, the size and the level stretch of 1 are kept for
	// lorries.
	Drawn drawn;
	drawn.look.shadow = ON_STONE;
	if (toy) drawn.look.outline = 2;
	return drawn;
}

Drawn OnRails(bool toy)
{
	// Rails share the shadow, boxes and toy outline of roads, so a change in `OnRoad` reaches
	// trains as well. Only the stretch differs: with 1.35, E and W are treated like the other
	// headings.
	Drawn drawn = OnRoad(toy);
	drawn.level_stretch = 1.35;
	return drawn;
}

// The look is written out here and not taken from `VEHICLE`: fields that are not named get the
// defaults of `Look`, and a change to `VEHICLE` does not reach ships. The same holds for aircraft
// below.
const Drawn AT_SEA = {SHIP_BOXES, {.sampling = 4, .shadow = ON_WATER, .from = -99, .to = 99}, 46, 1.15};
// No shadow is drawn into the picture, and the level stretch stays at 1.
const Drawn IN_THE_AIR = {AIR_BOXES, {.sampling = 4, .ground_shadow = false}, 40};

// Turns and stretches the model, renders it, cuts off the blank border and then shifts the picture
// to the corner of its box. The model itself is left as it is, so one model serves all headings.
Picture DrawVehicle(const Model &model, Heading heading, const Drawn &drawn)
{
	constexpr double UPRIGHT_STRETCH = 1.35;
	const int size = drawn.size;
	const bool level = heading == Heading::E || heading == Heading::W;
	// Only E and W take the stretch from `drawn`; a ship heading east gets 1.15, and one heading
	// north 1.35.
	const Model turned = model.Turn(heading, level ? drawn.level_stretch : UPRIGHT_STRETCH);
	const Picture picture = Trimmed(Render(turned, {-size, -size, size, size}, drawn.look));
	const bool along_x = heading == Heading::NE || heading == Heading::SW;
	const bool along_y = heading == Heading::SE || heading == Heading::NW;
	// What runs neither along x nor along y is N, E, S or W, and these share the diagonal corner.
	const Corner &corner = along_x ? drawn.boxes.along_x : along_y ? drawn.boxes.along_y : drawn.boxes.diagonal;
	// A step along x goes 2 left and 1 down on the screen, a step along y 2 right and 1 down; the
	// shift is the opposite of the corner's place. For a wagon along x the corner is (-3, -1),
	// which gives -2 * 2 = -4 across and 4 down. Along y it is 4 and 4, and on the diagonal 0 and
	// 2.
	return Moved(picture, -2 * (corner.y - corner.x), -(corner.x + corner.y));
}

/** Four views of what looks alike from both ends, or all eight. */
void Put(Sheet &sheet, SetFile file, int number, int views, const Model &model, const Drawn &drawn)
{
	// The loop counter becomes the heading, so the pictures lie in the catalogue in the order of
	// `Heading`. With four views only the first four headings are drawn, and the opposite ones
	// have no pictures of their own.
	for (int i = 0; i < views; i++) sheet.Put(file, number + i, DrawVehicle(model, static_cast<Heading>(i), drawn));
}

// --- wagons ----------------------------------------------------------------------------------------------------------

struct Carrier {
	// A number of the catalogue for wagons and toy lorries, but in `LORRIES` only a place counted
	// from the first lorry of an era.
	int number;
	Load load;
	// Left out in the tables for the empty vehicle, or where one set of pictures is all there is.
	bool full = false;
};

// Each row fills four numbers from its own on. Paper and copper ore are listed only as loaded, so
// no empty wagon is made for them here.
constexpr Carrier WAGONS[] = {
	{SPR_TRAIN_33, Load::PASSENGERS},
	{SPR_TRAIN_34, Load::COAL},
	{SPR_TRAIN_35, Load::MAIL},
	{SPR_TRAIN_36, Load::OIL},
	{SPR_TRAIN_37, Load::LIVESTOCK},
	{SPR_TRAIN_38, Load::GOODS},
	{SPR_TRAIN_44, Load::FOOD},
	{SPR_TRAIN_39, Load::GRAIN},
	{SPR_TRAIN_40, Load::WOOD},
	{SPR_TRAIN_42, Load::STEEL},
	{SPR_TRAIN_41, Load::IRON_ORE},
	{SPR_TRAIN_43, Load::VALUABLES},
	{SPR_TRAIN_34_LOADED, Load::COAL, true},
	{SPR_TRAIN_39_LOADED, Load::GRAIN, true},
	{SPR_TRAIN_40_LOADED, Load::WOOD, true},
	{SPR_TRAIN_42_LOADED, Load::STEEL, true},
	{SPR_TRAIN_41_LOADED, Load::IRON_ORE, true},
	{SPR_TRAIN_45_LOADED, Load::PAPER, true},
	{SPR_TRAIN_46_LOADED, Load::COPPER_ORE, true},
	{SPR_TRAIN_47, Load::WATER},
	{SPR_TRAIN_48, Load::FRUIT},
	{SPR_TRAIN_48_LOADED, Load::FRUIT, true},
	{SPR_TRAIN_49, Load::RUBBER},
	{SPR_TRAIN_49_LOADED, Load::RUBBER, true},
};

// The same loads as above except water, fruit and rubber, which have no smooth wagon.
constexpr Carrier SMOOTH_WAGONS[] = {
	{SPR_TRAIN_60, Load::PASSENGERS},
	{SPR_TRAIN_61, Load::COAL},
	{SPR_TRAIN_62, Load::MAIL},
	{SPR_TRAIN_63, Load::OIL},
	{SPR_TRAIN_64, Load::LIVESTOCK},
	{SPR_TRAIN_65, Load::GOODS},
	{SPR_TRAIN_71, Load::FOOD},
	{SPR_TRAIN_66, Load::GRAIN},
	{SPR_TRAIN_67, Load::WOOD},
	{SPR_TRAIN_69, Load::STEEL},
	{SPR_TRAIN_68, Load::IRON_ORE},
	{SPR_TRAIN_70, Load::VALUABLES},
	{SPR_TRAIN_61_LOADED, Load::COAL, true},
	{SPR_TRAIN_66_LOADED, Load::GRAIN, true},
	{SPR_TRAIN_67_LOADED, Load::WOOD, true},
	{SPR_TRAIN_69_LOADED, Load::STEEL, true},
	{SPR_TRAIN_68_LOADED, Load::IRON_ORE, true},
	{SPR_TRAIN_72_LOADED, Load::PAPER, true},
	{SPR_TRAIN_73_LOADED, Load::COPPER_ORE, true},
};

// These go to the file of toyland, even the rows whose names lack the word TOY. Cola and plastic
// have no loaded row.
constexpr Carrier TOY_WAGONS[] = {
	{SPR_TOY_TRAIN_33, Load::TOY_PASSENGERS},
	{SPR_TOY_TRAIN_35, Load::TOY_MAIL},
	{SPR_TRAIN_50, Load::SUGAR},
	{SPR_TRAIN_50_LOADED, Load::SUGAR, true},
	{SPR_TRAIN_51, Load::CANDYFLOSS},
	{SPR_TRAIN_51_LOADED, Load::CANDYFLOSS, true},
	{SPR_TRAIN_52, Load::TOFFEE},
	{SPR_TRAIN_52_LOADED, Load::TOFFEE, true},
	{SPR_TRAIN_53, Load::BUBBLES},
	{SPR_TRAIN_53_LOADED, Load::BUBBLES, true},
	{SPR_TRAIN_54, Load::BATTERIES},
	{SPR_TRAIN_54_LOADED, Load::BATTERIES, true},
	{SPR_TRAIN_55, Load::COLA},
	{SPR_TRAIN_56, Load::PLASTIC},
	{SPR_TRAIN_57, Load::SWEETS},
	{SPR_TRAIN_57_LOADED, Load::SWEETS, true},
	{SPR_TRAIN_58, Load::TOYS},
	{SPR_TRAIN_58_LOADED, Load::TOYS, true},
	{SPR_TRAIN_59, Load::FIZZY_DRINKS},
	{SPR_TRAIN_59_LOADED, Load::FIZZY_DRINKS, true},
};

const Group wagons("world wagons", [](Sheet &sheet) {
	// The names are bound to all members of `Carrier` in order, so a new member must be added to
	// each loop over these tables.
	for (const auto &[number, load, full] : WAGONS) {
		Put(sheet, SetFile::BASE, number, 4, WagonFor(load, full, Chassis::BOGIES), OnRails(false));
	}
	// Apart from the table, only the chassis differs from the loop above; loads and drawing are
	// the same.
	for (const auto &[number, load, full] : SMOOTH_WAGONS) {
		Put(sheet, SetFile::BASE, number, 4, WagonFor(load, full, Chassis::SMOOTH), OnRails(false));
	}
	for (const auto &[number, load, full] : TOY_WAGONS) {
		Put(sheet, SetFile::TOYLAND, number, 4, WagonFor(load, full, Chassis::TOY), OnRails(true));
	}
});

// --- engines ---------------------------------------------------------------------------------------------------------

struct Steam {
	// The first of eight numbers: steam engines get all headings, as their two ends differ.
	int number;
	// Fields that a row leaves out keep the defaults of `SteamPlan`. Those it names must stand in
	// the order in which the plan declares them, or the row does not compile.
	SteamPlan plan;
};

constexpr Steam STEAM_ENGINES[] = {
	{SPR_TRAIN_00, {.striped = true}},
	{SPR_TRAIN_01, {.boiler = 2.0, .chimney = 5.6, .tender = 2, .black = true}},
	{SPR_TRAIN_02, {.boiler = 1.8, .radius = .86, .dome = .62, .tender = 1.4, .tanks = true}},
	{SPR_TRAIN_03, {.boiler = 2.6, .covered = true}},
	{SPR_TRAIN_12, {.boiler = 2.2, .plough = true, .closed_cab = true}},
	{SPR_TRAIN_13, {.boiler = 2.3, .chimney = 5.4, .mouth = .9, .cow_catcher = true, .black = true}},
};

struct Engine {
	// Four views are enough only if both ends look the same. In the rows with 4, `front` and
	// `back` are equal or both left out; in those with 8, one end is shaped differently. Whoever
	// changes one end of a plan must check this number too.
	int number, views;
	LocoPlan plan;
};

constexpr Engine ENGINES[] = {
	{SPR_TRAIN_04, 4, {.windows = true, .white_band = true}},
	{SPR_TRAIN_05, 4, {.grilles = true}},
	{SPR_TRAIN_06, 8, {.front = 1.2, .tip = 5, .windows = true}},
	{SPR_TRAIN_08, 8, {.front = 2.6, .tip = 3.2, .grilles = true}},
	{SPR_TRAIN_10, 8, {.front = 1.6, .tip = 3.4, .windows = true, .white_band = true}},
	{SPR_TRAIN_14, 8, {.front_bonnet = 1.4, .back_bonnet = 3.4}},
	{SPR_TRAIN_15, 4, {.front = .6, .back = .6, .tip = 4.4, .grilles = true}},
	{SPR_TRAIN_16, 8, {.front = 1.0, .tip = 4.8, .grilles = true, .white_band = true}},
	{SPR_TRAIN_18, 4, {.front = .5, .back = .5, .tip = 4.4, .pantographs = 2, .ribbed_roof = true}},
	{SPR_TRAIN_19, 8, {.front_bonnet = 2.0, .pantographs = 1}},
	{SPR_TRAIN_20, 4, {.grilles = true, .pantographs = 2}},
	{SPR_TRAIN_21, 8, {.front = .8, .tip = 4.6, .windows = true, .pantographs = 1}},
	{SPR_TRAIN_25, 4, {.front = 1, .back = 1, .tip = 4, .white_band = true, .pantographs = 2}},
	{SPR_TRAIN_26, 8, {.front = 2.4, .tip = 3.2, .windows = true, .white_band = true, .smooth = true}},
	{SPR_TRAIN_28, 4, {.front = 1.4, .back = 1.4, .tip = 4, .windows = true, .smooth = true}},
	{SPR_TRAIN_29, 4, {.windows = true, .white_band = true, .smooth = true}},
	{SPR_TRAIN_30, 8, {.front = 2.0, .tip = 3.0, .grilles = true, .white_band = true, .smooth = true}},
	{SPR_TRAIN_31, 8, {.front = 3.4, .tip = 2.8, .windows = true, .white_band = true, .smooth = true}},
};

const Group engines("world engines", [](Sheet &sheet) {
	// Stands outside the tables because it has a builder of its own and no plan.
	Put(sheet, SetFile::BASE, SPR_TRAIN_23, 8, Railcar(true), OnRails(false));
	for (const auto &[number, plan] : STEAM_ENGINES)
		Put(sheet, SetFile::BASE, number, 8, SteamEngineOf(plan), OnRails(false));
	for (const auto &[number, views, plan] : ENGINES)
		Put(sheet, SetFile::BASE, number, views, Loco(plan), OnRails(false));
	struct Toy {
		int number, views;
		// The table holds only the functions; a model is built when the loop below reaches its
		// row.
		Model (*build)();
	};
	constexpr Toy TOYS[] = {{SPR_TOY_TRAIN_00, 8, ToyEngineWithBell}, {SPR_TOY_TRAIN_01, 8, ToyEngineWithKey},
		{SPR_TOY_TRAIN_02, 8, ToyEngine}, {SPR_TOY_TRAIN_12, 8, ToyDiesel}, {SPR_TOY_TRAIN_14, 8, ToyElectric},
		{SPR_TOY_TRAIN_26, 8, ToyLadybird}, {SPR_TOY_TRAIN_28, 4, ToyBonbon}};
	// `build` runs once for each row, and all views are turned from that one model.
	for (const auto &[number, views, build] : TOYS) Put(sheet, SetFile::TOYLAND, number, views, build(), OnRails(true));
});

// --- lorries ---------------------------------------------------------------------------------------------------------

/** The order of the loads is the same in all three generations; they begin at the bus. */
constexpr Carrier LORRIES[] = {
	{0, Load::PASSENGERS},
	{1, Load::COAL},
	{2, Load::MAIL},
	{3, Load::OIL},
	{4, Load::LIVESTOCK},
	{5, Load::GOODS},
	{6, Load::FOOD},
	{7, Load::GRAIN},
	{8, Load::WOOD},
	{9, Load::STEEL},
	{10, Load::IRON_ORE},
	{11, Load::VALUABLES},
	{12, Load::COAL, true},
	{13, Load::GRAIN, true},
	{14, Load::WOOD, true},
	{15, Load::STEEL, true},
	{16, Load::IRON_ORE, true},
	{17, Load::PAPER, true},
	{18, Load::COPPER_ORE, true},
	{19, Load::WATER},
	{20, Load::FRUIT},
	{21, Load::RUBBER},
	{22, Load::FRUIT, true},
	{23, Load::RUBBER, true},
};

// Unlike `LORRIES`, these rows hold full catalogue numbers, as there is only one generation of toy
// lorries.
constexpr Carrier TOY_LORRIES[] = {
	{SPR_ROADVEH_51, Load::TOY_PASSENGERS},
	{SPR_ROADVEH_52, Load::SUGAR},
	{SPR_ROADVEH_52_LOADED, Load::SUGAR, true},
	{SPR_ROADVEH_53, Load::CANDYFLOSS},
	{SPR_ROADVEH_53_LOADED, Load::CANDYFLOSS, true},
	{SPR_ROADVEH_54, Load::TOFFEE},
	{SPR_ROADVEH_54_LOADED, Load::TOFFEE, true},
	{SPR_ROADVEH_55, Load::BUBBLES},
	{SPR_ROADVEH_55_LOADED, Load::BUBBLES, true},
	{SPR_ROADVEH_56, Load::TOY_MAIL},
	{SPR_ROADVEH_57, Load::COLA},
	{SPR_ROADVEH_58, Load::PLASTIC},
	{SPR_ROADVEH_59, Load::BATTERIES},
	{SPR_ROADVEH_59_LOADED, Load::BATTERIES, true},
	{SPR_ROADVEH_60, Load::SWEETS},
	{SPR_ROADVEH_60_LOADED, Load::SWEETS, true},
	{SPR_ROADVEH_61, Load::TOYS},
	{SPR_ROADVEH_61_LOADED, Load::TOYS, true},
	{SPR_ROADVEH_62, Load::FIZZY_DRINKS},
	{SPR_ROADVEH_62_LOADED, Load::FIZZY_DRINKS, true},
};

// Draws one whole generation: 24 places of eight views, which fill the 192 numbers from `first` on
// without a gap.
void PutLorries(Sheet &sheet, int first, Era era)
{
	for (const auto &[place, load, full] : LORRIES) {
		// Loaded coal has place 12, so its pictures are `first` + 96 to `first` + 103. A new place
		// in the table needs eight more numbers in each of the three generations.
		Put(sheet, SetFile::BASE, first + 8 * place, 8, LorryFor(load, full, era), OnRoad(false));
	}
}

// The three generations share the table of loads and differ only in their first number and the era
// given to `LorryFor`.
const Group first_lorries("world lorries 1930", [](Sheet &sheet) { PutLorries(sheet, SPR_ROADVEH_00, Era::FIRST); });
const Group second_lorries("world lorries 1965", [](Sheet &sheet) { PutLorries(sheet, SPR_ROADVEH_17, Era::SECOND); });
const Group third_lorries("world lorries 1995", [](Sheet &sheet) { PutLorries(sheet, SPR_ROADVEH_34, Era::THIRD); });
const Group toy_lorries("world lorries toyland", [](Sheet &sheet) {
	for (const auto &[number, load, full] : TOY_LORRIES) {
		// The toy outline comes from `OnRoad(true)`; shadow and boxes are those of the other
		// lorries.
		Put(sheet, SetFile::TOYLAND, number, 8, LorryFor(load, full, Era::TOY), OnRoad(true));
	}
});

// --- ships and aircraft ----------------------------------------------------------------------------------------------

const Group ships("world ships", [](Sheet &sheet) {
	// A ship's two ends differ, so each one gets all eight headings.
	Put(sheet, SetFile::BASE, SPR_SHIP_00, 8, Freighter(), AT_SEA);
	Put(sheet, SetFile::BASE, SPR_SHIP_01, 8, Tanker(), AT_SEA);
	Put(sheet, SetFile::BASE, SPR_SHIP_02, 8, Ferry(), AT_SEA);
	Put(sheet, SetFile::BASE, SPR_SHIP_03, 8, Hovercraft(), AT_SEA);
	// The toy boats go to toyland's file under numbers of their own, but with the same boxes,
	// shadow and stretch as the other ships.
	Put(sheet, SetFile::TOYLAND, SPR_TOY_SHIP_00, 8, PaperBoat(), AT_SEA);
	Put(sheet, SetFile::TOYLAND, SPR_TOY_SHIP_02, 8, DuckFerry(), AT_SEA);
});

struct Aeroplane {
	int number;
	// As with the engines, a row names only what departs from the defaults, in the order of the
	// plan's fields.
	PlanePlan plan;
};

// No row names more than one of `props`, `jets` and `tail_jets`. The longest plan is 19, and a
// longer one has to fit the square of `IN_THE_AIR` in every heading.
constexpr Aeroplane AEROPLANES[] = {
	{SPR_AIRCRAFT_00, {.length = 13, .nose = 1.4, .span = 8.4, .chord = 4, .sweep = .4, .props = 3, .ribbed = true}},
	{SPR_AIRCRAFT_01,
		{.length = 10, .radius = .95, .nose = 1.2, .span = 7, .chord = 3, .sweep = .1, .high_wing = true, .props = 1}},
	{SPR_AIRCRAFT_03, {.length = 16, .span = 8.6, .sweep = .8, .props = 4, .tail = Tail::TRIPLE}},
	{SPR_AIRCRAFT_04, {.length = 14.5, .span = 8, .chord = 3, .sweep = .5, .high_wing = true, .props = 2}},
	{SPR_AIRCRAFT_05, {.length = 16, .span = 8, .chord = 4.2, .sweep = 2, .jets = 2}},
	{SPR_AIRCRAFT_09, {.length = 19, .radius = .85, .nose = 4.4, .span = 5.6, .chord = 9, .sweep = 7, .delta = true}},
	{SPR_AIRCRAFT_10, {.length = 17, .span = 8.4, .chord = 4, .sweep = 2.8, .jets = 4}},
	{SPR_AIRCRAFT_11, {.length = 16.5, .span = 7.4, .chord = 4, .sweep = 2.6, .tail_jets = 3, .tail = Tail::HIGH}},
	{SPR_AIRCRAFT_12, {.length = 18.5, .radius = 1.35, .span = 9, .chord = 4.8, .sweep = 3, .jets = 4, .hump = true}},
	{SPR_AIRCRAFT_13, {.length = 14, .span = 7, .chord = 3.8, .sweep = 2, .jets = 2}},
	{SPR_AIRCRAFT_14, {.length = 17.5, .radius = 1.3, .span = 8.8, .chord = 4.6, .sweep = 2.8, .jets = 2}},
	{SPR_AIRCRAFT_15,
		{.length = 13, .radius = .9, .span = 6.4, .chord = 3, .sweep = 1.6, .tail_jets = 2, .tail = Tail::HIGH}},
	{SPR_AIRCRAFT_16, {.length = 18.5, .radius = 1.6, .span = 9.6, .chord = 5.4, .sweep = 3, .jets = 4}},
	{SPR_AIRCRAFT_17, {.length = 18, .radius = 1.1, .span = 9.2, .chord = 4, .sweep = 3.4, .jets = 2}},
	{SPR_AIRCRAFT_18,
		{.length = 10, .radius = 1.3, .span = 9.8, .chord = 8, .sweep = 6, .tail = Tail::NONE, .delta = true}},
	{SPR_AIRCRAFT_19, {.length = 15,
						  .radius = .75,
						  .nose = 3.4,
						  .span = 5,
						  .chord = 5.6,
						  .sweep = 4,
						  .tail_jets = 2,
						  .delta = true,
						  .canard = true}},
};

const Group aircraft("world aircraft", [](Sheet &sheet) {
	// Numbers 02 and 06 to 08 are missing from `AEROPLANES` because they are put here, from
	// builders of their own.
	Put(sheet, SetFile::BASE, SPR_AIRCRAFT_02, 8, Airliner(), IN_THE_AIR);
	for (const auto &[number, plan] : AEROPLANES) Put(sheet, SetFile::BASE, number, 8, Plane(plan), IN_THE_AIR);
	// The three helicopters come from one builder and differ in the fields named here; the rest
	// are its defaults.
	Put(sheet, SetFile::BASE, SPR_AIRCRAFT_06, 8, Helicopter({.cabin = 2.2, .bubble = true}), IN_THE_AIR);
	Put(sheet, SetFile::BASE, SPR_AIRCRAFT_07, 8, Helicopter({.cabin = 5.6, .radius = 1.35, .boom = 4.4}), IN_THE_AIR);
	Put(sheet, SetFile::BASE, SPR_AIRCRAFT_08, 8, Helicopter({.cabin = 3.4, .boom = 4.6, .fan = true}), IN_THE_AIR);
	struct Toy {
		int number;
		Model (*build)();
	};
	constexpr Toy TOYS[] = {{SPR_AIRCRAFT_20, ToyBee}, {SPR_AIRCRAFT_21, BalsaPlane}, {SPR_AIRCRAFT_22, Biplane},
		{SPR_AIRCRAFT_23, PaperDart}, {SPR_AIRCRAFT_24, TeaCupSaucer}, {SPR_AIRCRAFT_25, ToyRocketPlane}};
	// All toy aircraft get eight views, so unlike the toy engines their table needs no column for
	// that.
	for (const auto &[number, build] : TOYS) Put(sheet, SetFile::TOYLAND, number, 8, build(), IN_THE_AIR);
});

} // namespace

} // namespace art::world
