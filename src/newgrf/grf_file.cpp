/** What a file has before it defines anything. */
#include "newgrf/grf_file.h"

#include "industry/industrytype.h"
#include "newgrf/grf_config.h"
#include "newgrf/station_spec.h"
#include "town/house.h"

GRFLoadedFeatures _loaded_newgrf_features;
uint8_t _misc_grf_features = 0;

GRFFile::GRFFile()
{
	// Zero-filled entries would read as a real power of two, so untouched prices need their own
	// mark.
	this->price_base_multipliers.fill(INVALID_PRICE_MODIFIER);
	this->railtype_map.fill(INVALID_RAILTYPE);
	// These four types start out standing for themselves; all other entries stay invalid.
	for (RailType type : {RAILTYPE_RAIL, RAILTYPE_ELECTRIC, RAILTYPE_MONORAIL, RAILTYPE_MAGLEV}) {
		this->railtype_map[type] = type;
	}
}

GRFFile::~GRFFile() = default;

std::string GetAddonName(const GRFFile *file)
{
	const GRFConfig *config = file != nullptr ? GetGRFConfig(file->grfid) : nullptr;
	return config != nullptr ? config->name : std::string();
}
