/*
 * Refuses to save or load script closures; a failed load leaves the object pointer untouched.
 */
#include "program/stand_in.h"
#include "script/scrclosure.h"

STAND_IN bool ScrClosure::Save(ScrVM *, void *, ScrWriteFunction) const { return false; }
STAND_IN bool ScrClosure::Load(ScrVM *, void *, ScrReadFunction, ScrObjectPtr &) { return false; }
