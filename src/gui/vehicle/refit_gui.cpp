/**
 * The window in which a vehicle, or one of its orders, gets another cargo.
 */
#include <algorithm>
#include <optional>
#include <string>
#include <utility>

#include "cargo/cargotype.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/engine.h"
#include "catalogue/texts/train.h"
#include "catalogue/texts/vehicle.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/map/cargo_list.h"
#include "gui/vehicle/engine_gui.h"
#include "gui/vehicle/order_selection.h"
#include "gui/vehicle/vehicle_gui.h"
#include "text/strings_func.h"
#include "vehicle/engine.h"
#include "vehicle/order_cmd.h"
#include "vehicle/refit_options.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_count.h"
#include "window/choice_window.h"
#include "window/draw.h"

using namespace widgets;

namespace {

enum VehicleRefitWidgets {
	W_CAPTION,
	W_HEADER,
	W_OPTIONS,
	W_SCROLLBAR, ///< behind its list
	W_INFO,
	W_REFIT,
};

constexpr Widgets _nested_vehicle_refit_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_VEHICLE_REFIT_CAPTION, TXT_COMMON_TIP_TITLE_BAR}},
	TextButton{W_HEADER, TXT_VEHICLE_REFIT_CHOOSE_CARGO, Resize{1, 0}},
	Row{Matrix{W_OPTIONS, Rows{8}, MinSize{228, 0}, Fill{1, 1}}, VScrollbar{W_SCROLLBAR}},
	Panel{W_INFO, TextLines{2, 2}, Resize{1, 0}},
	Row{PushTextButton{W_REFIT, TXT_TRAIN_REFIT_BUTTON, Fill{1, 0}, Resize{1, 0}}, ResizeBox{}},
};

constexpr WindowDesc _vehicle_refit_desc{
	.default_width = 240,
	.default_height = 174,
	.cls = WCL_VEHICLE_REFIT,
	.parent_cls = WCL_VEHICLE_VIEW,
	.flags = WDFL_CONSTRUCTION | WDFL_AUTO_RAISE,
	.nwid_parts = _nested_vehicle_refit_widgets,
};

// Offers the refits from BuildRefitList, shows the cost of the chosen one by a trial run, and
// carries it out with a command. The window's number is the vehicle's index, through which
// GetVehicle finds the vehicle anew each time instead of keeping a pointer.
struct RefitWindow : ChoiceWindow<std::vector<RefitOption>> {
	RefitWindow(const Vehicle *v, VehicleOrderID order, Window *parent) : order_index(order)
	{
		this->parent = parent;
		// The widgets must exist before their texts are set, and the texts must be set before
		// FinishInitNested works out the sizes.
		this->CreateNestedTree(_vehicle_refit_desc);
		for (int widget : {W_HEADER, W_OPTIONS}) {
			this->GetWidget<NWidgetCore>(widget)->tooltip = TXT_TRAIN_REFIT_TIP_CARGO + v->type;
		}
		// Button texts and tips must follow each other in the order of the vehicle types, as the
		// type is added to the first one.
		this->GetWidget<NWidgetCore>(W_REFIT)->SetDataTip(
			TXT_TRAIN_REFIT_BUTTON + v->type, TXT_TRAIN_REFIT_TIP_BUTTON + v->type);
		this->FinishInitNested(_vehicle_refit_desc, v->index);
		this->owner = v->owner;
		// Needs the window's number, by which GetVehicle looks up the vehicle, so it comes after
		// FinishInitNested.
		this->FindOptions();
	}

	void UpdateWidgetSize(int widget, Dimension *, const Dimension &, Dimension *, Dimension *resize) override
	{
		if (widget == W_OPTIONS) resize->height = GetCharacterHeight(FS_NORMAL) + 4;
	}

	void SetStringParameters(int widget) const override
	{
		if (widget == W_CAPTION) SetDParam(0, this->window_number);
	}

	void OnPaint() override
	{
		// The chain can change between two ticks, so the list is checked again before it is drawn.
		if (CountVehiclesInChain(this->GetVehicle()) != this->chain_length) this->FindOptions();
		this->SetWidgetDisabledState(W_REFIT, !this->chosen);
		this->DrawWidgets();
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget == W_INFO && this->chosen) this->DrawCapacityAndCost(r);
	}

	void DrawRow(RowRect r, int, int row) const override
	{
		const RefitOption &option = this->list[row];
		r.top += 3;
		SetDParam(0, CargoSpec::Get(option.cargo)->name);
		SetDParam(1, option.suffix);
		// Without a choice, the comparison is false for every option and no row is marked.
		DrawString(r, option.suffix == TXT_COMMON_EMPTY ? TXT_COMMON_ANY_TEXT : TXT_COMMON_TWO_TEXTS,
			MarkRow(r.left - 1, r.right + 1, r.top, option == this->chosen));
	}

	void OnClick(Point, int widget, int) override
	{
		if (widget == W_OPTIONS) this->Choose(std::nullopt); // below the last one
		if (widget == W_REFIT) this->Refit();
	}

	/** The vehicle was started, has come back, or has got other parts. */
	void OnTick() override
	{
		const Vehicle *v = this->GetVehicle();
		// Stores the new state and returns the old one. As is_ready begins as false, a window
		// opened for a vehicle that stands ready is drawn once more on the first tick.
		const bool was_ready = std::exchange(this->is_ready, v->IsStoppedInDepot());
		const bool has_other_parts = CountVehiclesInChain(v) != this->chain_length;
		if (has_other_parts) this->FindOptions();
		if (has_other_parts || was_ready != this->is_ready) this->SetDirty();
	}

	/** A VehicleOrderChange or an OrderMove: the window stays with its order, and goes with it. */
	void OnInvalidateData(int data) override
	{
		// No chain has a length of 0, so the next tick or painting finds a difference and builds
		// the list again, even if the new chain is as long as the old one.
		if (data == VOC_VEHICLE_REPLACED) this->chain_length = 0; // another model may stand there: find its options
		// These codes are not packed moves and must not reach Unpack. A window for the vehicle
		// itself has no order to follow.
		if (this->order_index == INVALID_VEH_ORDER_ID || data == VOC_VEHICLE_REPLACED || data == VOC_CONTENTS) return;
		// With order 4 in this window, a move of order 1 to place 6 gives 3: the order loses a
		// place and does not regain it, as 3 is before 6.
		const int place =
			data == VOC_LIST_REPLACED ? -1 : FollowSelectedOrder(this->order_index, OrderMove::Unpack(data));
		if (place < 0) return this->Close();
		this->order_index = place;
	}

