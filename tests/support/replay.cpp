#include "support/replay.h"

#include <cinttypes>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>
#include <stdexcept>
#include <vector>

#include "ai/ai.h"
#include "base/date_func.h"
#include "base/string_func.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/outside.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "company/company_func.h"
#include "network/tick.h"
#include "saveload/saveload_func.h"
#include "settings/game_mode.h"
#include "support/fresh_game.h"
#include "support/game_state.h"
#include "window/window_system.h"

namespace fs = std::filesystem;

namespace {

/** A command that was given, or a game that was saved: then there is a file. */
struct LoggedEvent {
	unsigned date = 0;
	unsigned fract = 0;
	unsigned company = 0;
	CommandContainer command;
	std::string file;

	bool IsNow() const { return this->date == static_cast<unsigned>(_date) && this->fract == _date_fract; }
};

/** Reads a line; false when it tells of something else. */
bool ReadEvent(const std::string &line, LoggedEvent &event)
{
	CommandContainer &c = event.command;
	if (const size_t at = line.find("cmd: "); at != std::string::npos) {
		const int found = std::sscanf(line.c_str() + at, "cmd: %x; %x; %x; %x; %x; %x; %x;", &event.date, &event.fract,
			&event.company, &c.tile, &c.p1, &c.p2, &c.cmd);
		const size_t text = line.find('"') + 1;
		c.text = line.substr(text, line.rfind("\" (") - text); // its name follows in brackets
		return found == 7;
	}
	if (const size_t at = line.find("save: "); at != std::string::npos) {
		int name = 0;
		std::sscanf(line.c_str() + at, "save: %x; %x; %n", &event.date, &event.fract, &name);
		event.file = line.substr(at + name);
		return event.file.starts_with("dmp_cmds_"); // players save over their own games
	}
	return false;
}

/** The last world of the log: the file that holds it as it began, and all that happened since. */
std::vector<LoggedEvent> ReadLog(const fs::path &log)
{
	std::vector<LoggedEvent> events;
	std::ifstream in(log);
	bool is_over = false; // another game was loaded
	for (std::string line; std::getline(in, line);) {
		if (line.find("load: ") != std::string::npos) is_over = true;
		if (line.find("new_map: ") != std::string::npos) {
			is_over = false;
			events.clear();
		}
		LoggedEvent event;
		if (!is_over && ReadEvent(line, event)) events.push_back(event);
	}
	if (events.empty() || events.front().file.empty()) throw std::runtime_error("The log tells of no world.");
	return events;
}

class Replay {
public:
	explicit Replay(const fs::path &folder) : folder(folder) {}
	~Replay() { ResetWindowSystem(); } // each loaded game opens its own

	void Load(const std::string &file)
	{
		_network_dedicated = true; // there a world without companies gets none
		const SaveOrLoadResult result = SaveOrLoad(this->folder / file, SL_LOAD, NO_DIRECTORY);
		_network_dedicated = false;
		if (result != SL_OK) throw std::runtime_error(file + ": " + str_strip_colours(GetSaveLoadErrorString()));
		SetLocalCompany(Company::IsValidID(COMPANY_FIRST) ? COMPANY_FIRST : COMPANY_SPECTATOR);
		AI::KillAll(); // what they did stands in the log
	}

	void PlayUntil(const LoggedEvent &event)
	{
		while (!event.IsNow()) {
			const int before = _date_fract;
			this->companies = Company::GetNumItems();
			StateGameLoop();
			if (_date_fract == before || event.date < static_cast<unsigned>(_date)) {
				throw std::runtime_error("The game was paused, or its date changed, without a command.");
			}
			AI::KillAll();
		}
	}

	void Do(const LoggedEvent &event) const
	{
		const CommandContainer &c = event.command;
		/* The game founds companies for computer players itself, in the middle of a tick. */
		const auto control = ReadCommand(c, CMD_COMPANY_CTRL);
		const bool is_founding = control.has_value() && control->mode == CCM_FOUND_FOR_AI;
		if (is_founding && Company::GetNumItems() > this->companies) return;
		const ActAs company(static_cast<Owner>(event.company));
		DoCommandPInternal(c);
	}

	/** Goes on with a saved game; what was different in it is told by field. */
	std::string CompareWith(const std::string &file)
	{
		const std::map<std::string, std::string> played = State();
		this->Load(file);
		const std::map<std::string, std::string> saved = State();

		std::string differences;
		const auto tell = [&differences](const std::string &field, const std::string &was, const std::string &is) {
			differences += "  " + field + ": " + was + ", played again: " + is + "\n";
		};
		for (const auto &[field, value] : saved) {
			const auto found = played.find(field);
			if (found == played.end()) tell(field, value, "missing");
			if (found != played.end() && found->second != value) tell(field, value, found->second);
		}
		for (const auto &[field, value] : played) {
			if (!saved.contains(field)) tell(field, "missing", value);
		}
		return differences;
	}

private:
	/** Values by the names of their fields. */
	static std::map<std::string, std::string> State()
	{
		std::stringstream state(GameState());
		std::map<std::string, std::string> fields;
		for (std::string line; std::getline(state, line);) {
			const size_t colon = line.find(": ");
			fields[line.substr(0, colon)] = line.substr(colon + 2);
		}
		return fields;
	}

	fs::path folder;
	size_t companies = MAX_COMPANIES; ///< before the last tick
};

} // namespace

std::string ReplayGame(const std::string &log)
{
	if (!PrepareToMakeWorlds()) throw std::runtime_error("The game's pictures are missing: build it first.");
	_game_mode = GM_NORMAL;
	const std::vector<LoggedEvent> events = ReadLog(log);
	Replay replay(fs::absolute(log).parent_path());
	replay.Load(events.front().file);

	int commands = 0;
	int files = 0;
	for (const LoggedEvent &event : std::span(events).subspan(1)) {
		replay.PlayUntil(event);
		if (event.file.empty()) {
			replay.Do(event);
			commands++;
			continue;
		}
		const std::string differences = replay.CompareWith(event.file);
		if (!differences.empty()) return event.file + " differs:\n" + differences;
		files++;
	}
	return str_fmt("%d commands, %d saved games, all the same: %016" PRIx64 "\n", commands, files, StateHash());
}
