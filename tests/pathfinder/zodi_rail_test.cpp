/*
 * Checks what trains remember about stretches of track against searches that remember nothing.
 * RememberedCosts asks for whole answers on a grid of lines, forgets through
 * ZodiNotifyTrackLayoutChange() and asks again. RememberedStretches goes below that and compares
 * single stretches, once walked tile by tile and once recalled. FastTrainsWithOrders lays a few
 * tracks by hand for choices that can be worked out on paper. A test that changes tracks directly
 * on the map has to give notice itself before it asks again.
 */
#include "command/setting_cmd.h"
#include "pathfinder/trains_on_network.h"
#include "pathfinder/zodi/rail_cost.h"
#include "pathfinder/zodi/zodi.h"
#include "settings/find_setting.h"
#include "station/station.h"
#include "station/station_map.h"
#include "station/waypoint.h"

namespace {

struct Journey {
	TileIndex from;
	Trackdir td;
	TileIndex to;
	RailTypes rail_types; ///< of the train
};

struct Answers {
	Track track;
	bool found;
	TileIndex depot;
	bool depot_behind;
	bool reverse;

	bool operator==(const Answers &) const = default;
};

class RememberedCosts : public TrainsOnLines {
protected:
	static constexpr RailTypes ANY_TRAIN[] = {1 << RAILTYPE_RAIL, 1 << RAILTYPE_RAIL | 1 << RAILTYPE_ELECTRIC};

	// Lines must be laid before, or the loop never finds its 200 journeys. Starts lie off
	// junctions, where a line tile has a single track, so FindFirstTrack() leaves no choice open.
	void PlanJourneys()
	{
		while (this->journeys.size() < 200) {
			const TileIndex from = this->AnyTile();
			const TileIndex to = this->AnyTile();
			if (!IsPlainRailTile(from) || IsJunction(from) || !IsPlainRailTile(to)) continue;
			const Track track = FindFirstTrack(GetTrackBits(from));
			// Bit 3 of a trackdir turns it round: track 1 becomes trackdir 1 or 9.
			const Trackdir td = static_cast<Trackdir>(track | this->dice.Next(2) << 3);
			// Even journeys are for trains confined to plain rail, odd ones for trains that can
			// use electric rail too, so each kind meets what the other left in memory.
			this->journeys.push_back({from, td, to, ANY_TRAIN[this->journeys.size() % std::size(ANY_TRAIN)]});
		}
	}

	/** Some lines end beside rails that not all trains can use. */
	void EndLinesBesideOtherRails()
	{
		for (unsigned y = 1; y < SIDE; y++) {
			for (unsigned line : {4, 10}) {
				const TileIndex tile = TileXY(LINE * line, y);
				SetRailType(tile, RAILTYPE_ELECTRIC);
				// About half of the junctions in columns 16 and 40 keep just their Y track, so
				// lines in X direction stop at them.
				if (IsJunction(tile) && this->dice.Next(2) == 0) SetTrackBits(tile, TRACK_BIT_Y);
			}
		}
	}

	/** It has tracks here and there, where trains mostly can't wait. */
	void OrderToWaypoint()
	{
		Waypoint *const wp = Waypoint::Create(TileXY(1, 1));
		wp->facilities |= FACILITY_TRAIN;
		// The area spans the whole square, so the tiles scattered over it can all belong to one
		// waypoint.
		wp->train_area = TileArea(TileXY(1, 1), SIDE, SIDE);
		for (int i = 0; i < 500; i++) {
			const TileIndex tile = this->AnyTile();
			if (!IsPlainRailTile(tile) || IsJunction(tile) || HasSignals(tile)) continue;
			const Axis axis = GetTrackBits(tile) == TRACK_BIT_X ? AXIS_X : AXIS_Y;
			MakeRailWaypoint(tile, this->company->index, wp->index, axis, 0, GetRailType(tile));
		}
		this->train->current_order.MakeGoToWaypoint(wp->index);
		ZodiNotifyTrackLayoutChange();
	}

