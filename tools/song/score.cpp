#include "score.h"

#include <algorithm>
#include <map>
#include <sstream>

#include "band.h"
#include "tools/catalogue/table.h"

namespace song {

namespace {

using catalogue::Place;
using catalogue::SourceError;

constexpr int EIGHTH = TICKS_PER_BEAT / 2;

/** A letter's distance from C, in semitones. */
int Semitone(char letter)
{
	constexpr int FROM_A[] = {9, 11, 0, 2, 4, 5, 7};
	return FROM_A[letter - 'a'];
}

/** What stands between two lines of a melody or of chords. */
struct Bar {
	std::string text;
	Place place;
};

/** What the lines of a section can tell. */
constexpr std::string_view SECTION_LINES[] = {"chords", "lead", "second", "band", "silent", "strength", "raise"};

struct Section {
	std::string like;                              ///< the section whose bars are played where there are none here
	std::map<std::string, std::vector<Bar>> lines; ///< bars by what plays them, and how they are played
};

struct Song {
	std::map<std::string, std::string> settings;
	std::map<std::string, Section> sections;
	Place place;

	std::string Get(const std::string &key, const std::string &otherwise = "") const
	{
		const auto found = this->settings.find(key);
		if (found != this->settings.end()) return found->second;
		if (otherwise.empty()) throw SourceError(this->place, "'" + key + "' is missing");
		return otherwise;
	}
	int Number(const std::string &key, const std::string &otherwise = "") const
	{
		return static_cast<int>(catalogue::ParseNumber(this->Get(key, otherwise), this->place));
	}
	/** What somebody plays in a section; nullptr: nothing. */
	const std::vector<Bar> *Bars(const Section &section, const std::string &who) const
	{
		const auto own = section.lines.find(who);
		if (own != section.lines.end()) return &own->second;
		return section.like.empty() ? nullptr : this->Bars(this->sections.at(section.like), who);
	}
};

/** Adds the bars of a line; '=' is the same bar of `model`. */
void AddBars(std::vector<Bar> &bars, const std::string &text, const std::vector<Bar> *model, const Place &place)
{
	std::istringstream stream(text);
	for (std::string raw; std::getline(stream, raw, '|');) {
		std::string bar(catalogue::Trim(raw));
		if (bar.empty()) continue;
		if (bar == "=") {
			if (model == nullptr || model->size() <= bars.size()) throw SourceError(place, "'=' has no bar to repeat");
			bar = (*model)[bars.size()].text;
		}
		bars.push_back({bar, place});
	}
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
		AddBars(section->lines[key], value, model, place);
	}
	return song;
}

Chord ParseChord(const std::string &text, const Place &place)
{
	static const std::map<std::string, std::vector<int>> KINDS = {
		{"", {0, 4, 7}},
		{"m", {0, 3, 7}},
		{"7", {0, 4, 7, 10}},
		{"m7", {0, 3, 7, 10}},
		{"maj7", {0, 4, 7, 11}},
		{"6", {0, 4, 7, 9}},
		{"m6", {0, 3, 7, 9}},
		{"dim", {0, 3, 6, 9}},
		{"sus", {0, 5, 7}},
		{"aug", {0, 4, 8}},
		{"9", {0, 4, 10, 14}},
	};
	if (text[0] < 'A' || text[0] > 'G') throw SourceError(place, "'" + text + "' is no chord");
	size_t end = 1;
	int root = Semitone(static_cast<char>(text[0] - 'A' + 'a'));
	if (text.size() > 1 && text[1] == '#') root += 1, end = 2;
	if (text.size() > 1 && text[1] == 'b') root += 11, end = 2;
	const auto kind = KINDS.find(text.substr(end));
	if (kind == KINDS.end()) throw SourceError(place, "'" + text + "' is no chord");
	return {root % 12, kind->second};
}

/** The chord of every step of a section. */
std::vector<Chord> ReadChords(const std::vector<Bar> &bars, int steps)
{
	std::vector<Chord> chords;
	Chord chord;
	for (const Bar &bar : bars) {
		std::istringstream stream(bar.text);
		std::vector<std::string> words;
		for (std::string word; stream >> word;) words.push_back(word);
		for (int step = 0; step < steps; step++) {
			const std::string &word = words[static_cast<size_t>(step) * words.size() / steps];
			if (word != "-") chord = ParseChord(word, bar.place);
			chords.push_back(chord);
		}
	}
	return chords;
}

/** Reads the notes of a melody from the text of one bar after the other. */
class MelodyReader {
public:
	MelodyReader(std::vector<Note> &notes, const Style &style, int channel)
		: notes(notes), style(style), channel(channel)
	{
	}

