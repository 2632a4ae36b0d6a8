/*
 * Turns a packed file into the flat image that the loaders read, in one pass from front to back.
 * The title comes first: its checksum tells which of two programs wrote the file and where the
 * packed bytes begin. A reader then unpacks runs on demand and keeps the rest of a run for the
 * next request. KZO's image is unpacked in two steps, because bytes within the map tell how many
 * vehicles follow and how many extra chunks stand behind the image.
 */
#include "saveload/old_file.h"

#include <bit>
#include <string_view>

#include "base/bitmath_func.h"
#include "base/log.h"
#include "base/string_func.h"
#include "catalogue/texts/saveload.h"
#include "files/fileio.h"
#include "files/old_savegame.h"
#include "saveload/archive.h"
#include "saveload/old_image.h"
#include "vehicle/vehicle.h"

namespace {

/* The title. */

struct OldTitle {
	SavegameType type = SGT_END; ///< SGT_END for a broken one
	std::string text;
	size_t size = 0; ///< with the checksum
};

// The bytes count as signed, and the sum wraps at 16 bits and turns by one bit after each. The
// single byte 0xFF gives 0xFFFF, which the turn leaves alone, and the last step makes 0x5555 of
// it.
uint16_t GetChecksum(std::span<const uint8_t> title)
{
	uint16_t sum = 0;
	for (const uint8_t byte : title) sum = std::rotl(static_cast<uint16_t>(sum + static_cast<int8_t>(byte)), 1);
	return sum ^ 0xAAAA;
}

/** Leaves the file behind the title. */
OldTitle ReadTitle(FILE *file)
{
	static constexpr struct {
		SavegameType type;
		size_t length;
	} HEADS[] = {{SGT_KZQ, 39}, {SGT_KZO, 47}}; // the shorter one first: what is both belongs to KZQ

	std::array<uint8_t, 49> head;
	size_t read = 0;
	OldTitle title;
	for (const auto &[type, length] : HEADS) {
		const size_t size = length + 2;
		// The second round reads just the 8 bytes that the first one lacked: 41 are there, 49 are
		// needed.
		read += std::fread(head.data() + read, 1, size - read, file);
		if (read < size) return {};
		const std::string_view text(reinterpret_cast<const char *>(head.data()), length);
		title.text = str_validate(text.substr(0, text.find('\0')));
		// A failed checksum leaves the type at SGT_END but keeps the text, so a broken file can
		// still be listed by its title.
		if (GetChecksum(std::span(head).first(length)) != (head[length] | head[length + 1] << 8)) continue;
		title.type = type;
		title.size = size;
		break;
	}
	return title;
}

/* Runs. */

/** Unpacks a file from its current position on, as far as somebody asks for it. */
class RunReader {
public:
	RunReader(FILE *file, size_t size) : file(file), left(size) {}

	/** Hands on the next bytes, piece by piece. */
	template <class Take>
	void Read(size_t bytes, Take take)
	{
		// One request may span several runs, and one run may serve several requests. The loop ends
		// because StartRun brings at least one byte or refuses the game. A piece lies in the
		// buffer that the next run overwrites, so `take` must copy what it wants to keep.
		while (bytes > 0) {
			if (this->run.empty()) this->StartRun();
			const std::span<const uint8_t> piece = this->run.first(std::min(bytes, this->run.size()));
			take(piece);
			this->run = this->run.subspan(piece.size());
			bytes -= piece.size();
		}
	}

	void Append(Payload &payload, size_t bytes)
	{
		this->Read(bytes, [&payload](std::span<const uint8_t> piece) { payload.Append(piece); });
	}

	void Skip(size_t bytes)
	{
		this->Read(bytes, [](std::span<const uint8_t>) {});
	}

