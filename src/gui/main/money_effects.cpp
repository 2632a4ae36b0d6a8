/**
 * Money and percentages that appear over the map, at the place that they are about.
 */
#include "base/math_func.h"
#include "cargo/floating_texts.h"
#include "catalogue/texts/viewport.h"
#include "command/outside.h"
#include "gfx/gfx_func.h"
#include "text/strings_func.h"
#include "viewport/texteff.h"
#include "viewport/viewport_func.h"

namespace {

constexpr uint8_t DURATION = 74; ///< ticks

/** Moves the middle of a text as far as it would stick out of the main view, where a player couldn't read it. */
int KeepInView(int middle, StringID text)
{
	constexpr int MARGIN = 4;
	const ViewPort *view = GetMainView();
	if (view == nullptr) return middle;
	const int left = view->virtual_left;
	const int right = left + view->virtual_width;
	if (middle < left || middle >= right) return middle;
	const int room = ScaleByZoom(GetStringBoundingBox(text).width / 2 + MARGIN, view->zoom);
	return Clamp(middle, left + room, right - room);
}

TextEffectID ShowOverMap(int x, int y, int z, StringID text, uint64_t value, TextEffectMode mode)
{
	const Point pt = RemapCoords(x, y, z);
	SetDParam(0, value);
	if (mode == EFFECT_STATIC) return AddTextEffect(text, pt.x, pt.y, 0, mode);
	return AddTextEffect(text, KeepInView(pt.x, text), pt.y, DURATION, mode);
}

} // namespace

void ShowCostOrIncomeAnimation(int x, int y, int z, Money cost)
{
	if (cost < 0) {
		ShowOverMap(x, y, z, TXT_VIEWPORT_INCOME, -cost, EFFECT_RISING);
	} else {
		ShowOverMap(x, y, z, TXT_VIEWPORT_COST, cost, EFFECT_RISING);
	}
}

void ShowFeederIncomeAnimation(int x, int y, int z, Money amount)
{
	ShowOverMap(x, y, z, TXT_VIEWPORT_TRANSFER_CREDIT, amount, EFFECT_RISING);
}

uint16_t ShowFillingPercent(int x, int y, int z, uint8_t percent, StringID string)
{
	return ShowOverMap(x, y, z, string, percent, EFFECT_STATIC);
}

void UpdateFillingPercent(uint16_t text_effect, uint8_t percent, StringID string)
{
	SetDParam(0, percent);
	UpdateTextEffect(text_effect, string);
}

void HideFillingPercent(uint16_t *text_effect)
{
	if (*text_effect == INVALID_TE_ID) return;
	RemoveTextEffect(*text_effect);
	*text_effect = INVALID_TE_ID;
}
