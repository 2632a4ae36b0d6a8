/**
 * Downloads: add-ons, scripts, scenarios, pictures, sounds and music from the content server.
 *
 * Ask for a list, choose from the records that come, and download what is chosen; whoever wants to know how it goes
 * adds a callback. Nothing here waits.
 *
 *     _network_content_client.AddCallback(this);
 *     _network_content_client.RequestContentList(CONTENT_NEWGRF);
 *     ...
 *     _network_content_client.Select(id);
 *     const ContentDownload download = _network_content_client.DownloadSelectedContent();
 *
 * Invariant: only whole files that are what their records say reach the place where the game finds them. When a
 * download ends, in whatever way, the lists of installed things are made anew, and the windows that show them are told.
 */
#pragma once

#include <chrono>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "network/content_records.h"
#include "network/core/connecter.h"
#include "network/core/tcp_socket.h"

class ContentDownloader;

/** Somebody who wants to know how it goes. He may remove himself and others while he is called. */
class ContentCallback {
public:
	virtual ~ContentCallback() = default;

	/** The content server was reached, or not. This comes in a later frame, also when there is none. */
	virtual void OnConnect(bool) {}
	/** With `in_vain` the server has gone, and has said nothing since it was asked. */
	virtual void OnDisconnect(bool) {}
	/** A record has come or changed. */
	virtual void OnReceiveContentInfo(const ContentInfo &) {}
	/** So many more bytes of it are here. What comes a second time, after a failure, isn't told again. */
	virtual void OnDownloadProgress(const ContentInfo &, uint32_t) {}
	/** It is installed. */
	virtual void OnDownloadComplete(ContentID) {}
	/** No more will come. Without success something is missing, and the player knows why. `Close` doesn't lead here. */
	virtual void OnDownloadEnd(bool) {}
};

/** What a download will bring. */
struct ContentDownload {
	uint32_t files = 0;
	uint64_t bytes = 0;
};

/** Requests are only noted; they are carried out once per frame. So callbacks may make them, too. */
class ClientNetworkContentSocketHandler : public ContentRecords, public ContentCallback {
public:
	ClientNetworkContentSocketHandler();
	~ClientNetworkContentSocketHandler() override;

	void AddCallback(ContentCallback *callback);
	void RemoveCallback(ContentCallback *callback);

	/** Forgets all records, before another list is asked for. A download goes on. */
	void Clear();
	/** Asks what there is of a type, or of all. */
	void RequestContentList(ContentType type);
	/** Asks for these things, which are listed at once: for these very versions, or for any unless `exact`. */
	void RequestContentList(const std::vector<ContentInfo> &wanted, bool exact = true);

	/** Downloads all that is chosen and not installed, in place of a download that isn't over. */
	ContentDownload DownloadSelectedContent();
	/** Ends the download and the connection. What is incomplete goes. */
	void Close();

	/** Once per frame. */
	void SendReceive();

private:
	/* All callbacks hear what this one hears. */
	void OnConnect(bool success) override { this->TellAll(&ContentCallback::OnConnect, success); }
	void OnDisconnect(bool in_vain) override { this->TellAll(&ContentCallback::OnDisconnect, in_vain); }
	void OnReceiveContentInfo(const ContentInfo &ci) override;
	void OnDownloadProgress(const ContentInfo &ci, uint32_t bytes) override;
	void OnDownloadComplete(ContentID id) override;
	void OnDownloadEnd(bool success) override { this->TellAll(&ContentCallback::OnDownloadEnd, success); }
	template <class... Parameters, class... Arguments>
	void TellAll(void (ContentCallback::*event)(Parameters...), const Arguments &...arguments);

	/** Begins to connect, or goes on with it. */
	void Connect();
	void Disconnect(bool in_vain = false);
	void SendRequests();
	void Recv_Packets();
	/** False when it makes no sense, or nobody has asked for it. */
	bool HandlePacket(const Packet &packet);
	void EndDownload();

	std::vector<ContentCallback *> callbacks;
	uint16_t listed_types = 0; ///< bits of those whose lists were asked for
	std::vector<Packet> requests;
	std::optional<TCPConnecter> connecter; ///< while the connection is made
	std::optional<NetworkTCPSocketHandler> server;
	std::chrono::steady_clock::time_point last_sign;
	bool is_answered = true; ///< since it was asked last, the server has said something

	std::vector<ContentInfo> to_download;
	std::unique_ptr<ContentDownloader> download;
	bool is_closing = false;
};

extern ClientNetworkContentSocketHandler _network_content_client;
