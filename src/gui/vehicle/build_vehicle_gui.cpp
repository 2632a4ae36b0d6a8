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
#include "catalogue/texts.h"
#include "command/command_func.h"
#include "command/command_procs.h"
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
#include "window/dropdown.h"
#include "window/query.h"
#include "window/sortlist.h"
#include "window/window.h"

using namespace widgets;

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

constexpr Widgets _nested_build_vehicle_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_COMMON_ANY_TEXT_CAPTION}, ShadeBox{}, StickyBox{}},
	Panel{
		Row{
			Column{
				PushTextButton{W_SORT_ORDER, TXT_COMMON_SORT_BY, TXT_COMMON_TIP_SORT_ORDER, Fill{1, 0}},
				Spacer{Fill{1, 1}},
			},
			Column{
				Dropdown{W_SORT_CRITERION, TXT_COMMON_ANY_TEXT_BLACK, TXT_COMMON_TIP_SORT_CRITERION, Fill{1, 0},
					Resize{1, 0}},
				Dropdown{W_CARGO_FILTER, TXT_COMMON_ANY_TEXT_BLACK, TXT_ENGINE_PURCHASE_TIP_CARGO_FILTER, Fill{1, 0},
					Resize{1, 0}},
			},
		},
	},
	Row{
		Matrix{W_LIST, Grid{1, 0}, Fill{1, 0}, Resize{1, 1}},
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

constexpr int DETAILS_MARGIN = 6;

/* What players can sort by: the result is negative when a stands before b. */

using EngineSorter = int(EngineID a, EngineID b);

template <typename T>
int Compare(T a, T b)
{
	return (a > b) - (a < b);
}

int EngineNumberSorter(EngineID a, EngineID b) { return Compare(ListPositionOfEngine(a), ListPositionOfEngine(b)); }

NamesForSorting _names{TXT_COMMON_NAME_OF_ENGINE};
int EngineNameSorter(EngineID a, EngineID b) { return _names.Get(a).compare(_names.Get(b)); }

template <int64_t (*VALUE)(const Engine &)>
int SortBy(EngineID a, EngineID b)
{
	return Compare(VALUE(*Engine::Get(a)), VALUE(*Engine::Get(b)));
}

int64_t GetCost(const Engine &e) { return e.GetCost(); }
int64_t GetSpeed(const Engine &e) { return e.GetDisplayMaxSpeed(); }
int64_t GetPower(const Engine &e) { return e.GetPower(); }
int64_t GetIntroDate(const Engine &e) { return e.intro_date; }
int64_t GetRunningCost(const Engine &e) { return e.GetRunningCost(); }
/** More power for the same money is more. */
int64_t GetPowerPerCost(const Engine &e) { return -(e.GetRunningCost() / std::max(e.GetPower(), 1u)); }
int64_t GetReliability(const Engine &e) { return e.reliability; }

int64_t GetCapacity(const Engine &e)
{
	switch (e.type) {
		case VEH_TRAIN: {
			const int heads = e.rail.rail_kind == RAILVEH_MULTIHEAD ? 2 : 1;
			return int64_t{GetTotalCapacityOfArticulatedParts(e.index)} * heads;
		}
		case VEH_ROAD: return GetTotalCapacityOfArticulatedParts(e.index);
		default: {
			uint16_t mail = 0; // decides between aircraft with as many passengers
			const int64_t capacity = e.GetDisplayDefaultCapacity(&mail);
			return capacity << 16 | mail;
		}
	}
}

/* Names for the list below the button, which ends with an invalid one, and their sorters. */

constexpr std::array<StringID, 11> _train_criteria = {TXT_COMMON_SORT_ENGINE_ORDER, TXT_COMMON_SORT_COST,
	TXT_COMMON_SORT_MAX_SPEED, TXT_COMMON_SORT_POWER, TXT_COMMON_SORT_INTRODUCTION, TXT_COMMON_SORT_NAME,
	TXT_COMMON_SORT_RUNNING_COST, TXT_COMMON_SORT_POWER_PER_COST, TXT_COMMON_SORT_RELIABILITY,
	TXT_COMMON_SORT_CARGO_CAPACITY, INVALID_STRING_ID};
constexpr std::array<EngineSorter *, 10> _train_sorters = {EngineNumberSorter, SortBy<GetCost>, SortBy<GetSpeed>,
	SortBy<GetPower>, SortBy<GetIntroDate>, EngineNameSorter, SortBy<GetRunningCost>, SortBy<GetPowerPerCost>,
	SortBy<GetReliability>, SortBy<GetCapacity>};

constexpr std::array<StringID, 9> _other_criteria = {TXT_COMMON_SORT_ENGINE_ORDER, TXT_COMMON_SORT_COST,
	TXT_COMMON_SORT_MAX_SPEED, TXT_COMMON_SORT_INTRODUCTION, TXT_COMMON_SORT_NAME, TXT_COMMON_SORT_RUNNING_COST,
	TXT_COMMON_SORT_RELIABILITY, TXT_COMMON_SORT_CARGO_CAPACITY, INVALID_STRING_ID};
constexpr std::array<EngineSorter *, 8> _other_sorters = {EngineNumberSorter, SortBy<GetCost>, SortBy<GetSpeed>,
	SortBy<GetIntroDate>, EngineNameSorter, SortBy<GetRunningCost>, SortBy<GetReliability>, SortBy<GetCapacity>};

std::span<const StringID> GetSortCriteria(VehicleType type)
{
	if (type == VEH_TRAIN) return _train_criteria;
	return _other_criteria;
}
EngineSorter *GetSorter(VehicleType type, uint8_t criterion)
{
	return type == VEH_TRAIN ? _train_sorters[criterion] : _other_sorters[criterion];
}

/* What the player may want to carry: a cargo, or one of these. */
constexpr CargoID CARGO_ANY = 254;
constexpr CargoID CARGO_NONE = INVALID_CARGO; ///< models that never carry anything

bool CargoFilter(const EngineID &engine, CargoID cargo)
{
	const CargoTypes carried = GetUnionOfArticulatedRefitMasks(engine, true);
	return cargo == CARGO_NONE ? carried == 0 : HasBit(carried, cargo);
}

struct BuildVehicleWindow : Window {
	BuildVehicleWindow(TileIndex depot, VehicleType type)
		: type(type),
		  depot(depot),
		  choice(_last_engine_list_choice[type]),
		  details_height((type == VEH_TRAIN ? 10 : 9) * GetCharacterHeight(FS_NORMAL) + 2)
	{
		this->BuildCargoFilter();
		this->engines.RequestRebuild();
		this->GenerateBuildList();
		if (!this->engines.empty()) this->selected = this->engines.front();

		this->CreateNestedTree(_build_vehicle_desc);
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
		return static_cast<int>(depot != INVALID_TILE ? depot : TileIndex{type});
	}

	void SetStringParameters(int widget) const override
	{
		switch (widget) {
			case W_CAPTION: SetDParam(0, this->GetCaption()); break;
			case W_SORT_CRITERION: SetDParam(0, GetSortCriteria(this->type)[this->choice.sorting.criterion]); break;
			case W_CARGO_FILTER: SetDParam(0, this->cargo_names[this->choice.cargo_filter]); break;
			default: break;
		}
	}

	void UpdateWidgetSize(
		int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *resize) override
	{
		constexpr uint32_t ROOM_FOR_ARROWS = 22;
		switch (widget) {
			case W_SORT_ORDER: size->width += ROOM_FOR_ARROWS; break;
			case W_SORT_CRITERION: MakeRoomForAll(size, GetSortCriteria(this->type), padding); break;
			case W_CARGO_FILTER: MakeRoomForAll(size, this->cargo_names, padding); break;
			case W_LIST:
				resize->height = GetEngineListHeight(this->type);
				size->height = 3 * resize->height;
				break;
			case W_DETAILS:
				size->width = std::max(size->width, GetPurchaseInfoWidth(this->type) + 2 * DETAILS_MARGIN);
				size->height = this->details_height;
				break;
			default: break;
		}
	}

	void OnResize() override
	{
		this->vscroll.SetCapacityFromWidget(this, W_LIST);
		this->GetWidget<NWidgetCore>(W_LIST)->data = this->vscroll.capacity << 8 | 1;
	}

	void OnPaint() override
	{
		this->GenerateBuildList();
		this->vscroll.SetCount(this->engines.size());
		this->SetWidgetsDisabledState(this->selected == INVALID_ENGINE, W_BUY, W_RENAME);
		this->DrawWidgets();
		if (this->IsShaded() || this->selected == INVALID_ENGINE) return;

		const Rect r = this->GetWidget<NWidgetBase>(W_DETAILS)->GetCurrentRect();
		const int bottom =
			DrawVehiclePurchaseInfo(r.left + DETAILS_MARGIN, r.right - DETAILS_MARGIN, r.top + 1, this->selected);
		const int missing = bottom - r.top + 1 - this->details_height;
		if (missing <= 0) return;
		this->details_height += missing;
		GrowWindow(this, missing);
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget == W_SORT_ORDER) {
			this->DrawSortButtonState(widget, this->choice.sorting.descending ? SORT_BTN_DOWN : SORT_BTN_UP);
		} else if (widget == W_LIST) {
			const int first = this->vscroll.position;
			DrawEngineList(this->type, r.left + 2, r.right - 2, r.top + 1, this->engines, first,
				std::min<int>(first + this->vscroll.capacity, this->engines.size()), this->selected, false,
				DEFAULT_GROUP);
		}
	}

	void OnClick(Point pt, int widget, int click_count) override
	{
		switch (widget) {
			case W_SORT_ORDER:
				this->choice.sorting.descending = !this->choice.sorting.descending;
				this->ShowAnew();
				break;
			case W_SORT_CRITERION:
				ShowDropDownMenu(this, GetSortCriteria(this->type), this->choice.sorting.criterion, widget);
				break;
			case W_CARGO_FILTER: ShowDropDownMenu(this, this->cargo_names, this->choice.cargo_filter, widget); break;
			case W_LIST: {
				const int row = this->vscroll.GetItemAt(this, W_LIST, pt);
				this->selected = row >= 0 ? this->engines[row] : INVALID_ENGINE;
				this->SetDirty();
				if (click_count > 1) this->Buy();
				break;
			}
			case W_BUY: this->Buy(); break;
			case W_RENAME: this->AskForName(); break;
			default: break;
		}
	}

	void OnDropdownSelect(int widget, int index) override
	{
		uint8_t &chosen = widget == W_CARGO_FILTER ? this->choice.cargo_filter : this->choice.sorting.criterion;
		if (chosen == index) return;
		chosen = static_cast<uint8_t>(index);
		this->ShowAnew();
	}

	void OnQueryTextFinished(const std::optional<std::string> &text) override
	{
		if (!text.has_value()) return;
		DoCommandP(0, this->renamed, 0, CMD_RENAME_ENGINE | CMD_MSG(TXT_ERROR_CANT_RENAME_MODEL_TRAIN + this->type),
			nullptr, text->c_str());
		this->engines.RequestRebuild();
	}

	/** Engines have come or gone, or the depot has other tracks. */
	void OnInvalidateData(int) override { this->engines.RequestRebuild(); }

private:
	static void MakeRoomForAll(Dimension *size, std::span<const StringID> texts, const Dimension &padding)
	{
		for (const StringID name : texts.first(texts.size() - 1)) {
			const Dimension text = GetStringBoundingBox(name);
			*size = maxdim(*size, {text.width + padding.width, text.height + padding.height});
		}
	}

	bool HasDepot() const { return this->depot != INVALID_TILE; }

	StringID GetCaption() const
	{
		if (!this->HasDepot()) return TXT_TRAIN_LIST_AVAILABLE + this->type;
		if (this->type != VEH_TRAIN) return TXT_TRAIN_BUILD_CAPTION + this->type;
		return GetRailTypeInfo(GetRailType(this->depot))->texts[RTT_BUILD_CAPTION];
	}

	void BuildCargoFilter()
	{
		const auto add = [this](CargoID cargo, StringID name) {
			this->cargos.push_back(cargo);
			this->cargo_names.push_back(name);
		};
		add(CARGO_ANY, TXT_ENGINE_PURCHASE_FILTER_ALL);
		if (this->type == VEH_TRAIN) add(CARGO_NONE, TXT_ENGINE_PURCHASE_FILTER_NONE);
		for (const CargoSpec &cargo : CargoSpec::array) {
			if (cargo.IsValid() && (cargo.classes & CC_SPECIAL) == CC_NONE) add(cargo.Index(), cargo.name);
		}
		this->cargo_names.push_back(INVALID_STRING_ID);
		if (this->choice.cargo_filter >= this->cargos.size()) this->choice.cargo_filter = 0;
	}

	/** Whether a model can leave the depot on its tracks or roads, or from its airport. */
	bool CanLeaveDepot(const Engine &e) const
	{
		if (!this->HasDepot()) return true;
		switch (this->type) {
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
		if (!this->engines.IsRebuildRequested()) return;
		this->engines.clear();
		for (const Engine *e : Engine::Iterate()) {
			if (!IsEngineBuildable(e->index, this->type, _local_company) || !this->CanLeaveDepot(*e)) continue;
			this->engines.push_back(e->index);
		}
		const CargoID cargo = this->cargos[this->choice.cargo_filter];
		this->engines.SetFilterOn(cargo != CARGO_ANY);
		this->engines.FilterItems(CargoFilter, cargo);
		this->SortEngines();
		this->engines.MarkRebuilt();

		if (std::ranges::find(this->engines, this->selected) != this->engines.end()) return;
		const bool selects_another = this->type != VEH_TRAIN && !this->engines.empty();
		this->selected = selects_another ? this->engines.front() : INVALID_ENGINE;
	}

	/** Wagons stand behind all engines, in whatever order. */
	void SortEngines()
	{
		EngineSorter *const sorter = GetSorter(this->type, this->choice.sorting.criterion);
		const int direction = this->choice.sorting.descending ? -1 : 1;
		std::ranges::sort(this->engines, [=](EngineID a, EngineID b) {
			const bool a_is_wagon = Engine::Get(a)->IsWagon();
			if (a_is_wagon != Engine::Get(b)->IsWagon()) return !a_is_wagon;
			const int order = sorter(a, b);
			return (order != 0 ? order : EngineNumberSorter(a, b)) * direction < 0;
		});
		_names.Forget();
	}

	/** The player has chosen how, and the next window of this type will show it so, too. */
	void ShowAnew()
	{
		_last_engine_list_choice[this->type] = this->choice;
		this->engines.RequestRebuild();
		this->SetDirty();
	}

	void Buy() const
	{
		if (!this->HasDepot() || this->selected == INVALID_ENGINE) return;
		DoCommandP(this->depot, VehicleToBuild{this->selected}.Pack(), _veh_build_proc_table[this->type],
			Engine::Get(this->selected)->IsWagon() ? CcBuildWagon : CcBuildPrimaryVehicle);
	}

	void AskForName()
	{
		if (this->selected == INVALID_ENGINE) return;
		constexpr uint16_t MOST_PIXELS = 160;
		this->renamed = this->selected;
		SetDParam(0, this->renamed);
		ShowQueryString(TXT_COMMON_NAME_OF_ENGINE, TXT_TRAIN_BUILD_RENAME_CAPTION + this->type,
			MAX_LENGTH_ENGINE_NAME_BYTES, MOST_PIXELS, this, CS_ALPHANUMERAL, QUERY_SHOW_DEFAULT);
	}

	VehicleType type;
	TileIndex depot; ///< INVALID_TILE: only to look
	EngineListChoice choice;
	GUIList<EngineID, CargoID> engines;
	EngineID selected = INVALID_ENGINE;
	EngineID renamed = INVALID_ENGINE;
	std::vector<CargoID> cargos; ///< what the filter offers
	std::vector<StringID> cargo_names;
	int details_height;
};

} // namespace

void ShowBuildVehicleWindow(TileIndex tile, VehicleType type)
{
	DeleteWindowById(WCL_BUILD_VEHICLE, BuildVehicleWindow::GetNumber(tile, type));
	OpenWindow<BuildVehicleWindow>(tile, type);
}
