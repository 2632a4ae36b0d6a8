/**
 * Where the files of a graphics set put their pictures.
 *
 * A plain file is a row of pictures without numbers: the game counts them from a fixed start. A climate's file takes
 * the place of some base pictures, range by range in the order of the file.
 */
#pragma once

#include "gfx/sprite_type.h"

inline constexpr SpriteID LOGOS_START = 4793;  ///< first picture of the logos file; the base file ends before it
inline constexpr SpriteID EXTRA_START = 4896;  ///< first picture that only the extra file brings
inline constexpr SpriteID ADD_ON_START = 6094; ///< pictures that add-ons bring for themselves

/** Pictures with all numbers from the first to the last. */
struct SpriteRange {
	SpriteID first;
	SpriteID last;
};

/* clang-format off */
inline constexpr SpriteRange ARCTIC_SPRITES[] = {
	{3943, 3999}, {2733, 2736}, {2106, 2117}, {4000, 4041}, {1087, 1118}, {1382, 1389}, {2373, 2380}, {1005, 1036},
	{1301, 1308}, {1370, 1377}, {1332, 1350}, {2365, 2372}, {2389, 2396}, {4061, 4076}, {2173, 2179}, {2603, 2617},
	{1175, 1200}, {1394, 1397}, {2381, 2388}, {2072, 2077}, {990, 1003}, {4626, 4626},
};
inline constexpr SpriteRange TROPICAL_SPRITES[] = {
	{3943, 3999}, {2733, 2736}, {4000, 4041}, {1087, 1118}, {1382, 1389}, {2373, 2380}, {1005, 1036}, {1301, 1308},
	{1370, 1377}, {1351, 1369}, {2365, 2372}, {2389, 2396}, {4061, 4076}, {2173, 2179}, {2603, 2617}, {1175, 1200},
	{1394, 1397}, {2381, 2388}, {1454, 1455}, {4493, 4568}, {1332, 1350}, {1037, 1062}, {1119, 1144}, {1201, 1226},
	{2397, 2428}, {990, 1003}, {1378, 1381}, {1390, 1393}, {1402, 1405}, {2106, 2117}, {4085, 4085}, {4088, 4088},
	{4626, 4626},
};
inline constexpr SpriteRange TOYLAND_SPRITES[] = {
	{3924, 3999}, {4061, 4069}, {4076, 4076}, {4000, 4041}, {2072, 2077}, {1313, 1350}, {1406, 1407}, {1005, 1036},
	{1087, 1118}, {1169, 1200}, {2632, 2632}, {1275, 1290}, {1370, 1377}, {1382, 1389}, {1394, 1401}, {1063, 1068},
	{1145, 1150}, {1227, 1232}, {1263, 1274}, {3741, 3788}, {3901, 3904}, {2905, 2912}, {3677, 3692}, {2633, 2649},
	{2659, 2664}, {2650, 2658}, {2680, 2691}, {2665, 2679}, {2692, 2723}, {2727, 2732}, {2603, 2631}, {990, 1003},
	{1151, 1160}, {1233, 1242}, {1069, 1078}, {1301, 1308}, {1408, 1413}, {3092, 3251}, {2733, 2736}, {2741, 2816},
	{2921, 2928}, {2913, 2920}, {3017, 3024}, {3033, 3040}, {2985, 2992}, {3009, 3012}, {720, 720}, {2725, 2726},
	{1295, 1295}, {746, 746}, {749, 750}, {1298, 1299}, {1259, 1262}, {1255, 1258}, {2437, 2600}, {4324, 4403},
	{2365, 2396}, {2429, 2436}, {2010, 2010}, {742, 742}, {1, 1}, {3668, 3668}, {1311, 1312}, {1300, 1300},
	{1297, 1297}, {802, 802},
};
/* clang-format on */
