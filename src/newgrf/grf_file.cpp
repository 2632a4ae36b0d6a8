#include "newgrf/grf_file.h"

GRFLoadedFeatures _loaded_newgrf_features;
uint8_t _misc_grf_features = 0;
