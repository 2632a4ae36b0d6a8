/** Reading add-on files, stage by stage and action by action. */
#include "newgrf/loader.h"

#include <algorithm>
#include <cstdarg>
#include <cstring>

#include "catalogue/texts/newgrf.h"
#include "files/fileio.h"
#include "files/slots.h"
#include "gfx/addons.h"
#include "gfx/palette.h"
#include "gfx/spritecache.h"
#include "newgrf/file_numbers.h"

// Each file in the game's list is walked once per stage, and each action goes to the handler that
// a table gives for its number and the stage. LoadAddOns can put an extra file at the front and
// calls LoadNewGRF, which resets the tables and runs the stages from label scan to activation;
// RunStage goes through the list, LoadNewGRFFile opens a file and ReadRecords walks it. Handlers
// get no more than a reader: the rest they take from the globals below, which must be set before a
// handler or grfmsg runs. They steer the walk through _skip_sprites or by moving the file
// position.
std::vector<std::unique_ptr<GRFFile>> _grf_files;
GRFFile *_cur_grffile;
GRFConfig *_cur_grfconfig;
uint8_t _file_index;
GrfLoadingStage _cur_stage;
SpriteID _cur_spriteid;
uint32_t _nfo_line;
int _skip_sprites;
std::map<GRFLocation, std::vector<uint8_t>> _grf_line_to_action6_sprite_override;

