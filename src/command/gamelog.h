/**
 * The log of a game: what a report about an odd savegame must tell.
 *
 * It is saved with the game and tells which versions of the program, which add-ons and settings it has seen, and which
 * cheats. What belongs together is one action: open it, log its changes, close it. Outside an action nothing is logged.
 */
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "base/md5.h"
#include "command/savegame_type.h"
#include "newgrf/grf_config.h"

/** Saved with the actions. */
enum GamelogActionType : uint8_t {
	GLAT_START,
	GLAT_LOAD,
	GLAT_GRF,
	GLAT_CHEAT,
	GLAT_SETTING,
	GLAT_GRFBUG,
	GLAT_EMERGENCY, ///< saved while the program crashed
	GLAT_END,
	GLAT_NONE = 255,
};

struct LoggedMode {
	uint8_t mode = 0; ///< GameMode
	uint8_t landscape = 0;
};
struct LoggedRevision {
	std::array<char, 15> text = {}; ///< the version as people read it, cut and ended by 0
	uint32_t newgrf = 0;            ///< as add-ons read it
	uint16_t savegame_version = 0;
	uint8_t modified = 0;
};
struct LoggedOldVersion {
	uint32_t type = 0; ///< SavegameType
	uint32_t version = 0;
};
struct LoggedSetting {
	std::string name;
	int32_t old_value = 0;
	int32_t new_value = 0;
};
struct LoggedGRFAdd {
	GRFIdentifier ident;
};
struct LoggedGRFRemove {
	uint32_t grfid = 0;
};
struct LoggedGRFCompatible {
	GRFIdentifier ident; ///< of the one that stands in
};
struct LoggedGRFParameters {
	uint32_t grfid = 0;
};
struct LoggedGRFMove {
	uint32_t grfid = 0;
	int32_t offset = 0; ///< places; negative: to the front
};
struct LoggedGRFBug {
	uint64_t data = 0; ///< the add-on's number of the engine
	uint32_t grfid = 0;
	uint8_t bug = 0; ///< there is one kind: a vehicle changed its length outside a depot
};
struct LoggedEmergency {};

/** The place of an alternative is its number in savegames. */
using LoggedChange = std::variant<LoggedMode, LoggedRevision, LoggedOldVersion, LoggedSetting, LoggedGRFAdd,
	LoggedGRFRemove, LoggedGRFCompatible, LoggedGRFParameters, LoggedGRFMove, LoggedGRFBug, LoggedEmergency>;

struct LoggedAction {
	GamelogActionType type = GLAT_NONE;
	uint16_t tick = 0; ///< of its first change
	std::vector<LoggedChange> changes;
};

/** Actions without changes are not kept. */
extern std::vector<LoggedAction> _gamelog_action;

void GamelogStartAction(GamelogActionType type);
void GamelogStopAction();
void GamelogReset();

void GamelogRevision();
void GamelogMode();
void GamelogOldver(SavegameType type, uint32_t version);

/* These two log only what differs from the last time. */
void GamelogTestRevision();
void GamelogTestMode();

/* Add-ons. Static ones and those that are not installed are not logged. */
void GamelogGRFAddList(const GRFConfigList &list);
void GamelogGRFRemove(uint32_t grfid);
void GamelogGRFCompatible(const GRFIdentifier &ident);
/** Logs what was added, removed, replaced and moved between two lists. */
void GamelogGRFUpdate(const GRFConfigList &old_list, const GRFConfigList &new_list);
/** Logs a bug of an engine, an action of its own; false when it is known already. */
bool GamelogGRFBugReverse(uint32_t grfid, uint16_t internal_id);
/** The checksum of the file with which the game began; false when the log doesn't know it. */
bool GamelogGetOriginalGRFMD5Checksum(uint32_t grfid, Md5Digest &md5sum);

/**
 * The value of a setting before its first change; nothing when it is still the same. A scenario's author may have
 * changed it before: the game begins when that is played.
 */
std::optional<int32_t> GamelogGetFirstValue(std::string_view setting);

/** Logs, as an action of its own, that a crash is saving the game. */
void GamelogEmergency();
/** Whether the game was ever saved by a crash. */
bool GamelogTestEmergency();

using GamelogPrintProc = std::function<void(const std::string &line)>;
void GamelogPrint(const GamelogPrintProc &proc);
void GamelogPrintDebug(int level);
