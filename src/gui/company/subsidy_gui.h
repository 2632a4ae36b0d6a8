/** The subsidies that are offered and won. */
#pragma once

void ShowSubsidiesList();
