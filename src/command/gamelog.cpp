/** Writing the log of a game, and looking up what it holds. */
#include "command/gamelog.h"

#include <algorithm>
#include <cstring>

#include "base/bitmath_func.h"
#include "base/date_func.h"
#include "base/log.h"
#include "base/version.h"
#include "settings/changed.h"
#include "settings/game_mode.h"
#include "settings/game_rules.h"
#include "settings/setting_desc.h"

// Collects the history of a game as a list of actions, each holding the changes logged while it
// was open, and answers questions from that list. Opening an action just remembers its type; the
// first change that reaches `GamelogChange` appends the entry, and later ones join it until the
// action is closed. So callers open an action, log, and close it, while the functions for a
// setting, a crash or an engine's bug do all three themselves. The lookups walk the whole list,
// and the test functions use them to log a state again when it differs from the last one recorded.
std::vector<LoggedAction> _gamelog_action;

static GamelogActionType _gamelog_action_type = GLAT_NONE; ///< of the open action
static bool _action_has_changes = false;                   ///< the open action is the last of the log

// Adds nothing to the log yet, so an action in which nothing happens leaves no trace.
void GamelogStartAction(GamelogActionType type) { _gamelog_action_type = type; }

void GamelogStopAction()
{
	// Read before the flags are cleared: the log is printed when this action added something to
	// it.
	const bool print = _action_has_changes;
	_gamelog_action_type = GLAT_NONE;
	_action_has_changes = false;
	if (print) GamelogPrintDebug(5);
}

void GamelogReset()
{
	_gamelog_action.clear();
	// The list is empty now, so the next change must not look for its action at the end of it. The
	// type stays: an action that is open goes on, and its next change starts a new entry.
	_action_has_changes = false;
}

static void GamelogChange(LoggedChange change)
{
	// The first change of an action creates its entry, with the tick of this moment. As long as
	// the flag is set the list has a last entry, which `back()` below relies on.
	if (!_action_has_changes) {
		if (_gamelog_action_type == GLAT_NONE) return;
		_gamelog_action.push_back({.type = _gamelog_action_type, .tick = _tick_counter});
		_action_has_changes = true;
	}
	_gamelog_action.back().changes.push_back(std::move(change));
}

/** The last change of a kind, or null. */
template <class T>
static const T *FindLastChange()
{
	// Points into the log itself, so it must not be used after another change was logged: the
	// vectors may have moved their contents.
	const T *last = nullptr;
	for (const LoggedAction &action : _gamelog_action) {
		for (const LoggedChange &change : action.changes) {
			if (const T *found = std::get_if<T>(&change)) last = found;
		}
	}
	return last;
}

/* Program and game. */

void GamelogRevision()
{
	LoggedRevision revision{
		.newgrf = _quarvex_newgrf_version,
		.savegame_version = SAVEGAME_VERSION,
		.modified = _quarvex_revision_modified,
	};
	// Copies at most 14 of the 15 characters. The array starts as zeros, so the last one stays 0
	// even when the version is longer.
	std::strncpy(revision.text.data(), _quarvex_revision, revision.text.size() - 1);
	GamelogChange(revision);
}

void GamelogTestRevision()
{
	const LoggedRevision *last = FindLastChange<LoggedRevision>();
	// Compares the first 14 characters, as many as the log keeps. With the full text, a longer
	// version would differ from its own entry each time and be logged again and again.
	const bool same = last != nullptr && last->modified == _quarvex_revision_modified &&
					  last->newgrf == _quarvex_newgrf_version &&
					  std::strncmp(last->text.data(), _quarvex_revision, last->text.size() - 1) == 0;
	if (!same) GamelogRevision();
}

void GamelogMode() { GamelogChange(LoggedMode{static_cast<uint8_t>(_game_mode), GetClimate()}); }

void GamelogTestMode()
{
	const LoggedMode *last = FindLastChange<LoggedMode>();
	const bool same = last != nullptr && last->mode == _game_mode && last->landscape == GetClimate();
	if (!same) GamelogMode();
}

void GamelogOldver(SavegameType type, uint32_t version) { GamelogChange(LoggedOldVersion{type, version}); }

static void GamelogSetting(const std::string &name, int32_t old_value, int32_t new_value)
{
	GamelogChange(LoggedSetting{name, old_value, new_value});
}

void RecordSettingChange(const char *key, int32_t old_value, int32_t new_value)
{
	if (new_value == old_value) return;
	GamelogStartAction(GLAT_SETTING);
	GamelogSetting(key, old_value, new_value);
	GamelogStopAction();
}

std::optional<int32_t> GamelogGetFirstValue(std::string_view setting)
{
	std::optional<int32_t> first;
	for (const LoggedAction &action : _gamelog_action) {
		for (const LoggedChange &change : action.changes) {
			// A new mode starts the search afresh. With 3 -> 5, a change of mode, 5 -> 7 and 7 ->
			// 9 in the log, the answer is 5: the 3 is forgotten, and the last change finds a value
			// already there.
			if (std::holds_alternative<LoggedMode>(change)) first.reset();
			const LoggedSetting *logged = std::get_if<LoggedSetting>(&change);
			if (logged != nullptr && logged->name == setting && !first.has_value()) first = logged->old_value;
		}
	}
	return first;
}

void GamelogEmergency()
{
	// The crash may have come in the middle of another action. That one is closed first, so that
	// the emergency gets an entry with its own type.
	if (_gamelog_action_type != GLAT_NONE) GamelogStopAction();
	GamelogStartAction(GLAT_EMERGENCY);
	GamelogChange(LoggedEmergency{});
	GamelogStopAction();
}

bool GamelogTestEmergency() { return FindLastChange<LoggedEmergency>() != nullptr; }

