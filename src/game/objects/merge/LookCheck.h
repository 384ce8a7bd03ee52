#pragma once
#include <string>

class DrawnObject;

/// How an idle object differs in looks from a fresh one of its kind in the same state: size, place, angle,
/// colours, order. One line per difference; empty if there are none. Bobbing and swaying don't count.
std::string OddLook(const DrawnObject& object);
/// The objects that have looked odd for some seconds. Call it once per frame.
std::string OddLooksAtRest();
