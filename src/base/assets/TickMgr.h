#pragma once
#include "assets/BundleOperation.h"
#include "engine/core/Component.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"

/// The loads of bundles that run, for whatever shows how far they are.
class TickMgr : public Component {
public:
    struct Statics {
        Ref<TickMgr> Instance;
    };
    /// None is legal: then nobody keeps count.
    static Ref<TickMgr> Instance() { return Static<Statics>().Instance; }
    void Awake() override { Static<Statics>().Instance = this; }

    /// Ignored when there is one of that bundle.
    void AddTick(const Shared<BundleOperation>& operation) {
        if (!m_operations.Contains(operation->BundleName)) m_operations.Add(operation->BundleName, operation);
    }
    void RemoveTick(const std::string& bundle) { m_operations.Remove(bundle); }
    // None when nothing of the kind runs.
    Shared<BundleOperation> GetTick(const std::string& bundle) const { return m_operations.Get(bundle); }
    Shared<BundleOperation> QueryDownloadingBundle() const {
        return m_operations.IsEmpty() ? nullptr : (*m_operations.begin()).value;
    }

private:
    Map<std::string, Shared<BundleOperation>> m_operations;  // by bundle
};
