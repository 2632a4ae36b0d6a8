/**
 * The state hash hears everything that is saved, and nothing else.
 */
#include "saveload/state_hash.h"

#include <algorithm>
#include <cstring>
#include <map>
#include <set>
#include <sstream>

#include <gtest/gtest.h>

#include "base/random_func.h"
#include "cargo/cargopayment.h"
#include "cargo/subsidy.h"
#include "command/gamelog.h"
#include "company/cheat.h"
#include "company/company_base.h"
#include "company/economy.h"
#include "company/sign.h"
#include "grid/map.h"
#include "industry/industry.h"
#include "map/animated_tile.h"
#include "newgrf/grf_config.h"
#include "saveload/after_load.h"
#include "saveload/load_archive.h"
#include "saveload/save_archive.h"
#include "settings/client_settings.h"
#include "settings/game_settings.h"
#include "station/depot.h"
#include "station/roadstop.h"
#include "station/station.h"
#include "station/waypoint.h"
#include "town/town.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/autoreplace.h"
#include "vehicle/disaster/disaster.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/engine.h"
#include "vehicle/group.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"
#include "worldgen/initialize_game.h"

namespace {

/** A number in memory, or a text, link or list. */
struct Place {
	std::string name;
	const SaveLoad *row;
	// Where the field starts in the living object; for an array this is its first element, and the
	// element number is added in Toggle.
	void *address;
	uint8_t element;
};

/** Finds the place of every field, by the kind of its record; of each kind of place the first one is enough. */
class Places final : public SaveListener {
public:
	std::vector<Place> found;
	std::set<std::string> elements; ///< chunks that had any

	Places() : SaveListener(true) {}

	void Chunk(const ChunkHandler &chunk) override { this->chunk = chunk.id.ToText(); }
	void SetArrayIndex(unsigned) override { this->elements.insert(this->chunk); }
	void Field(const SaveLoad &row, void *address) override
	{
		// The key holds the chunk as well as the row, so a row that two chunks share is noted once
		// for each. Further objects of a chunk add nothing, and the address stays that of the
		// first object.
		if (!this->seen.emplace(&row, this->chunk).second) return;
		for (uint8_t i = 0; i < row.count; i++) {
			// The name begins with the four letters of the chunk, which HearsEveryField cuts off
			// again to choose what it skips. Elements of an array get their number at the end.
			const std::string name = this->chunk + " " + row.name + (row.count > 1 ? " " + std::to_string(i) : "");
			this->found.push_back({name, &row, address, i});
		}
	}
	// Field has already noted the place, so the values themselves are of no interest here.
	void Number(const char *, int, FileType, int64_t &) override {}
	void Text(const char *, std::string &) override {}
	void Reference(const char *, int, ReferenceKind, uint32_t) override {}

private:
	std::string chunk;
	std::set<std::pair<const SaveLoad *, std::string>> seen;
};

/** A world with an object of every kind. All links lead somewhere. */
struct SmallWorld {
	Town *town;
	Company *company;
	Station *station;
	Train *train;
	Sign *sign;

