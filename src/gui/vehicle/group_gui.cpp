/**
 * The window with a company's vehicles in their groups.
 */
#include "base/log.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/group.h"
#include "catalogue/texts/train.h"
#include "catalogue/texts/vehicle.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "command/pause.h"
#include "command/rename.h"
#include "company/company_base.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/vehicle/names_for_sorting.h"
#include "gui/vehicle/vehicle_gui.h"
#include "gui/vehicle/vehicle_list_base.h"
#include "gui/vehicle/vehicle_list_buttons.inc"
#include "text/strings_func.h"
#include "vehicle/group.h"
#include "vehicle/group_cmd.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_windows.h"
#include "viewport/tilehighlight.h"
#include "window/draw.h"
#include "window/dropdown.h"
#include "window/query.h"

namespace {

// The layout hands only W_AVAILABLE to ManageButtons and doesn't mention W_MANAGE, W_STOP_ALL and
// W_START_ALL, so keep these four together and in this order.
enum GroupListWidgets {
	W_CAPTION,
	W_ORDER,
	W_CRITERION,
	W_LIST,
	W_SCROLLBAR, ///< behind its list
	W_AVAILABLE,
	W_MANAGE,
	W_STOP_ALL,
	W_START_ALL,
	W_ALL,
	W_UNGROUPED,
	W_GROUPS,
	W_GROUPS_SCROLLBAR, ///< behind its list
	W_CREATE,
	W_DELETE,
	W_RENAME,
	W_PROTECTION,
};

constexpr MinSize GROUP_BUTTON{24, 25};

// Caption and group images are those for trains; the window's constructor adds the vehicle type to
// them.
constexpr Widgets _nested_group_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_TRAIN_LIST_CAPTION, TXT_COMMON_TIP_TITLE_BAR}, ShadeBox{}, StickyBox{}},
	Row{
		Column{
			Panel{TextLines{1, 2}, Fill{1, 0}},
			Panel{W_ALL, MinSize{200, 13}, Fill{1, 0}},
			Panel{W_UNGROUPED, MinSize{200, 13}, Fill{1, 0}},
			Row{
				Matrix{W_GROUPS, TXT_GROUP_TIP_ROWS, MinSize{188, 0}, Rows{}, Fill{1, 1}, Resize{0, 1}},
				VScrollbar2{W_GROUPS_SCROLLBAR},
			},
			Row{
				PushImageButton{W_CREATE, SPR_ICON_GROUP_NEW, TXT_GROUP_TIP_CREATE, GROUP_BUTTON},
				PushImageButton{W_DELETE, SPR_ICON_GROUP_DELETE, TXT_GROUP_TIP_DELETE, GROUP_BUTTON},
				PushImageButton{W_RENAME, SPR_ICON_GROUP_RENAME, TXT_GROUP_TIP_RENAME, GROUP_BUTTON},
				Panel{MinSize{92, 25}, Fill{1, 0}},
				PushImageButton{W_PROTECTION, SPR_ICON_GROUP_OPEN, TXT_GROUP_TIP_PROTECT, GROUP_BUTTON},
				Panel{MinSize{12, 25}},
			},
		},
		Column{
			SortButtons(W_ORDER, W_CRITERION),
			Row{
				Matrix{W_LIST, MinSize{248, 0}, Rows{4}},
				VScrollbar{W_SCROLLBAR},
			},
			Row{ManageButtons(W_AVAILABLE), ResizeBox{}},
		},
	},
};

// The class is counted on from WCL_TRAINS_LIST, so the window classes of the four lists must stand
// in the order of the vehicle types.
constexpr WindowDesc DescribeGroups(VehicleType type)
{
	return {
		.default_width = static_cast<int16_t>(type == VEH_TRAIN ? 525 : 460),
		.default_height = 246,
		.cls = static_cast<WindowClass>(WCL_TRAINS_LIST + type),
		.flags = WDFL_AUTO_RAISE,
		.nwid_parts = _nested_group_widgets,
	};
}

/** By vehicle type. */
constexpr WindowDesc _group_desc[VEH_COMPANY_END] = {
	DescribeGroups(VEH_TRAIN),
	DescribeGroups(VEH_ROAD),
	DescribeGroups(VEH_SHIP),
	DescribeGroups(VEH_AIRCRAFT),
};

