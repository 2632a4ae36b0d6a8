/**
 * The inside of the add-on loader, for the sources that read add-on files.
 *
 * A file is a row of records: pictures, and actions that tell what they are for. All files are read once for each
 * stage, in the order of the game's list, and every action does its part in the stages that it is made for. Nothing in
 * a file is trusted: whoever reads past the end of an action throws, and the file is switched off with a message.
 */
#pragma once

#include <compare>
#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "base/bitmath_func.h"
#include "base/date_type.h"
#include "base/log.h"
#include "base/strings_type.h"
#include "gfx/sprite_type.h"
#include "newgrf/grf_config.h"
#include "newgrf/grf_file.h"

struct GameSettings;

enum GrfLoadingStage : uint8_t {
	GRF_STAGE_FILE_SCAN,   ///< one file alone: what it tells of itself
	GRF_STAGE_SAFETY_SCAN, ///< one file alone: whether it can be static
	GRF_STAGE_LABEL_SCAN,  ///< where can be jumped to
	GRF_STAGE_INIT,        ///< who takes part
	GRF_STAGE_RESERVE,     ///< who needs which numbers
	GRF_STAGE_ACTIVATION,  ///< everything else
	GRF_STAGE_END,
};
DECLARE_ENUM_INCREMENT(GrfLoadingStage)

/** An action ended before it was complete. */
struct QVXDByteReaderSignal {};

/** Reads an action from front to back; throws at its end. */
class ByteReader {
public:
	explicit ByteReader(std::span<const uint8_t> data) : data(data) {}

	uint8_t ReadByte() { return this->Take(1)[0]; }
	uint16_t ReadWord()
	{
		const auto bytes = this->Take(2);
		return static_cast<uint16_t>(bytes[0] | bytes[1] << 8);
	}
	uint32_t ReadDWord()
	{
		const uint32_t low = this->ReadWord();
		return static_cast<uint32_t>(this->ReadWord()) << 16 | low;
	}
	/** A byte, or the word behind a byte of 255. */
	uint16_t ReadExtendedByte()
	{
		const uint8_t value = this->ReadByte();
		return value == 0xFF ? this->ReadWord() : value;
	}
	/** Four letters, the first one in the highest byte. */
	uint32_t ReadLabel() { return ByteSwap(this->ReadDWord()); }
	/** All that is left, as one number of up to four bytes. */
	uint32_t ReadNumber()
	{
		uint32_t number = 0;
		for (unsigned shift = 0; this->HasData(); shift += 8) number |= uint32_t{this->ReadByte()} << shift;
		return number;
	}
	/** A text up to its zero; without one, its last character is lost. It lives as long as the action. */
	std::string_view ReadString();
	void Skip(size_t bytes) { this->Take(bytes); }
	/** A reader for what `skip` passes over. */
	ByteReader Cut(void (*skip)(ByteReader &reader))
	{
		const std::span<const uint8_t> before = this->data;
		skip(*this);
		return ByteReader(before.first(before.size() - this->data.size()));
	}

	size_t Remaining() const { return this->data.size(); }
	bool HasData() const { return !this->data.empty(); }

private:
	std::span<const uint8_t> Take(size_t bytes)
	{
		if (bytes > this->data.size()) throw QVXDByteReaderSignal();
		const std::span<const uint8_t> taken = this->data.first(bytes);
		this->data = this->data.subspan(bytes);
		return taken;
	}

	std::span<const uint8_t> data;
};

/* Where the loader is. */

extern std::vector<std::unique_ptr<GRFFile>> _grf_files; ///< of the latest loading, in its order
extern GRFFile *_cur_grffile;                            ///< null while one file is looked at alone
extern GRFConfig *_cur_grfconfig;
extern uint8_t _file_index; ///< the slot of the file that is read
extern GrfLoadingStage _cur_stage;
extern SpriteID _cur_spriteid; ///< the next free number for pictures that files add
extern uint32_t _nfo_line;     ///< the record that is read, counted from 1; messages tell it

constexpr int SKIP_REST_OF_FILE = -1;
extern int _skip_sprites; ///< records that are left out from here on

/** Tells about the file that is read; `severity` is the level from which on it is shown, 0 always. */
void grfmsg(int severity, const char *format, ...) PRINTF_LIKE(2, 3);

