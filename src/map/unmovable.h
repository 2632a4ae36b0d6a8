/**
 * What the rest of the game asks of objects.
 */
#pragma once

struct Company;

/** Lets a company's headquarters grow with its rating; it never shrinks. */
void UpdateCompanyHQ(const Company *c, unsigned score);
/** World generation: transmitters and lighthouses. */
void GenerateUnmovables();
