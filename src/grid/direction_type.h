/**
 * Directions on the tile grid.
 *
 * x grows towards the south-west, y towards the south-east, and north is at the top of the screen.
 */
#pragma once

#include <cstdint>

#include "base/enum_type.h"

/** The eight directions of vehicles. */
enum Direction : uint8_t {
	DIR_N,
	DIR_NE,
	DIR_E,
	DIR_SE,
	DIR_S,
	DIR_SW,
	DIR_W,
	DIR_NW,
	DIR_END,
	INVALID_DIR = 255,
};
DECLARE_ENUM_INCREMENT(Direction)

/** A tile's edge, or a movement across that edge. */
enum DiagDirection : uint8_t {
	DIAGDIR_NE,
	DIAGDIR_SE,
	DIAGDIR_SW,
	DIAGDIR_NW,
	DIAGDIR_END,
	INVALID_DIAGDIR = 255, ///< none, or any side
};
DECLARE_ENUM_INCREMENT(DiagDirection)

enum Axis : uint8_t {
	AXIS_X, ///< north-east to south-west
	AXIS_Y, ///< south-east to north-west
	AXIS_END,
	INVALID_AXIS = 255,
};

/** By how many eighths of a turn two directions differ. */
enum DirDiff : uint8_t {
	DIRDIFF_SAME = 0,
	DIRDIFF_45RIGHT = 1,
	DIRDIFF_90RIGHT = 2,
	DIRDIFF_REVERSE = 4,
	DIRDIFF_90LEFT = 6,
	DIRDIFF_45LEFT = 7,
};

constexpr Direction ReverseDir(Direction d) { return static_cast<Direction>(d ^ 4); }
constexpr DirDiff DirDifference(Direction from, Direction to) { return static_cast<DirDiff>((to - from) & 7); }
constexpr Direction ChangeDir(Direction d, DirDiff turn) { return static_cast<Direction>((d + turn) & 7); }

constexpr DiagDirection ReverseDiagDir(DiagDirection d) { return static_cast<DiagDirection>(d ^ 2); }
/** The edge after turning right (clockwise) a quarter `quarters` times. */
constexpr DiagDirection ChangeDiagDir(DiagDirection d, int quarters)
{
	return static_cast<DiagDirection>((d + quarters) & 3);
}
constexpr Direction DiagDirToDir(DiagDirection d) { return static_cast<Direction>(d * 2 + 1); }
/** The edge a direction leads to; N counts as NE, E as SE and so on. */
constexpr DiagDirection DirToDiagDir(Direction d) { return static_cast<DiagDirection>(d >> 1); }
constexpr Axis DiagDirToAxis(DiagDirection d) { return static_cast<Axis>(d & 1); }
constexpr Axis OtherAxis(Axis a) { return static_cast<Axis>(a ^ 1); }
/** The southern edge that an axis leads to: SW or SE. */
constexpr DiagDirection AxisToDiagDir(Axis a) { return static_cast<DiagDirection>(2 - a); }
/** The northern edge that an axis leads to, NE or NW, or with `south` the opposite one. */
constexpr DiagDirection XYNSToDiagDir(Axis a, bool south)
{
	return static_cast<DiagDirection>(a * 3 ^ (south ? 2 : 0));
}
constexpr bool IsDiagonalDirection(Direction d) { return (d & 1) != 0; }
