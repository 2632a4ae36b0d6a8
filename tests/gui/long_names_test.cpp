/** Windows fit on the screen, whatever players call their things. */
#include <gtest/gtest.h>

#include "catalogue/texts/common.h"
#include "command/rename.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "company/sign.h"
#include "station/station.h"
#include "support/complete_game.h"
#include "support/curious_player.h"
#include "support/fresh_game.h"
#include "support/test_screen.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "vehicle/engine.h"
#include "vehicle/group.h"
#include "vehicle/vehicle.h"
#include "window/window.h"
#include "window/window_system.h"

using namespace widgets;

TEST(LongNames, FitOnTheScreen)
{
	StartAfresh();
	// A game with something of everything in it, so that the loops below find things to name and
	// the windows have something to show.
	PlayCompleteGame();
	const TestScreen screen("8bpp-optimized", 640, 480);
	ResetWindowSystem(); // the toolbars have opened without a screen
	SetLocalCompany(COMPANY_FIRST);

	// W is among the widest letters, so a text of the greatest length also comes close to the
	// greatest width.
	const std::string longest(MAX_NAME_LENGTH, 'W');
	for (Company *c : Company::Iterate()) c->custom_name = c->custom_president_name = longest;
	for (Town *t : Town::Iterate()) t->custom_name = longest;
	for (BaseStation *st : BaseStation::Iterate()) st->custom_name = longest;
	for (Vehicle *v : Vehicle::Iterate()) v->name = longest;
	for (Group *g : Group::Iterate()) g->name = longest;
	for (Engine *e : Engine::Iterate()) e->name = longest;
	for (Sign *sign : Sign::Iterate()) sign->name = longest;
	// The check runs for each window that the tour opens, and the class in the message tells which
	// one has grown too large.
	LookAtEverything([](const Window *w) {
		EXPECT_LE(w->width, _screen.width) << "class " << w->window_class;
		EXPECT_LE(w->height, _screen.height) << "class " << w->window_class;
	});

	/* A title may hold more than a name. */
	static constexpr Widgets parts{
		COLOUR_GREY, Row{CloseBox{}, Caption{Index{0}, TXT_COMMON_RAW_TEXT}, ShadeBox{}, StickyBox{}}, Panel{}};
	// Static, because a member function of a local class can't use automatic variables of the
	// function around it.
	static constexpr WindowDesc desc{.cls = WCL_SIGN_LIST, .nwid_parts = parts};
	// A window with little more than a title, whose caption prints parameter 0 as it is.
	struct TitledWindow : Window {
		TitledWindow() { this->InitNested(desc); }
		void SetStringParameters(int) const override { SetDParamStr(0, std::string(100, 'W')); }
	};
	// A hundred wide letters need more than 640 pixels, so the width must be cut to exactly that
	// of the screen.
	EXPECT_EQ(OpenWindow<TitledWindow>()->width, _screen.width);
}
