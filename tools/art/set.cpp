#include "set.h"

#include <array>
#include <atomic>
#include <exception>
#include <mutex>
#include <stdexcept>
#include <thread>

#include "pack/description.h"
#include "pack/grf.h"

namespace art {

namespace {

constexpr int LOGOS_START = 4793;
constexpr int EXTRA_START = 4896;

struct Range {
	int first, last;
};

/** The numbers that a climate's file replaces, in the order of the file. */
const std::vector<Range> ARCTIC_RANGES = {
	{3943, 3999},
	{2733, 2736},
	{2106, 2117},
	{4000, 4041},
	{1087, 1118},
	{1382, 1389},
	{2373, 2380},
	{1005, 1036},
	{1301, 1308},
	{1370, 1377},
	{1332, 1350},
	{2365, 2372},
	{2389, 2396},
	{4061, 4076},
	{2173, 2179},
	{2603, 2617},
	{1175, 1200},
	{1394, 1397},
	{2381, 2388},
	{2072, 2077},
	{990, 1003},
	{4626, 4626},
};
const std::vector<Range> TROPIC_RANGES = {
	{3943, 3999},
	{2733, 2736},
	{4000, 4041},
	{1087, 1118},
	{1382, 1389},
	{2373, 2380},
	{1005, 1036},
	{1301, 1308},
	{1370, 1377},
	{1351, 1369},
	{2365, 2372},
	{2389, 2396},
	{4061, 4076},
	{2173, 2179},
	{2603, 2617},
	{1175, 1200},
	{1394, 1397},
	{2381, 2388},
	{1454, 1455},
	{4493, 4568},
	{1332, 1350},
	{1037, 1062},
	{1119, 1144},
	{1201, 1226},
	{2397, 2428},
	{990, 1003},
	{1378, 1381},
	{1390, 1393},
	{1402, 1405},
	{2106, 2117},
	{4085, 4085},
	{4088, 4088},
	{4626, 4626},
};
const std::vector<Range> TOYLAND_RANGES = {
	{3924, 3999},
	{4061, 4069},
	{4076, 4076},
	{4000, 4041},
	{2072, 2077},
	{1313, 1350},
	{1406, 1407},
	{1005, 1036},
	{1087, 1118},
	{1169, 1200},
	{2632, 2632},
	{1275, 1290},
	{1370, 1377},
	{1382, 1389},
	{1394, 1401},
	{1063, 1068},
	{1145, 1150},
	{1227, 1232},
	{1263, 1274},
	{3741, 3788},
	{3901, 3904},
	{2905, 2912},
	{3677, 3692},
	{2633, 2649},
	{2659, 2664},
	{2650, 2658},
	{2680, 2691},
	{2665, 2679},
	{2692, 2723},
	{2727, 2732},
	{2603, 2631},
	{990, 1003},
	{1151, 1160},
	{1233, 1242},
	{1069, 1078},
	{1301, 1308},
	{1408, 1413},
	{3092, 3251},
	{2733, 2736},
	{2741, 2816},
	{2921, 2928},
	{2913, 2920},
	{3017, 3024},
	{3033, 3040},
	{2985, 2992},
	{3009, 3012},
	{720, 720},
	{2725, 2726},
	{1295, 1295},
	{746, 746},
	{749, 750},
	{1298, 1299},
	{1259, 1262},
	{1255, 1258},
	{2437, 2600},
	{4324, 4403},
	{2365, 2396},
	{2429, 2436},
	{2010, 2010},
	{742, 742},
	{1, 1},
	{3668, 3668},
	{1311, 1312},
	{1300, 1300},
	{1297, 1297},
	{802, 802},
};

struct FilePlan {
	SetFile file;
	const char *role;
	const char *name;
	std::vector<Range> ranges;
};

const std::array<FilePlan, 6> PLANS = {{
	{SetFile::BASE, "base", "quarvex_base.grf", {{0, LOGOS_START - 1}}},
	{SetFile::LOGOS, "logos", "quarvex_logos.grf", {{LOGOS_START, EXTRA_START - 1}}},
	{SetFile::ARCTIC, "arctic", "quarvex_arctic.grf", ARCTIC_RANGES},
	{SetFile::TROPIC, "tropical", "quarvex_tropical.grf", TROPIC_RANGES},
	{SetFile::TOYLAND, "toyland", "quarvex_toyland.grf", TOYLAND_RANGES},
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
		const SetFile shared = number < EXTRA_START ? SetFile::BASE : SetFile::EXTRA;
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
		grf.Action({0x07, CLIMATE_VARIABLE, 1, DIFFERS, climate, COUNT + 1});
		grf.Action({0x05, SHORE_TYPE, COUNT});
		const SetFile file = climate == 0 ? SetFile::EXTRA : CLIMATES[climate];
		for (int shape : SHORE_SHAPES) Add(grf, Find(sheet, table, file, SHORE_START + shape));
	}
}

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
		number = end;
	}
	AddGlyphs(grf, sheet);
	return grf;
}

pack::GrfFile PackPlain(const FilePlan &plan, const Sheet &sheet, const SpriteTable &table)
{
	pack::GrfFile grf(pack::GrfFile::Kind::BASE);
	for (const Range &range : plan.ranges) {
		for (int number = range.first; number <= range.last; number++) Add(grf, Find(sheet, table, plan.file, number));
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
	for (unsigned i = 1; i < std::thread::hardware_concurrency(); i++) threads.emplace_back(run);
	run();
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
