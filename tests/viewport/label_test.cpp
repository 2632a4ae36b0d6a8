/** Labels and rising texts stand over the map, and labels can be clicked. */
#include <gtest/gtest.h>

#include "catalogue/texts/viewport.h"
#include "company/sign.h"
#include "gfx/gfx_func.h"
#include "settings/misc_settings.h"
#include "support/robot.h"
#include "support/scenery.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "viewport/scene.h"
#include "viewport/texteff.h"
#include "viewport/transparency.h"
#include "viewport/viewport_func.h"
#include "window/window.h"

namespace {

// Checks where labels can be clicked, that they look the same when a view is drawn in pieces, and
// how long rising texts keep their numbers. The click test puts labels at known places of the main
// view through PutLabel, then asks the click functions about points just inside and just outside
// them, while display options are switched one after another. The piece test uses views of its
// own, and the last test works on the list of text effects without a window.
ViewPort *MainView() { return FindWindowById(WCL_MAIN_WINDOW, 0)->viewport.get(); }

/** A label at a place on the screen. */
void PutLabel(ViewportSign &sign, int x, int y, StringID text, uint64_t subject)
{
	const ViewPort *vp = MainView();
	// The parameters must be set before UpdatePosition, which takes the text they fill in.
	SetDParam(0, subject);
	SetDParam(1, 0);
	// This turns a screen position into one of the world without scaling, so it holds only while
	// the main view is at normal zoom.
	sign.UpdatePosition(x - vp->left + vp->virtual_left, y - vp->top + vp->virtual_top, text);
}

} // namespace

TEST(Label, IsClickedWhereItIsSeen)
{
	Robot::Play([](Robot &robot) {
		MakeScenery();
		ScrollMainWindowToTile(TileXY(14, 14), true);
		robot.Wait();
		Town *town = Town::Create(TileXY(14, 14));
		town->custom_name = "Somewhere";
		PutLabel(town->label, 300, 200, TXT_VIEWPORT_TOWN_POPULATION, town->index);
		for (Owner owner : {COMPANY_FIRST, OWNER_NONE}) {
			Sign *sign = Sign::Create(owner);
			sign->name = "Here";
			PutLabel(sign->sign, 200 + 100 * (owner == OWNER_NONE), 300, TXT_VIEWPORT_SIGN, sign->index);
		}
		const auto keep = [&robot](const char *name) {
			MarkWholeScreenDirty();
			robot.Wait();
			Robot::KeepPicture(name);
		};
		keep("labels");

		const ViewPort *vp = MainView();
		EXPECT_TRUE(CheckClickOnTown(vp, 300, 205));
		EXPECT_FALSE(CheckClickOnTown(vp, 300, 198));
		// The given x is the centre of the label, so one pixel more than half its width is already
		// beside it.
		EXPECT_FALSE(CheckClickOnTown(vp, 300 + town->label.width_normal / 2 + 1, 205));
		EXPECT_TRUE(CheckClickOnSign(vp, 200, 305));
		EXPECT_TRUE(HandleViewportClicked(vp, 200, 305));

		ViewPort farthest;
		farthest.zoom = ZOOM_OUT_8X;
		// Column 0 of this view is the centre of the label and row 0 its top, so the clicks below
		// are distances from there in screen pixels.
		farthest.virtual_left = town->label.center;
		farthest.virtual_top = town->label.top;
		EXPECT_TRUE(CheckClickOnTown(&farthest, town->label.width_normal / 2 - 1, 5)) << "towns keep their names";
		EXPECT_TRUE(CheckClickOnViewportSign(&farthest, 5, 5, &town->label, true));
		EXPECT_FALSE(CheckClickOnViewportSign(&farthest, 7, 5, &town->label, true)) << "marks are small";

		SetBit(_transparency_opt, TO_SIGNS);
		keep("transparent labels");
		EXPECT_TRUE(CheckClickOnSign(vp, 200, 305));
		// The transparency bit stays set: a transparent sign can still be clicked, an invisible
		// one cannot.
		SetBit(_invisibility_opt, TO_SIGNS);
		EXPECT_FALSE(CheckClickOnSign(vp, 200, 305));
		ClrBit(_display_opt, DO_SHOW_TOWN_NAMES);
		EXPECT_FALSE(CheckClickOnTown(vp, 300, 205));
	});
}

TEST(Label, IsWholeWhereAPartOfTheViewWasDrawnAgain)
{
	Robot::Play([](Robot &) {
		MakeScenery();
		for (int i = 0; i < 8; i++) { // in all places between two pixels of the farthest view
			Sign *sign = Sign::Create(COMPANY_FIRST);
			sign->name = "Here";
			SetDParam(0, sign->index);
			// One pixel of the farthest view is 8 wide in the world. 401, 101 and 41 are odd, so
			// eight steps give all eight remainders; 401 * i leaves just i.
			sign->sign.UpdatePosition(i * 401, 500 + i * 101, TXT_VIEWPORT_SIGN);
			Town *town = Town::Create(TileXY(14, 14));
			town->custom_name = "Somewhere";
			SetDParam(0, town->index);
			SetDParam(1, 0);
			town->label.UpdatePosition(i * 401, 800 + i * 41, TXT_VIEWPORT_TOWN_POPULATION);
		}
		for (ZoomLevel zoom = ZOOM_NORMAL; zoom < ZOOM_END; ++zoom) {
			ViewPort vp;
			vp.zoom = zoom;
			vp.virtual_left = -200;
			vp.virtual_top = 400;
			vp.virtual_width = 3600;
			vp.virtual_height = 1000;
			// 3600 and 1000 divide evenly at each level, down to 450 by 125 at the farthest, so no
			// rounding blurs the comparison.
			vp.width = UnscaleByZoom(vp.virtual_width, zoom);
			vp.height = UnscaleByZoom(vp.virtual_height, zoom);
			const Picture whole = DrawView(vp, vp.width, vp.height);
			for (int size = 20; size < 30; size++) {
				EXPECT_TRUE(DrawView(vp, size, size) == whole) << "level " << int{zoom} << ", pieces of " << size;
			}
		}
	});
}

TEST(TextEffect, RisesAndEnds)
{
	ASSERT_EQ(_game_mode, GM_MENU);
	EXPECT_EQ(AddTextEffect(TXT_VIEWPORT_COST, 0, 0, 2, EFFECT_RISING), INVALID_TE_ID);

	_game_mode = GM_NORMAL;
	EXPECT_EQ(AddTextEffect(TXT_VIEWPORT_COST, 0, 0, 2, EFFECT_RISING), 0);
	EXPECT_EQ(AddTextEffect(TXT_VIEWPORT_LOADING_PERCENT, 0, 0, 0, EFFECT_STATIC), 1);
	// A duration of 2 outlasts two moves and ends with the third. Until then number 0 is taken and
	// 1 belongs to the static text, so the next effect gets 2.
	for (int tick = 0; tick < 2; tick++) MoveAllTextEffects();
	EXPECT_EQ(AddTextEffect(TXT_VIEWPORT_COST, 0, 0, 2, EFFECT_RISING), 2) << "the first one is still there";
	MoveAllTextEffects();
	EXPECT_EQ(AddTextEffect(TXT_VIEWPORT_COST, 0, 0, 2, EFFECT_RISING), 0) << "its place is free again";
	RemoveTextEffect(1);
	// The lowest free number is given out first: 1 was just removed, while 0 and 2 are still in
	// use.
	EXPECT_EQ(AddTextEffect(TXT_VIEWPORT_COST, 0, 0, 2, EFFECT_RISING), 1);
}
