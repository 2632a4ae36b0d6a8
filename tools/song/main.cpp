/**
 * Makes the game's music set from the songs in assets/songs: every song that has a place in the set, by its file's
 * name.
 *
 *     make_songs ASSETS FOLDER
 */
#include <cstdio>
#include <exception>
#include <filesystem>

#include "pack/description.h"
#include "pack/record.h"
#include "score.h"

namespace {

/** Every place of a music set; the game asks for all, and a set may leave some unnamed. */
std::vector<std::string> Roles()
{
	std::vector<std::string> roles = {"theme"};
	for (const char *group : {"old_", "new_", "ezy_"}) {
		for (int k = 0; k < 10; k++) roles.push_back(group + std::to_string(k));
	}
	return roles;
}

} // namespace

int main(int argc, char **argv)
{
	if (argc != 3) {
		std::fprintf(stderr, "make_songs ASSETS FOLDER\n");
		return 2;
	}
	const std::string songs = std::string(argv[1]) + "/songs/", folder = argv[2];
	pack::SetDescription set{
		.name = "Quarvex",
		.short_name = "QVXM",
		.description = "The songs that come with Quarvex.",
		.palette = "",
		.origin = "This file belongs to Quarvex itself: install the game again.",
		.files = {},
	};
	try {
		for (const std::string &role : Roles()) {
			const std::string source = songs + role + ".txt", name = "quarvex_" + role + ".mid";
			if (!std::filesystem::exists(source)) {
				set.files.push_back({role, "", ""});
				continue;
			}
			const song::Score score = song::ReadScore(source);
			if (!pack::WriteFile(folder + "/" + name, song::MidiFile(score.parts, score.notes, score.tempo))) {
				std::fprintf(stderr, "Cannot write '%s/%s'\n", folder.c_str(), name.c_str());
				return 1;
			}
			set.files.push_back({role, name, score.title});
		}
	} catch (const std::exception &problem) {
		std::fprintf(stderr, "%s\n", problem.what());
		return 1;
	}
	return pack::WriteDescription(set, folder, "quarvex.qbm") ? 0 : 1;
}
