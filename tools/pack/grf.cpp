#include "grf.h"

#include <algorithm>
#include <cassert>

namespace pack {

namespace {

constexpr int PSEUDO_RECORD = 0xFF;

/** Bit 0 marks compressed pixels; bit 1 tells that the record's size counts them as stored, so readers skip at once. */
constexpr int PICTURE_TYPE = 0x03;

constexpr int PICTURE_HEADER = 8; ///< bytes of a record before its pixels, from the type on

constexpr size_t MAX_DISTANCE = 2047;
constexpr size_t MAX_MATCH = 16;
constexpr size_t MIN_MATCH = 3;      ///< a reference takes two bytes
constexpr size_t MAX_LITERALS = 127; ///< 128 has a code too, but not every reader of land shapes knows it
constexpr int MAX_TRIES = 64;

constexpr size_t HASH_SIZE = 4096;

size_t Hash(const uint8_t *bytes)
{
	return (bytes[0] * 2654435761u ^ bytes[1] * 40503u ^ bytes[2] * 69069u) % HASH_SIZE;
}

/** Finds earlier occurrences of the next bytes; chains of places that begin with the same three. */
class Matcher {
public:
	explicit Matcher(std::span<const uint8_t> data) : data(data), first(HASH_SIZE, -1), earlier(data.size(), -1) {}

	struct Match {
		size_t length = 0, distance = 0;
	};

	Match Find(size_t place) const
	{
		Match best;
		if (place + MIN_MATCH > this->data.size()) return best;
		const size_t limit = std::min(MAX_MATCH, this->data.size() - place);
		int tries = MAX_TRIES;
		for (int from = this->first[Hash(&this->data[place])]; from >= 0 && tries-- > 0; from = this->earlier[from]) {
			const size_t distance = place - from;
			if (distance > MAX_DISTANCE) break;
			size_t length = 0;
			while (length < limit && this->data[from + length] == this->data[place + length]) length++;
			if (length <= best.length) continue;
			best = {length, distance};
			if (length == limit) break;
		}
		return best.length < MIN_MATCH ? Match{} : best;
	}

	void Remember(size_t place)
	{
		if (place + MIN_MATCH > this->data.size()) return;
		int &head = this->first[Hash(&this->data[place])];
		this->earlier[place] = head;
		head = static_cast<int>(place);
	}

private:
	std::span<const uint8_t> data;
	std::vector<int> first;
	std::vector<int> earlier;
};

} // namespace

std::vector<uint8_t> Compress(std::span<const uint8_t> data)
{
	Record out;
	Matcher matcher(data);
	size_t literals = 0; ///< bytes before `place` that are not written yet
	const auto write_literals = [&](size_t end) {
		if (literals == 0) return;
		out.Byte(static_cast<int>(literals)).Raw(data.subspan(end - literals, literals));
		literals = 0;
	};
	for (size_t place = 0; place < data.size();) {
		const auto [length, distance] = matcher.Find(place);
		if (length == 0) {
			matcher.Remember(place++);
			if (++literals == MAX_LITERALS) write_literals(place);
			continue;
		}
		write_literals(place);
		out.Byte(-static_cast<int>(length) * 8 | static_cast<int>(distance >> 8)).Byte(static_cast<int>(distance));
		for (size_t end = place + length; place < end; place++) matcher.Remember(place);
	}
	write_literals(data.size());
	return out.bytes;
}

GrfFile::GrfFile(Kind kind)
{
	if (kind == Kind::ADD_ON) this->out.Word(4).Byte(PSEUDO_RECORD).Dword(0);
}

void GrfFile::Picture(const PictureFrame &frame, std::span<const uint8_t> pixels)
{
	assert(frame.height <= 255 && pixels.size() == static_cast<size_t>(frame.width) * frame.height);
	const std::vector<uint8_t> packed = Compress(pixels);
	assert(packed.size() + PICTURE_HEADER <= 0xFFFF);
	this->out.Word(static_cast<int>(packed.size()) + PICTURE_HEADER).Byte(PICTURE_TYPE);
	this->out.Byte(frame.height).Word(frame.width).Word(frame.x).Word(frame.y).Raw(packed);
}

void GrfFile::ColourMap(const std::array<uint8_t, 256> &map)
{
	this->out.Word(257).Byte(PSEUDO_RECORD).Byte(0).Raw(map);
}

void GrfFile::Action(const Record &action)
{
	assert(!action.bytes.empty() && action.bytes.size() <= 0xFFFF);
	this->out.Word(static_cast<int>(action.bytes.size())).Byte(PSEUDO_RECORD).Raw(action.bytes);
}

void GrfFile::Information(std::string_view grf_id, std::string_view name, std::string_view description, int version)
{
	assert(grf_id.size() == 4);
	this->Action(Record{0x08, version}.Raw(grf_id).Text(name).Text(description));
}

std::vector<uint8_t> GrfFile::Bytes() const
{
	Record whole = this->out;
	return whole.Word(0).bytes;
}

} // namespace pack