	void ReadBar(const Bar &bar, int start, int length)
	{
		int time = start;
		const char *c = bar.text.c_str();
		while (*c != '\0') {
			if (*c == ' ') {
				c++;
				continue;
			}
			const int key = ReadKey(c, bar.place);
			const int ticks = ReadLength(c);
			const bool tied = *c == '-';
			if (tied) c++;
			this->Add(key, time, ticks, tied);
			time += ticks;
		}
		if (time - start == length) return;
		throw SourceError(bar.place, "bar '" + bar.text + "' has " +
										 std::to_string((time - start) / static_cast<double>(EIGHTH)) +
										 " eighths in place of " + std::to_string(length / EIGHTH));
	}

private:
	static constexpr int REST = -1;

	static int ReadKey(const char *&c, const Place &place)
	{
		const char letter = *c++;
		if (letter == 'z') return REST;
		const bool low = letter >= 'A' && letter <= 'G', middle = letter >= 'a' && letter <= 'g';
		if (!low && !middle) throw SourceError(place, std::string("'") + letter + "' is no note");
		int key = low ? 60 + Semitone(static_cast<char>(letter - 'A' + 'a')) : 72 + Semitone(letter);
		if (*c == '#') key++, c++;
		if (*c == 'b') key--, c++; // notes stand apart, so this is no note
		for (; *c == '\'' || *c == ','; c++) key += *c == '\'' ? 12 : -12;
		return key;
	}

	static int ReadLength(const char *&c)
	{
		int eighths = 0;
		for (; *c >= '0' && *c <= '9'; c++) eighths = 10 * eighths + *c - '0';
		int ticks = (eighths == 0 ? 1 : eighths) * EIGHTH;
		if (*c == '/') ticks /= 2, c++;
		if (*c == '.') ticks += EIGHTH / 2, c++;
		return ticks;
	}

	void Add(int key, int time, int ticks, bool tied)
	{
		const int start = Swing(this->style, time), end = Swing(this->style, time + ticks);
		if (this->held && key == this->held_key) {
			this->notes.back().length = end - this->notes.back().start - BREATH;
		} else if (key != REST) {
			const int accent = time % (2 * TICKS_PER_BEAT) == 0 ? 12 : 0, height = std::clamp((key - 72) / 2, -6, 6);
			this->notes.push_back({start, end - start - BREATH, this->channel, key, 103 + accent + height});
		}
		this->held = tied;
		this->held_key = key;
	}

	std::vector<Note> &notes;
	const Style &style;
	int channel;
	bool held = false;
	int held_key = REST;
};

/** A number that a section gives for itself alone. */
int SectionNumber(const Section &section, const std::string &key, int otherwise)
{
	const auto line = section.lines.find(key);
	if (line == section.lines.end()) return otherwise;
	return static_cast<int>(catalogue::ParseNumber(line->second.front().text, line->second.front().place));
}

/** Takes out the notes from `first` on whose players are silent in the section. */
void Silence(std::vector<Note> &notes, size_t first, const Section &section)
{
	static const std::map<std::string, int> PARTS = {
		{"lead", LEAD}, {"second", SECOND}, {"chords", CHORDS}, {"bass", BASS}, {"drums", DRUMS}};
	if (!section.lines.contains("silent")) return;
	const Bar &silent = section.lines.at("silent").front();
	std::istringstream names(silent.text);
	for (std::string name; names >> name;) {
		if (!PARTS.contains(name)) throw SourceError(silent.place, "nobody plays '" + name + "'");
		const auto rests = [channel = PARTS.at(name)](const Note &note) { return note.channel == channel; };
		notes.erase(std::remove_if(notes.begin() + static_cast<ptrdiff_t>(first), notes.end(), rests), notes.end());
	}
}

const Groove &FindGroove(const Style &style, const Section &section)
{
	const auto line = section.lines.find("band");
	if (line == section.lines.end()) return style.tune;
	const Bar &band = line->second.front();
	if (band.text == "entry") return style.entry;
	if (band.text == "contrast") return style.contrast;
	throw SourceError(band.place, "the band has no '" + band.text + "'");
}

/** Plays a song section by section. */
class Arranger {
public:
	Arranger(const Song &song, const Style &style, std::vector<Note> &notes)
		: song(song), style(style), notes(notes), band(notes, style), beats(song.Number("beats", "4"))
	{
	}

