/** Industries of add-ons: what the game does with their answers, and what they find out. */
#include "newgrf/industries.h"

#include "cargo/cargopayment.h"
#include "cargo/cargotype.h"
#include "cargo/loading.h"
#include "catalogue/texts/error.h"
#include "gui/map/industry_texts.h"
#include "industry/industry_news.h"
#include "map/clear_map.h"
#include "newgrf/override.h"
#include "station/station.h"
#include "support/add_on_game.h"
#include "support/add_on_questions.h"
#include "support/industry_world.h"
#include "text/strings_func.h"
#include "vehicle/road/roadveh.h"
#include "window/window.h"

namespace {

// Plays through the questions the game puts to an add-on's industry and its tiles, and checks what
// comes of the answers. Loading sets the industry type, building puts a mine at PLACE, and the
// tests then run the game's own loops or ask a callback directly. Tables pair a question and its
// answer with the outcome. Where a table builds mines in turn, each is destroyed before the next,
// as they share one place.
constexpr uint32_t GRFID = 'I' | 'N' << 8 | 'D' << 16 | 'U' << 24;
constexpr TileIndex PLACE = 20 * 64 + 20;

/** A coal mine of two tiles that wants to hear all questions, as its tiles do. */
const std::string MINE = R"(
add_on "INDU" "Industries" "For tests"
text refusal: english "Never: {dword}"
industry_tile 0: substitute 0, callback_mask 0xFF, animation_info 0x0103, animation_speed 0, animation_triggers 0x1F
	first_acceptance 0 8
industry 0: substitute 0, callback_mask 0xF9, callback_mask_high 0x0F, layouts [[0 0 @0, 1 0 @0]]
	appear_creation 8, appear_ingame 8, behaviour 1
)";

class AddOnIndustries : public IndustryWorld {
protected:
	// The added lines come after the base description and may replace its masks. The type is
	// looked up after loading, since the game gives the file's industry 0 a number of its own.
	void Load(const std::string &text)
	{
		_grfconfig.clear();
		this->game.Use(MINE + text);
		AddOnGame::Load();
		this->type = _industry_mngr.GetID(0, GRFID);
		ASSERT_TRUE(GetIndustrySpec(this->type)->enabled);
	}

	/** Builds it; null when it may not stand there. */
	Industry *Build(TileIndex tile = PLACE) const
	{
		// The result of the command is dropped, so a refusal shows in this pointer staying null.
		Industry *built = nullptr;
		CreateNewIndustryHelper({.tile = tile, .type = this->type}, DCF_EXECUTE, &built);
		return built;
	}

	const AddOnGame game;
	IndustryType type = 0;
};

int Accept(CargoID cargo)
{
	CargoArray cargos;
	uint32_t always = 0;
	_tile_type_industry_procs.add_accepted_cargo(PLACE, cargos, &always);
	return static_cast<int>(cargos[cargo]);
}

// With animation_speed 0 the frame changes at each tick, so four ticks lead from 0 through 3 back
// to 0. If the add-on answers 2 for the speed, a frame lasts 1 << 2 = 4 ticks and the same run
// ends at 1. The industry is not needed here; it is a parameter so that the function fits into the
// table.
int Animate(Industry *)
{
	AddAnimatedTile(PLACE);
	for (_tick_counter = 1; _tick_counter <= 4; _tick_counter++) AnimateAnimatedTiles();
	return GetIndustryAnimationFrame(PLACE);
}

} // namespace

