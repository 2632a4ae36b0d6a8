/**
 * What the windows that make new worlds have in common: climates, numbers between arrows, sizes of the map.
 *
 * All choices are settings of the next game, and nothing is kept in the windows: what one of them changes, the others
 * show.
 */
#pragma once

#include <string>

#include "settings/game_settings.h"
#include "window/dropdown.h"
#include "window/query.h"
#include "window/window.h"

constexpr int LARGEST_MAP_SIDE = 11; ///< as a power of two

inline GameCreationSettings &Creation() { return _settings_newgame.game_creation; }

/** A number between two arrows; a click on it lets the player type another one. */
struct SteppedNumber {
	int widget; ///< the arrows are the widgets before and behind it
	int min;
	int max;
	int default_value;
	StringID caption;       ///< of the question for it
	uint16_t question_size; ///< the digits of an answer, and its end
	int (*get)();
	void (*set)(int value);

	void AskFor(Window *w, QueryStringFlags flags = QUERY_NONE) const;
	void TakeAnswer(const std::string &answer) const;
	/** Deals with a click on one of the arrows. While it is held, the number goes on with every timeout. */
	bool ClickArrow(Window *w, int clicked_widget) const;
	void RaiseArrows(Window *w) const;
	void DisableUselessArrows(Window *w, bool can_change = true) const;
};

/** Reads what was typed into a box for digits. */
uint64_t ReadDigits(const std::string &text);

/** The buttons of the climates are the first widgets of each window. */
void LowerChosenClimate(Window *w);
void ChooseClimate(int climate);

void SetMapSideParam(uint8_t side);
DropDownList BuildMapsizeDropDown();
