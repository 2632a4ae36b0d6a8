/** Companies in debt, their shares, and what is left of them. */
#include "settings/game_settings.h"
#include "support/company_world.h"

#include "cargo/subsidy.h"
#include "company/company_commands.h"
#include "company/sign.h"
#include "gui/news/news_queue.h"
#include "support/traces.h"
#include "town/town.h"

// Brings companies to their end by debt, by deletion, by the sale of their last share or by a
// buyer, and looks at what remains. SetUp ties the rival to many other objects, so that
// CountTraces has something to find before the end and must find nothing after it. NextQuarter
// moves the date and runs the monthly loop that judges debts. The tests note the rival's index
// first, because its pointer is of no use once the company is gone.
class EndOfCompany : public CompanyWorld {
protected:
	void SetUp() override
	{
		CompanyWorld::SetUp();
		this->player = DoStartupNewCompany(false);
		this->rival = DoStartupNewCompany(true);
		_local_company = this->player->index;
		_settings_game.economy.allow_shares = true;

		// The owner's index goes into shares, an engine preview, another company's offer, cargo, a
		// sign, a subsidy and a town. Each is a place that the end of the company has to clear.
		const CompanyID owner = this->rival->index;
		this->player->share_owners[1] = owner;
		this->rival->share_owners[2] = this->player->index;

		Engine *engine = Engine::Create();
		engine->flags = ENGINE_EXCLUSIVE_PREVIEW;
		SetBit(engine->available_to, owner);

		Company *third = DoStartupNewCompany(false);
		third->offered_to = static_cast<CompanyMask>(1 << third->index | 1 << owner);

		CargoPacket::Create(StationID{0}, TileIndex{0}, uint16_t{1}, ST_HEADQUARTERS, SourceID{owner});
		Sign::Create(owner);
		Subsidy::Create()->awarded = owner;

		this->town = Town::Create(TileXY(9, 9));
		this->town->exclusive_company = owner;
		this->town->exclusive_months = 12;
		this->town->ban_months[owner] = 3;
		SetBit(this->town->rated_companies, owner);
		this->town->ratings[owner] = 700;
	}

	/** Goes to the end of the next quarter. */
	static void NextQuarter()
	{
		const YearMonthDay today = ConvertDateToYMD(_date);
		// Months count from 0, so October (9) plus 3 gives 12, which becomes month 0 of the next
		// year.
		const int month = today.month + 3;
		SetDate(ConvertYMDToDate(today.year + month / 12, month % 12, 1));
		CompaniesMonthlyLoop();
	}

	Company *player = nullptr;
	Company *rival = nullptr;
	Town *town = nullptr;
};

TEST_F(EndOfCompany, ComesAfterFourQuartersInDebt)
{
	const CompanyID index = this->rival->index;
	// Both are equally in debt, so the different outcome doesn't come from their money.
	this->player->money = this->rival->money = -1'000'000;

	NextQuarter();
	EXPECT_EQ(this->rival->quarters_in_debt, 1);
	NextQuarter();
	EXPECT_EQ(_news.back().subtype, NEWS_SUB_COMPANY_TROUBLE);
	EXPECT_EQ(this->rival->offered_to, 0);
	NextQuarter();
	// The bit of the company itself marks that the offer has begun, before anyone else is asked.
	EXPECT_EQ(this->rival->offered_to, 1 << index);
	// Proves that there are traces to count, or the 0 at the end would mean nothing.
	EXPECT_GT(CountTraces(index), 0);
	NextQuarter();
	EXPECT_EQ(_news.back().subtype, NEWS_SUB_COMPANY_BANKRUPT);
	EXPECT_FALSE(Company::IsValidID(index));
	EXPECT_EQ(CountTraces(index), 0);

	/* Who plays alone goes on for ever. */
	EXPECT_EQ(this->player->offered_to, OFFERED_TO_ALL);
}

