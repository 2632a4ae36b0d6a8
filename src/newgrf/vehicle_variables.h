/**
 * What add-ons can find out about vehicles, and about models that are only looked at in a shop.
 */
#pragma once

#include <cstdint>
#include <optional>

struct Aircraft;
struct Engine;
struct Vehicle;

/** A part of a vehicle on the map; nothing when there is no such variable. */
std::optional<uint32_t> VehicleGetVariable(const Vehicle *v, uint8_t variable, uint8_t parameter);
/** A model. */
std::optional<uint32_t> GetModelVariable(const Engine *e, uint8_t variable);

/* How the predecessor numbered airports, and what aircraft do there; add-ons still speak of them so. */
uint8_t GetOldAirportType(const Aircraft *v);
uint8_t GetOldMovementState(const Aircraft *v);
uint8_t GetOldMovementAction(const Aircraft *v);