/** Entries of the list below W_MANAGE. */
enum ManageEntries {
	// The values are positions in the array of OfferToManage and also the numbers of the bits that
	// hide entries there. A new entry has to go to the same place in both.
	MANAGE_REPLACE,
	MANAGE_SERVICE,
	MANAGE_DEPOT,
	MANAGE_ADD_SHARED,
	MANAGE_REMOVE_ALL,
};

// Shared by the windows of this kind. FindAndSort empties it after sorting, so that a later sort
// doesn't compare outdated names.
NamesForSorting _names{TXT_COMMON_NAME_OF_GROUP};

/** Equal names stand in the order in which the groups were made. */
int GroupNameSorter(const GroupID &a, const GroupID &b)
{
	// The difference of the IDs decides between equal names: for 3 and 7 it is -4, so group 3
	// comes first.
	const int order = _names.Get(a).compare(_names.Get(b));
	return order != 0 ? order : a - b;
}

unsigned GetGroupRowHeight() { return GetCharacterHeight(FS_NORMAL) + 3; }

// Clicks and news about changes mostly just request a rebuild or a resort and mark the window
// dirty; OnPaint then brings both lists up to date before it draws. The selection, the dragged
// vehicle and the group to be renamed are kept as IDs, not pointers, because what they stand for
// can vanish while the window is open.
struct VehicleGroupWindow : BaseVehicleListWindow {
	VehicleGroupWindow(const WindowDesc &desc, int number) : BaseVehicleListWindow(GetVehicleListType(number))
	{
		// FindAndSort below picks vehicles and groups by owner, so the owner must be known before
		// the window is initialised.
		this->owner = GetVehicleListOwner(number);
		this->group_list.RequestRebuild();
		this->group_list.TickResortTimer();
		this->FindAndSort();

		this->CreateNestedTree(desc);
		// Texts and sprites of the four vehicle types must follow each other in the order of the
		// types, as the type is simply added to those for trains.
		this->GetWidget<NWidgetCore>(W_CAPTION)->data += this->vtype;
		this->GetWidget<NWidgetCore>(W_LIST)->tooltip = TXT_TRAIN_LIST_TIP_ROWS + this->vtype;
		for (int button : {W_CREATE, W_DELETE, W_RENAME, W_PROTECTION}) {
			this->GetWidget<NWidgetCore>(button)->data += this->vtype;
		}
		this->FinishInitNested(desc, number);
		// Set once more, so that the owner holds whatever the initialisation has done to it.
		this->owner = GetVehicleListOwner(number);
	}

	void UpdateWidgetSize(
		int widget, Dimension *size, const Dimension &padding, Dimension *fill, Dimension *resize) override
	{
		const unsigned row = GetGroupRowHeight();
		switch (widget) {
			case W_AVAILABLE: size->width += SPACE_BETWEEN_TEXTS; return;
			// The list grows and shrinks by whole vehicle rows.
			case W_LIST: resize->height = GetVehicleListHeight(this->vtype, row); return;
			case W_MANAGE:
				return MakeRoomFor(size, padding,
					{TXT_VEHICLE_LIST_MANAGE_REPLACE, TXT_VEHICLE_LIST_MANAGE_SERVICE, TXT_GROUP_MANAGE_ADD_SHARED,
						TXT_GROUP_MANAGE_REMOVE_ALL});
			case W_ALL:
			case W_UNGROUPED:
				// The wider of both texts counts, with the 10 pixels that DrawWidget leaves free
				// at either side.
				size->width = std::max(GetStringBoundingBox(TXT_GROUP_ALL_TRAIN + this->vtype).width,
								  GetStringBoundingBox(TXT_GROUP_UNGROUPED_TRAIN + this->vtype).width) +
							  20;
				size->height = row;
				return;
			case W_GROUPS:
				resize->height = row;
				// Starts from the height of four vehicle rows and takes off group rows, two of
				// which W_ALL and W_UNGROUPED fill above this list. With group rows of 13 and
				// vehicle rows of 26, 104 - 39 = 65 leaves room for five groups.
				size->height = 4 * GetVehicleListHeight(this->vtype, row) - (row >= 26 ? 2 : 3) * row;
				return;
			default: return BaseVehicleListWindow::UpdateWidgetSize(widget, size, padding, fill, resize);
		}
	}

