/**
 * Windows with a list from which one thing is chosen, by clicks or with the arrow keys.
 *
 * The window keeps the thing, not its row: it stays chosen while the list is sorted or filled anew. `List` is a vector
 * or a `GUIList`; a window with a box to type into names `QueryStringBaseWindow` as its base.
 *
 *     struct ScriptListWindow : ChoiceWindow<std::vector<ScriptID>> { ...
 *
 * Invariant: what is chosen is in the list, once `UpdateList` was called after the list has changed.
 */
#pragma once

#include <algorithm>
#include <optional>
#include <utility>

#include "base/math_func.h"
#include "window/window.h"

template <typename List, typename Base = Window>
struct ChoiceWindow : Base {
	using Thing = typename List::value_type;

	using Base::Base;

	/** The list has the keys that lead through it, the base gets all others. */
	EventState OnKeyPress(char32_t key, uint16_t keycode) override
	{
		const int last = static_cast<int>(this->list.size()) - 1;
		const int row = this->GetChosenRow();
		const int page = this->vscroll.capacity;
		switch (keycode) {
			case WKC_UP: this->ChooseRow(row - 1); break;
			case WKC_DOWN: this->ChooseRow(row + 1); break;
			case WKC_PAGEUP: this->ChooseRow(row - page); break;
			case WKC_PAGEDOWN: this->ChooseRow(row + page); break;
			case WKC_HOME: this->ChooseRow(0); break;
			case WKC_END: this->ChooseRow(last); break;
			default: return Base::OnKeyPress(key, keycode);
		}
		return ES_HANDLED;
	}

	void OnRowClick(int, int row, int click_count, int) override
	{
		this->Choose(this->list[row]);
		if (click_count > 1) this->OnDoubleClick();
	}

protected:
	/** Another thing is chosen now, or none. */
	virtual void OnChoice() {}
	/** What is chosen was clicked twice: most windows do what their first button does. */
	virtual void OnDoubleClick() {}

	void Choose(const std::optional<Thing> &thing)
	{
		this->SetDirty();
		if (thing == this->chosen) return;
		this->chosen = thing;
		this->OnChoice();
	}

	/** -1 when nothing is chosen. */
	int GetChosenRow() const
	{
		const auto place = this->chosen ? std::ranges::find(this->list, *this->chosen) : this->list.end();
		return place != this->list.end() ? static_cast<int>(place - this->list.begin()) : -1;
	}

	/** The list has changed: it is counted, and what is gone is no longer chosen. */
	void UpdateList()
	{
		this->vscroll.SetCount(static_cast<int>(this->list.size()));
		if (this->GetChosenRow() < 0) this->Choose(std::nullopt);
	}

	void ScrollToChoice()
	{
		if (this->chosen) this->vscroll.ScrollTowards(this->GetChosenRow());
	}

	List list;
	std::optional<Thing> chosen;

private:
	/** The nearest row that there is. */
	void ChooseRow(int row)
	{
		if (this->list.empty()) return;
		this->Choose(this->list[Clamp(row, 0, static_cast<int>(this->list.size()) - 1)]);
		this->ScrollToChoice();
	}
};
