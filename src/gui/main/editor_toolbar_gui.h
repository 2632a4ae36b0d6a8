/** The toolbar of the scenario editor. */
#pragma once

struct Window;

Window *OpenScenarioToolbar();
