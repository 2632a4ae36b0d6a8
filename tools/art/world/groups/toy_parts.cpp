/** The moving parts of toyland's works, at the places from which the game moves them. */
#include "../works.h"

#include "../steady.h"
#include "tiles.h"

namespace art::world {

namespace {

/** Where the game draws a part, counted from the upper left corner of its building's picture. */
struct Place {
	int x, y;
};

/** The upper edge of a building's picture, counted from its tile's north corner; all begin 31 columns left of it. */
enum Top { PRESS = -98, CATCHER = -120, QUARRY = -30, SIEVE = -62 };

/** Hung so that the part stands where its model does when the game draws it at `place`. */
Picture Hung(const Picture &picture, Top top, Place place) { return Moved(picture, 31 - place.x, -top - place.y); }

Picture DrawPart(const Model &model, Top top, Place place)
{
	const Look look = {.ground_shadow = false, .outline = 2.2};
	return Hung(Trimmed(Render(model, {-63, -130, 64, 63}, look)), top, place);
}

/** Grains that fall from the sieve; after six pictures each is where another one began. */
Picture FallingSugar(int frame)
{
	constexpr int WIDTH = 16, HEIGHT = 36, STEP = HEIGHT / 6;
	Picture p(WIDTH, HEIGHT, -14, -20);
	Draws draws(8);
	for (int grain = 0; grain < 40; grain++) {
		const int x = draws.Below(WIDTH), y = draws.Below(HEIGHT);
		p.Fill(x, (y + STEP * frame) % HEIGHT, 1, 3, grain % 3 ? 15 : 14);
	}
	return p;
}

const Group toy_parts("world toy works parts", [](Sheet &sheet) {
	const auto put = [&](int number, const Picture &picture) { sheet.Put(SetFile::BASE, number, picture); };
	put(SPR_TOY_PRESS_FRAME, DrawPart(ToyPressHead(), PRESS, {0, 42}));
	put(SPR_TOY_PRESS_STAMP, DrawPart(ToyMould(), PRESS, {7, 0}));
	put(SPR_TOY_BLANK, DrawPart(ToyBlock(), PRESS, {14, 114}));
	put(SPR_TOY_DONE, DrawPart(ToyTeddy(), PRESS, {16, 100}));
	put(SPR_BUBBLE_CATCHER_SITE, DrawPart(BubbleScaffold(), CATCHER, {3, 67}));
	put(SPR_BUBBLE_CATCHER_PISTON, DrawPart(BubblePiston(), CATCHER, {5, 68}));
	put(SPR_TOFFEE_MACHINE, DrawPart(ToffeeEngine(), QUARRY, {6, 14}));
	put(SPR_TOFFEE_HAMMER, DrawPart(ToffeeHammer(), QUARRY, {22, 24}));
	for (int load = 0; load < 5; load++) put(SPR_SUGAR_SIEVE + load, DrawPart(SugarSieve(load), SIEVE, {8, 0}));
	constexpr Place PILES[] = {{22, 73}, {17, 70}, {14, 69}, {10, 66}};
	for (int size = 0; size < 4; size++) put(SPR_SUGAR_PILE + size, DrawPart(SugarPile(size + 1), SIEVE, PILES[size]));
	for (int i = 0; i < 6; i++) put(SPR_SUGAR_FALLING + i, Hung(FallingSugar(i), SIEVE, {8, 41}));
});

} // namespace

} // namespace art::world
