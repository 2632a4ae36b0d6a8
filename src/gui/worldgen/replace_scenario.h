/**
 * Another scenario takes the place of the one that is open in the editor: the player is asked first when he would lose
 * something.
 */
#pragma once

#include "base/strings_type.h"
#include "window/query.h"

/** The open scenario was made, loaded or saved just now: as it is, nothing of it can be lost. */
void MarkScenarioKept();
/** Trees were planted, which come and go by themselves, too. Whatever else the player does is noticed. */
void MarkScenarioChanged();
/** Whether the editor's scenario has changed since it was kept. */
bool IsScenarioUnsaved();

/** Tells a window at once that it may go on, or when the player has agreed. */
void AskToReplaceScenario(StringID caption, Window *asker, QueryCallbackProc *callback);
