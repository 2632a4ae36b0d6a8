/**
 * The best companies.
 */
#pragma once

/** What a company has reached when the game's years are over. */
void ShowEndGameChart();
