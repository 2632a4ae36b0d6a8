/** The window of a town; in the scenario editor it also lets it grow, or takes it away. */
#include "cargo/cargotype.h"
#include "catalogue/texts/cargo.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/saveload.h"
#include "catalogue/texts/town.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "command/outside.h"
#include "command/rename.h"
#include "grid/landscape.h"
#include "gui/map/place_window.h"
#include "gui/map/town_gui.h"
#include "map/snow_line.h"
#include "settings/game_mode.h"
#include "settings/game_rules.h"
#include "settings/game_settings.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "town/town_cmd.h"
#include "town/town_func.h"
#include "window/error.h"
#include "window/query.h"
#include "worldgen/editor.h"

using namespace widgets;

namespace {

// Shows a town: its place on the map, its figures and buttons that act on it. ShowTownViewWindow
// picks one of two layouts by game mode, and as both use these numbers, TownViewWindow serves them
// both. The first four numbers are those of PlaceWindow, and the town's own buttons begin at
// W_PLACE_END. The window number is the town's index, from which the handlers look the town up
// anew. GetInfo collects the lines of text, with AddNeeds and DescribeNeed for the cargoes that
// the town lacks or got. Renaming and deleting first ask the player and act when the answer comes
// back.
enum TownViewWidgets {
	W_CAPTION = W_PLACE_CAPTION,
	W_VIEW = W_PLACE_VIEW,
	W_INFO = W_PLACE_INFO,
	W_LOCATION = W_PLACE_LOCATION,
	W_AUTHORITY = W_PLACE_END,
	W_RENAME,
	W_EXPAND,
	W_DELETE,
};

constexpr MinSize BUTTON{80, 12};
constexpr Fill FILL{1, 1};
constexpr Resize WIDER{1, 0};
constexpr PushTextButton _location_button{
	W_LOCATION, TXT_COMMON_LOCATION, TXT_TOWN_VIEW_TIP_LOCATION, BUTTON, FILL, WIDER};

constexpr Widgets _nested_town_game_view_widgets{
	COLOUR_BROWN,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_TOWN_VIEW_CAPTION}, ShadeBox{}, StickyBox{}},
	Panel{Inset{Padding{2}, Viewport{W_VIEW, MinSize{254, 86}, Fill{1, 0}, Resize{1, 1}, Padding{1}}}},
	Panel{W_INFO, MinSize{260, 32}, WIDER, Fill{1, 0}},
	Row{
		Row{
			NCF_EQUAL_SIZE,
			_location_button,
			PushTextButton{
				W_AUTHORITY, TXT_TOWN_VIEW_BUTTON_AUTHORITY, TXT_TOWN_VIEW_TIP_AUTHORITY, BUTTON, FILL, WIDER},
			PushTextButton{W_RENAME, TXT_COMMON_BUTTON_RENAME, TXT_TOWN_VIEW_TIP_RENAME, BUTTON, FILL, WIDER},
		},
		ResizeBox{},
	},
};

// Here renaming sits in the title row, because the lower row holds the buttons to expand and
// delete.
constexpr Widgets _nested_town_editor_view_widgets{
	COLOUR_BROWN,
	Row{
		CloseBox{},
		Caption{W_CAPTION, TXT_TOWN_VIEW_CAPTION},
		PushTextButton{W_RENAME, TXT_COMMON_BUTTON_RENAME, TXT_TOWN_VIEW_TIP_RENAME, MinSize{76, 14}},
		ShadeBox{},
		StickyBox{},
	},
	Panel{Inset{Padding{2}, Viewport{W_VIEW, MinSize{254, 86}, FILL, Resize{1, 1}, Padding{1}}}},
	Panel{W_INFO, MinSize{260, 32}, WIDER, Fill{1, 0}},
	Row{
		Row{
			NCF_EQUAL_SIZE,
			_location_button,
			PushTextButton{W_EXPAND, TXT_TOWN_VIEW_BUTTON_EXPAND, TXT_TOWN_VIEW_TIP_EXPAND, BUTTON, FILL, WIDER},
			PushTextButton{W_DELETE, TXT_SAVELOAD_DELETE, TXT_TOWN_VIEW_TIP_DELETE, BUTTON, FILL, WIDER},
		},
		ResizeBox{},
	},
};

