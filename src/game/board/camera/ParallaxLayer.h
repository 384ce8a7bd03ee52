#pragma once
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "foundation/Ranges.h"

ENUM(ParallaxTypeID, Background, Foreground)

/// Decoration that seems farther away than the board, or nearer: it moves by a share of the camera's
/// movement, with or against it. Its pieces can wrap around, so that they never end.
class ParallaxLayer : public Component {
public:
    void Start() override;
    void LateUpdate() override;
    static void Describe(Fields<ParallaxLayer>& fields);

private:
    void Wrap(const Ref<Node>& piece) const;

    Ref<Node> m_cameraOriginPoint;  // the camera's place at which the layer is in its own
    ParallaxTypeID m_parallaxType = ParallaxTypeID::Background;
    float m_movementFactor = 0;
    bool m_lockX = false, m_lockY = false;

    // Pieces wrap around only while the edge at which they reappear is within the limits, if any.
    bool m_wrapX = false, m_limitWrappingToRegionX = false;
    float m_wrapLimitLeft = 0, m_wrapLimitRight = 0;
    bool m_wrapY = false, m_limitWrappingToRegionY = false;
    float m_wrapLimitBottom = 0, m_wrapLimitTop = 0;

    UberBounds m_bounds;  // where the pieces stay, around the camera
    Vector3 m_startingLocalPosition;
};