	SmallWorld()
	{
		// The map comes first, since TileXY depends on its size.
		AllocateMap(64, 64);
		this->town = Town::Create(TileXY(5, 5));
		this->company = Company::Create();
		this->company->engine_renewals = EngineRenew::Create(1, 2, ALL_GROUP);
		this->company->engine_renewals->next = EngineRenew::Create(3, 4, ALL_GROUP);
		// Two quarters of history are saved with the company, which KeepTheirSizes counts as 2 *
		// QUARTER.
		this->company->history_count = 2;
		Group::Create();
		Engine::Create();
		_engine_mngr.mapping.resize(1);
		Depot::Create(TileXY(6, 6), this->town->index);
		Subsidy::Create();
		this->sign = Sign::Create(COMPANY_FIRST);
		Industry::Create()->town = this->town;

		this->station = Station::Create(TileXY(7, 7));
		this->station->town = this->town;
		// The list is longer than spec_count on purpose of the sizes below: two specs are expected
		// in the record, not four.
		this->station->spec_list.resize(4);
		this->station->spec_count = 2;
		this->station->bus_stops = RoadStop::Create(TileXY(7, 7));
		this->station->bus_stops->next = RoadStop::Create(TileXY(7, 8));
		this->station->truck_stops = RoadStop::Create(TileXY(7, 9));
		Waypoint::Create(TileXY(8, 8))->town = this->town;

		OrderList *orders = OrderList::Create();
		orders->first = Order::Create();
		orders->first->next = Order::Create();

		// Vehicles are made in the order in which KeepTheirSizes lists the sizes of VEHS: two
		// trains, road vehicle, ship, aircraft, effect and disaster.
		this->train = Train::Create();
		this->train->next = Train::Create();
		// A train would not share orders with a road vehicle in play. Here a link just must not be
		// null, or Toggle would swap null for null and the hash would stay the same.
		this->train->next_shared = RoadVehicle::Create();
		this->train->orders = orders;
		this->train->cargo.SavedPackets() = {CargoPacket::Create()};
		Ship::Create();
		Aircraft::Create();
		EffectVehicle::Create();
		DisasterVehicle::Create()->next = this->train;
		// This list and the packets of goods[0] hold one entry each; they are the 2 * REFERENCE in
		// the size of the station.
		this->station->loading_vehicles = {this->train};
		this->station->goods[0].cargo.SavedPackets() = {CargoPacket::Create()};
		CargoPayment::Create()->front = this->train;

		_animated_tile_list = {TileXY(3, 3)};
		_grfconfig.push_back(std::make_unique<GRFConfig>());
	}
};

/** Counts the bytes of each object, or of a chunk without objects. */
class Sizes final : public SaveListener {
public:
	std::vector<int> sizes;