	/** The lowest byte comes first. */
	uint32_t ReadNumber(int bytes)
	{
		uint32_t value = 0;
		// Lives outside the lambda, since a number may be split between two runs. Up to 4 bytes
		// fit.
		int shift = 0;
		this->Read(bytes, [&](std::span<const uint8_t> piece) {
			for (const uint8_t byte : piece) {
				value |= uint32_t{byte} << shift;
				shift += 8;
			}
		});
		return value;
	}

private:
	/** Either one byte that comes many times, or many bytes as they are. */
	void StartRun()
	{
		uint8_t control = 0;
		this->ReadFile({&control, 1});
		// 0 to 127 announce 1 to 128 plain bytes, -1 to -128 one byte that comes 2 to 129 times.
		// So 0x02 is followed by 3 bytes, and 0xFD, which is -3, by one that comes 4 times.
		const int count = static_cast<int8_t>(control);
		if (count >= 0) {
			this->run = this->ReadFile(std::span(this->buffer).first(count + 1));
		} else {
			this->ReadFile(std::span(this->buffer).first(1));
			this->run = std::span(this->buffer).first(1 - count);
			std::ranges::fill(this->buffer, this->buffer[0]);
		}
	}

	/** At least one byte. */
	std::span<const uint8_t> ReadFile(std::span<uint8_t> bytes)
	{
		const size_t read = std::fread(bytes.data(), 1, std::min(bytes.size(), this->left), this->file);
		// A short read is let through: the run is then shorter, and the next one finds nothing.
		if (read == 0) {
			DEBUG(oldloader, 0, "Read past end of file, loading failed");
			RefuseOldGame("it ends too soon");
		}
		this->left -= read;
		return bytes.first(read);
	}

	FILE *file;
	size_t left;
	std::array<uint8_t, 129> buffer = {};
	std::span<const uint8_t> run; ///< what is left of it
};

/* The patch pack. */

/** It hid its own data in the first and last tiles of the map, which nobody sees. */
struct PatchFlags {
	SavegameType type = SGT_KZO;
	unsigned multiplier = 1; ///< how many times the usual number of vehicles there can be
	unsigned extra_chunks = 0;
};

/** Takes what the pack hid out of the map. */
PatchFlags TakePatchFlags(Payload &payload, size_t map3)
{
	constexpr size_t OLD_FLAGS = 17;
	constexpr size_t NEW_FLAGS_BEGIN = 0x1FE00;
	constexpr size_t NEW_FLAGS = 0x200;
	constexpr size_t MARK = 0x1FFFA - NEW_FLAGS_BEGIN;
	constexpr size_t EXTRA_CHUNKS = 0x1FFFE - NEW_FLAGS_BEGIN;
	std::array<uint8_t, OLD_FLAGS> first;
	std::array<uint8_t, NEW_FLAGS> last;
	payload.Read(map3, first);
	payload.Read(map3 + NEW_FLAGS_BEGIN, last);

	PatchFlags flags;
	if (first[0] != 0) flags.multiplier = std::max<unsigned>(first[0], 2);
	flags.extra_chunks = first[2];
	if (std::ranges::any_of(first, [](uint8_t byte) { return byte != 0; })) flags.type = SGT_KZOP1;
	// The mark wins over the older flags: its own byte tells the number of extra chunks, while the
	// multiplier still comes from the first tiles.
	if (std::string_view(reinterpret_cast<const char *>(&last[MARK]), 4) == "KZOp") {
		flags.type = SGT_KZOP2;
		flags.extra_chunks = last[EXTRA_CHUNKS];
		DEBUG(oldloader, 2, "Found KZOPatch game");
	}
	// These bytes are later read as m3 and m4 of tiles, where leftovers would be taken for
	// properties of the tile.
	first.fill(0);
	last.fill(0);
	payload.Replace(map3, first);
	payload.Replace(map3 + NEW_FLAGS_BEGIN, last);
	return flags;
}

void ReadExtraChunk(RunReader &reader, Savegame &game)
{
	enum : unsigned { NEWGRFS = 2, PATCH_VERSION = 3, NEWGRFS_TOO = 0x8004 };
	constexpr size_t VERSION_SIZE = 4;
	constexpr size_t MAX_NEWGRF_BYTES = 0x10000; // far more than the game can load

	const unsigned id = reader.ReadNumber(2);
	size_t length = reader.ReadNumber(4);
	if (id == NEWGRFS || id == NEWGRFS_TOO) {
		// Asked before a byte is kept, because the length comes from the file.
		if (length > MAX_NEWGRF_BYTES) RefuseOldGame("too many NewGRFs");
		game.old_newgrfs.clear();
		reader.Read(length, [&game](std::span<const uint8_t> piece) {
			game.old_newgrfs.insert(game.old_newgrfs.end(), piece.begin(), piece.end());
		});
		return;
	}
	if (id == PATCH_VERSION && length >= VERSION_SIZE) {
		// Packed as 8, 4, 4 and 16 bits: 0x02010539 is 2.0.1 r1337.
		const uint32_t version = game.version.kzop_version = reader.ReadNumber(VERSION_SIZE);
		length -= VERSION_SIZE;
		DEBUG(oldloader, 3, "Game saved with KZOPatch version %d.%d.%d r%d", GB(version, 24, 8), GB(version, 20, 4),
			GB(version, 16, 4), GB(version, 0, 16));
	} else {
		DEBUG(oldloader, 4, "Skipping unknown extra chunk %X", id);
	}
	reader.Skip(length);
}

} // namespace

