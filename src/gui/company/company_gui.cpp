/** The window of a company: who leads it, what it has and who owns it. Its player changes names, face and colours here.
 */
#include <algorithm>
#include <limits>

#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/company.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/network.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "command/outside.h"
#include "command/rename.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "company/company_func.h"
#include "company/performance.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/company/livery_gui.h"
#include "gui/company/manager_face_gui.h"
#include "gui/map/place_window.h"
#include "gui/network/network_gui.h"
#include "network/administration.h"
#include "network/game_packets.h"
#include "settings/game_settings.h"
#include "text/strings_func.h"
#include "vehicle/vehicle_count.h"
#include "viewport/tilehighlight.h"
#include "window/draw.h"
#include "window/query.h"
#include "window/window.h"

using namespace widgets;

namespace {

// Paints one company's face, vehicles, value and share owners, and turns clicks on its buttons
// into commands. Before painting, the window chooses which alternative buttons fit the moment (own
// company or another, headquarters or none, network game or not), and puts the painting off when
// that changed something. Questions for a text note the button in asked_by, and the answer comes
// later to OnQueryTextFinished, which picks the command by that note. The headquarters go a
// similar way: a click starts the selection of tiles, OnPlaceObject sends the command, and the
// button stays down until that succeeds or is aborted.
enum CompanyWidgets {
	W_CAPTION,
	W_FACE,
	W_PRESIDENT,
	W_FOUNDED,
	W_COLOUR_LABEL,
	W_COLOUR,
	W_VEHICLES_LABEL,
	W_VEHICLES,
	W_VALUE,
	W_SHARES,
	W_PLANES_BUTTONS,
	W_NEW_FACE,
	W_COLOUR_SCHEME,
	W_PRESIDENT_NAME,
	W_COMPANY_NAME,
	W_BUY_SHARE,
	W_SELL_SHARE,
	W_PLANES_HQ,
	W_VIEW_HQ,
	W_BUILD_HQ,
	W_PLANES_MOVE_HQ,
	W_MOVE_HQ,
	W_PADLOCK,
	W_PLANES_NETWORK,
	W_PASSWORD,
	W_JOIN,
};

constexpr Fill WIDE{1, 0};
constexpr Fill HIGH{0, 1};
constexpr MinSize BUTTON_COLUMN{90, 0};
constexpr int FACE_WIDTH = 92;

// The W_PLANES_ widgets hold alternatives for the same place, numbered from 0 in the order in
// which they stand here. ShowRightPlanes picks them by these numbers: in W_PLANES_NETWORK 0 is the
// empty space, 1 the password button and 2 the join button. Whoever adds or moves an alternative
// must change the numbers there too.
constexpr Widgets _nested_company_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_COMPANY_WINDOW_CAPTION}, ShadeBox{}, StickyBox{}},
	Panel{
		Row{
			Spacing{4, 6, 4},
			Column{
				Spacing{4, 2, 4},
				Empty{W_FACE, MinSize{FACE_WIDTH, 119}, WIDE},
				Empty{W_PRESIDENT, TextLines{2}, Fill{1, 1}},
			},
			Column{
				Row{
					Column{
						Spacing{4, 5, 5},
						PlainText{W_FOUNDED, TXT_COMPANY_WINDOW_FOUNDED, WIDE},
						Row{
							Spacing{0, 5, 0},
							PlainText{W_COLOUR_LABEL, TXT_COMPANY_WINDOW_COLOURS},
							Empty{W_COLOUR, MinSize{30, 0}, HIGH},
							Spacer{WIDE},
						},
						Row{
							Spacing{0, 4, 0},
							Column{PlainText{W_VEHICLES_LABEL, TXT_COMPANY_WINDOW_VEHICLES}, Spacer{HIGH}},
							Empty{W_VEHICLES, TextLines{VEH_COMPANY_END}},
							Spacer{WIDE},
						},
					},
					Column{
						Spacing{4, 2, 4},
						Planes{
							W_PLANES_HQ,
							PushTextButton{
								W_VIEW_HQ, TXT_COMPANY_WINDOW_BUTTON_VIEW_HQ, TXT_COMPANY_WINDOW_TIP_VIEW_HQ, WIDE},
							TextButton{
								W_BUILD_HQ, TXT_COMPANY_WINDOW_BUTTON_BUILD_HQ, TXT_COMPANY_WINDOW_TIP_BUILD_HQ, WIDE},
						},
						Planes{
							W_PLANES_MOVE_HQ,
							TextButton{
								W_MOVE_HQ, TXT_COMPANY_WINDOW_BUTTON_MOVE_HQ, TXT_COMPANY_WINDOW_TIP_MOVE_HQ, WIDE},
							Spacer{BUTTON_COLUMN},
						},
						Spacer{HIGH},
					},
				},
				PlainText{W_VALUE, TXT_COMPANY_WINDOW_VALUE, WIDE},
				Row{
					Column{
						Spacing{5, 5, 4},
						Empty{W_SHARES, TextLines{NUM_SHARES}, WIDE},
						Spacer{HIGH},
					},
					Column{
						Spacing{4, 2, 4},
						Spacer{BUTTON_COLUMN, HIGH},
						Row{
							Empty{W_PADLOCK},
							Planes{
								W_PLANES_NETWORK,
								Spacer{WIDE},
								PushTextButton{W_PASSWORD, TXT_COMPANY_WINDOW_BUTTON_PASSWORD,
									TXT_COMPANY_WINDOW_TIP_PASSWORD, WIDE},
								PushTextButton{
									W_JOIN, TXT_COMPANY_WINDOW_BUTTON_JOIN, TXT_COMPANY_WINDOW_TIP_JOIN, WIDE},
							},
						},
					},
				},
			},
		},
	},
	Planes{
		W_PLANES_BUTTONS,
		Row{
			NCF_EQUAL_SIZE,
			PushTextButton{W_NEW_FACE, TXT_COMPANY_WINDOW_BUTTON_FACE, TXT_COMPANY_WINDOW_TIP_FACE, WIDE},
			PushTextButton{W_COLOUR_SCHEME, TXT_COMPANY_WINDOW_BUTTON_COLOURS, TXT_COMPANY_WINDOW_TIP_COLOURS, WIDE},
			PushTextButton{
				W_PRESIDENT_NAME, TXT_COMPANY_WINDOW_BUTTON_PRESIDENT, TXT_COMPANY_WINDOW_TIP_PRESIDENT, WIDE},
			PushTextButton{W_COMPANY_NAME, TXT_COMPANY_WINDOW_BUTTON_NAME, TXT_COMPANY_WINDOW_TIP_NAME, WIDE},
		},
		Row{
			NCF_EQUAL_SIZE,
			PushTextButton{W_BUY_SHARE, TXT_COMPANY_WINDOW_BUTTON_BUY_SHARE, TXT_COMPANY_WINDOW_TIP_BUY_SHARE, WIDE},
			PushTextButton{W_SELL_SHARE, TXT_COMPANY_WINDOW_BUTTON_SELL_SHARE, TXT_COMPANY_WINDOW_TIP_SELL_SHARE, WIDE},
		},
	},
};

