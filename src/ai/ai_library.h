#pragma once

#include <cstdint>

class ScrVM;

/**
 * The function `import` of scripts: gives back a library's class, and derives another from it with the name that the
 * script wants. Each script runs a library once.
 */
int32_t ImportLibrary(ScrVM *v);
