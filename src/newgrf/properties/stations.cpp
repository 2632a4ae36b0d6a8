/** Properties of rail stations and waypoints. */
#include "newgrf/file_numbers.h"
#include "newgrf/properties.h"
#include "newgrf/station_spec.h"
#include "viewport/sprite_layout.h"

namespace {

// Creates the station from an empty spec when its id is new. Giving the property again is not
// ignored, as it is for industries: the spec stays and only the class changes.
void DefineStation(uint16_t id, ByteReader &value)
{
	StationSpec *station = FindSpec(_cur_grffile->stations, id);
	if (station == nullptr) station = &DefineSpec(_cur_grffile->stations, id, {});
	station->sclass = AllocateStationClass(value.ReadLabel());
}

// Throws for an unknown id instead of returning null, so 0x08 has to come before the other
// properties of a station.
StationSpec *FindStation(unsigned id)
{
	StationSpec *station = FindSpec(_cur_grffile->stations, id);
	if (station != nullptr) return station;
	grfmsg(2, "StationChangeInfo: Attempt to modify undefined station %u, ignoring", id);
	throw CIR_ID_OUT_OF_RANGE;
}

/* Looks of tiles. */

/** The number of looks; each has a ground and, unless that is 0, parts up to an end. */
constexpr ValueLength *LOOKS = [](ByteReader &reader) {
	constexpr size_t PART_LENGTH = 9; ///< behind its first byte
	for (unsigned left = reader.ReadExtendedByte(); left > 0; left--) {
		const uint16_t ground = reader.ReadWord();
		reader.ReadWord();
		// The second word of the ground is there in any case, but behind a ground of 0 come
		// neither parts nor an end mark.
		if (ground == 0) continue;
		// Must keep in step with ReadParts: the first byte is the x offset or the end, and the
		// other nine are two offsets, three sizes and a picture of four bytes.
		while (reader.HasData() && static_cast<int8_t>(reader.ReadByte()) != DrawTileSeqItem::END) {
			reader.Skip(PART_LENGTH);
		}
	}
};

/** A picture of the game, or one of the file when the highest bit is as given. */
PalSpriteID ReadPicture(ByteReader &value, bool custom_when)
{
	constexpr uint8_t IS_CUSTOM = 15;
	PalSpriteID picture = {value.ReadWord(), value.ReadWord()};
	// The bit has opposite meanings: SetLooks passes true for the ground and ReadParts false for
	// the parts. So 0x8000 in the second word marks a ground from the file, but a part from the
	// game.
	if (HasBit(picture.pal, IS_CUSTOM) == custom_when) picture.sprite |= SPRITE_MODIFIER_CUSTOM;
	// The bit is only a mark of the file format and must not stay in the palette.
	ClrBit(picture.pal, IS_CUSTOM);
	MapSpriteMappingRecolour(&picture);
	return picture;
}

// Reads parts until the end mark or the end of the data. The result closes with a terminator in
// both cases, so it is never empty and can be walked by pointer.
std::vector<DrawTileSeqItem> ReadParts(ByteReader &value)
{
	std::vector<DrawTileSeqItem> parts;
	while (value.HasData()) {
		DrawTileSeqItem part = {.delta_x = static_cast<int8_t>(value.ReadByte())};
		if (part.IsTerminator()) break;
		part.delta_y = static_cast<int8_t>(value.ReadByte());
		part.delta_z = static_cast<int8_t>(value.ReadByte());
		part.size_x = value.ReadByte();
		part.size_y = value.ReadByte();
		part.size_z = value.ReadByte();
		part.image = ReadPicture(value, false);
		parts.push_back(part);
	}
	parts.push_back({.delta_x = DrawTileSeqItem::END});
	return parts;
}

// Builds all looks in a new block and hands it to the station only at the end. Stations that took
// over the previous block by CopyLooks keep it.
void SetLooks(StationSpec &station, ByteReader &value)
{
	struct Looks {
		std::vector<DrawTileSprites> sprites;
		std::vector<std::vector<DrawTileSeqItem>> parts;
	};
	const auto looks = std::make_shared<Looks>();
	for (unsigned left = value.ReadExtendedByte(); left > 0; left--) {
		DrawTileSprites &look = looks->sprites.emplace_back();
		// Looks ahead with a copy of the reader, so that value itself stays in front of the
		// ground.
		if (ByteReader(value).ReadWord() == 0) {
			value.Skip(sizeof(uint32_t)); // nothing, whatever colours are named for it
			// The empty look keeps its place, so the numbers of those behind it do not shift.
			continue;
		}
		look.ground = ReadPicture(value, true);
		// The pointer stays good while parts grows, because moving an inner vector leaves its
		// elements where they are.
		look.seq = looks->parts.emplace_back(ReadParts(value)).data();
	}
	// Of seven looks, the last is dropped and six remain.
	if (looks->sprites.size() % 2 != 0) looks->sprites.pop_back(); // there is one for each axis
	station.tiles = static_cast<unsigned>(looks->sprites.size());
	// The station shares in the whole block, so the parts live as long as the looks that point to
	// them. The vectors must not be changed from here on.
	station.renderdata = {looks, looks->sprites.data()};
}

/** The station whose `things` are to be copied, or null. */
const StationSpec *FindSource(const StationSpec &station, ByteReader &value, const char *things)
{
	const uint8_t id = value.ReadByte();
	const StationSpec *source = FindSpec(_cur_grffile->stations, id);
	if (source == nullptr) {
		grfmsg(1, "StationChangeInfo: Station %u is not defined, cannot copy %s layout to %u.", id, things,
			station.addon.local_id);
	}
	return source;
}

// Takes over the other station's block without copying the looks. If the source is unknown, the
// station keeps what it has.
void CopyLooks(StationSpec &station, ByteReader &value)
{
	const StationSpec *source = FindSource(station, value, "sprite");
	if (source == nullptr) return;
	station.tiles = source->tiles;
	station.renderdata = source->renderdata;
}

/* Which tile has which look, by the station's size. */

/** Length and number of platforms, then a byte for each tile, until one of them is 0. */
constexpr ValueLength *TILE_LAYOUTS = [](ByteReader &reader) {
	while (reader.HasData()) {
		const unsigned length = reader.ReadByte();
		const unsigned platforms = reader.ReadByte();
		if (length == 0 || platforms == 0) return;
		// Three tiles long with two platforms makes six bytes.
		reader.Skip(length * platforms);
	}
};

// The tiles for a size go to tile_layouts[length - 1][platforms - 1]: length 3 with 2 platforms
// fills six bytes at [2][1]. Giving a size again replaces it, and other sizes stay.
void SetTileLayouts(StationSpec &station, ByteReader &value)
{
	while (value.HasData()) {
		const unsigned length = value.ReadByte();
		const unsigned platforms = value.ReadByte();
		// Besides ending the list, this keeps the indexes below from going under 0.
		if (length == 0 || platforms == 0) return;
		// The lists only grow, since a shorter size may follow a longer one.
		if (station.tile_layouts.size() < length) station.tile_layouts.resize(length);
		auto &of_length = station.tile_layouts[length - 1];
		if (of_length.size() < platforms) of_length.resize(platforms);
		of_length[platforms - 1].resize(length * platforms);
		for (uint8_t &tile : of_length[platforms - 1]) tile = value.ReadByte();
	}
}

void CopyTileLayouts(StationSpec &station, ByteReader &value)
{
	const StationSpec *source = FindSource(station, value, "tile");
	if (source != nullptr) station.tile_layouts = source->tile_layouts;
}

// The first byte is the last frame. Of the second only bit 0 counts: 3 loops, 2 does not.
void SetAnimation(StationSpec &station, ByteReader &value)
{
	station.addon.animation.last_frame = value.ReadByte();
	station.addon.animation.loops = HasBit(value.ReadByte(), 0);
}

// LOOKS and TILE_LAYOUTS walk through the same bytes as SetLooks and SetTileLayouts, so each pair
// has to be changed together.
constexpr Property<StationSpec> ROWS[] = {
	{0x08, DWORD, DefineStation},
	{0x09, LOOKS, SetLooks},
	{0x0A, BYTE, CopyLooks},
	{0x0B, BYTE, FIELD(addon.callback_mask)},
	{0x0C, BYTE, FIELD(refused_platform_counts)},
	{0x0D, BYTE, FIELD(refused_lengths)},
	{0x0E, TILE_LAYOUTS, SetTileLayouts},
	{0x0F, BYTE, CopyTileLayouts},
	{0x10, WORD, FIELD(cargo_threshold)},
	{0x11, BYTE, FIELD(pylons)},
	{0x12, DWORD, FIELD(cargo_trigger_mask)},
	{0x13, BYTE, FIELD(flags)},
	{0x14, BYTE, FIELD(wires)},
	{0x15, BYTE, FIELD(blocked)},
	{0x16, WORD, SetAnimation},
	{0x17, BYTE, SetAnimationSpeed<StationSpec>},
	{0x18, WORD, FIELD(addon.animation.triggers)},
};

} // namespace

ChangeInfoResult StationChangeInfo(const PropertyRun &run)
{
	// Ids up to 255 fit the single byte by which FindSource names a station.
	constexpr unsigned MAX_STATIONS = 256;
	if (run.Exceeds(MAX_STATIONS, "StationChangeInfo: Station %u is invalid, max %u, ignoring")) {
		return CIR_ID_OUT_OF_RANGE;
	}
	return run.Apply(ROWS, FindStation);
}
