/*
 * Packs a payload into the bytes of a savegame file and unpacks it again. A file begins with eight
 * bytes: four of tag, two of major version with the high byte first, one of minor version and a
 * zero; the packed payload follows. A table ties each tag to its functions: packing picks a row by
 * the player's choice, unpacking by the tag. A packer keeps its state between calls, so pieces
 * must come in order, with the last one marked as such. An unpacker reads until its data ends and
 * adds what comes out through one check of size.
 */
#include "saveload/container.h"

#include <zlib.h>

#include <charconv>
#include <optional>

#include "base/log.h"
#include "base/string_func.h"
#include "catalogue/texts/saveload.h"
#include "saveload/archive.h"

namespace {

constexpr size_t BUFFER_SIZE = 8192;

/** What is left of a file that may lie within an archive. */
class Input {
public:
	Input(FILE *file, size_t size) : file(file), left(size) {}

	/** As much as there is, up to the length of `bytes`. */
	size_t Read(std::span<uint8_t> bytes)
	{
		// The cap by `left` keeps reading within the savegame when more follows it in an archive.
		// So 0 means the end, whether of that size or of the file itself.
		const size_t read = std::fread(bytes.data(), 1, std::min(bytes.size(), this->left), this->file);
		if (read == 0 && std::ferror(this->file) != 0) SlError(TXT_SAVELOAD_REASON_UNREADABLE);
		this->left -= read;
		return read;
	}

private:
	FILE *file;
	size_t left;
};

void Append(Payload &payload, std::span<const uint8_t> bytes)
{
	// Checked before the bytes are added, so a small file that unfolds without end stops here and
	// not when memory runs out. Exactly the limit is still allowed.
	if (payload.Size() + bytes.size() > MAX_SAVEGAME_MEMORY) SlErrorCorrupt("Unpacked, it is larger than any game");
	payload.Append(bytes);
}

/* The formats. */

Packer PackNone(int)
{
	return [](std::string &file, std::span<const uint8_t> bytes, bool) {
		file.append(reinterpret_cast<const char *>(bytes.data()), bytes.size());
	};
}

void UnpackNone(Input &in, Payload &payload)
{
	std::array<uint8_t, BUFFER_SIZE> buffer;
	while (const size_t length = in.Read(buffer)) Append(payload, std::span(buffer).first(length));
}

Packer PackZlib(int level)
{
	struct Deflation {
		z_stream stream = {};
		~Deflation() { deflateEnd(&this->stream); }
	};
	// A `std::function` must be copyable, and zlib's inner state points back to its `z_stream`,
	// which therefore mustn't move. Sharing one on the heap meets both; `deflateEnd` runs when the
	// last copy of the packer goes.
	const auto deflation = std::make_shared<Deflation>();
	if (deflateInit(&deflation->stream, level) != Z_OK) {
		SlError(TXT_SAVELOAD_REASON_INTERNAL, "cannot initialize compressor");
	}
	return [deflation](std::string &file, std::span<const uint8_t> bytes, bool are_last) {
		z_stream &stream = deflation->stream;
		stream.next_in = const_cast<uint8_t *>(bytes.data());
		stream.avail_in = static_cast<unsigned>(bytes.size());
		std::array<uint8_t, BUFFER_SIZE> buffer;
		// A full buffer may mean that more output is waiting, so it goes round again. Room left
		// over means that zlib has taken all input and, with Z_FINISH, has written the end of its
		// stream.
		do {
			stream.next_out = buffer.data();
			stream.avail_out = buffer.size();
			// Z_BUF_ERROR isn't a failure here: it comes when the last round filled the buffer
			// exactly and nothing was left to do.
			if (deflate(&stream, are_last ? Z_FINISH : Z_NO_FLUSH) == Z_STREAM_ERROR) {
				SlError(TXT_SAVELOAD_REASON_INTERNAL, "zlib returned error code");
			}
			file.append(reinterpret_cast<const char *>(buffer.data()), buffer.size() - stream.avail_out);
		} while (stream.avail_out == 0);
	};
}

void UnpackZlib(Input &in, Payload &payload)
{
	z_stream stream = {};
	if (inflateInit(&stream) != Z_OK) SlError(TXT_SAVELOAD_REASON_INTERNAL, "Initializing loader 'zlib' failed");
	// Calls `inflateEnd` however the function is left; the stream itself is a local and isn't
	// deleted.
	const std::unique_ptr<z_stream, int (*)(z_stream *)> end(&stream, inflateEnd);

	std::array<uint8_t, BUFFER_SIZE> packed;
	std::array<uint8_t, BUFFER_SIZE> buffer;
	while (true) {
		stream.next_out = buffer.data();
		stream.avail_out = buffer.size();
		const int result = inflate(&stream, Z_NO_FLUSH);
		Append(payload, std::span(buffer).first(buffer.size() - stream.avail_out));
		if (result == Z_STREAM_END) return;
		// The first round has no input yet, so zlib answers Z_BUF_ERROR, nothing is appended, and
		// the first read follows below.
		if (result != Z_OK && result != Z_BUF_ERROR) SlError(TXT_SAVELOAD_REASON_INTERNAL, "inflate() failed");

		// `packed` may be refilled only when zlib has used all of it, or unread bytes would be
		// overwritten.
		if (stream.avail_in > 0 || stream.avail_out == 0) continue; // there is more to come out
		stream.next_in = packed.data();
		stream.avail_in = static_cast<unsigned>(in.Read(packed));
		if (stream.avail_in == 0) SlErrorCorrupt("Unexpected end of chunk");
	}
}

struct SaveLoadFormat {
	// Must be a literal: messages hand its `data()` to `%s`, which needs the closing zero.
	std::string_view name;
	std::string_view tag;
	Packer (*pack)(int level) = nullptr; ///< null: such files are refused
	void (*unpack)(Input &in, Payload &payload) = nullptr;
	int min_level = 0;
	int default_level = 0;
	int max_level = 0;
};

constexpr SaveLoadFormat _saveload_formats[] = {
	{"lzo", "QVXD"},
	{"none", "QVXN", PackNone, UnpackNone},
	{"zlib", "QVXZ", PackZlib, UnpackZlib, 0, 6, 9},
	{"lzma", "QVXX"},
};
// Both refer to rows by position, so a row put in before them changes what they mean. This one
// needs a packer, since it is the fallback for any choice that can't be met.
constexpr const SaveLoadFormat &BEST_FORMAT = _saveload_formats[2];
constexpr const SaveLoadFormat &OLDEST_FORMAT = _saveload_formats[0];

struct ChosenFormat {
	const SaveLoadFormat *format;
	int level;
};

/** The format and level that a player's choice means. */
ChosenFormat ChooseFormat(std::string_view choice)
{
	if (choice.empty()) return {&BEST_FORMAT, BEST_FORMAT.default_level};

	const size_t colon = choice.rfind(':');
	const std::string name(choice.substr(0, colon));
	const auto is_chosen = [&name](
							   const SaveLoadFormat &format) { return format.pack != nullptr && format.name == name; };
	const auto *format = std::ranges::find_if(_saveload_formats, is_chosen);
	// A row without a packer counts as not found, and the level is dropped with the name: "lzma:3"
	// becomes zlib at level 6.
	if (format == std::end(_saveload_formats)) {
		ShowInfoF("Savegame format '%s' is not available. Reverting to '%s'.", name.c_str(), BEST_FORMAT.name.data());
		return {&BEST_FORMAT, BEST_FORMAT.default_level};
	}
	if (colon == std::string_view::npos) return {format, format->default_level};

	const std::string text(choice.substr(colon + 1));
	int level = -1;
	// A number that is missing or too large gives an error, so "zlib:" falls back to level 6, as
	// does "zlib:12" by its range. Text after the digits is ignored: "zlib:9x" is level 9.
	const bool is_number = std::from_chars(text.data(), text.data() + text.size(), level).ec == std::errc();
	if (is_number && level >= format->min_level && level <= format->max_level) return {format, level};
	ShowInfoF("Compression level '%s' is not valid.", text.c_str());
	return {format, format->default_level};
}

/** Null for a tag that nobody knows. */
const SaveLoadFormat *FindFormat(std::string_view tag)
{
	const auto *format = std::ranges::find(_saveload_formats, tag, &SaveLoadFormat::tag);
	return format == std::end(_saveload_formats) ? nullptr : format;
}

} // namespace

