#pragma once
#include <vector>

#include "engine/core/MathTypes.h"
#include "engine/core/Ref.h"

class Node;

/// Panels and rising texts over the board keep clear of each other.
namespace RoomOverBoard {
Rect FlatBoxOf(const Bounds& box);
/// Round all pictures and words of a panel that can be seen.
Rect PlaceOf(const Ref<Node>& panel);
/// Where pictures and words of all panels but one are. Over what swoops to its cell, a panel's place is the
/// one there.
std::vector<Rect> TakenByPanels(const Ref<Node>& except = nullptr);
/// The box moved up or down until it has left all that was in its way.
Rect Beyond(std::vector<Rect> taken, Rect box, bool isUpwards);
}  // namespace RoomOverBoard
