/**
 * Strings, and the table that makes equal strings one object.
 *
 * A string never changes. Two living strings with the same bytes are the same object, so comparing them for equality is
 * comparing pointers. Each carries two hashes: scripts see the order of table keys, which goes by one that reads only
 * the beginning of long texts; the other tells long texts apart that begin alike, and finds them here.
 */
#pragma once

#include <cstring>
#include <string_view>

#include "script/scrmem.h"
#include "script/scrobject.h"

/** A string's place in its bucket of the string table. */
struct ScrStringLink {
	ScrStringLink *next;
	uint32_t full_hash; ///< of all bytes
};

/** The bytes and a final NUL lie behind the object, in the same block. */
class ScrString final : public ScrRefCounted, public ScrStringLink {
public:
	static constexpr tagScrObjectType TYPE = SCRT_STRING;

	/** The string for these bytes; a negative length means up to the first NUL. */
	static ScrString *Create(ScrSharedState *shared_state, const char *bytes, int32_t length = -1);
	static ScrString *Create(ScrSharedState *shared_state, std::string_view text);
	void Release() override;

	const char *Text() const { return reinterpret_cast<const char *>(this + 1); }
	std::string_view View() const { return {this->Text(), static_cast<size_t>(this->length)}; }

	/** Orders table keys. */
	uint32_t Hash() const;

	/** One step of an iteration over the bytes, which are signed: returns the next position, or -1 at the end. */
	int32_t Next(const tagScrObject &position, ScrObjectPtr &key, ScrObjectPtr &value) const;

	ScrSharedState *const _shared_state;
	const int32_t length;

private:
	friend class StringTable;

	/** Leaves the text as it lies in the block. */
	ScrString(ScrSharedState *shared_state, size_t length, uint32_t full_hash);

	mutable uint32_t hash; ///< of Hash(); 0 until somebody asks, since few long texts become keys
};

/** Holds every living string of an engine. */
class StringTable {
public:
	StringTable() : _string_buckets(4, &this->_end) {}
	StringTable(const StringTable &) = delete;
	StringTable &operator=(const StringTable &) = delete;

	/** The string for a text, which may come in two pieces. */
	ScrString *Add(ScrSharedState *shared_state, std::string_view text, std::string_view rest = {});
	void Remove(ScrString *string);
	void Resize(size_t bucket_count);

	/** Reads all of a short text, but only the beginning of a long one. It decides in which order scripts see keys. */
	static uint32_t Hash(std::string_view text);

	scrvector<ScrStringLink *> _string_buckets; ///< a power of two of them
	size_t _string_count = 0;

private:
	bool IsNew(uint32_t full_hash, size_t &links);
	ScrString *Find(std::string_view text, std::string_view rest, uint32_t full_hash, size_t &links);
	ScrStringLink *&Bucket(uint32_t hash) { return this->_string_buckets[hash & (this->_string_buckets.size() - 1)]; }

	/** Ends every bucket: whoever looks ahead need not ask whether there is a string. */
	ScrStringLink _end = {&this->_end, 0};
};

inline uint32_t ScrString::Hash() const
{
	if (this->hash == 0) [[unlikely]]
		this->hash = StringTable::Hash(this->View());
	return this->hash;
}
