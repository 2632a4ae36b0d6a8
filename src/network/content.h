/**
 * Downloads: add-ons, scripts, scenarios, pictures, sounds and music from the content server.
 *
 * Ask for a list, choose from the records that come, and download what is chosen; whoever wants to know how it goes
 * adds a callback. Nothing here waits. Files come from the mirror, and those that it doesn't bring from the content
 * server.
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

#include <cstdint>
#include <vector>

#include "network/content_records.h"

/** Somebody who wants to know how it goes. He may remove himself and others while he is called. */
class ContentCallback {
public:
	virtual ~ContentCallback() = default;

	/** The content server was reached, or not. This comes in a later frame, also when there is none. */
	virtual void OnConnect(bool) {}
	virtual void OnDisconnect() {}
	/** A record has come or changed. */
	virtual void OnReceiveContentInfo(const ContentInfo &) {}
	/** So many more bytes of it are here. What comes a second time, after a failure, isn't told again. */
	virtual void OnDownloadProgress(const ContentInfo &, uint32_t) {}
	/** It is installed. */
	virtual void OnDownloadComplete(ContentID) {}
};

/** What a download will bring. */
struct ContentDownload {
	uint32_t files = 0;
	uint64_t bytes = 0;
};

class ClientNetworkContentSocketHandler : public ContentRecords {
public:
	void AddCallback(ContentCallback *callback);
	void RemoveCallback(ContentCallback *callback);

	/** Forgets all records, before another list is asked for. */
	void Clear();
	/** Asks what there is of a type, or of all. */
	void RequestContentList(ContentType type);
	/** Asks for these things, which are listed at once; they are known by type, `unique_id` and `md5sum`. */
	void RequestContentList(std::vector<ContentInfo> wanted);

	/** Begins to download all that is chosen and not installed. */
	ContentDownload DownloadSelectedContent();
	/** Ends the download and the connection. What is incomplete goes. */
	void Close();

	/** Once per frame. */
	void SendReceive();
};

extern ClientNetworkContentSocketHandler _network_content_client;
