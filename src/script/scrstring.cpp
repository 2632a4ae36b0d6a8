#include "script/scrstring.h"

#include "script/scrstate.h"

ScrString::ScrString(ScrSharedState *shared_state, std::string_view text, std::string_view rest, uint32_t hash)
	: ScrRefCounted(shared_state->NextNumber()),
	  _shared_state(shared_state),
	  _length(static_cast<int32_t>(text.size() + rest.size())),
	  _hash(hash)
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

} // namespace

uint32_t StringTable::Hash(std::string_view text, std::string_view rest)
{
	const size_t size = text.size() + rest.size();
	const size_t read = size / ((size >> 5) | 1);
	const uint32_t hash = AddToHash(static_cast<uint32_t>(size), text.substr(0, read));
	return read <= text.size() ? hash : AddToHash(hash, rest.substr(0, read - text.size()));
}

ScrString *StringTable::Add(ScrSharedState *shared_state, std::string_view text, std::string_view rest)
{
	const uint32_t hash = Hash(text, rest);
	const size_t size = text.size() + rest.size();
	size_t links = size / 16;
	for (ScrString *string = Bucket(hash); string != nullptr; string = string->_next, links++) {
		if (string->_hash != hash || static_cast<size_t>(string->_length) != size) continue;
		const std::string_view other = string->View();
		links += size / 16;
		if (other.substr(0, text.size()) == text && other.substr(text.size()) == rest) {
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
			string->_next = std::exchange(Bucket(string->_hash), string);
			string = next;
		}
	}
}

void StringTable::Remove(ScrString *string)
{
	for (ScrString **link = &Bucket(string->_hash); *link != nullptr; link = &(*link)->_next) {
		if (*link != string) continue;
		*link = string->_next;
		_string_count--;
		ScrDelete(string, static_cast<size_t>(string->_length) + 1);
		return;
	}
}
