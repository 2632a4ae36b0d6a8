/** Requests under way, and what is understood of the answers. */
#include "network/core/http.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <utility>

#include "base/log.h"
#include "base/string_func.h"
#include "base/version.h"
#include "network/connection_string.h"

// Carries downloads through connecting, sending and receiving without waiting for any of it.
// HTTPReceive calls Work, which takes the connecter's socket once there is one, sends until
// `to_send` is empty, and then receives. What arrives gathers in `header` up to the blank line,
// and after that counts `page_left` down to 0. A redirect goes back to GoTo, which starts over
// with a new connecter. The list holds weak pointers, so a request lives only as long as somebody
// else keeps it.
std::chrono::milliseconds NetworkHTTPSocketHandler::patience = std::chrono::minutes(1);

static std::vector<std::weak_ptr<NetworkHTTPSocketHandler>> _http_connections;

/** The longest header, and as much as is received at once. */
static constexpr size_t BUFFER_SIZE = 4096;

std::shared_ptr<NetworkHTTPSocketHandler> NetworkHTTPSocketHandler::Connect(
	const std::string &uri, HTTPCallback *callback, const std::string &data)
{
	std::shared_ptr<NetworkHTTPSocketHandler> request(new NetworkHTTPSocketHandler(callback, data));
	if (!request->GoTo(uri)) return nullptr;
	_http_connections.push_back(request);
	return request;
}

void NetworkHTTPSocketHandler::HTTPReceive()
{
	std::erase_if(_http_connections, [](const auto &request) { return request.expired(); });
	for (const auto &held : std::vector(_http_connections)) { // who is called may make others
		const std::shared_ptr<NetworkHTTPSocketHandler> request = held.lock();
		if (request == nullptr) continue;
		// `request` itself counts as one, so a count above 1 means that somebody else still holds
		// it.
		const auto is_wanted = [&request] { return request.use_count() > 1; };

		const Progress progress = request->Work();
		// Taken out before the callback, so that no byte is handed over twice. Bytes that came
		// just before a failure are still delivered.
		const std::vector<uint8_t> page = std::exchange(request->page, {});
		if (!page.empty()) request->callback->OnReceiveData(page);
		// Asked only after OnReceiveData, since the callback may have dropped the request; then it
		// hears of no end.
		if (progress == GOES_ON || !is_wanted()) continue;
		// Off the list before the end is told, so the next frame can't work on it and tell a
		// second one.
		std::erase_if(_http_connections, [&request](const auto &other) { return other.lock() == request; });
		if (progress == IS_DONE) {
			request->callback->OnReceiveData({});
		} else {
			request->callback->OnFailure();
		}
	}
}

/* The request. */

/** An address is like http://host:port/path. */
bool NetworkHTTPSocketHandler::GoTo(const std::string &uri)
{
	constexpr uint16_t HTTP_PORT = 80;
	const auto is_blank = [](char c) { return static_cast<uint8_t>(c) <= ' ' || c == '\x7F'; };
	const size_t scheme = uri.find("://");
	const size_t begin = scheme + 3;
	const size_t end = scheme == std::string::npos ? scheme : uri.find('/', begin);
	// A space would end the path early in the request line, and a line break would begin a new
	// field.
	if (end == std::string::npos || std::ranges::any_of(uri, is_blank)) {
		DEBUG(net, 0, "[tcp/http] invalid location");
		return false;
	}
	const ConnectionString parts = ParseConnectionString(uri.substr(begin, end - begin));
	const std::optional<uint16_t> port = parts.port.has_value() ? ParsePort(*parts.port) : HTTP_PORT;
	if (parts.host.empty() || parts.company.has_value() || !port.has_value()) {
		DEBUG(net, 0, "[tcp/http] invalid hostname");
		return false;
	}

	const std::string path = uri.substr(end);
	DEBUG(net, 7, "[tcp/http] requesting %s%s", parts.host.c_str(), path.c_str());
	this->to_send = (this->data.empty() ? "GET " : "POST ") + path + " HTTP/1.0\r\nHost: " + parts.host +
					"\r\nUser-Agent: Quarvex/" + _quarvex_revision + "\r\n";
	if (!this->data.empty()) {
		this->to_send +=
			"Content-Type: text/plain\r\nContent-Length: " + std::to_string(this->data.size()) + "\r\n\r\n";
		this->to_send += this->data; // its length doesn't count the line break
	}
	this->to_send += "\r\n";
	// Work waits for the connecter only while this is closed; after a redirect the old server's
	// socket would otherwise be used again.
	this->socket = Socket();
	this->connecter.emplace(NetworkAddress(parts.host, *port));
	// From here the patience covers connecting and sending as well, since only received bytes
	// renew it.
	this->last_sign = std::chrono::steady_clock::now();
	return true;
}

