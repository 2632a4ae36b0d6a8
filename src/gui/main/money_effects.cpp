/**
 * Money and percentages that appear over the map, at the place that they are about.
 */
#include "cargo/floating_texts.h"
#include "catalogue/texts.h"
#include "command/outside.h"
#include "text/strings_func.h"
#include "viewport/texteff.h"
#include "viewport/viewport_type.h"

namespace {

constexpr uint8_t DURATION = 74; ///< ticks

TextEffectID ShowOverMap(int x, int y, int z, StringID text, uint64_t value, TextEffectMode mode)
{
	const Point pt = RemapCoords(x, y, z);
	SetDParam(0, value);
	return AddTextEffect(text, pt.x, pt.y, mode == EFFECT_RISING ? DURATION : 0, mode);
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
