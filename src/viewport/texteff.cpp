/** The texts over the map: they rise and vanish, or stay until they are taken away. */
#include "viewport/texteff.h"

#include <algorithm>
#include <vector>

#include "settings/client_settings.h"
#include "text/strings_func.h"
#include "viewport/transparency.h"
#include "viewport/viewport_func.h"

namespace {

/** A place in the list keeps its number until the text ends; then another one takes it. */
struct TextEffect : ViewportSign {
	StringID string = INVALID_STRING_ID; ///< that stands for a free place
	uint64_t param = 0;
	uint8_t duration = 0; ///< ticks that a rising text has left
	TextEffectMode mode = EFFECT_RISING;

	bool IsUsed() const { return this->string != INVALID_STRING_ID; }
};

std::vector<TextEffect> _text_effects;
size_t _lowest_free = 0; ///< no place below is free

void End(size_t id)
{
	_text_effects[id].MarkDirty();
	_text_effects[id] = {};
	_lowest_free = std::min(_lowest_free, id);
}

} // namespace

TextEffectID AddTextEffect(StringID msg, int x, int y, uint8_t duration, TextEffectMode mode)
{
	if (_game_mode == GM_MENU) return INVALID_TE_ID;

	while (_lowest_free < _text_effects.size() && _text_effects[_lowest_free].IsUsed()) _lowest_free++;
	const size_t id = _lowest_free;
	if (id == INVALID_TE_ID) return INVALID_TE_ID;
	if (id == _text_effects.size()) _text_effects.emplace_back();

	TextEffect &effect = _text_effects[id];
	effect.string = msg;
	effect.param = GetDParam(0);
	effect.duration = duration;
	effect.mode = mode;
	effect.UpdatePosition(x, y, msg);
	return static_cast<TextEffectID>(id);
}

void UpdateTextEffect(TextEffectID effect_id, StringID msg)
{
	TextEffect &effect = _text_effects[effect_id];
	if (effect.string == msg && effect.param == GetDParam(0)) return;
	effect.string = msg;
	effect.param = GetDParam(0);
	effect.UpdatePosition(effect.center, effect.top, msg);
}

void RemoveTextEffect(TextEffectID effect_id) { End(effect_id); }

void InitTextEffects()
{
	_text_effects = {};
	_lowest_free = 0;
}

void MoveAllTextEffects()
{
	for (size_t id = 0; id < _text_effects.size(); id++) {
		TextEffect &effect = _text_effects[id];
		if (!effect.IsUsed() || effect.mode != EFFECT_RISING) continue;
		if (effect.duration == 0) {
			End(id);
			continue;
		}
		effect.duration--;
		effect.MarkDirty();
		effect.top--;
		effect.MarkDirty();
	}
}

void DrawTextEffects(DrawPixelInfo *dpi)
{
	if (dpi->zoom > ZOOM_OUT_2X) return;

	const bool show_loading = _settings_client.gui.loading_indicators != 0 && !IsTransparencySet(TO_LOADING);
	for (const TextEffect &effect : _text_effects) {
		if (!effect.IsUsed() || (effect.mode == EFFECT_STATIC && !show_loading)) continue;
		/* The text just below is the same in small letters. */
		ViewportAddString(dpi, ZOOM_OUT_2X, &effect, effect.string, effect.string - 1, 0, effect.param);
	}
}
