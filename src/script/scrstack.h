/**
 * How host functions and the embedding interface read the stack, and how they end.
 *
 * Indexes count as scrapi.h tells. What may have dropped an object ends with ScrDone or with an error: both let out
 * what a release hook has thrown.
 */
#pragma once

#include "script/scrapi.h"
#include "script/scrvm.h"

/** The value at an index. Whatever pushes or calls may move it. */
inline ScrObjectPtr &ScrValueAt(ScrVM *v, int32_t idx) { return idx > 0 ? v->Register(idx - 1) : v->GetUp(idx); }

/** Reads a value that must have that type; false after an error that names both types. */
bool ScrExpect(ScrVM *v, int32_t idx, tagScrObjectType type, tagScrObject &value);

/** False after an error: the current frame holds fewer values. */
bool ScrHasValues(ScrVM *v, int32_t count);

/** The error of an array or table with so many elements that has refused to grow. */
int32_t ScrFailToGrow(ScrVM *v, int32_t elements);

inline int32_t ScrDone(ScrVM *v)
{
	v->_shared_state->ThrowKept();
	return SCR_OK;
}
