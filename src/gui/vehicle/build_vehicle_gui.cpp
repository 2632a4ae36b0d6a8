/**
 * The window with all models of a type that the player's company can buy.
 *
 * Opened for a depot it lists what can leave that depot, and buys it; without one it only shows and renames.
 */
#include <algorithm>
#include <array>
#include <span>
#include <vector>

#include "cargo/cargotype.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/engine.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/train.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "command/rename.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "grid/tile_map.h"
#include "gui/map/place_window.h"
#include "gui/vehicle/engine_gui.h"
#include "gui/vehicle/names_for_sorting.h"
#include "gui/vehicle/vehicle_gui.h"
#include "newgrf/vehicles.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "station/station.h"
#include "text/strings_func.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_stop.h"
#include "window/choice_window.h"
#include "window/draw.h"
#include "window/dropdown.h"
#include "window/query.h"
#include "window/sortlist.h"

using namespace widgets;

// One entry for each vehicle type. A window copies its entry when it opens and OnSortingChanged()
// writes it back, so the choice outlives the window without changing others that are already open.
std::array<EngineListChoice, VEH_COMPANY_END> _last_engine_list_choice;

namespace {

enum BuildVehicleWidgets {
	W_CAPTION,
	W_SORT_ORDER,
	W_SORT_CRITERION,
	W_CARGO_FILTER,
	W_LIST,
	W_SCROLLBAR,
	W_DETAILS,
	W_BUY,
	W_BUY_PLANES,
	W_RENAME,
};

// The texts are those for trains. The constructor puts those of the real type in their place, and
// takes the plane with the Buy button away if there is no depot.
constexpr Widgets _nested_build_vehicle_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_COMMON_ANY_TEXT_CAPTION}, ShadeBox{}, StickyBox{}},
	Panel{
		Row{
			Column{
				SortDirection{W_SORT_ORDER, Fill{1, 0}},
				Spacer{Fill{1, 1}},
			},
			Column{
				SortCriteria{W_SORT_CRITERION, Fill{1, 0}, Resize{1, 0}},
				Dropdown{W_CARGO_FILTER, TXT_COMMON_ANY_TEXT_BLACK, TXT_ENGINE_PURCHASE_TIP_CARGO_FILTER, Fill{1, 0},
					Resize{1, 0}},
			},
		},
	},
	Row{
		Matrix{W_LIST, Rows{3}},
		VScrollbar{W_SCROLLBAR},
	},
	Panel{W_DETAILS, MinSize{240, 122}, Resize{1, 0}},
	Row{
		Planes{W_BUY_PLANES, PushTextButton{W_BUY, TXT_TRAIN_BUILD_BUY, Fill{1, 0}, Resize{1, 0}}},
		PushTextButton{W_RENAME, TXT_TRAIN_BUILD_RENAME, Fill{1, 0}, Resize{1, 0}},
		ResizeBox{},
	},
};

constexpr WindowDesc _build_vehicle_desc{
	.default_width = 240,
	.default_height = 268,
	.cls = WCL_BUILD_VEHICLE,
	.flags = WDFL_CONSTRUCTION | WDFL_AUTO_RAISE,
	.nwid_parts = _nested_build_vehicle_widgets,
};

// Counted on both sides of the details: UpdateWidgetSize() adds it twice to the width and
// OnPaint() draws that much further in, so both have to use the same figure.
constexpr int DETAILS_MARGIN = 6;

/* What players can sort by. */

template <typename T>
int Compare(T a, T b)
{
	// Gives 1, 0 or -1 without a subtraction, which would wrap for unsigned values: for 3u and 5u
	// this is 0 - 1 = -1, while 3u - 5u is a huge number.
	return (a > b) - (a < b);
}

int EngineNumberSorter(const EngineID &a, const EngineID &b)
{
	return Compare(ListPositionOfEngine(a), ListPositionOfEngine(b));
}

// Shared by all windows of this kind. SortEngines() calls Forget() after each sort, so that a
// model renamed in the meantime is not sorted by its former name.
NamesForSorting _names{TXT_COMMON_NAME_OF_ENGINE};
int EngineNameSorter(const EngineID &a, const EngineID &b) { return _names.Get(a).compare(_names.Get(b)); }

