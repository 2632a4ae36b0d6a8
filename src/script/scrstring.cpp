/*
 * Keeps each text of an engine only once. Both ways to create a string lead to StringTable::Add,
 * which hashes the text, looks through one bucket, and allocates only if no living string has the
 * same bytes. When a string is released, it takes itself out of the table and is freed. The
 * buckets are chains that all end in the shared link `_end`, and their number doubles when there
 * are more strings than buckets.
 */
#include "script/scrstring.h"

#include <algorithm>
#include <array>
#include <bit>

#include "script/scrstate.h"

namespace {

constexpr size_t LONG_TEXT = 64; ///< from here on the hash that orders keys leaves bytes out

} // namespace

// Below LONG_TEXT, StringTable::Hash reads all bytes and gives the same number as the full hash,
// which can therefore serve as both.
ScrString::ScrString(ScrSharedState *shared_state, size_t length, uint32_t full_hash)
	: ScrRefCounted(shared_state->NextNumber()),
	  ScrStringLink{nullptr, full_hash},
	  _shared_state(shared_state),
	  length(static_cast<int32_t>(length)),
	  hash(length < LONG_TEXT ? full_hash : 0)
{
}

ScrString *ScrString::Create(ScrSharedState *shared_state, std::string_view text)
{
	return shared_state->_string_table.Add(shared_state, text);
}

ScrString *ScrString::Create(ScrSharedState *shared_state, const char *bytes, int32_t length)
{
	// A negative length means that the text ends at its first zero byte.
	const size_t size = length < 0 ? std::strlen(bytes) : static_cast<size_t>(length);
	return shared_state->_string_table.Add(shared_state, {bytes, size});
}

void ScrString::Release() { this->_shared_state->_string_table.Remove(this); }

int32_t ScrString::Next(const tagScrObject &position, ScrObjectPtr &key, ScrObjectPtr &value) const
{
	const int32_t index = TranslateIndex(position);
	if (index < 0 || index >= this->length) return -1;
	key = index;
	// Bytes count as signed: 0xFF gives -1.
	value = int32_t{static_cast<signed char>(this->Text()[index])};
	return index + 1;
}

namespace {

uint32_t AddToHash(uint32_t hash, std::string_view text)
{
#pragma GCC unroll 4
	for (const char byte : text) {
		// Works byte by byte from the hash so far, so hashing "ab" and then "c" gives the same as
		// "abc" in one go.
		hash ^= (hash << 5) + (hash >> 2) + static_cast<uint16_t>(static_cast<signed char>(byte));
	}
	return hash;
}

/** Hashes a long text in blocks, since a script may make it many megabytes long. Zeros fill up the last one. */
uint32_t HashBlocks(std::string_view text, std::string_view rest)
{
	constexpr uint32_t FACTOR = 0x9E3779B1;
	using Block = std::array<uint32_t, 8>;
	Block lanes = {1, 2, 3, 4, 5, 6, 7, 8};
	const auto add = [&lanes](const char *bytes) {
		Block words;
		std::memcpy(words.data(), bytes, sizeof(Block));
		/* A factor of 5 is a shift and an addition: processors do that to all lanes at once. */
#pragma GCC unroll 8
		for (size_t n = 0; n < lanes.size(); n++) lanes[n] = std::rotl(lanes[n] ^ words[n], 13) * 5;
	};

	// The length goes in as well, or a text would hash like the same text with zero bytes behind
	// it.
	uint32_t hash = static_cast<uint32_t>(text.size() + rest.size());
	for (;;) {
		for (; text.size() >= sizeof(Block); text.remove_prefix(sizeof(Block))) add(text.data());
		if (text.empty() && rest.empty()) break;
		// The seam joins the end of `text` with the start of `rest`, so that the hash is that of
		// the joined text. With 40 and 50 bytes, one block comes from `text`, the seam takes 8 +
		// 24, and the last 26 are filled up with 6 zeros.
		char seam[sizeof(Block)] = {};
		const size_t taken = rest.copy(std::copy(text.begin(), text.end(), seam), sizeof(Block) - text.size());
		add(seam);
		text = rest.substr(taken);
		rest = {};
	}
	for (const uint32_t lane : lanes) {
		hash = (hash ^ lane) * FACTOR;
		hash ^= hash >> 15;
	}
	return hash;
}

} // namespace

