/**
 * The way of a command from whoever gives it to the frame in which all execute it.
 */
#include "network/command_queue.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <utility>

#include "command/acting.h"
#include "command/command_func.h"
#include "command/outside.h"
#include "gui/console/console_func.h"
#include "network/client.h"
#include "network/server.h"
#include "settings/client_settings.h"
#include "video/frame.h"

std::deque<CommandPacket> _local_command_queue;

void NetworkSend_Command(const CommandContainer &command, Owner company)
{
	const CommandPacket packet{command, company};
	if (_network_server) {
		NetworkDistributeCommand(packet, nullptr);
	} else if (_my_server != nullptr && _my_server->has_game) { // before, there is only an old game to be seen
		_my_server->Send_Packet(ClientCommand{PackCommand(packet)});
	}
}

/** A command as it is for all but the one who gave it. */
static CommandPacket ForOthers(CommandPacket command)
{
	command.callback = nullptr;
	command.my_cmd = false;
	return command;
}

void NetworkDistributeCommand(CommandPacket command, const NetworkClientSocket *giver)
{
	command.frame = _frame_counter_max + 1;
	command.my_cmd = true;
	const auto for_others = std::make_shared<const CommandPacket>(ForOthers(command));
	for (NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
		if (client->status < CLIENT_STATUS_MAP || client->HasClientQuit()) continue;
		client->command_queue.push_back(client == giver ? std::make_shared<const CommandPacket>(command) : for_others);
	}
	_local_command_queue.push_back(giver == nullptr ? command : *for_others);
}

void NetworkSyncCommandQueue(NetworkClientSocket *client)
{
	for (const CommandPacket &command : _local_command_queue) {
		client->command_queue.push_back(std::make_shared<const CommandPacket>(ForOthers(command)));
	}
}

void NetworkHandleCommandQueue(NetworkClientSocket *client)
{
	for (const auto &command : client->command_queue) {
		client->Send_Packet(ServerCommand{PackCommand(*command), command->frame, command->my_cmd});
	}
	client->command_queue.clear();
}

NetworkRecvStatus NetworkServerSocket::Receive(const ServerCommand &packet)
{
	constexpr size_t MOST_TO_COME = 300'000; // more than players give while somebody loads a map
	if (!this->has_game || _local_command_queue.size() > MOST_TO_COME) return NRS_MALFORMED_PACKET;
	CommandPacket command;
	if (const char *fault = UnpackCommand(packet.command, command); fault != nullptr) {
		IConsolePrintF(CC_ERROR, "WARNING: %s from server, dropping...", fault);
		return NRS_MALFORMED_PACKET;
	}
	command.frame = packet.frame;
	command.my_cmd = packet.my_cmd;
	_local_command_queue.push_back(std::move(command));
	return NRS_OKAY;
}

bool NetworkExecuteLocalCommandQueue()
{
	while (!_local_command_queue.empty() && _local_command_queue.front().frame <= _frame_counter) {
		/* It may give further commands, or end the game and with it the queue. */
		CommandPacket next = std::move(_local_command_queue.front());
		_local_command_queue.pop_front();
		if (next.frame < _frame_counter) return false;

		next.cmd |= CMDW_FROM_NETWORK;
		const ActAs company(next.company);
		DoCommandP(next, next.my_cmd);
	}
	return true;
}

/** For how long the processor has worked for this game: other programs make no command dearer. */
static std::chrono::nanoseconds GetWorkingTime()
{
	timespec time = {};
	clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
	return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}

/** Executes the next command of a player, and returns how much time that takes of everybody's. */
static std::chrono::nanoseconds ExecuteNextCommand(NetworkClientSocket *client)
{
	constexpr std::chrono::microseconds FOR_A_BYTE(100); // at its price, three kilobytes a second: a modem takes five
	CommandPacket command = std::move(client->commands.front());
	client->commands.pop_front();
	const std::chrono::nanoseconds to_send = Packet(ServerCommand{PackCommand(command)}).Bytes().size() * FOR_A_BYTE;
	const std::chrono::nanoseconds begin = GetWorkingTime();
	NetworkDistributeCommand(std::move(command), client);
	if (!NetworkExecuteLocalCommandQueue()) NOT_REACHED();
	return std::max(GetWorkingTime() - begin, to_send);
}

/** Those who have left behind commands have their turn one after the other: whoever comes and goes is still one. */
static const NetworkClientSocket *FindFirstWhoHasLeft()
{
	for (const NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
		if (client->HasClientQuit()) return client;
	}
	return nullptr;
}

void NetworkExecuteCommandsOfPlayers()
{
	constexpr std::chrono::milliseconds FRAME(MILLISECONDS_PER_FRAME);
	constexpr int PRICE = 3; // a third of the time is for all whose commands are dear

	/* What is made good before the next commands are due makes nobody wait. */
	const std::chrono::nanoseconds now = _frame_counter * FRAME;
	const std::chrono::nanoseconds soon = now + (_settings_client.network.frame_freq + 1) * FRAME;
	const NetworkClientSocket *const first_who_has_left = FindFirstWhoHasLeft();
	int waiting = 0;
	for (const NetworkClientSocket *client : NetworkClientSocket::Iterate()) waiting += client->rests_until > soon;

	for (bool goes_on = true; goes_on;) {
		goes_on = false;
		for (NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
			if (client->commands.empty() || client->rests_until > soon) continue;
			if (client->HasClientQuit() && client != first_who_has_left) continue;
			const std::chrono::nanoseconds taken = ExecuteNextCommand(client);
			client->rests_until = std::max(client->rests_until, now) + PRICE * (waiting + 1) * taken;
			waiting += client->rests_until > soon;
			goes_on = true;
		}
	}
}

void NetworkFreeLocalCommandQueue() { _local_command_queue.clear(); }

CommandRecord PackCommand(const CommandPacket &command)
{
	CommandCallback *const *const end = _callback_table + _callback_table_count;
	CommandCallback *const *callback = std::find(_callback_table, end, command.callback);
	if (callback == end) {
		DEBUG(net, 0, "Unknown callback. (Pointer: %p) No callback sent", reinterpret_cast<void *>(command.callback));
		callback = _callback_table;
	}
	return {command.company, command.cmd, command.p1, command.p2, command.tile, command.text,
		static_cast<uint8_t>(callback - _callback_table)};
}

const char *UnpackCommand(const CommandRecord &record, CommandPacket &command)
{
	if (!IsValidCommand(record.cmd)) return "invalid command";
	if (GetCommandFlags(record.cmd) & CMDF_OFFLINE) return "offline only command";
	if ((record.cmd & 0xFF00) != 0) return "invalid command flag";
	if (record.callback >= _callback_table_count) return "invalid callback";

	command = {
		{record.tile, record.p1, record.p2, record.cmd, _callback_table[record.callback], record.text}, record.company};
	return nullptr;
}
