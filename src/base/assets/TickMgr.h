#pragma once
#include "assets/BundleOperation.h"
#include "engine/core/Component.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"

/// The running bundle loads, for everything that shows their progress.
class TickMgr : public Component {
public:
    struct Statics {
        Ref<TickMgr> Instance;
    };
    /// May be none: then nobody keeps track.
    static Ref<TickMgr> Instance() { return Static<Statics>().Instance; }
    void Awake() override { Static<Statics>().Instance = this; }

    /// Ignored if the bundle already has one.
    void AddTick(const Shared<BundleOperation>& operation) {
        if (!m_operations.Contains(operation->BundleName)) m_operations.Add(operation->BundleName, operation);
    }
    void RemoveTick(const std::string& bundle) { m_operations.Remove(bundle); }
    // None if no such load is running.
    Shared<BundleOperation> GetTick(const std::string& bundle) const { return m_operations.Get(bundle); }
    Shared<BundleOperation> QueryDownloadingBundle() const {
        return m_operations.IsEmpty() ? nullptr : (*m_operations.begin()).value;
    }

private:
    Map<std::string, Shared<BundleOperation>> m_operations;  // by bundle
};
