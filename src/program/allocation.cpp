/**
 * The program's own `new`, which remembers what it couldn't get. The exception doesn't tell, and whoever reads that
 * there is no memory left wants to know whether one byte or a thousand million were missing.
 */
#include "program/allocation.h"

#include <algorithm>
#include <cstdlib>
#include <new>

static size_t _failed_allocation = 0;

size_t GetFailedAllocation() { return _failed_allocation; }

#ifndef __SANITIZE_ADDRESS__ // which has its own for all forms of `new`, and tells the size, too

void *operator new(size_t size)
{
	void *memory = std::malloc(std::max<size_t>(size, 1));
	if (memory != nullptr) return memory;
	_failed_allocation = size;
	throw std::bad_alloc();
}

void operator delete(void *memory) noexcept { std::free(memory); }
void operator delete(void *memory, size_t) noexcept { std::free(memory); }

#endif
