#pragma once

class Fonts;

// The game's two styles, "text" and "title", from the fonts that the system has: friendly round letters, and
// Traditional Chinese where they end.
void addSystemFonts(Fonts& fonts);
