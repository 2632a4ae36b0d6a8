/**
 * Makes the headers with the constants of texts, pictures and sounds.
 *
 * Almost every source includes one of them. So a header is written only when a constant changed: who corrects a wording
 * does not compile the house again, and the comment beside the constant follows with the next number.
 */
#include "tools/catalogue/headers.h"

#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

#include "tools/catalogue/language.h"
#include "tools/catalogue/texts.h"

namespace catalogue {

/** A header without its comments: what the compiler sees. */
static std::string Constants(std::istream &header)
{
	std::string constants;
	// Cuts at two spaces and the comment sign, just as Comment writes them; the two must change
	// together. Where the sign isn't found, `find` gives npos and the whole line stays. Other
	// comments, such as the model names behind `//` in the engine table, count as content.
	for (std::string line; std::getline(header, line);) constants += line.substr(0, line.find("  ///<")) + "\n";
	return constants;
}

static void WriteHeader(const std::string &path, const std::string &content)
{
	std::ifstream old(path, std::ios::binary);
	std::istringstream fresh(content);
	// Leaving the file alone keeps its time of change, by which build tools decide what to
	// compile. A file that isn't there yet can't be opened and is written below.
	if (old && Constants(old) == Constants(fresh)) return;

	std::ofstream out(path, std::ios::binary | std::ios::trunc);
	out << content;
	// Closed before the test, because text still in the buffer may fail only when it is flushed,
	// on a full disk for example.
	out.close();
	if (!out) throw SourceError({path, 0}, "can't be written");
}

/** A comment behind a constant; a backslash at its end would swallow the next line. */
static std::string Comment(const std::string &text)
{
	if (text.empty()) return "";
	return "  ///< " + text + (text.back() == '\\' ? "." : "");
}

static std::string Hex(uint32_t number)
{
	char text[16];
	// At least four digits, more if needed: 5 gives 0x0005 and 74565 gives 0x12345. Eight digits,
	// the most for 32 bits, fit the buffer.
	snprintf(text, sizeof(text), "0x%04X", number);
	return text;
}

/** A header for each group of texts. */
static std::map<std::string, std::string> MakeTextHeaders(const std::string &assets)
{
	TextCatalogue catalogue(assets + "/texts.txt");
	std::map<std::string, std::string> english;
	for (const Wording &wording : LanguageFile(assets + "/lang/english.txt").wordings) {
		// The first wording of a name stays, so a form for a case that follows the usual form
		// doesn't replace it in the comment.
		english.emplace(wording.name, wording.text);
	}

	std::map<std::string, std::string> headers;
	for (const Text &text : catalogue.texts) {
		// Asking for a new group creates it with an empty text, and that is how the next line
		// knows to write the head once.
		std::string &header = headers[text.group];
		if (header.empty()) {
			header = "/** Texts from assets/texts.txt. A run of texts is counted from its constant. */\n"
					 "#pragma once\n\n#include \"base/strings_type.h\"\n\n";
		}
		// A made text shows its description in parentheses. A name without English wording gives
		// an empty text here, not an error.
		std::string about = text.made ? "(" + text.shown + ")" : english[text.name];
		if (text.count > 1) about += " (" + std::to_string(text.count) + " texts)";
		if (!text.parameters.empty()) about += " [" + text.parameters + "]";
		header += "constexpr StringID " + text.name + " = " + Hex(text.number) + ";" + Comment(about) + "\n";
	}
	return headers;
}

static std::string MakeSpriteHeader(const std::string &assets)
{
	std::string header =
		"/** Every picture of the game, made from assets/sprites.txt. A run is counted from its constant. */\n"
		"#pragma once\n\n#include <cstdint>\n\n";
	Table table(assets + "/sprites.txt");
	std::map<std::string, Place> names;
	std::set<std::pair<std::string, uint32_t>> pictures; // by files: a climate may paint a base number anew
	for (const Row &row : table.rows) {
		uint32_t first = row.Number("first");
		uint32_t count = row.Number("count");
		for (uint32_t i = 0; i < count; i++) {
			// Each number of a run is claimed singly, so overlapping runs are found: 10 with a
			// count of 3 claims 10, 11 and 12, and a run of the same file from 12 fails.
			if (pictures.emplace(row["file"], first + i).second) continue;
			throw SourceError(row.place, "picture " + std::to_string(first + i) + " is there twice");
		}

		const std::string &name = row["name"];
		// Skipped only after its numbers are claimed, so no other row can use them; it gets no
		// constant, and the name may be repeated.
		if (name == "FREE") continue;
		if (!name.starts_with("SPR_")) throw SourceError(row.place, "a picture's name begins with SPR_");
		if (!names.emplace(name, row.place).second) throw SourceError(row.place, name + " is there twice");
		std::string about = row["picture"];
		if (count > 1) about += " (" + row["count"] + ": " + row["order"] + ")";
		header += "constexpr uint32_t " + name + " = " + std::to_string(first) + ";" + Comment(about) + "\n";
	}
	return header;
}

static std::string MakeSoundHeader(const std::string &assets)
{
	std::string constants, sources;
	Table table(assets + "/sounds.txt");
	std::map<std::string, Place> names;
	for (size_t i = 0; i < table.rows.size(); i++) {
		const Row &row = table.rows[i];
		const std::string &name = row["name"];
		// SOUND_SOURCES is indexed by this number, and its records are added in the order of the
		// rows, so both must agree.
		if (row.Number("number") != i)
			throw SourceError(row.place, "sounds are numbered without a gap, this is " + std::to_string(i));
		if (!name.starts_with("SND_")) throw SourceError(row.place, "a sound's name begins with SND_");
		if (!names.emplace(name, row.place).second) throw SourceError(row.place, name + " is there twice");
		// The number of rows serves as the number of entries: with 10 sounds, entries 0 to 9 pass.
		if (row.Number("entry") >= table.rows.size()) throw SourceError(row.place, "the sample file has no such entry");
		if (row.Number("volume") > 255) throw SourceError(row.place, "a volume is at most 255");
		constants += "constexpr uint16_t " + name + " = " + row["number"] + ";" +
					 Comment(row["sound"] + ": " + row["played_when"]) + "\n";
		sources += "\t{" + row["entry"] + ", " + row["volume"] + "},  ///< " + name + "\n";
	}
	return "/** Every sound effect of the game, made from assets/sounds.txt. */\n"
		   "#pragma once\n\n#include <cstdint>\n\n" +
		   constants +
		   "\n/** Where a built-in sound comes from. */\nstruct SoundSource {\n"
		   "\tuint8_t entry;   ///< place in the sample file\n"
		   "\tuint8_t volume;  ///< 128 is full\n};\n\n"
		   "/** By the number of the sound. */\nconstexpr SoundSource SOUND_SOURCES[] = {\n" +
		   sources + "};\n";
}

void WriteHeaders(const std::string &assets, const std::string &folder)
{
	// Makes `folder` itself too, and accepts folders that exist already.
	std::filesystem::create_directories(folder + "/texts");
	// Each text is complete before its file is opened for writing, so a slip in a catalogue leaves
	// that file as it was. Files written earlier in the run stay.
	for (const auto &[group, header] : MakeTextHeaders(assets)) WriteHeader(folder + "/texts/" + group + ".h", header);
	WriteHeader(folder + "/sprites.h", MakeSpriteHeader(assets));
	WriteHeader(folder + "/sounds.h", MakeSoundHeader(assets));
	WriteHeader(folder + "/engines.inc", MakeEngineTables(assets));
	WriteHeader(folder + "/houses.inc", MakeHouseTables(assets));
	WriteHeader(folder + "/industry_tiles.inc", MakeIndustryTables(assets));
	WriteHeader(folder + "/industry_layouts.inc", MakeIndustryLayouts(assets));
	WriteHeader(folder + "/airports.inc", MakeAirportTables(assets));
	WriteHeader(folder + "/airport_tiles.inc", MakeAirportTiles(assets));
}

} // namespace catalogue
