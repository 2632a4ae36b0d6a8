/** The map on its way to those who join. */
#include "network/map_transfer.h"

#include <algorithm>
#include <chrono>
#include <map>
#include <memory>
#include <string>
#include <utility>

#include "network/server.h"
#include "saveload/container.h"
#include "saveload/saveload_func.h"
#include "video/frame.h"

static constexpr unsigned FIRST_BATCH = 4; // packets
static constexpr unsigned LARGEST_BATCH = 512;

using Clock = std::chrono::steady_clock;

namespace {

/** What somebody gets: the world as it was when his turn came. */
struct MapOnItsWay {
	std::unique_ptr<SavegamePacker> game;
	uint64_t frame = _frame_counter; ///< in which the world was so
	size_t sent = 0;                 ///< bytes of the file
	unsigned batch = FIRST_BATCH;    ///< packets that follow when the last ones are taken
};

} // namespace

static std::map<ClientID, MapOnItsWay> _maps;

static Clock::time_point _saved_at;  ///< when the game was last saved
static Clock::duration _saving_time; ///< that this took, in all frames
static Clock::time_point _next_save; ///< not before

static bool IsWaiting(const NetworkClientSocket *client)
{
	return client->status == CLIENT_STATUS_MAP_WAIT && !client->HasClientQuit();
}

/** Whoever joined first. Who leaves and comes again gets a higher number, so he is the last one. */
static NetworkClientSocket *FindFirstWaiting()
{
	NetworkClientSocket *first = nullptr;
	for (NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
		if (!IsWaiting(client)) continue;
		if (first == nullptr || client->client_id < first->client_id) first = client;
	}
	return first;
}

/** Everybody who waits hears his place when it is another one. */
static void TellPlaces()
{
	for (NetworkClientSocket *client : NetworkClientSocket::Iterate()) {
		if (!IsWaiting(client)) continue;
		uint8_t place = 0;
		for (const NetworkClientSocket *other : NetworkClientSocket::Iterate()) {
			place += IsWaiting(other) && other->client_id <= client->client_id;
		}
		if (std::exchange(client->told_place, place) != place) client->Send_Packet(ServerWait{place});
	}
}

/** He gets the world as it is now; false when it can't be saved: then he goes. */
static bool TakeMapFor(NetworkClientSocket *client)
{
	const Clock::time_point begin = Clock::now();
	std::unique_ptr<SavegamePacker> game = TakeGame("for another player");
	_saved_at = Clock::now();
	_saving_time = _saved_at - begin;
	if (game == nullptr) {
		client->SendError(NETERR_SAVEGAME_FAILED);
		return false;
	}
	_maps[client->client_id] = {std::move(game)};
	NetworkSyncCommandQueue(client);
	client->status = CLIENT_STATUS_MAP;
	client->last_frame = client->last_frame_server = client->last_sign = _frame_counter;
	return true;
}

/** Packs more of the map, for which others may wait; true when that is done, and he has heard how large it is. */
static bool PackMapFor(NetworkClientSocket *client, MapOnItsWay &map)
{
	constexpr std::chrono::milliseconds HALF_A_FRAME(MILLISECONDS_PER_FRAME / 2);
	const Clock::time_point begin = Clock::now();
	bool is_good = true;
	do {
		is_good = PackOn(*map.game);
	} while (is_good && !map.game->IsPacked() && Clock::now() - begin < HALF_A_FRAME);
	_saving_time += Clock::now() - begin;
	if (!is_good) {
		client->SendError(NETERR_SAVEGAME_FAILED);
		return false;
	}
	if (!map.game->IsPacked()) return false;
	client->Send_Packet(
		ServerMap{ServerMap::START, static_cast<uint32_t>(map.frame), static_cast<uint32_t>(map.game->file.size())});
	client->last_sign = _frame_counter;
	client->map_taken = client->BytesTaken();
	client->map_end = SIZE_MAX;
	return true;
}

bool IsNextMapDelayed() { return Clock::now() < _next_save; }

/** Whether somebody's turn goes on: whoever takes the map slowly holds up the next one no longer than this. */
static bool IsTurnOn()
{
	constexpr uint32_t LONGEST = MINUTE / 6; // in which the largest world is packed
	return std::ranges::any_of(_maps, [](const auto &map) { return _frame_counter - map.second.frame < LONGEST; });
}

void NetworkServeNextMap()
{
	std::erase_if(_maps, [](const auto &map) {
		const NetworkClientSocket *client = NetworkFindClientStateFromClientID(map.first);
		return client == nullptr || client->status != CLIENT_STATUS_MAP;
	});
	if (!IsTurnOn()) {
		while (NetworkClientSocket *next = IsNextMapDelayed() ? nullptr : FindFirstWaiting()) {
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

void NetworkForgetMaps()
{
	_maps.clear();
	_next_save = {};
}

void NetworkSendMap(NetworkClientSocket *client)
{
	if (!client->IsPacketQueueEmpty()) return;
	MapOnItsWay &map = _maps.at(client->client_id);
	if (!map.game->IsPacked() && !PackMapFor(client, map)) return;
	const std::string &file = map.game->file;
	for (unsigned i = 0; i < map.batch; i++) {
		const size_t length = std::min(ServerMap::MAX_PIECE_SIZE, file.size() - map.sent);
		if (length == 0) {
			client->Send_Packet(ServerMap{ServerMap::END});
			client->status = CLIENT_STATUS_DONE_MAP;
			client->map_end = client->BytesGiven();
			return;
		}
		ServerMap packet{ServerMap::PIECE};
		packet.piece.assign(file.data() + map.sent, file.data() + map.sent + length);
		map.sent += length;
		client->Send_Packet(packet);
	}
	client->Send_Packets();
	map.batch = client->IsPacketQueueEmpty() ? std::min(map.batch * 2, LARGEST_BATCH) : std::max(map.batch / 2, 1u);
}
