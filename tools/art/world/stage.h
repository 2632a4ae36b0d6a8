/**
 * A stretch of the map and everything on it, to judge pictures where they will stand.
 *
 * Drawn as the game draws it: first all ground tiles, then the objects from back to front, each hung on its place in
 * the world. Invariant: the picture holds palette entries only; nothing is blended.
 */
#pragma once

#include <map>
#include <set>
#include <string>

#include "ground.h"

namespace art::world {

struct TilePlace {
	int x, y;
	auto operator<=>(const TilePlace &) const = default;
};

class Stage {
public:
	Stage(int size, Climate climate);

	/** Corner heights from a wish, pressed down to 0 at the water, in steps of at most 1. */
	void Shape(std::set<TilePlace> water, const std::function<int(int x, int y)> &wish);

	int CornerLevel(int x, int y) const { return this->levels[y * (this->size + 1) + x]; }
	/** The lowest corner of a tile. */
	int LevelOf(TilePlace tile) const;
	Corners CornersOf(TilePlace tile) const;
	/** Ground height in pixels at a place given in tiles. */
	double HeightOf(double x, double y) const;
	bool Free(TilePlace tile) const;
	int CoverOf(TilePlace tile) const;

	/** Hangs a picture on a world point (x, y in tiles). */
	void Put(const Picture &picture, double x, double y, double z, double depth = 0);
	void PutOnGround(const Picture &picture, double x, double y, double depth = 0);
	/** Something in the air, which throws its own picture on the ground as a shadow. */
	void Fly(const Picture &picture, double x, double y, double z);
	/** Hedge or rails along a front edge of a field. */
	void Fence(bool sw, bool hedge, TilePlace tile);

	Picture Draw(CompanyColour company) const;

	const int size;
	const Climate climate;
	std::map<TilePlace, Surface> surfaces; ///< nothing is meadow
	std::set<TilePlace> wild;              ///< tiles with a surface on which trees may grow
	std::map<TilePlace, int> cover;        ///< density 0 to 3 of snow or desert
	std::set<TilePlace> water;

	/** What lies under tracks and roads on a tile. */
	Surface LandOf(TilePlace tile) const;

private:
	struct Thing {
		double order;
		Picture picture;
		double x, y, z;
	};

	void DrawGround(Picture &picture) const;

	std::vector<int> levels;
	std::vector<Thing> things, flying;
};

} // namespace art::world
