/** Whatever the network sends is refused or done, but never ends the game. */
#include <optional>

#include "command/pause.h"
#include "saveload/state_hash.h"
#include "support/living_world.h"
#include "support/slow_network.h"
#include "support/sound_world.h"

class AnyCommand : public LivingWorld {
protected:
	static constexpr size_t COMPANIES = 5;

	void SetUp() override
	{
		LivingWorld::SetUp();
		this->network.emplace();
		this->random.SetSeed(20'000);
	}
	/** Draws another command, with all that belongs to it. */
	void Draw(unsigned i)
	{
		while (Company::GetNumItems() < COMPANIES) DoStartupNewCompany(Company::GetNumItems() % 2 == 0);
		for (Company *c : Company::Iterate()) c->money = 10'000'000;

		this->cmd = static_cast<uint32_t>(i % CMD_END);
		this->tile = this->random.Next(8) == 0 ? this->Number() : this->random.Next(MapSize());
		this->p1 = this->Number();
		this->p2 = this->Number();
		this->text = this->Text();
		this->sender = this->Sender();
	}

	CommandCost Give(uint32_t word = CMDW_FROM_NETWORK, bool only_test = false)
	{
		_current_company = this->sender;
		return DoCommandPInternal({this->tile, this->p1, this->p2, this->cmd | word, nullptr, this->text}, only_test);
	}

	/** The world must live on with what was done. */
	static void LiveOn()
	{
		_pause_mode = PM_UNPAUSED;
		SlowNetwork::Run();
	}

	std::optional<SlowNetwork> network;
	Randomizer random;
	uint32_t cmd = 0;
	TileIndex tile = 0;
	uint32_t p1 = 0;
	uint32_t p2 = 0;
	std::string text;
	CompanyID sender = COMPANY_SPECTATOR;

private:
	/** Mostly small numbers and places nearby, since these are often valid. */
	uint32_t Number()
	{
		const uint32_t kind = this->random.Next(5);
		const uint32_t number = this->random.Next();
		switch (kind) {
			case 0: return number & 0x7;
			case 1: return number & 0xFF;
			case 2: return number & 0x0007'0007;
			case 3: return (this->tile + TileXY(number & 7, number >> 3 & 7)) % MapSize();
			default: return number;
		}
	}

	/** Up to the length that the network lets through. */
	std::string Text()
	{
		std::string text(this->random.Next(80), '\0');
		const bool readable = this->random.Next(2) == 0;
		for (char &c : text) c = static_cast<char>(readable ? 'a' + this->random.Next(26) : 1 + this->random.Next(255));
		return text;
	}

	CompanyID Sender()
	{
		const uint32_t company = this->random.Next(8);
		return company < 7 ? static_cast<CompanyID>(company) : COMPANY_SPECTATOR;
	}
};

TEST_F(AnyCommand, IsRefusedOrDone)
{
	constexpr int ROUNDS = 300;
	int done = 0;
	for (unsigned i = 0; i < ROUNDS * CMD_END; i++) {
		this->Draw(i);
		SCOPED_TRACE(GetCommandName(this->cmd));
		done += this->Give().Succeeded();
		ASSERT_EQ(_docommand_recursive, 0);
		LiveOn();
		ASSERT_EQ(i % 100 == 0 ? FindFault() : "", "");
	}
	EXPECT_GT(done, ROUNDS);
}

/* A player's machine tests his command before the others hear of it. */
TEST_F(AnyCommand, ChangesNothingWhileItIsTested)
{
	constexpr int ROUNDS = 30;
	for (unsigned i = 0; i < ROUNDS * CMD_END; i++) {
		this->Draw(i);
		SCOPED_TRACE(GetCommandName(this->cmd));
		const uint64_t before = StateHash();
		const CommandCost price = this->Give(0, true);
		ASSERT_EQ(StateHash(), before);

		const CommandCost paid = this->Give();
		if ((GetCommandFlags(this->cmd) & CMDF_NO_TEST) == 0) {
			EXPECT_EQ(paid.GetCost(), price.GetCost());
		}
		if (price.Failed()) {
			ASSERT_EQ(StateHash(), before);
		}
		LiveOn();
	}
}