constexpr WindowDesc _company_desc{
	.cls = WCL_COMPANY,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_company_widgets,
};

constexpr uint32_t WIDEST_SHARE = 420; ///< so that the window fits on the screen, whatever companies are called

// Indexed by vehicle type in DrawVehicleCounts, so the order here must be that of the types.
constexpr StringID _company_view_vehicle_count_strings[VEH_COMPANY_END] = {
	TXT_COMPANY_WINDOW_TRAINS,
	TXT_COMPANY_WINDOW_ROADVEH,
	TXT_COMPANY_WINDOW_SHIPS,
	TXT_COMPANY_WINDOW_AIRCRAFT,
};

// Both window_number and owner hold the company's index. Whether it is the player's own is asked
// anew whenever it matters, because _local_company can change while the window is open.
struct CompanyWindow : Window {
	CompanyWindow(const WindowDesc &desc, int company)
	{
		this->owner = static_cast<Owner>(company);
		this->CreateNestedTree(desc);
		this->window_number = company;
		// ShowRightPlanes needs the widgets and, through GetCompany, the window number, so it has
		// to come after both. The planes are then already right when the window is finished and
		// measured.
		this->ShowRightPlanes();
		this->FinishInitNested(desc, company);
	}

	void OnPaint() override
	{
		// The call changes the planes as well as reporting it. At the next painting they are as
		// wanted, it returns false, and so the window doesn't go on repainting itself forever.
		if (!this->IsShaded() && this->ShowRightPlanes()) {
			this->SetDirty(); // only a part of the window may be drawn now
			return;
		}
		// A name that needs less height than there is leaves the window as it is; one that needs
		// more makes it grow before anything is drawn.
		if (!this->IsShaded() && this->GetWidget<NWidgetBase>(W_PRESIDENT)->current_height < this->GetNameHeight()) {
			GrowWindow(this, 0); // he has a longer name now
			return;
		}
		// The states must be set before the widgets are drawn, or the buttons would show those of
		// the painting before.
		this->DisableButtons();
		this->DrawWidgets();
	}