	void Chunk(const ChunkHandler &chunk) override
	{
		// A CH_RIFF chunk has one total, begun here. Other chunks begin a total with each
		// SetArrayIndex, so without objects their list stays empty. One of the two must come
		// before a value, since the methods below add to the last total.
		if (chunk.type == CH_RIFF) this->sizes.push_back(0);
	}
	void SetArrayIndex(unsigned) override { this->sizes.push_back(0); }
	void Number(const char *, int, FileType type, int64_t &) override { this->sizes.back() += FileTypeSize(type); }
	void Text(const char *, std::string &text) override { this->sizes.back() += 1 + text.size(); }
	void Reference(const char *, int, ReferenceKind, uint32_t) override { this->sizes.back() += 4; }
	// Bytes that belong to no field still take room in the record, so they count too.
	void Gap(size_t bytes) override { this->sizes.back() += bytes; }
};

std::vector<std::string> Lines()
{
	std::stringstream dump;
	DumpState(dump);
	std::vector<std::string> lines;
	for (std::string line; std::getline(dump, line);) lines.push_back(line);
	return lines;
}

/** Takes the contents of a list away, or gives them back. */
template <class T>
void ToggleList(void *address)
{
	// One store for each T. The first call leaves the list empty and the second fills it again, so
	// calls must come in pairs on the same list; otherwise the next list would receive the
	// contents of this one.
	static std::list<T *> taken;
	static_cast<std::list<T *> *>(address)->swap(taken);
}

/** Gives a place another value, and with the second call the old one. */
void Toggle(const Place &place)
{
	static void *taken = nullptr;
	switch (place.row->file) {
		case FileType::TEXT: {
			std::string &text = *static_cast<std::string *>(place.address);
			// An empty text becomes "x" and then empty again. A text that already ends in x loses
			// it first and gets it back with the second call.
			text.ends_with('x') ? text.pop_back() : text.push_back('x');
			return;
		}
		case FileType::REFERENCE:
		case FileType::OLD_REFERENCE: {
			void *link;
			// The type of the pointer is unknown here, so its bytes are copied. The first call
			// writes null and keeps the link in taken; the second puts the link back and leaves
			// taken null for the next place.
			std::memcpy(&link, place.address, sizeof(link));
			std::memcpy(place.address, &taken, sizeof(taken));
			taken = link;
			return;
		}
		case FileType::REFERENCES:
			place.row->reference == REF_VEHICLE ? ToggleList<Vehicle>(place.address)
												: ToggleList<CargoPacket>(place.address);
			return;
		default: {
			const MemoryType type = place.row->memory;
			// The address is that of the whole array: element 2 of a 4-byte type lies 8 bytes
			// further on. Flipping the lowest bit twice gives the old value.
			void *value = static_cast<uint8_t *>(place.address) + place.element * MemoryTypeSize(type);
			WriteValue(value, type, ReadValue(value, type) ^ 1);
		}
	}
}

TEST(StateHash, HearsEveryField)
{
	const SmallWorld world;
	Places places;
	for (const ChunkTable *table : _chunk_handlers) {
		for (const ChunkHandler &chunk : *table) {
			SaveChunk(chunk, places);
			// Every array chunk of the present version must have met an object. A new chunk fails
			// here until SmallWorld gets one, as its fields would otherwise go untested.
			const bool is_array = chunk.type != CH_RIFF && chunk.IsIn({});
			EXPECT_EQ(places.elements.contains(chunk.id.ToText()), is_array) << chunk.id.ToText();
		}
	}
	// Without places the loop below would pass and prove nothing.
	EXPECT_GT(places.found.size(), 600u);

	const uint64_t before = StateHash();
	for (const Place &place : places.found) {
		const std::string_view chunk = std::string_view(place.name).substr(0, 4);
		if (chunk == "VIEW" || chunk == "AIPL" || chunk == "GLOG") continue;
		if (chunk == "MAPS") continue; // told from copies of the size
		Toggle(place);
		EXPECT_NE(StateHash(), before) << place.name;
		Toggle(place);
	}
	// This shows that the second Toggle calls restored everything; a leftover change would have
	// let later fields pass without being heard.
	EXPECT_EQ(StateHash(), before);
}

/** Savegames of this version are read by these sizes. */
TEST(SavedRecords, KeepTheirSizes)
{
	constexpr int REFERENCE = 4;
	constexpr int QUARTER = 32;
	constexpr int SPEC = 5;
	// One number for each object, in the order they are saved. The variable parts follow the
	// lengths of the lists in SmallWorld: the station takes 355 + 8 + 10 = 373 bytes, the company
	// 569 + 64 = 633.
	const std::map<std::string, std::vector<int>> expected = {
		{"DATE", {32}},
		{"VIEW", {9}},
		{"CHTS", {20}},
		/* Two parts of a train, the first with a packet of cargo, and one vehicle of each other type. */
		{"VEHS", {174 + REFERENCE, 174, 179, 171, 177, 38, 55}},
		{"DEPT", {6}},
		{"ORDR", {14, 14}},
		{"ORDL", {4}},
		{"INDY", {166}},
		{"CAPY", {20}},
		{"ECMY", {33}},
		{"SUBS", {9}},
		{"EIDS", {8}},
		{"ENGN", {46}},
		{"CITY", {149}},
		{"SIGN", {11}},
		{"STNN", {355 + 2 * REFERENCE + 2 * SPEC, 31}},
		{"ROAD", {9, 9, 9}},
		{"PLYR", {569 + 2 * QUARTER}},
		{"ANIT", {4}},
		{"NGRF", {535}},
		{"GRPS", {6}},
		{"CAPA", {24, 24}},
		{"ERNW", {10, 10}},
		{"RAIL", std::vector<int>(16, 4)},
	};
	const SmallWorld world;
	for (const ChunkTable *table : _chunk_handlers) {
		for (const ChunkHandler &chunk : *table) {
			const auto found = expected.find(chunk.id.ToText());
			if (found == expected.end() || !chunk.IsIn({})) continue;
			Sizes listener;
			SaveChunk(chunk, listener);
			EXPECT_EQ(listener.sizes, found->second)
				<< found->first << " has other fields: that takes a new SAVEGAME_VERSION, and then the new size here";
		}
	}
}

/** Every field goes into a savegame and comes back, links and lists, too. */
TEST(SavedRecords, ComeBackAsTheyWere)
{
	const SmallWorld world;
	world.town->custom_name = "Nether Saving";
	world.train->name = "Express";
	// This doesn't fit into 32 bits, so a field saved too narrow would show.
	world.company->money = -1'234'567'890'123;
	const std::vector<std::string> before = Lines();

	Payload payload;
	SaveArchive save(payload);
	for (const ChunkTable *table : _chunk_handlers) save.Save(*table);
	save.End();

	// All that was saved is removed or changed first, so equal lines afterwards can come only from
	// the payload. The map gets another size for the same reason.
	EmptyPools();
	_engine_pool.CleanPool();
	AllocateMap(128, 64);
	_engine_mngr.mapping.clear();
	_animated_tile_list.clear();
	GamelogReset();
	LoadArchive load(payload);
	load.FindChunks();
	load.LoadChunks();
	// The pool was emptied above, so an engine has to exist again before CopyTempEngineData runs.
	Engine::Create(); // as the add-ons do
	CopyTempEngineData();

	const std::vector<std::string> after = Lines();
	ASSERT_EQ(after.size(), before.size());
	for (size_t i = 0; i < after.size(); i++) EXPECT_EQ(after[i], before[i]);
}

TEST(StateHash, HearsMapAndSettings)
{
	const SmallWorld world;
	// The last tile of the 64 by 64 map, which a loop that ends too early would miss.
	const TileIndex tile = TileXY(63, 63);
	const uint64_t before = StateHash();
	for (uint8_t *byte :
		{&_m[tile].type_height, &_m[tile].m1, &_m[tile].m3, &_m[tile].m4, &_m[tile].m5, &_m[tile].m6, &_me[tile].m7}) {
		*byte ^= 1;
		EXPECT_NE(StateHash(), before);
		*byte ^= 1;
	}
	// m2 is wider than a byte, and this value changes nothing in its lower one.
	_m[tile].m2 = 0x100;
	EXPECT_NE(StateHash(), before);
	_m[tile].m2 = 0;

	_settings_game.difficulty.max_loan++;
	EXPECT_NE(StateHash(), before);
	_settings_game.difficulty.max_loan--;
	EXPECT_EQ(StateHash(), before);
}

TEST(StateHash, DoesNotHearCachesAndViews)
{
	const SmallWorld world;
	// All changes below add up and are compared once at the end, so a failure doesn't tell which
	// of them was heard.
	const uint64_t before = StateHash();

	world.town->population = 1000;
	world.town->label.center = 77;
	world.company->rail_types = 3;
	world.company->engine_counts = {5};
	world.station->rect = {};
	world.station->anim_triggers = 1;
	world.station->industries_near = {*Industry::Iterate().begin()};
	world.train->previous = world.train;
	world.train->sprite_box = {1, 2, 3, 4};
	world.train->consist_weight = 90;
	world.train->image = 5;
	world.sign->sign.width_normal = 9;
	_price[0] = 7;
	_economy.max_loan = 8;
	_settings_game.locale.units = 2;
	_settings_client.gui.autosave = 0;
	_grfconfig[0]->filename = "elsewhere.grf";
	_interactive_random.Next();

	EXPECT_EQ(StateHash(), before);
}

TEST(DumpState, ShowsWhereTwoGamesDiffer)
{
	const SmallWorld world;
	const std::vector<std::string> before = Lines();
	world.company->money += 1000;
	world.company->liveries[LS_BUS].colour1 = COLOUR_RED;
	world.station->town = nullptr;
	world.train->name = "Express";
	_m[TileXY(3, 9)].m5 = 0xAB;
	const std::vector<std::string> after = Lines();

	ASSERT_EQ(before.size(), after.size());
	std::vector<std::string> changed;
	for (size_t i = 0; i < after.size(); i++) {
		// Lines are collected in the order of the dump, not of the changes above: the tile first,
		// then vehicle, station and company. The dump writes m5 in hexadecimal and names a livery
		// by its number, so LS_BUS appears as 14.
		if (after[i] != before[i]) changed.push_back(after[i]);
	}
	const auto number = [](const auto *object) { return std::to_string(object->index); };
	EXPECT_EQ(changed, (std::vector<std::string>{
						   "tile 3,9: type 0 height 0 m1 0 m2 0 m3 0 m4 0 m5 ab m6 0 m7 0",
						   "VEHS " + number(world.train) + " name: \"Express\"",
						   "STNN " + number(world.station) + " town: none",
						   "PLYR " + number(world.company) + " money: 1000",
						   "PLYR " + number(world.company) + " liveries[14].colour1: 4",
					   }));
}

} // namespace
