/**
 * The tools that change land, and the areas that all construction toolbars drag.
 */
#pragma once

#include <cstdint>

#include "grid/tile_type.h"
#include "viewport/tilehighlight_type.h"

struct Window;

/** Opens the landscaping toolbar; with `link` beside a construction toolbar. Null when nothing was opened. */
Window *ShowTerraformToolbar(Window *link = nullptr);
/** A key for one of its tools, wherever it was pressed. */
void ShowTerraformToolbarWithTool(char32_t key, uint16_t keycode);

void ShowEditorTerraformToolbar();
void ShowEditorTerraformToolbarWithTool(char32_t key, uint16_t keycode);

/** Carries out what an area was dragged for; false when that is none of the common purposes. */
bool GUIPlaceProcDragXY(ViewportDragDropSelectionProcess process, TileIndex start_tile, TileIndex end_tile);

/* What tools do where the player clicks: they begin to drag an area. */
void PlaceProc_DemolishArea(TileIndex tile);
void PlaceProc_LowerLand(TileIndex tile);
void PlaceProc_RaiseLand(TileIndex tile);
void PlaceProc_LevelLand(TileIndex tile);
