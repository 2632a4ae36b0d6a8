/**
 * What add-on files say about themselves: who they are, what is wrong, and which sounds they bring.
 */
#include <algorithm>
#include <cstring>

#include "base/bitmath_func.h"
#include "catalogue/texts/newgrf.h"
#include "files/slots.h"
#include "newgrf/loader.h"
#include "newgrf/texts.h"
#include "sound/sound_pool.h"

namespace {

/** Sounds that were announced and are still to come. */
unsigned _grf_data_blocks;
constexpr uint8_t DATA_TYPE_SOUND = 0;

constexpr uint8_t FULL_VOLUME = 128;

// The first byte of a record that holds an error. EndWithError uses it to tell whether the next
// record may be a translation.
constexpr uint8_t ACTION_ERROR = 0x0B;

} // namespace

/* Identification. */

void ScanInfo(ByteReader &reader)
{
	constexpr uint8_t SYSTEM_FILE = 0xFF;
	// The version, which GRFInfo reads from the same place. It isn't needed for the list.
	reader.ReadByte();
	_cur_grfconfig->grfid = reader.ReadDWord();
	// Tests the highest byte of the number as read, so 0xFF000001 belongs to a system file.
	if (_cur_grfconfig->grfid >> 24 == SYSTEM_FILE) _cur_grfconfig->flags |= GRF_FLAG_SYSTEM;
	_cur_grfconfig->name = TranslateKZOPatchCodes(_cur_grfconfig->grfid, reader.ReadString());
	// The description may be missing; the name may not.
	if (reader.HasData()) {
		_cur_grfconfig->info = TranslateKZOPatchCodes(_cur_grfconfig->grfid, reader.ReadString());
	}
	// All that the scan wants is known now, so the remaining records needn't be looked at.
	_skip_sprites = SKIP_REST_OF_FILE;
}

void GRFInfo(ByteReader &reader)
{
	const uint8_t version = reader.ReadByte();
	const uint32_t grfid = reader.ReadDWord();
	const std::string name(reader.ReadString());

	// Every stage comes by this record again, so only the first stage can tell a repetition: there
	// the status is still unknown at the first identification and no longer at a second.
	if (_cur_stage == GRF_STAGE_INIT && _cur_grfconfig->status != GRF_STATUS_UNKNOWN) {
		grfmsg(0, "GRFInfo: The file identifies itself again, disabling");
		DisableGrf(*_cur_grfconfig, TXT_NEWGRF_SEVERAL_IDENTIFICATIONS);
		return;
	}
	_cur_grffile->grfid = grfid;
	_cur_grffile->grf_version = version;
	_cur_grfconfig->status = _cur_stage == GRF_STAGE_INIT ? GRF_STATUS_INITIALISED : GRF_STATUS_ACTIVATED;
	// Swapped to show the bytes in the order of the file: 0x04030201 is printed as 01020304.
	DEBUG(grf, 1, "GRFInfo: Loaded GRFv%d set %08X - %s (palette: %s)", version, ByteSwap(grfid), name.c_str(),
		_cur_grfconfig->windows_palette ? "Windows" : "DOS");
}

void GRFComment(ByteReader &reader)
{
	if (reader.HasData()) grfmsg(2, "GRFComment: %s", std::string(reader.ReadString()).c_str());
}

/* Errors. */

static std::string ReadErrorText(ByteReader &reader, const char *what)
{
	if (reader.HasData()) return TranslateKZOPatchCodes(_cur_grffile->grfid, reader.ReadString());
	grfmsg(7, "GRFLoadError: No %s supplied.", what);
	return "";
}

/** The file names its parameters whose values the message shows. */
static void ReadErrorParameters(ByteReader &reader, GRFError *error)
{
	// Ends with the record or when the places in the error are full, whichever comes first.
	// Further bytes are ignored.
	for (uint32_t &param : error->message_params) {
		if (!reader.HasData()) break;
		// The value is copied now, so the message keeps what the parameter was at the time of the
		// error.
		param = _cur_grffile->GetParam(reader.ReadByte());
		error->num_message_params++;
	}
}

namespace {

/** How an error message begins. */
struct ErrorHeader {
	static constexpr uint8_t NON_FATAL = 2, FATAL = 3;
	static constexpr uint8_t ALSO_IN_INIT = 0x80;

	explicit ErrorHeader(ByteReader &reader)
		: kind(reader.ReadByte()), language(reader.ReadByte()), message(reader.ReadByte())
	{
	}

	// Without the bit for the first stage: both 0x03 and 0x83 are fatal.
	uint8_t Severity() const { return this->kind & ~ALSO_IN_INIT; }
	bool IsForThisPlayer() const { return CheckGrfLangID(this->language, _cur_grffile->grf_version); }

	uint8_t kind;
	uint8_t language;
	uint8_t message;
};

} // namespace