	void SetStringParameters(int widget) const override
	{
		if (widget == W_AVAILABLE) SetDParam(0, TXT_TRAIN_LIST_AVAILABLE + this->vtype);
		if (widget != W_CAPTION) return;
		const Group *group = this->GetSelectedGroup();
		// Parameter 0 is itself a text, which reads the ID in parameter 1: a group's or a
		// company's. The vehicles without a group go under the company's name too, since
		// GetSelectedGroup returns null for them.
		SetDParam(0, group != nullptr ? TXT_COMMON_NAME_OF_GROUP : TXT_COMMON_NAME_OF_COMPANY);
		SetDParam(1, group != nullptr ? group->index : GroupID{this->owner});
		SetDParam(2, group != nullptr ? group->num_vehicle : this->vehicle_list.size());
	}

	void OnPaint() override
	{
		// Must come first, as the buttons' states below depend on whether the vehicle list is
		// empty.
		this->FindAndSort();
		const bool is_others = this->owner != _local_company;
		const Group *group = this->GetSelectedGroup();
		// The button gets disabled just below, so its open list must not stay.
		if (this->vehicle_list.empty()) this->CloseDropdownOf(W_MANAGE);
		this->SetWidgetsDisabledState(this->vehicle_list.empty() || is_others, W_STOP_ALL, W_START_ALL, W_MANAGE);
		// These three act on a real group, so they are also disabled while all or the ungrouped
		// vehicles are selected.
		this->SetWidgetsDisabledState(group == nullptr || is_others, W_DELETE, W_RENAME, W_PROTECTION);
		this->SetWidgetsDisabledState(is_others, W_CREATE, W_AVAILABLE);
		const bool is_protected = group != nullptr && group->replace_protection;
		// The image is set as a whole here, not added to as in the constructor; otherwise the type
		// would be added again with every paint.
		this->GetWidget<NWidgetCore>(W_PROTECTION)->data =
			(is_protected ? SPR_ICON_GROUP_PROTECTED : SPR_ICON_GROUP_OPEN) + this->vtype;
		this->DrawWidgets();
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget != W_ALL && widget != W_UNGROUPED) return;
		const bool is_all = widget == W_ALL;
		const TextColour colour =
			MarkRow(r.left + 2, r.right - 2, r.top + 2, this->selected_group == (is_all ? ALL_GROUP : DEFAULT_GROUP));
		DrawString(r.left + 10, r.right - 10, r.top + 2,
			(is_all ? TXT_GROUP_ALL_TRAIN : TXT_GROUP_UNGROUPED_TRAIN) + this->vtype, colour);
	}

	void DrawRow(RowRect r, int widget, int row) const override
	{
		// The group of a row may be gone since the list was built; its row then stays empty.
		if (widget == W_LIST) {
			this->DrawVehicle(r, row, this->dragged_vehicle);
		} else if (const Group *group = Group::GetIfValid(this->group_list[row])) {
			this->DrawGroup(r, *group);
		}
	}

	void OnRowClick(int widget, int row, int, int) override
	{
		// A click on a vehicle starts a drag. Its own window opens only when it is dropped on the
		// same row again, in OnDragDrop.
		if (widget == W_LIST) {
			this->Drag(this->GetListedVehicle(row));
		} else if (Group::IsValidID(this->group_list[row])) {
			this->SelectGroup(this->group_list[row]);
		}
	}

	void OnClick(Point, int widget, int) override
	{
		switch (widget) {
			case W_AVAILABLE: return ShowBuildVehicleWindow(INVALID_TILE, this->vtype);
			case W_MANAGE: return this->OfferToManage();
			case W_STOP_ALL:
			case W_START_ALL: return this->StartOrStopAll(this->GetKind(), this->GetListID(), widget == W_START_ALL);
			case W_ALL: return this->SelectGroup(ALL_GROUP);
			case W_UNGROUPED: return this->SelectGroup(DEFAULT_GROUP);
			// The buttons below the groups come here, and so does any widget without an action,
			// which ClickGroupButton ignores.
			default: return this->ClickGroupButton(widget);
		}
	}

	void OnDropdownSelect(int, int index) override
	{
		this->Manage(index);
		this->SetDirty();
	}

	/** A vehicle was dropped: on a group, or where it came from. */
	void OnDragDrop(Point pt, int widget) override
	{
		// Copied first, because StopDragging resets the member.
		const VehicleID vehicle = this->dragged_vehicle;
		this->StopDragging();
		if (vehicle == INVALID_VEHICLE) return;
		switch (widget) {
			case W_ALL:
			// No group holds all vehicles, so a drop on either row moves the vehicle to the
			// default group.
			case W_UNGROUPED: return AddToGroup(vehicle, DEFAULT_GROUP);
			case W_GROUPS: {
				const int row = this->GetRowAt(W_GROUPS, pt);
				// A negative row means that no row was hit; it has to be ruled out before it is
				// used as an index.
				if (row >= 0 && Group::IsValidID(this->group_list[row])) AddToGroup(vehicle, this->group_list[row]);
				return;
			}
			case W_LIST: {
				const Vehicle *v = this->GetListedVehicle(this->GetRowAt(W_LIST, pt));
				// Dropped on its own row, the vehicle was merely clicked. A drop on another
				// vehicle does nothing.
				if (v != nullptr && v->index == vehicle) ShowVehicleViewWindow(vehicle);
				return;
			}
			default: return;
		}
	}

	void OnPlaceObjectAbort() override { this->StopDragging(); }

	void OnQueryTextFinished(const std::optional<std::string> &text) override
	{
		// No text at all means that the question was given up. An empty text is an answer and is
		// sent like others. The target is forgotten in either case.
		if (text && this->rename_target != INVALID_GROUP) {
			DoCommandP(0, NewName{this->rename_target, *text}, CMD_RENAME_GROUP | CMD_MSG(TXT_ERROR_CANT_RENAME_GROUP));
		}
		this->rename_target = INVALID_GROUP;
	}

	void OnTick() override
	{
		// The condition stops at the pause mode, so the timer for the groups stands still while
		// the game is paused.
		if (_pause_mode == PM_UNPAUSED && this->group_list.TickResortTimer()) this->SetDirty();
		this->SortNowAndThen();
	}

	void OnInvalidateData(int data) override
	{
		BaseVehicleListWindow::OnInvalidateData(data);
		// Only LIST_REBUILD says that groups may have come or gone; for other news a new order is
		// enough, as after a renaming.
		if (data == LIST_REBUILD) {
			this->group_list.RequestRebuild();
		} else {
			this->group_list.RequestResort();
		}
		// The group was deleted while its name was asked for. The target is cleared before the
		// question closes, so that an answer arriving meanwhile sends no command.
		if (this->rename_target != INVALID_GROUP && !Group::IsValidID(this->rename_target)) {
			this->rename_target = INVALID_GROUP;
			this->DeleteChildWindows(WCL_QUERY_STRING);
		}
		// The selected group is gone, so the window falls back to all vehicles. An open list of
		// actions must close too, as it may offer entries that need a group.
		if (this->HasGroupSelected() && this->GetSelectedGroup() == nullptr) {
			this->selected_group = ALL_GROUP;
			this->vehicle_list.RequestRebuild();
			HideDropDownMenu(this);
		}
	}

	void AskForName(GroupID group, StringID name)
	{
		// Has to precede the question, because the proposed name can be a text that reads the
		// group from parameter 0, as TXT_COMMON_NAME_OF_GROUP does.
		SetDParam(0, group);
		ShowQueryString(name, TXT_GROUP_RENAME_CAPTION, MAX_LENGTH_GROUP_NAME_BYTES, 150, this, CS_ALPHANUMERAL,
			QUERY_SHOW_DEFAULT);
		this->rename_target = group; // only now: a question for another group has just been given up
	}
	VehicleID GetDraggedVehicle() const { return this->dragged_vehicle; }

