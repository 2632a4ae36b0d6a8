/**
 * Stand-ins for cargo: nothing is paid.
 */
#include "cargo/cargopacket.h"
#include "cargo/cargopayment.h"
#include "cargo/subsidy.h"
#include "program/stand_in.h"

// Lets payments end without settling anything; InvalidateAllFrom leaves packets with the source
// they had, and no subsidy cache is rebuilt.
STAND_IN CargoPayment::~CargoPayment() {}
STAND_IN void RebuildSubsidisedSourceAndDestinationCache() {}
STAND_IN void CargoPacket::InvalidateAllFrom(SourceType, SourceID) {}
