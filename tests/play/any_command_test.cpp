/** Whatever the network sends is refused or done, but never ends the game. */
#include "command/outside.h"
#include "command/pause.h"
#include "living_world.h"

class AnyCommand : public LivingWorld {
protected:
	void SetUp() override
	{
		LivingWorld::SetUp();
		for (int i = 0; i < 5; i++) DoStartupNewCompany(i % 2 == 0);
		_networking = _network_server = true;
	}
	void TearDown() override
	{
		_networking = _network_server = false;
		LivingWorld::TearDown();
	}

	/** Mostly small numbers, since these are often valid. */
	uint32_t Number()
	{
		const uint32_t kind = this->random.Next(4);
		const uint32_t number = this->random.Next();
		switch (kind) {
			case 0: return number & 0x7;
			case 1: return number & 0xFF;
			case 2: return number & 0x0007'0007;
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

	Randomizer random;
};

TEST_F(AnyCommand, IsRefusedOrDone)
{
	constexpr int ROUNDS = 300;
	this->random.SetSeed(20'000);
	int done = 0;
	for (int i = 0; i < ROUNDS * CMD_END; i++) {
		const uint32_t cmd = i % CMD_END;
		const TileIndex tile = this->random.Next(8) == 0 ? this->Number() : this->random.Next(MapSize());
		const uint32_t p1 = this->Number();
		const uint32_t p2 = this->Number();
		const std::string text = this->Text();
		_current_company = this->Sender();
		SCOPED_TRACE(GetCommandName(cmd));
		done += DoCommandP(tile, p1, p2, cmd | CMDW_FROM_NETWORK, nullptr, text.c_str(), false);
		ASSERT_EQ(_docommand_recursive, 0);

		_pause_mode = PM_UNPAUSED;
		StateGameLoop(); // the world must live on with what was done
	}
	EXPECT_GT(done, ROUNDS);
}
