#pragma once
#include "engine/core/Component.h"

/// Shows the layers of its mask on the window, without perspective. Cameras draw in the order of their depth.
class Camera : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;

    float Size() const { return m_size; }  // half the height, in world units
    void SetSize(float size) { m_size = size; }
    float Aspect() const;  // of the window, width to height
    uint32_t Mask() const { return m_mask; }
    void SetMask(uint32_t mask) { m_mask = mask; }
    bool Sees(int layer) const { return m_mask >> layer & 1; }
    float Depth() const { return m_depth; }

    /// Points of the screen are pixels from the lower left. The depth is the distance from the camera: that
    /// of the plane z = 0 is `-GetNode()->Position().z`.
    Vector3 ScreenToWorld(Vector3 pixelsAndDepth) const;
    Vector3 WorldToScreen(Vector3 world) const;
    /// The part of the world that it shows.
    Rect View() const;

    /// The scene's game camera; none is legal.
    static Ref<Camera> Main();
    /// All that are on, in the order of their drawing.
    static const std::vector<Ref<Camera>>& All();

    static void Describe(Fields<Camera>& fields);  // "size", "mask" (list of layers), "depth", "main"

private:
    float m_size = 5;
    uint32_t m_mask = ~0u;
    float m_depth = 0;
    bool m_isMain = false;
};