namespace {

// The size that a file's first record must have; LoadNewGRFFile steps over these four bytes before
// the counting of records begins.
constexpr uint16_t HEADER_LENGTH = 4;

/* What stands in the place of an action's number. */
constexpr uint8_t DATA_BLOCK = 0xFF;
constexpr uint8_t IMPORT_BLOCK = 0xFE;

/** Actions by number and stage; null: left out there. */
constexpr ActionHandler *HANDLERS[][GRF_STAGE_END] = {
	/*      file scan    safety scan  labels           init          reserve       activation */
	/*00*/ {nullptr, SafeChangeInfo, nullptr, nullptr, ReserveChangeInfo, FeatureChangeInfo},
	/*01*/ {SkipAct1, SkipAct1, SkipAct1, SkipAct1, SkipAct1, NewSpriteSet},
	/*02*/ {nullptr, nullptr, nullptr, nullptr, nullptr, NewSpriteGroup},
	/*03*/ {nullptr, GRFUnsafe, nullptr, nullptr, nullptr, FeatureMapSpriteGroup},
	/*04*/ {nullptr, nullptr, nullptr, nullptr, nullptr, FeatureNewName},
	/*05*/ {SkipAct5, SkipAct5, SkipAct5, SkipAct5, SkipAct5, GraphicsNew},
	/*06*/ {nullptr, nullptr, nullptr, CfgApply, CfgApply, CfgApply},
	/*07*/ {nullptr, nullptr, nullptr, nullptr, SkipIf, SkipIf},
	/*08*/ {ScanInfo, nullptr, nullptr, GRFInfo, GRFInfo, GRFInfo},
	/*09*/ {nullptr, nullptr, nullptr, SkipIf, SkipIf, SkipIf},
	/*0A*/ {SkipActA, SkipActA, SkipActA, SkipActA, SkipActA, SpriteReplace},
	/*0B*/ {nullptr, nullptr, nullptr, GRFLoadError, GRFLoadError, GRFLoadError},
	/*0C*/ {nullptr, nullptr, nullptr, GRFComment, nullptr, GRFComment},
	/*0D*/ {nullptr, SafeParamSet, nullptr, ParamSet, ParamSet, ParamSet},
	/*0E*/ {nullptr, SafeGRFInhibit, nullptr, GRFInhibit, GRFInhibit, GRFInhibit},
	/*0F*/ {nullptr, GRFUnsafe, nullptr, FeatureTownName, nullptr, nullptr},
	/*10*/ {nullptr, nullptr, DefineGotoLabel, nullptr, nullptr, nullptr},
	/*11*/ {SkipAct11, GRFUnsafe, SkipAct11, SkipAct11, SkipAct11, GRFSound},
	/*12*/ {SkipAct12, SkipAct12, SkipAct12, SkipAct12, SkipAct12, LoadFontGlyph},
	/*13*/ {nullptr, nullptr, nullptr, nullptr, nullptr, TranslateGRFStrings},
};

// Goes by name and not by grfid, so two files that carry the same number are kept apart.
GRFFile *GetFileByFilename(const std::string &filename)
{
	for (const std::unique_ptr<GRFFile> &file : _grf_files) {
		if (file->filename == filename) return file.get();
	}
	return nullptr;
}

// Runs in the label scan, before the file is read: later stages only look the GRFFile up, and end
// the program when it is not there. A file that is known already keeps its parameters and palette.
void InitNewGRFFile(const GRFConfig &config)
{
	_cur_grffile = GetFileByFilename(config.filename);
	if (_cur_grffile == nullptr) {
		// The raw pointer stays good when the vector grows, because only the owning pointers move,
		// not the files.
		_cur_grffile = _grf_files.emplace_back(std::make_unique<GRFFile>()).get();
		_cur_grffile->filename = config.filename;
		_cur_grffile->grfid = config.grfid;
		_cur_grffile->param_count = config.num_params;
		_cur_grffile->windows_palette = config.windows_palette;
		// Nothing is checked here: num_params may not exceed the size of either array.
		std::copy_n(config.param.begin(), config.num_params, _cur_grffile->param.begin());
	}
	_cur_grffile->sprite_base = _cur_spriteid;
}

// Picks the handler from the action's number and the stage. A record without a single byte throws
// at the first read, and so disables the file like any other that is too short. What a handler did
// before it threw stays done.
void DecodeSpecialSprite(std::span<const uint8_t> data, GrfLoadingStage stage)
{
	ByteReader reader(data);
	try {
		const uint8_t action = reader.ReadByte();
		// Both block numbers lie behind the end of HANDLERS, so they are tested before the check
		// for unknown actions would drop them.
		if (action == DATA_BLOCK) {
			grfmsg(7, "DecodeSpecialSprite: Handling data block in stage %d", stage);
			GRFDataBlock(reader);
		} else if (action == IMPORT_BLOCK) {
			grfmsg(7, "DecodeSpecialSprite: Handling import block in stage %d", stage);
			GRFImportBlock(reader);
		} else if (action >= std::size(HANDLERS)) {
			grfmsg(7, "DecodeSpecialSprite: Skipping unknown action 0x%02X", action);
		} else if (ActionHandler *handler = HANDLERS[action][stage]; handler != nullptr) {
			grfmsg(7, "DecodeSpecialSprite: Handling action 0x%02X in stage %d", action, stage);
			handler(reader);
		} else {
			grfmsg(7, "DecodeSpecialSprite: Skipping action 0x%02X in stage %d", action, stage);
		}
	} catch (const QVXDByteReaderSignal &) {
		grfmsg(0, "DecodeSpecialSprite: Tried to read past end of pseudo-sprite data");
		DisableGrf(*_cur_grfconfig, TXT_NEWGRF_READ_PAST_END);
	}
}

/** Leaves a record out whose size and type have been read; false when its pixels are broken. */
bool SkipRecord(uint8_t type, uint16_t size)
{
	// The size of an action leaves out the type byte, that of a picture counts it as part of its
	// header. That is why one branch skips the full size and the other one byte less than the
	// header.
	if (type == RECORD_NO_PICTURE) {
		FioSkipBytes(size);
		return true;
	}
	// With a smaller size, the subtraction below would fall under zero.
	if (size < PICTURE_HEADER) return false;
	FioSkipBytes(PICTURE_HEADER - 1);
	return SkipSpriteData(type, size - PICTURE_HEADER);
}

/** Reads what a record holds; in a file that was cut, that is less than it says. */
void ReadRecordData(std::vector<uint8_t> &data, uint16_t size)
{
	// A shortened buffer makes the handler's reader throw where the data ends, instead of giving
	// it bytes that were never read.
	data.resize(std::min<size_t>(size, FioBytesLeft()));
	FioReadBlock(data.data(), data.size());
}

// Walks the records up to a size of zero. Expects the file position behind the header, which is
// not counted: the record after it is number 1.
void ReadRecords(GRFConfig &config, GrfLoadingStage stage)
{
	std::vector<uint8_t> data;
	_skip_sprites = 0;
	_nfo_line = 0;
	while (const uint16_t size = FioReadWord()) {
		const uint8_t type = FioReadByte();
		_nfo_line++;

		// Left out records are counted in _nfo_line all the same, or labels and changed actions
		// would no longer match their lines. Pictures and actions both use up one of the count.
		if (_skip_sprites != 0) {
			if (!SkipRecord(type, size)) {
				grfmsg(0, "LoadNewGRFFile: Broken sprite, disabling");
				DisableGrf(config, TXT_NEWGRF_READ_PAST_END);
				return;
			}
			_skip_sprites--;
			continue;
		}

		// Handlers take the pictures that belong to them or put their number in _skip_sprites, so
		// a picture that turns up here was announced by nobody.
		if (type != RECORD_NO_PICTURE) {
			grfmsg(0, "LoadNewGRFFile: Unexpected sprite, disabling");
			DisableGrf(config, TXT_NEWGRF_UNEXPECTED_SPRITE);
			return;
		}
		const auto changed = _grf_line_to_action6_sprite_override.find({config.grfid, _nfo_line});
		if (changed != _grf_line_to_action6_sprite_override.end()) {
			grfmsg(7, "DecodeSpecialSprite: Using preloaded pseudo sprite data");
			// The file must stand behind the record before the handler runs, since handlers may
			// read the records that follow or note the position, as DefineGotoLabel does.
			FioSkipBytes(size);
			DecodeSpecialSprite(changed->second, stage);
		} else {
			ReadRecordData(data, size);
			DecodeSpecialSprite(data, stage);
		}
		if (_skip_sprites == SKIP_REST_OF_FILE) return;
	}
}

/** Whether a file takes part in a stage. */
bool HasStage(const GRFConfig &config, GrfLoadingStage stage)
{
	if (config.status == GRF_STATUS_DISABLED || config.status == GRF_STATUS_NOT_FOUND) return false;
	return stage <= GRF_STAGE_INIT || (config.flags & GRF_FLAG_INIT_ONLY) == 0;
}

/** Forgets what is only needed while a file is read. */
void ClearTemporaryNewGRFData(GRFFile *file)
{
	file->labels.clear();
	file->group_table.clear();
}

// Runs after a file's turn in a stage and works on the _cur_grffile that this turn has set. The
// reserved flag lives from the reservation to the activation, where LoadNewGRFFile asks for it.
void FinishStage(GRFConfig &config, GrfLoadingStage stage)
{
	if (stage == GRF_STAGE_RESERVE) {
		config.flags |= GRF_FLAG_RESERVED;
	} else if (stage == GRF_STAGE_ACTIVATION) {
		config.flags &= ~GRF_FLAG_RESERVED;
		ClearTemporaryNewGRFData(_cur_grffile);
		MapCargos(*_cur_grffile);
		DEBUG(sprite, 2, "LoadNewGRF: Currently %u sprites are loaded", _cur_spriteid);
	} else if (stage == GRF_STAGE_INIT && (config.flags & GRF_FLAG_INIT_ONLY) != 0) {
		// This is the last stage that HasStage grants such a file, so its labels and groups are
		// freed here and not after activation.
		ClearTemporaryNewGRFData(_cur_grffile);
	}
}

void RunStage(GrfLoadingStage stage, unsigned file_index)
{
	_cur_stage = stage;
	for (const std::unique_ptr<GRFConfig> &config : _grfconfig) {
		// A test for ACTIVATED may not find what an earlier stage left. All files are set back
		// before the first is read, because a file can ask about those behind it in the list.
		if (config->status == GRF_STATUS_ACTIVATED) config->status = GRF_STATUS_INITIALISED;
	}
	for (const std::unique_ptr<GRFConfig> &config : _grfconfig) {
		if (!HasStage(*config, stage)) continue;
		if (!FioCheckFileExists(config->filename)) {
			DEBUG(grf, 0, "NewGRF file is missing '%s'; disabling", config->filename.c_str());
			config->status = GRF_STATUS_NOT_FOUND;
			continue;
		}
		// Must come before the reading: DefineGotoLabel writes into _cur_grffile, and
		// LoadNewGRFFile looks that up only from the init stage on.
		if (stage == GRF_STAGE_LABEL_SCAN) InitNewGRFFile(*config);
		// Slots are given anew in each stage, and only to files that take part. With slots from 5
		// on, an init-only file A and then B get 5 and 6 in the label scan, but B gets 5 in the
		// reserve stage.
		LoadNewGRFFile(config.get(), file_index++, stage);
		FinishStage(*config, stage);
	}
}

} // namespace

