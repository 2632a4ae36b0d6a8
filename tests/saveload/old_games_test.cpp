/**
 * Games that old versions saved are the same games today, but for what those versions could not hold.
 */
#include <algorithm>
#include <span>

#include <gtest/gtest.h>

#include "base/date_func.h"
#include "base/log.h"
#include "cargo/subsidy.h"
#include "company/company_base.h"
#include "map/unmovable_map.h"
#include "network/tick.h"
#include "rail/rail_map.h"
#include "rail/signal.h"
#include "saveload/saveload_func.h"
#include "settings/game_settings.h"
#include "station/station.h"
#include "station/station_map.h"
#include "support/complete_game.h"
#include "support/game_difference.h"
#include "support/game_state.h"
#include "support/old_savegame.h"
#include "support/sound_world.h"
#include "support/temp_directory.h"
#include "town/town.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle.h"

namespace {

struct Loss {
	VersionRange versions;
	std::string_view kinds;   ///< what they begin with
	std::string_view becomes; ///< in place of the lost value; empty for several
};

/** What the complete game loses on its way. */
constexpr Loss LOSSES[] = {
	{Before(136), "VEHS load_unload_ticks"}, // trains and aircraft counted other things in it
	{Before(125), "CAPA source_id", "65535"},
	{Before(125), "CAPA source_type", "0"},
	{Before(121), "CAPY "},
	{Before(117), "VEHS current_order.type"}, // where to stop
	{Before(105), "ORDL first"},              // lists are numbered anew
	{Before(105), "VEHS orders"},
	{Before(102), "ECMY industry_change_counter", "0"},
	{Before(100), "VEHS rail_flags"}, // reserved paths, and their signals
	{Before(100), "tile 1 m2"},
	{Before(100), "tile 1 m5"},
	{Before(100), "tile 2 m5"},
	{Before(100), "tile 5 m6", "0"},
	{Before(95), "PATS vehicle.dynamic_engines", "0"},
	{Before(93), "ORDR type"}, // stops on the way, and jumps
	{Before(88), "VEHS profit_this_year"},
	{Before(88), "VEHS running_ticks", "0"},
	{Before(86), "DATE _random.state[]"}, // canals are given another look
	{Before(86), "tile 6 m4"},
	{Before(85), "PLYR liveries"},
	{Before(84), "PLYR name_id", "24577"}, // names took the place of texts
	{Before(84), "STNN default_name", "24615"},
	{Before(84), "STNN town_number", "0"},
	{Before(82), "INDY random_bits", "0"},
	{Before(81), "tile 4 m2"},
	{Before(74), "STNN goods[].last_speed", "0"},
	{Before(73), "INDY selected_layout", "0"},
	{Before(70), "INDY construction_", "0"},
	{Before(70), "INDY founder", "16"},
	{Before(70), "INDY last_cargo_accepted_date", "0"},
	{Before(68), "CAPA "}, // all packets of a load become one
	{Before(68), "STNN goods[].cargo"},
	{Before(68), "STNN goods[].flags"},
	{Before(68), "VEHS cargo"},
	{Before(67), "VEHS current_order_time", "0"},
	{Before(61), "tile 2 m3", "f0"}, // tramways of nobody
	{Before(60), "GRPS ", "nothing"},
	{Before(60), "VEHS group", "65534"},
	{Before(56), "CITY is_city"},
	{Before(55), "STNN goods[].rating", "175"},
	{Before(54), "CITY rebuild_countdown"},
	{Before(53), "tile 3 m1", "0"},
	{Before(50), "VEHS speed"},
	{Before(49), "PLYR manager_face"},
	{Before(43), "tile 8 m3"},
	{Before(42), "tile 0 "}, // what grew below bridges
	{Before(42), "tile 1 m4", "0"},
	{Before(42), "tile 5 m7"},
	{Before(40), "VEHS state_flags", "0"},
	{Before(32), "tile 4 "}, // farms plant other fields
	{Before(31), "VEHS build_year", "1920"},
	{Before(31), "VEHS last_service_date", "701265"},
	{Before(27), "STNN random_bits", "0"},
	{Before(27), "STNN spec_"}, // looks of platforms
	{Before(27), "tile 5 m4", "0"},
	{Before(26), "STNN last_vehicle_type", "255"},
	{Before(24), "tile 1 m3"}, // electric rails
	{Before(24), "tile 5 m3"},
	{Before(19), "ERNW ", "nothing"},
	{Before(19), "PLYR engine_renewals", "none"},
	{Before(9), "CITY mail_produced_last_month"},
	{Before(9), "CITY pass_produced_last_month"},
	{Before(6, 1), "SIGN owner", "16"},
	{Before(6), "ROAD "}, // road stops and orders are numbered anew
	{Before(6), "STNN bus_stops"},
	{Before(6), "STNN truck_stops"},
	{Before(5, 2), "ORDR "},
	{Before(5, 2), "VEHS next_shared"},
	{Before(5), "VEHS target_airport", "255"},
	{Before(4, 1), "CITY exclusive_company", "255"},
	{Before(4, 1), "CITY exclusive_months", "0"},
	{Before(3), "STNN airport_blocks"},
	{Before(3), "STNN build_date", "701265"},
	{Before(2, 2), "VEHS "}, // aircraft return into the air
	{Before(2), "PLYR is_ai", "0"},
};

bool IsLoss(const Difference &change, const SavegameVersion &version)
{
	return std::ranges::any_of(LOSSES, [&](const Loss &loss) {
		return loss.versions.Has(version) && change.kind.starts_with(loss.kinds) &&
			   (loss.becomes.empty() || loss.becomes == change.after);
	});
}

/** Writes the running game as each version, and loads it again. */
void ExpectSameGame(std::span<const SavegameVersion> versions)
{
	const TempDirectory home;
	const std::string before = GameState();
	std::vector<std::string> files;
	for (const SavegameVersion &version : versions) {
		files.push_back(home.Write(std::to_string(version.Number()) + ".sav", MakeOldSavegame(version)));
	}
	EXPECT_EQ(GameState(), before) << "writing changes nothing";

	for (size_t i = 0; i < files.size(); i++) {
		SCOPED_TRACE(testing::Message() << "version " << versions[i].major << '.' << int{versions[i].minor});
		ASSERT_EQ(SaveOrLoad(files[i], SL_LOAD, NO_DIRECTORY), SL_OK) << GetSaveLoadErrorString();
		const std::string loaded = GameState();
		std::string last_kind;
		for (const Difference &change : FindDifferences(before, loaded)) {
			if (IsLoss(change, versions[i]) || change.kind == last_kind) continue;
			last_kind = change.kind;
			ADD_FAILURE() << change.field << ": " << change.before << " became " << change.after;
		}
		ASSERT_EQ(SaveOrLoad(home.path + "new.sav", SL_SAVE, NO_DIRECTORY), SL_OK);
		ASSERT_EQ(SaveOrLoad(home.path + "new.sav", SL_LOAD, NO_DIRECTORY), SL_OK) << GetSaveLoadErrorString();
		EXPECT_TRUE(GameState() == loaded) << "saved again, it is the same game";
	}
}

class OldVersions : public testing::Test {
protected:
	static void Play(unsigned map_side)
	{
		_settings_newgame.construction.freeform_edges = false; // no map had them before version 111
		PlayCompleteGame(map_side);
		NameThings();
		WinSubsidy();
		StopVehicleThatLoads();
		ChangeLookOfPlatform();
		Company::Get(COMPANY_FIRST + 1)->is_ai = true;
		_debug_ai_level = -1; // none is installed
	}

private:
	static void NameThings()
	{
		Town::Get(1)->custom_name = "Bad Oldesloe";
		Engine::Get(2)->name = "Flügelrad";
		for (BaseStation *base : BaseStation::Iterate()) {
			if (base->index % 2 == 0) base->custom_name = "Halt " + std::to_string(base->index);
		}
		for (Vehicle *v : Vehicle::Iterate()) {
			if (v->IsPrimaryVehicle()) v->name = "Nr. " + std::to_string(v->unit_number);
		}
	}

