/*
 * Plays the server and its mirror within the test's own process, over sockets on the loopback
 * address. Frame() first lets the game's client send and receive, then serves both doors through
 * Work(), which lets a guest in, turns complete requests into answers, damages them if the door
 * says so, and sends what the socket takes. Packets at `content` go to Answer(), HTTP requests at
 * `mirror` to AnswerPage(). Both read the same `offers`, where the number of a thing is its index.
 * The doors are served only during a frame, so a test must run Frame(), RunUntil() or Download()
 * to get any answer.
 */
#include "support/content_server.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <optional>
#include <sstream>

#include <netinet/in.h>
#include <poll.h>
#include <zlib.h>

#include "base/md5.h"
#include "files/fileio.h"
#include "network/content_packets.h"
#include "network/core/http.h"
#include "newgrf/grf_config.h"
#include "settings/misc_settings.h"
#include "support/add_on.h"
#include "support/network_game.h"

// One connection. `answer` holds the bytes that are still to be sent, and `asked` the part of an
// HTTP request that has come so far; the content door leaves `asked` empty, as `line` puts its
// packets together.
struct ContentServer::Door::Visitor {
	explicit Visitor(int socket) : line(socket) {}

	NetworkTCPSocketHandler line;
	std::string asked;
	std::string answer;
	// Set once a door that hangs up has answered. The connection still lasts until `answer` is
	// empty, so the client gets all that was meant for it.
	bool is_done = false;
};

static Md5Digest DigestOf(const std::string &text)
{
	Md5 md5;
	md5.Append(text.data(), text.size());
	return md5.Finish();
}

/** As the game finds it out: of an add-on's file, of all files of a script, or of a world. */
static Md5Digest DigestOf(ContentType type, const std::vector<TarMember> &files)
{
	// Sums are joined by XOR, so the order of the files doesn't matter. With a single matching
	// file the result is just that file's MD5. Files with other extensions, such as a readme,
	// don't count.
	Md5Digest digest{};
	for (const TarMember &file : files) {
		const bool is_script = type == CONTENT_AI || type == CONTENT_AI_LIBRARY;
		const char *extension = is_script ? ".nut" : type == CONTENT_NEWGRF ? ".grf" : ".scn";
		if (!file.name.ends_with(extension)) continue;
		const Md5Digest one = DigestOf(file.text);
		for (size_t i = 0; i < digest.size(); i++) digest[i] ^= one[i];
	}
	return digest;
}

static std::string Gzip(const std::string &text)
{
	// Added to the window bits, this makes zlib write a gzip header and trailer instead of its
	// own.
	constexpr int WITH_GZIP_HEADER = 16;
	z_stream stream = {};
	deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, MAX_WBITS + WITH_GZIP_HEADER, 8, Z_DEFAULT_STRATEGY);
	// deflateBound() is the upper limit for the packed size, so a single call with Z_FINISH can
	// take everything. The string is cut to the true length afterwards.
	std::string packed(deflateBound(&stream, text.size()), '\0');
	stream.next_in = reinterpret_cast<Bytef *>(const_cast<char *>(text.data()));
	stream.avail_in = static_cast<uInt>(text.size());
	stream.next_out = reinterpret_cast<Bytef *>(packed.data());
	stream.avail_out = static_cast<uInt>(packed.size());
	EXPECT_EQ(deflate(&stream, Z_FINISH), Z_STREAM_END);
	packed.resize(stream.total_out);
	deflateEnd(&stream);
	return packed;
}

ContentServer::ContentServer()
{
	HaveOwnNetwork(); // addresses that are damaged lead nowhere
	_searchpaths[SP_AUTODOWNLOAD_DIR] = this->home.path;
	this->Listen(this->content);
	this->Listen(this->mirror);
	// The ports are known only after Listen(), so the addresses are told to the game last.
	_content_server = "127.0.0.1:" + std::to_string(this->content.port);
	_content_mirror = "127.0.0.1:" + std::to_string(this->mirror.port);
}

ContentServer::~ContentServer()
{
	// These settings, the client and the search paths are global and outlive the server. They are
	// emptied here, not put back to earlier values, while the doors and `home` still exist:
	// members are destroyed after this body.
	_content_server.clear();
	_content_mirror.clear();
	_network_content_client.Close();
	_network_content_client.SendReceive();
	_network_content_client.Clear();
	_searchpaths[SP_AUTODOWNLOAD_DIR].clear();
}

void ContentServer::Listen(Door &door)
{
	// Port 0 lets the system choose a free one, so tests can run side by side; getsockname() then
	// tells which it was.
	NetworkAddress("127.0.0.1", 0, AF_INET).Listen(SOCK_STREAM, door.listeners);
	// A failed ASSERT_EQ returns from this function only, and needs one that returns void; the
	// constructor couldn't hold it.
	ASSERT_EQ(door.listeners.size(), 1u);
	sockaddr_in address = {};
	socklen_t length = sizeof(address);
	getsockname(door.listeners[0].socket.Get(), reinterpret_cast<sockaddr *>(&address), &length);
	door.port = ntohs(address.sin_port);
}

