/**
 * Sorting arrays for scripts.
 */
#pragma once

#include "script/scrobject.h"

/**
 * Sorts in place, by a function of the script or, for null, as the operators compare. Equal elements may change places.
 * False after an error; the array then keeps the order that it had reached.
 */
bool ScrSort(ScrVM *v, ScrArray *array, const tagScrObject &compare);
