/**
 * The portrait of a company's manager: one number whose bit fields choose the parts of a face.
 */
#pragma once

#include "base/bitmath_func.h"
#include "base/enum_type.h"
#include "company/company_type.h"
#include "gfx/sprite_type.h"

/** Four kinds of faces have different parts; the lowest bit tells women. */
enum GenderEthnicity : uint8_t {
	GE_MAN_1,
	GE_WOMAN_1,
	GE_MAN_2,
	GE_WOMAN_2,
	GE_END,
};

/** Rows of `_cmf_info`; from CMFV_CHEEKS on each is a picture, drawn in this order. */
enum CompanyManagerFaceVariable : uint8_t {
	CMFV_GENDER,
	CMFV_ETHNICITY,
	CMFV_GEN_ETHN,
	CMFV_HAS_MOUSTACHE,   ///< of men
	CMFV_HAS_TIE_EARRING, ///< an earring, of women; every man has a tie
	CMFV_HAS_GLASSES,
	CMFV_EYE_COLOUR,
	CMFV_CHEEKS,
	CMFV_CHIN,
	CMFV_EYEBROWS,
	CMFV_MOUSTACHE, ///< in place of lips and nose
	CMFV_LIPS,
	CMFV_NOSE,
	CMFV_HAIR,
	CMFV_JACKET,
	CMFV_COLLAR,
	CMFV_TIE_EARRING,
	CMFV_GLASSES,
	CMFV_END,
};
DECLARE_ENUM_INCREMENT(CompanyManagerFaceVariable)

struct CompanyManagerFaceBitsInfo {
	uint8_t offset;
	uint8_t length;
	uint8_t valid_values[GE_END]; ///< how many there are
	SpriteID first_sprite[GE_END];
};
extern const CompanyManagerFaceBitsInfo _cmf_info[CMFV_END];

inline unsigned GetCompanyManagerFaceBits(CompanyManagerFace face, CompanyManagerFaceVariable variable)
{
	return GB(face, _cmf_info[variable].offset, _cmf_info[variable].length);
}
inline void SetCompanyManagerFaceBits(CompanyManagerFace &face, CompanyManagerFaceVariable variable, unsigned value)
{
	SB(face, _cmf_info[variable].offset, _cmf_info[variable].length, value);
}
inline GenderEthnicity GetFaceKind(CompanyManagerFace face)
{
	return static_cast<GenderEthnicity>(GetCompanyManagerFaceBits(face, CMFV_GEN_ETHN));
}

/** Whether a face shows a part. */
bool HasFacePart(CompanyManagerFace face, CompanyManagerFaceVariable part);
/** Replaces the parts that do not exist. */
void ScaleAllCompanyManagerFaceBits(CompanyManagerFace &face);
/** Whether every part of a face exists. */
bool IsValidCompanyManagerFace(CompanyManagerFace face);
