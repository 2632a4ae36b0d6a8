/** Subsidies: who is offered what, who wins, and when it is over. */
#include "settings/game_settings.h"
#include "support/cargo_world.h"
#include "town/town_map.h"

// Checks how subsidies are offered, won, run out and paid, with two towns of 1000 inhabitants and
// a station whose rectangle is the single tile (20, 10). Offer puts a subsidy for passengers from
// other_town into the pool by hand, so it also has to rebuild the cache of sources and
// destinations. Check isn't a mere question: the first company to pass it wins the offer. Months
// pass through SubsidyMonthlyLoop, which makes offers and also runs them down.
class Subsidies : public CargoWorld {
protected:
	void SetUp() override
	{
		CargoWorld::SetUp();
		this->town->population = 1000;
		this->other_town = this->MakeTown(TileXY(40, 20));
		this->station->rect = {};
		this->station->rect.left = this->station->rect.right = 20;
		this->station->rect.top = this->station->rect.bottom = 10;
	}

	static Town *MakeTown(TileIndex tile)
	{
		Town *t = Town::Create(tile);
		t->population = 1000;
		return t;
	}

	Subsidy *Offer(SourceType dst_type, SourceID dst)
	{
		Subsidy *s = Subsidy::Create();
		s->cargo_type = CARGO_PASSENGERS;
		s->src_type = ST_TOWN;
		s->src = this->other_town->index;
		s->dst_type = dst_type;
		s->dst = dst;
		s->remaining = SUBSIDY_OFFER_MONTHS;
		RebuildSubsidisedSourceAndDestinationCache();
		return s;
	}

	bool Check(CompanyID company) const
	{
		return CheckSubsidised(CARGO_PASSENGERS, company, ST_TOWN, this->other_town->index, this->station);
	}

	Town *other_town = nullptr;
};

TEST_F(Subsidies, AreOfferedForServicesThatNobodyRuns)
{
	// An offer needn't come in the first month, hence up to 60 tries.
	for (int month = 0; month < 60 && Subsidy::GetNumItems() < 2; month++) {
		SubsidyMonthlyLoop();
		// Renewed each month, so that the first offer doesn't run out while the second is awaited.
		for (Subsidy *s : Subsidy::Iterate()) s->remaining = SUBSIDY_OFFER_MONTHS;
	}
	// Asserted, because the lines below fetch subsidies 0 and 1.
	ASSERT_EQ(Subsidy::GetNumItems(), 2u); // there and back
	EXPECT_EQ(Subsidy::Get(0)->src, Subsidy::Get(1)->dst);
	EXPECT_EQ(Subsidy::Get(1)->src, Subsidy::Get(0)->dst);
	EXPECT_EQ(this->town->subsidy_role, SUBSIDY_ROLE_SOURCE | SUBSIDY_ROLE_DESTINATION);
	// Both directions are taken, so further months add nothing.
	for (int month = 0; month < 10; month++) SubsidyMonthlyLoop();
	EXPECT_EQ(Subsidy::GetNumItems(), 2u);

	// The town is an end of both subsidies, so both go and the other town loses its roles too.
	DeleteSubsidyWith(ST_TOWN, this->town->index);
	EXPECT_EQ(Subsidy::GetNumItems(), 0u);
	EXPECT_EQ(this->other_town->subsidy_role, SUBSIDY_ROLE_NONE);
}

TEST_F(Subsidies, AreOfferedFromIndustryToIndustry)
{
	// With 100 inhabitants the towns are meant to stay out of it, so that the first offer is one
	// for industries.
	this->town->population = this->other_town->population = 100;
	Industry *mine = this->MakeIndustry(INVALID_CARGO);
	Industry *plant = this->MakeIndustry(CARGO_COAL);
	mine->produced_cargo[0] = CARGO_COAL;
	mine->last_month_production[0] = 100;
	for (int month = 0; month < 60 && Subsidy::GetNumItems() == 0; month++) SubsidyMonthlyLoop();

	ASSERT_EQ(Subsidy::GetNumItems(), 1u);
	const Subsidy *s = Subsidy::Get(0);
	EXPECT_EQ(s->cargo_type, CARGO_COAL);
	EXPECT_EQ(s->src_type, ST_INDUSTRY);
	EXPECT_EQ(s->src, mine->index);
	EXPECT_EQ(s->dst_type, ST_INDUSTRY);
	EXPECT_EQ(s->dst, plant->index);
	EXPECT_EQ(s->remaining, SUBSIDY_OFFER_MONTHS);
	EXPECT_FALSE(s->IsAwarded());
}

TEST_F(Subsidies, TheFirstCompanyWins)
{
	const Company *rival = DoStartupNewCompany(false);
	Subsidy *s = this->Offer(ST_TOWN, this->town->index);
	EXPECT_FALSE(this->Check(rival->index)); // no house near the station

	// The house stands on the station's only tile, so the town now counts as served.
	MakeHouseTile(TileXY(20, 10), this->town->index, 0, TOWN_HOUSE_COMPLETED, 0, 0, 0);
	// Little is left of the offer, to show that winning it sets the full contract time and doesn't
	// keep the 3.
	s->remaining = 3;
	EXPECT_TRUE(this->Check(this->company->index));
	EXPECT_EQ(s->awarded, this->company->index);
	EXPECT_EQ(s->remaining, SUBSIDY_CONTRACT_MONTHS);
	EXPECT_TRUE(this->Check(this->company->index));
	EXPECT_FALSE(this->Check(rival->index));

	// Starts at 1 and so runs one month fewer than the contract has: the subsidy still holds with
	// 1 left and ends with the next loop.
	for (int month = 1; month < SUBSIDY_CONTRACT_MONTHS; month++) SubsidyMonthlyLoop();
	EXPECT_EQ(s->remaining, 1);
	EXPECT_TRUE(this->Check(this->company->index));
	SubsidyMonthlyLoop();
	EXPECT_FALSE(this->Check(this->company->index));
}

TEST_F(Subsidies, MultiplyThePay)
{
	SetBit(this->station->always_accepted, CARGO_PASSENGERS);
	this->Offer(ST_INDUSTRY, this->MakeIndustry(CARGO_GOODS)->index);
	const Money usual = GetTransportedGoodsIncome(100, 50, 5, CARGO_PASSENGERS);
	// Settings 0 to 3 mean one and a half, two, three and four times the pay.
	const Money expected[] = {usual + usual / 2, usual * 2, usual * 3, usual * 4};
	for (uint8_t multiplier = 0; multiplier < 4; multiplier++) {
		_settings_game.difficulty.subsidy_multiplier = multiplier;
		RoadVehicle *v = this->MakeVehicle(CARGO_PASSENGERS, 100);
		CargoPayment *payment = v->cargo_payment = CargoPayment::Create(v);
		payment->ct = CARGO_PASSENGERS;
		CargoPacket *packet = FromAfar(100);
		// The source has to be that of the offer, or the packet would earn the usual pay.
		packet->source_type = ST_TOWN;
		packet->source_id = this->other_town->index;
		payment->PayFinalDelivery(packet, 100);
		packet->Destroy();
		// Read from the payment itself, which isn't destroyed here, so nothing has been booked
		// yet.
		EXPECT_EQ(payment->route_profit, expected[multiplier]);
	}
}
