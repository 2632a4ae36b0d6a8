/**
 * Sets of pictures, and the groups that choose among them.
 *
 * A file numbers its groups and may use a number again; what has been read refers to the group that had it then. So a
 * group knows only older ones, and no way leads round.
 */
#include <algorithm>
#include <memory>
#include <vector>

#include "base/bitmath_func.h"
#include "catalogue/sprites.h"
#include "newgrf/file_numbers.h"
#include "newgrf/loader.h"
#include "newgrf/spritegroup.h"
#include "viewport/sprite_layout.h"

namespace {

/** How the record of a group begins. */
struct Header {
	// The fields are filled in the order in which they are declared, which is the order of the
	// bytes in the record. Whoever moves a field below moves the byte it gets.
	explicit Header(ByteReader &reader) : feature(reader.ReadByte()), setid(reader.ReadByte()), type(reader.ReadByte())
	{
	}

	uint8_t feature;
	// The place in the group table where NewSpriteGroup puts the result. As one byte it allows 256
	// places.
	uint8_t setid;
	uint8_t type; ///< chooses the kind of group, or counts what it has
};

/** References with this bit are answers themselves. */
constexpr uint8_t IS_ANSWER = 15;

const SpriteGroup *CreateAnswer(uint16_t reference)
{
	// From 0xFF00 on, the whole upper byte is a mark and goes; below that, only the top bit does.
	// So 0xFF12 answers 0x12, and 0x8123 answers 0x0123.
	const uint16_t answer = reference >= 0xFF00 ? reference & 0xFF : reference & 0x7FFF;
	return SpriteGroup::Create<CallbackResultSpriteGroup>(answer);
}

// Null is a regular result here. The callers store it as an empty branch and read on, so one bad
// reference doesn't cost the rest of the group.
const SpriteGroup *GetGroupFromGroupID(const Header &group, uint16_t groupid)
{
	if (HasBit(groupid, IS_ANSWER)) return CreateAnswer(groupid);
	const std::vector<const SpriteGroup *> &known = _cur_grffile->group_table;
	// A place can exist and still be empty: if the first group has number 5, the table grows to
	// six places and 0 to 4 are null. Groups that failed to load leave null as well.
	if (groupid < known.size() && known[groupid] != nullptr) return known[groupid];
	grfmsg(1, "GetGroupFromGroupID(0x%02X:0x%02X): Groupid 0x%04X does not exist, leaving empty", group.setid,
		group.type, groupid);
	return nullptr;
}

const SpriteGroup *ReadGroup(const Header &group, ByteReader &reader)
{
	return GetGroupFromGroupID(group, reader.ReadWord());
}

/** Whom a group that chooses looks at. */
VarSpriteGroupScope GetScope(const Header &group) { return HasBit(group.type, 1) ? VSG_SCOPE_PARENT : VSG_SCOPE_SELF; }

/* Groups that compute. */

uint32_t ReadNumber(DeterministicSpriteGroupSize size, ByteReader &reader)
{
	// The size comes from two bits of the type. Each number in the group has this width, so a
	// wrong size would shift everything read after it.
	switch (size) {
		case DSG_SIZE_BYTE: return reader.ReadByte();
		case DSG_SIZE_WORD: return reader.ReadWord();
		default: return reader.ReadDWord();
	}
}

// Extends the sign to 32 bits, so that later sums can be done in full width: the byte 0xFE becomes
// 0xFFFFFFFE, which is -2.
uint32_t ReadSignedNumber(DeterministicSpriteGroupSize size, ByteReader &reader)
{
	const uint32_t number = ReadNumber(size, reader);
	switch (size) {
		case DSG_SIZE_BYTE: return static_cast<int8_t>(number);
		case DSG_SIZE_WORD: return static_cast<int16_t>(number);
		default: return number;
	}
}

DeterministicSpriteGroupAdjustOperation ReadOperation(ByteReader &reader)
{
	const uint8_t operation = reader.ReadByte();
	// Checked before the cast, so that the enum never holds a value outside its list. An unknown
	// operation becomes DSGA_OP_RST and the group still loads.
	return operation < DSGA_OP_END ? static_cast<DeterministicSpriteGroupAdjustOperation>(operation) : DSGA_OP_RST;
}

/** Returns whether there is another step behind it. */
bool ReadAdjust(
	const Header &group, DeterministicSpriteGroupSize size, DeterministicSpriteGroupAdjust &adjust, ByteReader &reader)
{
	constexpr uint8_t HAS_NEXT = 5;

	adjust.variable = reader.ReadByte();
	if (adjust.variable == VAR_SUBROUTINE) {
		// This reference is a single byte. Bit 15 can't be set in it, so it leads to a group in
		// the table and never to an answer.
		adjust.subroutine = GetGroupFromGroupID(group, reader.ReadByte());
	} else if (adjust.variable >= 0x60 && adjust.variable < 0x80) {
		// Only variables 0x60 to 0x7F have this byte in the record. Reading it for others would
		// take the form byte for a parameter.
		adjust.parameter = reader.ReadByte();
	}

	// Three things share this byte. 0x63, for example, means a shift by 3 (bits 0 to 4), another
	// step behind this one (bit 5), and type 1 (bits 6 and 7).
	const uint8_t form = reader.ReadByte();
	adjust.shift_num = GB(form, 0, 5);
	adjust.type = static_cast<DeterministicSpriteGroupAdjustType>(GB(form, 6, 2));
	adjust.and_mask = ReadNumber(size, reader);
	if (adjust.type != DSGA_TYPE_NONE) {
		adjust.add_val = ReadSignedNumber(size, reader);
		// A divisor is signed, but a modulus is not: as a byte, 0xFF divides by -1, or leaves the
		// remainder by 255.
		adjust.divmod_val = adjust.type == DSGA_TYPE_MOD ? ReadNumber(size, reader) : ReadSignedNumber(size, reader);
		// Nothing may divide by zero later, so such a step only adds. Both numbers have been read
		// by now, and the reader stands at the right place for what follows.
		if (adjust.divmod_val == 0) adjust.type = DSGA_TYPE_ADD;
	}
	return HasBit(form, HAS_NEXT);
}

const SpriteGroup *ReadDeterministicGroup(const Header &header, ByteReader &reader)
{
	constexpr size_t MAX_STEPS = 255;

	auto *group = SpriteGroup::Create<DeterministicSpriteGroup>();
	group->var_scope = GetScope(header);
	// Bits 2 and 3 of the type: 0x81 gives 0, 0x85 gives 1 and 0x89 gives 2. GetScope takes bit 1,
	// which is what sets 0x82, 0x86 and 0x8A apart from these.
	group->size = static_cast<DeterministicSpriteGroupSize>(GB(header.type, 2, 2));

	bool has_next;
	do {
		DeterministicSpriteGroupAdjust adjust;
		// The first step has nothing before it to be combined with, so the record holds no
		// operation for it.
		if (!group->adjusts.empty()) adjust.operation = ReadOperation(reader);
		has_next = ReadAdjust(header, group->size, adjust, reader);
		group->adjusts.push_back(adjust);
	} while (has_next);
	// Steps are counted after the last one is read, as the record doesn't tell their number
	// beforehand. With null returned, the number of this group leads nowhere.
	if (group->adjusts.size() > MAX_STEPS) {
		grfmsg(1, "NewSpriteGroup: Group 0x%02X computes in %zu steps, skipping", header.setid, group->adjusts.size());
		return nullptr;
	}

	// There may be no ranges at all; then the default group below is all that is left to choose.
	group->ranges.resize(reader.ReadByte());
	for (DeterministicSpriteGroupRange &range : group->ranges) {
		range.group = ReadGroup(header, reader);
		range.low = ReadNumber(group->size, reader);
		range.high = ReadNumber(group->size, reader);
	}
	group->default_group = ReadGroup(header, reader);
	return group;
}

const SpriteGroup *ReadRandomizedGroup(const Header &header, ByteReader &reader)
{
	constexpr uint8_t IS_RELATIVE = 2;
	constexpr uint8_t NEEDS_ALL_TRIGGERS = 7;

	auto *group = SpriteGroup::Create<RandomizedSpriteGroup>();
	group->var_scope = GetScope(header);
	if (HasBit(header.type, IS_RELATIVE)) {
		// The count is in the record for any feature and has to be read for all of them. Only
		// vehicles, up to GSF_AIRCRAFT, then look at a relative; others keep the scope from
		// GetScope.
		group->count = reader.ReadByte();
		if (header.feature <= GSF_AIRCRAFT) group->var_scope = VSG_SCOPE_RELATIVE;
	}
	uint8_t triggers = reader.ReadByte();
	// Must come before the next line, which clears the bit in the variable itself. 0x85 means that
	// both triggers of 0x05 are needed, 0x05 that one will do.
	group->cmp_mode = HasBit(triggers, NEEDS_ALL_TRIGGERS) ? RSG_CMP_ALL : RSG_CMP_ANY;
	group->triggers = ClrBit(triggers, NEEDS_ALL_TRIGGERS);
	// Keeps the number of the bit inside a word of 32: 33 becomes 1.
	group->lowest_randbit = reader.ReadByte() % 32;
	group->groups.resize(reader.ReadByte());
	for (const SpriteGroup *&choice : group->groups) choice = ReadGroup(header, reader);
	return group;
}

/* Groups that hold pictures. */

/** The pictures of a set, or an answer in their place. */
const SpriteGroup *CreateGroupFromGroupID(const Header &group, uint16_t spriteid)
{
	if (HasBit(spriteid, IS_ANSWER)) return CreateAnswer(spriteid);

	// Set numbers count within the sets NewSpriteSet read last. A later set action changes what
	// the same number means, but not the groups already made.
	const GRFFile &file = *_cur_grffile;
	if (spriteid >= file.set_count) {
		grfmsg(1, "CreateGroupFromGroupID(0x%02X:0x%02X): Sprite set %u invalid, max %u", group.setid, group.type,
			spriteid, file.set_count);
		return nullptr;
	}
	const uint8_t num_sprites = static_cast<uint8_t>(file.set_size);
	// The sets lie one behind the other. With the first picture at 5000 and 8 in a set, set 2 has
	// 5016 to 5023.
	const SpriteID first = file.set_first_sprite + spriteid * num_sprites;
	// _cur_spriteid is the next free number, so a set may end right before it: 5016 and 8 pictures
	// are fine when it is 5024, but not when it is 5023.
	if (first + num_sprites > _cur_spriteid) {
		grfmsg(1,
			"CreateGroupFromGroupID(0x%02X:0x%02X): Real Sprite IDs 0x%04X - 0x%04X do not (all) exist (max 0x%04X), "
			"leaving empty",
			group.setid, group.type, first, first + num_sprites - 1, _cur_spriteid - 1);
		return nullptr;
	}
	if (group.feature != file.set_feature) {
		grfmsg(1,
			"CreateGroupFromGroupID(0x%02X:0x%02X): Sprite set feature 0x%02X does not match action feature 0x%02X, "
			"skipping",
			group.setid, group.type, file.set_feature, group.feature);
		return nullptr;
	}
	return SpriteGroup::Create<ResultSpriteGroup>(first, num_sprites);
}

const SpriteGroup *ReadRealGroup(const Header &header, ByteReader &reader)
{
	auto *group = SpriteGroup::Create<RealSpriteGroup>();
	// For these groups the type is no kind but the number of loaded states. The number of loading
	// states is the next byte, and both precede the first reference.
	group->loaded.resize(header.type);
	group->loading.resize(reader.ReadByte());
	grfmsg(6, "NewSpriteGroup: New SpriteGroup 0x%02X, %u views, %zu loaded, %zu loading", header.setid,
		static_cast<uint8_t>(_cur_grffile->set_size), group->loaded.size(), group->loading.size());
	for (const SpriteGroup *&state : group->loaded) state = CreateGroupFromGroupID(header, reader.ReadWord());
	for (const SpriteGroup *&state : group->loading) state = CreateGroupFromGroupID(header, reader.ReadWord());
	return group;
}

/** A picture of the game, or the first one of a set: the others are for the stages of building. */
PalSpriteID ReadPicture(ByteReader &reader)
{
	constexpr uint8_t IS_CUSTOM = 15;

	// Braces are evaluated from left to right, so the first word is the picture and the second its
	// palette. Arguments in round brackets would have no such order.
	PalSpriteID image = {reader.ReadWord(), reader.ReadWord()};
	MapSpriteMappingRecolour(&image);
	if (!HasBit(image.pal, IS_CUSTOM)) return image;

	const GRFFile &file = *_cur_grffile;
	const unsigned stages = GB(file.set_size, 0, 8);
	const unsigned set = GB(image.sprite, 0, 14);
	const SpriteID first = file.set_first_sprite + set * stages;
	// Refuses sets without pictures, sets past the last one, and those whose pictures were not all
	// loaded. With 4 stages from 5000 on, set 3 needs 5012 to 5015.
	if (stages == 0 || set >= GB(file.set_count, 0, 8) || first + stages > _cur_spriteid) {
		grfmsg(1, "NewSpriteGroup: Spritelayout uses undefined custom spriteset %d", set);
		return {SPR_QUERY, 0};
	}
	SB(image.sprite, 0, 24, first);
	image.sprite |= SPRITE_MODIFIER_CUSTOM;
	// The bit only told where the picture comes from, and must not stay in what is used as a
	// palette.
	ClrBit(image.pal, IS_CUSTOM);
	return image;
}

DrawTileSeqItem ReadBuildingPart(bool has_height, ByteReader &reader)
{
	DrawTileSeqItem part = {};
	part.image = ReadPicture(reader);
	part.delta_x = static_cast<int8_t>(reader.ReadByte());
	part.delta_y = static_cast<int8_t>(reader.ReadByte());
	// Without a height in the record it stays 0 from the initialisation above.
	if (has_height) part.delta_z = static_cast<int8_t>(reader.ReadByte());
	// A part that belongs to the one before has no box of its own, and the record has no bytes for
	// it. Reading on would eat the start of the next part.
	if (!part.IsParentSprite()) return part;
	part.size_x = reader.ReadByte();
	part.size_y = reader.ReadByte();
	part.size_z = reader.ReadByte();
	return part;
}

const SpriteGroup *ReadTileLayout(const Header &header, ByteReader &reader)
{
	struct Layout {
		DrawTileSprites sprites;
		std::vector<DrawTileSeqItem> parts;
	};
	const auto layout = std::make_shared<Layout>();
	layout->sprites.ground = ReadPicture(reader);
	// Type 0 means one part without a height; any other type is the number of parts, each with a
	// height.
	for (int i = 0; i < std::max<int>(header.type, 1); i++) {
		layout->parts.push_back(ReadBuildingPart(header.type > 0, reader));
	}
	layout->parts.push_back({.delta_x = DrawTileSeqItem::END});
	// Only after the last push_back, as a growing vector moves its contents and would leave this
	// pointer behind.
	layout->sprites.seq = layout->parts.data();

	auto *group = SpriteGroup::Create<TileLayoutSpriteGroup>();
	group->num_building_stages = std::max<uint8_t>(1, static_cast<uint8_t>(_cur_grffile->set_size));
	// Points at the sprites but shares ownership of the whole layout, so the parts that seq points
	// to live as long as the group does.
	group->dts = {layout, &layout->sprites};
	return group;
}

const SpriteGroup *ReadIndustryProduction(const Header &header, ByteReader &reader)
{
	const uint8_t version = header.type;
	if (version > 1) {
		grfmsg(1, "NewSpriteGroup: Unsupported industry production version %d, skipping", version);
		return nullptr;
	}
	// Version 0 has words and version 1 bytes, in the same order. A word of 0xFFFE becomes -2 in
	// subtract_input, while a byte is never negative.
	const auto read = [&reader, version] { return version == 0 ? reader.ReadWord() : reader.ReadByte(); };
	auto *group = SpriteGroup::Create<IndustryProductionSpriteGroup>();
	group->version = version;
	for (int16_t &amount : group->subtract_input) amount = static_cast<int16_t>(read());
	for (uint16_t &amount : group->add_output) amount = read();
	group->again = reader.ReadByte();
	return group;
}

/** Features whose things have pictures by how much is loaded, or just pictures. */
constexpr bool HasRealGroups(uint8_t feature)
{
	// The first comparison relies on the numbers of the features: a new one below GSF_CANALS would
	// be included.
	return feature <= GSF_CANALS || feature == GSF_CARGOS || feature == GSF_RAILTYPES;
}

/** Returns null for a group that leads nowhere. */
const SpriteGroup *ReadLastGroup(const Header &header, ByteReader &reader)
{
	if (HasRealGroups(header.feature)) return ReadRealGroup(header, reader);
	switch (header.feature) {
		case GSF_HOUSES:
		case GSF_INDUSTRYTILES: return ReadTileLayout(header, reader);
		case GSF_INDUSTRIES: return ReadIndustryProduction(header, reader);
		default: grfmsg(1, "NewSpriteGroup: Unsupported feature %d, skipping", header.feature); return nullptr;
	}
}

} // namespace