private:
	bool HasGroupSelected() const { return this->selected_group != ALL_GROUP && this->selected_group != DEFAULT_GROUP; }
	// Null for the two fixed rows, and also for a selected group that no longer exists, so callers
	// must check it.
	const Group *GetSelectedGroup() const
	{
		return this->HasGroupSelected() ? Group::GetIfValid(this->selected_group) : nullptr;
	}

	/* The list of the selected row, as commands know it. */
	VehicleListKind GetKind() const { return this->selected_group == ALL_GROUP ? VLK_COMPANY : VLK_GROUP; }
	// Goes together with GetKind: take both from the same selection, since the kind tells how the
	// ID is to be read.
	uint16_t GetListID() const { return this->selected_group; }

	// Called for each paint, but the groups are collected again only if that was requested.
	void FindAndSort()
	{
		this->BuildVehicleList(this->owner, this->GetListID(), this->GetKind());
		this->SortVehicleList();
		this->BuildGroupList();
		this->group_list.Sort(GroupNameSorter);
		_names.Forget();
	}

	void BuildGroupList()
	{
		if (!this->group_list.IsRebuildRequested()) return;
		this->group_list.clear();
		for (const Group *group : Group::Iterate()) {
			// Groups of all companies and vehicle types share one pool, so both have to match.
			if (group->owner == this->owner && group->vehicle_type == this->vtype)
				this->group_list.push_back(group->index);
		}
		this->group_list.MarkRebuilt();
		// The scrollbar has to learn the new count, or it would still scroll by the old one.
		this->vscroll2.SetCount(this->group_list.size());
	}

	void DrawGroup(RowRect r, const Group &group) const
	{
		r.top += 2;
		const TextColour colour = MarkRow(r, group.index == this->selected_group);
		SetDParam(0, group.num_vehicle);
		// The number is drawn first, at the right, and the row is then cut to end 2 pixels before
		// it. So a long name can't run into the number, however many digits that has.
		r.EndBefore(DrawString(r.left, r.right, r.top + 1, TXT_COMMON_NUMBER_GROUPED, colour, ALIGN_RIGHT), 2);
		r.TakeStart(8);
		SetDParam(0, group.index);
		DrawString(r, TXT_COMMON_NAME_OF_GROUP, colour);
	}

	// Doesn't touch the lists itself: the request and SetDirty make the next OnPaint fetch the
	// vehicles of the new selection. Selecting the same row again costs nothing.
	void SelectGroup(GroupID group)
	{
		if (group == this->selected_group) return;
		this->selected_group = group;
		this->vehicle_list.RequestRebuild();
		this->SetDirty();
	}

	void Drag(const Vehicle *v)
	{
		if (v == nullptr) return;
		// Comes before the two assignments below: should an earlier drag be aborted by it,
		// StopDragging would reset them.
		SetObjectToPlaceWnd(v->GetImage(GetDirectionInWindows()), GetPaletteInWindows(v), HLS_DRAG, this);
		this->dragged_vehicle = v->index;
		_cursor.vehicle_chain = true;
		this->SetDirty();
	}

	// Clears what Drag has set, after a drop as well as after an abort. The cursor's flag is
	// global and would otherwise outlast the drag.
	void StopDragging()
	{
		this->dragged_vehicle = INVALID_VEHICLE;
		_cursor.vehicle_chain = false;
		this->SetDirty();
	}

	static void AddToGroup(VehicleID vehicle, GroupID group)
	{
		DoCommandP(
			0, VehicleToGroup{group, vehicle}, CMD_ADD_VEHICLE_GROUP | CMD_MSG(TXT_ERROR_CANT_ADD_VEHICLE_TO_GROUP));
	}

	void ClickGroupButton(int widget)
	{
		const Group *group = this->GetSelectedGroup();
		// Creating is the one action here that needs no selected group, so it stands before the
		// check for null. CcCreateGroup goes on with the result.
		if (widget == W_CREATE) {
			DoCommandP(
				0, GroupToCreate{this->vtype}, CMD_CREATE_GROUP | CMD_MSG(TXT_ERROR_CANT_CREATE_GROUP), CcCreateGroup);
		}
		if (group == nullptr) return;
		switch (widget) {
			case W_DELETE: {
				// The ID is kept and the selection moved to all vehicles before the command, since
				// the group's data must not be used once it is deleted. If the command fails, all
				// vehicles stay selected.
				const GroupID deleted = group->index;
				this->SelectGroup(ALL_GROUP);
				DoCommandP(0, GroupToDelete{deleted}, CMD_DELETE_GROUP | CMD_MSG(TXT_ERROR_CANT_DELETE_GROUP));
				return;
			}
			case W_RENAME: return this->AskForName(group->index, TXT_COMMON_NAME_OF_GROUP);
			case W_PROTECTION:
				// Sends the opposite of the present state, so the same button switches the
				// protection on and off.
				DoCommandP(
					0, GroupProtection{group->index, !group->replace_protection}, CMD_SET_GROUP_REPLACE_PROTECTION);
				return;
			default: return;
		}
	}

	void OfferToManage()
	{
		// The order is that of ManageEntries, and INVALID_STRING_ID ends the list.
		const StringID entries[] = {TXT_VEHICLE_LIST_MANAGE_REPLACE, TXT_VEHICLE_LIST_MANAGE_SERVICE,
			static_cast<StringID>(TXT_TRAIN_LIST_MANAGE_SEND_TO_DEPOT + this->vtype), TXT_GROUP_MANAGE_ADD_SHARED,
			TXT_GROUP_MANAGE_REMOVE_ALL, INVALID_STRING_ID};
		// A set bit hides the entry with its number. Without a real group these are bits 3 and 4,
		// so 8 + 16 = 24; with one, nothing is hidden.
		const uint32_t hidden =
			this->GetSelectedGroup() != nullptr ? 0 : 1 << MANAGE_ADD_SHARED | 1 << MANAGE_REMOVE_ALL;
		ShowDropDownMenu(this, entries, MANAGE_REPLACE, W_MANAGE, 0, hidden);
	}

	void Manage(int entry)
	{
		const GroupOfType group{this->selected_group, this->vtype};
		switch (entry) {
			case MANAGE_REPLACE: return ShowReplaceGroupVehicleWindow(this->selected_group, this->vtype);
			case MANAGE_SERVICE:
			// Both entries send the listed vehicles to depots; the last argument tells whether it
			// is just for servicing.
			case MANAGE_DEPOT: return this->SendAllToDepot(this->GetKind(), this->GetListID(), entry == MANAGE_SERVICE);
			case MANAGE_ADD_SHARED:
				DoCommandP(0, group, CMD_ADD_SHARED_VEHICLE_GROUP | CMD_MSG(TXT_ERROR_CANT_ADD_SHARED_TO_GROUP));
				return;
			case MANAGE_REMOVE_ALL:
				DoCommandP(0, group, CMD_REMOVE_ALL_VEHICLES_GROUP | CMD_MSG(TXT_ERROR_CANT_REMOVE_ALL_FROM_GROUP));
				return;
			default: NOT_REACHED();
		}
	}

	GroupID selected_group = ALL_GROUP;
	VehicleID dragged_vehicle = INVALID_VEHICLE;
	GroupID rename_target = INVALID_GROUP; ///< whose name is asked for
	GUIList<GroupID> group_list;
};

