/** The pool of cargo packets. */
#include "cargo/cargopacket.h"

CargoPacketPool _cargopacket_pool("CargoPacket");

void InitializeCargoPackets() { _cargopacket_pool.CleanPool(); }
