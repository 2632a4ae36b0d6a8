/**
 * The window with the vehicles of a company, or with those that have something in common.
 *
 * Its number tells which (`vehicle/vehiclelist.h`).
 */
#include "base/log.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/depot.h"
#include "catalogue/texts/train.h"
#include "catalogue/texts/vehicle.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "company/company_base.h"
#include "gfx/cursor.h"
#include "gui/vehicle/vehicle_gui.h"
#include "gui/vehicle/vehicle_list_base.h"
#include "gui/vehicle/vehicle_list_buttons.inc"
#include "settings/client_settings.h"
#include "station/depot.h"
#include "text/strings_func.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"
#include "window/dropdown.h"

namespace {

// Opens and runs the windows that list vehicles: all of a company, those sharing orders, or those
// tied to a station, waypoint or depot. The window number packs kind, type, company and an id, and
// the getters unpack it each time, so a changed number takes effect at the next look. Each paint
// finds and sorts the vehicles first, then sets the buttons from the result. Clicks go on to the
// base class or open other windows. The functions at the end settle the company and build the
// number.
enum VehicleListWidgets {
	W_CAPTION,
	W_ORDER,
	W_CRITERION,
	W_LIST,
	W_SCROLLBAR, ///< behind its list
	W_BUTTONS,
	W_AVAILABLE,
	W_MANAGE,
	W_STOP_ALL,
	W_START_ALL,
};

constexpr Widgets _nested_vehicle_list{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_TRAIN_LIST_CAPTION, TXT_COMMON_TIP_TITLE_BAR}, ShadeBox{}, StickyBox{}},
	SortButtons(W_ORDER, W_CRITERION),
	Row{Matrix{W_LIST, MinSize{248, 0}, Rows{4}}, VScrollbar{W_SCROLLBAR}},
	Row{
		Planes{
			W_BUTTONS,
			ManageButtons(W_AVAILABLE),
			Panel{Fill{1, 1}, Resize{1, 0}},
		},
		ResizeBox{},
	},
};

// The class is WCL_TRAINS_LIST plus the type, so the list classes have to stay in the order of the
// vehicle types. Only trains get the wider default of 325; the others start at 260.
constexpr WindowDesc DescribeList(VehicleType type, WindowDescFlags flags)
{
	constexpr int16_t WIDTH = 260;
	constexpr int16_t WIDTH_FOR_TRAINS = 325;
	return {
		.default_width = type == VEH_TRAIN ? WIDTH_FOR_TRAINS : WIDTH,
		.default_height = 246,
		.cls = static_cast<WindowClass>(WCL_TRAINS_LIST + type),
		.flags = flags | WDFL_AUTO_RAISE,
		.nwid_parts = _nested_vehicle_list,
	};
}

/** By vehicle type. */
constexpr WindowDesc _vehicle_list_desc[VEH_COMPANY_END] = {
	DescribeList(VEH_TRAIN, WDFL_NONE),
	DescribeList(VEH_ROAD, WDFL_NONE),
	DescribeList(VEH_SHIP, WDFL_NONE),
	DescribeList(VEH_AIRCRAFT, WDFL_NONE),
};
/** Of things that have no owner: they close when the player takes another company. */
constexpr WindowDesc _ownerless_vehicle_list_desc[VEH_COMPANY_END] = {
	DescribeList(VEH_TRAIN, WDFL_CONSTRUCTION),
	DescribeList(VEH_ROAD, WDFL_CONSTRUCTION),
	DescribeList(VEH_SHIP, WDFL_CONSTRUCTION),
	DescribeList(VEH_AIRCRAFT, WDFL_CONSTRUCTION),
};

/** Entries of the list below W_MANAGE. */
enum ManageEntries {
	// These values are both positions in the entries of OfferToManage and bit numbers in its
	// hidden mask, so the two orders must agree.
	MANAGE_REPLACE,
	MANAGE_SERVICE,
	MANAGE_DEPOT,
};

