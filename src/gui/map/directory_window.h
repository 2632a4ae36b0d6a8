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
	void OnPaint() override
	{
		this->UpdateRows();
		this->DrawWidgets();
	}

	void DrawRow(RowRect r, int, int row) const override
	{
		const Object *object = Object::GetIfValid(this->rows[row].index);
		if (object != nullptr) DrawString(r, this->GetRowText(object), TC_BLACK);
	}

	void OnRowClick(int, int row, int, int) override
	{
		const Object *object = Object::GetIfValid(this->rows[row].index);
		if (object != nullptr) GoToTile(Row::GetPlace(object));
	}

	void OnSortingChanged() override { this->RequestSort(); }

	void OnInvalidateData(int message) override
	{
		if (message == LIST_REBUILD) this->rows.RequestRebuild();
		this->RequestSort();
	}

	void OnHundredthTick() override { this->RequestSort(); }

protected:
	explicit DirectoryWindow(std::span<const SortCriterion<Row>> criteria)
	{
		this->sorted_list = &this->rows;
		this->rows.SetSorterTable(criteria, last_sorting);
		this->rows.RequestRebuild();
		this->UpdateRows();
	}

	/** The text of a row, with its parameters set. */
	virtual StringID GetRowText(const Object *object) const = 0;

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

	bool must_sort = false;
};