	static void StopVehicleThatLoads()
	{
		for (const Station *st : Station::Iterate()) {
			if (st->loading_vehicles.empty()) continue;
			st->loading_vehicles.front()->status |= VS_STOPPED;
			return;
		}
		FAIL();
	}

	/** As an add-on did that is gone. */
	static void ChangeLookOfPlatform()
	{
		for (Station *st : Station::Iterate()) {
			if (st->train_area.tile == INVALID_TILE) continue;
			st->spec_list.resize(st->spec_count = 2);
			return SetCustomStationSpecIndex(st->train_area.tile, 1);
		}
		FAIL();
	}

	/** Between the towns of two stations of a company. */
	static void WinSubsidy()
	{
		const Station *first = nullptr;
		for (const Station *st : Station::Iterate()) {
			if (st->owner != COMPANY_FIRST) continue;
			if (first == nullptr) first = st;
			if (st->town == first->town) continue;
			Subsidy *s = Subsidy::Create();
			s->cargo_type = 0; // passengers
			s->src_type = s->dst_type = ST_TOWN;
			s->src = first->town->index;
			s->dst = st->town->index;
			s->awarded = COMPANY_FIRST;
			s->remaining = 7;
			return;
		}
	}
};

TEST_F(OldVersions, HoldTheSameGame)
{
	Play(128);
	ExpectSameGame(std::array<SavegameVersion, 20>{{{137}, {135}, {127}, {124}, {120}, {116}, {110}, {101}, {99}, {93},
		{92}, {85}, {80}, {67}, {60}, {52}, {41}, {23}, {15}, {6}}});
}

/** Old versions knew no paths to reserve: trains waited until all tracks behind a signal were free. */
void ReplacePathSignals()
{
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (!IsPlainRailTile(tile) || !HasSignals(tile)) continue;
		for (Track track = TRACK_X; track < TRACK_END; ++track) {
			if (!HasTrack(tile, track) || !HasSignalOnTrack(tile, track)) continue;
			const bool may_be_passed_from_behind = GetSignalType(tile, track) == SIGTYPE_PBS;
			if (may_be_passed_from_behind) SetPresentSignals(tile, GetPresentSignals(tile) | SignalOnTrack(track));
			SetSignalType(tile, track, SIGTYPE_NORMAL);
			AddTrackToSignalBuffer(tile, track, GetTileOwner(tile));
		}
	}
	UpdateSignalsInBuffer();
}

