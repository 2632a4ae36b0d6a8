/** Commands of a network game, from whoever gives them to the frame in which they are executed. */
#include "network/command_queue.h"

#include <string>

#include <sys/socket.h>

#include "command/command_procs.h"
#include "command/outside.h"
#include "command/rename.h"
#include "company/sign.h"
#include "network/client.h"
#include "network/network_func.h"
#include "network/server.h"
#include "settings/client_settings.h"
#include "support/company_world.h"

namespace {

std::string _answers;

// Adds the tile and the outcome, such as "7 done ", so the text shows which commands were
// answered, in which order and how.
void NoteAnswer(const CommandCost &result, const CommandContainer &command)
{
	_answers += std::to_string(command.tile) + (result.Succeeded() ? " done " : " refused ");
}

/** The next packet that arrives there, as what it must be. */
template <PacketType T>
T Expect(NetworkTCPSocketHandler &there)
{
	const std::optional<Packet> packet = there.Recv_Packet();
	const std::optional<T> fields = packet.has_value() ? packet->Read<T>() : std::nullopt;
	EXPECT_TRUE(fields.has_value());
	// A missing packet or one of another type has failed the test by now. The empty T lets the
	// caller go on without a value to check.
	return fields.value_or(T{});
}

class CommandQueue : public CompanyAndRival {
protected:
	// The first socket of the pair is for the side that a test builds, as a server's client or as
	// a player's server. The second one belongs to "there", which can only be made once the pair
	// exists.
	void SetUp() override
	{
		CompanyAndRival::SetUp();
		_answers.clear();
		ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, this->sockets), 0);
		this->there.emplace(this->sockets[1]);
	}

	int sockets[2] = {};
	std::optional<NetworkTCPSocketHandler> there; ///< the other end of what is connected to the first one
};

} // namespace

TEST_F(CommandQueue, WaitsForTheFrameThatNobodyHadReached)
{
	DoCommandP(1, {}, CMD_PLACE_SIGN);
	// The first loop reaches frame 1 and lets the players go 3 further, to frame 4. One of them
	// may be there already, so a command given now has to wait for frame 5.
	_settings_client.network.frame_freq = 3;
	NetworkBeginServing();
	NetworkGameLoop();
	ASSERT_EQ(_frame_counter_max, 4u);

	DoCommandP(7, {}, CMD_PLACE_SIGN, NoteAnswer);
	// Both commands are about the sign that was placed before the server began. They run in the
	// order in which they were given: the first one removes it, so the second finds no sign and is
	// refused.
	for (const char *name : {"", "too late"})
		DoCommandP(5, NewName{.name = name}, CMD_RENAME_SIGN, NoteAnswer); // "" removes it
	while (_frame_counter < 4) NetworkGameLoop();
	EXPECT_EQ(_answers, "");
	NetworkGameLoop();
	EXPECT_EQ(_answers, "7 done 5 done 5 refused ");
	EXPECT_EQ(_current_company, this->company->index);
}

TEST_F(CommandQueue, KnowsThatItMissedAFrame)
{
	NetworkBeginServing();
	_frame_counter = 10;
	_local_command_queue.push_back({{.tile = 7, .cmd = CMD_PLACE_SIGN}, this->company->index, 9});
	// The command was meant for frame 9, but it is frame 10. Executing it late would make this
	// game differ from the others, so it is left alone and the caller is told.
	EXPECT_FALSE(NetworkExecuteLocalCommandQueue());
	EXPECT_EQ(Sign::GetNumItems(), 0u);
}

