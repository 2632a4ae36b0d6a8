/**
 * What everybody may ask of the windows: to show what has changed, and to go when their subject is gone.
 *
 * A window is found by its kind and a number, often that of a company, station or vehicle. When none is open, nothing
 * happens.
 */
#pragma once

#include "grid/owner_type.h"
#include "window/window_type.h"

/** Draws a window again. */
void SetWindowDirty(WindowClass cls, int number);
void SetWindowWidgetDirty(WindowClass cls, int number, uint8_t widget);
void SetWindowClassesDirty(WindowClass cls);

/** Tells a window that its data has changed, and draws it again; `data` is 0 or a message that a `_type.h` tells. */
void InvalidateWindowData(WindowClass cls, int number, int data = 0);
void InvalidateWindowClassesData(WindowClass cls, int data = 0);

/** Closes a window; one that the player pinned only with `force`. */
void DeleteWindowById(WindowClass cls, int number, bool force = true);
void DeleteWindowByClass(WindowClass cls);
/** Closes all windows that belong to a company, and the offer to buy it. */
void DeleteCompanyWindows(CompanyID company);
void DeleteConstructionWindows();
/** Gives the windows of a company to another one, but for its own lists and finances. */
void ChangeWindowOwner(Owner old_owner, Owner new_owner);

/** Closes all but the map, the bars, and what the player pinned. */
void DeleteNonVitalWindows();
/** The pinned ones, too. */
void DeleteAllNonVitalWindows();
/** Closes toolbar and status bar. */
void HideVitalWindows();

/** The language, the letters or the money have changed: everything is measured anew. */
void ReInitAllWindows();
/** The screen has another size. */
void RelocateAllWindows(int neww, int newh);