protected:
	void OnDoubleClick() override { this->Refit(); }

private:
	Vehicle *GetVehicle() const { return Vehicle::Get(this->window_number); }

	void FindOptions()
	{
		// The list and the chain's length are renewed together, since a difference in length is
		// what marks the list as outdated.
		this->list = BuildRefitList(this->GetVehicle());
		this->chain_length = CountVehiclesInChain(this->GetVehicle());
		this->UpdateList();
	}

	// Reads the choice without a check, so callers must make sure that there is one, as DrawWidget
	// and Refit do.
	VehicleRefit GetRefit() const
	{
		return {.vehicle = static_cast<VehicleID>(this->window_number),
			.cargo = this->chosen->cargo,
			.subtype = this->chosen->cargo_subtype};
	}

	void DrawCapacityAndCost(const Rect &r) const
	{
		const Vehicle *v = this->GetVehicle();
		// Only a trial without execution, to learn the price. The money check is off so that a
		// company that cannot afford the refit still sees its cost.
		const CommandCost cost =
			DoCommand(v->tile, this->GetRefit(), DCF_NO_MONEY_CHECK, _veh_refit_proc_table[v->type]);
		// A refit that is not possible now leaves the panel empty.
		if (cost.Failed()) return;
		SetDParam(0, this->chosen->cargo);
		// Set by the trial run above, so it must be read before another refit command runs.
		SetDParam(1, _returned_refit_capacity);
		SetDParam(2, cost.GetCost());
		DrawStringMultiLine(r.left + 2, r.right - 2, r.top + 1, r.bottom - 1, TXT_VEHICLE_REFIT_CAPACITY_COST);
	}

	void Refit()
	{
		if (!this->chosen) return;
		const Vehicle *v = this->GetVehicle();
		CommandCost result;
		// For an order, the cargo is only written into that order; the vehicle itself is refitted
		// in the first branch.
		if (this->order_index == INVALID_VEH_ORDER_ID) {
			result = DoCommandP(v->tile, this->GetRefit(), _veh_refit_proc_table[v->type]);
		} else {
			const OrderRefit refit{v->index, this->order_index, this->chosen->cargo, this->chosen->cargo_subtype};
			result = DoCommandP(v->tile, refit, CMD_ORDER_REFIT);
		}
		// After a failure the window stays open with its choice, so the player can try again.
		if (result.Succeeded()) this->Close();
	}

	VehicleOrderID order_index; ///< what is refitted; INVALID_VEH_ORDER_ID for the vehicle itself
	unsigned chain_length = 0;  ///< when the options were found
	bool is_ready = false;      ///< for a refit, in the last tick
};

} // namespace

void ShowVehicleRefitWindow(const Vehicle *v, VehicleOrderID order, Window *parent)
{
	// A vehicle has one refit window at most, whichever order it is for, as they would share the
	// same number.
	DeleteWindowById(WCL_VEHICLE_REFIT, v->index);
	OpenWindow<RefitWindow>(v, order, parent);
}

int ShowRefitOptionsList(int left, int right, int y, EngineID engine)
{
	const CargoTypes can_carry = GetUnionOfArticulatedRefitMasks(engine, false);
	// With one cargo or none there is nothing to choose, so nothing is drawn and y stays as it
	// was.
	if (CountBits(can_carry) <= 1) return y;

	std::string list;
	InlineString(list, TXT_ENGINE_REFIT_LIST);
	// Leaves the cargos of this game that the model cannot carry, given that can_carry holds none
	// outside _cargo_mask.
	const CargoTypes others = can_carry ^ _cargo_mask;
	if (others == 0) {
		InlineString(list, TXT_ENGINE_REFIT_LIST_ALL);
	} else if (CountBits(others) < CountBits(can_carry)) {
		InlineString(list, TXT_ENGINE_REFIT_LIST_ALL_BUT);
		list += ListCargos(others);
	} else {
		list += ListCargos(can_carry);
	}
	SetDParamComposed(0, list);
	return DrawStringMultiLine(left, right, y, INT32_MAX, TXT_COMMON_RAW_TEXT);
}