/** Keeps what the player can read in the list of add-ons. */
static void TakeErrorMessage(const ErrorHeader &header, ByteReader &reader)
{
	// The severity is the index, so the order has to agree with NON_FATAL and FATAL above.
	static constexpr StringID SEVERITIES[] = {
		TXT_NEWGRF_NOTICE, TXT_NEWGRF_WARNING, TXT_NEWGRF_ERROR, TXT_NEWGRF_FATAL};
	static constexpr StringID MESSAGES[] = {TXT_NEWGRF_MESSAGE_0, TXT_NEWGRF_MESSAGE_1, TXT_NEWGRF_MESSAGE_2,
		TXT_NEWGRF_MESSAGE_3, TXT_NEWGRF_MESSAGE_4, TXT_NEWGRF_MESSAGE_LOAD_AFTER, TXT_NEWGRF_MESSAGE_6};
	constexpr uint8_t OWN_MESSAGE = 0xFF;

	uint8_t severity = header.Severity();
	if (severity >= std::size(SEVERITIES)) {
		grfmsg(7, "GRFLoadError: Invalid severity id %d. Setting to 2 (non-fatal error).", severity);
		severity = ErrorHeader::NON_FATAL;
	}
	const uint8_t message = header.message;
	// Either an index into the table or the mark for a text of the file's own; anything between
	// would read past the end of the table.
	if (message >= std::size(MESSAGES) && message != OWN_MESSAGE) {
		grfmsg(7, "GRFLoadError: Invalid message id.");
		return;
	}
	if (reader.Remaining() <= 1) {
		grfmsg(7, "GRFLoadError: No message data supplied.");
		return;
	}

	GRFError grf_error(SEVERITIES[severity], message == OWN_MESSAGE ? 0 : MESSAGES[message]);
	// The order of the record: the file's own text if there is one, then the extra text, then the
	// parameters. Each reader goes on where the one before stopped.
	if (message == OWN_MESSAGE) grf_error.custom_text = ReadErrorText(reader, "custom message");
	grf_error.extra_text = ReadErrorText(reader, "message data");
	ReadErrorParameters(reader, &grf_error);
	// Replaces an older message. The ways out above leave that one as it was.
	_cur_grfconfig->error = std::move(grf_error);
}

/**
 * A file ends at a fatal error whatever language its player speaks, or games would differ. The same error in the
 * player's language may stand in one of the next records.
 */
static void EndWithError(ErrorHeader header, ByteReader &reader)
{
	DisableGrf(*_cur_grfconfig); // even if the rest of the message is no good
	std::vector<uint8_t> next;
	// Not entered if the message already suits the player. Otherwise it takes records from the
	// file until one suits, or until something comes that isn't a fatal error.
	while (!header.IsForThisPlayer() && ReadAction(next)) {
		ByteReader other(next);
		if (other.ReadByte() != ACTION_ERROR) break;
		const ErrorHeader translated(other);
		if (translated.Severity() != ErrorHeader::FATAL) break;
		if (translated.IsForThisPlayer()) return TakeErrorMessage(translated, other);
	}
	// No translation was found, or none was needed. A message in a foreign language is better than
	// a file that is off without a reason.
	TakeErrorMessage(header, reader);
}

void GRFLoadError(ByteReader &reader)
{
	const ErrorHeader header(reader);
	// An error of kind 0x03 is passed over in the first stage and takes effect in a later one,
	// while 0x83 counts at once.
	if ((header.kind & ErrorHeader::ALSO_IN_INIT) == 0 && _cur_stage == GRF_STAGE_INIT) {
		grfmsg(7, "GRFLoadError: Skipping non-fatal GRFLoadError in stage %d", _cur_stage);
		return;
	}
	// Comes before the questions of language and of earlier messages, because neither may keep a
	// fatal error from ending the file.
	if (header.Severity() == ErrorHeader::FATAL) return EndWithError(header, reader);

	// Of several lesser errors the first is kept. Only a fatal one may replace it.
	const bool is_first = !_cur_grfconfig->error.has_value();
	if (is_first && header.IsForThisPlayer()) TakeErrorMessage(header, reader);
}

/* Sounds. */

void ForgetAnnouncedSounds() { _grf_data_blocks = 0; }

void SkipAct11(ByteReader &reader)
{
	_skip_sprites = reader.ReadWord();
	grfmsg(3, "SkipAct11: Skipping %d sprites", _skip_sprites);
}

void GRFSound(ByteReader &reader)
{
	// GRFDataBlock and GRFImportBlock count this down and refuse blocks once it is 0. A new
	// announcement replaces what was left.
	_grf_data_blocks = reader.ReadWord();
	// The number which the file's next sound will get. 0 means that it has none yet, so a second
	// announcement keeps the first offset, from which ImportGRFSound counts.
	if (_cur_grffile->sound_offset == 0) _cur_grffile->sound_offset = GetNumSounds();
}

