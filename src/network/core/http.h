/**
 * Fetching files from web servers: a connection for each request, and as much of HTTP/1.0 as that takes.
 *
 *     class Page : public HTTPCallback { ... };
 *     this->request = NetworkHTTPSocketHandler::Connect("http://example.org/page", &page);
 *     if (this->request == nullptr) ... // that is no address
 *
 * Nothing here waits. Invariant: as long as somebody holds a request, its callback hears of exactly one end: that all
 * has come, or that it failed.
 */
#pragma once

#include <chrono>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "network/core/connecter.h"

/** Somebody who receives a download. He may drop the request, and make others, while he is called. */
class HTTPCallback {
public:
	virtual ~HTTPCallback() = default;

	virtual void OnFailure() = 0;
	/** The next bytes; none when it is complete. */
	virtual void OnReceiveData(std::span<const uint8_t> data) = 0;
};

class NetworkHTTPSocketHandler {
public:
	/** Asks for a page, or sends a text to it. Null when the address makes no sense. */
	static std::shared_ptr<NetworkHTTPSocketHandler> Connect(
		const std::string &uri, HTTPCallback *callback, const std::string &data = {});
	/** Once per frame. */
	static void HTTPReceive();

	/** So long may a server be silent before it has failed. */
	static std::chrono::milliseconds patience;

private:
	enum Progress : uint8_t {
		GOES_ON,
		IS_DONE,
		HAS_FAILED,
	};

	NetworkHTTPSocketHandler(HTTPCallback *callback, const std::string &data) : callback(callback), data(data) {}
	/** False when it makes no sense. */
	bool GoTo(const std::string &uri);
	/** Does what can be done without waiting; what has come is in `page`. */
	Progress Work();
	Progress Send();
	Progress Receive();
	/** Looks whether the header is complete. */
	Progress ReadHeader();
	Progress FollowRedirect(std::string_view header);
	Progress AddToPage(std::span<const uint8_t> bytes);

	HTTPCallback *const callback;
	const std::string data;
	int redirects = 0; ///< that have led here
	std::optional<TCPConnecter> connecter;
	Socket socket;
	std::string to_send;
	std::string header;
	uint32_t page_left = 0;    ///< bytes that are still to come; 0 while the header comes
	std::vector<uint8_t> page; ///< that the callback hasn't got yet
	std::chrono::steady_clock::time_point last_sign;
};
