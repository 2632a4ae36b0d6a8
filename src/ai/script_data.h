/**
 * Values of scripts as bytes, in which form savegames hold what a script wants to remember.
 *
 * A byte tells the kind of a value: numbers, texts and yes or no follow it; arrays and tables hold more values up to a
 * last byte of their own. Invariant: what is read ends where its bytes end, whatever they say.
 */
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "script/scrobject.h"
#include "script/scrtable.h"

/** Calls a function with key and value of each slot, in the order in which scripts see them. */
template <class Function>
void ForEachSlot(const ScrTable &table, const Function &function)
{
	ScrObjectPtr key, value;
	tagScrObject position;
	for (int32_t next; (next = table.Next(false, position, key, value)) != -1; position = tagScrObject::Of(next)) {
		function(key, value);
	}
}

/** Throws a ScriptError when the value isn't a table, or holds something that can't be saved. */
std::vector<uint8_t> PackScriptData(const tagScrObject &value);

/** Pushes the table again, and returns whether the bytes hold one; else nothing is pushed. */
bool PushScriptData(ScrVM *v, std::span<const uint8_t> bytes);
