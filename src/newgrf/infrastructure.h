/**
 * Add-ons' say about rails, canals and cargos, and about what scripts buy.
 */
#pragma once

#include <array>
#include <optional>

#include "cargo/cargo_type.h"
#include "gfx/sprite_type.h"
#include "grid/tile_type.h"
#include "newgrf/callbacks.h"
#include "newgrf/grf_file.h"
#include "rail/rail.h"

struct CargoSpec;

/** Which ground of a tile counts. */
enum TileContext : uint8_t {
	TCX_NORMAL,
	TCX_UPPER_HALFTILE,
	TCX_ON_BRIDGE,
};

/** The first picture; 0 for none. */
SpriteID GetCustomRailSprite(
	const RailtypeInfo *rti, TileIndex tile, RailTypeSpriteGroup rtsg, TileContext context = TCX_NORMAL);

enum CanalFeature : uint8_t {
	CF_WATERSLOPE,
	CF_LOCKS,
	CF_DIKES,
	CF_ICON,
	CF_DOCKS,
	CF_RIVER_SLOPE,
	CF_RIVER_EDGE,
	CF_END,
};

struct WaterFeature {
	FromAddon<> addon;
	uint8_t flag_bits = 0;
};

extern std::array<WaterFeature, CF_END> _water_feature;

/** The first picture; 0 for none. */
SpriteID GetCanalSprite(CanalFeature feature, TileIndex tile);

/** The icon; 0 for none. */
SpriteID GetCustomCargoSprite(const CargoSpec *cs);
std::optional<uint16_t> GetCargoCallback(CargoCallback callback, uint32_t param1, uint32_t param2, const CargoSpec *cs);

/* Groups that belong to no thing in particular. The latest file is asked first. */
void AddGenericCallback(uint8_t feature, const GRFFile *file, const SpriteGroup *group);
void ResetGenericCallbacks();

/** What a script is about to buy, as add-ons hear of it. */
struct AiPurchase {
	CargoID cargo_type = INVALID_CARGO;
	uint8_t default_selection = 0;
	uint8_t src_industry = 0;
	uint8_t dst_industry = 0;
	uint8_t distance = 0;
	uint32_t event = 0;
	uint8_t count = 0;
	uint8_t station_size = 0;
};

/** The thing that an add-on advises to buy, by the number in its file; `file` receives whoever had a say. */
std::optional<uint8_t> GetAiPurchaseCallbackResult(
	GrfSpecFeature feature, const AiPurchase &purchase, const GRFFile **file);