/** A file takes no part from here on. With a message, the player can read why. */
void DisableGrf(GRFConfig &config, StringID message = 0);
/** The game has no room for all that a file brings. It does without the rest, and the player can read so. */
void TellOfLackOfRoom(uint32_t grfid);
/**
 * A file that the one that is read asks about, or null. In a network game those of this player alone don't count, and
 * take no part from here on: games must be the same for all.
 */
GRFConfig *GetGRFConfigToAsk(uint32_t grfid, uint32_t mask = 0xFFFFFFFF);
/** The loaded file with this number, or null. */
GRFFile *GetFileByGRFID(uint32_t grfid);

/** What files ask for is a parameter below, a variable of the game from here on. */
constexpr uint8_t FIRST_VARIABLE = 0x80;
constexpr uint8_t VAR_GRFID = 0x88; ///< conditions ask about other files by it
/** A parameter or variable. `value` is what a condition compares it with; flags take their word's number out of it. */
uint32_t GetParamVal(uint8_t param, uint32_t *value = nullptr);

/** A record of any file. */
struct GRFLocation {
	uint32_t grfid;
	uint32_t line;

	auto operator<=>(const GRFLocation &) const = default;
};
/** Actions that have been changed by the one before them, and are read in the place of those in the file. */
extern std::map<GRFLocation, std::vector<uint8_t>> _grf_line_to_action6_sprite_override;

/** Reads the next record, as far as the file goes; false when it is a picture or the end. */
bool ReadAction(std::vector<uint8_t> &data);
/**
 * Takes the next records of the file as pictures with the numbers from `first` on. Returns how many there are: files
 * can announce more than they hold.
 */
unsigned LoadSprites(SpriteID first, unsigned count);

/** Reads a file in one stage. */
void LoadNewGRFFile(GRFConfig *config, unsigned file_index, GrfLoadingStage stage);

/* The game's tables: before the first file, and after the last one. */

/**
 * While it lives, it is the first day of the game for all players of a network game, with the settings of that day, so
 * that files see the same.
 */
class StartOfGameTime {
public:
	StartOfGameTime();
	~StartOfGameTime();
	StartOfGameTime(const StartOfGameTime &) = delete;
	StartOfGameTime &operator=(const StartOfGameTime &) = delete;

private:
	Date date;
	DateFract date_fract;
	uint16_t tick_counter;
	uint8_t display_opt;
	std::unique_ptr<const GameSettings> settings; ///< null where they stay
};

void ResetNewGRFData();
/** Numbers that files share are free again. */
void ForgetReservations();
/** Wagons no longer look different behind the engines that a file named last. */
void ForgetLastEngines();
/** Sounds that never came are no longer waited for. */
void ForgetAnnouncedSounds();
void AfterLoadGRFs();
/** Sets the prices that files multiplied: for the whole game, or for the file's own vehicles. */
void FinalisePriceBaseMultipliers();
/** Finds out what each engine can be refitted to; who is sold without a cargo takes the first of them. */
void FinaliseRefitMasks();
/** Gives the shapes of the coast that no file brought the nearest picture there is. */
void CompleteShores();

/** What an action does in a stage; the reader stands behind the action's number. */
using ActionHandler = void(ByteReader &);

ActionHandler GRFUnsafe; ///< a static file may not do this

ActionHandler SafeChangeInfo, ReserveChangeInfo, FeatureChangeInfo;
ActionHandler SkipAct1, NewSpriteSet;
ActionHandler NewSpriteGroup;
ActionHandler FeatureMapSpriteGroup;
ActionHandler FeatureNewName, TranslateGRFStrings;
ActionHandler SkipAct5, GraphicsNew;
ActionHandler CfgApply;
ActionHandler SkipIf;
ActionHandler ScanInfo, GRFInfo;
ActionHandler SkipActA, SpriteReplace;
ActionHandler GRFLoadError;
ActionHandler GRFComment;
ActionHandler SafeParamSet, ParamSet;
ActionHandler SafeGRFInhibit, GRFInhibit;
ActionHandler FeatureTownName;
ActionHandler DefineGotoLabel;
ActionHandler SkipAct11, GRFSound;
ActionHandler SkipAct12, LoadFontGlyph;

/* Blocks of data that an action announced. */

void GRFDataBlock(ByteReader &reader);
void GRFImportBlock(ByteReader &reader);
