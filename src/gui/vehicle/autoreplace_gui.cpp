/**
 * The window with the rules by which the player's company replaces its engines.
 *
 * On the left stands what can be replaced: what drives in a group, and what has a rule already. On the right stands
 * what may take the place of the engine that is selected on the left.
 */
#include <algorithm>
#include <array>
#include <utility>

#include "catalogue/texts/common.h"
#include "catalogue/texts/replace.h"
#include "catalogue/texts/setting.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/setting_cmd.h"
#include "company/company_base.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/map/place_window.h"
#include "gui/vehicle/engine_gui.h"
#include "gui/vehicle/vehicle_gui.h"
#include "newgrf/vehicles.h"
#include "rail/rail.h"
#include "settings/find_setting.h"
#include "text/strings_func.h"
#include "vehicle/autoreplace.h"
#include "vehicle/engine.h"
#include "vehicle/group.h"
#include "vehicle/group_cmd.h"
#include "vehicle/vehicle_windows.h"
#include "window/draw.h"
#include "window/dropdown.h"
#include "window/sortlist.h"
#include "window/window.h"

using namespace widgets;

namespace {

// Lets the player set and remove the rules by which a company's vehicles are replaced, with one
// window for each type of vehicle. Clicks and messages don't change the lists themselves but
// request new ones, which OnPaint makes before it sets the buttons and draws. The right list
// depends on what is selected on the left, so the left one always comes first. Rules and the
// setting for the length are changed by commands, and the window reads them back from the company
// whenever it needs them.
enum ReplaceVehicleWidgets {
	W_CAPTION,
	W_LEFT_LIST,
	W_LEFT_SCROLL,
	W_RIGHT_LIST,
	W_RIGHT_SCROLL,
	W_LEFT_DETAILS,
	W_RIGHT_DETAILS,
	W_START,
	W_RULE,
	W_STOP,
	W_ENGINES_OR_WAGONS, ///< this one and the next are there for trains only
	W_LEFT_PATCH,
	W_RAIL_TYPE,
	W_RIGHT_PATCH,
	W_KEEP_LENGTH,
};

/** All above the last row of buttons. */
constexpr auto MakeLists()
{
	// Shared by both windows, so the lists and details have the same numbers for every type of
	// vehicle. Equal sizes keep each panel of details below its own list.
	return Column{
		Row{
			NCF_EQUAL_SIZE,
			Row{
				Matrix{W_LEFT_LIST, Tip{TXT_REPLACE_WINDOW_TIP_LEFT}, MinSize{216, 0}, Rows{4}, Fill{1, 1}},
				VScrollbar{W_LEFT_SCROLL},
			},
			Row{
				Matrix{W_RIGHT_LIST, Tip{TXT_REPLACE_WINDOW_TIP_RIGHT}, MinSize{216, 0}, Rows{4}, Fill{1, 1}},
				VScrollbar2{W_RIGHT_SCROLL},
			},
		},
		Row{
			NCF_EQUAL_SIZE,
			Panel{W_LEFT_DETAILS, MinSize{228, 92}, Fill{1, 0}, Resize{1, 0}},
			Panel{W_RIGHT_DETAILS, MinSize{228, 92}, Fill{1, 0}, Resize{1, 0}},
		},
	};
}

// For trains, with a second row of buttons. The two patches fill the gaps beside the rail types
// and get the company's colour in UpdateButtons.
constexpr Widgets _nested_replace_rail_vehicle_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_REPLACE_WINDOW_CAPTION}, ShadeBox{}, StickyBox{}},
	MakeLists(),
	Row{
		PushTextButton{W_START, TXT_REPLACE_WINDOW_BUTTON_START, TXT_REPLACE_WINDOW_TIP_START, MinSize{139, 12}},
		Panel{W_RULE, TXT_REPLACE_WINDOW_TIP_CURRENT, MinSize{167, 12}, Fill{1, 0}, Resize{1, 0}},
		PushTextButton{W_STOP, TXT_REPLACE_WINDOW_BUTTON_STOP, TXT_REPLACE_WINDOW_TIP_STOP, MinSize{150, 12}},
	},
	Row{
		PushTextButton{
			W_ENGINES_OR_WAGONS, TXT_COMMON_ANY_TEXT_BLACK, TXT_REPLACE_WINDOW_TIP_ENGINES_WAGONS, MinSize{139, 12}},
		Panel{W_LEFT_PATCH, MinSize{15, 12}, Fill{0, 0}},
		Dropdown{W_RAIL_TYPE, TXT_COMMON_ANY_TEXT_BLACK, TXT_REPLACE_WINDOW_TIP_RAIL_TYPE, MinSize{136, 12}, Fill{1, 0},
			Resize{1, 0}},
		Panel{W_RIGHT_PATCH, MinSize{16, 12}, Fill{0, 0}},
		PushTextButton{
			W_KEEP_LENGTH, TXT_REPLACE_WINDOW_BUTTON_KEEP_LENGTH, TXT_REPLACE_WINDOW_TIP_KEEP_LENGTH, MinSize{138, 12}},
		ResizeBox{},
	},
};