// Needs _cur_grfconfig, whose file name stands in front of the message. Text beyond 1023
// characters is cut.
void grfmsg(int severity, const char *format, ...)
{
	if (severity != 0 && _debug_grf_level < severity) return;
	char message[1024];
	va_list args;
	va_start(args, format);
	std::vsnprintf(message, sizeof(message), format, args);
	va_end(args);
	debug("grf", "[%s:%u] %s", _cur_grfconfig->filename.c_str(), _nfo_line, message);
}

// The search for the zero is bounded by what is left of the action. "AB" with its zero gives "AB"
// and moves on by 3 bytes; "ABC" at the end of an action, without a zero, gives "AB" and also
// moves on by 3.
std::string_view ByteReader::ReadString()
{
	// Besides reporting the end, this keeps `length - 1` below from wrapping around for an empty
	// rest.
	if (!this->HasData()) throw QVXDByteReaderSignal();
	const char *text = reinterpret_cast<const char *>(this->data.data());
	const size_t length = strnlen(text, this->Remaining());
	if (length < this->Remaining()) {
		this->Skip(length + 1);
		return {text, length};
	}
	grfmsg(7, "String was not terminated with a zero byte.");
	this->Skip(length);
	return {text, length - 1};
}

GRFFile *GetFileByGRFID(uint32_t grfid)
{
	for (const std::unique_ptr<GRFFile> &file : _grf_files) {
		if (file->grfid == grfid) return file.get();
	}
	return nullptr;
}

