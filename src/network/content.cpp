/** Talking to the content server. */
#include "network/content.h"

#include <algorithm>
#include <utility>

#include "base/log.h"
#include "base/version.h"
#include "network/connection_string.h"
#include "network/content_downloader.h"
#include "network/content_kinds.h"
#include "network/content_packets.h"
#include "settings/misc_settings.h"

// Keeps the conversation with the content server going from frame to frame. Requests, chosen files
// and the wish to close are noted in fields, and SendReceive works them off in a fixed order:
// close, receive, begin a download, connect, send, end a download. HandlePacket gives answers
// either to the downloader or to the records, from where the callbacks hear of them. Requests wait
// in one list until the connection is open, and are dropped when it can't be made.
ClientNetworkContentSocketHandler _network_content_client;

ClientNetworkContentSocketHandler::ClientNetworkContentSocketHandler() = default;
ClientNetworkContentSocketHandler::~ClientNetworkContentSocketHandler() = default;

/* Those who want to know. */

void ClientNetworkContentSocketHandler::AddCallback(ContentCallback *callback)
{
	if (std::ranges::find(this->callbacks, callback) == this->callbacks.end()) this->callbacks.push_back(callback);
}

void ClientNetworkContentSocketHandler::RemoveCallback(ContentCallback *callback)
{
	std::erase(this->callbacks, callback);
}

template <class... Parameters, class... Arguments>
void ClientNetworkContentSocketHandler::TellAll(
	void (ContentCallback::*event)(Parameters...), const Arguments &...arguments)
{
	// Removing a callback during the loop would spoil an iteration over the member itself. So a
	// copy is walked, and each one is looked up again before it is called; one that is added
	// meanwhile misses this event.
	const std::vector<ContentCallback *> all = this->callbacks;
	for (ContentCallback *callback : all) {
		const bool is_still_there = std::ranges::find(this->callbacks, callback) != this->callbacks.end();
		if (is_still_there) (callback->*event)(arguments...);
	}
}

void ClientNetworkContentSocketHandler::OnReceiveContentInfo(const ContentInfo &ci)
{
	this->TellAll(&ContentCallback::OnReceiveContentInfo, ci);
}

void ClientNetworkContentSocketHandler::OnDownloadProgress(const ContentInfo &ci, uint32_t bytes)
{
	this->TellAll(&ContentCallback::OnDownloadProgress, ci, bytes);
}

void ClientNetworkContentSocketHandler::OnDownloadComplete(ContentID id)
{
	this->SetPresent(id);
	this->TellAll(&ContentCallback::OnDownloadComplete, id);
}

/* What can be asked for. */

void ClientNetworkContentSocketHandler::Clear()
{
	this->ContentRecords::Clear();
	// Answers to earlier lists may still be on their way; without their bits HandlePacket drops
	// them, unless IsAskedFor holds.
	this->listed_types = 0;
}

void ClientNetworkContentSocketHandler::RequestContentList(ContentType type)
{
	if (type == CONTENT_ALL_TYPES) {
		for (const ContentType each : {CONTENT_BASE_GRAPHICS, CONTENT_BASE_MUSIC, CONTENT_BASE_SOUNDS, CONTENT_SCENARIO,
				 CONTENT_HEIGHTMAP, CONTENT_AI, CONTENT_AI_LIBRARY, CONTENT_NEWGRF}) {
			this->RequestContentList(each);
		}
		return;
	}
	this->listed_types |= 1 << type;
	this->requests.push_back(ContentClientInfoList{type, _quarvex_newgrf_version});
}

/** Asks for all of a list, in as many packets as it needs. */
template <class T, class Item>
static void AddRequests(std::vector<Packet> &requests, const std::vector<Item> &items)
{
	// With a MAX_COUNT of 100, 250 items make packets of 100, 100 and 50. An empty list adds no
	// packet, so `requests` stays empty when there is nothing to ask.
	for (size_t i = 0; i < items.size(); i += T::MAX_COUNT) {
		const auto begin = items.begin() + i;
		requests.push_back(T{{begin, begin + std::min(T::MAX_COUNT, items.size() - i)}});
	}
}

