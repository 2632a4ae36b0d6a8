/*
 * Turns notes, in whatever order they come, into the bytes of a MIDI file. Each note becomes two
 * events with absolute times; these are sorted, and only then written with the time since the
 * event before. The track gets a record of its own, since its size has to be written ahead of it.
 */
#include "midi.h"

#include <algorithm>
#include <tuple>

#include "pack/record.h"

namespace song {

namespace {

struct Event {
	int time;
	int order; ///< notes end before others begin at the same time
	uint8_t status, first, second;
	auto Key() const { return std::tie(this->time, this->order, this->status, this->first); }
};

/** High byte first, unlike everything else the game reads. */
void BigEndian(pack::Record &record, uint32_t value, int bytes)
{
	while (bytes-- > 0) record.Byte(static_cast<int>(value >> 8 * bytes));
}

/** Seven bits a byte; all but the last have bit 7 set. */
void VariableLength(pack::Record &record, uint32_t value)
{
	// For example 200 is written as 129 and 72: 200 / 128 = 1 with bit 7 set, then the remaining
	// 72.
	if (value >= 128) {
		for (int shift = value >= 1 << 21 ? 21 : value >= 1 << 14 ? 14 : 7; shift > 0; shift -= 7) {
			record.Byte(static_cast<int>(value >> shift & 127) | 128);
		}
	}
	record.Byte(static_cast<int>(value & 127));
}

} // namespace

std::vector<uint8_t> MidiFile(const std::vector<Part> &parts, std::vector<Note> notes, int beats_per_minute)
{
	constexpr int PROGRAM = 0xC0, CONTROL = 0xB0, NOTE_ON = 0x90, NOTE_OFF = 0x80, VOLUME = 7, PAN = 10;
	pack::Record track;
	track.Byte(0).Byte(0xFF).Byte(0x51).Byte(3);
	// Microseconds for a beat: a tempo of 120 gives 500000. Three bytes hold the result from 4
	// beats a minute up.
	BigEndian(track, static_cast<uint32_t>(60000000 / beats_per_minute), 3);
	for (const Part &part : parts) {
		track.Byte(0).Byte(PROGRAM | part.channel).Byte(part.program);
		track.Byte(0).Byte(CONTROL | part.channel).Byte(VOLUME).Byte(part.volume);
		track.Byte(0).Byte(CONTROL | part.channel).Byte(PAN).Byte(part.pan);
	}

	std::vector<Event> events;
	for (const Note &note : notes) {
		const uint8_t channel = static_cast<uint8_t>(note.channel), key = static_cast<uint8_t>(note.key);
		events.push_back(
			{note.start, 1, static_cast<uint8_t>(NOTE_ON | channel), key, static_cast<uint8_t>(note.strength)});
		// A note lasts at least a tick. With no length its end would sort before its own
		// beginning, and the key would go on sounding.
		events.push_back({note.start + std::max(1, note.length), 0, static_cast<uint8_t>(NOTE_OFF | channel), key, 0});
	}
	std::stable_sort(events.begin(), events.end(), [](const Event &a, const Event &b) { return a.Key() < b.Key(); });
	int now = 0;
	for (const Event &event : events) {
		VariableLength(track, static_cast<uint32_t>(event.time - now));
		track.Byte(event.status).Byte(event.first).Byte(event.second);
		now = event.time;
	}
	VariableLength(track, TICKS_PER_BEAT); // let the last note ring
	track.Byte(0xFF).Byte(0x2F).Byte(0);

	pack::Record file;
	file.Raw("MThd");
	BigEndian(file, 6, 4);
	BigEndian(file, 0, 2); // one track
	BigEndian(file, 1, 2);
	BigEndian(file, TICKS_PER_BEAT, 2);
	file.Raw("MTrk");
	BigEndian(file, static_cast<uint32_t>(track.bytes.size()), 4);
	return file.Raw(track.bytes).bytes;
}

} // namespace song
