/** Unpacking, checking and installing. */
#include "network/content_file.h"

#include <algorithm>
#include <array>
#include <filesystem>

#include <sys/file.h>

#include "base/string_func.h"
#include "catalogue/texts/content.h"
#include "network/content_kinds.h"
#include "network/content_packets.h"

// Unpacks a gzip stream into a temporary file while its bytes arrive, and moves the result into
// the folder of its type once it has proved good. Append feeds Unpack; Install, called after the
// last bytes, checks what has come and puts it in place. They share `fault`: once it is set,
// nothing more is unpacked or installed. A lock on the temporary file tells RemoveLeftovers
// whether its program still runs.
static constexpr uint64_t MAX_UNPACKED_SIZE = 256 << 20;
static constexpr const char *INCOMPLETE = "download"; ///< so the names of incomplete files begin

/** A name that leads nowhere else, is no hidden one, and that every disk can hold. */
static std::string MakeHarmless(std::string name)
{
	const auto is_harmless = [](char c) {
		return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '.' || c == '-';
	};
	name.resize(std::min(name.size(), ContentServerFile::FILE_NAME_LENGTH));
	for (char &c : name) {
		if (!is_harmless(c)) c = '_';
	}
	// "../my song" has become ".._my_song" by now and ends as "_._my_song"; an empty name becomes
	// "_".
	if (name.empty() || name.front() == '.') name.replace(0, 1, "_");
	return name;
}

ContentFile::ContentFile(const ContentInfo &ci, const std::string &name)
	: info(ci), unpacked(_searchpaths[SP_AUTODOWNLOAD_DIR] + INCOMPLETE)
{
	constexpr int WITH_GZIP_HEADER = 16;
	this->info.file_name = MakeHarmless(name);
	// Adding 16 to the window bits makes zlib expect a gzip header and trailer.
	if (inflateInit2(&this->stream, MAX_WBITS + WITH_GZIP_HEADER) != Z_OK) this->fault = TXT_CONTENT_ERROR_UNPACK;
	if (this->unpacked.file == nullptr) {
		this->fault = TXT_CONTENT_ERROR_NOT_WRITTEN;
	} else {
		flock(fileno(this->unpacked.file.get()), LOCK_EX); // so that others see that somebody is at work
	}
}

ContentFile::~ContentFile() { inflateEnd(&this->stream); }

void ContentFile::RemoveLeftovers()
{
	std::error_code error;
	for (const auto &entry : std::filesystem::directory_iterator(_searchpaths[SP_AUTODOWNLOAD_DIR], error)) {
		const std::string name = entry.path().filename();
		if (!name.starts_with(INCOMPLETE) || !name.ends_with(".tmp")) continue;
		const FileHandle file(std::fopen(entry.path().c_str(), "rb"));
		// The lock goes when its program ends, however it ends. So a lock that can be had at once
		// means that nobody is writing this file any more.
		const bool is_left = file != nullptr && flock(fileno(file.get()), LOCK_EX | LOCK_NB) == 0;
		if (is_left) std::filesystem::remove(entry.path(), error);
	}
}

void ContentFile::Append(std::span<const uint8_t> bytes)
{
	this->received += bytes.size();
	// Too many bytes are noticed at once, and these are no longer unpacked; too few show only in
	// Install.
	if (this->received > this->info.file_size) this->fault = TXT_CONTENT_ERROR_NOT_AS_TOLD;
	this->Unpack(bytes);
}

