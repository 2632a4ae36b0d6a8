/**
 * The window of a station: what waits there and where it came from, and what the station accepts or how it is rated.
 *
 * The cargo that waits is listed anew for every paint. Clicks go by the list that the player saw, which holds numbers
 * alone.
 */
#include <algorithm>
#include <vector>

#include "base/percent.h"
#include "cargo/cargotype.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/station.h"
#include "catalogue/texts/town.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "command/rename.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/map/base_station_window.h"
#include "gui/map/cargo_list.h"
#include "gui/map/place_window.h"
#include "station/station.h"
#include "text/strings_func.h"
#include "window/draw.h"

using namespace widgets;

namespace {

// Shows one station: rows of waiting cargo in a scrolled list, and below them a text on the cargo
// it accepts or on its ratings. A paint goes from the station to the rows, from the rows to the
// scrollbar and the widgets, and ends with the lower text, which may find its panel too small and
// make the window grow. Clicks on rows, and on the button that switches the text, alter only a few
// flags of the window; the next paint turns them into a picture. The line counts of the two texts
// are kept apart, so that the panel's height can follow the one that is shown.
enum StationViewWidgets {
	W_CAPTION,
	W_WAITING,
	W_SCROLLBAR,
	W_SERVICE = SVW_ACCEPTANCE_OR_RATINGS,
	W_LOCATION,
	W_SWITCH, ///< between what it accepts and how it is rated
	W_RENAME,
	// OnClick subtracts W_TRAINS to get a VehicleType, so the values of these four must keep the
	// order of that type.
	W_TRAINS = SVW_TRAINS,
	W_ROADVEHS = SVW_ROADVEHS,
	W_SHIPS = SVW_SHIPS,
	W_PLANES = SVW_PLANES,
};

constexpr Widgets _nested_station_view_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_STATION_VIEW_CAPTION}, ShadeBox{}, StickyBox{}},
	Row{Panel{W_WAITING, Rows{5}, MinSize{237, 0}}, VScrollbar{W_SCROLLBAR}},
	Panel{W_SERVICE, MinSize{249, 32}, Resize{1, 0}, Fill{1, 0}},
	Row{
		NCF_EQUAL_SIZE,
		PushTextButton{
			W_LOCATION, TXT_COMMON_LOCATION, TXT_STATION_VIEW_TIP_LOCATION, MinSize{60, 12}, Fill{1, 0}, Resize{1, 0}},
		PushTextButton{W_SWITCH, TXT_STATION_VIEW_BUTTON_RATINGS, TXT_STATION_VIEW_TIP_RATINGS, MinSize{61, 12},
			Fill{1, 0}, Resize{1, 0}},
		PushTextButton{
			W_RENAME, TXT_COMMON_BUTTON_RENAME, TXT_STATION_VIEW_TIP_RENAME, MinSize{60, 12}, Fill{1, 0}, Resize{1, 0}},
		PushTextButton{W_TRAINS, TXT_COMMON_SYMBOL_TRAIN, TXT_STATION_VIEW_TIP_TRAINS, MinSize{14, 12}},
		PushTextButton{W_ROADVEHS, TXT_COMMON_SYMBOL_LORRY, TXT_STATION_VIEW_TIP_ROADVEH, MinSize{14, 12}},
		PushTextButton{W_PLANES, TXT_COMMON_SYMBOL_AIRCRAFT, TXT_STATION_VIEW_TIP_AIRCRAFT, MinSize{14, 12}},
		PushTextButton{W_SHIPS, TXT_COMMON_SYMBOL_SHIP, TXT_STATION_VIEW_TIP_SHIPS, MinSize{14, 12}},
		ResizeBox{},
	},
};

constexpr WindowDesc _station_view_desc{
	.default_width = 249,
	.default_height = 110,
	.cls = WCL_STATION_VIEW,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_station_view_widgets,
};

/** All that waits of a cargo, or below it the part that set out from another station. */
struct WaitingRow {
	CargoID cargo;
	bool is_heading;
	bool can_expand; ///< of headings: some of it comes from elsewhere
	// INVALID_STATION in headings, but also where the source of the cargo is gone, so only
	// is_heading tells the two kinds of row apart.
	StationID source;
	unsigned count;
};

