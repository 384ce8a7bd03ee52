#pragma once
#include "engine/core/Callback.h"
#include "engine/core/Component.h"
#include "engine/drawing/ClipArea.h"

ENUM(UiClipping, None, Clip, Constrain)

/// A layer of the interface: its widgets are drawn together, at the panel's depth. It can cut off what is
/// outside its region, or just tell scroll views where their content must stay.
class UiPanel : public Component, public IClipArea {
public:
    UiPanel();
    void Awake() override;
    void OnDestroy() override;

    int Depth() const;
    void SetDepth(int depth) { m_depth = depth; }
    float Alpha() const { return m_alpha; }
    void SetAlpha(float alpha) { m_alpha = alpha; }
    UiClipping Clipping() const { return m_clipping; }
    void SetClipping(UiClipping clipping) { m_clipping = clipping; }
    /// In the node's units; the whole screen for a panel without clipping.
    Rect Region() const;
    void SetRegion(Rect region) { m_region = region; }
    /// The region as its minimum and maximum corners in the world.
    Bounds WorldBox() const;
    std::optional<Rect> ClipArea() const override;
    uint32_t Age() const { return m_age; }
    /// The draw order of its lowest widget.
    int Queue() const { return m_queue; }

    static void Describe(Fields<UiPanel>& fields);

private:
    friend class UiOrder;
    Ref<UiPanel> Above() const;

    int m_queue = 0;
    int m_depth = 0;
    bool m_isRelative = false;  // its depth is relative to that of the panel above
    float m_alpha = 1;
    UiClipping m_clipping = UiClipping::None;
    Rect m_region{-100, -100, 200, 200};
    uint32_t m_age;
};

/// The top of the interface below a camera of size 1: 1440 units high, as wide as the window. If the window
/// is narrower than the widest page, it has more units instead, so that the whole page is visible.
class UiRoot : public Component {
public:
    static constexpr float k_activeHeight = 1440, k_leastWidth = 1920;
    void Awake() override { Fit(); }
    void Update() override { Fit(); }
    static float Height();
    static float Width();
    static Rect Area() { return {-Width() / 2, -Height() / 2, Width(), Height()}; }

private:
    void Fit();
};

/// Glides a node to a local position, faster when farther away.
class UiSpring : public Component {
public:
    /// Replaces a running glide. Calls back at the end.
    static Ref<UiSpring> Begin(Ref<Node> node, Vector3 target, float strength,
                               Callback<void()> onFinished = {});
    static void Stop(Ref<Node> node);
    void Update() override;

private:
    Vector3 m_target;
    float m_strength = 10;
    Callback<void()> m_onFinished;
};