// Both descriptions have the same class and size and differ in their widgets alone.
constexpr WindowDesc _town_game_view_desc{
	.default_width = 260,
	.default_height = 150,
	.cls = WCL_TOWN_VIEW,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_town_game_view_widgets,
};
constexpr WindowDesc _town_editor_view_desc{
	.default_width = 260,
	.default_height = 150,
	.cls = WCL_TOWN_VIEW,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_town_editor_view_widgets,
};

/* What the town needs. */

/** A line about a cargo without which the town doesn't grow; `default_name` is for worlds that don't have it. */
InfoLine DescribeNeed(TownEffect effect, uint16_t received, StringID default_name, StringID text_for_none)
{
	constexpr int INDENT = 20;
	// The first cargo with the effect settles the matter, as both ways out of the loop end the
	// search. If 12 units came last month, the line tells of those; at 0 it falls through to
	// text_for_none.
	for (const CargoID cargo : SetBits(_cargo_mask)) {
		if (CargoSpec::Get(cargo)->town_effect != effect) continue;
		if (received != 0) return {GetString(TXT_TOWN_VIEW_RECEIVED, {cargo, received}), INDENT};
		// The name of the world's own cargo replaces the default one, which remains if no cargo
		// has the effect.
		default_name = CargoSpec::Get(cargo)->name;
		break;
	}
	return {GetString(text_for_none, {default_name}), INDENT};
}

void AddNeeds(const Town *t, std::vector<InfoLine> &lines)
{
	// The tile's height counts in levels, so it is scaled before it is compared with the snow
	// line.
	const unsigned height = TileHeight(t->centre_tile) * TILE_HEIGHT;
	const uint8_t climate = GetClimate();
	// The lowest snow line decides whether there are lines at all, the present one merely how they
	// are worded. With a lowest line of 40 and a present one of 56, a town at 32 gets none, one at
	// 48 is told that it needs food in snow, and one at 56 that it needs it now.
	const bool snowy = climate == CLIMATE_ARCTIC && height >= LowestSnowLine();
	const bool dry = climate == CLIMATE_TROPIC && GetTropicZone(t->centre_tile) == TROPICZONE_DESERT;
	if (!snowy && !dry) return;

	// A desert has no season, so there the need is a present one at any height.
	const bool needed_now = dry || height >= GetSnowLine();
	lines.push_back({GetString(TXT_TOWN_VIEW_NEEDS)});
	lines.push_back(DescribeNeed(TE_FOOD, t->food_received_last_month, TXT_CARGO_FOOD,
		needed_now ? TXT_TOWN_VIEW_NEEDED : TXT_TOWN_VIEW_NEEDED_IN_SNOW));
	if (dry) {
		lines.push_back(DescribeNeed(TE_WATER, t->water_received_last_month, TXT_CARGO_WATER, TXT_TOWN_VIEW_NEEDED));
	}
}

/** A refusal comes at once; what can't be undone needs a word of the player. */
void AskToDeleteTown(const Town *t, Window *view)
{
	// Checked before the question, so that the player isn't asked to confirm what would be
	// refused.
	if (!MayTownGo(t)) {
		ShowErrorMessage(TXT_ERROR_CANT_DELETE_TOWN, INVALID_STRING_ID, 0, 0);
		return;
	}
	SetDParam(0, t->index);
	// The answer may come much later, so the function keeps no pointer to the town but finds it
	// again by the number of the window it is given.
	ShowQuery(TXT_SAVELOAD_DELETE, TXT_TOWN_VIEW_DELETE_QUESTION, view, [](Window *w, bool confirmed) {
		if (confirmed) DeleteTown(Town::Get(w->window_number));
	});
}

