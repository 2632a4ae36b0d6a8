/**
 * Stand-ins for what add-ons can't change yet: canals, rails, what cargos pay and look like, and advice for scripts.
 */
#include "newgrf/grf_file.h"
#include "newgrf/infrastructure.h"
#include "program/stand_in.h"

STAND_IN std::optional<uint16_t> GetAiPurchaseCallbackResult(
	GrfSpecFeature, CargoID, uint8_t, uint8_t, uint8_t, uint8_t, uint32_t, uint8_t, uint8_t, const GRFFile **)
{
	return {};
}

STAND_IN SpriteID GetCustomRailSprite(const RailtypeInfo *, TileIndex, RailTypeSpriteGroup, TileContext) { return 0; }
STAND_IN SpriteID GetCanalSprite(CanalFeature, TileIndex) { return 0; }
STAND_IN SpriteID GetCustomCargoSprite(const CargoSpec *) { return 0; }
STAND_IN std::optional<uint16_t> GetCargoCallback(CargoCallback, uint32_t, uint32_t, const CargoSpec *) { return {}; }
