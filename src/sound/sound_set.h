/**
 * The samples of the chosen set of sounds.
 */
#pragma once

/** Reads them again. */
void InitializeSound();
