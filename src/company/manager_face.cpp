/** Where each part of a portrait lies in its number, and its pictures. */
#include "company/manager_face.h"

#include "catalogue/sprites.h"

// Answers which parts a face shows and whether their values exist, by way of one table that gives
// the place of each part in the number. Fields overlap: gender and ethnicity together are the
// kind, the two flags for moustache and earring are one bit, and moustache and lips share bits. So
// the gender has to be known before such a bit means anything, and the kind has to be below GE_END
// before it picks a column.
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

static bool IsWoman(CompanyManagerFace face) { return GetCompanyManagerFaceBits(face, CMFV_GENDER) != 0; }

static bool HasMoustache(CompanyManagerFace face)
{
	// For a woman the same bit says that she wears an earring, so the gender is tested first.
	return !IsWoman(face) && GetCompanyManagerFaceBits(face, CMFV_HAS_MOUSTACHE) != 0;
}

bool HasFacePart(CompanyManagerFace face, CompanyManagerFaceVariable part)
{
	switch (part) {
		case CMFV_MOUSTACHE: return HasMoustache(face);
		case CMFV_LIPS:
		case CMFV_NOSE: return !HasMoustache(face);
		case CMFV_TIE_EARRING: return !IsWoman(face) || GetCompanyManagerFaceBits(face, CMFV_HAS_TIE_EARRING) != 0;
		case CMFV_GLASSES: return GetCompanyManagerFaceBits(face, CMFV_HAS_GLASSES) != 0;
		default: return true;
	}
}

static bool IsValidPart(CompanyManagerFace face, CompanyManagerFaceVariable part)
{
	// The kind must be below GE_END here. A chin has two bits, but GE_WOMAN_1 has one valid value,
	// so 1 to 3 fail.
	return GetCompanyManagerFaceBits(face, part) < _cmf_info[part].valid_values[GetFaceKind(face)];
}

void ScaleAllCompanyManagerFaceBits(CompanyManagerFace &face)
{
	// Comes before the loop, which uses the kind as an index. A woman with ethnicity 3 is kind 7;
	// with ethnicity 0 she becomes kind 1, GE_WOMAN_1.
	if (GetCompanyManagerFaceBits(face, CMFV_ETHNICITY) >= _cmf_info[CMFV_ETHNICITY].valid_values[GE_MAN_1]) {
		SetCompanyManagerFaceBits(face, CMFV_ETHNICITY, 0);
	}
	for (CompanyManagerFaceVariable part = CMFV_EYE_COLOUR; part < CMFV_END; ++part) {
		if (part == CMFV_MOUSTACHE && !HasMoustache(face)) continue; // its bits are those of the lips
		if (!IsValidPart(face, part)) SetCompanyManagerFaceBits(face, part, 0);
	}
}

bool IsValidCompanyManagerFace(CompanyManagerFace face)
{
	if (GetFaceKind(face) >= GE_END) return false;
	for (CompanyManagerFaceVariable part = CMFV_EYE_COLOUR; part < CMFV_END; ++part) {
		// A woman's moustache has no valid values at all, so without the first test no woman would
		// pass.
		if (HasFacePart(face, part) && !IsValidPart(face, part)) return false;
	}
	return true;
}