	void SetStringParameters(int widget) const override
	{
		switch (widget) {
			case W_CAPTION:
				SetDParam(0, this->window_number);
				SetDParam(1, this->window_number);
				break;
			case W_FOUNDED: SetDParam(0, this->GetCompany()->founding_year); break;
			case W_VALUE: SetDParam(0, CalculateCompanyValue(this->GetCompany())); break;
			default: break;
		}
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		switch (widget) {
			// OnPaint compares the height that results from this with what the name needs later.
			case W_PRESIDENT: size->height = std::max(size->height, this->GetNameHeight()); break;
			case W_COLOUR: *size = maxdim(*size, GetColourSampleSize(COLOUR_SAMPLE_SLANTED)); break;
			case W_VEHICLES:
				// The lines are measured with a fixed count and not with the present one, so the
				// window needn't change its size with each vehicle that is bought.
				SetDParam(0, 5000);
				MakeRoomFor(size, {}, _company_view_vehicle_count_strings);
				MakeRoomFor(size, {}, TXT_COMPANY_WINDOW_NO_VEHICLES);
				break;
			case W_VALUE:
				// The greatest 64-bit amount is measured, so the line has room however much the
				// company becomes worth.
				SetDParam(0, std::numeric_limits<int64_t>::max());
				MakeRoomFor(size, {}, TXT_COMPANY_WINDOW_VALUE);
				break;
			case W_SHARES:
				// Any company may turn out to be an owner, so the names of all are measured, with
				// the percentage of a single share.
				for (const Company *c : Company::Iterate()) {
					SetDParam(0, 100 / NUM_SHARES);
					SetDParam(1, c->index);
					MakeRoomFor(size, {}, TXT_COMPANY_WINDOW_SHARE);
				}
				size->width = std::min(size->width, WIDEST_SHARE);
				break;
			case W_PADLOCK:
				// Outside network games the padlock is never drawn, so it gets no room either.
				if (_networking) *size = maxdim(*size, GetSpriteSize(SPR_PADLOCK));
				break;
			default: break;
		}
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		const Company *c = this->GetCompany();
		switch (widget) {
			case W_FACE: DrawCompanyManagerFace(c->manager_face, c->colour, r.left, r.top); break;
			case W_PRESIDENT:
				SetDParam(0, c->index);
				DrawStringMultiLine(
					r.left, r.right, r.top, r.bottom, TXT_COMPANY_WINDOW_PRESIDENT, TC_KEEP, ALIGN_CENTRE);
				break;
			case W_COLOUR:
				// The 1 rounds the vertical middle up: from 10 to 21 it is 32 / 2 = 16, and not
				// 15.
				DrawColourSample(COLOUR_SAMPLE_SLANTED, _company_colours[c->index], (r.left + r.right) / 2,
					(r.top + r.bottom + 1) / 2);
				break;
			case W_VEHICLES: this->DrawVehicleCounts(r); break;
			case W_SHARES: this->DrawShareOwners(r); break;
			case W_PADLOCK:
				if (_networking && NetworkCompanyIsPassworded(c->index)) DrawSprite(SPR_PADLOCK, 0, r.left, r.top);
				break;
			default: break;
		}
	}

