/**
 * Stand-ins: bodies for operations whose room is not built yet.
 *
 * Those of a room lie in stand_ins_ROOM.cpp. A stand-in answers what an empty world would. It is weak: the linker takes
 * the real body as soon as there is one, and then the stand-in is deleted. The tests tell how many are left.
 */
#pragma once

#define STAND_IN [[gnu::weak]]
