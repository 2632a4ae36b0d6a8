/*
 * Checks the graphics, sounds and music that the build has made, so the build directory must be
 * filled before these tests run. Records walks through a GRF file and keeps the content of its
 * pseudo records, from which the picture counts are taken and compared with fixed numbers and with
 * the sprite catalogue. The other tests run the tools a second time into a temporary directory to
 * compare the results, and read the song titles from the music description.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "support/run_program.h"
#include "support/temp_directory.h"
#include "tools/catalogue/table.h"

namespace {

/** Counts the records of a GRF file, and checks that its last one ends where the file does. */
class Records {
public:
	explicit Records(const std::string &path, size_t header = 0)
	{
		std::ifstream in(path, std::ios::binary);
		this->bytes.assign(std::istreambuf_iterator<char>(in), {});
		size_t place = header;
		// Two bytes of size and one of type are needed to go on. The closing zero size is
		// therefore not read here: the loop ends when just its two bytes are left.
		while (place + 2 < this->bytes.size()) {
			const size_t size = this->Word(place);
			if (size == 0) break;
			const bool pseudo = this->bytes[place + 2] == 0xFF;
			this->actions.push_back(
				pseudo ? std::vector<uint8_t>(this->bytes.begin() + place + 3, this->bytes.begin() + place + 3 + size)
					   : std::vector<uint8_t>());
			// The size of a pseudo record leaves out the type byte, that of a picture includes it.
			// A pseudo record of size 4 takes 2 + 1 + 4 = 7 bytes, a picture of size 11 takes 13.
			place += pseudo ? size + 3 : size + 2;
		}
		// A size that leads past the end, or a zero size with more bytes behind it, leaves this
		// false.
		this->whole = place + 2 == this->bytes.size();
	}

	std::vector<std::vector<uint8_t>> actions; ///< what pseudo records hold; empty for pictures
	bool whole = false;

private:
	size_t Word(size_t place) const { return this->bytes[place] | this->bytes[place + 1] << 8; }

	std::vector<uint8_t> bytes;
};

const std::string DATA = std::string(BUILD_DIR) + "/data/quarvex_";

} // namespace

TEST(BaseData, HoldsEveryPictureOfTheCatalogue)
{
	const struct {
		const char *name;
		size_t pictures;
	} files[] = {{"base", 4793}, {"logos", 103}, {"arctic", 343}, {"tropical", 558}, {"toyland", 1195}};
	for (const auto &[name, pictures] : files) {
		const Records records(DATA + name + ".grf");
		EXPECT_TRUE(records.whole) << name;
		// Pictures count as well, as empty entries, so this is the number of all records.
		EXPECT_EQ(records.actions.size(), pictures) << name;
	}

	std::map<int, size_t> blocks; // pictures announced for each type of extra graphics
	// The first 7 bytes are the header record that add-ons begin with.
	const Records extra(DATA + "extra.grf", 7);
	EXPECT_TRUE(extra.whole);
	for (const std::vector<uint8_t> &action : extra.actions) {
		if (action.size() < 3 || action.size() > 5 || action[0] != 0x05) continue;
		// A count that doesn't fit in a byte follows 0xFF as a word, low byte first: 0xFF, 0x2C,
		// 0x01 means 300.
		blocks[action[1]] += action[2] == 0xFF ? action[3] | action[4] << 8 : action[2];
	}
	const catalogue::Table table(std::string(SOURCE_DIR) + "/assets/sprites.txt");
	std::map<int, size_t> expected;
	for (const catalogue::Row &row : table.rows) {
		if (row["file"].starts_with("extra:"))
			expected[catalogue::ParseNumber(row["file"].substr(6), row.place)] += row.Number("count");
	}
	// This replaces what the table may have given for the type, it doesn't add to it.
	expected[0x0D] = 4 * 10; // ten shores for each climate; the game has the others
	EXPECT_EQ(blocks, expected);
}

TEST(BaseData, IsSmallAndAlwaysTheSame)
{
	uintmax_t size = 0;
	for (const char *folder : {"data", "gm"}) {
		for (const auto &file : std::filesystem::directory_iterator(std::string(BUILD_DIR) + "/" + folder))
			size += file.file_size();
	}
	EXPECT_LT(size, 8u << 20);

	const TempDirectory again;
	const std::string tools = std::filesystem::path(DRAW_ART).parent_path();
	const auto read = [](const std::filesystem::path &path) {
		std::ifstream in(path, std::ios::binary);
		return std::string(std::istreambuf_iterator<char>(in), {});
	};
	// The descriptions hold the sums of all other files.
	for (const auto &[program, description] : {std::pair{"/draw_art", "data/quarvex.qbg"},
			 {"/make_sounds", "data/quarvex.qbs"}, {"/make_songs", "gm/quarvex.qbm"}}) {
		// Of the three programs, draw_art alone takes the word "set" between its folders.
		const std::string what = program == std::string("/draw_art") ? " set " : " ";
		const std::string assets = SOURCE_DIR + std::string("/assets");
		const ProgramRun run = RunShell(Quoted(tools + program) + " " + Quoted(assets) + what + Quoted(again.path));
		ASSERT_EQ(run.status, 0) << program << run.output;
		EXPECT_EQ(read(again.path / std::filesystem::path(description).filename()),
			read(std::string(BUILD_DIR) + "/" + description));
	}
}

TEST(BaseData, HasASongOfItsOwnForEveryPlaceOfTheLists)
{
	std::ifstream in(std::string(BUILD_DIR) + "/gm/quarvex.qbm");
	std::set<std::string> titles;
	bool is_name = false;
	for (std::string line; std::getline(in, line);) {
		const size_t equals = line.find(" = ");
		if (is_name && equals != std::string::npos) {
			titles.insert(line.substr(equals + 3));
			EXPECT_LE(line.size() - equals - 3, 31u) << "the jukebox would cut " << line;
		}
		// The heading is looked at last, so it decides about the lines after it. Titles go into a
		// set, so two equal ones would make the count below too small.
		if (line.starts_with("[")) is_name = line == "[names]";
	}
	EXPECT_EQ(titles.size(), 31u);
}
