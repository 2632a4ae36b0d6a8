/** The slots of cargo types. */
#include "cargo/cargotype.h"

CargoSpec CargoSpec::array[NUM_CARGO];
CargoTypes _cargo_mask;
