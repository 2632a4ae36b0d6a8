/**
 * The labels of the rail types in savegames: with other add-ons the types may have other numbers.
 */
#include "rail/rail.h"
#include "saveload/chunk.h"

using enum FileType;

static constexpr auto _label_object_desc = FieldsOf<RailtypeInfo>(FIELD(label, U32));

static void Save_RAIL() { SaveRows(_railtypes, _label_object_desc); }

static constexpr ChunkHandler HANDLERS[] = {{"RAIL", CH_ARRAY, Save_RAIL}};
const ChunkTable _labelmaps_chunk_handlers = HANDLERS;