// Can be called for the file that is read or for another one. A message replaces an earlier error;
// without one, the earlier error stays.
void DisableGrf(GRFConfig &config, StringID message)
{
	config.status = GRF_STATUS_DISABLED;
	if (message != 0) {
		config.error.emplace(TXT_NEWGRF_FATAL, message);
		config.error->message_params[0] = _nfo_line;
		config.error->num_message_params = 1;
	}
	if (GRFFile *file = GetFileByFilename(config.filename)) ClearTemporaryNewGRFData(file);
	// ReadRecords stops at this value. When another file is switched off, the one that is read
	// must go on, so it is left alone then.
	if (&config == _cur_grfconfig) _skip_sprites = SKIP_REST_OF_FILE;
}

void TellOfLackOfRoom(uint32_t grfid)
{
	GRFConfig *config = GetGRFConfig(grfid);
	if (config == nullptr) return;
	// A notice gives way to the warning; a warning or something worse that is there already is
	// kept.
	const bool has_worse = config->error.has_value() && config->error->severity != TXT_NEWGRF_NOTICE;
	if (!has_worse) config->error.emplace(TXT_NEWGRF_WARNING, TXT_NEWGRF_NO_ROOM);
}

// When it returns false, size and type have been read already and the position is not put back.
// _nfo_line is left as it is, so counting the record is up to the caller.
bool ReadAction(std::vector<uint8_t> &data)
{
	const uint16_t size = FioReadWord();
	if (FioReadByte() != RECORD_NO_PICTURE) return false;
	ReadRecordData(data, size);
	return true;
}

/** Whether the next record is one that can be announced: a picture or a colour map. */
static bool IsPictureNext()
{
	const size_t place = FioGetPos();
	const uint16_t size = FioReadWord();
	// A size of zero is the end of the file and has no type byte behind it. Colour maps are stored
	// under the type of actions and are told from them by their size alone.
	const bool is_picture = size != 0 && (FioReadByte() != RECORD_NO_PICTURE || size == COLOUR_MAP_SIZE);
	FioSeekTo(place, SEEK_SET);
	return is_picture;
}

// A record that is no picture still uses up a number. If 5 are announced and the third is an
// action, 5 is returned, 4 pictures are counted and the message tells of 1 missing. _nfo_line goes
// up with each record, so that ReadRecords counts on correctly.
unsigned LoadSprites(SpriteID first, unsigned count)
{
	const uint32_t announced_by = _nfo_line;
	unsigned loaded = 0, pictures = 0;
	for (; loaded < count && FioBytesLeft() > 0; loaded++) {
		// Has to look before LoadNextSprite moves the file on.
		pictures += IsPictureNext();
		LoadNextSprite(static_cast<int>(first + loaded), _file_index, ++_nfo_line);
	}
	if (pictures < count) {
		grfmsg(1, "Record %u announces %u pictures, but %u of them are missing; other records in their place are lost",
			announced_by, count, count - pictures);
	}
	return loaded;
}

