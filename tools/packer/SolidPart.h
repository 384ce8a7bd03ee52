#pragma once
#include <cstddef>
#include <vector>

#include "engine/core/MathTypes.h"

class Image;

/// Returns the corners of a large convex part of a picture that hides everything below it, in pixels from the
/// picture's upper left corner. That holds while the card uses the atlas itself and no more than that many of
/// its smaller copies. A rectangle stays one if the picture's middle is stretched.
std::vector<Vector2> SolidPart(const Image& atlas, size_t copies, Rect picture, bool isRectangle);
