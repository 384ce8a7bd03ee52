#pragma once
#include <vector>

#include "engine/core/MathTypes.h"
#include "engine/core/Ref.h"

class Camera;
class Node;

/// Panels, signs and rising texts over the board keep clear of each other, and of what frames the screen.
namespace RoomOverBoard {
/// What hangs at the screen's edges, in units of the interface.
struct Frame {
    float left = 0, right = 0, top = 0, bottom = 0;
};
inline constexpr Frame k_tagsAndTabs{.left = 136, .right = 112, .top = 104};
/// With the counts and clocks beside them.
inline constexpr Frame k_allOfFrame{.left = 230, .right = 290, .top = 130};
/// The frame over a place of the board: what runs hangs below the middle of the thread.
Frame WithWhatRuns(Frame frame, const Camera& camera, float x);
/// What is left of the view.
Rect ViewWithin(const Camera& camera, const Frame& frame);
/// How far a box must move to lie in another one; one that is too large begins where that begins.
Vector2 WayInto(const Rect& box, const Rect& room);

Rect FlatBoxOf(const Bounds& box);
/// Round all pictures and words of a panel that can be seen.
Rect PlaceOf(const Ref<Node>& panel);
/// Where pictures and words of all panels but one are. Over what swoops to its cell, a panel's place is the
/// one there.
std::vector<Rect> TakenByPanels(const Ref<Node>& except = nullptr);
/// The box moved up or down until it has left all that was in its way.
Rect Beyond(std::vector<Rect> taken, Rect box, bool isUpwards);
}  // namespace RoomOverBoard
