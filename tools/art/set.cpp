#include "set.h"

#include <array>
#include <atomic>
#include <cstdio>
#include <exception>
#include <iterator>
#include <mutex>
#include <stdexcept>
#include <thread>

#include "catalogue/sprites.h"
#include "gfx/set_layout.h"
#include "pack/description.h"
#include "pack/grf.h"

namespace art {

namespace {

struct FilePlan {
	SetFile file;
	const char *role;
	const char *name;
	std::vector<SpriteRange> ranges;
};

template <size_t N>
std::vector<SpriteRange> ListOf(const SpriteRange (&ranges)[N])
{
	return {ranges, ranges + N};
}

// Ranges include their last number. The extra file has none, because PackExtra takes its numbers
// from the sprite table. The description lists the files in this order.
const std::array<FilePlan, 6> PLANS = {{
	{SetFile::BASE, "base", "quarvex_base.grf", {{0, LOGOS_START - 1}}},
	{SetFile::LOGOS, "logos", "quarvex_logos.grf", {{LOGOS_START, EXTRA_START - 1}}},
	{SetFile::ARCTIC, "arctic", "quarvex_arctic.grf", ListOf(ARCTIC_SPRITES)},
	{SetFile::TROPIC, "tropical", "quarvex_tropical.grf", ListOf(TROPICAL_SPRITES)},
	{SetFile::TOYLAND, "toyland", "quarvex_toyland.grf", ListOf(TOYLAND_SPRITES)},
	{SetFile::EXTRA, "extra", "quarvex_extra.grf", {}},
}};

/** The add-on type of shore pictures, which differ by climate, and the shapes that the base file lacks. */
constexpr int SHORE_TYPE = 0x0D;
constexpr int SHORE_START = 5897;
constexpr int SHORE_SHAPES[] = {0, 5, 7, 10, 11, 13, 14, 15, 16, 17};

/** Climates as add-on files count them. */
constexpr SetFile CLIMATES[] = {SetFile::BASE, SetFile::ARCTIC, SetFile::TROPIC, SetFile::TOYLAND};
constexpr int CLIMATE_VARIABLE = 0x83;
constexpr int DIFFERS = 3;

bool IsClimate(SetFile file) { return file == SetFile::ARCTIC || file == SetFile::TROPIC || file == SetFile::TOYLAND; }

Drawing Find(const Sheet &sheet, const SpriteTable &table, SetFile file, int number)
{
	if (const auto own = sheet.drawings.find({file, number}); own != sheet.drawings.end()) return own->second;
	if (IsClimate(file)) {
		const SetFile shared = number < static_cast<int>(EXTRA_START) ? SetFile::BASE : SetFile::EXTRA;
		if (const auto base = sheet.drawings.find({shared, number}); base != sheet.drawings.end()) return base->second;
	}
	return DrawStandIn(table, file, number);
}

void Add(pack::GrfFile &file, const Drawing &drawing)
{
	if (const auto *map = std::get_if<ColourMap>(&drawing)) {
		file.ColourMap(*map);
		return;
	}
	const Picture &picture = std::get<Picture>(drawing);
	if (picture.pixels.empty() || picture.height > 255) throw std::runtime_error("a picture must be 1 to 255 high");
	file.Picture({picture.width, picture.height, picture.x, picture.y}, picture.pixels);
}

void AddShores(pack::GrfFile &grf, const Sheet &sheet, const SpriteTable &table)
{
	constexpr int COUNT = std::size(SHORE_SHAPES);
	for (int climate = 0; climate < 4; climate++) {
		// Skips 11 records in the other climates: the action 5 and its ten pictures. A wrong count
		// would drop or leave behind a record of a neighbouring block.
		grf.Action({0x07, CLIMATE_VARIABLE, 1, DIFFERS, climate, COUNT + 1});
		grf.Action({0x05, SHORE_TYPE, COUNT});
		// Temperate shores are drawn for the extra file, not for the base file that CLIMATES names
		// first.
		const SetFile file = climate == 0 ? SetFile::EXTRA : CLIMATES[climate];
		for (int shape : SHORE_SHAPES) Add(grf, Find(sheet, table, file, SHORE_START + shape));
	}
}

/** Puts pictures in the place of the base file's, as many as follow each other without a gap. */
void AddReplacements(pack::GrfFile &grf, const Sheet &sheet, SetFile file, int first, int climate = -1)
{
	int end = first;
	while (sheet.drawings.contains({file, end})) end++;
	if (climate >= 0) grf.Action({0x07, CLIMATE_VARIABLE, 1, DIFFERS, climate, end - first + 1});
	grf.Action(pack::Record{0x0A, 1, end - first}.Word(first));
	for (int number = first; number < end; number++) Add(grf, sheet.drawings.at({file, number}));
}

/**
 * More pictures of land: the climates' files have no place for them, but some numbers of the base file are free. Those
 * of the temperate climate come first, and the others replace what differs.
 */
void AddPatches(pack::GrfFile &grf, const Sheet &sheet)
{
	for (const int first : {SPR_MEADOW_PATCHES, SPR_SEA_PATCHES, SPR_RIVER_BANK}) {
		AddReplacements(grf, sheet, SetFile::EXTRA, first);
	}
	for (int climate = 1; climate < 4; climate++) {
		for (const int first : {SPR_MEADOW_PATCHES, SPR_ROCKS_FLAT}) {
			AddReplacements(grf, sheet, CLIMATES[climate], first, climate);
		}
	}
}

// Glyphs go out as ranges of consecutive characters of one size, at most 255 long and at most 255
// to an action. A, B, C and E in one size make two ranges, of 3 and 1; 300 in a row become 255 and
// 45. The pictures are collected meanwhile, because they must follow the action in the order of
// its ranges.
void AddGlyphs(pack::GrfFile &grf, const Sheet &sheet)
{
	constexpr size_t MAX_RANGES = 255;
	for (auto glyph = sheet.glyphs.begin(); glyph != sheet.glyphs.end();) {
		pack::Record ranges;
		std::vector<const Picture *> pictures;
		size_t count = 0;
		while (glyph != sheet.glyphs.end() && count < MAX_RANGES) {
			const auto [size, first] = glyph->first;
			int length = 0;
			while (
				glyph != sheet.glyphs.end() && length < 255 && glyph->first == Sheet::GlyphKey{size, first + length}) {
				pictures.push_back(&glyph->second);
				++glyph;
				length++;
			}
			ranges.Byte(static_cast<int>(size)).Byte(length).Word(static_cast<int>(first));
			count++;
		}
		grf.Action(pack::Record{0x12, static_cast<int>(count)}.Raw(ranges.bytes));
		for (const Picture *picture : pictures) Add(grf, *picture);
	}
}

pack::GrfFile PackExtra(const Sheet &sheet, const SpriteTable &table)
{
	pack::GrfFile grf(pack::GrfFile::Kind::ADD_ON);
	grf.Information("\xFFQV\x01", "Quarvex extra graphics", "Pictures that the base files have no numbers for.");
	const std::map<int, int> &numbers = table.ExtraNumbers();
	for (auto number = numbers.begin(); number != numbers.end();) {
		const auto [first, type] = *number;
		auto end = number;
		while (end != numbers.end() && end->second == type) ++end;
		if (type == SHORE_TYPE) {
			AddShores(grf, sheet, table);
		} else {
			grf.Action(pack::Record{0x05, type}.Extended(static_cast<int>(std::distance(number, end))));
			for (; number != end; ++number) Add(grf, Find(sheet, table, SetFile::EXTRA, number->first));
		}
		// The shore branch leaves the iterator where it was; without this the loop would not end.
		number = end;
	}
	AddPatches(grf, sheet);
	AddGlyphs(grf, sheet);
	return grf;
}

pack::GrfFile PackPlain(const FilePlan &plan, const Sheet &sheet, const SpriteTable &table)
{
	pack::GrfFile grf(pack::GrfFile::Kind::BASE);
	for (const SpriteRange &range : plan.ranges) {
		for (SpriteID number = range.first; number <= range.last; number++)
			Add(grf, Find(sheet, table, plan.file, number));
	}
	return grf;
}

/** Runs `work` for 0 to count - 1 on all processors; the first exception comes out again. */
void RunSideBySide(size_t count, const std::function<void(size_t)> &work)
{
	std::atomic<size_t> next = 0;
	std::exception_ptr failure;
	std::mutex mutex;
	const auto run = [&] {
		// Each index is handed out once. A failure ends only its own item: the others still run,
		// and later exceptions are dropped.
		for (size_t i = next++; i < count; i = next++) {
			try {
				work(i);
			} catch (...) {
				const std::lock_guard lock(mutex);
				if (!failure) failure = std::current_exception();
			}
		}
	};
	std::vector<std::thread> threads;
	// The calling thread works too, hence the start at 1. If the number of processors is unknown
	// and reported as 0, it does everything alone.
	for (unsigned i = 1; i < std::thread::hardware_concurrency(); i++) threads.emplace_back(run);
	run();
	// The threads use this function's locals, so they must end before it returns or throws.
	for (std::thread &thread : threads) thread.join();
	if (failure) std::rethrow_exception(failure);
}

} // namespace

Sheet DrawAll()
{
	const std::vector<const Group *> groups = AllGroups();
	std::vector<Sheet> sheets(groups.size());
	RunSideBySide(groups.size(), [&](size_t i) { groups[i]->draw(sheets[i]); });

	Sheet all;
	for (size_t i = 0; i < groups.size(); i++) {
		// merge moves only the numbers that `all` lacks; what stays behind in the group's sheet
		// was drawn by an earlier group.
		all.drawings.merge(sheets[i].drawings);
		all.glyphs.merge(sheets[i].glyphs);
		if (sheets[i].drawings.empty()) continue;
		const int number = sheets[i].drawings.begin()->first.second;
		throw std::runtime_error(
			"group '" + groups[i]->name + "' draws " + std::to_string(number) + ", which another group has drawn");
	}
	return all;
}

bool WriteSet(const Sheet &sheet, const SpriteTable &table, const std::string &folder)
{
	// Each item sets an element of its own, so no lock is needed; a std::vector<bool> would pack
	// them into shared bytes.
	std::array<bool, PLANS.size()> written{};
	RunSideBySide(PLANS.size(), [&](size_t i) {
		const FilePlan &plan = PLANS[i];
		const pack::GrfFile grf = plan.file == SetFile::EXTRA ? PackExtra(sheet, table) : PackPlain(plan, sheet, table);
		written[i] = grf.Write(folder + "/" + plan.name);
	});
	pack::SetDescription set{
		.name = "Quarvex",
		.short_name = "QVXG",
		.description = "The pictures that come with Quarvex.",
		.palette = "DOS",
		.origin = "This file belongs to Quarvex itself: install the game again.",
	};
	// The description comes last and only if all files were written. After a failure, files that
	// did succeed stay in the folder.
	for (size_t i = 0; i < PLANS.size(); i++) {
		if (!written[i]) {
			std::fprintf(stderr, "Cannot write '%s/%s'\n", folder.c_str(), PLANS[i].name);
			return false;
		}
		set.files.push_back({PLANS[i].role, PLANS[i].name, ""});
	}
	return pack::WriteDescription(set, folder, "quarvex.qbg");
}

} // namespace art
