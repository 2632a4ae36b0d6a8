/**
 * Town name generators that add-ons bring.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/strings_type.h"

void CleanUpGRFTownNames();
/** All styles of all add-ons in a row: their names, and where each one comes from. */
std::vector<StringID> GetGRFTownNameList();
uint32_t GetGRFTownNameId(int index);
uint16_t GetGRFTownNameType(int index);
/** Whether the generators of an add-on are loaded. */
bool HasGRFTownName(uint32_t grfid);
/** A name; empty when there is no such generator. */
std::string GRFTownNameGenerate(uint32_t grfid, uint16_t style, uint32_t seed);
