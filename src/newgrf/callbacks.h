/**
 * What the game asks add-ons.
 *
 * Each kind of thing has a function that asks about it, and only takes the callbacks of its kind. There is an answer,
 * or nothing: the thing has no add-on, or that has no opinion. Then the game goes by its own rules.
 *
 *     const unsigned reduction = GetVehicleCallback(CBID_VEHICLE_LENGTH, 0, 0, v->engine, v).value_or(usual);
 *
 * Many answers name a text; GetTextOfAnswer in `newgrf/texts.h` finds it.
 */
#pragma once

#include "newgrf/addon_type.h"

struct VehicleCallback : Callback {};
struct StationCallback : Callback {};
struct HouseCallback : Callback {};
struct IndustryCallback : Callback {};
struct IndustryTileCallback : Callback {};
struct CargoCallback : Callback {};

/** Something happened, and pictures may change. */
constexpr Callback CBID_RANDOM_TRIGGER = {0x01};
/** What scripts should buy; it belongs to no thing. */
constexpr Callback CBID_GENERIC_AI_PURCHASE_SELECTION = {0x18};

/* Behind the number: the bit of the thing's mask, and how many bits of the answer count where it isn't all of them. */

constexpr VehicleCallback CBID_VEHICLE_VISUAL_EFFECT = {0x10, 0x01, 8};
constexpr VehicleCallback CBID_VEHICLE_LENGTH = {0x11, 0x02};
constexpr VehicleCallback CBID_ROADVEH_LENGTH = {0x11}; ///< the same question, but every part hears it
constexpr VehicleCallback CBID_VEHICLE_LOAD_AMOUNT = {0x12, 0x04, 8};
constexpr VehicleCallback CBID_VEHICLE_REFIT_CAPACITY = {0x15, 0x08};
constexpr VehicleCallback CBID_VEHICLE_ARTIC_ENGINE = {0x16, 0x10, 8};
constexpr VehicleCallback CBID_VEHICLE_CARGO_SUFFIX = {0x19, 0x20};
constexpr VehicleCallback CBID_TRAIN_ALLOW_WAGON_ATTACH = {0x1D};
constexpr VehicleCallback CBID_VEHICLE_ADDITIONAL_TEXT = {0x23};
constexpr VehicleCallback CBID_VEHICLE_COLOUR_MAPPING = {0x2D, 0x40};
constexpr VehicleCallback CBID_VEHICLE_START_STOP_CHECK = {0x31};
constexpr VehicleCallback CBID_VEHICLE_32DAY = {0x32};
constexpr VehicleCallback CBID_VEHICLE_SOUND_EFFECT = {0x33, 0x80};
constexpr VehicleCallback CBID_VEHICLE_MODIFY_PROPERTY = {0x36};

constexpr StationCallback CBID_STATION_AVAILABILITY = {0x13, 0x01, 8};
constexpr StationCallback CBID_STATION_SPRITE_LAYOUT = {0x14, 0x02};
constexpr StationCallback CBID_STATION_TILE_LAYOUT = {0x24};
constexpr StationCallback CBID_STATION_ANIMATION_START_STOP = {0x140};
constexpr StationCallback CBID_STATION_ANIMATION_NEXT_FRAME = {0x141, 0x04};
constexpr StationCallback CBID_STATION_ANIMATION_SPEED = {0x142, 0x08, 8};