struct StationViewWindow : BaseStationWindow {
	StationViewWindow(const WindowDesc &desc, int number) : BaseStationWindow(VLK_STATION)
	{
		// The line counts have initialisers and are set before this body runs, so UpdateWidgetSize
		// can already rely on them.
		this->InitNested(desc, number);
		// The number must be that of a station that exists, which ShowStationViewWindow checks
		// before it makes the window.
		this->TakeOwnerOf(*Station::Get(number));
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		// One pixel is left above the text and one below it: three lines of 10 pixels need 32.
		if (widget == W_SERVICE) size->height = this->ServiceLines() * LineHeight() + 2;
	}

	void SetStringParameters(int widget) const override
	{
		if (widget != W_CAPTION) return;
		const Station *st = Station::GetIfValid(this->window_number);
		SetDParam(0, this->window_number);
		// The caption may be asked for when the station is gone; it then names no facilities.
		SetDParam(1, st != nullptr ? st->facilities : FACILITY_NONE);
	}

	void OnPaint() override
	{
		const Station *st = Station::GetIfValid(this->window_number);
		// Without its station the window paints nothing, and the rows stay as they were.
		if (st == nullptr) return;
		this->ListWaiting(*st);
		// The title takes row 0, so row n of the list is rows[n - 1] wherever rows are drawn or
		// clicked.
		this->vscroll.SetCount(1 + this->rows.size());
		this->SetWidgetDisabledState(W_RENAME, st->owner != _local_company);
		// With no callers the set is empty, and the four tests below disable all the vehicle
		// buttons at once.
		const StationFacility called_at = this->HasCallers() ? st->facilities : FACILITY_NONE;
		this->SetWidgetDisabledState(W_TRAINS, (called_at & FACILITY_TRAIN) == 0);
		this->SetWidgetDisabledState(W_ROADVEHS, (called_at & (FACILITY_TRUCK_STOP | FACILITY_BUS_STOP)) == 0);
		this->SetWidgetDisabledState(W_PLANES, (called_at & FACILITY_AIRPORT) == 0);
		this->SetWidgetDisabledState(W_SHIPS, (called_at & FACILITY_DOCK) == 0);
		this->DrawWidgets();
		// Comes after the widgets, since its text lies on the panel that they draw. A shaded
		// window must not get here, or it would be made to grow.
		if (!this->IsShaded()) this->DrawService(*st);
	}

	/** The title stands in row 0. */
	void DrawRow(RowRect r, int, int row) const override
	{
		if (row > 0) return DrawWaiting(r, this->rows[row - 1]);
		SetDParam(0, this->rows.empty() ? TXT_COMMON_NOTHING : TXT_COMMON_EMPTY);
		DrawString(r, TXT_STATION_VIEW_WAITING);
	}

	void OnRowClick(int, int row, int, int) override
	{
		// Rows of single sources do nothing. A heading that can't expand still flips its bit,
		// which takes effect as soon as cargo from elsewhere waits.
		if (row == 0 || !this->rows[row - 1].is_heading) return;
		// The bit belongs to the cargo and not to the row, so it outlasts the new listing at each
		// paint.
		ToggleBit(this->expanded, this->rows[row - 1].cargo);
		this->SetDirty();
	}

	void OnClick(Point, int widget, int) override
	{
		switch (widget) {
			case W_LOCATION: this->ShowPlace(); break;
			case W_SWITCH: this->SwitchService(); break;
			case W_RENAME: this->AskForName(TXT_COMMON_NAME_OF_STATION, TXT_STATION_VIEW_RENAME_CAPTION); break;
			case W_TRAINS:
			case W_ROADVEHS:
			case W_SHIPS:
			case W_PLANES: this->ShowCallers(static_cast<VehicleType>(widget - W_TRAINS)); break;
			default: break;
		}
	}

	void OnQueryTextFinished(const std::optional<std::string> &text) override
	{
		// No text at all means there is nothing to send; an empty text does go on to the command.
		if (!text) return;
		DoCommandP(0, NewName{static_cast<uint32_t>(this->window_number), *text},
			CMD_RENAME_STATION | CMD_MSG(TXT_ERROR_CANT_RENAME_STATION));
	}

private:
	static int LineHeight() { return GetCharacterHeight(FS_NORMAL); }

