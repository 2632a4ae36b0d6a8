/**
 * A running game gets other add-ons: everything is found again, as in a game that was loaded.
 */
#pragma once

void ReloadNewGRFData();
