#pragma once
#include "fx/motion/IdleAnimTween.h"

class DrawnObject;

/// How an object on the board moves while idle. Any other motion interrupts it; it resumes once the object
/// has been at rest for a while. It may also jitter now and then, but never pulses.
class Component_BaseAnimTween : public IdleAnimTween {
public:
    static constexpr const char* k_jitter = "BaseJitter";
    static constexpr float DefaultDelayTime = 3;  // seconds
    static constexpr int k_replayAnimFrameTimeout = 5;

    void Awake() override;
    void Update() override;
    void StartAnim() override;
    void StopAnim() override;
    /// Whether the object is at rest.
    bool IsAnimationStopped() const;
    /// The range of the bob; none (reported) without an object.
    std::optional<UberBounds> GetMovementBounds() const;

    Vector2 m_jitterAmount;
    Vector2 m_jitterDelayRange;  // minimum and maximum seconds in between

    static void Describe(Fields<Component_BaseAnimTween>& fields);

private:
    bool IsJittering() const { return m_jitterReady && m_jitterTimer; }
    void UpdateJitter();

    Ref<DrawnObject> m_owner;  // on the same node, unless the template names another one
    std::optional<Timer> m_jitterTimer;
    bool m_jitterReady = false;
    int m_numFramesWithNoAnim = 0;  // frames at rest since the delay
};