TEST_F(AddOnIndustries, GetTheirWay)
{
	static const AnswerRow<Industry *> ROWS[] = {
		{0x22, "1", [](Industry *i) { return int{CheckIfCallBackAllowsAvailability(i->type, IACT_USERCREATION)}; }, 0,
			1},
		{0x29, "2",
			[](Industry *i) {
				_economy.industry_change_increment = 0x10000;
				// A day need not change this mine, so it gets up to ten, and the loop ends with
				// the first change. A fall in production ends it too but counts as a failure
				// below.
				for (int day = 0; day < 10 && i->production_level == PRODLEVEL_DEFAULT; day++) IndustryDailyLoop();
				return int{i->production_level > PRODLEVEL_DEFAULT};
			},
			1, 0},
		{0x35, "2",
			[](Industry *i) {
				IndustryMonthlyLoop();
				return int{i->production_level};
			},
			2 * PRODLEVEL_DEFAULT, PRODLEVEL_DEFAULT},
		{0x37, "text refusal",
			[](Industry *i) {
				return int{!GetProducedSuffixes({CST_VIEW, i->type, i}, i->produced_cargo)[0].empty()};
			},
			1, 0},
		{0x38, "text refusal",
			[](Industry *i) {
				return int{!GetAddonText(CBID_INDUSTRY_FUND_MORE_TEXT, {CST_FUND, i->type}).empty()};
			},
			1, 0},
		{0x3A, "text refusal",
			[](Industry *i) {
				return int{!GetAddonText(CBID_INDUSTRY_WINDOW_MORE_TEXT, {CST_VIEW, i->type, i}).empty()};
			},
			1, 0},
		{0x3B, "0",
			[](Industry *i) {
				// The counter is one step before the point at which the mine does its regular
				// work, so a single tick is enough.
				i->counter = 1;
				OnTick_Industry();
				int fields = 0;
				// The whole map is searched, as the place of the fields is not known beforehand.
				for (TileIndex t = 0; t < MapSize(); t++)
					fields += IsTileType(t, MP_CLEAR) && GetRawClearGround(t) == CLEAR_FIELDS;
				return int{fields > 0};
			},
			0, 1},
		{0x3D, "0",
			[](Industry *i) {
				bool accepts = false, produces = false;
				// The mine is given a cargo to accept first; without one the question whether it
				// refuses passengers would have no meaning.
				i->accepted_cargo[0] = CARGO_PASSENGERS;
				CanCargoServiceIndustry(CARGO_PASSENGERS, i, &accepts, &produces);
				return int{accepts};
			},
			0, 1},
		{0x14A, "0x19", [](Industry *i) { return int{i->random_colour}; }, 9, -1},
		{0x14B, "2", [](Industry *i) { return int{i->accepted_cargo[2]}; }, 2, INVALID_CARGO},
		{0x14C, "2", [](Industry *i) { return int{i->produced_cargo[1]}; }, 2, INVALID_CARGO},
	};
	for (const auto &row : ROWS) {
		for (const bool answers : {true, false}) {
			// The base mask leaves out the two questions about cargos, and these rows switch them
			// on. The other rows keep the cargos of the built-in mine, which the row about cargo
			// suffixes needs. The answer is 2 for whichever slot is asked about, so the last slots
			// are looked at: the third accepted and the second produced cargo.
			const bool is_about_cargos = row.question == 0x14B || row.question == 0x14C;
			const std::string mask = is_about_cargos ? "industry 0: callback_mask_high 0x30\n" : "";
			this->Load(mask + (answers ? Answering("industry 0", row.question, row.answer) : ""));
			Industry *i = this->Build();
			ASSERT_NE(i, nullptr);
			const int seen = row.look(i);
			// An expected value of -1 stands for an outcome that cannot be foretold: without an
			// answer the colour is random. With the answer 0x19 just the low four bits count,
			// which makes 9.
			if (answers || row.without >= 0) {
				EXPECT_EQ(seen, answers ? row.with : row.without)
					<< std::hex << row.question << " -> " << row.answer << (answers ? "" : ", unanswered");
			}
			// Frees the two tiles, so that the next round can build at the same place.
			i->Destroy();
		}
	}
}