	// Sets everything in the train that a journey decides, so two calls in a row for the same
	// journey can differ just by what is remembered.
	Answers Ask(const Journey &journey) const
	{
		this->PutTrain(journey.from, journey.td);
		this->train->dest_tile = journey.to;
		this->train->compat_rail_types = journey.rail_types;
		const TrainPath path = ZodiTrainChooseTrack(this->train, 0, DIAGDIR_NE, TRACK_BIT_NONE, false);
		const NearestDepotResult depot = ZodiTrainFindNearestDepot(this->train, 0);
		return {path.track, path.found, depot.tile, depot.reverse, ZodiTrainCheckReverse(this->train)};
	}

	/** How many answers were others if nothing had been remembered. */
	int CountWrongAnswers() const
	{
		std::vector<Answers> answers;
		// All journeys are asked before the first is checked, so later ones can profit from
		// stretches that earlier ones left behind.
		for (const Journey &journey : this->journeys) answers.push_back(this->Ask(journey));
		int wrong = 0;
		for (size_t i = 0; i < answers.size(); i++) {
			// Forgets before each question, not once for all, or the second answers would lean on
			// memory as well.
			ZodiNotifyTrackLayoutChange();
			wrong += this->Ask(this->journeys[i]) != answers[i];
		}
		// The caller then changes something and counts again, which proves little unless old costs
		// are still there to go wrong.
		for (const Journey &journey : this->journeys) this->Ask(journey); // to remember much again
		return wrong;
	}

	// Clears by command rather than on the map, so the game itself has to give notice of the
	// change.
	void RemoveTracks(int tries)
	{
		for (int i = 0; i < tries; i++) {
			const TileIndex tile = this->AnyTile();
			if (IsPlainRailTile(tile) && !IsJunction(tile)) Do(CMD_LANDSCAPE_CLEAR, tile);
		}
	}

