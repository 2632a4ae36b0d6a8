/**
 * The window with the map, and what belongs to the game as a whole.
 */
#pragma once

#include "gfx/sprite_type.h"
#include "grid/owner_type.h"
#include "network/content_type.h"
#include "viewport/tilehighlight.h"

struct Window;

/** Opens the toolbar and, outside the scenario editor, the status bar. */
void ShowVitalWindows();

/** One step of a window's view, keeping the middle where it is. */
enum ZoomStep : uint8_t {
	ZOOM_IN,
	ZOOM_OUT,
	ZOOM_KEEP, ///< only refreshes what shows the zoom
};
/** False when it can't go any nearer or farther. */
bool DoZoomInOutWindow(ZoomStep how, Window *w);
/** The same, keeping what lies under the pointer where it is. */
void ZoomInOrOutToCursorWindow(bool in, Window *w);

/**
 * A button of a construction window was clicked: its tool is taken, or put away when it was in hand. True when it was
 * taken; the window then hands clicked tiles on to `_place_proc`.
 */
bool HandlePlacePushButton(Window *w, int widget, SpriteID cursor, HighLightStyle mode, PlaceProc *proc);

/** Asks how much money another player's company shall get. */
void ShowNetworkGiveMoneyWindow(Owner company);

/** The menu over the title screen. */
void ShowSelectGameWindow();
/** What can be downloaded of a type; says so when there is no network. */
void ShowOnlineContent(ContentType type);
/** Asks whether the player really wants to leave the program. */
void AskExitGame();
/** Asks whether he wants to leave his game or scenario for the title screen. */
void AskExitToGameMenu();
/** The status bar shows whether an automatic save is due. */
void RedrawAutosave();
