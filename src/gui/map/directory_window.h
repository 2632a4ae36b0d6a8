/**
 * Windows that list all objects of a kind on the map, in an order that the player chooses; a click on one goes there.
 *
 * A row is a copy of what it is sorted by, and knows its object by number. Invariant: the rows change only right before
 * they are drawn, so the player gets what he has clicked, or nothing when that is gone.
 */
#pragma once

#include <algorithm>

#include "gfx/gfx_func.h"
#include "gui/map/place_window.h"
#include "window/sortlist.h"
#include "window/window.h"

/** A `Row` is made from an object, keeps its `index`, and tells the place of an object with `GetPlace`. */
template <typename Object, typename Row>
struct DirectoryWindow : Window {
	using Sorter = typename GUIList<Row>::SortFunction;

	void OnPaint() override
	{
		this->UpdateRows();
		this->DrawWidgets();
	}

	void OnClick(Point pt, int widget, int) override
	{
		const int row = widget == this->list_widget ? this->vscroll.GetItemAt(this, widget, pt, 1) : -1;
		if (row < 0) return;
		const Object *object = Object::GetIfValid(this->rows[row].index);
		if (object != nullptr) GoToTile(Row::GetPlace(object));
	}

	void OnResize() override { this->vscroll.SetCapacityFromWidget(this, this->list_widget, 2); }

	void OnInvalidateData(int message) override
	{
		if (message == LIST_REBUILD) this->rows.RequestRebuild();
		this->RequestSort();
	}

	void OnHundredthTick() override { this->RequestSort(); }

protected:
	DirectoryWindow(int list_widget, Sorter *const *sorters) : list_widget(list_widget)
	{
		this->rows.SetSorterTable(sorters);
		this->rows.ApplySorting(last_sorting);
		this->rows.RequestRebuild();
		this->UpdateRows();
	}

	void OnClose() override { last_sorting = this->rows.GetSorting(); }

	/** The text of a row, with its parameters set. */
	virtual StringID GetRowText(const Object *object) const = 0;

	void SortBy(uint8_t criterion)
	{
		this->rows.ChangeSortType(criterion);
		this->RequestSort();
	}
	void TurnRound()
	{
		this->rows.FlipSortOrder();
		this->SetDirty();
	}

	void DrawSortArrow(int button) const
	{
		this->DrawSortButtonState(button, this->rows.IsDescending() ? SORT_BTN_DOWN : SORT_BTN_UP);
	}

	void DrawRows(const Rect &r, StringID text_for_none) const
	{
		int y = r.top + 1;
		if (this->rows.empty()) DrawString(r.left + 2, r.right - 2, y, text_for_none, TC_BLACK);
		for (int row = this->vscroll.position; this->vscroll.IsVisible(row); row++) {
			const Object *object = Object::GetIfValid(this->rows[row].index);
			if (object != nullptr) DrawString(r.left + 2, r.right - 2, y, this->GetRowText(object), TC_BLACK);
			y += this->resize.step_height;
		}
	}

	GUIList<Row> rows;

private:
	void RequestSort()
	{
		this->rows.RequestResort();
		this->must_sort = true;
		this->SetDirty();
	}

	void UpdateRows()
	{
		if (this->rows.IsRebuildRequested()) {
			this->rows.clear();
			for (const Object *object : Object::Iterate()) this->rows.emplace_back(object);
			this->rows.MarkRebuilt();
			this->vscroll.SetCount(static_cast<int>(this->rows.size()));
		} else if (this->must_sort) {
			for (Row &row : this->rows) {
				const Object *object = Object::GetIfValid(row.index);
				if (object != nullptr) row = Row(object);
			}
		}
		this->must_sort = false;
		this->rows.Sort();
	}

	inline static ListSorting last_sorting; ///< for the next window

	int list_widget;
	bool must_sort = false;
};