// For all other vehicles. The widgets from W_ENGINES_OR_WAGONS on don't exist here, so code that
// fetches one of them has to check for trains first.
constexpr Widgets _nested_replace_vehicle_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_REPLACE_WINDOW_CAPTION}, ShadeBox{}, StickyBox{}},
	MakeLists(),
	Row{
		PushTextButton{W_START, TXT_REPLACE_WINDOW_BUTTON_START, TXT_REPLACE_WINDOW_TIP_START, MinSize{139, 12}},
		Panel{W_RULE, TXT_REPLACE_WINDOW_TIP_CURRENT, MinSize{167, 12}, Fill{1, 0}, Resize{1, 0}},
		PushTextButton{W_STOP, TXT_REPLACE_WINDOW_BUTTON_STOP, TXT_REPLACE_WINDOW_TIP_STOP, MinSize{138, 12}},
		ResizeBox{},
	},
};

constexpr WindowDesc _replace_rail_vehicle_desc{
	.default_width = 456,
	.default_height = 140,
	.cls = WCL_REPLACE_VEHICLE,
	.flags = WDFL_CONSTRUCTION | WDFL_AUTO_RAISE,
	.nwid_parts = _nested_replace_rail_vehicle_widgets,
};

constexpr WindowDesc _replace_vehicle_desc{
	.default_width = 456,
	.default_height = 118,
	.cls = WCL_REPLACE_VEHICLE,
	.flags = WDFL_CONSTRUCTION | WDFL_AUTO_RAISE,
	.nwid_parts = _nested_replace_vehicle_widgets,
};

// Left free on both sides of a text, which is why the width of the details counts it twice.
constexpr int DETAILS_MARGIN = 6;

/** A list with the engine that is selected in it. */
struct EngineColumn {
	// Holds the request for a new list as well; the old engines stay until GenerateLists clears
	// them.
	GUIList<EngineID> engines;
	EngineID selected = INVALID_ENGINE;

	/** What is gone can't be selected. */
	void Finish(Scrollbar &scrollbar)
	{
		// Engines with the same position keep the order in which they were added.
		std::ranges::stable_sort(this->engines, {}, ListPositionOfEngine);
		scrollbar.SetCount(static_cast<int>(this->engines.size()));
		// A selection that is still in the list survives a new one, so a change elsewhere doesn't
		// take the player's choice away.
		if (std::ranges::find(this->engines, this->selected) == this->engines.end()) this->selected = INVALID_ENGINE;
		this->engines.MarkRebuilt();
	}
	// False for an empty list, so whoever asks first may take an element without a further check.
	bool CanSelect() const { return this->selected == INVALID_ENGINE && !this->engines.empty(); }
};

/** The type of rails on which most trains of a group drive. */
RailType FindMostUsedRailType(GroupID group)
{
	// One counter for each type, all starting at zero.
	std::array<unsigned, RAILTYPE_END> trains{};
	for (const Engine *e : Engine::Iterate()) {
		// Wagons are left out, so a long train doesn't outweigh several short ones.
		if (e->type != VEH_TRAIN || e->IsWagon()) continue;
		trains[e->rail.railtype] += GetGroupNumEngines(_local_company, group, e->index);
	}
	// Of equal counts the first wins, so a group without any trains gets the type with the number
	// 0.
	return static_cast<RailType>(std::ranges::max_element(trains) - trains.begin());
}

template <typename F>
void ForEachRailType(F &&what)
{
	for (RailType type = RAILTYPE_RAIL; type < RAILTYPE_END; ++type) {
		// A type without a label isn't defined, and is passed over both when room is measured and
		// when the types are listed.
		if (GetRailTypeInfo(type)->label != 0) what(type, GetRailTypeInfo(type)->texts[RTT_REPLACE]);
	}
}

