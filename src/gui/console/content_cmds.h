/**
 * The console's command for downloads.
 */
#pragma once

#include "gui/console/console_internal.h"

IConsoleCmdProc ConContent;
