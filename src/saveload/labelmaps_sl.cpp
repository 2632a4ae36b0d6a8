/**
 * The labels of the rail types in savegames: with other add-ons the types may have other numbers.
 */
#include "rail/rail.h"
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

static constexpr ChunkHandler HANDLERS[] = {{"RAIL", CH_ARRAY, RAIL}};
const ChunkTable _labelmaps_chunk_handlers = HANDLERS;
