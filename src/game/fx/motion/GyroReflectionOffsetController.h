#pragma once
#include "engine/core/Component.h"

class UiPicture;

/// Moves the shine on a card's frame when the device is tilted.
class GyroReflectionOffsetController : public Component {
public:
    void Start() override;
    void Update() override;
    /// The parts of the frame; parts without a picture are counted, but don't shine.
    void InitTextures(const List<Ref<Node>>& frameObjects);
    void EnableGyroscope();
    void DisableGyroscope();
    static void Describe(Fields<GyroReflectionOffsetController>& fields);

private:
    float m_xMovementPerDegreeRotation = 1, m_yMovementPerDegreeRotation = 1;
    List<Ref<UiPicture>> gyroTextures;
};
