/**
 * The samples of the chosen set of sounds.
 *
 * A set has one file with a table of all its sounds. The file stays open, for a sound is read each time it is played.
 */
#pragma once

/** Looks up anew where in the file the sounds lie. */
void InitializeSound();
