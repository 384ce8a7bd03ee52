#pragma once
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "foundation/Ranges.h"

ENUM(ParallaxTypeID, Background, Foreground)

/// Decoration that seems farther away than the board, or nearer: it goes a share of the camera's way, with it
/// or against it. Its pieces can come round again at the other side, so that they never end.
class ParallaxLayer : public Component {
public:
    void Start() override;
    void LateUpdate() override;
    static void Describe(Fields<ParallaxLayer>& fields);

private:
    void Wrap(const Ref<Node>& piece) const;

    Ref<Node> m_cameraOriginPoint;  // where the camera is when the layer lies in its own place
    ParallaxTypeID m_parallaxType = ParallaxTypeID::Background;
    float m_movementFactor = 0;
    bool m_lockX = false, m_lockY = false;

    // Pieces come round only while the edge at which they appear lies within the limits, if there are some.
    bool m_wrapX = false, m_limitWrappingToRegionX = false;
    float m_wrapLimitLeft = 0, m_wrapLimitRight = 0;
    bool m_wrapY = false, m_limitWrappingToRegionY = false;
    float m_wrapLimitBottom = 0, m_wrapLimitTop = 0;

    UberBounds m_bounds;  // where the pieces stay, round the camera
    Vector3 m_startingLocalPosition;
};
