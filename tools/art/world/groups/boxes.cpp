/*
 * Turns models within the 16-unit tile and renders them into pictures placed relative to a box
 * corner's screen position.
 */
#include "boxes.h"

#include "../steady.h"

namespace art::world {

Model Led(const Model &model, Heading way)
{
	Model led = model.Mapped(
		[=](const Point &p) {
			switch (way) {
				case Heading::SE: return Point{p.y, p.x, p.z};
				case Heading::NE: return Point{16 - p.x, p.y, p.z};
				case Heading::NW: return Point{p.y, 16 - p.x, p.z};
				default: return p;
			}
		},
		[=](const Point &n) {
			// Normals are directions, so they flip sign without the 16 offset that keeps points
			// inside the tile.
			switch (way) {
				case Heading::SE: return Point{n.y, n.x, n.z};
				case Heading::NE: return Point{-n.x, n.y, n.z};
				case Heading::NW: return Point{n.y, -n.x, n.z};
				default: return n;
			}
		});
	// NW swaps and mirrors, which is a pure rotation, so its winding already holds.
	if (way != Heading::SE && way != Heading::NE) return led;
	for (Face &face : led.faces) { // mirrored: the corners run the other way round
		std::reverse(face.corners.begin(), face.corners.end());
		std::reverse(face.spread.begin(), face.spread.end());
		std::reverse(face.normals.begin(), face.normals.end());
	}
	return led;
}

Picture Hung(const Model &model, const Box3 &box, const Look &look)
{
	const Picture picture = Trimmed(Render(model, {-44, -64, 45, 44}, look));
	// Subtracts the corner's projection: box {12, 0, 0} gives a move of (24, -12).
	return Moved(picture, -Nearest(2 * (box.y - box.x)), -Nearest(box.x + box.y - box.z));
}

} // namespace art::world
