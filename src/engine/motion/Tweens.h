#pragma once
#include <string_view>

#include "engine/core/Callback.h"
#include "engine/core/Enum.h"
#include "engine/core/Node.h"
#include "engine/motion/Ease.h"

ENUM(TweenKind, PunchScale, PunchPosition, ShakePosition, MoveTo, MoveBy, ScaleTo, ScaleBy, RotateTo,
     RotateBy)
/// A loop starts again where it began, except that `RotateBy` turns on; ping-pong goes back the way it came.
ENUM(TweenLoop, None, Loop, PingPong)

/// A short motion of a node: `Tweens::Start(node, {.kind = TweenKind::MoveBy, .seconds = 0.3f, .y = 1})`.
struct TweenRequest {
    std::string_view name = {};  // for stopping; several may share it
    TweenKind kind = TweenKind::MoveTo;
    bool isLocal = true;  // positions and ways count in the parent's space, else in the world's
    float seconds = 0;
    /// Target, way, factors (`ScaleBy`) or greatest amount; `x` alone, in degrees, for a rotation.
    float x = 0, y = 0;
    float delay = 0;
    Ease ease = Ease::OutQuad;  // punches and shakes have their own
    TweenLoop loop = TweenLoop::None;
    Callback<void()> onComplete = {};  // when looping, at the end of every leg
};

/// A number on its way, for whatever a node's tween doesn't reach.
struct ValueTween {
    float from = 0, to = 1;
    float seconds = 0;
    Callback<void(float)> onStep = {};
    Ease ease = Ease::Linear;
    float delay = 0;
    Callback<void()> onComplete = {};
};

/// One started tween; all calls do nothing once it has ended.
class TweenHandle {
public:
    bool IsRunning() const;  // also while paused
    /// Leaves the value as it is and calls nothing.
    void Stop() const;
    void Pause() const;
    void Resume() const;
    void SetOnComplete(Callback<void()> onComplete) const;

private:
    friend class TweenList;
    uint32_t m_id = 0;
};

/// The motions under way. They go on in step "Tweens" with the game's time, and wait while their node is
/// inactive. A destroyed node ends its tweens silently. Several on one node add up: `By`, punch and shake add
/// to what the `To` kinds and the game's own code set. Punches and shakes leave the node exactly where it
/// would be without them.
struct Tweens {
    static TweenHandle Start(Ref<Node> node, const TweenRequest& request);
    static TweenHandle Start(const ValueTween& value);

    // Stopping leaves the values as they are and calls nothing. None has no tweens.
    static void Stop(Ref<Node> node, std::string_view name);
    /// All whose kind begins with the text, in any case: "punch", "ScaleBy".
    static void StopKind(Ref<Node> node, std::string_view kind);
    static void StopAll(Ref<Node> node);
    static void StopAll();

    // Both in constant time.
    static int Count(Ref<Node> node);
    static bool IsScaling(Ref<Node> node);  // whether any of a kind with "Scale" in its name runs
    static bool IsRunning(Ref<Node> node, std::string_view name);
    static bool IsAnyPassing(Ref<Node> node);  // whether any runs that ends by itself
    /// Has a component rest until the last tween of a node has ended. False, and it doesn't, without one.
    static bool RestWhileMoving(Ref<Node> node, Component& component);
};

/// For the frame.
namespace tweens {
void StepAll();
}  // namespace tweens
