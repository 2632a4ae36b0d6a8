/**
 * Flat land that doesn't repeat: soft patches that run on from tile to tile.
 *
 * A patch has a say at the corners of tiles. There is a picture for each choice of corners, so any land that the game
 * lays out fits together. Invariant: what a picture shows at an edge follows from the two corners of that edge alone.
 */
#include "../steady.h"
#include "tiles.h"

namespace art::world {

namespace {

constexpr int CORNER_SETS = 16, FLOWERS = 4;

/** Corners as the bits of slopes. */
PatchShare ShareOf(int corners)
{
	const auto share = [corners](int corner) { return (corners & corner) != 0 ? 1.0 : 0.0; };
	return {.w = share(WEST), .s = share(SOUTH), .e = share(EAST), .n = share(NORTH)};
}

/** The surface of a patch and that of the land around it. */
Surface Patched(Surface patch, Surface land, int corners)
{
	return [=, share = ShareOf(corners)](
			   const Ground &g) { return share.At(g) + .16 * PatchBend(g) > .5 ? patch(g) : land(g); };
}

/** What is level on a slope belongs to the patch, so that the land beside it doesn't end in teeth. */
Surface MeadowOfSlopes(Climate climate)
{
	return [land = Meadow(climate), patch = Meadow(climate, PATCH_SHADE)](
			   const Ground &g) { return g.light == 0 ? patch(g) : land(g); };
}

/** Ripples that the wind makes in deep sand, on level ground. */
Surface Ripples()
{
	return [](const Ground &g) {
		const double way = Modulo((g.x + g.y) * 2 / 16 + .22 * PatchBend(g), 1);
		return Woven(DESERT, way < .3 ? 3 : way < .45 ? 5 : 4, g);
	};
}

Surface SnowPatch(int density, int corners)
{
	const Surface meadow = Meadow(Climate::ARCTIC);
	if (density < 3) return Covered(SNOW, 5.0, density, meadow, ShareOf(corners));
	return Patched(Covered(SNOW, 5.0, 3, meadow), Covered(SNOW, 4.5, 3, meadow), corners);
}

Surface DesertPatch(int density, int corners)
{
	const Surface meadow = Meadow(Climate::TROPIC);
	if (density < 3) return Covered(DESERT, 4.0, density, meadow, ShareOf(corners));
	return Patched(Ripples(), Covered(DESERT, 4.0, 3, meadow), corners);
}

const Group patches("world patches", [](Sheet &sheet) {
	for (int corners = 0; corners < CORNER_SETS; corners++)
		sheet.Put(SetFile::EXTRA, SPR_SEA_PATCHES + corners, DrawTile(Sea(ShareOf(corners))));
	for (const Climate climate : CLIMATES) {
		const SetFile file = climate == Climate::TEMPERATE ? SetFile::EXTRA : FileOf(climate);
		for (int i = 0; i < 2 * FLOWERS; i++) {
			const double shade = i < FLOWERS ? 0 : PATCH_SHADE;
			const Surface meadow = climate == Climate::TOYLAND
									   ? Meadow(climate, shade)
									   : Rough(climate, 20 + i, {}, {.tufts = 4 + i % 4, .reach = 3.2, .shade = shade});
			sheet.Put(file, SPR_MEADOW_PATCHES + CORNER_SETS + i, DrawTile(meadow));
		}
		for (int slope = 0; slope < SLOPES; slope++)
			sheet.Put(file, SPR_SLOPE_PATCH + slope, DrawTile(MeadowOfSlopes(climate), slope));
		for (int corners = 0; corners < CORNER_SETS; corners++) {
			sheet.Put(file, SPR_MEADOW_PATCHES + corners,
				DrawTile(Patched(Meadow(climate, PATCH_SHADE), Meadow(climate), corners)));
			if (climate != Climate::ARCTIC && climate != Climate::TROPIC) continue;
			for (int density = 0; density < 4; density++) {
				const bool snow = climate == Climate::ARCTIC;
				sheet.Put(file, SPR_SNOW_PATCHES + CORNER_SETS * density + corners,
					DrawTile(snow ? SnowPatch(density, corners) : DesertPatch(density, corners)));
			}
		}
	}
});

} // namespace

} // namespace art::world
