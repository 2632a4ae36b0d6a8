/**
 * Stand-ins: bodies for operations whose room is not built yet.
 *
 * A stand-in answers what an empty world would. It is weak: as soon as the real body exists, the linker takes that one,
 * and the stand-in is deleted. The tests tell how many are left.
 */
#pragma once

#define STAND_IN [[gnu::weak]]
