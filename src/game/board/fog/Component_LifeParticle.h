#pragma once
#include "engine/core/Component.h"

class Cell;
class Component_BurstToTarget;
class DrawnObject;
class Enemy;

/// A drop of life: it flies to dead land nearby and heals it by its object's strength, or hurts a zomblin. If
/// there is neither, it scores that many points.
class Component_LifeParticle : public Component {
public:
    static constexpr int k_numTargetsToChooseFrom = 3;

    void Start() override;
    void Update() override;
    bool HasValidTarget() const;

private:
    void ChooseTarget();
    void ChooseTile();
    bool IsEnemyValid() const;
    bool IsTileValid() const;
    Ref<Node> TargetNode() const;
    bool HasArrived() const;
    void Hit();
    void Finish();

    Ref<DrawnObject> m_drawnObject;
    Ref<Component_BurstToTarget> m_componentBurstToTarget;
    Ref<Enemy> m_targetEnemy;
    Ref<Cell> m_targetTile;
    int orbIndex = 0;  // the family
    bool m_die = false;
};
