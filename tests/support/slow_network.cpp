#include "support/slow_network.h"

#include <utility>

#include "command/command_func.h"
#include "command/outside.h"
#include "network/network_func.h"
#include "network/tick.h"

namespace {

unsigned _delay;
unsigned _tick;
std::vector<SentCommand> _sent;
std::vector<SentCommand> _under_way;
Money _cost;

} // namespace

void NetworkSend_Command(
	TileIndex tile, uint32_t p1, uint32_t p2, uint32_t cmd, CommandCallback *callback, const char *text, Owner company)
{
	const SentCommand sent{{tile, p1, p2, cmd, callback, text}, company, _tick + _delay};
	_sent.push_back(sent);
	_under_way.push_back(sent);
}

void NetworkGameLoop()
{
	_tick++;
	while (!_under_way.empty() && _under_way.front().due <= _tick) {
		SentCommand next = std::move(_under_way.front());
		_under_way.erase(_under_way.begin());
		next.command.cmd |= CMDW_FROM_NETWORK;
		const ActAs company(next.company);
		const CommandCost result = DoCommandP(next.command);
		if (result.Succeeded()) _cost += result.GetCost();
	}
	StateGameLoop();
}

SlowNetwork::SlowNetwork(unsigned delay)
{
	_delay = delay;
	_sent.clear();
	_under_way.clear();
	_cost = 0;
	_networking = true;
}

SlowNetwork::~SlowNetwork() { _networking = false; }

std::vector<SentCommand> SlowNetwork::TakeSent() { return std::exchange(_sent, {}); }
Money SlowNetwork::TakeCost() { return std::exchange(_cost, Money()); }
