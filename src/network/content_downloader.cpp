/** From the mirror's list to the last file of the content server. */
#include "network/content_downloader.h"

#include <algorithm>
#include <charconv>
#include <optional>
#include <string_view>
#include <utility>

#include "catalogue/texts/content.h"
#include "network/content.h"
#include "network/content_file.h"
#include "network/content_kinds.h"
#include "network/content_packets.h"
#include "settings/client_settings.h"
#include "settings/misc_settings.h"
#include "window/error.h"

// Fetches the wanted files one at a time, first from the mirror over HTTP, then the rest through
// the owner's connection to the content server. In the first phase OnReceiveData collects the
// mirror's list and then the files it names; in the second Receive takes the packets.
// DownloadSelectedContentFallback leads from one to the other and asks for whatever is still in
// `wanted`. Both phases share BeforeDownload, AppendToFile and AfterDownload, with one `file` open
// at most. An installed file leaves `wanted`, and once the second phase finds that empty, the
// download is finished.
ContentDownloader::ContentDownloader(std::vector<ContentInfo> files, ContentCallback &owner) : owner(owner)
{
	ContentFile::RemoveLeftovers();

	for (ContentInfo &info : files) this->wanted.push_back({std::move(info)});
	if (_settings_client.network.no_http_content_downloads || _content_mirror.empty()) {
		this->DownloadSelectedContentFallback();
	} else {
		this->DownloadSelectedContentHTTP();
	}
}

ContentDownloader::~ContentDownloader() = default;

void ContentDownloader::RenewInstalled() const
{
	std::vector<void (*)()> done; // some types share their list
	for (const ContentType type : this->received) {
		const auto renew = GetContentKind(type).renew;
		if (std::ranges::find(done, renew) != done.end()) continue;
		done.push_back(renew);
		renew();
	}
}

void ContentDownloader::Tell(StringID reason)
{
	this->has_failed = true;
	ShowErrorMessage(TXT_CONTENT_ERROR_DOWNLOAD, reason, 0, 0);
}

void ContentDownloader::Fail(StringID reason)
{
	this->file.reset();
	// Waiting requests would make the owner connect for a download that is over.
	this->requests.clear();
	this->is_finished = true;
	this->Tell(reason);
}

/* One file. */

bool ContentDownloader::BeforeDownload(ContentID id, const std::string &name)
{
	const auto it = std::ranges::find(this->wanted, id, [](const WantedFile &wanted) { return wanted.info.id; });
	// A file that is already installed has left `wanted`, so it is turned down like one that was
	// never chosen.
	if (it == this->wanted.end()) return false;
	this->file = std::make_unique<ContentFile>(it->info, name);
	return true;
}

void ContentDownloader::AppendToFile(std::span<const uint8_t> bytes)
{
	this->file->Append(bytes);
	const ContentInfo &info = this->file->Info();
	// The search finds it: BeforeDownload has seen it in `wanted`, and it isn't erased before
	// `file` is given up.
	const auto it = std::ranges::find(this->wanted, info.id, [](const WantedFile &wanted) { return wanted.info.id; });
	// `told` outlives a failed attempt. If the mirror broke off after 3000 of 4096 bytes, the
	// content server starts again from 0; nothing is told up to 3000, and at 3500 only 500 more.
	// The limit keeps the sum from passing the size in the record.
	const uint64_t here = std::min<uint64_t>(this->file->Received(), info.file_size);
	if (here <= it->told) return;
	const uint64_t more = here - std::exchange(it->told, here);
	this->owner.OnDownloadProgress(info, static_cast<uint32_t>(more));
}

StringID ContentDownloader::AfterDownload()
{
	// Taken out of the member, so that the next file can begin, but kept alive to the end of this
	// method, because `info` below refers into it. On a fault it is discarded here and stays in
	// `wanted`.
	const std::unique_ptr<ContentFile> finished = std::move(this->file);
	finished->Install();
	if (finished->Fault() != 0) return finished->Fault();

	const ContentInfo &info = finished->Info();
	std::erase_if(this->wanted, [&info](const WantedFile &wanted) { return wanted.info.id == info.id; });
	if (std::ranges::find(this->received, info.type) == this->received.end()) this->received.push_back(info.type);
	this->owner.OnDownloadComplete(info.id);
	return 0;
}

/* From the mirror. */

void ContentDownloader::DownloadSelectedContentHTTP()
{
	std::string ids;
	for (const WantedFile &wanted : this->wanted) {
		ids += std::to_string(static_cast<int32_t>(wanted.info.id)) + '\n'; // it reads and writes them with a sign
	}
	this->http = NetworkHTTPSocketHandler::Connect("http://" + _content_mirror + "/pistrel", this, ids);
	if (this->http == nullptr) this->DownloadSelectedContentFallback();
}

void ContentDownloader::OnReceiveData(std::span<const uint8_t> data)
{
	constexpr size_t MAX_LIST_SIZE = 4 << 20;
	// Empty data marks the end of a reply. Whether the reply is the list or a file shows in
	// `file`, which is null until the list has been read.
	if (this->file != nullptr) {
		if (!data.empty()) this->AppendToFile(data);
		// A fault cuts the file short without waiting for its end; AfterDownload then installs
		// nothing.
		if (!data.empty() && this->file->Fault() == 0) return;
		this->AfterDownload(); // what is no good may still come from the content server
		// The list may grow to about 4 MiB; a longer one is given up for the content server.
		this->FetchNextFromMirror();
	} else if (!data.empty() && this->mirror_list.size() < MAX_LIST_SIZE) {
		this->mirror_list.append(data.begin(), data.end());
	} else if (data.empty() && this->ReadMirrorList()) {
		this->FetchNextFromMirror();
	} else {
		this->DownloadSelectedContentFallback();
	}
}

