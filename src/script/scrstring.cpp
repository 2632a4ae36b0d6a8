#include "script/scrstring.h"

#include <algorithm>
#include <array>
#include <bit>

#include "script/scrstate.h"

namespace {

constexpr int32_t LONG_TEXT = 64; ///< from here on the hash that orders keys leaves bytes out

} // namespace

ScrString::ScrString(ScrSharedState *shared_state, std::string_view text, std::string_view rest, uint32_t full_hash)
	: ScrRefCounted(shared_state->NextNumber()),
	  _shared_state(shared_state),
	  _length(static_cast<int32_t>(text.size() + rest.size())),
	  _full_hash(full_hash),
	  _hash(_length < LONG_TEXT ? full_hash : 0)
{
	char *bytes = reinterpret_cast<char *>(this + 1);
	*std::copy(rest.begin(), rest.end(), std::copy(text.begin(), text.end(), bytes)) = '\0';
}

ScrString *ScrString::Create(ScrSharedState *shared_state, std::string_view text, std::string_view rest)
{
	return shared_state->_string_table.Add(shared_state, text, rest);
}

ScrString *ScrString::Create(ScrSharedState *shared_state, const char *bytes, int32_t length)
{
	const size_t size = length < 0 ? std::strlen(bytes) : static_cast<size_t>(length);
	return shared_state->_string_table.Add(shared_state, {bytes, size});
}

void ScrString::Release() { _shared_state->_string_table.Remove(this); }

int32_t ScrString::Next(const tagScrObject &position, ScrObjectPtr &key, ScrObjectPtr &value) const
{
	const int32_t index = TranslateIndex(position);
	if (index < 0 || index >= _length) return -1;
	key = index;
	value = int32_t{static_cast<signed char>(Text()[index])};
	return index + 1;
}

namespace {

uint32_t AddToHash(uint32_t hash, std::string_view text)
{
#pragma GCC unroll 4
	for (const char byte : text) {
		hash ^= (hash << 5) + (hash >> 2) + static_cast<uint16_t>(static_cast<signed char>(byte));
	}
	return hash;
}

/** Hashes a text in blocks, since a script may make it many megabytes long. */
class BlockHash {
public:
	/** Adds the whole blocks of a text, and returns what is left of it. */
	std::string_view Add(std::string_view text)
	{
		Lanes lanes = _lanes; // in registers, as the members wouldn't be
		for (; text.size() >= BLOCK; text.remove_prefix(BLOCK)) AddBlock(lanes, text.data());
		_lanes = lanes;
		return text;
	}

	/** Adds a block that begins with `start` and goes on in `rest`, from which it is taken; zeros fill it up. */
	void AddSeam(std::string_view start, std::string_view &rest)
	{
		if (start.empty()) return;
		char block[BLOCK] = {};
		const size_t taken = rest.copy(std::copy(start.begin(), start.end(), block), BLOCK - start.size());
		rest.remove_prefix(taken);
		AddBlock(_lanes, block);
	}

	uint32_t Finish(size_t size) const
	{
		constexpr uint32_t FACTOR = 0x9E3779B1;
		uint32_t hash = static_cast<uint32_t>(size);
		for (const uint32_t lane : _lanes) {
			hash = (hash ^ lane) * FACTOR;
			hash ^= hash >> 15;
		}
		return hash;
	}

private:
	using Lanes = std::array<uint32_t, 8>;
	static constexpr size_t BLOCK = sizeof(Lanes);

	static void AddBlock(Lanes &lanes, const char *bytes)
	{
		Lanes words;
		std::memcpy(words.data(), bytes, BLOCK);
		/* A factor of 5 is a shift and an addition: processors do that to all lanes at once. */
#pragma GCC unroll 8
		for (size_t n = 0; n < lanes.size(); n++) lanes[n] = std::rotl(lanes[n] ^ words[n], 13) * 5;
	}

	Lanes _lanes = {1, 2, 3, 4, 5, 6, 7, 8};
};

} // namespace

uint32_t StringTable::Hash(std::string_view text, std::string_view rest)
{
	const size_t size = text.size() + rest.size();
	const size_t read = size / ((size >> 5) | 1);
	const uint32_t hash = AddToHash(static_cast<uint32_t>(size), text.substr(0, read));
	return read <= text.size() ? hash : AddToHash(hash, rest.substr(0, read - text.size()));
}

uint32_t StringTable::FullHash(std::string_view text, std::string_view rest)
{
	const size_t size = text.size() + rest.size();
	if (size < LONG_TEXT) return AddToHash(AddToHash(static_cast<uint32_t>(size), text), rest);
	BlockHash hash;
	hash.AddSeam(hash.Add(text), rest);
	std::string_view nothing;
	hash.AddSeam(hash.Add(rest), nothing);
	return hash.Finish(size);
}

ScrString *StringTable::Add(ScrSharedState *shared_state, std::string_view text, std::string_view rest)
{
	const uint32_t hash = FullHash(text, rest);
	const size_t size = text.size() + rest.size();
	size_t links = size / 16;
	for (ScrString *string = Bucket(hash); string != nullptr; string = string->_next, links++) {
		if (string->_full_hash != hash || static_cast<size_t>(string->_length) != size) continue;
		links += size / 16;
		const char *bytes = string->Text();
		if (std::string_view(bytes, text.size()) == text &&
			std::string_view(bytes + text.size(), rest.size()) == rest) {
			shared_state->_account.Charge(links);
			return string;
		}
	}
	shared_state->_account.Charge(links);

	ScrString *string = ScrNew<ScrString>(size + 1, shared_state, text, rest, hash);
	string->_next = std::exchange(Bucket(hash), string);
	if (++_string_count > _string_buckets.size()) Resize(_string_buckets.size() * 2);
	return string;
}

void StringTable::Resize(size_t bucket_count)
{
	scrvector<ScrString *> old = std::exchange(_string_buckets, scrvector<ScrString *>(bucket_count));
	for (ScrString *string : old) {
		while (string != nullptr) {
			ScrString *next = string->_next;
			string->_next = std::exchange(Bucket(string->_full_hash), string);
			string = next;
		}
	}
}

void StringTable::Remove(ScrString *string)
{
	for (ScrString **link = &Bucket(string->_full_hash); *link != nullptr; link = &(*link)->_next) {
		if (*link != string) continue;
		*link = string->_next;
		_string_count--;
		ScrDelete(string, static_cast<size_t>(string->_length) + 1);
		return;
	}
}