TEST_F(AddOnIndustries, TilesGetTheirWay)
{
	// The tile's own acceptance is 8 eighths of passengers. The answer 0x005 puts 5 in place of
	// that amount, while the answer 1 to 0x2C turns the cargo into coal and leaves the 8.
	static const AnswerRow<Industry *> ROWS[] = {
		{0x25, "9",
			[](Industry *i) {
				StartStopIndustryTileAnimation(i, ANIM_TRIGGER_INDUSTRY_TICK);
				return int{GetIndustryAnimationFrame(PLACE)};
			},
			9, 0},
		{0x26, "9", Animate, 9, 0}, // four frames are a round
		{0x27, "2", Animate, 1, 0},
		{0x2B, "0x005", [](Industry *) { return Accept(CARGO_PASSENGERS); }, 5, 8},
		{0x2C, "1", [](Industry *) { return Accept(1); }, 8, 0},
		{0x30, "0", [](Industry *) { return int{_tile_type_industry_procs.get_foundation(PLACE, SLOPE_N)}; },
			FOUNDATION_NONE, FOUNDATION_LEVELED},
		{0x3C, "1",
			[](Industry *) {
				_settings_game.construction.autoslope = true;
				return int{Test(CMD_TERRAFORM_LAND, PLACE, Lower(SLOPE_N)).Succeeded()};
			},
			0, 1},
	};
	for (const auto &row : ROWS) {
		for (const bool answers : {true, false}) {
			this->Load(answers ? Answering("industry_tile 0", row.question, row.answer) : "");
			Industry *i = this->Build();
			ASSERT_NE(i, nullptr);
			EXPECT_EQ(row.look(i), answers ? row.with : row.without)
				<< std::hex << row.question << " -> " << row.answer << (answers ? "" : ", unanswered");
			i->Destroy();
		}
	}
}

TEST_F(AddOnIndustries, StandWhereTheyAreAllowed)
{
	// INVALID_STRING_ID as refusal means that building is allowed, as with answer 0x400. The other
	// answers pick one of the game's own messages.
	static const struct {
		const char *thing;
		unsigned question;
		unsigned answer;
		StringID refusal;
	} ROWS[] = {
		{"industry 0", 0x28, 0x400, INVALID_STRING_ID},
		{"industry 0", 0x28, 0x401, TXT_ERROR_SITE_UNSUITABLE},
		{"industry 0", 0x28, 0x402, TXT_ERROR_ONLY_IN_RAINFOREST},
		{"industry 0", 0x28, 0x403, TXT_ERROR_ONLY_IN_DESERT},
		{"industry_tile 0", 0x2F, 0x400, INVALID_STRING_ID},
		{"industry_tile 0", 0x2F, 0x401, TXT_ERROR_SITE_UNSUITABLE},
	};
	Industry::Create(); // what is only asked about must leave it alone
	for (const auto &row : ROWS) {
		this->Load(Answering(row.thing, row.question, std::to_string(row.answer)));
		// Without DCF_EXECUTE this is just an inquiry. An industry may be needed for the time of
		// the question, but none may be left over, so the count at the end must still be 1.
		const CommandCost result = CreateNewIndustryHelper({.tile = PLACE, .type = this->type}, DCF_NONE);
		EXPECT_EQ(result.GetErrorMessage(), row.refusal) << row.thing << " -> " << std::hex << row.answer;
		EXPECT_EQ(result.Succeeded(), row.refusal == INVALID_STRING_ID);
	}
	EXPECT_EQ(Industry::GetNumItems(), 1u);
}

TEST_F(AddOnIndustries, SayWhyTheyMayNotStandThere)
{
	// The number 77 goes into register 0x100, from which the text takes its {dword}. The stored
	// value is also the result of the choice, so the same 77 leads to the text.
	this->Load(R"(
choose industry why:
	value 77
	store value 0x100
	77 -> text refusal
use industry 0: why
)");
	const CommandCost result = CreateNewIndustryHelper({.tile = PLACE, .type = this->type}, DCF_NONE);
	// The registers are emptied before the message is read, so the refusal must have kept its own
	// copy of the 77.
	ClearStorageChanges(false); // as at the end of a command
	ASSERT_TRUE(result.Failed());
	result.SetTextParameters();
	EXPECT_EQ(GetString(result.GetErrorMessage()), "Never: 77");
}

