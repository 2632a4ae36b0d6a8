/**
 * Stand-ins for pictures and sounds as a whole: there are none, and everybody is content.
 */
#include "gfx/base_media.h"
#include "gfx/spritecache.h"
#include "program/stand_in.h"
#include "sound/sound_set.h"
#include "viewport/texteff.h"
#include "viewport/tilehighlight.h"

#define MEDIA(kind)                                                                                                    \
	template <>                                                                                                        \
	STAND_IN void BaseMedia<kind>::FindSets()                                                                          \
	{                                                                                                                  \
	}                                                                                                                  \
	template <>                                                                                                        \
	STAND_IN void BaseMedia<kind>::GetSetsList(std::string &)                                                          \
	{                                                                                                                  \
	}                                                                                                                  \
	template <>                                                                                                        \
	STAND_IN bool BaseMedia<kind>::SetSet(const std::string &)                                                         \
	{                                                                                                                  \
		return true;                                                                                                   \
	}                                                                                                                  \
	template <>                                                                                                        \
	STAND_IN kind *BaseMedia<kind>::used_set = nullptr;
MEDIA(GraphicsSet)
MEDIA(SoundsSet)
MEDIA(MusicSet)

STAND_IN void GfxLoadSprites() { GfxInitSpriteMem(); }
STAND_IN void InitializeSound() {}

STAND_IN void InitTextEffects() {}
STAND_IN void MoveAllTextEffects() {}

STAND_IN TileSelectionState _thd = {};
STAND_IN void SetObjectToPlace(SpriteID, PaletteID, HighLightStyle, WindowClass, int) {}
STAND_IN void ResetObjectToPlace() {}
