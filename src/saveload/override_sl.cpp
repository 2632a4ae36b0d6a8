/**
 * In savegames: which add-ons' houses and industries have which numbers.
 */
#include "newgrf/override.h"

#include "saveload/chunk.h"
#include "saveload/description.h"

using enum FileType;

/* clang-format off */
static constexpr auto _id_mapping_desc = FieldsOf<EntityIDMapping>(
	FIELD(grfid, U32),
	FIELD(local, U8),
	FIELD(substitute, U8));
/* clang-format on */

void SlMapping(Archive &archive, OverrideManagerBase &manager)
{
	if (archive.IsLoading()) manager.ResetMapping();
	SlRows(archive, manager.slots, _id_mapping_desc);
}