	/* The cargo that waits. */

	void ListWaiting(const Station &st)
	{
		this->rows.clear();
		for (CargoID cargo = 0; cargo < NUM_CARGO; cargo++) {
			const StationCargoList &waiting = st.goods[cargo].cargo;
			if (waiting.Empty()) continue;
			const auto is_foreign = [&st](const CargoPacket *packet) { return packet->source_station != st.index; };
			// A packet whose source is gone has INVALID_STATION, which differs from this station
			// too and so counts as foreign.
			const bool can_expand = std::ranges::any_of(*waiting.Packets(), is_foreign);
			// The heading counts all that waits, while cargo from this station gets no row of its
			// own: of 50 units with 20 from elsewhere, the heading says 50 and the row below it
			// 20.
			this->rows.push_back({cargo, true, can_expand, INVALID_STATION, waiting.Count()});
			if (!can_expand || !HasBit(this->expanded, cargo)) continue;

			// An index and not an iterator, because CountPacket appends to the vector and may move
			// its contents.
			const size_t first = this->rows.size();
			for (const CargoPacket *packet : *waiting.Packets()) {
				if (is_foreign(packet)) this->CountPacket(first, cargo, *packet);
			}
		}
	}

	/** Each source has one row, from `first` on. */
	void CountPacket(size_t first, CargoID cargo, const CargoPacket &packet)
	{
		// The search must not start before `first`. Rows of earlier cargos can have the same
		// source, and this cargo's own heading has INVALID_STATION, which would match packets
		// whose source is gone.
		const auto row = std::find_if(this->rows.begin() + first, this->rows.end(),
			[&packet](const WaitingRow &r) { return r.source == packet.source_station; });
		if (row != this->rows.end()) {
			row->count += packet.count;
		} else {
			// Sources thus stand in the order in which their first packets are met.
			this->rows.push_back({cargo, false, false, packet.source_station, packet.count});
		}
	}

	void DrawWaiting(RowRect r, const WaitingRow &row) const
	{
		SetDParam(0, row.cargo);
		SetDParam(1, row.count);
		if (!row.is_heading) {
			SetDParam(2, row.source);
			const bool is_gone = row.source == INVALID_STATION;
			DrawString(
				r, is_gone ? TXT_STATION_VIEW_CARGO_FROM_GONE : TXT_STATION_VIEW_CARGO_FROM, TC_KEEP, ALIGN_RIGHT);
			return;
		}

		if (row.can_expand) {
			Dimension sign;
			// Measures both signs, so that the text beside them doesn't shift when a row is
			// expanded or collapsed.
			MakeRoomFor(&sign, {1, 0}, {TXT_STATION_VIEW_EXPAND, TXT_STATION_VIEW_COLLAPSE});
			const bool is_expanded = HasBit(this->expanded, row.cargo);
			// TakeEnd also shortens the row, which keeps the text drawn next clear of the sign.
			DrawString(r.TakeEnd(sign.width, 1), is_expanded ? TXT_STATION_VIEW_COLLAPSE : TXT_STATION_VIEW_EXPAND,
				TC_BLACK, ALIGN_RIGHT);
		}
		// The text is aligned to the right; what DrawString returns bounds the room that is left
		// for the icons.
		r.EndBefore(DrawString(r, TXT_STATION_VIEW_CARGO, TC_KEEP, ALIGN_RIGHT), 1);
		DrawIcons(r, row);
	}

	/** One for ten units, as many as fit beside the text. */
	static void DrawIcons(RowRect r, const WaitingRow &row)
	{
		constexpr int ICON_WIDTH = 10;
		constexpr unsigned UNITS = 10;
		// Rounds to the nearest ten: 4 units give no icon, 14 give one and 15 give two. A room of
		// 57 pixels holds five at most, and a negative room counts as none.
		const int count = std::min<int>((row.count + UNITS / 2) / UNITS, std::max(0, r.right - r.left) / ICON_WIDTH);
		const SpriteID icon = CargoSpec::Get(row.cargo)->GetCargoIcon();
		for (int i = 0; i < count; i++) DrawSprite(icon, 0, r.TakeStart(ICON_WIDTH).left, r.top);
	}

