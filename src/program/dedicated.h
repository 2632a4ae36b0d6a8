/**
 * Servers without a player.
 */
#pragma once

/** Continues in the background and writes to the log file from now on; the process in front ends. */
void DedicatedFork();