ContentID ContentServer::Offer(ContentInfo info, const std::vector<TarMember> &files)
{
	// The number is the index in `offers`, whatever the caller has put there. Offers are never
	// removed, so numbers stay valid.
	info.id = static_cast<ContentID>(this->offers.size());
	if (info.md5sum == Md5Digest{}) info.md5sum = DigestOf(info.type, files);
	std::string file = Gzip(Tar(files));
	// This is the packed size. It is set once: when a test changes FileOf() later, Answer() still
	// announces the old size unless InfoOf() is changed too, while AnswerPage() counts the bytes
	// anew.
	info.file_size = static_cast<uint32_t>(file.size());
	this->offers.push_back({info, std::move(file)});
	return info.id;
}

/* Answers. */

static std::string Write(const Packet &packet) { return {packet.Bytes().begin(), packet.Bytes().end()}; }

// Tries the packet as each kind of request in turn. All packets of the reply are joined in one
// string, so damage strikes the reply as a whole and can cut through the middle of a packet. A
// request of another kind gets an empty answer.
std::string ContentServer::Answer(const Packet &packet) const
{
	std::string answer;
	const auto list = packet.Read<ContentClientInfoList>();
	const auto ids = packet.Read<ContentClientInfoID>();
	const auto things = packet.Read<ContentClientInfoExtIDMD5>();
	for (const auto &[info, file] : this->offers) {
		const auto is_it = [&info = info](const ContentInfo &thing) {
			return thing.type == info.type && thing.unique_id == info.unique_id && thing.md5sum == info.md5sum;
		};
		// A thing matches by type, by number, or by type, unique id and digest together. It is
		// told once, even if the request names it twice.
		const bool is_asked_for = (list && list->type == info.type) ||
								  (ids && std::ranges::count(ids->ids, info.id) > 0) ||
								  (things && std::ranges::any_of(things->things, is_it));
		if (is_asked_for) answer += Write(ContentServerInfo{info});
	}

	const auto wanted = packet.Read<ContentClientContent>();
	for (const ContentID id : wanted ? wanted->ids : std::vector<ContentID>{}) {
		const auto &[info, file] = this->offers[id];
		answer += Write(ContentServerFile{info.type, info.id, info.file_size, info.name});
		// A file of 2500 bytes goes out as pieces of 1000, 1000 and 500 bytes, then the empty
		// packet below, which ends it. A file of 2000 bytes needs that packet as well, since its
		// last piece is a full one.
		for (size_t i = 0; i < file.size(); i += 1000) {
			const std::string piece = file.substr(i, 1000);
			answer += Write(ContentServerData{{piece.begin(), piece.end()}});
		}
		answer += Write(ContentServerData{});
	}
	return answer;
}

std::string ContentServer::AnswerPage(const std::string &request) const
{
	std::string page;
	if (request.starts_with("POST /pistrel ")) {
		// The stream begins at the blank line after the headers; reading numbers skips white
		// space, so the first one read is the first of the body.
		std::istringstream ids(request.substr(request.find("\r\n\r\n")));
		for (size_t id; ids >> id;) {
			page += std::to_string(id) + ',' + std::to_string(this->offers[id].info.type) + ',' +
					std::to_string(this->offers[id].file.size()) + ",http://" + _content_mirror + '/' +
					std::to_string(id) + '/' + this->offers[id].info.name + ".tar.gz\n";
		}
	} else {
		// Reads the digits after the first slash and stops at the next, so the name that follows
		// in the path plays no part.
		const size_t id = std::strtoul(&request[request.find('/') + 1], nullptr, 10);
		if (id >= this->offers.size()) return "HTTP/1.1 404 Not Found\r\n\r\n";
		page = this->offers[id].file;
	}
	return "HTTP/1.1 200 OK\r\ncontent-length: " + std::to_string(page.size()) + "\r\n\r\n" + page;
}

