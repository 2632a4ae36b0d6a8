/** A company that has built this and that is closed or bought, and the world forgets it. */
#include "company/company_commands.h"
#include "random_manager.h"
#include "settings/game_settings.h"
#include "support/full_game.h"
#include "support/living_world.h"
#include "support/sound_world.h"
#include "support/traces.h"

class ClosedCompany : public LivingWorld {
protected:
	void SetUp() override
	{
		// The base's world must be there before companies are founded in it.
		LivingWorld::SetUp();
		this->survivor = DoStartupNewCompany(false);
		this->company = DoStartupNewCompany(true);
		// With a fixed seed the manager makes the same choices in each run.
		RandomManager manager(11);
		for (int i = 0; i < 20'000; i++) {
			// Both get fresh money before every decision, so that neither runs out of it. They
			// take turns, and the world moves on by one tick for every four decisions, 5,000 in
			// all.
			this->company->money = this->survivor->money = 50'000'000;
			manager.Decide(i % 2 == 0 ? this->company->index : this->survivor->index);
			if (i % 4 == 0) StateGameLoop();
		}
	}

	/** What is left must go on without the company. */
	static void ExpectNoTrace(CompanyID company)
	{
		// Takes the number and not the company, which no longer exists by now. The ticks at the
		// end let the world run into anything that still refers to it.
		EXPECT_FALSE(Company::IsValidID(company));
		EXPECT_EQ(CountTraces(company), 0);
		EXPECT_EQ(FindFault(), "");
		for (int i = 0; i < 1'000; i++) StateGameLoop();
	}

	Company *survivor = nullptr;
	Company *company = nullptr;
};

TEST_F(ClosedCompany, LeavesNoTrace)
{
	const CompanyID index = this->company->index;
	// Makes sure that there is enough to forget; otherwise the test would prove nothing.
	EXPECT_GT(CountTraces(index), 50);
	const int others = CountTraces(this->survivor->index);
	EXPECT_TRUE(DoCommandP(0, CompanyControl{CCM_DELETE, index}, CMD_COMPANY_CTRL).Succeeded());
	// Closing one company must leave the other's things alone.
	EXPECT_EQ(CountTraces(this->survivor->index), others);
	ExpectNoTrace(index);
}

TEST_F(ClosedCompany, LeavesAllToItsBuyer)
{
	const CompanyID index = this->company->index;
	const int others = CountTraces(this->survivor->index);
	// A mask with one bit for each company: index 2 would give 4.
	this->company->offered_to = static_cast<CompanyMask>(1 << this->survivor->index);
	this->company->offer_value = 1;
	_current_company = this->survivor->index;
	EXPECT_TRUE(DoCommandP(0, OneCompany{index}, CMD_BUY_COMPANY).Succeeded());
	EXPECT_GT(CountTraces(this->survivor->index), others + 50);
	ExpectNoTrace(index);
}

TEST(BoughtCompany, LeavesNoTraceInAFullWorld)
{
	constexpr CompanyID BUYER = COMPANY_FIRST;
	LoadFullGame();
	VehicleSettings &limits = _settings_game.vehicle;
	// Leaves the buyer room for the vehicles of both companies.
	limits.max_trains = limits.max_roadveh = limits.max_ships = limits.max_aircraft = 5'000;

	Company *company = Company::Get(BUYER + 1);
	const CompanyID index = company->index;
	company->offered_to = 1 << BUYER;
	_current_company = BUYER;
	Company::Get(BUYER)->settings.vehicle = {true, 50, 50, 50, 50}; // percent

	// Collected before the purchase, because afterwards the owner no longer tells which vehicles
	// were bought.
	std::vector<const Vehicle *> vehicles;
	for (const Vehicle *v : Vehicle::Iterate()) {
		if (v->owner == index && v->IsPrimaryVehicle()) vehicles.push_back(v);
	}
	EXPECT_TRUE(DoCommandP(0, OneCompany{index}, CMD_BUY_COMPANY).Succeeded());
	for (const Vehicle *v : vehicles) EXPECT_EQ(v->service_interval, 50);
	EXPECT_EQ(CountTraces(index), 0);
	EXPECT_EQ(FindFault(), "");
}
