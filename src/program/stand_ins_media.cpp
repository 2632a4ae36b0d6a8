/**
 * Stand-ins for sounds and what moves over the view: there is nothing.
 */
#include "program/stand_in.h"
#include "sound/sound_set.h"
#include "viewport/texteff.h"
#include "viewport/tilehighlight.h"

STAND_IN void InitializeSound() {}

STAND_IN void InitTextEffects() {}
STAND_IN void MoveAllTextEffects() {}

STAND_IN TileSelectionState _thd = {};
STAND_IN void SetObjectToPlace(SpriteID, PaletteID, HighLightStyle, WindowClass, int) {}
STAND_IN void ResetObjectToPlace() {}
