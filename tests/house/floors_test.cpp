/**
 * The order of the house: who may include whom.
 *
 * Floors and rooms are read from the table in `src/README.md`, so that the page and the code say the same.
 */
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>
#include <string>
#include <vector>

#include <gtest/gtest.h>

#include "support/paths.h"

namespace fs = std::filesystem;

static const fs::path SOURCES = fs::path(SOURCE_DIR) / "src";
static const fs::path TOOLS = fs::path(SOURCE_DIR) / "tools";

/** The highest floor that tools may use: pictures and texts, but nothing of a running game. */
static constexpr int STAGE = 2;
static constexpr int WORLD = 3;

static std::vector<std::string> Lines(const fs::path &file)
{
	std::vector<std::string> lines;
	std::ifstream in(file);
	for (std::string line; std::getline(in, line);) lines.push_back(line);
	return lines;
}

/** The floor of each room and of `main.cpp`: rows of the page that begin with a number, then names in backticks. */
static std::map<std::string, int> Floors()
{
	std::map<std::string, int> floors;
	for (const std::string &line : Lines(SOURCES / "README.md")) {
		if (line.size() < 3 || !line.starts_with("| ") || line[2] < '0' || line[2] > '9') continue;
		std::stringstream cells(line.substr(2));
		std::string floor, rooms, name;
		std::getline(cells, floor, '|');
		std::getline(cells, rooms, '|');
		std::stringstream names(rooms);
		while (std::getline(names, name, '`') && std::getline(names, name, '`')) {
			if (name.ends_with('/')) name.pop_back();
			floors[name] = line[2] - '0';
		}
	}
	return floors;
}

static std::vector<fs::path> FilesBelow(const fs::path &folder)
{
	std::vector<fs::path> files;
	for (const fs::directory_entry &entry : fs::recursive_directory_iterator(folder)) {
		const fs::path extension = entry.path().extension();
		if (extension == ".cpp" || extension == ".h" || extension == ".inc") files.push_back(entry.path());
	}
	return files;
}

struct Include {
	fs::path file;    ///< who includes
	std::string path; ///< what, as written

	std::string Folder() const { return this->path.substr(0, this->path.find('/')); }
	bool OfSameFolder() const { return fs::exists(this->file.parent_path() / this->path); }
};

static std::vector<Include> IncludesBelow(const fs::path &folder)
{
	std::vector<Include> includes;
	for (const fs::path &file : FilesBelow(folder)) {
		for (const std::string &line : Lines(file)) {
			if (!line.starts_with("#include \"")) continue;
			includes.push_back({file, line.substr(10, line.find('"', 10) - 10)});
		}
	}
	return includes;
}

TEST(Floors, NoRoomIncludesUpwards)
{
	const std::map<std::string, int> floors = Floors();
	ASSERT_GT(floors.size(), 30u) << "the table of rooms can't be read";
	for (const Include &include : IncludesBelow(SOURCES)) {
		const std::string room = fs::relative(include.file, SOURCES).begin()->string();
		if (!floors.contains(room)) {
			ADD_FAILURE() << "src/README.md doesn't tell the floor of " << room;
			continue;
		}
		const auto other = floors.find(include.Folder());
		if (other == floors.end() || include.OfSameFolder()) continue;
		EXPECT_GE(floors.at(room), other->second) << include.file << " includes upwards: " << include.path;
	}
}

/** Whether a header describes objects in pools, or what they are made of. */
static bool HoldsRecords(const fs::path &header)
{
	const std::vector<std::string> lines = Lines(header);
	const auto is_record = [](const std::string &line) { return line.find("PoolItem<&") != std::string::npos; };
	return header.filename() == "storage.h" || std::ranges::any_of(lines, is_record);
}

/** The rooms of the world include each other, but what all of them build on stays below their rules. */
TEST(Floors, TypesTileBytesAndRecordsNeedNoRules)
{
	const std::map<std::string, int> floors = Floors();
	for (const Include &include : IncludesBelow(SOURCES)) {
		const auto other = floors.find(include.Folder());
		if (other == floors.end() || other->second != WORLD || !include.path.ends_with(".h")) continue;
		const std::string file = include.file.filename();
		const bool is_type = include.path.ends_with("_type.h");
		if (file.ends_with("_type.h")) {
			EXPECT_TRUE(is_type) << include.file << " includes more than types: " << include.path;
		} else if (file.ends_with("_map.h")) {
			EXPECT_TRUE(is_type || include.path.ends_with("_map.h")) << include.file << " includes " << include.path;
		} else if (file.ends_with(".h") && HoldsRecords(include.file)) {
			EXPECT_TRUE(is_type || include.path.ends_with("_map.h") || HoldsRecords(SOURCES / include.path))
				<< include.file << " includes rules: " << include.path;
		}
	}
}

TEST(Floors, PathfindersStandBehindTheirDoor)
{
	for (const Include &include : IncludesBelow(SOURCES)) {
		const std::string room = fs::relative(include.file, SOURCES).begin()->string();
		if (room == "pathfinder") continue;
		const bool inside = include.path.starts_with("pathfinder/") && include.path.find('/', 11) != std::string::npos;
		EXPECT_FALSE(inside) << include.file << " includes " << include.path << "; pathfinder/pathfinder.h is the door";
	}
}

TEST(Floors, HeadersStayThin)
{
	for (const Include &include : IncludesBelow(SOURCES)) {
		if (include.file.extension() != ".h") continue;
		EXPECT_NE(include.Folder(), "catalogue") << include.file << ": a changed text would rebuild the house";
	}
}

TEST(Floors, ToolsNeedNoGame)
{
	const std::map<std::string, int> floors = Floors();
	for (const Include &include : IncludesBelow(TOOLS)) {
		const auto room = floors.find(include.Folder());
		if (room == floors.end() || include.OfSameFolder()) continue;
		EXPECT_LE(room->second, STAGE) << include.file << " includes " << include.path;
	}
}
