#pragma once
#include "engine/core/Component.h"

class Cell;
class Component_BurstToTarget;
class DrawnObject;

/// Flies to dead land by itself and heals it by its strength. Where nothing is dead any more, it turns into
/// points.
class Component_LifeParticle : public Component {
public:
    static constexpr int k_numTargetsToChooseFrom = 3;

    void Start() override;
    void Update() override;
    bool HasValidTarget() const;

private:
    void ChooseTarget();
    Ref<Cell> ChooseCell() const;
    bool HasArrived() const;
    void Hit();
    void Finish();

    Ref<Cell> m_targetTile;
    bool m_die = false;
    Ref<DrawnObject> m_drawnObject;
    Ref<Component_BurstToTarget> m_componentBurstToTarget;
    int orbIndex = 0;  // its family
};