SavegamePacker::SavegamePacker(Payload payload, std::string_view format, const SavegameVersion &version)
	: payload(std::move(payload))
{
	const ChosenFormat chosen = ChooseFormat(format);
	this->file = chosen.format->tag;
	// Major version 300 becomes the bytes 1 and 44. A list is appended by its length, so the
	// closing zero byte is kept.
	this->file += {static_cast<char>(version.major >> 8), static_cast<char>(version.major & 0xFF),
		static_cast<char>(version.minor), 0};
	this->pack = chosen.format->pack(chosen.level);
}

void SavegamePacker::PackPiece()
{
	constexpr size_t LEAST = 0x4000;    // bytes: at most half of what the handheld does in a frame
	constexpr size_t MOST_PIECES = 256; // so the largest worlds take eight seconds
	const size_t size = this->payload.Size();
	// A payload of 1 MiB goes in 64 pieces of 16 KiB, since a 256th of it would be only 4 KiB; one
	// of 64 MiB goes in 256 pieces of 256 KiB.
	const size_t end = std::min(size, this->packed + std::max(LEAST, size / MOST_PIECES));
	while (this->packed < end) {
		// What `GetPiece` gives may end before this call's share does, hence the loop, or go
		// beyond it, hence the cut. It must never be empty before the end, or the loop wouldn't
		// finish.
		const std::span<const uint8_t> rest = this->payload.GetPiece(this->packed);
		const std::span<const uint8_t> piece = rest.first(std::min(rest.size(), end - this->packed));
		// Counted before packing, so that the comparison below is true for the final piece;
		// otherwise zlib would never be told to finish its stream.
		this->packed += piece.size();
		this->pack(this->file, piece, this->packed == size);
	}
	// This is also what makes `IsPacked` true. A further call does nothing, because `end` is then
	// 0.
	if (this->packed == size) this->payload = {};
}

