/**
 * Makes the game's sound set.
 *
 *     make_sounds ASSETS FOLDER
 */
#include <cstdio>
#include <exception>

#include "effects.h"
#include "pack/description.h"
#include "pack/samples.h"
#include "tools/catalogue/table.h"

namespace {

/** The place of every effect in the sample file. */
std::vector<pack::Sample> Arrange(const catalogue::Table &table)
{
	const std::map<uint16_t, synth::Sound> effects = MakeEffects();
	std::vector<pack::Sample> samples(pack::SAMPLE_COUNT);
	for (const catalogue::Row &row : table.rows) {
		const auto effect = effects.find(static_cast<uint16_t>(row.Number("number")));
		const uint32_t entry = row.Number("entry");
		// Both checks must come before the assignment: `effect->second` needs an effect that was
		// found, and `samples[entry]` an index inside the vector.
		if (effect == effects.end()) throw catalogue::SourceError(row.place, "nothing makes this sound");
		if (entry >= samples.size()) throw catalogue::SourceError(row.place, "no such place in the sample file");
		// The table gives strength as a percentage, so 80 becomes 0.8. Places that no row names
		// keep a default-constructed sample, and of two rows with the same entry the later one
		// wins.
		samples[entry] = {row["name"], synth::RATE, synth::Finish(effect->second, row.Number("strength") / 100.0)};
	}
	return samples;
}

} // namespace

int main(int argc, char **argv)
{
	if (argc != 3) {
		std::fprintf(stderr, "make_sounds ASSETS FOLDER\n");
		return 2;
	}
	const std::string folder = argv[2];
	constexpr const char *FILE_NAME = "quarvex_sounds.cat";
	try {
		const catalogue::Table table(std::string(argv[1]) + "/sounds.txt");
		// Arrange goes through the whole table before WriteFile is called, so a bad row ends in
		// the handler below with nothing written.
		if (!pack::WriteFile(folder + "/" + FILE_NAME, pack::SampleFile(Arrange(table)))) {
			std::fprintf(stderr, "Cannot write '%s/%s'\n", folder.c_str(), FILE_NAME);
			return 1;
		}
	} catch (const std::exception &problem) {
		std::fprintf(stderr, "%s\n", problem.what());
		return 1;
	}
	const pack::SetDescription set{
		.name = "Quarvex",
		.short_name = "QVXS",
		.description = "The sounds that come with Quarvex.",
		.palette = "",
		.origin = "This file belongs to Quarvex itself: install the game again.",
		.files = {{"samples", FILE_NAME, ""}},
	};
	// Comes last, so that a description is only written once the sample file it names is in place.
	return pack::WriteDescription(set, folder, "quarvex.qbs") ? 0 : 1;
}