struct ReplaceVehicleWindow : Window {
	// The height of the details has to be known before InitNested, as UpdateWidgetSize hands it
	// out. Trains get a line more than the others, for the rails that DrawDetails names first.
	ReplaceVehicleWindow(VehicleType type, GroupID group)
		: type(type),
		  group(group),
		  rail_type(type == VEH_TRAIN ? FindMostUsedRailType(group) : RAILTYPE_RAIL),
		  details_height((type == VEH_TRAIN ? 10 : 9) * GetCharacterHeight(FS_NORMAL) + 2)
	{
		this->left_column.engines.RequestRebuild();
		this->right_column.engines.RequestRebuild();
		this->owner = _local_company;
		// The type is also the number of the window, by which the functions at the end find it.
		this->InitNested(type == VEH_TRAIN ? _replace_rail_vehicle_desc : _replace_vehicle_desc, type);
	}

	void SetStringParameters(int widget) const override
	{
		switch (widget) {
			// Works as long as the words follow each other in the order of the vehicle types.
			case W_CAPTION: SetDParam(0, TXT_REPLACE_WORD_TRAIN + this->type); break;
			case W_ENGINES_OR_WAGONS:
				SetDParam(0, this->lists_engines ? TXT_REPLACE_WORD_ENGINES : TXT_REPLACE_WORD_WAGONS);
				break;
			case W_RAIL_TYPE: SetDParam(0, GetRailTypeInfo(this->rail_type)->texts[RTT_REPLACE]); break;
			case W_KEEP_LENGTH: SetDParam(0, KeepsLength() ? TXT_SETTING_ON : TXT_SETTING_OFF); break;
			default: break;
		}
	}

	void UpdateWidgetSize(
		int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *resize) override
	{
		// Measures a text with one of the parameters it can have. Each caller goes through all of
		// them, so a button needn't change its width when its text does.
		const auto make_room = [&](StringID text, StringID parameter) {
			SetDParam(0, parameter);
			MakeRoomFor(size, padding, text);
		};
		switch (widget) {
			case W_LEFT_LIST:
			case W_RIGHT_LIST:
				// The height of one row; the list begins with 8 of them for trains and road
				// vehicles, and with 4 for ships and aircraft. Rows of 14 make a list of 112 or
				// 56.
				resize->height = GetEngineListHeight(this->type);
				size->height = (this->type == VEH_TRAIN || this->type == VEH_ROAD ? 8 : 4) * resize->height;
				break;
			case W_LEFT_DETAILS:
			case W_RIGHT_DETAILS:
				size->width = std::max(size->width, GetPurchaseInfoWidth(this->type) + 2 * DETAILS_MARGIN);
				size->width = std::min<uint32_t>(size->width, _screen.width / 2); // there are two of them
				size->height = this->details_height;
				break;
			case W_RULE:
				make_room(TXT_COMMON_ANY_TEXT_BLACK, TXT_REPLACE_WINDOW_NO_SELECTION);
				make_room(TXT_COMMON_ANY_TEXT_BLACK, TXT_REPLACE_WINDOW_NOT_REPLACED);
				break;
			case W_ENGINES_OR_WAGONS:
				make_room(TXT_COMMON_ANY_TEXT_BLACK, TXT_REPLACE_WORD_ENGINES);
				make_room(TXT_COMMON_ANY_TEXT_BLACK, TXT_REPLACE_WORD_WAGONS);
				break;
			case W_RAIL_TYPE:
				ForEachRailType([&](RailType, StringID name) { make_room(TXT_COMMON_ANY_TEXT_BLACK, name); });
				break;
			case W_KEEP_LENGTH:
				make_room(TXT_REPLACE_WINDOW_BUTTON_KEEP_LENGTH, TXT_SETTING_ON);
				make_room(TXT_REPLACE_WINDOW_BUTTON_KEEP_LENGTH, TXT_SETTING_OFF);
				break;
			default: break;
		}
	}

