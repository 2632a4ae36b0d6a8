/**
 * The two random generators.
 */
#include "base/random_func.h"

// Holds both generators' states and starts them from one seed.
Randomizer _random;
Randomizer _interactive_random;

void SetRandomSeed(uint32_t seed)
{
	_random.SetSeed(seed);
	_interactive_random.SetSeed(seed * 0x1234567);
}