// `answer` takes one complete request from the visitor, fills in the reply and returns true, or
// returns false when there is none yet. It is called until it returns false, so several requests
// can be answered in one frame. One new guest at most is let in per call.
void ContentServer::Work(Door &door, const std::function<bool(Door::Visitor &, std::string &)> &answer)
{
	const int guest = accept4(door.listeners[0].socket.Get(), nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
	if (guest >= 0) {
		door.visits++;
		door.visitors.push_back(std::make_shared<Door::Visitor>(guest));
	}
	for (const auto &visitor : door.visitors) {
		for (std::string good; answer(*visitor, good); good.clear()) {
			visitor->answer += door.damage ? door.damage(good) : good;
			visitor->is_done = door.hangs_up;
		}
		// Never waits: what the socket doesn't take stays in `answer` for the next frame.
		// MSG_NOSIGNAL keeps a client that has gone from ending the whole test with SIGPIPE.
		const ssize_t sent =
			send(visitor->line.sock, visitor->answer.data(), visitor->answer.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
		if (sent > 0) visitor->answer.erase(0, sent);
	}
	std::erase_if(door.visitors, [](const auto &visitor) {
		return visitor->line.HasClientQuit() || (visitor->is_done && visitor->answer.empty());
	});
}

void ContentServer::Frame()
{
	// The client goes first, so what the doors send below reaches it in the next frame at the
	// earliest.
	_network_content_client.SendReceive();
	NetworkHTTPSocketHandler::HTTPReceive();

	this->Work(this->content, [this](Door::Visitor &visitor, std::string &answer) {
		const std::optional<Packet> packet = visitor.line.Recv_Packet();
		if (!packet.has_value()) return false;
		this->content.heard.push_back(Write(*packet));
		answer = this->Answer(*packet);
		return true;
	});
	this->Work(this->mirror, [this](Door::Visitor &visitor, std::string &answer) {
		char buffer[4096];
		ssize_t count;
		while ((count = recv(visitor.line.sock, buffer, sizeof(buffer), MSG_DONTWAIT)) > 0) {
			visitor.asked.append(buffer, count);
		}
		// Zero bytes mean that the client has closed its side; a negative count only means that
		// nothing more has come for now.
		if (count == 0) visitor.line.CloseConnection();
		// Completeness is judged by the last bytes alone, as the length in the headers isn't read.
		// Until they fit, the text waits in `asked`.
		const std::string end = visitor.asked.starts_with("POST") ? "\n\r\n" : "\r\n\r\n";
		if (!visitor.asked.ends_with(end)) return false;
		answer = this->AnswerPage(visitor.asked);
		// Taking the text out also empties `asked`, without which Work() would answer the same
		// request forever.
		this->mirror.heard.push_back(std::exchange(visitor.asked, {}));
		return true;
	});
}

bool ContentServer::RunUntil(const std::function<bool()> &is_true)
{
	// The limit is a minute of real time, not a count of frames. The condition is tested before
	// the first frame, so none runs if it is true already.
	const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
	while (!is_true()) {
		if (std::chrono::steady_clock::now() > end) return false;
		this->Frame();
	}
	return true;
}

bool ContentServer::Download()
{
	struct : ContentCallback {
		void OnDownloadEnd(bool success) override { this->result = success; }
		std::optional<bool> result;
	} end;
	if (_network_content_client.DownloadSelectedContent().files == 0) return true;
	_network_content_client.AddCallback(&end);
	EXPECT_TRUE(this->RunUntil([&end] { return end.result.has_value(); }));
	// `end` lives on the stack, so the client must forget it before this returns, also after time
	// has run out. In that case there is no result, and the download counts as failed.
	_network_content_client.RemoveCallback(&end);
	return end.result.value_or(false);
}

std::vector<std::string> ContentServer::Installed() const
{
	std::vector<std::string> names;
	for (const auto &entry : std::filesystem::recursive_directory_iterator(this->home.path)) {
		if (!entry.is_directory()) names.push_back(entry.path().string().substr(this->home.path.size()));
	}
	// A directory is walked in no particular order; sorted names can be compared with a fixed
	// list.
	std::ranges::sort(names);
	return names;
}

// The unique id holds the letters in the opposite byte order to Letters(): for "ABCD" that gives
// 0x44434241, and the id is 0x41424344. HasAddOn() searches by the unswapped number.
ContentInfo AddOnInfo(const std::string &name, std::vector<ContentID> needs)
{
	return {.type = CONTENT_NEWGRF,
		.name = name,
		.unique_id = __builtin_bswap32(Letters(name.c_str())),
		.dependencies = std::move(needs)};
}

// The entry of type '5' is the folder, which comes before the file that lies in it.
std::vector<TarMember> AddOnFiles(const std::string &name)
{
	const AddOn file = MakeAddOn("add_on \"" + name + "\" \"" + name + "\" \"For tests\"");
	return {{name + "/", "", '5'}, {name + "/" + name + ".grf", {file.bytes.begin(), file.bytes.end()}}};
}

bool HasAddOn(const char *name) { return FindGRFConfig(Letters(name)) != nullptr; }

// The request still counts as answered, so a door that hangs up closes the connection without a
// word.
std::string FallSilent(const std::string &) { return {}; }
std::string CutOff(const std::string &answer) { return answer.substr(0, answer.size() / 2); }
// Flips the lowest bit of one byte and keeps the length: in an answer of 100 bytes, that of byte
// 88. Answers of 12 bytes or fewer pass unchanged.
std::string Falsify(const std::string &answer)
{
	constexpr size_t FROM_END = 12; // the file's own sum is at its end
	std::string falsified = answer;
	if (answer.size() > FROM_END) falsified[answer.size() - FROM_END] ^= 1;
	return falsified;
}