/** Each player executes all commands, but only the answers to his own are for him. */
TEST_F(CommandQueue, GoesToEverybodyWhoHasTheMap)
{
	NetworkBeginServing();
	DoCommandP(5, {}, CMD_PLACE_SIGN);
	NetworkClientSocket *player = NetworkClientSocket::Create(this->sockets[0], 2);
	// The player exists but hasn't got the map, so neither this command nor the one before him has
	// been put in his line. NetworkSyncCommandQueue hands him both. From the next status on new
	// ones reach him directly, and each must arrive just once.
	DoCommandP(6, {}, CMD_PLACE_SIGN);
	NetworkSyncCommandQueue(player);
	player->status = CLIENT_STATUS_MAP;

	DoCommandP(7, {}, CMD_PLACE_SIGN, CcPlaceSign);
	CommandPacket from_player;
	// The callback 12 means something to the player only. It has to come back to him with his own
	// command, while the server's queue gets the command without any.
	EXPECT_EQ(UnpackCommand({this->other->index, CMD_PLACE_SIGN, 0, 0, 8, "", 12}, from_player), nullptr);
	NetworkDistributeCommand(from_player, player);
	EXPECT_EQ(_local_command_queue.back().callback, nullptr);
	EXPECT_FALSE(_local_command_queue.back().my_cmd);

	NetworkHandleCommandQueue(player);
	player->writable = true;
	ASSERT_TRUE(player->Send_Packets());
	for (const TileIndex tile : {5, 6, 7, 8}) {
		const auto sent = Expect<ServerCommand>(*this->there);
		const bool is_his = tile == 8;
		EXPECT_EQ(sent.command.tile, tile);
		EXPECT_EQ(sent.command.company, is_his ? this->other->index : this->company->index);
		// Commands of others come with 0, no callback, though the server gave one for the sign on
		// tile 7.
		EXPECT_EQ(sent.command.callback, is_his ? 12 : 0);
		EXPECT_EQ(sent.my_cmd, is_his);
		EXPECT_EQ(sent.frame, 1u);
	}
}