	void OnClick(Point, int widget, int) override
	{
		const CompanyID company = this->owner;
		// This is INVALID_TILE as long as there are no headquarters; DisableButtons disables
		// W_VIEW_HQ in that case.
		const TileIndex hq_tile = this->GetCompany()->hq_tile;
		switch (widget) {
			case W_NEW_FACE: ShowManagerFaceWindow(company, this); break;
			case W_COLOUR_SCHEME: ShowCompanyLiveryWindow(company); break;
			case W_PRESIDENT_NAME:
				this->AskForName(widget, TXT_COMMON_NAME_OF_PRESIDENT, TXT_COMPANY_QUERY_PRESIDENT_CAPTION,
					MAX_LENGTH_PRESIDENT_NAME_BYTES, 94);
				break;
			case W_COMPANY_NAME:
				this->AskForName(widget, TXT_COMMON_NAME_OF_COMPANY, TXT_COMPANY_QUERY_NAME_CAPTION,
					MAX_LENGTH_COMPANY_NAME_BYTES, 150);
				break;
			case W_BUY_SHARE:
				// The command is told whose shares are traded, and not who trades them.
				DoCommandP(0, OneCompany{company}, CMD_BUY_SHARE_IN_COMPANY | CMD_MSG(TXT_ERROR_CANT_BUY_SHARES));
				break;
			case W_SELL_SHARE:
				DoCommandP(0, OneCompany{company}, CMD_SELL_SHARE_IN_COMPANY | CMD_MSG(TXT_ERROR_CANT_SELL_SHARES));
				break;
			case W_VIEW_HQ: GoToTile(hq_tile); break;
			case W_BUILD_HQ:
			case W_MOVE_HQ:
				// The buttons were chosen at the last painting, and the player may have changed
				// companies since, so ownership is checked again at the click.
				if (this->IsOwn()) this->TakeHeadquarters(widget);
				break;
			case W_PASSWORD:
				if (this->IsOwn()) ShowNetworkCompanyPasswordWindow(this);
				break;
			case W_JOIN: this->Join(); break;
			default: break;
		}
	}

	// No text means that the question was cancelled. An empty text is an answer like others and is
	// passed on.
	void OnQueryTextFinished(const std::optional<std::string> &text) override
	{
		if (!text) return;
		// Joining is excepted because it is asked about a company that isn't the player's own, so
		// the check would throw away each password.
		if (this->asked_by != W_JOIN && !this->IsOwn()) return; // the player leads another company by now
		switch (this->asked_by) {
			case W_PRESIDENT_NAME:
				// The new name goes out without saying whose president is meant. That is why the
				// check above must come first: the question may have been asked when the player
				// led this window's company, and answered when he no longer does.
				DoCommandP(0, NewName{.name = *text}, CMD_RENAME_PRESIDENT | CMD_MSG(TXT_ERROR_CANT_RENAME_PRESIDENT));
				break;
			case W_COMPANY_NAME:
				DoCommandP(0, NewName{.name = *text}, CMD_RENAME_COMPANY | CMD_MSG(TXT_ERROR_CANT_RENAME_COMPANY));
				break;
			// The text is the password that Join asked for.
			case W_JOIN: NetworkClientRequestMove(this->owner, *text); break;
			default: break;
		}
	}

