/** Properties of rail types. They get their numbers early, so that other files can refer to them. */
#include "newgrf/properties.h"
#include "rail/rail.h"

namespace {

// Ties the file's number to the type with this label, and creates the type if there is none yet.
// Files that use the same label thus share one type, and change the same entry. The other rows
// find their type only through railtype_map.
void FindRailType(uint16_t id, ByteReader &value)
{
	const uint32_t label = value.ReadLabel();
	if (label == 0) throw CIR_ID_OUT_OF_RANGE; // it marks free rows
	RailType type = GetRailTypeByLabel(label);
	if (type == INVALID_RAILTYPE) type = AllocateRailType(label);
	_cur_grffile->railtype_map[id] = type;
}

/** Adds those that exist. */
void AddRailTypes(RailTypes &types, ByteReader &labels)
{
	// Labels without a type are read but passed over. Bits that are set already stay, so a list
	// can add types but not take one away.
	for (unsigned left = labels.ReadByte(); left > 0; left--) {
		const RailType type = GetRailTypeByLabel(labels.ReadLabel());
		if (type != INVALID_RAILTYPE) SetBit(types, type);
	}
}

/** Plain stations and depots, or those of monorail or maglev. */
void SetGraphicsOffset(RailtypeInfo &type, ByteReader &value)
{
	constexpr unsigned DISTANCE = 82;
	constexpr uint8_t MAGLEV = 2;
	// 0 gives 0, 1 gives 82, and 2 or more gives 164.
	type.graphics_offset = std::min(value.ReadByte(), MAGLEV) * DISTANCE;
}

// Only 0x08 names GRF_STAGE_RESERVE, the stage in which the map gets filled. The other rows depend
// on that map.
constexpr Property<RailtypeInfo> ROWS[] = {
	{0x08, DWORD, FindRailType, GRF_STAGE_RESERVE},
	{0x09, WORD, TEXT_OF(texts[RTT_TOOLBAR_CAPTION])},
	{0x0A, WORD, TEXT_OF(texts[RTT_MENU])},
	{0x0B, WORD, TEXT_OF(texts[RTT_BUILD_CAPTION])},
	{0x0C, WORD, TEXT_OF(texts[RTT_REPLACE])},
	{0x0D, WORD, TEXT_OF(texts[RTT_NEW_ENGINE])},
	{0x0E, LIST_OF<4>, [](RailtypeInfo &type, ByteReader &value) { AddRailTypes(type.compatible_types, value); }},
	{0x0F, LIST_OF<4>, [](RailtypeInfo &type, ByteReader &value) { AddRailTypes(type.powered_types, value); }},
	{0x10, BYTE, FIELD(type_flags)},
	{0x11, BYTE, FIELD(curve_speed_factor)},
	{0x12, BYTE, SetGraphicsOffset},
	{0x13, WORD, FIELD(cost_multiplier)},
	{0x14, WORD, FIELD(speed_limit)},
	{0x15, BYTE, FIELD(acceleration_kind)},
	{0x16, BYTE, COLOUR_OF(map_colour)},
};

} // namespace

ChangeInfoResult RailTypeChangeInfo(const PropertyRun &run)
{
	// The function runs in more than one stage; this one decides on the wording of the message and
	// on whether gaps in the map are accepted.
	const bool is_early = _cur_stage == GRF_STAGE_RESERVE;
	if (run.Exceeds(RAILTYPE_END, is_early ? "RailTypeReserveInfo: Rail type %u is invalid, max %u, ignoring"
										   : "RailTypeChangeInfo: Rail type %u is invalid, max %u, ignoring")) {
		return CIR_ID_OUT_OF_RANGE;
	}
	// This has to follow the check above, since a subspan beyond the end of the map is undefined.
	const auto types = std::span(_cur_grffile->railtype_map).subspan(run.first_id, run.num_ids);
	// Early on, gaps are normal, as 0x08 is about to fill them. Later a single one refuses the
	// whole run before any row is applied, so INVALID_RAILTYPE is not used as an index below.
	if (!is_early && std::ranges::find(types, INVALID_RAILTYPE) != types.end()) {
		// Free rows have the label 0. If none is found, the table is full, and the result says so
		// instead of blaming the id.
		const bool is_full = GetRailTypeByLabel(0) == INVALID_RAILTYPE;
		return is_full ? CIR_NOTHING_LEFT : CIR_ID_OUT_OF_RANGE;
	}
	return run.Apply(ROWS, [](unsigned id) { return &_railtypes[_cur_grffile->railtype_map[id]]; });
}
