/**
 * Checks of compiled functions that come from outside.
 *
 * The virtual machine takes operands as they are: whatever the compiler has made stays within its function's registers,
 * tables and instructions. This check promises the same of a function that was read from a file.
 */
#pragma once

class ScrFunctionProto;

/** What is wrong with a function, its nested functions being right; null when nothing is. */
const char *FindFault(const ScrFunctionProto &function);
