/** The pool of cargo payments. */
#include "cargo/cargopayment.h"

CargoPaymentPool _cargo_payment_pool("CargoPayment");

std::vector<Industry *> _cargo_delivery_destinations;