void SkipAct1(ByteReader &reader)
{
	reader.ReadByte();
	const int num_sets = reader.ReadByte();
	// The sets times the pictures in each: 4 sets of 8 skip 32. The feature above doesn't matter
	// for that.
	_skip_sprites = num_sets * reader.ReadExtendedByte();
	grfmsg(3, "SkipAct1: Skipping %d sprites", _skip_sprites);
}

void NewSpriteSet(ByteReader &reader)
{
	GRFFile &file = *_cur_grffile;
	file.set_feature = reader.ReadByte();
	file.set_count = reader.ReadByte();
	file.set_size = reader.ReadExtendedByte();
	// Has to be noted before the pictures are loaded, since that moves _cur_spriteid on.
	file.set_first_sprite = _cur_spriteid;
	const int total = file.set_count * file.set_size;
	grfmsg(7, "New sprite set at %d of type %d, consisting of %d sets with %d views each (total %d)", _cur_spriteid,
		file.set_feature, file.set_count, file.set_size, total);
	// Moves on by what LoadSprites returns and not by the total. The groups compare their sets
	// with this number to find out whether the pictures exist.
	_cur_spriteid += LoadSprites(_cur_spriteid, total);
}

void NewSpriteGroup(ByteReader &reader)
{
	const Header header(reader);
	std::vector<const SpriteGroup *> &groups = _cur_grffile->group_table;
	// The table grows before the reference below is taken, because growing may move it. The
	// readers only look things up in it, so the reference holds until the end.
	if (header.setid >= groups.size()) groups.resize(header.setid + 1);
	const SpriteGroup *&group = groups[header.setid];

	// The old group stays in its place until its successor is complete. A group that refers to its
	// own number therefore gets the older one, or null.
	switch (header.type) {
		case 0x81:
		case 0x82:
		case 0x85:
		case 0x86:
		case 0x89:
		case 0x8A: group = ReadDeterministicGroup(header, reader); break;
		case 0x80:
		case 0x83:
		case 0x84: group = ReadRandomizedGroup(header, reader); break;
		default:
			// Real groups need pictures, and 0 means that no set has been read. This way out
			// leaves an older group of that number in place, whereas a failed reader puts null
			// there.
			if (HasRealGroups(header.feature) && _cur_grffile->set_first_sprite == 0) {
				return grfmsg(0, "NewSpriteGroup: No sprite set to work on! Skipping");
			}
			group = ReadLastGroup(header, reader);
			break;
	}
}