struct VehicleListWindow : BaseVehicleListWindow {
	VehicleListWindow(const WindowDesc &desc, int number) : BaseVehicleListWindow(GetVehicleListType(number))
	{
		// Set by hand this early because FindAndSort, the caption and ShowButtons all unpack it,
		// well before FinishInitNested receives the number.
		this->window_number = number;
		this->FindAndSort();
		this->CreateNestedTree(desc);
		this->GetWidget<NWidgetCore>(W_LIST)->tooltip = TXT_TRAIN_LIST_TIP_ROWS + this->vtype;
		// The shared orders caption takes just a count, the others a name, an id and a count;
		// SetCaptionParameters makes the same distinction and must keep in step.
		this->GetWidget<NWidgetCore>(W_CAPTION)->data = this->GetKind() == VLK_SHARED
															? TXT_VEHICLE_LIST_SHARED_ORDERS_CAPTION
															: TXT_TRAIN_LIST_CAPTION + this->vtype;
		// Needs the tree that CreateNestedTree made.
		this->ShowButtons();
		this->FinishInitNested(desc, number);
		this->owner = this->GetCompany();
	}

	void UpdateWidgetSize(
		int widget, Dimension *size, const Dimension &padding, Dimension *fill, Dimension *resize) override
	{
		if (widget == W_AVAILABLE) size->width += SPACE_BETWEEN_TEXTS;
		if (widget != W_LIST) return BaseVehicleListWindow::UpdateWidgetSize(widget, size, padding, fill, resize);
		// Resizing goes by whole rows, so no row is cut off. With rows 20 high, a train list would
		// ask for 6 * 20 = 120, a ship list for 4 * 20 = 80.
		resize->height = GetVehicleListHeight(this->vtype);
		size->height = (this->vtype == VEH_TRAIN || this->vtype == VEH_ROAD ? 6 : 4) * resize->height;
	}

	void SetStringParameters(int widget) const override
	{
		if (widget == W_AVAILABLE) SetDParam(0, TXT_TRAIN_LIST_AVAILABLE + this->vtype);
		if (widget == W_CAPTION) this->SetCaptionParameters();
	}

	void OnPaint() override
	{
		// Comes first, since the button states and the row drawing below depend on what is in the
		// list now.
		this->FindAndSort();
		// An empty list disables W_MANAGE below, so a menu still hanging from it has to go too.
		if (this->vehicle_list.empty()) this->CloseDropdownOf(W_MANAGE);
		this->ShowButtons();
		this->SetWidgetDisabledState(W_AVAILABLE, this->GetKind() != VLK_COMPANY);
		this->SetWidgetsDisabledState(this->vehicle_list.empty(), W_MANAGE, W_STOP_ALL, W_START_ALL);
		this->DrawWidgets();
	}

	void DrawRow(RowRect r, int, int row) const override { this->DrawVehicle(r, row); }

	void OnRowClick(int, int row, int, int) override
	{
		if (const Vehicle *v = this->GetListedVehicle(row)) ShowVehicleViewWindow(v->index);
	}

	void OnClick(Point, int widget, int) override
	{
		switch (widget) {
			case W_AVAILABLE: return ShowBuildVehicleWindow(INVALID_TILE, this->vtype);
			case W_MANAGE: return this->OfferToManage();
			case W_STOP_ALL:
			case W_START_ALL: return this->StartOrStopAll(this->GetKind(), this->GetID(), widget == W_START_ALL);
			default: return;
		}
	}

	void OnDropdownSelect(int, int index) override
	{
		// Every entry but replacing sends the vehicles to depots; MANAGE_SERVICE merely asks for
		// service there.
		if (index == MANAGE_REPLACE) {
			ShowReplaceGroupVehicleWindow(DEFAULT_GROUP, this->vtype);
		} else {
			this->SendAllToDepot(this->GetKind(), this->GetID(), index == MANAGE_SERVICE);
		}
		this->SetDirty();
	}

	void OnTick() override
	{
		// Without vehicles there are no shared orders left to show. Lists of other kinds stay open
		// when empty.
		if (this->GetKind() == VLK_SHARED && this->vehicle_list.empty()) return this->Close();
		this->SortNowAndThen();
	}

	/** A ListMessage, or that another vehicle is the first of those that share their orders. */
	void OnInvalidateData(int data) override
	{
		// A shared list is known by its first vehicle. When another takes that place, the number
		// is made anew, or the next rebuild would search by the old vehicle. The data isn't a
		// ListMessage then, so the base class doesn't get it.
		if (IsNewFirstSharedVehicle(data) && this->GetKind() == VLK_SHARED) {
			this->window_number =
				MakeVehicleListNumber(VLK_SHARED, this->vtype, this->GetCompany(), UnpackNewFirstSharedVehicle(data));
			this->vehicle_list.RequestRebuild();
			return;
		}
		BaseVehicleListWindow::OnInvalidateData(data);
	}

private:
	VehicleListKind GetKind() const { return GetVehicleListKind(this->window_number); }
	CompanyID GetCompany() const { return GetVehicleListOwner(this->window_number); }
	uint16_t GetID() const { return GetVehicleListID(this->window_number); }

