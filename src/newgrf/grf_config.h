/**
 * Add-on files: which ones there are, and which ones a game uses in which order.
 *
 * Invariant: a list holds each add-on once, whatever its version.
 */
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/enum_type.h"
#include "base/md5.h"
#include "base/strings_type.h"

constexpr unsigned MAX_GRF_PARAMS = 128;

/** An add-on by its number, and its exact version by the MD5 sum of the file. */
struct GRFIdentifier {
	uint32_t grfid = 0; ///< the file's four bytes, the first one lowest; people read them swapped
	Md5Digest md5sum = {};

	bool operator==(const GRFIdentifier &) const = default;
};

enum GRFConfigFlags : uint8_t {
	GRF_FLAG_NONE = 0x00,
	GRF_FLAG_SYSTEM = 0x01,     ///< belongs to the base pictures
	GRF_FLAG_UNSAFE = 0x02,     ///< cannot be static
	GRF_FLAG_STATIC = 0x04,     ///< changes only what this player sees: used in every game, saved in none
	GRF_FLAG_COMPATIBLE = 0x08, ///< another version stands in for the one that is missing
	GRF_FLAG_COPY = 0x10,       ///< known from a server's list only
	GRF_FLAG_INIT_ONLY = 0x20,  ///< not used now, but shown
	GRF_FLAG_RESERVED = 0x40,   ///< has taken its numbers
};
DECLARE_ENUM_AS_BIT_SET(GRFConfigFlags)

enum GRFConfigStatus : uint8_t {
	GRF_STATUS_UNKNOWN,
	GRF_STATUS_DISABLED,
	GRF_STATUS_NOT_FOUND,
	GRF_STATUS_INITIALISED,
	GRF_STATUS_ACTIVATED,
};

/** Faults that show while an add-on is used; each is reported once. */
enum GRFBugs : uint32_t {
	GBUG_NONE = 0x0,
	GBUG_VEH_LENGTH = 0x1,        ///< a vehicle changed its length on the way
	GBUG_VEH_REFIT = 0x2,         ///< articulated parts cannot be refitted as announced
	GBUG_VEH_POWERED_WAGON = 0x4, ///< a wagon got or lost its power on the way
};
DECLARE_ENUM_AS_BIT_SET(GRFBugs)

/** What an add-on had to say while it was loaded. */
struct GRFError {
	std::string custom_text; ///< takes the place of `message`
	std::string extra_text;  ///< shown inside of it
	StringID message = 0;
	StringID severity = 0;
	uint8_t num_message_params = 0;
	std::array<uint32_t, 2> message_params = {};

	GRFError() = default;
	GRFError(StringID severity, StringID message) : message(message), severity(severity) {}
};

struct GRFConfig : GRFIdentifier {
	std::string filename; ///< below the data folders
	std::string name;     ///< what the file calls itself
	std::string info;
	std::optional<GRFError> error;
	GRFConfigFlags flags = GRF_FLAG_NONE;
	GRFConfigStatus status = GRF_STATUS_UNKNOWN;
	GRFBugs bugs = GBUG_NONE;
	std::array<uint32_t, MAX_GRF_PARAMS> param = {};
	uint8_t num_params = 0;
	bool windows_palette = false; ///< drawn for the other order of colours

	explicit GRFConfig(std::string filename = {}) : filename(std::move(filename)) {}

	/** Whether it is the program's own extra file. */
	bool IsQuarvexBaseGRF() const;
};

using GRFConfigList = std::vector<std::unique_ptr<GRFConfig>>;

extern GRFConfigList _all_grfs;          ///< what is installed, by name
extern GRFConfigList _grfconfig;         ///< what the running game uses, in the order of loading
extern GRFConfigList _grfconfig_newgame; ///< what the next game uses
extern GRFConfigList _grfconfig_static;  ///< what every game uses

enum GRFListMatch : uint8_t {
	GRF_LIST_ALL_GOOD,
	GRF_LIST_COMPATIBLE, ///< some are there in another version
	GRF_LIST_NOT_FOUND,
};

/** Looks again which add-ons are installed. */
void ScanNewGRFFiles();
/** Reads what a file tells of itself; false when it is no use. */
bool FillGRFDetails(GRFConfig *config, bool is_static);

/** An installed add-on, in any version without `md5sum`; or null. */
const GRFConfig *FindGRFConfig(uint32_t grfid, const Md5Digest *md5sum = nullptr);
/** An add-on of the running game, or null. */
GRFConfig *GetGRFConfig(uint32_t grfid, uint32_t mask = 0xFFFFFFFF);
inline constexpr std::string_view UNKNOWN_GRF_NAME = "<Unknown>";
/**
 * The name of an add-on that is not installed, as the network told it. Null when it is unknown and not to be created.
 * It is there until the next is created.
 */
std::string *FindUnknownGRFName(uint32_t grfid, const Md5Digest &md5sum, bool create);

void CopyGRFConfigList(GRFConfigList &dst, const GRFConfigList &src, bool init_only);
void AppendToGRFConfigList(GRFConfigList &list, std::unique_ptr<GRFConfig> config);
void AppendStaticGRFConfigs(GRFConfigList &list);
void RemoveDuplicatesFromGRFConfigList(GRFConfigList &list);
/** The running game gets the next game's add-ons, only to be shown unless `defaults`. */
void ResetGRFConfig(bool defaults);
/** Finds the files of a loaded game. */
GRFListMatch IsGoodGRFConfigList();
/** The parameters with blanks in between. */
std::string GRFBuildParamList(const GRFConfig &config);
