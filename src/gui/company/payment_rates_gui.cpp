/** What each cargo earns, and how that falls with the time on the way. */
#include <algorithm>

#include "base/bitmath_func.h"
#include "cargo/cargopayment.h"
#include "cargo/cargotype.h"
#include "catalogue/texts/graph.h"
#include "catalogue/texts/money.h"
#include "gfx/gfx_func.h"
#include "gui/company/graph_gui.h"
#include "gui/company/graph_window.h"
#include "text/strings_func.h"

using namespace widgets;

namespace {

enum CargoPaymentRatesWidgets {
	W_BACKGROUND,
	W_HEADER,
	W_GRAPH,
	W_FOOTER,
	W_CARGO_FIRST, ///< this and the next ones in the order of cargo types
};

constexpr int SAMPLE_WIDTH = 9; ///< the box in the colour of a cargo's line
constexpr int SAMPLE_HEIGHT = 6;

/** Hidden cargos: bit i stands for the i-th that the game has. Stays when the window closes. */
uint32_t _legend_excluded_cargo;

// Only cargos of this game get a button, but the index counts by cargo type and so can have gaps:
// with cargos 0 and 2 the buttons are W_CARGO_FIRST and W_CARGO_FIRST + 2. SetBits() goes upwards,
// so the last index is the biggest.
std::unique_ptr<NWidgetBase> MakeCargoButtons(int *biggest_index)
{
	auto column = std::make_unique<NWidgetVertical>();
	for (const CargoID cargo : SetBits(_cargo_mask)) {
		*biggest_index = W_CARGO_FIRST + cargo;
		auto button = std::make_unique<NWidgetBackground>(WGT_PANEL, COLOUR_ORANGE, *biggest_index);
		button->SetFill(1, 0);
		button->SetLowered(true);
		// No text here, as DrawWidget() draws the sample and the name.
		button->SetDataTip(0, TXT_GRAPH_PAYMENT_TIP_CARGO);
		column->Add(std::move(button));
	}
	return column;
}

// Part of the widget tree and of the sum in GetRoomBesideButtons(), which have to agree.
constexpr uint32_t RIGHT_MARGIN = 5;
constexpr Padding AXIS_TITLE{2, 0, 2, 0};

constexpr Widgets _nested_cargo_payment_rates_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{TXT_GRAPH_PAYMENT_CAPTION}, ShadeBox{}, StickyBox{}},
	Panel{
		W_BACKGROUND,
		Label{W_HEADER, TXT_GRAPH_PAYMENT_Y_AXIS, MinSize{0, 6}, AXIS_TITLE, Fill{1, 0}},
		Row{
			Empty{W_GRAPH, MinSize{495, 0}, Fill{1, 1}},
			Column{Spacer{Fill{0, 1}}, Subtree{MakeCargoButtons}, Spacer{Fill{0, 1}}}, // add-ons have up to 32 cargos
			Spacer{MinSize{RIGHT_MARGIN, 0}, Fill{0, 1}},
		},
		Label{W_FOOTER, TXT_GRAPH_PAYMENT_X_AXIS, MinSize{0, 6}, AXIS_TITLE, Fill{1, 0}},
	},
};

constexpr WindowDesc _cargo_payment_rates_desc{
	.cls = WCL_PAYMENT_RATES,
	.nwid_parts = _nested_cargo_payment_rates_widgets,
};

// Buttons go by cargo type, but datasets are filled without gaps, and the bits of
// _legend_excluded_cargo count like datasets. OnHundredthTick(), OnClick() and LowerShownCargos()
// therefore have to go through _cargo_mask in the same order.
struct PaymentRatesGraphWindow : BaseGraphWindow {
	PaymentRatesGraphWindow(const WindowDesc &desc, int number) : BaseGraphWindow(W_GRAPH, false, TXT_MONEY_AMOUNT)
	{
		this->num_vert_lines = COLUMNS;
		this->num_on_x_axis = COLUMNS;
		this->month = NO_MONTH;
		this->x_values_start = 10;
		this->x_values_increment = 10;
		// Fills the datasets before InitNested() lays out the window. LowerShownCargos() needs the
		// widgets and so comes after it.
		this->OnHundredthTick();
		this->InitNested(desc, number);
		this->LowerShownCargos();
	}

