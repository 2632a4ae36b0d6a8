/** The packets of a game that are more than a row of numbers. */
#include "network/game_packets.h"

#include "base/bitmath_func.h"
#include "base/version.h"
#include "catalogue/texts/network.h"
#include "network/network_state.h"

// Nearly all of this describes packets: a Describe names the fields once, in their order, and
// serves writing as well as reading. Order and kind of the fields are therefore protocol, and a
// change makes this program misunderstand others. A field that decides what follows has to come
// before it, as in ServerMap and ServerCompanyInfo. Frames are shortened to 32 bits by
// DescribeFrame and completed again from _frame_counter, so that counter has to be near the
// server's when they are read.
StringID GetNetworkErrorMsg(NetworkErrorCode error)
{
	// The texts stand in the order of the codes. A code can come from the network as any byte:
	// 200, for one, gets the general text.
	return TXT_NETWORK_REASON_GENERAL + (error < NETERR_END ? error : NETERR_GENERAL);
}

bool IsNetworkCompatibleVersion(const std::string &other)
{
	// The other revision was cut to 14 bytes on its way, so this one is cut too. Versions that
	// differ only after that count as the same.
	return other == std::string_view(_quarvex_revision).substr(0, NETWORK_REVISION_LENGTH);
}

void ClientJoin::Describe(PacketFields &fields)
{
	fields.Text(this->revision, NETWORK_REVISION_LENGTH);
	fields.Text(this->name, NETWORK_NAME_LENGTH);
	fields.Numbers(this->company, this->language);
}

void ServerCheckNewGRFs::Describe(PacketFields &fields)
{
	fields.List<uint8_t>(this->newgrfs, MAX_COUNT, DescribeAddOn);
}

void ServerNeedCompanyPassword::Describe(PacketFields &fields)
{
	fields.Numbers(this->game_seed);
	fields.Text(this->server_id, NETWORK_SERVER_ID_LENGTH);
}

void ServerWelcome::Describe(PacketFields &fields)
{
	fields.Numbers(this->client_id, this->game_seed);
	fields.Text(this->server_id, NETWORK_SERVER_ID_LENGTH);
}

ClientGetMap ClientGetMap::OfThisProgram()
{
	constexpr uint8_t IS_TOLD = 19; // a bit of the version
	// Unless that bit is set, the packet carries no version at all.
	return {HasBit(_quarvex_newgrf_version, IS_TOLD) ? std::optional(_quarvex_newgrf_version) : std::nullopt};
}

void ServerMap::Describe(PacketFields &fields)
{
	fields.Numbers(this->kind);
	// The kind has been read by now, so it can choose. An end has no further fields, and what
	// isn't described keeps its default.
	if (this->kind == START) fields.Numbers(this->frame, this->size);
	// The piece has no length in front: it is whatever the packet still holds after the kind.
	if (this->kind == PIECE) fields.Rest(this->piece);
}

/** A frame has 32 bits there: it is the one that comes nearest to where this instance is. */
static void DescribeFrame(PacketFields &fields, uint64_t &frame)
{
	uint32_t told = static_cast<uint32_t>(frame);
	fields.Numbers(told);
	// The difference wraps around and is then taken as signed, so it can point back or ahead by up
	// to 2^31 frames. At frame 4294967301, whose low bits are 5, a told 4294967294 gives -7 and
	// thus frame 4294967294, not one far ahead.
	if (fields.IsReading()) frame = _frame_counter + static_cast<int32_t>(told - static_cast<uint32_t>(_frame_counter));
}

void ServerFrame::Describe(PacketFields &fields)
{
	DescribeFrame(fields, this->frame);
	DescribeFrame(fields, this->frame_max);
}

void ServerSync::Describe(PacketFields &fields)
{
	DescribeFrame(fields, this->frame);
	fields.Numbers(this->seed);
}

void ClientAck::Describe(PacketFields &fields) { DescribeFrame(fields, this->frame); }

void CommandRecord::Describe(PacketFields &fields)
{
	fields.Numbers(this->company, this->cmd, this->p1, this->p2, this->tile);
	fields.Text(this->text, NETWORK_COMMAND_TEXT_LENGTH);
	fields.Numbers(this->callback);
}

void ServerCommand::Describe(PacketFields &fields)
{
	// The same fields as in ClientCommand, followed by what only the server can add.
	this->command.Describe(fields);
	DescribeFrame(fields, this->frame);
	fields.Numbers(this->my_cmd);
}

void ClientChat::Describe(PacketFields &fields)
{
	fields.Numbers(this->action, this->dest_type, this->dest);
	fields.Text(this->text, NETWORK_CHAT_LENGTH);
	fields.Numbers(this->data);
}

void ServerChat::Describe(PacketFields &fields)
{
	fields.Numbers(this->action, this->client_id, this->is_echo);
	fields.Text(this->text, NETWORK_CHAT_LENGTH);
	fields.Numbers(this->data);
}

void ClientRcon::Describe(PacketFields &fields)
{
	fields.Text(this->password, NETWORK_PASSWORD_LENGTH);
	fields.Text(this->command, NETWORK_RCONCOMMAND_LENGTH);
}

void ServerRcon::Describe(PacketFields &fields)
{
	fields.Numbers(this->colour);
	fields.Text(this->line, NETWORK_RCONCOMMAND_LENGTH);
}

void ServerClientInfo::Describe(PacketFields &fields)
{
	fields.Numbers(this->client_id, this->company);
	fields.Text(this->name, NETWORK_NAME_LENGTH);
}

void ClientMove::Describe(PacketFields &fields)
{
	fields.Numbers(this->company);
	fields.Text(this->password_hash, NETWORK_PASSWORD_LENGTH);
}

void NetworkCompanyInfo::Describe(PacketFields &fields)
{
	fields.Numbers(this->company);
	fields.Text(this->name, NETWORK_COMPANY_NAME_LENGTH);
	fields.Numbers(this->inaugurated_year, this->company_value, this->money, this->income, this->performance,
		this->use_password, this->stats.num_vehicle, this->stats.num_station, this->stats.ai);
}

void ServerCompanyInfo::Describe(PacketFields &fields)
{
	// When writing, these two are what is sent; when reading, they are overwritten by what has
	// come.
	uint8_t version = NetworkCompanyInfo::VERSION;
	bool follows = this->company.has_value();
	fields.Numbers(version, follows);
	// The fields of another version can't be read, so the company stays missing, which to the
	// reader looks like the end of the list.
	if (version != NetworkCompanyInfo::VERSION || !follows) return;
	// Reading needs a company to fill. When writing, this would wipe the one that is to be sent.
	if (fields.IsReading()) this->company.emplace();
	this->company->Describe(fields);
	fields.Text(this->players, NETWORK_PLAYERS_LENGTH);
}
