/** Lists of cargo: nothing is lost on the way, and totals tell the truth. */
#include "support/cargo_world.h"

// Gives each test three lists and a payment to book deliveries and transfers on. The payment and
// its front vehicle are made to point at each other.
class CargoLists : public CargoWorld {
protected:
	void SetUp() override
	{
		CargoWorld::SetUp();
		this->payment = CargoPayment::Create(this->MakeVehicle(CARGO_COAL, 100));
		this->payment->ct = CARGO_COAL;
		this->payment->front->cargo_payment = this->payment;
	}

	// Adds up the packets themselves and compares the sums with the totals the list keeps. The
	// time in transit is an average weighted by count and rounded down, and 0 for an empty list.
	template <class List>
	static void ExpectTrueTotals(const List &list)
	{
		unsigned count = 0;
		unsigned days = 0;
		Money share = 0;
		for (const CargoPacket *packet : *list.Packets()) {
			EXPECT_GT(packet->count, 0);
			count += packet->count;
			days += packet->count * packet->days_in_transit;
			share += packet->feeder_share;
		}
		EXPECT_EQ(list.Count(), count);
		EXPECT_EQ(list.DaysInTransit(), count == 0 ? 0 : days / count);
		// Asked of those lists that keep this total; the others are compared without it.
		if constexpr (requires { list.FeederShare(); }) {
			EXPECT_EQ(list.FeederShare(), share);
		}
	}

	static std::vector<unsigned> Counts(const auto &list)
	{
		std::vector<unsigned> counts;
		for (const CargoPacket *packet : *list.Packets()) counts.push_back(packet->count);
		return counts;
	}

	CargoPayment *payment = nullptr;
	StationCargoList waiting;
	VehicleCargoList carried;
	VehicleCargoList other;
};

