/**
 * The log of a game in savegames: actions, each with its changes, and each row of them ended by a byte.
 */
#include "command/gamelog.h"

#include "saveload/chunk.h"

using enum FileType;

// Shares one byte with the numbers of actions and changes, so neither may ever reach 255.
static constexpr uint8_t END = 0xFF;

/* clang-format off */

static constexpr auto _glog_action_desc = FieldsOf<LoggedAction>(FIELD(tick, U16));

static constexpr auto _glog_mode_desc = FieldsOf<LoggedMode>(
	FIELD(mode, U8),
	FIELD(landscape, U8));
static constexpr auto _glog_revision_desc = FieldsOf<LoggedRevision>(
	FIELD(text, U8),
	FIELD(newgrf, U32),
	FIELD(savegame_version, U16),
	FIELD(modified, U8));
static constexpr auto _glog_oldver_desc = FieldsOf<LoggedOldVersion>(
	FIELD(type, U32),
	FIELD(version, U32));
static constexpr auto _glog_setting_desc = FieldsOf<LoggedSetting>(
	FIELD(name, TEXT),
	FIELD(old_value, I32),
	FIELD(new_value, I32));
static constexpr auto _glog_grfadd_desc = FieldsOf<LoggedGRFAdd>(
	FIELD(ident.grfid, U32),
	FIELD(ident.md5sum, U8));
static constexpr auto _glog_grfrem_desc = FieldsOf<LoggedGRFRemove>(FIELD(grfid, U32));
static constexpr auto _glog_grfcompat_desc = FieldsOf<LoggedGRFCompatible>(
	FIELD(ident.grfid, U32),
	FIELD(ident.md5sum, U8));
static constexpr auto _glog_grfparam_desc = FieldsOf<LoggedGRFParameters>(FIELD(grfid, U32));
static constexpr auto _glog_grfmove_desc = FieldsOf<LoggedGRFMove>(
	FIELD(grfid, U32),
	FIELD(offset, I32));
static constexpr auto _glog_grfbug_desc = FieldsOf<LoggedGRFBug>(
	FIELD(data, U64),
	FIELD(grfid, U32),
	FIELD(bug, U8));
// With no rows, a change of this kind is its number alone in the file.
static constexpr std::array<SaveLoad, 0> _glog_emergency_desc = {};

/* clang-format on */

/** In the order of `LoggedChange`. */
static constexpr SaveLoadTable _glog_desc[] = {
	_glog_mode_desc,
	_glog_revision_desc,
	_glog_oldver_desc,
	_glog_setting_desc,
	_glog_grfadd_desc,
	_glog_grfrem_desc,
	_glog_grfcompat_desc,
	_glog_grfparam_desc,
	_glog_grfmove_desc,
	_glog_grfbug_desc,
	_glog_emergency_desc,
};
// Stops the build when a kind of change has no rows here. It compares only the counts, so the
// order has to be kept by hand. The place in the variant is also the number in the file, so a new
// kind belongs at the end of both lists; elsewhere it would shift the meaning of numbers already
// saved.
static_assert(std::size(_glog_desc) == std::variant_size_v<LoggedChange>);

/** A change whose record is empty, for each number. */
template <size_t... type>
static LoggedChange MakeChange(size_t wanted, std::index_sequence<type...>)
{
	// `emplace` needs its number at compile time, so the fold compares `wanted` with each possible
	// number and builds only the one that matches: 3 gives an empty `LoggedSetting`. A number that
	// matches none would leave the first alternative, so the caller checks the range before.
	LoggedChange change;
	((wanted == type ? static_cast<void>(change.emplace<type>()) : static_cast<void>(0)), ...);
	return change;
}

/** Tells the kind of a list's next item, END behind the last one. While loading, each item is the last one so far. */
static uint8_t SaveLoadKind(Archive &archive, const char *name, uint8_t kind)
{
	SlNumber(archive, kind == END ? "end" : name, -1, U8, kind);
	return kind;
}

static void SaveLoadChanges(Archive &archive, std::vector<LoggedChange> &changes)
{
	// The list has to be empty when loading starts: new records go to its end, but are filled at
	// `i`, which counts from 0.
	for (size_t i = 0;; i++) {
		const size_t known = i < changes.size() ? changes[i].index() : END;
		const uint8_t type = SaveLoadKind(archive, "change", static_cast<uint8_t>(known));
		if (type == END) return;
		if (archive.IsLoading()) {
			// Must come before the number picks an alternative and a table of rows.
			if (type >= std::size(_glog_desc)) SlErrorCorrupt("Invalid gamelog change");
			// Counted before the list grows, because a change may take a single byte in the file
			// but a whole variant in memory.
			archive.TakeMemory(sizeof(LoggedChange));
			changes.push_back(MakeChange(type, std::make_index_sequence<std::size(_glog_desc)>()));
		}
		// The visit hands over the record inside the variant, not the variant itself. Its type
		// fits the rows because `type` is the variant's own index in both directions.
		std::visit([&](auto &record) { SlObject(archive, &record, _glog_desc[type]); }, changes[i]);
	}
}

static void GLOG(Archive &archive)
{
	for (size_t i = 0;; i++) {
		const uint8_t known = i < _gamelog_action.size() ? uint8_t{_gamelog_action[i].type} : END;
		const uint8_t type = SaveLoadKind(archive, "action", known);
		if (type == END) return;
		if (archive.IsLoading()) {
			if (type >= GLAT_END) SlErrorCorrupt("Invalid gamelog action");
			archive.TakeMemory(sizeof(LoggedAction));
			_gamelog_action.push_back({.type = static_cast<GamelogActionType>(type)});
		}
		SlObject(archive, &_gamelog_action[i], _glog_action_desc);
		SaveLoadChanges(archive, _gamelog_action[i].changes);
	}
}

static constexpr ChunkHandler HANDLERS[] = {{"GLOG", CH_RIFF, GLOG}};
const ChunkTable _gamelog_chunk_handlers = HANDLERS;
