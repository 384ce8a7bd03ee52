#pragma once
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "foundation/Timer.h"

class DrawnObject;

ENUM(NeighborHealStateID, NotStarted, CountDownBeforeVFX, PlayVFX, CountDownToHeal, Done)

/// An object that revives the four cells around it and is used up: on a tap, or by itself a while after its
/// own cell has come to life.
class Component_NeighborHealer : public Component {
public:
    void Tapped();
    void NeighborWasHealed();

    void Start() override;
    void Update() override;

private:
    bool IsSelfHealed() const;
    void HealSelf();
    void HealNeighbors();

    Ref<DrawnObject> m_drawnObject;
    NeighborHealStateID m_state = NeighborHealStateID::NotStarted;
    bool m_initialized = false;
    Timer m_delayTimer{10};
};