// Applies random moves to the lists and checks all totals after every step.
TEST_F(CargoLists, KeepTrueTotalsWhateverHappens)
{
	Randomizer random;
	// A fixed seed makes each run the same, so a step named in a failure can be found again.
	random.SetSeed(3);
	for (int i = 0; i < 20'000; i++) {
		// One amount in four may be large, so that merged packets run into the limit of 65,535.
		// The others stay below 60 and split packets often.
		const unsigned amount = random.Next(random.Next(4) == 0 ? 50'000 : 60);
		// Exactly the smaller of the amount and what was there must leave one list and arrive in
		// the other.
		const auto move = [&](auto &from, auto &to, MoveToAction action, unsigned data = 0) {
			const unsigned before = from.Count();
			const unsigned there = to.Count();
			from.MoveTo(&to, amount, action, this->payment, data);
			EXPECT_EQ(before - from.Count(), std::min(amount, before));
			EXPECT_EQ(to.Count() - there, std::min(amount, before));
		};
		const uint32_t kind = random.Next(10);
		SCOPED_TRACE(testing::Message() << "step " << i << ", kind " << kind << ", amount " << amount);
		switch (kind) {
			case 0:
			case 1:
			case 2: {
				// With three sources, packets are often alike enough to merge. One more than the
				// amount keeps a packet from being empty.
				const StationID source = static_cast<StationID>(random.Next(3));
				this->waiting.Append(CargoPacket::Create(
					source, TileIndex{source + 100u}, static_cast<uint16_t>(amount + 1), ST_TOWN, SourceID{0}));
				break;
			}
			case 3: move(this->waiting, this->carried, MOVE_LOAD, 500 + random.Next(2)); break;
			case 4: move(this->carried, this->waiting, MOVE_TRANSFER); break;
			case 5: move(this->carried, this->waiting, MOVE_UNLOAD); break;
			case 6: move(this->carried, this->other, MOVE_UNLOAD); break;
			// Not checked for the number moved, as cargo from station 1 can't be delivered to
			// station 1 and stays.
			case 7: this->other.MoveTo<StationCargoList>(nullptr, amount, MOVE_DELIVER, this->payment, 1); break;
			case 8: this->carried.AgeCargo(); break;
			case 9: this->other.Truncate(amount); break;
		}
		ExpectTrueTotals(this->waiting);
		ExpectTrueTotals(this->carried);
		ExpectTrueTotals(this->other);
		const size_t packets =
			this->waiting.Packets()->size() + this->carried.Packets()->size() + this->other.Packets()->size();
		// Each packet that exists must be in one of the lists: more would be a leak, fewer a
		// packet in two places.
		ASSERT_EQ(CargoPacket::GetNumItems(), packets);
		// Ends the test at the first bad step, since the checks above let it go on.
		ASSERT_FALSE(HasFailure());
	}
}

TEST_F(CargoLists, MergeWhatIsAlike)
{
	const auto append_from_two_stops = [](auto &list) {
		// On the vehicle the third packet joins the first, as both were loaded at 100. In the
		// station all are alike, but 90,000 exceeds what one packet can hold, so the third stays
		// apart.
		for (TileIndex loaded_at : {100, 200, 100}) {
			CargoPacket *packet = FromAfar(30'000);
			packet->loaded_at_tile = loaded_at;
			list.Append(packet);
		}
	};
	append_from_two_stops(this->carried);
	EXPECT_EQ(Counts(this->carried), (std::vector<unsigned>{60'000, 30'000}));
	append_from_two_stops(this->waiting); // where it was loaded matters no longer, but a packet can be full
	EXPECT_EQ(Counts(this->waiting), (std::vector<unsigned>{60'000, 30'000}));
}

TEST_F(CargoLists, TransfersSplitTheFeederShare)
{
	// Moving 3 of 10 units takes 30 of the share of 100 and leaves 70. What the transfer earns is
	// added to the 30, but no route profit is booked yet.
	this->carried.Append(FromAfar(10, 100));
	EXPECT_TRUE(this->carried.MoveTo(&this->waiting, 3, MOVE_TRANSFER, this->payment));
	EXPECT_EQ(this->carried.FeederShare(), 70);
	EXPECT_GT(this->payment->visual_profit, 0);
	EXPECT_EQ(this->waiting.Packets()->front()->feeder_share, this->payment->visual_profit + 30);
	EXPECT_EQ(this->payment->route_profit, 0);
	// False once nothing is left to move: these are the last 7 units.
	EXPECT_FALSE(this->carried.MoveTo(&this->waiting, 7, MOVE_TRANSFER, this->payment));
}

TEST_F(CargoLists, DeliveriesPayTheFeederShareBackAtOnce)
{
	this->carried.Append(FromAfar(10, 100));
	// Although 3 of 10 units are delivered, the whole share of 100 is taken off, and the 7 units
	// left carry none.
	EXPECT_TRUE(this->carried.MoveTo<StationCargoList>(nullptr, 3, MOVE_DELIVER, this->payment, this->station->index));
	EXPECT_EQ(this->carried.Count(), 7u);
	EXPECT_EQ(this->carried.FeederShare(), 0);
	EXPECT_EQ(this->payment->visual_profit, this->payment->route_profit - 100);
}

TEST_F(CargoLists, CargoIsNeverDeliveredWhereItComesFrom)
{
	this->carried.Append(
		CargoPacket::Create(this->station->index, this->station->sign_tile, uint16_t{10}, ST_TOWN, SourceID{0}));
	// Here false doesn't mean an empty list: all 10 units stay, as none of them may be delivered.
	EXPECT_FALSE(
		this->carried.MoveTo<StationCargoList>(nullptr, 99, MOVE_DELIVER, this->payment, this->station->index));
	EXPECT_EQ(this->carried.Count(), 10u);

	// The station and the town are separate origins and are cleared by separate calls. The cargo
	// itself stays.
	CargoPacket::InvalidateAllFrom(this->station->index);
	CargoPacket::InvalidateAllFrom(ST_TOWN, 0);
	EXPECT_EQ(this->carried.Source(), INVALID_STATION);
	EXPECT_EQ(this->carried.Packets()->front()->source_id, INVALID_SOURCE);
}

TEST_F(CargoLists, GetOlderUntilTheyAreVeryOld)
{
	this->carried.Append(FromAfar(10));
	// More days than a packet can count, so its age must stop at 255 instead of starting again
	// from 0.
	for (int i = 0; i < 300; i++) this->carried.AgeCargo();
	EXPECT_EQ(this->carried.DaysInTransit(), 255u);
	ExpectTrueTotals(this->carried);
}
