/**
 * Numbers the texts.
 *
 * Fixed numbers are taken first, with the texts that follow them; then every free text, again with its followers, takes
 * the first gap of its group that is long enough. Each group has room for more: a new text changes no other group's
 * header, and only sources that include its own are compiled again.
 */
#include "tools/catalogue/texts.h"

#include <algorithm>
#include <optional>

#include "base/string_func.h"

namespace catalogue {

/** Where free texts go: many numbers above have meanings of their own. */
static constexpr uint32_t FIRST_FREE = 0x0B80;
static constexpr uint32_t LAST_FREE = 0x1FFF;
static constexpr uint32_t GROUP_STEP = 32; ///< groups begin at multiples of this

/** Numbers under which the game never asks a language pack for a text. */
static constexpr struct {
	uint32_t first, last;
} NO_PACK_TEXTS[] = {
	{0x0000, 0x0000}, // no text
	{0x20C0, 0x27FF}, // town names
	{0x6017, 0x601F}, // marks in old default names
	{0x70E4, 0x7FFF}, // company names, languages, resolutions; names of old savegames
	{0xD400, 0xD7FF}, // add-on texts
	{0xE000, 0xFFFF}, // add-on texts, and no text at all
};

namespace {

/** Gives the numbers out. */
class Numbering {
public:
	/** Takes `count` numbers for a text, if nobody has them. */
	void Take(Text &text, uint32_t number)
	{
		if (number + text.count > 0x10000) throw SourceError(text.place, text.name + " lies above 0xFFFF");
		for (uint32_t n = number; n < number + text.count; n++) {
			if (this->owners[n] != nullptr) {
				throw SourceError(text.place, text.name + " has the same number as " + this->owners[n]->name);
			}
			this->owners[n] = &text;
			if (text.made) continue;
			for (const auto &range : NO_PACK_TEXTS) {
				if (n >= range.first && n <= range.last) {
					throw SourceError(text.place, text.name + " lies where the game looks for no text of a language");
				}
			}
		}
		text.number = static_cast<uint16_t>(number);
	}

	/** The first free number from `first` on with `length` free ones from there on. */
	uint32_t FindGap(uint32_t first, uint32_t length, const Place &place) const
	{
		uint32_t run = 0;
		for (uint32_t n = first; n <= LAST_FREE; n++) {
			run = this->owners[n] == nullptr ? run + 1 : 0;
			if (run == length) return n + 1 - length;
		}
		throw SourceError(place, "no free text number is left");
	}

private:
	std::vector<const Text *> owners = std::vector<const Text *>(0x10000);
};

} // namespace

/** The word behind TXT_, in small letters. */
static std::string ParseGroup(const std::string &name)
{
	std::string group = name.substr(4, name.find('_', 4) - 4);
	strtolower(group);
	return group;
}

/** Reads a cell such as "made 0x70EA+21"; nothing for a text whose number is found later. */
static std::optional<uint32_t> ParseTextNumber(std::string_view cell, Text &text)
{
	if (cell.starts_with("made ")) {
		text.made = true;
		cell = Trim(cell.substr(5));
	}
	if (cell == "auto" || cell.starts_with("after ")) return std::nullopt;

	size_t plus = cell.find('+');
	if (plus != std::string_view::npos) {
		uint32_t count = ParseNumber(cell.substr(plus + 1), text.place);
		if (count == 0 || count > 0xFFFF) throw SourceError(text.place, "a run of " + std::to_string(count) + " texts");
		text.count = static_cast<uint16_t>(count);
	}
	return ParseNumber(cell.substr(0, plus), text.place);
}

TextCatalogue::TextCatalogue(const std::string &path)
{
	Table table(path);
	std::vector<std::optional<uint32_t>> fixed;
	for (const Row &row : table.rows) {
		Text text{.name = row["name"], .parameters = row["parameters"], .shown = row["shown"], .place = row.place};
		if (!text.name.starts_with("TXT_")) throw SourceError(row.place, "a text's name begins with TXT_");
		if (!this->by_name.emplace(text.name, this->texts.size()).second) {
			throw SourceError(row.place, text.name + " is there twice");
		}
		text.group = ParseGroup(text.name);
		fixed.push_back(ParseTextNumber(row["number"], text));
		this->texts.push_back(std::move(text));
	}

	/* Who follows whom. A text has one follower; a ring of followers has no head and would stay without number. */
	std::vector<std::optional<size_t>> follower(this->texts.size());
	std::vector<bool> follows(this->texts.size());
	for (size_t i = 0; i < this->texts.size(); i++) {
		std::string_view cell = table.rows[i]["number"];
		if (!cell.starts_with("after ")) continue;
		auto head = this->by_name.find(Trim(cell.substr(6)));
		if (head == this->by_name.end())
			throw SourceError(table.rows[i].place, "there is no text " + std::string(cell.substr(6)));
		if (follower[head->second].has_value()) {
			throw SourceError(table.rows[i].place,
				this->texts[*follower[head->second]].name + " follows " + head->first + " already");
		}
		follower[head->second] = i;
		follows[i] = true;
	}

	Numbering numbering;
	size_t numbered = 0;
	auto number_chain = [&](size_t head, uint32_t number) {
		for (std::optional<size_t> i = head; i.has_value(); i = follower[*i]) {
			numbering.Take(this->texts[*i], number);
			number += this->texts[*i].count;
			numbered++;
		}
	};
	for (size_t i = 0; i < this->texts.size(); i++) {
		if (fixed[i].has_value()) number_chain(i, *fixed[i]);
	}
	std::string group;
	uint32_t group_start = FIRST_FREE, end = FIRST_FREE;
	for (size_t i = 0; i < this->texts.size(); i++) {
		if (fixed[i].has_value() || follows[i]) continue;
		const Text &text = this->texts[i];
		if (text.group != group) {
			group = text.group;
			group_start = (end + GROUP_STEP - 1) / GROUP_STEP * GROUP_STEP;
		}
		uint32_t length = 0;
		for (std::optional<size_t> f = i; f.has_value(); f = follower[*f]) length += this->texts[*f].count;
		const uint32_t number = numbering.FindGap(group_start, length, text.place);
		number_chain(i, number);
		end = std::max(end, number + length);
	}
	if (numbered != this->texts.size()) throw SourceError({path, 0}, "texts follow each other in a ring");
}

const Text *TextCatalogue::Find(std::string_view name) const
{
	auto found = this->by_name.find(name);
	return found == this->by_name.end() ? nullptr : &this->texts[found->second];
}

} // namespace catalogue