	// Building comes before sorting, as a rebuild can change what there is to sort.
	void FindAndSort()
	{
		this->BuildVehicleList(this->GetCompany(), this->GetID(), this->GetKind());
		this->SortVehicleList();
	}

	/** Only their owner has them. */
	void ShowButtons()
	{
		// Plane 0 has the buttons, plane 1 is a blank panel. Painting calls this again, so a
		// change of the local company shows.
		this->GetWidget<NWidgetStacked>(W_BUTTONS)->SetDisplayedPlane(this->GetCompany() == _local_company ? 0 : 1);
	}

	void SetCaptionParameters() const
	{
		const auto set = [this](StringID name, uint32_t id) {
			SetDParam(0, name);
			SetDParam(1, id);
			SetDParam(2, this->vehicle_list.size());
		};
		const uint16_t id = this->GetID();
		switch (this->GetKind()) {
			case VLK_COMPANY: return set(TXT_COMMON_NAME_OF_COMPANY, id);
			case VLK_SHARED: return SetDParam(0, this->vehicle_list.size());
			case VLK_STATION: return set(TXT_COMMON_NAME_OF_STATION, id);
			case VLK_WAYPOINT: return set(TXT_COMMON_NAME_OF_WAYPOINT, id);
			case VLK_DEPOT: {
				// Aircraft have no Depot to look up here, so their id goes into the text as it is;
				// for other types the depot's town names it.
				const Depot *depot = this->vtype == VEH_AIRCRAFT ? nullptr : Depot::GetIfValid(id);
				return set(TXT_DEPOT_TRAIN_CAPTION + this->vtype, depot != nullptr ? depot->town : id);
			}
			default: NOT_REACHED();
		}
	}

	void OfferToManage()
	{
		const StringID entries[] = {TXT_VEHICLE_LIST_MANAGE_REPLACE, TXT_VEHICLE_LIST_MANAGE_SERVICE,
			static_cast<StringID>(TXT_TRAIN_LIST_MANAGE_SEND_TO_DEPOT + this->vtype), INVALID_STRING_ID};
		// Replacing works on a company's groups, so other lists hide it: 1 << MANAGE_REPLACE is 1,
		// the bit of the first entry.
		const uint32_t hidden = this->GetKind() == VLK_COMPANY ? 0 : 1 << MANAGE_REPLACE;
		ShowDropDownMenu(this, entries, MANAGE_REPLACE, W_MANAGE, 0, hidden);
	}
};

void ShowVehicleListWindowLocal(CompanyID company, VehicleListKind kind, VehicleType type, uint16_t id)
{
	// Remembered before the company is replaced, because it later picks the description. Things
	// without an owner list the local company's vehicles.
	const bool has_owner = Company::IsValidID(company);
	if (!has_owner) company = _local_company;
	if (!Company::IsValidID(company)) return; // a spectator
	AllocateWindowDescFront<VehicleListWindow>((has_owner ? _vehicle_list_desc : _ownerless_vehicle_list_desc)[type],
		MakeVehicleListNumber(kind, type, company, id));
}

} // namespace

void ShowVehicleListWindow(CompanyID company, VehicleType type)
{
	// The setting is a threshold: at 0 no company opens in groups, at 1 only the player's own (1 >
	// 0, but not 1 > 1), at 2 all do. Ctrl turns the outcome round.
	const int others = company != _local_company ? 1 : 0;
	const bool in_groups = _settings_client.gui.advanced_vehicle_list > others;
	if (in_groups != _ctrl_pressed) {
		ShowCompanyGroup(company, type);
	} else {
		ShowVehicleListWindowLocal(company, VLK_COMPANY, type, company);
	}
}

void ShowVehicleListWindow(const Vehicle *v)
{
	// The first sharing vehicle gives the id, so whichever of them is asked about, the number is
	// the same.
	ShowVehicleListWindowLocal(v->owner, VLK_SHARED, v->type, v->FirstShared()->index);
}

void ShowVehicleListWindow(CompanyID company, VehicleType type, VehicleListKind kind, uint16_t id)
{
	ShowVehicleListWindowLocal(company, kind, type, id);
}