	void OnPaint() override
	{
		// The order matters: the lists may change what is selected, the buttons go by the
		// selection, and both must be settled before anything is drawn.
		this->GenerateLists();
		this->UpdateButtons();
		this->DrawWidgets();
		// A shaded window shows no details, so there is nothing to draw in or to measure.
		if (this->IsShaded()) return;

		const int needed = std::max(this->DrawDetails(W_LEFT_DETAILS, this->left_column.selected),
			this->DrawDetails(W_RIGHT_DETAILS, this->right_column.selected));
		// The panels only ever grow, to the larger need of the two. If they shrank as well, the
		// window would change its size with every other selection.
		if (needed <= this->details_height) return;
		this->details_height = needed;
		GrowWindow(this, 0);
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget != W_RULE) return;
		const EngineID selected = this->left_column.selected;
		// Stays invalid without a selection, so the selection has to be looked at first to tell
		// the two texts apart.
		const EngineID replacement = this->GetReplacement(selected);
		StringID rule = TXT_COMMON_NAME_OF_ENGINE;
		if (selected == INVALID_ENGINE) {
			rule = TXT_REPLACE_WINDOW_NO_SELECTION;
		} else if (replacement == INVALID_ENGINE) {
			rule = TXT_REPLACE_WINDOW_NOT_REPLACED;
		}
		SetDParam(0, replacement);
		DrawString(r.left + DETAILS_MARGIN, r.right - DETAILS_MARGIN, r.top + 1, rule, TC_BLACK, ALIGN_CENTRE);
	}

	void DrawRow(RowRect r, int widget, int row) const override
	{
		const bool is_left = widget == W_LEFT_LIST;
		const EngineColumn &column = is_left ? this->left_column : this->right_column;
		const EngineID engine = column.engines[row];
		DrawEngineRow(
			this->type, r, engine, engine == column.selected, is_left ? std::optional(this->group) : std::nullopt);
	}

	void OnRowClick(int widget, int row, int, int) override
	{
		this->Select(widget, (widget == W_LEFT_LIST ? this->left_column : this->right_column).engines[row]);
	}

	void OnClick(Point, int widget, int) override
	{
		switch (widget) {
			case W_LEFT_LIST:
			case W_RIGHT_LIST: this->Select(widget, INVALID_ENGINE); break; // below the last one
			// The button is disabled without a right selection, since an invalid replacement would
			// remove the rule instead.
			case W_START: this->SetRule(this->right_column.selected); break;
			case W_STOP: this->SetRule(INVALID_ENGINE); break;
			case W_ENGINES_OR_WAGONS:
				this->lists_engines = !this->lists_engines;
				// The old selection is of the other kind, so Finish drops it. That changes the
				// left selection, and GenerateLists then makes the right list too.
				this->left_column.engines.RequestRebuild();
				this->selects_something = true;
				this->SetDirty();
				break;
			case W_RAIL_TYPE: this->ShowRailTypes(); break;
			case W_KEEP_LENGTH: {
				const auto row = static_cast<uint32_t>(GetCompanySettingIndex("company.renew_keep_length"));
				// Sends the opposite of the present value. The text of the button asks
				// KeepsLength() again when it is drawn.
				DoCommandP(0, NewSettingValue{row, !KeepsLength()}, CMD_CHANGE_COMPANY_SETTING);
				break;
			}
			default: break;
		}
	}

	void OnDropdownSelect(int, int index) override
	{
		// Choosing the same type again keeps the selection and the place in the lists.
		if (index == this->rail_type) return;
		this->rail_type = static_cast<RailType>(index);
		this->selects_something = true;
		this->left_column.engines.RequestRebuild();
		this->right_column.engines.RequestRebuild();
		// The old places mean nothing in the new lists. If an engine is selected on the right,
		// SelectFastest scrolls to it afterwards.
		this->vscroll.SetPosition(0);
		this->vscroll2.SetPosition(0);
		this->SetDirty();
	}

	// Engines for sale concern only the right list. Every other message concerns the left one, and
	// the right one follows by itself if the left selection gets lost. Nothing new is selected
	// here, so a column that the player has cleared stays so.
	void OnInvalidateData(int message) override
	{
		(message == RVM_ENGINES_FOR_SALE ? this->right_column : this->left_column).engines.RequestRebuild();
	}