TEST_F(EndOfCompany, IsPutOffByMoney)
{
	this->rival->money = -1'000'000;
	// Three quarters are enough for the offer to have begun, so the money must take back both the
	// count and the offer.
	for (int i = 0; i < 3; i++) NextQuarter();
	this->rival->money = 1'000'000;
	NextQuarter();
	EXPECT_EQ(this->rival->quarters_in_debt, 0);
	EXPECT_EQ(this->rival->offered_to, 0);
}

TEST_F(EndOfCompany, LeavesNoSharesThatCannotBeSold)
{
	// The player still holds a share from SetUp. Deleting the company must clear it even though
	// trade in shares is forbidden.
	_settings_game.economy.allow_shares = false;
	const CompanyID index = this->rival->index;
	DoCommandP(0, CompanyControl{CCM_DELETE, index}, CMD_COMPANY_CTRL);
	EXPECT_FALSE(Company::IsValidID(index));
	EXPECT_EQ(CountTraces(index), 0);
}

TEST_F(EndOfCompany, ComesWithTheLastShare)
{
	const CompanyID index = this->rival->index;
	// Takes back the shares given in SetUp, so that all four quarters are free to buy.
	this->player->share_owners.fill(INVALID_COMPANY);
	this->rival->share_owners.fill(INVALID_COMPANY);
	this->player->money = 10'000'000;
	this->player->loan = 0;
	this->rival->money = 1'100'000; // worth 1,000,000 without the loan
	_current_company = this->player->index;

	const auto buy = [&] { return DoCommandP(0, OneCompany{index}, CMD_BUY_SHARE_IN_COMPANY).Succeeded(); };
	SetDate(ConvertYMDToDate(1955, 0, 1));
	EXPECT_FALSE(buy()); // too young
	SetDate(ConvertYMDToDate(1956, 0, 1));
	// Each share costs a quarter of 1,000,000, so three of them take 750,000 from the 10,000,000.
	for (int i = 0; i < 3; i++) EXPECT_TRUE(buy());
	EXPECT_EQ(this->player->money, 9'250'000);

	/* The last share is paid, and all four are sold back to a company that is no longer there. */
	EXPECT_TRUE(buy());
	EXPECT_FALSE(Company::IsValidID(index));
	EXPECT_EQ(CountTraces(index), 0);
	// A share sells for 1/128 less than its price: 250,000 - 1,953 = 248,047. The buyer also takes
	// over the loan of 100,000 and the better town rating, but not the exclusive rights.
	EXPECT_EQ(this->player->money, 9'000'000 + 4 * 248'047);
	EXPECT_EQ(this->player->loan, 100'000);
	EXPECT_EQ(this->town->ratings[this->player->index], 700);
	EXPECT_EQ(this->town->exclusive_company, INVALID_COMPANY);
}

TEST_F(EndOfCompany, IsOfferedToOneBuyerAfterTheOther)
{
	Company *second = DoStartupNewCompany(true);
	// The better performance decides who is asked first, so the player comes before the second
	// company.
	this->player->history[1].performance = 300;
	second->history[1].performance = 200;
	this->rival->offered_to = static_cast<CompanyMask>(1 << this->rival->index);
	this->rival->offer_value = 5'000;

	const auto ticks = [](int count) {
		for (int i = 0; i < count; i++) OnTick_Companies();
	};
	ticks(MAX_COMPANIES);
	EXPECT_TRUE(HasBit(this->rival->offered_to, this->player->index));
	EXPECT_FALSE(HasBit(this->rival->offered_to, second->index));
	// The first buyer keeps the offer for this long. The next 15 ticks bring the rival's turn
	// round again, and then the second company is asked.
	ticks(480);
	EXPECT_FALSE(HasBit(this->rival->offered_to, second->index));
	ticks(15);
	EXPECT_TRUE(HasBit(this->rival->offered_to, second->index));

	_current_company = second->index;
	const Money before = second->money;
	EXPECT_TRUE(DoCommandP(0, OneCompany{this->rival->index}, CMD_BUY_COMPANY).Succeeded());
	EXPECT_EQ(Company::GetNumItems(), 3u);
	// Unlike a purchase by shares, this one doesn't add the rival's loan to the buyer's own.
	EXPECT_EQ(second->loan, 100'000);
	EXPECT_LT(second->money, before);
}
