/*
 * Reads a song's text once from top to bottom into settings and sections. Lines before the first
 * heading are settings, later ones belong to the section opened last. A section can be like an
 * earlier one: '=' copies single bars from there while reading, and Song::Bars looks there later
 * for lines the section lacks altogether.
 */
#include "source.h"

#include <algorithm>
#include <sstream>

namespace song {

using catalogue::Place;
using catalogue::SourceError;

namespace {

/** What the lines of a section can tell. */
constexpr std::string_view SECTION_LINES[] = {"chords", "lead", "second", "band", "silent", "strength", "raise"};

/** Adds the bars of a line; '=' is the same bar of `model`. */
void AddBars(std::vector<Bar> &bars, const std::string &text, const std::vector<Bar> *model, const Place &place)
{
	std::istringstream stream(text);
	for (std::string raw; std::getline(stream, raw, '|');) {
		std::string bar(catalogue::Trim(raw));
		if (bar.empty()) continue;
		if (bar == "=") {
			// The bar about to be added has the index bars.size(), so '=' in third place takes the
			// third bar of the model.
			if (model == nullptr || model->size() <= bars.size()) throw SourceError(place, "'=' has no bar to repeat");
			bar = (*model)[bars.size()].text;
		}
		bars.push_back({bar, place});
	}
}

} // namespace

// An empty `otherwise` counts as none, so no setting can have an empty text as its default.
std::string Song::Get(const std::string &key, const std::string &otherwise) const
{
	const auto found = this->settings.find(key);
	if (found != this->settings.end()) return found->second;
	if (otherwise.empty()) throw SourceError(this->place, "'" + key + "' is missing");
	return otherwise;
}

int Song::Number(const std::string &key, const std::string &otherwise) const
{
	return static_cast<int>(catalogue::ParseNumber(this->Get(key, otherwise), this->place));
}

const std::vector<Bar> *Song::Bars(const Section &section, const std::string &who) const
{
	const auto own = section.lines.find(who);
	if (own != section.lines.end()) return &own->second;
	// `at` finds the section because ReadSong accepts `like` only for names it already knows.
	return section.like.empty() ? nullptr : this->Bars(this->sections.at(section.like), who);
}

Song ReadSong(const std::string &path)
{
	Song song;
	song.place = {path, 0};
	Section *section = nullptr;
	Place place{path, 0};
	for (const std::string &raw : catalogue::ReadLines(path)) {
		place.line++;
		const std::string line(catalogue::Trim(raw));
		if (line.empty() || line[0] == '#') continue;
		if (line[0] == '[') {
			const size_t end = line.find(']');
			std::string like(catalogue::Trim(line.substr(end + 1)));
			if (like.starts_with("like ")) like = like.substr(5);
			if (!like.empty() && !song.sections.contains(like))
				throw SourceError(place, "no section '" + like + "' above");
			// The pointer stays good while more sections come, as a std::map does not move its
			// entries.
			section = &song.sections[line.substr(1, end - 1)];
			section->like = like;
			continue;
		}
		const size_t blank = line.find(' ');
		const std::string key = line.substr(0, blank);
		const std::string value(blank == std::string::npos ? "" : catalogue::Trim(line.substr(blank)));
		if (section == nullptr) {
			song.settings[key] = value;
			continue;
		}
		if (std::ranges::find(SECTION_LINES, key) == std::end(SECTION_LINES))
			throw SourceError(place, "a section has no '" + key + "'");
		const std::vector<Bar> *model =
			section->like.empty() ? nullptr : song.Bars(song.sections.at(section->like), key);
		// A key given again goes on with its bars, so a long melody can take several lines.
		AddBars(section->lines[key], value, model, place);
	}
	return song;
}

} // namespace song