void ClientNetworkContentSocketHandler::RequestContentList(const std::vector<ContentInfo> &wanted, bool exact)
{
	if (exact) {
		AddRequests<ContentClientInfoExtIDMD5>(this->requests, wanted);
	} else {
		AddRequests<ContentClientInfoExtID>(this->requests, wanted);
	}
	for (const ContentInfo &ci : wanted) this->Want(ci, exact);
}

ContentDownload ClientNetworkContentSocketHandler::DownloadSelectedContent()
{
	// This must come before the list is filled, because Close empties it. The old download ends in
	// the next SendReceive, which closes first and only then begins the new one.
	if (this->download != nullptr) this->Close();
	this->AskAgain(); // an answer may have been lost
	// Without a running download Close wasn't called, and a second call in the same frame would
	// list the files twice.
	this->to_download.clear();
	ContentDownload sum;
	for (const ContentInfo &ci : this->Infos()) {
		if (!ci.IsSelected() || ci.state == ContentInfo::STATE_PRESENT) continue;
		this->to_download.push_back(ci);
		sum.files++;
		sum.bytes += ci.file_size;
	}
	return sum;
}

void ClientNetworkContentSocketHandler::Close()
{
	// Callbacks can get here from inside the downloader, so it isn't destroyed now but at the
	// start of the next SendReceive.
	this->is_closing = true;
	this->to_download.clear();
}

/* The connection. */

static bool IsSilent(std::chrono::steady_clock::time_point last_sign)
{
	return std::chrono::steady_clock::now() - last_sign > NetworkHTTPSocketHandler::patience;
}

static NetworkAddress GetContentServer()
{
	constexpr uint16_t CONTENT_SERVER_PORT = 3978;
	const ConnectionString where = ParseConnectionString(_content_server);
	// A port that was left out becomes 3978; one that is no number, as in "host:abc", becomes 0
	// and not the default.
	return NetworkAddress(where.host, where.port ? ParsePort(*where.port).value_or(0) : CONTENT_SERVER_PORT);
}

void ClientNetworkContentSocketHandler::Connect()
{
	if (!this->connecter.has_value() && !_content_server.empty()) {
		this->connecter.emplace(GetContentServer());
		this->last_sign = std::chrono::steady_clock::now();
	}
	// Without an address there is no connecter. That counts as finished, with a socket that isn't
	// open, and so takes the path of a failure.
	const bool is_finished = !this->connecter.has_value() || this->connecter->IsFinished();
	if (!is_finished && !IsSilent(this->last_sign)) return;

	// A connecter that has been silent for too long gives an empty socket, and fails like one that
	// was refused.
	Socket socket = is_finished && this->connecter.has_value() ? this->connecter->TakeSocket() : Socket();
	this->connecter.reset();
	const bool success = socket.IsOpen();
	if (success) {
		this->server.emplace(socket.Release());
		this->server->writable = true; // who has nothing to wait for needn't ask
	} else {
		// Otherwise SendReceive would try to connect again in the next frame, for the same
		// requests.
		this->requests.clear();
	}
	this->OnConnect(success);
	if (!success && this->download != nullptr) this->download->OnServerLost();
}

void ClientNetworkContentSocketHandler::Disconnect(bool in_vain)
{
	this->connecter.reset();
	if (!this->server.has_value()) return;
	this->server.reset();
	this->OnDisconnect(in_vain);
	// Requests that haven't been taken yet are not lost with the connection: SendReceive connects
	// again for them. Once they are taken, the answers are lost, and the download must know.
	if (this->download != nullptr && !this->download->HasRequests()) this->download->OnServerLost();
}