uint32_t StringTable::Hash(std::string_view text)
{
	const size_t size = text.size();
	// Reads all of a text below 64 bytes, and only the start of a longer one: of 1000 bytes the
	// first 1000 / 31 = 32.
	return AddToHash(static_cast<uint32_t>(size), text.substr(0, size / ((size >> 5) | 1)));
}

/**
 * Whether a text is new beyond doubt. Most are, and most buckets hold less than three strings: one question about all
 * of them is answered the same way nearly every time, which processors count on.
 */
inline bool StringTable::IsNew(uint32_t full_hash, size_t &links)
{
	const ScrStringLink *const first = this->Bucket(full_hash);
	const ScrStringLink *const second = first->next;
	// Joined with `|` to make a single branch. A false alarm does no harm, as Find then compares
	// the texts.
	if ((first->full_hash == full_hash) | (second->full_hash == full_hash) | (second->next != &this->_end))
		return false;
	links += (first != &this->_end) + (second != &this->_end);
	return true;
}

/** The living string with a text, or null. */
ScrString *StringTable::Find(std::string_view text, std::string_view rest, uint32_t full_hash, size_t &links)
{
	const size_t size = text.size() + rest.size();
	for (ScrStringLink *link = this->Bucket(full_hash); link != &this->_end; link = link->next, links++) {
		ScrString *string = static_cast<ScrString *>(link);
		if (link->full_hash != full_hash || static_cast<size_t>(string->length) != size) continue;
		links += size / 16;
		// The sizes are equal, so a matching start and a matching end cover the whole string.
		if (string->View().starts_with(text) && string->View().ends_with(rest)) return string;
	}
	return nullptr;
}

ScrString *StringTable::Add(ScrSharedState *shared_state, std::string_view text, std::string_view rest)
{
	const size_t length = text.size() + rest.size();
	const uint32_t hash =
		length < LONG_TEXT ? AddToHash(AddToHash(static_cast<uint32_t>(length), text), rest) : HashBlocks(text, rest);
	size_t links = length / 16;
	ScrString *const known = this->IsNew(hash, links) ? nullptr : this->Find(text, rest, hash, links);
	// Charged for known texts too, and before the allocation, so that nothing is half made if this
	// throws.
	shared_state->_account.Charge(links);
	if (known != nullptr) return known;

	// One block holds the object, its text right behind it, and a closing zero.
	void *block = scr_vm_malloc(sizeof(ScrString) + length + 1);
	char *bytes = static_cast<char *>(block) + sizeof(ScrString);
	*std::copy(rest.begin(), rest.end(), std::copy(text.begin(), text.end(), bytes)) = '\0';
	ScrString *string = new (block) ScrString(shared_state, length, hash);
	string->next = std::exchange(this->Bucket(hash), string);
	if (++this->_string_count > this->_string_buckets.size()) this->Resize(this->_string_buckets.size() * 2);
	return string;
}

void StringTable::Resize(size_t bucket_count)
{
	// The new buckets have to be in place first, because Bucket looks into the current ones.
	scrvector<ScrStringLink *> old =
		std::exchange(this->_string_buckets, scrvector<ScrStringLink *>(bucket_count, &this->_end));
	for (ScrStringLink *link : old) {
		while (link != &this->_end) {
			// Read before the next line overwrites it with the new neighbour.
			ScrStringLink *next = link->next;
			link->next = std::exchange(this->Bucket(link->full_hash), link);
			link = next;
		}
	}
}

void StringTable::Remove(ScrString *string)
{
	// The string has to be in the table: the search does not stop at the end of the chain.
	ScrStringLink **link = &this->Bucket(string->full_hash);
	while (*link != string) link = &(*link)->next;
	*link = string->next;
	this->_string_count--;
	// The size has to name the text and its zero, which were allocated together with the object.
	ScrDelete(string, static_cast<size_t>(string->length) + 1);
}
