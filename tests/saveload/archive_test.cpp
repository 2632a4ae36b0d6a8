/**
 * What goes into an archive comes out of it.
 */
#include "saveload/archive.h"

#include <gtest/gtest.h>

#include "company/company_base.h"
#include "files/fileio.h"
#include "saveload/container.h"
#include "saveload/load_archive.h"
#include "saveload/save_archive.h"
#include "support/game_state.h"
#include "vehicle/autoreplace.h"

namespace {

// Sends data through the archive and back and compares it with what went in. Company data goes
// from the global pools through the chunk handlers into a Payload, and after the pools have been
// emptied a LoadArchive fills them from it. The container test wraps a Payload in the file format
// and unwraps it again, and the last test only counts the bytes that a text takes.
TEST(Archives, CarryACompany)
{
	Company *c = Company::CreateAt(3);
	c->custom_name = "Müller & Söhne";
	c->money = -1'234'567'890'123;
	c->loan = 300'000;
	c->colour = COLOUR_ORANGE;
	c->history_count = 2;
	c->history[1].performance = 777;
	c->liveries[LS_BUS].colour2 = COLOUR_PINK;
	c->settings.engine_renew_months = -6;
	EngineRenew::CreateAt(5, 1, 2, ALL_GROUP);
	// The company refers to renewal 9, which refers to renewal 5, and both stand in a chunk that
	// is saved after the company. The links therefore have to be found again once everything is
	// read.
	c->engine_renewals = EngineRenew::CreateAt(9, 3, 4, ALL_GROUP);
	c->engine_renewals->next = EngineRenew::Get(5);
	const std::string before = GameState();

	Payload payload;
	SaveArchive save(payload);
	save.Save(_company_chunk_handlers);
	save.Save(_autoreplace_chunk_handlers);
	save.End();
	_company_pool.CleanPool();
	_enginerenew_pool.CleanPool();
	// A wrong colour on purpose: the last check passes only if loading sets this table again.
	_company_colours[3] = COLOUR_GREY;
	EXPECT_NE(GameState(), before);

	LoadArchive load(payload);
	load.FindChunks();
	load.LoadChunks();
	EXPECT_EQ(GameState(), before);
	EXPECT_EQ(_company_colours[3], COLOUR_ORANGE);
}

/** Whole blocks and odd ends are packed and unpacked, byte for byte. */
TEST(Containers, TakeAnyLength)
{
	// One byte less than a block, exactly one and two blocks, and an odd length.
	for (const size_t length :
		{Payload::BLOCK_SIZE - 1, Payload::BLOCK_SIZE, 2 * Payload::BLOCK_SIZE, size_t{300'001}}) {
		std::vector<uint8_t> bytes(length);
		for (size_t i = 0; i < length; i++) bytes[i] = static_cast<uint8_t>(i * i >> 8);
		for (const char *format : {"none", "zlib"}) {
			Payload payload;
			payload.Append(bytes);
			std::string packed = PackSavegame(std::move(payload), format);
			// The file reads straight from the memory of packed, which is declared before it and
			// so outlives it.
			const FileHandle file(fmemopen(packed.data(), packed.size(), "rb"));
			const Savegame unpacked = UnpackSavegame(file.get(), packed.size());
			ASSERT_EQ(unpacked.payload.Size(), length);
			std::vector<uint8_t> read(length);
			unpacked.payload.Read(0, read);
			EXPECT_EQ(read, bytes) << format << " " << length;
		}
	}
}

/** Lengths and places take one byte to four. */
TEST(Archives, WriteShortNumbersShort)
{
	// The pairs stand on both sides of each step: 0x7F is the last length that fits in one byte,
	// and 0x80 the first that needs two.
	const std::pair<size_t, size_t> lengths[] = {
		{0, 1}, {0x7F, 1}, {0x80, 2}, {0x3FFF, 2}, {0x4000, 3}, {0x1F'FFFF, 3}, {0x20'0000, 4}};
	for (const auto &[length, size] : lengths) {
		Payload payload;
		SaveArchive save(payload);
		std::string text(length, 'x');
		save.Text("", text);
		save.End();
		// Four bytes belong to the archive itself. A text of 0x80 letters takes 2 + 128 + 4 = 134.
		EXPECT_EQ(payload.Size(), size + length + 4);
	}
}

} // namespace