constexpr HouseCallback CBID_HOUSE_ALLOW_CONSTRUCTION = {0x17, 0x0001, 8};
constexpr HouseCallback CBID_HOUSE_ANIMATION_NEXT_FRAME = {0x1A, 0x0002};
constexpr HouseCallback CBID_HOUSE_ANIMATION_START_STOP = {0x1B, 0x0004};
constexpr HouseCallback CBID_HOUSE_CONSTRUCTION_STATE_CHANGE = {0x1C, 0x0008};
constexpr HouseCallback CBID_HOUSE_COLOUR = {0x1E, 0x0010};
constexpr HouseCallback CBID_HOUSE_CARGO_ACCEPTANCE = {0x1F, 0x0020};
constexpr HouseCallback CBID_HOUSE_ANIMATION_SPEED = {0x20, 0x0040, 8};
constexpr HouseCallback CBID_HOUSE_DESTRUCTION = {0x21, 0x0080, 8};
constexpr HouseCallback CBID_HOUSE_ACCEPT_CARGO = {0x2A, 0x0100};
constexpr HouseCallback CBID_HOUSE_PRODUCE_CARGO = {0x2E, 0x0200};
constexpr HouseCallback CBID_HOUSE_DENY_DESTRUCTION = {0x143, 0x0400};
constexpr HouseCallback CBID_HOUSE_CUSTOM_NAME = {0x14D};
constexpr HouseCallback CBID_HOUSE_DRAW_FOUNDATIONS = {0x14E, 0x0800};
constexpr HouseCallback CBID_HOUSE_AUTOSLOPE = {0x14F, 0x1000};

constexpr IndustryCallback CBID_INDUSTRY_AVAILABLE = {0x22, 0x0001};
constexpr IndustryCallback CBID_INDUSTRY_LOCATION = {0x28, 0x0008};
constexpr IndustryCallback CBID_INDUSTRY_PRODUCTION_CHANGE = {0x29, 0x0010};
constexpr IndustryCallback CBID_INDUSTRY_MONTHLYPROD_CHANGE = {0x35, 0x0020};
constexpr IndustryCallback CBID_INDUSTRY_CARGO_SUFFIX = {0x37, 0x0040};
constexpr IndustryCallback CBID_INDUSTRY_FUND_MORE_TEXT = {0x38, 0x0080};
constexpr IndustryCallback CBID_INDUSTRY_WINDOW_MORE_TEXT = {0x3A, 0x0100};
constexpr IndustryCallback CBID_INDUSTRY_SPECIAL_EFFECT = {0x3B, 0x0200}; ///< fields and felled trees
constexpr IndustryCallback CBID_INDUSTRY_REFUSE_CARGO = {0x3D, 0x0400};
constexpr IndustryCallback CBID_INDUSTRY_DECIDE_COLOUR = {0x14A, 0x0800};
constexpr IndustryCallback CBID_INDUSTRY_INPUT_CARGO_TYPES = {0x14B, 0x1000, 8};
constexpr IndustryCallback CBID_INDUSTRY_OUTPUT_CARGO_TYPES = {0x14C, 0x2000, 8};
/* IndustryProductionCallback asks these two, and gets no number for an answer. */
constexpr IndustryCallback CBID_INDUSTRY_PRODUCTION_CARGO_ARRIVAL = {0x00, 0x0002};
constexpr IndustryCallback CBID_INDUSTRY_PRODUCTION_256_TICKS = {0x00, 0x0004};

constexpr IndustryTileCallback CBID_INDTILE_ANIMATION_START_STOP = {0x25};
constexpr IndustryTileCallback CBID_INDTILE_ANIMATION_NEXT_FRAME = {0x26, 0x01};
constexpr IndustryTileCallback CBID_INDTILE_ANIMATION_SPEED = {0x27, 0x02, 8};
constexpr IndustryTileCallback CBID_INDTILE_CARGO_ACCEPTANCE = {0x2B, 0x04};
constexpr IndustryTileCallback CBID_INDTILE_ACCEPT_CARGO = {0x2C, 0x08};
constexpr IndustryTileCallback CBID_INDTILE_SHAPE_CHECK = {0x2F, 0x10};
constexpr IndustryTileCallback CBID_INDTILE_DRAW_FOUNDATIONS = {0x30, 0x20};
constexpr IndustryTileCallback CBID_INDTILE_AUTOSLOPE = {0x3C, 0x40};

constexpr CargoCallback CBID_CARGO_PROFIT_CALC = {0x39, 0x01};
constexpr CargoCallback CBID_CARGO_STATION_RATING_CALC = {0x145, 0x02};
