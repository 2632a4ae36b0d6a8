/** The map on its way to those who join. */
#include "network/map_transfer.h"

#include <algorithm>
#include <chrono>
#include <memory>
#include <string>
#include <utility>

#include "network/server.h"
#include "saveload/container.h"
#include "saveload/saveload_func.h"

static constexpr unsigned FIRST_BATCH = 4; // packets
static constexpr unsigned LARGEST_BATCH = 512;

using Clock = std::chrono::steady_clock;

static std::unique_ptr<SavegamePacker> _map;
static uint32_t _map_frame; ///< in which the world was so
static size_t _map_sent;    ///< bytes of the file
static unsigned _batch;     ///< packets that follow when the last ones are taken

static Clock::time_point _saved_at;  ///< when the game was last saved
static Clock::duration _saving_time; ///< that this took, in all frames
static Clock::time_point _next_save; ///< not before

static bool IsIn(const NetworkClientSocket *client, ClientStatus status)
{
	return client->status == status && !client->HasClientQuit();
}

/** Whoever joined first. Who leaves and comes again gets a higher number, so he is the last one. */
static NetworkClientSocket *FindFirst(ClientStatus status)
{
	NetworkClientSocket *first = nullptr;
	for (NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
		if (!IsIn(client, status)) continue;
		if (first == nullptr || client->client_id < first->client_id) first = client;
	}
	return first;
}

/** Everybody who waits hears his place when it is another one. */
static void TellPlaces()
{
	for (NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
		if (!IsIn(client, CLIENT_STATUS_MAP_WAIT)) continue;
		uint8_t place = 0;
		for (const NetworkClientSocket *other : NetworkClientSocket::Iterate()) {
			place += IsIn(other, CLIENT_STATUS_MAP_WAIT) && other->client_id <= client->client_id;
		}
		if (std::exchange(client->told_place, place) != place) client->Send_Packet(ServerWait{place});
	}
}

/** He gets the world as it is now; false when it can't be saved: then he goes. */
static bool TakeMapFor(NetworkClientSocket *client)
{
	const Clock::time_point begin = Clock::now();
	_map = TakeGame("for another player");
	_saved_at = Clock::now();
	_saving_time = _saved_at - begin;
	if (_map == nullptr) {
		client->SendError(NETERR_SAVEGAME_FAILED);
		return false;
	}
	_map_frame = _frame_counter;
	NetworkSyncCommandQueue(client);
	client->status = CLIENT_STATUS_MAP;
	client->last_frame = client->last_frame_server = client->last_sign = _frame_counter;
	return true;
}

/** Packs a little more of the map; true when that is done, and he has heard how large it is. */
static bool PackMapFor(NetworkClientSocket *client)
{
	const Clock::time_point begin = Clock::now();
	const bool is_good = PackOn(*_map);
	_saving_time += Clock::now() - begin;
	if (!is_good) {
		client->SendError(NETERR_SAVEGAME_FAILED);
		return false;
	}
	if (!_map->IsPacked()) return false;
	_map_sent = 0;
	_batch = FIRST_BATCH;
	client->Send_Packet(ServerMap{ServerMap::START, _map_frame, static_cast<uint32_t>(_map->file.size())});
	client->last_sign = _frame_counter;
	client->map_taken = client->BytesTaken();
	client->map_end = SIZE_MAX;
	return true;
}

bool IsNextMapDelayed() { return Clock::now() < _next_save; }

void NetworkServeNextMap()
{
	if (FindFirst(CLIENT_STATUS_MAP) == nullptr) {
		_map.reset();
		while (NetworkClientSocket *next = IsNextMapDelayed() ? nullptr : FindFirst(CLIENT_STATUS_MAP_WAIT)) {
			if (TakeMapFor(next)) break;
		}
	}
	TellPlaces();
}

void NetworkNoteTakenMap(NetworkClientSocket *client)
{
	constexpr size_t LEAST = 64; // bytes in a frame: two kilobytes a second, while a modem takes five
	const size_t taken = std::min(client->BytesTaken(), client->map_end);
	const auto frames = static_cast<uint32_t>((taken - client->map_taken) / LEAST);
	client->map_taken += frames * LEAST;
	client->last_sign = std::min(client->last_sign + frames, _frame_counter);
}

void NetworkDelayNextMap() { _next_save = _saved_at + 10 * _saving_time; }

void NetworkSendMap(NetworkClientSocket *client)
{
	if (!client->IsPacketQueueEmpty()) return;
	if (!_map->IsPacked() && !PackMapFor(client)) return;
	const std::string &file = _map->file;
	for (unsigned i = 0; i < _batch; i++) {
		const size_t length = std::min(ServerMap::MAX_PIECE_SIZE, file.size() - _map_sent);
		if (length == 0) {
			client->Send_Packet(ServerMap{ServerMap::END});
			client->status = CLIENT_STATUS_DONE_MAP;
			client->map_end = client->BytesGiven();
			return;
		}
		ServerMap packet{ServerMap::PIECE};
		packet.piece.assign(file.data() + _map_sent, file.data() + _map_sent + length);
		_map_sent += length;
		client->Send_Packet(packet);
	}
	client->Send_Packets();
	_batch = client->IsPacketQueueEmpty() ? std::min(_batch * 2, LARGEST_BATCH) : std::max(_batch / 2, 1u);
}
