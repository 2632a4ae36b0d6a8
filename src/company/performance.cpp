/** The parts of the companies' ratings. */
#include "company/performance.h"

int32_t _score_part[MAX_COMPANIES][SCORE_END];
