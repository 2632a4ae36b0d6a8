/** Which program this is: the build tells. */
#include "base/version.h"

const char _quarvex_revision[] = QUARVEX_VERSION;
const char _quarvex_build_date[] = __DATE__;
const uint8_t _quarvex_revision_modified = 0;
