/**
 * Subsidies in savegames.
 */
#include "cargo/subsidy.h"

#include "saveload/chunk.h"

using enum FileType;

/* clang-format off */
static constexpr auto _subsidies_desc = FieldsOf<Subsidy>(
	FIELD(cargo_type, U8),
	FIELD(remaining, U8),
	FIELD(awarded, U8, 125),
	FIELD(src_type, U8, 125),
	FIELD(dst_type, U8, 125),
	FIELD(src, U8, 0, 4),
	FIELD(src, U16, 5),
	FIELD(dst, U8, 0, 4),
	FIELD(dst, U16, 5));
/* clang-format on */

static void SUBS(Archive &archive) { SlPool<Subsidy>(archive, _subsidies_desc); }

// Up to version 4 src and dst take one byte each and from 5 on two; awarded, src_type and dst_type
// are in a record only from 125 on.
static constexpr ChunkHandler HANDLERS[] = {{"SUBS", CH_ARRAY, SUBS}};
const ChunkTable _subsidy_chunk_handlers = HANDLERS;
