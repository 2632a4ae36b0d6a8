/**
 * The steps of replacing a vehicle in a depot that trains and all others share.
 *
 * Whether vehicles can be bought, put together and started is only known once it is done. So the test does it, too, and
 * then sells the new ones again. Invariant: after a test the game is as it was before.
 */
#pragma once

#include "command/command_type.h"

struct Train;
struct Vehicle;

/** Flags of nested commands that are done even in a test. */
constexpr DoCommandFlag DCF_REPLACE_NOW = DCF_EXECUTE | DCF_REPLACING;

/** Buys what shall replace a vehicle, refitted like it; `new_vehicle` stays null when nothing shall. */
CommandCost BuildReplacementVehicle(const Vehicle *old, Vehicle **new_vehicle, bool part_of_chain);
CommandCost SellReplacedVehicle(const Vehicle *v, DoCommandFlag flags);
/** Lets a vehicle start or stop; with `ask_addon` that may be refused. */
CommandCost StartStopVehicle(const Vehicle *v, bool ask_addon);
/** Puts a part of a train behind another one, or makes it a train of its own. */
CommandCost MoveVehicle(const Train *part, const Train *behind, DoCommandFlag flags, bool with_rest);
/** Hands over what players gave the old front: orders, group, name, number, statistics and windows. */
CommandCost CopyHeadSpecificThings(Vehicle *old_head, Vehicle *new_head, DoCommandFlag flags);
/** Moves cargo as far as there is room; without `part_of_chain`, only between two vehicles of trains. */
void TransferCargo(Vehicle *old, Vehicle *new_head, bool part_of_chain);

/** Replaces what a train has of old engines and wagons; `front` receives its new front. */
CommandCost ReplaceTrain(Train **front, DoCommandFlag flags, bool keep_length, bool *nothing_to_do);