/* Add-ons. */

static bool IsLoggableGrfConfig(const GRFConfig &config)
{
	return (config.flags & GRF_FLAG_STATIC) == 0 && config.status != GRF_STATUS_NOT_FOUND;
}

static void GamelogGRFAdd(const GRFConfig &config)
{
	if (IsLoggableGrfConfig(config)) GamelogChange(LoggedGRFAdd{config});
}

void GamelogGRFAddList(const GRFConfigList &list)
{
	for (const auto &config : list) GamelogGRFAdd(*config);
}

void GamelogGRFRemove(uint32_t grfid) { GamelogChange(LoggedGRFRemove{grfid}); }
void GamelogGRFCompatible(const GRFIdentifier &ident) { GamelogChange(LoggedGRFCompatible{ident}); }

namespace {

/** The add-ons of a list that are logged. */
class LoggableList {
public:
	// Keeps pointers to the add-ons of the list, which must outlive this object and stay unchanged
	// meanwhile.
	explicit LoggableList(const GRFConfigList &list)
	{
		for (const auto &config : list) {
			if (IsLoggableGrfConfig(*config)) this->grfs.push_back(config.get());
		}
	}

	size_t Size() const { return this->grfs.size(); }
	const GRFConfig &operator[](size_t place) const { return *this->grfs[place]; }

	/** The place of an add-on; the list's size when it isn't there. */
	size_t Find(uint32_t grfid) const
	{
		return std::ranges::find(this->grfs, grfid, &GRFConfig::grfid) - this->grfs.begin();
	}

private:
	std::vector<const GRFConfig *> grfs;
};

void LogDifferences(const GRFConfig &before, const GRFConfig &now)
{
	// The same ID with another checksum is another file standing in. Its parameters may differ
	// too, and then both changes are logged.
	if (before.md5sum != now.md5sum) GamelogGRFCompatible(now);

	const auto end = before.param.begin() + before.num_params;
	const bool same_parameters =
		before.num_params == now.num_params && std::equal(before.param.begin(), end, now.param.begin());
	if (!same_parameters) GamelogChange(LoggedGRFParameters{now.grfid});
}

} // namespace

// Walks both lists side by side. Each round passes an add-on in one of them, or in both when they
// match, so the loop ends. An add-on that moved is passed in one list when the move is logged, and
// silently in the other when its turn comes.
void GamelogGRFUpdate(const GRFConfigList &old_list, const GRFConfigList &new_list)
{
	const LoggableList before(old_list);
	const LoggableList now(new_list);

	size_t o = 0;
	size_t n = 0;
	while (o < before.Size() && n < now.Size()) {
		if (before[o].grfid == now[n].grfid) {
			LogDifferences(before[o], now[n]);
			o++;
			n++;
			continue;
		}

		const size_t old_place = before.Find(now[n].grfid);
		if (old_place < o || old_place == before.Size()) { // it was moved, and that is logged; or it is new
			if (old_place == before.Size()) GamelogGRFAdd(now[n]);
			n++;
			continue;
		}
		const size_t new_place = now.Find(before[o].grfid);
		if (new_place < n || new_place == now.Size()) {
			if (new_place == now.Size()) GamelogGRFRemove(before[o].grfid);
			o++;
			continue;
		}

		/* Both changed their places: the one that went further was moved, and pushed the other. */
		const int32_t down = static_cast<int32_t>(new_place - n);
		const int32_t up = static_cast<int32_t>(old_place - o);
		if (down >= up) {
			GamelogChange(LoggedGRFMove{before[o++].grfid, down});
		} else {
			GamelogChange(LoggedGRFMove{now[n++].grfid, -up});
		}
	}

	// At most one of these two loops has work, as the one above ends when a list is used up. What
	// is found in the other list was moved, and that is logged already.
	for (; o < before.Size(); o++) {
		if (now.Find(before[o].grfid) == now.Size()) GamelogGRFRemove(before[o].grfid);
	}
	for (; n < now.Size(); n++) {
		if (before.Find(now[n].grfid) == before.Size()) GamelogGRFAdd(now[n]);
	}
}

bool GamelogGRFBugReverse(uint32_t grfid, uint16_t internal_id)
{
	// Looks for the same engine first, so a bug that shows up again and again takes one entry.
	for (const LoggedAction &action : _gamelog_action) {
		for (const LoggedChange &change : action.changes) {
			const LoggedGRFBug *bug = std::get_if<LoggedGRFBug>(&change);
			if (bug != nullptr && bug->grfid == grfid && bug->bug == 0 && bug->data == internal_id) return false;
		}
	}

	GamelogStartAction(GLAT_GRFBUG);
	GamelogChange(LoggedGRFBug{internal_id, grfid, 0});
	GamelogStopAction();
	return true;
}

bool GamelogGetOriginalGRFMD5Checksum(uint32_t grfid, Md5Digest &md5sum)
{
	// Searches from the newest entry back, so for an add-on that was added twice the later one
	// counts. Replacements by compatible files are other changes and don't alter the answer.
	// `md5sum` is left alone when nothing is found.
	for (auto action = _gamelog_action.rbegin(); action != _gamelog_action.rend(); ++action) {
		for (auto change = action->changes.rbegin(); change != action->changes.rend(); ++change) {
			const LoggedGRFAdd *added = std::get_if<LoggedGRFAdd>(&*change);
			if (added == nullptr || added->ident.grfid != grfid) continue;
			md5sum = added->ident.md5sum;
			return true;
		}
	}

	DEBUG(grf, 0,
		"The NewGRF with GRF ID %08X is not listed in the game's log. Can't recover the original MD5 checksum.",
		ByteSwap(grfid));
	return false;
}
