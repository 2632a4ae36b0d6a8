/**
 * The best companies.
 */
#pragma once

/** What a company has reached when the game's years are over. */
void ShowEndGameChart();
/** A table with one place marked, or none with -1. */
void ShowHighscoreTable(int table, int rank = -1);
