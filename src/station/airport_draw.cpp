/** The looks of airport tiles. */
#include "station/airport_draw.h"

#include "catalogue/sprites.h"
#include "viewport/sprite_layout.h"

const DrawTileSprites *GetAirportTileLayout(uint8_t, uint8_t)
{
	static constexpr DrawTileSeqItem nothing[] = {{DrawTileSeqItem::END}};
	static constexpr DrawTileSprites apron = {{SPR_APRON, 0}, nothing};
	return &apron;
}
