/**
 * Tells what a script error leaves behind, through the engine's print function.
 */
#pragma once

#include "script/scrtypes.h"

/** Makes the two handlers below those of the engine and of the machine. */
void scrstd_seterrorhandlers(ScrVM *v);

/** A path from the folder of scripts on, which leaves room for what is wrong there. */
const char *scrstd_shortensource(const char *source);

/** The functions in progress with their lines, and the locals of the innermost ten. */
void scrstd_printcallstack(ScrVM *v);

void _scrstd_compiler_error(ScrVM *v, const char *message, const char *source_name, int32_t line, int32_t column);
int32_t _scrstd_aux_printerror(ScrVM *v);
