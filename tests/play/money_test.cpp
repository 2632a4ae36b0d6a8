/** A year of business: every pound in a company's books has been earned or spent by something that the test saw. */
#include <map>

#include "random_manager.h"
#include "settings/game_settings.h"
#include "station/station.h"
#include "support/living_world.h"

class Books : public LivingWorld {
protected:
	static constexpr int COMPANIES = 4;

	void SetUp() override
	{
		LivingWorld::SetUp();
		_settings_game.economy.inflation = false;
		for (int i = 0; i < COMPANIES; i++) {
			Company *c = DoStartupNewCompany(false);
			c->money = this->expected[c->index] = 20'000'000;
			c->loan = 0;
		}
	}

	void GiveCommand()
	{
		const CompanyID company = static_cast<CompanyID>(this->done % COMPANIES);
		const CommandCost result = this->manager.Decide(company);
		if (result.Succeeded()) this->expected[company] -= result.GetCost();
		this->done += result.Succeeded() && result.GetCost() != 0;
	}

	/** The end of a month takes its fees by what there is now. */
	void ExpectFees()
	{
		for (const Station *st : Station::Iterate()) {
			if (Company::IsValidID(st->owner)) this->expected[st->owner] -= _price[BPR_STATION_VALUE] / 2;
		}
		for (const Company *c : Company::Iterate()) {
			const int month = (_cur_month + 1) % 12;
			const Money interest = c->loan * _economy.interest_rate / 100;
			this->expected[c->index] -= interest * (month + 1) / 12 - interest * month / 12;
			this->expected[c->index] -= _price[BPR_STATION_VALUE] / 4;
		}
	}

	/** What vehicles have earned and cost. */
	static Money GetTraffic(const Company *c)
	{
		Money sum = 0;
		for (const auto &year : c->expenses_by_year) {
			for (int type : {EXPENSES_TRAIN_RUN, EXPENSES_ROADVEH_RUN, EXPENSES_AIRCRAFT_RUN, EXPENSES_SHIP_RUN,
					 EXPENSES_TRAIN_INC, EXPENSES_ROADVEH_INC, EXPENSES_AIRCRAFT_INC, EXPENSES_SHIP_INC}) {
				sum -= year[type];
			}
		}
		return sum;
	}

	RandomManager manager{7};
	std::map<CompanyID, Money> expected; ///< money less the loan, but for what vehicles do
	int done = 0;
};

TEST_F(Books, AgreeAfterAYear)
{
	const Year end = _cur_year + 1;
	while (_cur_year < end) {
		this->GiveCommand();
		const Date tomorrow = _date + 1;
		const bool month_ends = _date_fract == DAY_TICKS - 1 && ConvertDateToYMD(tomorrow).month != _cur_month;
		if (month_ends) this->ExpectFees();
		StateGameLoop();
	}

	EXPECT_GT(this->done, 100);
	for (const Company *c : Company::Iterate()) {
		EXPECT_EQ(c->money - c->loan, this->expected[c->index] + GetTraffic(c)) << "company " << int{c->index};
	}
}