	// Building and moving the headquarters both end here with the same command; the tile is what
	// the player clicked.
	void OnPlaceObject(Point, TileIndex tile) override
	{
		const CommandCost built =
			DoCommandP(tile, {}, CMD_BUILD_COMPANY_HQ | CMD_MSG(TXT_ERROR_CANT_BUILD_HEADQUARTERS));
		// After a failure the selection stays active and the button down, so the player can try
		// another tile at once.
		if (built.Failed()) return;
		ResetObjectToPlace();
		this->RaiseButtons();
	}

	void OnPlaceObjectAbort() override { this->RaiseButtons(); }
	// Vehicle counts, value and shares change without a message to this window. The regular
	// repainting brings them up to date, and OnPaint checks the planes and the president's name on
	// the way.
	void OnHundredthTick() override { this->SetDirty(); }

private:
	// Looked up at each call, so the window keeps no pointer that could become stale. The company
	// has to exist; ShowCompany checks that before it opens the window.
	const Company *GetCompany() const { return Company::Get(this->window_number); }
	bool IsOwn() const { return this->window_number == _local_company; }
	bool HasHeadquarters() const { return this->GetCompany()->hq_tile != INVALID_TILE; }

	/** Of the president's, below his face. */
	uint32_t GetNameHeight() const
	{
		SetDParam(0, this->window_number);
		// Measured at the least width that the column can have, so the result doesn't depend on
		// how wide the column came out. In a wider one the name needs no more lines than this.
		return GetStringHeight(TXT_COMPANY_WINDOW_PRESIDENT, FACE_WIDTH);
	}

	/** Whether something else is shown than before. */
	bool ShowRightPlanes()
	{
		const bool own = this->IsOwn();
		const bool has_hq = this->HasHeadquarters();
		// For the player's own company with headquarters, outside a network game, the planes are
		// 0, 0, 0 and 0: own buttons, view, move and an empty space. For another's company in a
		// network game they are 1, 0, 1 and 2: shares, view, an empty space and join.
		const struct {
			int widget;
			int plane;
		} wanted[] = {
			{W_PLANES_BUTTONS, own ? 0 : 1},
			{W_PLANES_HQ, own && !has_hq ? 1 : 0},
			{W_PLANES_MOVE_HQ, own && has_hq ? 0 : 1},
			{W_PLANES_NETWORK, !_networking ? 0
							   : own        ? 1
											: 2},
		};
		bool changed = false;
		for (const auto &[widget, plane] : wanted) {
			auto *planes = this->GetWidget<NWidgetStacked>(widget);
			// Planes that are right already are skipped, so the result is true just when something
			// changed. OnPaint relies on this.
			if (planes->displayed_plane == plane) continue;
			planes->SetDisplayedPlane(plane);
			changed = true;
		}
		return changed;
	}

	void DisableButtons()
	{
		const Company *c = this->GetCompany();
		this->SetWidgetDisabledState(W_VIEW_HQ, !this->HasHeadquarters());
		this->SetWidgetDisabledState(W_JOIN, c->is_ai);

		/* Nobody buys the last share of a company that a player leads. */
		const unsigned free_shares = GetAmountOwnedBy(c, INVALID_COMPANY);
		const bool can_trade = _settings_game.economy.allow_shares && _local_company != COMPANY_SPECTATOR;
		// Shares that INVALID_COMPANY owns are the free ones. When one is left, 1 <= 1 disables
		// the button for a player's company, while 1 <= 0 is false and leaves it enabled for an
		// AI's.
		this->SetWidgetDisabledState(W_BUY_SHARE, !can_trade || free_shares <= (c->is_ai ? 0u : 1u));
		// For a spectator can_trade is false already, so his shares are never asked for.
		this->SetWidgetDisabledState(W_SELL_SHARE, !can_trade || GetAmountOwnedBy(c, _local_company) == 0);
	}

