/** The slots of cargo types. */
#include "cargo/cargotype.h"

#include "text/names.h"

CargoSpec CargoSpec::array[NUM_CARGO];
CargoTypes _cargo_mask;

CargoTexts GetCargoTexts(uint8_t cargo)
{
	if (cargo >= NUM_CARGO) return {};
	return {CargoSpec::Get(cargo)->units_volume, CargoSpec::Get(cargo)->quantifier};
}
