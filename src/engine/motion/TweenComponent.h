#pragma once
#include <optional>

#include "engine/core/Component.h"
#include "engine/motion/Tweens.h"

/// A motion defined in a template. It starts when it is switched on, and again with `Restart`; its ends can
/// be changed at any time. The derived class decides what it moves from one end to the other.
class TweenComponent : public Component {
public:
    void OnEnable() override { Restart(); }
    void Update() override;
    /// Goes back to the start at once.
    void Restart();

    float seconds = 1, delay = 0;
    TweenLoop loop = TweenLoop::None;
    Ease ease = Ease::InOutQuad;

    static void Describe(Fields<TweenComponent>& fields);

protected:
    virtual void Apply(float share) = 0;

private:
    float m_elapsed = 0;
    bool m_isDone = false;
};

/// The local position; z is kept.
class PositionTween : public TweenComponent {
public:
    Vector2 from, to;
    bool isRelative = false;  // both are relative to the node's place in the template
    void OnEnable() override;
    static void Describe(Fields<PositionTween>& fields);

protected:
    void Apply(float share) override;

private:
    std::optional<Vector3> m_home;
};

/// The local scale; z is kept.
class ScaleTween : public TweenComponent {
public:
    Vector2 from{1, 1}, to{1, 1};
    static void Describe(Fields<ScaleTween>& fields);

protected:
    void Apply(float share) override;
};

/// The local angle around z, in degrees.
class RotationTween : public TweenComponent {
public:
    float from = 0, to = 0;
    static void Describe(Fields<RotationTween>& fields);

protected:
    void Apply(float share) override;
};

/// The alpha of what the node shows.
class AlphaTween : public TweenComponent {
public:
    float from = 0, to = 1;
    static void Describe(Fields<AlphaTween>& fields);

protected:
    void Apply(float share) override;
};