NetworkHTTPSocketHandler::Progress NetworkHTTPSocketHandler::Work()
{
	if (!this->socket.IsOpen() && this->connecter->IsFinished()) {
		this->socket = this->connecter->TakeSocket();
		if (!this->socket.IsOpen()) return HAS_FAILED;
	}
	Progress progress = GOES_ON;
	if (this->socket.IsOpen()) progress = this->to_send.empty() ? this->Receive() : this->Send();
	// Silence matters only to a request that goes on: one that has just completed stays complete.
	const bool is_silent = std::chrono::steady_clock::now() - this->last_sign > patience;
	return progress == GOES_ON && is_silent ? HAS_FAILED : progress;
}

/** How many bytes went through a socket; 0 when it isn't ready, nothing when it has failed. */
static std::optional<size_t> CountBytes(ssize_t result)
{
	if (result >= 0) return static_cast<size_t>(result);
	// Nothing is lost in these cases, so the same call is simply made again in a later frame.
	if (errno == EAGAIN || errno == EWOULDBLOCK || errno == EINTR) return 0;
	if (errno != ECONNRESET) DEBUG(net, 0, "[tcp/http] connection failed with error %d", errno);
	return std::nullopt;
}

NetworkHTTPSocketHandler::Progress NetworkHTTPSocketHandler::Send()
{
	// Without MSG_NOSIGNAL, writing to a connection that the other side has closed would raise
	// SIGPIPE, which by default ends the process.
	const std::optional<size_t> sent =
		CountBytes(send(this->socket.Get(), this->to_send.data(), this->to_send.size(), MSG_NOSIGNAL));
	if (!sent.has_value()) return HAS_FAILED;
	// The socket may take only a part; the rest stays for the next frame, and an empty string
	// makes Work turn to receiving.
	this->to_send.erase(0, *sent);
	return GOES_ON;
}

/* The answer. */

NetworkHTTPSocketHandler::Progress NetworkHTTPSocketHandler::Receive()
{
	constexpr int PIECES_PER_FRAME = 64; // a fast server doesn't stop the game
	std::array<uint8_t, BUFFER_SIZE> buffer;
	for (int i = 0; i < PIECES_PER_FRAME; i++) {
		// The header so far and the new piece together never exceed the buffer: with 4000 bytes of
		// header, at most 96 are asked for. ReadHeader fails at 4096, so the room never becomes 0,
		// which would look like a closed connection.
		const ssize_t result = recv(this->socket.Get(), buffer.data(), buffer.size() - this->header.size(), 0);
		const std::optional<size_t> count = CountBytes(result);
		// A result of 0 means that the server has closed the connection. As a complete page
		// returns IS_DONE earlier, something is still missing here.
		if (result == 0 || !count.has_value()) return HAS_FAILED;
		if (*count == 0) return GOES_ON;

		this->last_sign = std::chrono::steady_clock::now();
		const std::span<const uint8_t> bytes(buffer.data(), *count);
		if (this->page_left == 0) this->header.append(bytes.begin(), bytes.end());
		const Progress progress = this->page_left == 0 ? this->ReadHeader() : this->AddToPage(bytes);
		// A redirect returns GOES_ON too, but with the socket closed; there is nothing to receive
		// until the new connection is made.
		if (progress != GOES_ON || !this->socket.IsOpen()) return progress;
	}
	return GOES_ON;
}

