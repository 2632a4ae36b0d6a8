/** Memory that the machine doesn't have. */
#pragma once

#include <cstddef>

/** How many bytes were asked for when the last `std::bad_alloc` was thrown for want of memory; 0: never. */
size_t GetFailedAllocation();
