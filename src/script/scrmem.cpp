#include "script/scrmem.h"

#include <cstdlib>

#include "base/log.h"

namespace {

ScrAccount _unowned; // blocks that belong to no engine, such as the engines themselves
ptrdiff_t _total = 0;

/** New memory is found, filled, and given back one day. */
void BookDelay(size_t bytes)
{
	constexpr int64_t BLOCK = 8;
	constexpr size_t BYTES_IN_AN_INSTRUCTION = 256;
	_scr_account->Delay(BLOCK + static_cast<int64_t>(bytes / BYTES_IN_AN_INSTRUCTION));
}

void Book(ptrdiff_t bytes)
{
	_total += bytes;
	_scr_account->memory_used += bytes;
	if (_scr_account->memory_used > _scr_account->memory_limit) _scr_account->alarm = true;
}

void *Checked(void *block, size_t size)
{
	if (block == nullptr && size != 0) error("Out of memory. Cannot allocate %zu bytes for a script", size);
	return block;
}

} // namespace

ScrAccount *_scr_account = &_unowned;

void *scr_vm_malloc(size_t size)
{
	Book(static_cast<ptrdiff_t>(size));
	BookDelay(size);
	return Checked(std::malloc(size), size);
}

void *scr_vm_realloc(void *block, size_t old_size, size_t size)
{
	Book(static_cast<ptrdiff_t>(size) - static_cast<ptrdiff_t>(old_size));
	return Checked(std::realloc(block, size), size);
}

void scr_vm_free(void *block, size_t size)
{
	Book(-static_cast<ptrdiff_t>(size));
	std::free(block);
}

size_t ScrMemoryInUse() { return static_cast<size_t>(_total); }
