#include "fx/particles/CriticalMassRemoval.h"

#include "core/app/Faults.h"
#include "engine/core/Map.h"
#include "engine/core/Scene.h"
#include "engine/ui/UiPanel.h"
#include "fx/motion/IdleAnimTween.h"

namespace {
struct Kind {
    List<Ref<CriticalMassRemoval>> seen;
    bool isLimitHit = false;
};
struct Kinds {
    Map<MassRemovalTypeID, Kind> byType;
};
}  // namespace

void CriticalMassRemoval::Describe(Fields<CriticalMassRemoval>& fields) {
    using C = CriticalMassRemoval;
    fields.Add<&C::m_removalType>()
        .Add<&C::m_objectToRemoveForOptimization>()
        .Add<&C::m_componentToRemoveForOptimization>();
}

bool CriticalMassRemoval::HasSomethingToRemove() {
    const std::string name = GetNode()->Name();
    bool isAnim = m_removalType == MassRemovalTypeID::OrbFloatingAnim;
    if (m_removalType == MassRemovalTypeID::UNSET) {
        ReportFault("Found a CriticalMassRemoval component on " + name +
                    " without having a removal type set on it.");
        return false;
    }
    if (isAnim ? bool(m_componentToRemoveForOptimization) : bool(m_objectToRemoveForOptimization))
        return true;
    ReportFault(std::string("Needed ") +
                (isAnim ? "m_componentToRemoveForOptimization" : "m_objectToRemoveForOptimization") +
                " to be set for the CriticalMassRemoval component on " + name);
    Destroy(Ref<Component>(this));
    return false;
}

void CriticalMassRemoval::Remove() const {
    if (m_removalType != MassRemovalTypeID::OrbFloatingAnim) return Destroy(m_objectToRemoveForOptimization);
    if (!m_componentToRemoveForOptimization) return;
    m_componentToRemoveForOptimization->DisableAnim();
    Destroy(Ref<Component>(m_componentToRemoveForOptimization));
}

void CriticalMassRemoval::Register() {
    if (GetComponentInParent<UiPanel>()) return;  // icons come and go, and don't decorate anything
    if (!HasSomethingToRemove()) return;
    Kind& kind = SceneStatic<Kinds>().byType.GetOrAdd(m_removalType);
    if (kind.isLimitHit) return Remove();
    kind.seen.Add(this);
    if (kind.seen.Count() <= K_REMOVE_AT_COUNT) return;
    kind.isLimitHit = true;
    if (m_removalType == MassRemovalTypeID::ChestParticles) return;
    for (const Ref<CriticalMassRemoval>& each : kind.seen)
        if (each) each->Remove();
    kind.seen.Clear();
}