void ContentFile::Unpack(std::span<const uint8_t> bytes)
{
	std::array<uint8_t, 8192> buffer;
	this->stream.next_in = const_cast<uint8_t *>(bytes.data()); // it only reads them
	this->stream.avail_in = static_cast<uInt>(bytes.size());
	while (this->fault == 0) {
		// A gzip file may consist of several parts in a row. The end of one is the end of all only
		// if no input follows, be it now or in the next Append.
		if (this->is_complete && this->stream.avail_in == 0) return;
		if (this->is_complete) inflateReset(&this->stream); // another part follows
		this->stream.next_out = buffer.data();
		this->stream.avail_out = buffer.size();
		const int result = inflate(&this->stream, Z_NO_FLUSH);
		// zlib says this when it can't go on without more input. It is no fault: `stream` keeps
		// its state, and the next Append continues from there.
		if (result == Z_BUF_ERROR) return; // it needs more
		this->is_complete = result == Z_STREAM_END;

		const size_t count = buffer.size() - this->stream.avail_out;
		this->written += count;
		const bool is_good = result == Z_OK || result == Z_STREAM_END;
		// The sum is checked before writing, so a small download that unpacks to more than 256 MiB
		// stops before the disk holds more than that.
		if (!is_good || this->written > MAX_UNPACKED_SIZE) {
			this->fault = TXT_CONTENT_ERROR_UNPACK;
		} else if (std::fwrite(buffer.data(), 1, count, this->unpacked.file.get()) != count) {
			this->fault = TXT_CONTENT_ERROR_NOT_WRITTEN;
		}
	}
}

std::string ContentFile::FindFreePath() const
{
	const std::string folder = FioAppendDirectory(SP_AUTODOWNLOAD_DIR, GetContentKind(this->info.type).folder);
	FioCreateDirectory(folder);
	std::string name = this->info.file_name;
	if (this->info.type == CONTENT_BASE_MUSIC) strtolower(name); // so songs with capitals are found
	const std::string wanted = folder + name;
	std::string path = wanted;
	// If "trains.tar" exists, "trains_2" is tried, then "trains_3". Both forms are checked,
	// because songs get a folder of this name and other types an archive.
	for (int i = 2; FileExists(path) || FileExists(path + ".tar"); i++) path = wanted + "_" + std::to_string(i);
	return path;
}

bool ContentFile::PutInPlace() const
{
	const std::string path = this->FindFreePath();
	const std::string archive = path + ".tar";
	if (this->info.type != CONTENT_BASE_MUSIC) {
		ForgetTar(archive); // the player may have removed one of this name
		// The temporary file lies under the same search path, so renaming is enough, and the
		// archive appears under its name whole or not at all.
		if (std::rename(this->unpacked.path.c_str(), archive.c_str()) != 0) return false;
		TarScanner().AddFile(archive);
		return true;
	}

	/* Songs are not played from archives. */
	const std::string folder = path + "/";
	const std::string inside = folder + "download.tar";
	FioCreateDirectory(folder);
	std::error_code error;
	if (std::rename(this->unpacked.path.c_str(), inside.c_str()) == 0 && ExtractTar(inside)) {
		std::filesystem::remove(inside, error);
		return true;
	}
	// The folder was new, so all of it can go, and no half set of songs stays behind.
	std::filesystem::remove_all(folder, error);
	return false;
}

void ContentFile::Install()
{
	if (this->fault != 0) return;
	if (!this->is_complete) {
		this->fault = TXT_CONTENT_ERROR_UNPACK;
		return;
	}
	// ListTar opens the file by its path and would miss bytes that are still in the buffer. A full
	// disk may also show only now.
	if (std::fflush(this->unpacked.file.get()) != 0) {
		this->fault = TXT_CONTENT_ERROR_NOT_WRITTEN;
		return;
	}
	const auto files = ListTar(this->unpacked.path);
	if (!files.has_value()) {
		this->fault = TXT_CONTENT_ERROR_UNPACK;
	} else if (this->received != this->info.file_size || !GetContentKind(this->info.type).is_in(*files, this->info)) {
		this->fault = TXT_CONTENT_ERROR_NOT_AS_TOLD;
	} else if (!this->PutInPlace()) {
		this->fault = TXT_CONTENT_ERROR_NOT_WRITTEN;
	}
}