int EngineCostSorter(const Engine &a, const Engine &b) { return Compare(a.GetCost(), b.GetCost()); }
int EngineSpeedSorter(const Engine &a, const Engine &b)
{
	return Compare(a.GetDisplayMaxSpeed(), b.GetDisplayMaxSpeed());
}
int EnginePowerSorter(const Engine &a, const Engine &b) { return Compare(a.GetPower(), b.GetPower()); }
int EngineIntroDateSorter(const Engine &a, const Engine &b) { return Compare(a.intro_date, b.intro_date); }
int EngineRunningCostSorter(const Engine &a, const Engine &b)
{
	return Compare(a.GetRunningCost(), b.GetRunningCost());
}
int EngineReliabilitySorter(const Engine &a, const Engine &b) { return Compare(a.reliability, b.reliability); }

/** More power for the same money is more. */
int TrainEnginePowerVsRunningCostSorter(const Engine &a, const Engine &b)
{
	// The power is taken as at least 1, since wagons without any would divide by zero. The
	// arguments are swapped below because a low cost of power ranks high: with a running cost of
	// 1000 each, powers of 500 and 250 give 2 and 4, and the first model counts as the greater.
	const auto get_cost_of_power = [](const Engine &e) { return e.GetRunningCost() / std::max(e.GetPower(), 1u); };
	return Compare(get_cost_of_power(b), get_cost_of_power(a));
}

// A figure to compare within one vehicle type only: for trains and road vehicles it is a plain
// capacity, for the others a packed pair.
int64_t GetCapacity(const Engine &e)
{
	switch (e.type) {
		case VEH_TRAIN: {
			// A multihead engine is bought with both its heads, so what one holds counts twice.
			const int heads = e.rail.rail_kind == RAILVEH_MULTIHEAD ? 2 : 1;
			return int64_t{GetTotalCapacityOfArticulatedParts(e.index)} * heads;
		}
		case VEH_ROAD: return GetTotalCapacityOfArticulatedParts(e.index);
		default: {
			uint16_t mail = 0; // decides between aircraft with as many passengers
			const int64_t capacity = e.GetDisplayDefaultCapacity(&mail);
			// The mail fills the low 16 bits, so it matters only if the rest is equal: 100
			// passengers with 20 mail give 6553620, with 30 mail 6553630, and 101 passengers
			// without mail 6619136.
			return capacity << 16 | mail;
		}
	}
}

int EngineCapacitySorter(const Engine &a, const Engine &b) { return Compare(GetCapacity(a), GetCapacity(b)); }

// Turns a comparison of engines into one of their numbers, as the table of criteria needs it.
// Being a template argument, the comparison costs no state, and the result is a plain function
// pointer.
template <int (*BY_VALUE)(const Engine &, const Engine &)>
int SortBy(const EngineID &a, const EngineID &b)
{
	return BY_VALUE(*Engine::Get(a), *Engine::Get(b));
}

// A mask with one bit for each vehicle type; a criterion that carries it is meant for trains only.
constexpr uint32_t HAVE_POWER = 1 << VEH_TRAIN;

// SortEngines() uses the sort type of the list as an index here, and that choice is remembered
// between windows, so the order of the entries must agree with whatever refers to them by number.
constexpr SortCriterion<EngineID> _criteria[] = {
	/* name, comparison, and for which types */
	{TXT_COMMON_SORT_ENGINE_ORDER, EngineNumberSorter},
	{TXT_COMMON_SORT_COST, SortBy<EngineCostSorter>},
	{TXT_COMMON_SORT_MAX_SPEED, SortBy<EngineSpeedSorter>},
	{TXT_COMMON_SORT_POWER, SortBy<EnginePowerSorter>, HAVE_POWER},
	{TXT_COMMON_SORT_INTRODUCTION, SortBy<EngineIntroDateSorter>},
	{TXT_COMMON_SORT_NAME, EngineNameSorter},
	{TXT_COMMON_SORT_RUNNING_COST, SortBy<EngineRunningCostSorter>},
	{TXT_COMMON_SORT_POWER_PER_COST, SortBy<TrainEnginePowerVsRunningCostSorter>, HAVE_POWER},
	{TXT_COMMON_SORT_RELIABILITY, SortBy<EngineReliabilitySorter>},
	{TXT_COMMON_SORT_CARGO_CAPACITY, SortBy<EngineCapacitySorter>},
};

/* What the player may want to carry: a cargo, or one of these. */
constexpr CargoID CARGO_ANY = 254;
constexpr CargoID CARGO_NONE = INVALID_CARGO; ///< models that never carry anything

