#pragma once

// What else is open? Whoever is about to show something by himself, or to take the back key, asks here.

bool somethingCovers(); // a popup or a story
bool screenStands();    // nothing moves, loads or tells a story, and touches are taken; popups may be open
bool nothingOpen();     // the screen stands, and nothing covers it