	void OnHundredthTick() override
	{
		// Kept for comparison, so that the window is redrawn only when an income, a colour or the
		// set of cargos has changed.
		const auto before = this->datasets;
		this->excluded_data = _legend_excluded_cargo;
		this->num_dataset = 0;
		for (const CargoID cargo : SetBits(_cargo_mask)) {
			Dataset &dataset = this->datasets[this->num_dataset++];
			dataset.colour = CargoSpec::Get(cargo)->legend_colour;
			for (int i = 0; i < COLUMNS; i++) {
				// Runs from 4 to 80 while the axis runs from 10 to 200, so one unit of transit
				// time is 2.5 on the axis.
				const auto transit_time = static_cast<uint8_t>(4 * (i + 1));
				dataset.values[i] = GetTransportedGoodsIncome(10, 20, transit_time, cargo);
			}
		}
		if (this->datasets != before) this->SetDirty();
	}
	void OnInvalidateData(int) override { this->OnHundredthTick(); }

	void UpdateWidgetSize(
		int widget, Dimension *size, const Dimension &padding, Dimension *fill, Dimension *resize) override
	{
		if (widget < W_CARGO_FIRST) {
			BaseGraphWindow::UpdateWidgetSize(widget, size, padding, fill, resize);
			if (widget == W_GRAPH) size->width = std::min(size->width, GetRoomBesideButtons());
			return;
		}
		const Dimension button = GetButtonSize(widget - W_CARGO_FIRST);
		size->width = std::max(size->width, button.width);
		size->height = std::max(size->height, button.height);
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget < W_CARGO_FIRST) {
			BaseGraphWindow::DrawWidget(r, widget);
			return;
		}
		const CargoSpec *cs = CargoSpec::Get(widget - W_CARGO_FIRST);
		RowRect row = RowRect::Inside(r);
		const int pressed = this->IsWidgetLowered(widget) ? 1 : 0;
		const int x = row.TakeStart(SAMPLE_WIDTH, 5).left + pressed;
		const int y = r.top + pressed;
		// The first rectangle remains visible as a frame one pixel wide around the 7 x 4 pixels in
		// the cargo's colour. Both corners belong to a rectangle, hence the - 1.
		GfxFillRect(x, y, x + SAMPLE_WIDTH - 1, y + SAMPLE_HEIGHT - 1, 0);
		GfxFillRect(x + 1, y + 1, x + SAMPLE_WIDTH - 2, y + SAMPLE_HEIGHT - 2, cs->legend_colour);
		SetDParam(0, cs->name);
		DrawString(row.left + pressed, row.right + 2, y, TXT_GRAPH_PAYMENT_CARGO);
	}

	void OnClick(Point, int widget, int) override
	{
		if (widget < W_CARGO_FIRST) return;
		// The number of cargos below this one is its dataset. With cargos 0, 1 and 3, a click on
		// cargo 3 keeps the bits 0 and 1, so bit 2 is toggled.
		const uint32_t cargos_before = _cargo_mask & ((uint32_t{1} << (widget - W_CARGO_FIRST)) - 1);
		ToggleBit(_legend_excluded_cargo, static_cast<uint8_t>(CountBits(cargos_before)));
		this->excluded_data = _legend_excluded_cargo;
		this->LowerShownCargos();
		this->SetDirty();
	}

private:
	static constexpr int COLUMNS = 20;

	static Dimension GetButtonSize(CargoID cargo)
	{
		SetDParam(0, CargoSpec::Get(cargo)->name);
		const Dimension text = GetStringBoundingBox(TXT_GRAPH_PAYMENT_CARGO);
		// The 18 pixels hold the sample of 9, the gap of 5 behind it and 4 for the edges.
		return {text.width + 18, text.height + 2};
	}

	/** Else the buttons would lie beyond the edge of the screen. */
	static uint32_t GetRoomBesideButtons()
	{
		uint32_t buttons = 0;
		for (const CargoID cargo : SetBits(_cargo_mask)) buttons = std::max(buttons, GetButtonSize(cargo).width);
		// On a screen 560 wide with buttons of 100, the graph gets 560 - 100 - 5 = 455 at most,
		// less than the 495 in the widget tree.
		return _screen.width - buttons - RIGHT_MARGIN;
	}

	void LowerShownCargos()
	{
		uint8_t dataset = 0;
		for (const CargoID cargo : SetBits(_cargo_mask)) {
			// A pressed button means a visible line. The count goes on for hidden cargos too, or
			// the later buttons would read the wrong bits.
			this->SetWidgetLoweredState(W_CARGO_FIRST + cargo, !HasBit(_legend_excluded_cargo, dataset++));
		}
	}
};

} // namespace

void ShowCargoPaymentRates() { AllocateWindowDescFront<PaymentRatesGraphWindow>(_cargo_payment_rates_desc, 0); }
