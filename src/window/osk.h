/**
 * Bell: the keyboard on the screen, for players without one.
 */
#pragma once

struct QueryStringBaseWindow;

/** Types into a box of a window. Its own buttons press those two of the window; 0: there is none. */
void ShowOnScreenKeyboard(QueryStringBaseWindow *parent, int button, int cancel, int ok);
/** A window has put another text into its box: this is what cancelling brings back. */
void UpdateOSKOriginalText(const QueryStringBaseWindow *parent, int button);
