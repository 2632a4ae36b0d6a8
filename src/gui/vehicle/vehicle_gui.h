/**
 * What all windows with vehicles share.
 */
#pragma once

/** Forgets how lists of vehicles were sorted. */
void InitializeGUI();
