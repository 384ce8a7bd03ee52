#pragma once
#include "engine/core/Component.h"

class UiPicture;

/// Lets the shine of a card's frame wander when the device is turned.
class GyroReflectionOffsetController : public Component {
public:
    void Start() override;
    void Update() override;
    /// The parts of the frame; those without a picture count, but don't shine.
    void InitTextures(const List<Ref<Node>>& frameObjects);
    void EnableGyroscope();
    void DisableGyroscope();
    static void Describe(Fields<GyroReflectionOffsetController>& fields);

private:
    float m_xMovementPerDegreeRotation = 1, m_yMovementPerDegreeRotation = 1;
    List<Ref<UiPicture>> gyroTextures;
};