void GRFUnsafe(ByteReader &)
{
	_cur_grfconfig->flags |= GRF_FLAG_UNSAFE;
	_skip_sprites = SKIP_REST_OF_FILE;
}

void LoadNewGRFFile(GRFConfig *config, unsigned file_index, GrfLoadingStage stage)
{
	_cur_grfconfig = config;
	if (stage >= GRF_STAGE_INIT) {
		_cur_grffile = GetFileByFilename(config->filename);
		if (_cur_grffile == nullptr) usererror("File '%s' lost in cache.\n", config->filename.c_str());
		// Only files that the init stage left as initialised get to reserve anything.
		if (stage == GRF_STAGE_RESERVE && config->status != GRF_STATUS_INITIALISED) return;
		if (stage == GRF_STAGE_ACTIVATION && (config->flags & GRF_FLAG_RESERVED) == 0) return;
		_cur_grffile->is_base_grf = config->IsQuarvexBaseGRF();
	}

	// Must precede the cast to a byte below, which would turn 256 into slot 0.
	if (file_index >= MAX_FILE_SLOTS) {
		DEBUG(grf, 0, "'%s' is not loaded as the maximum number of GRFs has been reached", config->filename.c_str());
		DisableGrf(*config, TXT_NEWGRF_TOO_MANY_FILES);
		return;
	}

	_file_index = static_cast<uint8_t>(file_index);
	FioOpenFile(_file_index, config->filename);
	// Two truth values are compared: a Windows file in a game with the Windows palette needs no
	// remapping, nor does a file of the other palette in a game without it; the mixed cases do.
	_palette_remap_grf[_file_index] = config->windows_palette != (_use_palette == PAL_WINDOWS);
	DEBUG(grf, 2, "LoadNewGRFFile: Reading NewGRF-file '%s'", config->filename.c_str());

	const uint16_t length = FioReadWord();
	if (length != HEADER_LENGTH || FioReadByte() != RECORD_NO_PICTURE) {
		DEBUG(grf, 7, "LoadNewGRFFile: Custom .grf has invalid format");
		return;
	}
	FioReadDword();
	ReadRecords(*config, stage);
}

void LoadNewGRF(unsigned load_index, unsigned file_index)
{
	// Looks unused, but its destructor ends the effect: the date of the first day holds through
	// all stages and AfterLoadGRFs.
	const StartOfGameTime start;
	ResetNewGRFData();
	for (const std::unique_ptr<GRFConfig> &config : _grfconfig) {
		// Files that were disabled by an earlier loading get a new chance; those that were not
		// found stay out, as HasStage refuses them.
		if (config->status != GRF_STATUS_NOT_FOUND) config->status = GRF_STATUS_UNKNOWN;
	}
	// Set before the label scan, where InitNewGRFFile takes it over as a file's sprite_base.
	_cur_spriteid = load_index;
	for (GrfLoadingStage stage = GRF_STAGE_LABEL_SCAN; stage < GRF_STAGE_END; ++stage) RunStage(stage, file_index);
	AfterLoadGRFs();
}

void LoadAddOns(const std::string &extra_file, PaletteType extra_palette, SpriteID load_index, int file_slot)
{
	if (!extra_file.empty()) {
		auto config = std::make_unique<GRFConfig>(extra_file);
		FillGRFDetails(config.get(), false); // says no, because players can't choose this file
		config->windows_palette = extra_palette == PAL_WINDOWS;
		// With this flag, HasStage would leave the file out after the init stage, and its pictures
		// would never be loaded.
		config->flags &= ~GRF_FLAG_INIT_ONLY;
		// Being first in the list, it is read first, so files of the player can replace what it
		// brings.
		_grfconfig.insert(_grfconfig.begin(), std::move(config));
	}
	LoadNewGRF(load_index, static_cast<unsigned>(file_slot));
	// Relies on the extra file still being the first entry after loading.
	if (!extra_file.empty()) _grfconfig.erase(_grfconfig.begin());
}
