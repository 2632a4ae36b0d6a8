/** Songs are written by hand: they must be played as written, and a slip must lead back to its line. */
#include <gtest/gtest.h>

#include <cstdint>
#include <filesystem>

#include "support/paths.h"
#include "support/run_program.h"
#include "support/temp_directory.h"

namespace {

constexpr char HEAD[] = "title Test\ntempo 120\nstyle march\nlead 73\norder A B\nend C\n";

/** Makes a song of this text. */
ProgramRun Arrange(const TempDirectory &folder, const std::string &text)
{
	folder.Write("songs/theme.txt", text);
	const std::string program = std::filesystem::path(DRAW_ART).parent_path() / "make_songs";
	return RunShell(Quoted(program) + " " + Quoted(folder.path) + " " + Quoted(folder.path));
}

/** The notes that one channel begins, as "eighth:key". */
std::string Notes(const std::string &midi, int channel)
{
	// The first event follows 14 bytes of file header and 8 of track header.
	constexpr int TICKS_PER_EIGHTH = 48, FIRST_EVENT = 22;
	std::string notes;
	int time = 0;
	for (size_t at = FIRST_EVENT; at < midi.size();) {
		const auto byte = [&](size_t offset) { return static_cast<uint8_t>(midi[at + offset]); };
		int delta = 0;
		// Times come in groups of 7 bits, and a set top bit means that more follow: 0x81 0x40 is
		// 128 + 64 = 192 ticks, or 4 eighths.
		for (; byte(0) > 127; at++) delta = (delta | (byte(0) & 127)) << 7;
		time += delta | byte(0);
		at++;
		if (byte(0) == (0x90 | channel))
			notes += std::to_string(time / TICKS_PER_EIGHTH) + ":" + std::to_string(byte(1)) + " ";
		// Meta events carry their own length, a change of instrument has 2 bytes, the others here
		// 3.
		at += byte(0) == 0xFF ? 3 + byte(2) : byte(0) >> 4 == 0xC ? 2 : 3;
	}
	return notes;
}

} // namespace

TEST(Songs, ArePlayedAsWritten)
{
	constexpr char SECTIONS[] = R"(
[A]
silent second
chords C               | G7
lead   c3 d e4-        | e2 z2 Bb,2 c#'2
second E8              | F8

[B] like A
raise  2
lead   =               | g8
)";
	const TempDirectory folder;
	const ProgramRun run = Arrange(folder, HEAD + std::string(SECTIONS));
	ASSERT_EQ(run.output, "");
	const std::string midi = folder.Read("quarvex_theme.mid");
	// The tied e sounds once, at 4. Section B begins at 16, takes over the bar marked "=" and
	// raises everything by 2, so c returns as 74 and the g becomes 81.
	EXPECT_EQ(Notes(midi, 0), "0:72 3:74 4:76 12:58 14:85 16:74 19:76 20:78 24:81 ");
	// The second voice is silent in A, so its first note is the raised e of B.
	EXPECT_EQ(Notes(midi, 1), "16:66 24:67 ");
}

TEST(Songs, TellWhereASlipIs)
{
	const struct {
		const char *section, *complaint;
	} slips[] = {
		{"chords C\nlead c4 d3", "theme.txt:9: error: bar 'c4 d3' has 7 eighths in place of 8"},
		{"chords C | F\nlead c8", "theme.txt:9: error: 1 bars over 2 bars of chords"},
		{"chords H", "theme.txt:8: error: 'H' is no chord"},
		{"chords C\nlead =", "theme.txt:9: error: '=' has no bar to repeat"},
		{"chords C\nsilnet drums", "theme.txt:9: error: a section has no 'silnet'"},
		{"chords C\nband loud", "theme.txt:9: error: the band has no 'loud'"},
	};
	const TempDirectory folder;
	for (const auto &[section, complaint] : slips) {
		const ProgramRun run = Arrange(folder, std::string(HEAD) + "[A]\n" + section + "\n");
		EXPECT_NE(run.status, 0);
		EXPECT_NE(run.output.find(complaint), std::string::npos) << run.output;
	}
}