	std::vector<Journey> journeys;
};

/** With a limit, trains look at each tile; so one that is never reached changes nothing. */
TEST_F(RememberedCosts, AreThoseOfTrainsThatLookClosely)
{
	this->LayLines(SIGTYPE_NORMAL, SIGTYPE_PBS_ONEWAY);
	this->LayOtherRails(40);
	this->RemoveSignals(2000);
	for (int i = 0; i < 500; i++) {
		const TileIndex tile = this->AnyTile();
		if (IsPlainRailTile(tile)) TryReserveRailTrack(tile, FindFirstTrack(GetTrackBits(tile)));
	}
	this->PlanJourneys();
	ZodiNotifyTrackLayoutChange();
	for (const Journey &journey : this->journeys) {
		this->PutTrain(journey.from, journey.td);
		this->train->compat_rail_types = ANY_TRAIN[1];
		const NearestDepotResult depot = ZodiTrainFindNearestDepot(this->train, 0);
		const NearestDepotResult careful = ZodiTrainFindNearestDepot(this->train, ZODI_HIGHEST_COST);
		EXPECT_EQ(depot.tile, careful.tile);
		EXPECT_EQ(depot.reverse, careful.reverse);
	}
}

TEST_F(RememberedCosts, NeverChangeTheWay)
{
	const Owner rival = DoStartupNewCompany(false)->index;
	this->LayLines(SIGTYPE_NORMAL, SIGTYPE_PBS_ONEWAY);
	// Column 28 belongs to a rival until the takeover further down, which opens it to the train.
	for (unsigned y = 1; y < SIDE; y++) SetTileOwner(TileXY(LINE * 7, y), rival);
	this->EndLinesBesideOtherRails();
	this->PlanJourneys();
	EXPECT_EQ(this->CountWrongAnswers(), 0);

	this->RemoveTracks(20);
	EXPECT_EQ(this->CountWrongAnswers(), 0) << "after tracks were removed";

	int penalty = -1;
	GetSettingFromName("pf.zodi.rail_curve45_penalty", &penalty);
	ASSERT_TRUE(Do(CMD_CHANGE_SETTING, 0, NewSettingValue{static_cast<uint32_t>(penalty), 3000}).Succeeded());
	EXPECT_EQ(this->CountWrongAnswers(), 0) << "after a setting was changed";

	ChangeOwnershipOfCompanyItems(rival, this->company->index);
	EXPECT_EQ(this->CountWrongAnswers(), 0) << "after a takeover";

	// Written past the command, so costs remembered with 3000 stay in use and some answers must
	// differ. This shows that the zeros above weren't won by remembering nothing.
	_settings_game.pf.zodi.rail_curve45_penalty = 0; // nobody says so
	EXPECT_GT(this->CountWrongAnswers(), 0) << "nothing was remembered at all";

	this->OrderToWaypoint();
	EXPECT_EQ(this->CountWrongAnswers(), 0) << "on the way to a waypoint";
}

/** Networks as dense as can be, and lines over hills, with signals that show anything and paths of trains. */
class RememberedStretches : public TrainsOnLines {
protected:
	void LayNetwork(bool has_lines)
	{
		if (has_lines) {
			this->LayLines(SIGTYPE_NORMAL, SIGTYPE_PBS_ONEWAY);
			this->LayOtherRails(this->dice.Next(2) * 40);
			this->RemoveSignals(300);
			for (TileIndex tile = 0; tile < MapSize(); tile++) {
				// Corners with x from 0 to 2, 16 to 18 and so on are raised, so lines in X
				// direction climb and descend again and again.
				SetTileHeight(tile, TileX(tile) % (4 * LINE) < 3 ? 1 : 0);
			}
		} else {
			LayRandomNetwork(this->dice, this->company->index);
		}
		for (int i = 0; i < 100; i++) {
			const TileIndex tile = this->AnyTile();
			if (IsPlainRailTile(tile) && HasSignals(tile)) SetSignalStates(tile, this->dice.Next(16));
			const TrackBits tracks = TrackStatusToTrackBits(GetTileTrackStatus(tile, TRANSPORT_RAIL, 0));
			if (tracks != TRACK_BIT_NONE && this->dice.Next(4) == 0) TryReserveRailTrack(tile, FindFirstTrack(tracks));
		}
		constexpr int DEAR = 9850; // so that some stretches are cut for their length
		_settings_game.pf.zodi.rail_curve45_penalty = this->dice.Next(2) == 0 ? 100 : DEAR;
		ZodiNotifyTrackLayoutChange();
		stGetGlobalCache().BeginSearch();
	}

	/** Goes some steps from where the train stands. */
	TrackPlace Wander(const ZodiRailRules &rules)
	{
		TrackPlace place{this->train->tile, this->train->GetVehicleTrackdir()};
		ZodiRailRules::Step step = rules.MakeStep();
		// Next(6) gives at most five steps; where Follow() fails, the walk ends early at the last
		// place reached.
		for (uint32_t steps = this->dice.Next(6); steps > 0 && rules.Follow(step, place); steps--) {
			place = {step.new_tile, FindFirstTrackdir(step.new_trackdirs)};
		}
		return place;
	}

