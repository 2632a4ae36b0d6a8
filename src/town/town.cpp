/** The pool of towns, and the table of house types. */
#include "town/town.h"

#include "base/random_func.h"
#include "town/house.h"
#include "town/town_func.h"

TownPool _town_pool("Town");
TownID _new_town_id;

void InitializeTowns() { _town_pool.CleanPool(); }

Town *Town::GetRandom() { return RandomObject<Town>(); }
