/**
 * Bell: what the windows ask of the game that they belong to.
 */
#pragma once

#include <optional>
#include <string>

#include "gfx/colours_type.h"
#include "grid/owner_type.h"

struct Window;

/** The player acts now: what windows do from here on is done for his company. */
void ActAsLocalPlayer();
Colours GetCompanyColour(Owner owner);

/** Whether tools work while the game stands still. */
bool CanBuildInPause();

/** An answer to a question that no window has asked; none when it was closed. */
void HandleOnEditText(const std::optional<std::string> &text);

void IConsoleClose();
/** The console has a size of its own. */
void IConsoleResize(Window *w);
/** Letters have changed, and with them the room for the chat. */
void NetworkReInitChatBoxSize();