// The cast relies on windows with a VLK_GROUP number in these classes being made as
// VehicleGroupWindow, as ShowCompanyGroup does. The result is null if the window isn't open.
VehicleGroupWindow *FindGroupWindow(CompanyID company, VehicleType type)
{
	return static_cast<VehicleGroupWindow *>(
		FindWindowById(GetWindowClassForVehicleType(type), MakeVehicleListNumber(VLK_GROUP, type, company)));
}

} // namespace

void ShowCompanyGroup(CompanyID company, VehicleType type)
{
	if (!Company::IsValidID(company)) return;
	// The type is an index into _group_desc, so it must be below VEH_COMPANY_END.
	AllocateWindowDescFront<VehicleGroupWindow>(_group_desc[type], MakeVehicleListNumber(VLK_GROUP, type, company));
}

void CcCreateGroup(const CommandCost &result, const CommandContainer &command)
{
	const auto group = ReadCommand(command, CMD_CREATE_GROUP);
	// No name is asked for if the creation failed or its command can't be read back.
	if (result.Failed() || !group.has_value()) return;
	// The vehicle type comes from the command itself. If the player has closed the window
	// meanwhile, the group just keeps the name it has.
	VehicleGroupWindow *w = FindGroupWindow(_current_company, group->type);
	if (w != nullptr) w->AskForName(_new_group_id, TXT_COMMON_EMPTY); // it gets its name at once
}

void DeleteGroupHighlightOfVehicle(const Vehicle *v)
{
	// Checked first, as without a drag there is nothing to end.
	if (_special_mouse_mode != MOUSE_MODE_DRAG_DROP) return;
	const VehicleGroupWindow *w = FindGroupWindow(v->owner, v->type);
	// Ends the drag only if it is this very vehicle that hangs on the cursor; drags of other
	// vehicles go on.
	if (w != nullptr && w->GetDraggedVehicle() == v->index) ResetObjectToPlace();
}
