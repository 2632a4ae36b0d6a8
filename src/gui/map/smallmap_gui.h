/** The whole map in a small window. */
#pragma once

void ShowSmallMap();
/** If it is open, it shows what the main view shows. */
void CentreSmallMapOnView();
