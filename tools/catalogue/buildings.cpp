/**
 * Makes the tables of how houses and industry tiles look, and those of the tiles that industries consist of.
 *
 * A building has four stages: three of its site, and the finished one. Every picture named must be in the catalogue, so
 * a slip is told with file and line.
 */
#include <array>

#include "tools/catalogue/headers.h"
#include "tools/catalogue/pictures.h"
#include "tools/catalogue/table.h"

namespace catalogue {

namespace {

constexpr size_t SITE_STAGES = 3;
constexpr size_t WALL_COLOURS = 4; ///< the picture's own, and those of the maps

/** A record of a finished building or of a stage of its site; `wall` is the number of its wall colour. */
std::string MakeRecord(const Pictures &pictures, const Row &row, const std::string &colours, size_t wall)
{
	std::string building = pictures.Code(row, "building");
	std::string map = "0";
	if (colours == "industry" || (colours == "walls" && wall > 0)) building += " | SPRITE_MODIFIER_RECOLOUR";
	if (colours == "walls" && wall > 0) map = "SPR_MAP_WALLS+" + std::to_string(wall - 1);
	return "\t{" + pictures.Code(row, "ground") + ", " + building + ", " + map + ", " + row["height"] + ", " +
		   row["moving"] + "},\n";
}

/** The sites by their names. */
class Sites {
public:
	explicit Sites(const std::string &assets) : table(assets + "/building_sites.txt")
	{
		for (size_t i = 0; i < this->table.rows.size(); i++) {
			const Row &row = this->table.rows[i];
			if (row.Number("stage") != i % SITE_STAGES) throw SourceError(row.place, "a site has the stages 0, 1, 2");
			Stages &stages = this->sites[row["site"]];
			if (stages[row.Number("stage")] != nullptr) throw SourceError(row.place, "this site is there twice");
			stages[row.Number("stage")] = &row;
		}
	}

	using Stages = std::array<const Row *, SITE_STAGES>;
	const Stages &Of(const Row &building) const
	{
		const auto found = this->sites.find(building["site"]);
		if (found == this->sites.end()) throw SourceError(building.place, "there is no site " + building["site"]);
		return found->second;
	}

private:
	Table table;
	std::map<std::string, Stages, std::less<>> sites;
};

/** The pictures of all tiles of a table, in its order. */
std::string MakePictures(const std::string &assets, const char *file, size_t variants)
{
	const Pictures pictures(assets);
	const Sites sites(assets);
	const Table table(assets + file);
	std::string records;
	for (size_t i = 0; i < table.rows.size(); i++) {
		const Row &row = table.rows[i];
		if (row.Number("tile") != i)
			throw SourceError(row.place, "tiles are numbered without a gap, this is " + std::to_string(i));
		const std::string &colours = row["colours"];
		if (colours != "-" && colours != "industry" && colours != "walls")
			throw SourceError(row.place, "colours are -, industry or walls");
		for (size_t variant = 0; variant < variants; variant++) {
			for (const Row *stage : sites.Of(row)) records += MakeRecord(pictures, *stage, "-", 0);
			records += MakeRecord(pictures, row, colours, variant);
		}
	}
	return records;
}

/** Checks a distance from the north tile, which may be negative. */
const std::string &Distance(const Row &row, std::string_view column)
{
	const std::string &cell = row[column];
	ParseNumber(std::string_view(cell).substr(cell.starts_with('-') ? 1 : 0), row.place);
	return cell;
}

} // namespace

std::string MakeHouseTables(const std::string &assets)
{
	return "/* How houses look, made from assets/houses.txt: four stages in each of four wall colours. */\n\n"
		   "constexpr BuildingPicture _town_draw_tile_data[] = {\n" +
		   MakePictures(assets, "/houses.txt", WALL_COLOURS) + "};\n";
}

std::string MakeIndustryTables(const std::string &assets)
{
	return "/* How industry tiles look, made from assets/industry_tiles.txt: four stages of each. */\n\n"
		   "constexpr BuildingPicture _industry_draw_tile_data[] = {\n" +
		   MakePictures(assets, "/industry_tiles.txt", 1) + "};\n";
}

std::string MakeIndustryLayouts(const std::string &assets)
{
	const Table table(assets + "/industry_layouts.txt");
	std::string records;
	for (const Row &row : table.rows) {
		records += "\t{" + std::to_string(row.Number("type")) + ", " + std::to_string(row.Number("layout")) + ", {{" +
				   Distance(row, "x") + ", " + Distance(row, "y") + "}, " + std::to_string(row.Number("tile")) +
				   "}},\n";
	}
	return "/* The tiles of every layout of the industries, made from assets/industry_layouts.txt. */\n\n"
		   "struct LayoutTile {\n\tIndustryType type;\n\tuint8_t layout; ///< counted within the type\n"
		   "\tIndustryTileTable tile;\n};\n\nconstexpr LayoutTile _industry_layout_tiles[] = {\n" +
		   records + "};\n";
}

} // namespace catalogue
