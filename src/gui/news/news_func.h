/**
 * News.
 */
#pragma once

/** Once per tick: shows the next news when it is their turn. */
void NewsLoop();
