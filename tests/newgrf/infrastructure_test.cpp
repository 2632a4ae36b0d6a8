/** Canals, rails and cargos of add-ons, and what these advise scripts to buy. */
#include "newgrf/infrastructure.h"

#include "cargo/cargopacket.h"
#include "cargo/cargopayment.h"
#include "cargo/cargotype.h"
#include "map/water_map.h"
#include "road/road_map.h"
#include "station/station.h"
#include "station/station_func.h"
#include "support/add_on_game.h"
#include "support/add_on_questions.h"
#include "support/land_world.h"
#include "town/town.h"

namespace {

// Checks what add-ons do to cargo payment and ratings, to the pictures of canals, rails and
// cargos, and to the advice scripts get on buying. A test loads one or more small files into an
// emptied list, then calls the game function that consults them. To check variables, a file is
// loaded that tells a single one, and the game is made to ask it. The order of the files matters
// where several could answer.
constexpr CargoID COAL = 1;
constexpr TileIndex PLACE = 20 * 64 + 21;

class AddOnInfrastructure : public LandWorld {
protected:
	/** The running game uses these files alone. */
	void Load(std::initializer_list<std::string> files) const
	{
		_grfconfig.clear();
		for (const std::string &text : files) {
			// The number of files so far makes the names FIL0, FIL1 and so on, so several files
			// can be loaded together without sharing a name.
			this->game.Use("add_on FIL" + std::to_string(_grfconfig.size()) + " \"Infrastructure\" \"\"\n" + text);
		}
		AddOnGame::Load();
		StartupEconomy();
	}

	/** Lets an add-on find out each variable while `ask` is going on; `use` tells what belongs to a kind of thing. */
	void ExpectToKnow(
		const std::string &kind, const std::string &use, std::initializer_list<VariableRow> rows, void (*ask)()) const
	{
		// The calls behind `ask` have no room for a row number, so the add-on could not know which
		// variable is wanted. Therefore each row gets a file and a load of its own.
		for (const VariableRow &row : rows) {
			this->Load({"choose " + kind + " tells: " + row.variable + "\n store value 0\nuse " + kind + use});
			ExpectVariables(std::array{row}, [ask](uint32_t) { ask(); });
		}
	}

	const AddOnGame game;
};

/** What coal has earned after a journey. */
int GetIncome() { return static_cast<int>(GetTransportedGoodsIncome(8, 50, 5, COAL)); }

/** The rating of coal that nobody has fetched for long, when it is found out anew. */
int GetRating()
{
	// So many ticks in a row hold exactly one new rating of the station, whatever its turn. A
	// rating moves by 2 at a time, so 100 becomes 102 or 98.
	constexpr int PERIOD = 185;
	Station *st = Station::Create(PLACE);
	st->owner = _current_company;
	st->town = Town::Create(PLACE);
	st->facilities = FACILITY_TRAIN;
	GoodsEntry &goods = st->goods[COAL];
	// Marks coal as a cargo this station has a rating for; otherwise it would be passed over.
	goods.flags = GOODS_SUPPLIED;
	goods.rating = 100;
	goods.days_since_pickup = 200;
	for (int tick = 0; tick < PERIOD; tick++) OnTick_Station();
	return goods.rating;
}

} // namespace

TEST_F(AddOnInfrastructure, DecidesWhatCargoEarnsAndHowItIsRated)
{
	// Answers are numbers of 15 bits with a sign: 0x6000 is 0x6000 - 0x8000 = -0x2000, so it earns
	// the same as 0x2000 with the sign turned. Likewise 0x7E00 is -512 and lets the rating fall.
	static const AnswerRow<> ROWS[] = {
		{0x39, "0x2000", GetIncome, 47328, 287},
		{0x39, "0x6000", GetIncome, -47328, 287},
		{0x145, "255", GetRating, 102, 98},
		{0x145, "0x7E00", GetRating, 98, 98},
	};
	for (const auto &row : ROWS) {
		// The answer is in the file both times. Mask 0 shows that it does not count unless the
		// cargo asks for the question.
		for (const int mask : {3, 0}) {
			this->Load({"cargo 1: callback_mask " + std::to_string(mask) + "\n" +
						Answering("cargo 1", row.question, row.answer)});
			EXPECT_EQ(row.look(), mask != 0 ? row.with : row.without)
				<< std::hex << row.question << " -> " << row.answer << (mask != 0 ? "" : ", not asked");
		}
	}
}

TEST_F(AddOnInfrastructure, KnowsThePlace)
{
	RaiseAll(3);
	// The 0x5A is the tile's random byte. Variable 0x83 gives it as it is, random_bits shifted up
	// by 8.
	MakeCanal(PLACE, _current_company, 0x5A);
	this->ExpectToKnow("canal", " 2: tells",
		{{"0x80", 3}, {"0x81", 0}, {"0x83", 0x5A}, {"random_bits", 0x5A00}, {"0x82", {}}},
		[] { GetCanalSprite(CF_DIKES, PLACE); });

	const Owner owner = _current_company;
	// Takes the place of the canal on the same tile, so the canal has to be done with by now.
	MakeRoadCrossing(PLACE, owner, owner, owner, AXIS_X, RAILTYPE_RAIL, ROADTYPES_ROAD, 0);
	SetCrossingBarred(PLACE, true);
	this->ExpectToKnow("rail_type", " 0: tells, 2 -> tells", {{"0x40", 0}, {"0x41", 0}, {"0x42", 1}, {"0x43", {}}},
		[] { GetCustomRailSprite(GetRailTypeInfo(RAILTYPE_RAIL), PLACE, RTSG_GROUND); });
	// Without a tile, the closed barrier must not show through: 0x42 is 0 here, though the
	// crossing at PLACE is still barred.
	this->ExpectToKnow("rail_type", " 0: tells, 2 -> tells", {{"0x40", 0}, {"0x42", 0}, {"random_bits", 0}},
		[] { GetCustomRailSprite(GetRailTypeInfo(RAILTYPE_RAIL), INVALID_TILE, RTSG_GROUND); });
}

