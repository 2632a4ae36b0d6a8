/**
 * Portraits: pictures of the parts of a face lie upon each other, all drawn at the same point.
 */
#include "catalogue/sprites.h"
#include "company/manager_face.h"
#include "gfx/gfx_func.h"
#include "gui/company/manager_face_gui.h"

/** The colour map of the iris; faces with only one colour of eyes need none. */
static PaletteID GetEyePalette(CompanyManagerFace face)
{
	static constexpr Colours EYES[] = {COLOUR_BROWN, COLOUR_BLUE, COLOUR_GREEN};
	if (_cmf_info[CMFV_EYE_COLOUR].valid_values[GetFaceKind(face)] < 2) return 0;
	return SPR_MAP_COMPANY + EYES[GetCompanyManagerFaceBits(face, CMFV_EYE_COLOUR)];
}

void DrawCompanyManagerFace(CompanyManagerFace face, Colours colour, int x, int y)
{
	if (!IsValidCompanyManagerFace(face)) ScaleAllCompanyManagerFaceBits(face); // old files may hold any number
	DrawSprite(SPR_PORTRAIT_BACKGROUND, SPR_MAP_COMPANY + colour, x, y);
	for (CompanyManagerFaceVariable part = CMFV_CHEEKS; part < CMFV_END; ++part) {
		if (!HasFacePart(face, part)) continue;
		const SpriteID first = _cmf_info[part].first_sprite[GetFaceKind(face)];
		const PaletteID palette = part == CMFV_EYEBROWS ? GetEyePalette(face) : 0;
		DrawSprite(first + GetCompanyManagerFaceBits(face, part), palette, x, y);
	}
}
