/**
 * The predecessor's saved games. Unpacked, each is the memory of its program, where every table has a fixed place.
 *
 * Records are told like those of savegames (`saveload/fields.h`), and the two programs take the place of versions:
 *
 *     FIELD(sprite_set, U8),           // in both
 *     FIELD(max_speed, U8, KZQ, KZQ),  // a byte in KZQ,
 *     FIELD(max_speed, U16, KZO),      // two in KZO
 *
 * Numbers have their lowest byte first. What no record of today has a field for waits in `_old_record` for whoever
 * makes the object. Invariant: the compiler has compared the length of each record with the places of the parts.
 */
#pragma once

#include <array>

#include "saveload/fields.h"
#include "vehicle/vehicle_type.h"

enum OldProgram : uint16_t {
	KZQ, ///< the first one
	KZO,
};

/** The bytes of a record. */
constexpr int ImageSize(SaveLoadTable table, OldProgram program)
{
	int size = 0;
	for (const SaveLoad &row : table) {
		if (row.IsInVersion(program)) size += row.count * (row.file == FileType::GAP ? 1 : FileTypeSize(row.file));
	}
	return size;
}

/** What is left of the record that was read last. */
struct OldRecord {
	uint32_t town = 0; ///< where its record was in the memory
	uint16_t name = 0; ///< the number of a text, as are all names
	uint16_t president_name = 0;
	uint16_t order = 0;       ///< packed
	uint32_t first_order = 0; ///< where it was in the memory
	uint16_t next = 0;        ///< number of the next part of a vehicle
	uint16_t waiting = 0;     ///< cargo in bits 0-11; bit 15: more is accepted
	uint16_t tile = 0;
	std::array<int32_t, 36> kzq_expenses = {}; ///< of three years, without those for property
};
extern OldRecord _old_record;

/* The records. Longer ones consist of several, in this order. */
extern const SaveLoadTable _old_town_desc;
extern const SaveLoadTable _old_order_desc;
extern const SaveLoadTable _old_animated_tile_desc;
extern const SaveLoadTable _old_depot_desc;
extern const SaveLoadTable _old_station_desc;
extern const SaveLoadTable _old_goods_desc; ///< for each of 12 cargos, in KZQ 11
extern const SaveLoadTable _old_station_end_desc;
extern const SaveLoadTable _old_industry_desc;
extern const SaveLoadTable _old_company_desc;
extern const SaveLoadTable _old_quarter_desc; ///< for this quarter and 24 past ones
extern const SaveLoadTable _old_company_end_desc;
extern const SaveLoadTable _old_vehicle_desc; ///< behind the byte that tells its type
/** Ten bytes that each type has for itself; VEH_END gives those of an empty place. */
SaveLoadTable GetOldVehicleDescription(VehicleType type);
extern const SaveLoadTable _old_sign_desc;
extern const SaveLoadTable _old_engine_desc;
extern const SaveLoadTable _old_engine_name_desc;
extern const SaveLoadTable _old_subsidy_desc;

/** What a part of the image holds. */
enum OldPartKind : uint8_t {
	OP_GAP,     ///< bytes without a meaning
	OP_GLOBALS, ///< variables, by the part's table
	OP_TOWNS,
	OP_ORDERS,
	OP_ANIMATED_TILES,
	OP_DEPOTS,
	OP_MAP,
	OP_STATIONS,
	OP_INDUSTRIES,
	OP_COMPANIES,
	OP_VEHICLES,
	OP_NAMES, ///< as they belong into `_old_name_array`
	OP_SIGNS,
	OP_ENGINES,
	OP_SUBSIDIES,
	OP_ENGINE_NAMES,
	OP_MAP_END,
};

/** Records of one kind, one after the other; the arrays tell of KZQ and KZO. */
struct OldImagePart {
	OldPartKind kind;
	std::array<int, 2> begin; ///< in KZO, behind the vehicles: as long as there is room for 850 of them
	std::array<int, 2> count;
	std::array<int, 2> size; ///< of one
	SaveLoadTable globals = {};
};

/** The whole image, but for what a patch pack has added behind it. */
extern const std::span<const OldImagePart> _old_image_parts;

/** The first part of a kind. */
const OldImagePart &GetOldImagePart(OldPartKind kind);
/** The bytes of the whole image, as long as there is room for the usual number of vehicles. */
size_t GetOldImageSize(OldProgram program);

/** Where KZO's third bytes of the tiles begin within the map, each together with the fourth one. */
inline constexpr size_t OLD_MAP3_BEGIN = 0x20000;

/** The patch pack's list of add-ons, the part behind the image that tells those of the game. */
void LoadKZOPatchNewGRFs(std::span<const uint8_t> list);
