/**
 * Bell: what players say to each other lies over all windows, and is taken off before anything below it changes.
 */
#pragma once

void NetworkDrawChatMessage();
void NetworkUndrawChatMessage();
