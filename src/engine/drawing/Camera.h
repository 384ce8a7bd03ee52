#pragma once
#include "engine/core/Component.h"

/// Layers of nodes, 0 to 31. In templates, a list of numbers.
struct LayerMask {
    uint32_t bits = ~0u;
};
VALUE_JSON(LayerMask);

/// Shows the layers of its mask in the window, without perspective. Cameras draw in order of depth.
class Camera : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;

    float Size() const { return m_size; }  // half the height, in world units
    void SetSize(float size) { m_size = size; }
    float Aspect() const;  // of the window, width divided by height
    uint32_t Mask() const { return m_mask.bits; }
    void SetMask(uint32_t mask) { m_mask.bits = mask; }
    bool Sees(int layer) const { return Mask() >> layer & 1; }
    float Depth() const { return m_depth; }
    void SetDepth(float depth);
    void SetMain(bool isMain) { m_isMain = isMain; }

    /// Points of the screen are pixels from the lower left. The depth is the distance from the camera: that
    /// of the plane z = 0 is `-GetNode()->Position().z`.
    Vector3 ScreenToWorld(Vector3 pixelsAndDepth) const;
    Vector3 WorldToScreen(Vector3 world) const;
    /// The part of the world that it shows.
    Rect View() const;

    /// The scene's game camera; it may be none.
    static Ref<Camera> Main();
    /// All active ones, in draw order.
    static const std::vector<Ref<Camera>>& All();

    static void Describe(Fields<Camera>& fields);

private:
    float m_size = 5;
    LayerMask m_mask;
    float m_depth = 0;
    bool m_isMain = false;
};