	/** Compares a stretch as it is remembered with what the train sees when it looks at each tile. */
	void Compare(const ZodiRailRules &rules, const CZodiRailNode &node, const ZodiRailRules::Step &step)
	{
		// The walk by sight writes into a stretch of its own with the same key, so it can neither
		// spoil the remembered one nor borrow from it.
		CZodiRailSegment seen{.key = node.key->key};
		CZodiRailNode by_sight = node;
		by_sight.segment = &seen;
		ZodiRailRules careful = rules;
		if (careful.max_cost == 0) careful.max_cost = ZODI_HIGHEST_COST; // so that no tile is passed over
		ZodiSegmentWalk sight(careful, by_sight);
		sight.Walk(step);

		CZodiRailSegment &remembered = *node.key;
		CZodiRailNode by_heart = node;
		by_heart.segment = &remembered;
		// A negative cost marks a stretch that has not been worked out yet, so it is filled in
		// first.
		if (remembered.cost < 0) RememberZodiSegment(rules, *node.parent, step, remembered);
		remembered.speed_limit = std::min(remembered.speed_limit, step.StepSpeedLimit());
		ZodiSegmentWalk memory(rules, by_heart);
		// Recall() may decline, and then there is nothing to compare. CompareAll() demands a
		// minimum of recalled stretches, so that this can't hollow out the test.
		if (!memory.Recall(ZodiSegmentWalk::GetTransitionCost(node.parent->segment->last, remembered.key))) return;

		this->recalled++;
		this->with_signals += remembered.signals != 0;
		EXPECT_EQ(memory.GetCost(), sight.GetCost());
		EXPECT_EQ(memory.GetEndReasons(), sight.GetEndReasons());
		EXPECT_EQ(remembered.last, seen.last);
		EXPECT_EQ(remembered.last_signal, seen.last_signal);
		// From look_ahead signals on, the count and the last type are left out; cost and end must
		// agree even so.
		if (by_sight.signals_passed >= rules.look_ahead) return;
		EXPECT_EQ(by_heart.signals_passed, by_sight.signals_passed);
		EXPECT_EQ(by_heart.last_type, by_sight.last_type);
	}

	void CompareAll(bool has_lines);

	int recalled = 0;
	int with_signals = 0;
};

void RememberedStretches::CompareAll(bool has_lines)
{
	this->side = has_lines ? SIDE : NETWORK_SIDE;
	this->train->compat_rail_types = ALL_RAIL_TYPES;
	for (int i = 0; i < 100'000 && !HasFailure(); i++) {
		if (i % 50 == 0) this->LayNetwork(has_lines);
		if (!this->PutTrainSomewhere()) continue;
		// The divisors mix the cases: i = 60 gives a fast train, a cost limit of 1000,
		// first_red_ends and the two-way setting. As 4 is a multiple of 2, that setting is never
		// on without first_red_ends.
		this->train->parts_max_speed = i % 3 == 0 ? 300 : 50;
		ZodiRailRules rules(this->train);
		rules.max_cost = i % 5 == 0 ? 1000 : 0;
		rules.first_red_ends = i % 2 == 0;
		_settings_game.pf.zodi.rail_firstred_twoway_eol = i % 4 == 0;

		// Takes the place of the way so far: a parent whose stretch ends where the train wandered
		// to, with 0 to 11 signals behind it and any last type.
		CZodiRailSegment before;
		before.last = this->Wander(rules);
		CZodiRailNode parent;
		parent.segment = &before;
		parent.signals_passed = static_cast<uint16_t>(this->dice.Next(12));
		parent.last_type = static_cast<SignalType>(this->dice.Next(SIGTYPE_PBS_ONEWAY + 1));
		ZodiRailRules::Step step = rules.MakeStep();
		if (!rules.Follow(step, before.last)) continue;
		for (uint8_t td : SetBits(step.new_trackdirs)) {
			CZodiRailNode node;
			node.Set(&parent, step.new_tile, static_cast<Trackdir>(td), !HasExactlyOneBit(step.new_trackdirs));
			this->Compare(rules, node, step);
		}
	}
	EXPECT_GT(this->recalled, 1000);
	EXPECT_GT(this->with_signals, 100);
}

TEST_F(RememberedStretches, CostWhatTheTrainSees) { this->CompareAll(false); }
TEST_F(RememberedStretches, CostWhatTheTrainSeesOnLongLines) { this->CompareAll(true); }

class FastTrainsWithOrders : public TrainsOnNetwork {
protected:
	void LayPlatform(const Station *st, TileIndex tile, int length) const
	{
		for (int i = 0; i < length; i++) {
			MakeRailStation(tile + i, this->company->index, st->index, AXIS_X, 0, RAILTYPE_RAIL);
		}
	}