private:
	// Asks the company each time, so no copy can be out of date. There has to be a local company.
	static bool KeepsLength() { return Company::Get(_local_company)->settings.renew_keep_length; }

	EngineID GetReplacement(EngineID engine) const
	{
		// Lets callers pass an empty selection as it is.
		if (engine == INVALID_ENGINE) return INVALID_ENGINE;
		return EngineReplacement(Company::Get(_local_company)->engine_renewals, engine, this->group);
	}

	/** Trains replace engines by engines, and wagons by wagons. */
	bool IsOfKind(const Engine &e) const
	{
		// The comparison is true for an engine while engines are listed, and for a wagon while
		// wagons are. Other vehicles have no such choice.
		return e.type == this->type && (this->type != VEH_TRAIN || e.IsWagon() != this->lists_engines);
	}

	bool IsReplaceable(const Engine &e) const
	{
		if (!this->IsOfKind(e)) return false;
		// The chosen type of rails narrows down engines only; wagons are listed for all rails.
		if (this->type == VEH_TRAIN && this->lists_engines && e.rail.railtype != this->rail_type) return false;
		// An engine that has a rule stays in the list even when the group has none left of it.
		// Otherwise it couldn't be selected any more, and its rule couldn't be stopped.
		return GetGroupNumEngines(_local_company, this->group, e.index) != 0 ||
			   this->GetReplacement(e.index) != INVALID_ENGINE;
	}

	void GenerateLists()
	{
		EngineColumn &left = this->left_column;
		EngineColumn &right = this->right_column;
		// Taken before the left list is made, as both Finish and the line after it can change the
		// selection.
		const EngineID selected_before = left.selected;
		const bool left_is_old = left.engines.IsRebuildRequested();
		if (left_is_old) {
			left.engines.clear();
			for (const Engine *e : Engine::Iterate()) {
				if (this->IsReplaceable(*e)) left.engines.push_back(e->index);
			}
			left.Finish(this->vscroll);
			if (this->selects_something && left.CanSelect()) left.selected = left.engines.front();
		}
		// A new left selection is enough, even if nobody requested the right list: what may
		// replace one engine needn't fit another.
		const bool right_is_old = right.engines.IsRebuildRequested() || left.selected != selected_before;
		if (right_is_old) {
			right.engines.clear();
			for (const Engine *e : Engine::Iterate()) {
				// Without a left selection the right list stays empty, and Finish then clears its
				// selection too.
				if (left.selected == INVALID_ENGINE || !this->IsOfKind(*e)) continue;
				if (CheckAutoreplaceValidity(left.selected, e->index, _local_company)) {
					right.engines.push_back(e->index);
				}
			}
			right.Finish(this->vscroll2);
			// A right selection that still fits is kept; the fastest is only taken where there is
			// none.
			if (this->selects_something && right.CanSelect()) this->SelectFastest();
		}
		// Used up by the first list that is made. Later changes from outside then leave an empty
		// selection empty.
		if (left_is_old || right_is_old) this->selects_something = false;
	}

	/** Of those that run on the rails that are there. */
	void SelectFastest()
	{
		const RailType rails = Engine::Get(this->left_column.selected)->rail.railtype;
		const auto rate = [this, rails](EngineID engine) {
			const Engine *e = Engine::Get(engine);
			// Pairs are compared by their first half, then by the second: an engine with power on
			// these rails that runs 100 goes before one without power that runs 160. For other
			// vehicles the first half is always true, so speed alone decides.
			return std::pair(
				this->type != VEH_TRAIN || HasPowerOnRail(e->rail.railtype, rails), e->GetDisplayMaxSpeed());
		};
		const GUIList<EngineID> &engines = this->right_column.engines;
		const auto fastest = std::ranges::max_element(engines, {}, rate);
		// Needs a list that isn't empty, which CanSelect has made sure of. Of equally good ones
		// the first in the list is taken.
		this->right_column.selected = *fastest;
		this->vscroll2.ScrollTowards(static_cast<int>(fastest - engines.begin()));
	}

	void UpdateButtons()
	{
		const EngineID from = this->left_column.selected;
		const EngineID to = this->right_column.selected;
		const EngineID now = this->GetReplacement(from);
		// Starting needs an engine on both sides and a rule that isn't there yet. An engine that
		// is itself replaced can't be a replacement: while B gives way to C, A can't be replaced
		// by B.
		const bool can_start = from != INVALID_ENGINE && to != INVALID_ENGINE && now != to &&
							   this->GetReplacement(to) == INVALID_ENGINE; // no chains of rules
		this->SetWidgetDisabledState(W_START, !can_start);
		this->SetWidgetDisabledState(W_STOP, now == INVALID_ENGINE);
		// The patches exist in the window for trains only.
		if (this->type != VEH_TRAIN) return;
		for (const int patch : {W_LEFT_PATCH, W_RIGHT_PATCH}) {
			this->GetWidget<NWidgetCore>(patch)->colour = _company_colours[_local_company];
		}
	}

	/** Tells the height that the details need. */
	int DrawDetails(int panel, EngineID engine) const
	{
		// No height is needed, so in OnPaint the other panel alone decides.
		if (engine == INVALID_ENGINE) return 0;
		const Rect r = this->GetWidget<NWidgetBase>(panel)->GetCurrentRect();
		const int left = r.left + DETAILS_MARGIN;
		const int right = r.right - DETAILS_MARGIN;
		int y = r.top + 1;
		if (this->type == VEH_TRAIN) {
			SetDParam(0, GetRailTypeInfo(Engine::Get(engine)->rail.railtype)->texts[RTT_REPLACE]);
			DrawString(left, right, y, TXT_REPLACE_WINDOW_RAILS);
			y += GetCharacterHeight(FS_NORMAL);
		}
		// Turns the end of the text into a height, with one line of pixels below it: text from a
		// panel at 200 down to 291 needs 92.
		return DrawVehiclePurchaseInfo(left, right, y, engine) + 1 - r.top;
	}

	/** What can replace an engine depends on it. */
	void Select(int list, EngineID engine)
	{
		EngineColumn &column = list == W_LEFT_LIST ? this->left_column : this->right_column;
		// A click on what is selected already must not make the right list anew.
		if (engine == column.selected) return;
		column.selected = engine;
		this->SetDirty();
		// A choice on the right changes neither list. Clearing it there also lasts, since nothing
		// asks for a new selection.
		if (list != W_LEFT_LIST) return;
		// Only requested here; the list is made with the next painting, when the left selection is
		// final.
		this->right_column.engines.RequestRebuild();
		this->selects_something = true;
	}

	void SetRule(EngineID replacement)
	{
		// An invalid replacement stands for no rule, which is how W_STOP removes one.
		const ReplacementRule rule{this->left_column.selected, replacement, this->group};
		DoCommandP(0, rule, CMD_SET_AUTO_REPLACE);
		this->SetDirty();
	}

	void ShowRailTypes()
	{
		// Types that the company doesn't have are listed too, but can't be chosen. The number of
		// an item is the type itself, which OnDropdownSelect casts back.
		const RailTypes available = Company::Get(_local_company)->rail_types;
		DropDownList list;
		ForEachRailType([&](RailType type, StringID name) {
			list.push_back(std::make_unique<DropDownListStringItem>(name, type, !HasBit(available, type)));
		});
		ShowDropDownList(this, std::move(list), this->rail_type, W_RAIL_TYPE);
	}

	VehicleType type;
	GroupID group;
	EngineColumn left_column;
	EngineColumn right_column;
	bool lists_engines = true;     ///< of trains, not wagons
	bool selects_something = true; ///< the next time when a list is made
	// Decides which engines are on the left; used for trains only.
	RailType rail_type;
	// Of both panels, in pixels; raised by OnPaint when a text needs more.
	int details_height;
};

} // namespace

void ShowReplaceGroupVehicleWindow(GroupID group, VehicleType type)
{
	// There is one window for each type, whatever the group, so the one for another group gives
	// way.
	DeleteWindowById(WCL_REPLACE_VEHICLE, type);
	OpenWindow<ReplaceVehicleWindow>(type, group);
}

void InvalidateAutoreplaceWindow(EngineID engine)
{
	// A number without an engine is passed over, as there would be no type to find the window by.
	const Engine *e = Engine::GetIfValid(engine);
	// Concerns the left list, where engines come and go with the vehicles and rules of the group.
	if (e != nullptr) InvalidateWindowData(WCL_REPLACE_VEHICLE, e->type, RVM_ENGINES_IN_USE);
}

void AddRemoveEngineFromAutoreplaceAndBuildWindows(VehicleType type)
{
	// Reaches the window of this type only, while the windows for buying are told whatever their
	// type.
	InvalidateWindowData(WCL_REPLACE_VEHICLE, type, RVM_ENGINES_FOR_SALE);
	InvalidateWindowClassesData(WCL_BUILD_VEHICLE);
}