	void DrawVehicleCounts(const Rect &r) const
	{
		unsigned counts[VEH_COMPANY_END];
		CountCompanyVehicles(this->owner, counts);
		int y = r.top;
		for (int type = 0; type < VEH_COMPANY_END; type++) {
			// Types without vehicles take up no line; those below move up.
			if (counts[type] == 0) continue;
			SetDParam(0, counts[type]);
			DrawString(r.left, r.right, y, _company_view_vehicle_count_strings[type]);
			y += GetCharacterHeight(FS_NORMAL);
		}
		// If y hasn't moved, no line was drawn, so the company has no vehicles.
		if (y == r.top) DrawString(r.left, r.right, y, TXT_COMPANY_WINDOW_NO_VEHICLES);
	}

	void DrawShareOwners(const Rect &r) const
	{
		int y = r.top;
		for (const Company *c : Company::Iterate()) {
			const unsigned shares = GetAmountOwnedBy(this->GetCompany(), c->index);
			// An owner who is listed has at least one share, so there can't be more lines than the
			// NUM_SHARES for which the widget has room.
			if (shares == 0) continue;
			// Multiplying first keeps the fraction: with 4 shares in all, 3 of them give 300 / 4 =
			// 75, while 3 / 4 would already be 0.
			SetDParam(0, shares * 100 / NUM_SHARES);
			SetDParam(1, c->index);
			DrawString(r.left, r.right, y, TXT_COMPANY_WINDOW_SHARE);
			y += GetCharacterHeight(FS_NORMAL);
		}
	}

	void AskForName(int widget, StringID name, StringID caption, uint16_t size, uint16_t width)
	{
		// The answer doesn't say to which question it belongs, so the button is noted before the
		// question opens. A later question replaces the note.
		this->asked_by = widget;
		SetDParam(0, this->window_number);
		ShowQueryString(name, caption, size, width, this, CS_ALPHANUMERAL, QUERY_SHOW_DEFAULT);
	}

	void TakeHeadquarters(int widget)
	{
		constexpr int SIDE = 2;
		// Passing this window makes it the one whose OnPlaceObject and OnPlaceObjectAbort are
		// called.
		SetObjectToPlaceWnd(SPR_CURSOR_HEADQUARTERS, 0, HLS_AREA, this);
		SetTileSelectSize(SIDE, SIDE);
		// The button stays down as a sign that a tile is awaited, until RaiseButtons is called
		// after success or abort.
		this->SetWidgetLoweredState(widget, true);
		this->SetWidgetDirty(widget);
	}

	void Join()
	{
		// Without this note OnQueryTextFinished would take the password for the answer to an
		// earlier question.
		this->asked_by = W_JOIN;
		// The server moves its own player directly and isn't asked for a password. A client has to
		// request the move, with an empty password where the company has none.
		if (_network_server) {
			NetworkServerDoMove(CLIENT_ID_SERVER, this->owner);
			MarkWholeScreenDirty();
		} else if (NetworkCompanyIsPassworded(this->owner)) {
			ShowQueryString(TXT_COMMON_EMPTY, TXT_NETWORK_COMPANY_PASSWORD_CAPTION, NETWORK_PASSWORD_LENGTH + 1, 0,
				this, CS_ALPHANUMERAL, QUERY_SECRET);
		} else {
			NetworkClientRequestMove(this->owner, "");
		}
	}

	int asked_by = -1; ///< the button whose question is open
};

} // namespace

void ShowCompany(CompanyID company)
{
	// The window looks its company up without checking, so a number without a company must be
	// stopped here.
	if (Company::IsValidID(company)) AllocateWindowDescFront<CompanyWindow>(_company_desc, company);
}
