#pragma once
#include <string_view>

#include "engine/core/Callback.h"
#include "engine/core/Enum.h"
#include "engine/core/Node.h"
#include "engine/motion/Ease.h"

ENUM(TweenKind, PunchScale, PunchPosition, ShakePosition, MoveTo, MoveBy, ScaleTo, ScaleBy, RotateTo,
     RotateBy)
/// A loop restarts where it began, except that `RotateBy` keeps turning; ping-pong goes back the same way.
ENUM(TweenLoop, None, Loop, PingPong)

/// A short motion of a node: `Tweens::Start(node, {.kind = TweenKind::MoveBy, .seconds = 0.3f, .y = 1})`.
struct TweenRequest {
    std::string_view name = {};  // for stopping; several may share it
    TweenKind kind = TweenKind::MoveTo;
    bool isLocal = true;  // positions and distances are in the parent's space, otherwise in the world's
    float seconds = 0;
    /// Target, distance, factors (`ScaleBy`) or maximum amount; for a rotation only `x`, in degrees.
    float x = 0, y = 0;
    float delay = 0;
    Ease ease = Ease::OutQuad;  // punches and shakes have their own
    TweenLoop loop = TweenLoop::None;
    Callback<void()> onComplete = {};  // when looping, called at the end of every leg
};

/// An animated number, for anything that a node's tween can't change.
struct ValueTween {
    float from = 0, to = 1;
    float seconds = 0;
    Callback<void(float)> onStep = {};
    Ease ease = Ease::Linear;
    float delay = 0;
    Callback<void()> onComplete = {};
};

/// A started tween; all calls do nothing once it has ended.
class TweenHandle {
public:
    bool IsRunning() const;  // also true while paused
    /// Leaves the value as it is, and doesn't call back.
    void Stop() const;
    void Pause() const;
    void Resume() const;
    void SetOnComplete(Callback<void()> onComplete) const;

private:
    friend class TweenList;
    uint32_t m_id = 0;
};

/// All running motions. They advance in step "Tweens" with the game's time, and pause while their node is
/// inactive. Destroying a node ends its tweens silently. Several on one node add up: `By`, punch and shake
/// add to what the `To` kinds and the game's own code set. Punches and shakes leave the node exactly where it
/// would be without them.
struct Tweens {
    static TweenHandle Start(Ref<Node> node, const TweenRequest& request);
    static TweenHandle Start(const ValueTween& value);

    // Stopping leaves the values as they are, and doesn't call back. An empty reference has no tweens.
    static void Stop(Ref<Node> node, std::string_view name);
    /// All kinds with this prefix, ignoring case: "punch", "ScaleBy".
    static void StopKind(Ref<Node> node, std::string_view kind);
    static void StopAll(Ref<Node> node);
    static void StopAll();

    // These two take constant time.
    static int Count(Ref<Node> node);
    static bool IsScaling(Ref<Node> node);  // whether any kind with "Scale" in its name is running
    static bool IsRunning(Ref<Node> node, std::string_view name);
    static bool IsAnyPassing(Ref<Node> node);  // whether any is running that will end by itself
    /// Lets a component rest until the node's last tween has ended. False, without resting, if there is none.
    static bool RestWhileMoving(Ref<Node> node, Component& component);
};

/// Called by the frame.
namespace tweens {
void StepAll();
}  // namespace tweens