	/* What it accepts, or how it is rated. */

	int ServiceLines() const { return this->shows_ratings ? this->rating_lines : this->acceptance_lines; }

	/** The window grows when it has too few lines, and is drawn once more. */
	void DrawService(const Station &st)
	{
		const Rect r = this->GetWidget<NWidgetBase>(W_SERVICE)->GetCurrentRect();
		const int bottom = this->shows_ratings ? DrawRatings(st, r) : DrawAcceptance(st, r);
		// Takes off the pixel above the text and rounds up to whole lines. With lines of 10 pixels
		// and the top at 100, a bottom of 131 needs three lines, and one of 132 needs four.
		const int needed = (bottom - r.top - 1 + LineHeight() - 1) / LineHeight();
		// The counts only ever rise here. The new one must be stored before the window grows, as
		// UpdateWidgetSize reads it for the panel's height.
		if (needed <= this->ServiceLines()) return;
		(this->shows_ratings ? this->rating_lines : this->acceptance_lines) = needed;
		GrowWindow(this, 0);
	}

	/* Both tell the line below. */

	static int DrawAcceptance(const Station &st, const Rect &r)
	{
		CargoTypes accepted = 0;
		for (CargoID cargo = 0; cargo < NUM_CARGO; cargo++) {
			if (st.goods[cargo].IsAccepted()) SetBit(accepted, cargo);
		}
		// The bottom is left open, so the text is laid out in full and the result tells how much
		// room it needs, even if that is more than the panel has.
		return DrawCargoListText(accepted, {r.left + 2, r.top + 1, r.right - 2, INT32_MAX}, TXT_STATION_ACCEPTS);
	}

	static int DrawRatings(const Station &st, const Rect &r)
	{
		int y = r.top + 1;
		DrawString(r.left + 2, r.right - 2, y, TXT_STATION_VIEW_RATINGS);
		y += LineHeight();
		for (const CargoID cargo : SetBits(_cargo_mask)) {
			const GoodsEntry &goods = st.goods[cargo];
			if (!goods.IsSupplied()) continue;
			SetDParam(0, CargoSpec::Get(cargo)->name);
			// Dividing by 32 turns a rating into a step from the worst text: 175 gives step 5. The
			// texts must therefore follow each other from worst to best.
			SetDParam(1, TXT_TOWN_RATING_WORST + goods.rating / 32);
			SetDParam(2, ToPercent(goods.rating));
			DrawString(r.left + 8, r.right - 8, y, TXT_STATION_VIEW_RATING);
			y += LineHeight();
		}
		// When no cargo is rated, this is the line below the title.
		return y;
	}

	void SwitchService()
	{
		// Has to be read before the flag flips, since ServiceLines answers for the text that is
		// shown.
		const int lines_before = this->ServiceLines();
		this->shows_ratings = !this->shows_ratings;
		auto *button = this->GetWidget<NWidgetCore>(W_SWITCH);
		if (this->shows_ratings) {
			// The button names the text that a click would bring, not the one on view.
			button->SetDataTip(TXT_STATION_VIEW_BUTTON_ACCEPTS, TXT_STATION_VIEW_TIP_ACCEPTS);
		} else {
			button->SetDataTip(TXT_STATION_VIEW_BUTTON_RATINGS, TXT_STATION_VIEW_TIP_RATINGS);
		}
		// The difference may be negative: with the first counts, going to the ratings adds ten
		// lines, and going back takes ten away.
		GrowWindow(this, (this->ServiceLines() - lines_before) * LineHeight());
	}

	std::vector<WaitingRow> rows;
	CargoTypes expanded = 0; ///< cargos with a row for each source
	bool shows_ratings = false;
	// A start value, which DrawService raises when the text needs more.
	int rating_lines = 13;
	int acceptance_lines = 3;
};

} // namespace

void ShowStationViewWindow(StationID station)
{
	if (Station::IsValidID(station)) AllocateWindowDescFront<StationViewWindow>(_station_view_desc, station);
}
