#pragma once
#include <string>

class DrawnObject;

/// In what an object that stands idle looks unlike a fresh one of its kind in the same state: size, place,
/// angle, colours, order. A line for each difference; empty without one. How it bobs and sways is none.
std::string OddLook(const DrawnObject& object);
/// Who on the board has looked odd for some seconds. Once a frame.
std::string OddLooksAtRest();
