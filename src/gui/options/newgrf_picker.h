/**
 * What is known about an add-on, and the window in which the player picks one of those that are installed.
 */
#pragma once

#include <string>

#include "newgrf/grf_config.h"

struct Rect;
struct Window;

/** As many lines as the panel has room for. */
void ShowNewGRFInfo(const Rect &panel, const GRFConfig &config, bool with_parameters);
/** The message of an add-on that had one. */
std::string GetNewGRFErrorText(const GRFConfig &config);

/** What is picked goes to the end of the list, which belongs to the window that asked. */
void ShowNewGRFPicker(Window *parent, GRFConfigList &list);
