/**
 * The add-ons of a game in savegames.
 */
#include "gfx/palette.h"
#include "newgrf/grf_config.h"
#include "saveload/chunk.h"
#include "saveload/old_image.h"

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
		// The place also counts empty elements, so the limit holds for numbers and not only for
		// add-ons that are there.
		if (*place >= MAX_NEWGRFS) SlErrorCorrupt("Too many NewGRFs");
		archive.TakeMemory(sizeof(GRFConfig));
		auto config = std::make_unique<GRFConfig>();
		SlObject(archive, config.get(), _grfconfig_desc);
		// Older games have no row for this, so the palette in use now is assumed.
		if (archive.Version().IsOlderThan(101)) config->windows_palette = _use_palette == PAL_WINDOWS;
		AppendToGRFConfigList(_grfconfig, std::move(config));
	}
	// Static add-ons aren't written below, so they are added again behind those of the game.
	if (archive.IsLoading()) return AppendStaticGRFConfigs(_grfconfig);

	unsigned index = 0;
	for (const auto &config : _grfconfig) {
		if ((config->flags & GRF_FLAG_STATIC) != 0) continue;
		// Counts only what is written: with a static add-on between two others, those two get 0
		// and 1, without a gap.
		archive.SetArrayIndex(index++);
		SlObject(archive, config.get(), _grfconfig_desc);
	}
}

void LoadKZOPatchNewGRFs(std::span<const uint8_t> list)
{
	constexpr size_t HEAD_SIZE = 5;
	constexpr size_t ENTRY_SIZE = 5; // the number, its lowest byte first, and whether the game used it
	_grfconfig.clear();
	// An incomplete entry at the end is ignored: of 12 bytes, 5 to 9 are an entry and the last two
	// are left out. A list shorter than its head gives none.
	for (size_t place = HEAD_SIZE; place + ENTRY_SIZE <= list.size(); place += ENTRY_SIZE) {
		const std::span<const uint8_t> entry = list.subspan(place, ENTRY_SIZE);
		if (entry[4] != 1) continue;
		if (_grfconfig.size() == MAX_NEWGRFS) SlErrorCorrupt("Too many NewGRFs");
		auto config = std::make_unique<GRFConfig>("KZOP game, no information");
		// Bytes 01 02 03 04 give 0x04030201. The last one is widened to unsigned first, because
		// from 0x80 on its shift would reach the sign of an `int`.
		config->grfid = entry[0] | entry[1] << 8 | entry[2] << 16 | uint32_t{entry[3]} << 24;
		config->windows_palette = _use_palette == PAL_WINDOWS;
		DEBUG(sl, 3, "KZOPatch game using GRF file with GRFID %0X", ByteSwap(config->grfid));
		AppendToGRFConfigList(_grfconfig, std::move(config));
	}
	AppendStaticGRFConfigs(_grfconfig);
}

static constexpr ChunkHandler HANDLERS[] = {{"NGRF", CH_ARRAY, NGRF}};
const ChunkTable _newgrf_chunk_handlers = HANDLERS;
