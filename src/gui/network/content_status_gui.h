/**
 * How far a download is.
 */
#pragma once

struct Window;

/** Downloads all that is marked in the content list. */
void ShowContentDownload(Window *list);