	Track Choose() const { return ZodiTrainChooseTrack(this->train, 0, DIAGDIR_NE, TRACK_BIT_NONE, false).track; }
};

TEST_F(FastTrainsWithOrders, ChooseThePlatformThatFits)
{
	Station *const st = Station::Create(TileXY(13, 20));
	st->train_area = TileArea(TileXY(13, 20), 5, 2);
	this->Lay(TileXY(11, 20), TRACK_BIT_X);
	this->Lay(TileXY(12, 20), TRACK_BIT_X | TRACK_BIT_RIGHT);
	this->Lay(TileXY(12, 21), TRACK_BIT_LEFT);
	this->LayPlatform(st, TileXY(13, 20), 5);
	this->LayPlatform(st, TileXY(13, 21), 3);

	this->PutTrain(TileXY(11, 20), TRACKDIR_X_SW);
	this->train->current_order.MakeGoToStation(st->index);
	// 3 * 16 = 48 units just fill the short platform, which wins although the way there bends. One
	// unit more needs a fourth tile, so the long one is left.
	this->train->consist_length = 3 * TILE_SIZE;
	EXPECT_EQ(this->Choose(), TRACK_RIGHT);
	this->train->consist_length = 3 * TILE_SIZE + 1;
	EXPECT_EQ(this->Choose(), TRACK_X);
}

TEST_F(FastTrainsWithOrders, AvoidPlatformsThatBeginWithoutWires)
{
	Station *const st = Station::Create(TileXY(13, 20));
	st->train_area = TileArea(TileXY(13, 20), 2, 1);
	for (unsigned x = 10; x < 13; x++) this->Lay(TileXY(x, 20), TRACK_BIT_X);
	this->LayPlatform(st, TileXY(13, 20), 2);
	for (unsigned x = 10; x < 15; x++) SetRailType(TileXY(x, 20), RAILTYPE_ELECTRIC);
	const auto is_found = [this] {
		ZodiNotifyTrackLayoutChange();
		return ZodiTrainChooseTrack(this->train, 0, DIAGDIR_NE, TRACK_BIT_NONE, false).found;
	};

	this->PutTrain(TileXY(10, 20), TRACKDIR_X_SW);
	this->train->compat_rail_types = 1 << RAILTYPE_ELECTRIC;
	this->train->current_order.MakeGoToStation(st->index);
	EXPECT_TRUE(is_found());
	// Just the first platform tile loses its wires; the second keeps them, and still the station
	// can't be reached.
	SetRailType(TileXY(13, 20), RAILTYPE_RAIL);
	EXPECT_FALSE(is_found());
}

TEST_F(FastTrainsWithOrders, EnterACircleWhoeverWasThereBefore)
{
	const TileIndex entry = TileXY(10, 10);
	const TileIndex last = entry + TileDiffXY(0, 1);
	this->Lay(entry - 1, TRACK_BIT_X);
	// Four tiles form a ring: (10, 10), (11, 10), (11, 11), (10, 11) and back by the lower track.
	// A train can enter it from X, but going round that way it finds no exit.
	this->Lay(entry, TRACK_BIT_X | TRACK_BIT_UPPER | TRACK_BIT_LOWER);
	this->Lay(entry + 1, TRACK_BIT_RIGHT);
	this->Lay(last + 1, TRACK_BIT_UPPER);
	this->Lay(last, TRACK_BIT_LEFT);
	ZodiNotifyTrackLayoutChange();
	this->train->dest_tile = TileXY(20, 20);

	this->PutTrain(last, TRACKDIR_LEFT_N);
	EXPECT_EQ(this->Choose(), INVALID_TRACK) << "it goes round for ever";
	// No notice is given in between, so this search meets what the one inside the ring left in
	// memory.
	this->PutTrain(entry - 1, TRACKDIR_X_SW);
	EXPECT_EQ(this->Choose(), TRACK_X);
}

} // namespace
