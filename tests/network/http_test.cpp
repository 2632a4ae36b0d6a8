/** What is fetched from web servers, whatever they answer. */
#include "network/core/http.h"

#include <gtest/gtest.h>

#include "support/content_server.h"

namespace {

/** Keeps a page, and what became of it. */
class Page : public HTTPCallback {
public:
	bool Get(ContentServer &server, const std::string &uri, const std::string &data = {})
	{
		// Gives false at once when Connect refuses the address. Otherwise true only means that the
		// request has ended, well or not; the member end tells which.
		this->request = NetworkHTTPSocketHandler::Connect(uri, this, data);
		return this->request != nullptr && server.RunUntil([this] { return !this->end.empty(); });
	}

	// Added and not set, so that a request which ends twice would show as "completefailed".
	void OnFailure() override { this->end += "failed"; }
	void OnReceiveData(std::span<const uint8_t> data) override
	{
		// An empty piece marks the end of the page.
		if (data.empty()) this->end += "complete";
		this->text.append(data.begin(), data.end());
	}

	std::string text;
	std::string end;
	std::shared_ptr<NetworkHTTPSocketHandler> request;
};

// Promises 10 bytes and writes content-length in small letters, which has to be understood too.
// Its first 8 characters are the version, which one case replaces.
constexpr char GOOD[] = "HTTP/1.0 200 OK\r\nServer: x\r\ncontent-length: 10\r\n\r\n";

} // namespace

TEST(WebPages, AreFetchedOrFail)
{
	ContentServer server;
	const ContentID id = server.Offer({.type = CONTENT_NEWGRF, .name = "x"}, {{"x.grf", "x"}});
	const std::string host = "http://127.0.0.1:" + std::to_string(server.mirror.port);
	const std::string uri = host + "/" + std::to_string(id);

	const struct {
		std::string answer;
		std::string text;
		std::string end;
		// Where this is false the door stays open, so the client has to see the end by itself,
		// from the length or from an answer that is of no use.
		bool hangs_up = true;
	} cases[] = {
		{GOOD + std::string("0123456789"), "0123456789", "complete"},
		{GOOD + std::string("0123456789 and more"), "0123456789", "complete", false},
		{"HTTP/1.1" + std::string(GOOD + 8) + "0123456789", "0123456789", "complete", false},
		{GOOD + std::string("012345"), "012345", "failed"},
		{GOOD, "", "failed"},
		{"", "", "failed"},
		{"HTTP/2.0 200 OK\r\ncontent-length: 1\r\n\r\n1", "", "failed", false},
		{"HTTP/1.0 200 OK\r\n\r\n0123456789", "", "failed", false},
		{"HTTP/1.0 200 OK\r\nContent-Length: 0\r\n\r\n", "", "failed", false},
		{"HTTP/1.0 200 OK\r\nContent-Length: -1\r\n\r\n1", "", "failed", false},
		{"HTTP/1.0 404 Not Found\r\ncontent-length: 1\r\n\r\n1", "", "failed", false},
		{"HTTP/1.0 200 OK\r\nX: " + std::string(5000, 'x'), "", "failed", false},
		{"HTTP/1.0 302 Found\r\n\r\n", "", "failed", false},
		{"HTTP/1.0 302 Found\r\nLocation: " + uri + "\r\n\r\n", "", "failed", false},
		{"HTTP/1.0 302 Found\r\nLocation: " + uri + " HTTP/1.0\r\n\r\n", "", "failed", false},
	};
	for (const auto &c : cases) {
		// The same answer goes to every request, so a Location with the page's own address leads
		// round in a circle and must end as a failure.
		server.mirror.damage = [&c](const std::string &) { return c.answer; };
		server.mirror.hangs_up = c.hangs_up;
		Page page;
		EXPECT_TRUE(page.Get(server, uri)) << c.answer;
		EXPECT_EQ(page.text, c.text) << c.answer;
		EXPECT_EQ(page.end, c.end) << c.answer;
	}
}

TEST(WebPages, MayLieElsewhere)
{
	ContentServer server;
	const ContentID id = server.Offer({.type = CONTENT_NEWGRF, .name = "x"}, {{"x.grf", "x"}});
	const std::string uri = "http://localhost:" + std::to_string(server.mirror.port) + "/" + std::to_string(id);
	// Requests 1 to 5 are sent on and the sixth gets the true answer, so 6 are heard.
	int redirects = 5;
	server.mirror.damage = [&](const std::string &answer) {
		return redirects-- > 0 ? "HTTP/1.0 307 Elsewhere\r\nLocation: " + uri + "\r\n\r\n" : answer;
	};
	Page page;
	// The data make it a POST, and "12\n" gives the length 3. Both must survive all five
	// redirects, as the last request shows.
	EXPECT_TRUE(page.Get(server, uri, "12\n"));
	EXPECT_EQ(page.text, server.FileOf(id));
	ASSERT_EQ(server.mirror.heard.size(), 6u);
	EXPECT_TRUE(server.mirror.heard.back().starts_with("POST /0 HTTP/1.0\r\nHost: localhost\r\nUser-Agent: Quarvex/"));
	EXPECT_TRUE(server.mirror.heard.back().ends_with("\r\nContent-Length: 3\r\n\r\n12\n\r\n"));

	// Connect gives no request for these: they lack the scheme, the path, the host or a proper
	// port, or have a blank or a line break within.
	for (const char *nonsense : {"localhost/x", "http://localhost", "http://localhost#1/x", "http://localhost:x/x",
			 "http:///x", "http://localhost/x y", "http://localhost/x\r\nHost: y"}) {
		EXPECT_EQ(NetworkHTTPSocketHandler::Connect(nonsense, &page), nullptr) << nonsense;
	}
}
