#pragma once
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Fields.h"
#include "engine/core/Static.h"

class IdleAnimTween;

ENUM(MassRemovalTypeID, UNSET, MiscParticles, ChestParticles, OrbFloatingAnim)

/// Keeps a scene from being flooded with decoration: once more than 15 of a kind have appeared, no more of it
/// are shown until the next scene. Chests that already have their effect keep it.
class CriticalMassRemoval : public Component {
public:
    static constexpr int K_REMOVE_AT_COUNT = 15;

    void Start() override { Register(); }
    void Register();
    static void Describe(Fields<CriticalMassRemoval>& fields);

private:
    bool HasSomethingToRemove();
    void Remove() const;

    MassRemovalTypeID m_removalType = MassRemovalTypeID::UNSET;
    Ref<Node> m_objectToRemoveForOptimization;
    Ref<IdleAnimTween> m_componentToRemoveForOptimization;  // of floating loot orbs, which stay themselves
};
