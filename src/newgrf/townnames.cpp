/**
 * Town names of add-ons.
 *
 * A file defines words: rows of parts, each with a choice that some bits of a number decide. A part may be another
 * word, and some words are styles that players choose for the whole world. A town keeps its file, style and number;
 * its name is made anew each time.
 */
#include "newgrf/townnames.h"

#include <algorithm>
#include <array>
#include <memory>
#include <optional>

#include "base/bitmath_func.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/newgrf.h"
#include "catalogue/texts/townname.h"
#include "newgrf/loader.h"
#include "newgrf/texts.h"

namespace {

constexpr size_t MAX_DEFINITIONS = 128;

/** One of the choices in a list. */
struct NamePart {
	std::string text;
	int definition = -1; ///< stands in the place of the text; -1 for none
	uint8_t probability = 0;
};

/** A place in a name, and the bits of the town's number that choose what stands there. */
struct NamePartList {
	uint8_t first_bit = 0;
	uint8_t bit_count = 0;
	uint16_t total_prob = 0;
	std::vector<NamePart> parts;

	const NamePart *Choose(uint32_t seed) const
	{
		const uint64_t bits = GB(seed, std::min<uint8_t>(this->first_bit, 32), std::min<uint8_t>(this->bit_count, 32));
		const int chosen = static_cast<int>(bits * this->total_prob >> std::min<uint8_t>(this->bit_count, 32));
		int remainder = this->total_prob;
		for (const NamePart &part : this->parts) {
			remainder -= part.probability;
			if (chosen >= remainder) return &part;
		}
		return nullptr;
	}
};

struct GRFTownName {
	struct Style {
		uint8_t definition;
		StringID name;
	};

	uint32_t grfid;
	std::vector<Style> styles;
	std::array<std::vector<NamePartList>, MAX_DEFINITIONS> definitions;
};

std::vector<std::unique_ptr<GRFTownName>> _grf_town_names; ///< the latest file first

GRFTownName *GetGRFTownName(uint32_t grfid)
{
	const auto found = std::ranges::find(_grf_town_names, grfid, [](const auto &names) { return names->grfid; });
	return found != _grf_town_names.end() ? found->get() : nullptr;
}

GRFTownName &AddGRFTownName(uint32_t grfid)
{
	if (GRFTownName *names = GetGRFTownName(grfid)) return *names;
	auto names = std::make_unique<GRFTownName>();
	names->grfid = grfid;
	return **_grf_town_names.insert(_grf_town_names.begin(), std::move(names));
}

void DelGRFTownName(uint32_t grfid)
{
	std::erase_if(_grf_town_names, [grfid](const auto &names) { return names->grfid == grfid; });
}

/** A style by its number among those of all files. */
struct StylePlace {
	uint32_t grfid = 0;
	uint16_t type = TXT_TOWNNAME_GENERATED;
};

StylePlace FindStyle(int index)
{
	for (const std::unique_ptr<GRFTownName> &names : _grf_town_names) {
		const int count = static_cast<int>(names->styles.size());
		if (index < count) return {names->grfid, static_cast<uint16_t>(index)};
		index -= count;
	}
	return {};
}

/** Puts a name together. Words of a bad file may hold themselves, so there is an end to it. */
struct NameMaker {
	static constexpr int MAX_PARTS = 1000;
	static constexpr int MAX_DEPTH = 100;

	void RandomPart(uint8_t definition, int depth = 0)
	{
		if (depth > MAX_DEPTH) return;
		for (const NamePartList &list : this->names.definitions[definition]) {
			const NamePart *part = list.Choose(this->seed);
			if (part == nullptr || ++this->num_parts > MAX_PARTS) continue;
			if (part->definition < 0) {
				this->name += part->text;
			} else {
				this->RandomPart(static_cast<uint8_t>(part->definition), depth + 1);
			}
		}
	}

