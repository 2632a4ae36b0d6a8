/*
 * Builds functions that recolour or shade one sample of a wall or roof at a time. Their settings
 * are held by value, so a texture does not depend on the plan it was made from. Plain patterns
 * hand a pixel test to Dim or Dots, while windows, doors and shop fronts work out their pixels
 * from the sample and the size of its face. Stack runs several on the same sample, so the order of
 * its list matters.
 */
#include "textures.h"

#include <algorithm>

namespace art::world {

Texture Stack(std::vector<Texture> textures)
{
	return [textures = std::move(textures)](Sample &s) {
		for (const Texture &texture : textures) texture(s);
	};
}

/** Rounding may put the first column a hair to the left of the wall. */
static bool Holds(const Spot &where, const Sample &s) { return where(Floor(s.u + 1e-9), Floor(s.v + 1e-9)); }

Texture Dim(Spot where, double by)
{
	return [where = std::move(where), by](Sample &s) {
		if (Holds(where, s)) s.shade -= by;
	};
}

Texture Dots(Spot where, Tone tone)
{
	return [where = std::move(where), tone](Sample &s) {
		if (Holds(where, s)) s.Put(tone);
	};
}

Texture Checks(Tone tone, int size)
{
	return Dots([=](int u, int v) { return (u / size + v / size) % 2 == 0; }, tone);
}

Texture Bricks()
{
	return Dim([](int, int v) { return v % 4 == 0; }, 0.45);
}

Texture Boards()
{
	return Dim([](int, int v) { return v % 3 == 0; });
}

Texture Planks()
{
	return Dim([](int u, int) { return u % 3 == 0; });
}

Texture Stones()
{
	// Courses are three rows high with a joint along the lowest row. Odd courses shift the upright
	// joints by three: columns 0 and 6 in row 1, but 3 and 9 in row 4.
	return Dim([](int u, int v) { return v % 3 == 0 || (u + 3 * (v / 3 % 2)) % 6 == 0; }, 0.6);
}

Texture Plinth(double height, Tone tone)
{
	return [=](Sample &s) {
		if (s.v < height) s.Put(tone);
	};
}

Texture Eaves()
{
	return [](Sample &s) {
		if (s.v > s.height - 1.5) s.shade -= 1.3;
	};
}

Texture Rows(int pitch, double depth)
{
	return [=](Sample &s) {
		if (Modulo(s.Row(), pitch) == 0) s.shade -= depth;
		// A joint that falls on the ridge gets both changes, by default -0.9 + 0.8.
		if (s.v > s.height - 1.2) s.shade += 0.8;
	};
}

Texture Slates(int pitch)
{
	return [=](Sample &s) {
		if (Modulo(Floor(s.v / pitch), 2) == 1) s.Put({R::STEEL, 3.0});
		if (Modulo(s.Row(), pitch) == 0) s.shade -= 0.8;
		if (s.v > s.height - 1.2) s.shade += 0.8;
	};
}

Texture Ribs(int pitch, double depth)
{
	return Dim([=](int u, int) { return u % pitch == 0; }, depth);
}

Texture Windows(WindowPlan plan)
{
	return [p = std::move(plan)](Sample &s) {
		const int u = s.Column() - p.u, v = s.Row() - p.v;
		// A negative count means as many as fit whole: on 16 pixels the defaults give (16 - 2 - 2)
		// / 6 + 1 = 3, starting at 2, 8 and 14.
		const int count = p.count >= 0 ? p.count : Floor((s.width - p.u - p.width) / p.pitch) + 1;
		const int floors = p.floors >= 0 ? p.floors : Floor((s.height - p.v - p.height) / p.storey) + 1;
		// the window that a pixel belongs to, and with frames and sills the pixel beside it
		const int column = Floor(1.0 * u / p.pitch), next_column = Floor((u + 1.0) / p.pitch);
		// The factor 1.0 avoids integer division, which would turn -1 / 10 into 0 and count the
		// row under the first window as part of its floor.
		const int floor = Floor(1.0 * v / p.storey), next_floor = Floor((v + 1.0) / p.storey);
		const int a = Modulo(u, p.pitch), b = Modulo(v, p.storey);
		const int next_a = Modulo(u + 1, p.pitch), next_b = Modulo(v + 1, p.storey);
		const auto built = [&](int i, int j) {
			return i >= 0 && i < count && j >= 0 && j < floors &&
				   std::find(p.without.begin(), p.without.end(), std::pair(i, j)) == p.without.end();
		};
		// The frame reaches one pixel beyond the pane on each side; the pane is put afterwards and
		// takes the middle.
		if (p.frame && next_a <= p.width + 1 && next_b <= p.height + 1 && built(next_column, next_floor))
			s.Put(*p.frame);
		if (built(column, floor) && a < p.width && b < p.height) {
			// The dark top row wins over the bright left column where they meet.
			const double shade = b == p.height - 1 ? -1.2 : a == 0 ? 1.6 : 0;
			s.Put({p.glass.ramp, p.glass.shade + shade, 0.5});
		}
		if (p.sill && a < p.width && next_b == 0 && built(column, next_floor)) s.Put(*p.sill);
		if (p.shutters && (next_a == 0 || a == p.width) && b < p.height && built(next_column, floor))
			s.Put(*p.shutters);
	};
}

Texture Door(DoorPlan plan)
{
	return [p = plan](Sample &s) {
		const int u = s.Column() - p.u, v = s.Row();
		// The tests below set no lower limit for v, so rows under the foot must leave here.
		if (v < 0) return;
		if (p.frame && u >= -1 && u <= p.width && v <= p.height) s.Put(*p.frame);
		if (u >= 0 && u < p.width && v < p.height) s.Put(p.colour);
	};
}

Texture Band(int from, int to, Tone tone, int left, int right)
{
	return [=](Sample &s) {
		const int v = s.Row();
		if (v >= from && v < to && s.u >= left && s.u < right) s.Put(tone);
	};
}

Texture Above(double v, Tone tone)
{
	return [=](Sample &s) {
		if (s.v > v) s.Put(tone);
	};
}

Texture Shop(ShopPlan plan)
{
	return [p = plan](Sample &s) {
		const int u = s.Column(), v = s.Row();
		if (v < p.from || v >= p.to || u < 1 || u >= s.width - 1) return;
		const double gleam = (u + v) % 7 < 2 ? 0.9 : 0, top = v == p.to - 1 ? 1.0 : 0;
		s.Put({p.glass.ramp, p.glass.shade + gleam - top, 0.6});
		// Posts replace the glass just put, by default in columns 1, 9, 17 and so on.
		if ((u - 1) % p.pitch == 0) s.Put(p.post);
	};
}

Texture Stripes(Tone a, Tone b, int pitch)
{
	return [=](Sample &s) { s.Put(Modulo(Floor(s.u / pitch), 2) == 1 ? a : b); };
}

Texture Timber(int pitch, int storey, Tone tone)
{
	return [=](Sample &s) {
		const int u = s.Column();
		// The last column gets a post even off the pitch: a wall of 16 with pitch 6 has them at 0,
		// 6, 12 and 15.
		if (Modulo(u, pitch) == 0 || u >= s.width - 1 || Modulo(s.Row(), storey) == 0) s.Put(tone);
	};
}

} // namespace art::world
