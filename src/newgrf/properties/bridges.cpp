/** Properties of bridges. */
#include "map/bridge.h"
#include "newgrf/file_numbers.h"
#include "newgrf/properties.h"

namespace {

void SetYear(BridgeSpec &bridge, ByteReader &value)
{
	// Zero stands for the year 0, not for the base year itself.
	const uint8_t since_base_year = value.ReadByte();
	bridge.avail_year = since_base_year == 0 ? 0 : ORIGINAL_BASE_YEAR + since_base_year;
}

void SetLongYear(BridgeSpec &bridge, ByteReader &value)
{
	// The limit is applied while the number is still unsigned, so 0xFFFFFFFF becomes MAX_YEAR.
	bridge.avail_year = static_cast<Year>(std::min<uint32_t>(value.ReadDWord(), MAX_YEAR));
}

constexpr size_t PICTURES = 32; ///< of a piece

/** The first piece and the number of pieces, then their pictures. */
constexpr ValueLength *PIECES = [](ByteReader &reader) {
	reader.ReadByte();
	// A picture is two words, so 2 pieces take 2 * 32 * 4 = 256 bytes.
	reader.Skip(reader.ReadByte() * PICTURES * 4);
};

void SetPieces(BridgeSpec &bridge, ByteReader &value)
{
	const unsigned first = value.ReadByte();
	const unsigned end = first + value.ReadByte();
	for (unsigned piece = first; piece < end; piece++) {
		// Pieces before this one keep their new pictures. The rest may stay unread, as the row's
		// length has already moved the run's reader on.
		if (piece >= BRIDGE_PIECE_END) return grfmsg(1, "BridgeChangeInfo: Table %d >= 7, skipping", piece);
		std::vector<PalSpriteID> &pictures = bridge.sprite_table[piece];
		pictures.resize(PICTURES);
		for (PalSpriteID &picture : pictures) {
			// Braces evaluate from left to right, so the two words are read in the file's order.
			picture = {value.ReadWord(), value.ReadWord()};
			MapSpriteMappingRecolour(&picture);
		}
	}
}

// Price and year have a short and a long row each for the same field; the one that comes later in
// the file wins.
constexpr Property<BridgeSpec> ROWS[] = {
	{0x08, BYTE, SetYear},
	{0x09, BYTE, FIELD(min_length)},
	{0x0A, BYTE, FIELD(max_length)},
	{0x0B, BYTE, FIELD(price)},
	{0x0C, WORD, FIELD(speed)},
	{0x0D, PIECES, SetPieces},
	{0x0E, BYTE, FIELD(flags)},
	{0x0F, DWORD, SetLongYear},
	{0x10, WORD, KNOWN_TEXT_OF(material)},
	{0x11, WORD, KNOWN_TEXT_OF(transport_name[0])},
	{0x12, WORD, KNOWN_TEXT_OF(transport_name[1])},
	{0x13, WORD, FIELD(price)},
};

} // namespace

ChangeInfoResult BridgeChangeInfo(const PropertyRun &run)
{
	// Must come before Apply, whose lambda indexes the table unchecked.
	if (run.Exceeds(MAX_BRIDGES, "BridgeChangeInfo: Bridge %u is invalid, max %u, ignoring")) {
		return CIR_ID_OUT_OF_RANGE;
	}
	return run.Apply(ROWS, [](unsigned id) { return &_bridge[id]; });
}
