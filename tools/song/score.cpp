/*
 * Arranges a song as one list of notes. ReadScore fetches settings, instruments and style, then
 * lets an Arranger play the sections in the order the song names; a section can be named more than
 * once. For each, the band and the melodies append their notes at the clock `now`, then the
 * section's silences and strength are applied to just these, and the clock moves on. The closing
 * chord is played where the last section ended.
 */
#include "score.h"

#include <algorithm>
#include <map>
#include <sstream>

#include "band.h"
#include "notation.h"
#include "source.h"

namespace song {

namespace {

using catalogue::SourceError;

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
	// Looks only in the section's own lines: a section that is like another does not take over its
	// groove, as it would through Song::Bars.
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

	// Melodies are read before anybody is silenced, so mistakes in the bars of a silent player are
	// still reported.
	void Play(const Section &section)
	{
		const size_t first = this->notes.size();
		const int raise = SectionNumber(section, "raise", 0), strength = SectionNumber(section, "strength", 100);
		const std::vector<Bar> *harmony = this->song.Bars(section, "chords");
		if (harmony == nullptr) throw SourceError(this->song.place, "a section has no chords");
		std::vector<Chord> chords = ReadChords(*harmony, this->beats * this->style.steps);
		// A root is only a place within the octave and wraps: A, 9, raised by 5 is 14 and becomes
		// 2, a D. The keys of melodies are raised without wrapping.
		for (Chord &chord : chords) chord.root = (chord.root + raise) % 12;
		this->band.PlaySection(FindGroove(this->style, section), chords, this->beats * this->style.steps, this->now);
		this->PlayMelody(section, "lead", LEAD, raise, harmony->size());
		this->PlayMelody(section, "second", SECOND, raise, harmony->size());
		Silence(this->notes, first, section);
		// Scaled by per cent: 121 at 80 becomes 96. It stays at 1 or more, since a MIDI note that
		// begins with strength 0 counts as its end.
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
		// The chords set the length of a section, and the clock moves on by them, so a melody has
		// to fill exactly as many bars.
		if (melody->size() != bars) {
			throw SourceError(melody->front().place,
				std::to_string(melody->size()) + " bars over " + std::to_string(bars) + " bars of chords");
		}
		const size_t first = this->notes.size();
		const int length = this->beats * TICKS_PER_BEAT;
		// A new reader for each section and player, so no tie leads from one section into the
		// next.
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

// The setting reads as instrument, volume and pan; the last two may be left out and then keep what
// the caller gave. A first word that is no number leaves 0 in `program` and is refused.
Part ReadPart(const Song &song, const std::string &key, const std::string &otherwise, int channel, int volume, int pan)
{
	std::istringstream stream(song.Get(key, otherwise));
	int program = 1;
	stream >> program;
	if (int value; stream >> value) volume = value;
	if (int value; stream >> value) pan = value;
	if (program < 1 || program > 128) throw SourceError(song.place, "'" + key + "' names no instrument");
	// Songs count instruments from 1, Part from 0: 33 becomes 32.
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
