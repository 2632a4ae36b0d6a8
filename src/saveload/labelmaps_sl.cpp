/**
 * The labels of the rail types: with other add-ons the types may have other numbers, also in a game that goes on.
 */
#include <algorithm>
#include <array>
#include <utility>

#include "grid/map.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "saveload/after_load.h"
#include "saveload/chunk.h"

using enum FileType;

static constexpr auto _label_object_desc = FieldsOf<RailtypeInfo>(FIELD(label, U32));

/** The labels of a loaded game, until its tiles have been converted. */
static std::vector<uint32_t> _railtype_list;

static void RAIL(Archive &archive)
{
	if (!archive.IsLoading()) return SlRows(archive, _railtypes, _label_object_desc);
	_railtype_list.clear();
	while (archive.IterateArray()) {
		RailtypeInfo type;
		SlObject(archive, &type, _label_object_desc);
		archive.TakeMemory(sizeof(type.label));
		_railtype_list.push_back(type.label);
	}
}

void AfterLoadLabelMaps() { KeepRailTypes(std::exchange(_railtype_list, {})); }

std::vector<uint32_t> GetRailTypeLabels()
{
	std::vector<uint32_t> labels;
	for (const RailtypeInfo &type : _railtypes) labels.push_back(type.label);
	return labels;
}

void KeepRailTypes(const std::vector<uint32_t> &labels)
{
	if (labels.empty()) return;
	std::array<RailType, RAILTYPE_END> types = {};
	for (size_t i = 0; i < std::min(labels.size(), types.size()); i++) {
		const RailType type = labels[i] == 0 ? INVALID_RAILTYPE : GetRailTypeByLabel(labels[i]);
		types[i] = type == INVALID_RAILTYPE ? RAILTYPE_RAIL : type;
	}
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		const RailType type = GetTileRailType(tile);
		if (type != INVALID_RAILTYPE) SetRailType(tile, types[type]);
	}
}

static constexpr ChunkHandler HANDLERS[] = {{"RAIL", CH_ARRAY, RAIL}};
const ChunkTable _labelmaps_chunk_handlers = HANDLERS;