void RefuseOldGame(const char *fault) { SlError(TXT_SAVELOAD_REASON_OLD_GAME, fault); }

std::string GetOldSaveGameName(const std::string &path)
{
	const FileHandle file = FioFOpenFile(path, "rb", NO_DIRECTORY);
	if (file == nullptr) return {};
	const OldTitle title = ReadTitle(file.get());
	switch (title.type) {
		case SGT_KZQ: return "(KZQ) " + title.text;
		case SGT_KZO: return "(KZO) " + title.text;
		default: return "(broken) " + title.text;
	}
}

Savegame UnpackOldSavegame(FILE *file, size_t size)
{
	const OldTitle title = ReadTitle(file);
	if (title.type == SGT_END) RefuseOldGame("its title is damaged");
	RunReader reader(file, size - std::min(size, title.size));

	Savegame game{.version = {.major = 0, .type = title.type}};
	if (title.type == SGT_KZQ) {
		reader.Append(game.payload, GetOldImageSize(KZQ));
		return game;
	}

	const OldImagePart &map = GetOldImagePart(OP_MAP);
	const OldImagePart &vehicles = GetOldImagePart(OP_VEHICLES);
	reader.Append(game.payload, map.begin[KZO] + map.size[KZO]);
	const PatchFlags flags = TakePatchFlags(game.payload, map.begin[KZO] + OLD_MAP3_BEGIN);
	game.version.type = flags.type;
	const size_t room = size_t{flags.multiplier} * vehicles.count[KZO];
	DEBUG(oldloader, 3, "Vehicle-multiplier is set to %d (%d vehicles)", flags.multiplier, static_cast<int>(room));
	// Refused before the vehicles are unpacked, so the multiplier can't ask for more memory than
	// the pool could use.
	if (room > VehiclePool::MAX_SIZE) RefuseOldGame("too many vehicles");

	// A multiplier of 2 gives 1700 places instead of 850. The 850 more of 128 bytes add 108800,
	// and the image grows from 618873 to 727673 bytes.
	const size_t length = GetOldImageSize(KZO) + (room - vehicles.count[KZO]) * vehicles.size[KZO];
	reader.Append(game.payload, length - game.payload.Size());
	DEBUG(oldloader, 2, "Found %d extra chunk(s)", flags.extra_chunks);
	for (unsigned i = 0; i < flags.extra_chunks; i++) ReadExtraChunk(reader, game);
	return game;
}