bool CargoFilter(const EngineID &engine, CargoID cargo)
{
	const CargoTypes carried = GetUnionOfArticulatedRefitMasks(engine, true);
	// CARGO_NONE has to be caught before HasBit(), because it is not the number of a cargo's bit.
	// CARGO_ANY is not one either; GenerateBuildList() turns the filter off for it.
	return cargo == CARGO_NONE ? carried == 0 : HasBit(carried, cargo);
}

// The list is rebuilt lazily: whatever changes it only requests a rebuild, and GenerateBuildList()
// does the work at the next paint, or at once where the new list is needed immediately. The base
// class contributes `chosen`, which is empty while no model is selected.
struct BuildVehicleWindow : ChoiceWindow<GUIList<EngineID, CargoID>> {
	// With INVALID_TILE as the depot the window only shows models. The details start with room for
	// ten lines of text for trains and nine for others; OnPaint() enlarges that if a model needs
	// more.
	BuildVehicleWindow(TileIndex depot, VehicleType type)
		: type(type),
		  depot(depot),
		  choice(_last_engine_list_choice[type]),
		  details_height((type == VEH_TRAIN ? 10 : 9) * GetCharacterHeight(FS_NORMAL) + 2)
	{
		this->sorted_list = &this->list;
		this->list.SetSorterTable(_criteria, this->choice.sorting, type);
		// Has to come before the list is built, as GenerateBuildList() looks up the wanted cargo
		// in what this fills, with an index that this corrects.
		this->BuildCargoFilter();
		this->list.RequestRebuild();
		this->GenerateBuildList();
		// Needed for trains, for which GenerateBuildList() leaves the choice alone.
		this->ChooseSomething();

		this->CreateNestedTree(_build_vehicle_desc);
		// Texts of the vehicle types follow each other in the order of VehicleType, so the type is
		// added to the text for trains, here and in the rest of the window.
		this->GetWidget<NWidgetCore>(W_LIST)->tooltip = TXT_TRAIN_BUILD_TIP_ROWS + type;
		this->GetWidget<NWidgetCore>(W_BUY)->SetDataTip(TXT_TRAIN_BUILD_BUY + type, TXT_TRAIN_BUILD_TIP_BUY + type);
		this->GetWidget<NWidgetCore>(W_RENAME)->SetDataTip(
			TXT_TRAIN_BUILD_RENAME + type, TXT_TRAIN_BUILD_TIP_RENAME + type);
		if (!this->HasDepot()) this->GetWidget<NWidgetStacked>(W_BUY_PLANES)->SetDisplayedPlane(PLANE_NONE);
		this->owner = this->HasDepot() ? GetTileOwner(depot) : _local_company;
		this->FinishInitNested(_build_vehicle_desc, GetNumber(depot, type));
	}

	static int GetNumber(TileIndex depot, VehicleType type)
	{
		// The tile of the depot, or the type if there is none. The depot's window has the same
		// number and uses it to close this one along with itself.
		return static_cast<int>(depot != INVALID_TILE ? depot : TileIndex{type});
	}

	void SetStringParameters(int widget) const override
	{
		switch (widget) {
			case W_CAPTION: SetDParam(0, this->GetCaption()); break;
			case W_CARGO_FILTER: SetDParam(0, this->cargo_names[this->choice.cargo_filter]); break;
			default: break;
		}
	}

	void UpdateWidgetSize(
		int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *resize) override
	{
		switch (widget) {
			case W_CARGO_FILTER: MakeRoomFor(size, padding, this->cargo_names); break;
			case W_LIST: resize->height = GetEngineListHeight(this->type); break;
			case W_DETAILS:
				size->width = std::max(size->width, GetPurchaseInfoWidth(this->type) + 2 * DETAILS_MARGIN);
				size->height = this->details_height;
				break;
			default: break;
		}
	}

	void OnPaint() override
	{
		// Comes first, since a rebuild may change which model is chosen, and the buttons and the
		// details depend on that.
		this->GenerateBuildList();
		this->SetWidgetsDisabledState(!this->chosen, W_BUY, W_RENAME);
		this->DrawWidgets();
		if (this->IsShaded() || !this->chosen) return;

		const Rect r = this->GetWidget<NWidgetBase>(W_DETAILS)->GetCurrentRect();
		const int bottom =
			DrawVehiclePurchaseInfo(r.left + DETAILS_MARGIN, r.right - DETAILS_MARGIN, r.top + 1, *this->chosen);
		// The panel grows to the longest text seen and does not shrink again. If it starts at 200
		// and the text ends at 330, 131 pixels are needed; with a height of 122 the window grows
		// by 9.
		const int missing = bottom - r.top + 1 - this->details_height;
		if (missing <= 0) return;
		this->details_height += missing;
		GrowWindow(this, missing);
	}

