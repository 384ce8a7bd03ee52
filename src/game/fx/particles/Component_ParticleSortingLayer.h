#pragma once
#include "core/app/Faults.h"
#include "engine/core/Component.h"
#include "engine/drawing/ParticleSystem.h"

/// Puts all particles below its node on one sorting layer.
class Component_ParticleSortingLayer : public Component {
public:
    void Start() override {
        auto systems = GetComponentsInChildren<ParticleSystem>(true);
        if (systems.IsEmpty())
            ReportFault("There is a Component_ParticleSortingLayer on " + GetNode()->Name() +
                        " but no particle systems were found as children.");
        for (const Ref<ParticleSystem>& system : systems) {
            system->SetSortingLayer(m_sortingLayerName);
            system->SetOrder(system->Order() + m_orderInLayer);
        }
    }
    static void Describe(Fields<Component_ParticleSortingLayer>& fields) {
        fields.Add<&Component_ParticleSortingLayer::m_sortingLayerName>()
            .Add<&Component_ParticleSortingLayer::m_orderInLayer>();
    }

private:
    std::string m_sortingLayerName = "Default";
    int m_orderInLayer = 0;  // added to each one's own
};
