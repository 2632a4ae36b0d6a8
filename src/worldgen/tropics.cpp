/**
 * Deserts and rain forests.
 *
 * Low land far from water is desert, and land far from deserts is rain forest. "Far" means that nothing of the kind
 * lies in the neighbourhood of a tile, a disc of 149 tiles around it.
 */
#include <algorithm>
#include <vector>

#include "map/clear_map.h"
#include "map/land.h"
#include "map/worldgen_progress.h"
#include "worldgen/terrain.h"

namespace {

/** The neighbourhood: for each row of tiles, from where to where it reaches. */
struct NeighbourRow {
	int8_t dy;
	int8_t first_dx;
	int8_t last_dx;
};
constexpr NeighbourRow _make_desert_or_rainforest_data[] = {
	{-7, -3, -1},
	{-6, -5, 3},
	{-5, -5, 5},
	{-4, -6, 5},
	{-3, -6, 6},
	{-2, -6, 6},
	{-1, -6, 6},
	{0, -6, 6},
	{1, -6, 6},
	{2, -6, 6},
	{3, -5, 6},
	{4, -5, 5},
	{5, -3, 5},
	{6, 0, 3},
};

/** Tells quickly whether tiles of a kind are near. */
class TilesOfKind {
public:
	template <typename IsOfKind>
	explicit TilesOfKind(IsOfKind is_of_kind) : distance(MapSize())
	{
		for (unsigned y = 0; y < MapSizeY(); y++) {
			uint8_t next = FAR;
			for (unsigned x = MapSizeX(); x-- > 0;) {
				const TileIndex tile = TileXY(x, y);
				next = is_of_kind(tile) ? 0 : std::min<uint8_t>(next + 1, FAR);
				this->distance[tile] = next;
			}
		}
	}

	/** Whether one of them lies in the neighbourhood of a tile. */
	bool AreNear(TileIndex tile) const
	{
		const int x = TileX(tile);
		const int y = TileY(tile);
		return std::ranges::any_of(_make_desert_or_rainforest_data, [&](const NeighbourRow &row) {
			const int first = std::max(x + row.first_dx, 0);
			const int at_y = y + row.dy;
			if (at_y < 0 || at_y > static_cast<int>(MapMaxY()) || first > static_cast<int>(MapMaxX())) return false;
			return first + this->distance[TileXY(first, at_y)] <= x + row.last_dx;
		});
	}

private:
	static constexpr uint8_t FAR = 100; ///< farther than the neighbourhood reaches
	/** From each tile on, how far it is to the next one of the kind in its row. */
	std::vector<uint8_t> distance;
};

void ReportQuarter(unsigned done, unsigned total)
{
	if (done % (total / 4) == 0) IncreaseGeneratingWorldProgress(GEN_LANDSCAPE);
}

void SetZoneFarFrom(const TilesOfKind &tiles, TropicZone zone)
{
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		ReportQuarter(tile, MapSize());
		if (!IsTileType(tile, MP_VOID) && !tiles.AreNear(tile)) SetTropicZone(tile, zone);
	}
}

} // namespace

void GenerateTropicZones()
{
	constexpr unsigned HILL = 4;
	const auto is_wet = [](TileIndex tile) { return TileHeight(tile) >= HILL || IsTileType(tile, MP_WATER); };
	SetZoneFarFrom(TilesOfKind(is_wet), TROPICZONE_DESERT);

	/* Every tile has its turn, in which deserts spread over the land of their zone. */
	constexpr unsigned TURNS = 256;
	for (unsigned turn = 0; turn < TURNS; turn++) {
		ReportQuarter(turn, TURNS);
		RunTileLoop();
	}

	const auto is_desert = [](TileIndex tile) {
		return IsTileType(tile, MP_CLEAR) && IsClearGround(tile, CLEAR_DESERT);
	};
	SetZoneFarFrom(TilesOfKind(is_desert), TROPICZONE_RAINFOREST);
}