/** Takes the next part of a text, which ends with a character; nothing when there is none. */
static std::optional<std::string_view> TakePart(std::string_view &text, char end)
{
	const size_t length = text.find(end);
	if (length == std::string_view::npos) return std::nullopt;
	const std::string_view part = text.substr(0, length);
	text.remove_prefix(length + 1);
	return part;
}

/** Lines like "12,2,4096,http://example.org/fast-trains-1.0.tar.gz": number, type, size and place of a file. */
bool ContentDownloader::ReadMirrorList()
{
	constexpr std::string_view ONLY_CONTENT_SERVER = "qvxd";
	for (std::string_view list = this->mirror_list; !list.empty();) {
		std::optional<std::string_view> line = TakePart(list, '\n');
		// A last line without its end means that the list was cut off, so none of it is used.
		if (!line.has_value()) return false;
		const std::optional<std::string_view> number = TakePart(*line, ',');
		// Type and size are skipped, since the records in `wanted` have them. What remains of the
		// line is the place.
		if (!number.has_value() || !TakePart(*line, ',') || !TakePart(*line, ',')) return false;
		int64_t id = 0;
		const auto [end, fault] = std::from_chars(number->data(), number->data() + number->size(), id);
		if (fault != std::errc() || end != number->data() + number->size()) return false;
		// These files get no entry here, stay in `wanted`, and are asked for in the fallback.
		if (line->starts_with(ONLY_CONTENT_SERVER)) continue;
		if (this->mirror_files.size() == this->wanted.size()) return false; // it repeats itself

		/* Two extensions: .tar.gz */
		std::string name(FileNameOf(*line));
		// "fast-trains-1.0.tar.gz" becomes "fast-trains-1.0". A name with fewer than two dots
		// spoils the whole list.
		for (int i = 0; i < 2; i++) {
			const size_t dot = name.rfind('.');
			if (dot == std::string::npos) return false;
			name.resize(dot);
		}
		this->mirror_files.push_back({static_cast<ContentID>(id), std::string(*line), name});
	}
	// FetchNextFromMirror takes from the back, so this keeps the mirror's order.
	std::ranges::reverse(this->mirror_files);
	return true;
}

void ContentDownloader::FetchNextFromMirror()
{
	// This is also the way to a good end: when the mirror has brought everything, the fallback
	// finds nothing wanted and finishes.
	if (this->mirror_files.empty()) return this->DownloadSelectedContentFallback();
	const MirrorFile next = std::move(this->mirror_files.back());
	this->mirror_files.pop_back();
	// A file that can't even be begun ends the mirror phase for all that are left, whereas one
	// with a fault costs only itself.
	this->http = this->BeforeDownload(next.id, next.name) ? NetworkHTTPSocketHandler::Connect(next.uri, this) : nullptr;
	if (this->http == nullptr) this->DownloadSelectedContentFallback();
}

/* From the content server. */

void ContentDownloader::DownloadSelectedContentFallback()
{
	this->http.reset();
	// What has come of this file is thrown away; the content server sends it from the beginning.
	this->file.reset();
	this->is_from_server = true;
	this->is_finished = this->wanted.empty();
	for (const WantedFile &wanted : this->wanted) this->requests.push_back(wanted.info.id);
}

std::vector<ContentID> ContentDownloader::TakeRequests() { return std::exchange(this->requests, {}); }

bool ContentDownloader::Receive(const Packet &packet)
{
	if (this->is_finished || !this->is_from_server) return false;
	// The first packet of a file names it, the following ones bring its bytes, and one without
	// bytes ends it. False makes the owner disconnect.
	if (this->file == nullptr) {
		const std::optional<ContentServerFile> next = packet.Read<ContentServerFile>();
		return next.has_value() && this->BeforeDownload(next->id, next->file_name);
	}

	const std::vector<uint8_t> bytes = packet.Read<ContentServerData>()->bytes;
	if (!bytes.empty()) {
		this->AppendToFile(bytes);
		const StringID reason = this->file->Fault();
		// A file that can't be unpacked doesn't stop the others: its remaining packets pass by,
		// and AfterDownload gives the reason at its end. A failed write or too many bytes end the
		// whole download.
		const bool goes_on = reason != TXT_CONTENT_ERROR_NOT_WRITTEN && reason != TXT_CONTENT_ERROR_NOT_AS_TOLD;
		if (!goes_on) this->Fail(reason);
		return goes_on;
	}
	// Copied, because AfterDownload destroys the file.
	const ContentID id = this->file->Info().id;
	if (const StringID reason = this->AfterDownload(); reason != 0) {
		this->Tell(reason);
		// It won't be tried again, and left in `wanted` it would keep the download from finishing.
		// `has_failed` remembers that it is missing.
		std::erase_if(this->wanted, [id](const WantedFile &wanted) { return wanted.info.id == id; });
	}
	this->is_finished = this->wanted.empty();
	return true;
}

void ContentDownloader::OnServerLost()
{
	// After Fail the owner disconnects and may come here; `is_finished` spares the player a second
	// message. While the mirror is at work, the loss doesn't matter.
	if (!this->is_finished && this->is_from_server) this->Fail(TXT_CONTENT_ERROR_NO_CONNECTION);
}
