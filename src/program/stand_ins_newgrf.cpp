/**
 * Stand-ins for add-ons: none is installed.
 */
#include "newgrf/grf_config.h"
#include "program/stand_in.h"

STAND_IN bool FillGRFDetails(GRFConfig *config, bool)
{
	config->status = GRF_STATUS_NOT_FOUND;
	return false;
}
STAND_IN std::string GRFBuildParamList(const GRFConfig &) { return ""; }