TEST_F(AddOnIndustries, MakeCargoByTheirOwnRules)
{
	// Bits 8 and up of callback_param2 tell how often the rule has run already. Pass 0 picks
	// `twice`, which asks for another pass; pass 1 picks `once`, which ends it. So there are two
	// passes.
	this->Load(R"(
industry 0: callback_mask 6
production once: takes 10 0 0, makes 7 60000, again 0
production twice: takes 10 0 0, makes 7 60000, again 1
choose industry pass: callback_param2 >> 8 & 0xFFFF
	0 -> twice
	else -> once
use industry 0: pass
)");
	Industry *i = this->Build();
	ASSERT_NE(i, nullptr);
	void (*const occasions[])(Industry *) = {
		[](Industry *mine) { // work
			mine->counter = 1;
			OnTick_Industry();
		},
		[](Industry *mine) { // a delivery
			// The mine is entered as a receiver by hand, as if cargo had just been handed over.
			// The stopped lorry is there so that the station has a vehicle to deal with; the
			// station then lets the listed industries produce.
			_cargo_delivery_destinations.push_back(mine);
			Station *st = Station::Create(PLACE);
			RoadVehicle *lorry = RoadVehicle::Create();
			lorry->status = VS_STOPPED;
			st->loading_vehicles = {lorry};
			LoadUnloadStation(st);
			st->loading_vehicles.clear();
		},
	};
	// Takes away the mine's normal output, so that what piles up comes from the add-on's rules
	// alone.
	i->production_rate = {};
	for (const auto &occasion : occasions) {
		i->incoming_waiting = {14, 5, 0};
		i->produced_waiting = {};
		occasion(i);
		// Two passes of 10 would take 20, but 14 are there: 14, 4, then 0 and not less. The second
		// cargo is not asked for and stays at 5. The output is 2 * 7 = 14, and 2 * 60000 = 120000
		// stops at 0xFFFF, the most the field can hold.
		EXPECT_EQ(i->incoming_waiting[0], 0);
		EXPECT_EQ(i->incoming_waiting[1], 5);
		EXPECT_EQ(i->produced_waiting[0], 14);
		EXPECT_EQ(i->produced_waiting[1], 0xFFFF);
	}
}

/** It asks to be asked again, or is never done with asking itself. */
TEST_F(AddOnIndustries, EndAProductionWithoutEnd)
{
	std::string groups = R"(
industry 0: callback_mask 6
production on: takes 0 0 0, makes 1 0, again 1
choose industry lost: value 0
)";
	// A new `lost` calls the one before it twice, so the work doubles with each round: 2, 4, 8 and
	// at last 2^17 = 131072 calls of the first one. The game has to give up before it reaches
	// `on`, hence 0 tons made.
	for (int i = 0; i < 17; i++) groups += "choose industry lost:\n call lost\n add call lost\n else -> on\n";
	const struct {
		std::string root;
		int made;
	} cases[] = {{"on", 0xFFFF}, {"lost", 0}};
	for (const auto &c : cases) {
		SCOPED_TRACE(c.root);
		this->Load(groups + "use industry 0: " + c.root);
		Industry *i = this->Build();
		ASSERT_NE(i, nullptr);
		i->produced_waiting = {};
		// An error window left by the previous case would make the check below succeed for the
		// wrong reason.
		DeleteWindowById(WCL_ERRMSG, 0);
		IndustryProductionCallback(i, IPR_256_TICKS);
		EXPECT_EQ(i->produced_waiting[0], c.made);
		EXPECT_NE(FindWindowById(WCL_ERRMSG, 0), nullptr) << "the player can read why";
		i->Destroy();
	}
}