bool ClientNetworkContentSocketHandler::HandlePacket(const Packet &packet)
{
	if (packet.Type() == PACKET_CONTENT_SERVER_CONTENT) {
		return this->download != nullptr && this->download->Receive(packet);
	}
	const std::optional<ContentServerInfo> record = packet.Read<ContentServerInfo>();
	if (!record.has_value() || !record->info.IsValid()) {
		DEBUG(net, 0, "[tcp/content] received illegal packet type %d", packet.Type());
		return false;
	}

	ContentInfo info = record->info;
	// Such a record is dropped, but the result is true: it is merely late, and false would end the
	// connection.
	if ((this->listed_types & 1 << info.type) == 0 && !this->IsAskedFor(info)) return true; // not any more
	const ContentKind &kind = GetContentKind(info.type);
	if (kind.is_installed(info, true)) {
		info.state = ContentInfo::STATE_PRESENT;
	} else {
		info.upgrade = kind.is_installed(info, false);
	}
	if (const ContentInfo *ci = this->Receive(std::move(info))) this->OnReceiveContentInfo(*ci);
	return true;
}

void ClientNetworkContentSocketHandler::Recv_Packets()
{
	constexpr std::chrono::milliseconds TIME_PER_FRAME(10); // a fast server doesn't stop the game
	const auto end = std::chrono::steady_clock::now() + TIME_PER_FRAME;
	while (std::chrono::steady_clock::now() < end) {
		const std::optional<Packet> packet = this->server->Recv_Packet();
		if (!packet.has_value()) break;
		this->last_sign = std::chrono::steady_clock::now();
		// Disconnect empties `server`, so nothing below may run after it. A bad packet counts as
		// in vain only when no good one has come since the last request.
		if (!this->HandlePacket(*packet)) return this->Disconnect(!this->is_answered);
		this->is_answered = true;
	}
	const bool has_gone = this->server->HasClientQuit();
	// Sending requests renews `last_sign` too, so a connection without any traffic ends once
	// patience runs out. Such an end isn't told as in vain.
	if (has_gone || IsSilent(this->last_sign)) this->Disconnect(has_gone && !this->is_answered);
}

void ClientNetworkContentSocketHandler::SendRequests()
{
	if (this->download != nullptr) AddRequests<ContentClientContent>(this->requests, this->download->TakeRequests());
	if (!this->requests.empty()) {
		// The server's time to answer begins now; the quiet before this request doesn't count
		// against it.
		this->last_sign = std::chrono::steady_clock::now();
		this->is_answered = false;
	}
	for (const Packet &request : std::exchange(this->requests, {})) this->server->Send_Packet(request);
	this->server->Send_Packets();
}

void ClientNetworkContentSocketHandler::EndDownload()
{
	// The member is empty before the lists are renewed, so whatever that sets off finds no
	// download here. The downloader itself goes at the end of this method.
	const std::unique_ptr<ContentDownloader> over = std::move(this->download);
	if (over != nullptr) over->RenewInstalled();
}

void ClientNetworkContentSocketHandler::SendReceive()
{
	if (std::exchange(this->is_closing, false)) {
		// With the download gone first, Disconnect has none to tell of a lost server, and closing
		// shows the player no error.
		this->EndDownload();
		this->Disconnect();
	}
	if (this->server.has_value()) this->Recv_Packets();

	/* What is asked for now goes to a server that is still there. */
	if (!this->to_download.empty()) {
		this->download = std::make_unique<ContentDownloader>(std::exchange(this->to_download, {}), *this);
	}
	AddRequests<ContentClientInfoID>(this->requests, this->TakeUnknown());
	const bool has_requests = !this->requests.empty() || (this->download != nullptr && this->download->HasRequests());
	// This also connects anew when Recv_Packets has just ended the old connection while requests
	// are waiting.
	if (!this->server.has_value() && has_requests) this->Connect();
	if (this->server.has_value()) this->SendRequests();

	if (this->download != nullptr && this->download->IsFinished()) {
		// The result is read before EndDownload destroys the downloader. The callbacks come last,
		// when the lists are renewed, and may already choose the next download.
		const bool success = this->download->IsComplete();
		this->EndDownload();
		this->OnDownloadEnd(success);
	}
}
