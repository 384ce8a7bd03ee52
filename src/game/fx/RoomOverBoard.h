#pragma once
#include <vector>

#include "engine/core/MathTypes.h"
#include "engine/core/Ref.h"

class Camera;
class Node;

/// Keeps panels, signs and rising texts over the board clear of each other, and of what frames the screen.
namespace RoomOverBoard {
/// What is at the screen's edges, in interface units.
struct Frame {
    float left = 0, right = 0, top = 0, bottom = 0;
};
inline constexpr Frame k_tagsAndTabs{.left = 136, .right = 112, .top = 104};
/// Including the counts and clocks beside them.
inline constexpr Frame k_allOfFrame{.left = 230, .right = 290, .top = 130};
/// The frame at a place on the board: running features hang below the middle of the thread.
Frame WithWhatRuns(Frame frame, const Camera& camera, float x);
/// The rest of the view.
Rect ViewWithin(const Camera& camera, const Frame& frame);
/// How far a box must move to fit into another one; if it is too large, their starts are aligned.
Vector2 WayInto(const Rect& box, const Rect& room);

Rect FlatBoxOf(const Bounds& box);
/// Encloses all visible pictures and text of a panel.
Rect PlaceOf(const Ref<Node>& panel);
/// The pictures and text of all panels except one. For an object that swoops to its cell, the
/// panel's place there counts.
std::vector<Rect> TakenByPanels(const Ref<Node>& except = nullptr);
/// Moves the box up or down until nothing is in its way.
Rect Beyond(std::vector<Rect> taken, Rect box, bool isUpwards);
}  // namespace RoomOverBoard