NetworkHTTPSocketHandler::Progress NetworkHTTPSocketHandler::AddToPage(std::span<const uint8_t> bytes)
{
	// What goes beyond the announced length is dropped: with 10 bytes left and 12 received, 10 are
	// kept and the page is done.
	bytes = bytes.first(std::min<size_t>(bytes.size(), this->page_left));
	this->page.insert(this->page.end(), bytes.begin(), bytes.end());
	this->page_left -= static_cast<uint32_t>(bytes.size());
	return this->page_left == 0 ? IS_DONE : GOES_ON;
}

/** What a server says of its page; empty without such a field. */
static std::string_view FindField(std::string_view header, std::string_view name)
{
	// Each round first drops a line, so the status line is never taken for a field.
	for (size_t line; (line = header.find("\r\n")) != std::string_view::npos;) {
		header.remove_prefix(line + 2);
		if (!StrEqualsIgnoreCase(header.substr(0, name.size()), name)) continue;
		std::string_view value = header.substr(name.size(), header.find("\r\n") - name.size());
		// A value of blanks alone finds npos; the bound turns that into an empty value instead of
		// an exception.
		value.remove_prefix(std::min(value.find_first_not_of(' '), value.size()));
		return value.substr(0, value.find_last_not_of(' ') + 1);
	}
	return {};
}

NetworkHTTPSocketHandler::Progress NetworkHTTPSocketHandler::ReadHeader()
{
	constexpr std::string_view END = "\r\n\r\n";
	// Searched from the start each time, because the blank line may be split between two pieces.
	const size_t end = this->header.find(END);
	if (end == std::string::npos) {
		if (this->header.size() < BUFFER_SIZE) return GOES_ON;
		DEBUG(net, 0, "[tcp/http] header too big");
		return HAS_FAILED;
	}
	// Emptied here, so that the page gets the whole buffer in Receive and a redirect's answer
	// begins with a fresh header.
	const std::string received = std::exchange(this->header, {});
	// The last field keeps its line break, by which FindField finds the end of its value.
	const std::string_view header = std::string_view(received).substr(0, end + 2);
	if (!header.starts_with("HTTP/1.0 ") && !header.starts_with("HTTP/1.1 ")) {
		DEBUG(net, 0, "[tcp/http] received invalid HTTP reply");
		return HAS_FAILED;
	}

	// Both accepted beginnings are 9 characters long. "HTTP/1.1 404 Not Found" gives the status
	// "404 Not Found" and the code "404".
	const std::string status(header.substr(9, header.find("\r\n") - 9));
	const std::string code = status.substr(0, 3);
	if (code == "301" || code == "302" || code == "303" || code == "307") return this->FollowRedirect(header);
	if (code != "200") {
		DEBUG(net, 0, "[tcp/http] unhandled status reply %s", str_validate(status).c_str());
		return HAS_FAILED;
	}
	const std::string_view length = FindField(header, "Content-Length:");
	// A length that is missing or doesn't parse counts as 0 and fails below, since 0 in
	// `page_left` means that the header is still coming.
	this->page_left = ParseDecimal(length).value_or(0);
	if (this->page_left == 0) {
		DEBUG(net, 0, "[tcp/http] %s",
			length.empty() ? "missing 'content-length' header" : "refusing to download 0 bytes");
		return HAS_FAILED;
	}
	DEBUG(net, 7, "[tcp/http] downloading %u bytes", this->page_left);
	// The piece that completed the header may already hold the beginning of the page, or all of
	// it.
	const std::string_view page = std::string_view(received).substr(end + END.size());
	return this->AddToPage({reinterpret_cast<const uint8_t *>(page.data()), page.size()});
}

NetworkHTTPSocketHandler::Progress NetworkHTTPSocketHandler::FollowRedirect(std::string_view header)
{
	constexpr int MAX_REDIRECTS = 5;
	const std::string location(FindField(header, "Location:"));
	// Compared before it is raised: five redirects are followed, and the sixth fails.
	if (this->redirects++ == MAX_REDIRECTS) {
		DEBUG(net, 0, "[tcp/http] too many redirects, looping redirects?");
	} else if (location.empty()) {
		DEBUG(net, 0, "[tcp/http] missing 'location' header for redirect");
	} else {
		DEBUG(net, 6, "[tcp/http] redirecting to %s", str_validate(location).c_str());
		if (this->GoTo(location)) return GOES_ON;
	}
	return HAS_FAILED;
}