/** However little work his commands are for the server. */
TEST_F(CommandQueue, LetsNobodyFillTheOthersLines)
{
	constexpr int FRAMES = 200; // six seconds
	NetworkBeginServing();
	NetworkClientSocket *player = NetworkClientSocket::Create(this->sockets[0], 2);
	player->status = CLIENT_STATUS_ACTIVE;
	NetworkClientInfo::Create(2)->client_playas = this->other->index;
	const CommandPacket command{{.cmd = CMD_RENAME_SIGN, .text = std::string(79, 'x')}, this->other->index};
	// A thousand texts of 79 letters are 79,000 bytes without anything around them. Passing them
	// on as fast as they can be executed would exceed the limit below, so the bytes have to be
	// limited as well as the work.
	player->commands.assign(1000, command);
	for (int frame = 0; frame < FRAMES; frame++) NetworkGameLoop();
	EXPECT_LT(player->commands.size(), 1000u);
	EXPECT_LT(player->BytesGiven(), 30'000u); // a modem takes as many

	player->Leave(NETERR_CONNECTION_LOST); // whoever comes and goes leaves little behind
	EXPECT_LE(player->commands.size(), 100u);
}

/** However many they are: they may be one who comes and goes. */
TEST_F(CommandQueue, LetsNobodyWaitForThoseWhoHaveLeft)
{
	NetworkBeginServing();
	const CommandPacket command{{.cmd = CMD_RENAME_SIGN, .text = std::string(79, 'x')}, this->other->index};
	// Fifteen clients leave 100 commands each, 1500 in all. If the player's 30 had to wait behind
	// them, 60 frames would hardly do.
	for (ClientID id = 3; id < 18; id++) {
		NetworkClientInfo::Create(id);
		// These clients have no real connection, only a line of commands.
		NetworkClientSocket *client = NetworkClientSocket::Create(-1, id);
		client->commands.assign(100, command);
		client->Leave(NETERR_CONNECTION_LOST);
	}
	NetworkClientSocket *player = NetworkClientSocket::Create(this->sockets[0], 2);
	player->status = CLIENT_STATUS_ACTIVE;
	NetworkClientInfo::Create(2)->client_playas = this->company->index;
	player->commands.assign(30, {{.cmd = CMD_RENAME_SIGN}, this->company->index});
	for (int frame = 0; frame < 60; frame++) NetworkGameLoop();
	EXPECT_TRUE(player->commands.empty());
}

TEST_F(CommandQueue, TravelsToTheServerAndBack)
{
	_networking = true;
	_my_server = std::make_unique<NetworkServerSocket>(this->sockets[0]);
	_my_server->writable = _my_server->has_game = true;
	DoCommandP(7, NewName{.name = "Here"}, CMD_PLACE_SIGN, CcPlaySound10);
	// A player doesn't execute his command when he gives it. It only goes to the server, and he
	// has to wait until it comes back with a frame.
	EXPECT_TRUE(_local_command_queue.empty());
	ASSERT_TRUE(_my_server->Send_Packets());
	const CommandRecord sent = Expect<ClientCommand>(*this->there).command;
	EXPECT_EQ(sent.text, "Here");

	// The command comes back for frame 20. In frame 19 nothing is due, which is no failure, and in
	// frame 20 the sign appears.
	EXPECT_EQ(_my_server->Receive(ServerCommand{sent, 20, true}), NRS_OKAY);
	_frame_counter = 19;
	EXPECT_TRUE(NetworkExecuteLocalCommandQueue());
	EXPECT_EQ(Sign::GetNumItems(), 0u);
	_frame_counter = 20;
	EXPECT_TRUE(NetworkExecuteLocalCommandQueue());
	EXPECT_EQ(Sign::GetNumItems(), 1u);
}

/** A server that is none could fill the memory. */
TEST_F(CommandQueue, HasAnEnd)
{
	constexpr int ENOUGH = 1'000'000;
	_my_server = std::make_unique<NetworkServerSocket>(this->sockets[0]);
	_my_server->has_game = true;
	// This frame is never reached here, so nothing leaves the queue and it can only grow. Receive
	// has to refuse at some point before the million.
	const ServerCommand command{{this->company->index, CMD_PLACE_SIGN}, UINT32_MAX};
	int count = 0;
	while (count < ENOUGH && _my_server->Receive(command) == NRS_OKAY) count++;
	EXPECT_LT(count, ENOUGH);
}

TEST_F(CommandQueue, RefusesForgedCommands)
{
	// A fault of nullptr means that the command is accepted. 22 is the last callback there is and
	// 23 the first that isn't. The number of a message may be part of the command, the flag may
	// not.
	const struct {
		uint32_t cmd;
		uint8_t callback;
		const char *fault;
	} cases[] = {
		{CMD_PLACE_SIGN | CMD_MSG(7), 22, nullptr},
		{CMD_PLACE_SIGN, 23, "invalid callback"},
		{CMD_PLACE_SIGN | CMDW_FROM_NETWORK, 0, "invalid command flag"},
		{CMD_MONEY_CHEAT, 0, "offline only command"},
		{CMD_END, 0, "invalid command"},
	};
	for (const auto &[cmd, callback, fault] : cases) {
		CommandPacket command;
		EXPECT_STREQ(UnpackCommand({this->company->index, cmd, 0, 0, 0, "", callback}, command), fault);
	}
}

/** A server that is none could name them with any command. */
TEST_F(CommandQueue, CallsBackWhateverTheServerNames)
{
	_networking = true;
	_my_server = std::make_unique<NetworkServerSocket>(this->sockets[0]);
	_my_server->has_game = true;
	// Begins at 1, since 0 stands for no callback.
	for (uint8_t callback = 1; callback < _callback_table_count; callback++) {
		// The two largest numbers are no sensible parameters for any callback. Each of them has to
		// bear these and the sign on tile 7, and each command must still place its sign.
		const CommandRecord forged{this->company->index, CMD_PLACE_SIGN, UINT32_MAX, UINT32_MAX, 7, "", callback};
		EXPECT_EQ(_my_server->Receive(ServerCommand{forged, 1, true}), NRS_OKAY);
	}
	_frame_counter = 1;
	EXPECT_TRUE(NetworkExecuteLocalCommandQueue());
	EXPECT_EQ(Sign::GetNumItems(), _callback_table_count - 1u);
}
