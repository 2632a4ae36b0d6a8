/** The pool of subsidies. */
#include "cargo/subsidy.h"

SubsidyPool _subsidy_pool("Subsidy");

void InitializeSubsidies() { _subsidy_pool.CleanPool(); }