	void Play(const Section &section)
	{
		const size_t first = this->notes.size();
		const int raise = SectionNumber(section, "raise", 0), strength = SectionNumber(section, "strength", 100);
		const std::vector<Bar> *harmony = this->song.Bars(section, "chords");
		if (harmony == nullptr) throw SourceError(this->song.place, "a section has no chords");
		std::vector<Chord> chords = ReadChords(*harmony, this->beats * this->style.steps);
		for (Chord &chord : chords) chord.root = (chord.root + raise) % 12;
		this->band.PlaySection(FindGroove(this->style, section), chords, this->beats * this->style.steps, this->now);
		this->PlayMelody(section, "lead", LEAD, raise, harmony->size());
		this->PlayMelody(section, "second", SECOND, raise, harmony->size());
		Silence(this->notes, first, section);
		for (size_t i = first; i < this->notes.size(); i++)
			this->notes[i].strength = std::clamp(this->notes[i].strength * strength / 100, 1, 127);
		this->now += static_cast<int>(harmony->size()) * this->beats * TICKS_PER_BEAT;
	}

	void End(const Chord &chord) { this->band.End(chord, this->now, this->beats * TICKS_PER_BEAT); }

private:
	void PlayMelody(const Section &section, const std::string &who, int channel, int raise, size_t bars)
	{
		const std::vector<Bar> *melody = this->song.Bars(section, who);
		if (melody == nullptr) return;
		if (melody->size() != bars) {
			throw SourceError(melody->front().place,
				std::to_string(melody->size()) + " bars over " + std::to_string(bars) + " bars of chords");
		}
		const size_t first = this->notes.size();
		const int length = this->beats * TICKS_PER_BEAT;
		MelodyReader reader(this->notes, this->style, channel);
		for (size_t bar = 0; bar < bars; bar++)
			reader.ReadBar((*melody)[bar], this->now + static_cast<int>(bar) * length, length);
		for (size_t i = first; i < this->notes.size(); i++) this->notes[i].key += raise;
	}

	const Song &song;
	const Style &style;
	std::vector<Note> &notes;
	Band band;
	int beats; ///< in a bar
	int now = 0;
};

Part ReadPart(const Song &song, const std::string &key, const std::string &otherwise, int channel, int volume, int pan)
{
	std::istringstream stream(song.Get(key, otherwise));
	int program = 1;
	stream >> program;
	if (int value; stream >> value) volume = value;
	if (int value; stream >> value) pan = value;
	if (program < 1 || program > 128) throw SourceError(song.place, "'" + key + "' names no instrument");
	return {channel, program - 1, volume, pan};
}

} // namespace

Score ReadScore(const std::string &path)
{
	const Song song = ReadSong(path);
	Score score;
	score.title = song.Get("title");
	score.tempo = song.Number("tempo");
	score.parts = {
		ReadPart(song, "lead", "", LEAD, 110, 64),
		ReadPart(song, "second", "1", SECOND, 84, 96),
		ReadPart(song, "chords", "1", CHORDS, 72, 36),
		ReadPart(song, "bass", "33", BASS, 96, 64),
		ReadPart(song, "drums", "1", DRUMS, 84, 64),
	};
	const Style *style = FindStyle(song.Get("style"));
	if (style == nullptr) throw SourceError(song.place, "no style '" + song.Get("style") + "'");

	Arranger arranger(song, *style, score.notes);
	std::istringstream order(song.Get("order"));
	for (std::string name; order >> name;) {
		const auto section = song.sections.find(name);
		if (section == song.sections.end()) throw SourceError(song.place, "no section '" + name + "'");
		arranger.Play(section->second);
	}
	arranger.End(ParseChord(song.Get("end"), song.place));
	return score;
}

} // namespace song