TEST_F(AddOnIndustries, KnowTheirPlaceAndNeighbours)
{
	const VariableRow rows[] = {
		{"0x40", 12},
		{"0x44", 1},
		{"0x60(0)", 0xFF00},
		{"0x60(2)", 0xFFFF},
		{"0x61(1)", 0x5A},
		{"0x63(1)", 3},
		{"0x63(2)", 0xFFFFFFFF},
		{"0x64(0x80)", 10},
		{"0x64(0x05)", 0xFFFFFFFF},
		{"0x64(0x85)", 0xFFFFFFFF},
		{"0x64(0xFF)", 0xFFFFFFFF},
		{"0x65(0)", 20},
		{"0x66(0)", 200},
		{"0x7C(3)", 77},
		{"0x80", PLACE},
		{"0x81", PLACE >> 8 & 0xFF},
		{"0x82", 0},
		{"0x83", std::nullopt},
		{"0x86", 2},
		{"0x87", 1},
		{"0x8A", 0x0102},
		{"0x8B", 1},
		{"0x93", 16},
		{"0xA9", 255},
		{"0xB0", 5},
		{"0xB5", std::nullopt},
		{"parent 0x80", TileXY(30, 30)},
	};
	// The masks are narrower than in the base description, so fewer of the game's other questions
	// reach the group that tells the variables.
	this->Load("industry 0: callback_mask 6, callback_mask_high 2\n" + Telling("industry 0", rows));
	Industry *i = this->Build();
	ASSERT_NE(i, nullptr);
	// Otherwise the second mine might be refused for standing near the same town. It is ten tiles
	// away, the distance that 0x64(0x80) reports.
	_settings_game.economy.multiple_industry_per_town = true;
	ASSERT_NE(this->Build(PLACE + 10), nullptr);
	i->incoming_waiting[0] = 12;
	i->produced_waiting[0] = 0x0102;
	// Lies 280 years after 1920, which is more than a byte can hold, so 0xA9 must stop at 255.
	i->last_production_year = 2200;
	i->construction_date = DAYS_TILL_ORIGINAL_BASE_YEAR + 5;
	i->storage.storage[3] = 77;
	SetIndustryRandomBits(PLACE + 1, 0x5A);
	SetIndustryAnimationFrame(PLACE + 1, 3);
	// The row number goes in as the callback's first parameter, by which the add-on knows what to
	// tell. The town at (30, 30) is 10 tiles away both ways, hence 10 + 10 = 20 for 0x65 and 10 *
	// 10 + 10 * 10 = 200 for 0x66.
	ExpectVariables(rows,
		[i](uint32_t row) { GetIndustryCallback(CBID_INDUSTRY_SPECIAL_EFFECT, row, 0, i, i->type, i->location.tile); });
}

TEST_F(AddOnIndustries, TilesKnowTheirPlace)
{
	// Offsets are hex digits with a sign: 0x0F is one tile back, to the mine's first tile, and
	// 0x01 one tile on, which is no longer part of the mine. The parent's distance is 9 and not
	// 10, as it is measured from the second tile.
	const VariableRow rows[] = {
		{"0x40", 3},
		{"0x42", 0},
		{"0x43", 0x00010001},
		{"0x44", 3},
		{"0x60(0)", MP_INDUSTRY << 24 | 8 << 16 | 1 << 8},
		{"0x61(0x0F)", 0},
		{"0x61(0x01)", 0xFFFFFFFF},
		{"0x62(0x0F)", 0},
		{"0x62(0x01)", 0xFFFF},
		{"0x50", std::nullopt},
		{"parent 0x64(0x80)", 9},
		{"parent 0x86", 2},
	};
	this->Load("industry_tile 0: callback_mask 0\n" + Telling("industry_tile 0", rows));
	Industry *i = this->Build();
	ASSERT_NE(i, nullptr);
	_settings_game.economy.multiple_industry_per_town = true;
	ASSERT_NE(this->Build(PLACE + 10), nullptr);
	SetIndustryCompleted(PLACE + 1, true);
	SetIndustryAnimationFrame(PLACE + 1, 3);
	i->type = 0; // such tiles can stand in a built-in industry, too
	ExpectVariables(rows, [i](uint32_t row) {
		GetIndustryTileCallback(CBID_INDTILE_ANIMATION_START_STOP, row, 0, GetIndustryGfx(PLACE + 1), i, PLACE + 1);
	});
}
