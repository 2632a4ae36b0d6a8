/**
 * What the rest of the game asks of industries.
 */
#pragma once

#include "grid/tile_type.h"

struct Industry;

void InitializeIndustries();
void OnTick_Industry();
void IndustryDailyLoop();
void IndustryMonthlyLoop();
/** World generation. */
void GenerateIndustries();

/** In the editor, industries may stand anywhere. */
extern bool _ignore_restrictions;

/* The two sounds that follow a felled tree: where, and how long ago; 0 for none. */
extern uint8_t _industry_sound_ctr;
extern TileIndex _industry_sound_tile;

/** Plants a field somewhere around a farm. */
void PlantRandomFarmField(const Industry *i);
/** Plants the fields that a farm begins with; other industries have none. */
void PlantFirstFields(const Industry *i);
