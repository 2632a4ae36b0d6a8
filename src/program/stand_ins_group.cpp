/**
 * Stand-ins for groups of vehicles.
 */
#include "program/stand_in.h"
#include "vehicle/group.h"

STAND_IN Group::Group(Owner owner) : owner(owner) {}
STAND_IN void RemoveAllGroupsForCompany(CompanyID) {}
