/**
 * The add-ons of a game in savegames.
 */
#include "newgrf/grf_config.h"
#include "saveload/chunk.h"

using enum FileType;

/* clang-format off */
static constexpr auto _grfconfig_desc = FieldsOf<GRFConfig>(
	LOCAL(FIELD(filename, TEXT)),
	FIELD(grfid, U32),
	FIELD(md5sum, U8),
	FIELD(param, U32),
	FIELD(num_params, U8),
	FIELD(windows_palette, I8, 101));
/* clang-format on */

/** Far more than the game can load; each is compared with all others. */
static constexpr size_t MAX_NEWGRFS = 1000;

static void NGRF(Archive &archive)
{
	if (archive.IsLoading()) _grfconfig.clear();
	while (const std::optional<unsigned> place = archive.IterateArray()) {
		if (*place >= MAX_NEWGRFS) SlErrorCorrupt("Too many NewGRFs");
		archive.TakeMemory(sizeof(GRFConfig));
		auto config = std::make_unique<GRFConfig>();
		SlObject(archive, config.get(), _grfconfig_desc);
		AppendToGRFConfigList(_grfconfig, std::move(config));
	}
	if (archive.IsLoading()) return AppendStaticGRFConfigs(_grfconfig);

	unsigned index = 0;
	for (const auto &config : _grfconfig) {
		if ((config->flags & GRF_FLAG_STATIC) != 0) continue;
		archive.SetArrayIndex(index++);
		SlObject(archive, config.get(), _grfconfig_desc);
	}
}

static constexpr ChunkHandler HANDLERS[] = {{"NGRF", CH_ARRAY, NGRF}};
const ChunkTable _newgrf_chunk_handlers = HANDLERS;
