/**
 * The room of a row, which is filled from its beginning or from its end.
 *
 * A row begins at the left, or at the right in languages that are read from there. Whoever draws takes room off either
 * end and draws into it, and never asks which side that is:
 *
 *     const Rect badge = r.TakeStart(16);
 *     DrawCompanyIcon(company, badge.left, badge.top);
 *     DrawString(r, TXT_COMPANY_NAME); // beside it
 */
#pragma once

#include "base/geometry_type.h"

struct RowRect : Rect {
	constexpr explicit RowRect(const Rect &r) : Rect(r) {}
	/** The room for texts inside a panel or button. */
	static constexpr RowRect Inside(const Rect &r)
	{
		return RowRect({r.left + 2, r.top + 1, r.right - 2, r.bottom - 1});
	}

	/** Takes room off the beginning, and leaves a gap behind it; the row keeps the rest. */
	Rect TakeStart(int width, int gap = 0);
	Rect TakeEnd(int width, int gap = 0);

	/** Something was drawn up to `x`: the row begins behind it, or ends before it. */
	void BeginAfter(int x, int gap);
	void EndBefore(int x, int gap);

	/** How far a point of the window is from the beginning, and where such a point is. */
	int FromStart(int x) const;
	int At(int from_start) const;
};