TEST_F(AddOnInfrastructure, BringsPictures)
{
	this->Load({R"(
sprites rail_type: rails = 4x4 red, other = 4x4 blue, wires = 4x4 white
look rail_type rails: rails, loading other
look rail_type wires: wires
choose rail_type answer: value 5
random rail_type some: rails wires answer wires
use rail_type 0: rails, 1 -> some, 2 -> rails, 4 -> answer
sprites canal: dikes = 4x4 green
look canal dikes: dikes
use canal 2: dikes
sprites cargo: icon = 4x4 grey
look cargo icon: icon
cargo 1: sprite 0xFFFF
use cargo 1: icon
)"});
	const RailtypeInfo *rails = GetRailTypeInfo(RAILTYPE_RAIL);
	// Pictures are numbered as the file brings them: red +0, blue +1, white +2, green +3, grey +4.
	// So +1 is `other`, the loading picture, which goes before the plain one.
	EXPECT_EQ(GetCustomRailSprite(rails, PLACE, RTSG_GROUND), ADD_ON_START + 1);
	// The place decides which of the four entries of `some` is taken, so a tile keeps its picture.
	// (1, 0) gets the third entry, which is an answer and yields 0.
	EXPECT_EQ(GetCustomRailSprite(rails, TileXY(0, 0), RTSG_OVERLAY), ADD_ON_START + 1);
	EXPECT_EQ(GetCustomRailSprite(rails, TileXY(1, 1), RTSG_OVERLAY), ADD_ON_START + 2);
	EXPECT_EQ(GetCustomRailSprite(rails, TileXY(1, 0), RTSG_OVERLAY), 0u) << "an answer is no picture";
	EXPECT_EQ(GetCustomRailSprite(rails, PLACE, RTSG_WIRES), 0u);
	EXPECT_EQ(GetCustomRailSprite(rails, PLACE, RTSG_PYLONS), 0u);
	EXPECT_EQ(GetCanalSprite(CF_DIKES, PLACE), ADD_ON_START + 3);
	EXPECT_EQ(GetCanalSprite(CF_LOCKS, PLACE), 0u);
	EXPECT_EQ(CargoSpec::Get(COAL)->GetCargoIcon(), ADD_ON_START + 4);
}

/* The latest file that leads anywhere decides, even when it has no opinion. */
TEST_F(AddOnInfrastructure, AdvisesScriptsWhatToBuy)
{
	const std::string seven = "choose station what: value 0x107\nuse station: what";
	const std::string own = "set $0 = 9\nchoose station what: parameter(0)\nuse station: what";
	const std::string silent = "choose station what: value 0xFFFF\nuse station: what";
	const std::string lost = "sprites station: box = 4x4 red\nlook station nothing:\nuse station: nothing";
	// 0x107 gives 7, as the answer is its low byte. The 9 comes from the second file's own
	// parameter. 0xFFFF counts as decided without an opinion, while a group without pictures leads
	// nowhere and leaves the word to the first file.
	const struct {
		std::initializer_list<std::string> files;
		std::optional<uint8_t> answer;
		int file; ///< -1: nobody was asked
	} rows[] = {
		{{"comment \"Nothing\""}, {}, -1},
		{{seven}, 7, 0},
		{{seven, own}, 9, 1},
		{{seven, silent}, {}, 1},
		{{seven, lost}, 7, 0},
	};
	for (const auto &row : rows) {
		this->Load(row.files);
		const GRFFile *file = nullptr;
		EXPECT_EQ(GetAiPurchaseCallbackResult(GSF_STATIONS, {}, &file), row.answer);
		EXPECT_EQ(file, row.file < 0 ? nullptr : _grf_files[row.file].get());
	}
}

TEST_F(AddOnInfrastructure, KnowsWhatScriptsWantToBuy)
{
	// The eight values passed in come back in 0x81 to 0x88 or nearby in the same order, and 600000
	// shows that a number above 16 bits is not cut.
	this->ExpectToKnow("station", ": tells",
		{{"callback", 0x18}, {"0x40", 1}, {"0x80", 1}, {"0x81", 1}, {"0x82", 2}, {"0x83", 3}, {"0x84", 4}, {"0x85", 5},
			{"0x86", 600000}, {"0x87", 7}, {"0x88", 8}, {"0x89", {}}},
		[] {
			const GRFFile *file = nullptr;
			GetAiPurchaseCallbackResult(GSF_STATIONS, {1, 2, 3, 4, 5, 600000, 7, 8}, &file);
		});
}
