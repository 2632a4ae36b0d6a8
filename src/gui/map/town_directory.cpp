/** The list of all towns. */
#include "catalogue/texts/common.h"
#include "catalogue/texts/town.h"
#include "gui/map/directory_window.h"
#include "gui/map/town_gui.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "town/town_func.h"
#include "window/draw.h"

using namespace widgets;

namespace {

// Opens a window that lists the towns, sorted by name or by population, with the population of the
// whole world below them. The directory works on TownRow copies, which the two sorters compare;
// the text of a row is made from the town itself. TownDirectoryWindow passes the sort criteria to
// its base class and adds the texts and the room that they need.
enum TownDirectoryWidgets {
	W_SORT_BY_NAME,
	W_SORT_BY_POPULATION,
	W_LIST,
	W_SCROLLBAR,
	W_WORLD_PANEL,
	W_WORLD_POPULATION,
};

constexpr Widgets _nested_town_directory_widgets{
	COLOUR_BROWN,
	Row{CloseBox{}, Caption{TXT_TOWN_DIRECTORY_CAPTION}, ShadeBox{}, StickyBox{}},
	Row{
		Column{
			Row{
				SortButton{W_SORT_BY_NAME, TXT_COMMON_SORT_NAME, MinSize{99, 12}, Fill{1, 0}},
				SortButton{W_SORT_BY_POPULATION, TXT_TOWN_DIRECTORY_SORT_POPULATION, MinSize{97, 12}, Fill{1, 0}},
			},
			Panel{W_LIST, Tip{TXT_TOWN_DIRECTORY_TIP_ROWS}, Rows{.if_empty = TXT_TOWN_LIST_EMPTY}, MinSize{196, 164},
				Resize{0, 1}},
			Panel{
				W_WORLD_PANEL,
				PlainText{W_WORLD_POPULATION, TXT_TOWN_LIST_WORLD_POPULATION, MinSize{196, 12}, Fill{1, 0},
					Padding{2, 0, 0, 2}},
			},
		},
		Column{VScrollbar{W_SCROLLBAR}, ResizeBox{}},
	},
};

constexpr WindowDesc _town_directory_desc{
	.default_width = 208,
	.default_height = 202,
	.cls = WCL_TOWN_DIRECTORY,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_town_directory_widgets,
};

std::string GetNameOfTown(const Town *t) { return GetString(TXT_COMMON_NAME_OF_TOWN, {t->index}); }

// A copy of what sorting needs, so that a comparison neither looks up the town nor builds its name
// again. It shows the town as it was when the row was made.
struct TownRow {
	TownID index;
	uint32_t population;
	std::string name;

	explicit TownRow(const Town *t) : index(t->index), population(t->population), name(GetNameOfTown(t)) {}
	static TileIndex GetPlace(const Town *t) { return t->centre_tile; }
};

int TownNameSorter(const TownRow &a, const TownRow &b) { return a.name.compare(b.name); }

// The unsigned difference wraps and the cast gives it its sign back: 500 - 800 becomes -300. This
// holds while two populations differ by less than 2^31.
int TownPopulationSorter(const TownRow &a, const TownRow &b) { return static_cast<int>(a.population - b.population); }

constexpr SortCriterion<TownRow> _criteria[] = {
	{TXT_COMMON_SORT_NAME, TownNameSorter},
	{TXT_TOWN_DIRECTORY_SORT_POPULATION, TownPopulationSorter},
};

struct TownDirectoryWindow : DirectoryWindow<Town, TownRow> {
	TownDirectoryWindow(const WindowDesc &desc, int number) : DirectoryWindow(_criteria)
	{
		this->InitNested(desc, number);
	}

	void SetStringParameters(int widget) const override
	{
		if (widget == W_WORLD_POPULATION) SetDParam(0, GetWorldPopulation());
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *) override
	{
		// Room is made for figures of this size instead of the present ones, so the columns stay
		// wide enough while towns grow.
		constexpr uint32_t LARGE_TOWN = 10'000'000;
		constexpr uint32_t LARGE_WORLD = 1'000'000'000;
		if (widget == W_LIST) {
			for (const TownRow &town : this->rows) {
				SetDParam(0, town.index);
				SetDParam(1, LARGE_TOWN);
				MakeRoomFor(size, {4, 2}, TXT_TOWN_LIST_ROW);
			}
		} else if (widget == W_WORLD_POPULATION) {
			SetDParam(0, LARGE_WORLD);
			MakeRoomFor(size, padding, TXT_TOWN_LIST_WORLD_POPULATION);
		}
	}

protected:
	// Leaves the town's number and population as parameters 0 and 1, so the text has to be made
	// before other parameters are set.
	StringID GetRowText(const Town *t) const override
	{
		SetDParam(0, t->index);
		SetDParam(1, t->population);
		return TXT_TOWN_LIST_ROW;
	}
};

} // namespace

void ShowTownDirectory() { AllocateWindowDescFront<TownDirectoryWindow>(_town_directory_desc, 0); }
