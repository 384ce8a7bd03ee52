#include "assets/AbstractAssetBundleLoader.h"

#include "assets/TickMgr.h"

void AbstractAssetBundleLoader::LoadAssetBundle(const std::string& name, const Loaded& callback,
                                                const ProgressRegistration& registerProgress, bool isBound) {
    if (m_isUnloaded) return callback(name, nullptr);
    Shared<BundleOperation> operation = m_operations.Get(name);
    if (!operation || operation->IsCompleted()) {
        operation = Make<BundleOperation>(name, CreateNewRequest(name, isBound));
        m_operations.Set(name, operation);
        if (Ref<TickMgr> ticks = TickMgr::Instance()) ticks->AddTick(operation);
        operation->Run().Forget();
    }
    if (registerProgress)
        registerProgress({operation.Get(), [of = operation.Get()] { return of->GetProgress(); }});
    operation->AddCallback(callback);
}

void AbstractAssetBundleLoader::Unload(bool clear) {
    m_isUnloaded = true;
    if (clear) Clear();
    Map<std::string, Shared<BundleOperation>> operations = std::move(m_operations);
    for (const auto& entry : operations) entry.value->Cancel();
}
