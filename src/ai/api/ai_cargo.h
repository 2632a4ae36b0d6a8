#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "ai/ai_object.h"
#include "ai/script_class.h"
#include "base/money.h"
#include "cargo/cargotype.h"

/** What is carried. Cargos have numbers from 0 to 31, which differ between climates and add-ons. */
class AICargo : public AIObject {
public:
	static const ApiClass script_class;

	/** What vehicles ask of a cargo. A cargo can have several classes, which are added up. */
	enum CargoClass : int32_t {
		CC_PASSENGERS = ::CC_PASSENGERS,
		CC_MAIL = ::CC_MAIL,
		CC_EXPRESS = ::CC_EXPRESS,   ///< goods in a hurry, which aircraft and fast vehicles carry
		CC_ARMOURED = ::CC_ARMOURED, ///< valuables
		CC_BULK = ::CC_BULK,         ///< what is poured, such as coal
		CC_PIECE_GOODS = ::CC_PIECE_GOODS,
		CC_LIQUID = ::CC_LIQUID,
		CC_REFRIGERATED = ::CC_REFRIGERATED, ///< needs to be kept cool
		CC_HAZARDOUS = ::CC_HAZARDOUS,
		CC_COVERED = ::CC_COVERED, ///< needs a roof
	};

	/** What a cargo does for towns. */
	enum TownEffect : int32_t {
		TE_NONE = ::TE_NONE,
		TE_PASSENGERS = ::TE_PASSENGERS,
		TE_MAIL = ::TE_MAIL,
		TE_GOODS = ::TE_GOODS,
		TE_WATER = ::TE_WATER, ///< towns in the desert need it to grow
		TE_FOOD = ::TE_FOOD,   ///< towns in the desert and on snow need it to grow
	};

	/** Whether there is such a cargo. `AICargoList` lists them. */
	static bool IsValidCargo(CargoID cargo_type);
	/** The four letters by which a cargo is known in all climates, such as "COAL"; null when it isn't valid. */
	static std::optional<std::string> GetCargoLabel(CargoID cargo_type);
	/** Whether a cargo is freight, which makes trains heavier in some games. */
	static bool IsFreight(CargoID cargo_type);
	/** Whether a cargo is of a class, or of one of several that are added up: the `CC_` constants. */
	static bool HasCargoClass(CargoID cargo_type, int32_t cargo_class);
	/** What a cargo does for towns: one of the `TE_` constants. */
	static TownEffect GetTownEffect(CargoID cargo_type);
	/** What one unit earns that is carried over so many tiles in so many days; -1 when it isn't valid. */
	static Money GetCargoIncome(CargoID cargo_type, uint32_t distance, uint32_t days_in_transit);
};
