/** Railways that scripts build. */
#include "rail/rail_map.h"

#include "newgrf/station_spec.h"
#include "road/road_map.h"
#include "support/add_on_game.h"
#include "support/script_world.h"

namespace {

// Builds, converts and removes railways from scripts and checks the map through the script's own
// questions. Scripts know `here` as a tile and `south` as the step to the next row, so `here + 1`
// is the neighbour along the other axis. Rows of one Expect run in turn on one map, and the rail
// type that a script has chosen also stays for later ones. Where a script can't bring about a
// situation, the tests set the map, the company or the script's storage directly.
class ScriptRails : public ScriptWorld {
protected:
	void SetUp() override
	{
		ScriptWorld::SetUp();
		this->Name("here", TileXY(10, 10));
		this->Name("south", TileDiffXY(0, 1));
	}
};

TEST_F(ScriptRails, HaveATypeThatIsChosenFirst)
{
	// Of the types in the loop only 1 is accepted; the others leave it as it was. Trains of type 0
	// have power on type 1 but not the other way round, and type 2, which the company can't build,
	// doesn't even carry its own. The conversion covers tiles without rails and still succeeds.
	// Costs exist for 0 to 4, so the loop meets -1 at both ends.
	this->Expect({
		{"AIRail.GetCurrentRailType() == AIRail.RAILTYPE_INVALID", "true"},
		{"AIRail.BuildRailTrack(here, AIRail.RAILTRACK_NE_SW)", "false ERR_PRECONDITION_FAILED"},
		{"AIRail.BuildRailDepot(here, here + 1)", "false ERR_PRECONDITION_FAILED"},
		{"AIRail.IsRailTypeAvailable(0) + \" \" + AIRail.IsRailTypeAvailable(2) + \" \" + "
		 "AIRail.IsRailTypeAvailable(256)",
			"true false false"},
		{"foreach (type in [1, 2, 16, 257, -1]) AIRail.SetCurrentRailType(type); return AIRail.GetCurrentRailType()",
			"1"},
		{"AIRail.BuildRailTrack(here, AIRail.RAILTRACK_NE_SW)", "true (1)"},
		{"AIRail.GetRailType(here) + \" \" + AIRail.GetRailType(here + 1)", "1 255"},
		{"AIRail.TrainCanRunOnRail(0, 1) && AIRail.TrainHasPowerOnRail(0, 1)", "true"},
		{"AIRail.TrainHasPowerOnRail(1, 0) || AIRail.TrainCanRunOnRail(2, 2)", "false"},
		{"AIRail.ConvertRailType(here - 3, here + 3 + south, 0)", "true (1)"},
		{"AIRail.GetRailType(here)", "0"},
		{"AIRail.ConvertRailType(here, here, 2)", "false ERR_PRECONDITION_FAILED"},
		{"AIRail.GetMaxSpeed(0) + \" \" + AIRail.GetMaxSpeed(3)", "0 -1"},
		{"local t = \"\"; for (local what = -1; what < 6; what++) t += AIRail.GetBuildCost(0, what) + \" \"; return t",
			"-1 100 65 600 380 600 -1 "},
		{"AIRail.GetBuildCost(2, AIRail.BT_TRACK)", "-1"},
	});
}

TEST_F(ScriptRails, AreLaidPieceByPiece)
{
	// A call takes exactly one piece, as a single bit from 1 to 32, so 3, 0, 64 and 257 are
	// refused. The two curves read back as 48, which is 16 + 32, and therefore can't be removed
	// together with that number. A curve connects its two ends in both directions, but no tile
	// with itself.
	this->Expect({
		{"AIRail.SetCurrentRailType(0); return AIRail.BuildRailTrack(here, 3)", "false ERR_PRECONDITION_FAILED"},
		{"AIRail.BuildRailTrack(here, 0) || AIRail.BuildRailTrack(here, 64)", "false ERR_PRECONDITION_FAILED"},
		{"AIRail.BuildRailTrack(here, 257)", "false ERR_PRECONDITION_FAILED"},
		{"AIRail.BuildRailTrack(here, AIRail.RAILTRACK_NE_SE)", "true (1)"},
		{"AIRail.BuildRailTrack(here, AIRail.RAILTRACK_NE_SE)", "false ERR_ALREADY_BUILT"},
		{"AIRail.BuildRailTrack(here, AIRail.RAILTRACK_NW_SW)", "true (1)"},
		{"AIRail.IsRailTile(here) + \" \" + AIRail.GetRailTracks(here) + \" \" + AIRail.GetRailTracks(here + 1)",
			"true 48 255"},
		{"AIRail.AreTilesConnected(here - 1, here, here + south)", "true"},
		{"AIRail.AreTilesConnected(here + south, here, here - 1)", "true"},
		{"AIRail.AreTilesConnected(here - 1, here, here + 1)", "false"},
		{"AIRail.AreTilesConnected(here - 1, here, here - 1)", "false"},
		{"AIRail.RemoveRailTrack(here, AIRail.RAILTRACK_NE_SW)", "false ERR_PRECONDITION_FAILED"},
		{"AIRail.RemoveRailTrack(here, 48)", "false ERR_PRECONDITION_FAILED"},
	});
	// Set directly, since a script that has chosen a type can't go back to none: invalid types are
	// ignored.
	this->script->storage.rail_type = INVALID_RAILTYPE;
	EXPECT_EQ(this->Run("AIRail.RemoveRailTrack(here, AIRail.RAILTRACK_NE_SE)"), "true (1)") << "it needs no type";
	// Replaces whatever was left on the tile. The piece asked for does exist, so the refusal comes
	// from its owner.
	MakeRailNormal(TileXY(10, 10), this->rival->index, TRACK_BIT_X, RAILTYPE_RAIL);
	EXPECT_EQ(this->Run("AIRail.RemoveRailTrack(here, 1)"), "false ERR_OWNED_BY_ANOTHER_COMPANY");
}

/** Also those that the company can't build any more, or where it never could build plain rails. */
TEST_F(ScriptRails, AreRemovedWhateverTheirType)
{
	this->company->rail_types = 1 << RAILTYPE_MONORAIL;
	// The ends of a line get no rails: this one covers here + 1 to here + 4. Removing up to here +
	// 3 takes the first two and leaves here + 3 for the check below.
	this->Expect({
		{"AIRail.SetCurrentRailType(2); return AIRail.BuildRail(here, here + 1, here + 5)", "true (1)"},
		{"AIRail.RemoveRail(here, here + 1, here + 3)", "true (1)"},
	});
	// Now the company can build plain rails only, while the piece that remains is of the other
	// type.
	this->company->rail_types = 1 << RAILTYPE_RAIL;
	EXPECT_EQ(this->Run("AIRail.SetCurrentRailType(0); return AIRail.RemoveRailTrack(here + 3, 1)"), "true (1)");
}

/** A line can lead from each neighbour of a tile to many others; a train must get there. */
TEST_F(ScriptRails, LeadWhereTheyShould)
{
	// For each neighbour of `middle` the script tries all targets up to five tiles away on both
	// axes, and skips those for which the line would lead back over its start. It follows each
	// line it could build from tile to tile, as a train would, then removes it and looks for
	// leftovers. A target is at most ten steps away, so twelve are enough, and a line that goes
	// astray can't loop forever.
	const ScriptOutcome outcome = this->script->Run(R"(
		AIRail.SetCurrentRailType(0)
		local steps = [-1, 1, south, -south]
		local middle = here + 10 + 10 * south
		local lines = 0
		foreach (step in steps) {
			for (local x = -5; x <= 5; x++) for (local y = -5; y <= 5; y++) {
				local to = middle + x + y * south
				if (AIMap.DistanceManhattan(middle + step, to) < AIMap.DistanceManhattan(middle, to)) continue
				if (!AIRail.BuildRail(middle + step, middle, to)) continue
				lines++
				local from = middle + step
				local tile = middle
				for (local i = 0; i < 12 && tile != to; i++) foreach (next in steps) {
					if (!AIRail.AreTilesConnected(from, tile, tile + next)) continue
					from = tile
					tile += next
					break
				}
				if (tile != to) return "lost from " + step + " to " + x + " " + y
				if (!AIRail.RemoveRail(middle + step, middle, to)) return "stays from " + step + " to " + x + " " + y
				if (AIRail.IsRailTile(middle) || AIRail.IsRailTile(from)) return "left over"
			}
		}
		return lines)");
	// From each of the four sides there are 5 targets straight ahead and 10 along each of the two
	// diagonals, so 4 * 25. All other targets are refused.
	EXPECT_EQ(outcome.answer, "100") << outcome.mistake;
	// The tile before the line and the one where it ends stay empty, hence 255 at both. The second
	// tile must be a neighbour of the first, the end must differ from it, and the line must be
	// straight or an exact diagonal.
	this->Expect({
		{"AIRail.BuildRail(here, here + 1, here + 5)", "true (1)"},
		{"AIRail.GetRailTracks(here) + \" \" + AIRail.GetRailTracks(here + 4) + \" \" + AIRail.GetRailTracks(here + 5)",
			"255 1 255"},
		{"AIRail.BuildRail(here, here + 1, here + 5)", "false ERR_ALREADY_BUILT"},
		{"AIRail.BuildRail(here, here + 2, here + 5)", "false ERR_PRECONDITION_FAILED"},
		{"AIRail.BuildRail(here, here + 1, here + 1)", "false ERR_PRECONDITION_FAILED"},
		{"AIRail.BuildRail(here, here + 1, here + 4 + south)", "false ERR_PRECONDITION_FAILED"},
	});
	// Removing the line works without a chosen type and leaves type 0 chosen.
	this->script->storage.rail_type = INVALID_RAILTYPE;
	EXPECT_EQ(this->Run("AIRail.RemoveRail(here, here + 1, here + 5) && AIRail.GetCurrentRailType() == 0"), "true (1)");
}

TEST_F(ScriptRails, HaveDepotsStationsAndWaypoints)
{
	// The depot's front may be given from afar as long as it is in line: here + 5 becomes here +
	// 1. The station is two tiles wide and three long, so station + 2 is free until the second
	// call extends it under the same ID. The waypoint needs the track laid beside the station
	// first. Removing it with `true` keeps the rails, while the station goes with `false` and
	// leaves none.
	this->Expect({
		{"AIRail.SetCurrentRailType(0); return AIRail.BuildRailDepot(here, here + 5)", "true (1)"},
		{"AIRail.IsRailDepotTile(here) && !AIRail.IsRailTile(here) && AIRail.GetRailDepotFrontTile(here) == here + 1",
			"true"},
		{"AIRail.BuildRailDepot(here + 9, here + 8 + south)", "false ERR_PRECONDITION_FAILED"},
		{"AIRail.GetRailDepotFrontTile(here + 1)", "-1"},

		{"station <- here + 5 * south; return AIRail.BuildRailStation(station, AIRail.RAILTRACK_NW_SE, 2, 3, "
		 "AIStation.STATION_NEW)",
			"true (1)"},
		{"AIRail.IsRailStationTile(station + 1 + 2 * south) + \" \" + AIRail.IsRailStationTile(station + 2)",
			"true false"},
		{"AIRail.GetRailStationDirection(station) + \" \" + AIRail.GetRailTracks(station) + \" \" + "
		 "AIRail.GetRailStationDirection(here)",
			"2 2 255"},
		{"AIRail.BuildNewGRFRailStation(station + 2, AIRail.RAILTRACK_NW_SE, 1, 3, AIStation.GetStationID(station), 1, "
		 "0, 1, 50, true)",
			"true (1)"},
		{"AIStation.GetStationID(station + 2) == AIStation.GetStationID(station)", "true"},
		{"AIRail.BuildRailStation(station + 9, 3, 1, 1, AIStation.STATION_NEW)", "false ERR_PRECONDITION_FAILED"},
		{"AIRail.BuildRailStation(station + 9, 1, 256, 1, AIStation.STATION_NEW)", "false ERR_PRECONDITION_FAILED"},
		{"AIRail.BuildRailStation(station + 9, 1, 1, 0, AIStation.STATION_NEW)", "false ERR_PRECONDITION_FAILED"},
		{"AIRail.BuildRailStation(station + 9, 1, 1, 1, 77)", "false ERR_PRECONDITION_FAILED"},

		{"AIRail.BuildRail(station - 1 + 2 * south, station - 1 + 3 * south, station - 1 + 9 * south)", "true (1)"},
		{"waypoint <- station - 1 + 5 * south; return AIRail.BuildRailWaypoint(waypoint)", "true (1)"},
		{"AIRail.IsRailWaypointTile(waypoint) && AIRail.IsRailTile(waypoint)", "true"},
		{"AIRail.BuildRailWaypoint(waypoint + 20)", "false ERR_PRECONDITION_FAILED"},
		{"AIRail.RemoveRailWaypointTileRectangle(waypoint, waypoint, true) && AIRail.GetRailTracks(waypoint) == 2",
			"true (1)"},
		{"AIRail.RemoveRailStationTileRectangle(station, station + 5 + 9 * south, false)", "true (1)"},
		{"AIRail.IsRailTile(station) || AIRail.IsRailTile(station + 2 + 2 * south)", "false"},
		{"AIRail.RemoveRailStationTileRectangle(station, -1, false)", "false ERR_PRECONDITION_FAILED"},
	});
}

/** The file advises by cargo. */
TEST_F(ScriptRails, HaveStationsThatAddOnsAdvise)
{
	const AddOnGame game;
	// Only stations 0 and 1 are defined. The advice names 1 for cargo 2, the undefined 99 for
	// cargo 3, and nothing for the rest.
	game.Use(R"(
add_on "ADVS" "Stations" "For scripts"
station 0..1: station_class ADVS
sprites station: box = 4x4 red * 2
look station plain: box
use station 0..1: plain
choose station advice: 0x40, 2 -> 1, 3 -> 99, else -> none
use station: advice
)");
	AddOnGame::Load();
	this->Run("AIRail.SetCurrentRailType(0)");
	// A look of -1 means a station without a specification. Advice that names no existing station
	// doesn't make building fail.
	for (const auto &[cargo, look] : {std::pair{1, -1}, {2, 1}, {3, -1}}) {
		// Five tiles apart, so the stations, two tiles long, don't touch each other.
		const TileIndex tile = TileXY(20 + cargo * 5, 20);
		this->Name("place", tile);
		EXPECT_EQ(this->Run("AIRail.BuildNewGRFRailStation(place, AIRail.RAILTRACK_NE_SW, 1, 2, "
							"AIStation.STATION_NEW, " +
							std::to_string(cargo) + ", 0, 1, 50, true)"),
			"true (1)");
		const StationSpec *spec = GetStationSpec(tile);
		EXPECT_EQ(spec != nullptr ? spec->addon.local_id : -1, look) << "for cargo " << cargo;
	}
}

// AreTilesConnected picks out the two directions in which a piece can be passed, and `front` is
// the side that the signal is asked for. Types below 8 show nothing from the back, the others read
// the same from there. Each signal is removed before the next, so that no type builds upon
// another.
TEST_F(ScriptRails, HaveSignals)
{
	/* From both ends of every piece of track: one is seen from there, or from both. */
	const ScriptOutcome outcome = this->script->Run(R"(
		AIRail.SetCurrentRailType(0)
		local steps = [-1, 1, south, -south]
		local count = 0
		for (local track = 1; track < 64; track *= 2) {
			AIRail.BuildRailTrack(here, track)
			foreach (front in steps) foreach (back in steps) {
				if (!AIRail.AreTilesConnected(here + front, here, here + back)) continue
				foreach (type in [0, 1, 2, 3, 4, 5, 8, 9, 10, 11]) {
					if (!AIRail.BuildSignal(here, here + front, type)) return "refused " + track + " " + type
					local other = type < 8 ? AIRail.SIGNALTYPE_NONE : type
					if (AIRail.GetSignalType(here, here + front) != type) return "wrong " + track + " " + type
					if (AIRail.GetSignalType(here, here + back) != other) return "turned " + track + " " + type
					if (!AIRail.RemoveSignal(here, here + front)) return "stays " + track + " " + type
					count++
				}
			}
			AIRail.RemoveRailTrack(here, track)
		}
		return count)");
	// Six pieces of track, two directions and ten types.
	EXPECT_EQ(outcome.answer, "120") << outcome.mistake;
	// The first refusal still counts one command, for the track that was laid before it. Types 6
	// and 12 lie in the gap and past the end of the valid ones. The last row lays a second piece
	// across the first, and on crossing tracks no signal can stand.
	this->Expect({
		{"AIRail.BuildRailTrack(here, 1) && AIRail.BuildSignal(here, here + south, 0)",
			"false ERR_PRECONDITION_FAILED (1)"},
		{"AIRail.BuildSignal(here, here + 2, 0)", "false ERR_PRECONDITION_FAILED"},
		{"AIRail.BuildSignal(here, here + 1, 6)", "false ERR_PRECONDITION_FAILED"},
		{"AIRail.BuildSignal(here, here + 1, 12)", "false ERR_PRECONDITION_FAILED"},
		{"AIRail.RemoveSignal(here, here + 1)", "false ERR_PRECONDITION_FAILED"},
		{"AIRail.BuildRailTrack(here, 2) && AIRail.BuildSignal(here, here + 1, 0)", "false ERR_UNSUITABLE_TRACK (1)"},
	});
}

TEST_F(ScriptRails, CrossRoads)
{
	// The road runs along the other axis than the rails, so they meet in a level crossing.
	// Removing the rails leaves the road, which the one-way check below needs.
	MakeRoadNormal(TileXY(10, 10), ROAD_X, ROADTYPES_ROAD, this->town->index, this->company->index, OWNER_NONE);
	this->Expect({
		{"AIRail.SetCurrentRailType(0); return AIRail.BuildRailTrack(here, AIRail.RAILTRACK_NW_SE)", "true (1)"},
		{"AIRail.IsLevelCrossingTile(here) && AIRail.IsRailTile(here)", "true"},
		{"AIRail.GetRailTracks(here)", "2"},
		{"AIRail.RemoveRailTrack(here, AIRail.RAILTRACK_NW_SE)", "true (1)"},
		{"AIRail.IsLevelCrossingTile(here)", "false"},
	});
	SetOneWayState(TileXY(10, 10), ONEWAY_NO_FORWARD);
	EXPECT_EQ(this->Run("AIRail.BuildRailTrack(here, AIRail.RAILTRACK_NW_SE)"), "false ERR_CROSSING_ON_ONEWAY_ROAD");
}

} // namespace
