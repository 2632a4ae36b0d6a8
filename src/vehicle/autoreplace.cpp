/** The replacement rules' pool. */
#include "vehicle/autoreplace.h"

EngineRenewPool _enginerenew_pool("EngineRenew");

void InitializeEngineRenews() { _enginerenew_pool.CleanPool(); }
