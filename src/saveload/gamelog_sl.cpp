/**
 * The log of a game in savegames: actions, each with its changes, and each row of them ended by a byte.
 */
#include "command/gamelog.h"

#include "saveload/chunk.h"

using enum FileType;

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
static_assert(std::size(_glog_desc) == std::variant_size_v<LoggedChange>);

static void Save_GLOG()
{
	for (LoggedAction &action : _gamelog_action) {
		SlNumber("action", -1, U8, action.type);
		SlObject(&action, _glog_action_desc);
		for (LoggedChange &change : action.changes) {
			SlNumber("change", -1, U8, change.index());
			std::visit([&change](auto &record) { SlObject(&record, _glog_desc[change.index()]); }, change);
		}
		SlNumber("end", -1, U8, END);
	}
	SlNumber("end", -1, U8, END);
}

static constexpr ChunkHandler HANDLERS[] = {{"GLOG", CH_RIFF, Save_GLOG}};
const ChunkTable _gamelog_chunk_handlers = HANDLERS;
