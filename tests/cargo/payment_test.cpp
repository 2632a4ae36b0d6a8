/** What deliveries earn, and who gets the money. */
#include "support/cargo_world.h"

// Delivers packets by hand, without a stop at the station, and checks the income formula and who
// is credited. A CargoPayment first collects what deliveries and transfers earn; destroying it
// books the company's money and the vehicle's profit. Deliver does both, uses up the packet and
// returns what the company gained. It leaves the vehicle's part in vehicle_profit, which counts in
// 256ths.
class CargoIncome : public CargoWorld {
protected:
	/** Delivers at the station and ends the stop. */
	Money Deliver(CargoPacket *packet)
	{
		RoadVehicle *v = this->MakeVehicle(CARGO_COAL, 100);
		v->cargo_payment = CargoPayment::Create(v);
		v->cargo_payment->ct = CARGO_COAL;
		v->cargo_payment->PayFinalDelivery(packet, packet->count);
		packet->Destroy();

		const Money before = this->company->money;
		v->cargo_payment->Destroy();
		EXPECT_EQ(v->cargo_payment, nullptr);
		EXPECT_EQ(_current_company, COMPANY_SPECTATOR);
		this->vehicle_profit = v->profit_this_year;
		return this->company->money - before;
	}

	Money vehicle_profit = 0;
};

TEST_F(CargoIncome, DependsOnDistanceAndTime)
{
	const struct {
		CargoID cargo;
		unsigned count, distance;
		uint8_t days;
		int64_t income;
	} cases[] = {
		{CARGO_COAL, 20, 50, 5, 719}, {CARGO_COAL, 20, 50, 20, 682},
		{CARGO_PASSENGERS, 100, 40, 30, 4000 * 219 * 3185LL >> 21},
		{CARGO_PASSENGERS, 100, 40, 255, 4000 * 31 * 3185LL >> 21},
		{CARGO_COAL, 60'000, 4'000, 0, 60'000LL * 4'000 * 255 * 5916 >> 21}, // more than 32 bits hold
		{11, 20, 50, 5, 0},                                                  // an empty slot
	};
	// Income is count * distance * time factor * payment >> 21: 20 * 50 * 255 * 5916 >> 21 is 719,
	// and after 20 days a factor of 242 gives 682.
	for (const auto &c : cases) {
		EXPECT_EQ(GetTransportedGoodsIncome(c.count, c.distance, c.days, c.cargo), c.income)
			<< c.count << " units over " << c.distance << " tiles after " << int{c.days};
	}
}

TEST_F(CargoIncome, OnlyWhatIsAcceptedIsPaid)
{
	EXPECT_EQ(this->Deliver(FromAfar(20)), 0);

	SetBit(this->station->always_accepted, CARGO_COAL);
	EXPECT_EQ(this->Deliver(FromAfar(20)), 719);
	EXPECT_EQ(this->vehicle_profit, 719 * 256);
	EXPECT_EQ(this->company->cur_quarter.income, 719);
	// The first 20 were refused and aren't counted.
	EXPECT_EQ(this->company->cur_quarter.delivered_cargo, 20);
	EXPECT_TRUE(HasBit(this->company->cargo_types, CARGO_COAL));
}

TEST_F(CargoIncome, IndustriesShareADeliveryButTakeNothingBack)
{
	Industry *source = this->MakeIndustry(CARGO_COAL);
	Industry *nearly_full = this->MakeIndustry(CARGO_COAL);
	Industry *next = this->MakeIndustry(CARGO_COAL);
	nearly_full->incoming_waiting[0] = 65'000;

	CargoPacket *packet = FromAfar(1000);
	packet->source_id = source->index;
	EXPECT_GT(this->Deliver(packet), 0);
	EXPECT_EQ(source->incoming_waiting[0], 0);
	// It has room for 65,535 - 65,000 = 535 units, so the next industry gets the other 465. The
	// source gets nothing, though it accepts coal.
	EXPECT_EQ(nearly_full->incoming_waiting[0], 65'535);
	EXPECT_EQ(next->incoming_waiting[0], 465);
	EXPECT_EQ(_cargo_delivery_destinations, (std::vector<Industry *>{nearly_full, next}));
	// The list is shared and holds pointers to this test's industries.
	_cargo_delivery_destinations.clear();
}

TEST_F(CargoIncome, CompanyIsPaidWhenEarlierLegsTookTheVehiclesShare)
{
	SetBit(this->station->always_accepted, CARGO_COAL);
	// The vehicle gets 719 less the 719 already credited, the company still the full sum.
	EXPECT_EQ(this->Deliver(FromAfar(20, 719)), 719);
	EXPECT_EQ(this->vehicle_profit, 0);
}

TEST_F(CargoIncome, TransfersCreditOnlyTheVehicle)
{
	RoadVehicle *v = this->MakeVehicle(CARGO_COAL, 100);
	v->cargo_payment = CargoPayment::Create(v);
	v->cargo_payment->ct = CARGO_COAL;
	CargoPacket *packet = FromAfar(20);
	EXPECT_EQ(v->cargo_payment->PayTransfer(packet, 20), 719 * 75 / 100);
	packet->Destroy();

	const Money before = this->company->money;
	v->cargo_payment->Destroy();
	EXPECT_EQ(this->company->money, before);
	// 719 * 75 / 100 is 539.25, cut down to 539.
	EXPECT_EQ(v->profit_this_year, 539 * 256);
}