	void DrawRow(RowRect r, int, int row) const override
	{
		DrawEngineRow(this->type, r, this->list[row], this->list[row] == this->chosen);
	}

	void OnClick(Point, int widget, int) override
	{
		switch (widget) {
			case W_CARGO_FILTER: ShowDropDownMenu(this, this->cargo_names, this->choice.cargo_filter, widget); break;
			case W_LIST: this->Choose(std::nullopt); break; // below the last one
			case W_BUY: this->Buy(); break;
			case W_RENAME: this->AskForName(); break;
			default: break;
		}
	}

	void OnDropdownSelect(int, int index) override
	{
		// The index counts entries of `cargos`, and is not itself a cargo.
		if (this->choice.cargo_filter == index) return;
		this->choice.cargo_filter = static_cast<uint8_t>(index);
		this->OnSortingChanged();
		// Does not wait for the next paint, because the choice and the scrolling below must work
		// on the filtered list.
		this->GenerateBuildList();
		this->ChooseSomething();
		this->ScrollToChoice();
	}

	/** The player has chosen how to see the list, and the next window of this type will show it so, too. */
	void OnSortingChanged() override
	{
		// The list was set up with `choice.sorting`, so it remembers its sorting before the whole
		// choice is copied for the next window.
		this->list.RememberSorting();
		_last_engine_list_choice[this->type] = this->choice;
		this->list.RequestRebuild();
		this->SetDirty();
	}

	void OnQueryTextFinished(const std::optional<std::string> &text) override
	{
		// No text means that the player cancelled. An empty one is still a text and is sent on.
		if (!text.has_value()) return;
		DoCommandP(0, NewName{this->renamed, *text},
			CMD_RENAME_ENGINE | CMD_MSG(TXT_ERROR_CANT_RENAME_MODEL_TRAIN + this->type));
		// A new name can change the place of the model in a list that is sorted by name.
		this->list.RequestRebuild();
	}

	/** Engines have come or gone, or the depot has other tracks. */
	void OnInvalidateData(int) override { this->list.RequestRebuild(); }

protected:
	void OnDoubleClick() override { this->Buy(); }

private:
	bool HasDepot() const { return this->depot != INVALID_TILE; }

	StringID GetCaption() const
	{
		// Tested first, because the rail type below can only be read from a real depot tile.
		if (!this->HasDepot()) return TXT_TRAIN_LIST_AVAILABLE + this->type;
		if (this->type != VEH_TRAIN) return TXT_TRAIN_BUILD_CAPTION + this->type;
		return GetRailTypeInfo(GetRailType(this->depot))->texts[RTT_BUILD_CAPTION];
	}

	void BuildCargoFilter()
	{
		// Keeps both lists in step, so that one index finds a cargo and its name.
		const auto add = [this](CargoID cargo, StringID name) {
			this->cargos.push_back(cargo);
			this->cargo_names.push_back(name);
		};
		// Must be the first entry: index 0 is what an index out of range falls back to.
		add(CARGO_ANY, TXT_ENGINE_PURCHASE_FILTER_ALL);
		if (this->type == VEH_TRAIN) add(CARGO_NONE, TXT_ENGINE_PURCHASE_FILTER_NONE);
		for (const CargoSpec &cargo : CargoSpec::array) {
			if (cargo.IsValid() && (cargo.classes & CC_SPECIAL) == CC_NONE) add(cargo.Index(), cargo.name);
		}
		// Ends the list of names, which is therefore one longer than `cargos`.
		this->cargo_names.push_back(INVALID_STRING_ID);
		// The remembered index may date from a time with more cargoes. With 12 entries, 0 to 11
		// are kept and 12 becomes 0.
		if (this->choice.cargo_filter >= this->cargos.size()) this->choice.cargo_filter = 0;
	}

	/** Whether a model can leave the depot on its tracks or roads, or from its airport. */
	bool CanLeaveDepot(const Engine &e) const
	{
		if (!this->HasDepot()) return true;
		switch (this->type) {
			// Asks for power on the depot's rails, not merely for being able to roll on them.
			case VEH_TRAIN: return HasPowerOnRail(e.rail.railtype, GetRailType(this->depot));
			case VEH_ROAD: {
				const bool is_tram = (e.info.extra_flags & EF_ROAD_TRAM) != 0;
				return HasTileRoadType(this->depot, is_tram ? ROADTYPE_TRAM : ROADTYPE_ROAD);
			}
			case VEH_AIRCRAFT: return CanVehicleUseStation(e.index, Station::GetByTile(this->depot));
			default: return true;
		}
	}