/** Reads what a RIFF WAVE file tells of its samples, and where they lie. */
static void LoadGRFSound(ByteReader &reader)
{
	constexpr uint16_t PCM = 1;
	constexpr uint32_t CHUNK_HEADER = 8, FORMAT_SIZE = 16;
	const auto tag = [](const char(&letters)[5]) { return ByteSwap(LettersToNumber(letters)); };

	// Collected here and copied to the entry only when the samples are found, so a sound that
	// breaks off leaves no half-filled entry.
	SoundEntry sound;
	SoundEntry *const entry = AllocateSound(); // bad sounds have a number, too
	if (reader.ReadDWord() != tag("RIFF")) return grfmsg(1, "LoadGRFSound: Missing RIFF header");
	uint32_t total_size = reader.ReadDWord();
	if (total_size > reader.Remaining()) return grfmsg(1, "LoadGRFSound: RIFF was truncated");
	if (reader.ReadDWord() != tag("WAVE")) return grfmsg(1, "LoadGRFSound: Invalid RIFF type");

	while (total_size >= CHUNK_HEADER) {
		const uint32_t chunk = reader.ReadDWord();
		const uint32_t size = reader.ReadDWord();
		total_size -= CHUNK_HEADER;
		// Compared before anything is subtracted, as these numbers have no sign and would wrap
		// round to huge ones.
		if (size > total_size) return grfmsg(1, "LoadGRFSound: Invalid RIFF");
		// Chunks are padded to an even length: one of 7 bytes takes 8. The last may lack its
		// padding, hence the limit.
		const uint32_t padded_size = std::min(size + size % 2, total_size);
		total_size -= padded_size;

		if (chunk == tag("fmt ")) {
			if (size < FORMAT_SIZE || reader.ReadWord() != PCM) {
				return grfmsg(1, "LoadGRFSound: Invalid audio format");
			}
			sound.channels = static_cast<uint8_t>(reader.ReadWord());
			sound.rate = static_cast<uint16_t>(reader.ReadDWord());
			reader.Skip(6); // bytes in a second and in a sample, which follow from the rest
			sound.bits_per_sample = static_cast<uint8_t>(reader.ReadWord());
			// Longer formats have additions that aren't needed: of 18 bytes, 2 are skipped. The
			// size was checked above, so this can't go below 0.
			reader.Skip(padded_size - FORMAT_SIZE);
		} else if (chunk == tag("data")) {
			sound.file_slot = _file_index;
			// The record has been read as a whole, so the file stands at its end. Going back by
			// the unread bytes gives the first sample: a record ending at 10000 with 4000 left has
			// it at 6000.
			sound.file_offset = static_cast<uint32_t>(FioGetPos() - reader.Remaining());
			sound.file_size = size;
			sound.volume = FULL_VOLUME;
			*entry = sound;
			grfmsg(2, "LoadGRFSound: channels %u, sample rate %u, bits per sample %u, length %u", sound.channels,
				sound.rate, sound.bits_per_sample, size);
			// The samples end the search, so a format has to come before them to be noticed.
			return;
		} else {
			reader.Skip(padded_size);
		}
	}
	grfmsg(1, "LoadGRFSound: RIFF does not contain any sound data");
}

void GRFDataBlock(ByteReader &reader)
{
	if (_grf_data_blocks == 0) return grfmsg(2, "GRFDataBlock: unexpected data block, skipping");

	std::string name(reader.ReadByte(), '\0');
	for (char &c : name) c = static_cast<char>(reader.ReadByte());
	if (reader.ReadByte() != 0) return grfmsg(2, "GRFDataBlock: Name not properly terminated");

	grfmsg(2, "GRFDataBlock: block name '%s'...", name.c_str());
	// Counted before the sound is read, since a bad one has used up its announcement too.
	_grf_data_blocks--;
	LoadGRFSound(reader);
}

static void ImportGRFSound(ByteReader &reader)
{
	// Takes a number before anything can fail, so that the sounds behind it keep theirs.
	AllocateSound();
	const uint32_t grfid = reader.ReadDWord();
	const uint16_t sound = reader.ReadWord();

	const GRFFile *file = GetFileByGRFID(grfid);
	if (file == nullptr || file->sound_offset == 0) return grfmsg(1, "ImportGRFSound: Source file not available");
	// Sounds of a file are numbered from its offset: with an offset of 80, its sound 4 is number
	// 84.
	const uint32_t source = file->sound_offset + sound;
	if (source >= GetNumSounds()) return grfmsg(1, "ImportGRFSound: Sound effect %d is invalid", sound);

	grfmsg(2, "ImportGRFSound: Copying sound %d (%u) from file %X", sound, source, grfid);
	// The entry made above is the last one, and so has the highest number.
	SoundEntry *entry = GetSound(static_cast<uint16_t>(GetNumSounds() - 1));
	*entry = *GetSound(static_cast<uint16_t>(source));
	// The samples are those of the source, but changes made to its volume and priority are not
	// taken over.
	entry->volume = FULL_VOLUME;
	entry->priority = 0;
}

void GRFImportBlock(ByteReader &reader)
{
	if (_grf_data_blocks == 0) return grfmsg(2, "GRFImportBlock: Unexpected import block, skipping");
	_grf_data_blocks--;
	if (reader.ReadByte() != DATA_TYPE_SOUND) grfmsg(1, "GRFImportBlock: Import type mismatch");
	ImportGRFSound(reader);
}
