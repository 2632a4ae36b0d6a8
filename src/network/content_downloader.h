/**
 * A download of some files.
 *
 * The mirror tells where they are, and they are fetched one after the other. What it doesn't bring comes from the
 * content server, through the connection of whoever owns this. Invariant: each failure leads on to the content server,
 * and each failure there to the end.
 */
#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "base/strings_type.h"
#include "network/content_type.h"
#include "network/core/http.h"

class ContentCallback;
class ContentFile;
class Packet;

class ContentDownloader : HTTPCallback {
public:
	ContentDownloader(std::vector<ContentInfo> files, ContentCallback &owner);
	~ContentDownloader() override;

	bool IsFinished() const { return this->is_finished; }
	/** Everything is installed. */
	bool IsComplete() const { return this->wanted.empty() && !this->has_failed; }

	/** What the content server must be asked for now. */
	bool HasRequests() const { return !this->requests.empty(); }
	std::vector<ContentID> TakeRequests();
	/** What it sends; false when nobody has asked for this, or can take more. */
	bool Receive(const Packet &packet);
	/** It has gone without an answer, or can't be reached. */
	void OnServerLost();

	/** Finds out anew what is installed, as far as something has come. */
	void RenewInstalled() const;

private:
	struct WantedFile {
		ContentInfo info;
		uint64_t told = 0; ///< bytes that the owner has heard of
	};
	struct MirrorFile {
		ContentID id;
		std::string uri;
		std::string name;
	};

	void OnFailure() override { this->DownloadSelectedContentFallback(); }
	void OnReceiveData(std::span<const uint8_t> data) override;
	/** Asks the mirror for its list. */
	void DownloadSelectedContentHTTP();
	bool ReadMirrorList();
	void FetchNextFromMirror();
	/** Leaves all that isn't here to the content server. */
	void DownloadSelectedContentFallback();

	/** False when it isn't wanted. */
	bool BeforeDownload(ContentID id, const std::string &name);
	void AppendToFile(std::span<const uint8_t> bytes);
	/** Installs it; else returns the reason. */
	StringID AfterDownload();
	/** The player hears that something is missing. */
	void Tell(StringID reason);
	/** This is the end, too. */
	void Fail(StringID reason);

	ContentCallback &owner;
	std::vector<WantedFile> wanted; ///< and not here yet
	std::shared_ptr<NetworkHTTPSocketHandler> http;
	std::string mirror_list;
	std::vector<MirrorFile> mirror_files; ///< the next one is the last
	std::unique_ptr<ContentFile> file;    ///< that is coming now
	std::vector<ContentID> requests;
	std::vector<ContentType> received; ///< types, each once
	bool is_from_server = false;
	bool has_failed = false;
	bool is_finished = false;
};
