#include "assets/AbstractAssetBundleLoader.h"

#include "assets/TickMgr.h"
#include "engine/core/Log.h"

void AbstractAssetBundleLoader::Log(const std::string& text) const {
    if (debug) LogInfo("[加载ab]" + text);
}

void AbstractAssetBundleLoader::LoadAssetBundle(const std::string& name, const Loaded& callback,
                                                const ProgressRegistration& registerProgress, bool isBound) {
    if (m_isUnloaded) return callback(name, nullptr);
    Log("加载" + name);
    Shared<BundleOperation> operation = m_operations.Get(name);
    if (operation && !operation->IsCompleted()) {
        Log("从缓存中获得" + name);
    } else {
        Log("新建操作结构体" + name);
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