/** What all companies deliver in a year. */
int DeliverForAYear()
{
	constexpr int YEAR = 365 * DAY_TICKS;
	for (int tick = 0; tick < YEAR; tick++) StateGameLoop();
	int cargo = 0;
	for (const Company *c : Company::Iterate()) {
		for (int quarter = 0; quarter < 4; quarter++) cargo += c->history[quarter].delivered_cargo;
	}
	return cargo;
}

TEST_F(OldVersions, GoOnDelivering)
{
	constexpr int MONTH = 30 * DAY_TICKS;
	Play(128);
	ReplacePathSignals();
	for (int tick = 0; tick < MONTH; tick++) StateGameLoop();

	const TempDirectory home;
	std::vector<std::string> files;
	for (const uint16_t version : {99, 41, 15}) {
		files.push_back(home.Write(std::to_string(version) + ".sav", MakeOldSavegame({.major = version})));
	}
	const int usual = DeliverForAYear();
	for (const std::string &file : files) {
		ASSERT_EQ(SaveOrLoad(file, SL_LOAD, NO_DIRECTORY), SL_OK) << GetSaveLoadErrorString();
		EXPECT_NEAR(DeliverForAYear(), usual, usual / 5) << file;
		EXPECT_EQ(FindFault(), "") << file;
	}
}

/** What lost companies left behind finds another owner, or goes. */
TEST_F(OldVersions, OpenWithoutSomeOfTheirCompanies)
{
	constexpr int MONTH = 30 * DAY_TICKS;
	constexpr size_t HEAD = 4; // type and length of a chunk
	constexpr char LOST = 9;
	Play(128);
	SetBit((*Town::Iterate().begin())->statue_companies, 5); // of somebody who has ended
	OldChunks chunks = MakeOldChunks({.major = 86});
	std::string &owners = std::ranges::find(chunks, "MAPO", &OldChunk::id)->body;
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		const TileType type = GetTileType(tile);
		const bool has_owner = type == MP_RAILWAY || type == MP_ROAD || type == MP_STATION || type == MP_WATER ||
							   type == MP_TUNNELBRIDGE || IsUnmovableTile(tile, UNMOVABLE_OWNED_LAND);
		if (has_owner && IsTileOwner(tile, COMPANY_FIRST)) owners[HEAD + tile] = LOST;
	}
	const TempDirectory home;
	const std::string file = home.Write("old.sav", PackOldChunks(chunks, {.major = 86}));
	ASSERT_EQ(SaveOrLoad(file, SL_LOAD, NO_DIRECTORY), SL_OK) << GetSaveLoadErrorString();
	EXPECT_FALSE(HasBit((*Town::Iterate().begin())->statue_companies, 5));
	for (int tick = 0; tick < MONTH; tick++) StateGameLoop();
	EXPECT_EQ(FindFault(), "");
}

/** Those before had 256 x 256 tiles. */
TEST_F(OldVersions, HoldTheSameGameOnTheFirstMaps)
{
	Play(256);
	ExpectSameGame(std::array<SavegameVersion, 7>{{{5, 2}, {5, 1}, {4, 3}, {3}, {2, 1}, {1}, {0}}});
}

} // namespace
