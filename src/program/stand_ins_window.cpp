/**
 * Stand-ins for windows: none are open.
 */
#include "program/stand_in.h"
#include "window/query.h"
#include "window/window_func.h"

STAND_IN void SetWindowDirty(WindowClass, int) {}
STAND_IN void SetWindowWidgetDirty(WindowClass, int, uint8_t) {}
STAND_IN void SetWindowClassesDirty(WindowClass) {}
STAND_IN void InvalidateWindowData(WindowClass, int, int) {}
STAND_IN void InvalidateWindowClassesData(WindowClass, int) {}
STAND_IN void DeleteWindowById(WindowClass, int, bool) {}
STAND_IN void DeleteWindowByClass(WindowClass) {}
STAND_IN void DeleteCompanyWindows(CompanyID) {}
STAND_IN void DeleteConstructionWindows() {}
STAND_IN void ChangeWindowOwner(Owner, Owner) {}
STAND_IN void ShowQuery(StringID, StringID, Window *, QueryCallbackProc *) {}
