/**
 * Draws all pictures of the game.
 *
 *     draw_art ASSETS open                       the pictures that nobody has drawn yet
 *     draw_art ASSETS set FOLDER                 the files of the graphics set
 *     draw_art ASSETS sheets FOLDER [GROUP...]   contact sheets as PNG, at full and half size
 *     draw_art ASSETS scenes FOLDER              a view of the map in each climate, at full and half size
 */
#include <algorithm>
#include <cstdio>
#include <exception>
#include <string>
#include <vector>

#include "catalogue.h"
#include "set.h"
#include "world/scene.h"

namespace {

// Indexed by the value of `SetFile`, so the order has to follow that enum.
constexpr const char *FILE_NAMES[] = {"base", "logos", "arctic", "tropic", "toyland", "extra"};

/** Colour tables are shown as the 256 colours they lead to. */
art::Picture AsPicture(const art::Drawing &drawing)
{
	if (const auto *picture = std::get_if<art::Picture>(&drawing)) return *picture;
	art::Picture table(64, 16);
	// Entry i becomes a square of 2 x 2 pixels, 32 to a row: entry 33 lands at column 2, row 2.
	for (int i = 0; i < 256; i++) table.Fill(i % 32 * 2, i / 32 * 2, 2, 2, std::get<art::ColourMap>(drawing)[i]);
	return table;
}

// Draws one group and writes two PNGs for each set file it has pictures in. Returns false at the
// first file that fails; a group without drawings writes nothing and succeeds.
bool WriteSheets(const art::Group &group, const std::string &folder)
{
	art::Sheet sheet;
	group.draw(sheet);
	// The key of a drawing is its file and number. Splitting by file gives each contact sheet a
	// single palette, as toyland is shown in other colours.
	std::map<art::SetFile, std::vector<art::LabelledPicture>> by_file;
	for (const auto &[key, drawing] : sheet.drawings) by_file[key.first].push_back({key.second, AsPicture(drawing)});
	for (const auto &[file, pictures] : by_file) {
		const std::string path = folder + "/" + group.name + "-" + FILE_NAMES[static_cast<int>(file)];
		art::PngLook look;
		look.palette = art::ShownPalette(file == art::SetFile::TOYLAND);
		const art::Picture contact = art::ContactSheet(pictures);
		if (!art::WritePng(contact, path + ".png", look)) return false;
		look.half = true;
		if (!art::WritePng(contact, path + "-half.png", look)) return false;
	}
	return true;
}

// An empty `names` selects all groups. The first failure ends the run with 1, and sheets written
// before it stay on disk.
int Sheets(const std::string &folder, const std::vector<std::string> &names)
{
	for (const art::Group *group : art::AllGroups()) {
		if (!names.empty() && std::find(names.begin(), names.end(), group->name) == names.end()) continue;
		if (WriteSheets(*group, folder)) continue;
		std::fprintf(stderr, "Cannot write the contact sheets of '%s' to '%s'\n", group->name.c_str(), folder.c_str());
		return 1;
	}
	return 0;
}

int Scenes(const std::string &folder)
{
	constexpr const char *CLIMATES[] = {"temperate", "arctic", "tropic", "toyland"};
	for (int i = 0; i < 4; i++) {
		// The order of CLIMATES has to match the values of `Climate`, and index 3 has to be
		// toyland for the palette below.
		const art::Picture scene = art::world::DrawScene(static_cast<art::world::Climate>(i));
		const std::string path = folder + "/scene-" + CLIMATES[i];
		art::PngLook look;
		look.palette = art::ShownPalette(i == 3, 1);
		art::PngLook half = look;
		half.half = true;
		// The half-size file is tried only after the full one succeeded; `continue` skips the
		// message when both did.
		if (art::WritePng(scene, path + ".png", look) && art::WritePng(scene, path + "-half.png", half)) continue;
		std::fprintf(stderr, "Cannot write '%s.png'\n", path.c_str());
		return 1;
	}
	return 0;
}

/** Lists the runs that still show stand-ins. */
int Open(const art::SpriteTable &table)
{
	// Everything is drawn first, then each number of a run is looked up under the run's holder. A
	// run of 10 with 7 drawn prints "3 of 10"; complete runs print nothing. The result is 0
	// however many are open.
	const art::Sheet sheet = art::DrawAll();
	for (const art::SpriteTable::Run &run : table.Runs()) {
		if (run.name == "FREE") continue;
		int open = 0;
		for (int number = run.first; number < run.first + run.count; number++)
			open += sheet.drawings.contains({run.holder, number}) ? 0 : 1;
		if (open > 0)
			std::printf("%5d %-32s %-10s %d of %d\n", run.first, run.name.c_str(), run.file.c_str(), open, run.count);
	}
	return 0;
}

} // namespace

// Returns 2 for a wrong command line, 1 when the work fails and 0 otherwise.
int main(int argc, char **argv)
{
	// Without the program's name, so words[0] is ASSETS, words[1] the command and words[2] FOLDER.
	const std::vector<std::string> words(argv + 1, argv + argc);
	if (words.size() == 2 && words[1] == "open") {
		art::SetAssetsFolder(words[0] + "/");
		return Open(art::SpriteTable(words[0] + "/sprites.txt"));
	}
	if (words.size() < 3 || (words[1] != "set" && words[1] != "sheets" && words[1] != "scenes")) {
		std::fprintf(stderr,
			"draw_art ASSETS set FOLDER\ndraw_art ASSETS sheets FOLDER [GROUP...]\ndraw_art ASSETS scenes FOLDER\n"
			"draw_art ASSETS open\n");
		return 2;
	}
	// Has to come before the table is loaded, since its path is built from AssetsFolder().
	art::SetAssetsFolder(words[0] + "/");
	try {
		// Group names start at the fourth word; with only three words the list is empty, which
		// means all groups.
		if (words[1] == "sheets") return Sheets(words[2], {words.begin() + 3, words.end()});
		if (words[1] == "scenes") return Scenes(words[2]);
		const art::SpriteTable table(art::AssetsFolder() + "sprites.txt");
		return art::WriteSet(art::DrawAll(), table, words[2]) ? 0 : 1;
	} catch (const std::exception &problem) {
		std::fprintf(stderr, "%s\n", problem.what());
		return 1;
	}
}