struct TownViewWindow : PlaceWindow {
	TownViewWindow(const WindowDesc &desc, int number)
	{
		// The tree has to exist before the caption of a city can be put into it, and that is done
		// before the window is finished, so that it is laid out with the right text.
		this->CreateNestedTree(desc);
		if (Town::Get(number)->is_city) this->GetWidget<NWidgetCore>(W_CAPTION)->data = TXT_TOWN_VIEW_CITY_CAPTION;
		this->FinishInitNested(desc, number);
		this->ShowPlace(ZOOM_NORMAL);
		this->SetWidgetDisabledState(W_RENAME, FollowsServer());
	}

	void OnClick(Point pt, int widget, int click_count) override
	{
		switch (widget) {
			case W_AUTHORITY: ShowTownAuthorityWindow(this->GetTown()->index); break;
			case W_RENAME:
				// Parameter of the name with which the query starts.
				SetDParam(0, this->window_number);
				ShowQueryString(TXT_COMMON_NAME_OF_TOWN, TXT_TOWN_RENAME_CAPTION, MAX_LENGTH_TOWN_NAME_BYTES,
					TOWN_NAME_WIDTH, this, CS_ALPHANUMERAL, QUERY_SHOW_DEFAULT);
				break;
			case W_EXPAND: ExpandTown(this->GetTown()); break;
			case W_DELETE: AskToDeleteTown(this->GetTown(), this); break;
			default: PlaceWindow::OnClick(pt, widget, click_count); break;
		}
	}

	void OnQueryTextFinished(const std::optional<std::string> &text) override
	{
		// No value means that the player gave up. An empty text is a value and goes on to the
		// command.
		if (!text.has_value()) return;
		/* The command is nobody's, so this player would not hear why it is refused. */
		const CommandCost renamed = DoCommandP(0, NewName{this->GetTown()->index, *text}, CMD_RENAME_TOWN);
		if (renamed.Succeeded()) return;
		// The reason may have parameters of its own, which must be in place before the message is
		// shown.
		renamed.SetTextParameters();
		ShowErrorMessage(TXT_ERROR_CANT_RENAME_TOWN, renamed.GetErrorMessage(), 0, 0);
	}

	/** A setting has changed that brings a line or takes it away. */
	void OnInvalidateData(int) override { GrowWindow(this, 0); }

protected:
	// Doesn't check the number, so the window must not be used once its town is gone.
	Town *GetTown() const { return Town::Get(this->window_number); }
	TileIndex GetPlace() const override { return this->GetTown()->centre_tile; }

	// The number of lines varies: three are fixed, needs add none, two or three, and noise one
	// more. A desert town with noise levels switched on has 3 + 3 + 1 = 7.
	std::vector<InfoLine> GetInfo() const override
	{
		const Town *t = this->GetTown();
		std::vector<InfoLine> lines{
			{GetString(TXT_TOWN_VIEW_POPULATION, {t->population, t->house_count})},
			{GetString(TXT_TOWN_VIEW_PASSENGERS, {t->pass_moved_last_month, t->pass_produced_last_month})},
			{GetString(TXT_TOWN_VIEW_MAIL, {t->mail_moved_last_month, t->mail_produced_last_month})},
		};
		AddNeeds(t, lines);
		if (_settings_game.economy.station_noise_level) {
			lines.push_back({GetString(TXT_TOWN_VIEW_NOISE, {t->noise_reached, t->MaxTownNoise()})});
		}
		return lines;
	}
};

} // namespace

void ShowTownViewWindow(TownID town)
{
	AllocateWindowDescFront<TownViewWindow>(
		_game_mode == GM_EDITOR ? _town_editor_view_desc : _town_game_view_desc, town);
}
