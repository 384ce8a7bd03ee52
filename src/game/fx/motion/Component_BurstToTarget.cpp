#include "fx/motion/Component_BurstToTarget.h"

#include <algorithm>

#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/files/Resources.h"
#include "objects/merge/DrawnObject.h"

namespace {
constexpr float k_freeSeconds = 3;
constexpr int k_patience = 45;  // frames

struct LoadedSettings {
    Component_BurstToTarget::BurstSettings value =
        Resources::LoadSettings<Component_BurstToTarget::BurstSettings>("BurstSettings")
            .value_or(Component_BurstToTarget::BurstSettings());
};
}  // namespace

void Component_BurstToTarget::Component_BurstSetting::Describe(Fields<Component_BurstSetting>& fields) {
    using S = Component_BurstSetting;
    fields.Add<&S::BurstVelocityVariationMin>()
        .Add<&S::BurstVelocityVariationMax>()
        .Add<&S::Acceleration>()
        .Add<&S::MaxSpeed>();
}
void Component_BurstToTarget::BurstSettings::Describe(Fields<BurstSettings>& fields) {
    fields.Add<&BurstSettings::Settings>();
}

void Component_BurstToTarget::Init(Ref<Node> target, Vector2 start, int burstIndex) {
    const auto& settings = Static<LoadedSettings>().value.Settings;
    if (settings.empty()) return Init(target, start);
    Init(target, start, settings[size_t(std::clamp(burstIndex, 0, int(settings.size()) - 1))]);
}

void Component_BurstToTarget::Init(Ref<Node> target, Vector2 start, const Component_BurstSetting& setting) {
    if (!target) ReportFault("BurstToTarget Component got a null cell as a target in Init()");
    m_burstTarget = target;
    m_setting = setting;
    m_owner = GetComponent<DrawnObject>();
    m_owner->SetRootPosition(start);
    RangeF variation{setting.BurstVelocityVariationMin, setting.BurstVelocityVariationMax};
    m_velocity.x = variation.Random();
    m_velocity.y = variation.Random();
    bornTime = 0;
    m_initialized = true;
}

void Component_BurstToTarget::SetNewTarget(Ref<Node> target) {
    if (!target) return ReportFault("BurstToTarget Component got null as a target in SetNewTarget()");
    m_burstTarget = target;
    ClosedFrameCnt = 0;
    changeVelocity = false;
}

bool Component_BurstToTarget::ReachedTarget() const {
    if (!m_burstTarget || !m_owner) return false;
    float distance = (Vector2(m_burstTarget->Position()) - m_owner->Position2D()).Length();
    return distance < m_velocity.Length() * Time::Delta() + k_hitTargetTolerance;
}

void Component_BurstToTarget::Update() {
    if (Game::IsSimulationPaused()) return;
    if (!m_initialized) return ReportFault("Component_BurstToTarget was never initialized.");
    if (!m_burstTarget) return;
    if (bornTime < k_freeSeconds) bornTime += Time::Delta();
    Vector2 way = Vector2(m_burstTarget->Position()) - m_owner->Position2D();
    float distance = way.Length();
    Vector2 direction = distance > 0.00001f ? way / distance : Vector2();
    SteerTo(direction, distance);
    m_velocity += direction * (m_setting.Acceleration * Time::Delta());
    if (float speed = m_velocity.Length(); speed > m_setting.MaxSpeed)
        m_velocity *= m_setting.MaxSpeed / speed;
    Vector2 step = m_velocity * Time::Delta();
    m_owner->MoveRootPosition(step.Length() > distance ? way : step);
}

void Component_BurstToTarget::SteerTo(Vector2 direction, float distance) {
    bool isNear = bornTime >= k_freeSeconds && distance < m_setting.MaxSpeed / 2;
    if (isNear && ++ClosedFrameCnt > k_patience) changeVelocity = true;
    if (changeVelocity) m_velocity = direction * m_velocity.Length();
}
