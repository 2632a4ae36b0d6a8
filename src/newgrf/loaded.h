/**
 * Add-ons were loaded: what windows keep of them is found out again.
 */
#pragma once

/** The colours of industry types on the small map. */
void BuildIndustriesLegend();
/** The names of town name generators. */
void InitGRFTownGeneratorNames();
/** The room that a vehicle needs in a depot's window. */
void InitDepotWindowBlockSizes();
