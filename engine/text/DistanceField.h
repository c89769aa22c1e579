#pragma once
#include "engine/assets/Picture.h"

// How far each pixel lies from a shape's outline, which is at 128: `spread` pixels inside are 255, as far outside 0.
// The shape is given by how much of each pixel it covers; the field reaches `spread` pixels further on each side.
// Strokes need to be wider than one pixel.
Picture distanceField(const Picture& coverage, int spread);
