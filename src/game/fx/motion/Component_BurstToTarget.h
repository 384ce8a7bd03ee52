#pragma once
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Fields.h"
#include "foundation/Ranges.h"

class DrawnObject;

/// Lets an object shoot off in any direction and then fall towards its target, like life particles and
/// projectiles. If it circles near the target for too long, it heads straight for it. The sender decides what
/// happens when it arrives.
class Component_BurstToTarget : public Component {
public:
    static constexpr float k_hitTargetTolerance = 0.05f;

    /// In world units and seconds.
    struct Component_BurstSetting {
        float BurstVelocityVariationMin = -2,
              BurstVelocityVariationMax = 2;  // for each component of the initial velocity
        float Acceleration = 10, MaxSpeed = 4;
        static void Describe(Fields<Component_BurstSetting>& fields);
    };
    /// How the tiers of life particles fly.
    struct BurstSettings {
        std::vector<Component_BurstSetting> Settings;
        static void Describe(Fields<BurstSettings>& fields);
    };
    void Init(Ref<Node> target, Vector2 start) { Init(target, start, Component_BurstSetting()); }
    void Init(Ref<Node> target, Vector2 start, int burstIndex);
    void Init(Ref<Node> target, Vector2 start, const Component_BurstSetting& setting);
    void SetNewTarget(Ref<Node> target);
    bool ReachedTarget() const;

    void Update() override;

private:
    void SteerTo(Vector2 direction, float distance);

    Ref<Node> m_burstTarget;
    Ref<DrawnObject> m_owner;
    Component_BurstSetting m_setting;
    Vector2 m_velocity;
    bool m_initialized = false;
    float bornTime = 0;           // seconds since its start; it flies freely for the first three
    int ClosedFrameCnt = 0;       // frames near the target after that
    bool changeVelocity = false;  // it heads straight for the target
};