std::string PackSavegame(Payload payload, std::string_view format, const SavegameVersion &version)
{
	SavegamePacker packer(std::move(payload), format, version);
	while (!packer.IsPacked()) packer.PackPiece();
	// A member isn't moved out by a plain return, so without this the whole file would be copied.
	return std::move(packer.file);
}

Savegame UnpackSavegame(FILE *file, size_t size)
{
	Input in(file, size);
	std::array<uint8_t, 8> head;
	if (in.Read(head) != head.size()) SlError(TXT_SAVELOAD_REASON_UNREADABLE);

	const SaveLoadFormat *format = FindFormat({reinterpret_cast<const char *>(head.data()), 4});
	Savegame game;
	if (format != nullptr) {
		// The eighth byte is read but not looked at.
		game.version = {.major = static_cast<uint16_t>(head[4] << 8 | head[5]), .minor = head[6]};
		DEBUG(sl, 1, "Loading savegame version %d", game.version.major);
		if (game.version.major > SAVEGAME_VERSION) SlError(TXT_SAVELOAD_REASON_TOO_NEW); // whatever its format
	} else {
		DEBUG(sl, 0, "Unknown savegame type, trying to load it as the buggy format");
		game.version = {.major = 0};
		format = &OLDEST_FORMAT;
	}
	if (format->unpack == nullptr) {
		SlError(TXT_SAVELOAD_REASON_INTERNAL, str_fmt("Loader for '%s' is not available.", format->name.data()));
	}
	format->unpack(in, game.payload);
	return game;
}
