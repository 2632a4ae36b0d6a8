/** Where each part of a portrait lies in its number, and its pictures. */
#include "company/manager_face.h"

#include "catalogue/sprites.h"

const CompanyManagerFaceBitsInfo _cmf_info[CMFV_END] = {
	/* offset, length, values and first picture for: man, woman of the first group, man, woman of the second */
	{0, 1, {2, 2, 2, 2}, {}},
	{1, 2, {2, 2, 2, 2}, {}},
	{0, 3, {4, 4, 4, 4}, {}},
	{3, 1, {2, 0, 2, 0}, {}},
	{3, 1, {0, 2, 0, 2}, {}},
	{4, 1, {2, 2, 2, 2}, {}},
	{5, 2, {3, 3, 1, 1}, {}},
	{0, 0, {1, 1, 1, 1}, {SPR_FACE_MAN_1, SPR_FACE_WOMAN_1, SPR_FACE_MAN_2, SPR_FACE_WOMAN_2}},
	{7, 2, {4, 1, 2, 2}, {SPR_CHIN_MAN_1, SPR_CHIN_MAN_1, SPR_CHIN_MAN_2, SPR_CHIN_WOMAN_2}},
	{9, 4, {12, 16, 11, 16}, {SPR_EYES_MAN_1, SPR_EYES_WOMAN_1, SPR_EYES_MAN_2, SPR_EYES_WOMAN_2}},
	{13, 2, {3, 0, 3, 0}, {SPR_MOUSTACHE_MAN_1, 0, SPR_MOUSTACHE_MAN_2, 0}},
	{13, 4, {12, 10, 9, 9}, {SPR_LIPS_MAN_1, SPR_LIPS_WOMAN_1, SPR_LIPS_MAN_2, SPR_LIPS_WOMAN_2}},
	{17, 3, {8, 4, 4, 5}, {SPR_NOSE_1, SPR_NOSE_1 + 3, SPR_NOSE_MAN_2, SPR_NOSE_WOMAN_2}},
	{20, 4, {9, 5, 5, 4}, {SPR_HAIR_MAN_1, SPR_HAIR_WOMAN_1, SPR_HAIR_MAN_2, SPR_HAIR_WOMAN_2}},
	{24, 2, {3, 3, 3, 3}, {SPR_JACKET_MAN, SPR_JACKET_WOMAN, SPR_JACKET_MAN, SPR_JACKET_WOMAN}},
	{26, 2, {4, 4, 4, 4}, {SPR_COLLAR_MAN, SPR_COLLAR_WOMAN, SPR_COLLAR_MAN, SPR_COLLAR_WOMAN}},
	{28, 3, {6, 3, 6, 3}, {SPR_TIE_MAN, SPR_EARRING_WOMAN_1, SPR_TIE_MAN, SPR_EARRING_WOMAN_2}},
	{31, 1, {2, 2, 2, 2}, {SPR_GLASSES_1, SPR_GLASSES_1, SPR_GLASSES_2, SPR_GLASSES_2}},
};
