/** A year of business: every pound in a company's books has been earned or spent by something that the test saw. */
#include <map>

#include "living_world.h"
#include "station/station.h"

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

	/** Most commands need a place nearby as a parameter. */
	uint32_t Parameter(TileIndex tile)
	{
		const uint32_t kind = this->random.Next(3);
		const uint32_t number = this->random.Next();
		if (kind == 0) return number & 0x1F;
		if (kind == 1) return TileAddWrap(tile, static_cast<int>(number & 7), static_cast<int>(number >> 3 & 7));
		return number & 0x0F0F'0F0F;
	}
	static TileIndex TileAddWrap(TileIndex tile, int x, int y) { return (tile + TileXY(x, y)) % MapSize(); }

	/** Only what the company itself decides; shares are other companies' money, too. */
	static bool IsBusiness(uint32_t cmd)
	{
		switch (cmd) {
			case CMD_BUY_SHARE_IN_COMPANY:
			case CMD_SELL_SHARE_IN_COMPANY:
			case CMD_BUY_COMPANY: return false;
			default: return (GetCommandFlags(cmd) & (CMDF_SERVER | CMDF_SPECTATOR)) == 0;
		}
	}

	void GiveCommand()
	{
		const uint32_t cmd = this->random.Next(CMD_END);
		if (!IsBusiness(cmd)) return;
		const CompanyID company = static_cast<CompanyID>(this->random.Next(COMPANIES));
		const TileIndex tile = this->random.Next(MapSize());
		const uint32_t p1 = this->Parameter(tile);
		const uint32_t p2 = this->Parameter(tile);

		const ActAs actor(company);
		const CommandCost result = DoCommandPInternal(tile, p1, p2, cmd, nullptr, nullptr, false);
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

	Randomizer random;
	std::map<CompanyID, Money> expected; ///< money less the loan, but for what vehicles do
	int done = 0;
};

TEST_F(Books, AgreeAfterAYear)
{
	this->random.SetSeed(7);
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