	void GenerateBuildList()
	{
		// Makes the call cheap enough for every paint.
		if (!this->list.IsRebuildRequested()) return;
		this->list.clear();
		for (const Engine *e : Engine::Iterate()) {
			if (!IsEngineBuildable(e->index, this->type, _local_company) || !this->CanLeaveDepot(*e)) continue;
			this->list.push_back(e->index);
		}
		const CargoID cargo = this->cargos[this->choice.cargo_filter];
		// The filter must be off for CARGO_ANY, for which CargoFilter() has no answer.
		this->list.SetFilterOn(cargo != CARGO_ANY);
		this->list.FilterItems(CargoFilter, cargo);
		this->SortEngines();
		this->list.MarkRebuilt();

		this->UpdateList();
		// A train window may be left without a choice after a rebuild; the other types get a new
		// one at once.
		if (this->type != VEH_TRAIN) this->ChooseSomething();
	}

	/** The player can buy at once; best is what carries the wanted cargo without a refit. */
	void ChooseSomething()
	{
		// An existing choice is kept, and an empty list leaves the window without one.
		if (this->chosen || this->list.empty()) return;
		const CargoID wanted = this->cargos[this->choice.cargo_filter];
		// The search goes in the order of the list, so of several fitting models the first one
		// shown wins. For CARGO_ANY no model's cargo matches, and the front of the list is taken.
		const auto best =
			std::ranges::find(this->list, wanted, [](EngineID engine) { return Engine::Get(engine)->info.cargo_type; });
		this->Choose(best != this->list.end() ? *best : this->list.front());
	}

	/** Wagons stand behind all engines, in whatever order. */
	void SortEngines()
	{
		const auto sorter = _criteria[this->list.GetSortType()].compare;
		const int direction = this->list.IsDescending() ? -1 : 1;
		std::ranges::sort(this->list, [=](EngineID a, EngineID b) {
			const bool a_is_wagon = Engine::Get(a)->IsWagon();
			// Decided before the direction comes in, so wagons stay at the end of a descending
			// list, too.
			if (a_is_wagon != Engine::Get(b)->IsWagon()) return !a_is_wagon;
			const int order = sorter(a, b);
			// Equal models are told apart by their list position, as std::ranges::sort does not
			// keep their order. The direction applies to that as well: with an order of 1 and
			// descending, 1 * -1 < 0 puts a before b.
			return (order != 0 ? order : EngineNumberSorter(a, b)) * direction < 0;
		});
		_names.Forget();
	}

	void Buy() const
	{
		// A double click gets here even if the Buy button is hidden or disabled, so both
		// conditions are tested again.
		if (!this->HasDepot() || !this->chosen) return;
		DoCommandP(this->depot, VehicleToBuild{*this->chosen}, _veh_build_proc_table[this->type],
			Engine::Get(*this->chosen)->IsWagon() ? CcBuildWagon : CcBuildPrimaryVehicle);
	}

	void AskForName()
	{
		if (!this->chosen) return;
		constexpr uint16_t MOST_PIXELS = 160;
		// Noted because the player can choose another model while the question is open; the answer
		// still belongs to this one.
		this->renamed = *this->chosen;
		SetDParam(0, this->renamed);
		ShowQueryString(TXT_COMMON_NAME_OF_ENGINE, TXT_TRAIN_BUILD_RENAME_CAPTION + this->type,
			MAX_LENGTH_ENGINE_NAME_BYTES, MOST_PIXELS, this, CS_ALPHANUMERAL, QUERY_SHOW_DEFAULT);
	}

	VehicleType type;
	TileIndex depot; ///< INVALID_TILE: only to look
	EngineListChoice choice;
	EngineID renamed = INVALID_ENGINE;
	std::vector<CargoID> cargos; ///< what the filter offers
	std::vector<StringID> cargo_names;
	int details_height;
};

} // namespace

void ShowBuildVehicleWindow(TileIndex tile, VehicleType type)
{
	// Both windows would have the same number, so the old one goes before the new one opens.
	DeleteWindowById(WCL_BUILD_VEHICLE, BuildVehicleWindow::GetNumber(tile, type));
	OpenWindow<BuildVehicleWindow>(tile, type);
}