	const GRFTownName &names;
	uint32_t seed;
	std::string name;
	int num_parts = 0;
};

/** Reads the names of a style, until a language of 0. */
StringID ReadStyleName(uint8_t definition, ByteReader &reader)
{
	constexpr uint8_t LANGUAGE = 0x7F;
	const bool new_scheme = _cur_grffile->grf_version >= 7;
	StringID style_name = TXT_COMMON_UNDEFINED;
	while (const uint8_t language = reader.ReadByte()) {
		const std::string_view name = reader.ReadString();
		grfmsg(6, "FeatureTownName: lang 0x%X -> '%s'", language & LANGUAGE, std::string(name).c_str());
		style_name = AddGRFString(_cur_grffile->grfid, {GRFTextKind::TOWN_STYLE, definition}, language & LANGUAGE,
			new_scheme, name, TXT_COMMON_UNDEFINED);
	}
	return style_name;
}

/** Nothing when it names a word that the file has not defined before. */
std::optional<NamePart> ReadPart(const GRFTownName &names, ByteReader &reader)
{
	constexpr uint8_t IS_DEFINITION = 0x80;
	NamePart part;
	const uint8_t probability = reader.ReadByte();
	part.probability = probability & ~IS_DEFINITION;
	if ((probability & IS_DEFINITION) == 0) {
		part.text = TranslateKZOPatchCodes(_cur_grffile->grfid, reader.ReadString());
		return part;
	}
	part.definition = reader.ReadByte();
	const bool exists =
		part.definition < static_cast<int>(MAX_DEFINITIONS) && !names.definitions[part.definition].empty();
	if (exists) return part;
	grfmsg(0, "FeatureTownName: definition 0x%02X doesn't exist, deactivating", part.definition);
	return {};
}

} // namespace

void FeatureTownName(ByteReader &reader)
{
	constexpr uint8_t IS_STYLE = 0x80;
	const uint32_t grfid = _cur_grffile->grfid;
	GRFTownName &names = AddGRFTownName(grfid);
	uint8_t definition = reader.ReadByte();
	const bool is_style = (definition & IS_STYLE) != 0;
	definition &= ~IS_STYLE;
	const StringID style_name = is_style ? ReadStyleName(definition, reader) : 0;

	std::vector<NamePartList> lists(reader.ReadByte());
	grfmsg(6, "FeatureTownName: %u parts", static_cast<unsigned>(lists.size()));
	for (NamePartList &list : lists) {
		const uint8_t num_parts = reader.ReadByte();
		list.first_bit = reader.ReadByte();
		list.bit_count = reader.ReadByte();
		const int number = static_cast<int>(&list - lists.data());
		grfmsg(6, "FeatureTownName: part %d contains %d texts and will use GB(seed, %d, %d)", number, num_parts,
			list.first_bit, list.bit_count);
		for (int i = 0; i < num_parts; i++) {
			std::optional<NamePart> part = ReadPart(names, reader);
			if (!part.has_value()) {
				DelGRFTownName(grfid);
				DisableGrf(*_cur_grfconfig, TXT_NEWGRF_INVALID_ID);
				return;
			}
			list.total_prob += part->probability;
			list.parts.push_back(std::move(*part));
		}
		grfmsg(6, "FeatureTownName: part %d, total probability %d", number, list.total_prob);
	}
	names.definitions[definition] = std::move(lists);
	if (is_style && names.styles.size() < MAX_DEFINITIONS) names.styles.push_back({definition, style_name});
}

void CleanUpGRFTownNames() { _grf_town_names.clear(); }

std::vector<StringID> GetGRFTownNameList()
{
	std::vector<StringID> list;
	for (const std::unique_ptr<GRFTownName> &names : _grf_town_names) {
		for (const GRFTownName::Style &style : names->styles) list.push_back(style.name);
	}
	return list;
}

uint32_t GetGRFTownNameId(int index) { return FindStyle(index).grfid; }
uint16_t GetGRFTownNameType(int index) { return FindStyle(index).type; }
bool HasGRFTownName(uint32_t grfid) { return GetGRFTownName(grfid) != nullptr; }

std::string GRFTownNameGenerate(uint32_t grfid, uint16_t style, uint32_t seed)
{
	const GRFTownName *names = GetGRFTownName(grfid);
	if (names == nullptr || style >= names->styles.size()) return {};
	NameMaker maker{.names = *names, .seed = seed};
	maker.RandomPart(names->styles[style].definition);
	return maker.name;
}
